#include "lobby/auth/account_conflict.h"

#include "client/context/client_configuration.h"
#include "client/context/client_context.h"
#include "client/context/flags.h"
#include "client/context/i_lobby.h"
#include "client/context/levels.h"
#include "engine/core/field_table.h"
#include "engine/core/require.h"
#include "engine/render/sprite.h"
#include "lobby/auth/account_link.h"
#include "nls/static_string_resource.h"
#include "protocol/lobby/account_link.h"
#include "ui/framework/adapters.h"
#include "ui/framework/message_pop_ups.h"
#include "ui/framework/screen_table.h"

namespace Vornholt::Game::Client {

using Engine::Extends;
using UI::Command;
using Summary = Common::LinkRequestAccountInformation;
namespace Texts = StaticStringResource;

namespace {

/// One of the two accounts, as the player compares them.
struct AccountInformationViewModel final : UI::GenericViewModel {
    AccountInformationViewModel(Summary summary, bool isBorderRed)
        : Account(std::move(summary)), IsBorderRed(isBorderRed) {}

    Summary Account;
    bool IsBorderRed;

    std::string PlayerName() const { return Account.Username.value_or(""); }
    std::string AccountLevel() const { return Texts::ProfileLevelTextFormatLevel(int64_t{Account.ProfileLevel} + 1); }
    Ref<Engine::Sprite> PlayerLevelBadge() const { return GetProfileLevelIcon(Account.ProfileLevel); }
    Ref<Engine::Sprite> CountryFlag() const { return GetPlayerFlag(Account.CountryCode.value_or("")); }
    std::string BattlePoints() const { return UI::CurrencyString(Account.BattlePoints); }
    std::string BraskPoints() const { return UI::CurrencyString(Account.BraskPoints); }
    std::string PremiumTime() const { return UI::PremiumTimeString(Account.PremiumAmountInSeconds); }
    std::string AccountCreationDate() const { return Engine::FormatLocal("{0:d}", Account.AccountCreationDate.Utc); }
    std::string LastLoginDate() const { return Engine::FormatLocal("{0:d}", Account.LastLoginDate.Utc); }
    std::string MatchesPlayed() const { return std::to_string(Account.PlayedMatchAmount); }

    static void Fields(auto&& f) {
        using Self = AccountInformationViewModel;
        f(Extends<Self, GenericViewModel>);
        f(Member<&Self::IsBorderRed>);
        f(Member<&Self::PlayerName>);
        f(Member<&Self::AccountLevel>);
        f(Member<&Self::PlayerLevelBadge>);
        f(Member<&Self::CountryFlag>);
        f(Member<&Self::BattlePoints>);
        f(Member<&Self::BraskPoints>);
        f(Member<&Self::PremiumTime>);
        f(Member<&Self::AccountCreationDate>);
        f(Member<&Self::LastLoginDate>);
        f(Member<&Self::MatchesPlayed>);
    }
};

using AccountPanel = std::shared_ptr<AccountInformationViewModel>;

/// What each pop-up of the dialogue hands to the next.
struct Conflict {
    AccountPanel ToOverride, Kept;
    std::function<void()> OnLinked;
};

Engine::Subscription pendingOverride;

void RequestOverride(const Conflict& conflict) {
    ToLobby::RequestOverrideAccount request;
    request.AccountIdToOverride = conflict.ToOverride->Account.AccountId;
    request.AuthenticationMethodToOverride = conflict.ToOverride->Account.AuthenticationMethod;
    request.AccountIdToKeep = conflict.Kept->Account.AccountId;

    ILobby& lobby = Engine::Require(ClientContext::Current().Lobby());
    UI::ShowPopUp(std::make_shared<UI::PleaseWaitPopUpViewModel>(Texts::PopUpLoadingText()));
    pendingOverride = Data().RequestOverrideAccountResponse.Subscribe(
        [method = request.AuthenticationMethodToOverride, onLinked = conflict.OnLinked](const auto& response) {
            pendingOverride.Reset();
            if (response->Result == Common::OverrideAccountRequestResult::Success)
                return AddAuthenticationMethod(method, onLinked);
            UI::ShowPopUp(std::make_shared<UI::ErrorMessagePopUpViewModel>(
                Texts::FailureHeader(), Texts::FailureLoginFailed(), Texts::GenericPopUpPositiveButtonOK()));
        });
    lobby.Send(std::move(request));
}

/// The last question. The player ticks off what is lost with the other account.
class AccountConflictConfirmationPopupViewModel final : public UI::PopUp<UI::PopUpId::AccountConflictConfirmation> {
public:
    explicit AccountConflictConfirmationPopupViewModel(Conflict conflict) : conflict_(std::move(conflict)) {}

    AccountPanel AccountInformationViewModel() const { return conflict_.ToOverride; }
    std::string Description() const {
        return Texts::AccountConflictConfirmationDescriptionFormat(conflict_.ToOverride->PlayerName());
    }
    bool IsBraskPointsToggleVisible() const { return conflict_.ToOverride->Account.BraskPoints > 0; }
    bool IsPremiumMembershipToggleVisible() const { return conflict_.ToOverride->Account.PremiumAmountInSeconds > 0; }
    bool BraskPointsToggle() const { return braskPointsToggle_; }
    bool PremiumMembershipToggle() const { return premiumMembershipToggle_; }
    void SetBraskPointsToggle(bool on) { Tick(braskPointsToggle_, on); }
    void SetPremiumMembershipToggle(bool on) { Tick(premiumMembershipToggle_, on); }

    Command ConfirmCommand() const {
        const auto isAllTicked = [this] {
            return (braskPointsToggle_ || !IsBraskPointsToggleVisible()) &&
                   (premiumMembershipToggle_ || !IsPremiumMembershipToggleVisible());
        };
        return MakeCommand([this] { RequestOverride(conflict_); }, isAllTicked);
    }

    static void Fields(auto&& f) {
        using Self = AccountConflictConfirmationPopupViewModel;
        f(Extends<Self, IPopUpViewModel>);
        f(Member<&Self::AccountInformationViewModel>);
        f(Member<&Self::Description>);
        f(Member<&Self::IsBraskPointsToggleVisible>);
        f(Member<&Self::IsPremiumMembershipToggleVisible>);
        f(Member<&Self::BraskPointsToggle>, &Self::SetBraskPointsToggle);
        f(Member<&Self::PremiumMembershipToggle>, &Self::SetPremiumMembershipToggle);
        f(Member<&Self::ConfirmCommand>);
    }

private:
    void Tick(bool& toggle, bool on) {
        toggle = on;
        NotifyViewModelChanged();
    }

    const Conflict conflict_;
    bool braskPointsToggle_ = false, premiumMembershipToggle_ = false;
};

class AccountConflictConfirmOverridePopupViewModel final
    : public UI::PopUp<UI::PopUpId::AccountConflictConfirmOverride> {
public:
    explicit AccountConflictConfirmOverridePopupViewModel(Conflict conflict) : conflict_(std::move(conflict)) {}

    AccountPanel DeletedAccountInformationViewModel() const { return conflict_.ToOverride; }
    AccountPanel KeptAccountInformationViewModel() const { return conflict_.Kept; }
    std::string Description() const {
        return Texts::AccountConflictConfirmOverrideDescriptionFormat(conflict_.ToOverride->PlayerName(),
                                                                      conflict_.Kept->PlayerName());
    }
    std::string Warning() const {
        return Texts::AccountConflictConfirmOverrideWarningFormat(conflict_.ToOverride->PlayerName());
    }
    Command ContinueCommand() const {
        return MakeCommand(
            [this] { UI::ShowPopUp(std::make_shared<AccountConflictConfirmationPopupViewModel>(conflict_)); });
    }

    static void Fields(auto&& f) {
        using Self = AccountConflictConfirmOverridePopupViewModel;
        f(Extends<Self, IPopUpViewModel>);
        f(Member<&Self::DeletedAccountInformationViewModel>);
        f(Member<&Self::KeptAccountInformationViewModel>);
        f(Member<&Self::Description>);
        f(Member<&Self::Warning>);
        f(Member<&Self::ContinueCommand>);
    }

private:
    const Conflict conflict_;
};

struct ContactSupportPopUpViewModel final : UI::PopUp<UI::PopUpId::ContactSupport> {
    explicit ContactSupportPopUpViewModel(std::string error) : ErrorDescription(std::move(error)) {}

    std::string ErrorDescription;
    std::string ContactSupportDescription() const { return Texts::ContactSupportFormat(Configuration().SupportEmail); }
    Command ClosePopupCommand() { return CloseCommand(); }

    static void Fields(auto&& f) {
        f(Extends<ContactSupportPopUpViewModel, IPopUpViewModel>);
        f(Member<&ContactSupportPopUpViewModel::ErrorDescription>);
        f(Member<&ContactSupportPopUpViewModel::ContactSupportDescription>);
        f(Member<&ContactSupportPopUpViewModel::ClosePopupCommand>);
    }
};

class AccountConflictWarningPopupViewModel final : public UI::PopUp<UI::PopUpId::AccountConflictWarning> {
public:
    explicit AccountConflictWarningPopupViewModel(Conflict conflict) : conflict_(std::move(conflict)) {}

    AccountPanel AccountToOverrideInformationViewModel() const { return conflict_.ToOverride; }
    AccountPanel KeptAccountInformationViewModel() const { return conflict_.Kept; }
    std::string Description() const {
        return Texts::AccountConflictWarningDescriptionFormat(conflict_.ToOverride->Account.AuthenticationMethod);
    }
    Command OverrideCommand() const {
        return MakeCommand([this] {
            // An account that money was spent on is given up only through the support.
            if (conflict_.ToOverride->Account.HasBoughtBraskPoints)
                return UI::ShowPopUp(
                    std::make_shared<ContactSupportPopUpViewModel>(Texts::AccountConflictCannotOverride()));
            UI::ShowPopUp(std::make_shared<AccountConflictConfirmOverridePopupViewModel>(conflict_));
        });
    }

    static void Fields(auto&& f) {
        using Self = AccountConflictWarningPopupViewModel;
        f(Extends<Self, IPopUpViewModel>);
        f(Member<&Self::AccountToOverrideInformationViewModel>);
        f(Member<&Self::KeptAccountInformationViewModel>);
        f(Member<&Self::Description>);
        f(Member<&Self::OverrideCommand>);
    }

private:
    const Conflict conflict_;
};

static_assert(Engine::Registered<AccountInformationViewModel, AccountConflictWarningPopupViewModel,
                                 AccountConflictConfirmOverridePopupViewModel,
                                 AccountConflictConfirmationPopupViewModel, ContactSupportPopUpViewModel>);

}  // namespace

void ShowAccountConflict(const Summary& accountToOverride, const Summary& keptAccount, std::function<void()> onLinked) {
    UI::ShowPopUp(std::make_shared<AccountConflictWarningPopupViewModel>(
        Conflict{std::make_shared<AccountInformationViewModel>(accountToOverride, true),
                 std::make_shared<AccountInformationViewModel>(keptAccount, false), std::move(onLinked)}));
}

}  // namespace Vornholt::Game::Client
