#pragma once

#include <functional>

#include "engine/core/component.h"

namespace Vornholt::UI {

/// Tells one tap from two: the second tap acts at once, a single one when the time for a second has passed.
class DoubleTapDetector {
public:
    /// The wait runs on the owner, so a first tap is forgotten when the owner's object becomes inactive.
    void Tap(Engine::Component& owner, std::function<void()> singleTap, const std::function<void()>& doubleTap);
    bool IsWaiting() const { return wait_.IsRunning(); }

private:
    static Engine::Routine WaitForSecondTap(std::function<void()> singleTap);

    Engine::RoutineHandle wait_;
};

}  // namespace Vornholt::UI
