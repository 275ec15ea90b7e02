#pragma once

#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/asset_store.h"
#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"

namespace Vornholt::UI {

/// Follows every binding of a layout from the class that its view names as `Model`, looks up every text id, and finds
/// the buttons that make no sound.
class LayoutCheck {
public:
    explicit LayoutCheck(Engine::AssetStore& store) : store_(store) {}

    /// "File.xml:12: what is wrong", for a template or a scene.
    std::set<std::string> MistakesIn(const std::string& id);

private:
    /// The class of a data context; without fields when it is not known.
    struct Model {
        const Engine::FieldTable* Fields = nullptr;
        std::string_view Name;
    };

    static Model ModelOf(const Engine::ValueType& type);
    void CheckObject(const Engine::SceneObject& object, Model inherited, const Model* given);
    void CheckComponent(const Engine::Component& component, Model model);
    void CheckTemplatesOf(const Engine::Component& component, Model model);
    /// Null when the path leads nowhere, which is reported, or through a class that is not known.
    const Engine::ValueType* Resolve(const std::string& attribute, std::string_view path, Model model);

    /// At the first place where the layout, or a file that it uses, has an attribute of that value.
    void Report(std::string_view attribute, const std::string& mistake);
    std::string PlaceOf(const std::string& id, const std::string& quoted, std::set<std::string>& searched) const;

    Engine::AssetStore& store_;
    std::string id_;
    std::set<std::string> mistakes_;
    std::set<std::pair<const Engine::SceneObject*, const Engine::FieldTable*>> visited_;
};

}  // namespace Vornholt::UI
