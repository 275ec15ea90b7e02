// The supply that the tank picking screen sends into the match.

#include "client/context/cached_prefs.h"
#include "client/context/client_context.h"
#include "game/core/loading/cached_resource_loader.h"
#include "game/core/loading/shared_resources.h"
#include "game/core/skill/skill_specification.h"
#include "nls/nls_string_resource.h"
#include "protocol/lobby/acquisitions.h"
#include "ui/lobby/generic_selection.h"
#include "ui/lobby/matchmaking/tank_picking_view_model.h"
#include "ui/lobby/screen_helpers.h"

namespace Vornholt::UI {

using FromLobby::SupplyData;

namespace {

// Filters a copy, so the client's own list stays whole. Supplies without an id are dropped too,
// which lets the callers dereference SupplyId without a check.
std::vector<SupplyData> SuppliesInStock() {
    std::vector<SupplyData> supplies = Data().UserAcquisitionClientData->Supplys;
    std::erase_if(supplies, [](const SupplyData& supply) { return supply.Stock <= 0 || !supply.SupplyId; });
    return supplies;
}

/// Null for a supply that this client does not know.
const Game::Core::SupplySpecification* RecordOf(const SupplyData& supply) {
    // The id is looked up among the shared ids first, so the resource manager is asked only for
    // supplies that are listed there. The supply must have an id.
    if (!std::ranges::count(Context().SharedResources()->SupplyIds, *supply.SupplyId)) return nullptr;
    return Context().ResourceManager().GetSupplySpecification(*supply.SupplyId);
}

/// By name.
std::vector<SelectionEntry> SupplyEntries() {
    std::vector<SelectionEntry> entries;
    for (const SupplyData& supply : SuppliesInStock()) {
        const auto* record = RecordOf(supply);
        if (!record) continue;
        entries.push_back({*supply.SupplyId, record->SquareIcon, NLS::Localize(record->Name),
                           record->DescriptionString(), supply.Stock});
    }
    // Names are compared after localisation, so the order depends on the player's language.
    // Supplies of the same name keep their order in the stock.
    std::ranges::stable_sort(entries,
                             [](const auto& a, const auto& b) { return Engine::CompareLocal(a.Name, b.Name) < 0; });
    return entries;
}

}  // namespace

// Keeps a choice that is already made. Otherwise it takes the most recent supply if that is in
// stock, else the first one: with A at 0, B at 3 and C at 5, and A the most recent, A has been
// filtered out and B is chosen. If the client does not know the supply, the choice stays null and
// the next activation tries again.
void TankPickingViewModel::UpdateSupply() {
    const std::vector<SupplyData> supplies = SuppliesInStock();
    if (SelectedSupply || supplies.empty()) return;
    const auto recent =
        std::ranges::find(supplies, CachedPrefs::Lobby::MostRecentSelectedSupply(), &SupplyData::SupplyId);
    SelectedSupply = RecordOf(recent != supplies.end() ? *recent : supplies.front());
}

Ref<Sprite> TankPickingViewModel::SelectedSupplySprite() const {
    return SelectedSupply ? SelectedSupply->Icon : Ref<Sprite>();
}

// Hands over the function and not its result, so the entries are built when the selection screen
// calls it. The screen also gets this view model.
Command TankPickingViewModel::ChangeSupply() {
    return OpenScreen(UI::ScreenId::GenericSelectionScreen,
                      GenericSelection{.SelectionCategory = GenericSelectionCategory::Supplies,
                                       .CategoryTitle = Strings::GenericSelectionTitleSupply.ResourceId(),
                                       .MakeEntries = SupplyEntries,
                                       .TankPicking = Shared(this)});
}

}  // namespace Vornholt::UI
