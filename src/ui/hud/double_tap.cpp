#include "ui/hud/double_tap.h"

#include "client/context/client_configuration.h"

namespace Vornholt::UI {

void DoubleTapDetector::Tap(Engine::Component& owner, std::function<void()> singleTap,
                            const std::function<void()>& doubleTap) {
    if (wait_.IsRunning()) {
        wait_.Stop();
        doubleTap();
    } else {
        wait_ = owner.StartRoutine(WaitForSecondTap(std::move(singleTap)));
    }
}

Engine::Routine DoubleTapDetector::WaitForSecondTap(std::function<void()> singleTap) {
    co_await Engine::Seconds(Configuration().DoubleTapDelaySeconds);
    singleTap();
}

}  // namespace Vornholt::UI
