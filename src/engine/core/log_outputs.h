#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/log.h"

// Where the lines of loggers go: set up once per process, before other threads log.
namespace Engine {

/// With VERBOSE=1 in its environment a program also logs what only developers read: the level Debug, and each message
/// that it sends or gets.
bool IsVerbose();

struct LogEvent {
    LogLevel Level;
    const std::string& Logger;
    const std::string& Message;
};

enum class LogDecision { Deny = -1, Neutral = 0, Accept = 1 };

/// The filters of an output are asked in order, the first decision counts; an event that all leave open is written.
using LogFilter = std::function<LogDecision(const LogEvent&)>;

/// Loggers whose names begin with `name`.
LogFilter LoggerNameFilter(std::string name, LogDecision onMatch);
LogFilter LevelFilter(LogLevel level, LogDecision onMatch);

/// Writes one finished text, line end included; calls never overlap. Empty: the engine log.
using LogWriter = std::function<void(const std::string& text)>;

enum class LogFileMode { Overwrite, Append, OpenPerWrite };
/// Makes missing folders. A file that cannot be opened is reported to the engine log once and takes nothing.
LogWriter LogFile(const std::string& path, LogFileMode mode);

struct LogOutput {
    /// Knows %date, %date{yyyy-MM-dd HH:mm:ss}, %level, %logger, %message, %ndc and %newline, padded like %-5level.
    /// An attached exception follows on lines of its own.
    std::string Layout = "%date %-5level %logger - %message%newline";
    std::vector<LogFilter> Filters;
    LogWriter Write;
};

/// Takes the events of one logger, or of all. As long as nobody calls it, warnings and errors go to the engine log.
void AddLogOutput(LogOutput output, std::string_view logger = {});
/// Back to how the process began.
void ResetLogOutputs();

/// What lies below is not logged at all, whatever the outputs accept. Set it to what they take at least: a line that
/// only their filters refuse costs thirty times as much. A process begins with Info, or with Debug when `IsVerbose`.
void SetLogLevel(LogLevel lowest);

/// Shown by %ndc on everything that this thread logs while the object lives.
class LogContext {
public:
    explicit LogContext(std::string_view text);
    ~LogContext();
    LogContext(const LogContext&) = delete;
    LogContext& operator=(const LogContext&) = delete;
};

}  // namespace Engine
