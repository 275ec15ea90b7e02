#pragma once

#include <array>
#include <optional>

#include "engine/core/component.h"
#include "engine/core/enum.h"
#include "engine/core/event.h"
#include "engine/core/fields.h"
#include "engine/math/geometry.h"

namespace Engine {

class Camera;
class Canvas;
class CanvasGroup;
class ContentFitter;
class Graphic;
class LayoutElement;
class LayoutGroup;
class Viewport;

enum class Axis { Horizontal, Vertical };

inline float& Along(Vector2& v, Axis axis) { return axis == Axis::Horizontal ? v.X : v.Y; }
inline float Along(const Vector2& v, Axis axis) { return axis == Axis::Horizontal ? v.X : v.Y; }

/// The components beside a rectangle that layout and drawing ask for at every rectangle. They enter themselves while
/// they are switched on; a canvas stays entered, since a disabled one hides what is below it.
struct RectangleRoles {
    Engine::Canvas* Canvas = nullptr;
    Engine::CanvasGroup* Group = nullptr;
    Engine::Graphic* Graphic = nullptr;
    Engine::Viewport* Viewport = nullptr;
    Engine::LayoutGroup* Layout = nullptr;
    Engine::LayoutElement* Element = nullptr;
    Engine::ContentFitter* Fitter = nullptr;
};

/// Where a part of the user interface lies: every object on a canvas has one, before its other components.
///
/// Its anchors are two points in the rectangle of the parent, given as shares of it. While both are the same point, the
/// rectangle has a size of its own and keeps its distance from there; where they lie apart it stretches with the
/// parent. Lengths are canvas units, y up. Turning and scaling are the object's, about the pivot.
class Rectangle final : public Component {
public:
    /// The rectangle of the object, which gets one if it has none.
    static Rectangle& Of(SceneObject& object);

    /// The usual places: the anchors with the pivot. `Fill…` stretches, `FillTop` along the upper edge.
    CLASS_ENUM(Place, int32_t, TopLeft, Top, TopRight, FillTop, Left, Center, Right, FillMiddle, BottomLeft, Bottom,
               BottomRight, FillBottom, FillLeft, FillCenter, FillRight, Fill, Free);
    Place Anchor() const;
    void SetAnchor(Place place);

    Vector2 AnchorMin() const { return anchorMin_; }
    Vector2 AnchorMax() const { return anchorMax_; }
    void SetAnchors(Vector2 min, Vector2 max);
    /// A share of the rectangle.
    Vector2 Pivot() const { return pivot_; }
    void SetPivot(Vector2 pivot);

    /// The pivot's distance from the anchors. It and the object's position are one: writing one changes the other.
    Vector2 AnchoredPosition() const;
    void SetAnchoredPosition(Vector2 position);
    /// How much larger it is than the space between the anchors: its size while they are one point.
    Vector2 SizeDelta() const { return sizeDelta_; }
    void SetSizeDelta(Vector2 size);
    /// From the anchors to the corners.
    Vector2 LowerLeftOffset() const;
    void SetLowerLeftOffset(Vector2 offset);
    Vector2 UpperRightOffset() const;
    void SetUpperRightOffset(Vector2 offset);

    Vector2 Size() const;
    /// Whatever the anchors are.
    void SetSize(Axis axis, float size);
    /// In its own coordinates: the pivot is their origin.
    Engine::Rect Rect() const;
    /// Lower left, upper left, upper right, lower right.
    std::array<Vector3, 4> WorldCorners() const;
    /// Around it, in the coordinates of another object.
    Engine::Rect BoundsIn(const SceneObject& container) const;

    /// Where a point of the screen lies in its coordinates. On an overlay canvas there is no camera. None when the
    /// camera looks past its plane.
    std::optional<Vector2> ToLocal(Vector2 screenPoint, const Camera* camera) const;
    bool Contains(Vector2 screenPoint, const Camera* camera) const;

    /// The size has changed, or where it lies about the pivot.
    Event<> DimensionsChanged;

    /// Lays out everything below it now instead of at the end of the frame.
    void ForceLayout();

    void OnEnable() override { Update(); }

    static void Fields(auto&& f) {
        f(Member<&Rectangle::Anchor>, &Rectangle::SetAnchor);
        f(Member<&Rectangle::anchorMin_>);
        f(Member<&Rectangle::anchorMax_>);
        f(Member<&Rectangle::pivot_>);
        f("Position", &Rectangle::AnchoredPosition, &Rectangle::SetAnchoredPosition);
        f("Size", &Rectangle::OwnSize, &Rectangle::SetSizeDelta);
    }

    // For the toolkit itself:

    const RectangleRoles& Roles() const { return roles_; }
    template <class T>
    void Enter(T* RectangleRoles::*role, T* component) {
        roles_.*role = component;
        Touch();
    }
    template <class T>
    void Leave(T* RectangleRoles::*role, T* component) {
        if (roles_.*role == component) roles_.*role = nullptr;
        Touch();
    }
    /// Something about this object has changed that layout or picture depend on.
    void Touch() { revision_ = ++revisions_; }
    /// Never the same for two rectangles or two states.
    uint64_t Revision() const { return revision_; }

    /// What was asked for, while `SizeDelta` may be the work of a layout group.
    Vector2 OwnSize() const { return ownSize_; }
    /// For layout groups: from the parent's left or upper edge.
    void PlaceInGroup(Axis axis, float position, float size);

    /// Brings size and place in line with the parent's, which must be right already; goes on to the children when the
    /// size changes. Code that walks a canvas from the root down calls it, and then needs no more than `Fitted`.
    void Fit();
    /// What `Rect` was at the last fit.
    Engine::Rect Fitted() const { return {-size_.X * pivot_.X, -size_.Y * pivot_.Y, size_.X, size_.Y}; }

private:
    const Rectangle* Parent() const;
    /// Fits all from the root down to this one.
    void Update() const;
    void Changed();

    Vector2 anchorMin_{0.5f, 0.5f}, anchorMax_{0.5f, 0.5f}, pivot_{0.5f, 0.5f};
    Vector2 anchoredPosition_, sizeDelta_{100, 100}, ownSize_{100, 100};
    Vector2 size_, fittedPivot_;
    Vector2 placed_;  // where `Fit` left the object: elsewhere means that other code moved it
    RectangleRoles roles_;
    uint64_t revision_ = ++revisions_;
    static inline uint64_t revisions_ = 0;
};

}  // namespace Engine
