/*
 * Slides a panel and its button between two places. A toggle moves the target positions and flips
 * Hidden, and the frame step eases both objects towards the targets until the panel is there.
 * Hidden also decides the look, which each subclass draws in ShowState. OnStart must run before
 * any slide, since it takes the first targets from the layout.
 */
#include "ui/widgets/hide_button.h"

#include "client/context/audio_controller.h"
#include "engine/animation/animation_operation.h"
#include "engine/core/field_table.h"
#include "engine/core/time.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "game/core/loading/common_context.h"
#include "ui/framework/interface_resources.h"

namespace Vornholt::UI {

using Engine::Rectangle;

namespace {

static_assert(Engine::Registered<HideButton, OldHideButton>);
const Engine::AnimationOperation operations[] = {{"TogglePosition", &SlideButton::TogglePosition},
                                                 {"ToHidePosition", &SlideButton::ToHidePosition}};

// Indexed by DirectionToMove, as the way to hide: right, left, up, down.
constexpr Vector2 hideDirections[] = {{1, 0}, {-1, 0}, {0, 1}, {0, -1}};

}  // namespace

void SlideButton::OnStart() {
    panelTarget_ = ObjectToHide->AnchoredPosition();
    buttonTarget_ = Rectangle::Of(*Object()).AnchoredPosition();
    ShowState();
}

void SlideButton::TogglePosition() { SlideTo(!Hidden); }

// Brings a hidden panel back and does nothing otherwise. It skips the sound and the timer of
// HideButton's toggle.
void SlideButton::ToHidePosition() {
    if (Hidden) SlideTo(false);
}

// Must be called with the opposite of Hidden, because the shift is relative: a panel 300 wide that
// hides to the right goes from 0 to 300 and back. Shifting the targets, not the current positions,
// keeps a toggle in mid-slide exact.
void SlideButton::SlideTo(bool hidden) {
    const Vector2 direction = Engine::At(hideDirections, DirectionToMove) * (hidden ? 1.f : -1.f);
    const Vector2 size = ObjectToHide->SizeDelta();
    panelTarget_ += {direction.X * size.X, direction.Y * size.Y};
    buttonTarget_ += direction * ButtonMoveDistance;
    Hidden = hidden;
    isMoving_ = true;
    ShowState();
}

void SlideButton::OnFrame() {
    if (!isMoving_) return;
    const auto approach = [this](Rectangle& rectangle, Vector2 target) {
        // AnimationTime acts as a rate, not a duration: 6 at 60 frames per second covers a tenth
        // of the remaining way each frame.
        rectangle.SetAnchoredPosition(
            Lerp(rectangle.AnchoredPosition(), target, AnimationTime * Engine::Time::FrameTime()));
    };
    approach(*ObjectToHide, panelTarget_);
    approach(Rectangle::Of(*Object()), buttonTarget_);
    // Easing by shares never quite arrives, so the slide ends within 0.01 of the panel's target.
    isMoving_ = (ObjectToHide->AnchoredPosition() - panelTarget_).Magnitude() >= 0.01f;
}

void HideButton::OnStart() {
    SlideButton::OnStart();
    // Draws again once the bundles are loaded, as GetSprite may then find other sprites.
    bundlesLoaded_ = Game::Core::CommonContext::Current().OnAssetBundlesLoaded.Subscribe([this] { ShowState(); });
}

void HideButton::TogglePosition() {
    if (auto* audio = Game::Client::AudioController::Current()) audio->PlayMenuOpenSound();
    SlideButton::TogglePosition();
    // An older timer would hide a reopened panel too early.
    autohide_.Stop();
    if (!Hidden && AutohideTime > 0) autohide_ = StartRoutine(Autohide());
}

Engine::Routine HideButton::Autohide() {
    co_await Engine::Seconds(AutohideTime);
    if (!Hidden) TogglePosition();
}

void HideButton::ShowState() {
    if (!Button) return;
    const auto& context = Game::Core::CommonContext::Current();
    // The graphic must be an image, be it the button's target or the one on its own object.
    Engine::Graphic* target = Button->Target ? Button->Target.Get() : Button->Object()->GetComponent<Engine::Graphic>();
    Engine::Require(dynamic_cast<Engine::Image*>(target))
        .SetSprite(context.GetSprite(Hidden ? ClosedIdle : OpenedIdle));
    Button->PressedSprite = context.GetSprite(Hidden ? ClosedPushed : OpenedPushed);
    Button->HighlightedSprite = Button->DisabledSprite = nullptr;
}

void OldHideButton::OnStart() {
    SlideButton::OnStart();
    ShowReleased();
}

void OldHideButton::ShowState() {
    Icon->SetActive(Hidden);
    HideIcon->SetActive(!Hidden);
}

void OldHideButton::ShowReleased() {
    Pushed->SetActive(false);
    // A border without a sprite is fully transparent at rest and gets a colour only while pushed.
    Border->SetColor(Border->Sprite() ? UserInterfaceResources::Instance()->Interface.Idle : Color{0, 0, 0, 0});
}

void OldHideButton::OnPointerDown(Engine::PointerEvent&) {
    Pushed->SetActive(true);
    Border->SetColor(UserInterfaceResources::Instance()->Interface.Pushed);
}

void OldHideButton::OnPointerUp(Engine::PointerEvent&) {
    PlayClickSound();
    ShowReleased();
}

}  // namespace Vornholt::UI
