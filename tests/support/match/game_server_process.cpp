#include "support/match/game_server_process.h"

#include "support/match/scripted_lobby_core.h"

namespace Vornholt::Game::Server {

GameServerProcess::GameServerProcess(const std::string& configuration, int32_t port)
    : ProgramProcess("gameserver", {"config.json", std::to_string(port), "instance-7", "moon-1"},
                     {{"config.json", configuration},
                      {"public_interface.json", R"({"PublicIP": "arena.example", "LocalIP": "127.0.0.1"})"}}) {}

std::string GameServerProcess::ConfigurationFor(int32_t lobbyCorePort) {
    return R"({"lobbycore": {"address": "127.0.0.1", "listeningport": )" + std::to_string(lobbyCorePort) + "}}";
}

int32_t GameServerProcess::FreePort() { return ScriptedLobbyCore().Port(); }

}  // namespace Vornholt::Game::Server
