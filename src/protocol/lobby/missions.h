/*
 * Carries reward claims and tutorial gift requests to the lobby agent, and mission data and gift
 * results back. Each message lists its members with their field numbers in Fields, a template that
 * hands them to whatever visitor it is given. MissionStatus has no tag of its own: it travels
 * inside RewardStatus, as the MissionReward of an account reward.
 */
#pragma once

#include "net/common/rewards.h"
#include "net/common/tank.h"
#include "protocol/lobby/base_message.h"

namespace Vornholt::LobbyAgentGameClientProtocol {

namespace GameClientToLobbyAgent {

ENUM(TutorialGiftType, int32_t, SkillUpgradeGift, ItemUpgradeGift, ModuleGift);

struct ClaimMissionReward : BaseMessage {
    /// Id of the mission's AccountReward.
    int64_t MissionRewardId = 0;

    static void Fields(auto&& f) { f(1, Member<&ClaimMissionReward::MissionRewardId>); }
};

struct RequestTutorialGift : BaseMessage {
    TutorialGiftType GiftType{};
    /// None: the gift is for no certain tank.
    Common::TankRole TankRole{};

    static void Fields(auto&& f) {
        f(1, Member<&RequestTutorialGift::GiftType>);
        f(2, Member<&RequestTutorialGift::TankRole>);
    }
};

}  // namespace GameClientToLobbyAgent

namespace LobbyAgentToGameClient {

// Failure stands first here but second in UserBuyTankDesignResult, so compare with the names and
// not with zero.
ENUM(TutorialGiftResult, int32_t, FAILURE, SUCCESS);

// Code that must notice progress has to compare Progress itself, since the equality operator
// passes over it.
struct MissionStatus {
    int32_t Progress = 0;
    /// Complete when the progress equals it.
    int32_t Goal = 0;
    Common::MissionMode GameModeRestriction{};
    Common::TankRole TankRoleRestriction{};
    Common::MissionType MissionType{};

    /// Whether both are the same mission, at whatever progress.
    bool operator==(const MissionStatus& other) const;
    std::string ToString() const;

    static void Fields(auto&& f) {
        f(1, Member<&MissionStatus::Progress>);
        f(2, Member<&MissionStatus::Goal>);
        f(3, Member<&MissionStatus::GameModeRestriction>);
        f(4, Member<&MissionStatus::TankRoleRestriction>);
        f(5, Member<&MissionStatus::MissionType>);
    }
};

struct MissionData : BaseMessage {
    bool ProfileLevelTooLow = false;
    int32_t RequiredProfileLevel = 0;
    // Has no value until a date is set, so test it before use.
    std::optional<Engine::DateTime> NextAvailablity;
    int32_t Finished = 0;
    int32_t Goal = 0;
    int32_t Reward = 0;
    bool SoftLimit = false;

    static void Fields(auto&& f) {
        f(1, Member<&MissionData::ProfileLevelTooLow>);
        f(2, Member<&MissionData::RequiredProfileLevel>);
        f(3, Member<&MissionData::NextAvailablity>);
        f(4, Member<&MissionData::Finished>);
        f(5, Member<&MissionData::Goal>);
        f(6, Member<&MissionData::Reward>);
        f(7, Member<&MissionData::SoftLimit>);
    }
};

struct TutorialGiftResponse : BaseMessage {
    // The type is qualified because the member has the same name and hides it inside the struct.
    LobbyAgentToGameClient::TutorialGiftResult TutorialGiftResult{};

    static void Fields(auto&& f) { f(1, Member<&TutorialGiftResponse::TutorialGiftResult>); }
};

}  // namespace LobbyAgentToGameClient

}  // namespace Vornholt::LobbyAgentGameClientProtocol
