/*
 * Turns the lobby's leaderboard data into the rows, rewards and reward table of one league. The
 * constructor picks the solo or the versus half of the data. ReadTable then makes a row of each
 * entry, takes the player's score and reward from them, and splits the first ten rows into three
 * and seven. Both kinds of entry share one template, and the ReadFigures overloads hold what
 * differs. Rank must be set before ReadTable runs, since the reward is found by comparing ranks,
 * while the score is found by the player's name.
 */
#include "ui/lobby/leaderboards/league_view_model.h"

#include <algorithm>

#include "client/context/client_statics.h"
#include "client/context/named_colors.h"
#include "game/core/records/tank_specification.h"
#include "protocol/lobby/leaderboards.h"
#include "ui/lobby/rewards/reward_pop_ups.h"
#include "ui/lobby/screen_helpers.h"

namespace Vornholt::UI {

using FromLobby::PvpLeagueEntryData;
using FromLobby::RewardRank;
using FromLobby::SoloLeagueEntryData;
using TierList = std::vector<RewardRank>;

static_assert(Engine::Registered<RankItemViewModel, LeagueViewModel>);

namespace {

constexpr size_t topRankCount = 3, shownRankCount = 10;

/// Without the hours, which no match lasts.
std::string MinutesAndSeconds(Net::TimeSpan time) {
    // Whole seconds, so a fraction is dropped: 125.9 seconds become 125, which gives 125 / 60 % 60
    // = 2 and 125 % 60 = 5, shown as 02:05.
    const int64_t seconds = time.Ticks / Engine::DateTime::TicksPerSecond;
    return Engine::Format("{0:00}:{1:00}", seconds / 60 % 60, seconds % 60);
}

void ReadFigures(RankItemViewModel& row, const SoloLeagueEntryData& entry) {
    row.Score = MinutesAndSeconds(entry.BestMatchTime);
    row.Average = MinutesAndSeconds(entry.AverageMatchTime);
}

void ReadFigures(RankItemViewModel& row, const PvpLeagueEntryData& entry) {
    row.Score = std::to_string(entry.Score);
    // A rank that nobody holds gets a plain 0%, while a held one shows two decimals.
    row.Average = entry.IsPlaceholder ? "0%" : Engine::FormatLocal("{0:0.00}%", entry.WinratePerCent);
}

// The first matching tier wins, so their order counts if two overlap. A rank outside all of them
// earns 0.
int32_t RewardFor(int32_t rank, const TierList& tiers) {
    const auto tier =
        std::ranges::find_if(tiers, [&](const RewardRank& each) { return each.MatchLeaderboardRank(rank); });
    return tier == tiers.end() ? 0 : tier->BattlePointsReward;
}

template <class Entry>
std::shared_ptr<RankItemViewModel> MakeRankItemViewModel(const Entry& entry, const TierList& tiers) {
    const auto row = std::make_shared<RankItemViewModel>();
    row->Rank = entry.Rank;
    row->BattlePointsReward = RewardFor(entry.Rank, tiers);
    row->IsPlaceHolder = entry.IsPlaceholder;
    // IsLocalPlayer and OpenProfileCommand need the name with its suffix. The display name is cut
    // from it and so has to come second.
    row->FullPlayerName =
        entry.IsPlaceholder ? Strings::LeaderboardPlaceholderPlayerName() : entry.AccountName.value_or("");
    row->DisplayPlayerName = Game::Client::ClientStatics::RemoveSuffix(row->FullPlayerName);
    if (!entry.IsPlaceholder) row->TankId = entry.TankId.value_or("");
    ReadFigures(*row, entry);
    return row;
}

/// From this tier on a range of ranks is shown without its end.
int32_t GetMaxRewardRank(const TierList& tiers) {
    // A tier whose lower bound is 0 gets no row in the pop-up, so the last one shown is the number
    // before it: if tier 5 has the 0, the result is 4. Without such a tier the last one counts,
    // and an empty list gives 0.
    for (const RewardRank& tier : tiers)
        if (tier.MinLeaderboardRank == 0) return tier.Rank - 1;
    return tiers.empty() ? 0 : tiers.back().Rank;
}

std::string MakeRewardRank(const RewardRank& tier, int32_t maxRank) {
    // With maxRank 3, a tier 1 from 1 to 1 shows the single rank, a tier 2 from 2 to 10 shows both
    // ends, and a tier 3 from 11 to 50 shows 11+.
    if (tier.MinLeaderboardRank == tier.MaxLeaderboardRank)
        return Strings::RankRangeSingleRankFormatMin(tier.MinLeaderboardRank);
    if (tier.Rank < maxRank) return Strings::RankRangeFormatMinMax(tier.MinLeaderboardRank, tier.MaxLeaderboardRank);
    return Strings::RankRangeSingleRankFormatMin(std::to_string(tier.MinLeaderboardRank) + "+");
}

std::shared_ptr<RewardRanksPopupViewModel> MakeRewardRanksViewModel(std::string title, const TierList& tiers,
                                                                    int32_t playerRank) {
    const auto popUp = std::make_shared<RewardRanksPopupViewModel>();
    popUp->Title = std::move(title);
    for (const RewardRank& tier : tiers) {
        // A tier skipped here still reaches GetMaxRewardRank below, which gets the full list
        // because it needs the 0 to find the last shown tier.
        if (tier.MinLeaderboardRank == 0 || tier.MaxLeaderboardRank == 0) continue;
        auto& row = *popUp->RewardRanks.emplace_back(std::make_shared<RewardRankItemViewModel>());
        row.RanksText = MakeRewardRank(tier, GetMaxRewardRank(tiers));
        row.BattlePointsRewardText = std::to_string(tier.BattlePointsReward);
        // A player without a rank has 0 here, and the first check keeps that from highlighting a
        // row.
        row.HasHighlight = playerRank >= 1 && tier.MatchLeaderboardRank(playerRank);
    }
    return popUp;
}

}  // namespace

Ref<Sprite> RankItemViewModel::RankIcon() const {
    const LeagueTabResources& images = MetaGameInterfaceResources::Instance()->LeagueTabResources;
    const Ref<Sprite> medals[] = {images.Rank1Image, images.Rank2Image, images.Rank3Image};
    // The range check guards the index: rank 1 takes medal 0, rank 3 takes medal 2, and other
    // ranks get an empty reference.
    return Rank >= 1 && Rank <= 3 ? medals[Rank - 1] : Ref<Sprite>();
}

Ref<Sprite> RankItemViewModel::TankIcon() const {
    const auto* tank = Records().GetTankSpecification(TankId);
    return tank ? tank->IconTexture : Records().GetUnknownTankIcon();
}

// Compares full names, since two players can look alike once the suffix is gone.
bool RankItemViewModel::IsLocalPlayer() const { return FullPlayerName == Data().FullUsername(); }

Engine::Color RankItemViewModel::DisplayPlayerNameColor() const {
    return IsLocalPlayer() ? Game::Client::NamedColors::Yellow : Game::Client::NamedColors::White;
}

Command RankItemViewModel::OpenProfileCommand() const {
    // The qualified name reaches the free function, which this method's own name hides.
    return IsPlaceHolder ? std::make_shared<NotAvailableCommand>() : UI::OpenProfileCommand(FullPlayerName);
}

LeagueViewModel::LeagueViewModel(Kind kind, const FromLobby::LeaderboardData& data) {
    if (kind == Kind::Solo) {
        Rank = data.SoloPlayerRank;
        IsParticipating = data.IsParticipatingSolo;
        // Stays as it is if the table holds no row of the player.
        Score = "00:00";
        ReadTable(data.SoloLeagueData, data.SoloRewardRanks);
        ShowRewardRanksCommand = UI::ShowRewardRanksCommand(MakeRewardRanksViewModel(
            Strings::SoloRewardRanksTitleFormatSeasonId(data.SeasonId), data.SoloRewardRanks, Rank));
    } else {
        Rank = data.PvpPlayerRank;
        IsParticipating = data.IsParticipatingPvp;
        Score = "0";
        ReadTable(data.PvpLeagueData, data.PvpRewardRanks);
        ShowRewardRanksCommand = UI::ShowRewardRanksCommand(MakeRewardRanksViewModel(
            Strings::PvpRewardRanksTitleFormatSeasonId(data.SeasonId), data.PvpRewardRanks, Rank));
    }
}

/// The lobby appends the player's own entry to the first ten.
template <class Entry>
void LeagueViewModel::ReadTable(const std::vector<Entry>& entries, const TierList& tiers) {
    RankList rows;
    for (const Entry& entry : entries) {
        rows.push_back(MakeRankItemViewModel(entry, tiers));
        if (entry.Rank == Rank)
            RewardItems.push_back(std::make_shared<RewardItemViewModel>(Common::RewardType::BattlePoints, "",
                                                                        rows.back()->BattlePointsReward));
    }
    // Must happen before the cut to ten, because the player's own row can be the eleventh.
    const auto own = std::ranges::find_if(rows, [](const auto& row) { return row->IsLocalPlayer(); });
    if (own != rows.end()) Score = (*own)->Score;

    rows.resize(std::min(rows.size(), shownRankCount));
    // Of 11 rows 10 are left, 3 for TopRanks and 7 for Ranks. With 2 rows the split falls at their
    // end and Ranks stays empty.
    const auto rest = rows.begin() + ptrdiff_t(std::min(rows.size(), topRankCount));
    TopRanks.assign(rows.begin(), rest);
    Ranks.assign(rest, rows.end());
}

}  // namespace Vornholt::UI
