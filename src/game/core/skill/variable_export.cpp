/*
 * Builds one index over the three lists of exported variables once they are loaded, and searches
 * it from front to back for an id. Until OnLoaded has run, Find returns null for every id.
 */
#include "game/core/skill/variable_export.h"

#include <algorithm>
#include <stdexcept>

#include "engine/core/field_table.h"

namespace Vornholt::Game::Core {

namespace {
static_assert(Engine::Registered<VariableExportSpecification>);
}

const VariableExportSpecification::VariableExportItem* VariableExportSpecification::Find(std::string_view id) const {
    const auto found = std::ranges::find(items_, id, [](const auto* item) { return std::string_view(item->Id); });
    return found == items_.end() ? nullptr : *found;
}

void VariableExportSpecification::OnLoaded() {
    items_.clear();
    const auto add = [this](const auto& items) {
        for (const VariableExportItem& item : items) {
            if (item.Id.empty()) throw std::invalid_argument("an exported variable needs an id");
            // Find sees what the earlier lists added, so ids are unique across all three.
            if (Find(item.Id)) throw std::invalid_argument("\"" + item.Id + "\" is exported twice");
            // Points into the list itself, which must not grow or be replaced afterwards without
            // another OnLoaded.
            items_.push_back(&item);
        }
    };
    add(SerializedFloatItems);
    add(SerializedFloatArrayItems);
    add(SerializedModifierItems);
}

}  // namespace Vornholt::Game::Core
