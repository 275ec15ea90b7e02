#include <gmock/gmock.h>

#include <fstream>

#include "game/core/console_log.h"
#include "game/server/objects/server_tank.h"
#include "game/server/server_context.h"
#include "server/match/server_logs.h"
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
}

TEST(ServerContext, AMistakeInTheConfigurationIsNamed) {
    MatchHarness harness;
    const std::string file = testing::TempDir() + "/config.json";
    const struct {
        const char *Text, *Port, *Mistake;
    } mistakes[] = {
        {R"({"lobycore": {}})", "7200", "lobycore"},
        {R"({"lobbycore": {"ServerOverrideSettings": {"NoDamage": true}}})", "7200", "ServerOverrideSettings"},
        {R"({"gameserver": {"listeningport": 72000}})", "7200", "72000"},
        {"{}", "72x", "72x"},
    };
    for (const auto& [text, port, mistake] : mistakes) {
        std::ofstream(file) << text;
        try {
            ServerContext::Current().ParseCommandLineArgs(std::vector<std::string>{"gameserver", file, port});
            ADD_FAILURE() << mistake;
        } catch (const std::invalid_argument& failure) {
            EXPECT_THAT(failure.what(), testing::HasSubstr(mistake));
        }
    }
    EXPECT_EQ(ServerContext::Current().GameServerPort, 7100);
}

TEST(ServerContext, ARecordingThatCannotBeWrittenDoesNotCostTheMatch) {
    MatchHarness match;
    const std::string file = testing::TempDir() + "/config.json";
    std::ofstream(file) << R"({"recordsessionsto": "/dev/null"})";
    ServerContext::Current().LoadGameServerConfig(file);
    match.KeepOnlyMapObjects();
    match.AddPlayer(Common::Team::Team01);
    match.ExpectError("The match is played without a recording.");
    match.Play();
}

TEST(ServerContext, TheDevelopersOverridesComeFirstAndCountOnlyWhenSwitchedOn) {
    MatchHarness harness;
    harness.Configuration.BaseRespawnTime = 1;
    ServerContext& context = ServerContext::Current();
    Core::DeveloperOverrideConfiguration developer;
    context.DeveloperOverrides = &developer;
    developer.ServerOverrides.BaseRespawnTime = 3;
    developer.ServerOverrides.LobbyCoreTimeout = 9;
    context.ServerOverrideSettings.emplace().BaseRespawnTime = 2;
    EXPECT_EQ(context.Tuning().BaseRespawnTime, 1);
    context.ServerOverrideSettings->OverrideServerSettings = true;
    EXPECT_EQ(context.Tuning().BaseRespawnTime, 2);
    developer.ServerOverrides.OverrideServerSettings = true;
    EXPECT_EQ(context.Tuning().BaseRespawnTime, 3);
    EXPECT_EQ(context.LobbyCoreTimeout(), 9);
}

TEST(ServerContext, OverridesMakeTanksRichAndUnhurtAndLineThemUp) {
    MatchHarness match;
    auto& overrides = ServerContext::Current().ServerOverrideSettings.emplace();
    overrides.OverrideServerSettings = overrides.MuchMoney = overrides.NoDamage = true;
    overrides.DisableSpawnLocations = overrides.BotsUseRandomRecommendedItems = true;
    match.KeepOnlyMapObjects();
    ScriptedClient& anna = match.AddPlayer(Common::Team::Team01);
    match.AddBot(Common::Team::Team02);
    match.Start();
    anna.Login();
    EXPECT_EQ(anna.Tank().Credits(), 10'000'000);
    anna.Tank().AddDamage({}, {100, Common::DamageType::Pure});
    EXPECT_EQ(anna.Tank().HullPoints(), anna.Tank().MaxHullPoints());
    EXPECT_EQ(match.Tank(1).Position().X, 10);
    EXPECT_EQ(match.Tank(1).CustomRecommendedItems.value().size(), 6u);
}

TEST(ConsoleLog, KeepsTheEndOfTheLogAndTheTracesOfFailures) {
    using enum Engine::EngineLogType;
    ServerLogHandler(std::string(Core::ConsoleLog::MaxLength, '.'), "", Log);
    ServerLogHandler("slow", "here", Warning);
    ServerLogHandler("broken", "there", Exception);
    EXPECT_EQ(Core::ConsoleLog::Text().size(), Core::ConsoleLog::MaxLength);
    EXPECT_THAT(Core::ConsoleLog::Text(), testing::EndsWith(".\nslow\nbroken\nthere\n"));
}

}  // namespace
}  // namespace Vornholt::Game::Server
