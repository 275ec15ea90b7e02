#pragma once

#include "net/common/tank.h"
#include "protocol/match/server_to_client/base_message.h"

// How a tank is set up, and what it carries.
namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient {

/// Kept by the tank and sent again to everyone who comes later: another set-up is another message.
struct TankConfiguration : BaseMessage, IInstanceMessage {
    /// A component installed on an item.
    struct UpgradeConfig {
        Text ItemId;
        /// A Common::ItemType that nobody sets or reads.
        int32_t Type = 0;
        Text ComponentId;

        static void Fields(auto&& f) {
            f(1, Member<&UpgradeConfig::ItemId>);
            f(2, Member<&UpgradeConfig::Type>);
            f(3, Member<&UpgradeConfig::ComponentId>);
        }
    };

    int32_t Level = 0;
    /// By skill slot; 0 for slots beyond the end.
    std::vector<int32_t> SkillLevels;
    /// How many modules take effect; empty ids do not count.
    int32_t ModuleSlotCount = 0;
    std::string Supply;
    std::vector<std::string> Modules;
    Text DroneName;
    std::string DroneModelId;
    std::vector<UpgradeConfig> UpgradeConfigs;
    /// Empty for the tank's own look.
    std::string TankDesignId;
    std::string PlayerCountryCode;
    /// Items that the shop recommends.
    std::vector<std::string> RecommendedUpgrades;

    static void Fields(auto&& f) {
        f(1, Member<&TankConfiguration::InstanceId>);
        f(2, Member<&TankConfiguration::Level>);
        f(3, Member<&TankConfiguration::SkillLevels>);
        f(4, Member<&TankConfiguration::ModuleSlotCount>);
        f(5, Member<&TankConfiguration::Supply>);
        f(6, Member<&TankConfiguration::Modules>);
        f(7, Member<&TankConfiguration::DroneName>);
        f(8, Member<&TankConfiguration::DroneModelId>);
        f(9, Member<&TankConfiguration::UpgradeConfigs>);
        f(10, Member<&TankConfiguration::TankDesignId>);
        f(11, Member<&TankConfiguration::PlayerCountryCode>);
        f(12, Member<&TankConfiguration::RecommendedUpgrades>);
    }
    std::string ToString() const override;
};

struct InventorySlot {
    /// Absent when the slot is empty.
    Text ItemId;
    /// 0 for the item's first level, -1 for an empty slot.
    int32_t Level = 0;
    int32_t Quantity = 0;

    static void Fields(auto&& f) {
        f(1, Member<&InventorySlot::ItemId>);
        f(2, Member<&InventorySlot::Level>);
        f(3, Member<&InventorySlot::Quantity>);
    }
};

struct TankItems : BaseMessage, IInstanceMessage {
    /// All slots of the tank, the empty ones too.
    std::map<Common::ItemType, std::vector<InventorySlot>> Inventory;
    float Credits = 0;

    static void Fields(auto&& f) {
        f(1, Member<&TankItems::InstanceId>);
        f(2, Member<&TankItems::Inventory>);
        f(3, Member<&TankItems::Credits>);
    }
};

/// What one automatic purchase bought.
struct AutobuyShopItemsReport : BaseMessage {
    int32_t Count = 0;
    int32_t CreditsSpent = 0;

    static void Fields(auto&& f) {
        f(1, Member<&AutobuyShopItemsReport::Count>);
        f(2, Member<&AutobuyShopItemsReport::CreditsSpent>);
    }
};

}  // namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient
