#pragma once

#include <optional>

#include "engine/core/component.h"
#include "engine/core/enum.h"
#include "engine/core/fields.h"
#include "engine/ui/pointer_event.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/widget_event.h"

namespace Engine {

class Scrollbar;

/// Shows a part of something larger, which is moved by dragging, by the wheel or by scrollbars. The content lies
/// directly below the viewport.
class ScrollView : public Component,
                   public BeginDragHandler,
                   public DragHandler,
                   public EndDragHandler,
                   public ScrollHandler {
public:
    /// What happens to content that is pulled beyond its end: it gives way and springs back, it stops there, or it
    /// stays where it is put, as the last page of a book that is not full.
    CLASS_ENUM(EndKind, int32_t, Elastic, Firm, Open);

    bool Horizontal = false, Vertical = true;

    Rectangle* Content() const { return content_.Get(); }
    Rectangle* Viewport() const { return viewport_.Get(); }
    Scrollbar* HorizontalScrollbar() const { return horizontalScrollbar_.Get(); }
    Scrollbar* VerticalScrollbar() const { return verticalScrollbar_.Get(); }

    /// 0 to 1, beyond that while it is pulled over an end; vertically 1 is the top.
    Vector2 NormalizedPosition() const { return {PositionAlong(Axis::Horizontal), PositionAlong(Axis::Vertical)}; }
    void SetNormalizedPosition(Vector2 position);
    float PositionAlong(Axis axis) const;
    void SetPositionAlong(Axis axis, float position);

    /// The normalized position, changed by the player or by code.
    WidgetEvent<float, float> Moved;

    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    void OnScroll(PointerEvent& event) override;
    void OnEnable() override;
    void OnLateFrame() override;

    static void Fields(auto&& f) {
        f(Member<&ScrollView::Horizontal>);
        f(Member<&ScrollView::Vertical>);
        f(Member<&ScrollView::content_>);
        f(Member<&ScrollView::viewport_>);
        f(Member<&ScrollView::horizontalScrollbar_>);
        f(Member<&ScrollView::verticalScrollbar_>);
        f(Member<&ScrollView::ends_>);
        f(Member<&ScrollView::inertia_>);
        f(Member<&ScrollView::Moved>);
    }

private:
    bool Scrolls(Axis axis) const { return axis == Axis::Horizontal ? Horizontal : Vertical; }
    /// How much of the content does not fit into the viewport.
    float Hidden(Axis axis) const;
    /// How far the content lies beyond an end that holds it, as the offset back to it.
    float WayBack(Axis axis) const;
    void MoveContent(Axis axis, float distance);
    void Settle(Axis axis, float seconds);
    void ShowPosition();
    void ConnectScrollbar(Scrollbar* scrollbar, Axis axis);

    Ref<Rectangle> content_, viewport_;
    Ref<Scrollbar> horizontalScrollbar_, verticalScrollbar_;
    EndKind ends_ = EndKind::Elastic;
    bool inertia_ = true;    // goes on when let go
    bool hasMoved_[2] = {};  // along each axis: else the content stands where the layout wants it
    bool isDragged_ = false;
    Vector2 grabbedAt_, contentAt_;  // where the pointer and the content were when the drag began
    Vector2 lastAt_, velocity_;      // in the last frame; units per second
    std::optional<Vector2> known_;   // the position last told
};

}  // namespace Engine
