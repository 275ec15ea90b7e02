#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/component.h"
#include "engine/core/fields.h"
#include "engine/math/color.h"
#include "game/core/engine_names.h"

namespace Engine {
struct Material;
class Renderer;
class Texture;
}  // namespace Engine

namespace Vornholt::Game::Core {

/// Colours a unit, cloaks it and dresses it in a design, whatever its model is made of.
class UnitMaterialManager final : public Component {
public:
    using Material = Engine::Material;

    UnitMaterialManager();
    ~UnitMaterialManager() override;

    // Managed are these ones alone, or all but the ignored ones.
    bool UseFixedRendererList = false;
    std::vector<Ref<Engine::Renderer>> FixedRenderers;
    std::vector<Ref<Engine::Renderer>> IgnoredRenderers;
    bool UseTexturesFromAssetBundles = true;
    bool IgnoreMaterialChanges = false;

    /// Neither while the materials are exchanged.
    void AddRenderer(const std::vector<Ref<Engine::Renderer>>& renderers);
    void RemoveRenderer(const std::vector<Ref<Engine::Renderer>>& renderers);

    /// What is given changes, the rest stays.
    struct Changes {
        std::string ShaderName;
        std::optional<Color> MainColor;
        Ref<Engine::Texture> MainTexture;
        /// One more colour, by its property's name: given as a whole, or in parts from 0 to 1.
        std::string CustomProperty;
        std::optional<Color> CustomColor;
        std::optional<float> Hue, Saturation, Value;
    };
    void ChangeMaterials(const Changes& changes);
    /// For every renderer whose material bears the old one's name.
    void ReplaceMaterial(const Material& original, const Material& replacement);
    /// One material for all, until the originals come back.
    void ExchangeMaterials(const Ref<Material>& material);
    void RestoreOriginalMaterials();

    void OnWake() override;
    void OnStart() override;

    static void Fields(auto&& f) {
        f(Member<&UnitMaterialManager::UseFixedRendererList>);
        f(Member<&UnitMaterialManager::FixedRenderers>);
        f(Member<&UnitMaterialManager::IgnoredRenderers>);
        f(Member<&UnitMaterialManager::UseTexturesFromAssetBundles>);
        f(Member<&UnitMaterialManager::IgnoreMaterialChanges>);
    }

private:
    std::vector<Ref<Engine::Renderer>> renderers_;
    std::vector<Ref<Material>> savedMaterials_;            // by renderer, while `ExchangeMaterials` holds
    std::vector<std::unique_ptr<Material>> replacements_;  // copies that belong to this model
};

}  // namespace Vornholt::Game::Core
