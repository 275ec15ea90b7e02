#pragma once

#include "engine/core/log.h"
#include "engine/core/text.h"

namespace Vornholt::Game::Server {

/// Composes the line only when somebody reads it: these stand on the paths of every hit and modifier.
template <class... Values>
void LogDebug(const Engine::Logger& log, std::string_view format, const Values&... values) {
    if (log.IsEnabled(Engine::LogLevel::Debug)) log.Debug(Engine::Format(format, values...));
}

}  // namespace Vornholt::Game::Server
