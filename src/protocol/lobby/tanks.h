#pragma once

#include "net/common/ability_points.h"
#include "protocol/lobby/base_message.h"
#include "protocol/lobby/paid_change_result.h"

namespace Vornholt::LobbyAgentGameClientProtocol {

namespace GameClientToLobbyAgent {

struct RequestTankLevelUp : BaseMessage {
    Text TankId;
    bool LevelUpConfirmed = false;

    static void Fields(auto&& f) {
        f(1, "TankId", &RequestTankLevelUp::TankId);
        f(2, "LevelUpConfirmed", &RequestTankLevelUp::LevelUpConfirmed);
    }
};

struct RequestTankSkillLevelUp : BaseMessage {
    Text TankId;
    Common::AbilityIndex Skill{};
    bool LevelUpConfirmed = false;

    static void Fields(auto&& f) {
        f(1, "TankId", &RequestTankSkillLevelUp::TankId);
        f(2, "Skill", &RequestTankSkillLevelUp::Skill);
        f(3, "LevelUpConfirmed", &RequestTankSkillLevelUp::LevelUpConfirmed);
    }
};

struct RequestFreeTankRoster : EmptyMessage {};

struct RequestTankData : EmptyMessage {};

}  // namespace GameClientToLobbyAgent

namespace LobbyAgentToGameClient {

struct UserTankData {
    Text TankId;
    int32_t TankLevel = 0;
    int64_t ExperiencePointsSinceLevelUp = 0;
    int64_t ExperiencePointsForLevelUp = 0;
    /// By AbilityIndex.
    std::vector<Common::AbilityLevelIndex> AbilityLevels;
    bool CanLevelUp = false;
    bool IsOwned = false;
    /// The offers that sell the tank; 0: there is none.
    int32_t BattlePointsOfferId = 0;
    int32_t BattlePointsPrice = 0;
    int32_t BraskPointsOfferId = 0;
    int32_t BraskPointsPrice = 0;

    std::string ToString() const;

    static void Fields(auto&& f) {
        f(1, "TankId", &UserTankData::TankId);
        f(2, "TankLevel", &UserTankData::TankLevel);
        f(3, "ExperiencePointsSinceLevelUp", &UserTankData::ExperiencePointsSinceLevelUp);
        f(4, "ExperiencePointsForLevelUp", &UserTankData::ExperiencePointsForLevelUp);
        f(5, "AbilityLevels", &UserTankData::AbilityLevels);
        f(7, "CanLevelUp", &UserTankData::CanLevelUp);
        f(8, "IsOwned", &UserTankData::IsOwned);
        f(9, "BattlePointsOfferId", &UserTankData::BattlePointsOfferId);
        f(10, "BattlePointsPrice", &UserTankData::BattlePointsPrice);
        f(11, "BraskPointsOfferId", &UserTankData::BraskPointsOfferId);
        f(12, "BraskPointsPrice", &UserTankData::BraskPointsPrice);
    }
};

struct UserTanks : BaseMessage {
    std::vector<UserTankData> Tanks;

    static void Fields(auto&& f) { f(1, "Tanks", &UserTanks::Tanks); }
};

/// Progress of a tank after a match.
struct UpdateTankData {
    Text TankId;
    int32_t TankLevel = 0;
    int64_t ExperiencePointsSinceTankLevelUp = 0;
    int64_t ExperiencePointsForLevelUp = 0;
    /// By tank level: the experience that the next level needs.
    std::vector<int64_t> TankLevelThresholds;

    static void Fields(auto&& f) {
        f(1, "TankId", &UpdateTankData::TankId);
        f(2, "TankLevel", &UpdateTankData::TankLevel);
        f(3, "ExperiencePointsSinceTankLevelUp", &UpdateTankData::ExperiencePointsSinceTankLevelUp);
        f(4, "ExperiencePointsForLevelUp", &UpdateTankData::ExperiencePointsForLevelUp);
        f(5, "TankLevelThresholds", &UpdateTankData::TankLevelThresholds);
    }
};

struct TankProfile {
    Text TankId;
    int32_t TankLevel = 0;

    static void Fields(auto&& f) {
        f(1, "TankId", &TankProfile::TankId);
        f(2, "TankLevel", &TankProfile::TankLevel);
    }
};

struct TankDesignData {
    Text TankDesignId;
    /// The player owns the design.
    bool IsUnlocked = false;
    int32_t PriceBraskPoints = 0;
    int32_t OfferIdBraskPoints = 0;

    static constexpr int32_t InvalidOfferId = -1;

    static void Fields(auto&& f) {
        f(1, "TankDesignId", &TankDesignData::TankDesignId);
        f(2, "IsUnlocked", &TankDesignData::IsUnlocked);
        f(3, "PriceBraskPoints", &TankDesignData::PriceBraskPoints);
        f(4, "OfferIdBraskPoints", &TankDesignData::OfferIdBraskPoints);
    }
};

/// A player has selected this tank.
struct SelectedTank : BaseMessage {
    Text Username;
    Text TankId;

    static void Fields(auto&& f) {
        f(1, "Username", &SelectedTank::Username);
        f(2, "TankId", &SelectedTank::TankId);
    }
};

/// Tanks that everybody may play for free at present.
struct FreeTankRoster : BaseMessage {
    std::vector<std::string> TankIds;

    static void Fields(auto&& f) { f(1, "TankIds", &FreeTankRoster::TankIds); }
};

struct RequestTankLevelUpResponse : BaseMessage {
    using ResultCode = PaidChangeResult;

    ResultCode Result{};
    Text TankId;
    int32_t BattlePointCost = 0;

    static void Fields(auto&& f) {
        f(1, "Result", &RequestTankLevelUpResponse::Result);
        f(2, "TankId", &RequestTankLevelUpResponse::TankId);
        f(3, "BattlePointCost", &RequestTankLevelUpResponse::BattlePointCost);
    }
};

struct RequestTankSkillLevelUpResponse : BaseMessage {
    CLASS_ENUM(ResultCode, int32_t, Success, ConfirmationRequired, InsufficientBattlePoints,
               TankLevelRequirementsNotMet, MaxLevelReached, ServiceNotAvailable, InternalError);

    ResultCode Result{};
    Text TankId;
    Common::AbilityIndex Skill{};
    Common::AbilityLevelIndex AbilityLevel{};
    int32_t BattlePointCost = 0;

    static void Fields(auto&& f) {
        f(1, "Result", &RequestTankSkillLevelUpResponse::Result);
        f(2, "TankId", &RequestTankSkillLevelUpResponse::TankId);
        f(3, "Skill", &RequestTankSkillLevelUpResponse::Skill);
        f(4, "AbilityLevel", &RequestTankSkillLevelUpResponse::AbilityLevel);
        f(5, "BattlePointCost", &RequestTankSkillLevelUpResponse::BattlePointCost);
    }
};

struct SkillLevelOfferData : BaseMessage {
    struct SkillLevelOffer {
        int32_t OfferId = 0;
        int32_t PriceBattlePoints = 0;
        Common::AbilityIndex Skill{};
        /// The level that the offer raises the skill to.
        Common::AbilityLevelIndex AbilityLevel{};

        static void Fields(auto&& f) {
            f(1, "OfferId", &SkillLevelOffer::OfferId);
            f(2, "PriceBattlePoints", &SkillLevelOffer::PriceBattlePoints);
            f(3, "Skill", &SkillLevelOffer::Skill);
            f(4, "AbilityLevel", &SkillLevelOffer::AbilityLevel);
        }
    };

    std::vector<SkillLevelOffer> Offers;

    static void Fields(auto&& f) { f(1, "Offers", &SkillLevelOfferData::Offers); }
};

struct SkillLevelUpCost : Common::SkillLevelUpCost {
    static void Fields(auto&& f) {
        f(1, "Level02", &SkillLevelUpCost::Level02);
        f(2, "Level03", &SkillLevelUpCost::Level03);
        f(3, "Level04", &SkillLevelUpCost::Level04);
    }
};

struct AbilityPointsConfig : BaseMessage {
    int32_t AbilityPointsPerLevel = 0;
    /// By AbilityIndex.
    std::vector<LobbyAgentToGameClient::SkillLevelUpCost> SkillLevelUpCost;
    /// Tank levels at which the drone gains a level.
    std::vector<int32_t> DroneLevelUpThresholds;

    static void Fields(auto&& f) {
        f(1, "AbilityPointsPerLevel", &AbilityPointsConfig::AbilityPointsPerLevel);
        f(2, "SkillLevelUpCost", &AbilityPointsConfig::SkillLevelUpCost);
        f(3, "DroneLevelUpThresholds", &AbilityPointsConfig::DroneLevelUpThresholds);
    }
};

}  // namespace LobbyAgentToGameClient

}  // namespace Vornholt::LobbyAgentGameClientProtocol
