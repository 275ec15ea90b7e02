// What the client tells the analytics and attribution services of its own accord.
#include "client/context/analytics.h"
#include "client/context/attribution_tracking_events.h"
#include "client/context/cached_prefs.h"
#include "client/context/client_context.h"
#include "client/context/navigation.h"
#include "client/launcher/attribution_sdk_initializer.h"
#include "engine/core/field_table.h"
#include "engine/core/log.h"
#include "engine/core/scene_object.h"
#include "engine/core/scenes.h"

namespace Vornholt::Game::Client {

using Engine::Scene;
using Engine::Scenes;
using Events = AnalyticsEventExtensions;

namespace {

std::string_view NameOf(const Scene* scene) { return scene ? std::string_view(scene->Name()) : ""; }

std::string_view CurrentScreenName() {
    const UI::IScreenSwitcher* screens =
        ClientContext::IsAvailable() ? ClientContext::Current().ScreenSwitcher : nullptr;
    const auto screen = screens ? screens->CurrentScreen() : nullptr;
    return screen ? Engine::NameOf(screen->ScreenId()) : "";
}

}  // namespace

/// Reports changes of the scene, and where players leave. The first one lives as long as the process.
class LoadSceneAnalytics final : public Component {
public:
    void OnWake() override {
        if (SceneObject::FindComponent<LoadSceneAnalytics>() != this) return Engine::Destroy(Object());
        Scenes::KeepAlive(Object());
    }

    void OnStart() override {
        loaded_ = Scenes::Loaded().Subscribe([](const Scene& scene, Engine::LoadMode mode) {
            if (mode == Engine::LoadMode::Single) Events::SceneLoaded(scene.Name());
        });
        activeChanged_ = Scenes::ActiveChanged().Subscribe(
            [](Scene* from, Scene* to) { Events::ActiveSceneChanged(NameOf(from), NameOf(to)); });
    }

    void OnQuit() override { Events::ApplicationQuit(); }

    void OnPause(bool paused) override {
        if (paused) Events::ApplicationPause(NameOf(Scenes::Active()), CurrentScreenName());
        if (!ClientContext::IsAvailable()) return;
        const ClientContext& context = ClientContext::Current();
        if (context.Tutorial1Running) Events::TutorialClosed(Events::Tutorial1Id);
        if (context.PlayerLevel2TutorialRunning) Events::TutorialClosed(Events::PlayerLevel2TutorialId);
        if (context.TankLevel2TutorialRunning) Events::TutorialClosed(Events::TankLevel2TutorialId);
        if (context.PlayerLevel4TutorialRunning) Events::TutorialClosed(Events::PlayerLevel4TutorialId);
        const int32_t played = CachedPrefs::Lobby::RealMatchCounter();
        if (context.IsBeginnerMatchInProgress && played < 3) Events::BeginnerMatchClosed(played + 1);
    }

    static void Fields(auto&&) {}

private:
    Engine::Subscription loaded_, activeChanged_;
};

namespace {
static_assert(Engine::Registered<LoadSceneAnalytics, AttributionSettings>);
}

void AttributionSDKInitializer::InitializeAttributionSDK() {
    static const Logger log = Logger::Get("AttributionSDKInitializer");
    const SceneObject* holder = SceneObject::Find("AttributionSDK");
    const auto* settings = holder ? holder->GetComponent<AttributionSettings>() : nullptr;
    if (!settings) return;

    const auto onAttributionChanged = [](const std::string& trackerName) {
        log.Info("AdTracking Attribution changed!");
        if (!trackerName.empty()) ClientContext::Current().AdtrackingReferrer = trackerName;
    };
    AnalyticsServices::Current().StartAttribution(
        {settings->AppToken, settings->Environment, settings->LogLevel, settings->SendInBackground,
         settings->EventBuffering, settings->LaunchDeferredDeeplink, [](const std::string& line) { log.Info(line); },
         onAttributionChanged});

    if (CachedPrefs::Lobby::AppLaunchedAdTracking()) return;
    LogAttributionTrackingEvent(AttributionTrackingEvents::AppLaunched);
    CachedPrefs::Lobby::AppLaunchedAdTracking.Set(true);
    CachedPrefs::Save();
}

}  // namespace Vornholt::Game::Client
