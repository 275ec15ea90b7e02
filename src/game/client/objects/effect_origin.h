#pragma once

#include "engine/math/quaternion.h"
#include "game/client/client_fwd.h"
#include "game/core/engine_names.h"
#include "game/core/visuals/viewer.h"

namespace Vornholt::Game::Client {

/// Takes an effect from the pool that stands by itself in the world, and notes whose it is: it may outlive its origin.
SceneObject& ShowEffectOf(const ClientMapObject& origin, SceneObject& effectTemplate, const Vector3& position,
                          const Quaternion& rotation = {});

/// The side of the map object to which the scene object belongs, or from which its effect came; else none.
std::optional<Core::Side> SideOf(const SceneObject& object);
Core::Side SideOf(const ClientMapObject& object);

}  // namespace Vornholt::Game::Client
