#pragma once

#include "net/common/rewards.h"
#include "protocol/lobby/base_message.h"
#include "protocol/lobby/missions.h"

namespace Vornholt::LobbyAgentGameClientProtocol {

namespace GameClientToLobbyAgent {

/// Not for rewards of missions: these take ClaimMissionReward.
struct ClaimReward : BaseMessage {
    int64_t RewardId = 0;

    static void Fields(auto&& f) { f(1, "RewardId", &ClaimReward::RewardId); }
};

struct RequestRewardStatus : EmptyMessage {};

}  // namespace GameClientToLobbyAgent

namespace LobbyAgentToGameClient {

struct RewardStatus : BaseMessage {
    struct RewardEntry {
        Common::RewardType Type{};
        /// Id of the item; a member name of Common::PremiumId for premium days.
        Text ItemId;
        int32_t Quantity = 0;

        static void Fields(auto&& f) {
            f(1, "Type", &RewardEntry::Type);
            f(2, "ItemId", &RewardEntry::ItemId);
            f(3, "Quantity", &RewardEntry::Quantity);
        }
    };

    struct ActivityRewardInfo {
        Common::RewardType Type{};
        int32_t ActivityPointsRequired = 0;
        int32_t Quantity = 0;
        Text ItemId;

        static void Fields(auto&& f) {
            f(1, "Type", &ActivityRewardInfo::Type);
            f(2, "ActivityPointsRequired", &ActivityRewardInfo::ActivityPointsRequired);
            f(3, "Quantity", &ActivityRewardInfo::Quantity);
            f(4, "ItemId", &ActivityRewardInfo::ItemId);
        }
    };

    struct AccountReward {
        int64_t Id = 0;
        std::optional<Net::DateTimeOffset> DateEarned;
        /// 0 while unset, which is no member.
        Common::RewardClass Class{};
        /// Names the definition, the same for every account that earns this reward.
        Net::Guid RewardGuid;
        int32_t Index = 0;
        std::optional<MissionStatus> MissionReward;
        bool Claimed = false;
        /// Earned: can be claimed unless it has been.
        bool Unlocked = false;
        /// Of a mission: the reward, then the activity points.
        std::vector<RewardEntry> RewardEntries;

        static void Fields(auto&& f) {
            f(1, "Id", &AccountReward::Id);
            f(2, "DateEarned", &AccountReward::DateEarned);
            f(3, "Class", &AccountReward::Class);
            f(4, "RewardGuid", &AccountReward::RewardGuid);
            f(5, "Index", &AccountReward::Index);
            f(6, "MissionReward", &AccountReward::MissionReward);
            f(7, "Claimed", &AccountReward::Claimed);
            f(8, "Unlocked", &AccountReward::Unlocked);
            f(9, "RewardEntries", &AccountReward::RewardEntries);
        }
    };

    std::vector<AccountReward> AccountRewards;
    Net::DateTimeOffset NextMissionAvailability;
    int32_t DailyActivityPoints = 0;
    int32_t WeeklyActivityPoints = 0;
    /// The thresholds of the track.
    std::vector<ActivityRewardInfo> DailyActivityRewards;
    std::vector<ActivityRewardInfo> WeeklyActivityRewards;
    bool AccountEntitledToMissions = false;

    static void Fields(auto&& f) {
        f(1, "AccountRewards", &RewardStatus::AccountRewards);
        f(2, "NextMissionAvailability", &RewardStatus::NextMissionAvailability);
        f(3, "DailyActivityPoints", &RewardStatus::DailyActivityPoints);
        f(4, "WeeklyActivityPoints", &RewardStatus::WeeklyActivityPoints);
        f(5, "DailyActivityRewards", &RewardStatus::DailyActivityRewards);
        f(6, "WeeklyActivityRewards", &RewardStatus::WeeklyActivityRewards);
        f(7, "AccountEntitledToMissions", &RewardStatus::AccountEntitledToMissions);
    }
};

/// A tier of the rewards of a leaderboard.
struct RewardRank {
    int32_t Rank = 0;
    /// Both bounds belong to the tier.
    int32_t MinLeaderboardRank = 0;
    int32_t MaxLeaderboardRank = 0;
    int32_t BattlePointsReward = 0;

    bool MatchLeaderboardRank(int32_t rank) const { return MinLeaderboardRank <= rank && rank <= MaxLeaderboardRank; }

    static void Fields(auto&& f) {
        f(1, "Rank", &RewardRank::Rank);
        f(2, "MinLeaderboardRank", &RewardRank::MinLeaderboardRank);
        f(3, "MaxLeaderboardRank", &RewardRank::MaxLeaderboardRank);
        f(4, "BattlePointsReward", &RewardRank::BattlePointsReward);
    }
};

}  // namespace LobbyAgentToGameClient

}  // namespace Vornholt::LobbyAgentGameClientProtocol
