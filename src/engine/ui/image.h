#pragma once

#include "engine/core/enum.h"
#include "engine/render/sprite.h"
#include "engine/ui/graphic.h"

namespace Engine {

/// A sprite, or without one a plain area of its colour.
class Image : public Graphic {
public:
    /// `Sliced` keeps the borders of the sprite unstretched, `Tiled` repeats it, `Filled` shows a part of it.
    CLASS_ENUM(ImageType, int32_t, Simple, Sliced, Tiled, Filled);
    /// Where the visible part grows to; round like a clock from the top.
    CLASS_ENUM(FillDirection, int32_t, Right, Left, Up, Down, Clockwise, CounterClockwise);

    Engine::Sprite* Sprite() const { return sprite_.Get(); }
    void SetSprite(const Ref<Engine::Sprite>& sprite) { Change(sprite_, sprite); }
    /// Shown in place of the sprite while there is one: how a pressed button looks.
    Engine::Sprite* OverrideSprite() const { return overrideSprite_.Get(); }
    void SetOverrideSprite(const Ref<Engine::Sprite>& sprite) { Change(overrideSprite_, sprite); }

    ImageType Type() const { return type_; }
    void SetType(ImageType type) { Change(type_, type); }
    /// 0 to 1.
    float FillAmount() const { return fillAmount_; }
    void SetFillAmount(float amount);
    FillDirection Direction() const { return direction_; }
    void SetDirection(FillDirection direction) { Change(direction_, direction); }
    /// Pixels of the sprite on a canvas unit, for borders and tiles.
    void SetDensity(float density) { Change(density_, density); }
    bool KeepsAspect() const { return keepsAspect_; }
    void SetKeepsAspect(bool keeps) { Change(keepsAspect_, keeps); }

    uint64_t Source() const override;

    static void Fields(auto&& f) {
        f(Extends<Image, Graphic>);
        f(Member<&Image::sprite_>);
        f(Member<&Image::type_>);
        f(Member<&Image::FillAmount>, &Image::SetFillAmount);
        f(Member<&Image::direction_>);
        f(Member<&Image::density_>);
        f(Member<&Image::keepsAspect_>);
    }

private:
    Engine::Sprite* Shown() const { return overrideSprite_ ? overrideSprite_.Get() : sprite_.Get(); }
    void Build(const Canvas& canvas, const Rect& place, GraphicMesh& mesh) override;
    void BuildSliced(const Canvas& canvas, GraphicMesh& mesh, const Rect& place, const Rect& uv, Pixel color) const;
    void BuildTiled(const Canvas& canvas, GraphicMesh& mesh, const Rect& place, const Rect& uv, Pixel color) const;
    void BuildFilled(GraphicMesh& mesh, Rect place, Rect uv, Pixel color) const;

    Ref<Engine::Sprite> sprite_, overrideSprite_;
    ImageType type_ = ImageType::Simple;
    float fillAmount_ = 1;
    FillDirection direction_ = FillDirection::Right;
    float density_ = 1;
    bool keepsAspect_ = false;
};

/// A texture, such as the picture of a camera.
class RawImage final : public Graphic {
public:
    Engine::Texture* Texture() const { return texture_.Get(); }
    void SetTexture(const Ref<Engine::Texture>& texture) { Change(texture_, texture); }
    /// The part of the texture that is shown, in shares of it.
    const Rect& TextureRect() const { return textureRect_; }
    void SetTextureRect(const Rect& rect) { Change(textureRect_, rect); }
    /// The texture has no transparent pixels: what the image covers need not be drawn.
    void SetOpaque(bool opaque) { Change(isOpaque_, opaque); }

    uint64_t Source() const override;

    static void Fields(auto&& f) {
        f(Extends<RawImage, Graphic>);
        f(Member<&RawImage::texture_>);
        f(Member<&RawImage::textureRect_>);
        f(Member<&RawImage::isOpaque_>);
    }

private:
    void Build(const Canvas& canvas, const Rect& place, GraphicMesh& mesh) override;

    Ref<Engine::Texture> texture_;
    Rect textureRect_{0, 0, 1, 1};
    bool isOpaque_ = false;
};

}  // namespace Engine
