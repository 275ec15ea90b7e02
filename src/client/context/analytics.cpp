#include "client/context/analytics.h"

#include "engine/core/log.h"
#include "engine/core/scenes.h"
#include "engine/core/text.h"

namespace Vornholt::Game::Client {

namespace {

const Engine::Logger analyticsLog = Engine::Logger::Get("Analytics");
const Engine::Logger attributionLog = Engine::Logger::Get("Attribution");

std::unique_ptr<AnalyticsServices> installed;

std::string Quoted(std::string_view text) {
    std::string quoted = "\"";
    for (const unsigned char letter : text) {
        const bool plain = letter >= ' ' && letter != '"' && letter != '\\';
        quoted += plain ? std::string(1, static_cast<char>(letter)) : Engine::Format("\\u{0:X4}", unsigned{letter});
    }
    return quoted + '"';
}

void Send(std::string_view name, std::initializer_list<std::pair<std::string_view, std::string_view>> parameters = {}) {
    AnalyticsServices::Current().SendEvent(name, AnalyticsServices::Parameters(parameters.begin(), parameters.end()));
}

void SendBeginnerMatch(int32_t number, const char* what) {
    constexpr const char* ordinals[] = {"first", "second", "third"};
    if (number >= 1 && number <= std::ssize(ordinals))
        Send(Engine::Format("{0}_match_{1}", ordinals[number - 1], what));
}

}  // namespace

AnalyticsServices& AnalyticsServices::Current() {
    if (!installed) installed = std::make_unique<AnalyticsServices>();
    return *installed;
}

void AnalyticsServices::Install(std::unique_ptr<AnalyticsServices> services) { installed = std::move(services); }

void AnalyticsServices::SendEvent(std::string_view name, const Parameters& parameters) {
    std::string line = "{\"event\":" + Quoted(name);
    for (const auto& [key, value] : parameters) line += "," + Quoted(key) + ":" + Quoted(value);
    analyticsLog.Info(line + "}");
}

void AnalyticsServices::StartAttribution(AttributionConfig config) {
    SendEvent("attribution_start", {{"environment", config.Environment}});
}

void AnalyticsServices::TrackAttribution(AttributionTrackingEvents kind) {
    SendEvent("attribution", {{"kind", Engine::ToText(kind)}});
}

void AnalyticsEvent::ScreenVisit(std::string_view screenName) { Send("screen_visit", {{"screen_name", screenName}}); }
void AnalyticsEvent::UserSignup(std::string_view authorizationNetwork, std::string_view username) {
    Send("user_signup", {{"authorization_network", authorizationNetwork}, {"Username", username}});
}
void AnalyticsEvent::TutorialStart(std::string_view tutorialId) {
    Send("tutorial_start", {{"tutorial_id", tutorialId}});
}
void AnalyticsEvent::TutorialStep(int32_t stepIndex, std::string_view tutorialId) {
    Send("tutorial_step", {{"step_index", std::to_string(stepIndex)}, {"tutorial_id", tutorialId}});
}
void AnalyticsEvent::TutorialComplete(std::string_view tutorialId) {
    Send("tutorial_complete", {{"tutorial_id", tutorialId}});
}
void AnalyticsEvent::TutorialSkip(std::string_view tutorialId) { Send("tutorial_skip", {{"tutorial_id", tutorialId}}); }

using Events = AnalyticsEventExtensions;

void Events::ApplicationPause(std::string_view scene, std::string_view screen) {
    Send("application_pause", {{"active_scene", scene}, {"active_screen", screen}});
}
void Events::ApplicationQuit() {
    const Engine::Scene* scene = Engine::Scenes::Active();
    Send("application_quit", {{"active_scene", scene ? scene->Name() : ""}});
}
void Events::SceneLoaded(std::string_view sceneName) { Send("scene_loaded", {{"name", sceneName}}); }
void Events::ActiveSceneChanged(std::string_view from, std::string_view to) {
    Send("active_scene_changed", {{"from", from}, {"to", to}});
}
void Events::UpgradeAccount(std::string_view username, std::string_view provider) {
    Send("upgrade_account", {{"username", username}, {"provider", provider}});
}
void Events::TutorialClosed(std::string_view tutorialId) { Send("tutorial_closed", {{"tutorial_id", tutorialId}}); }
void Events::TutorialLeave(std::string_view tutorialId) { Send("tutorial_leave", {{"tutorial_id", tutorialId}}); }
void Events::BeginnerMatchStarted(int32_t number) { SendBeginnerMatch(number, "started"); }
void Events::BeginnerMatchFinished(int32_t number) { SendBeginnerMatch(number, "finished"); }
void Events::BeginnerMatchClosed(int32_t number) { SendBeginnerMatch(number, "closed"); }
void Events::RatingRequested(int32_t requestCount) {
    Send("rating_requested", {{"request_count", std::to_string(requestCount)}});
}
void Events::RatingOptOut() { Send("rating_optout"); }
void Events::RatingDone() { Send("rating_done"); }

void LogAttributionTrackingEvent(AttributionTrackingEvents kind) {
    if (!Engine::IsDeclared(kind)) return attributionLog.Error(Engine::Format("AdTracking Event {0} unknown.", kind));
    try {
        AnalyticsServices::Current().TrackAttribution(kind);
    } catch (const std::exception& failure) {
        attributionLog.Error(Engine::NameOf(kind), failure);
    }
}

}  // namespace Vornholt::Game::Client
