/*
 * A unit whose properties can be changed at will while real motors drive it. Its getters read Now
 * at every call, so a written value counts from the next query on. SetUpMotors supplies the
 * motors, SimulateNextTick advances them, and they work on the scene object through the unit's
 * position and rotation.
 */
#pragma once

#include <map>
#include <vector>

#include "game/core/models/model_components.h"
#include "game/core/motors/i_movement_motor.h"
#include "support/arena/plain_objects.h"

namespace Vornholt::Game::Core {

/// A unit to drive about. What a match would make of its specification, modifiers and skills, others write into `Now`.
class ArenaUnit final : public PlainUnit {
public:
    // The defaults describe a living, visible unit that is free to move, with no force acting on
    // it, so a test need only write what differs.
    struct Condition {
        float DriveSpeed = 12, TurnSpeed = 120, TraverseSpeedDPS = 180;
        float AttackRange = 30, AttackableRadius = 0;
        float MaxAccelerationMagnitudeMoS2 = 15, MaxDecelerationMagnitudeMoS2 = 30;
        bool Immobilized = false, Anchored = false, Unmoveable = false, IgnoreUnitCollisions = false;
        bool IsDead = false, IsVisible = true;
        std::shared_ptr<Core::MovementForce> MovementForce;
    };
    Condition Now;
    // Empty until someone fills it; until then FindSkeletonPoint returns null for every type.
    std::vector<SkeletonPoint> Skeleton;

    explicit ArenaUnit(SceneObject& object);

    /// The motors that a model asks for, in place of the old ones. The model belongs below the unit's object.
    void SetUpMotors(const SceneObject& model, IMapService& mapService);
    // Afterwards MovementMotor is null and Motor throws, until SetUpMotors is called again.
    void DropMotors();
    // Throws std::out_of_range for a system without a motor. After SetUpMotors there is at least
    // one for None.
    UnitTargetingMotor& Motor(Common::TargetingSystem system) const { return *motors_.at(system); }
    void SimulateNextTick(uint32_t tick);

    Vector3 Position() const override;
    void SetPosition(const Vector3& position) override;
    Quaternion Rotation() const override;
    void SetRotation(const Quaternion& rotation) override;
    SceneObject* UnitObject() const override { return object_.Get(); }
    const SkeletonPoint* FindSkeletonPoint(Common::SkeletonPointType type) const override;
    IMovementMotor* MovementMotor() const override { return movementMotor_.get(); }

    float DriveSpeed() const override { return Now.DriveSpeed; }
    float TurnSpeed() const override { return Now.TurnSpeed; }
    float TraverseSpeedDPS() const override { return Now.TraverseSpeedDPS; }
    float AttackRange() const override { return Now.AttackRange; }
    float AttackableRadius() const override { return Now.AttackableRadius; }
    float MaxAccelerationMagnitudeMoS2() const override { return Now.MaxAccelerationMagnitudeMoS2; }
    float MaxDecelerationMagnitudeMoS2() const override { return Now.MaxDecelerationMagnitudeMoS2; }
    bool Immobilized() const override { return Now.Immobilized; }
    bool Anchored() const override { return Now.Anchored; }
    bool Unmoveable() const override { return Now.Unmoveable; }
    bool IgnoreUnitCollisions() const override { return Now.IgnoreUnitCollisions; }
    bool IsDead() const override { return Now.IsDead; }
    // Derived from the same flag as IsDead, so the two cannot contradict each other.
    bool IsAlive() const override { return !Now.IsDead; }
    // The same answer for every team.
    bool IsVisible(Common::Team) const override { return Now.IsVisible; }
    std::shared_ptr<Core::MovementForce> MovementForce() const override { return Now.MovementForce; }
    const std::string& Name() const override;

private:
    // Bound for the unit's whole life, but it may become empty, which is why the accessors check
    // it.
    const Engine::Ref<SceneObject> object_;
    // Shared with whoever else holds a motor, so clearing the map does not necessarily destroy
    // them.
    std::map<Common::TargetingSystem, std::shared_ptr<UnitTargetingMotor>> motors_;
    std::shared_ptr<IMovementMotor> movementMotor_;  // one of them
};

}  // namespace Vornholt::Game::Core
