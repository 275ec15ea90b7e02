/*
 * Ties a task to its parent and context, takes long parent chains apart without recursion, and
 * makes the task's own variable storage when it is first asked for.
 */
#include "game/core/script/script_task.h"

#include "engine/core/type.h"
#include "game/core/script/skill_task_context.h"

namespace Vornholt::Game::Core {

ScriptTask::ScriptTask(std::shared_ptr<ScriptTask> parentTask, std::shared_ptr<SkillTaskContext> context)
    : parentTask_(std::move(parentTask)), context_(std::move(context)) {}

// The loop stops at the first ancestor that somebody else holds too, as its `use_count` is above
// 1, or at the top, where it is 0.
ScriptTask::~ScriptTask() {
    // One after the other: a long chain would not fit on the stack.
    for (auto above = std::move(parentTask_); above.use_count() == 1;) above = std::move(above->parentTask_);
}

std::string ScriptTask::ClassName() const { return Engine::FullName(typeid(*this)); }

IMapService& ScriptTask::MapService() const { return context_->MapService(); }

VariableStorage& ScriptTask::Variables() {
    if (!variables_) variables_ = std::make_unique<VariableStorage>();
    return *variables_;
}

void ScriptTask::FailWithout(const std::type_info& valueType) const {
    throw std::logic_error("The specified Variable of type " + Engine::FullName(valueType) +
                           " does not exist in this task of type " + ClassName());
}

}  // namespace Vornholt::Game::Core
