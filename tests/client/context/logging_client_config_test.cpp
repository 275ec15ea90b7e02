#include "client/context/logging_client_config.h"

#include <gmock/gmock.h>

#include <fstream>

#include "engine/core/engine_log.h"
#include "engine/core/log_outputs.h"
#include "engine/test_world.h"

namespace Vornholt::Game::Client {

using Engine::Logger;
using testing::EndsWith;
using testing::HasSubstr;

using LoggingClientConfigTest = Engine::TestWorld;

TEST_F(LoggingClientConfigTest, ShowsAllButDetailsAndKeepsTheProtocolInAFile) {
    Engine::ResetLogOutputs();
    std::vector<std::string> shown;
    const auto listening =
        Engine::EngineLog::Subscribe([&](const std::string& text, const auto&, auto) { shown.push_back(text); });
    LoggingClientConfig config;
    config.Init();
    config.Init();
    config.SetLogDirectory(testing::TempDir());
    Engine::Clock::SetUtc(Engine::DateTime::FromDate(2024, 3, 2, 15, 4, 5));
    config.InstallProtocolLogFile();

    shown.clear();
    Logger::Get("ClientContext").Debug("detail");
    Logger::Get("ClientContext").Info("news");
    Logger::Get("LobbyTestBotController").Debug("step");
    Logger::Get("protocol").Info("message");
    Engine::ResetLogOutputs();
    EXPECT_THAT(shown, testing::ElementsAre(HasSubstr("INFO  ClientContext - news"), HasSubstr("step")));

    std::string file;
    std::getline(std::ifstream(testing::TempDir() + "/gc-protocol-log-2024-03-02-03-04-05.log"), file, '\0');
    EXPECT_THAT(file, EndsWith(";message\n"));
    EXPECT_THAT(file, testing::Not(HasSubstr("news")));
}

}  // namespace Vornholt::Game::Client
