#pragma once

#include "engine/core/event.h"
#include "game/core/script/skill_task.h"

namespace Vornholt::Game::Core {

template <class Args>
struct GenericSkillEventSpecification;

/// What every event carries. An event that carries more has arguments derived from it.
struct SkillEventArgs {
    std::shared_ptr<SkillTask> Sender;
    std::shared_ptr<SkillTaskContext> Context;
};

/// Through events the graphs of a skill talk to each other. An event is the value of a variable, so the variable's
/// scope decides who shares it.
template <class Args>
class GenericSkillEvent {
public:
    /// It is private when only what one start of a skill sets going can reach it.
    explicit GenericSkillEvent(const GenericSkillEventSpecification<Args>& specification, bool isPrivate = false)
        : specification_(specification), isPrivate_(isPrivate) {}
    virtual ~GenericSkillEvent() = default;  // with it, variables hold events by pointer

    /// First runs the event's own graph, below the sender and with new local variables, then the listeners.
    void FireSkillEvent(const Args& args) {
        if (const SkillTaskSpecification* graph = specification_.Task.Get()) {
            const std::shared_ptr<SkillTask> task = graph->CreateSkillTask({args.Sender, args.Context->Fork()});
            specification_.SetParameters(*task, args);
            task->Start();
        }
        OnSkillEvent.Raise(args);
    }
    Engine::Event<const Args&> OnSkillEvent;

    bool IsPrivate() const { return isPrivate_; }

private:
    const GenericSkillEventSpecification<Args>& specification_;
    const bool isPrivate_;
};

/// A variable that holds an event from the beginning.
template <class Args>
struct GenericSkillEventSpecification : GenericVariableSpecification<GenericSkillEvent<Args>> {
    using Base = GenericVariableSpecification<GenericSkillEvent<Args>>;

    /// The graph that every firing starts.
    Ref<const SkillTaskSpecification> Task;

    /// Hands what the event carries to the first task of its graph.
    virtual void SetParameters(SkillTask&, const Args&) const {}

    static void Fields(auto&& f) {
        f(Extends<GenericSkillEventSpecification, Base>);
        f(Member<&GenericSkillEventSpecification::Task>);
    }

protected:
    VariableSpecification::Container CreateContainer(const Asker&, VariableContext scope) const override {
        const bool isPrivate = scope == VariableContext::Task || scope == VariableContext::SkillExecution ||
                               scope == VariableContext::Local;
        return std::make_shared<GenericVariableContainer<typename Base::Value>>(
            std::make_shared<GenericSkillEvent<Args>>(*this, isPrivate));
    }
};

using SkillEventSpecification = GenericSkillEventSpecification<SkillEventArgs>;

}  // namespace Vornholt::Game::Core
