#pragma once

#include "game/core/engine_names.h"
#include "net/common/team.h"

namespace Vornholt::Game::Core {

struct IMapObject;

/// Which objects a skill may be aimed at. Objects that are none of these kinds always pass, and so do creeps of the own
/// team.
struct SkillUnitTargetingFilter {
    bool Self = false;
    bool FriendlyTanks = false, FriendlySentries = false, FriendlySkillUnits = false, FriendlyBuildings = false,
         FriendlyMarchingCreeps = false;
    bool EnemyTanks = false, EnemySentries = false, EnemySkillUnits = false, EnemyBuildings = false,
         EnemyMarchingCreeps = false, Creeps = false;

    /// For the source itself only `Self` counts.
    bool IsValidTarget(const IMapObject& source, const IMapObject& target) const;
    bool IsValidTarget(Common::Team teamId, const IMapObject& target) const;

    static void Fields(auto&& f) {
        f(Member<&SkillUnitTargetingFilter::Self>);
        f(Member<&SkillUnitTargetingFilter::FriendlyTanks>);
        f(Member<&SkillUnitTargetingFilter::FriendlySentries>);
        f(Member<&SkillUnitTargetingFilter::FriendlySkillUnits>);
        f(Member<&SkillUnitTargetingFilter::FriendlyBuildings>);
        f(Member<&SkillUnitTargetingFilter::FriendlyMarchingCreeps>);
        f(Member<&SkillUnitTargetingFilter::EnemyTanks>);
        f(Member<&SkillUnitTargetingFilter::EnemySentries>);
        f(Member<&SkillUnitTargetingFilter::EnemySkillUnits>);
        f(Member<&SkillUnitTargetingFilter::EnemyBuildings>);
        f(Member<&SkillUnitTargetingFilter::EnemyMarchingCreeps>);
        f(Member<&SkillUnitTargetingFilter::Creeps>);
    }
};

}  // namespace Vornholt::Game::Core
