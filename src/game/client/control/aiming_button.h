#pragma once

#include "engine/ui/pointer_event.h"
#include "game/client/client_behaviour.h"

namespace Vornholt::Game::Client {

/// What the player controller knows of the HUD's skill buttons: while one is in target mode, it gets the taps and drags
/// on the battlefield.
class AimingButton : public ClientBehaviour,
                     public Engine::BeginDragHandler,
                     public Engine::DragHandler,
                     public Engine::EndDragHandler {
public:
    /// After each request that has a target.
    Engine::Event<> OnSkillActivated;

    virtual bool TargetModeActive() const = 0;
    virtual void SetTargetModeActive(bool active) = 0;
    virtual void ForceEndDrag() = 0;
};

}  // namespace Vornholt::Game::Client
