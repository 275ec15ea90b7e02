#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "client/context/lobby_messages.h"
#include "net/common/tank.h"

namespace Vornholt::Game::Core {
struct ItemConfigurationSpecification;
struct TankSpecification;
}  // namespace Vornholt::Game::Core

namespace Vornholt::Game::Client {

/// A tank of the garage as screens see it: a copy of what the lobby said.
struct UserTank {
    std::string TankId;
    int32_t TankLevel = 0;
    int64_t ExperiencePointsForLevelUp = 0, ExperiencePointsSinceLevelUp = 0;
    std::vector<Common::AbilityLevelIndex> SkillLevels;
    bool CanLevelUp = false, IsOwned = false;
    int32_t OfferIdBattlePoints = 0, OfferIdBraskPoints = 0, PriceBattlePoints = 0, PriceBraskPoints = 0;

    UserTank() = default;
    explicit UserTank(const FromLobby::UserTankData& data);

    /// Null when the id names no tank.
    const Core::TankSpecification* Specification() const;
    std::string TankName() const;
    bool IsFreeToPlay() const;
    /// An offer in battle points does not count.
    bool IsPurchasable() const { return !IsOwned && OfferIdBraskPoints != 0; }
};

/// The upgrades that the player wants for a tank.
struct UpgradeRecommendation {
    std::string TankId;
    /// By slot; empty where the tank's default holds.
    std::array<std::string, 6> UpgradeIds;

    UpgradeRecommendation() = default;
    explicit UpgradeRecommendation(const FromLobby::UserRecommendation& recommendation);
};

/// The item with the component built in; null for an unknown item.
std::shared_ptr<const Core::ItemConfigurationSpecification> GetItemConfig(const FromLobby::ConfigData& config);

/// An entry of the item shop of a match.
struct ShopItemData {
    const Core::ItemConfigurationSpecification* ItemSpecification = nullptr;
    const Core::ItemConfigurationSpecification* NextReommendedItem = nullptr;
    bool Selected = false;

    /// By id: a customized item is another object.
    bool IsRecommendedItem() const;
    bool operator==(const ShopItemData& other) const { return ItemSpecification == other.ItemSpecification; }
};

}  // namespace Vornholt::Game::Client
