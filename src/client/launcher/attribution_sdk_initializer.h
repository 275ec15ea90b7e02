#pragma once

#include <string>

#include "engine/core/component.h"
#include "engine/core/fields.h"
#include "game/core/engine_names.h"

namespace Vornholt::Game::Client {

/// What a deployment got from its attribution service. It stands on an object "AttributionSDK" of the launcher scene.
struct AttributionSettings final : Component {
    std::string AppToken, Environment, LogLevel;
    bool SendInBackground = false, EventBuffering = false, LaunchDeferredDeeplink = true;

    static void Fields(auto&& f) {
        f(Member<&AttributionSettings::AppToken>);
        f(Member<&AttributionSettings::Environment>);
        f(Member<&AttributionSettings::LogLevel>);
        f(Member<&AttributionSettings::SendInBackground>);
        f(Member<&AttributionSettings::EventBuffering>);
        f(Member<&AttributionSettings::LaunchDeferredDeeplink>);
    }
};

struct AttributionSDKInitializer {
    /// Starts the service and tells it of the first launch on this device. Nothing without `AttributionSettings`.
    static void InitializeAttributionSDK();
};

}  // namespace Vornholt::Game::Client
