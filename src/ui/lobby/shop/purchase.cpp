/*
 * Takes a purchase from the tap on the button to the message about its result.
 * PurchaseOfferCommand checks the offer and the balance, asks the player where the kind of item
 * wants it, and hands the offer to that kind's Buy. The lobby's answer closes the waiting pop-up,
 * and ShowPurchaseResult then tells of success or failure and may lead on to another screen. Paid
 * changes of a tank do not use the command: for them CheckBalance serves before the request and
 * AnswerPaidChange after the answer.
 */
#include "ui/lobby/shop/purchase.h"

#include "client/context/audio_controller.h"
#include "client/context/client_context.h"
#include "client/context/lobby_shell.h"
#include "net/common/global_statics.h"
#include "nls/english_names.h"
#include "ui/lobby/screen_helpers.h"

namespace Vornholt::UI {

using Common::PurchaseResult;
using Common::ShopCurrency;
using FromLobby::PaidChangeResult;
using FromLobby::ShopOfferData;

namespace {

/// A result that this client does not know is an internal error to it.
template <class Result, size_t count>
NLS::StaticString ReasonOf(Result result, const std::pair<Result, NLS::StaticString> (&reasons)[count]) {
    for (const auto& [known, text] : reasons)
        if (known == result) return text;
    return Strings::InternalErrorText;
}

// Success and ConfirmationRequired are not listed, because AnswerPaidChange handles them before it
// looks here.
constexpr std::pair<PaidChangeResult, NLS::StaticString> paidChangeFailures[] = {
    {PaidChangeResult::InsufficientBattlePoints, Strings::FailureInsufficientBattlePoints},
    {PaidChangeResult::ServiceNotAvailable, Strings::FailureServiceNotAvailable},
};

constexpr std::pair<PurchaseResult, NLS::StaticString> purchaseFailures[] = {
    {PurchaseResult::InvalidPrice, Strings::FailureInvalidPriceText},
    {PurchaseResult::InsufficientBalance, Strings::FailureInsufficientFundsText},
};

/// The purchase screen may have been left with the back key.
void GoOnTo(std::shared_ptr<IScreenViewModel> screen) {
    // The new screen takes the place of the tank's purchase screen: main, purchase becomes main,
    // next. If another screen is on top by now, nothing is popped and the new one goes above it.
    const auto current = Screens().CurrentScreen();
    if (current && current->ScreenId() == ScreenId::PurchaseTankScreen) Screens().Back();
    Screens().SwitchToScreen(std::move(screen));
}

void ShowPurchaseResult(const FromLobby::BuyOfferResult& answer, const std::shared_ptr<IScreenViewModel>& next) {
    const PurchaseResult result = answer.PurchaseResult;
    // Not an outcome yet, so neither success nor failure is told.
    if (result == PurchaseResult::PendingTransaction) return;
    if (result != PurchaseResult::Success)
        return ShowError(Strings::FailureShopTransactionTitle, ReasonOf(result, purchaseFailures));
    const auto popUp = std::make_shared<RegularMessagePopUpViewModel>(
        Strings::SuccessShopTransactionTitle(), Strings::SuccessShopTransactionContent(),
        Strings::GenericPopUpPositiveButtonOK(), [next](GenericMessagePopUpViewModel& popUp) {
            // Closed before the screen changes, since leaving a screen closes only messages with a
            // cancel button and this one is made without.
            popUp.Close();
            if (next) GoOnTo(next);
        });
    popUp->Picture = PictureOfOffer(answer.OfferId);
    if (auto* audio = Game::Client::AudioController::Current()) audio->PlayClaimRewardClickSound();
    ShowPopUp(popUp);
}

class WaitForPurchaseViewModel final : public PleaseWaitPopUpViewModel {
public:
    // Subscribes while it is constructed, so it has to exist before the answer arrives. It handles
    // one answer: the subscription ends before the result is told.
    explicit WaitForPurchaseViewModel(std::shared_ptr<IScreenViewModel> successForwardScreen)
        : PleaseWaitPopUpViewModel(Strings::ProcessingOrderTitle()),
          answered_(Data().BuyOfferResult.Subscribe([this, next = std::move(successForwardScreen)](const auto& answer) {
              answered_.Reset();
              Close();
              ShowPurchaseResult(*answer, next);
          })) {}

    static void Fields(auto&& f) { f(Extends<WaitForPurchaseViewModel, PleaseWaitPopUpViewModel>); }

private:
    Engine::Subscription answered_;
};
static_assert(Engine::Registered<WaitForPurchaseViewModel>);

// The initialiser does the work: it registers the factory, so that code which knows only
// LobbyShell can make this pop-up. It runs during static initialisation, so LobbyShell::Current()
// has to work that early.
const bool isKnownToLobbyConnection = [] {
    Game::Client::LobbyShell::Current().WaitForPurchasePopUp = [](auto successForwardScreen) {
        return std::make_shared<WaitForPurchaseViewModel>(std::move(successForwardScreen));
    };
    return true;
}();

void OfferBattlePoints(std::function<void()> leaving) {
    const Command packages = OpenBattlePointsPurchaseScreenCommand();
    // Also the case when the list of packages is already on the stack; then the player is only
    // told what he lacks.
    if (!packages->CanExecute()) return ShowError(Strings::FailureHeader, Strings::FailureInsufficientBattlePoints);
    ShowPopUp(std::make_shared<GenericMessagePopUpViewModel>(
        Strings::PurchaseBattlePointsPopUpTitle(), Strings::PurchaseBattlePointsPopUpContent(),
        Strings::GenericPopUpPositiveButtonOK(),
        [packages, leaving = std::move(leaving)](GenericMessagePopUpViewModel& popUp) {
            popUp.Close();
            // Before the packages open, so that the caller can still act on the screen that is
            // current now.
            if (leaving) leaving();
            packages->Execute();
        },
        Strings::GenericPopUpNegativeButtonCancel(), GenericMessagePopUpViewModel::ClosePopUp));
}

}  // namespace

bool CanAfford(int32_t price, ShopCurrency currency) {
    // A balance equal to the price is enough: 100 pays for 100, but not for 101. Any currency
    // other than Battle Points is checked against the Brask Points.
    return price <= (currency == ShopCurrency::BattlePoints ? Records().GetBattlePointsBalance()
                                                            : Records().GetBraskPointsBalance());
}

bool CheckBalance(int32_t price, ShopCurrency currency, std::function<void()> leaving) {
    // After false the player has already been told, so the caller only has to stop. `leaving` is
    // used for Battle Points alone.
    if (CanAfford(price, currency)) return true;
    if (currency == ShopCurrency::BattlePoints) {
        OfferBattlePoints(std::move(leaving));
    } else {
        ShowError(Strings::FailureHeader, Strings::FailureInsufficientBraskPoints);
    }
    return false;
}

bool PurchaseOfferCommand::CanExecute() {
    const auto& [offer, entry] = item_;
    const auto& lobby = Context().Lobby();
    if (!lobby || lobby->IsPurchasePending() || IsOwned(offer.ShopCategory, item_.Id()) || IsLocked(item_))
        return false;
    // Where the kind needs the balance, the button is disabled while the player is short. For
    // other kinds it stays enabled, so that Execute() can lead him to the packages through
    // CheckBalance().
    return !item_.Kind().NeedsBalance || CanAfford(offer.PriceValue, offer.PriceCurrency);
}

void PurchaseOfferCommand::Execute() {
    if (!CanExecute()) return;
    // The item is a constant copy, so the check, the question and the request all use the price
    // that the command was made with.
    const ShopOfferData& offer = item_.Offer;
    if (!CheckBalance(offer.PriceValue, offer.PriceCurrency)) return;
    if (!item_.Kind().AsksFirst) return Buy();
    // Requests for these carry no price in Battle Points.
    if (offer.PriceCurrency != ShopCurrency::BraskPoints) return;
    // The question outlives this call, and the button's command may be replaced meanwhile. `self`
    // keeps it alive until the answer.
    AskYesOrNo(
        Strings::PurchaseConfirmHeading,
        Strings::PurchaseConfirmContentFormatPriceCurrency(
            offer.PriceValue, NLS::LocalizeName(std::string(Common::VCSConstants::BraskPointsCurrencyDisplayValue))),
        [self = shared_from_this(), this] { Buy(); });
}

void PurchaseOfferCommand::Buy() {
    // Ownership, locks and balance may have changed, too, while the question was open.
    if (!CanExecute()) return;  // both taps on "Yes" come here
    item_.Kind().Buy(item_.Offer, afterwards_);
}

void AnswerPaidChange(PaidChangeResult result, const std::function<void()>& refresh,
                      const std::function<void()>& confirm) {
    // Exactly one of the three follows. Both callbacks have to be set, as calling an empty
    // std::function throws.
    if (result == PaidChangeResult::Success) return refresh();
    if (result == PaidChangeResult::ConfirmationRequired) return confirm();
    ShowError(Strings::FailureHeader, ReasonOf(result, paidChangeFailures));
}

}  // namespace Vornholt::UI
