#pragma once

#include <vector>

#include "engine/core/component.h"
#include "game/core/engine_names.h"

namespace Engine {
struct Material;
}

namespace Vornholt::Game::Core {

/// Names the materials in a map scene whose textures may come from asset bundles: all on the meshes below it.
class TextureFinder final : public Component {
public:
    /// Each renderer's own ones, so that a change reaches nothing else.
    std::vector<Ref<Engine::Material>> GetMaterials() const;
};

}  // namespace Vornholt::Game::Core
