/*
 * Puts a tank into the arena's match, exchanges its model and works out its attributes. OnWake
 * adds the unit, and Become gives it a model, attributes and motors, also when the tank is changed
 * later. BetweenTicks sits on the model and smooths its movement between the fixed steps, while
 * the unit itself moves with the steps.
 */
#include "dev/arena/arena_tank.h"

#include <stdexcept>

#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "game/core/items/item_configuration_specification.h"
#include "game/core/items/permanent_modifier_specification.h"
#include "game/core/records/tank_specification.h"

namespace Dev {

using namespace Vornholt::Game::Core;

namespace {
const Engine::Register<Arena> arena;
const Engine::Register<ArenaTank> tank;
const Engine::Register<BetweenTicks> betweenTicks;
}  // namespace

void ArenaTank::OnWake() {
    auto* arena = Engine::SceneObject::FindComponent<Arena>();
    if (!arena) throw std::logic_error("Tanks of the arena need an object with the component Arena before them");
    unit_ = arena->Match.Add(*Object());
    Become(Tank);
}

void ArenaTank::Become(const TankSpecificationLink& tank) {
    Tank = tank;
    // The motors were set up on the old model, so they go before it is destroyed.
    unit_->DropMotors();
    Engine::Destroy(model_.Get());
    model_ = Engine::Instantiate(*Tank->Model, Object());
    model_->AddComponent<BetweenTicks>();

    // Upgrades do not pass to another tank; it starts again at level 0.
    modifiers_.clear();
    levels_ = 0;
    UpdateAttributes();
    if (auto* skeleton = model_->GetComponent<UnitSkeletonSpecificationLink>()) unit_->Skeleton = skeleton->Points();
    unit_->SetUpMotors(*model_, Engine::SceneObject::FindComponent<Arena>()->Match);
}

void ArenaTank::Upgrade(const ItemConfigurationSpecification& item) {
    // With three levels, the calls take Levels[0] to Levels[2], and a fourth changes nothing.
    if (levels_ >= item.Levels.size()) return;
    const auto& level = item.Levels[levels_++];
    const auto carry = [&](const IModifierSpecification* modifier) {
        if (modifier) modifiers_.push_back(std::make_shared<ModifierAttributes>(*modifier, unit_, 0, 1));
    };
    carry(level.ItemSpecification.Get());
    carry(level.ComponentSpecification.Get());
    UpdateAttributes();
}

void ArenaTank::UpdateAttributes() {
    // Starts from the specification each time, not from the present values, so repeated calls do
    // not add up: a base of 8 with an increase of 1.5 stays at 9.5.
    const UnitAttributeModifier modified = ModifierManager::DetermineUnitAttributeModifier(*Tank, modifiers_);
    unit_->Now.DriveSpeed = Tank->DriveSpeed + modified.InreasedDriveSpeed;
    unit_->Now.TurnSpeed = Tank->TurnSpeed + modified.InreasedTurnSpeed;
    unit_->Now.TraverseSpeedDPS = Tank->TraverseSpeedDPS + modified.InreasedTraverseSpeed;
    unit_->Now.AttackRange = Tank->AttackRange + modified.InreasedAttackRange;
    unit_->Now.AttackableRadius = Tank->AttackableRadius;
}

void BetweenTicks::OnFixedStep() {
    // OnLateFrame has moved the model off its unit. Only after this reset do Position and Rotation
    // give the unit's own placement.
    Object()->SetLocalPosition({});
    Object()->SetLocalRotation({});
    position_ = Object()->Position();
    rotation_ = Object()->Rotation();
    hasMoved_ = true;
}

void BetweenTicks::OnLateFrame() {
    // Before the first step there is no stored placement to start from.
    if (!hasMoved_) return;
    const Engine::SceneObject& unit = *Object()->Parent();
    // How much of the current step has passed: 0.005 s into a step of 0.02 s gives 0.25, a quarter
    // of the way from the stored placement to the unit's.
    const float share = (Engine::Time::GameTime() - Engine::Time::FixedTime()) / Engine::Time::StepLength();
    Object()->SetPlacement(Lerp(position_, unit.Position(), share), Nlerp(rotation_, unit.Rotation(), share));
}

}  // namespace Dev
