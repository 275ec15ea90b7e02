/*
 * Shows how players rank, in two separate ways. The ranking goes by league: RequestRankingMetaInfo
 * asks for the member counts of the leagues, RequestRanking for the entries of one, which arrive
 * as RankInfo in a RankingList. The leaderboard goes by season: RequestLeaderboardData asks for a
 * LeaderboardData with a solo and a PvP board. RankInfo and the board entries are not messages
 * themselves; they have their own Fields and travel in the vectors of a message.
 */
#pragma once

#include "protocol/lobby/base_message.h"
#include "protocol/lobby/rewards.h"

namespace Vornholt::LobbyAgentGameClientProtocol {

namespace GameClientToLobbyAgent {

// MaxPageIndex is a last index, not a count: 2 asks for pages 0, 1 and 2, and the default 0 still
// asks for one page. Set LeagueNr, since leagues count from 1 and its default 0 names none.
struct RequestRanking : BaseMessage {
    Text UserName;
    int32_t LeagueNr = 0;
    /// The answer holds all pages up to this one, which count from 0.
    int32_t MaxPageIndex = 0;

    RequestRanking() = default;
    RequestRanking(Text userName, int32_t leagueNr, int32_t maxPageIndex)
        : UserName(std::move(userName)), LeagueNr(leagueNr), MaxPageIndex(maxPageIndex) {}

    static void Fields(auto&& f) {
        f(1, Member<&RequestRanking::UserName>);
        f(2, Member<&RequestRanking::LeagueNr>);
        f(3, Member<&RequestRanking::MaxPageIndex>);
    }
};

// LeaderboardData does not repeat the verbosity, so a client that needs to know which form it got
// has to remember what it asked for.
struct RequestLeaderboardData : BaseMessage {
    CLASS_ENUM(RequestType, int32_t, Full, Short);

    RequestType Verbosity{};

    static void Fields(auto&& f) { f(1, Member<&RequestLeaderboardData::Verbosity>); }
};

struct RequestRankingMetaInfo : EmptyMessage {};

}  // namespace GameClientToLobbyAgent

namespace LobbyAgentToGameClient {

/// What the entries of both boards have in common.
struct ILeagueEntryData {
    int32_t Rank = 0;
    /// Full name of the player.
    Text AccountName;
    Text TankId;
};

struct RankInfo {
    /// Counts from 0.
    int32_t Rank = 0;
    int32_t Rating = 0;
    Text PlayerName;
    int32_t LeagueNr = 0;
    int64_t AccountId = 0;

    /// Ascending by rating: -1, 0 or 1; 1 when the other is absent.
    int32_t CompareTo(const RankInfo* other) const;

    static void Fields(auto&& f) {
        f(1, Member<&RankInfo::Rank>);
        f(2, Member<&RankInfo::Rating>);
        f(3, Member<&RankInfo::PlayerName>);
        f(4, Member<&RankInfo::LeagueNr>);
        f(5, Member<&RankInfo::AccountId>);
    }
};

struct RankingList : BaseMessage {
    std::vector<RankInfo> rankList;

    static void Fields(auto&& f) { f(1, Member<&RankingList::rankList>); }
};

// League n is at index n - 1, so league 3 is at index 2. Check n against the size first; the
// vector is empty in a default message.
struct RankingMetaInfo : BaseMessage {
    /// League numbers count from 1: the first entry is league 1.
    std::vector<int32_t> leagueMemberCount;

    static void Fields(auto&& f) { f(1, Member<&RankingMetaInfo::leagueMemberCount>); }
};

// A part of RankInfo under other numbers: Rating is 3 here and 2 there, LeagueNr 2 here and 4
// there.
struct LeagueInfo {
    int32_t Rank = 0;
    int32_t LeagueNr = 0;
    int32_t Rating = 0;

    static void Fields(auto&& f) {
        f(1, Member<&LeagueInfo::Rank>);
        f(2, Member<&LeagueInfo::LeagueNr>);
        f(3, Member<&LeagueInfo::Rating>);
    }
};

// The base has no Fields, so its members are listed here as 1 to 3, and likewise in
// SoloLeagueEntryData; a member added to the base must be listed in both. The win rate is a
// percentage: 37 wins in 50 matches make 74, not 0.74.
struct PvpLeagueEntryData : ILeagueEntryData {
    /// 0 to 100.
    float WinratePerCent = 0;
    int32_t Score = 0;
    /// Nobody holds the rank.
    bool IsPlaceholder = false;

    static void Fields(auto&& f) {
        f(1, Member<&PvpLeagueEntryData::Rank>);
        f(2, Member<&PvpLeagueEntryData::AccountName>);
        f(3, Member<&PvpLeagueEntryData::TankId>);
        f(4, Member<&PvpLeagueEntryData::WinratePerCent>);
        f(5, Member<&PvpLeagueEntryData::Score>);
        f(6, Member<&PvpLeagueEntryData::IsPlaceholder>);
    }
};

struct SoloLeagueEntryData : ILeagueEntryData {
    Net::TimeSpan BestMatchTime;
    Net::TimeSpan AverageMatchTime;
    /// Nobody holds the rank.
    bool IsPlaceholder = false;

    static void Fields(auto&& f) {
        f(1, Member<&SoloLeagueEntryData::Rank>);
        f(2, Member<&SoloLeagueEntryData::AccountName>);
        f(3, Member<&SoloLeagueEntryData::TankId>);
        f(4, Member<&SoloLeagueEntryData::BestMatchTime>);
        f(5, Member<&SoloLeagueEntryData::AverageMatchTime>);
        f(6, Member<&SoloLeagueEntryData::IsPlaceholder>);
    }
};

/// The boards of the season. All hours count from the receipt of the message.
struct LeaderboardData : BaseMessage {
    std::vector<SoloLeagueEntryData> SoloLeagueData;
    std::vector<PvpLeagueEntryData> PvpLeagueData;
    // A value of 1.5 received at 14:00 means 15:30. It does not count down by itself, so keep the
    // time of receipt with the message.
    double NextLeaderboardUpdateHours = 0;
    bool SeasonActive = false;
    Net::DateTimeOffset CurrentSeasonStartDate;
    double CurrentSeasonRemainingHours = 0;
    double NextSeasonStartOffsetHours = 0;
    int32_t MinProfileLevelForLeaderboard = 0;
    int32_t SoloPlayerRank = 0;
    int32_t PvpPlayerRank = 0;
    int64_t SeasonId = 0;
    bool IsParticipatingSolo = false;
    bool IsParticipatingPvp = false;
    std::vector<RewardRank> SoloRewardRanks;
    std::vector<RewardRank> PvpRewardRanks;

    static void Fields(auto&& f) {
        f(1, Member<&LeaderboardData::SoloLeagueData>);
        f(2, Member<&LeaderboardData::PvpLeagueData>);
        f(3, Member<&LeaderboardData::NextLeaderboardUpdateHours>);
        f(4, Member<&LeaderboardData::SeasonActive>);
        f(5, Member<&LeaderboardData::CurrentSeasonStartDate>);
        f(6, Member<&LeaderboardData::CurrentSeasonRemainingHours>);
        f(7, Member<&LeaderboardData::NextSeasonStartOffsetHours>);
        f(8, Member<&LeaderboardData::MinProfileLevelForLeaderboard>);
        f(9, Member<&LeaderboardData::SoloPlayerRank>);
        f(10, Member<&LeaderboardData::PvpPlayerRank>);
        f(11, Member<&LeaderboardData::SeasonId>);
        f(12, Member<&LeaderboardData::IsParticipatingSolo>);
        f(13, Member<&LeaderboardData::IsParticipatingPvp>);
        f(14, Member<&LeaderboardData::SoloRewardRanks>);
        f(15, Member<&LeaderboardData::PvpRewardRanks>);
    }
};

/// The state of the season alone; LeaderboardData has it, too.
struct SeasonData : BaseMessage {
    bool SeasonActive = false;
    Net::DateTimeOffset CurrentSeasonStartDate;
    double CurrentSeasonRemainingHours = 0;
    double NextSeasonStartOffsetHours = 0;
    int64_t SeasonId = 0;

    // The numbers differ from LeaderboardData: SeasonActive is 1 here and 4 there, SeasonId 5 here
    // and 11 there, so one list cannot replace the other.
    static void Fields(auto&& f) {
        f(1, Member<&SeasonData::SeasonActive>);
        f(2, Member<&SeasonData::CurrentSeasonStartDate>);
        f(3, Member<&SeasonData::CurrentSeasonRemainingHours>);
        f(4, Member<&SeasonData::NextSeasonStartOffsetHours>);
        f(5, Member<&SeasonData::SeasonId>);
    }
};

// Does not say which season has closed; SeasonData and LeaderboardData carry the SeasonId.
struct SeasonClosed : EmptyMessage {};

}  // namespace LobbyAgentToGameClient

}  // namespace Vornholt::LobbyAgentGameClientProtocol
