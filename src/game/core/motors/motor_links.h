#pragma once

#include <memory>

#include "engine/core/component.h"
#include "engine/core/fields.h"
#include "engine/math/curve.h"
#include "engine/math/vector.h"
#include "game/core/engine_names.h"
#include "game/core/factory_table.h"
#include "net/common/combat.h"

namespace Vornholt::Game::Server {
class ServerMapObject;
struct IServerUnitTargetingMotor;
}  // namespace Vornholt::Game::Server

namespace Vornholt::Game::Client {
class ClientMapObject;
struct IClientUnitTargetingMotor;
}  // namespace Vornholt::Game::Client

// How a model says which motors its unit has.
namespace Vornholt::Game::Core {

class AnimationOverwriter;

class UnitTargetingMotorSpecificationLink : public Component {
public:
    /// Each system once in a model.
    Common::TargetingSystem System = Common::TargetingSystem::None;

    // Made by the layer of that side, see `ServerTargetingMotors`.
    std::shared_ptr<Server::IServerUnitTargetingMotor> CreateServerTargetingMotor(
        Server::ServerMapObject& mapObject) const;
    std::shared_ptr<Client::IClientUnitTargetingMotor> CreateClientTargetingMotor(
        Client::ClientMapObject& mapObject) const;

    static void Fields(auto&& f) { f(Member<&UnitTargetingMotorSpecificationLink::System>); }
};

// Filled by the layers of the two sides, one entry for each class of links:
//     const ServerTargetingMotors::Entry<TankMovementSpecificationLink> tank =
//         [](const TankMovementSpecificationLink& link, ServerMapObject& unit) {…};
using ServerTargetingMotors =
    FactoryTable<UnitTargetingMotorSpecificationLink, std::shared_ptr<Server::IServerUnitTargetingMotor>,
                 Server::ServerMapObject&>;
using ClientTargetingMotors =
    FactoryTable<UnitTargetingMotorSpecificationLink, std::shared_ptr<Client::IClientUnitTargetingMotor>,
                 Client::ClientMapObject&>;

/// How a tank drives. Speeds are those of its unit; here stands how they come about.
class TankMovementSpecificationLink : public UnitTargetingMotorSpecificationLink {
public:
    TankMovementSpecificationLink() { System = Common::TargetingSystem::Movement; }

    // In a turn the tank is slower: the curves give the share of its speed that it keeps, over the angle that is still
    // to turn as a share of these angles (degrees). One set holds at standstill, the other at full speed, a mixture in
    // between. A target farther behind than the backward angle is approached in reverse.
    float MaxForwardAngle = 45, MaxForwardAngleFullSpeed = 45;
    float MaxBackwardAngle = 45, MaxBackwardAngleFullSpeed = 45;
    Curve ForwardAngleSpeedMultiplierCurve, ForwardAngleSpeedMultiplierCurveFullSpeed;
    Curve BackwardAngleSpeedMultiplierCurve, BackwardAngleSpeedMultiplierCurveFullSpeed;

    // The share of the full speed, over the share of these durations (seconds) that has gone by. Turns convert a speed
    // back into a place on the curves as if they were straight, so bend them only a little.
    Curve AccelerationCurve, DecelerationCurve;
    float AccelerationDurationS = 1, DecelerationDurationS = 1;

    // The character controller.
    bool UseCharacterController = true;
    Vector3 Center;
    float Height = 0, Radius = 0, StepOffset = 0, SkinWidth = 0.08f;  // metres
    float SlopeLimit = 0;                                             // degrees

    /// Paths lead around the tank while it rests.
    bool EnableNavmeshCarving = true;
    // The rigid body.
    bool UseGravity = true, IsKinematic = true;
    float Drag = 0;

    static void Fields(auto&& f) {
        f(Engine::Extends<TankMovementSpecificationLink, UnitTargetingMotorSpecificationLink>);
        f(Member<&TankMovementSpecificationLink::MaxForwardAngle>);
        f(Member<&TankMovementSpecificationLink::MaxForwardAngleFullSpeed>);
        f(Member<&TankMovementSpecificationLink::MaxBackwardAngle>);
        f(Member<&TankMovementSpecificationLink::MaxBackwardAngleFullSpeed>);
        f(Member<&TankMovementSpecificationLink::ForwardAngleSpeedMultiplierCurve>);
        f(Member<&TankMovementSpecificationLink::ForwardAngleSpeedMultiplierCurveFullSpeed>);
        f(Member<&TankMovementSpecificationLink::BackwardAngleSpeedMultiplierCurve>);
        f(Member<&TankMovementSpecificationLink::BackwardAngleSpeedMultiplierCurveFullSpeed>);
        f(Member<&TankMovementSpecificationLink::UseCharacterController>);
        f(Member<&TankMovementSpecificationLink::AccelerationCurve>);
        f(Member<&TankMovementSpecificationLink::AccelerationDurationS>);
        f(Member<&TankMovementSpecificationLink::DecelerationCurve>);
        f(Member<&TankMovementSpecificationLink::DecelerationDurationS>);
        f(Member<&TankMovementSpecificationLink::Center>);
        f(Member<&TankMovementSpecificationLink::Height>);
        f(Member<&TankMovementSpecificationLink::Radius>);
        f(Member<&TankMovementSpecificationLink::SlopeLimit>);
        f(Member<&TankMovementSpecificationLink::StepOffset>);
        f(Member<&TankMovementSpecificationLink::SkinWidth>);
        f(Member<&TankMovementSpecificationLink::EnableNavmeshCarving>);
        f(Member<&TankMovementSpecificationLink::UseGravity>);
        f(Member<&TankMovementSpecificationLink::IsKinematic>);
        f(Member<&TankMovementSpecificationLink::Drag>);
    }
};

/// How a drone flies. Its rigid body is always kinematic and has no drag.
class AtlasDroneMovementSpecificationLink final : public TankMovementSpecificationLink {
public:
    static void Fields(auto&& f) {
        f(Engine::Extends<AtlasDroneMovementSpecificationLink, TankMovementSpecificationLink>);
    }
};

class TankTurretMotorSpecificationLink final : public UnitTargetingMotorSpecificationLink {
public:
    Ref<SceneObject> turretObject;
    /// Where an animation moves the turret's bone.
    Ref<AnimationOverwriter> TurretAnimationOverwrite;

    static void Fields(auto&& f) {
        f(Engine::Extends<TankTurretMotorSpecificationLink, UnitTargetingMotorSpecificationLink>);
        f(Member<&TankTurretMotorSpecificationLink::turretObject>);
        f(Member<&TankTurretMotorSpecificationLink::TurretAnimationOverwrite>);
    }
};

}  // namespace Vornholt::Game::Core
