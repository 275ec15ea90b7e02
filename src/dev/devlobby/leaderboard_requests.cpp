// The boards of the season: the fastest victories against bots, and the most against people.

#include <algorithm>

#include "dev/devlobby/account_store.h"
#include "dev/devlobby/lobby_agent.h"
#include "dev/devlobby/rewards.h"
#include "dev/devlobby/settings.h"
#include "net/common/util.h"
#include "protocol/lobby/leaderboards.h"

namespace Vornholt::Dev {

namespace {

/// The best first.
using Board = std::vector<const Account*>;

constexpr int32_t shownRanks = 10;

/// What the ranks bring at the end of a season. The last one is open.
const std::vector<ToClient::RewardRank> rankRewards{
    {1, 1, 1, 2'000}, {2, 2, 3, 1'000}, {3, 4, shownRanks, 500}, {4, shownRanks + 1, INT32_MAX, 100}};

/// The board of those who have such a result in this season.
template <class TKey>
Board BoardOf(const AccountStore& accounts, int32_t SeasonRecord::*count, TKey keyOf) {
    Board board;
    for (const auto& [id, account] : accounts.All())
        if (account.Season.SeasonId == accounts.CurrentSeason().Id && account.Season.*count > 0)
            board.push_back(&account);
    std::ranges::stable_sort(board, {}, [&](const Account* account) { return keyOf(account->Season); });
    return board;
}

Board SoloBoard(const AccountStore& accounts) {
    return BoardOf(accounts, &SeasonRecord::SoloWins, [](const auto& season) { return season.BestSoloSeconds; });
}

Board PvpBoard(const AccountStore& accounts) {
    return BoardOf(accounts, &SeasonRecord::PvpMatches,
                   [](const auto& season) { return std::pair(-season.PvpWins, season.PvpMatches); });
}

/// Counts from 1; 0 for who is not on it.
int32_t RankOf(const Board& board, const Account& account) {
    const auto found = std::ranges::find(board, &account);
    return found == board.end() ? 0 : int32_t(found - board.begin()) + 1;
}

/// The first ranks, also those that nobody holds, and the player's own.
template <class TRow>
std::vector<TRow> RowsOf(const Board& board, int32_t ownRank, void (*fill)(TRow&, const SeasonRecord&)) {
    std::vector<TRow> rows;
    const auto add = [&](int32_t rank) {
        TRow& row = rows.emplace_back();
        row.Rank = rank;
        row.IsPlaceholder = rank > std::ssize(board);
        if (row.IsPlaceholder) return;
        const Account& account = *board[size_t(rank - 1)];
        row.AccountName = account.FullName();
        fill(row, account.Season);
    };
    for (int32_t rank = 1; rank <= shownRanks; ++rank) add(rank);
    if (ownRank > shownRanks) add(ownRank);
    return rows;
}

void FillSoloRow(ToClient::SoloLeagueEntryData& row, const SeasonRecord& season) {
    row.TankId = season.SoloTankId;
    row.BestMatchTime = {season.BestSoloSeconds * Engine::DateTime::TicksPerSecond};
    row.AverageMatchTime = {season.AllSoloSeconds / season.SoloWins * Engine::DateTime::TicksPerSecond};
}

void FillPvpRow(ToClient::PvpLeagueEntryData& row, const SeasonRecord& season) {
    row.TankId = season.PvpTankId;
    row.WinratePerCent = 100.f * float(season.PvpWins) / float(season.PvpMatches);
    row.Score = season.PvpWins;
}

int64_t SeasonEnd(const LobbyAgent& agent) {
    return agent.Accounts.CurrentSeason().Begin + int64_t{agent.Settings.SeasonHours} * 60 * 60;
}

ToClient::LeaderboardData LeaderboardsFor(const LobbyAgent& agent, const Account& account, bool withRows) {
    const Board solo = SoloBoard(agent.Accounts), pvp = PvpBoard(agent.Accounts);
    ToClient::LeaderboardData data;
    data.SoloPlayerRank = RankOf(solo, account);
    data.PvpPlayerRank = RankOf(pvp, account);
    data.IsParticipatingSolo = data.SoloPlayerRank > 0;
    data.IsParticipatingPvp = data.PvpPlayerRank > 0;
    if (withRows) {
        data.SoloLeagueData = RowsOf(solo, data.SoloPlayerRank, FillSoloRow);
        data.PvpLeagueData = RowsOf(pvp, data.PvpPlayerRank, FillPvpRow);
    }
    data.SoloRewardRanks = data.PvpRewardRanks = rankRewards;
    data.NextLeaderboardUpdateHours = 1;

    const AccountStore::Season& season = agent.Accounts.CurrentSeason();
    data.SeasonActive = true;
    data.SeasonId = season.Id;
    data.CurrentSeasonStartDate = {Common::Util::UnixTimestampToDateTime(season.Begin)};
    data.CurrentSeasonRemainingHours = double(SeasonEnd(agent) - UnixNow()) / (60 * 60);
    data.NextSeasonStartOffsetHours = data.CurrentSeasonRemainingHours;
    return data;
}

void RewardRanks(AccountStore& accounts, const Board& board) {
    for (int32_t rank = 1; const Account* account : board) {
        const auto tier = std::ranges::find_if(
            rankRewards, [&](const ToClient::RewardRank& reward) { return reward.MatchLeaderboardRank(rank); });
        AddLeaderboardReward(accounts.Edit(account->Id), rank++, tier->BattlePointsReward);
    }
}

}  // namespace

void AnswerLeaderboardRequests(LobbyAgent& agent) {
    using Request = FromClient::RequestLeaderboardData;
    agent.On<Request>([&agent](Session& session, const Request& request) {
        const bool isFull = request.Verbosity == Request::RequestType::Full;
        agent.Clients.Send(session, LeaderboardsFor(agent, agent.AccountOf(session), isFull));
    });
}

void EndSeasonIfDue(LobbyAgent& agent) {
    AccountStore::Season season = agent.Accounts.CurrentSeason();
    const int64_t now = UnixNow(), end = SeasonEnd(agent);
    // A begin that lies days ahead comes from a clock that has been set right since.
    if (season.Begin == 0 || season.Begin > now + 24 * 60 * 60) return agent.Accounts.BeginSeason({season.Id, now});
    if (now < end) return;
    RewardRanks(agent.Accounts, SoloBoard(agent.Accounts));
    RewardRanks(agent.Accounts, PvpBoard(agent.Accounts));
    // The next one follows at once, unless the lobby was away for longer than a season lasts.
    agent.Accounts.BeginSeason({season.Id + 1, now - end < end - season.Begin ? end : now});
    agent.Clients.NotifyAll(std::make_shared<ToClient::SeasonClosed>());
}

}  // namespace Vornholt::Dev
