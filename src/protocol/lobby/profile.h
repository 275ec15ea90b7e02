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

    static void Fields(auto&& f) { f(1, "UserName", &RequestProfileData::UserName); }
};

}  // namespace GameClientToLobbyAgent

namespace LobbyAgentToGameClient {

struct ProfileLevel : BaseMessage {
    int32_t Level = 0;
    int64_t NewProfilePointsSinceLastProfileLevelUp = 0;
    /// The former value of the line above, from which the progress bar starts.
    int64_t LastProfilePointsSinceLastProfileLevelUp = 0;
    /// 0 or less at the highest level.
    int64_t ProfilePointsForNextProfileLevelUp = 0;
    bool IsMaxLevel = false;

    static void Fields(auto&& f) {
        f(1, "Level", &ProfileLevel::Level);
        f(2, "NewProfilePointsSinceLastProfileLevelUp", &ProfileLevel::NewProfilePointsSinceLastProfileLevelUp);
        f(3, "LastProfilePointsSinceLastProfileLevelUp", &ProfileLevel::LastProfilePointsSinceLastProfileLevelUp);
        f(4, "ProfilePointsForNextProfileLevelUp", &ProfileLevel::ProfilePointsForNextProfileLevelUp);
        f(5, "IsMaxLevel", &ProfileLevel::IsMaxLevel);
    }
};

struct UserProfile : BaseMessage {
    Text UserName;
    std::shared_ptr<LobbyAgentToGameClient::ProfileLevel> ProfileLevel;
    std::vector<TankProfile> BestTanks;
    int32_t TotalMatches = 0;
    int32_t TotalWins = 0;
    std::vector<HistoricMatch> MatchHistory;
    std::optional<LeagueInfo> UserLeagueInfo;

    static void Fields(auto&& f) {
        f(1, "UserName", &UserProfile::UserName);
        f(2, "ProfileLevel", &UserProfile::ProfileLevel);
        f(3, "BestTanks", &UserProfile::BestTanks);
        f(4, "TotalMatches", &UserProfile::TotalMatches);
        f(5, "TotalWins", &UserProfile::TotalWins);
        f(6, "MatchHistory", &UserProfile::MatchHistory);
        f(7, "UserLeagueInfo", &UserProfile::UserLeagueInfo);
    }
};

struct ProfileLevelUp : BaseMessage {
    int32_t OldProfileLevel = 0;
    int64_t OldProfileProfilePointsSinceLastProfileLevelUp = 0;
    int64_t OldProfilePointsForProfileLevelUp = 0;
    int32_t NewProfileLevel = 0;
    int64_t NewProfileProfilePointsSinceLastProfileLevelUp = 0;
    int64_t NewProfilePointsForProfileLevelUp = 0;
    int64_t MaxProfileLevel = 0;

    static void Fields(auto&& f) {
        f(1, "OldProfileLevel", &ProfileLevelUp::OldProfileLevel);
        f(2, "OldProfileProfilePointsSinceLastProfileLevelUp",
          &ProfileLevelUp::OldProfileProfilePointsSinceLastProfileLevelUp);
        f(3, "OldProfilePointsForProfileLevelUp", &ProfileLevelUp::OldProfilePointsForProfileLevelUp);
        f(4, "NewProfileLevel", &ProfileLevelUp::NewProfileLevel);
        f(5, "NewProfileProfilePointsSinceLastProfileLevelUp",
          &ProfileLevelUp::NewProfileProfilePointsSinceLastProfileLevelUp);
        f(6, "NewProfilePointsForProfileLevelUp", &ProfileLevelUp::NewProfilePointsForProfileLevelUp);
        f(7, "MaxProfileLevel", &ProfileLevelUp::MaxProfileLevel);
    }
};

struct ProfileRewards : BaseMessage {
    int32_t CurrentLevel = 0;

    static void Fields(auto&& f) { f(1, "CurrentLevel", &ProfileRewards::CurrentLevel); }
};

struct UserAchievements : BaseMessage {
    std::vector<std::string> Achievements;

    static void Fields(auto&& f) { f(1, "Achievements", &UserAchievements::Achievements); }
};

}  // namespace LobbyAgentToGameClient

}  // namespace Vornholt::LobbyAgentGameClientProtocol
