#pragma once

#include "engine/core/scene_object.h"
#include "game/core/map_service.h"
#include "game/core/pool/poolable_world_object.h"
#include "game/core/pool/world_object_pool_manager.h"

namespace Vornholt::Game::Client {

/// An instance that is placed relative to the parent as the template says, and keeps the template's size.
inline SceneObject& TakeFromPoolBelow(Core::IMapService& match, SceneObject& objectTemplate, SceneObject& parent) {
    SceneObject& object = *match.WorldObjectPoolManager().GetFreeObject(
        objectTemplate, parent.Position() + parent.Rotation() * objectTemplate.LocalPosition(),
        parent.Rotation() * objectTemplate.LocalRotation());
    object.SetParent(&parent);
    return object;
}

/// Lets the object end and go back to its pool, and empties the handle: the object will soon be another owner's.
inline void Release(Ref<SceneObject>& object) {
    Core::WorldObjectDisconnector::Disconnect(std::exchange(object, nullptr).Get());
}

}  // namespace Vornholt::Game::Client
