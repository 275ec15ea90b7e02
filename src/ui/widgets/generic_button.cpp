/*
 * Draws buttons and tab headers by polling: the pointer handlers just record whether a control is
 * held, and the frame step turns this and the other flags into colours and sprites. Button and tab
 * share one unselected look, which a selected button replaces and a tab that is on leaves alone.
 * The toggle has no frame step and swaps its sprite when its value changes.
 */
#include "ui/widgets/generic_button.h"

#include "client/context/audio_controller.h"
#include "engine/core/field_table.h"
#include "engine/core/require.h"
#include "engine/core/time.h"
#include "engine/input/input.h"
#include "ui/framework/interface_resources.h"

namespace Vornholt::UI {

using Engine::Image;
using Settings = Game::Client::InterfaceSettings;

namespace {

static_assert(Engine::Registered<GenericButton, GenericTab, GenericToggle>);

const Settings& Look() { return UserInterfaceResources::Instance()->Interface; }

// Holds pointers to members, which are applied to the settings only when drawing. ByColor must
// keep the order of the ButtonColor enum.
constexpr struct Backgrounds {
    Ref<Engine::Sprite> Settings::*ByColor[3], Settings::*Selected, Settings::*Disabled;
} small{
    {&Settings::ButtonBackgroundSmallBlue, &Settings::ButtonBackgroundSmallGreen, &Settings::ButtonBackgroundSmallRed},
    &Settings::ButtonBackgroundSmallSelected,
    &Settings::ButtonBackgroundSmallDisabled},
    large{{&Settings::ButtonBackgroundLargeBlue, &Settings::ButtonBackgroundLargeGreen,
           &Settings::ButtonBackgroundLargeRed},
          &Settings::ButtonBackgroundLargeSelected,
          &Settings::ButtonBackgroundLargeDisabled};

}  // namespace

void SelfDrawnControl::OnPointerClick(Engine::PointerEvent&) {
    if (!Interactable) return;
    PlayClickSound();
    OnClick.Raise();
}

void SelfDrawnControl::ShowUnselected() {
    const Settings& look = Look();
    // A control that is disabled while held must not look pushed.
    const bool isPushed = Interactable && pushed_;
    Border->SetColor(!Interactable ? look.Disabled : isPushed ? look.Pushed : look.Idle);
    Overlay->Object()->SetActive(isPushed);
    if (Icon) Icon->SetColor(isPushed ? look.Pushed : look.InactiveTabColor);
}

void GenericButton::OnFrame() {
    if (!Engine::Input::IsAnyPointerHeld()) pushed_ = false;  // the release may have gone elsewhere
    // Packs three flags into one number, so pushed and interactable give 1 + 4 = 5. The initial -1
    // matches no state, which makes the first frame draw.
    const int state = pushed_ | Selected << 1 | Interactable << 2;
    if (std::exchange(shownState_, state) == state) return;

    const Settings& look = Look();
    const Backgrounds& sprites = LargeButton ? large : small;
    // Selected goes before Interactable: a selected button keeps its selected sprite even when
    // disabled.
    const auto background = Selected       ? sprites.Selected
                            : Interactable ? Engine::At(sprites.ByColor, ButtonColor)
                                           : sprites.Disabled;
    Engine::Require(Object()->GetComponent<Image>()).SetSprite(look.*background);
    if (!Selected) return ShowUnselected();
    Border->SetColor(look.Pushed);
    Overlay->Object()->SetActive(false);
    if (Icon) Icon->SetColor(look.ActiveTabColor);
}

// The layout position is taken as that of the state isOn_ has at wake.
void GenericTab::OnWake() { targetPosition_ = Engine::Rectangle::Of(*Object()).AnchoredPosition(); }

void GenericTab::SetOn(bool on) {
    // The slide is relative, so a repeated call must not get past here: on takes x from 100 to 92,
    // off back to 100.
    if (std::exchange(isOn_, on) == on) return;
    constexpr float slide = 8;
    targetPosition_.X += on ? -slide : slide;
    Line->SetActive(!on);
    Background->SetSprite(on ? BackgroundActive : BackgroundIdle);
}

void GenericTab::OnFrame() {
    auto& rectangle = Engine::Rectangle::Of(*Object());
    // Covers a share of the remaining way each frame: at 60 frames per second a third, so 8 units
    // left become 5.3, then 3.6.
    if (rectangle.AnchoredPosition() != targetPosition_) {
        rectangle.SetAnchoredPosition(
            Lerp(rectangle.AnchoredPosition(), targetPosition_, 20 * Engine::Time::FrameTime()));
    }
    if (!isOn_) ShowUnselected();
}

// A click does not turn the tab on by itself; a listener has to call SetOn.
void GenericTab::OnPointerClick(Engine::PointerEvent& event) {
    if (!isOn_) SelfDrawnControl::OnPointerClick(event);
}

// The image is untouched until the value changes, so the layout must show the sprite of the
// initial value.
void GenericToggle::SetValue(bool value) {
    if (std::exchange(value_, value) == value) return;
    if (auto* image = Object()->GetComponent<Image>()) image->SetSprite(value ? OnSprite : OffSprite);
}

}  // namespace Vornholt::UI
