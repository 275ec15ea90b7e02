/*
 * Holds the open asset bundles for the whole program and finds textures and sprites in them by
 * name. AddAssetBundle wraps each bundle in a CachedAssetLoader, and lookups ask these in the
 * order they were added, so the earliest match wins. On top of this, sprites and material textures
 * can be exchanged for those of the same name in the bundles.
 */
#include "game/core/loading/common_context.h"

#include <algorithm>
#include <filesystem>

#include "engine/bundles/bundle.h"
#include "engine/core/log.h"
#include "engine/core/scenes.h"
#include "engine/render/material.h"
#include "engine/render/sprite.h"
#include "game/core/loading/cached_asset_loader.h"

namespace Vornholt::Game::Core {

using Engine::Ref;

namespace {

/// "ui/ui.hd" is the bundle "ui".
std::string KeyOf(std::string_view bundleName) { return std::filesystem::path(bundleName).stem(); }

}  // namespace

CommonContext::CommonContext() = default;
// Defined here, where CachedAssetLoader is a complete type, as destroying its unique_ptr requires.
CommonContext::~CommonContext() = default;

CommonContext& CommonContext::Current() {
    // Created on first use and never destroyed, so it stays usable while other statics are torn
    // down at exit.
    static auto& current = *new CommonContext;
    return current;
}

void CommonContext::SetAssetBundlesLoaded(bool loaded) {
    // Raises the event only on the change from false to true; setting true twice raises it once.
    if (std::exchange(assetBundlesLoaded_, loaded) != loaded && loaded) OnAssetBundlesLoaded.Raise();
}

void CommonContext::AddAssetBundle(std::string_view bundleName, Engine::Bundle& bundle) {
    const std::string key = KeyOf(bundleName);
    // Keys drop folder and extension, so "ui/ui.hd" and "ui/ui.sd" count as the same bundle and
    // the second is refused.
    if (HasAssetBundle(bundleName)) {
        Engine::Logger::Get("CommonContext").Error("Bundle " + key + " already loaded!");
        return;
    }
    assetBundleLoaders_.emplace_back(key, std::make_unique<CachedAssetLoader>(bundle));
}

void CommonContext::ForgetAssetBundles() {
    assetBundleLoaders_.clear();
    // Set directly, without an event, so that the next SetAssetBundlesLoaded(true) raises it
    // again.
    assetBundlesLoaded_ = false;
}

bool CommonContext::HasAssetBundle(std::string_view bundleName) const {
    const std::string key = KeyOf(bundleName);
    return std::ranges::any_of(assetBundleLoaders_, [&](const auto& entry) { return entry.first == key; });
}

Ref<Engine::Texture> CommonContext::GetTexture(std::string_view name) const {
    for (const auto& [key, loader] : assetBundleLoaders_) {
        // A loader throws when it has the name but not as a texture, which ends the search before
        // later bundles are asked.
        if (const auto texture = loader->GetTexture(name)) return texture;
    }
    return nullptr;
}

Ref<Engine::Sprite> CommonContext::GetSpriteFromBundle(std::string_view name) const {
    constexpr std::string_view clone = "(Clone)";
    // Loaders index sprites without this suffix, so the name of an instantiated copy would not be
    // found there.
    if (name.ends_with(clone)) name.remove_suffix(clone.size());
    for (const auto& [key, loader] : assetBundleLoaders_) {
        if (const auto sprite = loader->GetSprite(name)) return sprite;
    }
    return nullptr;
}

Ref<Engine::Sprite> CommonContext::GetSpriteFromBundle(const Ref<Engine::Sprite>& sprite) const {
    const Ref<Engine::Sprite> replacement = sprite ? GetSpriteFromBundle(sprite->Name) : nullptr;
    // Keeps the given sprite when no bundle has a replacement, unlike GetSprite, which can return
    // null for a sprite without a texture.
    return replacement ? replacement : sprite;
}

Ref<Engine::Sprite> CommonContext::GetSpriteFromAtlas(std::string_view name) const {
    for (const Ref<Engine::Atlas>& atlas : commonAtlases) {
        if (Engine::Sprite* sprite = atlas ? atlas->Find(name) : nullptr) return sprite;
    }
    return nullptr;
}

Ref<Engine::Sprite> CommonContext::GetSprite(const Ref<Engine::Sprite>& sprite) const {
    // A sprite that already has its texture needs no replacement; the others are looked for in the
    // bundles first, then in the common atlases.
    if (!sprite || sprite->Texture) return sprite;
    const auto replacement = GetSpriteFromBundle(sprite->Name);
    return replacement ? replacement : GetSpriteFromAtlas(sprite->Name);
}

bool CommonContext::ReplaceTextures(Engine::Material& material,
                                    std::initializer_list<std::string_view> properties) const {
    bool replaced = false;
    for (const std::string_view property : properties) {
        const Ref<Engine::Texture> present = material.GetTexture(property);
        // Properties without a texture, or whose texture name is in no bundle, stay as they are
        // and do not count as replaced.
        if (const auto texture = present ? GetTexture(present->Name) : nullptr) {
            material.SetTexture(property, texture);
            replaced = true;
        }
    }
    return replaced;
}

// Releases only assets no longer in use; the bundle loaders and their atlases stay.
void CommonContext::ClearAllAssetCaches() { Engine::Scenes::ReleaseUnusedAssets(); }

}  // namespace Vornholt::Game::Core
