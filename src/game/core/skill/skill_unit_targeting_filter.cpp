/*
 * Decides whether an object may be targeted, by testing it against a table that ties each kind of
 * object to one flag for enemies and one for the own team. A target is refused as soon as one kind
 * it belongs to has its flag off.
 */
#include "game/core/skill/skill_unit_targeting_filter.h"

#include <algorithm>
#include <iterator>

#include "game/core/objects/i_tank.h"
#include "game/core/objects/object_kinds.h"

namespace Vornholt::Game::Core {

namespace {

template <class Kind>
bool Is(const IMapObject& object) {
    return dynamic_cast<const Kind*>(&object);
}

using Filter = SkillUnitTargetingFilter;
const struct {
    bool (*IsOfKind)(const IMapObject& object);
    bool Filter::*Enemy;
    bool Filter::*Friendly;  // null: always
} kinds[] = {
    {Is<ITank>, &Filter::EnemyTanks, &Filter::FriendlyTanks},
    {Is<ISentry>, &Filter::EnemySentries, &Filter::FriendlySentries},
    {Is<ISkillUnit>, &Filter::EnemySkillUnits, &Filter::FriendlySkillUnits},
    {Is<IDestructibleBuilding>, &Filter::EnemyBuildings, &Filter::FriendlyBuildings},
    {Is<IMarchingCreep>, &Filter::EnemyMarchingCreeps, &Filter::FriendlyMarchingCreeps},
    {Is<ICreep>, &Filter::Creeps, nullptr},
};

}  // namespace

bool SkillUnitTargetingFilter::IsValidTarget(const IMapObject& source, const IMapObject& target) const {
    return &source == &target ? Self : IsValidTarget(source.Team(), target);
}

bool SkillUnitTargetingFilter::IsValidTarget(Common::Team teamId, const IMapObject& target) const {
    const bool isEnemy = target.Team() != teamId;
    // An object of two kinds needs the flags of both. The flag is read before the cast, so the
    // cast runs only for kinds that are switched off.
    return std::ranges::none_of(kinds, [&](const auto& kind) {
        const auto allowed = isEnemy ? kind.Enemy : kind.Friendly;
        return allowed && !(this->*allowed) && kind.IsOfKind(target);
    });
}

}  // namespace Vornholt::Game::Core
