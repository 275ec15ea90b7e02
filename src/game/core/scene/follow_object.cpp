/*
 * Copies the place and rotation of its target each frame; without a target the object stays put.
 */
#include "game/core/scene/follow_object.h"

#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"

namespace Vornholt::Game::Core {

namespace {
static_assert(Engine::Registered<FollowObject>);
}

void FollowObject::OnFrame() {
    if (const SceneObject* target = WorldObjectToFollow.Get()) {
        // The offset is not turned with the target.
        Object()->SetPlacement(target->Position() + Offset, target->Rotation());
    }
}

}  // namespace Vornholt::Game::Core
