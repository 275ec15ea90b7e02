#pragma once

#include <cstdint>
#include <memory>

#include "engine/core/event.h"
#include "game/server/objects/server_map_object.h"

namespace Vornholt::Game::Core {
struct SkillSpecification;
}

namespace Vornholt::Game::Server {

class ServerUserTriggeredSkill;

/// The place of one skill that a player triggers. A consumable skill leaves its slot with its last stack.
class UnitSkillSlot {
public:
    using SkillPtr = std::shared_ptr<ServerUserTriggeredSkill>;

    explicit UnitSkillSlot(ServerUnit& unit) : unit_(unit) {}

    /// With the new skill, or none.
    Engine::Event<UnitSkillSlot&, ServerUserTriggeredSkill*> OnSkillChanged;

    /// None for an empty slot.
    const SkillPtr& Skill() const { return skill_; }
    /// Neither detaches the old skill nor attaches the new one.
    void SetSkill(SkillPtr skill);
    /// Detaches the old skill, makes one from the record (none empties the slot), gives it the level and attaches it.
    void Replace(const Core::SkillSpecification* specification, int32_t level);

    bool StateMessageChanged() const;
    /// Clears the mark.
    MessageToClient StateMessage();

private:
    ServerUnit& unit_;
    SkillPtr skill_;
    bool stateChanged_ = true;
    Engine::Subscription stacksLeft_;
};

}  // namespace Vornholt::Game::Server
