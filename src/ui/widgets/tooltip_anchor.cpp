/*
 * Turns a held press into a panel. OnPointerDown notes the time, OnFrame waits for the threshold
 * and calls ShowTooltip, and PlaceTooltip finishes the work at the end of the frame, once the
 * panel has a size. A release, a disable and, if so set, a drag meet in EndPress, which destroys
 * the panel. TooltipControl fills the data of the anchor from a binding.
 */
#include "ui/widgets/tooltip_anchor.h"

#include "client/context/audio_controller.h"
#include "engine/core/field_table.h"
#include "engine/core/time.h"
#include "engine/input/input.h"
#include "engine/ui/canvas.h"
#include "game/core/skill/i_tooltip_provider.h"
#include "ui/framework/abstract_tooltip.h"
#include "ui/widgets/custom_canvas_scaler.h"
#include "ui/widgets/i_hud.h"
#include "ui/widgets/scene_singleton.h"

namespace Vornholt::UI {

namespace {

static_assert(Engine::Registered<TooltipAnchor, TooltipControl, TooltipPresenterControl>);

Vector2 OffsetTowards(TooltipPosition position, Vector2 distance) {
    switch (position) {
        case TooltipPosition::Above:
            return {0, distance.Y};
        case TooltipPosition::Right:
            return {distance.X, 0};
        case TooltipPosition::Below:
            return {0, -distance.Y};
        case TooltipPosition::Left:
            return {-distance.X, 0};
    }
    return {};
}

}  // namespace

// Null must become an empty any: one that held a null pointer would pass the has_value test in
// ShowTooltip.
void TooltipAnchor::SetProvider(const ITooltipProvider* provider) { Data = provider ? std::any(provider) : std::any(); }

void TooltipAnchor::OnPointerDown(Engine::PointerEvent& event) {
    if (event.Used || isPointerDown_) return;
    timePressStarted_ = Engine::Time::GameTime();
    isPointerDown_ = true;
    longPressTriggered_ = false;
}

void TooltipAnchor::OnPointerUp(Engine::PointerEvent& event) {
    // Marks the release that ends a long press as used; that of a tap goes on unmarked.
    if (longPressTriggered_) event.Used = true;
    EndPress();
}

void TooltipAnchor::OnBeginDrag(Engine::PointerEvent& event) {
    if (CloseTooltipAfterDrag) OnPointerUp(event);
}

void TooltipAnchor::OnFrame() {
    if (!isPointerDown_) return;
    // With a threshold of 0 the first frame after the press opens the panel.
    if (!longPressTriggered_ && Engine::Time::GameTime() - timePressStarted_ >= DurationThreshold) {
        DurationThreshold > 0 ? PlayLongTouchSound() : PlayClickSound();
        longPressTriggered_ = true;
        ShowTooltip();
    }
    // The release may never have reached this object.
    if (longPressTriggered_ && !Engine::Input::IsAnyPointerHeld()) EndPress();
}

void TooltipAnchor::OnDisable() { EndPress(); }

void TooltipAnchor::ShowTooltip() {
    if (!Data.has_value()) return;
    instance_ = Engine::Instantiate(*ObjectTemplate, Object());
    if (auto* tooltip = instance_->GetComponent<AbstractTooltip>()) tooltip->PopulateUI(Data);
    StartRoutine(PlaceTooltip());
}

void TooltipAnchor::EndPress() {
    isPointerDown_ = false;
    if (instance_) Engine::Destroy(instance_.Get());
}

/// The panel knows its size only after the layout of this frame.
Engine::Routine TooltipAnchor::PlaceTooltip() {
    co_await Engine::EndOfFrame();
    // The press may have ended during the wait.
    if (!instance_) co_return;
    Engine::Rectangle& panel = Engine::Rectangle::Of(*instance_);
    // Half of both sizes together is the distance between the centres at which the edges touch: an
    // object 100 wide, a panel 300 wide at scale 1 and a padding of 10 give 200 + 10 = 210 to the
    // side.
    const Vector2 sizes = Engine::Rectangle::Of(*Object()).Size() + panel.Size() * instance_->LocalScale().X;
    panel.SetAnchoredPosition(OffsetTowards(Position, sizes / 2 + Vector2{Padding, Padding}));
    if (const auto* scaler = Object()->GetComponentInParent<CustomCanvasScaler>()) scaler->KeepInside(panel);
    const IHud* hud = IHud::Find();
    // Changes the parent only now, because the offset above counts from the anchor.
    instance_->SetParent(hud ? hud->TooltipParent() : TooltipPresenterControl::Current().Object());
    // Comes last, so that a panel whose template starts transparent is not seen before it is in
    // place.
    if (auto* group = instance_->GetComponent<Engine::CanvasGroup>()) group->SetAlpha(1);
}

void TooltipControl::CreateBindings() {
    Bind(Tooltip, [this](const BindingSource& provider) {
        provider_ = provider;
        if (auto* anchor = Object()->GetComponent<TooltipAnchor>())
            anchor->SetProvider(provider.As<ITooltipProvider>());
    });
}

TooltipPresenterControl& TooltipPresenterControl::Current() {
    return RequireSceneSingleton(FindSceneSingleton<TooltipPresenterControl>("Tooltip"),
                                 "No TooltipPresenterControl found");
}

}  // namespace Vornholt::UI
