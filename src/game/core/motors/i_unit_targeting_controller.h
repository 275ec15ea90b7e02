#pragma once

#include "engine/core/ref.h"

namespace Vornholt::Game::Core {

class UnitTargetingMotor;

/// A party that directs a motor: the player, the automatic attack, a skill, the other side. One that dies leaves its
/// motors by itself: the controller that waits gets its turn with the motor's next step.
class IUnitTargetingController {
public:
    IUnitTargetingController() = default;
    IUnitTargetingController(const IUnitTargetingController&) = delete;
    IUnitTargetingController& operator=(const IUnitTargetingController&) = delete;

    /// The motor takes targets from now on. Comes again when the active controller asks again.
    virtual void OnTargetingMotorAcquired(UnitTargetingMotor& motor) = 0;
    virtual void OnTargetingMotorLost(UnitTargetingMotor& motor) = 0;
    virtual void OnTargetingMotorTargetingFailed(UnitTargetingMotor& motor) = 0;
    /// Turrets tell it in every tick in which they point at a target within range.
    virtual void OnTargetingMotorTargetingFinished(UnitTargetingMotor& motor) = 0;

protected:
    ~IUnitTargetingController() = default;

private:
    friend class UnitTargetingMotor;
    struct Life final : Engine::Referable {
        explicit Life(IUnitTargetingController& owner) : Owner(owner) {}
        IUnitTargetingController& Owner;
    };
    Life life_{*this};
};

}  // namespace Vornholt::Game::Core
