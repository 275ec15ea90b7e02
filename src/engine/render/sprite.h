#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/asset.h"
#include "engine/core/event.h"
#include "engine/core/fields.h"
#include "engine/math/geometry.h"
#include "engine/render/texture.h"

namespace Engine {

/// A part of a texture, shown in the user interface. Sprites are compared and replaced by name.
class Sprite final : public Asset {
public:
    Sprite() = default;
    /// Cut from a texture; the pivot is a share of the rectangle.
    Sprite(std::string name, Ref<Engine::Texture> texture, const Engine::Rect& rect, Vector2 pivot = {0.5f, 0.5f});

    std::string Name;
    Ref<Engine::Texture> Texture;
    Engine::Rect Rect;  // in pixels; without width the whole texture
    Vector2 Pivot{0.5f, 0.5f};
    Engine::Rect Border;    // what stays unstretched when sliced: left, bottom, right, top
    std::string AtlasName;  // of the atlas that brings texture and rectangle later

    /// Asks for the atlas when it is still missing, once for each sprite; none while nobody has answered.
    Engine::Texture* RequireTexture();

    static void Fields(auto&& f) {
        f(Member<&Sprite::Name>);
        f(Member<&Sprite::Texture>);
        f(Member<&Sprite::Rect>);
        f(Member<&Sprite::Pivot>);
        f(Member<&Sprite::Border>);
        f("Atlas", &Sprite::AtlasName);
    }

private:
    bool atlasRequested_ = false;
};

/// Many sprites on one texture.
class Atlas final : public Asset {
public:
    std::string Name;
    Ref<Engine::Texture> Texture;

    /// Their names end in "(Clone)".
    const std::vector<Owned<Sprite>>& Sprites() const { return sprites_; }
    /// By the name as authored.
    Sprite* Find(std::string_view name) const;

    using Answer = std::function<void(Ref<Atlas>)>;
    /// A sprite needs an atlas by name. Anyone who has it may answer, now or later, or nobody.
    static Event<const std::string&, const Answer&>& Requested();

    void OnLoaded() override;

    static void Fields(auto&& f) {
        f(Member<&Atlas::Name>);
        f(Member<&Atlas::Texture>);
        f(Member<&Atlas::sprites_>);
    }

private:
    std::vector<Owned<Sprite>> sprites_;
};

}  // namespace Engine
