/*
 * Runs the graphs of a skill at attachment and detachment, and builds the root task for derived
 * skills that start graphs of their own. Each run is created, given its inputs and then started,
 * in that order. `CreateRoot` calls `shared_from_this`, so the skill must already be owned by a
 * `shared_ptr` and cannot start a graph from its constructor.
 */
#include "game/server/skills/server_event_triggered_skill.h"

#include "game/server/i_server_map_service.h"
#include "game/server/objects/server_map_object.h"
#include "game/server/skills/start_tasks.h"

namespace Vornholt::Game::Server {

namespace {
const SkillManagerEntry<ServerEventTriggeredSkill, Core::EventTriggeredSkillSpecification> eventTriggeredSkillEntry;
}

// The service is chosen once, since the weakly held source may be gone later. A skill without a
// source takes the current one.
ServerEventTriggeredSkill::ServerEventTriggeredSkill(const Core::EventTriggeredSkillSpecification& specification,
                                                     const std::shared_ptr<ServerMapObject>& source)
    : mapService_(source ? source->MapService() : IServerMapService::Current()),
      specification_(specification),
      source_(source) {}

Core::IMapObject* ServerEventTriggeredSkill::Owner() const { return Source().get(); }

void ServerEventTriggeredSkill::OnAttach(ServerMapObject& actor) {
    RunAttachmentGraph(specification_.AttachTask.Get(), &actor);
}

void ServerEventTriggeredSkill::AttachToMatch() { RunAttachmentGraph(specification_.AttachTask.Get(), nullptr); }

void ServerEventTriggeredSkill::OnDetach(ServerMapObject& actor) {
    RunAttachmentGraph(specification_.DetachTask.Get(), &actor);
}

void ServerEventTriggeredSkill::RunAttachmentGraph(const Core::SkillTaskSpecification* graph, ServerMapObject* actor) {
    // Both graphs are optional. Once the scripts have ended, a detachment starts nothing.
    if (!graph || mapService_.Scripts.HasEnded()) return;
    const auto root = CreateRoot(graph);
    // The actor is the source and the owner the target: for a modifier, the caster acts on the
    // bearer. The level is read now, so `SetLevel` has to come before `OnAttach`.
    SetDefaultInputs(
        *root, {.SourceUnit = actor ? actor->Shared() : nullptr, .Target = {.TargetUnit = Source()}, .Level = level_});
    root->Start();
}

std::shared_ptr<Core::SkillTask> ServerEventTriggeredSkill::CreateRoot(const Core::SkillTaskSpecification* graph) {
    // Attachment graphs are checked before they get here, so this concerns derived skills.
    if (!graph) throw std::logic_error("the skill " + specification_.Id + " has no graph to run");
    auto execution = std::make_shared<Core::SkillExecutionContext>(mapService_, shared_from_this());
    return graph->CreateSkillTask(
        {nullptr, std::make_shared<Core::SkillTaskContext>(specification_.Id, std::move(execution))});
}

}  // namespace Vornholt::Game::Server
