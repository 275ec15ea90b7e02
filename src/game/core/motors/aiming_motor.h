#pragma once

#include "game/core/motors/unit_targeting_motor.h"

namespace Vornholt::Game::Core {

class AnimationOverwriter;
struct IUnit;

/// Aims at the target of its command, and tells its controller in every tick in which it points there and the unit is
/// within range. The command stays current until it is replaced or the target is lost.
class AimingMotor : public UnitTargetingMotor {
public:
    void SimulateNextTick(uint32_t currentTick) override;
    virtual void Simulate(uint32_t tick, float seconds) = 0;

    /// From one yaw to the other, more than -180 and up to 180 degrees.
    static float GetDeltaYRotation(float rotationEuler2, float rotationEuler1);

protected:
    AimingMotor(Common::TargetingSystem system, IUnit& source, IMapService& mapService);

    void OnControllerDisconnected() override;

    bool IsOverdue(uint32_t tick) const { return stopTargetingTick_ != 0 && tick >= stopTargetingTick_; }
    /// When the unit is dead, or its target is gone, dead or out of sight.
    void InterruptIfLost();
    bool HasTarget() const { return Command().TargetingType != Common::TargetingType::None && !Finished(); }
    /// Degrees about the vertical axis from where something looks to the target, -180 to 180.
    float AngleToTarget(const Vector3& position, const Vector3& forward) const;
    void FireIfInRange();

    IUnit& source_;
    /// A second after the controller has gone; 0 for none.
    uint32_t stopTargetingTick_ = 0;

private:
    Vector3 GetMovementDirection(const Vector3& sourcePos) const;
    float GetMovementDistance(const Vector3& refPos) const;

    Engine::Subscription newCommandEndsDeadline_;
};

/// Turns a turret. Without a target the turret goes back to the front.
class TankTurretMotor : public AimingMotor {
public:
    TankTurretMotor(Common::TargetingSystem system, AnimationOverwriter* animationOverwriter, IUnit& sourceUnit,
                    SceneObject& sourceTurret, IMapService& mapService);

    void Simulate(uint32_t tick, float seconds) override;
    void Reset() override;
    /// The turret's angle on its hull, 0 to 360 degrees.
    float Rotation() const;

protected:
    /// Turns the turret and its bone, which animations move.
    void SetTurretRotation(const Quaternion& localRotation);

    const Engine::Ref<SceneObject> turret_;

private:
    const Engine::Ref<AnimationOverwriter> animationOverwriter_;
};

/// For weapons without a turret: turning is the hull's work, here stands only whether it faces the target.
class TankNoneMotor : public AimingMotor {
public:
    TankNoneMotor(Common::TargetingSystem system, IUnit& sourceUnit, IMapService& mapService)
        : AimingMotor(system, sourceUnit, mapService) {}

    void Simulate(uint32_t tick, float seconds) override;
};

}  // namespace Vornholt::Game::Core
