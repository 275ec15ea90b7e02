#pragma once

#include <functional>

#include "engine/core/component.h"

namespace Vornholt::UI {

/// Tells one tap from two: the second tap acts at once, a single one when the time for a second has passed.
class DoubleTapDetector {
public:
    /// The wait runs on the owner, which must hold this detector.
    void Tap(Engine::Component& owner, std::function<void()> singleTap, const std::function<void()>& doubleTap);
    /// For an owner that becomes inactive, since that ends the wait.
    void Reset() { clickCount_ = 0; }

private:
    Engine::Routine WaitForSecondTap(std::function<void()> singleTap);

    int clickCount_ = 0;
};

}  // namespace Vornholt::UI
