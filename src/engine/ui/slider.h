#pragma once

#include <functional>
#include <optional>

#include "engine/core/enum.h"
#include "engine/ui/control.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/widget_event.h"

namespace Engine {

/// A value between two others, shown by how far a rectangle fills its parent. Players may drag it, or it is only shown.
class Slider : public Control, public DragHandler {
public:
    float Value() const { return value_; }
    /// Clamped.
    void SetValue(float value);
    /// Without an event.
    void SetSilently(float value);
    float Minimum() const { return minimum_; }
    void SetMinimum(float minimum);
    float Maximum() const { return maximum_; }
    void SetMaximum(float maximum);

    /// The new value, changed by the player or by code.
    WidgetEvent<float> Changed;

    Rectangle* FillRectangle() const { return fill_.Get(); }

    void OnPointerDown(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEnable() override;

    static void Fields(auto&& f) {
        f(Extends<Slider, Control>);
        f(Member<&Slider::minimum_>);
        f(Member<&Slider::maximum_>);
        f(Member<&Slider::value_>);
        f(Member<&Slider::step_>);
        f(Member<&Slider::fill_>);
        f(Member<&Slider::handle_>);
        f(Member<&Slider::Changed>);
    }

private:
    float Clamped(float value) const;
    /// Between minimum and maximum.
    float Share() const;
    void Follow(const PointerEvent& event);
    void Show();

    float minimum_ = 0, maximum_ = 1, value_ = 0;
    float step_ = 0;                // 0: any value
    Ref<Rectangle> fill_, handle_;  // their parents are the whole track
};

/// Where a view stands over something larger: a handle as long as the visible part. It belongs to a scroll view.
class Scrollbar final : public Control, public DragHandler {
public:
    CLASS_ENUM(Direction, int32_t, Right, Up);

    /// Who follows the handle when the player moves it.
    std::function<void(float position)> Moved;

    /// Position and visible share, 0 to 1.
    void Show(float position, float size);

    void OnPointerDown(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;

    static void Fields(auto&& f) {
        f(Extends<Scrollbar, Control>);
        f(Member<&Scrollbar::handle_>);
        f(Member<&Scrollbar::direction_>);
    }

private:
    /// Where the pointer stands on the track.
    std::optional<float> ShareAt(const PointerEvent& event) const;
    float Start() const;

    Ref<Rectangle> handle_;  // its parent is the whole track
    Direction direction_ = Direction::Up;
    float position_ = 0, size_ = 1;
    float grabbedAt_ = 0;  // how far from the handle's start the pointer holds it
};

}  // namespace Engine
