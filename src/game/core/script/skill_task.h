#pragma once

#include <concepts>
#include <functional>
#include <vector>

#include "game/core/script/script_task.h"
#include "game/core/script/skill_task_context.h"
#include "game/core/script/task_specification.h"

namespace Engine {
template <class... Args>
class Event;
class Subscription;
}  // namespace Engine

namespace Vornholt::Game::Core {

struct SkillEventArgs;

/// One step of a graph while it runs. When it completes, the next one is made as its child, and it has finished when
/// that one has. So a chain finishes from its end to its root.
///
/// A task owns those above it, never those below. The starter of a graph need not keep it: while it waits, its
/// `SkillExecutionContext` does.
///
/// This class does what its record performs at once. One that waits for something derives from it, or better from
/// `InterruptableSkillTask`.
class SkillTask : public ScriptTask {
public:
    SkillTask(const SkillTaskSpecification& specification, TaskPlace place);
    ~SkillTask() override;

    /// Call it once. The graph runs as far as it need not wait. A task that fails is logged and ends its chain: all
    /// above it finish, and have failed too.
    void Start();
    /// Starts a graph below this task, for which nobody waits.
    void StartTask(const SkillTaskSpecification& specification);

    /// Called when the task and all that follows it have finished. Set it before the start.
    std::function<void(SkillTask&)> OnFinished;
    /// Whether this task, or one of the chain that follows it, has failed. `OnFinished` can rely on it.
    bool HasFailed() const { return failed_; }

    std::string_view Name() const override { return specification_.TaskName(); }
    /// The name of its record's class, without "Specification".
    std::string ClassName() const override;
    std::shared_ptr<SkillTask> Shared() { return std::static_pointer_cast<SkillTask>(shared_from_this()); }

protected:
    /// Does the work, or sets up what will call `CompleteTask` later.
    virtual void OnStart() { CompleteTask(specification_.Perform(*this)); }
    /// After `StartTicks`, in every tick until the task completes.
    virtual void OnTick() {}
    /// Takes back what `OnStart` has set up, except ticks and listeners, which end by themselves; also when that has
    /// failed halfway.
    virtual void OnCompleted() {}

    void StartTicks();
    /// Whether the task goes on after an `OnTick` that failed. By default only if nobody waits for it, who might wait
    /// for ever.
    virtual bool SurvivesFailedTick() const { return !IsAwaited(); }

    /// Listens until the task completes: `Listen(unit->OnDeath, [this](auto&&...) { … })`.
    template <class... Args, std::invocable<Args...> Call>
    void Listen(Engine::Event<Args...>& event, Call call) {
        subscriptions_.push_back(event.Subscribe([this, call = std::move(call)](Args... args) {
            const std::shared_ptr<SkillTask> self = Shared();  // once finished it may belong to nobody
            if (!completed_ || listensUntilFinished_) call(args...);
        }));
    }
    /// `Listen(projectile->OnTargetReached, &SkillStartProjectileTask::OnTargetReached)`
    template <class Task, class... Args>
    void Listen(Engine::Event<Args...>& event, void (Task::*operation)(Args...)) {
        Listen(event, [this, operation](Args... args) { (static_cast<Task*>(this)->*operation)(args...); });
    }
    /// For a task that guards the chain after it: its listeners, that of the interrupt event too, outlast its
    /// completion and end when it has finished.
    void ListenUntilFinished() { listensUntilFinished_ = true; }

    /// Only the first call counts. What follows starts before it returns, or, when `OnStart` calls it, right after
    /// that. A task that has waited lives on until the next tick, so a callback may go on using it after this call.
    void CompleteTask(int32_t result = 0);
    /// Writes the value unless the task has completed before.
    template <class T>
    void CompleteTask(const Variable<T>& variable, const std::type_identity_t<ValueOf<T>>& value) {
        if (completed_) return;
        try {
            SetVariableValue(variable, value);
        } catch (...) {
            Fail();
            throw;
        }
        CompleteTask();
    }
    /// Completes the task as failed: nothing follows it, and the chain above finishes as failed. Logs nothing.
    void Fail();
    bool IsCompleted() const { return completed_; }
    /// A step that comes when all that follows has finished, too, just before `OnFinished`; the latest runs first.
    void AtFinish(std::function<void()> step) { finishSteps_.push_back(std::move(step)); }

    /// Call it when nothing but skill events can wake the task any more, such as when the object that it listened to is
    /// gone. If nobody outside can fire those events either, the task goes.
    void WaitForSkillEventsOnly();
    virtual bool CanBeWoken() const { return !waitsForSkillEventsOnly_ || IsAwaited(); }
    /// Whether this task or one above it has work to do when the chain has finished.
    bool IsAwaited() const;

private:
    friend class SkillExecutionContext;

    virtual void Connect() {}

    static void Run(std::shared_ptr<SkillTask> task);
    void Begin();
    void CleanUp();
    std::shared_ptr<SkillTask> Follow();
    void Finish();
    void Tick();
    void Release();
    bool HasWorkAtFinish() const { return OnFinished || !finishSteps_.empty() || listensUntilFinished_; }
    void LogFailure(const std::exception& failure) const;
    SkillTask* Parent() const { return static_cast<SkillTask*>(parentTask_.get()); }
    void CountAncestors();
    void ForgetAncestors();

    const SkillTaskSpecification& specification_;
    std::vector<Engine::Subscription> subscriptions_;
    std::vector<std::function<void()>> finishSteps_;
    int32_t result_ = 0;
    uint32_t ancestors_ = 0, maxAncestors_ = 64;
    bool isNext_ = false;  // the parent finishes with it
    bool isStarting_ = false, completed_ = false, failed_ = false;
    bool hasTicks_ = false, waitsForSkillEventsOnly_ = false, listensUntilFinished_ = false;
};

/// A task that an event can cut short.
class InterruptableSkillTask : public SkillTask {
public:
    InterruptableSkillTask(const InterruptableTaskSpecification& specification, TaskPlace place)
        : SkillTask(specification, std::move(place)), specification_(specification) {}

protected:
    /// Normally completes the task, with a result that tells of the interruption.
    virtual void OnInterruptEvent(const SkillEventArgs& args) = 0;

    bool CanBeWoken() const override { return SkillTask::CanBeWoken() || IsPublic(interruptEvent_); }
    /// Whether others than the tasks of its own graph may fire it.
    static bool IsPublic(const std::weak_ptr<SkillEvent>& event);

private:
    void Connect() final;

    const InterruptableTaskSpecification& specification_;
    std::weak_ptr<SkillEvent> interruptEvent_;
};

/// The base of a task that has a class of its own: knows its record by its type.
///
///     class SkillChannelingTask final : public TaskOf<SkillChannelingTaskSpecification> { using TaskOf::TaskOf; … };
///     std::shared_ptr<SkillTask> SkillChannelingTaskSpecification::CreateSkillTask(TaskPlace place) const {
///         return std::make_shared<SkillChannelingTask>(*this, std::move(place));
///     }
template <class Specification, class Base = InterruptableSkillTask>
class TaskOf : public Base {
public:
    TaskOf(const Specification& specification, TaskPlace place)
        : Base(specification, std::move(place)), specification(specification) {}

protected:
    const Specification& specification;
};

}  // namespace Vornholt::Game::Core
