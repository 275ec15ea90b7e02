#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/enum.h"
#include "engine/render/sprite.h"
#include "game/core/engine_names.h"

namespace Vornholt::UI {

class TankPickingViewModel;

ENUM(GenericSelectionCategory, int32_t, None, Supplies, Components);

struct SelectionEntry {
    std::string Id;
    Ref<Engine::Sprite> Icon;
    /// In the player's language.
    std::string Name, DescriptionText;
    int32_t NumInStock = 0;
};

/// What the screen `GenericSelectionScreen` is opened with: a list from which the player equips one item. At first
/// none is selected.
struct GenericSelection {
    GenericSelectionCategory SelectionCategory{};
    /// A resource id.
    std::string CategoryTitle;
    std::vector<SelectionEntry> Entries;
    /// An equipped supply becomes its `SelectedSupply`.
    std::weak_ptr<TankPickingViewModel> TankPicking;
    /// Leaves the screen without equipping anything.
    std::function<void()> CloseButtonPressed;
};

}  // namespace Vornholt::UI
