#include <algorithm>

#include "engine/core/text.h"
#include "game/server/objects/server_tank.h"
#include "game/server/server_context.h"
#include "protocol/match/client_to_server/instance_messages.h"
#include "protocol/match/client_to_server/match_service_messages.h"
#include "protocol/match/server_to_client/announcements.h"
#include "server/match/server_map_service.h"

// A match goes on when humans idle, lose their connection or never come: bots drive their tanks.
namespace Vornholt::Game::Server {

namespace {

template <class... T>
bool IsAnyOf(const Net::Message& message) {
    return ((typeid(message) == typeid(T)) || ...);
}

bool ShowsActivity(const Net::Message& message) {
    using namespace FromClient;
    return IsAnyOf<Ping, UnitMovementMotorCommand, UnitTargetingMotorCommand, UnitStopMovement, ActivateUnitSkill,
                   ActivateUnitAutoAttack, BuySellItem, ShopStatus>(message);
}

}  // namespace

void ServerMapService::MarkActive(ServerMapPlayer& player) const {
    player.AfkStatus.LastGameCommandTimeStamp = player.IsBot() ? Engine::DateTime::Max : UtcNow();
    player.AfkStatus.IsAfk = false;
}

void ServerMapService::NoteCommand(ServerMapPlayer& player, const Net::Message& message) const {
    if (!ShowsActivity(message)) return;
    MarkActive(player);
    if (!player.AfkStatus.WasEverAfk()) player.AfkStatus.SentAfkWarning = false;
}

void ServerMapService::CheckAfk(ServerMapPlayer& player) {
    AfkStatus& status = player.AfkStatus;
    if (player.Tank->IsDead()) {  // he can give no orders, so his idle time begins anew with his next life
        status.LastGameCommandTimeStamp = UtcNow();
        return;
    }
    const double idleSec = SecondsSince(status.LastGameCommandTimeStamp);

    if (idleSec > context_.Tuning().AfkTimeoutWarning && !status.SentAfkWarning && !status.WasEverAfk()) {
        SendTo(&player, std::make_shared<ToClient::ShowSystemMessage>(ToClient::SystemMessage::AfkWarning));
        status.SentAfkWarning = true;
    }
    if (idleSec > context_.Tuning().AfkTimeout && !player.Tank->IsAIControlled) {
        status.IsAfk = true;
        InstallAI(*player.Tank);
        log.Warn("Client " + player.PlayerName + " disconnected because of afk");
        if (!status.WasEverAfk()) status.AfkTimeStamp = UtcNow();
    }
}

void ServerMapService::CheckAllPlayersAfkOrConnectionLost() {
    const bool isTutorial = Common::GameModeExtensions::IsTutorial(GameMode());
    const std::vector<ServerMapPlayer*> humans = HumanPlayers();
    for (ServerMapPlayer* player : humans) {
        if (!isTutorial) CheckAfk(*player);
        ConnectionLostStatus& status = player->ConnectionLostStatus;
        status.IsConnectionLost = status.IsAway() && (isTutorial || SecondsSince(status.ConnectionLostTimeStamp) >
                                                                        context_.Tuning().DisconnectedTimeout);
    }

    const auto isAfk = [](const ServerMapPlayer* player) { return player->AfkStatus.IsAfk; };
    const auto isLost = [](const ServerMapPlayer* player) { return player->ConnectionLostStatus.IsConnectionLost; };
    isGameAbandoned_ = std::ranges::any_of(humans, isAfk);
    if (std::ranges::all_of(humans, [&](const auto* player) { return isAfk(player) || isLost(player); })) {
        log.Info(std::ranges::all_of(humans, isAfk)
                     ? "All Players afk now, aborting match."
                     : "All players disconnected longer than timeout span, aborting match.");
        return FinishMatch(Common::MatchEndReason::AbortMatch);  // the idle ones hear of it, and leave with the match
    }
    for (ServerMapPlayer* player : humans) {
        if (!isAfk(player) || !player->Connection) continue;
        CloseConnection(player->Connection);
        MarkAway(*player);
    }
}

void ServerMapService::MarkAway(ServerMapPlayer& player) const {
    player.ConnectionLostStatus.ConnectionLostTimeStamp = UtcNow();
    player.Tank->SetPlayerIsConnected(false);
}

void ServerMapService::OnClientLost(const Connection& connection, const Net::Failure& failure) {
    ServerMapPlayer* player = connection->Player();
    // Anybody can open and drop connections, and after the end everybody leaves: neither is worth a warning.
    const bool matters = player && gameState_ < State::MatchFinished;
    const std::string name = player && !player->PlayerName.empty() ? player->PlayerName : "unknown";
    const std::string line = "client connection lost " + name + ": " + Net::TextOf(failure);
    matters ? comingsAndGoings_.Log(log, Engine::LogLevel::Warn, line) : log.Debug(line);

    ForgetConnection(connection);
    if (!player) return;
    MarkAway(*player);
    if (matters) InstallAI(*player->Tank);
}

void ServerMapService::KickPlayer(const std::string& token) {
    const Entry* entry = beginMatch_.FindPlayer(token);
    if (!entry || entry->IsBot()) return;
    revokedTokens_.insert(token);
    for (const Connection& connection : std::vector(connections_)) {
        if (!connection->Client || connection->Client->OneTimeToken != token) continue;
        gameServer_.RemoveClient(connection);
        OnClientLost(connection, Net::MakeFailure(Net::FailureKind::Other, "kicked by the lobby core"));
    }
}

bool ServerMapService::IsAnybodyAwaited() const {
    for (size_t index = 0; index < beginMatch_.Players.size(); ++index)
        if (!PlayerOf(index) && !revokedTokens_.contains(beginMatch_.Players[index].OneTimeToken.value_or("")))
            return true;
    return false;
}

void ServerMapService::KickPlayers() {
    while (!connections_.empty()) CloseConnection(connections_.back());
    while (!clients_.empty()) Dismiss(*clients_.back());
}

void ServerMapService::OnPlayerLogout(Connection connection) {
    ServerMapClient* client = connection->Client;
    if (!client) return;
    log.Info(Engine::Format("OnPlayerLogout: remove player connection for player:  {0} {1}", client->ClientId,
                            connection->IsPlayer() ? connection->Player()->PlayerName : ""));
    connection->Client = nullptr;
    client->Connection = nullptr;
    Dismiss(*client);
}

void ServerMapService::Dismiss(const ServerMapClient& client) {
    std::erase(players_, &client);
    std::erase_if(playersByEntry_, [&](const auto& entry) { return entry.second == &client; });
    const auto found = std::ranges::find_if(clients_, [&](const auto& known) { return known.get() == &client; });
    formerClients_.push_back(std::move(*found));
    clients_.erase(found);
}

void ServerMapService::ReportMissingPlayers() const {
    for (size_t index = 0; index < beginMatch_.Players.size(); ++index) {
        const Entry& entry = beginMatch_.Players[index];
        if (PlayerOf(index) || !entry.AccountId) continue;
        const auto timeout = std::make_shared<ToLobbyCore::PlayerTimeout>();
        timeout->PlayerToken = entry.OneTimeToken;
        timeout->AccountId = *entry.AccountId;
        lobbyCore_.Send(timeout);
    }
}

void ServerMapService::ReplaceMissingPlayers() {
    for (size_t index = 0; index < beginMatch_.Players.size(); ++index) {
        if (PlayerOf(index)) continue;
        Entry& entry = beginMatch_.Players[index];
        entry.BotLevel = Common::BotMode::UtilityAI;
        SpawnBot(index);
        ServerMapPlayer* player = PlayerOf(index);
        if (!player || player->IsBot()) continue;
        MarkAway(*player);
        OnPlayerJoined.Raise(*player);
    }
}

}  // namespace Vornholt::Game::Server
