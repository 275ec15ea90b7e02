#pragma once

#include <string>
#include <string_view>
#include <unordered_map>

#include "engine/core/event.h"
#include "engine/core/ref.h"

namespace Engine {
class Atlas;
class Bundle;
class Sprite;
class Texture;
}  // namespace Engine

namespace Vornholt::Game::Core {

/// The pictures of one bundle, by name. An open bundle costs no more than its list of files: it stays open and keeps
/// what was taken from it.
class CachedAssetLoader {
public:
    explicit CachedAssetLoader(Engine::Bundle& assetBundle);

    // None when the bundle has nothing of that name; fails when it is no such picture.
    Engine::Ref<Engine::Sprite> GetSprite(std::string_view name) const;
    Engine::Ref<Engine::Texture> GetTexture(std::string_view name) const;

private:
    void AddAtlas(const std::string& path);

    Engine::Ref<Engine::Bundle> assetBundle_;
    std::unordered_map<std::string, Engine::Ref<Engine::Atlas>> atlases_, atlasOfSprite_;
    /// Answers the engine when a sprite needs an atlas of this bundle.
    Engine::Subscription requests_;
};

}  // namespace Vornholt::Game::Core
