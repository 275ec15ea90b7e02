/*
 * Describes what a player receives once a match is over: the result with its rewards, the
 * scoreboard of a past match and the offer of a boost bought afterwards. MatchFinished brings an
 * account id and a match id, and MatchFinishedAck has the same two to confirm it.
 * RequestMatchDetails asks for one match by its id, which MatchDetails carries too. The boost
 * takes two rounds of request and response, the first for the price and the second for the
 * purchase.
 */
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

// Carries both ids, so that the acknowledgement names one result of one account and does not
// depend on the order of messages.
struct MatchFinishedAck : BaseMessage {
    int64_t AccountId = 0;
    int64_t MatchId = 0;

    static void Fields(auto&& f) {
        f(1, Member<&MatchFinishedAck::AccountId>);
        f(2, Member<&MatchFinishedAck::MatchId>);
    }
};

struct RequestMatchDetails : BaseMessage {
    int64_t MatchId = 0;

    static void Fields(auto&& f) { f(1, Member<&RequestMatchDetails::MatchId>); }
};

/// Sent twice: first to learn the price, then confirmed with the price that the player saw.
struct PurchasePostBattleBoostRequest : BaseMessage {
    // False by default, so a request that sets nothing asks for the price and buys nothing.
    bool PurchaseConfirmed = false;
    int32_t ExpectedPriceBraskPoints = 0;
    int32_t ExpectedPriceBattlePoints = 0;

    static void Fields(auto&& f) {
        f(1, Member<&PurchasePostBattleBoostRequest::PurchaseConfirmed>);
        f(2, Member<&PurchasePostBattleBoostRequest::ExpectedPriceBraskPoints>);
        f(3, Member<&PurchasePostBattleBoostRequest::ExpectedPriceBattlePoints>);
    }
};

}  // namespace GameClientToLobbyAgent

namespace LobbyAgentToGameClient {

// Declared only, which is enough for the shared_ptr in MatchFinished. An optional or a plain
// member would need the whole type, and with it another include here.
struct ProfileLevel;

/// `Invalid`: the player has left without a result, as when his link was lost, and it may still come.
ENUM(MatchFinishedResult, int32_t, Invalid, Victory, Defeat, Abort);

// A part of MatchFinished, not a message: it has no BaseMessage and no tag. One entry can give all
// three kinds of points under a single title.
struct MatchRewardEntry {
    Common::RewardTitle RewardTitleId{};
    int32_t XPPoints = 0;
    int32_t BPPoints = 0;
    int32_t ProfilePoints = 0;
    /// A count that goes with the title.
    int32_t GenericCounter = 0;

    static void Fields(auto&& f) {
        // The numbers start at 2 here; keep them, since the peer finds each member by its number.
        f(2, Member<&MatchRewardEntry::RewardTitleId>);
        f(3, Member<&MatchRewardEntry::XPPoints>);
        f(4, Member<&MatchRewardEntry::BPPoints>);
        f(5, Member<&MatchRewardEntry::ProfilePoints>);
        f(6, Member<&MatchRewardEntry::GenericCounter>);
    }
};

struct MatchFinished : BaseMessage {
    /// The tank played, with its new level.
    std::optional<UpdateTankData> UpdatedTank;
    // More than win or loss: code that shows the outcome must also deal with Invalid and Abort,
    // and must not take everything but Victory for a defeat.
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
    // The raw amounts are split into a part for playing and a part for winning, each in XP and BP.
    // They are 32 bits wide while the gained totals have 64, so widen them before adding up many.
    int32_t RawMatchPlayedXP = 0;
    int32_t RawMatchPlayerBP = 0;
    int32_t RawMatchWonXP = 0;
    int32_t RawMatchWonBP = 0;
    Common::GameMode GameMode{};
    // Starts at 0, not at 100: code that multiplies by it gets 0 from a message in which it was
    // not set.
    int32_t GameModePercentageFactor = 0;
    // Test this before adding the Boost amounts. With 500 in BoostExperiencePoints and false here,
    // the 500 were not gained. The PostBoost amounts do not depend on it.
    bool WasPremium = false;
    /// What the boost bought after the match adds. The same for battle points.
    int64_t PostBoostExperiencePoints = 0;
    int64_t PostBoostBattlePoints = 0;
    // Two snapshots of the missions. No member holds the progress made in the match; it has to be
    // found by comparing this list with the next.
    std::vector<MissionStatus> MissionStatusBeforeMatch;
    std::vector<MissionStatus> MissionStatusAfterMatch;
    std::optional<StoreRatingRequestData> StoreRatingRequest;

    std::string ToString() const override;

    static void Fields(auto&& f) {
        f(1, Member<&MatchFinished::UpdatedTank>);
        f(2, Member<&MatchFinished::Result>);
        f(3, Member<&MatchFinished::WasAfk>);
        f(4, Member<&MatchFinished::GainedExperiencePoints>);
        f(5, Member<&MatchFinished::BoostExperiencePoints>);
        f(6, Member<&MatchFinished::GainedBattlePoints>);
        f(7, Member<&MatchFinished::BoostBattlePoints>);
        f(8, Member<&MatchFinished::GainedProfilePoints>);
        f(9, Member<&MatchFinished::GainedComponentIds>);
        f(10, Member<&MatchFinished::AccountId>);
        f(11, Member<&MatchFinished::MatchId>);
        f(12, Member<&MatchFinished::MatchRewardEntries>);
        f(13, Member<&MatchFinished::ProfileData>);
        f(14, Member<&MatchFinished::PostMatchBoostEnabled>);
        // Number 15 is left out between PostMatchBoostEnabled and this member. Do not move the
        // later ones up.
        f(16, Member<&MatchFinished::RawMatchPlayedXP>);
        f(17, Member<&MatchFinished::RawMatchPlayerBP>);
        f(18, Member<&MatchFinished::RawMatchWonXP>);
        f(19, Member<&MatchFinished::RawMatchWonBP>);
        f(20, Member<&MatchFinished::GameMode>);
        f(21, Member<&MatchFinished::GameModePercentageFactor>);
        f(22, Member<&MatchFinished::WasPremium>);
        f(23, Member<&MatchFinished::PostBoostExperiencePoints>);
        f(24, Member<&MatchFinished::PostBoostBattlePoints>);
        f(25, Member<&MatchFinished::MissionStatusBeforeMatch>);
        f(26, Member<&MatchFinished::MissionStatusAfterMatch>);
        f(27, Member<&MatchFinished::StoreRatingRequest>);
    }
};

struct MatchItemData {
    Text ItemType;
    Text ItemConfigurationId;
    // Three fixed places, one for each component level, instead of a list. A further level would
    // need a member and a number of its own.
    Text ComponentLevel1Id;
    Text ComponentLevel2Id;
    Text ComponentLevel3Id;
    int32_t Level = 0;

    static void Fields(auto&& f) {
        f(1, Member<&MatchItemData::ItemType>);
        f(2, Member<&MatchItemData::ItemConfigurationId>);
        f(3, Member<&MatchItemData::ComponentLevel1Id>);
        f(4, Member<&MatchItemData::ComponentLevel2Id>);
        f(5, Member<&MatchItemData::ComponentLevel3Id>);
        f(6, Member<&MatchItemData::Level>);
    }
};

struct MatchPlayerData {
    // A plain number, like WinningTeam in MatchDetails, so the two compare directly: with a
    // WinningTeam of 2, the players with a PlayerTeam of 2 have won.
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
    // As with the component levels of an item, the modules are three separate members, so code
    // that shows them handles each by name.
    Text Module1Id;
    Text Module2Id;
    Text Module3Id;
    bool IsBot = false;
    // Each item brings its own type, configuration and level, so the list can mix different kinds.
    std::vector<MatchItemData> MatchItems;

    static void Fields(auto&& f) {
        f(1, Member<&MatchPlayerData::PlayerTeam>);
        f(2, Member<&MatchPlayerData::PlayerNr>);
        f(3, Member<&MatchPlayerData::TankId>);
        f(4, Member<&MatchPlayerData::Kills>);
        f(5, Member<&MatchPlayerData::Deaths>);
        f(6, Member<&MatchPlayerData::Assists>);
        f(7, Member<&MatchPlayerData::Credits>);
        f(8, Member<&MatchPlayerData::UserName>);
        f(9, Member<&MatchPlayerData::Mine>);
        f(10, Member<&MatchPlayerData::SupplyId>);
        f(11, Member<&MatchPlayerData::Module1Id>);
        f(12, Member<&MatchPlayerData::Module2Id>);
        f(13, Member<&MatchPlayerData::Module3Id>);
        f(14, Member<&MatchPlayerData::IsBot>);
        f(15, Member<&MatchPlayerData::MatchItems>);
    }
};

/// The scoreboard of a past match.
struct MatchDetails : BaseMessage {
    int64_t MatchId = 0;
    int32_t WinningTeam = 0;
    int32_t WinningTeamDominationPoints = 0;
    // A text rather than an enum, so code that reads it must cope with reasons it does not know.
    Text EndReason;
    int32_t DurationInSeconds = 0;
    std::vector<MatchPlayerData> MatchPlayers;

    static void Fields(auto&& f) {
        f(1, Member<&MatchDetails::MatchId>);
        f(2, Member<&MatchDetails::WinningTeam>);
        f(3, Member<&MatchDetails::WinningTeamDominationPoints>);
        f(4, Member<&MatchDetails::EndReason>);
        f(5, Member<&MatchDetails::DurationInSeconds>);
        f(6, Member<&MatchDetails::MatchPlayers>);
    }
};

// A short record of one match, to be carried inside other messages. It has no match id, so it is
// not enough by itself to fill a RequestMatchDetails.
struct HistoricMatch {
    Text TankId;
    Common::GameMode GameMode{};
    // Only won or not won: unlike MatchFinishedResult, it cannot tell a defeat from an aborted
    // match.
    bool MatchWasWon = false;
    // There is no member for the duration, as MatchDetails has; take it from the difference
    // between end and start.
    Net::DateTimeOffset MatchStartDate;
    Net::DateTimeOffset MatchEndDate;
    int32_t Kills = 0;
    int32_t Deaths = 0;
    int32_t Assists = 0;

    static void Fields(auto&& f) {
        f(1, Member<&HistoricMatch::TankId>);
        f(2, Member<&HistoricMatch::GameMode>);
        f(3, Member<&HistoricMatch::MatchWasWon>);
        f(4, Member<&HistoricMatch::MatchStartDate>);
        f(5, Member<&HistoricMatch::MatchEndDate>);
        f(6, Member<&HistoricMatch::Kills>);
        f(7, Member<&HistoricMatch::Deaths>);
        f(8, Member<&HistoricMatch::Assists>);
    }
};

struct PurchasePostBattleBoostResponse : BaseMessage {
    // ConfirmationPending is neither success nor failure: it belongs to the first round, when the
    // price is known but the player has yet to confirm. Treat only Success as a purchase.
    CLASS_ENUM(ResultType, int32_t, Success, ServiceNotAvailable, ConfirmationPending, InsufficientBalance,
               InternalError);

    ResultType Result{};
    // Both amounts are 64 bits wide, like PostBoostExperiencePoints and PostBoostBattlePoints in
    // MatchFinished, so they fit there without narrowing.
    int64_t ExperiencePointsAmount = 0;
    int64_t BattlePointsAmount = 0;
    // The price to show the player, and to send back as ExpectedPriceBraskPoints in the confirmed
    // request.
    int32_t PriceBraskPoints = 0;

    static void Fields(auto&& f) {
        f(1, Member<&PurchasePostBattleBoostResponse::Result>);
        f(2, Member<&PurchasePostBattleBoostResponse::ExperiencePointsAmount>);
        f(3, Member<&PurchasePostBattleBoostResponse::BattlePointsAmount>);
        f(4, Member<&PurchasePostBattleBoostResponse::PriceBraskPoints>);
    }
};

}  // namespace LobbyAgentToGameClient

}  // namespace Vornholt::LobbyAgentGameClientProtocol
