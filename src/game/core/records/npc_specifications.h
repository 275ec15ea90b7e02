/*
 * Holds the data of units that act without a driver, such as towers, creeps and sentries. Each
 * type is final and extends UnitSpecification directly, so what they have in common sits in that
 * base. Fields hands a visitor the inherited fields first and then the type's own, which lets
 * generic code reach the members without knowing the type.
 */
#pragma once

#include "game/core/records/unit_specification.h"

namespace Vornholt::Game::Core {

// The units that nobody drives.
struct BaseDefenseSpecification final : UnitSpecification {
    // Adds no data, but as a class of its own it can have its own entry in the factory tables of
    // map objects.
    static void Fields(auto&& f) { f(Extends<BaseDefenseSpecification, UnitSpecification>); }
};

/// Its end decides a skirmish.
struct BaseTargetSpecification final : UnitSpecification {
    Ref<Engine::Sprite> MinimapIcon;

    static void Fields(auto&& f) {
        f(Extends<BaseTargetSpecification, UnitSpecification>);
        f(Member<&BaseTargetSpecification::MinimapIcon>);
    }
};

struct ControlTowerSpecification final : UnitSpecification {
    int32_t creditReward = 0;
    // The utility AI that aims it; without one the tower does nothing.
    Ref<SceneObject> AIObjectTemplate;
    // Spelled differently from MinimapIcon in BaseTargetSpecification; the two are separate
    // members with no common declaration in a base.
    Ref<Engine::Sprite> MiniMapIcon;
    float MarchingCreepDamageMultiplier = 1;
    PowerUpSpotSpecificationLink powerUpSpot;

    // The visitor sees only what is passed here, so a new member needs a line of its own.
    static void Fields(auto&& f) {
        f(Extends<ControlTowerSpecification, UnitSpecification>);
        f(Member<&ControlTowerSpecification::creditReward>);
        f(Member<&ControlTowerSpecification::AIObjectTemplate>);
        f(Member<&ControlTowerSpecification::MiniMapIcon>);
        f(Member<&ControlTowerSpecification::MarchingCreepDamageMultiplier>);
        f(Member<&ControlTowerSpecification::powerUpSpot>);
    }
};

ENUM(CreepType, int32_t, Marauder, Reaper, Sentinel, None);

/// Lives in a camp.
struct CreepSpecification final : UnitSpecification {
    float RegenDelaySec = 0;  // after its fight
    float HullPointRegenPerSec = 0;
    float EstimatedStrengthForAI = 0;
    // The default is a real type, Marauder; a creep without a type has to be set to None
    // explicitly.
    CreepType Type = CreepType::Marauder;

    static void Fields(auto&& f) {
        f(Extends<CreepSpecification, UnitSpecification>);
        f(Member<&CreepSpecification::RegenDelaySec>);
        f(Member<&CreepSpecification::HullPointRegenPerSec>);
        f(Member<&CreepSpecification::EstimatedStrengthForAI>);
        f(Member<&CreepSpecification::Type>);
    }
};

/// Walks to the enemy's base.
struct MarchingCreepSpecification final : UnitSpecification {
    int32_t creditReward = 0;
    Ref<SceneObject> AIObjectTemplate;

    static void Fields(auto&& f) {
        f(Extends<MarchingCreepSpecification, UnitSpecification>);
        f(Member<&MarchingCreepSpecification::creditReward>);
        f(Member<&MarchingCreepSpecification::AIObjectTemplate>);
    }
};

/// Guards a control point.
struct SentrySpecification final : UnitSpecification {
    int32_t Level = 0;
    float HullRepairIfDeactivated = 0;  // never below 0

    // Replaces the inherited hook, whose work is done only if this override calls it.
    void OnLoaded() override;

    static void Fields(auto&& f) {
        f(Extends<SentrySpecification, UnitSpecification>);
        f(Member<&SentrySpecification::Level>);
        f(Member<&SentrySpecification::HullRepairIfDeactivated>);
    }
};

/// Made by a skill.
struct SkillUnitSpecification final : UnitSpecification {
    static void Fields(auto&& f) { f(Extends<SkillUnitSpecification, UnitSpecification>); }
};

}  // namespace Vornholt::Game::Core
