#pragma once

#include "game/core/script/skill_task.h"
#include "game/server/skills/skill_target.h"
#include "net/common/combat.h"

namespace Vornholt::Game::Server {

/// What a skill manager tells the graph that it starts. Each kind of start task writes some of it into variables.
struct GraphInputs {
    std::shared_ptr<ServerMapObject> SourceUnit{};
    Common::TargetingSystem SourceTargetingSystem = Common::TargetingSystem::None;
    /// For attach and detach graphs, `TargetUnit` is the object that carries the skill.
    SkillTarget Target{};
    std::shared_ptr<Core::SkillEvent> InterruptEvent{};
    int32_t Level = 1;
    float Range = 0, ImpactRadius = 0, Cost = 0;
};

/// Call it before the start. Does nothing for a root that is none of the server's start tasks.
void SetDefaultInputs(Core::SkillTask& root, GraphInputs inputs);
/// Fires the event that the root of an activation graph has put into its `OutputInterruptionEvent`.
void FireUserInterrupt(Core::SkillTask& root);

}  // namespace Vornholt::Game::Server
