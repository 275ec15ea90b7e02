/*
 * Steers units that belong to a skill by giving their movement motor a new order in each tick.
 * MinionTask holds what the minion behaviours share: it finds the master and the minion, works out
 * the home point at the master, teleports a minion that is too far away, and otherwise hands over
 * to Steer. One behaviour only follows, the other moves between idling, attacking and returning.
 * The interceptor task stands apart, with a fixed approach followed by a loop of way points around
 * its target. Derived minion tasks must read their own variables before they call
 * MinionTask::OnStart, which starts the ticks.
 */
#include "engine/core/log.h"
#include "engine/core/scene_object.h"
#include "game/server/objects/server_unit.h"
#include "game/server/skills/auto_attack_skill_manager.h"
#include "game/server/skills/placement.h"
#include "game/server/skills/server_script.h"

// Tasks that steer a spawned unit in every tick, until they are interrupted or the unit is gone.
namespace Vornholt::Game::Server {

namespace {

using Engine::Registered;
using Engine::Require;

// ---- Minions ----

struct MinionTaskSpecification : InterruptableTaskSpecification {
    MapObjectVariable MasterUnit, MinionUnit;
    Variable<Common::SkeletonPointType> FollowPoint;  // of the master: the minion's home
    Variable<float> TeleportDistance;                 // from home, beyond which the minion is put back

    static void Fields(auto&& f) {
        using Self = MinionTaskSpecification;
        f(Extends<Self, InterruptableTaskSpecification>);
        f(Member<&Self::MasterUnit>);
        f(Member<&Self::MinionUnit>);
        f(Member<&Self::FollowPoint>);
        f(Member<&Self::TeleportDistance>);
    }
};

// The frame of a minion behaviour. OnTick, the handling of an interrupt and the cleanup are final,
// so a derived task decides only what happens within the teleport distance, through Steer.
template <class Specification>
class MinionTask : public TaskOf<Specification> {
public:
    using TaskOf<Specification>::TaskOf;

protected:
    void OnStart() override {
        // The master may be missing. The task then stays alive but gives no orders until the
        // minion is destroyed or the skill is interrupted.
        master_ = ReadObject<ServerUnit>(*this, this->specification.MasterUnit);
        minion_ = ReadObject<ServerSkillUnit>(*this, this->specification.MinionUnit);
        // A unit that is already destroyed has to be caught here, because the listener below only
        // hears of a later destruction.
        if (!minion_ || minion_->Destroyed()) return this->CompleteTask();
        followPoint_ = this->GetVariableValue(this->specification.FollowPoint);
        teleportDistance_ = this->GetVariableValue(this->specification.TeleportDistance);
        this->Listen(minion_->OnDestroy, [this](auto&) { this->CompleteTask(); });
        this->StartTicks();
    }

    /// `home` is at the minion's own height.
    virtual void Steer(const Vector3& home, float distance) = 0;

    Core::IMovementMotor& Motor() const { return Require(minion_->MovementMotor()); }

    /// The farther it has fallen behind, the faster.
    void CatchUp(const Vector3& home, float distance, float allowedDistance) {
        Motor().SetTargetPoint(home, 0.1f);
        // With a master's speed of 10, an allowed distance of 4 and a distance of 12, the minion
        // moves at 30. Just beyond the allowed distance it is barely faster than the master. An
        // allowed distance of 0 would divide by zero, so the master's own speed is used then.
        minion_->DriveSpeedOverride = master_->DriveSpeed() * (allowedDistance > 0 ? distance / allowedDistance : 1);
    }

    std::shared_ptr<ServerUnit> master_;
    std::shared_ptr<ServerSkillUnit> minion_;

private:
    void OnTick() final {
        const SceneObject* anchor = master_ ? master_->GetEffectParent(followPoint_) : nullptr;
        // Steer is reached only with a master, which is why the behaviours use master_ without a
        // check. In a tick without an anchor the minion keeps its last order.
        if (!anchor) return;
        // Taking over the minion's height makes the distance a horizontal one. With the anchor at
        // (4, 3, 6) and the minion at height 1, home is (4, 1, 6).
        const Vector3 home{anchor->Position().X, minion_->Position().Y, anchor->Position().Z};
        const float distance = Distance(minion_->Position(), home);
        // Exactly at the teleport distance the minion is still steered. Beyond it, Steer is
        // skipped for this tick.
        if (distance <= teleportDistance_) return Steer(home, distance);
        minion_->SetPosition(home);
        minion_->SetRotation(anchor->Rotation());
        // Comes last, so that the position and the rotation are both in place when the jump is
        // announced.
        AnnouncePlacement(*minion_);
    }

    void OnInterruptEvent(const SkillEventArgs&) final { this->CompleteTask(); }

    void OnCompleted() final {
        // The override would otherwise outlive the task and leave the minion at the last speed it
        // was given. There is no minion when OnStart found none.
        if (minion_) minion_->DriveSpeedOverride.reset();
    }

    Common::SkeletonPointType followPoint_{};
    float teleportDistance_ = 0;
};

struct SkillMinionFollowBehaviourTaskSpecification final : MinionTaskSpecification {
    Variable<float> FollowDistance;

    std::shared_ptr<SkillTask> CreateSkillTask(TaskPlace place) const override;

    static void Fields(auto&& f) {
        f(Extends<SkillMinionFollowBehaviourTaskSpecification, MinionTaskSpecification>);
        f(Member<&SkillMinionFollowBehaviourTaskSpecification::FollowDistance>);
    }
};
static_assert(Registered<SkillMinionFollowBehaviourTaskSpecification>);

class SkillMinionFollowBehaviourTask final : public MinionTask<SkillMinionFollowBehaviourTaskSpecification> {
    using MinionTask::MinionTask;

    void OnStart() override {
        // Must come before the base call, which starts the ticks that use this distance.
        followDistance_ = GetVariableValue(specification.FollowDistance, 0);
        MinionTask::OnStart();
    }

    void Steer(const Vector3& home, float distance) override {
        // Within the distance no new order is given, so the last target point and speed stay in
        // force.
        if (distance > followDistance_) CatchUp(home, distance, followDistance_);
    }

    float followDistance_ = 0;
};

std::shared_ptr<SkillTask> SkillMinionFollowBehaviourTaskSpecification::CreateSkillTask(TaskPlace place) const {
    return std::make_shared<SkillMinionFollowBehaviourTask>(*this, std::move(place));
}

/// The minion attacks what its master attacks, as long as that keeps it near home.
struct SkillMinionAttackBehaviourTaskSpecification final : MinionTaskSpecification {
    // From home: how far it may idle, how far it may have to go to begin an attack, and where it gives one up.
    Variable<float> FollowDistanceIdle, FollowDistanceAttackMin, FollowDistanceAttackMax;
    Variable<float> AttackRangeTolerance;  // it goes so much nearer than it must

    std::shared_ptr<SkillTask> CreateSkillTask(TaskPlace place) const override;

    static void Fields(auto&& f) {
        using Self = SkillMinionAttackBehaviourTaskSpecification;
        f(Extends<Self, MinionTaskSpecification>);
        f(Member<&Self::FollowDistanceIdle>);
        f(Member<&Self::FollowDistanceAttackMin>);
        f(Member<&Self::FollowDistanceAttackMax>);
        f(Member<&Self::AttackRangeTolerance>);
    }
};
static_assert(Registered<SkillMinionAttackBehaviourTaskSpecification>);

// The modes form a circle: Idle to Attacking, Attacking to Returning, and Returning back to Idle.
// An attack never leads straight back to Idle.
ENUM(DroneMode, int32_t, Idle = 1, Attacking, Returning);

class SkillMinionAttackBehaviourTask final : public MinionTask<SkillMinionAttackBehaviourTaskSpecification> {
    using MinionTask::MinionTask;

    void OnStart() override {
        idleDistance_ = GetVariableValue(specification.FollowDistanceIdle);
        attackMin_ = GetVariableValue(specification.FollowDistanceAttackMin);
        attackMax_ = GetVariableValue(specification.FollowDistanceAttackMax);
        rangeTolerance_ = GetVariableValue(specification.AttackRangeTolerance, 0);
        MinionTask::OnStart();
    }

    void Steer(const Vector3& home, float distance) override {
        switch (mode_) {
            case DroneMode::Idle:
                return Idle(home, distance);
            case DroneMode::Attacking:
                return KeepAttacking(distance);
            case DroneMode::Returning:
                // While it returns, the minion ignores what its master attacks. It can pick a new
                // target only in the tick after it has come within the idle distance.
                return distance > idleDistance_ ? CatchUp(home, distance, idleDistance_) : SetMode(DroneMode::Idle);
        }
    }

    void Idle(const Vector3& home, float distance) {
        // Matches the master's pace and replaces the higher speed that catching up may have left.
        minion_->DriveSpeedOverride = master_->DriveSpeed();
        if (ServerDestructibleObject* target = MastersTarget()) {
            const Vector3 fromTarget = minion_->Position() - target->Position();
            // The point on the line from the target to the minion that is a close range away from
            // the target. With the target at (0, 0, 0), the minion at (10, 0, 0) and a close range
            // of 6, it is (6, 0, 0).
            const Vector3 attackPosition = target->Position() + fromTarget.Normalized() * CloseRange();
            // A minion already in close range need not move, so its distance from home does not
            // matter. Otherwise the attack position must be near home: for the point (6, 0, 0) and
            // a home at (9, 0, 0) the distance is 3, which passes with a limit of 5.
            if (fromTarget.Magnitude() < CloseRange() || Distance(attackPosition, home) < attackMin_) {
                SetMode(DroneMode::Attacking);
                // Returning here matters, because the lines below would send the minion home and
                // switch its attack off again.
                return StartAttack(*target);
            }
        }
        if (distance > idleDistance_) Motor().SetTargetPoint(home, idleDistance_);
        // Repeated in every idle tick that starts no attack, so the minion does not go on shooting
        // on its own.
        Attack().SetAutoAttackEnabled(false);
    }

    void KeepAttacking(float distance) {
        // The qualified call uses ServerUnit's own version of DriveSpeed and bypasses any override
        // in a derived class. The minion fights at twice that speed.
        minion_->DriveSpeedOverride = 2 * minion_->ServerUnit::DriveSpeed();
        // Follows the master to a new target in the middle of a fight. The comparison keeps
        // StartAttack from running in each tick, which would set approaching_ again and again.
        if (ServerDestructibleObject* wanted = MastersTarget(); wanted && wanted != Attack().Target()) {
            StartAttack(*wanted);
        }
        // Read after the possible switch, so that the checks and the movement below use the new
        // target.
        const ServerDestructibleObject* target = Attack().Target();
        // Three things end the attack: the target is gone, the master has stopped attacking, or
        // the minion is too far from home. A master that attacks without a target does not end it.
        if (!target || !MasterAttacks() || distance > attackMax_) {
            SetMode(DroneMode::Returning);
            Attack().SetTarget(nullptr);
            return Attack().SetAutoAttackEnabled(false);
        }
        const Vector3 toTarget = target->Position() - minion_->Position();
        if (toTarget.Magnitude() < CloseRange()) approaching_ = false;
        // Two limits keep the minion from jittering at the edge of its range. With a range of 10
        // and a tolerance of 2, it approaches until it is nearer than 8, then stands still while
        // the target is at 9, and moves again only beyond 10.
        if (toTarget.Magnitude() > (approaching_ ? CloseRange() : minion_->AttackRange())) {
            Motor().SetTargetDirection(toTarget);
        } else {
            Motor().SetTargetNone();
        }
    }

    // Used for a first target and for a change of target. The approach starts anew in both cases,
    // so the minion goes to close range even if it could already shoot.
    void StartAttack(ServerDestructibleObject& target) {
        approaching_ = true;
        Attack().SetTarget(&target);
        Attack().SetAutoAttackEnabled(true);
    }

    void SetMode(DroneMode mode) {
        static const Logger logger = Logger::Get("SkillMinionAttackBehaviourTask");
        // Logged before mode_ is overwritten, because the message names the old mode and the new
        // one.
        logger.Debug(std::string(Engine::NameOf(mode_)) + "=>" + std::string(Engine::NameOf(mode)));
        mode_ = mode;
    }

    AutoAttackSkillManager& Attack() const { return Require(minion_->AutoAttack()); }
    bool MasterAttacks() const { return master_->AutoAttack() && master_->AutoAttack()->AutoAttackEnabled(); }
    // Null when the master has no auto attack, has it switched off, or has no target. Callers ask
    // again in each tick and do not keep the pointer.
    ServerDestructibleObject* MastersTarget() const {
        return MasterAttacks() ? master_->AutoAttack()->Target() : nullptr;
    }
    // With a range of 10 and a tolerance of 2 this is 8. The tolerance should stay below the
    // range, or no distance would count as close.
    float CloseRange() const { return minion_->AttackRange() - rangeTolerance_; }

    float idleDistance_ = 0, attackMin_ = 0, attackMax_ = 0, rangeTolerance_ = 0;
    DroneMode mode_ = DroneMode::Idle;
    bool approaching_ = false;  // it has not been within the close range of this target yet
};

std::shared_ptr<SkillTask> SkillMinionAttackBehaviourTaskSpecification::CreateSkillTask(TaskPlace place) const {
    return std::make_shared<SkillMinionAttackBehaviourTask>(*this, std::move(place));
}

// ---- Interceptors ----

/// Flies to where the target is now, then a figure of eight around it. Only from then on is it destroyed when its time
/// is over or the target has got away.
struct SkillIntercepterBehaviorTaskSpecification final : InterruptableTaskSpecification {
    MapObjectVariable MapObject, Target;
    Variable<float> LifeTime;  // seconds

    std::shared_ptr<SkillTask> CreateSkillTask(TaskPlace place) const override;

    static void Fields(auto&& f) {
        using Self = SkillIntercepterBehaviorTaskSpecification;
        f(Extends<Self, InterruptableTaskSpecification>);
        f(Member<&Self::MapObject>);
        f(Member<&Self::Target>);
        f(Member<&Self::LifeTime>);
    }
};
static_assert(Registered<SkillIntercepterBehaviorTaskSpecification>);

// Runs in two stages, told apart by approachGoal_: while it is set the interceptor flies to that
// point, and once it is empty the way points apply.
class SkillIntercepterBehaviorTask final : public TaskOf<SkillIntercepterBehaviorTaskSpecification> {
    using TaskOf::TaskOf;

    static constexpr float maxFollowRange = 24, encounterThreshold = 1;
    // Offsets from the target, along the axes of the world, as the target's rotation is not
    // applied. The first three form the loop on the positive Z side, (0, 0, 0) is the crossing at
    // the target itself, and the last three form the other loop before the path starts over.
    static constexpr Vector3 wayPoints[] = {{3, 0, 6},  {0, 0, 9},  {-3, 0, 6}, {0, 0, 0},
                                            {3, 0, -6}, {0, 0, -9}, {-3, 0, -6}};

    void OnStart() override {
        interceptor_ = RequireObject<ServerMapObject>(*this, specification.MapObject, "MapObject holds no object");
        target_ = RequireObject<ServerMapObject>(*this, specification.Target, "Target holds no object");
        if (interceptor_->Destroyed()) return CompleteTask();
        // The lifetime counts from the start of the task, so the approach uses it up as well.
        endTick_ = MapService().TickIn(GetVariableValue(specification.LifeTime));
        // A copy of the position at the start. A target that moves is not chased until this point
        // has been reached.
        approachGoal_ = target_->Position();
        Listen(interceptor_->OnDestroy, [this](auto&) { CompleteTask(); });
        StartTicks();
    }

    void OnTick() override {
        auto* unit = interceptor_->As<ServerUnit>();
        // Outside a running match the interceptor gets no new direction and is not destroyed by
        // this task either.
        if (!unit || unit->MapService().GameState() != Common::ServerMapState::InMatch) return;
        if (!approachGoal_) {
            const bool escaped = Distance(unit->Position(), target_->Position()) > maxFollowRange;
            // Destroying the unit sets off the listener from OnStart, which completes the task.
            if (escaped || MapService().CurrentTick() >= endTick_) return unit->Destroy();
        }
        if (ToGoal().Magnitude() <= encounterThreshold) {
            // Reaching the approach goal does not advance the index, so the figure begins with the
            // first way point. From index 6 it goes back to 0.
            if (!approachGoal_) wayPoint_ = (wayPoint_ + 1) % std::size(wayPoints);
            approachGoal_.reset();
        }
        // The goal is worked out again here, so after an arrival the unit turns towards the next
        // point in the same tick.
        Require(unit->MovementMotor()).SetTargetDirection(ToGoal());
    }

    Vector3 ToGoal() const {
        // The target's position is read on each call, so the figure moves along with the target
        // while the interceptor circles.
        return (approachGoal_.value_or(target_->Position() + wayPoints[wayPoint_]) - interceptor_->Position()).Flat();
    }

    // Only the steering ends with an interrupt; the interceptor itself is not destroyed here.
    void OnInterruptEvent(const SkillEventArgs&) override { CompleteTask(); }

    MapObjectPtr interceptor_, target_;
    uint32_t endTick_ = 0;
    std::optional<Vector3> approachGoal_;  // none while it circles
    size_t wayPoint_ = 0;
};

std::shared_ptr<SkillTask> SkillIntercepterBehaviorTaskSpecification::CreateSkillTask(TaskPlace place) const {
    return std::make_shared<SkillIntercepterBehaviorTask>(*this, std::move(place));
}

}  // namespace

}  // namespace Vornholt::Game::Server
