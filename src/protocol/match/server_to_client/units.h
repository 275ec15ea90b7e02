#pragma once

#include "engine/math/quaternion.h"
#include "protocol/match/server_to_client/base_message.h"

// Which objects exist for a client, and what units and tanks have.
namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient {

/// No instance message: the client does not know the instance yet.
struct CreateUnit : BaseMessage {
    int32_t InstanceId = 0;
    /// Names the specification from which the client makes its own object.
    Text UnitId;
    /// Client id of the owning player; 0 for none.
    int32_t OwnerId = 0;
    Engine::Vector3 Position;
    Engine::Quaternion Rotation;
    /// A Common::Team.
    int32_t Team = 0;
    Text PlayerName;
    Text Name;

    static void Fields(auto&& f) {
        f(1, "InstanceId", &CreateUnit::InstanceId);
        f(2, "UnitId", &CreateUnit::UnitId);
        f(4, "OwnerId", &CreateUnit::OwnerId);
        f(5, "Position", &CreateUnit::Position);
        f(6, "Rotation", &CreateUnit::Rotation);
        f(7, "Team", &CreateUnit::Team);
        f(8, "PlayerName", &CreateUnit::PlayerName);
        f(9, "Name", &CreateUnit::Name);
    }
};

/// No instance message either: it ends the instance.
struct DestroyUnit : BaseMessage {
    int32_t InstanceId = 0;

    DestroyUnit() = default;
    explicit DestroyUnit(int32_t id) : InstanceId(id) {}

    static void Fields(auto&& f) { f(1, "InstanceId", &DestroyUnit::InstanceId); }
};

struct UnitAttributes : BaseMessage, IInstanceMessage {
    float EnergyPoints = 0;
    float Tokens = 0;

    static void Fields(auto&& f) {
        f(1, "InstanceId", &UnitAttributes::InstanceId);
        f(3, "EnergyPoints", &UnitAttributes::EnergyPoints);
        f(4, "Tokens", &UnitAttributes::Tokens);
    }
};

/// For the owner of the tank alone.
struct TankAttributes : BaseMessage, IInstanceMessage {
    bool InHideout = false;
    float Credits = 0;
    /// When the tank may be bought back again.
    uint32_t RespawnCooldownTick = 0;
    /// Of a buyback, in credits.
    uint32_t RespawnCost = 0;

    static void Fields(auto&& f) {
        f(1, "InstanceId", &TankAttributes::InstanceId);
        f(2, "InHideout", &TankAttributes::InHideout);
        f(3, "Credits", &TankAttributes::Credits);
        f(4, "RespawnCooldownTick", &TankAttributes::RespawnCooldownTick);
        f(5, "RespawnCost", &TankAttributes::RespawnCost);
    }
};

/// A tank's line on the score board, for everybody.
struct GlobalTankAttributes : BaseMessage, IInstanceMessage {
    bool Connected = false;
    float AccumulatedCredits = 0;
    int32_t Kills = 0;
    int32_t Deaths = 0;
    int32_t Assists = 0;
    bool IsBot = false;

    GlobalTankAttributes() = default;
    explicit GlobalTankAttributes(int32_t id) : IInstanceMessage{id} {}

    static void Fields(auto&& f) {
        f(1, "InstanceId", &GlobalTankAttributes::InstanceId);
        f(2, "Connected", &GlobalTankAttributes::Connected);
        f(3, "AccumulatedCredits", &GlobalTankAttributes::AccumulatedCredits);
        f(4, "Kills", &GlobalTankAttributes::Kills);
        f(5, "Deaths", &GlobalTankAttributes::Deaths);
        f(6, "Assists", &GlobalTankAttributes::Assists);
        f(7, "IsBot", &GlobalTankAttributes::IsBot);
    }
};

}  // namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient
