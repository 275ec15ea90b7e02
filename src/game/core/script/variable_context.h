#pragma once

#include "engine/core/enum.h"

namespace Vornholt::Game::Core {

class VariableStorage;

/// Whose variable it is.
///
/// - Task: of the nearest task up the chain that has it, else of the one that asks
/// - SkillExecution: of all that one start of a skill sets going
/// - Skill: of the skill on its owner
/// - MapObject: of the skill's owner
/// - Local: of one graph, or of one firing of an event
/// - Custom: of whatever another variable holds
ENUM(VariableContext, int32_t, Task, SkillExecution, Skill, MapObject, Local, Custom);

/// Owns variables of scripts: map objects, skills, executions, task contexts.
struct IVariableContext {
    virtual ~IVariableContext() = default;
    /// Made at the first call, the same one afterwards.
    virtual VariableStorage& Variables() = 0;
    /// True when the storage exists and holds something; never makes it.
    virtual bool HasVariables() const = 0;
};

}  // namespace Vornholt::Game::Core
