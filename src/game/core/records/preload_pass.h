#pragma once

#include <unordered_set>

#include "engine/core/ref.h"
#include "game/core/common_statics.h"
#include "game/core/engine_names.h"

namespace Vornholt::Game::Core {

struct IResourceLoader;
struct Preloadable;
class WorldObjectPoolManager;

/// One walk through all that a match will need, so that nothing has to be loaded or made during play.
struct PreloadPass {
    IResourceLoader& Loader;
    WorldObjectPoolManager& Pool;
    bool Server = false;
    // Lower ones than `ClientFantastic` do without some effects.
    CommonStatics::QualitySettingsLevel QualityLevel = CommonStatics::None;
    /// From which every map object of this side is made.
    Ref<SceneObject> MapObjectObjectTemplate{};

    std::unordered_set<const Preloadable*> Done{};

    /// One instance of the template will lie ready; nothing without a template.
    void PoolObject(const Ref<SceneObject>& objectTemplate) const;
};

}  // namespace Vornholt::Game::Core
