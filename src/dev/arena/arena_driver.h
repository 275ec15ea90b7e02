#pragma once

#include "engine/core/component.h"
#include "engine/core/ref.h"
#include "engine/core/scene_object.h"

// What makes the test arena worth a visit before there is a game.
namespace Dev {

/// Drives its object by keys and sticks.
class ArenaDriver final : public Engine::Component {
public:
    float Speed = 9, Turn = 140;  // metres and degrees per second

    void OnFixedStep() override;

    static void Fields(auto&& f) {
        f("Speed", &ArenaDriver::Speed);
        f("Turn", &ArenaDriver::Turn);
    }

private:
    float speed_ = 0;
};

/// Follows from above.
class ArenaCamera final : public Engine::Component {
public:
    Engine::Ref<Engine::SceneObject> Target;
    float Away = 38;

    void OnLateFrame() override;

    static void Fields(auto&& f) {
        f("Target", &ArenaCamera::Target);
        f("Away", &ArenaCamera::Away);
    }

private:
    Engine::Vector3 focus_;
    bool follows_ = false;
};

}  // namespace Dev
