#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "client/context/attribution_tracking_events.h"

namespace Vornholt::Game::Client {

/// The outside services that learn what players do: analytics and ad attribution. This one stands in where there are
/// none and writes one line of JSON per event to the logger "Analytics". Whoever has the real ones derives from it.
class AnalyticsServices {
public:
    using Parameters = std::vector<std::pair<std::string, std::string>>;

    /// What the deployment got from the attribution service.
    struct AttributionConfig {
        std::string AppToken, Environment, LogLevel;
        bool SendInBackground = false, EventBuffering = false, LaunchDeferredDeeplink = true;
        std::function<void(const std::string& line)> Log;
        std::function<void(const std::string& trackerName)> AttributionChanged;
    };

    static AnalyticsServices& Current();
    /// With nothing, back to the stand-in.
    static void Install(std::unique_ptr<AnalyticsServices> services);

    virtual ~AnalyticsServices() = default;
    virtual void SendEvent(std::string_view name, const Parameters& parameters);
    virtual void StartAttribution(AttributionConfig config);
    /// The real service knows each kind by a token, which it has issued to the deployment.
    virtual void TrackAttribution(AttributionTrackingEvents kind);
};

/// The standard events of the analytics service.
struct AnalyticsEvent {
    static void ScreenVisit(std::string_view screenName);
    static void UserSignup(std::string_view authorizationNetwork, std::string_view username);
    static void TutorialStart(std::string_view tutorialId);
    static void TutorialStep(int32_t stepIndex, std::string_view tutorialId);
    static void TutorialComplete(std::string_view tutorialId);
    static void TutorialSkip(std::string_view tutorialId);
};

/// The game's own events.
struct AnalyticsEventExtensions {
    static constexpr std::string_view Tutorial1Id = "Tutorial1", PlayerLevel2TutorialId = "reward_tutorial",
                                      TankLevel2TutorialId = "ability_tutorial",
                                      PlayerLevel4TutorialId = "upgrade_tutorial";

    static void ApplicationPause(std::string_view scene, std::string_view screen);
    static void ApplicationQuit();
    static void SceneLoaded(std::string_view sceneName);
    static void ActiveSceneChanged(std::string_view from, std::string_view to);
    static void UpgradeAccount(std::string_view username, std::string_view provider);
    static void TutorialClosed(std::string_view tutorialId);
    static void TutorialLeave(std::string_view tutorialId);

    // The player's first three real matches; the number counts from 1, and any other one sends nothing.
    static void BeginnerMatchStarted(int32_t number);
    static void BeginnerMatchFinished(int32_t number);
    static void BeginnerMatchClosed(int32_t number);

    static void RatingRequested(int32_t requestCount);
    static void RatingOptOut();
    static void RatingDone();
};

}  // namespace Vornholt::Game::Client
