/*
 * Turns PNG files into sprites and completes sprites that know only the name of their atlas.
 * RequireTexture raises a request, and whoever has the atlas calls the answer, which copies
 * texture and rectangle over. Atlases mark their sprites' names on loading, and Find looks past
 * that mark.
 */
#include "engine/render/sprite.h"

#include "engine/assets/asset_store.h"
#include "engine/core/field_table.h"

namespace Engine {

namespace {
static_assert(Registered<Sprite, Atlas>);

constexpr std::string_view cloneSuffix = "(Clone)";

// The initializer runs for its side effect, which is to register the format; the value itself says
// nothing.
const bool spritesReadPng = [] {
    AssetStore::AddFormat<Sprite>(".png", [](AssetStore& store, const std::string& path) -> std::unique_ptr<Asset> {
        const std::string id = path.substr(0, path.rfind('.'));
        auto* texture = static_cast<Texture*>(store.Find(id, TargetClassOf<Texture>).Pointer);
        return std::make_unique<Sprite>(texture->Name, texture,
                                        Rect{0, 0, float(texture->Width()), float(texture->Height())});
    });
    return true;
}();

}  // namespace

Sprite::Sprite(std::string name, Ref<Engine::Texture> texture, const Engine::Rect& rect, Vector2 pivot)
    : Name(std::move(name)), Texture(std::move(texture)), Rect(rect), Pivot(pivot) {}

Engine::Texture* Sprite::RequireTexture() {
    if (!Texture && !AtlasName.empty() && !atlasRequested_) {
        // Set before raising, so the sprite asks once even if nobody answers.
        atlasRequested_ = true;
        const Atlas::Answer answer = [sprite = Ref<Sprite>(this)](Ref<Atlas> atlas) {
            const Sprite* found = sprite && atlas ? atlas->Find(sprite->Name) : nullptr;
            if (!found) return;
            sprite->Texture = found->Texture;
            sprite->Rect = found->Rect;
        };
        Atlas::Requested().Raise(AtlasName, answer);
    }
    return Texture.Get();
}

Sprite* Atlas::Find(std::string_view name) const {
    for (const Owned<Sprite>& sprite : sprites_) {
        const std::string_view full = sprite->Name;
        // Cuts off the seven characters that OnLoaded appended: "Icon(Clone)" is found as "Icon".
        if (full.substr(0, full.size() - cloneSuffix.size()) == name) return sprite.get();
    }
    return nullptr;
}

Event<const std::string&, const Atlas::Answer&>& Atlas::Requested() {
    static Event<const std::string&, const Answer&> requested;
    return requested;
}

void Atlas::OnLoaded() {
    for (const Owned<Sprite>& sprite : sprites_) {
        sprite->Name += cloneSuffix;
        // A sprite that brings its own texture keeps it.
        if (!sprite->Texture) sprite->Texture = Texture;
    }
}

}  // namespace Engine
