#pragma once

#include "engine/core/enum.h"

namespace Vornholt::Common {

/// The tanks. Messages and records name a tank by the member's name.
ENUM(TankId, int32_t, Tank001, Tank002, Tank003, Tank004, Tank005, Tank006, Tank007, Tank008, Tank009, Tank010, Tank011,
     Tank012, Tank013, Tank014, Tank015, Tank016, Tank017, Tank018, Tank019, Tank020, Tank021, Tank022, Tank023,
     Tank024);

/// Any stands in restrictions only, such as those of missions.
ENUM(TankRole, int32_t, None, Any, HighTech, Titan, Support, Predator);

/// Skill slot of a tank.
ENUM(AbilityIndex, int32_t, Ability01, Ability02, Ability03, Ability04, ModuleSlot);

ENUM(AbilityLevelIndex, int32_t, AbilityLevel00, AbilityLevel01, AbilityLevel02, AbilityLevel03);

/// Slot of an item: component, upgrade or consumable.
ENUM(ItemType, int32_t, None, Turret, Hull, Ammo, Electronics, Engine, Attachment, Consumable);

ENUM(ComponentId, int32_t, ComponentTier01Variant01, ComponentTier01Variant02, ComponentTier01Variant03,
     ComponentTier01Variant04, ComponentTier01Variant05, ComponentTier01Variant06, ComponentTier01Variant07,
     ComponentTier01Variant08);

/// The slots beside a tank's first one, which has no member.
ENUM(DroneSlotIndex, int32_t, AdditionalDroneSlot01 = 1, AdditionalDroneSlot02, AdditionalDroneSlot03,
     AdditionalDroneSlot04, AdditionalDroneSlot05, AdditionalDroneSlot06, AdditionalDroneSlot07, AdditionalDroneSlot08,
     AdditionalDroneSlot09);

}  // namespace Vornholt::Common
