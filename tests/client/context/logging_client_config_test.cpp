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

struct LoggingClientConfigTest : Engine::TestWorld {
    LoggingClientConfigTest() {
        Engine::ResetLogOutputs();
        Engine::SetLogLevel(Engine::LogLevel::Debug);
        unsetenv("VERBOSE");
    }
    ~LoggingClientConfigTest() override {
        Engine::ResetLogOutputs();
        unsetenv("VERBOSE");
    }

    void LogSomething() {
        shown.clear();
        Logger::Get("ClientContext").Debug("detail");
        Logger::Get("ClientContext").Info("news");
        Logger::Get("LobbyTestBotController").Debug("step");
        Logger::Get("protocol").Info("message");
    }

    std::vector<std::string> shown;
    std::shared_ptr<void> listening =
        Engine::EngineLog::Subscribe([&](const std::string& text, const auto&, auto) { shown.push_back(text); });
    LoggingClientConfig config;
};

TEST_F(LoggingClientConfigTest, ShowsAllButDetailsAndKeepsTheProtocolInAFile) {
    config.Init();
    config.Init();
    config.SetLogDirectory(testing::TempDir());
    Engine::Clock::SetUtc(Engine::DateTime::FromDate(2024, 3, 2, 15, 4, 5));
    config.InstallProtocolLogFile();
    LogSomething();
    EXPECT_THAT(shown, testing::ElementsAre(HasSubstr("INFO  ClientContext - news"), HasSubstr("step")));

    std::string file;
    std::getline(std::ifstream(testing::TempDir() + "/gc-protocol-log-2024-03-02-15-04-05.log"), file, '\0');
    EXPECT_THAT(file, EndsWith(";message\n"));
    EXPECT_THAT(file, testing::Not(HasSubstr("news")));
}

TEST_F(LoggingClientConfigTest, ShowsAllWhenTheClientIsVerbose) {
    setenv("VERBOSE", "1", true);
    config.Init();
    LogSomething();
    EXPECT_THAT(shown,
                testing::ElementsAre(HasSubstr("detail"), HasSubstr("news"), HasSubstr("step"), HasSubstr("message")));
}

}  // namespace Vornholt::Game::Client
