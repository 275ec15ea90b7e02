#include "ui/lobby/rewards/account_rewards.h"
#include "ui/lobby/rewards/reward_item_view_model.h"
#include "ui/lobby/screen_helpers.h"

namespace Vornholt::UI {

using Common::RewardClass;

struct ClaimableRewardViewModel final : GenericViewModel {
    explicit ClaimableRewardViewModel(NLS::StaticString title) : Title(title) {}

    NLS::StaticString Title;
    RewardItemList RewardItems;
    Command ClaimRewardCommand;

    std::string RewardTitle() const { return Title(); }
    Vector2 GridCellSize() const { return {128, 128}; }

    static void Fields(auto&& f) {
        f(Extends<ClaimableRewardViewModel, GenericViewModel>);
        f(Member<&ClaimableRewardViewModel::RewardTitle>);
        f(Member<&ClaimableRewardViewModel::RewardItems>);
        f(Member<&ClaimableRewardViewModel::ClaimRewardCommand>);
        f(Member<&ClaimableRewardViewModel::GridCellSize>);
    }
};

/// All that can be claimed, except missions.
struct RewardScreenViewModel final : IScreenViewModel {
    UI::ScreenId ScreenId() const override { return UI::ScreenId::RewardsScreen; }
    std::string Title() const override { return Strings::RewardsScreenTitle(); }
    bool ShowChatButton() const override { return false; }

    std::vector<std::shared_ptr<ClaimableRewardViewModel>> ClaimableRewards;
    bool RewardsAvailable() const { return !ClaimableRewards.empty(); }
    std::string NoRewardsText() const {
        return std::ranges::any_of(AccountRewards(), IsOpenMission) ? Strings::NoRewardsAvailableMissionOption()
                                                                    : Strings::NoRewardsAvailable();
    }

    void Update(const FromLobby::RewardStatus& status);

    static void Fields(auto&& f) {
        f(Extends<RewardScreenViewModel, IScreenViewModel>);
        f(Member<&RewardScreenViewModel::ClaimableRewards>);
        f(Member<&RewardScreenViewModel::RewardsAvailable>);
        f(Member<&RewardScreenViewModel::NoRewardsText>);
    }
};

namespace {

static_assert(Engine::Registered<ClaimableRewardViewModel, RewardScreenViewModel>);

NLS::StaticString GetRewardTitleFromClass(RewardClass rewardClass) {
    switch (rewardClass) {
        case RewardClass::Mission:
            return Strings::MissionRewardTitle;
        case RewardClass::RookieBonus:
            return Strings::RookieBonusReward;
        case RewardClass::PlayerLevelUp:
            return Strings::PlayerLevelUpReward;
        case RewardClass::Leaderboard:
            return Strings::LeaderboardRewardTitle;
        case RewardClass::Activity:
            return Strings::ActivityRewardTitle;
    }
    throw std::logic_error("Unknown RewardClass detected.");
}

void ShowRewards(const FromLobby::RewardStatus& status) {
    if (!Context().ScreenSwitcher) return;
    if (const auto shown = std::dynamic_pointer_cast<RewardScreenViewModel>(Screens().CurrentScreen()))
        return shown->Update(status);
    const auto screen = std::make_shared<RewardScreenViewModel>();
    screen->Update(status);
    Screens().SwitchToScreen(screen);
}

bool IsWaiting() {
    const auto popUp = Context().PopUpManager ? Context().PopUpManager->GetActivePopup() : nullptr;
    return popUp && popUp->PopUpId() == PopUpId::PleaseWait;
}

/// Sends a request that the lobby answers with the reward status, and shows that when it comes. The wait belongs to the
/// lobby connection, so it ends with it.
template <class Request>
Command AskForRewards(Request request) {
    const auto ask = [request] {
        const auto answered = std::make_shared<Engine::Subscription>();
        *answered = Lobby().RewardStatus.Subscribe([answered, pleaseWait = ShowPleaseWait()](const auto& status) {
            answered->Reset();
            pleaseWait->Close();
            ShowRewards(*status);
        });
        Lobby().Send(request);
    };
    // The pop-up covers the button; that stays as it is, since nothing would tell it when the wait is over.
    return std::make_shared<GenericCommand>([ask] {
        if (!IsWaiting()) ask();
    });
}

}  // namespace

void RewardScreenViewModel::Update(const FromLobby::RewardStatus& status) {
    ClaimableRewards.clear();
    for (const AccountReward& reward : status.AccountRewards) {
        if (!IsClaimable(reward) || reward.Class == RewardClass::Mission) continue;
        ToLobby::ClaimReward claim;
        claim.RewardId = reward.Id;
        const auto row = std::make_shared<ClaimableRewardViewModel>(GetRewardTitleFromClass(reward.Class));
        row->RewardItems = RewardItemsOf(reward);
        row->ClaimRewardCommand = AskForRewards(claim);
        ClaimableRewards.push_back(row);
    }
    NotifyViewModelChanged();
}

std::span<const AccountReward> AccountRewards() {
    if (!Data().RewardStatus) return {};
    return Data().RewardStatus->AccountRewards;
}

const AccountReward* FindLevelUpReward() {
    const AccountReward* latest = nullptr;
    for (const AccountReward& reward : AccountRewards())
        if (reward.Class == RewardClass::PlayerLevelUp && IsClaimable(reward)) latest = &reward;
    return latest;
}

Command OpenRewardsScreenCommand() { return AskForRewards(ToLobby::RequestRewardStatus()); }

}  // namespace Vornholt::UI
