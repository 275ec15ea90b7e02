#pragma once

#include <cstdint>
#include <string>

#include "engine/core/engine_log.h"

namespace Vornholt::Game::Core {

/// The end of the process's log, as a developer's console shows it. For any thread.
struct ConsoleLog {
    static constexpr size_t MaxLength = 10240;

    /// Only errors and exceptions keep their trace, without the frames of the logging itself.
    static void AddLog(const std::string& message, const std::string& stackTrace, Engine::EngineLogType type);
    /// The last `MaxLength` characters.
    static std::string Text();
    /// How many there have been. Whoever shows the text sees by it that there is something new.
    static uint64_t CountEntries();
};

}  // namespace Vornholt::Game::Core
