/*
 * Climbs from a scene object to its ancestors, either to read the link on the root or to spell out
 * the path.
 */
#include "game/core/scene/map_object_link.h"

#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"

namespace Vornholt::Game::Core {

namespace {
static_assert(Engine::Registered<MapObjectLink>);
}

IMapObject* CommonHelper::GetMapObject(const SceneObject& object) {
    const auto* link = object.Root()->GetComponent<MapObjectLink>();
    return link ? link->LinkedMapObject : nullptr;
}

std::string CommonHelper::GetFullname(const SceneObject* object) {
    if (!object) return "(no object)";
    std::string name;
    // Names are put in front while climbing: ">child" becomes ">root>child".
    for (; object; object = object->Parent()) name = ">" + object->Name() + name;
    return name;
}

}  // namespace Vornholt::Game::Core
