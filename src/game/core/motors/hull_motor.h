#pragma once

#include "game/core/motors/i_movement_motor.h"
#include "game/core/motors/movement_helper.h"
#include "net/common/movement.h"

namespace Engine {
class CharacterController;
class NavigationObstacle;
class RigidBody;
}  // namespace Engine

namespace Vornholt::Game::Core {

class AtlasDroneMovementSpecificationLink;
class TankMovementSpecificationLink;
struct IUnit;
struct MovementForce;

/// What a hull motor remembers from tick to tick. The server's corrections carry it.
struct DriveState {
    float AccelerationState = 0;  // from standstill, 0, to full speed, 1: the place on the curves
    Common::MovementState MovementState = Common::MovementState::Idle;
    Common::MovementDirection MovementDirection = Common::MovementDirection::None;
    float CurrentVelocity = 0;  // metres per second
};

/// Drives a hull to its target: it turns, gathers speed, slows down in turns and brakes in time, backwards where that
/// is nearer. A movement force comes before all that.
class HullMotor : public IMovementMotor {
public:
    DriveState State;

    void SimulateNextTick(uint32_t currentTick) override;
    void Simulate(uint32_t tick, float seconds);

    float NormVelocityMagnitude() const override;
    bool IsMoving() const override;
    bool IsMovingForward() const override { return State.MovementDirection == Common::MovementDirection::Forward; }
    bool IsAccelerating() const override { return State.MovementState == Common::MovementState::Accelerating; }
    bool IsDriving() const override { return State.MovementState == Common::MovementState::Driving; }
    bool IsDecelerating() const override { return State.MovementState == Common::MovementState::Decelerating; }
    Vector3 MovementTargetDirection() const override;
    float MovementTargetDistance() const override;
    Vector3 CurrentMovementDirection() const override;
    Vector3 Velocity() const override { return velocity_; }
    Quaternion AngularVelocity() const override { return angularVelocity_; }
    Engine::Collider* MovementCollider() const override;

    void Attach() override;
    void Detach() override;

    /// Whether the unit passes through others, and nobody goes round it.
    virtual bool IgnoreUnitCollisions() const;
    virtual void SetIgnoreUnitCollisions(bool ignore);

protected:
    enum class Locomotion { Drives, Flies };
    HullMotor(const TankMovementSpecificationLink& link, IUnit& unit, IMapService& mapService, Locomotion locomotion);

    MotorCommandPtr NewCommand(Common::TargetingType type) const override;
    /// Scales steps and turns.
    virtual float MovementMultiplier() const { return 1; }

    Engine::Ref<Engine::CharacterController> characterController_;
    Engine::Ref<Engine::NavigationObstacle> navMeshObstacle_;

private:
    MovementHelper::DirectionAndDistance FindGoal(bool flat) const;

    bool ApplyForce(uint32_t tick, float seconds);
    /// True when the force has reached its goal.
    bool ApplyForceTick(const MovementForce& force, float seconds);
    void Drive(float seconds);
    /// Answers how far off the hull was, in degrees.
    float Turn(const Vector3& leadingEnd, const Vector3& direction, float seconds);
    void GatherSpeed(float distance, float seconds);
    void Brake(float seconds);
    void SlowDownInTurn(float angle, bool reverses, float seconds);
    void Move(const Vector3& displacement, const Vector3& gravity, bool collides = true);

    bool ExactStop() const;
    bool OnlyForward() const;
    float MaxBackwardAngle() const;
    float RemainingDecelerationDistance() const;
    /// Between the value at standstill and that at full speed.
    float AtPresentSpeed(float standstill, float fullSpeed) const;

    IUnit& unit_;
    const Engine::Ref<const TankMovementSpecificationLink> specification_;
    const Locomotion locomotion_;
    Engine::Ref<Engine::RigidBody> rigidbody_;
    float decelerationDistance_ = 0;
    std::shared_ptr<MovementForce> lastMovementForce_;
    Vector3 lastMovementDirection_;  // in which it rolls on when its command has finished
    Vector3 velocity_;
    Quaternion angularVelocity_;
};

class TankMovementMotor : public HullMotor {
public:
    TankMovementMotor(const TankMovementSpecificationLink& link, IUnit& unit, IMapService& mapService)
        : HullMotor(link, unit, mapService, Locomotion::Drives) {}
};

/// Aims up and down, too, and always moves along its own axis: it flies arcs.
class AtlasDroneMovementMotor : public HullMotor {
public:
    AtlasDroneMovementMotor(const AtlasDroneMovementSpecificationLink& link, IUnit& unit, IMapService& mapService);
};

}  // namespace Vornholt::Game::Core
