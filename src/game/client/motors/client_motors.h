#pragma once

#include "game/client/client_fwd.h"
#include "game/core/motors/aiming_motor.h"
#include "game/core/motors/hull_motor.h"

namespace Vornholt::Game::Core {
class HoverMovementMotor;
class TrackMovementMotor;
}  // namespace Vornholt::Game::Core

namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient {
struct TankMovementMotorSynchronization;
struct UnitTargetingMotorSynchronization;
}  // namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient

// The client runs the server's motors ahead of the server's word. When that word comes, a motor takes the state it
// describes, replays the ticks since then, and hides the jump to the new result by working it off over a few ticks.
namespace Vornholt::Game::Client {

/// What a motor has on the client beside being a `UnitTargetingMotor`.
struct IClientUnitTargetingMotor {
    virtual ~IClientUnitTargetingMotor() = default;

    virtual Core::UnitTargetingMotor& Motor() = 0;
    /// One of another kind than the motor's is ignored.
    virtual void OnSynchronize(const FromServer::UnitTargetingMotorSynchronization& synchronization) = 0;
    virtual void SimulateNextFrame(uint32_t tick, float secondsPerTick) = 0;

    // For a motor that turns a part of the model; see `ClientUnit`.
    virtual void BeginFixedStep() {}
    virtual void ShowBetweenSteps(float /*share*/) {}
};

/// Whether two commands lead to the same place in the same way, whenever they began.
bool SameCommand(const Core::MotorCommand* left, const Core::MotorCommand* right);

/// Keeps up to two commands until their start ticks. A command is announced, and so sent to the server, when it becomes
/// the next one; not again when it becomes current.
template <class Base>
class QueuedMotor : public Base, public IClientUnitTargetingMotor {
public:
    using Base::Base;

    Core::UnitTargetingMotor& Motor() final { return *this; }
    Core::MotorCommandPtr NextCommand() const final { return next_ ? next_ : this->CurrentCommand(); }
    void SetTarget(Core::MotorCommandPtr command) override { EnqueueNextCommand(std::move(command)); }

protected:
    void EnqueueNextCommand(Core::MotorCommandPtr command);
    void ClearNextCommands() { next_ = afterNext_ = nullptr; }
    /// At most one per tick; true when a command has become current.
    bool StartDueCommand(uint32_t tick);

    /// How many ticks the client has simulated since the server's. From now on `WasReplayed` holds for all of them.
    uint32_t BeginReplay(uint32_t serverTick);
    void Replay(uint32_t afterTick, uint32_t ticks);
    bool WasReplayed(uint32_t tick) const { return replayedUpTo_ && tick <= *replayedUpTo_; }

private:
    void OnCurrentCommandChanged() final { this->OnTargetChanged.Raise(*this); }

    Core::MotorCommandPtr next_, afterNext_;
    std::optional<uint32_t> replayedUpTo_;
};

/// Drives a hull. Between two ticks the unit stands where it is shown, which lags behind its simulated pose by what is
/// left of the last correction.
template <class Base>
class PredictedMovementMotor final : public QueuedMotor<Base> {
public:
    template <class Link>
    PredictedMovementMotor(const Link& link, ClientUnit& unit);

    void SetExternTarget(Core::MotorCommandPtr command) override;
    void OnSynchronize(const FromServer::UnitTargetingMotorSynchronization& synchronization) override;
    void SimulateNextFrame(uint32_t tick, float secondsPerTick) override;

    bool IgnoreUnitCollisions() const override;
    void SetIgnoreUnitCollisions(bool ignore) override;

private:
    void TakeServerPose(const FromServer::TankMovementMotorSynchronization& state);
    void ReplaySince(const FromServer::TankMovementMotorSynchronization& state);
    void SmoothFrom(const Vector3& shownPosition, const Quaternion& shownRotation);
    void GlideFrom(const Vector3& shownPosition);
    void ShowError(const Vector3& error);
    void TurnByCorrection(const Quaternion& step);
    void MoveThroughUnits(const Vector3& displacement);

    ClientUnit& source_;
    Core::MotorCommandPtr lastExternCommand_;  // the last one that the server is known to run
    uint32_t lastCommandTick_ = 0;             // at which the current command started
    bool lastSyncPlacedUnit_ = false;

    // What is left of the correction: so many steps of this size.
    uint32_t positionSteps_ = 0, rotationSteps_ = 0;
    Vector3 positionError_;  // from the true position to the shown one
    Quaternion rotationStep_;

    double lastStepTime_ = -1;
};

using ClientTankMovementMotor = PredictedMovementMotor<Core::TankMovementMotor>;
using ClientAtlasDroneMovementMotor = PredictedMovementMotor<Core::AtlasDroneMovementMotor>;

class ClientTankTurretMotor final : public QueuedMotor<Core::TankTurretMotor> {
public:
    using QueuedMotor::QueuedMotor;

    void SetTarget(Core::MotorCommandPtr command) override;
    /// The server's command replaces all that wait.
    void SetExternTarget(Core::MotorCommandPtr command) override;
    void OnSynchronize(const FromServer::UnitTargetingMotorSynchronization& synchronization) override;
    void SimulateNextFrame(uint32_t tick, float secondsPerTick) override;
    void BeginFixedStep() override;
    void ShowBetweenSteps(float share) override;

private:
    void Turn(float degrees);

    uint32_t smoothingSteps_ = 0;
    float smoothingStep_ = 0;  // degrees
    Quaternion beforeStep_;
    std::optional<Quaternion> afterStep_;  // while the turret is shown between the two
};

/// For a system without a turret: no queue, no replay.
class ClientTankNoneMotor final : public Core::TankNoneMotor, public IClientUnitTargetingMotor {
public:
    using TankNoneMotor::TankNoneMotor;

    Core::UnitTargetingMotor& Motor() override { return *this; }
    void OnSynchronize(const FromServer::UnitTargetingMotorSynchronization&) override {}
    void SimulateNextFrame(uint32_t tick, float) override { SimulateNextTick(tick); }
};

}  // namespace Vornholt::Game::Client
