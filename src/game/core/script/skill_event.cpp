/*
 * Makes an event as the value of its variable, private in the three narrow scopes, and fires it:
 * the event's own graph runs up to its first wait, then the listeners are told.
 */
#include "game/core/script/skill_event.h"

#include "engine/core/field_table.h"
#include "game/core/script/skill_task.h"

namespace Vornholt::Game::Core {

namespace {
const Engine::Register<SkillEventSpecification> skillEvent;
}

void SkillEvent::FireSkillEvent(const SkillEventArgs& args) {
    if (const SkillTaskSpecification* task = specification_.Task.Get()) {
        // The graph works on a fork, while listeners get `args.Context` itself.
        task->CreateSkillTask({args.Sender, args.Context->Fork()})->Start();
    }
    OnSkillEvent.Raise(args);
}

SkillEventSpecification::Container SkillEventSpecification::CreateContainer(const Asker&, VariableContext scope) const {
    const bool isPrivate =
        scope == VariableContext::Task || scope == VariableContext::SkillExecution || scope == VariableContext::Local;
    return std::make_shared<GenericVariableContainer<Value>>(std::make_shared<SkillEvent>(*this, isPrivate));
}

}  // namespace Vornholt::Game::Core
