#pragma once

#include <vector>

#include "engine/core/component.h"
#include "engine/core/enum.h"
#include "engine/core/fields.h"
#include "engine/ui/rectangle.h"

namespace Engine {

ENUM(Alignment, int32_t, UpperLeft, UpperCenter, UpperRight, MiddleLeft, MiddleCenter, MiddleRight, LowerLeft,
     LowerCenter, LowerRight);
/// 0 at the left or upper edge, 0.5 in the middle, 1 at the other edge.
float ShareOf(Alignment alignment, Axis axis);

/// How much room something asks for along one axis.
struct LayoutSize {
    float Minimum = 0, Preferred = 0;
    float Flexible = 0;  // its share of what is left over
};

/// Sizes are computed once per frame, before the picture, and only on canvases on which something changed: earlier
/// reads give the old ones, routines at the end of the frame the new ones. First all widths, then all heights, since a
/// text is as high as its width allows.
class Layout {
public:
    static void Run(SceneObject& root);
    /// What an element asks for, else its layout group, its text, or its own size.
    static LayoutSize SizeOf(const Rectangle& rectangle, Axis axis);
};

/// What an object asks of the layout group above it, in place of what it would by itself. Negative: not set.
class LayoutElement final : public Component {
public:
    Vector2 Minimum() const { return minimum_; }
    Vector2 Preferred() const { return preferred_; }
    Vector2 Flexible() const { return flexible_; }
    void SetMinimum(Axis axis, float size) { Set(minimum_, axis, size); }
    void SetPreferred(Axis axis, float size) { Set(preferred_, axis, size); }
    void SetFlexible(Axis axis, float share) { Set(flexible_, axis, share); }
    /// The group leaves it where it is.
    bool Ignored() const { return ignored_; }
    void SetIgnored(bool ignored);

    void OnEnable() override;
    void OnDisable() override;

    static void Fields(auto&& f) {
        f("MinWidth", &LayoutElement::Get<&LayoutElement::minimum_, Axis::Horizontal>,
          &LayoutElement::Put<&LayoutElement::minimum_, Axis::Horizontal>);
        f("MinHeight", &LayoutElement::Get<&LayoutElement::minimum_, Axis::Vertical>,
          &LayoutElement::Put<&LayoutElement::minimum_, Axis::Vertical>);
        f("Width", &LayoutElement::Get<&LayoutElement::preferred_, Axis::Horizontal>,
          &LayoutElement::Put<&LayoutElement::preferred_, Axis::Horizontal>);
        f("Height", &LayoutElement::Get<&LayoutElement::preferred_, Axis::Vertical>,
          &LayoutElement::Put<&LayoutElement::preferred_, Axis::Vertical>);
        f("FlexibleWidth", &LayoutElement::Get<&LayoutElement::flexible_, Axis::Horizontal>,
          &LayoutElement::Put<&LayoutElement::flexible_, Axis::Horizontal>);
        f("FlexibleHeight", &LayoutElement::Get<&LayoutElement::flexible_, Axis::Vertical>,
          &LayoutElement::Put<&LayoutElement::flexible_, Axis::Vertical>);
        f(Member<&LayoutElement::ignored_>);
    }
    using Requires = Rectangle;

private:
    void Set(Vector2& sizes, Axis axis, float size);
    template <Vector2 LayoutElement::*sizes, Axis axis>
    float Get() const {
        return Along(this->*sizes, axis);
    }
    template <Vector2 LayoutElement::*sizes, Axis axis>
    void Put(float size) {
        Set(this->*sizes, axis, size);
    }

    Vector2 minimum_{-1, -1}, preferred_{-1, -1}, flexible_{-1, -1};
    bool ignored_ = false;
};

/// Gives its rectangle the size that its text or its layout group prefers.
class ContentFitter final : public Component {
public:
    bool Width = false, Height = true;

    void OnEnable() override;
    void OnDisable() override;

    static void Fields(auto&& f) {
        f(Member<&ContentFitter::Width>);
        f(Member<&ContentFitter::Height>);
    }
    using Requires = Rectangle;
};

struct Margins {
    float Left = 0, Right = 0, Top = 0, Bottom = 0;

    constexpr bool operator==(const Margins&) const = default;
    float Both(Axis axis) const { return axis == Axis::Horizontal ? Left + Right : Top + Bottom; }
    float Leading(Axis axis) const { return axis == Axis::Horizontal ? Left : Top; }
};

/// Places the rectangles directly below it. For a group of your own, override the two steps; each is called for the
/// width first and then for the height.
class LayoutGroup : public Component {
public:
    const Engine::Margins& Margins() const { return margins_; }
    void SetMargins(const Engine::Margins& margins) { Change(margins_, margins); }
    Alignment ChildAlignment() const { return childAlignment_; }
    void SetChildAlignment(Alignment alignment) { Change(childAlignment_, alignment); }

    const LayoutSize& Input(Axis axis) const { return input_[static_cast<int>(axis)]; }

    /// Children first: tells with `SetInput` how much room the group wants.
    virtual void Measure(Axis axis) = 0;
    /// The parent first: the group has its size and gives each child its place with `PlaceChild`.
    virtual void Arrange(Axis axis) = 0;

    /// The active children, except those that ignore layout.
    void GatherChildren();

    void OnEnable() override;
    void OnDisable() override;

    static void Fields(auto&& f) {
        f("Margins", &LayoutGroup::MarginList, &LayoutGroup::SetMarginList);
        f("Alignment", &LayoutGroup::childAlignment_);
    }
    using Requires = Rectangle;

protected:
    const std::vector<Rectangle*>& Children() const { return children_; }
    Rectangle& Own() const { return Rectangle::Of(*Object()); }
    /// Between the margins.
    float Room(Axis axis) const;
    void SetInput(Axis axis, const LayoutSize& size) { input_[static_cast<int>(axis)] = size; }
    /// Where the first child begins when all together need so much room, spacing included, margins not.
    float StartOffset(Axis axis, float required) const;
    /// From the group's left or upper edge.
    static void PlaceChild(Rectangle& child, Axis axis, float position, float size);
    void MarkForRebuild() { Own().Touch(); }

    template <class T>
    void Change(T& setting, const T& value) {
        if (setting == value) return;
        setting = value;
        MarkForRebuild();
    }

private:
    /// "8" all round, "8 4" sides and ends, or left, right, top, bottom.
    std::vector<float> MarginList() const { return {margins_.Left, margins_.Right, margins_.Top, margins_.Bottom}; }
    void SetMarginList(const std::vector<float>& list);

    Engine::Margins margins_;
    Alignment childAlignment_ = Alignment::UpperLeft;
    std::vector<Rectangle*> children_;
    LayoutSize input_[2];
};

/// Children one after the other. Each gets what it prefers, less when there is not enough room, and its share of what
/// is left over. Across the line they fill the group, unless `Stretch` is off.
class LinearLayout : public LayoutGroup {
public:
    float Spacing() const { return spacing_; }
    void SetSpacing(float spacing) { Change(spacing_, spacing); }

    void Measure(Axis axis) override;
    void Arrange(Axis axis) override;

    static void Fields(auto&& f) {
        f(Extends<LinearLayout, LayoutGroup>);
        f(Member<&LinearLayout::spacing_>);
        f(Member<&LinearLayout::stretch_>);
        f(Member<&LinearLayout::share_>);
    }

protected:
    explicit LinearLayout(Axis line) : line_(line) {}

private:
    const Axis line_;
    float spacing_ = 0;
    bool stretch_ = true;
    bool share_ = false;  // all children take equal parts of what is left over
};

class HorizontalLayout final : public LinearLayout {
public:
    HorizontalLayout() : LinearLayout(Axis::Horizontal) {}
    static void Fields(auto&& f) { f(Extends<HorizontalLayout, LinearLayout>); }
};

class VerticalLayout final : public LinearLayout {
public:
    VerticalLayout() : LinearLayout(Axis::Vertical) {}
    static void Fields(auto&& f) { f(Extends<VerticalLayout, LinearLayout>); }
};

/// Cells of one size, row by row, as many in a row as the width allows.
class GridLayout final : public LayoutGroup {
public:
    Vector2 CellSize() const { return cellSize_; }
    void SetCellSize(Vector2 size) { Change(cellSize_, size); }
    Vector2 Spacing() const { return spacing_; }
    void SetSpacing(Vector2 spacing) { Change(spacing_, spacing); }

    void Measure(Axis axis) override;
    void Arrange(Axis axis) override;

    static void Fields(auto&& f) {
        f(Extends<GridLayout, LayoutGroup>);
        f(Member<&GridLayout::cellSize_>);
        f(Member<&GridLayout::spacing_>);
        f(Member<&GridLayout::columns_>);
    }

private:
    int Columns() const;

    Vector2 cellSize_{100, 100}, spacing_;
    int columns_ = 0;  // 0: as many as fit
};

}  // namespace Engine
