// The screens on which a thing is looked at and bought: a large one in the hangar for tanks, designs and drones, and a
// small one for what has only a picture.

#include <algorithm>

#include "nls/nls_adapter.h"
#include "protocol/lobby/tanks.h"
#include "ui/lobby/matchmaking/tank_info_screen.h"
#include "ui/lobby/screen_helpers.h"
#include "ui/lobby/shop/purchase.h"
#include "ui/lobby/shop_entry_description.h"

namespace Vornholt::UI {

using Common::ShopCategory;

/// What both tell of a thing on sale. While the player looks, they follow the lobby's prices.
template <ScreenId id, class Base = IScreenViewModel>
class PurchaseScreen : public Screen<id, Base> {
public:
    // `afterwards` is only kept here and handed on to each purchase command.
    PurchaseScreen(ShopItem item, ScreenTable::Maker afterwards)
        : item_(std::move(item)), afterwards_(std::move(afterwards)) {}

    std::string Title() const override { return item_.Kind().PurchaseTitle(item_); }
    bool ShowChatButton() const override { return false; }

    int32_t PriceValue() const { return item_.Offer.PriceValue; }
    Common::ShopCurrency PriceCurrency() const { return item_.Offer.PriceCurrency; }
    // Made anew at each call, with a copy of the item as it is now. A command fetched earlier
    // keeps the old price, so a view has to fetch it again after a notification.
    Command PurchaseCommand() const { return std::make_shared<PurchaseOfferCommand>(item_, afterwards_); }
    // Qualified, because this member hides the free function of the same name.
    bool IsOwned() const { return UI::IsOwned(item_.Offer.ShopCategory, item_.Id()); }
    /// Empty while the player can pay.
    std::string BalanceText() const {
        // Ownership comes first: who has the thing already is not told that he lacks the points
        // for it.
        if (IsOwned() || CanAfford(PriceValue(), PriceCurrency())) return {};
        return PriceCurrency() == Common::ShopCurrency::BattlePoints ? Strings::FailureInsufficientBattlePoints()
                                                                     : Strings::FailureInsufficientBraskPoints();
    }

    static void Fields(auto&& f) {
        using Self = PurchaseScreen;
        f(Extends<Self, Base>);
        f(Member<&Self::PriceValue>);
        f(Member<&Self::PriceCurrency>);
        f(Member<&Self::PurchaseCommand>);
        f(Member<&Self::IsOwned>);
        f(Member<&Self::BalanceText>);
    }

protected:
    const ShopItem& Item() const { return item_; }

private:
    void OnActivate() override {
        // Shop data and the free roster can change the offer or lock the item, so they go through
        // FollowOffer(). The player's tanks and acquisition data only change what is computed at
        // each call, and a refresh is enough.
        this->WhileActive(Data().ShopData, [this] { FollowOffer(); });
        this->WhileActive(Data().FreeTankRoster, [this] { FollowOffer(); });
        this->RefreshOn(Data().UserTanks, Data().UserAcquisitionClientData);
        // Catches up with what changed before the activation, also when the player returns from a
        // screen above this one.
        FollowOffer();
    }

    /// Its price, and whether the player can still use it.
    void FollowOffer() {
        // This can happen during the activation itself. SwitchToScreen() has stacked the screen by
        // then, so it is this one that Back() removes.
        if (IsLocked(item_)) return Screens().Back();
        const auto offers = Records().GetShopOffers(item_.Offer.ShopCategory);
        // Looked up by the id of the shop entry. If its price falls from 500 to 400, the screen
        // shows 400 and the next command buys at 400. If the entry is gone from the shop, the last
        // known offer stays.
        const auto now = std::ranges::find(offers, item_.Offer.ShopEntryId, &FromLobby::ShopOfferData::ShopEntryId);
        if (now != offers.end()) item_.Offer = *now;
        this->NotifyViewModelChanged();
    }

    ShopItem item_;
    const ScreenTable::Maker afterwards_;
};

class PurchaseConfirmationScreenViewModel final : public PurchaseScreen<ScreenId::PurchaseConfirmationScreen> {
public:
    using PurchaseScreen::PurchaseScreen;

    Ref<Sprite> PurchasedProductImage() const { return Item().Entry->Image; }
    std::string DescriptionText() const {
        const auto texts = Item().Texts();
        const std::string description = ShopEntryDescription(texts.Title, texts.DescriptionText);
        // The note of the kind follows after an empty line; without a note nothing is appended, so
        // no blank space is left at the end.
        const std::string note = Item().Kind().Note();
        return note.empty() ? description : description + "\n\n" + note;
    }
    // A single piece counts as a bundle as well; only an item with 0 pieces does not. A size of 25
    // is shown as "25×", one of 1 as "1×".
    bool IsBundle() const { return BundleSize() > 0; }
    int32_t BundleSize() const { return Item().Pieces(); }
    std::string BundleSizeFormat() const { return std::to_string(BundleSize()) + "×"; }

    static void Fields(auto&& f) {
        using Self = PurchaseConfirmationScreenViewModel;
        f(Extends<Self, PurchaseScreen>);
        f(Member<&Self::PurchasedProductImage>);
        f(Member<&Self::DescriptionText>);
        f(Member<&Self::IsBundle>);
        f(Member<&Self::BundleSize>);
        f(Member<&Self::BundleSizeFormat>);
    }
};

class PurchaseTankScreenViewModel final : public PurchaseScreen<ScreenId::PurchaseTankScreen, TankInfoScreen> {
public:
    PurchaseTankScreenViewModel(ShopItem item, ScreenTable::Maker afterwards)
        : PurchaseScreen(std::move(item), std::move(afterwards)) {
        // For a design or drone tank_ stays null, and this alone decides between the description
        // of abilities and the purchase warning.
        if (Item().Offer.ShopCategory != ShopCategory::Tanks) return;
        tank_ = std::make_shared<TankEntryViewModel>();
        tank_->Tank = Records().GetTankSpecification(Item().Id());
        // A tank that the player has is shown with his own level and skills; for another the
        // defaults of the entry stay.
        if (const auto* own = Data().FindUserTankData(Item().Id())) {
            tank_->Level = own->TankLevel;
            tank_->SkillLevels = own->AbilityLevels;
        }
    }

    /// For a tank its default design.
    std::string TankDesignId() const { return Model().TankDesignId; }
    std::string DroneId() const { return Model().DroneId; }
    // In capitals by the rules of the local language, unlike the tank's name below.
    std::string Name() const { return Engine::ToUpperLocal(Item().Texts().Title); }
    /// The tank that a design is for.
    std::string TankName() const {
        // From the design to its tank, from there to the id of the tank's name, and then to the
        // text in the player's language.
        return NLS::Localize(Records().GetTankNameId(Records().GetTankForSkin(TankDesignId())));
    }
    std::string DescriptionText() const { return Item().Texts().DescriptionText; }
    /// What the tank can do. A design or drone only looks different.
    bool ShowAbout() const { return tank_ != nullptr; }
    bool ShowPurchaseWarning() const { return !ShowAbout(); }
    std::shared_ptr<TankEntryViewModel> SelectedTank() const override { return tank_; }

    static void Fields(auto&& f) {
        using Self = PurchaseTankScreenViewModel;
        f(Extends<Self, PurchaseScreen>);
        f(Member<&Self::TankDesignId>);
        f(Member<&Self::DroneId>);
        f(Member<&Self::Name>);
        f(Member<&Self::TankName>);
        f(Member<&Self::DescriptionText>);
        f(Member<&Self::ShowAbout>);
        f(Member<&Self::ShowPurchaseWarning>);
    }

private:
    // Only kinds with a Model can be on this screen; OpenPurchaseScreenCommand sends the others to
    // the small one. The model is looked up at each call and not kept.
    HangarModel Model() const { return Engine::Require(Item().Kind().Model)(Item().Id()); }

    std::shared_ptr<TankEntryViewModel> tank_;
};

// The argument types match what OpenScreen passes below; a change to the constructors has to be
// made there, too.
static_assert(ScreenEntry<PurchaseConfirmationScreenViewModel, ShopItem, ScreenTable::Maker>);
static_assert(ScreenEntry<PurchaseTankScreenViewModel, ShopItem, ScreenTable::Maker>);

Command OpenPurchaseScreenCommand(const ShopItem& item, ScreenTable::Maker afterwards) {
    // Whether the kind has a model for the hangar decides between the two screens, not the
    // category itself.
    return OpenScreen(item.Kind().Model ? ScreenId::PurchaseTankScreen : ScreenId::PurchaseConfirmationScreen, item,
                      std::move(afterwards));
}

Command OpenPurchaseScreenCommand(ShopCategory kind, std::string_view id, ScreenTable::Maker afterwards) {
    // Decided when the command is made, not when it executes. The command keeps its copy of the
    // item; if that is locked by the time the screen opens, FollowOffer() leaves the screen at
    // once.
    const auto item = OfferOf(kind, id);
    if (!item || IsLocked(*item)) return std::make_shared<NotAvailableCommand>();
    return OpenPurchaseScreenCommand(*item, std::move(afterwards));
}

}  // namespace Vornholt::UI
