#pragma once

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
        f("Self", &SkillUnitTargetingFilter::Self);
        f("FriendlyTanks", &SkillUnitTargetingFilter::FriendlyTanks);
        f("FriendlySentries", &SkillUnitTargetingFilter::FriendlySentries);
        f("FriendlySkillUnits", &SkillUnitTargetingFilter::FriendlySkillUnits);
        f("FriendlyBuildings", &SkillUnitTargetingFilter::FriendlyBuildings);
        f("FriendlyMarchingCreeps", &SkillUnitTargetingFilter::FriendlyMarchingCreeps);
        f("EnemyTanks", &SkillUnitTargetingFilter::EnemyTanks);
        f("EnemySentries", &SkillUnitTargetingFilter::EnemySentries);
        f("EnemySkillUnits", &SkillUnitTargetingFilter::EnemySkillUnits);
        f("EnemyBuildings", &SkillUnitTargetingFilter::EnemyBuildings);
        f("EnemyMarchingCreeps", &SkillUnitTargetingFilter::EnemyMarchingCreeps);
        f("Creeps", &SkillUnitTargetingFilter::Creeps);
    }
};

}  // namespace Vornholt::Game::Core
