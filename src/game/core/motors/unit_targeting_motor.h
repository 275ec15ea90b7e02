#pragma once

#include <memory>
#include <optional>

#include "engine/core/event.h"
#include "game/core/motors/i_unit_targeting_controller.h"
#include "game/core/motors/motor_command.h"

namespace Vornholt::Game::Core {

struct IDestructibleObject;
struct IMapObject;
struct IMapService;

/// Turns or moves a part of a unit towards the target of one command at a time, in steps of one tick that come out the
/// same on client and server. A unit has one for each of its targeting systems, and drops them with its model.
///
/// Several parties may want a motor. One of them is active, one may wait for its turn.
class UnitTargetingMotor {
public:
    UnitTargetingMotor(IMapObject& source, Common::TargetingSystem system, IMapService& mapService);
    UnitTargetingMotor(const UnitTargetingMotor&) = delete;
    UnitTargetingMotor& operator=(const UnitTargetingMotor&) = delete;
    virtual ~UnitTargetingMotor();

    const Common::TargetingSystem SystemType;
    /// When the current command reached its goal or was interrupted; it stays current until there is another.
    std::optional<uint32_t> FinishedTick;
    /// Off while ticks are replayed: nobody hears of commands that end.
    bool TriggerEvents = true;
    Engine::Event<UnitTargetingMotor&> OnTargetChanged, OnNextTargetChanged;

    /// The owner calls it once per tick.
    virtual void SimulateNextTick(uint32_t currentTick) = 0;

    bool Finished() const { return FinishedTick.has_value(); }
    const MotorCommandPtr& CurrentCommand() const { return currentCommand_; }
    /// Starts the command and tells the listeners.
    void SetCurrentCommand(MotorCommandPtr command);
    /// Neither tells anybody nor clears the finished tick: for replays.
    void SetInternCurrentCommand(MotorCommandPtr command);
    /// The one that waits to become current, where commands are queued.
    virtual MotorCommandPtr NextCommand() const { return currentCommand_; }
    /// Takes a command made on this side, or one that came from the other side.
    virtual void SetTarget(MotorCommandPtr command) { SetCurrentCommand(std::move(command)); }
    virtual void SetExternTarget(MotorCommandPtr command) { SetCurrentCommand(std::move(command)); }

    // Make a command and pass it to `SetTarget`.
    virtual void SetTargetDirection(const Vector3& direction, std::optional<float> traverseSpeed = {},
                                    bool ignoreRotation = false);
    virtual void SetTargetPoint(const Vector3& point, std::optional<float> range = {},
                                std::optional<float> traverseSpeed = {}, bool ignoreRotation = false,
                                std::optional<Vector3> finalTargetPoint = {},
                                const IDestructibleObject* finalTargetUnit = nullptr);
    virtual void SetTargetUnit(const IDestructibleObject& unit,
                               Common::SkeletonPointType unitPoint = Common::SkeletonPointType::None,
                               std::optional<float> range = {}, std::optional<float> traverseSpeed = {},
                               bool ignoreRotation = false);
    virtual void SetTargetNone();

    /// The units that the current command names; none when the match did not know them as the command started.
    const std::shared_ptr<IMapObject>& TargetObject() const { return targetObject_; }
    const std::shared_ptr<IMapObject>& FinalTargetObject() const { return finalTargetObject_; }

    /// The command has reached its goal.
    void FinishCommand();
    /// The command cannot be carried out.
    void InterruptCommand();
    virtual void Reset() { InterruptCommand(); }

    /// Waits for the motor; with `instant` takes it over, unless the active controller has locked it.
    virtual void TryToActivateController(IUnitTargetingController& controller, bool instant);
    /// Until the active controller changes.
    virtual void LockActiveController(bool locked) { isCurrentControllerLocked_ = locked; }
    virtual void ReleaseActiveController() { ActivateNextController(); }
    /// Is told nothing any more, not even that it lost the motor.
    virtual void RemoveController(IUnitTargetingController& controller);
    IUnitTargetingController* ActiveController() const { return Alive(activeController_); }

protected:
    /// The current command, or an empty one.
    const MotorCommand& Command() const;
    /// A new order with what all commands of this motor have in common.
    virtual MotorCommandPtr NewCommand(Common::TargetingType type) const;
    virtual void OnCurrentCommandChanged();
    /// The active controller has gone or was replaced.
    virtual void OnControllerDisconnected() {}
    /// Every step begins with it. Not the dying controller's destructor: that may run while its unit is taken apart.
    void ReplaceDeadController();
    void FireTargetingFinished();
    void FireTargetingFailed();

    IMapService& mapService_;

private:
    using ControllerRef = Engine::Ref<IUnitTargetingController::Life>;
    static IUnitTargetingController* Alive(const ControllerRef& controller) {
        return controller ? &controller->Owner : nullptr;
    }
    void SetNextController(IUnitTargetingController& controller);
    void ActivateNextController();
    void EndCommand();

    IMapObject& source_;
    MotorCommandPtr currentCommand_;
    std::shared_ptr<IMapObject> targetObject_, finalTargetObject_;
    ControllerRef activeController_, nextController_;
    bool isCurrentControllerLocked_ = false;
};

}  // namespace Vornholt::Game::Core
