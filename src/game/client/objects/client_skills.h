#pragma once

#include <memory>
#include <string>

#include "engine/core/event.h"
#include "game/client/client_fwd.h"
#include "game/core/script/i_skill_manager.h"
#include "game/core/script/variable_storage.h"
#include "game/core/skill/skill_specification.h"

namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient {
struct UnitSkillState;
}

// The server runs every skill. These mirrors keep what it last said of them, so that the HUD can show buttons.
namespace Vornholt::Game::Client {

/// A skill on its owner, as a record makes it for the client.
struct IClientSkillManager : Core::ISkillManager {
    /// None while it is detached, and when the owner is gone.
    Core::IMapObject* Owner() const override;
    void OnAttach(const std::shared_ptr<ClientMapObject>& owner) { source_ = owner; }
    void OnDetach() { source_.reset(); }

    Core::VariableStorage& Variables() override { return variables_; }
    bool HasVariables() const override { return !variables_.Empty(); }

protected:
    explicit IClientSkillManager(const std::shared_ptr<ClientMapObject>& owner) : source_(owner) {}

    std::weak_ptr<ClientMapObject> source_;

private:
    Core::VariableStorage variables_;
};

class ClientEventTriggeredSkill : public IClientSkillManager {
public:
    /// Counted from 0.
    int32_t Level = 0;

protected:
    using IClientSkillManager::IClientSkillManager;
};

class ClientAutoAttackSkill final : public ClientEventTriggeredSkill {
public:
    ClientAutoAttackSkill(const std::shared_ptr<ClientMapObject>& owner,
                          const Core::AutoAttackSkillSpecification& specification)
        : ClientEventTriggeredSkill(owner), specification_(specification) {}

    const Core::AutoAttackSkillSpecification& Specification() const override { return specification_; }

private:
    const Core::AutoAttackSkillSpecification& specification_;
};

ENUM(UserTriggeredSkillState, int32_t, Idle, Active, ActiveInterruptable);

/// A skill that the player triggers.
class ClientUserTriggeredSkill : public ClientEventTriggeredSkill {
public:
    ClientUserTriggeredSkill(const std::shared_ptr<ClientMapObject>& owner,
                             const Core::UserTriggeredSkillSpecification& specification);

    UserTriggeredSkillState State = UserTriggeredSkillState::Idle;
    /// The tick from which it can be used again.
    uint32_t CooldownFinishedTime = 0;

    const Core::UserTriggeredSkillSpecification& Specification() const override { return specification_; }
    /// Whether the owner can pay for it; an owner that is no unit always can.
    bool CheckCosts() const;
    /// False, and nothing changes, when the message is about another skill.
    bool TakeState(const FromServer::UnitSkillState& message);

private:
    const Core::UserTriggeredSkillSpecification& specification_;
    const std::weak_ptr<ClientUnit> sourceUnit_;
};

class ClientRecallSkill final : public ClientUserTriggeredSkill {
public:
    using ClientUserTriggeredSkill::ClientUserTriggeredSkill;
};

/// A skill with stacks: consumables, supplies and research.
class ClientConsumableSkillManager final : public ClientUserTriggeredSkill {
public:
    ClientConsumableSkillManager(const std::shared_ptr<ClientMapObject>& owner,
                                 const Core::ConsumableSkillSpecification& specification)
        : ClientUserTriggeredSkill(owner, specification),
          specification_(specification),
          stacksLeft_(specification.InitialStacks) {}

    Engine::Event<ClientConsumableSkillManager&, float> OnStacksLeftChanged;

    const Core::ConsumableSkillSpecification& Specification() const override { return specification_; }
    float StacksLeft() const { return stacksLeft_; }
    void SetStacksLeft(float stacks);

private:
    const Core::ConsumableSkillSpecification& specification_;
    float stacksLeft_;
};

/// A place for one skill. It tells its listeners when the skill in it is replaced.
class ClientUnitSkillSlot {
public:
    virtual ~ClientUnitSkillSlot() = default;

    Engine::Event<ClientUnitSkillSlot&, const std::shared_ptr<ClientUserTriggeredSkill>&> OnSkillChanged;

    /// None in an empty slot.
    const std::shared_ptr<ClientUserTriggeredSkill>& Skill() const { return skill_; }
    /// The skill that leaves is detached from its owner.
    void SetSkill(std::shared_ptr<ClientUserTriggeredSkill> skill);
    /// Raises `OnSkillChanged` once more, unless the slot is empty.
    void TriggerSkillChanged();

private:
    std::shared_ptr<ClientUserTriggeredSkill> skill_;
};

/// A place for one item; its skill is the one that the item brings at its level.
class ClientTankInventorySlot final : public ClientUnitSkillSlot {
public:
    /// None in an empty slot.
    const Core::ItemConfigurationSpecification* ItemConfigurationSpecification = nullptr;
    /// -1 in an empty slot.
    int32_t Level = -1;
    Engine::Event<ClientTankInventorySlot&, int32_t> OnQuantityChanged;

    int32_t Quantity() const { return quantity_; }
    void SetQuantity(int32_t quantity);
    void Clear();

    bool Empty() const { return !ItemConfigurationSpecification; }
    Ref<Engine::Sprite> Icon() const;
    std::string NameString() const;
    /// What all levels up to its own give, a line each.
    std::string DescriptionString() const;

private:
    int32_t quantity_ = 0;
};

}  // namespace Vornholt::Game::Client
