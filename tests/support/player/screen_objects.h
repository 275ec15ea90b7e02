#pragma once

#include <string>

#include "engine/math/vector.h"
#include "game/core/engine_names.h"

namespace Vornholt::Game::Client {

/// The names from the root down to the object, joined by slashes; "nothing" for null.
std::string PathOf(const SceneObject* object);
/// The element that a tap on this pixel would hit first; null when there is none.
SceneObject* UppermostAt(Vector2 pixel);

}  // namespace Vornholt::Game::Client
