/*
 * Keeps the tail of the log in one string that all threads share. `AddLog` appends and trims under
 * `textLock`, and `Text` copies under the same lock. `CountEntries` takes no lock, so a viewer can
 * poll it and copy the text only after a change.
 */
#include "game/core/console_log.h"

#include <atomic>
#include <mutex>
#include <sstream>

namespace Vornholt::Game::Core {

namespace {

std::mutex textLock;
std::atomic<uint64_t> entries;

/// Never destroyed: other threads may log while the process ends.
std::string& Buffer() {
    static auto& text = *new std::string;
    return text;
}

std::string WithoutLogging(const std::string& trace) {
    std::istringstream lines(trace);
    std::string kept;
    for (std::string line; std::getline(lines, line);) {
        // Drops a whole line wherever either name occurs in it, not just at the top of the trace.
        if (line.find("Logger") != line.npos || line.find("EngineLoggingAppender") != line.npos) continue;
        if (!kept.empty()) kept += '\n';
        kept += line;
    }
    return kept;
}

}  // namespace

void ConsoleLog::AddLog(const std::string& message, const std::string& stackTrace, Engine::EngineLogType type) {
    const bool isFailure = type == Engine::EngineLogType::Error || type == Engine::EngineLogType::Exception;
    const std::lock_guard lock(textLock);
    std::string& text = Buffer();
    text += isFailure ? message + "\n" + WithoutLogging(stackTrace) + "\n" : message + "\n";
    if (text.size() > MaxLength) {
        // Lengths are bytes: at 10300 the cut begins at 60, and if bytes 60 and 61 continue a
        // UTF-8 letter it moves on to 62.
        size_t begin = text.size() - MaxLength;
        while (begin < text.size() && (text[begin] & 0xC0) == 0x80) ++begin;  // not within a letter
        text.erase(0, begin);
    }
    // Raised after the text is in place and still under the lock. A viewer should read the count
    // before the text, or it may miss an entry.
    ++entries;
}

uint64_t ConsoleLog::CountEntries() { return entries; }

std::string ConsoleLog::Text() {
    const std::lock_guard lock(textLock);
    return Buffer();
}

}  // namespace Vornholt::Game::Core
