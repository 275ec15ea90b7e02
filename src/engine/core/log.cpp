/*
 * Puts named loggers and configurable outputs on top of log4cplus. A line runs from `Logger::Log`
 * through the library to each `Output` on its logger or on the root, which filters it, formats it
 * and either writes it or parks it in a list of the calling thread. Once the library has returned,
 * that list goes to the engine log. One `Loggers` object holds the names, the lowest level and
 * whether an output was ever added; until then a default output without a writer takes warnings
 * and errors.
 */
#include "engine/core/log.h"

#include <log4cplus/appender.h>
#include <log4cplus/layout.h>
#include <log4cplus/logger.h>
#include <log4cplus/ndc.h>
#include <log4cplus/spi/loggingevent.h>

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <map>
#include <mutex>
#include <sstream>
#include <utility>

#include "engine/core/engine_log.h"
#include "engine/core/log_outputs.h"

namespace Engine {

namespace {

// Indexed by the value of our level as well as searched, so the rows must keep the order of
// `LogLevel`.
constexpr std::pair<LogLevel, log4cplus::LogLevel> levels[] = {{LogLevel::Debug, log4cplus::DEBUG_LOG_LEVEL},
                                                               {LogLevel::Info, log4cplus::INFO_LOG_LEVEL},
                                                               {LogLevel::Warn, log4cplus::WARN_LOG_LEVEL},
                                                               {LogLevel::Error, log4cplus::ERROR_LOG_LEVEL}};

// A library level without a row, such as its fatal one, counts as `Error`.
LogLevel FromLibrary(log4cplus::LogLevel level) {
    for (const auto& [ours, theirs] : levels)
        if (theirs == level) return ours;
    return LogLevel::Error;
}

// Carries the exception through the library to `Output::append`, which gets it back by a
// `dynamic_cast`.
struct AttachedEvent : log4cplus::spi::InternalLoggingEvent {
    AttachedEvent(const std::string& logger, LogLevel level, std::string_view message, const std::exception* attached)
        : InternalLoggingEvent(logger, levels[static_cast<int>(level)].second, std::string(message), nullptr, 0),
          Attached(attached) {}

    // Not owned and null when nothing is attached. It points at the caller's exception, so nothing
    // may keep it beyond the call.
    const std::exception* Attached;
};

/// What the outputs of this thread's current call have for the engine log. It is handed on after the call, when the
/// library holds no lock any more: a listener may wait for a thread that wants to log.
thread_local std::vector<std::pair<LogLevel, std::string>> forEngineLog;

void ForwardToEngineLog() {
    // The list is emptied before the first listener runs: one that logs fills a fresh list and
    // forwards it in its own nested call, without disturbing this loop.
    for (const auto& [level, text] : std::exchange(forEngineLog, {})) {
        const auto type = level == LogLevel::Error  ? EngineLogType::Error
                          : level == LogLevel::Warn ? EngineLogType::Warning
                                                    : EngineLogType::Log;
        EngineLog::Write(type, text);
    }
}

/// The library's pattern for a layout: it has letters where ours has words.
std::string LibraryPattern(std::string layout) {
    // The first match wins, so "date{" must stand before "date".
    constexpr std::pair<const char*, const char*> words[] = {
        {"date{", "D{"},  {"date", "D{%Y-%m-%d %H:%M:%S,%q}"},
        {"level", "p"},   {"logger", "c"},
        {"message", "m"}, {"newline", "n"},
        {"ndc", "x"},
    };
    constexpr std::pair<const char*, const char*> dates[] = {{"yyyy", "%Y"}, {"MM", "%m"}, {"dd", "%d"},
                                                             {"HH", "%H"},   {"mm", "%M"}, {"ss", "%S"}};
    for (size_t at = 0; (at = layout.find('%', at)) != std::string::npos;) {
        // Skips the padding, which the library writes the same way: in "%-5level" the word begins
        // after "-5", and the result is "%-5p".
        at = layout.find_first_not_of("-.0123456789", at + 1);
        if (at == std::string::npos) break;
        for (const auto& [word, letter] : words) {
            if (layout.compare(at, std::strlen(word), word) != 0) continue;
            layout.replace(at, std::strlen(word), letter);
            at += std::strlen(letter);
            if (std::string_view(word) != "date{") break;
            // "%date{HH:mm}" has become "%D{HH:mm}" here; the format turns into "%H:%M". The scan
            // goes on behind it, so its percent signs are not taken for words of the layout.
            std::string format = layout.substr(at, layout.find('}', at) - at);
            const size_t length = format.size();
            for (const auto& [part, code] : dates)
                if (const size_t found = format.find(part); found != std::string::npos)
                    format.replace(found, std::strlen(part), code);
            layout.replace(at, length, format);
            at += format.size();
            break;
        }
    }
    return layout;
}

class Output : public log4cplus::Appender {
public:
    explicit Output(LogOutput output) : output_(std::move(output)) {
        setLayout(std::make_unique<log4cplus::PatternLayout>(LibraryPattern(output_.Layout)));
    }
    // The library wants this call in the most derived destructor: it calls the virtual `close`,
    // which a base destructor could no longer reach.
    ~Output() override { destructorImpl(); }
    void close() override { closed = true; }

protected:
    void append(const log4cplus::spi::InternalLoggingEvent& event) override {
        const LogLevel level = FromLibrary(event.getLogLevel());
        // Asked before formatting, so that a refused line does not pay for its layout.
        if (!Accepts({level, event.getLoggerName(), event.getMessage()})) return;

        std::ostringstream stream;
        layout->formatAndAppend(stream, event);
        std::string text = std::move(stream).str();
        // Events that did not come through `Logger::Log` are of another type and simply have no
        // exception.
        if (const auto* ours = dynamic_cast<const AttachedEvent*>(&event); ours && ours->Attached)
            text += Describe(*ours->Attached) + '\n';

        if (output_.Write)
            output_.Write(text);
        else
            forEngineLog.emplace_back(level, std::move(text));
    }

private:
    // With the filters "accept names from Net" and "deny Info", an Info line of NetClient is
    // written and one of Shop refused, while a Warn line of Shop passes both undecided and is
    // written.
    bool Accepts(const LogEvent& event) const {
        for (const LogFilter& filter : output_.Filters)
            if (const LogDecision decision = filter(event); decision != LogDecision::Neutral)
                return decision == LogDecision::Accept;
        return true;
    }

    LogOutput output_;
};

/// The library's logger for a name, or its root. Loggers live as long as the process: static objects log to its end.
struct Loggers {
    struct Entry {
        std::shared_ptr<const std::string> Name;
        log4cplus::Logger Implementation;
    };

    std::mutex Lock;
    // Loggers keep pointers to these entries. A map does not move its nodes when it grows, and no
    // entry is erased.
    std::map<std::string, Entry, std::less<>> ByName;
    log4cplus::Logger Root = log4cplus::Logger::getRoot();
    LogLevel Lowest = IsVerbose() ? LogLevel::Debug : LogLevel::Info;
    bool HasOutputs = false;

    Loggers() { Reset(); }

    Entry& Get(std::string_view name) {
        std::lock_guard guard(Lock);
        auto found = ByName.find(name);
        if (found == ByName.end()) {
            auto text = std::make_shared<const std::string>(name);
            found = ByName.emplace(*text, Entry{text, log4cplus::Logger::getInstance(*text)}).first;
        }
        return found->second;
    }

    // Takes the outputs off but keeps the entries, since existing loggers still point at them.
    void Reset() {
        Root.removeAllAppenders();
        for (auto& [name, entry] : ByName) entry.Implementation.removeAllAppenders();
        Root.addAppender(log4cplus::SharedAppenderPtr(new Output({})));
        HasOutputs = false;
        UpdateLevel();
    }

    /// Lines that nobody takes must cost next to nothing: the root's level is asked before anything else happens.
    void UpdateLevel() {
        // While only the default output exists, `Lowest` at Info gives Warn, but at Error it stays
        // Error. The named loggers get no level of their own and inherit this one.
        const LogLevel level = HasOutputs ? Lowest : std::max(Lowest, LogLevel::Warn);
        Root.setLogLevel(levels[static_cast<int>(level)].second);
    }
};

Loggers& TheLoggers() {
    static auto& loggers = *new Loggers;
    return loggers;
}

}  // namespace

// Unset, empty and "0" mean no; anything else means yes, even "false".
bool IsVerbose() {
    const char* value = std::getenv("VERBOSE");
    return value && *value && value != std::string_view("0");
}

Logger Logger::Get(std::string_view name) {
    auto& entry = TheLoggers().Get(name);
    Logger logger;
    logger.name_ = entry.Name;
    logger.implementation_ = &entry.Implementation;
    return logger;
}

// Needs a logger that came from `Get`: a default-constructed one holds a null pointer.
bool Logger::IsEnabled(LogLevel level) const {
    return static_cast<log4cplus::Logger*>(implementation_)->isEnabledFor(levels[static_cast<int>(level)].second);
}

void Logger::Log(LogLevel level, std::string_view message, const std::exception* attached) const {
    // Asked before the event is built, because that copies the message.
    if (!IsEnabled(level)) return;
    static_cast<log4cplus::Logger*>(implementation_)->log(AttachedEvent(*name_, level, message, attached));
    ForwardToEngineLog();
}

// Compares the beginning only: "Match" also covers MatchService, and an empty name covers all
// loggers.
LogFilter LoggerNameFilter(std::string name, LogDecision onMatch) {
    return [name = std::move(name), onMatch](const LogEvent& event) {
        return event.Logger.starts_with(name) ? onMatch : LogDecision::Neutral;
    };
}

// Matches exactly this level, not those above it.
LogFilter LevelFilter(LogLevel level, LogDecision onMatch) {
    return [=](const LogEvent& event) { return event.Level == level ? onMatch : LogDecision::Neutral; };
}

LogWriter LogFile(const std::string& path, LogFileMode mode) {
    // A failure here needs no report of its own: if the folder is really missing, opening the file
    // fails below.
    std::error_code ignored;
    std::filesystem::create_directories(std::filesystem::path(path).parent_path(), ignored);

    const auto flags = mode == LogFileMode::Overwrite ? std::ios::trunc : std::ios::app;
    // Shared because a `std::function` must be copyable and a stream is not. With `OpenPerWrite`
    // no writer holds it, so this opening only creates and checks the file.
    auto file = std::make_shared<std::ofstream>(path, flags);
    if (!*file) EngineLog::Write(EngineLogType::Error, "The log file " + path + " cannot be opened.");
    if (mode != LogFileMode::OpenPerWrite) {
        return [file](const std::string& text) {
            file->clear();  // a disk that was full may have room again
            *file << text << std::flush;
        };
    }
    return [path](const std::string& text) { std::ofstream(path, std::ios::app) << text; };
}

void AddLogOutput(LogOutput output, std::string_view logger) {
    Loggers& loggers = TheLoggers();
    // The first output replaces the default one on the root, even if it is meant for a single
    // logger; the others then have no output until one is added for all.
    if (!std::exchange(loggers.HasOutputs, true)) loggers.Root.removeAllAppenders();
    loggers.UpdateLevel();
    (logger.empty() ? loggers.Root : loggers.Get(logger).Implementation)
        .addAppender(log4cplus::SharedAppenderPtr(new Output(std::move(output))));
}

void ResetLogOutputs() { TheLoggers().Reset(); }

// Without any added output, the level in force still does not fall below Warn.
void SetLogLevel(LogLevel lowest) {
    TheLoggers().Lowest = lowest;
    TheLoggers().UpdateLevel();
}

// The library keeps this stack per thread and the destructor pops its top, so contexts must end on
// their own thread, in reverse order.
LogContext::LogContext(std::string_view text) { log4cplus::getNDC().push(std::string(text)); }

LogContext::~LogContext() { log4cplus::getNDC().pop_void(); }

}  // namespace Engine
