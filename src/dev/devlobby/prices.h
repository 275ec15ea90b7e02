#pragma once

#include <array>
#include <cstdint>

// What everything costs. A won match against people brings some 410 Battle Points, a lost one 213; against bots 287 and
// 149. So a newcomer buys his second tank after a handful of matches, and all eight take him some sixty.
namespace Vornholt::Dev::Prices {

// In Battle Points
/// By the tank's tier, which counts from 1.
inline constexpr std::array<int32_t, 3> Tanks{3'000, 6'000, 9'000};
/// By the level that the skill rises to, from 1. It costs ability points too.
inline constexpr std::array<int32_t, 3> SkillLevels{500, 1'000, 1'500};
inline constexpr int32_t Supply = 100;
/// By the module slot.
inline constexpr std::array<int32_t, 3> Modules{400, 800, 1'200};
/// Times the number of the slot: 1 for the first that must be bought.
inline constexpr int32_t DroneSlot = 1'000;
/// By the new tier, from 2. Two pieces of tier 1 come on top.
inline constexpr std::array<int32_t, 4> ComponentUpgrades{400, 800, 1'600, 3'200};

struct Pack {
    /// Pieces, days or points.
    int32_t Amount;
    int32_t Price;
};
/// Packs of components of tier 1.
inline constexpr Pack Components[]{{1, 300}, {5, 1'400}, {10, 2'700}, {25, 6'500}, {100, 24'000}};

// In Brask Points
inline constexpr int32_t TankDesign = 150;
inline constexpr int32_t DroneModel = 100;
inline constexpr Pack PremiumDays[]{{1, 40}, {7, 200}, {30, 600}};
inline constexpr Pack BattlePoints[]{{500, 25}, {1'000, 50}, {2'000, 100}};

}  // namespace Vornholt::Dev::Prices
