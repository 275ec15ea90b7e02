#pragma once

#include "engine/math/vector.h"
#include "net/common/match.h"
#include "net/common/team.h"
#include "protocol/match/client_to_server/base_message.h"

// Messages that the match service handles itself, for the connection that sent them.
namespace Vornholt::GameServerGameClientProtocol::GameClientToGameServer {

/// The player uses something that gives no order, as the shop. He is not idle, and nothing else follows from it.
struct Ping : BaseMessage {
    double time = 0;  // unused

    static void Fields(auto&& f) { f(1, Member<&Ping::time>); }
};

struct TimeSyncRequest : BaseMessage {
    /// The client's game time in seconds; the answer repeats it.
    float requestTime = 0;

    static void Fields(auto&& f) { f(1, Member<&TimeSyncRequest::requestTime>); }
};

struct PlayerSelectDrone : BaseMessage {
    /// Index into the drones that the login result offers.
    std::optional<int32_t> Drone;

    static void Fields(auto&& f) { f(1, Member<&PlayerSelectDrone::Drone>); }
};

struct EmotePing : BaseMessage {
    /// On the minimap, from its lower left corner.
    Engine::Vector2 LocalPosition;
    int32_t EmoteType = 0;

    static void Fields(auto&& f) {
        f(1, Member<&EmotePing::LocalPosition>);
        f(2, Member<&EmotePing::EmoteType>);
    }
};

/// Nobody sends or handles it.
struct SpectatorLogin : BaseMessage {
    Common::Team Team{};

    static void Fields(auto&& f) { f(1, Member<&SpectatorLogin::Team>); }
};

/// Ends a tutorial, or any match for a developer.
struct InstantMatchFinishRequest : BaseMessage {
    Common::MatchEndReason MatchEndReason{};
    Common::Team WinningTeam{};

    static void Fields(auto&& f) {
        f(1, Member<&InstantMatchFinishRequest::MatchEndReason>);
        f(2, Member<&InstantMatchFinishRequest::WinningTeam>);
    }
};

/// Surrenders a solo match.
struct AbortMatchRequest : BaseMessage {
    static void Fields(auto&&) {}
};

/// For developers. The match service looks the control point up itself, so this is no instance message.
struct SetControlPointState : BaseMessage {
    int32_t InstanceId = 0;
    Common::Team Team{};
    /// 0 to 100.
    float DominationPoolPercentage = 0;

    static void Fields(auto&& f) {
        f(1, Member<&SetControlPointState::InstanceId>);
        f(2, Member<&SetControlPointState::Team>);
        f(3, Member<&SetControlPointState::DominationPoolPercentage>);
    }
};

ENUM(WipeType, int32_t, All, Team1, Team2);

/// For developers.
struct RequestWipeCreeps : BaseMessage {
    /// The server wipes all creeps whatever it says.
    WipeType Type{};

    static void Fields(auto&& f) { f(1, Member<&RequestWipeCreeps::Type>); }
};

/// For developers.
struct RequestWipeTanks : BaseMessage {
    static void Fields(auto&&) {}
};

/// The first message of a client.
struct Login : BaseMessage {
    std::optional<std::string> playerName;
    /// Names the player's entry in the match.
    std::optional<std::string> OneTimeToken;
    bool Spectator = false;

    static void Fields(auto&& f) {
        f(1, Member<&Login::playerName>);
        f(2, Member<&Login::OneTimeToken>);
        f(3, Member<&Login::Spectator>);
    }
};

/// How many per cent of the pings since the match began fell into each range.
struct GameClientConnectionStats : BaseMessage {
    float PingLessThan50MSPerCent = 0;
    float PingLessThan100MSPerCent = 0;
    float PingLessThan200MSPerCent = 0;
    float PingGreaterThan200MSPerCent = 0;

    static void Fields(auto&& f) {
        f(1, Member<&GameClientConnectionStats::PingLessThan50MSPerCent>);
        f(2, Member<&GameClientConnectionStats::PingLessThan100MSPerCent>);
        f(3, Member<&GameClientConnectionStats::PingLessThan200MSPerCent>);
        f(4, Member<&GameClientConnectionStats::PingGreaterThan200MSPerCent>);
    }
};

}  // namespace Vornholt::GameServerGameClientProtocol::GameClientToGameServer
