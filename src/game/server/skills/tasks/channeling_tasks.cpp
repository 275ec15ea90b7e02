/*
 * Keeps a skill going over many ticks until its time is up, a condition breaks it or an interrupt
 * event arrives. The two channels share a clock: `OnStart` sets it, `OnTick` compares it with the
 * current tick, and `End` reports how far it got. One shows a bar to a tank's player, the other
 * draws a link and watches its length. The third task has no clock and controls a turret motor
 * through the motor's callbacks. Whatever ends a task, `OnCompleted` gives back what it took: bar,
 * link or motor.
 */
#include <algorithm>
#include <cmath>

#include "game/core/records/effect_specifications.h"
#include "game/server/objects/server_tank.h"
#include "game/server/skills/auto_attack_skill_manager.h"
#include "game/server/skills/server_linked_effect.h"
#include "game/server/skills/server_script.h"

// Tasks that hold a skill open, and can be broken off.
namespace Vornholt::Game::Server {

namespace {

using Common::SkeletonPointType;
using Engine::Registered;

// What channels report when they end. The two outputs are separate, since a broken channel may
// still have run for most of its time.
struct ChannelTaskSpecification : InterruptableTaskSpecification {
    Variable<float> CompletionResult;  // the share of the time that ran
    Variable<bool> CompletionStatus;   // it ran to its end

    static void Fields(auto&& f) {
        using Self = ChannelTaskSpecification;
        f(Extends<Self, InterruptableTaskSpecification>);
        f(Member<&Self::CompletionResult>);
        f(Member<&Self::CompletionStatus>);
    }
};

// The clock of a channel. A derived task calls `StartClock` in its `OnStart`, and ends through
// `End` so that both outputs are written. Members of the base need `this->`, because the base
// depends on the template parameter.
template <class Specification>
class ChannelTask : public TaskOf<Specification> {
public:
    using TaskOf<Specification>::TaskOf;

protected:
    // Fixes both ends in ticks, so later checks compare whole numbers. An infinite duration is
    // remembered as a flag, and `endTick_` is then not used for the end or the share.
    void StartClock(float seconds) {
        startTick_ = this->MapService().CurrentTick();
        endTick_ = this->MapService().TickIn(seconds);
        isEndless_ = std::isinf(seconds);
        this->StartTicks();
    }

    // The share of the time that has passed. From tick 100 to 150, tick 120 gives 20 / 50 = 0.4.
    // An endless channel has no share and gives 0, and so does one without length, which would
    // otherwise divide by zero.
    float ShareRun() const {
        if (isEndless_ || endTick_ == startTick_) return 0;
        return static_cast<float>(this->MapService().CurrentTick() - startTick_) /
               static_cast<float>(endTick_ - startTick_);
    }

    // The status is written first, because `CompleteTask` ends the task and whatever follows
    // should find both outputs.
    void End(bool ranToEnd, float share) {
        this->SetVariableValue(this->specification.CompletionStatus, ranToEnd);
        this->CompleteTask(this->specification.CompletionResult, share);
    }

    // Uses `>=`, so a tick that comes late still ends the channel. The share is given as exactly
    // 1, which also covers a channel of zero length, for which `ShareRun` would give 0.
    void OnTick() override {
        if (!isEndless_ && this->MapService().CurrentTick() >= endTick_) End(true, 1);
    }

    // Open to derived tasks, as the bar needs the same two ticks.
    uint32_t startTick_ = 0, endTick_ = 0;

private:
    bool isEndless_ = false;
};

// ---- With a bar ----

struct SkillVariableChannelingTaskSpecification final : ChannelTaskSpecification {
    /// The player of a tank sees a bar with the skill's name.
    MapObjectVariable ChannelingObject;
    // Taken as 0 when left out, so the channel then ends in its first tick.
    Variable<float> ChannelingDurationSec;

    std::shared_ptr<SkillTask> CreateSkillTask(TaskPlace place) const override;

    static void Fields(auto&& f) {
        using Self = SkillVariableChannelingTaskSpecification;
        f(Extends<Self, ChannelTaskSpecification>);
        f(Member<&Self::ChannelingObject>);
        f(Member<&Self::ChannelingDurationSec>);
    }
};
static_assert(Registered<SkillVariableChannelingTaskSpecification>);

// A timed channel that works for any object or none; only a tank gets the bar.
class SkillVariableChannelingTask final : public ChannelTask<SkillVariableChannelingTaskSpecification> {
    using ChannelTask::ChannelTask;

    void OnStart() override {
        // The clock comes first, since the bar is given its start and end ticks.
        StartClock(GetVariableValue(specification.ChannelingDurationSec, 0));
        tankWithBar_ = ReadObject<ServerTank>(*this, specification.ChannelingObject);
        // Without a tank the channel runs on unseen, and the skill's record is not needed.
        if (!tankWithBar_) return;
        const Core::SkillSpecification& skill = Engine::Require(Context()->SkillTaskManager()).Specification();
        tankWithBar_->StartChanneling(skill.Name.ResourceString, startTick_, endTick_);
        // Listens only after its own `StartChanneling`, so a change reported by that call does not
        // make it forget the tank. A later change means the bar is no longer this task's, and
        // `OnCompleted` then leaves it alone.
        Listen(tankWithBar_->OnChannelingStatusChanged, [this](auto&) { tankWithBar_ = nullptr; });
    }

    // An interrupted channel reports 0.9 at most, even just before its end: 48 of 50 ticks are
    // 0.96 and become 0.9. Only one that ran out reports 1.
    void OnInterruptEvent(const SkillEventArgs&) override { End(false, std::min(ShareRun(), 0.9f)); }

    void OnCompleted() override {
        // The member is emptied before the call, so the status change that stopping may cause
        // finds nothing left to clear.
        if (const auto tank = std::exchange(tankWithBar_, nullptr)) tank->StopChanneling();
    }

    std::shared_ptr<ServerTank> tankWithBar_;  // none once another channel has taken the bar
};

std::shared_ptr<SkillTask> SkillVariableChannelingTaskSpecification::CreateSkillTask(TaskPlace place) const {
    return std::make_shared<SkillVariableChannelingTask>(*this, std::move(place));
}

// ---- With a link ----

/// Draws a link, and breaks when its ends are too far apart. The death of an end does not break it.
struct SkillLinkedChannelingTaskSpecification final : ChannelTaskSpecification {
    // The record from which the link object is made. It has to create a `ServerLinkedEffect`.
    Core::MapLinkedEffectSpecificationLink LinkedEffectFactory;
    MapObjectVariable Creator;
    Variable<Common::Team> Team;  // that of the source when left out
    // Each end is a point of an object with an offset or, without an object, a position.
    MapObjectVariable SourceMapObject, TargetMapObject;
    Variable<SkeletonPointType> SourceMapObjectPoint, TargetMapObjectPoint;
    Variable<Vector3> SourcePositionOffset, TargetPositionOffset, SourcePosition, TargetPosition;
    Variable<float> MaxDistance, ChannelingDuration;  // either may be infinite

    std::shared_ptr<SkillTask> CreateSkillTask(TaskPlace place) const override;

    static void Fields(auto&& f) {
        using Self = SkillLinkedChannelingTaskSpecification;
        f(Extends<Self, ChannelTaskSpecification>);
        f(Member<&Self::Creator>);
        f(Member<&Self::Team>);
        f(Member<&Self::SourceMapObject>);
        f(Member<&Self::SourceMapObjectPoint>);
        f(Member<&Self::SourcePositionOffset>);
        f(Member<&Self::SourcePosition>);
        f(Member<&Self::TargetMapObject>);
        f(Member<&Self::TargetMapObjectPoint>);
        f(Member<&Self::TargetPositionOffset>);
        f(Member<&Self::TargetPosition>);
        f(Member<&Self::MaxDistance>);
        f(Member<&Self::ChannelingDuration>);
        f(Member<&Self::LinkedEffectFactory>);
    }
};
static_assert(Registered<SkillLinkedChannelingTaskSpecification>);

// Reads both ends once at the start. Objects may move afterwards, and their distance is measured
// anew in each tick; an end given as a position stays where it is.
class SkillLinkedChannelingTask final : public ChannelTask<SkillLinkedChannelingTaskSpecification> {
    using ChannelTask::ChannelTask;

    void OnStart() override {
        source_ = ReadEnd(specification.SourceMapObject, specification.SourceMapObjectPoint,
                          specification.SourcePositionOffset);
        // An end needs an object or a position, as `PositionOf` relies on one of them. The
        // target's position falls back on zero, while the source's has no fallback here.
        if (!source_.Object) source_.Position = GetVariableValue(specification.SourcePosition);
        target_ = ReadEnd(specification.TargetMapObject, specification.TargetMapObjectPoint,
                          specification.TargetPositionOffset);
        if (!target_.Object) target_.Position = GetVariableValue(specification.TargetPosition, {});
        maxDistance_ = GetVariableValue(specification.MaxDistance);
        StartClock(GetVariableValue(specification.ChannelingDuration));

        // Without a team of its own, the link takes that of the source object, or is neutral if
        // the source is only a position.
        const Common::Team team =
            GetVariableValue(specification.Team, source_.Object ? source_.Object->Team() : Common::Team::TeamNeutral);
        const MapObjectPtr creator = ReadObject(*this, specification.Creator);
        link_ = As<ServerLinkedEffect>(specification.LinkedEffectFactory->CreateServerMapObject(
            MatchOf(*this), {"LinkEffect", team, PositionOf(source_), {}}, creator));
        // The link gets the owner of its creator, or none without a creator. Its ends are set
        // after it has joined the match.
        MatchOf(*this).AddMapObject(link_, creator ? creator->Owner() : nullptr);
        link_->SetupLink(source_, target_);
    }

    // Gives an empty end if there is no object, which tells `OnStart` to read the position
    // instead. Point and offset are then not read at all.
    LinkEnd ReadEnd(const MapObjectVariable& variable, const Variable<SkeletonPointType>& point,
                    const Variable<Vector3>& offset) {
        MapObjectPtr object = ReadObject(*this, variable);
        if (!object) return {};
        return {std::move(object), GetVariableValue(point, SkeletonPointType::None), GetVariableValue(offset, {})};
    }

    // The position of the object itself, without skeleton point and offset. These shape the link
    // that is drawn, not the distance at which it breaks.
    static Vector3 PositionOf(const LinkEnd& end) { return end.Object ? end.Object->Position() : *end.Position; }

    void OnTick() override {
        // Compares squares, which saves the root. With a maximum of 10, ends that are 6 and 8
        // apart on two axes give 100, which is not more than 100, and the link holds. An infinite
        // maximum stays infinite when squared and never breaks it. Distance goes before time, so a
        // link that is too long in its last tick counts as broken.
        if ((PositionOf(target_) - PositionOf(source_)).SqrMagnitude() > maxDistance_ * maxDistance_) {
            return End(false, ShareRun());
        }
        ChannelTask::OnTick();
    }

    void OnInterruptEvent(const SkillEventArgs&) override { End(false, ShareRun()); }

    void OnCompleted() override {
        // There is no link yet if the start did not get that far.
        if (const auto link = std::exchange(link_, nullptr)) link->Destroy();
    }

    LinkEnd source_, target_;
    float maxDistance_ = 0;
    std::shared_ptr<ServerLinkedEffect> link_;
};

std::shared_ptr<SkillTask> SkillLinkedChannelingTaskSpecification::CreateSkillTask(TaskPlace place) const {
    return std::make_shared<SkillLinkedChannelingTask>(*this, std::move(place));
}

// ---- Holding a turret ----

/// Takes a motor of a unit and keeps it on a target, until it is interrupted, loses the motor or the aim fails.
struct SkillLockTargetTaskSpecification final : InterruptableTaskSpecification {
    MapObjectVariable MapObject;
    Variable<Common::TargetingSystem> TargetingSystem;
    // The first of them that there is counts.
    MapObjectVariable TargetObject;
    Variable<Vector3> TargetPosition, TargetDirection;
    // Without a range or speed, the motor is passed an empty optional instead of a number.
    Variable<float> OverrideTurretTraverseSpeed, Range;
    Variable<SkillEvent> Locked;    // in each tick on target
    bool lockTargetSystem = false;  // other controllers have to wait

    std::shared_ptr<SkillTask> CreateSkillTask(TaskPlace place) const override;

    static void Fields(auto&& f) {
        using Self = SkillLockTargetTaskSpecification;
        f(Extends<Self, InterruptableTaskSpecification>);
        f(Member<&Self::MapObject>);
        f(Member<&Self::TargetingSystem>);
        f(Member<&Self::TargetObject>);
        f(Member<&Self::TargetPosition>);
        f(Member<&Self::TargetDirection>);
        f(Member<&Self::OverrideTurretTraverseSpeed>);
        f(Member<&Self::Range>);
        f(Member<&Self::Locked>);
        f(Member<&Self::lockTargetSystem>);
    }
};
static_assert(Registered<SkillLockTargetTaskSpecification>);

// A controller that asks a motor for its turn. The motor answers through the callbacks below,
// perhaps at once or perhaps later, and the aim is set only when it does.
class SkillLockTargetTask final : public TaskOf<SkillLockTargetTaskSpecification>,
                                  public Core::IUnitTargetingController {
    using TaskOf::TaskOf;

    void OnStart() override {
        unit_ = ReadObject<ServerUnit>(*this, specification.MapObject);
        const auto system = GetVariableValue(specification.TargetingSystem, Common::TargetingSystem::None);
        traverseSpeed_ = ReadOptional(*this, specification.OverrideTurretTraverseSpeed);
        const auto motor = unit_ ? unit_->TargetingMotor(system) : nullptr;
        if (!motor) return CompleteTask();
        // Stored before activation, because the motor may call back during
        // `TryToActivateController`. If that ends the task, `OnCompleted` needs the motor to
        // remove this controller from it.
        motor_ = motor;
        StartTicks();
        motor->TryToActivateController(*this, true);
    }

    /// A motor that goes with the unit's model tells nobody.
    void OnTick() override {
        // The weak pointer is the only sign that the motor is gone, which is why this task ticks
        // at all.
        if (motor_.expired()) CompleteTask();
    }

    void OnTargetingMotorAcquired(Core::UnitTargetingMotor& motor) override {
        // The motor calls this from outside the task's own steps, so an error while aiming is
        // turned into a failure of the task here.
        if (!Engine::Guarded([&] { Aim(motor); })) Fail();
    }

    // Reads the target when the motor is acquired, not at the start, so a task that had to wait
    // aims at what the variables hold by then. The traverse speed, in contrast, is the one read at
    // the start.
    void Aim(Core::UnitTargetingMotor& motor) {
        const std::optional<float> range = ReadOptional(*this, specification.Range);
        motor.LockActiveController(specification.lockTargetSystem);
        if (const auto target = ReadObject<ServerDestructibleObject>(*this, specification.TargetObject)) {
            motor.SetTargetUnit(*target, SkeletonPointType::None, range, traverseSpeed_);
        } else if (const auto position = ReadOptional(*this, specification.TargetPosition)) {
            motor.SetTargetPoint(*position, range, traverseSpeed_);
        } else if (const auto direction = ReadOptional(*this, specification.TargetDirection)) {
            // A direction has no distance, so the range is not passed on.
            motor.SetTargetDirection(*direction, traverseSpeed_);
        } else {
            // Nothing to aim at: completing also releases the motor that was just acquired.
            CompleteTask();
        }
    }

    void OnTargetingMotorTargetingFinished(Core::UnitTargetingMotor&) override {
        // Being on target does not end the task; it goes on holding the motor.
        Fire(GetVariableValue(specification.Locked, nullptr), *this);
    }
    void OnTargetingMotorTargetingFailed(Core::UnitTargetingMotor&) override { CompleteTask(); }
    void OnTargetingMotorLost(Core::UnitTargetingMotor&) override { CompleteTask(); }
    void OnInterruptEvent(const SkillEventArgs&) override { CompleteTask(); }

    void OnCompleted() override {
        const auto motor = motor_.lock();
        if (!motor) return;
        // Has to be asked before `RemoveController`, after which this task is no longer the active
        // controller. Auto attacks resume only if it really held the motor; one that was still
        // waiting, or has lost the motor to another, leaves them as they are.
        const bool wasActive = motor->ActiveController() == this;
        motor->RemoveController(*this);
        if (wasActive && unit_->AutoAttack()) unit_->AutoAttack()->ResumeAutoAttacks();
    }

    std::shared_ptr<ServerUnit> unit_;
    // Weak, so that this task does not keep a motor alive that its unit has given up. It is set
    // only when `unit_` is, so `OnCompleted` can use the unit once it has the motor.
    std::weak_ptr<Core::UnitTargetingMotor> motor_;
    std::optional<float> traverseSpeed_;
};

std::shared_ptr<SkillTask> SkillLockTargetTaskSpecification::CreateSkillTask(TaskPlace place) const {
    return std::make_shared<SkillLockTargetTask>(*this, std::move(place));
}

}  // namespace

}  // namespace Vornholt::Game::Server
