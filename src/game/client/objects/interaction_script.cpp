/*
 * Runs the start graph and the terminate graph of a client-side script. Run wraps the script in a
 * new execution context and task context, then starts the task that the graph creates. The entry
 * tasks registered here reach the script's owner through that context and store it in a variable,
 * so that later tasks need not look for it.
 */
#include "game/client/objects/interaction_script.h"

#include "engine/core/field_table.h"
#include "engine/core/require.h"
#include "game/client/client_map_service.h"
#include "game/client/objects/client_map_object.h"
#include "game/core/script/i_skill_manager.h"
#include "game/core/script/skill_task.h"

namespace Vornholt::Game::Client {

using Core::Variable;

namespace {

/// Begins a graph of a script, and hands an object to the tasks that follow: the script's owner, unless it is given
/// another.
template <class Base>
struct EntryTaskSpecification final : Base {
    Variable<ClientMapObject> InputMapObject, OutputMapObject;

    int32_t Perform(Core::SkillTask& task) const override {
        // The owner has to be a ClientMapObject: the cast to a reference throws std::bad_cast for
        // any other type.
        auto& owner = dynamic_cast<ClientMapObject&>(Engine::Require(task.Context()->SkillTaskManager()->Owner()));
        task.SetVariableValue(OutputMapObject, task.GetVariableValue(InputMapObject, Shared(owner)));
        return 0;
    }

    static void Fields(auto&& f) {
        f(Engine::Extends<EntryTaskSpecification, Base>);
        f(Member<&EntryTaskSpecification::InputMapObject>);
        f(Member<&EntryTaskSpecification::OutputMapObject>);
    }
};

const Engine::Register<EntryTaskSpecification<Core::BaseAttachTaskSpecification>> start(
    "InteractionScriptStartTaskSpecification");
const Engine::Register<EntryTaskSpecification<Core::BaseDetachTaskSpecification>> terminate(
    "InteractionScriptTerminateTaskSpecification");

// The script keeps a reference to the record, not a copy, so the record must outlive it.
const Core::ClientSkillManagers::Entry<Core::InteractionScriptSpecification> script =
    [](const auto& record, const auto& owner) { return std::make_shared<InteractionScript>(owner, record); };

}  // namespace

void InteractionScript::OnStart() { Run(specification_.StartTask.Get()); }

void InteractionScript::OnTerminate() { Run(specification_.TerminateTask.Get()); }

void InteractionScript::Run(const Core::SkillTaskSpecification* graph) {
    // Either graph may be absent; then that step does nothing.
    if (!graph) return;
    // shared_from_this needs a shared_ptr that already owns the script, as the entry above
    // provides. In the constructor it would throw.
    auto execution =
        std::make_shared<Core::SkillExecutionContext>(Engine::Require(source_.lock()).MapService(), shared_from_this());
    graph->CreateSkillTask({nullptr, std::make_shared<Core::SkillTaskContext>(specification_.Id, std::move(execution))})
        ->Start();
}

}  // namespace Vornholt::Game::Client
