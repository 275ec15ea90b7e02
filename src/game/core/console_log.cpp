#include "game/core/console_log.h"

#include <mutex>

namespace Vornholt::Game::Core {

namespace {

std::mutex textLock;

/// Never destroyed: other threads may log while the process ends.
std::string& Buffer() {
    static auto& text = *new std::string;
    return text;
}

}  // namespace

void ConsoleLog::AddLog(const std::string& message, const std::string& stackTrace, Engine::EngineLogType type) {
    const bool isFailure = type == Engine::EngineLogType::Error || type == Engine::EngineLogType::Exception;
    const std::lock_guard lock(textLock);
    std::string& text = Buffer();
    text += isFailure ? message + "\n" + stackTrace + "\n" : message + "\n";
    if (text.size() > MaxLength) text.erase(0, text.size() - MaxLength);
}

std::string ConsoleLog::Text() {
    const std::lock_guard lock(textLock);
    return Buffer();
}

}  // namespace Vornholt::Game::Core
