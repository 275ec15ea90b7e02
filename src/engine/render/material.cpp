/*
 * Lets materials be read and written by property name, and finds shaders by theirs. Each access
 * looks the name up in one fixed table, which leads to a member or a texture slot, and then checks
 * that the kind fits the call. A miss on the way ends in a default value or in no write, so
 * callers need not ask first.
 */
#include "engine/render/material.h"

#include <algorithm>
#include <stdexcept>
#include <variant>

#include "engine/core/field_table.h"

namespace Engine {

namespace {
static_assert(Registered<Material>);

constexpr Shader shaders[] = {
    {"Lit"}, {"Unlit"}, {"Transparent", 3000}, {"Additive", 3100}, {"Cloaked", 3000}, {"GreyScale", 3000},
};

// Place tells where the value lies and, by the alternative that the variant holds, of which kind
// it is.
struct Property {
    std::string_view Name;
    std::variant<Color Material::*, float Material::*, Material::TextureSlot> Place;
};
constexpr Property properties[] = {
    {"_Color", &Material::Color},         {"_AlternateColor", &Material::AlternateColor},
    {"_TintColor", &Material::TintColor}, {"_UVThreshold", &Material::UVThreshold},
    {"_MainTex", Material::MainTex},      {"_Illum", Material::Illum},
    {"_BumpMap", Material::BumpMap},      {"_DetailTex", Material::DetailTex},
    {"_AtlasTex", Material::AtlasTex},
};

const Property* Find(const Material& material, std::string_view name) {
    if (!material.Shader) return nullptr;
    const auto* found = std::ranges::find(properties, name, &Property::Name);
    return found == std::end(properties) ? nullptr : found;
}

/// Where a property of this kind stands; null when the material lacks it.
template <class Place>
const Place* Find(const Material& material, std::string_view name) {
    // Asking for "_MainTex" as a colour finds the row, but get_if gives null for the other kind,
    // so GetColor answers as if the property were missing.
    const Property* property = Find(material, name);
    return property ? std::get_if<Place>(&property->Place) : nullptr;
}

}  // namespace

// The pointer leads into the fixed table, so it stays valid and nobody frees it. Upper and lower
// case count.
const Shader* Shader::Find(std::string_view name) {
    const auto* found = std::ranges::find(shaders, name, &Shader::Name);
    return found == std::end(shaders) ? nullptr : found;
}

bool Material::HasProperty(std::string_view name) const { return Find(*this, name) != nullptr; }

Color Material::GetColor(std::string_view name) const {
    // *place is the member pointer from the table, and ->* applies it to this material.
    const auto* place = Find<Engine::Color Material::*>(*this, name);
    return place ? this->**place : Engine::Color{};
}

void Material::SetColor(std::string_view name, const Engine::Color& color) {
    if (const auto* place = Find<Engine::Color Material::*>(*this, name)) this->** place = color;
}

float Material::GetFloat(std::string_view name) const {
    const auto* place = Find<float Material::*>(*this, name);
    return place ? this->**place : 0;
}

void Material::SetFloat(std::string_view name, float value) {
    if (const auto* place = Find<float Material::*>(*this, name)) this->** place = value;
}

Ref<Texture> Material::GetTexture(std::string_view name) const {
    const auto* slot = Find<TextureSlot>(*this, name);
    return slot ? Textures[*slot] : nullptr;
}

void Material::SetTexture(std::string_view name, Ref<Texture> texture) {
    if (const auto* slot = Find<TextureSlot>(*this, name)) Textures[*slot] = std::move(texture);
}

Vector2 Material::GetTextureOffset(std::string_view name) const {
    const auto* slot = Find<TextureSlot>(*this, name);
    return slot ? Offsets[*slot] : Vector2{};
}

void Material::SetTextureOffset(std::string_view name, Vector2 offset) {
    if (const auto* slot = Find<TextureSlot>(*this, name)) Offsets[*slot] = offset;
}

void Material::SetShaderName(std::string name) {
    const Engine::Shader* shader = Engine::Shader::Find(name);
    // An empty name passes and leaves the material without shader. An unknown one throws before
    // the assignment, so the old shader stays.
    if (!shader && !name.empty()) throw std::invalid_argument("There is no shader named " + name + ".");
    Shader = shader;
}

}  // namespace Engine
