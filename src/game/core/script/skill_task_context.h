#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/core/script/variable_context.h"
#include "game/core/script/variable_storage.h"

namespace Vornholt::Game::Core {

class SkillTask;
struct IMapService;
struct ISkillManager;

/// One start of a skill: the variables that all it sets going have in common, and its tasks that wait.
///
/// A task that waits belongs to this alone; events and ticks know it weakly. It goes when it completes, when nothing
/// from outside can wake any task of this start again, or with the match.
class SkillExecutionContext final : public IVariableContext, public MatchScripts::Member {
public:
    /// Without a skill for graphs that none of them runs.
    SkillExecutionContext(IMapService& mapService, std::shared_ptr<ISkillManager> skillTaskManager);

    IMapService& MapService() const { return mapService_; }
    const std::shared_ptr<ISkillManager>& SkillTaskManager() const { return skillTaskManager_; }

    VariableStorage& Variables() override { return variables_; }
    bool HasVariables() const override { return !variables_.Empty(); }

private:
    friend class SkillTask;
    void Clear() override;
    /// Lets those go that nobody can wake.
    void DropUnreachable();

    IMapService& mapService_;
    std::shared_ptr<ISkillManager> skillTaskManager_;
    VariableStorage variables_;
    std::vector<std::shared_ptr<SkillTask>> waiting_;
    std::vector<std::shared_ptr<SkillTask>> justCompleted_;  // until the next tick: their callers may still run
    int running_ = 0;                                        // chains of its tasks that are on the stack
    bool ended_;                                             // with its match
};

/// What the tasks of one graph have in common. It remembers the variables of the scope `Local`.
class SkillTaskContext final : public IVariableContext {
public:
    /// The name is for logs: that of the skill.
    SkillTaskContext(std::string name, std::shared_ptr<SkillExecutionContext> execution)
        : name_(std::move(name)), execution_(std::move(execution)) {}
    /// For a graph that a task of this one starts: only the local variables are new.
    std::shared_ptr<SkillTaskContext> Fork() const { return std::make_shared<SkillTaskContext>(name_, execution_); }

    const std::string& Name() const { return name_; }
    const std::shared_ptr<Core::SkillExecutionContext>& SkillExecutionContext() const { return execution_; }
    IMapService& MapService() const { return execution_->MapService(); }
    const std::shared_ptr<ISkillManager>& SkillTaskManager() const { return execution_->SkillTaskManager(); }

    VariableStorage& Variables() override { return variables_; }
    bool HasVariables() const override { return !variables_.Empty(); }

private:
    const std::string name_;
    const std::shared_ptr<Core::SkillExecutionContext> execution_;
    VariableStorage variables_;
};

}  // namespace Vornholt::Game::Core
