#include <algorithm>
#include <cmath>

#include "engine/core/engine_log.h"
#include "engine/core/log_outputs.h"
#include "engine/core/require.h"
#include "engine/core/text.h"
#include "game/server/npcs/server_lane_unit.h"
#include "game/server/objectives/server_base.h"
#include "game/server/objectives/server_control_point.h"
#include "game/server/objects/server_tank.h"
#include "game/server/server_context.h"
#include "protocol/match/client_to_server/match_service_messages.h"
#include "protocol/match/server_to_client/announcements.h"
#include "protocol/match/server_to_client/match_flow.h"
#include "server/match/server_map_service.h"

namespace Vornholt::Game::Server {

using Common::DevelopmentRights;
using Engine::Format;

namespace {

constexpr double loginDeadlineSec = 10;
constexpr ptrdiff_t mostAnonymousConnections = 64;
/// The datagram transport has room for 64; one place stays free for the next who comes.
constexpr ptrdiff_t mostDatagramConnections = 63;
// Clients allow four emotes at once, then one every two seconds. The network may bring two of them closer.
constexpr double secondsPerEmote = 2, emotesAhead = 3.5;

template <class T>
void Wipe(const IServerMapService& service) {
    for (const auto& unit : service.All<T>()) unit->SetHullPoints(0);
}

}  // namespace

// Connections

void ServerMapService::OnClientAdded(const Connection& connection) {
    log.Debug("client connection added");
    connection->Opened = UtcNow();
    if (const auto link = gameServer_.LinkOf(connection)) connection->Address = link->RemoteEndPoint().Address;
    connections_.push_back(connection);
    CloseAnonymousConnections();
}

void ServerMapService::CloseAnonymousConnections() {
    std::vector<Connection> anonymous = connections_;
    const auto loggedIn = static_cast<ptrdiff_t>(std::erase_if(anonymous, [](const auto& c) { return c->Client; }));
    const ptrdiff_t room =
        gameServer_.UseUdp ? std::max<ptrdiff_t>(mostDatagramConnections - loggedIn, 1) : mostAnonymousConnections;
    std::erase_if(anonymous, [this](const Connection& connection) {
        const bool isLate = SecondsSince(connection->Opened) > loginDeadlineSec;
        if (isLate) CloseConnection(connection);
        return isLate;
    });
    // The oldest of the address that has most: a flood takes the places of nobody else.
    while (std::ssize(anonymous) > room) {
        std::map<std::string_view, int> ofAddress;
        for (const Connection& connection : anonymous) ++ofAddress[connection->Address];
        const auto oldest = std::ranges::max_element(
            anonymous, {}, [&](const Connection& connection) { return ofAddress[connection->Address]; });
        CloseConnection(*oldest);
        anonymous.erase(oldest);
    }
}

void ServerMapService::CloseConnection(Connection connection) {
    gameServer_.RemoveClient(connection);
    ForgetConnection(connection);
}

void ServerMapService::ForgetConnection(const Connection& connection) {
    std::erase(connections_, connection);
    ServerMapClient* client = std::exchange(connection->Client, nullptr);
    if (!client) return;
    client->Connection = nullptr;
    if (!client->AsPlayer()) std::erase_if(clients_, [&](const auto& known) { return known.get() == client; });
}

// Messages

void ServerMapService::OnClientMessage(const Connection& connection, const Net::Message& message) {
    const Engine::LogContext context("client message: ServerMapPlayerConnection player: " +
                                     (connection->Client ? std::to_string(connection->Client->ClientId) : "null"));
    if (!connection->Client && typeid(message) != typeid(FromClient::Login)) {
        log.Debug("Player is not allowed to send any command except login before authenticated with a onetimeToken !");
        return CloseConnection(connection);
    }
    try {
        clientMessageActions_.ProcessEvent(connection, message);
        if (connection->IsPlayer()) NoteCommand(*connection->Player(), message);
    } catch (const std::exception& failure) {
        const std::string error = "error while processing game client message " + Net::ShortName(Net::TypeOf(message));
        failedMessages_.Log(
            log, Engine::LogLevel::Error,
            connection->Client ? Format("{0} of client {1}", error, connection->Client->ClientId) : error, &failure);
        gameServer_.Send(connection, std::make_shared<ToClient::Error>(error, Engine::Describe(failure)));
    }
}

void ServerMapService::SetClientMessageActions() {
    using namespace FromClient;
    auto& actions = clientMessageActions_;
    actions.SetDefaultAction([this](const Connection& from, const auto& message) { ForwardToInstance(from, message); });

    actions.SetAction<Login>([this](const Connection& from, const auto& login) { OnLogin(from, login); });
    actions.SetAction<TimeSyncRequest>([this](const Connection& from, const auto& request) {
        SendTo(from->Client, std::make_shared<ToClient::TimeSyncResponse>(currentTick_, request.requestTime));
    });
    actions.SetAction<EmotePing>([this](const Connection& from, const auto& ping) {
        from->EmotesUntil = std::max(from->EmotesUntil, UtcNow());
        if (-SecondsSince(from->EmotesUntil) > emotesAhead * secondsPerEmote) return;
        from->EmotesUntil = from->EmotesUntil.AddSeconds(secondsPerEmote);
        OnEmotePing(*from->Client, ping);
    });

    // From spectators these are dropped.
    const auto fromPlayers = [&]<class T>(auto handler) {
        actions.SetAction<T>([handler](const Connection& from, const T& message) {
            if (from->IsPlayer()) handler(*from->Player(), message);
        });
    };
    fromPlayers.operator()<PlayerSelectDrone>([this](ServerMapPlayer& player, const PlayerSelectDrone& choice) {
        if (choice.Drone) SetPlayerDrone(player, *choice.Drone);
    });
    fromPlayers.operator()<GameClientConnectionStats>(
        [](ServerMapPlayer& player, const GameClientConnectionStats& stats) {
            player.GameClientConnectionStats = {stats.PingLessThan50MSPerCent, stats.PingLessThan100MSPerCent,
                                                stats.PingLessThan200MSPerCent, stats.PingGreaterThan200MSPerCent};
        });
    fromPlayers.operator()<InstantMatchFinishRequest>(
        std::bind_front(&ServerMapService::OnInstantMatchFinishRequest, this));
    fromPlayers.operator()<AbortMatchRequest>([this](ServerMapPlayer& player, const AbortMatchRequest&) {
        if (GameMode() != Common::GameMode::Solo) return;
        log.Info(Format("player {0} instantly aborted match", player.PlayerName));
        FinishMatch(Common::MatchEndReason::AbortMatch);
    });

    if (!HasRight(DevelopmentRights::EnableMapDevelopmentMenu)) return;
    actions.SetAction<SetControlPointState>(
        [this](const Connection&, const auto& request) { OnSetControlPointState(request); });
    actions.SetAction<RequestWipeCreeps>([this](const Connection&, const auto&) { Wipe<ServerMarchingCreep>(*this); });
    actions.SetAction<RequestWipeTanks>([this](const Connection&, const auto&) { Wipe<ServerTank>(*this); });
}

void ServerMapService::ForwardToInstance(const Connection& connection, const Net::Message& message) {
    const auto* addressed = dynamic_cast<const GameServerGameClientProtocol::IInstanceMessage*>(&message);
    const auto instance = addressed ? FindMapObject(addressed->InstanceId) : nullptr;
    if (!instance || !connection->IsPlayer() || instance->Owner() != connection->Player()) return;
    instance->PlayerMessageActions.ProcessEvent(*connection->Player(),
                                                static_cast<const FromClient::BaseMessage&>(message));
}

void ServerMapService::OnEmotePing(const ServerMapClient& sender, const FromClient::EmotePing& request) {
    const Vector2& place = request.LocalPosition;
    if (request.EmoteType < 0 || !std::isfinite(place.X) || !std::isfinite(place.Y)) return;
    SendTo(sender.Team(), std::make_shared<ToClient::EmotePing>(place.X, place.Y, request.EmoteType));
}

// Requests of developers and of the tutorial

bool ServerMapService::HasRight(DevelopmentRights right) const {
    return Common::DevelopmentRightsExtension::Contains(beginMatch_.DevelopmentRights, right);
}

void ServerMapService::OnSetControlPointState(const FromClient::SetControlPointState& request) {
    if (const auto point = FindNetworkInstance<ServerControlPoint>(request.InstanceId)) {
        point->SetControlPointState(request.Team, request.DominationPoolPercentage);
    }
}

void ServerMapService::OnInstantMatchFinishRequest(const ServerMapPlayer& sender,
                                                   const FromClient::InstantMatchFinishRequest& request) {
    if (!HasRight(DevelopmentRights::EnableMapDevelopmentMenu) && !Common::GameModeExtensions::IsTutorial(GameMode()))
        return;
    log.Info(Format("player {0} instantly finished match", sender.PlayerName));

    if (Common::Teams::IsPlayerTeam(request.WinningTeam)) {
        const Team loser = Common::TeamExtensions::GetEnemyTeam(request.WinningTeam);
        if (context_.PlayMode() == Common::GamePlayMode::Domination) {
            Engine::At(economies_, static_cast<size_t>(loser)).DominationPoints = 0;
        } else {
            const auto target = std::ranges::find_if(baseTargets_, [&](const auto& t) { return t->Team() == loser; });
            if (target != baseTargets_.end()) (*target)->SetHullPoints(0);
        }
    }
    FinishMatch(request.MatchEndReason);
}

}  // namespace Vornholt::Game::Server
