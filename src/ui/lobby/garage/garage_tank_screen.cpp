/*
 * Builds the list of a tank's designs and stores which one the player has put on. The choice is
 * kept in the cached preferences, one entry per tank. Reward designs share one notification badge
 * per tank, which DesignsOf reads and SelectSkin clears.
 */
#include "ui/lobby/garage/garage_tank_screen.h"

#include "client/context/cached_prefs.h"
#include "client/context/client_context.h"
#include "game/core/loading/cached_resource_loader.h"
#include "game/core/records/tank_equipment.h"
#include "nls/nls_adapter.h"

namespace Vornholt::UI {

using Common::ShopCategory;

static_assert(Engine::Registered<LookEntryViewModel>);

namespace {
std::string RewardDesignBadgeOf(std::string_view tankId) {
    return Engine::Format("Tanks/{0}/Upgrades/RewardDesign", tankId);
}
}  // namespace

LookList DesignsOf(std::string_view tankId) {
    LookList designs;
    const std::string equipped = DesignOf(tankId);
    for (const auto* record : Context().ResourceManager().TankDesigns()) {
        if (!record || !record->Tank || record->Tank->Id != tankId) continue;
        const auto design = std::make_shared<LookEntryViewModel>();
        design->SkinId = record->Id;
        design->Name = NLS::Localize(record->Name);
        design->Description = NLS::Localize(record->Description);
        design->Icon = record->Icon;
        design->Owned = record->IsDefaultSkin || IsOwned(ShopCategory::TankDesigns, record->Id);
        design->Equipped = record->Id == equipped;
        design->UnlockMessage = NLS::Localize(record->UnlockMessage);
        // The badge belongs to the tank, so all its reward designs show the same count.
        if (!record->IsDefaultSkin && IsRewardDesign(*design))
            design->Notifications = Context().NotificationManager.GetNotifications(RewardDesignBadgeOf(tankId));
        // Goes to the front wherever the catalogue has it, since SelectedSkin falls back to the
        // first entry.
        designs.insert(record->IsDefaultSkin ? designs.begin() : designs.end(), design);
    }
    return designs;
}

// Having no shop offer is the whole test, so callers must rule out the default design themselves.
bool IsRewardDesign(const LookEntryViewModel& design) { return !OfferOf(ShopCategory::TankDesigns, design.SkinId); }

void GarageTankScreen::SelectSkin(const std::string& id) {
    // The base must run first, or SelectedSkin below would still be the previous design.
    LookScreen::SelectSkin(id);
    if (SelectedSkin()->Notifications > 0)
        Context().NotificationManager.RemoveNotification(RewardDesignBadgeOf(tankId_));
}

void GarageTankScreen::Equip(const std::string& skinId) {
    auto chosen = CachedPrefs::Lobby::SelectedTankDesignIds();
    // The tank's old entry goes before the new one is added, so that it never has two.
    std::erase_if(chosen, [this](const auto& design) { return design.TankId == tankId_; });
    chosen.push_back({.SkinId = skinId, .TankId = tankId_});
    CachedPrefs::Lobby::SelectedTankDesignIds.Set(std::move(chosen));
    CachedPrefs::Save();
    NotifyViewModelChanged();
}

}  // namespace Vornholt::UI
