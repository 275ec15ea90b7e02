#pragma once

#include "engine/core/enum.h"

namespace Vornholt::Common {

/// Kind of unit that killed a player.
ENUM(UnitType, int32_t, None, Tank, Tower, Creep);

/// Armour reduces Basic damage, a shield Ability damage, nothing Pure damage.
ENUM(DamageType, int32_t, Basic, Ability, Pure);

/// What a permanent impact does to its target.
ENUM(PermanentModificationType, int32_t, BasicDamage, AbilityDamage, PureDamage, Repair, Discharge, Recharge,
     AutoAttackBasicDamage, RemoveTokens, AddTokens);

/// How a skill or an attack is aimed.
ENUM(TargetingType, int32_t, None, Direction, Point, Unit);

/// The targeting motor that a command, target or skill uses.
ENUM(TargetingSystem, int32_t, None, Main, Skill1, Skill2, Movement);

ENUM(CapturableObjectType, int32_t, ControlPoint, ObserverSpot, ResearchStation, None);

ENUM(ResearchType, int32_t, Skill, SkillGlobalScan, SkillBuildSentry, SkillSentryInvulnerability, UpgradeSentryCount,
     UpgradeSentryLevel, UpgradeControlPoints, UpgradeObserverSpots, UpgradeResearchStations);

}  // namespace Vornholt::Common
