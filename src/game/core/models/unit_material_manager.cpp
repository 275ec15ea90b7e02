/*
 * Keeps a list of a unit's renderers and changes their materials: in place, by replacing those
 * with a certain name, or by exchanging all of them for one until they are restored. The list is
 * built on waking, and the material methods walk it. An exchange remembers the old materials by
 * their position in that list.
 */
#include "game/core/models/unit_material_manager.h"

#include <algorithm>

#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/render/renderer.h"
#include "game/core/loading/common_context.h"

namespace Vornholt::Game::Core {

namespace {

static_assert(Engine::Registered<UnitMaterialManager>);

bool UseBundleTextures(Engine::Material& material) {
    return CommonContext::Current().ReplaceTextures(material,
                                                    {"_MainTex", "_Illum", "_BumpMap", "_DetailTex", "_AtlasTex"});
}

const std::string& NameOf(const Engine::Material& material) {
    return material.Name.empty() ? material.AssetName : material.Name;
}

void ChangeCustomColor(Engine::Material& material, const UnitMaterialManager::Changes& changes) {
    if (changes.CustomProperty.empty() || !material.HasProperty(changes.CustomProperty)) return;
    if (changes.CustomColor) material.SetColor(changes.CustomProperty, *changes.CustomColor);
    if (!changes.Hue && !changes.Saturation && !changes.Value) return;
    float hue, saturation, value;
    // The parts apply to the colour as it stands after a whole one was set. A red CustomColor (hue
    // 0, saturation 1, value 1) with Saturation 0.5 keeps hue and value and ends as (1, 0.5, 0.5).
    material.GetColor(changes.CustomProperty).ToHsv(hue, saturation, value);
    material.SetColor(changes.CustomProperty,
                      Color::FromHsv(changes.Hue.value_or(hue), changes.Saturation.value_or(saturation),
                                     changes.Value.value_or(value)));
}

}  // namespace

UnitMaterialManager::UnitMaterialManager() = default;
// Defined here because destroying the vector of unique_ptr<Material> needs the complete type,
// which the header only declares.
UnitMaterialManager::~UnitMaterialManager() = default;

void UnitMaterialManager::OnWake() {
    const auto all = Object()->GetComponentsInChildren<Engine::Renderer>(Engine::Include::Inactive);
    if (UseFixedRendererList) {
        renderers_ = FixedRenderers;
    } else {
        std::ranges::copy_if(all, std::back_inserter(renderers_), [this](Engine::Renderer* renderer) {
            return std::ranges::find(IgnoredRenderers, Ref<Engine::Renderer>(renderer)) == IgnoredRenderers.end();
        });
    }
    if (!UseTexturesFromAssetBundles || !CommonContext::Current().HasAssetBundles()) return;
    // This goes through all renderers found below the object, so the ignored ones get bundle
    // textures too, though later material changes pass them by.
    for (Engine::Renderer* renderer : all) {
        for (const auto& material : renderer->OwnMaterials()) {
            if (material) UseBundleTextures(*material);
        }
    }
}

void UnitMaterialManager::OnStart() {
    if (SceneObject* shadow = Object()->FindChild("BlobShadowProjector")) shadow->SetActive(false);
}

void UnitMaterialManager::AddRenderer(const std::vector<Ref<Engine::Renderer>>& renderers) {
    renderers_.insert(renderers_.end(), renderers.begin(), renderers.end());
}

void UnitMaterialManager::RemoveRenderer(const std::vector<Ref<Engine::Renderer>>& renderers) {
    std::erase_if(renderers_, [&](const auto& renderer) { return std::ranges::count(renderers, renderer) > 0; });
}

void UnitMaterialManager::ChangeMaterials(const Changes& changes) {
    if (IgnoreMaterialChanges) return;
    for (const auto& renderer : renderers_) {
        const Ref<Material> material = renderer ? renderer->OwnMaterial() : nullptr;
        if (!material) continue;
        if (!changes.ShaderName.empty()) material->SetShaderName(changes.ShaderName);
        if (changes.MainColor) material->Color = *changes.MainColor;
        if (changes.MainTexture) {
            material->SetTexture("_MainTex", changes.MainTexture);
            CommonContext::Current().ReplaceTextures(*material, {"_MainTex"});
        }
        ChangeCustomColor(*material, changes);
    }
}

void UnitMaterialManager::ReplaceMaterial(const Material& original, const Material& replacement) {
    // The renderers get the address of this copy. Held by unique_ptr, it stays in place when the
    // vector grows, and it must not be dropped while a renderer still uses it.
    Material& copy = *replacements_.emplace_back(std::make_unique<Material>(replacement));
    UseBundleTextures(copy);
    for (const auto& renderer : renderers_) {
        const Ref<Material> present = renderer ? renderer->SharedMaterial() : nullptr;
        // Part of the name is enough: a present "Hull_01 (Instance)" matches an original
        // "Hull_01".
        if (present && NameOf(*present).find(NameOf(original)) != std::string::npos) renderer->SetMaterial(&copy);
    }
}

void UnitMaterialManager::ExchangeMaterials(const Ref<Material>& material) {
    if (material) UseBundleTextures(*material);
    const bool isFirst = savedMaterials_.empty();
    for (const auto& renderer : renderers_) {
        // The null entries keep savedMaterials_[i] in step with renderers_[i]. A second exchange
        // finds the list filled and leaves it alone, so that restoring brings back the originals
        // and not the material of the first exchange.
        if (isFirst) savedMaterials_.push_back(renderer ? renderer->SharedMaterial() : nullptr);
        if (renderer) renderer->SetMaterial(material);
    }
}

void UnitMaterialManager::RestoreOriginalMaterials() {
    for (size_t i = 0; i < savedMaterials_.size(); ++i) {
        if (renderers_[i]) renderers_[i]->SetMaterial(savedMaterials_[i]);
    }
    savedMaterials_.clear();
}

}  // namespace Vornholt::Game::Core
