#pragma once

#include "game/server/skills/server_user_triggered_skill.h"

// Supplies and researches are consumable skills, too. Recall and accessories are plain user-triggered skills to their
// users: only their records tell them apart.
namespace Vornholt::Game::Server {

/// Can be used as often as it has stacks. Without any it stays `Ready`, but does not start.
class ConsumableSkill : public ServerUserTriggeredSkill {
public:
    ConsumableSkill(const Core::ConsumableSkillSpecification& specification,
                    const std::shared_ptr<ServerMapObject>& source);

    const Core::ConsumableSkillSpecification& Specification() const override { return specification_; }
    std::shared_ptr<UnitSkillState> StateMessage() override;

    float StacksLeft() const { return stacksLeft_; }
    void SetStacksLeft(float stacks);
    /// With the whole stacks that are left.
    Engine::Event<ConsumableSkill&, int32_t> OnStacksLeftChanged;

protected:
    void StartActivationTask(const SkillTarget& target) override;

private:
    const Core::ConsumableSkillSpecification& specification_;
    float stacksLeft_;
};

}  // namespace Vornholt::Game::Server
