#pragma once

#include <string>

#include "engine/core/engine_log.h"
#include "game/core/logging_config.h"

namespace Vornholt::Game::Server {

/// The logs of a game server: the console with everything from the level Info on, or all when it `IsVerbose`, and the
/// protocol and credits logs in files of their own when the server's configuration asks for them.
class LoggingServerConfig final : public Core::ILoggingConfig {
public:
    void Init() override;
    /// When the configuration has been read. Only the first call counts.
    void DelayedInit() override;
    std::string LogDirectory() const override { return "logs"; }

    static void InstallProtocolLogFile(const std::string& logDirectory);
    static void InstallCreditsLogFile(const std::string& logDirectory);

private:
    std::shared_ptr<void> logHandler_;
    bool delayedInitExecuted_ = false;
};

/// From now on all that the console shows also goes into the event log, one JSON object per line, for a log collector.
/// Only the first call of a process counts.
void InitGrayLog();
/// One line of the event log; nothing before `InitGrayLog`. From any thread.
void LogToGrayLog(const std::string& message, const std::string& stackTrace);
/// Hears the engine log from `Init` on, on whatever thread logs, and feeds the developer's console and the event log.
void ServerLogHandler(const std::string& message, const std::string& stackTrace, Engine::EngineLogType type);

}  // namespace Vornholt::Game::Server
