#pragma once

#include <memory>
#include <string>

namespace Vornholt::Game::Core {

/// Where the log of a program goes. The client and the server have one each.
struct ILoggingConfig {
    virtual ~ILoggingConfig() = default;
    virtual void Init() = 0;
    virtual void DelayedInit() = 0;
    virtual std::string LogDirectory() const = 0;
};

struct LoggingConfig {
    /// The first one of the process counts, and is answered to every caller.
    static ILoggingConfig& Set(std::unique_ptr<ILoggingConfig> config);
};

}  // namespace Vornholt::Game::Core
