/*
 * Turns pointer positions into values for sliders and scrollbars, and values into anchors of their
 * parts. Both measure the pointer as a share of the part's parent, the track, and place a part by
 * setting its anchors to shares of that track. A slider keeps its own value and raises an event
 * when it changes. A scrollbar only reports the wanted position through `Moved`; its handle moves
 * when its owner calls `Show`.
 */
#include "engine/ui/slider.h"

#include <algorithm>
#include <cmath>

#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"

namespace Engine {

namespace {

static_assert(Registered<Slider>);
static_assert(Registered<Scrollbar>);

/// The way along which a part moves is its parent.
const Rectangle* WayOf(const Ref<Rectangle>& part) {
    return part && part->Object()->Parent() ? part->Object()->Parent()->GetComponent<Rectangle>() : nullptr;
}

/// Where a pointer stands on the way, as a share of it.
std::optional<float> ShareAt(const PointerEvent& event, const Rectangle* way, Axis axis) {
    const std::optional<Vector2> point = way ? way->ToLocal(event.Position, event.PressCamera.Get()) : std::nullopt;
    if (!point) return {};
    const Rect rect = way->Rect();
    const float share = axis == Axis::Horizontal ? (point->X - rect.X) / rect.Width : (point->Y - rect.Y) / rect.Height;
    // A track without length divides by zero; the infinite or undefined result counts as no hit.
    return std::isfinite(share) ? std::optional(share) : std::nullopt;
}

/// Lets a part reach over a stretch of its way.
void Place(Rectangle& part, Axis axis, float from, float to) {
    Vector2 min = part.AnchorMin(), max = part.AnchorMax();
    Along(min, axis) = from;
    Along(max, axis) = to;
    part.SetAnchors(min, max);
}

}  // namespace

// ---- Slider ----

float Slider::Clamped(float value) const {
    // Steps count from the minimum, and clamping comes after rounding. From 0 to 10 in steps of 4,
    // a value of 10 rounds to 12 and is cut back to 10, so the maximum can be reached off the
    // grid.
    if (step_ > 0) value = minimum_ + std::round((value - minimum_) / step_) * step_;
    return value > minimum_ ? std::min(value, std::max(minimum_, maximum_)) : minimum_;  // not-a-number is the minimum
}

float Slider::Share() const {
    const float share = (value_ - minimum_) / (maximum_ - minimum_);
    // With equal minimum and maximum the share is 0 / 0, which fails the comparison and becomes 0.
    return share > 0 ? std::min(share, 1.f) : 0;
}

void Slider::Show() {
    const float share = Share();
    if (fill_) Place(*fill_, Axis::Horizontal, 0, share);
    // Both anchors at one point: the handle keeps its own width and only moves.
    if (handle_) Place(*handle_, Axis::Horizontal, share, share);
}

void Slider::SetSilently(float value) {
    value_ = Clamped(value);
    Show();
}

void Slider::SetValue(float value) {
    const float before = value_;
    SetSilently(value);
    if (value_ != before) Changed.Raise(value_);
}

void Slider::SetMinimum(float minimum) {
    minimum_ = minimum;
    // Clamps the value anew and redraws; listeners hear of it only if the value had to change.
    SetValue(value_);
}

void Slider::SetMaximum(float maximum) {
    maximum_ = maximum;
    SetValue(value_);
}

void Slider::Follow(const PointerEvent& event) {
    if (!Interactable()) return;
    const std::optional<float> share = ShareAt(event, WayOf(handle_ ? handle_ : fill_), Axis::Horizontal);
    if (share) SetValue(minimum_ + (maximum_ - minimum_) * std::clamp(*share, 0.f, 1.f));
}

void Slider::OnPointerDown(PointerEvent& event) {
    Control::OnPointerDown(event);
    Follow(event);
}

void Slider::OnDrag(PointerEvent& event) { Follow(event); }

void Slider::OnEnable() {
    Control::OnEnable();
    // Brings a value loaded from the fields into range and places the parts, without an event.
    SetSilently(value_);
}

// ---- Scrollbar ----

float Scrollbar::Start() const { return std::clamp(position_, 0.f, 1.f) * (1 - size_); }

void Scrollbar::Show(float position, float size) {
    position_ = position;
    size_ = std::clamp(size, 0.f, 1.f);
    const Axis axis = direction_ == Direction::Right ? Axis::Horizontal : Axis::Vertical;
    if (!handle_) return;
    Place(*handle_, axis, Start(), Start() + size_);
    handle_->Object()->SetActive(size_ < 1);  // when all is seen there is nothing to scroll
}

std::optional<float> Scrollbar::ShareAt(const PointerEvent& event) const {
    return Engine::ShareAt(event, WayOf(handle_), direction_ == Direction::Right ? Axis::Horizontal : Axis::Vertical);
}

void Scrollbar::OnPointerDown(PointerEvent& event) {
    Control::OnPointerDown(event);
    const float grabbed = ShareAt(event).value_or(0) - Start();
    // With the handle from 0.35 to 0.65, a press at 0.45 holds it 0.1 from its start and leaves
    // the position at 0.5. A press at 0.9 misses it, so its middle is taken, and the drag below
    // sends it to the end.
    grabbedAt_ = grabbed >= 0 && grabbed <= size_ ? grabbed : size_ / 2;  // beside it: the handle comes
    OnDrag(event);
}

void Scrollbar::OnDrag(PointerEvent& event) {
    const std::optional<float> share = ShareAt(event);
    // A handle that fills the track has no way to travel, and the division below would be by zero.
    if (!share || !Interactable() || !Moved || size_ >= 1) return;
    Moved(std::clamp((*share - grabbedAt_) / (1 - size_), 0.f, 1.f));
}

}  // namespace Engine
