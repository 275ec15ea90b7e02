#include <gmock/gmock.h>

#include <fstream>

#include "engine/core/engine_log.h"
#include "engine/services/http_request.h"
#include "game/server/server_context.h"
#include "server/match/status_server.h"
#include "support/match/match_harness.h"

namespace Vornholt::Game::Server {
namespace {

TEST(ServerContext, TheCommandLineComesBeforeTheFileAndEndsAtAnOption) {
    MatchHarness harness;
    const std::string file = testing::TempDir() + "/config.json";
    std::ofstream(file) << R"({"gameserver": {"listeningport": 7300}, "lobbycore": {"address": "core"},
                               "ServerOverrideSettings": {"OverrideServerSettings": true, "NoDamage": true}})";
    ServerContext& context = ServerContext::Current();
    context.ParseCommandLineArgs(std::vector<std::string>{"gameserver", file, "7200", "-batchmode", "id", "region"});
    EXPECT_EQ(context.GameServerPort, 7200);
    EXPECT_EQ(context.GameServerLobbyHost, "core");
    EXPECT_EQ(context.GameServerLobbyPort, 7120);
    EXPECT_EQ(context.InstanceID, "");
    EXPECT_FALSE(context.NoDamage());

    harness.ExpectError("No Game Server custom configuration found");
    EXPECT_THROW(context.ParseCommandLineArgs(std::vector<std::string>{"gameserver", "missing.json", "72x"}),
                 std::invalid_argument);
}

TEST(StatusServer, ShowsTheLogWithoutLettingItWriteThePage) {
    StatusServer server;
    server.Start(0);
    Engine::EngineLog::Write(Engine::EngineLogType::Log, "on player login: <script>");
    const Engine::HttpRequest request("http://127.0.0.1:" + std::to_string(server.Port()), 10);
    while (!request.IsDone()) server.Update();
    EXPECT_THAT(request.Body(), testing::HasSubstr("on player login: &#60;script&#62;"));
}

}  // namespace
}  // namespace Vornholt::Game::Server
