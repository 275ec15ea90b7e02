#pragma once

#include "net/common/combat.h"
#include "net/common/team.h"
#include "protocol/match/server_to_client/base_message.h"

// State of what can be destroyed, captured and picked up. Players are named by their client ids.
namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient {

struct DestructibleObjectState : BaseMessage, IInstanceMessage {
    float HullPoints = 0;
    /// 0 while no respawn is planned.
    uint32_t RespawnTick = 0;
    /// The object revived, or the client has not seen it until now.
    bool InstantChange = false;
    /// Seconds.
    float RemainingRespawnTime = 0;

    static void Fields(auto&& f) {
        f(1, "InstanceId", &DestructibleObjectState::InstanceId);
        f(2, "HullPoints", &DestructibleObjectState::HullPoints);
        f(3, "RespawnTick", &DestructibleObjectState::RespawnTick);
        f(4, "InstantChange", &DestructibleObjectState::InstantChange);
        f(5, "RemainingRespawnTime", &DestructibleObjectState::RemainingRespawnTime);
    }
    std::string ToString() const override;
};

struct CaptureableObjectState : BaseMessage, IInstanceMessage {
    Common::Team Team{};
    /// TeamNeutral when nobody captures.
    Common::Team CapturingTeam{};
    /// 0 to 1.
    float CapturingState = 0;

    static void Fields(auto&& f) {
        f(1, "InstanceId", &CaptureableObjectState::InstanceId);
        f(2, "Team", &CaptureableObjectState::Team);
        f(3, "CapturingTeam", &CaptureableObjectState::CapturingTeam);
        f(4, "CapturingState", &CaptureableObjectState::CapturingState);
    }
    std::string ToString() const override;
};

struct CapturableObjectTeamChanged : BaseMessage, IInstanceMessage {
    Text DisplayName;
    Common::Team Team{};
    Common::Team PreviousTeam{};
    Common::CapturableObjectType Type{};
    /// Who captured it; the first one is named to all.
    std::vector<int32_t> Players;

    static void Fields(auto&& f) {
        f(1, "InstanceId", &CapturableObjectTeamChanged::InstanceId);
        f(2, "DisplayName", &CapturableObjectTeamChanged::DisplayName);
        f(3, "Team", &CapturableObjectTeamChanged::Team);
        f(4, "PreviousTeam", &CapturableObjectTeamChanged::PreviousTeam);
        f(5, "Type", &CapturableObjectTeamChanged::Type);
        f(6, "Players", &CapturableObjectTeamChanged::Players);
    }
};

/// Nobody sends or handles it.
struct ObserverSpotState : BaseMessage, IInstanceMessage {
    /// A Common::Team.
    int32_t Team = 0;

    static void Fields(auto&& f) {
        f(1, "InstanceId", &ObserverSpotState::InstanceId);
        f(2, "Team", &ObserverSpotState::Team);
    }
    std::string ToString() const override;
};

/// Either the hatches of a control point, or one of its sentries that goes on or off. Hatches are counted in the order
/// of their spawn points; -1 for a sentry that stands at none.
struct ControlPointState : BaseMessage, IInstanceMessage {
    std::optional<int32_t> NumActivatedHatches;
    /// The hatch of each sentry.
    std::vector<int32_t> FilledHatches;
    /// The hatch of the sentry that changes.
    std::optional<int32_t> AnimateHatch;
    std::optional<int32_t> SentryInstanceId;
    std::optional<bool> Activated;
    float Team1DominationPointPool = 0;
    float Team2DominationPointPool = 0;

    static void Fields(auto&& f) {
        f(1, "InstanceId", &ControlPointState::InstanceId);
        f(2, "NumActivatedHatches", &ControlPointState::NumActivatedHatches);
        f(3, "FilledHatches", &ControlPointState::FilledHatches);
        f(4, "AnimateHatch", &ControlPointState::AnimateHatch);
        f(5, "SentryInstanceId", &ControlPointState::SentryInstanceId);
        f(6, "Activated", &ControlPointState::Activated);
        f(7, "Team1DominationPointPool", &ControlPointState::Team1DominationPointPool);
        f(8, "Team2DominationPointPool", &ControlPointState::Team2DominationPointPool);
    }
    std::string ToString() const override;
};

struct ControlPointAttacked : BaseMessage {
    Text DisplayName;

    static void Fields(auto&& f) { f(1, "DisplayName", &ControlPointAttacked::DisplayName); }
};

struct ControlPointDefended : BaseMessage {
    Text DisplayName;
    std::vector<int32_t> Players;

    static void Fields(auto&& f) {
        f(1, "DisplayName", &ControlPointDefended::DisplayName);
        f(2, "Players", &ControlPointDefended::Players);
    }
};

/// A control point has drained a team's pool of domination points.
struct ControlPointCompleted : BaseMessage {
    /// The one whose pool it was.
    Common::Team Team{};

    static void Fields(auto&& f) { f(1, "Team", &ControlPointCompleted::Team); }
};

struct DominationState : BaseMessage {
    /// By team.
    std::vector<float> dominationPoints;

    static void Fields(auto&& f) { f(1, "dominationPoints", &DominationState::dominationPoints); }
    std::string ToString() const override;
};

/// The receiver's team is down to so many points.
struct DominationPointsWarning : BaseMessage {
    int32_t PointsLeft = 0;

    static void Fields(auto&& f) { f(1, "PointsLeft", &DominationPointsWarning::PointsLeft); }
};

struct PowerUpSpotState : BaseMessage, IInstanceMessage {
    /// Index into the power-ups of the spot's specification; absent while none lies there.
    std::optional<int32_t> PowerUpNr;
    /// No further power-up will come.
    bool Deactivated = false;

    static void Fields(auto&& f) {
        f(1, "InstanceId", &PowerUpSpotState::InstanceId);
        f(2, "PowerUpNr", &PowerUpSpotState::PowerUpNr);
        f(3, "Deactivated", &PowerUpSpotState::Deactivated);
    }
    std::string ToString() const override;
};

struct PowerUpPickedUp : BaseMessage {
    int32_t Player = 0;
    /// Of the power-up.
    Text DisplayName;

    static void Fields(auto&& f) {
        f(1, "Player", &PowerUpPickedUp::Player);
        f(2, "DisplayName", &PowerUpPickedUp::DisplayName);
    }
};

struct ControlTowerState : BaseMessage, IInstanceMessage {
    /// Instance ids of those that the tower attacks first.
    std::vector<int32_t> PreferredTargets;
    bool MarchingCreepsInRange = false;

    static void Fields(auto&& f) {
        f(1, "InstanceId", &ControlTowerState::InstanceId);
        f(2, "PreferredTargets", &ControlTowerState::PreferredTargets);
        f(3, "MarchingCreepsInRange", &ControlTowerState::MarchingCreepsInRange);
    }
    std::string ToString() const override;
};

}  // namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient
