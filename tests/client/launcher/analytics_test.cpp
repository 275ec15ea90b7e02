/*
 * Checks which analytics events and attribution settings the client hands over when a simulated
 * player enters the lobby, pauses or starts again. A recording service takes the place of the
 * installed one and turns what it is told into plain strings for the tests to compare. It is
 * installed before the player enters the lobby, and its record grows until a test clears it.
 */
#include "client/context/analytics.h"

#include <gmock/gmock.h>

#include "client/context/cached_prefs.h"
#include "client/context/client_context.h"
#include "client/launcher/attribution_sdk_initializer.h"
#include "engine/core/loop.h"
#include "engine/core/scene_object.h"
#include "engine/core/scenes.h"
#include "support/player/test_player.h"

namespace Vornholt::Game::Client {

using testing::Contains;
using testing::ElementsAre;

namespace {

struct RecordingAnalytics final : AnalyticsServices {
    /// The name, and the values of the parameters.
    std::vector<std::string> Events;
    AttributionConfig Config;

    void SendEvent(std::string_view name, const Parameters& parameters) override {
        std::string& event = Events.emplace_back(name);
        // Keeps the values without their keys, in the order of the parameters, so a loaded lobby
        // scene reads "scene_loaded ClientLobby".
        for (const auto& [key, value] : parameters) event += " " + value;
    }
    void StartAttribution(AttributionConfig config) override { Config = std::move(config); }
};

class Analytics : public testing::Test {
protected:
    // Install takes ownership, so the fixture must not delete the service; the reference serves
    // for reading the record.
    Analytics() { AnalyticsServices::Install(std::unique_ptr<AnalyticsServices>(&service)); }

    TestPlayer player;
    RecordingAnalytics& service = *new RecordingAnalytics;
};

}  // namespace

TEST_F(Analytics, HearsOfScenesAndOfWhatAPauseInterrupts) {
    player.EnterLobby();
    EXPECT_THAT(service.Events, Contains("scene_loaded ClientLobby").Times(1));
    EXPECT_THAT(service.Events, Contains("attribution AuthenticationInitiated"));

    service.Events.clear();
    ClientContext::Current().TankLevel2TutorialRunning = true;
    Engine::Loop::SetPaused(true);
    // Set after the pause began, so the pausing call cannot report the second match. The tutorial
    // flag was set before it, and its event is expected twice.
    ClientContext::Current().IsBeginnerMatchInProgress = true;
    CachedPrefs::Lobby::RealMatchCounter.Set(1);
    Engine::Loop::SetPaused(false);
    EXPECT_THAT(service.Events,
                ElementsAre("application_pause ClientLobby MainScreen", "tutorial_closed ability_tutorial",
                            "tutorial_closed ability_tutorial", "second_match_closed"));
}

TEST_F(Analytics, HearsOfTheFirstLaunchOnADeviceOnce) {
    for (int start = 0; start < 2; ++start) {
        SceneObject* settings = SceneObject::Create("AttributionSDK");
        settings->AddComponent<AttributionSettings>()->AppToken = "issued";
        // The settings have to outlast the scene changes on the way to the lobby.
        Engine::Scenes::KeepAlive(settings);
        player.EnterLobby();
        EXPECT_EQ(service.Config.AppToken, "issued");
        service.Config.AttributionChanged("poster");
        EXPECT_EQ(ClientContext::Current().AdtrackingReferrer, "poster");
        player.Kill();
    }
    // Nothing clears the record between the two starts, so this count covers both together.
    EXPECT_THAT(service.Events, Contains("attribution AppLaunched").Times(1));
}

}  // namespace Vornholt::Game::Client
