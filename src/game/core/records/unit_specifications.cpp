/*
 * Holds the behaviour behind the unit records: turning roles and item types into values by name,
 * preloading skills, and correcting loaded values. It also checks at compile time that the
 * concrete kinds of unit are registered.
 */
#include <algorithm>

#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/render/sprite.h"
#include "game/core/items/i_modifier_texts.h"
#include "game/core/items/item_configuration_specification.h"
#include "game/core/loading/i_resource_loader.h"
#include "game/core/modifiers/modifier_specification.h"
#include "game/core/records/npc_specifications.h"
#include "game/core/records/objective_specifications.h"
#include "game/core/records/preload_pass.h"
#include "game/core/records/tank_equipment.h"
#include "game/core/records/tank_specification.h"
#include "game/core/skill/skill_specification.h"

namespace Vornholt::Game::Core {

namespace {
// The build stops here if one of these kinds is not registered.
static_assert(Engine::Registered<TankSpecification>);
static_assert(Engine::Registered<BaseDefenseSpecification>);
static_assert(Engine::Registered<BaseTargetSpecification>);
static_assert(Engine::Registered<ControlTowerSpecification>);
static_assert(Engine::Registered<CreepSpecification>);
static_assert(Engine::Registered<MarchingCreepSpecification>);
static_assert(Engine::Registered<SentrySpecification>);
static_assert(Engine::Registered<SkillUnitSpecification>);
}  // namespace

UnitSpecification::Role UnitSpecification::TankRoleAsRole(Common::TankRole role) {
    // Goes through the name: `Support` becomes `Support` whatever its number, and a name without a
    // counterpart becomes `None`.
    return Engine::FromName<Role>(Engine::NameOf(role)).value_or(Role::None);
}

void UnitSpecification::InternPreload(PreloadPass& pass) const {
    DestructibleObjectSpecification::InternPreload(pass);
    std::vector<const SkillSpecification*> skills = pass.Loader.GetSkillSpecifications(SkillIds);
    // With the skill ids A and B the order becomes automatic attack, recall, A, B.
    skills.insert(skills.begin(),
                  {pass.Loader.GetSkillSpecification(AutoAttackId), pass.Loader.GetSkillSpecification(RecallSkillId)});
    for (const SkillSpecification* skill : skills) {
        // The loader may return null for an id; such entries are skipped.
        if (skill) skill->Preload(pass);
    }
}

std::string TankSpecification::NameString() const { return Localized(Name); }
std::string TankSpecification::DescriptionString() const { return Localized(Description); }

void SentrySpecification::OnLoaded() {
    UnitSpecification::OnLoaded();
    // Runs after the base has finished. A negative rate would drain the hull instead: -2 becomes
    // 0, while 3 stays.
    HullRepairIfDeactivated = std::max(HullRepairIfDeactivated, 0.f);
}

int32_t InventorySlots::Of(Common::ItemType type) const {
    // Its own member hides the engine's namespace in here.
    const auto* slots = ::Engine::FieldTable::Of<InventorySlots>().Find(::Engine::NameOf(type));
    // The cast holds because every listed field is an `int32_t`.
    return slots ? *static_cast<const int32_t*>(slots->In(this)) : 0;
}

}  // namespace Vornholt::Game::Core
