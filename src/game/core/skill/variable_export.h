#pragma once

#include <string>
#include <vector>

#include "engine/core/asset.h"
#include "engine/core/fields.h"
#include "game/core/engine_names.h"

namespace Vornholt::Game::Core {

/// Numbers of a skill under the names by which its description texts ask for them.
struct VariableExportSpecification final : Asset {
    struct VariableExportItem {
        std::string Id;

        virtual ~VariableExportItem() = default;
        static void Fields(auto&& f) { f(Member<&VariableExportItem::Id>); }
    };

    struct FloatVariableExportItem final : VariableExportItem {
        float Value = 0;

        static void Fields(auto&& f) {
            f(Engine::Extends<FloatVariableExportItem, VariableExportItem>);
            f(Member<&FloatVariableExportItem::Value>);
        }
    };

    /// One number for each level.
    struct FloatArrayVariableExportItem final : VariableExportItem {
        std::vector<float> Value;

        static void Fields(auto&& f) {
            f(Engine::Extends<FloatArrayVariableExportItem, VariableExportItem>);
            f(Member<&FloatArrayVariableExportItem::Value>);
        }
    };

    /// All that a modifier tells in its own description.
    struct ModifierExportItem final : VariableExportItem {
        std::string ModifierId;

        static void Fields(auto&& f) {
            f(Engine::Extends<ModifierExportItem, VariableExportItem>);
            f(Member<&ModifierExportItem::ModifierId>);
        }
    };

    std::vector<FloatVariableExportItem> SerializedFloatItems;
    std::vector<FloatArrayVariableExportItem> SerializedFloatArrayItems;
    std::vector<ModifierExportItem> SerializedModifierItems;

    /// All of them, in the order of the three lists.
    const std::vector<const VariableExportItem*>& Items() const { return items_; }
    /// Null when there is none.
    const VariableExportItem* Find(std::string_view id) const;

    /// Fails for an item without an id, and when two have the same.
    void OnLoaded() override;

    static void Fields(auto&& f) {
        f(Member<&VariableExportSpecification::SerializedFloatItems>);
        f(Member<&VariableExportSpecification::SerializedFloatArrayItems>);
        f(Member<&VariableExportSpecification::SerializedModifierItems>);
    }

private:
    std::vector<const VariableExportItem*> items_;
};

}  // namespace Vornholt::Game::Core
