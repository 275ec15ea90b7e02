/*
 * Mirrors on the client the skills that the server runs, and holds them in slots that the HUD can
 * listen to. Constants at the top tie record types to the class that mirrors them, each through a
 * small factory taking the record and the owner. A mirror is then kept up to date by TakeState,
 * which picks out the messages meant for it by skill id. Slots own their skill through a shared
 * pointer, detach it when another takes its place, and raise an event on a real change.
 */
#include "game/client/objects/client_skills.h"

#include "game/client/objects/client_unit.h"
#include "game/core/items/item_configuration_specification.h"
#include "game/core/items/permanent_modifier_specification.h"
#include "nls/nls_adapter.h"
#include "protocol/match/server_to_client/skills.h"

namespace Vornholt::Game::Client {

namespace {

// The pack expands the lambda once per record type, so one skill class can serve several records.
// Each record type must convert to the specification that the constructor of Skill takes.
template <class Skill, class... Records>
struct MirrorOf {
    std::tuple<Core::ClientSkillManagers::Entry<Records>...> Entries{
        [](const Records& record, const auto& owner) { return std::make_shared<Skill>(owner, record); }...};
};

const MirrorOf<ClientUserTriggeredSkill, Core::UserTriggeredSkillSpecification, Core::AccessorySpecification> triggered;
const MirrorOf<ClientRecallSkill, Core::RecallSkillSpecification> recall;
const MirrorOf<ClientAutoAttackSkill, Core::AutoAttackSkillSpecification> autoAttack;
const MirrorOf<ClientConsumableSkillManager, Core::ConsumableSkillSpecification, Core::SupplySpecification,
               Core::ResearchSkillSpecification>
    consumable;

}  // namespace

// --- Skills

Core::IMapObject* IClientSkillManager::Owner() const { return source_.lock().get(); }

// The cast to a unit is made once, here. OnAttach and OnDetach change source_ but not sourceUnit_,
// so CheckCosts keeps asking the unit that the skill was made for.
ClientUserTriggeredSkill::ClientUserTriggeredSkill(const std::shared_ptr<ClientMapObject>& owner,
                                                   const Core::UserTriggeredSkillSpecification& specification)
    : ClientEventTriggeredSkill(owner),
      specification_(specification),
      sourceUnit_(std::dynamic_pointer_cast<ClientUnit>(owner)) {}

bool ClientUserTriggeredSkill::CheckCosts() const {
    const auto unit = sourceUnit_.lock();
    if (!unit) return true;
    // The price depends on the level and is compared with >=, so 40 energy points pay for a skill
    // that costs 40.
    const float costs = specification_.GetCosts(Level);
    switch (specification_.CostType) {
        case Core::ResourceType::Energy:
            return unit->EnergyPoints() >= costs;
        case Core::ResourceType::Tokens:
            return unit->Tokens() >= costs;
        case Core::ResourceType::HullPoints:
            return unit->HullPoints() >= costs;
    }
    // Reached for a cost type without a case above: the skill is then usable if it costs nothing.
    return costs <= 0;
}

bool ClientUserTriggeredSkill::TakeState(const FromServer::UnitSkillState& message) {
    if (message.SkillId != specification_.Id) return false;
    const auto state = static_cast<UserTriggeredSkillState>(message.State);
    // Checked before the first assignment, so an undeclared state throws and leaves State, the
    // cooldown and Level as they were.
    if (!Engine::IsDeclared(state)) throw std::invalid_argument("Unknown state of the skill " + specification_.Id);
    State = state;
    CooldownFinishedTime = message.CooldownFinishedTime;
    Level = message.Level;
    return true;
}

void ClientConsumableSkillManager::SetStacksLeft(float stacks) {
    // The new value is stored before the comparison, so listeners that call StacksLeft() already
    // see it. Setting the same number again raises nothing.
    if (std::exchange(stacksLeft_, stacks) != stacks) OnStacksLeftChanged.Raise(*this, stacks);
}

// --- Slots

void ClientUnitSkillSlot::SetSkill(std::shared_ptr<ClientUserTriggeredSkill> skill) {
    if (skill == skill_) return;
    // The old skill must be detached while skill_ still points to it. The new one is not attached
    // here, as it got its owner when it was made. Null empties the slot, and listeners then
    // receive a null pointer.
    if (skill_) skill_->OnDetach();
    skill_ = std::move(skill);
    OnSkillChanged.Raise(*this, skill_);
}

void ClientUnitSkillSlot::TriggerSkillChanged() {
    if (skill_) OnSkillChanged.Raise(*this, skill_);
}

void ClientTankInventorySlot::SetQuantity(int32_t quantity) {
    if (std::exchange(quantity_, quantity) != quantity) OnQuantityChanged.Raise(*this, quantity);
}

void ClientTankInventorySlot::Clear() {
    // The item goes first, so Empty() is already true when SetQuantity and SetSkill raise their
    // events.
    ItemConfigurationSpecification = nullptr;
    Level = -1;
    SetQuantity(0);
    SetSkill(nullptr);
}

Ref<Engine::Sprite> ClientTankInventorySlot::Icon() const {
    return Empty() ? nullptr : ItemConfigurationSpecification->Icon();
}

std::string ClientTankInventorySlot::NameString() const {
    return Empty() ? "" : NLS::Localize(ItemConfigurationSpecification->BaseName.ResourceId);
}

std::string ClientTankInventorySlot::DescriptionString() const {
    std::string text;
    if (Empty()) return text;
    for (const auto& level : ItemConfigurationSpecification->Levels) {
        // Relies on Levels being in ascending order. With entries 0, 1 and 2 and a slot at level
        // 1, the texts of 0 and 1 are joined and the loop stops at 2.
        if (level.Level > Level) break;
        if (level.ItemSpecification) text += level.ItemSpecification->DescriptionString() + "\n";
        if (level.ComponentSpecification) text += level.ComponentSpecification->DescriptionString() + "\n";
    }
    return text;
}

}  // namespace Vornholt::Game::Client
