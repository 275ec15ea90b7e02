#include "game/core/script/behavior_tree_node.h"
#include "game/server/skills/server_script.h"

// A decision that is made anew in every tick; its leaves run ordinary graphs.
//
// An action may end the tree while it is being ticked. So a parent holds a child while it ticks it, and looks at its
// list afterwards, which `Reset` has emptied by then.
namespace Vornholt::Game::Server {

namespace {

using Core::Skills::BehaviorTree::BehaviorTreeNodeSpecification;
using Engine::Register;
using Engine::Registered;
using Node = Core::Skills::BehaviorTree::IBehaviorTreeNode;
using NodeResult = Core::Skills::BehaviorTree::BehaviorTreeNodeResult;
using ContextPtr = std::shared_ptr<Core::SkillTaskContext>;

// ---- Leaves ----

/// Runs its graph and then answers by `Result`; without a graph it is a condition, which answers at once.
struct ActionNodeSpecification final : BehaviorTreeNodeSpecification {
    Variable<bool> Result;  // true when left out
    Ref<const Core::SkillTaskSpecification> Task;

    std::shared_ptr<Node> CreateNode(Node* parent, ContextPtr context) const override;

    static void Fields(auto&& f) {
        using Self = ActionNodeSpecification;
        f(Extends<Self, BehaviorTreeNodeSpecification>);
        f(Member<&Self::Result>);
        f(Member<&Self::Task>);
    }
};
static_assert(Registered<ActionNodeSpecification>);

class ActionNode final : public Node {
public:
    ActionNode(const ActionNodeSpecification& specification, Node* parent, const ContextPtr& context)
        : Node(parent, context), specification_(specification), conditionScope_(nullptr, context) {}
    ~ActionNode() override { ActionNode::Reset(); }

    NodeResult Tick() override {
        if (!specification_.Task) return Outcome(conditionScope_);
        if (!task_) {
            const auto task = task_ = specification_.Task->CreateSkillTask({nullptr, Context()});
            task->OnFinished = [this](SkillTask&) { isFinished_ = true; };
            task->Start();
            return NodeResult::Running;
        }
        if (!std::exchange(isFinished_, false)) return NodeResult::Running;
        const auto task = std::exchange(task_, nullptr);
        return task->HasFailed() ? NodeResult::Failure : Outcome(*task);
    }

    /// A graph that is under way runs on.
    void Reset() override {
        if (const auto task = std::exchange(task_, nullptr)) task->OnFinished = nullptr;
        isFinished_ = false;
    }

private:
    NodeResult Outcome(Core::ScriptTask& scope) const {
        return scope.GetVariableValue(specification_.Result, true) ? NodeResult::Success : NodeResult::Failure;
    }

    const ActionNodeSpecification& specification_;
    Core::ScriptTask conditionScope_;  // like a graph, a condition does not see the variables of the nodes above
    std::shared_ptr<SkillTask> task_;
    bool isFinished_ = false;
};

std::shared_ptr<Node> ActionNodeSpecification::CreateNode(Node* parent, ContextPtr context) const {
    return std::make_shared<ActionNode>(*this, parent, context);
}

// ---- Branches ----

using NodeRecords = std::vector<Ref<const BehaviorTreeNodeSpecification>>;

class CompositionNode : public Node {
public:
    CompositionNode(NodeRecords records, Node* parent, ContextPtr context)
        : Node(parent, std::move(context)), records_(std::move(records)) {}

    void Init() override {
        for (const auto& record : records_) {
            if (record) children_.emplace_back(record->CreateNode(this, Context()))->Init();
        }
    }

    void Reset() final {
        for (const auto& child : std::exchange(children_, {})) child->Reset();
    }

protected:
    size_t ChildCount() const { return children_.size(); }
    NodeResult TickChild(size_t index) { return std::shared_ptr(children_[index])->Tick(); }

private:
    const NodeRecords records_;
    std::vector<std::shared_ptr<Node>> children_;
};

/// One child after the other, over as many ticks as they need, until one fails.
class SequenceNode final : public CompositionNode {
    using CompositionNode::CompositionNode;

    NodeResult Tick() override {
        NodeResult result = NodeResult::Success;
        while (current_ < ChildCount() && (result = TickChild(current_)) == NodeResult::Success) ++current_;
        if (result != NodeResult::Running) current_ = 0;
        return result;
    }

    size_t current_ = 0;
};

/// The first child that does not fail. It remembers nothing, and stops no child that was running.
class SelectorNode : public CompositionNode {
public:
    using CompositionNode::CompositionNode;

    NodeResult Tick() final {
        for (size_t i = 0; i < ChildCount(); ++i) {
            if (const NodeResult result = TickChild(i); result != NodeResult::Failure) return result;
        }
        return NodeResult::Failure;
    }
};

/// All children in every tick. It runs while one runs; one success is enough.
class ParallelNode final : public CompositionNode {
    using CompositionNode::CompositionNode;

    NodeResult Tick() override {
        static_assert(NodeResult::Failure < NodeResult::Success && NodeResult::Success < NodeResult::Running);
        NodeResult result = ChildCount() == 0 ? NodeResult::Success : NodeResult::Failure;
        for (size_t i = 0; i < ChildCount(); ++i) result = std::max(result, TickChild(i));
        return result;
    }
};

template <class T>
struct CompositionNodeSpecification final : BehaviorTreeNodeSpecification {
    NodeRecords Children;  // empty entries are skipped

    std::shared_ptr<Node> CreateNode(Node* parent, ContextPtr context) const override {
        return std::make_shared<T>(Children, parent, std::move(context));
    }

    static void Fields(auto&& f) {
        f(Extends<CompositionNodeSpecification, BehaviorTreeNodeSpecification>);
        f(Member<&CompositionNodeSpecification::Children>);
    }
};
const Register<CompositionNodeSpecification<SequenceNode>> sequence("SequenceNodeSpecification");
const Register<CompositionNodeSpecification<SelectorNode>> selector("SelectorNodeSpecification");
const Register<CompositionNodeSpecification<ParallelNode>> parallel("ParallelNodeSpecification");

// ---- The root, and the task that ticks it ----

/// Copies an object into a variable of the tree, and then answers as its child does.
struct BehaviorTreeStartTaskSpecification final : BehaviorTreeNodeSpecification {
    MapObjectVariable InputObject, OutputObject;
    Ref<const BehaviorTreeNodeSpecification> Child;

    std::shared_ptr<Node> CreateNode(Node* parent, ContextPtr context) const override;

    static void Fields(auto&& f) {
        using Self = BehaviorTreeStartTaskSpecification;
        f(Extends<Self, BehaviorTreeNodeSpecification>);
        f(Member<&Self::InputObject>);
        f(Member<&Self::OutputObject>);
        f(Member<&Self::Child>);
    }
};
static_assert(Registered<BehaviorTreeStartTaskSpecification>);

class BehaviorTreeStartTask final : public SelectorNode {
public:
    BehaviorTreeStartTask(const BehaviorTreeStartTaskSpecification& specification, Node* parent, ContextPtr context)
        : SelectorNode({specification.Child}, parent, std::move(context)), specification_(specification) {}

    void Init() override {
        SetVariableValue(specification_.OutputObject, ReadObject(*this, specification_.InputObject));
        SelectorNode::Init();
    }

private:
    const BehaviorTreeStartTaskSpecification& specification_;
};

std::shared_ptr<Node> BehaviorTreeStartTaskSpecification::CreateNode(Node* parent, ContextPtr context) const {
    return std::make_shared<BehaviorTreeStartTask>(*this, parent, std::move(context));
}

/// Ticks the tree, whatever it answers, until it is interrupted. The tree has local variables of its own.
struct SkillStartBehaviorTreeTaskSpecification final : InterruptableTaskSpecification {
    MapObjectVariable MapObject;  // has no effect
    Ref<const BehaviorTreeStartTaskSpecification> BehaviorTreeStart;

    std::shared_ptr<SkillTask> CreateSkillTask(TaskPlace place) const override;

    static void Fields(auto&& f) {
        using Self = SkillStartBehaviorTreeTaskSpecification;
        f(Extends<Self, InterruptableTaskSpecification>);
        f(Member<&Self::MapObject>);
        f(Member<&Self::BehaviorTreeStart>);
    }
};
static_assert(Registered<SkillStartBehaviorTreeTaskSpecification>);

class SkillStartBehaviorTreeTask final : public TaskOf<SkillStartBehaviorTreeTaskSpecification> {
    using TaskOf::TaskOf;

    void OnStart() override {
        root_ = specification.BehaviorTreeStart->CreateNode(
            nullptr,
            std::make_shared<Core::SkillTaskContext>(specification.AssetName, Context()->SkillExecutionContext()));
        root_->Init();
        StartTicks();
    }

    void OnTick() override { root_->Tick(); }
    bool SurvivesFailedTick() const override { return true; }
    void OnInterruptEvent(const SkillEventArgs&) override { CompleteTask(); }

    void OnCompleted() override {
        if (root_) root_->Reset();
    }

    std::shared_ptr<Node> root_;
};

std::shared_ptr<SkillTask> SkillStartBehaviorTreeTaskSpecification::CreateSkillTask(TaskPlace place) const {
    return std::make_shared<SkillStartBehaviorTreeTask>(*this, std::move(place));
}

}  // namespace

}  // namespace Vornholt::Game::Server
