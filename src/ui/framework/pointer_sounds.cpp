/*
 * Plays sounds for pointer events and toggles an overlay while a pointer is down. OnPointerDown
 * looks up the current audio controller and hands it to the virtual Play, where subclasses choose
 * the sound and its condition; without a controller the press stays silent.
 */
#include "ui/framework/pointer_sounds.h"

#include "client/context/audio_controller.h"
#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/ui/button.h"

namespace Vornholt::UI {

using Engine::PointerEvent;

namespace {
static_assert(Engine::Registered<ClickOnPointerDown, NoClickOnPointerDown, BackButtonClickOnPointerDown,
                                 ClickNegativeOnPointerDown, ClickPositiveOnPointerDown, TabHeaderClickOnPointerDown,
                                 FilterSoundOnPointerDown, ClickOnPointerClick, OverlayOnPointerDown>);
}

void ClickOnPointerDown::OnPointerDown(PointerEvent&) {
    if (AudioController* audio = AudioController::Current()) Play(*audio);
}

// False without a Button on the same object as well as for a disabled one, so the subclasses that
// ask stay silent in both cases.
bool ClickOnPointerDown::HasInteractableButton() const {
    const auto* button = Object()->GetComponent<Engine::Button>();
    return button && button->Interactable();
}

void ClickOnPointerDown::Play(AudioController& audio) {
    // Asks for the wider Control, so the default click is not limited to a Button.
    const auto* control = Object()->GetComponent<Engine::Control>();
    if (control && control->Interactable()) audio.PlayDefaultClickSound();
}

void BackButtonClickOnPointerDown::Play(AudioController& audio) { audio.PlayBackCloseButtonClickSound(); }

void ClickNegativeOnPointerDown::Play(AudioController& audio) {
    if (HasInteractableButton()) audio.PlayAbortButtonClickSound();
}

void ClickPositiveOnPointerDown::Play(AudioController& audio) {
    if (HasInteractableButton()) audio.PlayConfirmButtonClickSound();
}

void TabHeaderClickOnPointerDown::Play(AudioController& audio) {
    // One variable serves all tab headers. The exchange stores this header and returns the one
    // before: pressing A, A, B, A sounds for the first A, for B and for the last A.
    static Ref<TabHeaderClickOnPointerDown> mostRecentClicked;
    if (std::exchange(mostRecentClicked, this) != this) audio.PlayTabHeaderClickSound();
}

void FilterSoundOnPointerDown::Play(AudioController& audio) {
    if (HasInteractableButton()) audio.PlayTabFilterClickSound();
}

void ClickOnPointerClick::OnPointerClick(PointerEvent&) {
    if (auto* audio = Game::Client::AudioController::Current()) audio->PlayDefaultClickSound();
}

// Hides the overlay at the start, however the layout left it.
void OverlayOnPointerDown::OnWake() { Overlay->SetActive(false); }
void OverlayOnPointerDown::OnPointerDown(PointerEvent&) { Overlay->SetActive(true); }
void OverlayOnPointerDown::OnPointerUp(PointerEvent&) { Overlay->SetActive(false); }

}  // namespace Vornholt::UI
