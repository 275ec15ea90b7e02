/*
 * Moves or turns a unit for a limited time by giving it a force with a start and an end tick, and
 * checks on every tick whether the time is up or the unit has broken free. Both tasks work through
 * a Grip, which decides whether the unit can be taken at all, keeps a modifier on it meanwhile and
 * remembers the force so as to notice its loss. Take has to come first: when it refuses, the task
 * completes at once without a force. Completion gives the modifier back, and the movement task
 * also removes its sweeping sphere and reconsiders the unit's driving order.
 */
#include <set>

#include "engine/core/scene_object.h"
#include "engine/physics/collider.h"
#include "game/core/common_statics.h"
#include "game/core/modifiers/modifier_specification.h"
#include "game/core/motors/movement_force.h"
#include "game/core/motors/movement_helper.h"
#include "game/core/scene/callback_handlers.h"
#include "game/server/objects/server_unit.h"
#include "game/server/skills/placement.h"
#include "game/server/skills/skill_signals.h"

// Dashes, pushes, pulls and turns. The tasks give the unit a force, which its motor carries out, and watch the clock.
namespace Vornholt::Game::Server {

namespace {

using Common::MovementForceType;
using Engine::Registered;

/// The hold of a task on a unit.
class Grip {
public:
    /// Fails to take hold of a dead or anchored unit, and of one that prevents the crowd control of the enemy who
    /// causes it.
    bool Take(std::shared_ptr<ServerUnit> unit, const MapObjectPtr& cause,
              const Core::ModifierSpecification* modifier) {
        // This comes before the crowd control test, so a dead or anchored unit is refused without
        // a rejection signal.
        if (unit->IsDead() || unit->Anchored()) return false;
        // Without a cause, or with one of the unit's own team, the force is friendly, and crowd
        // control protection does not stop it. The answer is kept for IsLost, so a later change of
        // team makes no difference.
        isHostile_ = cause && cause->Team() != unit->Team();
        if (isHostile_ && unit->PreventCrowdControl()) {
            unit->FireCrowdControlRejected({cause});
            return false;
        }
        // Stored only after all refusals, which is what lets callers use Unit() to ask whether
        // hold was taken. The parameter is empty from here on, so the code below uses the member.
        unit_ = std::move(unit);
        modifier_ = modifier;
        // The unit itself is named as the source of the modifier, not the one who causes the
        // force.
        if (modifier) unit_->AddModifier(*modifier, *unit_);
        return true;
    }

    /// The unit may refuse the force.
    void Apply(const std::shared_ptr<Core::MovementForce>& force) {
        // Needs a successful Take. A refused force is not remembered, because IsLost would
        // otherwise see a different force on the next tick and end the task. As it is, the task
        // runs for its planned time without one.
        unit_->ApplyMovementForce(force);
        if (unit_->MovementForce() == force) force_ = force;
    }

    /// The unit has got free: by a jump, by another force, or by what would have prevented this one.
    bool IsLost() {
        // Compares identity, not content. Returning here leaves the other force in place, since it
        // belongs to somebody else.
        if (force_ && unit_->MovementForce() != force_) return true;
        const bool isFree = unit_->IsDead() || unit_->Anchored() || (isHostile_ && unit_->PreventCrowdControl());
        // The line above has made sure that the unit still carries this task's force, so only that
        // one is taken away.
        if (isFree && force_) unit_->ApplyMovementForce(nullptr);
        return isFree;
    }

    void Release() {
        // Takes back the one stack that Take added and leaves other stacks of the same modifier
        // alone. A second call, or a call after a refused Take, finds no modifier and does
        // nothing.
        if (const auto* modifier = std::exchange(modifier_, nullptr)) unit_->RemoveModifier(modifier->Id, 1);
    }

    /// None unless hold was taken.
    ServerUnit* Unit() const { return unit_.get(); }

private:
    std::shared_ptr<ServerUnit> unit_;
    // Not owned. Set only between Take and Release.
    const Core::ModifierSpecification* modifier_ = nullptr;
    std::shared_ptr<Core::MovementForce> force_;  // none for a task that only waits
    bool isHostile_ = false;
};

// ---- Moving ----

struct SkillForcedMovementTaskSpecification final : InterruptableTaskSpecification {
    MapObjectVariable unitSpec;
    MapObjectVariable triggerObject;  // who causes it
    // To a position, else by a distance in a direction; always level.
    Variable<Vector3> targetPosition, targetDirection;
    // Counts only together with targetDirection; a position sets its own distance.
    Variable<float> distance;
    Variable<float> travelSpeed;  // in place of `travelSpeedMeterPerSec`
    float travelSpeedMeterPerSec = 0;
    // A sphere on the unit reports each object that it sweeps, once.
    Variable<Common::SkeletonPointType> colliderParent;
    // At 0 or below there is no sphere.
    Variable<float> collisionRadius;
    Variable<SkillCollisionEvent> onCollision;
    // Turns the unit once, at the start, not during the movement.
    bool lookAtTarget = false;
    bool ignoreTerrain = false;  // then nothing can end the movement early, and it ends where a tank can stand
    bool ignoreUnits = false;
    Core::ModifierSpecificationLink executionModifier;  // on the unit meanwhile

    std::shared_ptr<SkillTask> CreateSkillTask(TaskPlace place) const override;

    static void Fields(auto&& f) {
        using Self = SkillForcedMovementTaskSpecification;
        f(Extends<Self, InterruptableTaskSpecification>);
        f(Member<&Self::unitSpec>);
        f(Member<&Self::triggerObject>);
        f(Member<&Self::colliderParent>);
        f(Member<&Self::targetPosition>);
        f(Member<&Self::targetDirection>);
        f(Member<&Self::distance>);
        f(Member<&Self::collisionRadius>);
        f(Member<&Self::travelSpeed>);
        f(Member<&Self::onCollision>);
        f(Member<&Self::travelSpeedMeterPerSec>);
        f(Member<&Self::lookAtTarget>);
        f(Member<&Self::ignoreTerrain>);
        f(Member<&Self::ignoreUnits>);
        f(Member<&Self::executionModifier>);
    }
};
static_assert(Registered<SkillForcedMovementTaskSpecification>);

// The planned way in travel_ ties the steps together: it gives the duration, the way the unit
// faces, and the direction by which its driving order is judged at the end.
class SkillForcedMovementTask final : public TaskOf<SkillForcedMovementTaskSpecification> {
    using TaskOf::TaskOf;

    void OnStart() override {
        const auto unit = RequireObject<ServerUnit>(*this, specification.unitSpec, "unitSpec holds no unit");
        if (!grip_.Take(unit, ReadObject(*this, specification.triggerObject), specification.executionModifier.Get())) {
            // OnCompleted copes with this case, as nothing has been set up yet.
            return CompleteTask();
        }
        const auto force = PlanForce(*unit);
        // Without terrain collision nothing stops the unit at a wall, so its end point has to be
        // corrected beforehand. This may change both travel_ and the completion tick, and
        // therefore comes before everything that reads them.
        if (specification.ignoreTerrain && force->MovementForceTarget) EndOnDrivableGround(*force, unit->Position());
        endTick_ = *force->CompletionTick;
        // Taken before the force is applied, so that it reflects the unit before this movement.
        order_ = DrivingOrder(*unit);
        AddSweep(*unit);
        // A zero vector has no direction to look in.
        if (specification.lookAtTarget && travel_ != Vector3()) {
            unit->SetRotation(Quaternion::LookRotation(travel_));
            AnnouncePlacement(*unit, false);
        }
        if (force->MovementForceTarget) grip_.Apply(force);
        StartTicks();
    }

    /// Without position and direction it has no target, and the task only waits.
    std::shared_ptr<Core::MovementForce> PlanForce(const ServerUnit& unit) {
        // Fills travel_ as well as the force, but does not touch the unit, so the plan can still
        // be corrected before it is applied.
        const auto force = std::make_shared<Core::MovementForce>();
        if (const auto position = ReadOptional(*this, specification.targetPosition)) {
            travel_ = (*position - unit.Position()).Flat();
            force->ForceType = MovementForceType::Position;
            // Keeps the unit's present height, so a target on a hill does not lift it.
            force->MovementForceTarget = Vector3{position->X, unit.Position().Y, position->Z};
        } else if (const auto direction = ReadOptional(*this, specification.targetDirection)) {
            // Only the heading of the direction counts, not its length or slope: (0, 5, 2) with a
            // distance of 10 becomes a way of (0, 0, 10).
            travel_ = direction->Flat().Normalized() * GetVariableValue(specification.distance, 0);
            force->ForceType = MovementForceType::Direction;
            // Only a heading; how far the unit gets follows from speed and completion tick.
            force->MovementForceTarget = travel_.Normalized();
        } else {
            // Nothing moves, but the length of the forward vector, 1, still gives a waiting time:
            // at a speed of 4 it is a quarter of a second.
            travel_ = unit.Forward();
        }
        const float speed = GetVariableValue(specification.travelSpeed, specification.travelSpeedMeterPerSec);
        force->MovementSpeed = speed;
        force->StartTick = MapService().CurrentTick();
        // A way of 12 at a speed of 8 takes 1.5 seconds. A speed of 0 or less would give no usable
        // duration, so it plans none.
        force->CompletionTick = MapService().TickIn(speed > 0 ? travel_.Magnitude() / speed : 0);
        // One switch governs both: a movement that passes through terrain cannot be interrupted
        // either.
        force->CollidesWithTerrain = force->Interruptable = !specification.ignoreTerrain;
        force->CollidesWithUnits = !specification.ignoreUnits;
        return force;
    }

    /// A move that would end inside a wall, or off the map, goes to the nearest free ground instead.
    void EndOnDrivableGround(Core::MovementForce& force, const Vector3& start) {
        // The time is computed back from the ticks because the motor runs in whole ticks and may
        // travel a little further than travel_. If 1.5 seconds had become 1.6, a speed of 8 would
        // carry the unit 12.8 instead of 12, and that end is the one to test.
        const float seconds = MapService().ConvertDeltaTicksToSeconds(*force.CompletionTick, force.StartTick);
        if (seconds == 0) return;
        const Vector3 end = start + travel_.Normalized() * (force.MovementSpeed * seconds);
        const Vector3 drivable = NearestDrivablePoint(end);
        // Differences this small are rounding; the planned force then stays as it is.
        if (Distance(drivable, end) < 0.01f) return;
        travel_ = drivable - start;
        // The corrected spot need not lie on the old heading, so a movement by direction becomes
        // one to a position.
        force.ForceType = MovementForceType::Position;
        force.MovementForceTarget = drivable;
        // One tick more than the way needs: 12 at a speed of 8 with ticks of 0.05 seconds gives
        // 1.55 seconds.
        force.CompletionTick =
            MapService().TickIn(travel_.Magnitude() / force.MovementSpeed + MapService().SecondsPerTick());
    }

    // Hangs a trigger sphere on a point of the unit's skeleton, so that it travels along. Radius,
    // event and attachment point are all needed; if one is missing, the movement runs without
    // reports.
    void AddSweep(const ServerUnit& unit) {
        const float radius = GetVariableValue(specification.collisionRadius, 0);
        const auto event = GetVariableValue(specification.onCollision, nullptr);
        SceneObject* anchor =
            unit.GetEffectParent(GetVariableValue(specification.colliderParent, Common::SkeletonPointType::None));
        if (radius <= 0 || !event || !anchor) return;
        sweep_ = SceneObject::Create("ForcedMovementCollider", anchor);
        sweep_->SetLayer(Core::CommonStatics::SkillTrigger);
        auto* sphere = sweep_->AddComponent<Engine::SphereCollider>();
        sphere->SetTrigger(true);
        sphere->SetRadius(radius);
        Listen(sweep_->AddComponent<Core::CollisionCallbackHandler>()->OnTriggerEnterEvent,
               [this, event](auto&, Engine::Collider& other) {
                   ServerMapObject* object = GetServerMapObject(other);
                   // Colliders that belong to no map object are passed over, and an object with
                   // several colliders is reported at its first one only.
                   if (!object || !swept_.insert(object->InstanceId()).second) return;
                   Fire(event, *this,
                        {.Source = grip_.Unit()->Shared(),
                         .Target = object->Shared(),
                         .TargetRotation = object->Rotation()});
               });
    }

    void OnTick() override {
        // The movement's time is tested first, so on the last tick IsLost is not asked and leaves
        // the force alone.
        if (MapService().CurrentTick() >= endTick_ || grip_.IsLost()) CompleteTask();
    }

    void OnInterruptEvent(const SkillEventArgs&) override {
        // Stops the unit on the spot instead of letting the force run to its completion tick.
        // Without hold there is no unit to stop.
        if (grip_.Unit()) grip_.Unit()->ApplyMovementForce(nullptr);
        CompleteTask();
    }

    void OnCompleted() override {
        // Also runs after a refused Take, so each of these steps has to cope with having nothing
        // to undo.
        grip_.Release();
        if (sweep_) Engine::Destroy(sweep_.Get());
        if (grip_.Unit()) order_.CancelUnlessAlong(*grip_.Unit(), travel_);
    }

    Grip grip_;
    DrivingOrder order_;
    Vector3 travel_;
    uint32_t endTick_ = 0;
    Ref<SceneObject> sweep_;
    std::set<int32_t> swept_;  // instance ids
};

std::shared_ptr<SkillTask> SkillForcedMovementTaskSpecification::CreateSkillTask(TaskPlace place) const {
    return std::make_shared<SkillForcedMovementTask>(*this, std::move(place));
}

// ---- Turning ----

struct SkillForcedRotationTaskSpecification final : InterruptableTaskSpecification {
    MapObjectVariable serverMapObject;
    MapObjectVariable triggerMapObject;                 // who causes it
    Variable<Vector3> direction, position;              // the position is faced when the direction is zero
    Variable<float> rotationSpeed;                      // degrees per second
    Core::ModifierSpecificationLink executionModifier;  // on the unit meanwhile

    std::shared_ptr<SkillTask> CreateSkillTask(TaskPlace place) const override;

    static void Fields(auto&& f) {
        using Self = SkillForcedRotationTaskSpecification;
        f(Extends<Self, InterruptableTaskSpecification>);
        f(Member<&Self::triggerMapObject>);
        f(Member<&Self::serverMapObject>);
        f(Member<&Self::position>);
        f(Member<&Self::direction>);
        f(Member<&Self::rotationSpeed>);
        f(Member<&Self::executionModifier>);
    }
};
static_assert(Registered<SkillForcedRotationTaskSpecification>);

// Works like the movement task, but the force has no target position and only an orientation, and
// the task itself makes sure that the final orientation is exact.
class SkillForcedRotationTask final : public TaskOf<SkillForcedRotationTaskSpecification> {
    using TaskOf::TaskOf;

    void OnStart() override {
        const auto unit = RequireObject<ServerUnit>(*this, specification.serverMapObject,
                                                    "SkillForcedRotationTask can on ly be applied to IServerUnits.");
        if (!grip_.Take(unit, ReadObject(*this, specification.triggerMapObject),
                        specification.executionModifier.Get())) {
            return CompleteTask();
        }
        Vector3 direction = GetVariableValue(specification.direction, {});
        // The position is read only when needed. A unit at (2, 0, 3) told to face (5, 0, 3) gets
        // (3, 0, 0), which the next line shortens to (1, 0, 0).
        if (direction == Vector3()) direction = GetVariableValue(specification.position) - unit->Position();
        // Flattened so that a higher or lower target does not tilt the unit.
        direction = direction.Flat().Normalized();
        orientation_ = Quaternion::LookRotation(direction);
        const float speed = GetVariableValue(specification.rotationSpeed);
        if (speed == 0) throw std::logic_error("SkillForcedRotationTask: A rotation speed of 0 is not allowed.");

        // Angle divided by speed: a quarter turn at 180 degrees per second takes half a second.
        const uint32_t turned =
            MapService().TickIn(Core::MovementHelper::GetYRotation(unit->Forward(), direction) / speed);
        // The two extra ticks leave room for OnTick to set the exact orientation. Near the top of
        // the range the sum wraps round, 4294967295 + 2 becoming 1, and the maximum then keeps the
        // larger value.
        endTick_ = std::max(turned, turned + 2);  // saturates
        grip_.Apply(std::make_shared<Core::MovementForce>(Core::MovementForce{
            .StartTick = MapService().CurrentTick(),
            .CompletionTick = endTick_,
            .ForceType = MovementForceType::Rotation,
            .TargetObject = nullptr,
            .MovementForceTarget = std::nullopt,
            .MovementForceTargetRotation = orientation_,
            .RotationSpeed = speed,
            .RotateToTarget = true,
            .CollidesWithTerrain = true,
            .CollidesWithUnits = true,
            .Interruptable = true,
        }));
        StartTicks();
    }

    void OnTick() override {
        // Comes first so that a unit which has got free is not turned any more.
        if (grip_.IsLost()) return CompleteTask();
        const uint32_t now = MapService().CurrentTick();
        // Sets the exact orientation on the last two ticks, wherever the motor has got to. If the
        // turn ends at tick 130, endTick_ is 132 and this happens at 131 and 132. The subtraction
        // cannot wrap, since endTick_ is at least 2.
        if (now >= endTick_ - 1) grip_.Unit()->SetRotation(orientation_);
        if (now >= endTick_) CompleteTask();
    }

    void OnInterruptEvent(const SkillEventArgs&) override { CompleteTask(); }
    void OnCompleted() override { grip_.Release(); }

    Grip grip_;
    Quaternion orientation_;
    uint32_t endTick_ = 0;
};

std::shared_ptr<SkillTask> SkillForcedRotationTaskSpecification::CreateSkillTask(TaskPlace place) const {
    return std::make_shared<SkillForcedRotationTask>(*this, std::move(place));
}

}  // namespace

}  // namespace Vornholt::Game::Server
