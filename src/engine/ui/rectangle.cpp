/*
 * Works out the size and local position of user interface rectangles from their anchors, pivot,
 * size delta and the parent's size. Setters store a value, take a new revision and fit at once
 * while the object is active; getters whose result depends on the parent run `Update` first, which
 * fits from the topmost rectangle down. `Fit` works both ways: it moves the object to suit the
 * anchored position, or derives that position from the object when other code has moved it. A new
 * size or pivot goes on to the children, and then listeners hear of it.
 */
#include "engine/ui/rectangle.h"

#include <algorithm>

#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/render/camera.h"
#include "engine/ui/layout.h"

namespace Engine {

namespace {

static_assert(Registered<Rectangle>);

constexpr Vector2 Times(Vector2 a, Vector2 b) { return {a.X * b.X, a.Y * b.Y}; }

/// To the bit: the equality of vectors lets small steps pass.
constexpr bool Same(Vector2 a, Vector2 b) { return a.X == b.X && a.Y == b.Y; }

/// A row or column of the places: at the start, in the middle, at the end, stretched.
struct Span {
    float Min, Max, Pivot;
};
// `Place` runs through the four columns within each row, so `place % 4` picks the column and
// `place / 4` the row. `FillTop` is 3: column 3 and row 0 give the anchors (0, 1) and (1, 1) with
// the pivot (0.5, 1). The order of both tables and of the enum must stay in step.
constexpr Span columns[] = {{0, 0, 0}, {0.5f, 0.5f, 0.5f}, {1, 1, 1}, {0, 1, 0.5f}};
constexpr Span rows[] = {{1, 1, 1}, {0.5f, 0.5f, 0.5f}, {0, 0, 0}, {0, 1, 0.5f}};

}  // namespace

Rectangle& Rectangle::Of(SceneObject& object) {
    auto* rectangle = object.GetComponent<Rectangle>();
    return rectangle ? *rectangle : *object.AddComponent<Rectangle>();
}

// ---- Settings ----

Rectangle::Place Rectangle::Anchor() const {
    for (int i = 0; i < static_cast<int>(Place::Free); ++i) {
        const Span &x = columns[i % 4], &y = rows[i / 4];
        if (Same(anchorMin_, {x.Min, y.Min}) && Same(anchorMax_, {x.Max, y.Max}) && Same(pivot_, {x.Pivot, y.Pivot})) {
            return static_cast<Place>(i);
        }
    }
    return Place::Free;
}

void Rectangle::SetAnchor(Place place) {
    // `Free` names no entry: its 16 / 4 would index past the last row.
    if (place == Place::Free) return;
    const Span &x = columns[static_cast<int>(place) % 4], &y = rows[static_cast<int>(place) / 4];
    SetPivot({x.Pivot, y.Pivot});
    // The size delta stays as it is, so a rectangle with a delta of 100 that is set to `Fill`
    // becomes 100 units larger than its parent.
    SetAnchors({x.Min, y.Min}, {x.Max, y.Max});
}

void Rectangle::SetAnchors(Vector2 min, Vector2 max) {
    if (Same(min, anchorMin_) && Same(max, anchorMax_)) return;
    anchorMin_ = min;
    anchorMax_ = max;
    Changed();
}

void Rectangle::SetPivot(Vector2 pivot) {
    if (Same(pivot, pivot_)) return;
    pivot_ = pivot;
    Changed();
}

Vector2 Rectangle::AnchoredPosition() const {
    Update();
    return anchoredPosition_;
}

void Rectangle::SetAnchoredPosition(Vector2 position) {
    if (Same(position, AnchoredPosition())) return;
    anchoredPosition_ = position;
    // Tells `Fit` that the object stands where it was left, so that it moves the object to the new
    // position instead of overwriting that position with the old place.
    placed_ = {Object()->LocalPosition().X, Object()->LocalPosition().Y};
    Changed();
}

void Rectangle::SetSizeDelta(Vector2 size) {
    // Kept even when the size delta is already equal, since `PlaceInGroup` changes the delta
    // without touching what was asked for.
    ownSize_ = size;
    if (Same(size, sizeDelta_)) return;
    sizeDelta_ = size;
    Changed();
}

Vector2 Rectangle::LowerLeftOffset() const { return AnchoredPosition() - Times(sizeDelta_, pivot_); }

Vector2 Rectangle::UpperRightOffset() const { return AnchoredPosition() + Times(sizeDelta_, Vector2{1, 1} - pivot_); }

void Rectangle::SetLowerLeftOffset(Vector2 offset) {
    const Vector2 moved = offset - LowerLeftOffset();
    // The shares of the pivot keep the opposite corner still. Along one axis with position 0,
    // delta 100 and pivot 0.5 the offset is -50; asking for -30 moves it by 20, which gives
    // position 10 and delta 80, so the lower end is at -30 and the upper one still at 50.
    SetAnchoredPosition(anchoredPosition_ + Times(moved, Vector2{1, 1} - pivot_));
    SetSizeDelta(sizeDelta_ - moved);
}

void Rectangle::SetUpperRightOffset(Vector2 offset) {
    const Vector2 moved = offset - UpperRightOffset();
    SetAnchoredPosition(anchoredPosition_ + Times(moved, pivot_));
    SetSizeDelta(sizeDelta_ + moved);
}

void Rectangle::SetSize(Axis axis, float size) {
    Update();
    Vector2 delta = sizeDelta_;
    // The space between the anchors stays the same, so the delta changes by as much as the size:
    // with 400 between them and a delta of -20 the size is 380, and asking for 300 gives -100.
    Along(delta, axis) += size - Along(size_, axis);
    if (!Same(delta, sizeDelta_)) SetSizeDelta(delta);
}

void Rectangle::PlaceInGroup(Axis axis, float position, float size) {
    Fit();  // somebody may have moved it
    const bool across = axis == Axis::Horizontal;
    Vector2 min = anchorMin_, max = anchorMax_, place = anchoredPosition_, delta = sizeDelta_;
    Along(min, axis) = Along(max, axis) = across ? 0 : 1;
    Along(delta, axis) = size;
    // Lengths count from the left edge, or downwards from the upper one, to the pivot. Position
    // 10, size 40 and pivot 0.5 give 30 horizontally and -30 vertically.
    Along(place, axis) = across ? position + size * pivot_.X : -position - size * (1 - pivot_.Y);
    // An unchanged place takes no new revision, so repeating the same layout does not mark the
    // rectangle as changed.
    if (Same(min, anchorMin_) && Same(max, anchorMax_) && Same(place, anchoredPosition_) && Same(delta, sizeDelta_)) {
        return;
    }
    anchorMin_ = min, anchorMax_ = max, anchoredPosition_ = place, sizeDelta_ = delta;
    Changed();
}

// ---- Place ----

const Rectangle* Rectangle::Parent() const {
    const SceneObject* parent = Object()->Parent();
    return parent ? parent->GetComponent<Rectangle>() : nullptr;
}

void Rectangle::Changed() {
    Touch();
    if (Object()->IsActive()) Fit();
}

// Ancestors come first because `Fit` reads the parent's stored size. Even a const getter can
// therefore move objects and raise `DimensionsChanged`.
void Rectangle::Update() const {
    if (const Rectangle* parent = Parent()) parent->Update();
    const_cast<Rectangle*>(this)->Fit();
}

void Rectangle::Fit() {
    const Rectangle* parent = Parent();
    const Vector2 space = parent ? parent->size_ : Vector2{};
    const Vector2 corner = parent ? -Times(space, parent->pivot_) : Vector2{};
    const Vector2 between = Times(space, anchorMax_ - anchorMin_);
    // The point from which the anchored position counts, relative to the parent's pivot. With a
    // parent 400 wide, pivots of 0.5 and anchors 0 and 1 it is -200 + 0 + 200 = 0. Without a
    // parent rectangle it is the origin, and the size is the delta alone.
    const Vector2 anchor = corner + Times(space, anchorMin_) + Times(between, pivot_);

    const Vector3 local = Object()->LocalPosition();
    if (Same({local.X, local.Y}, placed_)) {
        placed_ = anchor + anchoredPosition_;
        if (!Same({local.X, local.Y}, placed_)) Object()->SetLocalPosition({placed_.X, placed_.Y, local.Z});
    } else {
        placed_ = {local.X, local.Y};
        anchoredPosition_ = placed_ - anchor;
    }

    const Vector2 size = between + sizeDelta_;
    // Children depend on nothing here but size and pivot; a mere move carries them along. Both are
    // stored before the children and listeners run, so a nested call to `Fit` stops here unless
    // something has changed again.
    if (Same(size, size_) && Same(pivot_, fittedPivot_)) return;
    size_ = size;
    fittedPivot_ = pivot_;
    Touch();
    const auto& children = Object()->Children();
    for (size_t i = 0; i < children.size(); ++i) {  // a listener may change the list
        if (auto* child = children[i]->GetComponent<Rectangle>()) child->Fit();
    }
    Guarded([&] { DimensionsChanged.Raise(); });
}

Vector2 Rectangle::Size() const {
    Update();
    return size_;
}

Rect Rectangle::Rect() const {
    Update();
    return Fitted();
}

std::array<Vector3, 4> Rectangle::WorldCorners() const {
    // Inside the class `Rect` means the method, so the type needs its namespace.
    const Engine::Rect r = Rect();
    const float right = r.X + r.Width, top = r.Y + r.Height;
    const auto corner = [&](float x, float y) { return Object()->ToWorld({x, y, 0}); };
    return {corner(r.X, r.Y), corner(r.X, top), corner(right, top), corner(right, r.Y)};
}

Rect Rectangle::BoundsIn(const SceneObject& container) const {
    const auto corners = WorldCorners();
    // Starting from a corner rather than from zero keeps the container's origin out of the bounds.
    // A square of 100 turned by 45 degrees in the container's plane gives bounds about 141 wide.
    Vector3 min = container.ToLocal(corners[0]), max = min;
    for (const Vector3& corner : corners) {
        const Vector3 p = container.ToLocal(corner);
        min = {std::min(min.X, p.X), std::min(min.Y, p.Y), 0};
        max = {std::max(max.X, p.X), std::max(max.Y, p.Y), 0};
    }
    return {min.X, min.Y, max.X - min.X, max.Y - min.Y};
}

std::optional<Vector2> Rectangle::ToLocal(Vector2 screenPoint, const Camera* camera) const {
    Update();
    // Without a camera the screen point is itself taken as a world position at depth 0.
    Vector3 point{screenPoint.X, screenPoint.Y, 0};
    if (camera) {
        const Ray ray = camera->ScreenRay(screenPoint);
        const std::optional<float> distance = ray.Hit(Plane(Object()->Forward(), Object()->Position()));
        if (!distance) return {};
        point = ray.At(*distance);
    }
    const Vector3 local = Object()->ToLocal(point);
    return Vector2{local.X, local.Y};
}

bool Rectangle::Contains(Vector2 screenPoint, const Camera* camera) const {
    const std::optional<Vector2> point = ToLocal(screenPoint, camera);
    return point && Rect().Contains(*point);
}

void Rectangle::ForceLayout() {
    Update();
    Layout::Run(*Object());
}

}  // namespace Engine
