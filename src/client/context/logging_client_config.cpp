#include "client/context/logging_client_config.h"

#include <utility>

#include "engine/core/log_outputs.h"
#include "engine/core/text.h"
#include "net/link/protocol_filter.h"

namespace Vornholt::Game::Client {

using Engine::LogDecision;
using Net::ProtocolFilter;

Core::ILoggingConfig& LoggingClientConfig::Install() {
    return Core::LoggingConfig::Set(std::make_unique<LoggingClientConfig>());
}

void LoggingClientConfig::Init() {
    if (std::exchange(initExecuted_, true)) return;
    Engine::LogOutput console;
    if (!Engine::IsVerbose()) {
        console.Filters = {Engine::LoggerNameFilter("LobbyTestBotController", LogDecision::Accept),
                           Engine::LevelFilter(Engine::LogLevel::Debug, LogDecision::Deny),
                           ProtocolFilter::Create(ProtocolFilter::NoProtocolPassThrough)};
    }
    Engine::AddLogOutput(std::move(console));
    Engine::Logger::Get("LoggingClientConfig").Debug("Logging set up done.");
}

void LoggingClientConfig::InstallProtocolLogFile() const {
    const Engine::DateTime now = Engine::Clock::UtcNow();
    const std::string path = Engine::Format("{0}/gc-protocol-log-{1:yyyy-MM-dd-HH-mm-ss}.log", logDirectory_, now);
    Engine::AddLogOutput({"%date;%message%newline",
                          {ProtocolFilter::Create(ProtocolFilter::ProtocolPassThrough)},
                          Engine::LogFile(path, Engine::LogFileMode::Overwrite)});
    for (const char* logger : {"protocol", "LoggingClientConfig"})
        Engine::Logger::Get(logger).Info(Engine::Format("Starting client protocol log to {0} at {1:t}", path, now));
}

}  // namespace Vornholt::Game::Client
