#include "server/match/status_server.h"

#include <deque>
#include <mutex>

#include "engine/core/engine_log.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "server/match/server_map_main.h"

namespace Vornholt::Game::Server {

namespace {

const Logger statusLog = Logger::Get("StatusServer");

constexpr size_t mostLogLines = 1000;

/// The log holds names that clients chose.
std::string EscapedForHtml(std::string_view text) {
    std::string escaped;
    for (const char letter : text) {
        if (std::string_view("<>&\"'").find(letter) == std::string_view::npos) {
            escaped += letter;
        } else {
            escaped += Engine::Format("&#{0};", int{letter});
        }
    }
    return escaped;
}

std::string Page(const std::string& content) {
    return "<!DOCTYPE html><html><head><title>GameServerStatus</title></head><body><h1>GameServerStatus</h1>" +
           content + "</body></html>";
}

}  // namespace

/// Written by whatever thread logs.
struct StatusServer::RecentLog {
    std::mutex Lock;
    std::deque<std::string> Lines;
};

void StatusServer::Start(uint16_t port) try {
    recentLog_ = std::make_shared<RecentLog>();
    logSubscription_ = Engine::EngineLog::Subscribe([recent = recentLog_](const std::string& text, const auto&, auto) {
        const std::lock_guard lock(recent->Lock);
        recent->Lines.push_back(text);
        if (recent->Lines.size() > mostLogLines) recent->Lines.pop_front();
    });
    listener_ = std::make_unique<Engine::HttpListener>(port);
    statusLog.Info(Engine::Format("GameServerStatus service started on port {0}", Port()));
} catch (const std::exception& failure) {
    statusLog.Error("Failed to start GameServerStatus service.", failure);
}

void StatusServer::Update() {
    if (listener_) listener_->Poll([this](const auto&) { return Answer(); });
}

std::string StatusServer::Answer() const try {
    if (ServerMapMain::IsHostingMatch()) return "";
    return Page(
        "<p>Not Hosting a match at the moment</p><p>ServerLog:<br/><pre>not hosting a match</pre></p>"
        "<p>EngineLog:<br/><pre>" +
        EscapedForHtml(GetRecentEngineLog()) + "</pre></p>");
} catch (const std::exception& failure) {
    return Page("<h2>Internal Error</h2><p>" + EscapedForHtml(Engine::Describe(failure)) + "</p>");
}

std::string StatusServer::GetRecentEngineLog() const {
    if (!recentLog_) return {};
    const std::lock_guard lock(recentLog_->Lock);
    std::string text;
    for (const std::string& line : recentLog_->Lines) text += line.ends_with('\n') ? line : line + "\n";
    return text;
}

}  // namespace Vornholt::Game::Server
