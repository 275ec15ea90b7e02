/*
 * Finds sprites and textures of one bundle by name. The constructor loads the bundle's atlases and
 * indexes their sprites, then starts answering the engine's atlas requests from the same map.
 * GetSprite asks that index first and the bundle second; textures come straight from the bundle.
 */
#include "game/core/loading/cached_asset_loader.h"

#include <filesystem>
#include <stdexcept>

#include "engine/bundles/bundle.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/render/sprite.h"

namespace Vornholt::Game::Core {

using Engine::Ref;

namespace {

const Engine::Logger& AssetLog() {
    static const Engine::Logger log = Engine::Logger::Get("CachedAssetLoader");
    return log;
}

template <class T>
Ref<T> Load(Engine::Bundle* bundle, std::string_view name) {
    if (!bundle) throw std::runtime_error("AssetBundle not available");
    // A name the bundle lacks is an ordinary miss, so callers can try elsewhere; a name it has but
    // cannot load as T throws below.
    if (name.empty() || !bundle->Contains(name)) return nullptr;
    if (T* found = bundle->Load<T>(name)) return found;
    throw std::runtime_error("couldn't load " + std::string(Engine::TargetClassOf<T>.Name) + " " + std::string(name));
}

}  // namespace

CachedAssetLoader::CachedAssetLoader(Engine::Bundle& assetBundle) : assetBundle_(&assetBundle) {
    for (const std::string& path : assetBundle.AssetNames()) {
        if (path.find(".spriteatlas") != path.npos) AddAtlas(path);
    }
    requests_ =
        Engine::Atlas::Requested().Subscribe([this](const std::string& name, const Engine::Atlas::Answer& answer) {
            const auto found = atlases_.find(Engine::ToLower(name));
            // An atlas that is not in this bundle gets no answer from here.
            if (found != atlases_.end() && found->second) answer(found->second);
        });
}

void CachedAssetLoader::AddAtlas(const std::string& path) {
    const std::string name = std::filesystem::path(path).stem();
    // One broken atlas is only logged, so the constructor goes on with the others.
    try {
        const Ref<Engine::Atlas> atlas = Load<Engine::Atlas>(assetBundle_.Get(), path);
        AssetLog().Info("Sucessfully loaded atlas for " + name);
        atlases_[name] = atlas;
        for (const auto& sprite : atlas->Sprites()) {
            // "icon(Clone)" is indexed as "icon"; without the suffix rfind gives npos and substr
            // keeps the whole name.
            const std::string_view clone = sprite->Name;
            // When two sprites share a name, the first one counts.
            atlasOfSprite_.emplace(clone.substr(0, clone.rfind("(Clone)")), atlas);
        }
    } catch (const std::exception& failure) {
        AssetLog().Warn("Failed to load atlas for " + name, failure);
    }
}

Ref<Engine::Sprite> CachedAssetLoader::GetSprite(std::string_view name) const {
    const auto packed = atlasOfSprite_.find(std::string(name));
    // An indexed sprite is taken from its atlas even if the bundle also has a separate picture of
    // that name.
    if (packed != atlasOfSprite_.end() && packed->second) return packed->second->Find(name);
    return Load<Engine::Sprite>(assetBundle_.Get(), name);
}

Ref<Engine::Texture> CachedAssetLoader::GetTexture(std::string_view name) const {
    return Load<Engine::Texture>(assetBundle_.Get(), name);
}

}  // namespace Vornholt::Game::Core
