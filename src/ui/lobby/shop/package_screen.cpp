// The short list of what costs Brask Points and is no thing: packages of Battle Points, and premium time.

#include <algorithm>

#include "ui/lobby/screen_helpers.h"
#include "ui/lobby/shop/purchase.h"
#include "ui/lobby/shop/shop_entry_view_model.h"

namespace Vornholt::UI {

using Common::ShopCategory;

// One screen class serves both lists; the kind given at construction decides the title and what is
// listed.
class GenericPurchaseScreenViewModel final : public Screen<ScreenId::GenericPurchaseScreen> {
public:
    explicit GenericPurchaseScreenViewModel(ShopCategory kind) : kind_(kind) {}

    // Only a kind with a PackagesTitle can be shown here.
    std::string Title() const override { return Engine::Require(KindOf(kind_).PackagesTitle)(); }
    bool ShowChatButton() const override { return false; }

    static void Fields(auto&& f) { f(Extends<GenericPurchaseScreenViewModel, IScreenViewModel>); }

private:
    void OnActivate() override {
        // New shop data can add or remove packages, so the list is built again. The acquisition
        // data only calls for a refresh of what is listed.
        WhileActive(Data().ShopData, [this] { ListPackages(); });
        RefreshOn(Data().UserAcquisitionClientData);
        ListPackages();
    }

    void ListPackages() {
        // The list is always built from nothing; without this, each update would append the
        // packages once more.
        Entries.clear();
        for (ShopItem& item : ItemsOnSale(kind_))
            Entries.push_back(std::make_shared<ShopEntryViewModel>(std::move(item)));
        // Cheapest first. Equal prices keep the shop's order: 500, 200, 500 becomes 200, then the
        // first 500, then the second. The cast holds because this method fills the list with that
        // type only.
        std::ranges::stable_sort(
            Entries, {}, [](const auto& entry) { return dynamic_cast<ShopEntryViewModel&>(*entry).PriceValue(); });
        NotifyViewModelChanged();
    }

    const ShopCategory kind_;
};

static_assert(ScreenEntry<GenericPurchaseScreenViewModel, ShopCategory>);

namespace {

Command OpenPackages(ShopCategory kind) {
    const Command open = OpenScreen(ScreenId::GenericPurchaseScreen, kind);
    return std::make_shared<GenericCommand>([open] { open->Execute(); },
                                            [open, kind] {
                                                // Asked anew each time, as the shop's data can
                                                // change. Both kinds share one screen id, so while
                                                // the Battle Points packages are stacked, the
                                                // premium list cannot be opened either.
                                                return open->CanExecute() && !ItemsOnSale(kind).empty() &&
                                                       !Screens().IsScreenOnStack([](const IScreenViewModel& screen) {
                                                           return screen.ScreenId() == ScreenId::GenericPurchaseScreen;
                                                       });
                                            });
}

}  // namespace

Command OpenBattlePointsPurchaseScreenCommand() { return OpenPackages(ShopCategory::BattlePoints); }
Command OpenPremiumPurchaseScreenCommand() { return OpenPackages(ShopCategory::Premium); }

}  // namespace Vornholt::UI
