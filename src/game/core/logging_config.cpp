/*
 * Keeps the one logging setup of the process.
 */
#include "game/core/logging_config.h"

namespace Vornholt::Game::Core {

ILoggingConfig& LoggingConfig::Set(std::unique_ptr<ILoggingConfig> config) {
    static std::unique_ptr<ILoggingConfig> current;
    // A later config is destroyed on return, without Init.
    if (!current) {
        current = std::move(config);
        current->Init();
    }
    return *current;
}

}  // namespace Vornholt::Game::Core
