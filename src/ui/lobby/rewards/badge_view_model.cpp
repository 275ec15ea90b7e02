/*
 * Turns a match's reward entries into badges, and a badge into the title, text, icon and rank that
 * the screen shows. BadgeFor picks the type from a table of titles and least counts. The view
 * model stores that type with its points and looks the rest up at each call, so RewardType has to
 * be set before any of its getters is of use.
 */
#include "ui/lobby/rewards/badge_view_model.h"

#include "ui/lobby/screen_helpers.h"
#include "ui/widgets/user_interface_helper.h"

namespace Vornholt::UI {

namespace {

static_assert(Engine::Registered<BadgeViewModel>);

using Title = Common::RewardTitle;

/// Among the rows of a title, the last one whose count is reached applies.
constexpr struct {
    Common::RewardTitle Title;
    BadgeType Badge;
    // A row that gives no count applies whatever the entry's counter says. Rows that share a title
    // have to stand in rising order of this count, because BadgeFor lets a later match replace an
    // earlier one.
    int32_t LeastCount = INT32_MIN;
} badges[] = {
    {Title::CloseDefeat, BadgeType::VictoryBronze},
    {Title::MatchWon, BadgeType::VictorySilver},
    {Title::SuperiorWin, BadgeType::VictoryGold},
    {Title::FirstStrike, BadgeType::FirstStrike},
    {Title::FirstCombat, BadgeType::FirstCombat},
    {Title::FirstTowerDestroyed, BadgeType::FirstTowerDestroyed},
    {Title::MostDamageDealt, BadgeType::MostDamageDealt},
    {Title::MostDamageReceived, BadgeType::MostDamageReceived},
    {Title::MostKillsOnTeam, BadgeType::MostKills},
    {Title::MostAssistsOnTeam, BadgeType::MostAssists},
    {Title::FewestDeathsOnTeam, BadgeType::FewestDeaths},
    {Title::PerfectMatch, BadgeType::PerfectMatch},
    {Title::TeamWipe, BadgeType::TeamWipe},
    {Title::Survivor, BadgeType::Survivor},
    {Title::Revenge, BadgeType::Revenge},
    {Title::ReaperKilled, BadgeType::ReaperKilled},
    {Title::TankKills, BadgeType::KillsBronze, 3},
    {Title::TankKills, BadgeType::KillsSilver, 6},
    {Title::TankKills, BadgeType::KillsGold, 10},
    {Title::KillAssists, BadgeType::AssistsBronze, 3},
    {Title::KillAssists, BadgeType::AssistsSilver, 6},
    {Title::KillAssists, BadgeType::AssistsGold, 10},
    {Title::PlayerRepairedSummedHitpoints, BadgeType::RepairedAllyBronze, 1},
    {Title::PlayerRepairedSummedHitpoints, BadgeType::RepairedAllySilver, 3},
    {Title::PlayerRepairedSummedHitpoints, BadgeType::RepairedAllyGold, 5},
    {Title::PlayerCleansed, BadgeType::CleansedBronze, 1},
    {Title::PlayerCleansed, BadgeType::CleansedSilver, 3},
    {Title::PlayerCleansed, BadgeType::CleansedGold, 5},
    {Title::DamageTaken, BadgeType::DamageTakenBronze, 1},
    {Title::DamageTaken, BadgeType::DamageTakenSilver, 3},
    {Title::DamageTaken, BadgeType::DamageTakenGold, 5},
    {Title::TowersDestroyed, BadgeType::TowersDestroyedBronze, 1},
    {Title::TowersDestroyed, BadgeType::TowersDestroyedSilver, 2},
    {Title::Killstreak, BadgeType::KillStreakBronze, 3},
    {Title::Killstreak, BadgeType::KillStreakSilver, 4},
    {Title::Killstreak, BadgeType::KillStreakGold, 5},
};

}  // namespace

// Goes through the whole table without stopping at the first hit. TankKills with a counter of 7
// passes the rows for 3 and 6 but not the one for 10, so it earns KillsSilver; with a counter of 2
// it passes none and earns no badge.
BadgeType BadgeFor(const FromLobby::MatchRewardEntry& entry, std::span<const FromLobby::MatchRewardEntry> allEntries) {
    const bool isSuperior =
        std::ranges::count(allEntries, Title::SuperiorWin, &FromLobby::MatchRewardEntry::RewardTitleId);
    // A match that lists both titles shows its victory once: the gold badge of SuperiorWin stands,
    // and the silver one of MatchWon is dropped.
    if (entry.RewardTitleId == Title::MatchWon && isSuperior) return BadgeType::None;
    BadgeType best = BadgeType::None;
    for (const auto& row : badges)
        if (row.Title == entry.RewardTitleId && entry.GenericCounter >= row.LeastCount) best = row.Badge;
    return best;
}

std::string BadgeViewModel::RewardTitle() const { return UserInterfaceHelper::GetBadgeTitle(RewardType); }

std::string BadgeViewModel::RewardDescription() const {
    return Strings::BadgeFormat(UserInterfaceHelper::GetBadgeDescription(RewardType), BPPoints, XPPoints);
}

Ref<Sprite> BadgeViewModel::RewardIcon() const { return UserInterfaceHelper::GetBadgeIcon(RewardType); }
int32_t BadgeViewModel::RewardSortValue() const { return UserInterfaceHelper::GetBadgeSortValue(RewardType); }

}  // namespace Vornholt::UI
