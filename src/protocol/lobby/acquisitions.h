#pragma once

#include "protocol/lobby/base_message.h"
#include "protocol/lobby/garage.h"
#include "protocol/lobby/tanks.h"

// What the player owns beside tanks. Drone slots count from 0; slot 0 of a tank needs no purchase.
namespace Vornholt::LobbyAgentGameClientProtocol {

namespace GameClientToLobbyAgent {

struct SaveTankDrone : BaseMessage {
    Text TankId;
    int32_t DroneSlot = 0;
    Text DroneModelId;
    Text DroneName;

    static void Fields(auto&& f) {
        f(1, "TankId", &SaveTankDrone::TankId);
        f(2, "DroneSlot", &SaveTankDrone::DroneSlot);
        f(3, "DroneModelId", &SaveTankDrone::DroneModelId);
        f(4, "DroneName", &SaveTankDrone::DroneName);
    }
};

struct SetDroneConfig : BaseMessage {
    Text TankId;
    int32_t DroneSlotIndex = 0;
    Text DroneModelId;
    Text DroneName;

    static void Fields(auto&& f) {
        f(1, "TankId", &SetDroneConfig::TankId);
        f(2, "DroneSlotIndex", &SetDroneConfig::DroneSlotIndex);
        f(3, "DroneModelId", &SetDroneConfig::DroneModelId);
        f(4, "DroneName", &SetDroneConfig::DroneName);
    }
};

struct RequestUserAcquisitionData : EmptyMessage {};

}  // namespace GameClientToLobbyAgent

namespace LobbyAgentToGameClient {

/// What is in one drone slot of a tank.
struct UserDrone {
    /// Absent or empty: the tank's default drone.
    Text DroneModelId;
    Text TankId;
    int32_t DroneSlot = 0;
    /// Absent or empty: the module slot is empty.
    Text Module1Id;
    Text Module2Id;
    Text Module3Id;
    /// Absent or empty: a numbered default name.
    Text DroneName;

    static void Fields(auto&& f) {
        f(1, "DroneModelId", &UserDrone::DroneModelId);
        f(2, "TankId", &UserDrone::TankId);
        f(3, "DroneSlot", &UserDrone::DroneSlot);
        f(4, "Module1Id", &UserDrone::Module1Id);
        f(5, "Module2Id", &UserDrone::Module2Id);
        f(6, "Module3Id", &UserDrone::Module3Id);
        f(7, "DroneName", &UserDrone::DroneName);
    }
};

struct UserDrones : BaseMessage {
    std::vector<UserDrone> Drones;

    static void Fields(auto&& f) { f(1, "Drones", &UserDrones::Drones); }
};

struct DroneData {
    Text DroneId;
    /// The player owns the model.
    bool IsUnlocked = false;
    int32_t PriceBraskPoints = 0;
    int32_t OfferIdBraskPoints = 0;

    static void Fields(auto&& f) {
        f(1, "DroneId", &DroneData::DroneId);
        f(2, "IsUnlocked", &DroneData::IsUnlocked);
        f(3, "PriceBraskPoints", &DroneData::PriceBraskPoints);
        f(4, "OfferIdBraskPoints", &DroneData::OfferIdBraskPoints);
    }
};

/// An additional drone slot, bought or on offer.
struct DroneSlotData {
    Text TankId;
    /// Name of a member of Common::DroneSlotIndex.
    Text DroneSlotId;
    int32_t PriceBattlePoints = 0;
    int32_t OfferIdBattlePoints = 0;

    static void Fields(auto&& f) {
        f(1, "TankId", &DroneSlotData::TankId);
        f(2, "DroneSlotId", &DroneSlotData::DroneSlotId);
        f(3, "PriceBattlePoints", &DroneSlotData::PriceBattlePoints);
        f(4, "OfferIdBattlePoints", &DroneSlotData::OfferIdBattlePoints);
    }
};

struct SupplyData {
    Text SupplyId;
    int32_t Stock = 0;
    int32_t PriceBattlePoints = 0;
    int32_t OfferIdBattlePoints = 0;

    static constexpr int32_t InvalidOfferId = -1;

    static void Fields(auto&& f) {
        f(1, "SupplyId", &SupplyData::SupplyId);
        f(2, "Stock", &SupplyData::Stock);
        f(5, "PriceBattlePoints", &SupplyData::PriceBattlePoints);
        f(6, "OfferIdBattlePoints", &SupplyData::OfferIdBattlePoints);
    }
};

struct UserAcquisitionClientData : BaseMessage {
    int32_t BraskPoints = 0;
    int32_t BattlePoints = 0;
    std::vector<CraftingComponentData> CraftingComponents;
    std::vector<SupplyData> Supplys;
    std::vector<DroneData> Drones;
    std::vector<DroneSlotData> AdditionalDroneSlots;
    std::vector<TankDesignData> TankDesigns;

    static void Fields(auto&& f) {
        f(1, "BraskPoints", &UserAcquisitionClientData::BraskPoints);
        f(2, "BattlePoints", &UserAcquisitionClientData::BattlePoints);
        f(3, "CraftingComponents", &UserAcquisitionClientData::CraftingComponents);
        f(4, "Supplys", &UserAcquisitionClientData::Supplys);
        f(7, "Drones", &UserAcquisitionClientData::Drones);
        f(9, "AdditionalDroneSlots", &UserAcquisitionClientData::AdditionalDroneSlots);
        f(10, "TankDesigns", &UserAcquisitionClientData::TankDesigns);
    }
};

}  // namespace LobbyAgentToGameClient

}  // namespace Vornholt::LobbyAgentGameClientProtocol
