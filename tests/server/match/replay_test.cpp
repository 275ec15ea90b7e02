/*
 * Records whole matches to disk and checks that a separate game server process, given such a
 * recording, ends with the same player results. Record plays a match with a scripted lobby core
 * and seeded random input, and returns the result. ExpectSameInAFreshProcess then takes the
 * recording from DumpFolder and looks for those results in the log of the replaying process, so
 * the match must be over before it is called.
 */
#include <gmock/gmock.h>

#include <fstream>

#include "engine/core/random.h"
#include "engine/core/text.h"
#include "game/server/objects/server_tank.h"
#include "game/server/server_context.h"
#include "net/link/intern_connection.h"
#include "protocol/match/client_to_server/instance_messages.h"
#include "protocol/match/client_to_server/match_service_messages.h"
#include "server/match/lobby_core_link.h"
#include "server/match/server_map_main.h"
#include "server/match/server_map_service.h"
#include "support/match/game_server_process.h"
#include "support/match/scripted_lobby_core.h"

namespace Vornholt::Game::Server {
namespace {

using Common::Team;
using Engine::Format;

/// Two humans who drive about among bots, in a match that is recorded in this folder. One loses his connection and
/// comes back, then he is kicked and tries in vain; the other ends the match, or the lobby core does.
ToLobbyCore::MatchResult Record(const std::filesystem::path& folder, int32_t seed, int seconds, bool isReset = false) {
    // Declared before the match, so it is destroyed after it.
    ScriptedLobbyCore lobby;
    MatchHarness match(seed);
    ServerContext& context = ServerContext::Current();
    const std::string configuration = folder.string() + ".json";
    // The stream is a temporary, so the file is flushed and closed at the end of this statement,
    // before it is loaded below. Doubled braces are escapes for single ones.
    std::ofstream(configuration) << Format(R"({{"recordsessionsto": "{0}", "lobbycore": {{"listeningport": {1}}}}})",
                                           folder.string(), lobby.Port());
    context.LoadGameServerConfig(configuration);
    context.LocalServer = false;
    context.GameServerLocalIP = "127.0.0.1";
    context.GameServerPort = 0;
    LobbyCoreClient::Shared(std::make_shared<Net::InternConnection>(LobbyCoreClient::Protocol));

    match.Setup.GameMode = Common::GameMode::Coop;
    match.Setup.DevelopmentRights = Common::DevelopmentRights::EnableMapDevelopmentMenu;
    ScriptedClient &anna = match.AddPlayer(Team::Team01), &boris = match.AddPlayer(Team::Team01, "Tank002");
    match.Prepare();

    Engine::Random hand;
    hand.SetSeed(seed);
    for (int second = 0; second < seconds; ++second) {
        for (ScriptedClient* player : {&anna, &boris}) {
            FromClient::UnitMovementMotorCommand drive;
            drive.System = Common::TargetingSystem::Movement;
            drive.TargetingType = Common::TargetingType::Direction;
            // Braced initializers are evaluated from left to right, so a seed gives the same x and
            // z each time. The z range averages 0.35, hence the tanks tend towards positive z.
            drive.TargetDirection = {hand.Range(-1.f, 1.f), 0, hand.Range(-0.3f, 1.f)};
            drive.StartTick = match.Service().CurrentTick() + 2;
            player->Command(drive);
            player->Clear();
        }
        // With 30 seconds he drops out at 6, comes back at 12, is kicked at 18 and tries again at
        // 24.
        if (second == seconds / 5) boris.Disconnect();
        if (second == seconds * 2 / 5 || second == seconds * 4 / 5) boris.Login();
        if (second == seconds * 3 / 5) {
            FromLobbyCore::KickPlayer kick;
            kick.OneTimeToken = boris.Token;
            lobby.Send(kick);
        }
        match.Run(1);
    }
    FromClient::InstantMatchFinishRequest finish;
    finish.MatchEndReason = Common::MatchEndReason::EndMatch;
    finish.WinningTeam = Team::Team01;
    if (isReset) {
        ServerMapMain::Current().MapService()->OnServerReset.Clear();  // so that the match outlasts it
        lobby.Send(FromLobbyCore::ResetMatch());
    } else {
        anna.Send(finish);
    }
    match.Step(2);
    // The login after the kick must not have let him in.
    EXPECT_FALSE(boris.IsConnected());
    return *match.Service().MatchResult();
}

// The process id keeps test processes that run side by side apart, while recording and reading
// within one process get the same path.
std::filesystem::path DumpFolder() { return std::filesystem::path(testing::TempDir()) / Format("dumps{0}", getpid()); }

void ExpectSameInAFreshProcess(const ToLobbyCore::MatchResult& recorded) {
    // Takes whichever entry the file system lists first, so the folder must hold the one recording
    // that is meant.
    const std::string dump = std::filesystem::directory_iterator(DumpFolder())->path();
    GameServerProcess replay(Format(R"({{"replaysession": "{0}"}})", dump), 7100);
    EXPECT_EQ(replay.Wait(600), 0);
    for (const auto& player : recorded.PlayerResults) EXPECT_THAT(replay.Log(), testing::HasSubstr(player.ToString()));
}

TEST(Replay, EndsWhereTheLobbyCoreHasEndedTheMatch) { ExpectSameInAFreshProcess(Record(DumpFolder(), 1, 30, true)); }

// The two earlier matches may leave state behind in this process, which the replaying process does
// not have; a result that depended on it would differ. They record into another folder, so that
// DumpFolder gets just the third match.
TEST(LongReplay, TheThirdMatchOfAProcessEndsAlikeInAFreshOne) {
    constexpr int seconds = 400;
    Record(DumpFolder().string() + "-earlier", 1, seconds / 2);
    Record(DumpFolder().string() + "-earlier", 2, seconds / 2);
    ExpectSameInAFreshProcess(Record(DumpFolder(), 3, seconds));
}

}  // namespace
}  // namespace Vornholt::Game::Server
