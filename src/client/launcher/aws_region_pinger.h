#pragma once

#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "client/context/lobby_messages.h"
#include "engine/core/component.h"
#include "engine/core/fields.h"

namespace Vornholt::Game::Client {

/// Measures the round trip to each region of game servers and tells the lobby the fastest. The start-up does not use
/// it: a caller decides when to measure.
class AWSRegionPinger final : public Engine::Component {
public:
    /// Name and host of each region.
    using Regions = std::vector<std::pair<std::optional<std::string>, std::optional<std::string>>>;

    int32_t Port = 7140;

    // Measuring by itself is not implemented: both fail.
    void OnStart() override { ContinuousPing(); }
    void ContinuousPing();

    /// Reports the client context's `FakeClientRegion`, if it has one, without measuring.
    void EvaluateAWSRegionPing(const FromLobby::LoginResponse& response);
    /// The best of three requests counts; a region that never answers is left out, and without any nothing is sent.
    Engine::Routine PingRegions(Regions regions) const;

    static void Fields(auto&& f) { f(Engine::Member<&AWSRegionPinger::Port>); }
};

}  // namespace Vornholt::Game::Client
