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
        f(1, Member<&DestructibleObjectState::InstanceId>);
        f(2, Member<&DestructibleObjectState::HullPoints>);
        f(3, Member<&DestructibleObjectState::RespawnTick>);
        f(4, Member<&DestructibleObjectState::InstantChange>);
        f(5, Member<&DestructibleObjectState::RemainingRespawnTime>);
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
        f(1, Member<&CaptureableObjectState::InstanceId>);
        f(2, Member<&CaptureableObjectState::Team>);
        f(3, Member<&CaptureableObjectState::CapturingTeam>);
        f(4, Member<&CaptureableObjectState::CapturingState>);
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
        f(1, Member<&CapturableObjectTeamChanged::InstanceId>);
        f(2, Member<&CapturableObjectTeamChanged::DisplayName>);
        f(3, Member<&CapturableObjectTeamChanged::Team>);
        f(4, Member<&CapturableObjectTeamChanged::PreviousTeam>);
        f(5, Member<&CapturableObjectTeamChanged::Type>);
        f(6, Member<&CapturableObjectTeamChanged::Players>);
    }
};

/// Nobody sends or handles it.
struct ObserverSpotState : BaseMessage, IInstanceMessage {
    /// A Common::Team.
    int32_t Team = 0;

    static void Fields(auto&& f) {
        f(1, Member<&ObserverSpotState::InstanceId>);
        f(2, Member<&ObserverSpotState::Team>);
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
        f(1, Member<&ControlPointState::InstanceId>);
        f(2, Member<&ControlPointState::NumActivatedHatches>);
        f(3, Member<&ControlPointState::FilledHatches>);
        f(4, Member<&ControlPointState::AnimateHatch>);
        f(5, Member<&ControlPointState::SentryInstanceId>);
        f(6, Member<&ControlPointState::Activated>);
        f(7, Member<&ControlPointState::Team1DominationPointPool>);
        f(8, Member<&ControlPointState::Team2DominationPointPool>);
    }
    std::string ToString() const override;
};

struct ControlPointAttacked : BaseMessage {
    Text DisplayName;

    static void Fields(auto&& f) { f(1, Member<&ControlPointAttacked::DisplayName>); }
};

struct ControlPointDefended : BaseMessage {
    Text DisplayName;
    std::vector<int32_t> Players;

    static void Fields(auto&& f) {
        f(1, Member<&ControlPointDefended::DisplayName>);
        f(2, Member<&ControlPointDefended::Players>);
    }
};

/// A control point has drained a team's pool of domination points.
struct ControlPointCompleted : BaseMessage {
    /// The one whose pool it was.
    Common::Team Team{};

    static void Fields(auto&& f) { f(1, Member<&ControlPointCompleted::Team>); }
};

struct DominationState : BaseMessage {
    /// By team.
    std::vector<float> dominationPoints;

    static void Fields(auto&& f) { f(1, Member<&DominationState::dominationPoints>); }
    std::string ToString() const override;
};

/// The receiver's team is down to so many points.
struct DominationPointsWarning : BaseMessage {
    int32_t PointsLeft = 0;

    static void Fields(auto&& f) { f(1, Member<&DominationPointsWarning::PointsLeft>); }
};

struct PowerUpSpotState : BaseMessage, IInstanceMessage {
    /// Index into the power-ups of the spot's specification; absent while none lies there.
    std::optional<int32_t> PowerUpNr;
    /// No further power-up will come.
    bool Deactivated = false;

    static void Fields(auto&& f) {
        f(1, Member<&PowerUpSpotState::InstanceId>);
        f(2, Member<&PowerUpSpotState::PowerUpNr>);
        f(3, Member<&PowerUpSpotState::Deactivated>);
    }
    std::string ToString() const override;
};

struct PowerUpPickedUp : BaseMessage {
    int32_t Player = 0;
    /// The name of the power-up.
    Text DisplayName;

    static void Fields(auto&& f) {
        f(1, Member<&PowerUpPickedUp::Player>);
        f(2, Member<&PowerUpPickedUp::DisplayName>);
    }
};

struct ControlTowerState : BaseMessage, IInstanceMessage {
    /// Instance ids of those that the tower attacks first.
    std::vector<int32_t> PreferredTargets;
    bool MarchingCreepsInRange = false;

    static void Fields(auto&& f) {
        f(1, Member<&ControlTowerState::InstanceId>);
        f(2, Member<&ControlTowerState::PreferredTargets>);
        f(3, Member<&ControlTowerState::MarchingCreepsInRange>);
    }
    std::string ToString() const override;
};

}  // namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient
