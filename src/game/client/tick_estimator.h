#pragma once

#include <cstdint>
#include <functional>
#include <limits>
#include <optional>
#include <vector>

namespace Vornholt::Game::Client {

/// The client's estimate of the server's tick. It advances by one in every fixed step, and once a second three round
/// trips measure how far off it is.
class TickEstimator {
public:
    /// The tick that the next step simulates.
    uint32_t EstimatedTick = 100;

    /// Mean round-trip time of the last measurement, in seconds.
    float SimulationPing() const { return simulationPing_; }

    /// Asks for a measurement at this fixed-step time; without one, cancels it.
    void Schedule(std::optional<double> fixedTime) { nextMeasurement_ = fixedTime; }
    /// True once, when the first request of a scheduled measurement is to be sent.
    bool TakeDueMeasurement(double fixedTime);
    /// True when the measurement needs another round trip.
    bool AddSample(float roundTripSeconds, uint32_t serverTick, double fixedTime, float secondsPerTick);

    /// One fixed step: `simulate` runs once, several times to catch up, or not at all to let the server catch up. False
    /// in that last case.
    bool Step(const std::function<void()>& simulate);

private:
    void Correct(int64_t ticksBehind, const std::function<void()>& simulate);

    std::optional<double> nextMeasurement_;
    std::vector<float> roundTrips_;  // of the running measurement
    float simulationPing_ = 0, lastQuickestRoundTrip_ = std::numeric_limits<float>::infinity();
    std::optional<uint32_t> newEstimatedTick_;
    int64_t uncertainty_ = 0;  // of that, in ticks
    uint32_t skipTicks_ = 0;
};

}  // namespace Vornholt::Game::Client
