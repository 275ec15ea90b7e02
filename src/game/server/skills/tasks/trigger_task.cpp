/*
 * Lends a trigger object from the pool to a skill graph and turns physics callbacks into collision
 * events. On start the task places the object, subscribes to its handler and then fires the
 * created event. In Direct mode each callback goes straight to an event; in Buffered mode
 * callbacks only mark visitors in a map, and the tick compares these marks with the last ones to
 * decide who entered, stayed or left. Completion gives the object back and reports the exits still
 * owed.
 */
#include <map>

#include "engine/core/scene_object.h"
#include "engine/physics/collider.h"
#include "game/core/pool/world_object_pool_manager.h"
#include "game/core/scene/callback_handlers.h"
#include "game/core/scene/follow_object.h"
#include "game/server/skills/placement.h"
#include "game/server/skills/skill_signals.h"

namespace Vornholt::Game::Server {

namespace {

/// Puts a trigger volume into the world, perhaps riding on an object, and reports who enters, stays and leaves. Only
/// its interruption ends it.
struct SkillAddCollisionTriggerTaskSpecification final : InterruptableTaskSpecification {
    /// Direct: for each collider, as physics reports it. Buffered: for each object, in the next tick; and at the end
    /// all that are inside leave.
    CLASS_ENUM(DetectionMode, int32_t, Direct, Buffered);

    DetectionMode Mode = DetectionMode::Direct;
    // Relative to the parent, if there is one; the position in world axes.
    Variable<Vector3> Position;
    Variable<Quaternion> Rotation;
    MapObjectVariable Parent;
    Variable<Common::SkeletonPointType> ParentPoint;
    // One clock for the whole trigger, not one per visitor. When left out it is 0, so stays are
    // not thinned out.
    Variable<float> OnStayInterval;  // seconds
    /// With colliders and a `CollisionCallbackHandler`.
    Ref<SceneObject> CollisionTriggerObjectTemplate;
    Variable<SkillEvent> OnCreatedEvent;
    Variable<SkillCollisionEvent> OnEnterEvent, OnStayEvent, OnExitEvent;

    std::shared_ptr<SkillTask> CreateSkillTask(TaskPlace place) const override;

    static void Fields(auto&& f) {
        using Self = SkillAddCollisionTriggerTaskSpecification;
        f(Extends<Self, InterruptableTaskSpecification>);
        f(Member<&Self::Mode>);
        f(Member<&Self::Position>);
        f(Member<&Self::Rotation>);
        f(Member<&Self::Parent>);
        f(Member<&Self::ParentPoint>);
        f(Member<&Self::OnStayInterval>);
        f(Member<&Self::CollisionTriggerObjectTemplate>);
        f(Member<&Self::OnCreatedEvent>);
        f(Member<&Self::OnEnterEvent>);
        f(Member<&Self::OnStayEvent>);
        f(Member<&Self::OnExitEvent>);
    }
};
static_assert(Engine::Registered<SkillAddCollisionTriggerTaskSpecification>);

class SkillAddCollisionTriggerTask final : public TaskOf<SkillAddCollisionTriggerTaskSpecification> {
    using TaskOf::TaskOf;
    using Event = std::shared_ptr<SkillCollisionEvent>;

    struct Visitor {
        // Kept because a Buffered exit is noticed by the lack of a callback, when physics no
        // longer names the object.
        MapObjectPtr Object;
        bool HasEntered = false;  // the event was fired
        bool IsInside = true;     // reported since the last tick
    };

    void OnStart() override {
        stayIntervalSec_ = GetVariableValue(specification.OnStayInterval, 0);
        // Read with the other events but fired last. A listener may complete the task at once; by
        // then the trigger is held in `trigger_` and can be returned. Fired before `Place`, it
        // would let a finished task take an object from the pool.
        const auto created = GetVariableValue(specification.OnCreatedEvent, nullptr);
        enterEvent_ = GetVariableValue(specification.OnEnterEvent, nullptr);
        stayEvent_ = GetVariableValue(specification.OnStayEvent, nullptr);
        exitEvent_ = GetVariableValue(specification.OnExitEvent, nullptr);
        Place();
        // A template without a handler still yields a trigger and the created event, but no
        // collision events.
        if (auto* handler = trigger_->GetComponent<Core::CollisionCallbackHandler>()) ListenTo(*handler);
        Fire(created, *this);
    }

    void Place() {
        const MapObjectPtr parent = ReadObject(*this, specification.Parent);
        const auto point = GetVariableValue(specification.ParentPoint, Common::SkeletonPointType::None);
        Vector3 position = GetVariableValue(specification.Position, {});
        Quaternion rotation = GetVariableValue(specification.Rotation, {});
        SceneObject* anchor = parent ? AnchorOf(*parent, point) : nullptr;
        if (anchor) {
            // The offset is added without turning it: a parent at (10, 0, 0) and an offset of (0,
            // 0, 2) give (10, 0, 2) whichever way the parent faces. The rotation, by contrast,
            // builds on the parent's.
            position = anchor->Position() + position;
            rotation = anchor->Rotation() * rotation;
            // Its scene objects go to the pool, and must not take the trigger to their next user.
            Listen(parent->OnDestroy, [this](auto&) { ReturnTrigger(); });
        }
        trigger_ = MapService().WorldObjectPoolManager().GetFreeObject(*specification.CollisionTriggerObjectTemplate,
                                                                       position, rotation);
        // Switches the colliders on in whatever state the pooled object arrives.
        for (auto* collider : trigger_->GetComponentsInChildren<Engine::Collider>()) collider->SetEnabled(true);
        if (auto* follower = trigger_->GetComponent<Core::FollowObject>()) {
            // Set even when there is no anchor, which clears a target left from an earlier use.
            // Objects without a follower are attached as a child instead.
            follower->WorldObjectToFollow = anchor;
        } else if (anchor) {
            trigger_->SetParent(anchor);
        }
    }

    void ListenTo(Core::CollisionCallbackHandler& handler) {
        // Subscribes one reaction to both the trigger and the collision variant of a callback, so
        // the template may use either kind of collider. Colliders that belong to no map object are
        // ignored.
        const auto on = [this](auto& triggerEvent, auto& collisionEvent, auto react) {
            const auto listener = [react](auto&, Engine::Collider& other) {
                if (ServerMapObject* object = GetServerMapObject(other)) react(object->Shared());
            };
            Listen(triggerEvent, listener);
            Listen(collisionEvent, listener);
        };
        if (specification.Mode == SkillAddCollisionTriggerTaskSpecification::DetectionMode::Buffered) {
            StartTicks();
            on(handler.OnTriggerStayEvent, handler.OnCollisionStayEvent, [this](const MapObjectPtr& object) {
                // An existing entry keeps its `HasEntered` and only gets its mark renewed. An
                // object with three colliders thus makes three callbacks but one visitor.
                visitors_.try_emplace(object->InstanceId(), object).first->second.IsInside = true;
            });
            return;
        }
        on(handler.OnTriggerEnterEvent, handler.OnCollisionEnterEvent,
           [this](const MapObjectPtr& object) { Report(enterEvent_, object); });
        on(handler.OnTriggerExitEvent, handler.OnCollisionExitEvent,
           [this](const MapObjectPtr& object) { Report(exitEvent_, object); });
        on(handler.OnTriggerStayEvent, handler.OnCollisionStayEvent, [this](const MapObjectPtr& object) {
            if (IsStayTick()) Report(stayEvent_, object);
        });
    }

    void OnTick() override {
        // Asked once before the loop, so all visitors of this tick get the same answer and the
        // clock runs on while nobody is inside.
        const bool isStayTick = IsStayTick();
        // Any report may complete the task, which empties the map.
        for (auto next = visitors_.begin(); !IsCompleted() && next != visitors_.end();) {
            // Advanced before anything else, since erasing `current` makes that iterator unusable.
            const auto current = next++;
            // Takes the old state and stores the next one before any event fires. A new visitor is
            // read as not entered and inside, so it enters, and is stored as entered and outside.
            // A callback before the next tick marks it inside again and it counts as staying;
            // without one it leaves.
            const Visitor visitor = std::exchange(current->second, {current->second.Object, true, false});
            if (!visitor.IsInside) {
                // Erased before the report: if that report completes the task, `OnCompleted` must
                // not find the visitor and fire its exit twice.
                visitors_.erase(current);
                Report(exitEvent_, visitor.Object);
            } else if (!visitor.HasEntered) {
                Report(enterEvent_, visitor.Object);
            } else if (isStayTick) {
                Report(stayEvent_, visitor.Object);
            }
        }
    }

    /// The first question at or after the due tick makes the whole tick one.
    bool IsStayTick() {
        const uint32_t now = MapService().CurrentTick();
        // With an interval of 10 ticks, due at 100 and first asked at 103, tick 103 becomes the
        // stay tick and 113 the next due one. Later questions within 103 still get true through
        // the comparison below.
        if (now >= nextStayTick_) {
            stayTick_ = now;
            nextStayTick_ = MapService().TickIn(stayIntervalSec_);
        }
        return now == stayTick_;
    }

    void Report(const Event& event, const MapObjectPtr& object) { Fire(event, *this, {.Target = object}); }

    void OnInterruptEvent(const SkillEventArgs&) override { CompleteTask(); }

    void OnCompleted() override {
        // The trigger goes first, then the map is emptied before any exit fires, so listeners meet
        // a task that holds neither. Visitors whose entry was never reported get no exit, which
        // keeps the events paired. In Direct mode the map is empty and nothing is reported here.
        ReturnTrigger();
        for (const auto& [id, visitor] : std::exchange(visitors_, {})) {
            if (visitor.HasEntered) Report(exitEvent_, visitor.Object);
        }
    }

    void ReturnTrigger() {
        // Runs when the parent is destroyed and again on completion; the exchange leaves null
        // behind, so the object is returned once. Losing the parent does not end the task.
        if (SceneObject* trigger = std::exchange(trigger_, nullptr).Get()) {
            MapService().WorldObjectPoolManager().ReturnObject(specification.CollisionTriggerObjectTemplate, trigger);
        }
    }

    Ref<SceneObject> trigger_;
    Event enterEvent_, stayEvent_, exitEvent_;
    float stayIntervalSec_ = 0;
    // Both start at 0, so the first question always falls on a stay tick.
    uint32_t stayTick_ = 0, nextStayTick_ = 0;
    // The order of the map is also the order of events within a tick: by rising id, not by
    // arrival.
    std::map<int32_t, Visitor> visitors_;  // by instance id
};

// Defined down here because `make_shared` needs the complete task class, which in turn names the
// specification.
std::shared_ptr<SkillTask> SkillAddCollisionTriggerTaskSpecification::CreateSkillTask(TaskPlace place) const {
    return std::make_shared<SkillAddCollisionTriggerTask>(*this, std::move(place));
}

}  // namespace

}  // namespace Vornholt::Game::Server
