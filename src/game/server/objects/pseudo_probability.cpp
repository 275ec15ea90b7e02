#include "game/server/objects/pseudo_probability.h"

#include <algorithm>
#include <array>

#include "engine/core/random.h"

namespace Vornholt::Game::Server {

namespace {

/// The share of successes when the n-th attempt after the last success succeeds with n times the step.
double SuccessRate(double step) {
    double expectedAttempts = 0;
    double reached = 1;  // the chance that the n-th attempt is needed
    for (int n = 1; reached > 1e-18; ++n) {
        expectedAttempts += reached;
        reached *= 1 - std::min(1.0, n * step);
    }
    return 1 / expectedAttempts;
}

/// By bisection: the rate grows with the step, and is never below it.
float StepFor(double rate) {
    double low = 0, high = rate;
    for (int round = 0; round < 50; ++round) {
        const double middle = (low + high) / 2;
        (SuccessRate(middle) < rate ? low : high) = middle;
    }
    return static_cast<float>(high);
}

}  // namespace

float PseudoProbability::GetPseudoStep(float nominalChance) {
    static const std::array<float, 101> steps = [] {
        std::array<float, 101> table{};
        for (size_t percent = 1; percent < table.size(); ++percent) table[percent] = StepFor(double(percent) / 100);
        return table;
    }();
    if (!(nominalChance > 0)) return steps.front();
    // Half a unit of the seventh digit: 0.15f is meant as 15 per cent, although it is a little less than that.
    const double slack = nominalChance < 0.1f ? 5e-7 : 5e-6;
    return steps[static_cast<size_t>(std::min(100.0, double(nominalChance) * 100 + slack))];
}

bool PseudoProbability::Attempt(float nominalChance) {
    accumulated_ += GetPseudoStep(nominalChance);
    if (accumulated_ <= 0 || Engine::Random::Game().Range(0.f, 1.f) > accumulated_) return false;
    accumulated_ = 0;
    return true;
}

}  // namespace Vornholt::Game::Server
