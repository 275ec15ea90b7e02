/*
 * Holds the defaults by which a record makes its task, performs it and picks what follows.
 */
#include "game/core/script/task_specification.h"

#include "engine/core/field_table.h"
#include "game/core/script/skill_task.h"

namespace Vornholt::Game::Core {

std::shared_ptr<SkillTask> SkillTaskSpecification::CreateSkillTask(TaskPlace place) const {
    return std::make_shared<SkillTask>(*this, std::move(place));
}

int32_t SkillTaskSpecification::Perform(SkillTask& task) const {
    throw std::logic_error(task.ClassName() + " does nothing");
}

const SkillTaskSpecification* AbstractConditionalTaskSpecification::Next(int32_t result) const {
    // With only TrueTask set, a result of 0 picks the empty FalseTask, not NextTask.
    if (!TrueTask && !FalseTask) return NextTask.Get();
    return (result ? TrueTask : FalseTask).Get();
}

}  // namespace Vornholt::Game::Core
