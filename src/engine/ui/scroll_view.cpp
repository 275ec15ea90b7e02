/*
 * Moves a content rectangle within a viewport by drag, wheel, scrollbar or code, and lets it coast
 * or spring back afterwards. Input handlers shift the content's anchored position through
 * `MoveContent`, and `WayBack` measures how far it then lies past an end. Once per late frame the
 * view either samples the drag speed or, when not dragged, lets `Settle` spend it. `ShowPosition`
 * ends these paths: it updates the scrollbars and reports a changed position.
 */
#include "engine/ui/scroll_view.h"

#include <algorithm>
#include <cmath>

#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/render/camera.h"
#include "engine/ui/slider.h"

namespace Engine {

namespace {

static_assert(Registered<ScrollView>);

constexpr float unitsPerWheelTurn = 60;
constexpr float slowDown = 0.1f;  // of the speed is left after a second
constexpr float springBack = 12;  // share of the way back per second
constexpr float rubber = 0.55f;   // how far the content follows beyond an end
constexpr float standing = 1;     // units per second that nobody sees

constexpr Axis axes[] = {Axis::Horizontal, Axis::Vertical};

struct Stretch {
    float Min, Max;
};

/// Where the content begins and ends, in the coordinates of the viewport.
Stretch Extent(const Rectangle& content, Axis axis) {
    // `Rect` fits the content first, which may move the object whose place is read next. The sums
    // take in scale but not rotation, and they hold only while the content is a direct child of
    // the viewport.
    const Rect rect = content.Rect();
    const Vector3 &place = content.Object()->LocalPosition(), &scale = content.Object()->LocalScale();
    if (axis == Axis::Horizontal) return {place.X + rect.X * scale.X, place.X + (rect.X + rect.Width) * scale.X};
    return {place.Y + rect.Y * scale.Y, place.Y + (rect.Y + rect.Height) * scale.Y};
}

Stretch Room(const Rectangle& viewport, Axis axis) {
    const Rect rect = viewport.Rect();
    return axis == Axis::Horizontal ? Stretch{rect.X, rect.X + rect.Width} : Stretch{rect.Y, rect.Y + rect.Height};
}

}  // namespace

float ScrollView::Hidden(Axis axis) const {
    if (!content_ || !viewport_) return 0;
    const Stretch content = Extent(*content_, axis), room = Room(*viewport_, axis);
    // Negative when the content is smaller than the viewport.
    return (content.Max - content.Min) - (room.Max - room.Min);
}

float ScrollView::PositionAlong(Axis axis) const {
    const float hidden = Hidden(axis);
    // Content that fits counts as standing at the left or at the top. The negated test also
    // catches not-a-number and keeps the division below away from zero.
    if (!(hidden > 0.01f)) return axis == Axis::Horizontal ? 0 : 1;
    // With the viewport from 0 to 300 and the content from -200 to 800, 700 units are hidden and
    // the position is 200 / 700, about 0.29.
    return (Room(*viewport_, axis).Min - Extent(*content_, axis).Min) / hidden;
}

void ScrollView::SetPositionAlong(Axis axis, float position) {
    // The other axis gets its present position back, so its distance comes out as 0 and it is not
    // marked as moved.
    Vector2 place = NormalizedPosition();
    Along(place, axis) = position;
    SetNormalizedPosition(place);
}

void ScrollView::SetNormalizedPosition(Vector2 position) {
    velocity_ = {};
    for (const Axis axis : axes) {
        // A higher position means content farther left or down: from 0.2 to 0.5 with 700 hidden is
        // a move of -210. The position is not clamped here; unless the ends are open, `Settle`
        // brings back what lies beyond them.
        if (Hidden(axis) > 0.01f) MoveContent(axis, (PositionAlong(axis) - Along(position, axis)) * Hidden(axis));
    }
    ShowPosition();
}

// Needs both content and viewport, which its callers check.
float ScrollView::WayBack(Axis axis) const {
    if (ends_ == EndKind::Open) return 0;
    const Stretch content = Extent(*content_, axis), room = Room(*viewport_, axis);
    if (Hidden(axis) <= 0) return axis == Axis::Horizontal ? room.Min - content.Min : room.Max - content.Max;
    // The content is larger than the viewport here, so at most one term differs from 0. In a
    // viewport from 0 to 300, content from 40 to 740 gives -40, and content from -500 to 200 gives
    // 100.
    return std::min(room.Min - content.Min, 0.f) + std::max(room.Max - content.Max, 0.f);
}

void ScrollView::MoveContent(Axis axis, float distance) {
    if (distance == 0) return;
    Vector2 place = content_->AnchoredPosition();
    Along(place, axis) += distance;
    content_->SetAnchoredPosition(place);
    hasMoved_[static_cast<int>(axis)] = true;
}

// ---- By hand ----

void ScrollView::OnBeginDrag(PointerEvent& event) {
    if (!content_ || !viewport_) return;
    isDragged_ = true;
    velocity_ = {};
    // Measured in the viewport, which stays put while the content moves under the pointer.
    grabbedAt_ = viewport_->ToLocal(event.PressPosition, event.PressCamera.Get()).value_or(Vector2{});
    contentAt_ = lastAt_ = content_->AnchoredPosition();
}

void ScrollView::OnDrag(PointerEvent& event) {
    if (!isDragged_ || !content_ || !viewport_) return;
    const auto pointer = viewport_->ToLocal(event.Position, event.PressCamera.Get());
    if (!pointer) return;
    // Counted from the start of the drag rather than from the last event, so the damping beyond an
    // end does not pile up.
    const Vector2 wanted = contentAt_ + *pointer - grabbedAt_;
    for (const Axis axis : axes) {
        if (!Scrolls(axis)) continue;
        // The content first goes where the pointer asks, so that `WayBack` can measure the full
        // overshoot; the second move takes back what the end does not allow.
        MoveContent(axis, Along(wanted, axis) - Along(content_->AnchoredPosition(), axis));
        const float back = WayBack(axis);
        const Stretch room = Room(*viewport_, axis);
        const float size = std::max(room.Max - room.Min, 1.f);
        // The farther it is pulled, the less it follows, and never farther than the viewport is large.
        const float follows = ends_ == EndKind::Elastic ? (1 - 1 / (std::abs(back) * rubber / size + 1)) * size : 0;
        // Pulled 100 beyond an end of a viewport 300 large, the content follows by (1 - 1 / 1.183)
        // * 300, about 46, and is moved back by the other 54. At a firm end it goes back all the
        // way.
        MoveContent(axis, back - std::copysign(follows, back));
    }
    ShowPosition();
}

void ScrollView::OnEndDrag(PointerEvent&) {
    isDragged_ = false;
    if (!inertia_) velocity_ = {};
}

void ScrollView::OnScroll(PointerEvent& event) {
    if (!content_ || !viewport_) return;
    velocity_ = {};
    // The wheel drives one axis, the vertical one when both are on.
    const Axis axis = Vertical ? Axis::Vertical : Axis::Horizontal;
    if (!Scrolls(axis)) return;
    MoveContent(axis, (axis == Axis::Vertical ? -event.Wheel.Y : event.Wheel.Y) * unitsPerWheelTurn);
    // Applied in full, so the wheel does not stretch even an elastic end.
    MoveContent(axis, WayBack(axis));
    ShowPosition();
}

// ---- By itself ----

void ScrollView::Settle(Axis axis, float seconds) {
    // An axis that does not scroll and was not moved by this view is left to the layout.
    if (!Scrolls(axis) && !hasMoved_[static_cast<int>(axis)]) return;
    float& speed = Along(velocity_, axis);
    const float back = WayBack(axis);
    if (back != 0) {
        speed = 0;
        const bool isThere = ends_ == EndKind::Firm || !Scrolls(axis) || std::abs(back) < 0.5f;
        // The exponential makes the return independent of the frame rate: a frame of 1/60 second
        // covers 1 - exp(-0.2), about 18% of what is left. Below half a unit it jumps, as the
        // curve alone would not arrive.
        MoveContent(axis, isThere ? back : back * (1 - std::exp(-springBack * seconds)));
    } else if (speed != 0) {
        MoveContent(axis, speed * seconds);
        // A speed of 600 is down to 60 after one second, however many frames that takes.
        speed *= std::pow(slowDown, seconds);
        if (std::abs(speed) < standing) speed = 0;
    }
}

void ScrollView::OnLateFrame() {
    if (!content_ || !viewport_) return;
    const float seconds = Time::FrameTime();
    if (!isDragged_) {
        for (const Axis axis : axes) Settle(axis, seconds);
    } else if (seconds > 0) {  // a finger that rests before it lets go throws nothing
        velocity_ = Lerp(velocity_, (content_->AnchoredPosition() - lastAt_) / seconds, 10 * seconds);
    }
    lastAt_ = content_->AnchoredPosition();
    ShowPosition();
}

void ScrollView::ShowPosition() {
    if (!content_ || !viewport_) return;
    const Vector2 position = NormalizedPosition();
    for (const Axis axis : axes) {
        Scrollbar* scrollbar = axis == Axis::Horizontal ? horizontalScrollbar_.Get() : verticalScrollbar_.Get();
        if (!scrollbar) continue;
        const Stretch room = Room(*viewport_, axis);
        const float size = room.Max - room.Min, hidden = std::max(Hidden(axis), 0.f);
        // The visible share: 300 units with 700 hidden give a handle of 0.3.
        scrollbar->Show(Along(position, axis), size > 0 ? size / (size + hidden) : 1);
    }
    // The comparison is with the position last told, not with that of the last frame, so slow
    // drift adds up until it counts as a change.
    if (known_ && position == *known_) return;
    // The first position is stored without an event. It is stored before listeners run, so one
    // that scrolls again compares with the new value.
    if (std::exchange(known_, position)) Moved.Raise(position.X, position.Y);
}

void ScrollView::ConnectScrollbar(Scrollbar* scrollbar, Axis axis) {
    if (!scrollbar) return;
    // Replaces any earlier follower of the scrollbar. The reference is tested at each call because
    // the scrollbar may outlive the view.
    scrollbar->Moved = [view = Ref<ScrollView>(this), axis](float position) {
        if (view) view->SetPositionAlong(axis, position);
    };
}

void ScrollView::OnEnable() {
    isDragged_ = false;
    velocity_ = {};
    ConnectScrollbar(horizontalScrollbar_.Get(), Axis::Horizontal);
    ConnectScrollbar(verticalScrollbar_.Get(), Axis::Vertical);
}

}  // namespace Engine
