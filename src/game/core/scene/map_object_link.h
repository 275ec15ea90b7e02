#pragma once

#include <string>

#include "engine/core/component.h"
#include "game/core/objects/i_map_object.h"

namespace Vornholt::Game::Core {

/// Leads from the root of a model to the map object that it shows. The object sets it, and clears it before it dies.
class MapObjectLink : public Engine::Component {
public:
    IMapObject* LinkedMapObject = nullptr;
};

struct CommonHelper {
    /// The map object to which anything in a model belongs; none for what belongs to no one.
    static IMapObject* GetMapObject(const SceneObject& object);
    /// ">root>child", for logs.
    static std::string GetFullname(const SceneObject* object);
};

}  // namespace Vornholt::Game::Core
