/*
 * Shows the missions that can be worked on or claimed, together with the daily and weekly activity
 * tracks. Activating the screen subscribes to the reward status and requests a new one; each
 * status that arrives replaces the activity panels and the mission panels as a whole. A claim only
 * sends a message and remembers the reward's id, which blocks a second claim until the next status
 * or activation changes the picture. A timer refreshes the remaining time while the screen is
 * active and asks for a new status once that time has run out.
 */
#include <set>

#include "nls/nls_adapter.h"
#include "ui/lobby/matchmaking/match_making.h"
#include "ui/lobby/rewards/account_rewards.h"
#include "ui/lobby/rewards/mission_summary.h"
#include "ui/lobby/rewards/reward_item_view_model.h"
#include "ui/lobby/screen_helpers.h"

namespace Vornholt::UI {

using Common::GameMode;
using Common::MissionMode;

/// A marker on an activity bar.
struct ActivityThresholdViewModel final : GenericViewModel {
    int32_t ActivityPointsThreshold = 0, ActivityRewardQuantity = 0;
    /// Premium time with its unit.
    std::string ActivityRewardText;
    Ref<Sprite> ActivityRewardTypeIcon;
    /// 0 to 1 along the bar.
    float RelativeOffsetX = 0;
    bool IsReached = false;

    static void Fields(auto&& f) {
        using Self = ActivityThresholdViewModel;
        f(Extends<Self, GenericViewModel>);
        f(Member<&Self::ActivityPointsThreshold>);
        f(Member<&Self::ActivityRewardQuantity>);
        f(Member<&Self::ActivityRewardText>);
        f(Member<&Self::ActivityRewardTypeIcon>);
        f(Member<&Self::RelativeOffsetX>);
        f(Member<&Self::IsReached>);
    }
};

/// The points that claimed missions have brought on this day or in this week.
struct ActivityPanelViewModel final : GenericViewModel {
    using Track = std::vector<FromLobby::RewardStatus::ActivityRewardInfo>;

    ActivityPanelViewModel(NLS::StaticString title, int32_t points, const Track& track)
        : Title(title), ActivityPoints(points) {
        // The highest threshold sets the length of the bar, whatever the order of the track. With
        // thresholds 20, 50 and 100 and 60 points, the bar is measured as 60 of 100, the middle
        // marker sits at 50 of 100, and the first two count as reached. An empty track leaves this
        // at 0 and adds no markers.
        int32_t most = 0;
        for (const auto& info : track) most = std::max(most, info.ActivityPointsRequired);
        ActivityProgress = ShareOf(points, most);
        for (const auto& info : track) {
            // The reference is to the object behind the shared pointer, so it would stay valid
            // even if the vector moved its elements.
            auto& marker = *ActivityThresholdPanels.emplace_back(std::make_shared<ActivityThresholdViewModel>());
            marker.ActivityPointsThreshold = info.ActivityPointsRequired;
            marker.ActivityRewardQuantity = info.Quantity;
            // The temporary item exists only to produce the quantity text. Rewards without an item
            // id pass an empty one.
            marker.ActivityRewardText =
                RewardItemViewModel(info.Type, info.ItemId.value_or(""), info.Quantity).QuantityText();
            marker.ActivityRewardTypeIcon = RewardTypeIcon(info.Type, info.ItemId.value_or(""));
            // With 0 as the first argument, std::max yields 0 for a negative share and also for
            // NaN, because the comparison with NaN is false.
            marker.RelativeOffsetX = std::max(0.f, ShareOf(info.ActivityPointsRequired, most));
            marker.IsReached = points >= info.ActivityPointsRequired;
        }
    }

    // Kept as the localizable string and not as text: ActivityTitle resolves it at each read.
    NLS::StaticString Title;
    std::string ActivityTitle() const { return Title(); }
    int32_t ActivityPoints;
    float ActivityProgress = 0;
    std::vector<std::shared_ptr<ActivityThresholdViewModel>> ActivityThresholdPanels;
    Ref<Sprite> ActivityIcon() const { return MetaGameInterfaceResources::Instance()->activityPointsIconSprite; }

    static void Fields(auto&& f) {
        using Self = ActivityPanelViewModel;
        f(Extends<Self, GenericViewModel>);
        f(Member<&Self::ActivityTitle>);
        f(Member<&Self::ActivityPoints>);
        f(Member<&Self::ActivityProgress>);
        f(Member<&Self::ActivityThresholdPanels>);
        f(Member<&Self::ActivityIcon>);
    }
};

// One open mission with its pay and its two buttons. It copies the mission status and so can
// outlive the message it came from. The reward must carry a mission, since value() throws on an
// empty optional; Rebuild checks this before it creates a panel.
class MissionPanelViewModel final : public GenericViewModel {
public:
    /// The first entry of the reward is the mission's pay, the second its activity points.
    MissionPanelViewModel(const AccountReward& reward, Command claim)
        : ClaimButton(std::move(claim)), mission_(reward.MissionReward.value()) {
        const auto& entries = reward.RewardEntries;
        // Each entry is read only if it exists. With a single entry the activity points stay 0,
        // and with none the pay stays 0 and its icon empty.
        if (entries.size() > 0) {
            OtherReward = entries[0].Quantity;
            OtherRewardIcon = RewardTypeIcon(entries[0].Type, entries[0].ItemId.value_or(""));
        }
        if (entries.size() > 1) ActivityPointReward = entries[1].Quantity;
    }

    std::string MissionSummary() const { return MissionSummaryOf(mission_); }
    Ref<Sprite> MissionIcon() const { return IconOf(mission_); }
    MissionMode MissionModeRestriction() const { return mission_.GameModeRestriction; }
    float MissionProgressBar() const { return ShareOf(mission_.Progress, mission_.Goal); }
    std::string MissionProgresBarLabel() const { return ProgressLabelOf(mission_); }

    int32_t OtherReward = 0, ActivityPointReward = 0;
    Ref<Sprite> OtherRewardIcon;
    Ref<Sprite> ActivityRewardIcon() const { return MetaGameInterfaceResources::Instance()->activityPointsIconSprite; }

    // The same test as in ClaimMissionCommand, but without the claimed ids: after a claim the
    // button stays visible and its command can no longer run.
    bool ShowClaimButton() const { return mission_.Progress == mission_.Goal; }
    std::string ClaimButtonLabel() const { return Strings::MissionClaimButton(); }
    Command ClaimButton;

    std::string GoButtonLabel() const { return Strings::MissionGoButton(); }
    /// To the tanks and the mode that count for it.
    Command GoButton() const { return OpenTankPickingScreenCommand(FittingMode(), mission_.TankRoleRestriction); }
    // Builds the command anew and asks it, so the answer follows the present state and agrees with
    // what the Go button would do.
    bool GameModeIsLocked() const { return !GoButton()->CanExecute(); }
    std::string GameModeIsLockedText() const {
        // A mission that accepts any mode gets no text even when the command is blocked, as the
        // reason would name a mode that the mission does not demand.
        const bool namesMode = MissionModeRestriction() != MissionMode::Any;
        return namesMode && GameModeIsLocked() ? GroupCannotPlayText(FittingMode(), true) : "";
    }

    static void Fields(auto&& f) {
        using Self = MissionPanelViewModel;
        f(Extends<Self, GenericViewModel>);
        f(Member<&Self::MissionSummary>);
        f(Member<&Self::MissionIcon>);
        f(Member<&Self::MissionModeRestriction>);
        f(Member<&Self::MissionProgressBar>);
        f(Member<&Self::MissionProgresBarLabel>);
        f(Member<&Self::OtherReward>);
        f(Member<&Self::OtherRewardIcon>);
        f(Member<&Self::ActivityPointReward>);
        f(Member<&Self::ActivityRewardIcon>);
        f(Member<&Self::ShowClaimButton>);
        f(Member<&Self::ClaimButtonLabel>);
        f(Member<&Self::ClaimButton>);
        f(Member<&Self::GoButtonLabel>);
        f(Member<&Self::GoButton>);
        f(Member<&Self::GameModeIsLocked>);
        f(Member<&Self::GameModeIsLockedText>);
    }

private:
    // Maps the restriction to a mode that can be opened. Only Pvp leads to NormalPvp; all other
    // values, Any among them, lead to Coop.
    GameMode FittingMode() const {
        return MissionModeRestriction() == MissionMode::Pvp ? GameMode::NormalPvp : GameMode::Coop;
    }

    const FromLobby::MissionStatus mission_;
};

/// The open missions and the two activity bars. It asks the lobby for them each time it is shown, and when a new day
/// has begun.
class MissionScreenViewModel final : public Screen<ScreenId::MissionScreen> {
public:
    std::string Title() const override { return Strings::MissionScreenTitle(); }

    bool ShowContent = false;
    std::shared_ptr<ActivityPanelViewModel> DailyActivity, WeeklyActivity;
    std::vector<std::shared_ptr<MissionPanelViewModel>> MissionPanels;
    bool HasMissions() const { return !MissionPanels.empty(); }
    /// The time until there are new missions.
    std::string MissionTimer() const {
        // Whole minutes, with the fraction cut off. 125 minutes are shown as 2 and 5: 125 / 60
        // gives 2, and 125 % 60 leaves 5.
        const auto minutes = int64_t(missionEndTime_.SecondsSince(Engine::Clock::UtcNow()) / 60);
        if (missionEndTime_ <= Engine::Clock::UtcNow()) return NLS::Localize("ui.missions.time");
        return Engine::Format(NLS::Localize("ui.missions.timer"), Strings::RemainingMissionsTime(), minutes / 60 % 24,
                              minutes % 60);
    }

    static void Fields(auto&& f) {
        using Self = MissionScreenViewModel;
        f(Extends<Self, IScreenViewModel>);
        f(Member<&Self::ShowContent>);
        f(Member<&Self::DailyActivity>);
        f(Member<&Self::WeeklyActivity>);
        f(Member<&Self::MissionPanels>);
        f(Member<&Self::HasMissions>);
        f(Member<&Self::MissionTimer>);
    }

private:
    void OnActivate() override {
        // The resets come before the subscription because Rebuild sets ShowContent to true; a
        // later reset would hide the content again.
        ShowContent = false;
        claimedRewards_.clear();
        WhileActive(Data().RewardStatus, [this](const auto& status) { Rebuild(*status); });
        request_.Send(ToLobby::RequestRewardStatus(), Data().RewardStatus);
        constexpr float seconds = 10;
        // The weak pointer keeps the timer from holding the screen alive. OnDeactivate stops it,
        // so there are no ticks while the screen is inactive.
        timer_ = StartDetached(Every(seconds, weak_from_this(), [this] { ShowTime(); }));
    }
    void OnDeactivate() override { timer_.Stop(); }

    void ShowTime() {
        // Once the end time has passed, each tick sends another request, until a status brings a
        // later end time.
        if (missionEndTime_ <= Engine::Clock::UtcNow()) SendToLobby(ToLobby::RequestRewardStatus());
        NotifyViewModelChanged();
    }

    // Replaces everything taken from the status, but leaves claimedRewards_ alone: a status that
    // still lists a mission just claimed must not make it claimable again. The notification comes
    // last, so that the view reads the finished state.
    void Rebuild(const FromLobby::RewardStatus& status) {
        missionEndTime_ = status.NextMissionAvailability.Utc;
        DailyActivity = std::make_shared<ActivityPanelViewModel>(
            Strings::DailyActivityTitle, status.DailyActivityPoints, status.DailyActivityRewards);
        WeeklyActivity = std::make_shared<ActivityPanelViewModel>(
            Strings::WeeklyActivityTitle, status.WeeklyActivityPoints, status.WeeklyActivityRewards);
        MissionPanels.clear();
        for (const AccountReward& reward : status.AccountRewards) {
            // The second condition protects the panel's constructor and ClaimMissionCommand, which
            // both read the mission without a check of their own.
            if (IsOpenMission(reward) && reward.MissionReward)
                MissionPanels.push_back(std::make_shared<MissionPanelViewModel>(reward, ClaimMissionCommand(reward)));
        }
        ShowContent = true;
        NotifyViewModelChanged();
    }

    /// It waits for no answer: the next status rebuilds the screen.
    Command ClaimMissionCommand(const AccountReward& reward) {
        // Worked out now and captured by value, as are the id and the message, because the reward
        // is only a reference into the status. A mission completed later becomes claimable through
        // the panel of the next status.
        const bool isComplete = reward.MissionReward->Progress == reward.MissionReward->Goal;
        ToLobby::ClaimMissionReward claim;
        claim.MissionRewardId = reward.Id;
        return MakeCommand(
            [this, claim] {
                // Noted before sending, so the command is already blocked when the message goes
                // out. Repeated clicks thus send one claim.
                claimedRewards_.insert(claim.MissionRewardId);
                SendToLobby(claim);
            },
            [this, isComplete, id = reward.Id] { return isComplete && !claimedRewards_.contains(id); });
    }

    Engine::DateTime missionEndTime_;
    Engine::RoutineHandle timer_;
    // Ids claimed since the last activation. Emptied in OnActivate, after which the status alone
    // decides what can be claimed.
    std::set<int64_t> claimedRewards_;
    PendingRequest request_{*this};
};

namespace {
static_assert(Engine::Registered<ActivityThresholdViewModel, ActivityPanelViewModel, MissionPanelViewModel>);
static_assert(ScreenEntry<MissionScreenViewModel>);
}  // namespace

}  // namespace Vornholt::UI
