/*
 * Keeps the tasks of one skill start alive while they wait, and lets them go at the end of the
 * match or once none can be woken.
 */
#include "game/core/script/skill_task_context.h"

#include <algorithm>
#include <utility>

#include "game/core/map_service.h"
#include "game/core/script/skill_task.h"

namespace Vornholt::Game::Core {

SkillExecutionContext::SkillExecutionContext(IMapService& mapService, std::shared_ptr<ISkillManager> skillTaskManager)
    : mapService_(mapService), skillTaskManager_(std::move(skillTaskManager)), ended_(mapService.Scripts.HasEnded()) {
    Join(mapService.Scripts);
}

void SkillExecutionContext::Clear() {
    ended_ = true;
    // The last of them may take this object along.
    const auto skill = std::exchange(skillTaskManager_, nullptr);
    const auto waiting = std::exchange(waiting_, {});
    const auto completed = std::exchange(justCompleted_, {});
}

void SkillExecutionContext::DropUnreachable() {
    if (running_ > 0) return;
    // One task that can be woken keeps all the others, since its chain may fire the event they
    // wait for.
    if (std::ranges::any_of(waiting_, [](const auto& task) { return task->CanBeWoken(); })) return;
    const auto gone = std::exchange(waiting_, {});
}

}  // namespace Vornholt::Game::Core
