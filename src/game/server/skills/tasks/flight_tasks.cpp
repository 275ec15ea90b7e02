/*
 * Runs the skill tasks that launch projectiles, redirect them and set off explosions, and turns
 * what these objects hit into skill events. A specification holds the variables that a skill graph
 * supplies. Its task reads them on start, listens to the object's signals and only then hands over
 * a target, so that nothing the target sets in motion goes unheard. A task that created its object
 * destroys it on completion, while the redirecting task leaves the projectile flying. Every ending
 * passes a value for the Interrupted variable, through which the graph can tell a regular end from
 * a broken one.
 */
#include <map>
#include <set>

#include "engine/physics/physics.h"
#include "game/core/records/effect_specifications.h"
#include "game/server/skills/server_explosion.h"
#include "game/server/skills/server_projectile.h"
#include "game/server/skills/skill_signals.h"

// Projectiles and explosions.
namespace Vornholt::Game::Server {

namespace {

using Common::SkeletonPointType;
using Engine::Registered;

/// What all tasks that send something on its way have in common.
struct FlightTaskSpecification : InterruptableTaskSpecification {
    // The first of them that there is counts.
    MapObjectVariable TargetMapObject;
    Variable<Vector3> TargetDirection, TargetPosition;
    Variable<SkeletonPointType> TargetMapObjectPoint;
    Variable<SkillCollisionEvent> CollisionEvent;
    // Output, given on completion: true after an interruption, false after a regular end.
    Variable<bool> Interrupted;

    /// Only a destructible object can be followed. The caller adds the distance of a direction.
    std::optional<FlightTarget> ReadTarget(SkillTask& task, std::optional<Vector3> direction = {},
                                           std::optional<Vector3> position = {}) const {
        // The task's own variables override the fallbacks that a derived specification passes in.
        if (TargetDirection) direction = task.GetVariableValue(TargetDirection);
        if (TargetPosition) position = task.GetVariableValue(TargetPosition);
        // An object variable that is empty, or that holds something indestructible, does not end
        // the search: the direction is tried next, then the position. With both a direction and a
        // position the position is ignored.
        if (auto object = ReadObject<ServerDestructibleObject>(task, TargetMapObject)) {
            return FlightTarget{std::move(object),
                                task.GetVariableValue(TargetMapObjectPoint, SkeletonPointType::None)};
        }
        if (direction) return FlightTarget{.Direction = direction};
        if (position) return FlightTarget{.Position = position};
        return std::nullopt;
    }

    // The contact point is sent relative to the target's position: a hit at (12, 1, 5) on an
    // object at (10, 0, 5) gives the offset (2, 1, 0). A distance of 0 gives a zero offset
    // instead. The rotation is that of the projectile or explosion, not of the object hit.
    void ReportHit(SkillTask& task, ServerMapObject& source, ServerMapObject& object,
                   const Engine::CastHit& hit) const {
        Fire(task.GetVariableValue(CollisionEvent, nullptr), task,
             {.Source = source.Shared(),
              .Target = object.Shared(),
              .TargetOffset = hit.Distance > 0 ? hit.Point - object.Position() : Vector3(),
              .TargetRotation = source.Rotation()});
    }

    static void Fields(auto&& f) {
        using Self = FlightTaskSpecification;
        f(Extends<Self, InterruptableTaskSpecification>);
        f(Member<&Self::TargetMapObject>);
        f(Member<&Self::TargetDirection>);
        f(Member<&Self::TargetPosition>);
        f(Member<&Self::TargetMapObjectPoint>);
        f(Member<&Self::CollisionEvent>);
        f(Member<&Self::Interrupted>);
    }
};

/// Creates what flies, too.
struct LaunchTaskSpecification : FlightTaskSpecification {
    MapObjectVariable Creator;
    Variable<Vector3> SourcePosition;
    Variable<Quaternion> SourceRotation;
    Variable<Common::Team> Team;
    // Read only when `TargetDirection`, or `TargetPosition`, is left out.
    Variable<std::optional<Vector3>> TargetDirectionNullable, TargetPositionNullable;
    // Applies only when the target turns out to be a direction; an object or a position needs no
    // limit.
    float MaxDirectionDistance = 0;

    // Variables left out give the origin, a default rotation and the neutral team. The object has
    // already joined the match when this returns, so a caller must test whether it is destroyed
    // before relying on its signals.
    template <class T>
    std::shared_ptr<T> Create(SkillTask& task, const Core::MapObjectSpecification& record, const char* name) const {
        const Vector3 position = task.GetVariableValue(SourcePosition, {});
        const Quaternion rotation = task.GetVariableValue(SourceRotation, {});
        const Common::Team team = task.GetVariableValue(Team, Common::Team::TeamNeutral);
        const auto object =
            record.CreateServerMapObject(MatchOf(task), {name, team, position, rotation}, ReadObject(task, Creator));
        MatchOf(task).AddMapObject(object);
        return As<T>(object);
    }

    // Hides the base method, and adds the two nullable variables and the distance. The nullable
    // ones let a graph decide at run time that there is no direction, in which case the position
    // gets its turn.
    std::optional<FlightTarget> ReadTarget(SkillTask& task) const {
        const auto direction = TargetDirection ? std::nullopt : task.GetVariableValue(TargetDirectionNullable, {});
        const auto position = TargetPosition ? std::nullopt : task.GetVariableValue(TargetPositionNullable, {});
        auto target = FlightTaskSpecification::ReadTarget(task, direction, position);
        // Setting the distance last covers a direction from either variable. It is skipped for an
        // object target, whose Direction is empty.
        if (target && target->Direction) target->DirectionDistance = MaxDirectionDistance;
        return target;
    }

    static void Fields(auto&& f) {
        using Self = LaunchTaskSpecification;
        f(Extends<Self, FlightTaskSpecification>);
        f(Member<&Self::Creator>);
        f(Member<&Self::SourcePosition>);
        f(Member<&Self::SourceRotation>);
        f(Member<&Self::Team>);
        f(Member<&Self::TargetDirectionNullable>);
        f(Member<&Self::TargetPositionNullable>);
        f(Member<&Self::MaxDirectionDistance>);
    }
};

// ---- Projectiles ----

/// Reports each object that a projectile hits once, until the projectile has arrived or is gone.
template <class Specification>
class ProjectileTask : public TaskOf<Specification> {
public:
    using TaskOf<Specification>::TaskOf;

protected:
    // Call this before setting a target. The flag decides what Interrupted says when the
    // projectile is destroyed before it arrives: the launching task passes false, because that is
    // a normal end there, and the redirecting task passes true.
    void Watch(ServerProjectile& projectile, bool destructionInterrupts) {
        this->Listen(projectile.OnCollision, [this](auto& source, auto& object, const auto& hit) {
            // The insertion fails for a known id, so a projectile that touches the same object
            // again, or touches a second collider of it, stays silent.
            if (alreadyCollidedWith_.insert(object.InstanceId()).second) {
                this->specification.ReportHit(*this, source, object, hit);
            }
        });
        this->Listen(projectile.OnTargetReached, [this](auto&) { End(false); });
        this->Listen(projectile.OnDestroy, [this, destructionInterrupts](auto&) { End(destructionInterrupts); });
    }

    // The single way out for both projectile tasks, so that Interrupted is supplied however they
    // end.
    void End(bool interrupted) { this->CompleteTask(this->specification.Interrupted, interrupted); }

private:
    void OnInterruptEvent(const SkillEventArgs&) final { End(true); }

    std::set<int32_t> alreadyCollidedWith_;
};

/// The projectile ends with the task. Without a target it stays where it was made.
struct SkillStartProjectileTaskSpecification final : LaunchTaskSpecification {
    // Must be set, since OnStart dereferences it.
    Core::ProjectileSpecificationLink ProjectileFactory;
    Variable<float> MaxDirectionDistanceOuter;  // in place of `MaxDirectionDistance`

    std::shared_ptr<SkillTask> CreateSkillTask(TaskPlace place) const override;

    static void Fields(auto&& f) {
        using Self = SkillStartProjectileTaskSpecification;
        f(Extends<Self, LaunchTaskSpecification>);
        f(Member<&Self::ProjectileFactory>);
        f(Member<&Self::MaxDirectionDistanceOuter>);
    }
};
static_assert(Registered<SkillStartProjectileTaskSpecification>);

// Owns its projectile from OnStart to OnCompleted.
class SkillStartProjectileTask final : public ProjectileTask<SkillStartProjectileTaskSpecification> {
    using ProjectileTask::ProjectileTask;

    void OnStart() override {
        projectile_ = specification.Create<ServerProjectile>(*this, *specification.ProjectileFactory, "Projectile");
        // The destruction has already been signalled at this point, before Watch could listen, so
        // the task has to end itself here or it would wait for a signal that has passed.
        if (projectile_->Destroyed()) return End(false);  // by a skill of its own
        Watch(*projectile_, false);
        std::optional<FlightTarget> target = specification.ReadTarget(*this);
        // The task stays active without a target, still reports collisions, and ends when the
        // projectile is destroyed or an interruption comes.
        if (!target) return;
        // Replaces the distance that ReadTarget has filled in: with 30 in the field and 12 in the
        // variable the projectile gets 12. A 0 from the variable is passed on as 0, unlike in the
        // redirecting task.
        if (target->Direction && specification.MaxDirectionDistanceOuter) {
            target->DirectionDistance = GetVariableValue(specification.MaxDirectionDistanceOuter);
        }
        projectile_->SetTarget(std::move(*target));
    }

    void OnCompleted() override {
        // The member is emptied before Destroy is called, so anything that the destruction
        // triggers finds no projectile left to destroy a second time.
        if (const auto projectile = std::exchange(projectile_, nullptr)) projectile->Destroy();
    }

    std::shared_ptr<ServerProjectile> projectile_;
};

std::shared_ptr<SkillTask> SkillStartProjectileTaskSpecification::CreateSkillTask(TaskPlace place) const {
    return std::make_shared<SkillStartProjectileTask>(*this, std::move(place));
}

/// Gives a projectile in flight another target.
struct SkillSetMapObjectTargetTaskSpecification final : FlightTaskSpecification {
    // Mandatory, unlike the target.
    MapObjectVariable MapObject;
    Variable<float> MaxDirectionDistance;  // 0: the length of the direction

    std::shared_ptr<SkillTask> CreateSkillTask(TaskPlace place) const override;

    static void Fields(auto&& f) {
        using Self = SkillSetMapObjectTargetTaskSpecification;
        f(Extends<Self, FlightTaskSpecification>);
        f(Member<&Self::MapObject>);
        f(Member<&Self::MaxDirectionDistance>);
    }
};
static_assert(Registered<SkillSetMapObjectTargetTaskSpecification>);

// Only borrows the projectile: it keeps no pointer and does nothing on completion, so the
// projectile flies on afterwards.
class SkillSetMapObjectTargetTask final : public ProjectileTask<SkillSetMapObjectTargetTaskSpecification> {
    using ProjectileTask::ProjectileTask;

    void OnStart() override {
        const auto projectile =
            RequireObject<ServerProjectile>(*this, specification.MapObject, "MapObject holds no projectile");
        // Counts as interrupted, the same answer that Watch gives for a destruction later on.
        if (projectile->Destroyed()) return End(true);
        Watch(*projectile, true);
        std::optional<FlightTarget> target = specification.ReadTarget(*this);
        // The projectile keeps the target it has, and the task goes on watching it.
        if (!target) return;
        if (target->Direction) {
            // The direction's length matters here: (3, 0, 4) without a distance reaches 5, and
            // with a distance of 20 it reaches 20.
            const float distance = GetVariableValue(specification.MaxDirectionDistance, 0);
            target->DirectionDistance = distance != 0 ? distance : target->Direction->Magnitude();
        }
        projectile->SetTarget(std::move(*target));
    }
};

std::shared_ptr<SkillTask> SkillSetMapObjectTargetTaskSpecification::CreateSkillTask(TaskPlace place) const {
    return std::make_shared<SkillSetMapObjectTargetTask>(*this, std::move(place));
}

// ---- Explosions ----

/// Completes when the explosion's life time is over. An interruption ends the explosion.
struct SkillStartExplosionTaskSpecification final : LaunchTaskSpecification {
    Core::ExplosionSpecificationLink Explosion;
    float CollisionCooldownSec = 0;  // until the same object is reported again

    std::shared_ptr<SkillTask> CreateSkillTask(TaskPlace place) const override;

    static void Fields(auto&& f) {
        using Self = SkillStartExplosionTaskSpecification;
        f(Extends<Self, LaunchTaskSpecification>);
        f(Member<&Self::Explosion>);
        f(Member<&Self::CollisionCooldownSec>);
    }
};
static_assert(Registered<SkillStartExplosionTaskSpecification>);

// Differs from the projectile tasks in that an object may be reported repeatedly, hence a map of
// ticks in place of a set of ids.
class SkillStartExplosionTask final : public TaskOf<SkillStartExplosionTaskSpecification> {
    using TaskOf::TaskOf;

    void OnStart() override {
        explosion_ = specification.Create<ServerExplosion>(*this, *specification.Explosion, "Explosion");
        if (explosion_->Destroyed()) return CompleteTask(specification.Interrupted, false);  // by a skill of its own
        Listen(explosion_->OnCollision, &SkillStartExplosionTask::OnCollision);
        // Running out and being destroyed by something else look the same here, and both count as
        // a regular end.
        Listen(explosion_->OnDestroy, [this](auto&) { CompleteTask(specification.Interrupted, false); });
        if (auto target = specification.ReadTarget(*this)) explosion_->SetTarget(std::move(*target));
    }

    void OnCollision(ServerExplosion& explosion, ServerMapObject& object) {
        // A new object gets an entry of 0, which no tick lies below, so its first contact is
        // always reported. If that happens at tick 100 and TickIn answers 110, contacts at ticks
        // 101 to 109 are dropped and the one at 110 is reported.
        uint32_t& nextReport = nextReportTick_[object.InstanceId()];
        if (MapService().CurrentTick() < nextReport) return;
        nextReport = MapService().TickIn(specification.CollisionCooldownSec);

        // The collision signal brings no contact point, so one is searched for with a level ray
        // from the explosion's centre towards the object.
        const Vector3 toObject = (object.Position() - explosion.Position()).Flat();
        std::vector<Engine::CastHit> hits;
        // The filter accepts only colliders of this object, so whatever stands in between does not
        // hide it. The ray ends at the object's position, measured on the level.
        Engine::Physics::RayAll(explosion.Position(), toObject, toObject.Magnitude(),
                                ~Engine::Layers::Mask(Engine::Layers::IgnoreRays), hits,
                                [&](Engine::Collider& collider) { return GetServerMapObject(collider) == &object; });
        // The ray can miss, for instance when the object lies wholly above or below the
        // explosion's height. The event is sent even then, with an empty hit.
        specification.ReportHit(*this, explosion, object, hits.empty() ? Engine::CastHit() : hits.front());
    }

    void OnInterruptEvent(const SkillEventArgs&) override { CompleteTask(specification.Interrupted, true); }

    // After an interruption this is what ends the explosion early.
    void OnCompleted() override {
        if (const auto explosion = std::exchange(explosion_, nullptr)) explosion->Destroy();
    }

    std::shared_ptr<ServerExplosion> explosion_;
    std::map<int32_t, uint32_t> nextReportTick_;  // by instance id
};

std::shared_ptr<SkillTask> SkillStartExplosionTaskSpecification::CreateSkillTask(TaskPlace place) const {
    return std::make_shared<SkillStartExplosionTask>(*this, std::move(place));
}

}  // namespace

}  // namespace Vornholt::Game::Server
