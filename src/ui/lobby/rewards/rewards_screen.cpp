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
class RewardScreenViewModel final : public Screen<ScreenId::RewardsScreen> {
public:
    std::string Title() const override { return Strings::RewardsScreenTitle(); }
    bool ShowChatButton() const override { return false; }

    std::vector<std::shared_ptr<ClaimableRewardViewModel>> ClaimableRewards;
    bool RewardsAvailable() const { return !ClaimableRewards.empty(); }
    std::string NoRewardsText() const {
        return std::ranges::any_of(AccountRewards(), IsOpenMission) ? Strings::NoRewardsAvailableMissionOption()
                                                                    : Strings::NoRewardsAvailable();
    }

    static void Fields(auto&& f) {
        f(Extends<RewardScreenViewModel, IScreenViewModel>);
        f(Member<&RewardScreenViewModel::ClaimableRewards>);
        f(Member<&RewardScreenViewModel::RewardsAvailable>);
        f(Member<&RewardScreenViewModel::NoRewardsText>);
    }

private:
    void OnActivate() override {
        WhileActive(Data().RewardStatus, [this] { ListRewards(); });
        ListRewards();
    }
    void ListRewards();
    void Claim(int64_t rewardId) {
        ToLobby::ClaimReward claim;
        claim.RewardId = rewardId;
        request_.Send(claim, Data().RewardStatus);
    }

    PendingRequest request_{*this};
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

}  // namespace

void RewardScreenViewModel::ListRewards() {
    ClaimableRewards.clear();
    for (const AccountReward& reward : AccountRewards()) {
        if (!IsClaimable(reward) || reward.Class == RewardClass::Mission) continue;
        const auto row = std::make_shared<ClaimableRewardViewModel>(GetRewardTitleFromClass(reward.Class));
        row->RewardItems = RewardItemsOf(reward);
        row->ClaimRewardCommand = MakeCommand([this, id = reward.Id] { Claim(id); });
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

void OpenRewardsScreen(PendingRequest& request) {
    request.Send(ToLobby::RequestRewardStatus(), Data().RewardStatus,
                 [](const auto&) { Screens().SwitchToScreen(std::make_shared<RewardScreenViewModel>()); });
}

}  // namespace Vornholt::UI
