#pragma once

#include "engine/core/component.h"
#include "engine/ui/pointer_event.h"
#include "game/core/engine_names.h"

// The sounds of controls. They come when the finger goes down, so a control answers before it acts.
namespace Vornholt::Game::Client {
class AudioController;
}

namespace Vornholt::UI {

/// The usual click of a button or toggle, which bound controls add where the layout has chosen none of these.
class ClickOnPointerDown : public Component, public Engine::PointerDownHandler {
public:
    void OnPointerDown(Engine::PointerEvent& event) final;

    static void Fields(auto&&) {}

protected:
    using AudioController = Game::Client::AudioController;

    /// Only in a scene with an audio controller.
    virtual void Play(AudioController& audio);
    bool HasInteractableButton() const;
};

class NoClickOnPointerDown final : public ClickOnPointerDown {
    void Play(AudioController&) override {}
};

class BackButtonClickOnPointerDown final : public ClickOnPointerDown {
    void Play(AudioController& audio) override;
};

class ClickNegativeOnPointerDown final : public ClickOnPointerDown {
    void Play(AudioController& audio) override;
};

class ClickPositiveOnPointerDown final : public ClickOnPointerDown {
    void Play(AudioController& audio) override;
};

/// Silent when the same header is pressed again.
class TabHeaderClickOnPointerDown final : public ClickOnPointerDown {
    void Play(AudioController& audio) override;
};

class FilterSoundOnPointerDown final : public ClickOnPointerDown {
    void Play(AudioController& audio) override;
};

/// For a row of a list, which a finger may only want to drag.
class ClickOnPointerClick final : public Component, public Engine::PointerClickHandler {
public:
    void OnPointerClick(Engine::PointerEvent& event) override;

    static void Fields(auto&&) {}
};

/// Shows an object while the finger is down.
class OverlayOnPointerDown final : public Component,
                                   public Engine::PointerDownHandler,
                                   public Engine::PointerUpHandler {
public:
    Ref<SceneObject> Overlay;

    void OnWake() override;
    void OnPointerDown(Engine::PointerEvent& event) override;
    void OnPointerUp(Engine::PointerEvent& event) override;

    static void Fields(auto&& f) { f(Member<&OverlayOnPointerDown::Overlay>); }
};

}  // namespace Vornholt::UI
