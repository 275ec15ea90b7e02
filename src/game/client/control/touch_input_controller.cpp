#include "game/client/control/touch_input_controller.h"

#include <algorithm>

#include "client/context/client_statics.h"
#include "engine/core/field_table.h"

namespace Vornholt::Game::Client {

namespace {
static_assert(Engine::Registered<TouchInputController>);
}

bool TouchInputController::IsTwoFingerTouch() const {
    if (wasTwoFingerTouch_) return true;
    if (touches_.size() < 2 || !touches_[0] || !touches_[1]) return false;
    const float distance = (touches_[0]->Position - touches_[1]->Position).Magnitude();
    return distance <= ClientStatics::ConvertMillimeterToPixel(FingerDistanceThresholdMM);
}

void TouchInputController::OnPointerDown(Engine::PointerEvent& event) {
    if (std::ranges::any_of(touches_, [&](const auto& touch) { return touch && touch->Id == event.Id; })) return;
    if (touches_.empty()) {  // a new gesture, which the end of the last one must not reach into
        StopRoutines();
        wasTwoFingerTouch_ = false;
    }
    touches_.emplace_back(&event);
    wasTwoFingerTouch_ = IsTwoFingerTouch();
}

void TouchInputController::OnPointerUp(Engine::PointerEvent& event) {
    std::erase_if(touches_, [&](const auto& touch) { return !touch || touch->Id == event.Id; });
    if (touches_.empty()) StartRoutine(ForgetTwoFingerTouch());
}

Engine::Routine TouchInputController::ForgetTwoFingerTouch() {
    co_await Engine::Seconds(TwoFingerTouchForgetDelaySec);
    wasTwoFingerTouch_ = false;
}

}  // namespace Vornholt::Game::Client
