#include "game/client/motors/client_motors.h"

#include <algorithm>
#include <cmath>

#include "engine/core/time.h"
#include "engine/math/scalar.h"
#include "engine/navigation/navigation_obstacle.h"
#include "engine/physics/character_controller.h"
#include "game/client/client_map_service.h"
#include "game/client/objects/client_unit.h"
#include "game/core/common_statics.h"
#include "game/core/motors/animation_overwriter.h"
#include "game/core/motors/motor_links.h"
#include "protocol/match/server_to_client/motors.h"

namespace Vornholt::Game::Client {

using Core::CommonStatics;
using Core::MotorCommand;
using Core::MotorCommandPtr;

namespace {

constexpr uint32_t longestSmoothing = 10;  // ticks
/// A state that is older, such as a wrong one from the server, is replayed for this many ticks and no more.
constexpr int64_t longestReplay = 128;

// Errors of the predicted hull, in metres and degrees.
constexpr float toleratedError = 0.1f, snapDistance = 15, smallestPositionStep = 0.05f, toleratedAngle = 1;
/// Metres in a tick. The camera follows the player's own tank, so a large error of it takes longer instead.
constexpr float largestOwnPositionStep = 0.3f;
/// Degrees. A smaller error is shown at once.
constexpr float turretSmoothingStep = 15;

uint32_t StepsFor(float error, float stepSize) {
    return std::min(Engine::ToUnsigned(std::ceil(error / stepSize)), longestSmoothing);
}

}  // namespace

bool SameCommand(const MotorCommand* left, const MotorCommand* right) {
    if (!left || !right) return left == right;
    const auto course = [](const MotorCommand& command) {
        return std::tie(command.TargetingType, command.TargetPoint, command.TargetDirection, command.TargetUnit,
                        command.TargetUnitPoint, command.IgnoreRotation, command.Range, command.TraverseSpeed);
    };
    return course(*left) == course(*right);
}

// --- The queue

template <class Base>
void QueuedMotor<Base>::EnqueueNextCommand(MotorCommandPtr command) {
    if (!command) return;
    if (next_ && next_->StartTick < command->StartTick) {
        afterNext_ = std::move(command);
    } else {
        next_ = std::move(command);
        this->OnNextTargetChanged.Raise(*this);
    }
}

template <class Base>
bool QueuedMotor<Base>::StartDueCommand(uint32_t tick) {
    if (!next_ || next_->StartTick > tick) return false;
    MotorCommandPtr due = std::exchange(next_, std::exchange(afterNext_, nullptr));
    if (next_) this->OnNextTargetChanged.Raise(*this);
    this->SetCurrentCommand(std::move(due));
    return true;
}

template <class Base>
uint32_t QueuedMotor<Base>::BeginReplay(uint32_t serverTick) {
    replayedUpTo_ = this->mapService_.CurrentTick() - 1;
    return static_cast<uint32_t>(std::clamp<int64_t>(int64_t{*replayedUpTo_} - serverTick, 0, longestReplay));
}

template <class Base>
void QueuedMotor<Base>::Replay(uint32_t afterTick, uint32_t ticks) {
    for (uint32_t tick = 1; tick <= ticks; ++tick) this->SimulateNextTick(afterTick + tick);
}

template class QueuedMotor<Core::TankTurretMotor>;

// --- Hulls

template <class Base>
template <class Link>
PredictedMovementMotor<Base>::PredictedMovementMotor(const Link& link, ClientUnit& unit)
    : QueuedMotor<Base>(link, unit, unit.MapService()), source_(unit) {}

template <class Base>
void PredictedMovementMotor<Base>::SetExternTarget(MotorCommandPtr command) {
    lastExternCommand_ = command;
    // An echo would bring back a command that the player has replaced meanwhile.
    constexpr float echoTime = 1;  // seconds
    const Core::IMapService& match = this->mapService_;
    const bool isEcho = command && command->IsExternCommand && source_.Mine() &&
                        match.ConvertDeltaTicksToSeconds(match.CurrentTick(), lastCommandTick_) <= echoTime;
    if (!isEcho) this->EnqueueNextCommand(std::move(command));
}

template <class Base>
void PredictedMovementMotor<Base>::SimulateNextFrame(uint32_t tick, float secondsPerTick) {
    if (this->WasReplayed(tick)) return;
    if (this->StartDueCommand(tick)) lastCommandTick_ = tick;
    const Vector3 shownPosition = source_.Position();
    const bool catchesUp = std::exchange(lastStepTime_, Engine::Time::FixedTime()) == Engine::Time::FixedTime();
    // The tick starts from the true pose; what is left of the error is then shown again.
    if (positionSteps_ > 0) source_.SetPosition(source_.Position() - positionError_);
    TurnByCorrection(rotationStep_);
    this->Simulate(tick, secondsPerTick);
    if (catchesUp) {
        GlideFrom(shownPosition);  // a corrected clock runs several ticks in one step, which would look like a jump
    } else if (positionSteps_ > 0) {
        const auto steps = static_cast<float>(positionSteps_--);
        ShowError(positionError_ * ((steps - 1) / steps));
    }
    if (rotationSteps_ > 0) --rotationSteps_;
    TurnByCorrection(rotationStep_.Inverse());
}

template <class Base>
void PredictedMovementMotor<Base>::OnSynchronize(const FromServer::UnitTargetingMotorSynchronization& synchronization) {
    const auto* state = dynamic_cast<const FromServer::TankMovementMotorSynchronization*>(&synchronization);
    if (!state) return;
    if (!state->Position.IsFinite() || !state->Rotation.IsFinite() ||
        !std::isfinite(state->AccelerationState + state->CurrentVelocity)) {
        throw std::invalid_argument("The state of the motor of " + source_.Name() + " is not finite");
    }
    const Vector3 shownPosition = source_.Position();
    const Quaternion shownRotation = source_.Rotation();
    positionSteps_ = rotationSteps_ = 0;

    // After a lost packet, commands arrive together with the state that they have led to. Replaying the one before them
    // would carry the unit on, and a server at rest sends no further word.
    const uint32_t commandsDue = std::min(state->Tick, this->mapService_.CurrentTick() - 1);
    while (this->StartDueCommand(commandsDue)) lastCommandTick_ = commandsDue;

    this->State = {state->AccelerationState, state->MovementState, state->MovementDirection, state->CurrentVelocity};
    TakeServerPose(*state);
    ReplaySince(*state);
    if (!state->NewPosition) SmoothFrom(shownPosition, shownRotation);
}

template <class Base>
void PredictedMovementMotor<Base>::TakeServerPose(const FromServer::TankMovementMotorSynchronization& state) {
    const bool wasPlaced = std::exchange(lastSyncPlacedUnit_, false);
    const Vector3 error = state.Position - source_.Position();
    const auto& controller = this->characterController_;
    if (error.SqrMagnitude() <= toleratedError * toleratedError) {
        if (wasPlaced) source_.SetPosition(state.Position);
    } else if (controller && controller->Enabled() && !state.NewPosition) {
        MoveThroughUnits(error);
    } else {
        source_.SetPosition(state.Position);
        lastSyncPlacedUnit_ = bool(controller);
    }
    source_.SetRotation(state.Rotation);
}

template <class Base>
void PredictedMovementMotor<Base>::ReplaySince(const FromServer::TankMovementMotorSynchronization& state) {
    const uint32_t ticks = this->BeginReplay(state.Tick);
    const MotorCommandPtr current = this->CurrentCommand();
    if (!current || SameCommand(lastExternCommand_.get(), current.get())) {
        if (current && state.Tick < current->StartTick) {
            // A server that lags echoes a command before it begins it. What it has finished is the one before.
            this->FinishedTick.reset();
        } else if (state.Finished() && !this->Finished()) {
            this->FinishCommand();
        } else {
            this->FinishedTick = state.FinishedTick;
        }
        return this->Replay(state.Tick, ticks);
    }

    // The server does not know the current command yet. Until that began, the unit followed the server's.
    const auto ticksBefore =
        static_cast<uint32_t>(std::clamp<int64_t>(int64_t{lastCommandTick_} - 1 - state.Tick, 0, ticks));
    const std::optional<uint32_t> finishedTick = std::exchange(this->FinishedTick, state.FinishedTick);
    this->TriggerEvents = false;
    this->SetInternCurrentCommand(lastExternCommand_);
    this->Replay(state.Tick, ticksBefore);
    this->SetInternCurrentCommand(current);
    this->FinishedTick = finishedTick;
    this->TriggerEvents = true;
    this->Replay(state.Tick + ticksBefore, ticks - ticksBefore);
}

template <class Base>
void PredictedMovementMotor<Base>::GlideFrom(const Vector3& shownPosition) {
    const Vector3 position = source_.Position();
    positionSteps_ = 0;
    if (position == shownPosition || Distance(position, shownPosition) > snapDistance) return;
    ShowError(shownPosition - position);
    const float error = positionError_.Magnitude();
    positionSteps_ = StepsFor(error, smallestPositionStep);
    if (source_.Mine())
        positionSteps_ = std::max(positionSteps_, Engine::ToUnsigned(error / largestOwnPositionStep) + 1);
}

template <class Base>
void PredictedMovementMotor<Base>::SmoothFrom(const Vector3& shownPosition, const Quaternion& shownRotation) {
    GlideFrom(shownPosition);
    const Quaternion rotation = source_.Rotation();
    if (Angle(shownRotation, rotation) > toleratedAngle) {
        rotationSteps_ = longestSmoothing;
        rotationStep_ = Slerp({}, shownRotation.Inverse() * rotation, 1.f / longestSmoothing);
        source_.SetRotation(shownRotation);
    }
}

template <class Base>
void PredictedMovementMotor<Base>::ShowError(const Vector3& error) {
    const Vector3 position = source_.Position();
    if (!(error == Vector3::Zero)) MoveThroughUnits(error);
    positionError_ = source_.Position() - position;
}

template <class Base>
void PredictedMovementMotor<Base>::TurnByCorrection(const Quaternion& step) {
    if (rotationSteps_ == 0) return;
    Quaternion rotation = source_.Rotation();
    for (uint32_t count = 0; count < rotationSteps_; ++count) rotation = rotation * step;
    source_.SetRotation(rotation.Normalized());
}

/// Other units must not block a correction: they may be shown in wrong places themselves, and a server at rest sends no
/// further word. Nor must a wall: the unit would stay behind it for good, or jump by what was cut off its smoothing.
template <class Base>
void PredictedMovementMotor<Base>::MoveThroughUnits(const Vector3& displacement) {
    const auto& controller = this->characterController_;
    const Vector3 goal = source_.Position() + displacement;
    if (!controller || !controller->Enabled()) return source_.SetPosition(goal);
    SceneObject& object = *controller->Object();
    const int layer = object.Layer();
    object.SetLayer(CommonStatics::ClientGhostUnitLayer);
    controller->Move(displacement);
    object.SetLayer(layer);
    if (Distance(source_.Position(), goal) > toleratedError) source_.SetPosition(goal);
}

template <class Base>
bool PredictedMovementMotor<Base>::IgnoreUnitCollisions() const {
    const auto& controller = this->characterController_;
    return !controller || controller->Object()->Layer() == CommonStatics::ClientGhostUnitLayer;
}

template <class Base>
void PredictedMovementMotor<Base>::SetIgnoreUnitCollisions(bool ignore) {
    if (!this->characterController_) return;
    SceneObject& object = *this->characterController_->Object();
    const int layer = ignore ? CommonStatics::ClientGhostUnitLayer : CommonStatics::ClientUnitLayer;
    if (object.Layer() != layer) object.SetLayer(layer);
    // A path that bends around a wreck or a hidden enemy would be wrong, or give him away.
    if (this->navMeshObstacle_) this->navMeshObstacle_->SetEnabled(!ignore && !source_.Mine() && source_.IsDrawn());
}

// --- Turrets

void ClientTankTurretMotor::SetTarget(MotorCommandPtr command) {
    if (!command) return;
    command->FinalTargetPoint = command->TargetPoint;  // a turret follows no path
    command->FinalTargetUnit.reset();
    EnqueueNextCommand(std::move(command));
}

void ClientTankTurretMotor::SetExternTarget(MotorCommandPtr command) {
    ClearNextCommands();
    EnqueueNextCommand(std::move(command));
}

void ClientTankTurretMotor::Turn(float degrees) {
    if (degrees != 0) SetTurretRotation(turret_->LocalRotation() * Quaternion::AngleAxis(degrees, Vector3::Up));
}

void ClientTankTurretMotor::OnSynchronize(const FromServer::UnitTargetingMotorSynchronization& synchronization) {
    const auto* state = dynamic_cast<const FromServer::TankTurretMotorSynchronization*>(&synchronization);
    if (!state) return;
    if (!std::isfinite(state->RotationY)) throw std::invalid_argument("The yaw of a turret is not finite");
    const Quaternion shown = turret_->LocalRotation();
    const Vector3 shownAngles = shown.EulerAngles();
    smoothingSteps_ = 0;

    // A unit that comes into view brings its command and the state that this has led to.
    const uint32_t commandsDue = std::min(state->Tick, mapService_.CurrentTick() - 1);
    while (StartDueCommand(commandsDue)) continue;

    SetTurretRotation(Quaternion::Euler(shownAngles.X, state->RotationY, shownAngles.Z));
    FinishedTick = state->FinishedTick;
    Replay(state->Tick, BeginReplay(state->Tick));

    const float error = GetDeltaYRotation(Rotation(), shownAngles.Y);
    if (state->NewPosition || std::abs(error) <= turretSmoothingStep) return;
    smoothingSteps_ = StepsFor(std::abs(error), turretSmoothingStep);
    smoothingStep_ = error / static_cast<float>(smoothingSteps_);
    SetTurretRotation(shown);
}

void ClientTankTurretMotor::SimulateNextFrame(uint32_t tick, float) {
    if (WasReplayed(tick)) return;
    StartDueCommand(tick);
    Turn(smoothingStep_ * static_cast<float>(smoothingSteps_));
    SimulateNextTick(tick);
    if (smoothingSteps_ > 0) Turn(-smoothingStep_ * static_cast<float>(--smoothingSteps_));
}

void ClientTankTurretMotor::BeginFixedStep() {
    if (afterStep_) SetTurretRotation(*std::exchange(afterStep_, std::nullopt));
    beforeStep_ = turret_->LocalRotation();
}

void ClientTankTurretMotor::ShowBetweenSteps(float share) {
    if (!afterStep_ && turret_->LocalRotation() == beforeStep_) return;
    if (!afterStep_) afterStep_ = turret_->LocalRotation();
    SetTurretRotation(Nlerp(beforeStep_, *afterStep_, share));
}

// --- Which link makes which motor

namespace {

using Core::ClientTargetingMotors;

const ClientTargetingMotors::Entry<Core::TankMovementSpecificationLink> tank = [](const auto& link,
                                                                                  ClientMapObject& unit) {
    return std::make_shared<ClientTankMovementMotor>(link, dynamic_cast<ClientUnit&>(unit));
};
const ClientTargetingMotors::Entry<Core::AtlasDroneMovementSpecificationLink> drone = [](const auto& link,
                                                                                         ClientMapObject& unit) {
    return std::make_shared<ClientAtlasDroneMovementMotor>(link, dynamic_cast<ClientUnit&>(unit));
};
const ClientTargetingMotors::Entry<Core::TankTurretMotorSpecificationLink> turret = [](const auto& link,
                                                                                       ClientMapObject& unit) {
    return std::make_shared<ClientTankTurretMotor>(link.System, link.TurretAnimationOverwrite.Get(),
                                                   dynamic_cast<ClientUnit&>(unit), *link.turretObject,
                                                   unit.MapService());
};

}  // namespace

}  // namespace Vornholt::Game::Client
