#include "server/match/server_logs.h"

#include <mutex>

#include "engine/core/engine_log.h"
#include "engine/core/log_outputs.h"
#include "engine/core/text.h"
#include "engine/services/json.h"
#include "game/server/objects/currency_log.h"
#include "game/server/server_context.h"
#include "net/link/protocol_filter.h"

namespace Vornholt::Game::Server {

using Engine::Clock;
using Engine::Format;
using Net::ProtocolFilter;

namespace {

const Logger log = Logger::Get("LoggingServerConfig");

/// Answers the name of the file.
std::string AddLogFile(const std::string& folder, const char* kind, const char* layout, Engine::LogFilter filter) {
    const std::string path = Format("{0}/gs-{1}-log-{2}-{3:yyyy-MM-dd-hh-mm-ss}.log", folder, kind,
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

}  // namespace

void LoggingServerConfig::Init() {
    Engine::SetLogLevel(Engine::LogLevel::Info);
    Engine::AddLogOutput({.Filters = {Engine::LevelFilter(Engine::LogLevel::Debug, Engine::LogDecision::Deny),
                                      CurrencyLogFilter(CurrencyFilterOption::NotPassThrough),
                                      ProtocolFilter::Create(ProtocolFilter::NoProtocolPassThrough)}});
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
    log.Info(line);
}

void LoggingServerConfig::InstallCreditsLogFile(const std::string& logDirectory) {
    const std::string path = AddLogFile(logDirectory, "credits", "%date{yyyy-MM-dd HH:mm:ss}; %message%newline",
                                        CurrencyLogFilter(CurrencyFilterOption::PassThrough));
    log.Info(Format("Starting server credist log to {0} at {1:t}, server port {2}", path, Clock::UtcNow(),
                    ServerContext::Current().GameServerPort));
}

void InitGrayLog() {
    static std::shared_ptr<void> subscription;
    if (subscription) return;
    const ServerContext& context = ServerContext::Current();
    const auto file = Engine::LogFile(Format("{0}/vornholt.logging.gameserver.{1}.{2}.log", context.EventLogFolder,
                                             context.GameServerPort, context.GameServerHost),
                                      Engine::LogFileMode::OpenPerWrite);
    // Called on whatever thread logs.
    const auto write = [file, lock = std::make_shared<std::mutex>()](const std::string& text, const std::string& trace,
                                                                     auto) {
        const int64_t milliseconds =
            (Clock::UtcNow().Ticks - Engine::DateTime::UnixEpoch.Ticks) / Engine::DateTime::TicksPerMillisecond;
        const std::lock_guard guard(*lock);
        file(Engine::ToJson(GrayLogEvent{
                 .timestamp = static_cast<double>(milliseconds) / 1000, .message = text, ._stacktrace = trace}) +
             "\n");
    };
    write("Enabled Graylogging.", "", Engine::EngineLogType::Log);
    subscription = Engine::EngineLog::Subscribe(write);
}

}  // namespace Vornholt::Game::Server
