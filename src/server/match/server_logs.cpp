#include "server/match/server_logs.h"

#include <mutex>

#include "engine/core/log_outputs.h"
#include "engine/core/text.h"
#include "engine/services/json.h"
#include "game/core/console_log.h"
#include "game/server/objects/currency_log.h"
#include "game/server/server_context.h"
#include "net/link/protocol_filter.h"

namespace Vornholt::Game::Server {

using Engine::Clock;
using Engine::Format;
using Net::ProtocolFilter;

namespace {

const Logger setupLog = Logger::Get("LoggingServerConfig");

/// Answers the name of the file.
std::string AddLogFile(const std::string& folder, const char* kind, const char* layout, Engine::LogFilter filter) {
    const std::string path = Format("{0}/gs-{1}-log-{2}-{3:yyyy-MM-dd-HH-mm-ss}.log", folder, kind,
                                    ServerContext::Current().GameServerPort, Clock::UtcNow());
    Engine::AddLogOutput({layout, {std::move(filter)}, Engine::LogFile(path, Engine::LogFileMode::Overwrite)});
    return path;
}

struct GrayLogEvent {
    double timestamp = 0;
    std::string message;
    std::string component = "GameServer";
    std::string _stacktrace;

    static void Fields(auto&& f) {
        f(Member<&GrayLogEvent::timestamp>);
        f(Member<&GrayLogEvent::message>);
        f(Member<&GrayLogEvent::component>);
        f(Member<&GrayLogEvent::_stacktrace>);
    }
};

struct EventLog {
    std::recursive_mutex Lock;  // a file that cannot be opened is itself logged
    Engine::LogWriter Write;    // empty until it is installed

    /// Never destroyed: other threads may log while the process ends.
    static EventLog& Instance() {
        static auto& instance = *new EventLog;
        return instance;
    }
};

}  // namespace

void LoggingServerConfig::Init() {
    Engine::LogOutput console{.Filters = {CurrencyLogFilter(CurrencyFilterOption::NotPassThrough)}};
    if (!Engine::IsVerbose()) {
        console.Filters.push_back(Engine::LevelFilter(Engine::LogLevel::Debug, Engine::LogDecision::Deny));
        console.Filters.push_back(ProtocolFilter::Create(ProtocolFilter::NoProtocolPassThrough));
    }
    Engine::AddLogOutput(std::move(console));
    logHandler_ = Engine::EngineLog::Subscribe(ServerLogHandler);
    setupLog.Debug("Logging set up done.");
}

void LoggingServerConfig::DelayedInit() {
    if (std::exchange(delayedInitExecuted_, true)) return;
    if (ServerContext::Current().EnableCreditsLog()) InstallCreditsLogFile(LogDirectory());
    if (ServerContext::Current().EnableProtocolLog()) InstallProtocolLogFile(LogDirectory());
}

void LoggingServerConfig::InstallProtocolLogFile(const std::string& logDirectory) {
    Engine::SetLogLevel(Engine::LogLevel::Debug);
    const std::string path = AddLogFile(logDirectory, "protocol", "%date;%message%newline",
                                        ProtocolFilter::Create(ProtocolFilter::ProtocolPassThrough));
    const std::string line = Format("Starting server protocol log to {0} at {1:t}", path, Clock::UtcNow());
    Logger::Get("protocol").Info(line);
    setupLog.Info(line);
}

void LoggingServerConfig::InstallCreditsLogFile(const std::string& logDirectory) {
    const std::string path = AddLogFile(logDirectory, "credits", "%date{yyyy-MM-dd HH:mm:ss}; %message%newline",
                                        CurrencyLogFilter(CurrencyFilterOption::PassThrough));
    setupLog.Info(Format("Starting server credist log to {0} at {1:t}, server port {2}", path, Clock::UtcNow(),
                         ServerContext::Current().GameServerPort));
}

void InitGrayLog() {
    const ServerContext& context = ServerContext::Current();
    const std::string path = Format("{0}/vornholt.logging.gameserver.{1}.{2}.log", context.EventLogFolder,
                                    context.GameServerPort, context.GameServerHost);
    EventLog& eventLog = EventLog::Instance();
    {
        const std::lock_guard lock(eventLog.Lock);
        if (eventLog.Write) return;
        eventLog.Write = Engine::LogFile(path, Engine::LogFileMode::OpenPerWrite);
    }
    LogToGrayLog("Enabled Graylogging.", "");
}

void LogToGrayLog(const std::string& message, const std::string& stackTrace) try {
    EventLog& eventLog = EventLog::Instance();
    const std::lock_guard lock(eventLog.Lock);
    if (!eventLog.Write) return;
    const int64_t milliseconds =
        (Clock::UtcNow().Ticks - Engine::DateTime::UnixEpoch.Ticks) / Engine::DateTime::TicksPerMillisecond;
    const GrayLogEvent event{
        .timestamp = static_cast<double>(milliseconds) / 1000, .message = message, ._stacktrace = stackTrace};
    eventLog.Write(Engine::ToJson(event) + "\n");
} catch (const std::exception& failure) {
    Logger::Get("ServerContext").Error(std::string("Unable to send to Graylog: ") + failure.what());
}

void ServerLogHandler(const std::string& message, const std::string& stackTrace, Engine::EngineLogType type) {
    Core::ConsoleLog::AddLog(message, stackTrace, type);
    LogToGrayLog(message, stackTrace);
}

}  // namespace Vornholt::Game::Server
