/*
 * When a spawner wakes, it deactivates the children of its object one by one and leaves the object
 * itself as it was.
 */
#include "game/core/scene/scene_map_object_spawner.h"

#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "game/core/records/map_object_specification.h"

namespace Vornholt::Game::Core {

namespace {
static_assert(Engine::Registered<SceneMapObjectSpawner>);
static_assert(Engine::Registered<SpawnLocation>);
}  // namespace

void SceneMapObjectSpawner::OnWake() {
    for (Engine::SceneObject* child : Object()->Children()) child->SetActive(false);
}

}  // namespace Vornholt::Game::Core
