#pragma once

#include "net/common/match.h"
#include "net/common/rewards.h"
#include "protocol/lobby/base_message.h"
#include "protocol/lobby/connection.h"
#include "protocol/lobby/missions.h"
#include "protocol/lobby/tanks.h"

// BP is short for battle points, XP for experience points.
namespace Vornholt::LobbyAgentGameClientProtocol {

namespace GameClientToLobbyAgent {

struct MatchFinishedAck : BaseMessage {
    int64_t AccountId = 0;
    int64_t MatchId = 0;

    static void Fields(auto&& f) {
        f(1, "AccountId", &MatchFinishedAck::AccountId);
        f(2, "MatchId", &MatchFinishedAck::MatchId);
    }
};

struct RequestMatchDetails : BaseMessage {
    int64_t MatchId = 0;

    static void Fields(auto&& f) { f(1, "MatchId", &RequestMatchDetails::MatchId); }
};

/// Sent twice: first to learn the price, then confirmed with the price that the player saw.
struct PurchasePostBattleBoostRequest : BaseMessage {
    bool PurchaseConfirmed = false;
    int32_t ExpectedPriceBraskPoints = 0;
    int32_t ExpectedPriceBattlePoints = 0;

    static void Fields(auto&& f) {
        f(1, "PurchaseConfirmed", &PurchasePostBattleBoostRequest::PurchaseConfirmed);
        f(2, "ExpectedPriceBraskPoints", &PurchasePostBattleBoostRequest::ExpectedPriceBraskPoints);
        f(3, "ExpectedPriceBattlePoints", &PurchasePostBattleBoostRequest::ExpectedPriceBattlePoints);
    }
};

}  // namespace GameClientToLobbyAgent

namespace LobbyAgentToGameClient {

struct ProfileLevel;

ENUM(MatchFinishedResult, int32_t, Invalid, Victory, Defeat, Abort);

struct MatchRewardEntry {
    Common::RewardTitle RewardTitleId{};
    int32_t XPPoints = 0;
    int32_t BPPoints = 0;
    int32_t ProfilePoints = 0;
    /// A count that goes with the title.
    int32_t GenericCounter = 0;

    static void Fields(auto&& f) {
        f(2, "RewardTitleId", &MatchRewardEntry::RewardTitleId);
        f(3, "XPPoints", &MatchRewardEntry::XPPoints);
        f(4, "BPPoints", &MatchRewardEntry::BPPoints);
        f(5, "ProfilePoints", &MatchRewardEntry::ProfilePoints);
        f(6, "GenericCounter", &MatchRewardEntry::GenericCounter);
    }
};

struct MatchFinished : BaseMessage {
    /// The tank played, with its new level.
    std::optional<UpdateTankData> UpdatedTank;
    MatchFinishedResult Result{};
    bool WasAfk = false;
    int64_t GainedExperiencePoints = 0;
    /// What premium adds; counts only with WasPremium. The same for battle points.
    int64_t BoostExperiencePoints = 0;
    int64_t GainedBattlePoints = 0;
    int64_t BoostBattlePoints = 0;
    int64_t GainedProfilePoints = 0;
    /// Counts by component id.
    std::map<std::string, int32_t> GainedComponentIds;
    int64_t AccountId = 0;
    int64_t MatchId = 0;
    std::vector<MatchRewardEntry> MatchRewardEntries;
    /// Level of the player after the match.
    std::shared_ptr<ProfileLevel> ProfileData;
    /// Such a boost can be bought.
    bool PostMatchBoostEnabled = false;
    int32_t RawMatchPlayedXP = 0;
    int32_t RawMatchPlayerBP = 0;
    int32_t RawMatchWonXP = 0;
    int32_t RawMatchWonBP = 0;
    Common::GameMode GameMode{};
    int32_t GameModePercentageFactor = 0;
    bool WasPremium = false;
    /// What the boost bought after the match adds. The same for battle points.
    int64_t PostBoostExperiencePoints = 0;
    int64_t PostBoostBattlePoints = 0;
    std::vector<MissionStatus> MissionStatusBeforeMatch;
    std::vector<MissionStatus> MissionStatusAfterMatch;
    std::optional<StoreRatingRequestData> StoreRatingRequest;

    std::string ToString() const override;

    static void Fields(auto&& f) {
        f(1, "UpdatedTank", &MatchFinished::UpdatedTank);
        f(2, "Result", &MatchFinished::Result);
        f(3, "WasAfk", &MatchFinished::WasAfk);
        f(4, "GainedExperiencePoints", &MatchFinished::GainedExperiencePoints);
        f(5, "BoostExperiencePoints", &MatchFinished::BoostExperiencePoints);
        f(6, "GainedBattlePoints", &MatchFinished::GainedBattlePoints);
        f(7, "BoostBattlePoints", &MatchFinished::BoostBattlePoints);
        f(8, "GainedProfilePoints", &MatchFinished::GainedProfilePoints);
        f(9, "GainedComponentIds", &MatchFinished::GainedComponentIds);
        f(10, "AccountId", &MatchFinished::AccountId);
        f(11, "MatchId", &MatchFinished::MatchId);
        f(12, "MatchRewardEntries", &MatchFinished::MatchRewardEntries);
        f(13, "ProfileData", &MatchFinished::ProfileData);
        f(14, "PostMatchBoostEnabled", &MatchFinished::PostMatchBoostEnabled);
        f(16, "RawMatchPlayedXP", &MatchFinished::RawMatchPlayedXP);
        f(17, "RawMatchPlayerBP", &MatchFinished::RawMatchPlayerBP);
        f(18, "RawMatchWonXP", &MatchFinished::RawMatchWonXP);
        f(19, "RawMatchWonBP", &MatchFinished::RawMatchWonBP);
        f(20, "GameMode", &MatchFinished::GameMode);
        f(21, "GameModePercentageFactor", &MatchFinished::GameModePercentageFactor);
        f(22, "WasPremium", &MatchFinished::WasPremium);
        f(23, "PostBoostExperiencePoints", &MatchFinished::PostBoostExperiencePoints);
        f(24, "PostBoostBattlePoints", &MatchFinished::PostBoostBattlePoints);
        f(25, "MissionStatusBeforeMatch", &MatchFinished::MissionStatusBeforeMatch);
        f(26, "MissionStatusAfterMatch", &MatchFinished::MissionStatusAfterMatch);
        f(27, "StoreRatingRequest", &MatchFinished::StoreRatingRequest);
    }
};

struct MatchItemData {
    Text ItemType;
    Text ItemConfigurationId;
    Text ComponentLevel1Id;
    Text ComponentLevel2Id;
    Text ComponentLevel3Id;
    int32_t Level = 0;

    static void Fields(auto&& f) {
        f(1, "ItemType", &MatchItemData::ItemType);
        f(2, "ItemConfigurationId", &MatchItemData::ItemConfigurationId);
        f(3, "ComponentLevel1Id", &MatchItemData::ComponentLevel1Id);
        f(4, "ComponentLevel2Id", &MatchItemData::ComponentLevel2Id);
        f(5, "ComponentLevel3Id", &MatchItemData::ComponentLevel3Id);
        f(6, "Level", &MatchItemData::Level);
    }
};

struct MatchPlayerData {
    int32_t PlayerTeam = 0;
    int32_t PlayerNr = 0;
    Text TankId;
    int32_t Kills = 0;
    int32_t Deaths = 0;
    int32_t Assists = 0;
    int32_t Credits = 0;
    Text UserName;
    /// The receiving player's own line.
    bool Mine = false;
    Text SupplyId;
    Text Module1Id;
    Text Module2Id;
    Text Module3Id;
    bool IsBot = false;
    std::vector<MatchItemData> MatchItems;

    static void Fields(auto&& f) {
        f(1, "PlayerTeam", &MatchPlayerData::PlayerTeam);
        f(2, "PlayerNr", &MatchPlayerData::PlayerNr);
        f(3, "TankId", &MatchPlayerData::TankId);
        f(4, "Kills", &MatchPlayerData::Kills);
        f(5, "Deaths", &MatchPlayerData::Deaths);
        f(6, "Assists", &MatchPlayerData::Assists);
        f(7, "Credits", &MatchPlayerData::Credits);
        f(8, "UserName", &MatchPlayerData::UserName);
        f(9, "Mine", &MatchPlayerData::Mine);
        f(10, "SupplyId", &MatchPlayerData::SupplyId);
        f(11, "Module1Id", &MatchPlayerData::Module1Id);
        f(12, "Module2Id", &MatchPlayerData::Module2Id);
        f(13, "Module3Id", &MatchPlayerData::Module3Id);
        f(14, "IsBot", &MatchPlayerData::IsBot);
        f(15, "MatchItems", &MatchPlayerData::MatchItems);
    }
};

/// The scoreboard of a past match.
struct MatchDetails : BaseMessage {
    int64_t MatchId = 0;
    int32_t WinningTeam = 0;
    int32_t WinningTeamDominationPoints = 0;
    Text EndReason;
    int32_t DurationInSeconds = 0;
    std::vector<MatchPlayerData> MatchPlayers;

    static void Fields(auto&& f) {
        f(1, "MatchId", &MatchDetails::MatchId);
        f(2, "WinningTeam", &MatchDetails::WinningTeam);
        f(3, "WinningTeamDominationPoints", &MatchDetails::WinningTeamDominationPoints);
        f(4, "EndReason", &MatchDetails::EndReason);
        f(5, "DurationInSeconds", &MatchDetails::DurationInSeconds);
        f(6, "MatchPlayers", &MatchDetails::MatchPlayers);
    }
};

struct HistoricMatch {
    Text TankId;
    Common::GameMode GameMode{};
    bool MatchWasWon = false;
    Net::DateTimeOffset MatchStartDate;
    Net::DateTimeOffset MatchEndDate;
    int32_t Kills = 0;
    int32_t Deaths = 0;
    int32_t Assists = 0;

    static void Fields(auto&& f) {
        f(1, "TankId", &HistoricMatch::TankId);
        f(2, "GameMode", &HistoricMatch::GameMode);
        f(3, "MatchWasWon", &HistoricMatch::MatchWasWon);
        f(4, "MatchStartDate", &HistoricMatch::MatchStartDate);
        f(5, "MatchEndDate", &HistoricMatch::MatchEndDate);
        f(6, "Kills", &HistoricMatch::Kills);
        f(7, "Deaths", &HistoricMatch::Deaths);
        f(8, "Assists", &HistoricMatch::Assists);
    }
};

struct PurchasePostBattleBoostResponse : BaseMessage {
    CLASS_ENUM(ResultType, int32_t, Success, ServiceNotAvailable, ConfirmationPending, InsufficientBalance,
               InternalError);

    ResultType Result{};
    int64_t ExperiencePointsAmount = 0;
    int64_t BattlePointsAmount = 0;
    int32_t PriceBraskPoints = 0;

    static void Fields(auto&& f) {
        f(1, "Result", &PurchasePostBattleBoostResponse::Result);
        f(2, "ExperiencePointsAmount", &PurchasePostBattleBoostResponse::ExperiencePointsAmount);
        f(3, "BattlePointsAmount", &PurchasePostBattleBoostResponse::BattlePointsAmount);
        f(4, "PriceBraskPoints", &PurchasePostBattleBoostResponse::PriceBraskPoints);
    }
};

}  // namespace LobbyAgentToGameClient

}  // namespace Vornholt::LobbyAgentGameClientProtocol
