#pragma once

#include "game/client/objects/client_skills.h"

namespace Vornholt::Game::Core {
struct SkillTaskSpecification;
}

namespace Vornholt::Game::Client {

/// A skill whose graphs run on the client: one step of a tutorial. The server says when the next one takes its place.
/// Tasks of the old one that still wait are not cancelled.
class InteractionScript final : public IClientSkillManager, public std::enable_shared_from_this<InteractionScript> {
public:
    InteractionScript(const std::shared_ptr<ClientMapObject>& owner,
                      const Core::InteractionScriptSpecification& specification)
        : IClientSkillManager(owner), specification_(specification) {}

    const Core::InteractionScriptSpecification& Specification() const override { return specification_; }

    void OnStart();
    void OnTerminate();

private:
    void Run(const Core::SkillTaskSpecification* graph);

    const Core::InteractionScriptSpecification& specification_;
};

}  // namespace Vornholt::Game::Client
