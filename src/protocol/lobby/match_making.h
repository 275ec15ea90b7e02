#pragma once

#include "net/common/match.h"
#include "net/common/team.h"
#include "protocol/lobby/base_message.h"

namespace Vornholt::LobbyAgentGameClientProtocol {

namespace GameClientToLobbyAgent {

/// Answered by a MatchMakeResponse at every change of its state.
struct RequestMatch : BaseMessage {
    Text TankId;
    Common::Team DesiredTeam{};
    /// Absent when none is chosen, like the design.
    Text SelelectedSupply;
    Text SelelectedTankDesign;
    /// Name of a member of Common::TankRole.
    Text TankRole;
    Text FastestRegion;
    Common::GameMode SelectedGameMode{};
    /// Let a bot drive the tank.
    bool SimulateAsBot = false;
    Common::GamePlayMode DesiredPlayMode{};
    /// One of the player's first matches, asked for on the main screen.
    bool IsFirstOrSecondMatch = false;

    RequestMatch() = default;
    RequestMatch(Text tankId, Common::Team desiredTeam) : TankId(std::move(tankId)), DesiredTeam(desiredTeam) {}

    static void Fields(auto&& f) {
        f(2, Member<&RequestMatch::TankId>);
        f(3, Member<&RequestMatch::DesiredTeam>);
        f(4, Member<&RequestMatch::SelelectedSupply>);
        f(7, Member<&RequestMatch::SelelectedTankDesign>);
        f(8, Member<&RequestMatch::TankRole>);
        f(9, Member<&RequestMatch::FastestRegion>);
        f(10, Member<&RequestMatch::SelectedGameMode>);
        f(11, Member<&RequestMatch::SimulateAsBot>);
        f(12, Member<&RequestMatch::DesiredPlayMode>);
        f(13, Member<&RequestMatch::IsFirstOrSecondMatch>);
    }
};

struct AbortMatchMaking : EmptyMessage {};

/// Answered by a MatchMakeResponse.
struct ReconnectMatch : EmptyMessage {};

struct RequestActiveMatchData : EmptyMessage {};

}  // namespace GameClientToLobbyAgent

namespace LobbyAgentToGameClient {

struct MatchMakePlayer {
    Text PlayerName;
    Text TankId;
    int32_t TankLevel = 0;
    Common::Team Team{};
    Text CountryCode;

    static void Fields(auto&& f) {
        f(1, Member<&MatchMakePlayer::PlayerName>);
        f(2, Member<&MatchMakePlayer::TankId>);
        f(3, Member<&MatchMakePlayer::TankLevel>);
        f(4, Member<&MatchMakePlayer::Team>);
        f(5, Member<&MatchMakePlayer::CountryCode>);
    }
};

struct MatchMakeResponse : BaseMessage {
    CLASS_ENUM(MMStatus, int32_t, UNKNOWN, SUCCESS, FAILURE, INPROGRESS, RETRY, CANCELLED, FOUND, START, READYFORGROUP,
               DOUBLETANKSINGROUP, USER_DOES_NOT_OWN_TANK, USER_DOES_NOT_OWN_SUPPLY, ACCOUNT_CAN_NOT_PLAY,
               ACCOUNT_CAN_NOT_PLAY_MULTIPLAYER, ACCOUNT_CAN_NOT_PLAY_RANKED);

    /// Where the game server listens; valid with SUCCESS.
    Text IPAddress;
    int32_t Port = 0;
    Text HostName;
    /// Logs the player in at the game server. Never log it.
    Text OneTimeToken;
    Common::Team Team{};
    MMStatus Status{};
    std::vector<MatchMakePlayer> MatchedPlayers;
    /// Seconds.
    int32_t estimatedWaitTime = 0;
    Common::GameMode GameMode{};
    /// How many players the match needs in all teams together.
    int32_t NeededPlayers = 0;
    /// The match runs inside the client's own process.
    bool RunLocal = false;
    /// Reliable datagrams instead of a stream.
    bool UseUdp = false;
    /// Seconds.
    int32_t maxWaitTime = 0;
    Common::GamePlayMode PlayMode{};

    MatchMakeResponse() = default;
    MatchMakeResponse(Text ipAddress, int32_t port, Text hostName, Text oneTimeToken, Common::Team teamIn,
                      Common::GameMode gameMode, int32_t neededPlayers, bool runLocal, bool useUdp);
    std::string ToString() const override;

    static void Fields(auto&& f) {
        f(1, Member<&MatchMakeResponse::IPAddress>);
        f(2, Member<&MatchMakeResponse::Port>);
        f(3, Member<&MatchMakeResponse::HostName>);
        f(4, Member<&MatchMakeResponse::OneTimeToken>);
        f(5, Member<&MatchMakeResponse::Team>);
        f(6, Member<&MatchMakeResponse::Status>);
        f(7, Member<&MatchMakeResponse::MatchedPlayers>);
        f(8, Member<&MatchMakeResponse::estimatedWaitTime>);
        f(9, Member<&MatchMakeResponse::GameMode>);
        f(10, Member<&MatchMakeResponse::NeededPlayers>);
        f(11, Member<&MatchMakeResponse::RunLocal>);
        f(12, Member<&MatchMakeResponse::UseUdp>);
        f(13, Member<&MatchMakeResponse::maxWaitTime>);
        f(14, Member<&MatchMakeResponse::PlayMode>);
    }
};

/// Seconds after which a wait counts as long.
struct MatchMakingDelay : BaseMessage {
    int32_t MatchmakingSoloSec = 0;
    int32_t MatchmakingCoopSec = 0;
    int32_t MatchmakingPvpSec = 0;

    static void Fields(auto&& f) {
        f(1, Member<&MatchMakingDelay::MatchmakingSoloSec>);
        f(2, Member<&MatchMakingDelay::MatchmakingCoopSec>);
        f(3, Member<&MatchMakingDelay::MatchmakingPvpSec>);
    }
};

struct MatchAcceptResponse : BaseMessage {
    int32_t NumAccepts = 0;
    int32_t NumDeclines = 0;

    std::string ToString() const override;

    static void Fields(auto&& f) {
        f(1, Member<&MatchAcceptResponse::NumAccepts>);
        f(2, Member<&MatchAcceptResponse::NumDeclines>);
    }
};

struct ReconnectMatchData : BaseMessage {
    /// Absent or empty: there is no running match.
    Text TankIdInMatch;

    static void Fields(auto&& f) { f(1, Member<&ReconnectMatchData::TankIdInMatch>); }
};

struct ActiveMatchData : BaseMessage {
    bool AccountIsInActiveMatch = false;

    static void Fields(auto&& f) { f(1, Member<&ActiveMatchData::AccountIsInActiveMatch>); }
};

}  // namespace LobbyAgentToGameClient

}  // namespace Vornholt::LobbyAgentGameClientProtocol
