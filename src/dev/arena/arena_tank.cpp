#include "dev/arena/arena_tank.h"

#include <stdexcept>

#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "game/core/records/tank_specification.h"

namespace Dev {

using namespace Vornholt::Game::Core;

namespace {
const Engine::Register<Arena> arena;
const Engine::Register<ArenaTank> tank;
}  // namespace

void ArenaTank::OnWake() {
    auto* arena = Engine::SceneObject::FindComponent<Arena>();
    if (!arena) throw std::logic_error("Tanks of the arena need an object with the component Arena before them");
    unit_ = arena->Match.Add(*Object());
    Become(Tank);
}

void ArenaTank::Become(const TankSpecificationLink& tank) {
    Tank = tank;
    unit_->DropMotors();
    Engine::Destroy(model_.Get());
    model_ = Engine::Instantiate(*Tank->Model, Object());

    unit_->Now.DriveSpeed = Tank->DriveSpeed;
    unit_->Now.TurnSpeed = Tank->TurnSpeed;
    unit_->Now.TraverseSpeedDPS = Tank->TraverseSpeedDPS;
    unit_->Now.AttackRange = Tank->AttackRange;
    unit_->Now.AttackableRadius = Tank->AttackableRadius;
    if (auto* skeleton = model_->GetComponent<UnitSkeletonSpecificationLink>()) unit_->Skeleton = skeleton->Points();
    unit_->SetUpMotors(*model_, Engine::SceneObject::FindComponent<Arena>()->Match);
}

}  // namespace Dev
