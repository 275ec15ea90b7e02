/*
 * Turns occurrences on a map object or in the match into signals that other parts of a skill can
 * react to. A waiting task reads its signals when it starts, subscribes to the chosen events, and
 * sends each occurrence through Report to its Signals member, which applies the cooldown. The
 * specifications stay const and create a separate task object for the state of a run. The
 * interrupt handler reuses the waiting of the object task but completes at once, so its cleanup
 * hangs on the finish of the chain instead of on completion. The last task needs no waiting: it
 * builds an occurrence from variables and fires it directly.
 */
#include <span>

#include "game/server/objects/server_tank.h"
#include "game/server/skills/auto_attack_skill_manager.h"
#include "game/server/skills/tasks/map_object_events.h"
#include "protocol/match/server_to_client/skills.h"

// Tasks that wait for what happens in the match, and fire signals each time. Only their interruption ends them.
namespace Vornholt::Game::Server {

namespace {

using Engine::Registered;

/// The two signals of a waiting task, which share a cooldown.
class Signals {
public:
    // The signals are looked up once, at the start, so a later change of the variables is not
    // noticed. An unset variable leaves null, which Fire skips.
    void Read(SkillTask& task, const Variable<SkillEvent>& plain, const Variable<SkillMapObjectEvent>& detailed,
              float cooldownSec) {
        plain_ = task.GetVariableValue(plain, nullptr);
        detailed_ = task.GetVariableValue(detailed, nullptr);
        cooldownSec_ = cooldownSec;
    }

    // Occurrences within the cooldown are dropped, not queued. At 30 ticks per second and 0.5
    // seconds, firing at tick 100 sets the end to 115: ticks 101 to 114 are silent and 115 fires
    // again. With a cooldown of 0 even several occurrences in one tick all fire.
    void Fire(SkillTask& sender, const MapObjectPtr& object, const Occurrence& occurrence) {
        const auto now = static_cast<float>(sender.MapService().CurrentTick());
        if (cooldownEnd_ > now) return;
        // Set before the signals go out, so that an occurrence caused by their receivers already
        // meets the new cooldown.
        cooldownEnd_ = now + cooldownSec_ * sender.MapService().TicksPerSec();
        const SkillEventArgs args{sender.Shared(), sender.Context()};  // keeps the task, and so this object, alive
        if (plain_) plain_->FireSkillEvent(args);
        if (detailed_) detailed_->FireSkillEvent({args, occurrence, object});
    }

private:
    std::shared_ptr<SkillEvent> plain_;
    std::shared_ptr<SkillMapObjectEvent> detailed_;
    float cooldownSec_ = 0;
    // At 30 ticks per second, 0.05 seconds are 1.5 ticks: after firing at tick 100 the end is
    // 101.5, and tick 102 is the first to pass.
    float cooldownEnd_ = 0;  // a tick, not rounded
};

// ---- Events of one object ----

struct SkillWaitForMapObjectEventTaskSpecificationBase : InterruptableTaskSpecification {
    MapObjectVariable MapObject;  // without one the task completes at once
    Variable<SkillEvent> EventSignal;
    Variable<SkillMapObjectEvent> EventMapObjectSignal;
    float EventCooldownSec = 0;
    /// Tells the unit's bot to keep still meanwhile.
    bool IsSkillInterruptTask = false;

    // The event kinds to subscribe to, the one thing a derived specification must supply. The span
    // owns nothing, so it has to view memory that outlives the call, such as a member.
    virtual std::span<const MapObjectEventType> Kinds() const = 0;

    std::shared_ptr<SkillTask> CreateSkillTask(TaskPlace place) const override;

    static void Fields(auto&& f) {
        using Self = SkillWaitForMapObjectEventTaskSpecificationBase;
        f(Extends<Self, InterruptableTaskSpecification>);
        f(Member<&Self::MapObject>);
        f(Member<&Self::EventSignal>);
        f(Member<&Self::EventMapObjectSignal>);
        f(Member<&Self::EventCooldownSec>);
        f(Member<&Self::IsSkillInterruptTask>);
    }
};

class SkillWaitForMapObjectEventTask : public TaskOf<SkillWaitForMapObjectEventTaskSpecificationBase> {
public:
    using TaskOf::TaskOf;

protected:
    // Destruction of the object does not complete the task; it goes on waiting for its interrupt
    // event. An object already destroyed at the start is checked for directly, without relying on
    // OnDestroy.
    void OnStart() override {
        if (!StartWaiting()) return CompleteTask();
        Listen(object_->OnDestroy, [this](auto&) { WaitForSkillEventsOnly(); });
        if (object_->Destroyed()) WaitForSkillEventsOnly();
    }
    void OnInterruptEvent(const SkillEventArgs&) override { CompleteTask(); }
    // Also reached when no object was found. That is harmless to the counter, since
    // CountInterruptTask does nothing without a unit.
    void OnCompleted() override { StopWaiting(); }

    /// False without an object.
    bool StartWaiting() {
        // Comes before the subscriptions, whose callbacks use these signals, and before the test
        // for an object, so the signals are set even when there is none.
        signals_.Read(*this, specification.EventSignal, specification.EventMapObjectSignal,
                      specification.EventCooldownSec);
        object_ = ReadObject(*this, specification.MapObject);
        if (!object_) return false;
        CountInterruptTask(1);
        for (const MapObjectEventType kind : specification.Kinds()) {
            // The callback holds a bare pointer to the task, so the subscriptions are kept in the
            // task's own events_. A kind listed twice is subscribed twice; a cooldown of a tick or
            // more then lets only the first report of a tick through.
            events_.push_back(SubscribeToEvent(kind, *object_, [this](const Occurrence& what) { Report(what); }));
        }
        return true;
    }

    // Must run exactly once for each StartWaiting that returned true, or the unit's counter no
    // longer returns to its old value.
    void StopWaiting() {
        events_.clear();
        CountInterruptTask(-1);
    }

    void Report(const Occurrence& occurrence) { signals_.Fire(*this, object_, occurrence); }

    MapObjectPtr object_;

private:
    // A counter and not a flag, because several tasks may hold the same unit: two of them bring it
    // from 0 to 2, and the end of the first leaves 1. Objects that are not units are passed over.
    void CountInterruptTask(int32_t change) {
        const auto unit = specification.IsSkillInterruptTask ? As<ServerUnit>(object_) : nullptr;
        if (unit) unit->SetActiveSkillInterruptTaskCounter(unit->ActiveSkillInterruptTaskCounter() + change);
    }

    Signals signals_;
    std::vector<Engine::Subscription> events_;
};

std::shared_ptr<SkillTask> SkillWaitForMapObjectEventTaskSpecificationBase::CreateSkillTask(TaskPlace place) const {
    return std::make_shared<SkillWaitForMapObjectEventTask>(*this, std::move(place));
}

struct SkillWaitForMapObjectEventTaskSpecification final : SkillWaitForMapObjectEventTaskSpecificationBase {
    MapObjectEventType WaitEvent = MapObjectEventType::Never;

    // Views the single member as a span of length one, so the task can loop over it like a list.
    std::span<const MapObjectEventType> Kinds() const override { return {&WaitEvent, 1}; }

    static void Fields(auto&& f) {
        f(Extends<SkillWaitForMapObjectEventTaskSpecification, SkillWaitForMapObjectEventTaskSpecificationBase>);
        f(Member<&SkillWaitForMapObjectEventTaskSpecification::WaitEvent>);
    }
};
static_assert(Registered<SkillWaitForMapObjectEventTaskSpecification>);

struct SkillWaitForMapObjectEventsTaskSpecification : SkillWaitForMapObjectEventTaskSpecificationBase {
    // May be empty: the task then subscribes to nothing but still waits for its interrupt event.
    std::vector<MapObjectEventType> WaitEvents;

    std::span<const MapObjectEventType> Kinds() const final { return WaitEvents; }

    static void Fields(auto&& f) {
        f(Extends<SkillWaitForMapObjectEventsTaskSpecification, SkillWaitForMapObjectEventTaskSpecificationBase>);
        f(Member<&SkillWaitForMapObjectEventsTaskSpecification::WaitEvents>);
    }
};
static_assert(Registered<SkillWaitForMapObjectEventsTaskSpecification>);

/// Guards the chain that follows it: goes on at once, but fires its signals until that chain has finished. Its
/// interrupt event ends nothing; it counts as one more occurrence.
struct SkillInterruptHandlerTaskSpecification final : SkillWaitForMapObjectEventsTaskSpecification {
    // ResumeAutoAttackAfterCompletion counts only together with StopAutoAttack; alone it does
    // nothing.
    bool StopMovement = false, StopAutoAttack = false, ResumeAutoAttackAfterCompletion = false;

    std::shared_ptr<SkillTask> CreateSkillTask(TaskPlace place) const override;

    static void Fields(auto&& f) {
        using Self = SkillInterruptHandlerTaskSpecification;
        f(Extends<Self, SkillWaitForMapObjectEventsTaskSpecification>);
        f(Member<&Self::StopMovement>);
        f(Member<&Self::StopAutoAttack>);
        f(Member<&Self::ResumeAutoAttackAfterCompletion>);
    }
};
static_assert(Registered<SkillInterruptHandlerTaskSpecification>);

class SkillInterruptHandlerTask final
    : public TaskOf<SkillInterruptHandlerTaskSpecification, SkillWaitForMapObjectEventTask> {
    using TaskOf::TaskOf;

    // Completing comes last, after the listening, the cleanup and the stopping are set up. Without
    // an object no cleanup is registered, since nothing was counted, and the chain goes on all the
    // same.
    void OnStart() override {
        ListenUntilFinished();
        if (StartWaiting()) AtFinish([this] { StopWaiting(); });
        if (const auto unit = As<ServerUnit>(object_); unit && !unit->Destroyed()) Stop(unit);
        CompleteTask();
    }

    void Stop(const std::shared_ptr<ServerUnit>& unit) {
        if (specification.StopMovement && unit->MovementMotor()) unit->MovementMotor()->SetTargetNone();
        // Movement has been dealt with by now, so a unit without auto attack still halts.
        if (!specification.StopAutoAttack || !unit->AutoAttack()) return;
        if (specification.ResumeAutoAttackAfterCompletion) {
            // Its player does not hear of it: for him the attack goes on, and he can call it off.
            unit->PauseAutoAttack();
            // The lambda holds the unit by shared pointer, so it still exists when the chain
            // finishes and the pause is ended.
            return AtFinish([unit] { unit->EndAutoAttackPause(); });
        }
        // Without resuming, the attack is truly called off: the current target is passed with
        // start false, and the owner is told.
        unit->OrderAttack(unit->AutoAttack()->Target(), false);
        unit->SendToOwner(std::make_shared<ToClient::UnitAutoAttack>(unit->InstanceId(), std::nullopt, false));
    }

    // The object stands as its own trigger, and the report is subject to the same cooldown as the
    // others.
    void OnInterruptEvent(const SkillEventArgs&) override { Report({object_}); }
    // Empty on purpose: the task completes inside OnStart, and the inherited version would drop
    // the subscriptions right there, before the guarded chain has run.
    void OnCompleted() override {}
};

std::shared_ptr<SkillTask> SkillInterruptHandlerTaskSpecification::CreateSkillTask(TaskPlace place) const {
    return std::make_shared<SkillInterruptHandlerTask>(*this, std::move(place));
}

// ---- Events of the match ----

struct SkillWaitForEventTaskSpecification final : InterruptableTaskSpecification {
    CLASS_ENUM(EventType, int32_t, Never, OnTick, OnPlayerAdded, OnMatchFinishing, OnMatchStarted);

    EventType WaitEvent = EventType::Never;
    Variable<SkillEvent> EventSignal;
    Variable<SkillMapObjectEvent> MapObjectEventSignal;  // its object is the tank of a player who was added
    float EventCooldownSec = 0;

    std::shared_ptr<SkillTask> CreateSkillTask(TaskPlace place) const override;

    static void Fields(auto&& f) {
        using Self = SkillWaitForEventTaskSpecification;
        f(Extends<Self, InterruptableTaskSpecification>);
        f(Member<&Self::WaitEvent>);
        f(Member<&Self::EventSignal>);
        f(Member<&Self::MapObjectEventSignal>);
        f(Member<&Self::EventCooldownSec>);
    }
};
static_assert(Registered<SkillWaitForEventTaskSpecification>);

class SkillWaitForEventTask final : public TaskOf<SkillWaitForEventTaskSpecification> {
    using TaskOf::TaskOf;

    // Chooses one source of occurrences. Never has none, so such a task just stays until its
    // interrupt event.
    void OnStart() override {
        signals_.Read(*this, specification.EventSignal, specification.MapObjectEventSignal,
                      specification.EventCooldownSec);
        IServerMapService& match = MatchOf(*this);
        switch (specification.WaitEvent) {
            using Type = SkillWaitForEventTaskSpecification::EventType;
            case Type::Never:
                return WaitForSkillEventsOnly();
            case Type::OnTick:
                // Leads to OnTick, where the cooldown becomes the interval: 1 second at 30 ticks
                // per second fires at ticks 100, 130, 160.
                return StartTicks();
            case Type::OnPlayerAdded:
                return Listen(match.OnPlayerJoined, [this](ServerMapPlayer& player) { Report(player.Tank); });
            case Type::OnMatchFinishing:
                return Listen(match.OnMatchFinishing, [this] { Report(nullptr); });
            case Type::OnMatchStarted:
                return Listen(match.GameStateChanged, [this](auto, Common::ServerMapState state) {
                    // Every change of state arrives here, but only the one into InMatch is
                    // reported.
                    if (state == Common::ServerMapState::InMatch) Report(nullptr);
                });
        }
    }

    // Events of the match carry no details, so the occurrence is left at its defaults; the object
    // is null except for an added player.
    void Report(const MapObjectPtr& object) { signals_.Fire(*this, object, {}); }
    void OnTick() override { Report(nullptr); }
    void OnInterruptEvent(const SkillEventArgs&) override { CompleteTask(); }

    Signals signals_;
};

std::shared_ptr<SkillTask> SkillWaitForEventTaskSpecification::CreateSkillTask(TaskPlace place) const {
    return std::make_shared<SkillWaitForEventTask>(*this, std::move(place));
}

// ---- Firing by hand ----

struct SkillFireMapObjectEventTaskSpecification final : InstantTaskSpecification {
    Variable<SkillMapObjectEvent> Event;
    MapObjectVariable MapObject, TriggerObject;
    Variable<float> FloatValue;
    Variable<const Core::SkillSpecification> SkillSpecValue;
    Variable<CollisionDataPtr> CollisionValue;

    // MapObject is the object the event is about, while TriggerObject travels inside the
    // occurrence. Unset details become 0 or null, and without an event nothing is fired.
    void Run(SkillTask& task) const override {
        const auto event = task.GetVariableValue(Event, nullptr);
        const MapObjectPtr object = ReadObject(task, MapObject);
        const Occurrence occurrence{ReadObject(task, TriggerObject), task.GetVariableValue(FloatValue, 0),
                                    task.GetVariableValue(SkillSpecValue, nullptr),
                                    task.GetVariableValue(CollisionValue, nullptr)};
        // Passes a fork of the context, unlike Signals, which hands over the task's own, and no
        // cooldown applies.
        if (event) event->FireSkillEvent({{task.Shared(), task.Context()->Fork()}, occurrence, object});
    }

    static void Fields(auto&& f) {
        using Self = SkillFireMapObjectEventTaskSpecification;
        f(Extends<Self, InstantTaskSpecification>);
        f(Member<&Self::Event>);
        f(Member<&Self::MapObject>);
        f(Member<&Self::TriggerObject>);
        f(Member<&Self::FloatValue>);
        f(Member<&Self::SkillSpecValue>);
        f(Member<&Self::CollisionValue>);
    }
};
static_assert(Registered<SkillFireMapObjectEventTaskSpecification>);

}  // namespace

}  // namespace Vornholt::Game::Server
