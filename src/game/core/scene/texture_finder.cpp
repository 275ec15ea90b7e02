/*
 * Collects the materials of the mesh renderers below an object into one list, in the order they
 * are met.
 */
#include "game/core/scene/texture_finder.h"

#include <algorithm>

#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/render/renderer.h"

namespace Vornholt::Game::Core {

namespace {
static_assert(Engine::Registered<TextureFinder>);
}

std::vector<Ref<Engine::Material>> TextureFinder::GetMaterials() const {
    std::vector<Ref<Engine::Material>> materials;
    for (auto* renderer : Object()->GetComponentsInChildren<Engine::MeshRenderer>()) {
        for (const auto& material : renderer->OwnMaterials()) {
            // A material found on several renderers is listed once, so callers handle it once.
            if (std::ranges::find(materials, material) == materials.end()) materials.push_back(material);
        }
    }
    return materials;
}

}  // namespace Vornholt::Game::Core
