/*
 * Presents the outcome of one finished match and sells the boost for it. On activation the view
 * model turns the lobby's message into badges and components; the point totals are computed from
 * that message whenever they are read. Buying the boost takes two requests: the first asks for the
 * price, the second confirms it, and OnBoostAnswer handles the answers to both. A success marks
 * the boost as activated and starts its animation. CollectCommand leads on to the mission progress
 * or the main screen.
 */
#include "client/context/analytics.h"
#include "client/context/attribution_tracking_events.h"
#include "client/context/client_context.h"
#include "engine/core/log.h"
#include "engine/services/device.h"
#include "game/core/items/permanent_modifier_specification.h"
#include "game/core/records/tank_specification.h"
#include "nls/nls_string_resource.h"
#include "ui/lobby/rewards/badge_view_model.h"
#include "ui/lobby/rewards/match_reward_animation_controller.h"
#include "ui/lobby/rewards/reward_item_view_model.h"
#include "ui/lobby/screen_helpers.h"
#include "ui/lobby/shop/purchase.h"

namespace Vornholt::UI {

/// Pieces of one component that a match has brought.
struct ComponentViewModel final : GenericViewModel {
    /// Empty for a component that this client does not know.
    Ref<const Game::Core::ComponentSpecification> Spec;
    // Has to be set before Name is read; ListGains does so right after creating the component.
    std::shared_ptr<RewardItemViewModel> Item;
    int32_t Amount = 0;

    std::string AmountLabel() const { return std::to_string(Amount) + "×"; }
    std::string Name() const { return Item->NameString(); }

    static void Fields(auto&& f) {
        f(Extends<ComponentViewModel, GenericViewModel>);
        f(Member<&ComponentViewModel::Spec>);
        f(Member<&ComponentViewModel::Item>);
        f(Member<&ComponentViewModel::AmountLabel>);
        f(Member<&ComponentViewModel::Name>);
    }
};

/// What a won or lost match has brought. The lobby has booked all of it; only the boost can still be bought.
class MatchRewardViewModel final : public Screen<ScreenId::MatchReward> {
public:
    explicit MatchRewardViewModel(std::shared_ptr<FromLobby::MatchFinished> match) : match_(std::move(match)) {}

    bool ShowBackButton() const override { return false; }
    bool ShowTitle() const override { return false; }
    bool ShowCurrencyPanel() const override { return false; }
    bool ShowChatButton() const override { return false; }
    bool Fullscreen() const override { return true; }

    // Every result other than a victory is shown as not won.
    bool IsVictory() const { return match_->Result == FromLobby::MatchFinishedResult::Victory; }
    Ref<const Game::Core::TankSpecification> Tank() const { return Records().GetTankSpecification(TankId()); }
    std::string TankName() const { return Tank() ? NLS::Localize(Tank()->Name) : ""; }
    std::string TankDesignId() const { return DesignOf(TankId()); }

    std::vector<std::shared_ptr<BadgeViewModel>> Badges;
    bool HasBadges() const { return !Badges.empty(); }
    // Null while no badge is selected.
    std::shared_ptr<BadgeViewModel> SelectedBadge;
    Command CloseBadgeInfoCommand() {
        return MakeCommand([this] { SelectBadge(nullptr); });
    }
    std::vector<std::shared_ptr<ComponentViewModel>> Components;
    bool HasComponents() const { return !Components.empty(); }

    // The points: plain, with what premium adds, and with the boost on top of what was booked.
    int64_t RegularExperiencePoints() const { return match_->GainedExperiencePoints; }
    int64_t RegularBattlePoints() const { return match_->GainedBattlePoints; }
    // What the match brings with premium, whether or not the account had it. With 100 points
    // gained and 50 extra this is 150, while the account without premium has got 100.
    int64_t PremiumExperiencePoints() const { return RegularExperiencePoints() + match_->BoostExperiencePoints; }
    int64_t PremiumBattlePoints() const { return RegularBattlePoints() + match_->BoostBattlePoints; }
    // Starts from what was really booked. With 100 gained, 50 premium extra and a boost of 80,
    // this is 230 with premium and 180 without.
    int64_t BoostedExperiencePoints() const {
        return (PremiumEnabled() ? PremiumExperiencePoints() : RegularExperiencePoints()) + PostBoostExperiencePoints();
    }
    int64_t BoostedBattlePoints() const {
        return (PremiumEnabled() ? PremiumBattlePoints() : RegularBattlePoints()) + PostBoostBattlePoints();
    }
    int64_t PostBoostExperiencePoints() const { return match_->PostBoostExperiencePoints; }
    int64_t PostBoostBattlePoints() const { return match_->PostBoostBattlePoints; }
    int64_t PostMatchXp() const {
        return PostMatchBoostEnabled() ? BoostedExperiencePoints() : PremiumExperiencePoints();
    }
    // What the account has got by now.
    int64_t BookedExperiencePoints() const {
        // Takes the boost off again until it has been bought. In the example of 100, 50 and 80, an
        // account without premium has 100 before the purchase and 180 after it.
        return BoostedExperiencePoints() - (PostMatchBoostActivated ? 0 : PostBoostExperiencePoints());
    }
    int64_t BookedBattlePoints() const {
        return BoostedBattlePoints() - (PostMatchBoostActivated ? 0 : PostBoostBattlePoints());
    }
    int64_t ProfilePoints() const { return match_->GainedProfilePoints; }

    // The same experience as shares of the tank's level.
    bool IsLevelUp() const { return ExperienceOfEarlierLevels() > 0; }
    float RegularLevelProgressPercentage() const { return ShareOfLevel(RegularExperiencePoints()); }
    float PremiumLevelProgressPercentage() const { return ShareOfLevel(PremiumExperiencePoints()); }
    float BoostLevelProgressPercentage() const { return ShareOfLevel(BoostedExperiencePoints()); }

    bool PremiumEnabled() const { return match_->WasPremium; }
    // Cleared once the player follows the offer, so that it is not made again on this screen.
    bool ShowGetPremium = true;
    Command GetPremiumCommand();
    // Also needs the purchase screen to be available, as the command tells.
    bool OffersPremium() { return ShowGetPremium && !PremiumEnabled() && GetPremiumCommand()->CanExecute(); }
    // Set by a successful answer and not reset while this view model lives.
    bool PostMatchBoostActivated = false;
    // The lobby has to offer the boost, and it can be bought once only.
    bool PostMatchBoostEnabled() const { return match_->PostMatchBoostEnabled && !PostMatchBoostActivated; }
    Command BoostCommand();
    /// The screen shows all that there is, so it does nothing.
    Command ShowDetailsCommand() const {
        return MakeCommand([] {});
    }
    /// On to the missions, or to the main screen.
    Command CollectCommand();

    static void Fields(auto&& f) {
        using Self = MatchRewardViewModel;
        f(Extends<Self, IScreenViewModel>);
        f(Member<&Self::IsVictory>);
        f(Member<&Self::Tank>);
        f(Member<&Self::TankName>);
        f(Member<&Self::TankDesignId>);
        f(Member<&Self::Badges>);
        f(Member<&Self::HasBadges>);
        f(Member<&Self::SelectedBadge>);
        f(Member<&Self::CloseBadgeInfoCommand>);
        f(Member<&Self::Components>);
        f(Member<&Self::HasComponents>);
        f(Member<&Self::RegularExperiencePoints>);
        f(Member<&Self::RegularBattlePoints>);
        f(Member<&Self::PremiumExperiencePoints>);
        f(Member<&Self::PremiumBattlePoints>);
        f(Member<&Self::BoostedExperiencePoints>);
        f(Member<&Self::BoostedBattlePoints>);
        f(Member<&Self::PostBoostExperiencePoints>);
        f(Member<&Self::PostBoostBattlePoints>);
        f(Member<&Self::PostMatchXp>);
        f(Member<&Self::BookedExperiencePoints>);
        f(Member<&Self::BookedBattlePoints>);
        f(Member<&Self::ProfilePoints>);
        f(Member<&Self::IsLevelUp>);
        f(Member<&Self::RegularLevelProgressPercentage>);
        f(Member<&Self::PremiumLevelProgressPercentage>);
        f(Member<&Self::BoostLevelProgressPercentage>);
        f(Member<&Self::PremiumEnabled>);
        f(Member<&Self::ShowGetPremium>);
        f(Member<&Self::GetPremiumCommand>);
        f(Member<&Self::OffersPremium>);
        f(Member<&Self::PostMatchBoostActivated>);
        f(Member<&Self::PostMatchBoostEnabled>);
        f(Member<&Self::BoostCommand>);
        f(Member<&Self::ShowDetailsCommand>);
        f(Member<&Self::CollectCommand>);
    }

private:
    // Empty when the match updated no tank or the tank came without an id. Tank() then looks up
    // the empty id, and TankName copes with finding nothing.
    std::string TankId() const { return match_->UpdatedTank ? match_->UpdatedTank->TankId.value_or("") : ""; }
    int64_t ExperienceOfEarlierLevels() const;
    float ShareOfLevel(int64_t experience) const;

    void OnActivate() override;
    // Answers are heard only while the screen is active. If one arrives after the screen is left,
    // nothing else would clear the flag, and BoostCommand would stay disabled on return.
    void OnDeactivate() override { postBattleBoostPurchasePending_ = false; }
    void ListGains();
    void SelectBadge(const std::shared_ptr<BadgeViewModel>& badge);
    /// Without a price it only asks for one.
    void RequestBoost(std::optional<int32_t> price);
    void OnBoostAnswer(const FromLobby::PurchasePostBattleBoostResponse& response);

    // Shared, since CollectCommand hands the same message on to the mission progress screen.
    const std::shared_ptr<FromLobby::MatchFinished> match_;
    // True from sending a request until its answer, or until the screen is left.
    bool postBattleBoostPurchasePending_ = false;
};

namespace {

static_assert(Engine::Registered<ComponentViewModel>);
static_assert(ScreenEntry<MatchRewardViewModel, std::shared_ptr<FromLobby::MatchFinished>>);

// Only Android has a store pop-up to open, and only there is the request counted in tracking and
// analytics. Every other platform logs an error and shows a plain message. The number of times
// asked goes into analytics alone.
void AskForRating(int32_t timesAsked) {
    if (Engine::Device::Current().Platform == Engine::RuntimePlatform::Android) {
        OpenPopUp(PopUpId::AndroidStoreRating)->Execute();
        LogAttributionTrackingEvent(Game::Client::AttributionTrackingEvents::RatingRequested);
        Game::Client::AnalyticsEventExtensions::RatingRequested(timesAsked);
    } else {
        Engine::Logger::Get("OpenMissionsProgressScreenCommand").Error("No Rating On Windows");
        ShowPopUp(std::make_shared<RegularMessagePopUpViewModel>("No Rating On Windows", "Please Close this",
                                                                 Strings::GenericPopUpPositiveButtonOK()));
    }
}

}  // namespace

void MatchRewardViewModel::OnActivate() {
    // Builds the lists anew at each activation; as both are cleared first, coming back does not
    // double them.
    ListGains();
    WhileActive(Data().PurchasePostBattleBoostResponse, [this](const auto& response) { OnBoostAnswer(*response); });
    Context().HighlightManager.ClearHighlights();
}

void MatchRewardViewModel::ListGains() {
    Badges.clear();
    for (const FromLobby::MatchRewardEntry& entry : match_->MatchRewardEntries) {
        const auto badge = std::make_shared<BadgeViewModel>();
        // Needs all entries, not just this one, because a superior win suppresses the badge of the
        // ordinary one.
        badge->RewardType = BadgeFor(entry, match_->MatchRewardEntries);
        badge->BPPoints = entry.BPPoints;
        badge->XPPoints = entry.XPPoints;
        // The badge owns this command, so the command holds it weakly: a shared pointer would make
        // a cycle, and the badge would never be freed.
        badge->ClickCommand = MakeCommand([this, weak = std::weak_ptr(badge)] { SelectBadge(weak.lock()); });
        // Entries that earn no badge are left out, so HasBadges is false if none of them earns
        // one.
        if (badge->RewardType != BadgeType::None) Badges.push_back(badge);
    }
    // Highest value first. Being stable, the sort keeps badges of equal value in the order in
    // which the lobby sent them.
    std::ranges::stable_sort(Badges, std::greater(), &BadgeViewModel::RewardSortValue);

    Components.clear();
    for (const auto& [id, amount] : match_->GainedComponentIds) {
        // The reference is to the component itself, not to the vector's slot, so it stays valid
        // while the vector grows.
        ComponentViewModel& component = *Components.emplace_back(std::make_shared<ComponentViewModel>());
        component.Item = std::make_shared<RewardItemViewModel>(Common::RewardType::Components, id, amount);
        // Null when the item is not found or is no component.
        component.Spec = dynamic_cast<const Game::Core::ComponentSpecification*>(
            FindRewardedItem(Common::RewardType::Components, id));
        component.Amount = amount;
    }
}

// Marks the one badge that is this very object and unmarks the others; null unmarks all and so
// closes the info. Each badge is notified as well as the screen, since Selected is a field of the
// badge.
void MatchRewardViewModel::SelectBadge(const std::shared_ptr<BadgeViewModel>& selected) {
    SelectedBadge = selected;
    for (const auto& badge : Badges) {
        badge->Selected = badge == selected;
        badge->NotifyViewModelChanged();
    }
    NotifyViewModelChanged();
}

// The part of the gain that was used up before the tank's present level began. Without premium,
// 500 points gained and 120 points into the level leave 380 for earlier levels; if the tank was
// already 600 into the level, the result is 0 and not negative.
int64_t MatchRewardViewModel::ExperienceOfEarlierLevels() const {
    if (!match_->UpdatedTank) return 0;
    const int64_t gained = PremiumEnabled() ? PostMatchXp() : RegularExperiencePoints();
    return std::max<int64_t>(0, gained - match_->UpdatedTank->ExperiencePointsSinceTankLevelUp);
}

// Counts only what fell into the present level. With 500 gained, 380 of it in earlier levels and
// 1000 needed for the next, the share is 120 of 1000, or 0.12.
float MatchRewardViewModel::ShareOfLevel(int64_t experience) const {
    if (!match_->UpdatedTank) return 0;
    return ShareOf(experience - ExperienceOfEarlierLevels(), match_->UpdatedTank->ExperiencePointsForLevelUp);
}

Command MatchRewardViewModel::GetPremiumCommand() {
    // Fetched once and held by both functions, so the check and the click concern the same
    // command.
    const Command open = OpenPremiumPurchaseScreenCommand();
    return MakeCommand(
        [this, open] {
            // The offer is hidden and the view told before the purchase screen opens, so it is
            // already gone when the player comes back.
            ShowGetPremium = false;
            NotifyViewModelChanged();
            open->Execute();
        },
        [open] { return open->CanExecute(); });
}

Command MatchRewardViewModel::BoostCommand() {
    // Sends no price, so the first click only asks. While an answer is due the command is
    // disabled, and a second click cannot send another request.
    return MakeCommand([this] { RequestBoost({}); },
                       [this] { return PostMatchBoostEnabled() && !postBattleBoostPurchasePending_; });
}

void MatchRewardViewModel::RequestBoost(std::optional<int32_t> price) {
    // Set for the confirming request as well, so the button is blocked during both steps.
    postBattleBoostPurchasePending_ = true;
    ToLobby::PurchasePostBattleBoostRequest request;
    request.PurchaseConfirmed = price.has_value();
    // The price that the player has agreed to goes along with the confirmation; the first request
    // carries 0 and is marked as unconfirmed.
    request.ExpectedPriceBraskPoints = price.value_or(0);
    SendToLobby(request);
}

void MatchRewardViewModel::OnBoostAnswer(const FromLobby::PurchasePostBattleBoostResponse& response) {
    using enum FromLobby::PurchasePostBattleBoostResponse::ResultType;
    // Cleared for every kind of answer, so that the player can try again after a failure or after
    // not confirming.
    postBattleBoostPurchasePending_ = false;
    // Only ever switches on: a later answer that fails does not take back a boost already bought.
    PostMatchBoostActivated |= response.Result == Success;
    // Comes after both flags are updated, so that the view reads the new totals and the new state
    // of the button.
    NotifyViewModelChanged();
    switch (response.Result) {
        case Success:
            // Throws if the scene has no animation controller; the boost is already marked as
            // activated by then.
            return MatchRewardAnimationController::Current().StartBoostAnimation();
        case ConfirmationPending:
            return AskYesOrNo(
                Strings::PurchaseConfirmHeading,
                Strings::PurchasePostBattleBoostContentFormatAmountBPAmountXPPrice(
                    response.BattlePointsAmount, response.ExperiencePointsAmount, response.PriceBraskPoints),
                [self = Shared(this), price = response.PriceBraskPoints] { self->RequestBoost(price); });
        // Holds the view model alive while the question is open, and copies the price, as the
        // answer is only a reference here. Agreeing sends the second request, with that price.
        case ServiceNotAvailable:
            return ShowError(Strings::FailureHeader, Strings::FailureServiceNotAvailable);
        case InsufficientBalance:
            return ShowError(Strings::FailureHeader, Strings::FailureInsufficientBraskPoints);
        case InternalError:
            return ShowError(Strings::FailureHeader, Strings::InternalErrorText);
    }
}

Command MatchRewardViewModel::CollectCommand() {
    // Progress needs the missions both before and after the match to compare. If either list is
    // empty, the way leads to the main screen, and no rating is asked for.
    if (match_->MissionStatusBeforeMatch.empty() || match_->MissionStatusAfterMatch.empty())
        return OpenScreen(UI::ScreenId::MainScreen);
    return MakeCommand([this] {
        // A click that arrives after the screen has been left must not open the next screen again.
        if (!IsActive()) return;
        OpenScreen(UI::ScreenId::MissionProgressScreen, match_)->Execute();
        const auto& rating = match_->StoreRatingRequest;
        // Asked for after the change of screen, and only if the lobby requests it with this match.
        if (rating && rating->ShowStoreRatingPopup) AskForRating(rating->StoreRatingPopupCount);
    });
}

}  // namespace Vornholt::UI
