#pragma once

#include "net/common/match.h"
#include "net/common/team.h"
#include "protocol/match/server_to_client/base_message.h"

// The way of a match: login, phases, clocks.
namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient {

/// The answer to a login that succeeded; any other one gets none.
struct LoginResult : BaseMessage {
    struct Drone {
        Text DroneName;
        Text DroneModelId;
        std::vector<std::string> ModuleIds;

        static void Fields(auto&& f) {
            f(1, Member<&Drone::DroneName>);
            f(2, Member<&Drone::DroneModelId>);
            f(3, Member<&Drone::ModuleIds>);
        }
    };

    bool Result = false;
    Common::GameMode GameMode{};
    /// The owner id of the player's objects.
    int32_t PlayerId = 0;
    /// A Common::Team.
    int32_t TeamId = 0;
    /// To choose from; empty when the player's tank has its drone.
    std::vector<Drone> AvailableDrones;
    bool AutobuyShopItems = false;
    uint32_t ServerTick = 0;
    bool DroneAlreadySelected = false;

    static void Fields(auto&& f) {
        f(1, Member<&LoginResult::Result>);
        f(2, Member<&LoginResult::GameMode>);
        f(3, Member<&LoginResult::PlayerId>);
        f(4, Member<&LoginResult::TeamId>);
        f(5, Member<&LoginResult::AvailableDrones>);
        f(6, Member<&LoginResult::AutobuyShopItems>);
        f(7, Member<&LoginResult::ServerTick>);
        f(8, Member<&LoginResult::DroneAlreadySelected>);
    }
};

/// Specifications that the client loads before the objects arrive. Ids may repeat.
struct Preload : BaseMessage {
    std::vector<std::string> MapObjects;

    static void Fields(auto&& f) { f(1, Member<&Preload::MapObjects>); }
};

struct StartPhase : BaseMessage {
    Common::ServerMapState Phase{};
    /// Since the phase began.
    float PhaseTimeSec = 0;
    /// 0 for a phase without a planned end.
    float PhaseDurationSec = 0;
    /// TeamInvalid until the match is finished.
    Common::Team WinningTeam{};

    static void Fields(auto&& f) {
        f(1, Member<&StartPhase::Phase>);
        f(2, Member<&StartPhase::PhaseTimeSec>);
        f(3, Member<&StartPhase::PhaseDurationSec>);
        f(4, Member<&StartPhase::WinningTeam>);
    }
    std::string ToString() const override;
};

/// Names of the players who have logged in at least once, and of the bots.
struct PlayerLoadingState : BaseMessage {
    std::vector<std::string> LoadedPlayers;

    static void Fields(auto&& f) { f(1, Member<&PlayerLoadingState::LoadedPlayers>); }
};

/// After a login: the client has been told all that it may know.
struct ReconnectFinished : BaseMessage {
    static void Fields(auto&&) {}
};

struct SyncGameTime : BaseMessage {
    /// Since the phase began.
    float PhaseTimeSec = 0;

    static void Fields(auto&& f) { f(1, Member<&SyncGameTime::PhaseTimeSec>); }
    std::string ToString() const override;
};

struct TimeSyncResponse : BaseMessage {
    /// The client's own time, repeated from its request.
    float requestTime = 0;
    uint32_t serverTick = 0;

    TimeSyncResponse() = default;
    TimeSyncResponse(uint32_t tick, float time) : requestTime(time), serverTick(tick) {}

    static void Fields(auto&& f) {
        f(1, Member<&TimeSyncResponse::requestTime>);
        f(2, Member<&TimeSyncResponse::serverTick>);
    }
};

/// The server failed to handle one of the client's messages.
struct Error : BaseMessage {
    Text error;
    /// Kind and message. What else the server knows of it stays in its own log.
    Text exception;

    Error() = default;
    Error(Text what, Text why) : error(std::move(what)), exception(std::move(why)) {}

    static void Fields(auto&& f) {
        f(1, Member<&Error::error>);
        f(2, Member<&Error::exception>);
    }
};

/// Nobody sends or handles it.
struct Ping : BaseMessage {
    double time = 0;

    static void Fields(auto&& f) { f(1, Member<&Ping::time>); }
};

/// Nobody sends or handles it: spectators get a LoginResult.
struct SpectatorLoginResult : BaseMessage {
    bool Result = false;
    Common::GameMode GameMode{};

    static void Fields(auto&& f) {
        f(1, Member<&SpectatorLoginResult::Result>);
        f(2, Member<&SpectatorLoginResult::GameMode>);
    }
};

}  // namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient
