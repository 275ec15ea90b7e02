#pragma once

namespace Vornholt::Game::Server {

/// A chance with a memory: it grows by a step with every failed attempt and starts again after a success. The step is
/// such that in the long run the nominal share of attempts succeeds, while long streaks of either kind are rare.
class PseudoProbability {
public:
    bool Attempt(float nominalChance);

    /// The chance counts in whole per cent, from 0 to 100.
    static float GetPseudoStep(float nominalChance);

private:
    float accumulated_ = 0;
};

}  // namespace Vornholt::Game::Server
