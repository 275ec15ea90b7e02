#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/enum.h"
#include "engine/render/sprite.h"
#include "game/core/engine_names.h"
#include "net/common/shop.h"

namespace Vornholt::UI {

class TankPickingViewModel;

ENUM(GenericSelectionCategory, int32_t, None, Supplies, Components);

struct SelectionEntry {
    std::string Id;
    Ref<Engine::Sprite> Icon;
    /// In the player's language.
    std::string Name, DescriptionText;
    /// A component that the player has run out of can be bought and equipped at once.
    int32_t NumInStock = 0;
    /// The tier of a component.
    Common::FilterAttribute FilterAttribute = Common::FilterAttribute::None;
};

/// What the screen `GenericSelectionScreen` is opened with: a list from which the player equips one item.
struct GenericSelection {
    GenericSelectionCategory SelectionCategory{};
    /// A resource id.
    std::string CategoryTitle;
    /// Called each time the screen is shown, and when the stock changes. The selection stays by its id; at first there
    /// is none.
    std::function<std::vector<SelectionEntry>()> MakeEntries;
    /// The first one; `None` shows all entries.
    Common::FilterAttribute FilterAttribute = Common::FilterAttribute::None;

    /// The place that an equipped component takes: a tank, and the item that it is built into.
    std::string TankId, UpgradeId;
    /// An equipped supply becomes its `SelectedSupply`.
    std::weak_ptr<TankPickingViewModel> TankPicking;
};

}  // namespace Vornholt::UI
