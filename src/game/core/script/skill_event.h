#pragma once

#include "engine/core/event.h"
#include "game/core/script/task_specification.h"

namespace Vornholt::Game::Core {

struct SkillEventSpecification;

struct SkillEventArgs {
    std::shared_ptr<SkillTask> Sender;
    std::shared_ptr<SkillTaskContext> Context;
};

/// Through events the graphs of a skill talk to each other. An event is the value of a variable, so the variable's
/// scope decides who shares it.
class SkillEvent {
public:
    /// It is private when only what one start of a skill sets going can reach it.
    explicit SkillEvent(const SkillEventSpecification& specification, bool isPrivate = false)
        : specification_(specification), isPrivate_(isPrivate) {}
    virtual ~SkillEvent() = default;

    /// First runs the event's own graph, below the sender and with new local variables, then the listeners.
    void FireSkillEvent(const SkillEventArgs& args);
    Engine::Event<const SkillEventArgs&> OnSkillEvent;

    bool IsPrivate() const { return isPrivate_; }

private:
    const SkillEventSpecification& specification_;
    const bool isPrivate_;
};

using ISkillEvent = SkillEvent;

/// A variable that holds an event from the beginning.
struct SkillEventSpecification : GenericVariableSpecification<SkillEvent> {
    /// The graph that every firing starts.
    Ref<const SkillTaskSpecification> Task;

    static void Fields(auto&& f) {
        f(Extends<SkillEventSpecification, GenericVariableSpecification<SkillEvent>>);
        f("Task", &SkillEventSpecification::Task);
    }

protected:
    Container CreateContainer(const Asker& asker, VariableContext scope) const override;
};

}  // namespace Vornholt::Game::Core
