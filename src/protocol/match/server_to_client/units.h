#pragma once

#include "engine/math/quaternion.h"
#include "protocol/match/server_to_client/base_message.h"

// Which objects exist for a client, and what units and tanks have.
namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient {

/// No instance message: the client does not know the instance yet.
struct CreateUnit : BaseMessage {
    int32_t InstanceId = 0;
    /// Names the record from which the client makes its own object.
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
        f(1, Member<&CreateUnit::InstanceId>);
        f(2, Member<&CreateUnit::UnitId>);
        f(4, Member<&CreateUnit::OwnerId>);
        f(5, Member<&CreateUnit::Position>);
        f(6, Member<&CreateUnit::Rotation>);
        f(7, Member<&CreateUnit::Team>);
        f(8, Member<&CreateUnit::PlayerName>);
        f(9, Member<&CreateUnit::Name>);
    }
};

/// No instance message either: it ends the instance.
struct DestroyUnit : BaseMessage {
    int32_t InstanceId = 0;

    DestroyUnit() = default;
    explicit DestroyUnit(int32_t id) : InstanceId(id) {}

    static void Fields(auto&& f) { f(1, Member<&DestroyUnit::InstanceId>); }
};

struct UnitAttributes : BaseMessage, IInstanceMessage {
    float EnergyPoints = 0;
    float Tokens = 0;

    static void Fields(auto&& f) {
        f(1, Member<&UnitAttributes::InstanceId>);
        f(3, Member<&UnitAttributes::EnergyPoints>);
        f(4, Member<&UnitAttributes::Tokens>);
    }
};

/// For the owner of the tank alone.
struct TankAttributes : BaseMessage, IInstanceMessage {
    bool InHideout = false;
    float Credits = 0;
    /// When the tank may be bought back again.
    uint32_t RespawnCooldownTick = 0;
    /// What a buyback costs, in credits.
    uint32_t RespawnCost = 0;

    static void Fields(auto&& f) {
        f(1, Member<&TankAttributes::InstanceId>);
        f(2, Member<&TankAttributes::InHideout>);
        f(3, Member<&TankAttributes::Credits>);
        f(4, Member<&TankAttributes::RespawnCooldownTick>);
        f(5, Member<&TankAttributes::RespawnCost>);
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
        f(1, Member<&GlobalTankAttributes::InstanceId>);
        f(2, Member<&GlobalTankAttributes::Connected>);
        f(3, Member<&GlobalTankAttributes::AccumulatedCredits>);
        f(4, Member<&GlobalTankAttributes::Kills>);
        f(5, Member<&GlobalTankAttributes::Deaths>);
        f(6, Member<&GlobalTankAttributes::Assists>);
        f(7, Member<&GlobalTankAttributes::IsBot>);
    }
};

}  // namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient
