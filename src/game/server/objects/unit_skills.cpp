// A unit's skills, and what its player asks of them.
#include "engine/core/log_throttle.h"
#include "game/core/loading/i_resource_loader.h"
#include "game/core/scene/i_map.h"
#include "game/server/i_server_map_service.h"
#include "game/server/objects/debug_log.h"
#include "game/server/objects/server_tank.h"
#include "game/server/skills/auto_attack_skill_manager.h"
#include "game/server/skills/consumable_skill.h"
#include "protocol/match/client_to_server/instance_messages.h"
#include "protocol/match/server_to_client/announcements.h"
#include "protocol/match/server_to_client/skills.h"

namespace Vornholt::Game::Server {

using ToClient::SystemMessage;

namespace {

const Logger skillLog = Logger::Get("ServerUnit");
Engine::LogThrottle wrongSkillTargets;

/// At level 0; none without a record. Fails for a record of another kind of skill.
template <class Manager>
std::shared_ptr<Manager> CreateSkill(const Core::SkillSpecification* specification, ServerUnit& unit) {
    if (!specification) return nullptr;
    auto skill = std::dynamic_pointer_cast<Manager>(specification->CreateServerSkillManager(unit.Shared()));
    if (!skill) {
        throw std::logic_error(
            Engine::Format("{0}: the skill {1} is of the wrong kind", unit.SpecificationId(), specification->Id));
    }
    skill->SetLevel(0);
    return skill;
}

}  // namespace

// --- A slot

void UnitSkillSlot::SetSkill(SkillPtr skill) {
    if (skill == skill_) return;
    skill_ = std::move(skill);
    stateChanged_ = true;
    // The old consumable must fall silent first: its last stack would otherwise empty the slot of
    // the new skill.
    stacksLeft_.Reset();
    if (auto* consumable = dynamic_cast<ConsumableSkill*>(skill_.get())) {
        stacksLeft_ = consumable->OnStacksLeftChanged.Subscribe([this](ConsumableSkill&, int32_t stacksLeft) {
            stateChanged_ = true;
            // This comes back into SetSkill with none, which ends the subscription and marks the
            // slot, so that the owner can be told that the skill is gone.
            if (stacksLeft < 1) Replace(nullptr, 0);
        });
    }
    // Raised last, so that listeners find the slot with its new skill, mark and subscription in
    // place.
    OnSkillChanged.Raise(*this, skill_.get());
}

// The old skill is detached while the slot still holds it. The new one has its level before
// SetSkill announces it, and is attached only once the slot holds it. A record whose skill is not
// a user-triggered one empties the slot, where CreateSkill would throw.
void UnitSkillSlot::Replace(const Core::SkillSpecification* specification, int32_t level) {
    if (const SkillPtr old = skill_) old->OnDetach(unit_);
    const auto skill = std::dynamic_pointer_cast<ServerUserTriggeredSkill>(
        specification ? specification->CreateServerSkillManager(unit_.Shared()) : nullptr);
    if (skill) skill->SetLevel(level);
    SetSkill(skill);
    if (skill) skill->OnAttach(unit_);
}

bool UnitSkillSlot::StateMessageChanged() const { return stateChanged_ || (skill_ && skill_->StateMessageChanged()); }

MessageToClient UnitSkillSlot::StateMessage() {
    // Only the slot's own mark is cleared here. An empty slot has a message too, which is how a
    // used-up skill is reported.
    stateChanged_ = false;
    if (skill_) return skill_->StateMessage();
    return std::make_shared<ToClient::UnitSkillState>(unit_.InstanceId(), "", 0, 0, 0);
}

// --- The unit's skills

void ServerUnit::CreateSkills() {
    Core::IResourceLoader& loader = MapService().Map();
    autoAttack_ = CreateSkill<AutoAttackSkillManager>(loader.GetSkillSpecification(base_.AutoAttackId), *this);
    recallSkill_ = CreateSkill<ServerUserTriggeredSkill>(loader.GetSkillSpecification(base_.RecallSkillId), *this);
    while (skills_.size() < base_.SkillIds.size()) skills_.emplace_back(*this);
    // All slots are in place before any is filled, as SetSkill ties a consumable's event to the
    // address of its slot. Slots must not move from here on.
    InitSkills();

    PlayerMessageActions.SetAction<FromClient::ActivateUnitSkill>(
        [this](auto&, const auto& request) { ReceiveSkillRequest(request); });
    PlayerMessageActions.SetAction<FromClient::ActivateUnitAutoAttack>(
        [this](auto&, const auto& request) { OnClientActivateUnitAutoAttack(request); });
}

void ServerUnit::InitSkills() {
    for (size_t slot = 0; slot < skills_.size(); ++slot) {
        // The skills are put in place unattached; OnNetworkInstanceInitialized attaches whatever
        // OwnSkills then returns. A call after that has to see to detaching and attaching itself.
        skills_[slot].SetSkill(CreateSkill<ServerUserTriggeredSkill>(SkillSpecificationOfSlot(slot), *this));
    }
}

const Core::SkillSpecification* ServerUnit::SkillSpecificationOfSlot(size_t slot) const {
    return MapService().Map().GetSkillSpecification(base_.SkillIds.at(slot));
}

void ServerUnit::OrderAttack(ServerDestructibleObject* target, bool enabled) {
    const auto attack = autoAttack_;
    if (!attack) return;
    attack->SetTarget(target);
    attack->SetAutoAttackEnabled(enabled);
}

void ServerUnit::EndAutoAttackPause() {
    // The count goes down whatever else holds, so each pause needs exactly one end. With two
    // pauses running, the first end leaves 1 and returns; the second reaches 0 and resumes.
    if (--autoAttackPauses_ > 0 || !autoAttack_ || !autoAttack_->AutoAttackEnabled() || Destroyed()) return;
    autoAttack_->ResumeAutoAttacks();
    autoAttack_->TellOwner();  // the target may have moved away, and his tank follows it
}

// Shared pointers are copied out and gaps dropped, so callers can walk the list while a slot is
// being emptied or refilled.
std::vector<std::shared_ptr<IServerSkillManager>> ServerUnit::OwnSkills() const {
    std::vector<std::shared_ptr<IServerSkillManager>> skills{autoAttack_, recallSkill_};
    for (const UnitSkillSlot& slot : skills_) skills.push_back(slot.Skill());
    std::erase(skills, nullptr);
    return skills;
}

void ServerUnit::OnNetworkInstanceInitialized(IServerMapService& mapService, int32_t instanceId,
                                              ServerMapPlayer* owner) {
    ServerDestructibleObject::OnNetworkInstanceInitialized(mapService, instanceId, owner);
    // The base call comes first, so that a skill attaches to a unit that already has its instance.
    // Destroyed() is asked before each skill in case attaching the one before has ended the unit.
    for (const auto& skill : OwnSkills()) {
        if (!Destroyed()) skill->OnAttach(*this);
    }
}

void ServerUnit::OnNetworkInstanceRemoved() {
    for (const auto& skill : OwnSkills()) skill->OnDetach(*this);
    ServerDestructibleObject::OnNetworkInstanceRemoved();
}

void ServerUnit::ChangeModel(SceneObject* modelTemplate, const std::string& clientModelId) {
    if (Destroyed()) return;
    // The skills let go of the old motors and find the new ones. A recall needs none, and runs on.
    auto skills = OwnSkills();
    std::erase(skills, recallSkill_);
    for (const auto& skill : skills) skill->OnDetach(*this);
    // The old motors must be gone before BuildMotors, as AddMotor throws for a second motor of the
    // same system. BuildMotors in turn must follow the change of model, since it reads the motor
    // links from the model object.
    DropMotors();
    ServerDestructibleObject::ChangeModel(modelTemplate, clientModelId);
    BuildMotors();
    for (const auto& skill : skills) {
        skill->OnAttach(*this);
        if (skill == autoAttack_) autoAttack_->ResumeAutoAttacks();
    }
}

UnitSkillSlot::SkillPtr ServerUnit::FindUnitSkill(const Core::UserTriggeredSkillSpecification& specification) const {
    if (recallSkill_ && &recallSkill_->Specification() == &specification) return recallSkill_;
    for (const UnitSkillSlot& slot : skills_) {
        if (slot.Skill() && &slot.Skill()->Specification() == &specification) return slot.Skill();
    }
    return nullptr;
}

// Idle starts the skill and ActiveInterruptable may end it; in any other state, such as Active,
// the request does nothing.
void ServerUnit::ActivateUnitSkill(ServerUserTriggeredSkill& skill, std::optional<Vector3> targetDirection,
                                   std::optional<int32_t> targetInstanceId, std::optional<Vector3> targetPosition) {
    const auto keepAlive = skill.shared_from_this();  // the last use of a consumable empties its slot
    if (skill.State() == UserTriggeredSkillState::ActiveInterruptable) {
        // Players hammer on a button: a tap that soon follows the start, or another such tap, means the start. Half a
        // second lies between them at most, and a little more on the way: a client makes one request of a double tap.
        constexpr float longestPause = 0.6f;
        // NoteTap runs for each tap on an interruptable skill, whether or not that tap ends it.
        // Taps 0.4 seconds apart leave the skill running however many there are; one that comes
        // 0.7 seconds after the last interrupts it.
        if (skill.NoteTap() >= longestPause) skill.Interrupt();
    } else if (skill.State() == UserTriggeredSkillState::Idle) {
        skill.Activate({.TargetPoint = targetPosition,
                        .TargetDirection = targetDirection,
                        .TargetUnit = targetInstanceId ? MapService().FindMapObject(*targetInstanceId) : nullptr});
    }
}

void ServerUnit::ActivateRecallSkill() {
    if (!recallSkill_) return;
    if (recallSkill_->State() == UserTriggeredSkillState::Active) {
        throw std::logic_error(Engine::Format(" Invalid 'recall' skill state {0} detected.", recallSkill_->State()));
    }
    ActivateUnitSkill(*recallSkill_, {}, InstanceId());
}

void ServerUnit::SyncSkills() {
    if (!Owner()) return;
    if (recallSkill_ && recallSkill_->StateMessageChanged()) SendToOwner(recallSkill_->StateMessage());
    // The slots of a tank whose player is away keep their marks until he is back.
    if (const auto* tank = As<ServerTank>(); tank && !tank->PlayerIsConnected()) return;
    // StateMessage() clears the slot's mark, so it must run only when the message is really sent.
    for (UnitSkillSlot& slot : skills_) {
        if (slot.StateMessageChanged()) SendToOwner(slot.StateMessage());
    }
}

// --- The player's requests

void ServerUnit::ShowSystemMessage(SystemMessage message) const {
    SendToOwner(std::make_shared<ToClient::ShowSystemMessage>(message));
}

/// An id is easily guessed: what the team has not in its network sight counts as absent.
std::optional<int32_t> ServerUnit::KnownToTeam(std::optional<int32_t> instanceId) const {
    const auto object = instanceId ? MapService().FindMapObject(*instanceId) : nullptr;
    // An own unit's id passes in any case, an enemy's only while the team has it in network sight.
    // The id comes back, not the object, so the caller looks it up again.
    return object && (object->Team() == Team() || object->IsNetworkVisible(Team())) ? instanceId : std::nullopt;
}

void ServerUnit::ReceiveSkillRequest(const FromClient::ActivateUnitSkill& request) {
    LogDebug(skillLog, "activate unit skill {0}", request.SkillId);
    // An absent vector is replaced by a default one and passes. One infinite or NaN coordinate
    // rejects the whole request, since comparisons with NaN are false and could let it slip
    // through range checks further on.
    if (!request.TargetDirection.value_or(Vector3()).IsFinite() ||
        !request.TargetPosition.value_or(Vector3()).IsFinite()) {
        wrongSkillTargets.Log(skillLog, Engine::LogLevel::Warn, Name() + " was sent a skill target that is not finite");
        return;
    }
    FromClient::ActivateUnitSkill checked = request;
    // If an unseen enemy was the only target, none is left: an idle skill then answers with
    // NoTarget, just as for a request that named nothing.
    checked.TargetInstanceId = KnownToTeam(request.TargetInstanceId);
    OnClientActivateUnitSkill(checked);
}

void ServerUnit::OnClientActivateUnitSkill(const FromClient::ActivateUnitSkill& request) {
    const auto isMeant = [&](const auto& skill) { return skill && skill->Specification().Id == request.SkillId; };
    const auto isInhibited = [&](const auto& skill, bool disabled) {
        // CanNotBeDisabled wins over both the given flag and the general lock on the player's
        // skill input.
        return (disabled || SkillUserInputDisabled()) && !skill->Specification().CanNotBeDisabled;
    };
    if (isMeant(recallSkill_)) {
        ActivateUnlessInhibited(*recallSkill_, {}, isInhibited(recallSkill_, RecallDisabled()));
        return;
    }
    const auto slot = std::ranges::find_if(skills_, isMeant, &UnitSkillSlot::Skill);
    if (slot == skills_.end()) return;
    const UnitSkillSlot::SkillPtr& skill = slot->Skill();
    const bool hasTarget = request.TargetDirection || request.TargetInstanceId || request.TargetPosition;
    // Only the start needs a target; a tap that is to interrupt a running skill may come without
    // one.
    if (skill->State() == UserTriggeredSkillState::Idle && !hasTarget) {
        if (!IsDead()) ShowSystemMessage(SystemMessage::NoTarget);
    } else {
        ActivateUnlessInhibited(*skill, request, isInhibited(skill, CastsDisabled()));
    }
}

void ServerUnit::ActivateUnlessInhibited(ServerUserTriggeredSkill& skill, const FromClient::ActivateUnitSkill& request,
                                         bool inhibited) {
    if (inhibited) {
        ShowSystemMessage(SystemMessage::Inhibited);
    } else {
        ActivateUnitSkill(skill, request.TargetDirection, request.TargetInstanceId, request.TargetPosition);
    }
}

void ServerUnit::OnClientActivateUnitAutoAttack(const FromClient::ActivateUnitAutoAttack& request) {
    LogDebug(skillLog, "activate unit auto attack {0} {1}", request.InstanceId, request.EnableAutoAttacks);
    if (IsDead()) return;
    if (Is<ServerTank>() && (mod_.AttackUserInputDisabled || AutoAttacksDisabled())) {
        ShowSystemMessage(SystemMessage::Inhibited);
        return;
    }
    const auto targetId = KnownToTeam(request.TargetInstanceId);
    const auto target = targetId ? MapService().FindMapObject(*targetId) : nullptr;
    // Without a usable target the order still goes through, so the player can switch auto attacks
    // on or off with no target.
    OrderAttack(Server::As<ServerDestructibleObject>(target.get()), request.EnableAutoAttacks);
}

}  // namespace Vornholt::Game::Server
