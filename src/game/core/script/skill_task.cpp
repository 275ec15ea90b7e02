#include "game/core/script/skill_task.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/core/type.h"
#include "game/core/map_service.h"
#include "game/core/script/skill_event.h"

namespace Vornholt::Game::Core {

namespace {

const Engine::Logger taskLog = Engine::Logger::Get("SimpleSkillTask");

/// Stops graphs that start themselves again and again without ever waiting, before the stack ends or the match hangs.
/// From then on no task starts until all that is under way has returned.
class Burst {
public:
    Burst() { ++depth; }
    ~Burst() {
        if (--depth == 0) tasks = 0, isStopped = false;
    }

    static bool IsStopped() { return isStopped; }
    static void AddTask() {
        isStopped = ++tasks > maxTasks || depth > maxDepth;
        if (isStopped) throw std::runtime_error("the graph calls itself without end");
    }

private:
    static constexpr int maxDepth = 200, maxTasks = 20'000;
    static inline int depth = 0, tasks = 0;
    static inline bool isStopped = false;
};

}  // namespace

SkillTask::SkillTask(const SkillTaskSpecification& specification, TaskPlace place)
    : ScriptTask(std::move(place.ParentTask), std::move(place.Context)), specification_(specification) {}

SkillTask::~SkillTask() = default;

std::string SkillTask::ClassName() const {
    const std::string name = Engine::FullName(typeid(specification_));
    return name.substr(0, name.rfind("Specification"));
}

// ---- Chains ----

void SkillTask::Start() {
    CountAncestors();
    Run(Shared());
}

void SkillTask::StartTask(const SkillTaskSpecification& specification) {
    specification.CreateSkillTask({Shared(), Context()})->Start();
}

/// A loop, so that a chain can be of any length. It begins with a task that has not started yet or has just completed.
void SkillTask::Run(std::shared_ptr<SkillTask> task) {
    const std::shared_ptr<SkillExecutionContext> execution = task->Context()->SkillExecutionContext();
    if (execution->ended_) return;
    const Burst burst;
    ++execution->running_;
    while (task) {
        if (!task->completed_) task->Begin();
        if (execution->ended_) break;
        if (!task->completed_) {
            execution->waiting_.push_back(std::move(task));
            break;
        }
        task = task->Follow();
    }
    --execution->running_;
    execution->DropUnreachable();
}

void SkillTask::Begin() {
    isStarting_ = true;
    try {
        if (Burst::IsStopped()) {
            Fail();
        } else {
            Burst::AddTask();
            Connect();
            OnStart();
        }
    } catch (const std::exception& failure) {
        LogFailure(failure);
        Fail();
    }
    isStarting_ = false;
}

void SkillTask::CompleteTask(int32_t result) {
    if (completed_) return;
    completed_ = true;
    result_ = result;
    if (isStarting_) return;  // `Run` goes on with it
    std::shared_ptr<SkillTask> self = Shared();
    SkillExecutionContext& execution = *Context()->SkillExecutionContext();
    if (execution.ended_) return;
    std::erase(execution.waiting_, self);
    execution.justCompleted_.push_back(self);
    MapService().OnSimulationTick().Add(this, &SkillTask::Release);
    Run(std::move(self));
}

void SkillTask::Release() {
    MapService().OnSimulationTick().Remove(this, &SkillTask::Release);
    std::erase(Context()->SkillExecutionContext()->justCompleted_, Shared());
}

void SkillTask::Fail() {
    if (completed_) return;
    failed_ = true;
    CompleteTask();
}

void SkillTask::CleanUp() {
    if (hasTicks_) MapService().OnSimulationTick().Remove(this, &SkillTask::Tick);
    if (!listensUntilFinished_) subscriptions_.clear();
    try {
        OnCompleted();
    } catch (const std::exception& failure) {
        LogFailure(failure);
    }
}

/// The next task, or none when the chain has come to its end and finished.
std::shared_ptr<SkillTask> SkillTask::Follow() {
    CleanUp();
    try {
        const SkillTaskSpecification* next = failed_ ? nullptr : specification_.Next(result_);
        if (next) {
            std::shared_ptr<SkillTask> task = next->CreateSkillTask({Shared(), Context()});
            task->isNext_ = true;
            task->CountAncestors();
            return task;
        }
    } catch (const std::exception& failure) {
        LogFailure(failure);
        failed_ = true;
    }
    Finish();
    return nullptr;
}

void SkillTask::Finish() {
    for (std::shared_ptr<SkillTask> task = Shared(); task;) {
        task->failed_ = failed_;
        task->subscriptions_.clear();
        const auto steps = std::exchange(task->finishSteps_, {});
        std::for_each(steps.rbegin(), steps.rend(), [](const auto& step) { Engine::Guarded(step); });
        if (const auto callback = std::exchange(task->OnFinished, nullptr)) {
            Engine::Guarded([&] { callback(*task); });
        }
        task = task->isNext_ ? std::static_pointer_cast<SkillTask>(task->parentTask_) : nullptr;
    }
}

bool SkillTask::IsAwaited() const {
    for (const SkillTask* task = this;; task = task->Parent()) {
        if (task->HasWorkAtFinish()) return true;
        if (!task->isNext_) return false;
    }
}

void SkillTask::CountAncestors() {
    if (!Parent()) return;
    ancestors_ = Parent()->ancestors_ + 1;
    maxAncestors_ = Parent()->maxAncestors_;
    if (ancestors_ > maxAncestors_) ForgetAncestors();
}

/// A loop over ticks makes each task the child of the one before, thousands in a match. Those far up the chain go,
/// except where they hold a variable or somebody knows them.
void SkillTask::ForgetAncestors() {
    constexpr uint32_t kept = 32;  // in any case, to be told in logs
    ancestors_ = 0;
    for (SkillTask* task = this; SkillTask* parent = task->Parent();) {
        const bool isOnlyALink = task->parentTask_.use_count() == 1 && parent->completed_ && !parent->HasVariables() &&
                                 !parent->HasWorkAtFinish();
        if (ancestors_ >= kept && isOnlyALink) {
            task->isNext_ = task->isNext_ && parent->isNext_;
            task->parentTask_ = std::move(parent->parentTask_);  // the parent is gone
        } else {
            ++ancestors_;
            task = parent;
        }
    }
    maxAncestors_ = 2 * std::max(ancestors_, kept);
}

void SkillTask::LogFailure(const std::exception& failure) const {
    std::string path;
    for (const ScriptTask* task = this; task; task = task->ParentTask()) path.append(task->Name()).append(" < ");
    taskLog.Error("exception in task(" + path + ") context(" + Context()->Name() + ") " + ClassName(), failure);
}

// ---- What wakes a task ----

void SkillTask::StartTicks() {
    hasTicks_ = true;
    MapService().OnSimulationTick().Add(this, &SkillTask::Tick);
}

void SkillTask::Tick() {
    if (completed_) return;
    try {
        OnTick();
    } catch (const std::exception& failure) {
        LogFailure(failure);
        if (!SurvivesFailedTick()) Fail();
    }
}

void SkillTask::WaitForSkillEventsOnly() {
    waitsForSkillEventsOnly_ = true;
    Context()->SkillExecutionContext()->DropUnreachable();
}

void InterruptableSkillTask::Connect() {
    const std::shared_ptr<SkillEvent> event = GetVariableValue(specification_.InterruptEvent, nullptr);
    if (!event) return;
    interruptEvent_ = event;
    Listen(event->OnSkillEvent, &InterruptableSkillTask::OnInterruptEvent);
}

bool InterruptableSkillTask::IsPublic(const std::weak_ptr<SkillEvent>& event) {
    if (event.use_count() > 1) return true;  // somebody holds it beside its variable
    const auto known = event.lock();
    return known && !known->IsPrivate();
}

}  // namespace Vornholt::Game::Core
