#pragma once

#include "game/core/records/unit_specification.h"

namespace Vornholt::Game::Core {

// The units that nobody drives.
struct BaseDefenseSpecification final : UnitSpecification {
    static void Fields(auto&& f) { f(Extends<BaseDefenseSpecification, UnitSpecification>); }
};

/// Its end decides a skirmish.
struct BaseTargetSpecification final : UnitSpecification {
    Ref<Engine::Sprite> MinimapIcon;

    static void Fields(auto&& f) {
        f(Extends<BaseTargetSpecification, UnitSpecification>);
        f("MinimapIcon", &BaseTargetSpecification::MinimapIcon);
    }
};

struct ControlTowerSpecification final : UnitSpecification {
    int32_t creditReward = 0;
    // The utility AI that aims it; without one the tower does nothing.
    Ref<SceneObject> AIObjectTemplate;
    Ref<Engine::Sprite> MiniMapIcon;
    float MarchingCreepDamageMultiplier = 1;
    PowerUpSpotSpecificationLink powerUpSpot;

    static void Fields(auto&& f) {
        f(Extends<ControlTowerSpecification, UnitSpecification>);
        f("creditReward", &ControlTowerSpecification::creditReward);
        f("AIObjectTemplate", &ControlTowerSpecification::AIObjectTemplate);
        f("MiniMapIcon", &ControlTowerSpecification::MiniMapIcon);
        f("MarchingCreepDamageMultiplier", &ControlTowerSpecification::MarchingCreepDamageMultiplier);
        f("powerUpSpot", &ControlTowerSpecification::powerUpSpot);
    }
};

ENUM(CreepType, int32_t, Marauder, Reaper, Sentinel, None);

/// Lives in a camp.
struct CreepSpecification final : UnitSpecification {
    float RegenDelaySec = 0;  // after its fight
    float HullPointRegenPerSec = 0;
    float EstimatedStrengthForAI = 0;
    CreepType Type = CreepType::Marauder;

    static void Fields(auto&& f) {
        f(Extends<CreepSpecification, UnitSpecification>);
        f("RegenDelaySec", &CreepSpecification::RegenDelaySec);
        f("HullPointRegenPerSec", &CreepSpecification::HullPointRegenPerSec);
        f("EstimatedStrengthForAI", &CreepSpecification::EstimatedStrengthForAI);
        f("Type", &CreepSpecification::Type);
    }
};

/// Walks to the enemy's base.
struct MarchingCreepSpecification final : UnitSpecification {
    int32_t creditReward = 0;
    Ref<SceneObject> AIObjectTemplate;

    static void Fields(auto&& f) {
        f(Extends<MarchingCreepSpecification, UnitSpecification>);
        f("creditReward", &MarchingCreepSpecification::creditReward);
        f("AIObjectTemplate", &MarchingCreepSpecification::AIObjectTemplate);
    }
};

/// Guards a control point.
struct SentrySpecification final : UnitSpecification {
    int32_t Level = 0;
    float HullRepairIfDeactivated = 0;  // never below 0

    void OnLoaded() override;

    static void Fields(auto&& f) {
        f(Extends<SentrySpecification, UnitSpecification>);
        f("Level", &SentrySpecification::Level);
        f("HullRepairIfDeactivated", &SentrySpecification::HullRepairIfDeactivated);
    }
};

/// Made by a skill.
struct SkillUnitSpecification final : UnitSpecification {
    static void Fields(auto&& f) { f(Extends<SkillUnitSpecification, UnitSpecification>); }
};

}  // namespace Vornholt::Game::Core
