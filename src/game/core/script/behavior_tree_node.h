#pragma once

#include "engine/core/enum.h"
#include "game/core/script/script_task.h"

// Behaviour trees run in the place of a skill's graph. The kinds of nodes belong to the server.
namespace Vornholt::Game::Core::Skills::BehaviorTree {

ENUM(BehaviorTreeNodeResult, int32_t, Failure, Success, Running);

/// Sees variables as a task does: its own, those of the nodes above it, and those of its context. Unlike a task it
/// belongs to the node above it, which it does not keep alive.
class IBehaviorTreeNode : public ScriptTask {
public:
    /// The root has no parent.
    IBehaviorTreeNode(IBehaviorTreeNode* parent, std::shared_ptr<SkillTaskContext> context)
        : ScriptTask({std::shared_ptr<void>(), parent}, std::move(context)) {}

    /// Once, before the first tick: builds what is below.
    virtual void Init() {}
    virtual BehaviorTreeNodeResult Tick() = 0;
    /// Once, at the end.
    virtual void Reset() {}
};

struct BehaviorTreeNodeSpecification : Asset {
    virtual std::shared_ptr<IBehaviorTreeNode> CreateNode(IBehaviorTreeNode* parent,
                                                          std::shared_ptr<SkillTaskContext> context) const = 0;

    static void Fields(auto&&) {}
};

}  // namespace Vornholt::Game::Core::Skills::BehaviorTree
