/*
 * Lists the tanks of the garage and gives each a price and a click command. The list comes from
 * the lobby's tank data and is rebuilt at each read, filtered by role and by whether the player
 * has the tank or can get it, then sorted by level. A click opens the details, the shop or a
 * message, depending on whether the tank is locked and whether it is a reward. Tank data, shop
 * offers and the free roster each cause a refresh when they change.
 */
#include "client/context/client_context.h"
#include "engine/core/log.h"
#include "net/common/tank.h"
#include "net/common/util.h"
#include "protocol/lobby/account_information.h"
#include "protocol/lobby/tanks.h"
#include "ui/lobby/matchmaking/tank_entry_view_model.h"
#include "ui/lobby/screen_helpers.h"
#include "ui/lobby/shop/purchase.h"

namespace Vornholt::UI {

using Common::ShopCategory;
using Common::TankId;

namespace {

const Logger rewardTankLog = Logger::Get("ShowRewardTankMessagePopUpCommand");

// A reward tank needs a line here; without one, a click on it while it is locked logs an error and
// shows no message.
constexpr std::pair<TankId, NLS::StaticString> rewardTankTexts[] = {
    {TankId::Tank004, Strings::TankInventoryRewardTank004PopUpContent},
    {TankId::Tank012, Strings::TankInventoryRewardTank012PopUpContent},
};

/// Says why the shop does not sell it.
void ShowRewardTankMessage(const std::string& tankId) {
    for (const auto& [tank, text] : rewardTankTexts) {
        if (Engine::NameOf(tank) != tankId) continue;
        return ShowPopUp(std::make_shared<RegularMessagePopUpViewModel>(Strings::TankInventoryRewardTankPopUpHeader(),
                                                                        text(), Strings::GenericPopUpPositiveButtonOK(),
                                                                        GenericMessagePopUpViewModel::ClosePopUp));
    }
    rewardTankLog.Error(Engine::Format("Missing StaticStringResource.TankInventoryReward<{0}>PopUpContent", tankId));
}

}  // namespace

/// A tank of the garage, or one that the player can get.
class TankInventoryEntryViewModel final : public TankEntryViewModel {
public:
    using TankEntryViewModel::TankEntryViewModel;

    /// How many things can be done for the tank.
    int32_t Notifications() const { return Context().NotificationManager.GetNotifications("Tanks/" + TankId()); }
    std::string RenameWorldObjectTo() const {
        // Whitespace is dropped, so the name Iron Fox gives IronFoxEntryWorldObject.
        return Common::Extensions::RemoveWhitespace(Name()) + "EntryWorldObject";
    }

    bool ShowPrice() const { return Locked() && !Tank->RewardTank; }
    // Without an offer the price is 0 and the currency is the enum's zero value.
    int32_t PriceValue() const { return Offer() ? Offer()->PriceValue : 0; }
    Common::ShopCurrency PriceCurrency() const { return Offer() ? Offer()->PriceCurrency : Common::ShopCurrency(); }

    /// To its details, to the shop, or to the reason why the shop does not sell it.
    Command ClickCommand() const {
        // Asked first, so that a reward tank which the player already has opens its details and
        // not the message.
        if (!Locked()) return OpenScreen(ScreenId::TankInventoryDetailScreen, TankId());
        if (Tank->RewardTank) return MakeCommand([this] { ShowRewardTankMessage(TankId()); });
        return OpenPurchaseScreenCommand(ShopCategory::Tanks, TankId(),
                                         ScreenTable::Find(ScreenId::TankInventoryDetailScreen, TankId()));
    }

    static void Fields(auto&& f) {
        using Self = TankInventoryEntryViewModel;
        f(Extends<Self, TankEntryViewModel>);
        f(Member<&Self::Notifications>);
        f(Member<&Self::RenameWorldObjectTo>);
        f(Member<&Self::ShowPrice>);
        f(Member<&Self::PriceValue>);
        f(Member<&Self::PriceCurrency>);
        f(Member<&Self::ClickCommand>);
    }

private:
    std::optional<FromLobby::ShopOfferData> Offer() const {
        const auto item = OfferOf(ShopCategory::Tanks, TankId());
        // Copies the offer, so the result does not depend on item, which ends with this method.
        return item ? std::optional(item->Offer) : std::nullopt;
    }
};

/// The garage: the player's tanks, and those that he can get.
class TankInventoryViewModel final : public Screen<ScreenId::TankInventoryScreen> {
public:
    bool ShowTitle() const override { return false; }
    bool ShowChatButton() const override { return false; }

    Role ActiveFilter = Role::None;
    /// The player comes back to the page that he left.
    int32_t PaginationPage = 0;
    /// The highest level first. Empty until the lobby has told of its offers.
    std::vector<std::shared_ptr<TankInventoryEntryViewModel>> Tanks() const;

    static void Fields(auto&& f) {
        f(Extends<TankInventoryViewModel, IScreenViewModel>);
        f(Member<&TankInventoryViewModel::ActiveFilter>);
        f(Member<&TankInventoryViewModel::PaginationPage>);
        f(Member<&TankInventoryViewModel::Tanks>);
    }

private:
    void OnActivate() override { RefreshOn(Data().UserTanks, Data().ShopData, Data().FreeTankRoster); }

    bool IsShown(const TankInventoryEntryViewModel& tank) const {
        // The specification is tested first because both the filter and the next line read it.
        // Role::None lets every role pass.
        if (!tank.Tank || (ActiveFilter != Role::None && tank.Tank->UnitRole != ActiveFilter)) return false;
        // A locked tank that is neither a reward nor on sale is hidden, as the player has no way
        // to get it.
        return !tank.Locked() || tank.Tank->RewardTank || IsTankOnSale(tank.TankId());
    }
};

static_assert(ScreenEntry<TankInventoryViewModel>);
static_assert(Engine::Registered<TankInventoryEntryViewModel>);

std::vector<std::shared_ptr<TankInventoryEntryViewModel>> TankInventoryViewModel::Tanks() const {
    std::vector<std::shared_ptr<TankInventoryEntryViewModel>> shown;
    // Without offers, locked tanks that are for sale would fail IsShown and the garage would come
    // out incomplete, so nothing is listed until they are there.
    if (!Data().UserTanks || !Data().ShopData || Data().ShopData->OfferData.empty()) return shown;
    for (const FromLobby::UserTankData& tank : Data().UserTanks->Tanks) {
        auto entry = std::make_shared<TankInventoryEntryViewModel>(tank.TankId.value_or(""));
        if (IsShown(*entry)) shown.push_back(std::move(entry));
    }
    // Stable, so tanks of one level keep the lobby's order: levels 3, 7, 3 become 7, 3, 3 with the
    // two threes as they came.
    std::ranges::stable_sort(shown, std::greater(), &TankInventoryEntryViewModel::Level);
    return shown;
}

}  // namespace Vornholt::UI
