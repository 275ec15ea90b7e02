#pragma once

#include <vector>

#include "engine/core/component.h"
#include "engine/core/fields.h"
#include "engine/ui/pointer_event.h"
#include "game/core/engine_names.h"

namespace Vornholt::Game::Client {

/// Knows which pointers are down on the ground, and whether they are two fingers close together.
class TouchInputController final : public Component,
                                   public Engine::PointerDownHandler,
                                   public Engine::PointerUpHandler {
public:
    float FingerDistanceThresholdMM = 20;
    /// The clicks and ends of drags that follow the lifting of the fingers still belong to the gesture.
    float TwoFingerTouchForgetDelaySec = 0.1f;

    /// In the order in which they went down.
    const std::vector<Ref<Engine::PointerEvent>>& Touches() const { return touches_; }
    bool IsTwoFingerTouch() const;

    void OnPointerDown(Engine::PointerEvent& event) override;
    void OnPointerUp(Engine::PointerEvent& event) override;

    static void Fields(auto&& f) {
        f(Member<&TouchInputController::FingerDistanceThresholdMM>);
        f(Member<&TouchInputController::TwoFingerTouchForgetDelaySec>);
    }

private:
    Engine::Routine ForgetTwoFingerTouch();

    std::vector<Ref<Engine::PointerEvent>> touches_;
    bool wasTwoFingerTouch_ = false;
};

}  // namespace Vornholt::Game::Client
