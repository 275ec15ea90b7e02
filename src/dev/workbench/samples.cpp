/*
 * Makes filled-in data for screens and pop-ups that would otherwise need a finished match,
 * rewards, a season's end or news. Most values are fixed, but some come from the running client:
 * the match takes over the latest profile level, and the selection lists the components of the
 * resource manager. The match also uses the missions of the lobby's sample player, so both show
 * the same ones.
 */
#include "dev/workbench/samples.h"

#include "client/context/client_context.h"
#include "client/context/news.h"
#include "dev/devlobby/account.h"
#include "dev/devlobby/rules.h"
#include "dev/workbench/lobby_mock.h"
#include "engine/core/require.h"
#include "game/core/items/permanent_modifier_specification.h"
#include "game/core/loading/cached_resource_loader.h"
#include "net/common/global_statics.h"
#include "nls/nls_string_resource.h"
#include "nls/static_string_resource.h"
#include "protocol/lobby/account_information.h"
#include "ui/lobby/rewards/reward_pop_ups.h"

namespace Vornholt::Dev {

using Common::FilterAttribute;
using Common::GlobalStatics;
using Game::Client::Context;
using Game::Client::Data;

std::shared_ptr<ToClient::MatchFinished> SampleMatch() {
    const auto match = std::make_shared<ToClient::MatchFinished>();
    match->Result = ToClient::MatchFinishedResult::Victory;
    match->GameMode = Common::GameMode::NormalPvp;
    match->UpdatedTank = {"Tank024", 10, 900, ExperienceForTankLevel(10), {}};
    // One threshold for each level from 0 up to one below MaxTankLevel, in that order.
    for (int32_t level = 0; level < GlobalStatics::MaxTankLevel; ++level)
        match->UpdatedTank->TankLevelThresholds.push_back(ExperienceForTankLevel(level));
    match->GainedExperiencePoints = 700;
    // Both boosts are half of what was gained: 350 for 700 points of experience, and 210 for 420
    // battle points below.
    match->BoostExperiencePoints = match->PostBoostExperiencePoints = 350;
    match->GainedBattlePoints = 420;
    match->BoostBattlePoints = match->PostBoostBattlePoints = 210;
    match->PostMatchBoostEnabled = true;
    match->GainedProfilePoints = 90;
    match->GainedComponentIds = {{"ComponentTier01Variant01", 2}, {"ComponentTier01Variant04", 1}};
    match->MatchRewardEntries = {{Common::RewardTitle::FirstStrike, 20, 10, 5, 1},
                                 {Common::RewardTitle::TankKills, 60, 30, 5, 4},
                                 {Common::RewardTitle::MatchWon, 100, 100, 20, 1}};
    match->ProfileData = Data().ProfileLevel.Latest();
    match->StoreRatingRequest.emplace();
    // Both lists start out equal, and only the earlier one is changed afterwards.
    match->MissionStatusAfterMatch = match->MissionStatusBeforeMatch = SampleMissions();
    // Halving makes every mission with progress advance during the match. The division drops the
    // remainder: 324 becomes 162, and 1 of 1 becomes 0 of 1, so that a finished mission looks as
    // if this match had finished it.
    for (ToClient::MissionStatus& before : match->MissionStatusBeforeMatch) before.Progress /= 2;
    return match;
}

std::shared_ptr<ToClient::RewardStatus> SampleSupplyDrop() {
    const auto status = std::make_shared<ToClient::RewardStatus>();
    // Shows three states in one week: days 0 to 2 are unlocked and claimed, day 3 is unlocked and
    // can still be claimed, and days 4 to 6 are locked. Ids start at 1, the index at 0.
    for (int32_t day = 0; day < 7; ++day) {
        ToClient::RewardStatus::AccountReward& reward = status->AccountRewards.emplace_back();
        reward.Id = day + 1;
        reward.Class = Common::RewardClass::RookieBonus;
        reward.Index = day;
        reward.RewardEntries = {{Common::RewardType::BattlePoints, "", 500}};
        reward.Claimed = day < 3;
        reward.Unlocked = day < 4;
    }
    return status;
}

std::shared_ptr<UI::RewardRanksPopupViewModel> SampleRewardRanks() {
    const auto popUp = std::make_shared<UI::RewardRanksPopupViewModel>();
    popUp->Title = "Reward Ranks for Solo Leaderboard of Season 8";
    for (const auto& [ranks, points] :
         std::initializer_list<std::pair<const char*, const char*>>{{"Rank 1", "15000"},
                                                                    {"Rank 2", "12000"},
                                                                    {"Rank 3", "10000"},
                                                                    {"Rank 4 - Rank 5", "8000"},
                                                                    {"Rank 6 - Rank 7", "7000"},
                                                                    {"Rank 8 - Rank 9", "6000"},
                                                                    {"Rank 10 - Rank 99", "3000"},
                                                                    {"Rank 100 - Rank 999", "2000"},
                                                                    {"Rank 1000 - Rank 7893", "1000"},
                                                                    {"Rank 7894 - Rank 9999", "500"}}) {
        // The list owns the row, and the reference only serves to fill it during this turn.
        UI::RewardRankItemViewModel& row =
            *popUp->RewardRanks.emplace_back(std::make_shared<UI::RewardRankItemViewModel>());
        row.RanksText = ranks;
        row.BattlePointsRewardText = points;
        // The new row is already counted, so this picks the sixth one, "Rank 8 - Rank 9".
        row.HasHighlight = popUp->RewardRanks.size() == 6;
    }
    return popUp;
}

std::shared_ptr<Game::Client::News> SampleNews() {
    std::vector<Game::Client::NewsEntry> entries;
    for (const char* icon : {"tank", "event", "event", "tank", "tank", "event"}) {
        Game::Client::NewsEntry& entry = entries.emplace_back();
        // The new entry is counted already, so the first is one day old and the sixth six days,
        // which puts the newest on top. The headlines run from "News 01" to "News 06" by the same
        // count.
        entry.timestamp = UnixNow() - int64_t(entries.size()) * 86'400;
        entry.icon = icon;
        entry.headline = "News 0" + std::to_string(entries.size());
    }
    // Only the newest entry gets a text. The blank line in it separates two paragraphs.
    entries.front().text =
        "The first paragraph tells what has changed, and is long enough to need more than one line of the screen.\n\n"
        "The second one says when.";
    return std::make_shared<Game::Client::News>(std::move(entries));
}

UI::GenericSelection SampleSelection() {
    // Captures nothing and asks the context when it is called, so it can be kept and run after
    // this function has returned. The resource manager has to be there by then.
    const auto makeEntries = [] {
        std::vector<UI::SelectionEntry> entries;
        for (const auto* component : Context().ResourceManager().Components()) {
            // Counts on from Tier01, so level 1 gives Tier01 itself and level 3 the value two
            // further on. This holds only while the tiers have consecutive values and levels start
            // at 1.
            const auto tier = FilterAttribute(int32_t(FilterAttribute::Tier01) + component->Level - 1);
            // The number before the tier runs from 0 to 10 and then starts over, so the twelfth
            // entry has 0 again. It is taken before the entry is added.
            entries.push_back({component->Id, component->Icon, NLS::Localize(component->Name),
                               component->DescriptionString(), int32_t(entries.size() % 11), tier});
        }
        return entries;
    };
    return {.SelectionCategory = UI::GenericSelectionCategory::Components,
            .CategoryTitle = StaticStringResource::GenericSelectionTitleComponent.ResourceId(),
            .MakeEntries = makeEntries};
}

}  // namespace Vornholt::Dev
