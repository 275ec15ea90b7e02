/*
 * Task kinds for skill graphs: branches, starters of other graphs, events, waits, logging and
 * destroying an object. A specification is the constant record of a task and keeps nothing of a
 * run. The instant ones work in `Run`; the branches return a number from `Perform` that `Next`
 * turns into the following record. The listener and the channeling task create a task object
 * instead, which holds the state of one run from `OnStart` to `CompleteTask`.
 */
#include "engine/core/field_table.h"
#include "engine/core/log.h"
#include "engine/core/scene_object.h"
#include "engine/math/scalar.h"
#include "game/core/map_service.h"
#include "game/core/script/i_skill_manager.h"
#include "game/core/script/skill_event.h"
#include "game/core/script/skill_task.h"
#include "game/core/script/variables.h"
#include "game/core/skill/skill_specification.h"

namespace Vornholt::Game::Core {

namespace {

using Engine::Registered;

// ---- Branches ----

struct SkillConditionalNextTaskSpecification final : SkillTaskSpecification {
    Variable<bool> Condition;
    Ref<const SkillTaskSpecification> TrueTask, FalseTask;

    // The bool becomes 1 or 0. A record without `Condition` counts as false; if the chosen branch
    // is empty, `Next` returns null and the chain ends.
    int32_t Perform(SkillTask& task) const override { return task.GetVariableValue(Condition, false); }
    const SkillTaskSpecification* Next(int32_t result) const override { return (result ? TrueTask : FalseTask).Get(); }

    static void Fields(auto&& f) {
        f(Member<&SkillConditionalNextTaskSpecification::Condition>);
        f(Member<&SkillConditionalNextTaskSpecification::TrueTask>);
        f(Member<&SkillConditionalNextTaskSpecification::FalseTask>);
    }
};
static_assert(Registered<SkillConditionalNextTaskSpecification>);

/// Goes on where the first condition equals the input. Its inherited branches are not used.
struct SkillConditionSwitchTaskSpecification final : AbstractConditionalTaskSpecification {
    // `Perform` reads this many conditions with `at`, which throws if a record lists fewer; an
    // unused slot stays in the list as an empty variable.
    static constexpr size_t Slots = 5;

    Variable<int32_t> InputValue;
    std::vector<Variable<int32_t>> Conditions{Slots};
    std::vector<Ref<const SkillTaskSpecification>> ConditionsOut{Slots};
    Ref<const SkillTaskSpecification> DefaultOut;

    /// All conditions are read, also those behind the one that fits.
    int32_t Perform(SkillTask& task) const override {
        // Without a default, a record that leaves out `InputValue` makes this throw instead of
        // leading to `DefaultOut`.
        const int32_t value = task.GetVariableValue(InputValue);
        int32_t slot = -1;
        for (size_t i = 0; i < Slots; ++i) {
            const bool fits = Conditions.at(i) && task.GetVariableValue(Conditions[i]) == value;
            // The first fit wins: with input 3 and conditions 1, 3, 3 the slot becomes 1, and the
            // third entry no longer changes it. Testing `slot` before the read would skip reads,
            // and computed variables that draw random numbers would draw fewer.
            if (fits && slot < 0) slot = static_cast<int32_t>(i);
        }
        return slot;
    }
    const SkillTaskSpecification* Next(int32_t slot) const override {
        // Only -1 leads to `DefaultOut`. A slot that fits but has no task in `ConditionsOut` ends
        // the chain.
        return (slot < 0 ? DefaultOut : ConditionsOut.at(slot)).Get();
    }

    static void Fields(auto&& f) {
        f(Extends<SkillConditionSwitchTaskSpecification, AbstractConditionalTaskSpecification>);
        f(Member<&SkillConditionSwitchTaskSpecification::InputValue>);
        f(Member<&SkillConditionSwitchTaskSpecification::Conditions>);
        f(Member<&SkillConditionSwitchTaskSpecification::ConditionsOut>);
        f(Member<&SkillConditionSwitchTaskSpecification::DefaultOut>);
    }
};
static_assert(Registered<SkillConditionSwitchTaskSpecification>);

/// Starts several graphs and goes on without waiting for them.
struct SkillMultipleTaskStarterTaskSpecification final : InstantTaskSpecification {
    std::vector<Ref<const SkillTaskSpecification>> Tasks;

    void Run(SkillTask& task) const override {
        for (const auto& started : Tasks) {
            // Each graph runs up to its first wait or its end before the next one starts. They are
            // children of this task and use its context itself, not a fork.
            if (started) task.StartTask(*started);
        }
    }

    static void Fields(auto&& f) {
        f(Extends<SkillMultipleTaskStarterTaskSpecification, InstantTaskSpecification>);
        f(Member<&SkillMultipleTaskStarterTaskSpecification::Tasks>);
    }
};
static_assert(Registered<SkillMultipleTaskStarterTaskSpecification>);

// ---- Events ----

struct SkillFireEventTaskSpecification final : InstantTaskSpecification {
    Variable<SkillEvent> Event;

    void Run(SkillTask& task) const override {
        if (const auto event = task.GetVariableValue(Event, nullptr)) {
            // The event is sent with a fork of the context. `event` keeps it alive during the
            // call, even if a graph started by it changes the variable.
            event->FireSkillEvent({task.Shared(), task.Context()->Fork()});
        }
    }

    static void Fields(auto&& f) {
        f(Extends<SkillFireEventTaskSpecification, InstantTaskSpecification>);
        f(Member<&SkillFireEventTaskSpecification::Event>);
    }
};
static_assert(Registered<SkillFireEventTaskSpecification>);

/// Fires one event whenever another one is fired, until it is interrupted.
struct SkillEventListenerTaskSpecification final : InterruptableTaskSpecification {
    Variable<SkillEvent> EventIn, EventOut;

    std::shared_ptr<SkillTask> CreateSkillTask(TaskPlace place) const override;

    static void Fields(auto&& f) {
        f(Extends<SkillEventListenerTaskSpecification, InterruptableTaskSpecification>);
        f(Member<&SkillEventListenerTaskSpecification::EventIn>);
        f(Member<&SkillEventListenerTaskSpecification::EventOut>);
    }
};
static_assert(Registered<SkillEventListenerTaskSpecification>);

class SkillEventListenerTask final : public TaskOf<SkillEventListenerTaskSpecification> {
    using TaskOf::TaskOf;

    void OnStart() override {
        const std::shared_ptr<SkillEvent> event = GetVariableValue(specification.EventIn, nullptr);
        eventSignal_ = GetVariableValue(specification.EventOut, nullptr);
        if (!event) return CompleteTask();
        // `CanBeWoken` and `OnCompleted` both look at `skillEvent_`, so it is set before the task
        // declares that only events can wake it.
        skillEvent_ = event;
        event->OnSkillEvent.Add(this, &SkillEventListenerTask::OnSkillEvent);
        WaitForSkillEventsOnly();
    }

    void OnSkillEvent(const SkillEventArgs&) {
        // The incoming arguments are dropped: the new firing names this task as sender and carries
        // its context. Without `EventOut` nothing is fired.
        if (eventSignal_) eventSignal_->FireSkillEvent({Shared(), Context()});
    }

    void OnInterruptEvent(const SkillEventArgs&) override { CompleteTask(); }

    /// Passes on the firing under way, even if that is what interrupts the task; so it is no case for `Listen`.
    void OnCompleted() override {
        // The subscription was made with `Add` directly, so it must be taken back here. The lock
        // gives null if there was no `EventIn` or the event is gone.
        if (const auto event = skillEvent_.lock()) {
            event->OnSkillEvent.Remove(this, &SkillEventListenerTask::OnSkillEvent);
        }
    }

    bool CanBeWoken() const override { return IsPublic(skillEvent_) || InterruptableSkillTask::CanBeWoken(); }

    // `IsPublic` takes a second owner as a sign that somebody beside the variable holds the event,
    // so a shared pointer here would make a private event look public.
    std::weak_ptr<SkillEvent> skillEvent_;
    std::shared_ptr<SkillEvent> eventSignal_;
};

std::shared_ptr<SkillTask> SkillEventListenerTaskSpecification::CreateSkillTask(TaskPlace place) const {
    return std::make_shared<SkillEventListenerTask>(*this, std::move(place));
}

// ---- Time ----

/// Waits, unless it is interrupted. The result is 1 when the time was up, else 0.
struct SkillChannelingTaskSpecification final : InterruptableTaskSpecification {
    Variable<float> CompletionResult;
    float ChannelingDurationSec = 0;

    std::shared_ptr<SkillTask> CreateSkillTask(TaskPlace place) const override;

    static void Fields(auto&& f) {
        f(Extends<SkillChannelingTaskSpecification, InterruptableTaskSpecification>);
        f(Member<&SkillChannelingTaskSpecification::CompletionResult>);
        f(Member<&SkillChannelingTaskSpecification::ChannelingDurationSec>);
    }
};
static_assert(Registered<SkillChannelingTaskSpecification>);

class SkillChannelingTask final : public TaskOf<SkillChannelingTaskSpecification> {
    using TaskOf::TaskOf;

    void OnStart() override {
        // Set before ticks arrive, since an end of 0 would complete the task at the first one.
        endStep_ = MapService().TickIn(specification.ChannelingDurationSec);
        StartTicks();
    }
    void OnTick() override {
        // If `endStep_` is 130, ticks up to 129 change nothing and the first from 130 on completes
        // with 1. Even a duration of zero does not end within `OnStart`.
        if (MapService().CurrentTick() >= endStep_) CompleteTask(specification.CompletionResult, 1);
    }
    void OnInterruptEvent(const SkillEventArgs&) override { CompleteTask(specification.CompletionResult, 0); }

    uint32_t endStep_ = 0;
};

std::shared_ptr<SkillTask> SkillChannelingTaskSpecification::CreateSkillTask(TaskPlace place) const {
    return std::make_shared<SkillChannelingTask>(*this, std::move(place));
}

// ---- The rest ----

struct LogTaskSpecification final : InstantTaskSpecification {
    // The cast in `Run` goes by number, so these must match the values of `Engine::LogLevel`.
    CLASS_ENUM(LogLevelType, int32_t, Debug, Info, Warning, Error);

    Variable<Text> Logger, Message;
    /// Only within an authoring tool, so never in a program like this.
    bool EditorOnly = true;
    LogLevelType LogLevel = LogLevelType::Info;

    void Run(SkillTask& task) const override {
        if (EditorOnly) return;
        const ISkillManager* skill = task.Context()->SkillTaskManager().get();
        const std::string skillName = skill ? skill->Specification().Name.ResourceString : "";
        // The skill's name, or `LogTask` without one, stands in only when the record leaves out
        // `Logger`. A `Logger` variable that holds no text gives an empty name below.
        const Text logger = task.GetVariableValue(Logger, skillName.empty() ? "LogTask" : skillName);
        const Text message = task.GetVariableValue(Message, "");
        Engine::Logger::Get(logger.value_or("")).Log(static_cast<Engine::LogLevel>(LogLevel), message.value_or(""));
    }

    static void Fields(auto&& f) {
        f(Extends<LogTaskSpecification, InstantTaskSpecification>);
        f(Member<&LogTaskSpecification::Logger>);
        f(Member<&LogTaskSpecification::Message>);
        f(Member<&LogTaskSpecification::EditorOnly>);
        f(Member<&LogTaskSpecification::LogLevel>);
    }
};
static_assert(Registered<LogTaskSpecification>);

struct SkillWorldObjectDestroyTaskSpecification final : InstantTaskSpecification {
    Variable<SceneObject> Object;

    void Run(SkillTask& task) const override {
        // Does nothing if the record leaves the variable out or the variable holds no object.
        if (const Ref<SceneObject> object = task.GetVariableValue(Object, nullptr)) Engine::Destroy(object.Get());
    }

    static void Fields(auto&& f) {
        f(Extends<SkillWorldObjectDestroyTaskSpecification, InstantTaskSpecification>);
        f(Member<&SkillWorldObjectDestroyTaskSpecification::Object>);
    }
};
static_assert(Registered<SkillWorldObjectDestroyTaskSpecification>);

}  // namespace

}  // namespace Vornholt::Game::Core
