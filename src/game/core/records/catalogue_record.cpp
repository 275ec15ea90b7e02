/*
 * Guards preloading against repeats and gives records their ids.
 */
#include "game/core/records/catalogue_record.h"

#include "engine/core/scene_object.h"
#include "game/core/pool/world_object_pool_manager.h"
#include "game/core/records/preload_pass.h"

namespace Vornholt::Game::Core {

void Preloadable::Preload(PreloadPass& pass) const {
    // Marked before descending, so a circle back to this record ends here.
    if (pass.Done.insert(this).second) InternPreload(pass);
}

void PreloadPass::PoolObject(const Ref<SceneObject>& objectTemplate) const {
    if (objectTemplate) Pool.PreloadObject(*objectTemplate);
}

void CatalogueRecord::OnLoaded() {
    // "MapObjects/Tank024" gives "Tank024"; without a separator, npos + 1 is 0 and the whole name
    // stays.
    if (Id.empty()) Id = AssetName.substr(AssetName.find_last_of("/#") + 1);
}

}  // namespace Vornholt::Game::Core
