#pragma once

#include <string>

#include "game/core/logging_config.h"

namespace Vornholt::Game::Server {

/// The logs of a game server: the console with everything from the level Info on, and the protocol and credits logs in
/// files of their own when the server's configuration asks for them.
class LoggingServerConfig final : public Core::ILoggingConfig {
public:
    void Init() override;
    /// When the configuration has been read. Only the first call counts.
    void DelayedInit() override;
    std::string LogDirectory() const override { return "logs"; }

    static void InstallProtocolLogFile(const std::string& logDirectory);
    static void InstallCreditsLogFile(const std::string& logDirectory);

private:
    bool delayedInitExecuted_ = false;
};

/// From now on all that the console shows also goes into the event log, one JSON object per line, for a log collector.
/// Only the first call of a process counts.
void InitGrayLog();

}  // namespace Vornholt::Game::Server
