/*
 * Carries the lobby's traffic about tanks: the client asks for tank data, the free roster or a
 * level-up, and the agent answers with lists, results and costs. Types based on BaseMessage or
 * EmptyMessage are messages, while plain structs such as UserTankData travel inside of one. Fields
 * describes a type to a visitor by handing it a number and a member for each field. Both ends must
 * agree on the numbers, so a member may move within its struct but has to keep its number.
 */
#pragma once

#include "net/common/ability_points.h"
#include "protocol/lobby/base_message.h"
#include "protocol/lobby/paid_change_result.h"

namespace Vornholt::LobbyAgentGameClientProtocol {

namespace GameClientToLobbyAgent {

struct RequestTankLevelUp : BaseMessage {
    Text TankId;
    // False unless the sender sets it, so a request never confirms a purchase by default.
    bool LevelUpConfirmed = false;

    // Static, because it describes the type and needs no object: the member pointer is a template
    // argument of Member, and the visitor decides what to do with it. A member that is not listed
    // here stays unknown to every visitor.
    static void Fields(auto&& f) {
        f(1, Member<&RequestTankLevelUp::TankId>);
        f(2, Member<&RequestTankLevelUp::LevelUpConfirmed>);
    }
};

struct RequestTankSkillLevelUp : BaseMessage {
    Text TankId;
    Common::AbilityIndex Skill{};
    bool LevelUpConfirmed = false;

    static void Fields(auto&& f) {
        f(1, Member<&RequestTankSkillLevelUp::TankId>);
        f(2, Member<&RequestTankSkillLevelUp::Skill>);
        f(3, Member<&RequestTankSkillLevelUp::LevelUpConfirmed>);
    }
};

struct RequestFreeTankRoster : EmptyMessage {};

struct RequestTankData : EmptyMessage {};

}  // namespace GameClientToLobbyAgent

namespace LobbyAgentToGameClient {

// An element of UserTanks, not a message of its own.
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
    // Means something only if the offer id before it is not 0; a price of 0 alone does not tell
    // that there is no offer.
    int32_t BattlePointsPrice = 0;
    int32_t BraskPointsOfferId = 0;
    int32_t BraskPointsPrice = 0;

    std::string ToString() const;

    static void Fields(auto&& f) {
        f(1, Member<&UserTankData::TankId>);
        f(2, Member<&UserTankData::TankLevel>);
        f(3, Member<&UserTankData::ExperiencePointsSinceLevelUp>);
        f(4, Member<&UserTankData::ExperiencePointsForLevelUp>);
        f(5, Member<&UserTankData::AbilityLevels>);
        // Number 6 is left out. Closing the gap would renumber this field and all that follow, and
        // the other end would read them as different members.
        f(7, Member<&UserTankData::CanLevelUp>);
        f(8, Member<&UserTankData::IsOwned>);
        f(9, Member<&UserTankData::BattlePointsOfferId>);
        f(10, Member<&UserTankData::BattlePointsPrice>);
        f(11, Member<&UserTankData::BraskPointsOfferId>);
        f(12, Member<&UserTankData::BraskPointsPrice>);
    }
};

struct UserTanks : BaseMessage {
    std::vector<UserTankData> Tanks;

    static void Fields(auto&& f) { f(1, Member<&UserTanks::Tanks>); }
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
        f(1, Member<&UpdateTankData::TankId>);
        f(2, Member<&UpdateTankData::TankLevel>);
        f(3, Member<&UpdateTankData::ExperiencePointsSinceTankLevelUp>);
        f(4, Member<&UpdateTankData::ExperiencePointsForLevelUp>);
        f(5, Member<&UpdateTankData::TankLevelThresholds>);
    }
};

// Has neither a message base nor a row in tanksRows, so it can only be a part of something else.
struct TankProfile {
    Text TankId;
    int32_t TankLevel = 0;

    static void Fields(auto&& f) {
        f(1, Member<&TankProfile::TankId>);
        f(2, Member<&TankProfile::TankLevel>);
    }
};

struct TankDesignData {
    Text TankDesignId;
    /// The player owns the design.
    bool IsUnlocked = false;
    // Price comes before offer id here, the reverse of UserTankData. Both are int32_t, so mixing
    // them up still compiles.
    int32_t PriceBraskPoints = 0;
    int32_t OfferIdBraskPoints = 0;

    // Not the same convention as in UserTankData, where 0 stands for no offer. A
    // default-constructed design holds offer id 0, which does not equal this constant. Being
    // static, it is no field and is not sent.
    static constexpr int32_t InvalidOfferId = -1;

    static void Fields(auto&& f) {
        f(1, Member<&TankDesignData::TankDesignId>);
        f(2, Member<&TankDesignData::IsUnlocked>);
        f(3, Member<&TankDesignData::PriceBraskPoints>);
        f(4, Member<&TankDesignData::OfferIdBraskPoints>);
    }
};

/// A player has selected this tank.
struct SelectedTank : BaseMessage {
    Text Username;
    Text TankId;

    static void Fields(auto&& f) {
        f(1, Member<&SelectedTank::Username>);
        f(2, Member<&SelectedTank::TankId>);
    }
};

/// Tanks that everybody may play for free at present.
struct FreeTankRoster : BaseMessage {
    std::vector<std::string> TankIds;

    static void Fields(auto&& f) { f(1, Member<&FreeTankRoster::TankIds>); }
};

// ResultCode is only an alias, so a change to PaidChangeResult changes the results of this message
// too.
struct RequestTankLevelUpResponse : BaseMessage {
    using ResultCode = PaidChangeResult;

    ResultCode Result{};
    Text TankId;
    int32_t BattlePointCost = 0;

    static void Fields(auto&& f) {
        f(1, Member<&RequestTankLevelUpResponse::Result>);
        f(2, Member<&RequestTankLevelUpResponse::TankId>);
        f(3, Member<&RequestTankLevelUpResponse::BattlePointCost>);
    }
};

struct RequestTankSkillLevelUpResponse : BaseMessage {
    // The names have no explicit values, so a new one belongs at the end; inserted earlier, it
    // would shift the meaning of those after it for a peer with the old list.
    CLASS_ENUM(ResultCode, int32_t, Success, ConfirmationRequired, InsufficientBattlePoints,
               TankLevelRequirementsNotMet, MaxLevelReached, ServiceNotAvailable, InternalError);

    ResultCode Result{};
    Text TankId;
    Common::AbilityIndex Skill{};
    Common::AbilityLevelIndex AbilityLevel{};
    int32_t BattlePointCost = 0;

    static void Fields(auto&& f) {
        f(1, Member<&RequestTankSkillLevelUpResponse::Result>);
        f(2, Member<&RequestTankSkillLevelUpResponse::TankId>);
        f(3, Member<&RequestTankSkillLevelUpResponse::Skill>);
        f(4, Member<&RequestTankSkillLevelUpResponse::AbilityLevel>);
        f(5, Member<&RequestTankSkillLevelUpResponse::BattlePointCost>);
    }
};

struct SkillLevelOfferData : BaseMessage {
    // An offer names a skill and the level it leads to, so one skill can appear in several offers.
    struct SkillLevelOffer {
        int32_t OfferId = 0;
        int32_t PriceBattlePoints = 0;
        Common::AbilityIndex Skill{};
        /// The level that the offer raises the skill to.
        Common::AbilityLevelIndex AbilityLevel{};

        static void Fields(auto&& f) {
            f(1, Member<&SkillLevelOffer::OfferId>);
            f(2, Member<&SkillLevelOffer::PriceBattlePoints>);
            f(3, Member<&SkillLevelOffer::Skill>);
            f(4, Member<&SkillLevelOffer::AbilityLevel>);
        }
    };

    std::vector<SkillLevelOffer> Offers;

    static void Fields(auto&& f) { f(1, Member<&SkillLevelOfferData::Offers>); }
};

// Adds no data to the common type, only the description for the wire. There is no cost for level
// 1, so the field number is the level minus one: Level02 is field 1 and Level04 is field 3.
struct SkillLevelUpCost : Common::SkillLevelUpCost {
    static void Fields(auto&& f) {
        f(1, Member<&SkillLevelUpCost::Level02>);
        f(2, Member<&SkillLevelUpCost::Level03>);
        f(3, Member<&SkillLevelUpCost::Level04>);
    }
};

// The cost list spells out the namespace of its element type because the member bears the same
// name as the type.
struct AbilityPointsConfig : BaseMessage {
    int32_t AbilityPointsPerLevel = 0;
    /// By AbilityIndex.
    std::vector<LobbyAgentToGameClient::SkillLevelUpCost> SkillLevelUpCost;
    /// Tank levels at which the drone gains a level.
    std::vector<int32_t> DroneLevelUpThresholds;

    static void Fields(auto&& f) {
        f(1, Member<&AbilityPointsConfig::AbilityPointsPerLevel>);
        f(2, Member<&AbilityPointsConfig::SkillLevelUpCost>);
        f(3, Member<&AbilityPointsConfig::DroneLevelUpThresholds>);
    }
};

}  // namespace LobbyAgentToGameClient

}  // namespace Vornholt::LobbyAgentGameClientProtocol
