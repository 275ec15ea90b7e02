/*
 * Limits a user-triggered skill by a stock of stacks, and defines the variants that differ in when
 * they are disabled. An activation passes through `StartActivationTask`, which turns it away on an
 * empty stock, takes a stack and hands over to the base to start the graph. `SetStacksLeft` is
 * where the stock changes after construction: it marks the state message as outdated and informs
 * listeners.
 */
#include "game/server/skills/consumable_skill.h"

#include "engine/math/scalar.h"
#include "game/server/objects/server_tank.h"
#include "protocol/match/server_to_client/skills.h"

namespace Vornholt::Game::Server {

ConsumableSkill::ConsumableSkill(const Core::ConsumableSkillSpecification& specification,
                                 const std::shared_ptr<ServerMapObject>& source)
    : ServerUserTriggeredSkill(specification, source),
      specification_(specification),
      stacksLeft_(specification.InitialStacks) {}

void ConsumableSkill::SetStacksLeft(float stacks) {
    if (stacks == stacksLeft_) return;
    stacksLeft_ = stacks;
    stateMessageChanged_ = true;
    // The comparison above uses the exact value but listeners get a whole number, so they may hear
    // the same number twice in a row.
    OnStacksLeftChanged.Raise(*this, Engine::ToInt(stacks));
}

std::shared_ptr<ToClient::UnitSkillState> ConsumableSkill::StateMessage() {
    const auto message = std::make_shared<ToClient::ConsumableSkillState>();
    // Copies the fields that the base has filled into the larger message; the assignment leaves
    // `StacksLeft` untouched.
    static_cast<UnitSkillState&>(*message) = *ServerUserTriggeredSkill::StateMessage();
    message->StacksLeft = Engine::ToInt(stacksLeft_);
    return message;
}

void ConsumableSkill::StartActivationTask(const SkillTarget& target) {
    if (stacksLeft_ <= 0) return;
    // Taken before the graph starts, so its tasks already see the lower count: with 3 stacks they
    // find 2. Without the flag, starting costs nothing here.
    if (specification_.AutoDecrementStacks) SetStacksLeft(stacksLeft_ - 1);
    ServerUserTriggeredSkill::StartActivationTask(target);
}

namespace {

bool AccessoriesDisabled(const std::shared_ptr<ServerMapObject>& owner) {
    const auto tank = As<ServerTank>(owner);
    // An owner that is not a tank counts as disabled.
    return !tank || tank->AccessoriesDisabled();
}

class SupplySkill final : public ConsumableSkill {
    using ConsumableSkill::ConsumableSkill;

    bool IsDisabled() const override { return AccessoriesDisabled(Source()); }
};

class AccessorySkill final : public ServerUserTriggeredSkill {
    using ServerUserTriggeredSkill::ServerUserTriggeredSkill;

    bool IsDisabled() const override { return AccessoriesDisabled(Source()); }
    void StartActivationTask(const SkillTarget& target) override {
        // The owner is held weakly, so the start looks for the tank itself instead of relying on
        // an earlier `IsDisabled`.
        if (As<ServerTank>(Source())) ServerUserTriggeredSkill::StartActivationTask(target);
    }
};

class RecallSkill final : public ServerUserTriggeredSkill {
    using ServerUserTriggeredSkill::ServerUserTriggeredSkill;

    bool IsDisabled() const override {
        const auto unit = As<ServerUnit>(Source());
        return !unit || unit->RecallDisabled();
    }
};

const SkillManagerEntry<ConsumableSkill, Core::ConsumableSkillSpecification> consumable;
// Researches share the manager class of consumables; the record class alone differs.
const SkillManagerEntry<ConsumableSkill, Core::ResearchSkillSpecification> research;
const SkillManagerEntry<SupplySkill, Core::SupplySpecification> supply;
const SkillManagerEntry<AccessorySkill, Core::AccessorySpecification> accessory;
const SkillManagerEntry<RecallSkill, Core::RecallSkillSpecification> recall;

}  // namespace

}  // namespace Vornholt::Game::Server
