/*
 * Lets the client ask for the profile of a user, and the lobby agent report levels, points, match
 * history and achievements. ProfileLevel serves in two ways: as a message with its own tag and as
 * a part of UserProfile. ProfileLevelUp holds the values from before and after the rise, so it can
 * be shown without an earlier message.
 */
#pragma once

#include "protocol/lobby/base_message.h"
#include "protocol/lobby/leaderboards.h"
#include "protocol/lobby/match_result.h"
#include "protocol/lobby/tanks.h"

// Profile levels count from 0.
namespace Vornholt::LobbyAgentGameClientProtocol {

namespace GameClientToLobbyAgent {

struct RequestProfileData : BaseMessage {
    Text UserName;

    static void Fields(auto&& f) { f(1, Member<&RequestProfileData::UserName>); }
};

}  // namespace GameClientToLobbyAgent

namespace LobbyAgentToGameClient {

struct ProfileLevel : BaseMessage {
    // 0 is a real level as well as the default, so it can't serve as a sign of a missing value.
    int32_t Level = 0;
    int64_t NewProfilePointsSinceLastProfileLevelUp = 0;
    /// The former value of the line above, from which the progress bar starts.
    int64_t LastProfilePointsSinceLastProfileLevelUp = 0;
    /// 0 or less at the highest level.
    int64_t ProfilePointsForNextProfileLevelUp = 0;
    // Check for the highest level before dividing by the points for the next one, which can then
    // be 0.
    bool IsMaxLevel = false;

    static void Fields(auto&& f) {
        f(1, Member<&ProfileLevel::Level>);
        f(2, Member<&ProfileLevel::NewProfilePointsSinceLastProfileLevelUp>);
        f(3, Member<&ProfileLevel::LastProfilePointsSinceLastProfileLevelUp>);
        f(4, Member<&ProfileLevel::ProfilePointsForNextProfileLevelUp>);
        f(5, Member<&ProfileLevel::IsMaxLevel>);
    }
};

struct UserProfile : BaseMessage {
    Text UserName;
    // Null until a level is set, so check it before use. The type is qualified because the member
    // hides its name.
    std::shared_ptr<LobbyAgentToGameClient::ProfileLevel> ProfileLevel;
    std::vector<TankProfile> BestTanks;
    // Can be 0, so a win rate needs a check first. With 60 matches and 30 wins, integer division
    // would give 0 instead of one half.
    int32_t TotalMatches = 0;
    int32_t TotalWins = 0;
    std::vector<HistoricMatch> MatchHistory;
    std::optional<LeagueInfo> UserLeagueInfo;

    static void Fields(auto&& f) {
        f(1, Member<&UserProfile::UserName>);
        f(2, Member<&UserProfile::ProfileLevel>);
        f(3, Member<&UserProfile::BestTanks>);
        f(4, Member<&UserProfile::TotalMatches>);
        f(5, Member<&UserProfile::TotalWins>);
        f(6, Member<&UserProfile::MatchHistory>);
        f(7, Member<&UserProfile::UserLeagueInfo>);
    }
};

struct ProfileLevelUp : BaseMessage {
    // Three old values are followed by three new ones in the same order: level, points since the
    // last rise, points for a rise.
    int32_t OldProfileLevel = 0;
    int64_t OldProfileProfilePointsSinceLastProfileLevelUp = 0;
    int64_t OldProfilePointsForProfileLevelUp = 0;
    int32_t NewProfileLevel = 0;
    int64_t NewProfileProfilePointsSinceLastProfileLevelUp = 0;
    int64_t NewProfilePointsForProfileLevelUp = 0;
    // Wider than the two levels above: comparing with them is fine, but storing it in an int32_t
    // narrows it.
    int64_t MaxProfileLevel = 0;

    static void Fields(auto&& f) {
        f(1, Member<&ProfileLevelUp::OldProfileLevel>);
        f(2, Member<&ProfileLevelUp::OldProfileProfilePointsSinceLastProfileLevelUp>);
        f(3, Member<&ProfileLevelUp::OldProfilePointsForProfileLevelUp>);
        f(4, Member<&ProfileLevelUp::NewProfileLevel>);
        f(5, Member<&ProfileLevelUp::NewProfileProfilePointsSinceLastProfileLevelUp>);
        f(6, Member<&ProfileLevelUp::NewProfilePointsForProfileLevelUp>);
        f(7, Member<&ProfileLevelUp::MaxProfileLevel>);
    }
};

struct ProfileRewards : BaseMessage {
    int32_t CurrentLevel = 0;

    static void Fields(auto&& f) { f(1, Member<&ProfileRewards::CurrentLevel>); }
};

struct UserAchievements : BaseMessage {
    // Plain strings and not Text, so an entry can be empty but not unset.
    std::vector<std::string> Achievements;

    static void Fields(auto&& f) { f(1, Member<&UserAchievements::Achievements>); }
};

}  // namespace LobbyAgentToGameClient

}  // namespace Vornholt::LobbyAgentGameClientProtocol
