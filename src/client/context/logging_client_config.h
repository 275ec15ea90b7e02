#pragma once

#include <string>

#include "game/core/logging_config.h"

namespace Vornholt::Game::Client {

/// The client's log: all from INFO upwards goes to the engine log, but for the lines of the protocol; everything when
/// the client `IsVerbose`.
class LoggingClientConfig final : public Core::ILoggingConfig {
public:
    /// Installs one, unless the process has its configuration already, and answers the one that counts.
    static Core::ILoggingConfig& Install();

    void Init() override;
    void DelayedInit() override {}
    std::string LogDirectory() const override { return logDirectory_; }
    void SetLogDirectory(std::string folder) { logDirectory_ = std::move(folder); }

    /// A file for the lines of the protocol. They come while `ProtocolFilter::IsEnabled`.
    void InstallProtocolLogFile() const;

private:
    bool initExecuted_ = false;
    std::string logDirectory_ = "logs";
};

}  // namespace Vornholt::Game::Client
