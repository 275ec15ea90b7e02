#include "game/client/tick_estimator.h"

#include <algorithm>
#include <numeric>
#include <utility>

#include "engine/math/scalar.h"

namespace Vornholt::Game::Client {

namespace {
constexpr size_t samplesPerMeasurement = 3;
constexpr float secondsBetweenMeasurements = 1;
// In ticks: a smaller error is left alone, a larger one is jumped over.
constexpr int64_t toleratedTicks = 2, largestGradualCorrection = 10;
}  // namespace

bool TickEstimator::TakeDueMeasurement(double fixedTime) {
    if (!nextMeasurement_ || *nextMeasurement_ > fixedTime) return false;
    nextMeasurement_.reset();
    return true;
}

bool TickEstimator::AddSample(float roundTripSeconds, uint32_t serverTick, double fixedTime, float secondsPerTick) {
    roundTrips_.push_back(roundTripSeconds);
    if (roundTrips_.size() < samplesPerMeasurement) return true;
    simulationPing_ = std::accumulate(roundTrips_.begin(), roundTrips_.end(), 0.f) / samplesPerMeasurement;

    // A round trip that waited for a lost packet says little: it may have waited on either way. Trusting it would halt
    // the match for some ticks, or rush it, and undo that a second later.
    const auto [quickest, slowest] = std::ranges::minmax(std::exchange(roundTrips_, {}));
    const float usual = std::min(quickest, std::exchange(lastQuickestRoundTrip_, quickest));
    uncertainty_ = Engine::RoundToInt((slowest - usual) / secondsPerTick);

    newEstimatedTick_ = serverTick + static_cast<uint32_t>(Engine::RoundToInt(simulationPing_ * 0.5f / secondsPerTick));
    nextMeasurement_ = fixedTime + secondsBetweenMeasurements;
    return false;
}

void TickEstimator::Correct(int64_t ticksBehind, const std::function<void()>& simulate) {
    if (std::abs(ticksBehind) > largestGradualCorrection) {
        EstimatedTick += static_cast<uint32_t>(ticksBehind);
    } else if (ticksBehind > 0) {
        for (; ticksBehind > 0; --ticksBehind, ++EstimatedTick) simulate();
    } else {
        skipTicks_ = static_cast<uint32_t>(-ticksBehind);
    }
}

bool TickEstimator::Step(const std::function<void()>& simulate) {
    if (const auto measured = std::exchange(newEstimatedTick_, std::nullopt)) {
        const int64_t behind = int64_t{*measured} - EstimatedTick;
        skipTicks_ = 0;
        if (std::abs(behind) > toleratedTicks + uncertainty_) Correct(behind, simulate);
    }
    if (skipTicks_ > 0) {
        --skipTicks_;
        return false;
    }
    simulate();
    ++EstimatedTick;
    return true;
}

}  // namespace Vornholt::Game::Client
