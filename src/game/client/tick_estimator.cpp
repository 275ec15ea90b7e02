#include "game/client/tick_estimator.h"

#include <utility>

#include "engine/math/scalar.h"

namespace Vornholt::Game::Client {

namespace {
constexpr int samplesPerMeasurement = 3;
constexpr float secondsBetweenMeasurements = 1;
// In ticks: a smaller error is left alone, a larger one is jumped over.
constexpr int64_t toleratedError = 2, largestGradualCorrection = 10;
}  // namespace

bool TickEstimator::TakeDueMeasurement(float fixedTime) {
    if (!nextMeasurement_ || *nextMeasurement_ > fixedTime) return false;
    nextMeasurement_.reset();
    return true;
}

bool TickEstimator::AddSample(float roundTripSeconds, uint32_t serverTick, float fixedTime, float secondsPerTick) {
    roundTripSum_ += roundTripSeconds;
    if (++samples_ < samplesPerMeasurement) return true;
    simulationPing_ = std::exchange(roundTripSum_, 0.f) / static_cast<float>(std::exchange(samples_, 0));
    newEstimatedTick_ = serverTick + static_cast<uint32_t>(Engine::RoundToInt(simulationPing_ * 0.5f / secondsPerTick));
    nextMeasurement_ = fixedTime + secondsBetweenMeasurements;
    return false;
}

bool TickEstimator::Step(const std::function<void()>& simulate) {
    if (const auto measured = std::exchange(newEstimatedTick_, std::nullopt)) {
        const int64_t behind = int64_t{*measured} - EstimatedTick;
        skipTicks_ = 0;
        if (std::abs(behind) > largestGradualCorrection) {
            EstimatedTick = *measured;
        } else if (behind > toleratedError) {
            for (; EstimatedTick < *measured; ++EstimatedTick) simulate();
        } else if (behind < -toleratedError) {
            skipTicks_ = static_cast<uint32_t>(-behind);
        }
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
