#pragma once

#include "net/common/rewards.h"
#include "protocol/lobby/base_message.h"
#include "protocol/lobby/missions.h"

namespace Vornholt::LobbyAgentGameClientProtocol {

namespace GameClientToLobbyAgent {

/// Not for rewards of missions: these take ClaimMissionReward.
struct ClaimReward : BaseMessage {
    int64_t RewardId = 0;

    static void Fields(auto&& f) { f(1, Member<&ClaimReward::RewardId>); }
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
            f(1, Member<&RewardEntry::Type>);
            f(2, Member<&RewardEntry::ItemId>);
            f(3, Member<&RewardEntry::Quantity>);
        }
    };

    struct ActivityRewardInfo {
        Common::RewardType Type{};
        int32_t ActivityPointsRequired = 0;
        int32_t Quantity = 0;
        Text ItemId;

        static void Fields(auto&& f) {
            f(1, Member<&ActivityRewardInfo::Type>);
            f(2, Member<&ActivityRewardInfo::ActivityPointsRequired>);
            f(3, Member<&ActivityRewardInfo::Quantity>);
            f(4, Member<&ActivityRewardInfo::ItemId>);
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
        /// For a mission: the reward, then the activity points.
        std::vector<RewardEntry> RewardEntries;

        static void Fields(auto&& f) {
            f(1, Member<&AccountReward::Id>);
            f(2, Member<&AccountReward::DateEarned>);
            f(3, Member<&AccountReward::Class>);
            f(4, Member<&AccountReward::RewardGuid>);
            f(5, Member<&AccountReward::Index>);
            f(6, Member<&AccountReward::MissionReward>);
            f(7, Member<&AccountReward::Claimed>);
            f(8, Member<&AccountReward::Unlocked>);
            f(9, Member<&AccountReward::RewardEntries>);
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
        f(1, Member<&RewardStatus::AccountRewards>);
        f(2, Member<&RewardStatus::NextMissionAvailability>);
        f(3, Member<&RewardStatus::DailyActivityPoints>);
        f(4, Member<&RewardStatus::WeeklyActivityPoints>);
        f(5, Member<&RewardStatus::DailyActivityRewards>);
        f(6, Member<&RewardStatus::WeeklyActivityRewards>);
        f(7, Member<&RewardStatus::AccountEntitledToMissions>);
    }
};

/// A tier of the rewards of a leaderboard.
struct RewardRank {
    int32_t Rank = 0;
    /// The tier goes from the first rank to the last, both included.
    int32_t MinLeaderboardRank = 0;
    int32_t MaxLeaderboardRank = 0;
    int32_t BattlePointsReward = 0;

    bool MatchLeaderboardRank(int32_t rank) const { return MinLeaderboardRank <= rank && rank <= MaxLeaderboardRank; }

    static void Fields(auto&& f) {
        f(1, Member<&RewardRank::Rank>);
        f(2, Member<&RewardRank::MinLeaderboardRank>);
        f(3, Member<&RewardRank::MaxLeaderboardRank>);
        f(4, Member<&RewardRank::BattlePointsReward>);
    }
};

}  // namespace LobbyAgentToGameClient

}  // namespace Vornholt::LobbyAgentGameClientProtocol
