/*
 * Builds a unit's motors from the specification links in a model and runs them tick by tick.
 * SetUpMotors files them by targeting system, with the movement motor also kept apart for
 * attaching and detaching. Position, rotation and name come from the scene object, with plain
 * defaults once there is none.
 */
#include "support/arena/arena_unit.h"

#include <algorithm>
#include <stdexcept>

#include "engine/core/scene_object.h"
#include "game/core/motors/aiming_motor.h"
#include "game/core/motors/hull_motor.h"
#include "game/core/motors/motor_links.h"

namespace Vornholt::Game::Core {

ArenaUnit::ArenaUnit(SceneObject& object) : object_(&object) {}

// The movement motor is held twice, here and in the map, so both must let go; it is detached
// first, while it surely still exists.
void ArenaUnit::DropMotors() {
    if (movementMotor_) movementMotor_->Detach();
    movementMotor_ = nullptr;
    motors_.clear();
}

// A later movement link replaces an earlier one, as does a later turret link for the same system.
void ArenaUnit::SetUpMotors(const SceneObject& model, IMapService& mapService) {
    DropMotors();
    for (const auto* link : model.GetComponentsInChildren<UnitTargetingMotorSpecificationLink>()) {
        if (const auto* drone = dynamic_cast<const AtlasDroneMovementSpecificationLink*>(link)) {
            movementMotor_ = std::make_shared<AtlasDroneMovementMotor>(*drone, *this, mapService);
        } else if (const auto* tank = dynamic_cast<const TankMovementSpecificationLink*>(link)) {
            movementMotor_ = std::make_shared<TankMovementMotor>(*tank, *this, mapService);
        } else if (const auto* turret = dynamic_cast<const TankTurretMotorSpecificationLink*>(link)) {
            motors_[turret->System] = std::make_shared<TankTurretMotor>(
                turret->System, turret->TurretAnimationOverwrite.Get(), *this, *turret->turretObject, mapService);
        }
    }
    // Attached only after the loop, so that a motor replaced on the way is never attached.
    if (movementMotor_) {
        motors_[Common::TargetingSystem::Movement] = movementMotor_;
        movementMotor_->Attach();
    }
    // The lookup creates an empty entry if there is none; a turret that already took this system
    // is kept.
    auto& none = motors_[Common::TargetingSystem::None];
    if (!none) none = std::make_shared<TankNoneMotor>(Common::TargetingSystem::None, *this, mapService);
}

void ArenaUnit::SimulateNextTick(uint32_t tick) {
    // The map runs by the order of its keys, not by the order of links in the model.
    for (const auto& [system, motor] : motors_) motor->SimulateNextTick(tick);
}

Vector3 ArenaUnit::Position() const { return object_ ? object_->Position() : Vector3(); }

void ArenaUnit::SetPosition(const Vector3& position) {
    if (object_) object_->SetPosition(position);
}

Quaternion ArenaUnit::Rotation() const { return object_ ? object_->Rotation() : Quaternion(); }

void ArenaUnit::SetRotation(const Quaternion& rotation) {
    if (object_) object_->SetRotation(rotation);
}

// The first point of this type wins. The pointer leads into Skeleton and does not survive a
// reallocation of it.
const SkeletonPoint* ArenaUnit::FindSkeletonPoint(Common::SkeletonPointType type) const {
    const auto found = std::find_if(Skeleton.begin(), Skeleton.end(), [&](const auto& p) { return p.Type == type; });
    return found == Skeleton.end() ? nullptr : &*found;
}

const std::string& ArenaUnit::Name() const { return object_ ? object_->Name() : PlainUnit::Name(); }

}  // namespace Vornholt::Game::Core
