#include "dev/devlobby/rewards.h"

#include <algorithm>
#include <set>
#include <span>

#include "engine/math/scalar.h"
#include "net/common/util.h"

namespace Vornholt::Dev {

namespace {

using Common::MissionMode;
using Common::MissionType;
using Common::RewardClass;
using Common::RewardType;
using Common::TankRole;

constexpr int64_t secondsPerDay = 24 * 60 * 60;
constexpr int64_t ticksPerDay = secondsPerDay * Engine::DateTime::TicksPerSecond;

Reward::Entry BattlePoints(int32_t amount) { return {RewardType::BattlePoints, "", amount}; }
Reward::Entry BraskPoints(int32_t amount) { return {RewardType::BraskPoints, "", amount}; }
Reward::Entry Components(const char* id, int32_t count) { return {RewardType::Components, id, count}; }
const Reward::Entry premiumDay{RewardType::PremiumDays, "PremiumSubscription1Day", 1};

struct MissionRow {
    MissionType Type;
    int32_t Goal;
    Reward::Entry Pay;
    MissionMode Mode = MissionMode::Any;
    TankRole Role = TankRole::Any;
};

/// A day has one mission of each list: one for being here, one for fighting, one for the team's cause.
const std::vector<MissionRow> missionLists[] = {
    {
        {MissionType::MatchesPlayed, 2, BattlePoints(300)},
        {MissionType::LogIns, 1, BattlePoints(100)},
        {MissionType::MatchesPlayed, 3, BattlePoints(400), MissionMode::BotMatch},
    },
    {
        {MissionType::KillsOrAssists, 10, BattlePoints(500)},
        {MissionType::DamageDealt, 20000, BattlePoints(500)},
        {MissionType::KillsOrAssists, 6, BraskPoints(20), MissionMode::Any, TankRole::Predator},
        {MissionType::HullPointsHealed, 3000, BraskPoints(20), MissionMode::Any, TankRole::Support},
        {MissionType::CreditsSpent, 5000, BattlePoints(400)},
        {MissionType::ItemFullyUpgraded, 3, BattlePoints(500)},
        {MissionType::DamageDealt, 10000, BraskPoints(20), MissionMode::Any, TankRole::HighTech},
    },
    {
        {MissionType::MatchesWon, 2, BraskPoints(30)},
        {MissionType::TowersDestroyed, 3, BattlePoints(600)},
        {MissionType::MarchingCreepsDestroyed, 30, BattlePoints(400)},
        {MissionType::MatchesWon, 1, BraskPoints(40), MissionMode::Pvp},
        {MissionType::SentinelsDestroyed, 4, BattlePoints(500)},
        {MissionType::MatchesWon, 1, BraskPoints(20), MissionMode::Any, TankRole::Titan},
        {MissionType::MaraudersDestroyed, 4, BattlePoints(500)},
        {MissionType::ReaperDestroyed, 1, BraskPoints(30)},
    },
};
constexpr int32_t activityPerMission = 10;

struct Threshold {
    int32_t Points;
    Reward::Entry Pay;
};
const Threshold dailyTrack[] = {{10, BattlePoints(200)}, {20, BattlePoints(400)}, {30, BraskPoints(25)}};
const Threshold weeklyTrack[] = {{50, BattlePoints(1500)}, {100, BraskPoints(100)}, {150, premiumDay}};

const Reward::Entry rookieBonuses[] = {
    BattlePoints(500),  BraskPoints(50),  Components("ComponentTier01Variant01", 2),
    BattlePoints(1500), BraskPoints(100), Components("ComponentTier01Variant02", 4),
    premiumDay,
};

Reward& AddReward(Account& account, RewardClass rewardClass, int32_t index, std::vector<Reward::Entry> entries) {
    Reward& reward = account.Rewards.emplace_back();
    reward.Id = account.NextRewardId++;
    reward.Class = rewardClass;
    reward.Index = index;
    reward.Entries = std::move(entries);
    return reward;
}

void Advance(Reward& reward, int64_t amount) {
    ToClient::MissionStatus& mission = *reward.Mission;
    mission.Progress += int32_t(std::clamp<int64_t>(amount, 0, std::max(0, mission.Goal - mission.Progress)));
    if (mission.Progress == mission.Goal && !reward.EarnedAt) reward.EarnedAt = UnixNow();
}

void AddMission(Account& account, const MissionRow& row, int32_t index) {
    Reward& reward = AddReward(account, RewardClass::Mission, index,
                               {row.Pay, {RewardType::ActivityPoints, "", activityPerMission}});
    reward.Mission = {0, row.Goal, row.Mode, row.Role, row.Type};
    if (row.Type == MissionType::LogIns) Advance(reward, 1);
}

void AddMissions(Account& account) {
    int32_t firstIndex = 0;
    for (const std::vector<MissionRow>& list : missionLists) {
        const auto index = int32_t(uint64_t(account.Day + account.Id) % list.size());
        AddMission(account, list[index], firstIndex + index);
        firstIndex += int32_t(list.size());
    }
}

void AddRookieBonuses(Account& account) {
    for (int32_t day = 0; const Reward::Entry& bonus : rookieBonuses)
        AddReward(account, RewardClass::RookieBonus, day++, {bonus});
}

void UnlockRookieBonus(Account& account) {
    if (!std::ranges::count(account.Rewards, RewardClass::RookieBonus, &Reward::Class)) AddRookieBonuses(account);
    const auto next = std::ranges::find_if(account.Rewards, [](const Reward& reward) {
        return reward.Class == RewardClass::RookieBonus && !reward.EarnedAt;
    });
    if (next != account.Rewards.end()) next->EarnedAt = UnixNow();
}

void AddActivity(Account& account, int32_t& points, int32_t amount, std::span<const Threshold> track) {
    for (const Threshold& threshold : track) {
        if (points < threshold.Points && threshold.Points <= points + amount)
            AddReward(account, RewardClass::Activity, threshold.Points, {threshold.Pay}).EarnedAt = UnixNow();
    }
    AddTo(points, amount);
}

void Credit(Account& account, const Reward::Entry& entry) {
    switch (entry.Type) {
        case RewardType::BattlePoints:
            return AddTo(account.BattlePoints, entry.Quantity);
        case RewardType::BraskPoints:
            return AddTo(account.BraskPoints, entry.Quantity);
        case RewardType::Components:
            return account.Components.Add(entry.ItemId.value_or(""), entry.Quantity);
        case RewardType::Supplies:
            return account.Supplies.Add(entry.ItemId.value_or(""), entry.Quantity);
        case RewardType::ProfilePoints:
            return AddProfilePoints(account, entry.Quantity);
        case RewardType::PremiumDays:
            return account.AddPremiumDays(entry.Quantity);
        case RewardType::ActivityPoints:
            AddActivity(account, account.DailyActivity, entry.Quantity, dailyTrack);
            return AddActivity(account, account.WeeklyActivity, entry.Quantity, weeklyTrack);
        default:
            throw std::logic_error("No reward is made of " + std::string(Engine::NameOf(entry.Type)));
    }
}

int64_t AmountFor(MissionType type, const FromServer::PlayerResult& result) {
    const FromServer::MissionResults& done = result.MissionResults;
    const std::pair<MissionType, int64_t> amounts[] = {
        {MissionType::KillsOrAssists, int64_t{result.Kills} + result.Assists},
        {MissionType::MatchesPlayed, 1},
        {MissionType::MatchesWon, result.PlayerState == Common::MatchPlayerState::Won},
        {MissionType::TowersDestroyed, Engine::ToInt(done.TowersDestroyed)},
        {MissionType::MarchingCreepsDestroyed, Engine::ToInt(done.CreepsKilled)},
        {MissionType::SentinelsDestroyed, Engine::ToInt(done.SentinelsKilled)},
        {MissionType::CreditsSpent, done.CreditsSpent},
        {MissionType::DamageDealt, Engine::ToInt(done.DamageDealt)},
        {MissionType::ItemFullyUpgraded, done.UpgradesCompleted},
        {MissionType::MaraudersDestroyed, Engine::ToInt(done.MaraudersKilled)},
        {MissionType::HullPointsHealed, Engine::ToInt(done.HpRepaired)},
        {MissionType::ReaperDestroyed, Engine::ToInt(done.ReapersKilled)},
    };
    for (const auto& [counted, amount] : amounts)
        if (counted == type) return amount;
    return 0;
}

std::optional<MissionMode> MissionModeOf(Common::GameMode mode) {
    using enum Common::GameMode;
    if (mode == Solo || mode == Coop) return MissionMode::BotMatch;
    if (mode == NormalPvp || mode == RankedPvp) return MissionMode::Pvp;
    return {};
}

std::vector<ToClient::RewardStatus::ActivityRewardInfo> Describe(std::span<const Threshold> track) {
    std::vector<ToClient::RewardStatus::ActivityRewardInfo> infos;
    for (const auto& [points, pay] : track) infos.push_back({pay.Type, points, pay.Quantity, pay.ItemId});
    return infos;
}

}  // namespace

bool BeginDay(Account& account) {
    const int64_t today = Engine::Clock::UtcNow().Ticks / ticksPerDay;
    // Around midnight a clock may go back by a little. A day further ahead comes from one that has been set right
    // since.
    if (today == account.Day || today + 1 == account.Day) return false;

    // A completed mission is not lost because its player went to bed without claiming it.
    for (const Reward& reward : std::vector(account.Rewards))
        if (reward.Mission) Claim(account, reward.Id);
    std::erase_if(account.Rewards, [](const Reward& reward) {
        return reward.Mission || (reward.Claimed && reward.Class != RewardClass::RookieBonus);
    });

    // The calendar begins on a Monday.
    if (today / 7 != account.Day / 7) account.WeeklyActivity = 0;
    account.DailyActivity = 0;
    account.Day = today;
    AddMissions(account);
    UnlockRookieBonus(account);
    return true;
}

void CountMatch(Account& account, const FromServer::PlayerResult& result, Common::GameMode mode, TankRole role) {
    const auto missionMode = MissionModeOf(mode);
    if (!missionMode) return;
    for (Reward& reward : account.Rewards) {
        const auto& mission = reward.Mission;
        if (!mission) continue;
        const bool modeFits =
            mission->GameModeRestriction == MissionMode::Any || mission->GameModeRestriction == missionMode;
        const bool roleFits = mission->TankRoleRestriction == TankRole::Any || mission->TankRoleRestriction == role;
        if (modeFits && roleFits) Advance(reward, AmountFor(mission->MissionType, result));
    }
}

std::vector<ToClient::MissionStatus> OpenMissionsOf(const Account& account) {
    std::vector<ToClient::MissionStatus> missions;
    for (const Reward& reward : account.Rewards)
        if (reward.Mission && !reward.Claimed) missions.push_back(*reward.Mission);
    return missions;
}

void AddProfilePoints(Account& account, int64_t points) {
    const int32_t before = account.Profile.Level;
    account.Profile.Add(points, PointsForProfileLevel, MaxProfileLevel);
    for (int32_t level = before + 1; level <= account.Profile.Level; ++level) {
        AddReward(account, RewardClass::PlayerLevelUp, level, {BattlePoints(250 * level), BraskPoints(10 + 5 * level)})
            .EarnedAt = UnixNow();
    }
}

void AddLeaderboardReward(Account& account, int32_t rank, int32_t battlePoints) {
    AddReward(account, RewardClass::Leaderboard, rank, {BattlePoints(battlePoints)}).EarnedAt = UnixNow();
}

bool Claim(Account& account, int64_t rewardId) {
    const auto reward = std::ranges::find(account.Rewards, rewardId, &Reward::Id);
    if (reward == account.Rewards.end() || !reward->CanBeClaimed()) return false;
    reward->Claimed = true;
    // A copy, since activity points add rewards to the list.
    for (const Reward::Entry& entry : std::vector(reward->Entries)) Credit(account, entry);
    return true;
}

ToClient::RewardStatus RewardStatusOf(const Account& account) {
    ToClient::RewardStatus status;
    status.AccountEntitledToMissions = true;
    status.NextMissionAvailability = {{(account.Day + 1) * ticksPerDay}};
    status.DailyActivityPoints = account.DailyActivity;
    status.WeeklyActivityPoints = account.WeeklyActivity;
    status.DailyActivityRewards = Describe(dailyTrack);
    status.WeeklyActivityRewards = Describe(weeklyTrack);
    for (const Reward& reward : account.Rewards) {
        ToClient::RewardStatus::AccountReward& shown = status.AccountRewards.emplace_back();
        shown.Id = reward.Id;
        shown.Class = reward.Class;
        shown.Index = reward.Index;
        shown.RewardGuid.Bytes = {uint8_t(reward.Class), uint8_t(reward.Index)};
        shown.MissionReward = reward.Mission;
        shown.RewardEntries = reward.Entries;
        shown.Claimed = reward.Claimed;
        shown.Unlocked = reward.EarnedAt.has_value();
        if (reward.EarnedAt) shown.DateEarned = {Common::Util::UnixTimestampToDateTime(*reward.EarnedAt)};
    }
    return status;
}

void RestartMissions(Account& account) {
    std::erase_if(account.Rewards, [](const Reward& reward) { return reward.Mission.has_value(); });
    account.DailyActivity = 0;
    AddMissions(account);
}

void AddAllMissions(Account& account) {
    std::erase_if(account.Rewards, [](const Reward& reward) { return reward.Mission.has_value(); });
    std::set<MissionType> added;
    int32_t index = 0;
    for (const std::vector<MissionRow>& list : missionLists) {
        for (const MissionRow& row : list) {
            if (added.insert(row.Type).second) AddMission(account, row, index);
            ++index;
        }
    }
}

void UnlockAllRookieBonuses(Account& account) {
    std::erase_if(account.Rewards, [](const Reward& reward) { return reward.Class == RewardClass::RookieBonus; });
    AddRookieBonuses(account);
    for (Reward& reward : account.Rewards)
        if (reward.Class == RewardClass::RookieBonus) reward.EarnedAt = UnixNow();
}

}  // namespace Vornholt::Dev
