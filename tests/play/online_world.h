#pragma once

#include <optional>

#include "play/player_process.h"
#include "support/match/game_server_process.h"
#include "support/match/lobby_process.h"

// Where players in several processes meet, and the ways there that many tests go. They begin and end on the main
// screen.
namespace Vornholt::Game::Client {

/// The real programs: a lobby that keeps its accounts in a file, and a game server.
struct OnlineWorld {
    /// With settings of the lobby, such as "--TeamSize=2".
    explicit OnlineWorld(const std::vector<std::string>& lobbySettings = {});
    /// For the players.
    int32_t Port() const { return port_; }
    void KillLobby() { lobby_.reset(); }
    /// Again, with the same accounts and on the same ports.
    void StartLobby();
    /// As after a crash, on the same port.
    void RestartGameServer() { gameServer_.emplace(gameServerConfiguration_, gameServerPort_); }
    /// Copies the accounts while it runs, kills it, and starts it with the copy.
    void RestoreLobbyFromACopy();

    const std::string AccountFile;

private:
    std::vector<std::string> lobbySettings_;
    std::optional<LobbyProcess> lobby_;
    const int32_t port_;
    const std::string gameServerConfiguration_;
    const int32_t gameServerPort_ = Server::GameServerProcess::FreePort();
    std::optional<Server::GameServerProcess> gameServer_;
};

/// On his profile. Returns his full name.
std::string Rename(PlayerProcess& player, const std::string& name);
/// One finds the other by his name and asks him; he accepts.
void MakeFriends(PlayerProcess& one, PlayerProcess& other, const std::string& nameOfOther);

}  // namespace Vornholt::Game::Client
