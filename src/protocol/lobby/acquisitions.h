/*
 * Describes the drones, drone slots, supplies, components and designs of a player, with prices and
 * offers for some of them. The client sends the contents of one drone slot or asks for the
 * acquisition data; the agent sends lists of plain records wrapped in a message. Those records
 * have a field list but no message number, so they travel only inside another message.
 */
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
        f(1, Member<&SaveTankDrone::TankId>);
        f(2, Member<&SaveTankDrone::DroneSlot>);
        f(3, Member<&SaveTankDrone::DroneModelId>);
        f(4, Member<&SaveTankDrone::DroneName>);
    }
};

// The same four values under the same field numbers as SaveTankDrone; only the slot member has
// another name.
struct SetDroneConfig : BaseMessage {
    Text TankId;
    int32_t DroneSlotIndex = 0;
    Text DroneModelId;
    Text DroneName;

    static void Fields(auto&& f) {
        f(1, Member<&SetDroneConfig::TankId>);
        f(2, Member<&SetDroneConfig::DroneSlotIndex>);
        f(3, Member<&SetDroneConfig::DroneModelId>);
        f(4, Member<&SetDroneConfig::DroneName>);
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
    // Names the slot together with TankId. It is a number here but a text in DroneSlotData, so
    // convert before comparing the two.
    int32_t DroneSlot = 0;
    /// Absent or empty: the module slot is empty.
    Text Module1Id;
    Text Module2Id;
    Text Module3Id;
    /// Absent or empty: a numbered default name.
    Text DroneName;

    static void Fields(auto&& f) {
        f(1, Member<&UserDrone::DroneModelId>);
        f(2, Member<&UserDrone::TankId>);
        f(3, Member<&UserDrone::DroneSlot>);
        f(4, Member<&UserDrone::Module1Id>);
        f(5, Member<&UserDrone::Module2Id>);
        f(6, Member<&UserDrone::Module3Id>);
        f(7, Member<&UserDrone::DroneName>);
    }
};

// Travels alone as message 137 and also as field 6 of AccountInformation, so a change here affects
// both.
struct UserDrones : BaseMessage {
    std::vector<UserDrone> Drones;

    static void Fields(auto&& f) { f(1, Member<&UserDrones::Drones>); }
};

struct DroneData {
    Text DroneId;
    /// The player owns the model.
    bool IsUnlocked = false;
    // Price and offer id belong together, in Brask points; slots and supplies are priced in battle
    // points instead.
    int32_t PriceBraskPoints = 0;
    int32_t OfferIdBraskPoints = 0;

    static void Fields(auto&& f) {
        f(1, Member<&DroneData::DroneId>);
        f(2, Member<&DroneData::IsUnlocked>);
        f(3, Member<&DroneData::PriceBraskPoints>);
        f(4, Member<&DroneData::OfferIdBraskPoints>);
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
        f(1, Member<&DroneSlotData::TankId>);
        f(2, Member<&DroneSlotData::DroneSlotId>);
        f(3, Member<&DroneSlotData::PriceBattlePoints>);
        f(4, Member<&DroneSlotData::OfferIdBattlePoints>);
    }
};

struct SupplyData {
    Text SupplyId;
    int32_t Stock = 0;
    int32_t PriceBattlePoints = 0;
    int32_t OfferIdBattlePoints = 0;

    // Not the default: a fresh SupplyData has offer id 0, so compare with this constant and do not
    // test for zero.
    static constexpr int32_t InvalidOfferId = -1;

    static void Fields(auto&& f) {
        f(1, Member<&SupplyData::SupplyId>);
        f(2, Member<&SupplyData::Stock>);
        // Numbers 3 and 4 are left out. Closing the gap would break the match with the numbers
        // that the agent uses.
        f(5, Member<&SupplyData::PriceBattlePoints>);
        f(6, Member<&SupplyData::OfferIdBattlePoints>);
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
        f(1, Member<&UserAcquisitionClientData::BraskPoints>);
        f(2, Member<&UserAcquisitionClientData::BattlePoints>);
        f(3, Member<&UserAcquisitionClientData::CraftingComponents>);
        f(4, Member<&UserAcquisitionClientData::Supplys>);
        // Numbers 5, 6 and 8 are left out as well, so the drones are field 7 although they are the
        // fifth member.
        f(7, Member<&UserAcquisitionClientData::Drones>);
        f(9, Member<&UserAcquisitionClientData::AdditionalDroneSlots>);
        f(10, Member<&UserAcquisitionClientData::TankDesigns>);
    }
};

}  // namespace LobbyAgentToGameClient

}  // namespace Vornholt::LobbyAgentGameClientProtocol
