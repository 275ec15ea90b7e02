#include "dev/devlobby/game_servers.h"

#include <algorithm>

#include "dev/devlobby/sessions.h"
#include "dev/devlobby/settings.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/core/time.h"
#include "net/transport/address.h"

namespace Vornholt::Dev {

namespace {

using Engine::Format;

const Engine::Logger coreLog = Engine::Logger::Get("LobbyCore");

/// A game server says every two seconds that it is there. One whose machine has lost its power never says goodbye.
constexpr double usualSilenceSeconds = 4;
constexpr int64_t longestSilenceMs = 30'000;

/// A server that tells only the name of its machine is where its link comes from. On the lobby's own machine it needs
/// no address: its players have found the way there, through whatever routers.
Net::EndPoint AddressForPlayers(const FromServer::RegisterGameServer& message, const Net::Connection& link) {
    const std::string told = message.IPAddress.value_or(""), origin = link.RemoteEndPoint().Address;
    if (Net::KindOfAddress(told) == Net::AddressKind::Ordinary) return {told, message.Port};
    return {origin == link.LocalEndPoint().Address ? "" : origin, message.Port};
}

std::string PlaceText(const Net::EndPoint& address) {
    return address.Address.empty() ? Format("port {0} of the lobby's machine", address.Port) : address.ToString();
}

}  // namespace

bool GameServer::IsSilent() const { return Engine::Clock::Steady() > LastHeard + usualSilenceSeconds; }

GameServers::GameServers(const DevLobbySettings& settings)
    : settings_(settings),
      core_({FromServer::BaseMessage::Protocol, ToServer::BaseMessage::Protocol, GameServerFrameLimit}) {
    On<FromServer::RegisterGameServer>([this](GameServer& server, const auto& message) { Register(server, message); });
    On<FromServer::Alive>([this](GameServer& server, const auto&) {
        core_.Send(server.shared_from_this(), std::make_shared<ToServer::AliveResponse>());
    });
    subscriptions_.push_back(core_.OnClientMessageReceived.Subscribe([this](const auto& server, const auto& message) {
        server->LastHeard = Engine::Clock::Steady();
        Engine::Guarded([&] { actions_.ProcessEvent(*server, *message); });
    }));
    subscriptions_.push_back(
        core_.OnClientLost.Subscribe([this](const auto& server, const auto&) { Remove(*server); }));

    core_.Timeout = longestSilenceMs;
    core_.Start({settings_.CoreAddress, settings_.CorePort});
    ExpectListening(core_);
}

void GameServers::Register(GameServer& server, const FromServer::RegisterGameServer& message) {
    const Core::Client client = server.shared_from_this();
    const Net::EndPoint address = AddressForPlayers(message, *core_.LinkOf(client));
    const std::string instance = message.InstanceID.value_or("");
    // Players could not tell them apart. It will try again, in case the other one is dead and has not been missed yet.
    if (const GameServer* holder = Find(address); holder && holder != &server) {
        const std::string refusal =
            Format("Game server {0} is sent away, since {1} has {2}.", instance, holder->Instance, PlaceText(address));
        if (std::exchange(lastRefusal_, refusal) != refusal) coreLog.Warn(refusal);
        core_.Send(client, Share(With(&ToServer::StatusMessage::message, refusal)));
        return Remove(server);
    }

    const Net::EndPoint former = std::exchange(server.Address, address);
    server.Instance = instance;
    coreLog.Info(Format("Game server {0} has registered: players find it at {1}.", instance, PlaceText(address)));
    if (!std::ranges::count(servers_, client)) servers_.push_back(client);
    OnRegistered.Raise(server, former);
}

GameServer* GameServers::Find(const std::optional<Net::EndPoint>& address) const {
    const auto found = std::ranges::find(servers_, address, &GameServer::Address);
    return found == servers_.end() ? nullptr : found->get();
}

std::vector<GameServer*> GameServers::Free() const {
    std::vector<GameServer*> free;
    for (const Core::Client& server : servers_)
        if (server->IsFree) free.push_back(server.get());
    return free;
}

void GameServers::Begin(GameServer& server, std::shared_ptr<const ToServer::BeginMatch> match) {
    server.IsFree = false;
    core_.Send(server.shared_from_this(), std::move(match));
}

void GameServers::Kick(GameServer& server, const std::optional<std::string>& token) {
    core_.Send(server.shared_from_this(), Share(With(&ToServer::KickPlayer::OneTimeToken, token)));
}

void GameServers::Reset(GameServer& server) {
    ToServer::ResetMatch reset;
    reset.ShutdownGameServer = settings_.ShutdownAfterMatch;
    core_.Send(server.shared_from_this(), Share(reset));
}

void GameServers::Remove(GameServer& server) {
    const Core::Client client = server.shared_from_this();
    core_.RemoveClient(client);
    if (!std::erase(servers_, client)) return;
    coreLog.Info(Format("Game server {0} has gone: {1}", server.Instance, PlaceText(server.Address)));
    OnLost.Raise(server);
}

}  // namespace Vornholt::Dev
