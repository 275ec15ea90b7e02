#pragma once

#include "engine/core/component.h"
#include "engine/core/enum.h"
#include "engine/core/fields.h"
#include "engine/math/quaternion.h"
#include "game/core/engine_names.h"

namespace Engine {
class AnimationSet;
}

namespace Vornholt::Game::Core {

/// Keeps a bone pointing where a turret motor has turned it: after the animation of each frame it puts the motor's yaw
/// back and leaves pitch and roll to the animation. Outside a match the animation has the bone for itself.
class AnimationOverwriter final : public Component {
public:
    CLASS_ENUM(OverwriteType, int32_t, None, YRotation, YLocalRotation);

    Ref<SceneObject> overrideTransform;
    OverwriteType Type = OverwriteType::None;
    Ref<Engine::AnimationSet> animatorControllerMetagame;  // to show outside a match
    /// Written by the motor.
    Quaternion OverwriteRotation;

    void OnStart() override;
    void OnLateFrame() override { OverwriteAnimation(); }
    void OverwriteAnimation();

    static void Fields(auto&& f) {
        f(Member<&AnimationOverwriter::overrideTransform>);
        f(Member<&AnimationOverwriter::Type>);
        f(Member<&AnimationOverwriter::animatorControllerMetagame>);
    }
};

}  // namespace Vornholt::Game::Core
