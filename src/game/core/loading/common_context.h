#pragma once

#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/core/enum.h"
#include "engine/core/event.h"
#include "engine/core/ref.h"

namespace Engine {
class Atlas;
class Bundle;
struct Material;
class Sprite;
class Texture;
}  // namespace Engine

namespace Vornholt::Game::Core {

class CachedAssetLoader;

/// What a program is. A client also runs the server's side of a local match.
ENUM(EditorAppMode, int32_t, None, Client, Server, TestBot, Morvane);

/// What client and server share within one process: the asset bundles with their pictures.
class CommonContext {
public:
    static CommonContext& Current();

    /// The main file of a program says so before anything else runs.
    static inline EditorAppMode RuntimeStartMode = EditorAppMode::Client;

    // Whether all bundles are there. The event comes each time when this becomes true.
    bool AssetBundlesLoaded() const { return assetBundlesLoaded_; }
    void SetAssetBundlesLoaded(bool loaded);
    Engine::Event<> OnAssetBundlesLoaded;

    /// "ui.sd" and "ui.hd" are the same bundle in two qualities: the first one counts.
    void AddAssetBundle(std::string_view bundleName, Engine::Bundle& bundle);
    bool HasAssetBundle(std::string_view bundleName) const;
    /// Back to the state at the start of the process.
    void ForgetAssetBundles();
    bool HasAssetBundles() const { return !assetBundleLoaders_.empty(); }

    // The first of that name in any bundle, or none.
    Engine::Ref<Engine::Texture> GetTexture(std::string_view name) const;
    Engine::Ref<Engine::Sprite> GetSpriteFromBundle(std::string_view name) const;
    /// The one that takes the sprite's place, or the sprite itself.
    Engine::Ref<Engine::Sprite> GetSpriteFromBundle(const Engine::Ref<Engine::Sprite>& sprite) const;
    /// Searches the common atlases.
    Engine::Ref<Engine::Sprite> GetSpriteFromAtlas(std::string_view name) const;
    /// The sprite itself when it has a picture, else the one of its name from a bundle or common atlas.
    Engine::Ref<Engine::Sprite> GetSprite(const Engine::Ref<Engine::Sprite>& sprite) const;
    /// Puts textures of the same name from the bundles into these properties; true when there was one.
    bool ReplaceTextures(Engine::Material& material, std::initializer_list<std::string_view> properties) const;
    void ClearAllAssetCaches();

    /// The atlases of the present scene.
    std::vector<Engine::Ref<Engine::Atlas>> commonAtlases;

private:
    CommonContext();
    ~CommonContext();

    bool assetBundlesLoaded_ = false;
    std::vector<std::pair<std::string, std::unique_ptr<CachedAssetLoader>>> assetBundleLoaders_;
};

/// The build, as the lobby wants to know it.
struct EngineCompilerInfo {
    static constexpr std::string_view TargetPlatform = "android";
    static constexpr std::string_view EngineVersion = "unknown";
};

}  // namespace Vornholt::Game::Core
