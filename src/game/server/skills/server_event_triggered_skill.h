#pragma once

#include "game/core/script/variable_storage.h"
#include "game/core/skill/skill_specification.h"
#include "game/server/skills/i_server_skill_manager.h"

namespace Vornholt::Game::Core {
class SkillTask;
struct SkillTaskSpecification;
}  // namespace Vornholt::Game::Core

namespace Vornholt::Game::Server {

struct IServerMapService;

/// Runs one graph when it is attached and another when it is detached: the skills of modifiers, bases and game modes.
class ServerEventTriggeredSkill : public IServerSkillManager {
public:
    ServerEventTriggeredSkill(const Core::EventTriggeredSkillSpecification& specification,
                              const std::shared_ptr<ServerMapObject>& source);

    const Core::EventTriggeredSkillSpecification& Specification() const override { return specification_; }
    /// None once the object is gone: a graph may outlive it.
    Core::IMapObject* Owner() const override;
    Core::VariableStorage& Variables() override { return variables_; }
    bool HasVariables() const override { return !variables_.Empty(); }

    int32_t Level() const override { return level_; }
    void SetLevel(int32_t level) override { level_ = level; }
    void OnAttach(ServerMapObject& actor) override;
    void OnDetach(ServerMapObject& actor) override;
    /// In place of `OnAttach` for the skill of a game mode, which has neither owner nor actor.
    void AttachToMatch();

protected:
    std::shared_ptr<ServerMapObject> Source() const { return source_.lock(); }
    /// The first task of a new run of the graph, not started yet. Fails without a graph.
    std::shared_ptr<Core::SkillTask> CreateRoot(const Core::SkillTaskSpecification* graph);

    IServerMapService& mapService_;

private:
    void RunAttachmentGraph(const Core::SkillTaskSpecification* graph, ServerMapObject* actor);

    const Core::EventTriggeredSkillSpecification& specification_;
    const std::weak_ptr<ServerMapObject> source_;
    Core::VariableStorage variables_;
    int32_t level_ = 0;
};

/// Makes T the manager of the skills of a record class. One line in T's source file.
template <class T, class Specification>
struct SkillManagerEntry {
    Core::ServerSkillManagers::Entry<Specification> Entry = [](const auto& specification, const auto& source) {
        return std::make_shared<T>(specification, source);
    };
};

}  // namespace Vornholt::Game::Server
