#pragma once

#include <memory>

#include "engine/core/layers.h"
#include "engine/core/scene_object.h"
#include "engine/math/curve.h"
#include "engine/physics/collider.h"
#include "game/core/motors/hull_motor.h"
#include "game/core/motors/motor_links.h"
#include "support/arena/arena_match.h"
#include "support/arena/arena_unit.h"

// Units and things in their way, for tests and benchmarks.
namespace Vornholt::Game::Core {

inline SceneObject* PutBox(const Vector3& center, const Vector3& size, const Quaternion& rotation = {}) {
    SceneObject* object = SceneObject::Create();
    object->SetLayer(Engine::Layers::EnvironmentOpaque);
    object->SetPlacement(center, rotation);
    object->AddComponent<Engine::BoxCollider>()->SetSize(size);
    return object;
}

/// Full speed in 0.8 s, standstill in 0.5 s, and slower in turns.
template <class Link>
Link* AddHull(SceneObject& model) {
    const Curve rise{{{0, 0, 1, 1}, {1, 1, 1, 1}}}, fall{{{0, 1, -1, -1}, {1, 0, -1, -1}}};
    const Curve turn{{{0, 1, 0, 0}, {0.1f, 1, 0, 0}, {1, 0.3f, 0, 0}}};
    auto* link = model.AddComponent<Link>();
    link->AccelerationCurve = rise;
    link->AccelerationDurationS = 0.8f;
    link->DecelerationCurve = fall;
    link->DecelerationDurationS = 0.5f;
    link->ForwardAngleSpeedMultiplierCurve = link->ForwardAngleSpeedMultiplierCurveFullSpeed = turn;
    link->BackwardAngleSpeedMultiplierCurve = link->BackwardAngleSpeedMultiplierCurveFullSpeed = turn;
    link->Center = {0, 1.7f, 0};
    link->Height = 3.2f;
    link->Radius = 1.6f;
    link->SlopeLimit = 30;
    link->StepOffset = 0.3f;
    return link;
}

/// A unit whose model is its own object, with a turret.
template <class Link = TankMovementSpecificationLink>
std::shared_ptr<ArenaUnit> PutUnit(ArenaMatch& match, const Vector3& position, float yaw = 0) {
    SceneObject* object = SceneObject::Create("unit");
    object->SetPlacement(position, Quaternion::Euler(0, yaw, 0));
    AddHull<Link>(*object);
    auto* turret = object->AddComponent<TankTurretMotorSpecificationLink>();
    turret->System = Common::TargetingSystem::Main;
    turret->turretObject = SceneObject::Create("turret", object);
    turret->turretObject->SetLocalPosition({0, 1.8f, 0});
    auto unit = match.Add(*object);
    unit->SetUpMotors(*object, match);
    return unit;
}

}  // namespace Vornholt::Game::Core
