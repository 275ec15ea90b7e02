/*
 * Sizes and places rectangles in two passes over an object tree, all widths before any heights. In
 * each pass, wishes are collected from the leaves upwards, then sizes are handed out from the root
 * downwards, so a group knows its own size before it divides it. `Layout::SizeOf` links the two
 * steps: it reads what groups stored with `SetInput`, which is current only after measuring on
 * that axis. Components enter their rectangle's roles when enabled, and both steps find them
 * there.
 */
#include "engine/ui/layout.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/math/scalar.h"
#include "engine/ui/graphic.h"

namespace Engine {

namespace {

static_assert(Registered<LayoutElement>);
static_assert(Registered<ContentFitter>);
static_assert(Registered<HorizontalLayout>);
static_assert(Registered<VerticalLayout>);
static_assert(Registered<GridLayout>);

// Children come before their group, which adds up what `SizeOf` tells of them. Their list is
// gathered in the width pass only; the height pass works on the same one.
void Measure(const SceneObject& object, Axis axis) {
    auto* rectangle = object.GetComponent<Rectangle>();
    if (rectangle) rectangle->Fit();
    for (const SceneObject* child : object.Children()) {
        if (child->IsActive()) Measure(*child, axis);
    }
    LayoutGroup* group = rectangle ? rectangle->Roles().Layout : nullptr;
    if (!group) return;
    if (axis == Axis::Horizontal) group->GatherChildren();
    Guarded([&] { group->Measure(axis); });
}

/// By index: a size that changes is told to listeners, who may change the tree.
void Arrange(const SceneObject& object, Axis axis) {
    if (auto* rectangle = object.GetComponent<Rectangle>()) {
        const RectangleRoles& roles = rectangle->Roles();
        // A fitted size must be set before the group on the same rectangle arranges, because
        // `Room` reads the size it finds then.
        if (roles.Fitter && (axis == Axis::Horizontal ? roles.Fitter->Width : roles.Fitter->Height)) {
            rectangle->SetSize(axis, Layout::SizeOf(*rectangle, axis).Preferred);
        }
        if (roles.Layout) Guarded([&] { roles.Layout->Arrange(axis); });
    }
    for (size_t i = 0; i < object.Children().size(); ++i) {
        const SceneObject* child = object.Children()[i];
        if (child->IsActive()) Arrange(*child, axis);
    }
}

// Zero counts as a set value; only a negative size gives way.
float OrElse(float size, float otherwise) { return size >= 0 ? size : otherwise; }

}  // namespace

float ShareOf(Alignment alignment, Axis axis) {
    // Rests on the order of the enumerators, three to a row: `MiddleRight` is 5, so 5 % 3 = 2
    // gives 1 across and 5 / 3 = 1 gives 0.5 down.
    const int place = static_cast<int>(alignment);
    return 0.5f * static_cast<float>(axis == Axis::Horizontal ? place % 3 : place / 3);
}

void Layout::Run(SceneObject& root) {
    for (const Axis axis : {Axis::Horizontal, Axis::Vertical}) {
        Measure(root, axis);
        Arrange(root, axis);
    }
}

LayoutSize Layout::SizeOf(const Rectangle& rectangle, Axis axis) {
    const RectangleRoles& roles = rectangle.Roles();
    LayoutSize size;
    if (roles.Layout) {
        size = roles.Layout->Input(axis);
    } else {
        const float own = std::max(Along(rectangle.OwnSize(), axis), 0.f);
        size.Preferred = OrElse(roles.Graphic ? roles.Graphic->PreferredSize(axis) : -1, own);
    }
    if (const LayoutElement* element = roles.Element) {
        size.Minimum = OrElse(Along(element->Minimum(), axis), size.Minimum);
        size.Preferred = OrElse(Along(element->Preferred(), axis), size.Preferred);
        size.Flexible = OrElse(Along(element->Flexible(), axis), size.Flexible);
    }
    // An element may set a minimum of 50 over a preferred size of 30; raising the latter to 50
    // keeps the span between them from being negative in `LinearLayout::Arrange`.
    size.Preferred = std::max(size.Minimum, size.Preferred);
    return size;
}

// ---- Components ----

void LayoutElement::Set(Vector2& sizes, Axis axis, float size) {
    if (Along(sizes, axis) == size) return;
    Along(sizes, axis) = size;
    if (IsActive()) Rectangle::Of(*Object()).Touch();
}

void LayoutElement::SetIgnored(bool ignored) {
    ignored_ = ignored;
    if (IsActive()) Rectangle::Of(*Object()).Touch();
}

void LayoutElement::OnEnable() { Rectangle::Of(*Object()).Enter(&RectangleRoles::Element, this); }
void LayoutElement::OnDisable() { Rectangle::Of(*Object()).Leave(&RectangleRoles::Element, this); }

void ContentFitter::OnEnable() { Rectangle::Of(*Object()).Enter(&RectangleRoles::Fitter, this); }
void ContentFitter::OnDisable() { Rectangle::Of(*Object()).Leave(&RectangleRoles::Fitter, this); }

void LayoutGroup::OnEnable() { Own().Enter(&RectangleRoles::Layout, this); }
void LayoutGroup::OnDisable() { Own().Leave(&RectangleRoles::Layout, this); }

void LayoutGroup::SetMarginList(const std::vector<float>& list) {
    switch (list.size()) {
        case 1:
            return SetMargins({list[0], list[0], list[0], list[0]});
        case 2:
            return SetMargins({list[0], list[0], list[1], list[1]});
        case 4:
            return SetMargins({list[0], list[1], list[2], list[3]});
        default:
            throw std::invalid_argument("one number, two (sides, ends) or four (left, right, top, bottom)");
    }
}

void LayoutGroup::GatherChildren() {
    children_.clear();
    for (const SceneObject* child : Object()->Children()) {
        auto* rectangle = child->IsActive() ? child->GetComponent<Rectangle>() : nullptr;
        if (!rectangle) continue;
        const LayoutElement* element = rectangle->Roles().Element;
        if (!element || !element->Ignored()) children_.push_back(rectangle);
    }
}

float LayoutGroup::Room(Axis axis) const {
    const Rect own = Own().Fitted();
    return (axis == Axis::Horizontal ? own.Width : own.Height) - margins_.Both(axis);
}

// With a width of 200, margins of 10 and 100 required, centred content starts at 10 + (180 - 100)
// * 0.5 = 50. When too much is required, the free part is negative and it may begin before the
// margin.
float LayoutGroup::StartOffset(Axis axis, float required) const {
    return margins_.Leading(axis) + (Room(axis) - required) * ShareOf(childAlignment_, axis);
}

void LayoutGroup::PlaceChild(Rectangle& child, Axis axis, float position, float size) {
    child.PlaceInGroup(axis, position, size);
}

// ---- Groups ----

void LinearLayout::Measure(Axis axis) {
    LayoutSize total;
    for (const Rectangle* child : Children()) {
        const LayoutSize size = Layout::SizeOf(*child, axis);
        if (axis == line_) {
            total.Minimum += size.Minimum;
            total.Preferred += size.Preferred;
            total.Flexible += size.Flexible;
        } else {
            total.Minimum = std::max(total.Minimum, size.Minimum);
            total.Preferred = std::max(total.Preferred, size.Preferred);
            total.Flexible = std::max(total.Flexible, size.Flexible);
        }
    }
    float around = Margins().Both(axis);
    // Between n children lie n - 1 gaps. Without the check for none, the unsigned subtraction
    // would wrap to a huge number.
    if (axis == line_ && !Children().empty()) around += spacing_ * static_cast<float>(Children().size() - 1);
    total.Minimum += around;
    total.Preferred += around;
    SetInput(axis, total);
}

void LinearLayout::Arrange(Axis axis) {
    const float room = Room(axis);
    if (axis != line_) {
        for (Rectangle* child : Children()) {
            const LayoutSize wish = Layout::SizeOf(*child, axis);
            const float size = stretch_ || wish.Flexible > 0 ? room : std::min(wish.Preferred, room);
            PlaceChild(*child, axis, StartOffset(axis, size), size);
        }
        return;
    }
    const LayoutSize total = Input(axis);
    // `total` includes margins and spacing, so it is compared with the full length `own`, not with
    // `room`.
    const float own = room + Margins().Both(axis), left = std::max(own - total.Preferred, 0.f);
    const float between = total.Preferred - total.Minimum;
    // How far children grow from minimum to preferred: totals of 100 and 200 in a length of 150
    // give 0.5, so a child asking 20 and 60 gets 40. Below the total minimum it stays 0 and the
    // children run over. The 1 avoids a division by zero.
    const float wishes = between > 0 ? std::clamp((own - total.Minimum) / between, 0.f, 1.f) : 1;
    const float shares = share_ ? static_cast<float>(Children().size()) : total.Flexible;
    // Shares use up all that is left over, so alignment along the line matters only without them.
    float position =
        shares > 0 ? Margins().Leading(axis) : StartOffset(axis, std::min(own, total.Preferred) - Margins().Both(axis));
    for (Rectangle* child : Children()) {
        const LayoutSize wish = Layout::SizeOf(*child, axis);
        float size = wish.Minimum + (wish.Preferred - wish.Minimum) * wishes;
        // With 90 left and flexible shares of 1 and 2, the children gain 30 and 60.
        if (shares > 0) size += left * (share_ ? 1 : wish.Flexible) / shares;
        PlaceChild(*child, axis, position, size);
        position += size + spacing_;
    }
}

int GridLayout::Columns() const {
    if (columns_ > 0) return columns_;
    const float step = cellSize_.X + spacing_.X;
    // The last column needs no gap, so one is added to the room: 320 with cells of 100 and spacing
    // of 10 gives 330 / 110 = 3. The small addend keeps an exact fit from losing a column to
    // rounding.
    return step > 0 ? std::max(1, ToInt((Room(Axis::Horizontal) + spacing_.X + 0.001f) / step)) : 1;
}

void GridLayout::Measure(Axis axis) {
    const int count = std::max<int>(static_cast<int>(Children().size()), 1);
    // As wide as one column at least; how many there are is known once the group has its width.
    const int cells = axis == Axis::Vertical ? (count + Columns() - 1) / Columns() : columns_ > 0 ? columns_ : 1;
    const float step = Along(cellSize_, axis) + Along(spacing_, axis);
    const float needed = Margins().Both(axis) + static_cast<float>(cells) * step - Along(spacing_, axis);
    // Minimum equals preferred, so a line holding this grid doesn't squeeze it, unless an element
    // sets other sizes.
    SetInput(axis, {needed, needed, 0});
}

void GridLayout::Arrange(Axis axis) {
    const int count = static_cast<int>(Children().size());
    if (count == 0) return;
    // Only columns in use count for alignment: 2 children in 3 columns are centred as 2. Rows are
    // rounded up: 7 children in 3 columns give (7 + 2) / 3 = 3.
    const int columns = Columns(), used = std::min(columns, count), rows = (count + columns - 1) / columns;
    const float cell = Along(cellSize_, axis), step = cell + Along(spacing_, axis);
    const int cells = axis == Axis::Horizontal ? used : rows;
    const float start = StartOffset(axis, static_cast<float>(cells) * step - Along(spacing_, axis));
    for (int i = 0; i < count; ++i) {
        const int place = axis == Axis::Horizontal ? i % columns : i / columns;
        PlaceChild(*Children()[static_cast<size_t>(i)], axis, start + static_cast<float>(place) * step, cell);
    }
}

}  // namespace Engine
