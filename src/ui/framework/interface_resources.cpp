/*
 * Finds the assets of the interface: layouts by path, and sprites held by resource objects.
 * Instance loads such an object under the name of its type and keeps it while caching is on. Its
 * getters then pick a sprite by status, currency, key or game mode; the last three answer null for
 * a value they do not know.
 */
#include "ui/framework/interface_resources.h"

#include "client/context/highlight_manager.h"
#include "client/context/navigation.h"
#include "engine/bundles/bundle.h"
#include "engine/core/field_table.h"
#include "engine/core/require.h"
#include "engine/core/scene_object.h"
#include "engine/render/material.h"

namespace Vornholt::UI {

using Engine::Sprite;

namespace {

static_assert(
    Engine::Registered<UserInterfaceResources, MetaGameInterfaceResources, BadgeInterfaceResources, ShopEntryDataTank,
                       ShopEntryDataTankDesign, ShopEntryDataDrone, ShopEntryDataSupply, ShopEntryDataModule,
                       ShopEntryDataComponent, ShopEntryDataPremium, ShopEntryDataBattlePoints>);

const SceneObject* LayoutIn(std::string_view folder, std::string_view name) {
    // The folder brings its own slash: Screens/ and a name give UserInterface/Screens/ followed by
    // the name.
    return Engine::Resources::Load<SceneObject>(std::string("UserInterface/").append(folder).append(name));
}

}  // namespace

template <class Self>
Ref<const Self> InterfaceAsset<Self>::Instance() {
    if (cached_) return cached_;
    // The type's name is also the asset's name, so renaming one means renaming the other.
    const std::string name(Engine::TypeOf<Self>().Name);
    // ClientResources takes the bare name; Engine::Resources needs the folder in front.
    const Ref<const Self> loaded =
        ClientResources ? ClientResources->Load<Self>(name) : Engine::Resources::Load<Self>("UserInterface/" + name);
    // A load that gave null is tried again at the next call, since a null cached_ counts as empty.
    if (cacheEnabled_) cached_ = loaded;
    return loaded;
}

template <class Self>
void InterfaceAsset<Self>::SetCacheEnabled(bool enabled) {
    cacheEnabled_ = enabled;
    if (!enabled) cached_ = nullptr;
}

// The template bodies are in this source file, so another asset type needs its own line here to
// link.
template struct InterfaceAsset<UserInterfaceResources>;
template struct InterfaceAsset<MetaGameInterfaceResources>;
template struct InterfaceAsset<BadgeInterfaceResources>;

const SceneObject* MetaGameInterfaceResources::TemplateOf(ScreenId id) const {
    return LayoutIn("Screens/", Engine::NameOf(id));
}

const SceneObject* MetaGameInterfaceResources::TemplateOf(PopUpId id) const {
    return LayoutIn("PopUps/", Engine::NameOf(id));
}

const SceneObject* MetaGameInterfaceResources::TemplateOf(HighlightId id) const {
    return LayoutIn("Highlights/", Engine::NameOf(id));
}

Ref<Sprite> MetaGameInterfaceResources::GetFriendStatusIcon(Common::UserOnlineStatus onlineStatus,
                                                            bool isInQueueOrMatch) const {
    const bool isOffline = onlineStatus == Common::UserOnlineStatus::Offline;
    // Offline wins and gives 0 even with isInQueueOrMatch set; otherwise queue or match gives 2,
    // and the rest 1. The icons must be stored in this order.
    return Engine::At(friendStatusIcons, isOffline ? 0 : isInQueueOrMatch ? 2 : 1);
}

Ref<Sprite> MetaGameInterfaceResources::GetCurrencyImage(Common::ShopCurrency currency) const {
    if (currency == Common::ShopCurrency::BattlePoints) return battlePointsIconSprite;
    return currency == Common::ShopCurrency::BraskPoints ? braskPointsIconSprite : nullptr;
}

Ref<Sprite> MetaGameInterfaceResources::GetNewsIcon(std::string_view iconKey) const {
    // If two entries have the same key, the first is taken.
    const auto found = std::ranges::find(NewsIcons, iconKey, &NewsIcon::iconKey);
    return found == NewsIcons.end() ? nullptr : found->icon;
}

Ref<Sprite> MetaGameInterfaceResources::GetGameModeIcon(Common::GameMode gameMode) const {
    using enum Common::GameMode;
    using Icons = Game::Client::GameModeIconSettings;
    // Pairs a mode with a member of GameModeIcons, not with a sprite, so the table can be
    // constexpr. A mode without a row here gets null.
    constexpr std::pair<Common::GameMode, Ref<Sprite> Icons::*> icons[] = {
        {Tutorial1, &Icons::Tutorial1Icon}, {Tutorial2, &Icons::Tutorial2Icon}, {Tutorial3, &Icons::Tutorial3Icon},
        {Solo, &Icons::SoloIcon},           {Coop, &Icons::CoopIcon},           {RankedPvp, &Icons::RankedPvPIcon},
        {NormalPvp, &Icons::NormalPvPIcon}, {Custom, &Icons::CustomIcon},       {Events, &Icons::EventsIcon},
        {Simulated, &Icons::SimulatedIcon},
    };
    for (const auto& [mode, icon] : icons) {
        if (mode == gameMode) return GameModeIcons.*icon;
    }
    return nullptr;
}

}  // namespace Vornholt::UI
