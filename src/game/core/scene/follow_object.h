#pragma once

#include "engine/core/component.h"
#include "engine/core/fields.h"
#include "engine/math/vector.h"
#include "game/core/engine_names.h"

namespace Vornholt::Game::Core {

/// Stays beside another object and turns with it, without being its child.
class FollowObject final : public Component {
public:
    Ref<SceneObject> WorldObjectToFollow;
    Vector3 Offset;  // in the world

    void OnFrame() override;

    static void Fields(auto&& f) {
        f(Member<&FollowObject::WorldObjectToFollow>);
        f(Member<&FollowObject::Offset>);
    }
};

}  // namespace Vornholt::Game::Core
