#include "ui/lobby/rewards/reward_pop_ups.h"

#include "client/context/analytics.h"
#include "client/context/attribution_tracking_events.h"
#include "client/context/audio_controller.h"
#include "client/context/levels.h"
#include "engine/animation/animator.h"
#include "engine/ui/pointer_event.h"
#include "protocol/lobby/connection.h"
#include "ui/framework/view.h"
#include "ui/lobby/rewards/reward_item_view_model.h"
#include "ui/lobby/screen_helpers.h"

namespace Vornholt::UI {

Command ShowRewardRanksCommand(std::shared_ptr<RewardRanksPopupViewModel> popUp) {
    return std::make_shared<GenericCommand>([popUp] { ShowPopUp(popUp); }, [popUp] { return popUp != nullptr; });
}

// ---- The rookie's bonuses ----

struct SupplyDropListItemViewModel final : GenericViewModel {
    /// Counted from 1.
    int32_t Day = 0;
    RewardItemList RewardItems;
    bool IsClaimed = false, IsClaimable = false;

    static void Fields(auto&& f) {
        f(Extends<SupplyDropListItemViewModel, GenericViewModel>);
        f(Member<&SupplyDropListItemViewModel::Day>);
        f(Member<&SupplyDropListItemViewModel::RewardItems>);
        f(Member<&SupplyDropListItemViewModel::IsClaimed>);
        f(Member<&SupplyDropListItemViewModel::IsClaimable>);
    }
};

/// Only shows them: the lobby's root claims those that are ready.
struct SupplyDropPopupViewModel final : PopUp<PopUpId::SupplyDrop> {
    explicit SupplyDropPopupViewModel(const std::shared_ptr<FromLobby::RewardStatus>& status) {
        for (const AccountReward& reward : status->AccountRewards) {
            if (reward.Class != Common::RewardClass::RookieBonus) continue;
            SupplyDropListItemViewModel& drop =
                *SupplyDrops.emplace_back(std::make_shared<SupplyDropListItemViewModel>());
            drop.Day = int32_t(SupplyDrops.size());
            drop.RewardItems = RewardItemsOf(reward);
            drop.IsClaimed = reward.Claimed;
            drop.IsClaimable = IsClaimable(reward);
        }
    }

    std::vector<std::shared_ptr<SupplyDropListItemViewModel>> SupplyDrops;

    static void Fields(auto&& f) {
        f(Extends<SupplyDropPopupViewModel, IPopUpViewModel>);
        f(Member<&SupplyDropPopupViewModel::SupplyDrops>);
    }
};

// ---- A new profile level ----

class ProfileLevelUpPopupViewModel final : public PopUp<PopUpId::PlayerLevelUp> {
public:
    explicit ProfileLevelUpPopupViewModel(int32_t level) : level_(level) {
        if (const AccountReward* reward = FindLevelUpReward()) RewardItems = RewardItemsOf(*reward);
    }

    Ref<Sprite> PlayerAvatarIcon() const { return GetProfileLevelIcon(level_); }
    int32_t ProfileLevelDisplayValue() const { return MakeProfileLevelDisplayValue(level_); }
    bool IsPromotion() const { return IsThresholdLevel(level_); }
    std::string RankText() const { return GetProfileLevelTitle(level_); }
    RewardItemList RewardItems;

    static void Fields(auto&& f) {
        using Self = ProfileLevelUpPopupViewModel;
        f(Extends<Self, IPopUpViewModel>);
        f(Member<&Self::PlayerAvatarIcon>);
        f(Member<&Self::ProfileLevelDisplayValue>);
        f(Member<&Self::IsPromotion>);
        f(Member<&Self::RankText>);
        f(Member<&Self::RewardItems>);
    }

private:
    void OnActivate() override {
        if (auto* audio = Game::Client::AudioController::Current()) audio->PlayLevelUpSound();
    }

    const int32_t level_;
};

/// A tap anywhere plays the closing clip and then closes the pop-up.
class PlayerLevelUpPopUpView final : public View, public Engine::PointerClickHandler {
public:
    Ref<Engine::Animator> closePlayerLevelUpPopUpViewAnimator;

    void OnPointerClick(Engine::PointerEvent&) override {
        const auto popUp = DataContext().Shared<ProfileLevelUpPopupViewModel>();
        if (popUp && !std::exchange(isClosing_, true)) StartRoutine(Close(popUp));
    }

    static void Fields(auto&& f) {
        f(Extends<PlayerLevelUpPopUpView, View>);
        f(Member<&PlayerLevelUpPopUpView::closePlayerLevelUpPopUpViewAnimator>);
    }

private:
    Engine::Routine Close(std::shared_ptr<IPopUpViewModel> popUp) {
        closePlayerLevelUpPopUpViewAnimator->SetTrigger("ClosePlayerLevelUpPopUp");
        co_await Engine::EndOfFrame();  // the trigger has acted by then
        if (const Engine::Clip* clip = closePlayerLevelUpPopUpViewAnimator->PlayingClip())
            co_await Engine::Seconds(clip->Length);
        popUp->Close();
        StartLobbyTutorials();
    }

    bool isClosing_ = false;
};

// ---- The question for a rating ----

class AndroidStoreRatingPopUpViewModel final : public PopUp<PopUpId::AndroidStoreRating> {
    using Response = Common::AndroidStoreRatingResponseType;

public:
    Command RateNeverCommand() { return Answer(Response::Never); }
    Command RateNotNowCommand() { return Answer(Response::NotNow); }
    Command RateNowCommand() { return Answer(Response::RateNow); }

    static void Fields(auto&& f) {
        f(Extends<AndroidStoreRatingPopUpViewModel, IPopUpViewModel>);
        f(Member<&AndroidStoreRatingPopUpViewModel::RateNeverCommand>);
        f(Member<&AndroidStoreRatingPopUpViewModel::RateNotNowCommand>);
        f(Member<&AndroidStoreRatingPopUpViewModel::RateNowCommand>);
    }

private:
    Command Answer(Response response) {
        return MakeCommand([this, response] {
            using Game::Client::AnalyticsEventExtensions;
            ToLobby::AndroidStoreRatingResponse message;
            message.ResponseType = response;
            SendToLobby(message);
            if (response == Response::Never) AnalyticsEventExtensions::RatingOptOut();
            if (response == Response::RateNow) {
                RedirectToAppDownloadCommand().Execute();
                LogAttributionTrackingEvent(Game::Client::AttributionTrackingEvents::RatingDone);
                AnalyticsEventExtensions::RatingDone();
            }
            Close();
        });
    }
};

namespace {
static_assert(Engine::Registered<RewardRankItemViewModel, RewardRanksPopupViewModel, SupplyDropListItemViewModel,
                                 PlayerLevelUpPopUpView>);
static_assert(PopUpEntry<SupplyDropPopupViewModel, std::shared_ptr<FromLobby::RewardStatus>>);
static_assert(PopUpEntry<ProfileLevelUpPopupViewModel, int32_t>);
static_assert(PopUpEntry<AndroidStoreRatingPopUpViewModel>);
}  // namespace

}  // namespace Vornholt::UI
