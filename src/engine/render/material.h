#pragma once

#include <array>
#include <string>
#include <string_view>

#include "engine/core/asset.h"
#include "engine/core/fields.h"
#include "engine/math/color.h"
#include "engine/math/vector.h"
#include "engine/render/texture.h"

namespace Engine {

/// How a material is drawn. The programs behind these names belong to the device.
struct Shader {
    std::string_view Name;
    int RenderQueue = 2000;  // lower ones are drawn first; from 2500 on by distance, the farthest first

    /// "Lit", "Unlit", "Transparent", "Additive", "Cloaked", "GreyScale"; none for other names.
    static const Shader* Find(std::string_view name);
};

/// What a surface looks like. Every shader knows all properties; by name they are "_Color", "_AlternateColor",
/// "_TintColor", "_UVThreshold", "_MainTex", "_Illum", "_BumpMap", "_DetailTex" and "_AtlasTex". A material without
/// shader has none. Reading a property that it lacks answers the default, writing one does nothing.
struct Material final : Asset {
    enum TextureSlot { MainTex, Illum, BumpMap, DetailTex, AtlasTex, TextureSlots };

    std::string Name;
    const Engine::Shader* Shader = Engine::Shader::Find("Lit");
    int RenderQueue = -1;  // -1: that of the shader
    Engine::Color Color, AlternateColor, TintColor;
    float UVThreshold = 0;
    std::array<Ref<Texture>, TextureSlots> Textures;
    std::array<Vector2, TextureSlots> Offsets;  // in shares of the texture

    int EffectiveRenderQueue() const { return RenderQueue >= 0 || !Shader ? RenderQueue : Shader->RenderQueue; }

    bool HasProperty(std::string_view name) const;
    Engine::Color GetColor(std::string_view name) const;
    void SetColor(std::string_view name, const Engine::Color& color);
    float GetFloat(std::string_view name) const;
    void SetFloat(std::string_view name, float value);
    Ref<Texture> GetTexture(std::string_view name) const;
    void SetTexture(std::string_view name, Ref<Texture> texture);
    Vector2 GetTextureOffset(std::string_view name) const;
    void SetTextureOffset(std::string_view name, Vector2 offset);

    static void Fields(auto&& f) {
        f(Member<&Material::Name>);
        f("Shader", &Material::ShaderName, &Material::SetShaderName);
        f(Member<&Material::RenderQueue>);
        f(Member<&Material::Color>);
        f(Member<&Material::AlternateColor>);
        f(Member<&Material::TintColor>);
        f(Member<&Material::UVThreshold>);
        f("MainTex", &Material::SlotTexture<MainTex>, &Material::SetSlotTexture<MainTex>);
        f("Illum", &Material::SlotTexture<Illum>, &Material::SetSlotTexture<Illum>);
        f("BumpMap", &Material::SlotTexture<BumpMap>, &Material::SetSlotTexture<BumpMap>);
        f("DetailTex", &Material::SlotTexture<DetailTex>, &Material::SetSlotTexture<DetailTex>);
        f("AtlasTex", &Material::SlotTexture<AtlasTex>, &Material::SetSlotTexture<AtlasTex>);
    }

    std::string ShaderName() const { return Shader ? std::string(Shader->Name) : ""; }
    /// Fails for a name that is neither empty nor a shader's.
    void SetShaderName(std::string name);

private:
    template <TextureSlot slot>
    Ref<Texture> SlotTexture() const {
        return Textures[slot];
    }
    template <TextureSlot slot>
    void SetSlotTexture(Ref<Texture> texture) {
        Textures[slot] = std::move(texture);
    }
};

}  // namespace Engine
