/*
 * Keeps a motor's current command and decides which controller may use it. The `SetTarget...`
 * methods build a command and hand it to the virtual `SetTarget`, which by default makes it
 * current at once, looks up the units it names and raises the events. Ending a command stamps its
 * tick and informs the active controller. Controllers pass from a single waiting slot to the
 * active one; both slots hold references that can outlive their controller, so they are read
 * through `Alive`.
 */
#include "game/core/motors/unit_targeting_motor.h"

#include "game/core/map_service.h"
#include "game/core/objects/i_destructible_object.h"

namespace Vornholt::Game::Core {

using Common::TargetingType;

UnitTargetingMotor::UnitTargetingMotor(IMapObject& source, Common::TargetingSystem system, IMapService& mapService)
    : SystemType(system), mapService_(mapService), source_(source) {}

UnitTargetingMotor::~UnitTargetingMotor() = default;

// Spares callers a null check: without a current command they read a shared empty one.
const MotorCommand& UnitTargetingMotor::Command() const {
    static const MotorCommand none;
    return currentCommand_ ? *currentCommand_ : none;
}

void UnitTargetingMotor::SetCurrentCommand(MotorCommandPtr command) {
    SetInternCurrentCommand(std::move(command));
    // Cleared before the events, so that listeners already see the new command as unfinished.
    FinishedTick.reset();
    OnCurrentCommandChanged();
}

void UnitTargetingMotor::SetInternCurrentCommand(MotorCommandPtr command) {
    currentCommand_ = std::move(command);
    const auto find = [this](const std::optional<int32_t>& id) {
        return id ? mapService_.FindNetworkInstance<IMapObject>(*id) : nullptr;
    };
    const MotorCommand& current = Command();
    // The target is looked up only for unit commands, the final target for whichever type names
    // one. Both are held until the next command is set, so a unit registered later is not picked
    // up.
    targetObject_ = current.TargetingType == TargetingType::Unit ? find(current.TargetUnit) : nullptr;
    finalTargetObject_ = find(current.FinalTargetUnit);
}

void UnitTargetingMotor::OnCurrentCommandChanged() {
    // Without a queue the next command is the current one, so both events belong to the same
    // change.
    OnTargetChanged.Raise(*this);
    OnNextTargetChanged.Raise(*this);
}

MotorCommandPtr UnitTargetingMotor::NewCommand(TargetingType type) const {
    auto command = std::make_shared<MotorCommand>();
    command->InstanceId = source_.InstanceId();
    command->System = SystemType;
    command->TargetingType = type;
    // A command begins with the tick after the current one: made in tick 100, it starts at 101.
    command->StartTick = mapService_.CurrentTick() + 1;
    command->IsNewCommand = true;
    return command;
}

void UnitTargetingMotor::SetTargetDirection(const Vector3& direction, std::optional<float> traverseSpeed,
                                            bool ignoreRotation) {
    auto command = NewCommand(TargetingType::Direction);
    command->TargetDirection = direction;
    command->TraverseSpeed = traverseSpeed;
    command->IgnoreRotation = ignoreRotation;
    SetTarget(std::move(command));
}

void UnitTargetingMotor::SetTargetPoint(const Vector3& point, std::optional<float> range,
                                        std::optional<float> traverseSpeed, bool ignoreRotation,
                                        std::optional<Vector3> finalTargetPoint,
                                        const IDestructibleObject* finalTargetUnit) {
    auto command = NewCommand(TargetingType::Point);
    command->TargetPoint = point;
    command->Range = range;
    command->TraverseSpeed = traverseSpeed;
    command->IgnoreRotation = ignoreRotation;
    command->FinalTargetPoint = finalTargetPoint;
    if (finalTargetUnit) command->FinalTargetUnit = finalTargetUnit->InstanceId();
    SetTarget(std::move(command));
}

void UnitTargetingMotor::SetTargetUnit(const IDestructibleObject& unit, Common::SkeletonPointType unitPoint,
                                       std::optional<float> range, std::optional<float> traverseSpeed,
                                       bool ignoreRotation) {
    auto command = NewCommand(TargetingType::Unit);
    // Target and final target are the same unit here, unlike with `SetTargetPoint`, where the
    // final target is separate and optional.
    command->TargetUnit = command->FinalTargetUnit = unit.InstanceId();
    command->TargetUnitPoint = unitPoint;
    command->Range = range;
    command->TraverseSpeed = traverseSpeed;
    command->IgnoreRotation = ignoreRotation;
    SetTarget(std::move(command));
}

void UnitTargetingMotor::SetTargetNone() { SetTarget(NewCommand(TargetingType::None)); }

// Stamps the motor and the command object itself, so other holders of that command see its end
// too. Needs a current command; both callers check for one.
void UnitTargetingMotor::EndCommand() { FinishedTick = currentCommand_->FinishedTick = mapService_.CurrentTick(); }

void UnitTargetingMotor::FinishCommand() {
    if (!currentCommand_) return;
    EndCommand();
    // With events off the end is still recorded; only the controller does not hear of it.
    if (TriggerEvents) FireTargetingFinished();
}

void UnitTargetingMotor::InterruptCommand() {
    if (!currentCommand_) return;
    EndCommand();
    if (TriggerEvents) FireTargetingFailed();
}

void UnitTargetingMotor::FireTargetingFinished() {
    if (auto* active = ActiveController()) active->OnTargetingMotorTargetingFinished(*this);
}

void UnitTargetingMotor::FireTargetingFailed() {
    if (auto* active = ActiveController()) active->OnTargetingMotorTargetingFailed(*this);
}

void UnitTargetingMotor::TryToActivateController(IUnitTargetingController& controller, bool instant) {
    // The active controller is simply told again that it has the motor; the lock and the waiting
    // controller stay as they are.
    if (&controller == ActiveController()) {
        controller.OnTargetingMotorAcquired(*this);
        return;
    }
    SetNextController(controller);
    // A lock counts only while its controller is alive. Otherwise a dead one could keep the motor
    // from an instant takeover.
    const bool isLocked = isCurrentControllerLocked_ && ActiveController();
    if (instant && !isLocked) ActivateNextController();
}

void UnitTargetingMotor::SetNextController(IUnitTargetingController& controller) {
    // Asking again while already waiting changes nothing. A different controller displaces the
    // waiting one, which is told that it lost the motor.
    if (&controller == Alive(nextController_)) return;
    // The slot is free before the callback, which may ask for the motor itself.
    const ControllerRef old = std::exchange(nextController_, nullptr);
    if (auto* lost = Alive(old)) lost->OnTargetingMotorLost(*this);
    nextController_ = &controller.life_;
}

void UnitTargetingMotor::ActivateNextController() {
    // The inner exchange empties the waiting slot, the outer one moves its content to the active
    // slot and yields the previous holder. With nobody waiting, the motor is left without a
    // controller.
    const ControllerRef old = std::exchange(activeController_, std::exchange(nextController_, nullptr));
    if (auto* lost = Alive(old)) {
        OnControllerDisconnected();
        lost->OnTargetingMotorLost(*this);
    }
    // The lock belonged to the previous controller; the new one starts unlocked.
    isCurrentControllerLocked_ = false;
    // Not the one from above: the callback may have changed it.
    if (auto* active = ActiveController()) active->OnTargetingMotorAcquired(*this);
}

void UnitTargetingMotor::ReplaceDeadController() {
    // Identity tells a controller that has died from a slot that was empty all along: only the
    // former needs the disconnect and a successor.
    if (!activeController_.Identity() || ActiveController()) return;
    activeController_ = nullptr;
    OnControllerDisconnected();
    ActivateNextController();
}

void UnitTargetingMotor::RemoveController(IUnitTargetingController& controller) {
    // Removing the waiting controller leaves the active one alone. Removing the active one empties
    // its slot first, so `ActivateNextController` finds nobody to notify of the loss and goes
    // straight to the successor.
    if (&controller == Alive(nextController_)) nextController_ = nullptr;
    if (&controller != ActiveController()) return;
    activeController_ = nullptr;
    OnControllerDisconnected();
    ActivateNextController();
}

}  // namespace Vornholt::Game::Core
