#pragma once

#include <memory>
#include <string_view>

#include "engine/core/asset.h"
#include "engine/core/fields.h"
#include "game/core/engine_names.h"
#include "game/core/script/variable_specification.h"

// A skill is a graph of these records. Each of them becomes a task when its turn comes.
namespace Vornholt::Game::Core {

class SkillTask;
struct SkillEventArgs;
template <class Args>
class GenericSkillEvent;
using SkillEvent = GenericSkillEvent<SkillEventArgs>;

/// Where in a running graph a task is made. The first one has no parent.
struct TaskPlace {
    std::shared_ptr<SkillTask> ParentTask;
    std::shared_ptr<SkillTaskContext> Context;
};

struct SkillTaskSpecification : Asset {
    /// Not started yet.
    virtual std::shared_ptr<SkillTask> CreateSkillTask(TaskPlace place) const;

    /// All that a task without a class of its own does: it completes with the result.
    virtual int32_t Perform(SkillTask& task) const;
    /// What follows a task that has completed with this result; none at the end of the graph.
    virtual const SkillTaskSpecification* Next(int32_t /*result*/) const { return nullptr; }
    /// What logs call the tasks of this record.
    virtual std::string_view TaskName() const { return {}; }

    static void Fields(auto&&) {}
};

/// One after the other.
struct AbstractNextTaskSpecification : SkillTaskSpecification {
    Ref<const SkillTaskSpecification> NextTask;

    const SkillTaskSpecification* Next(int32_t) const override { return NextTask.Get(); }
    std::string_view TaskName() const override { return AssetName; }

    static void Fields(auto&& f) { f(Member<&AbstractNextTaskSpecification::NextTask>, Engine::LinksList); }
};

/// Two branches. Where neither is set the next task follows, whatever the result.
struct AbstractConditionalTaskSpecification : AbstractNextTaskSpecification {
    Ref<const SkillTaskSpecification> TrueTask, FalseTask;

    const SkillTaskSpecification* Next(int32_t result) const override;
    std::string_view TaskName() const override { return {}; }

    static void Fields(auto&& f) {
        f(Extends<AbstractConditionalTaskSpecification, AbstractNextTaskSpecification>);
        f(Member<&AbstractConditionalTaskSpecification::TrueTask>);
        f(Member<&AbstractConditionalTaskSpecification::FalseTask>);
    }
};

/// An event can cut its tasks short: see `InterruptableSkillTask`.
struct InterruptableTaskSpecification : AbstractNextTaskSpecification {
    Variable<SkillEvent> InterruptEvent;

    static void Fields(auto&& f) {
        f(Extends<InterruptableTaskSpecification, AbstractNextTaskSpecification>);
        f(Member<&InterruptableTaskSpecification::InterruptEvent>);
    }
};

// ---- For tasks that are done as soon as they start: a record with a function, no class ----
//
//     /// Gives the target a stack of the modifier.
//     struct SkillAddModifierTaskSpecification final : InstantTaskSpecification {
//         Variable<ServerMapObject> TargetMapObject;
//         …
//         void Run(SkillTask& task) const override;
//         static void Fields(auto&& f) { f(Extends<SkillAddModifierTaskSpecification, InstantTaskSpecification>); … }
//     };

struct InstantTaskSpecification : AbstractNextTaskSpecification {
    virtual void Run(SkillTask& task) const = 0;

    int32_t Perform(SkillTask& task) const final { return Run(task), 0; }
    static void Fields(auto&& f) { f(Extends<InstantTaskSpecification, AbstractNextTaskSpecification>); }
};

struct ConditionalTaskSpecification : AbstractConditionalTaskSpecification {
    virtual bool Test(SkillTask& task) const = 0;

    int32_t Perform(SkillTask& task) const final { return Test(task); }
    static void Fields(auto&& f) { f(Extends<ConditionalTaskSpecification, AbstractConditionalTaskSpecification>); }
};

// ---- The beginnings of a skill's graphs ----

struct BaseActivationTaskSpecification : AbstractNextTaskSpecification {
    static void Fields(auto&& f) { f(Extends<BaseActivationTaskSpecification, AbstractNextTaskSpecification>); }
};
struct BaseAttachTaskSpecification : AbstractNextTaskSpecification {
    static void Fields(auto&& f) { f(Extends<BaseAttachTaskSpecification, AbstractNextTaskSpecification>); }
};
struct BaseDetachTaskSpecification : AbstractNextTaskSpecification {
    static void Fields(auto&& f) { f(Extends<BaseDetachTaskSpecification, AbstractNextTaskSpecification>); }
};
struct BaseAutoAttackTaskSpecification : AbstractNextTaskSpecification {
    static void Fields(auto&& f) { f(Extends<BaseAutoAttackTaskSpecification, AbstractNextTaskSpecification>); }
};

}  // namespace Vornholt::Game::Core
