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

    static void Fields(auto&& f) { f(1, "MissionRewardId", &ClaimMissionReward::MissionRewardId); }
};

struct RequestTutorialGift : BaseMessage {
    TutorialGiftType GiftType{};
    /// None: the gift is for no certain tank.
    Common::TankRole TankRole{};

    static void Fields(auto&& f) {
        f(1, "GiftType", &RequestTutorialGift::GiftType);
        f(2, "TankRole", &RequestTutorialGift::TankRole);
    }
};

}  // namespace GameClientToLobbyAgent

namespace LobbyAgentToGameClient {

ENUM(TutorialGiftResult, int32_t, FAILURE, SUCCESS);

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
        f(1, "Progress", &MissionStatus::Progress);
        f(2, "Goal", &MissionStatus::Goal);
        f(3, "GameModeRestriction", &MissionStatus::GameModeRestriction);
        f(4, "TankRoleRestriction", &MissionStatus::TankRoleRestriction);
        f(5, "MissionType", &MissionStatus::MissionType);
    }
};

struct MissionData : BaseMessage {
    bool ProfileLevelTooLow = false;
    int32_t RequiredProfileLevel = 0;
    std::optional<Engine::DateTime> NextAvailablity;
    int32_t Finished = 0;
    int32_t Goal = 0;
    int32_t Reward = 0;
    bool SoftLimit = false;

    static void Fields(auto&& f) {
        f(1, "ProfileLevelTooLow", &MissionData::ProfileLevelTooLow);
        f(2, "RequiredProfileLevel", &MissionData::RequiredProfileLevel);
        f(3, "NextAvailablity", &MissionData::NextAvailablity);
        f(4, "Finished", &MissionData::Finished);
        f(5, "Goal", &MissionData::Goal);
        f(6, "Reward", &MissionData::Reward);
        f(7, "SoftLimit", &MissionData::SoftLimit);
    }
};

struct TutorialGiftResponse : BaseMessage {
    LobbyAgentToGameClient::TutorialGiftResult TutorialGiftResult{};

    static void Fields(auto&& f) { f(1, "TutorialGiftResult", &TutorialGiftResponse::TutorialGiftResult); }
};

}  // namespace LobbyAgentToGameClient

}  // namespace Vornholt::LobbyAgentGameClientProtocol
