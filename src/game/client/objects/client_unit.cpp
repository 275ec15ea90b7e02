/*
 * Builds a unit on the client from its record, keeps the values the server reports for it, and
 * dresses its model. The constructor registers the message handlers, Create makes the skills, and
 * OnNetworkInstanceInitialized starts the tick that OnNetworkInstanceRemoved stops. The model
 * comes and goes separately: InternChangeModel notes its rest pose and has the motors built, and
 * ReleaseModel undoes this before the model is given back. Attack speed and delay are worked out
 * on demand from the record and modified_.
 */
#include "game/client/objects/client_unit.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/math/scalar.h"
#include "engine/render/camera.h"
#include "game/client/client_map_service.h"
#include "game/client/objects/unit_marks.h"
#include "game/core/common_statics.h"
#include "game/core/models/unit_material_manager.h"
#include "game/core/scene/map_main.h"
#include "game/core/visuals/unit_behaviours.h"
#include "net/common/global_statics.h"
#include "protocol/match/server_to_client/skills.h"
#include "protocol/match/server_to_client/units.h"

namespace Vornholt::Game::Client {

namespace {
const Logger unitLog = Logger::Get("ClientUnit");
}

ClientUnit::ClientUnit(ClientMapService& mapService, const Core::UnitSpecification& specification)
    : ClientDestructibleObject(mapService, specification), specification_(specification) {
    Handle(&ClientUnit::OnUnitSkillState);
    Handle(&ClientUnit::OnUnitAttributes);
    Handle(&ClientUnit::OnUnitAutoAttack);
    HandleMotorMessages();
}

ClientUnit::~ClientUnit() = default;

void ClientUnit::Create(const Core::MapObjectSetup& setup) {
    ClientDestructibleObject::Create(setup);
    Core::IResourceLoader& records = mapService_.Map();
    if (const auto* attack = records.GetSkillSpecification(specification_.AutoAttackId)) {
        // A skill manager of another type makes the cast yield null, so autoAttack_ may be empty
        // even though a record exists.
        autoAttack_ = std::dynamic_pointer_cast<ClientAutoAttackSkill>(attack->CreateClientSkillManager(Shared(*this)));
    }
    if (const auto* recall = records.GetSkillSpecification(specification_.RecallSkillId)) {
        recallSkill_ = CreateSkill(recall, 1);
        if (!recallSkill_) unitLog.Error("RecallSkill was not set up properly (type missmatch).");
    }
    // Slots and records share one index, and the slots must exist before InitSkills fills them. A
    // null record still gets its slot, which then holds no skill, so later skills keep their
    // places.
    skillSpecs_ = records.GetSkillSpecifications(specification_.SkillIds);
    std::generate_n(std::back_inserter(skills_), skillSpecs_.size(), std::make_shared<ClientUnitSkillSlot>);
    InitSkills();
}

void ClientUnit::OnNetworkInstanceInitialized(int32_t instanceId, int32_t owner) {
    ClientDestructibleObject::OnNetworkInstanceInitialized(instanceId, owner);
    UnitMarks::Show(*this);  // only now is it known whether this is the player's own tank
    mapService_.OnSimulationTick().Add(this, &ClientUnit::OnSimulationTick);
}

void ClientUnit::OnNetworkInstanceRemoved() {
    mapService_.OnSimulationTick().Remove(this, &ClientUnit::OnSimulationTick);
    ClientDestructibleObject::OnNetworkInstanceRemoved();
}

void ClientUnit::DropReferences() {
    // Points at a motor held in motors_, so it is cleared before the list is.
    movementMotor_ = nullptr;
    motors_.clear();
    ClientDestructibleObject::DropReferences();
}

// --- Attributes

float ClientUnit::MaxAttackSpeed() const {
    return std::min(mapService_.GlobalMaxAttackSpeed(), specification_.MaxAttackSpeed);
}

float ClientUnit::AttackSpeed() const {
    return std::min(specification_.AttackSpeed + modified_.InreasedAttackSpeed, MaxAttackSpeed());
}

// A base time of 1.5 at an attack speed of 2 gives 0.75, capped at the longest delay. A speed of
// zero or below also gives the longest delay, which avoids the division.
float ClientUnit::AttackDelay() const {
    constexpr float longest = Common::GlobalStatics::MaxAttackDelay;
    return AttackSpeed() > 0 ? std::min(BaseAttackTime() / AttackSpeed(), longest) : longest;
}

void ClientUnit::OnUnitAttributes(const FromServer::UnitAttributes& message) {
    energyPoints_ = message.EnergyPoints;
    tokens_ = message.Tokens;
}

// --- Skills

std::shared_ptr<ClientUserTriggeredSkill> ClientUnit::CreateSkill(const Core::SkillSpecification* skill,
                                                                  int32_t level) {
    if (!skill) return nullptr;
    auto created = std::dynamic_pointer_cast<ClientUserTriggeredSkill>(skill->CreateClientSkillManager(Shared(*this)));
    if (created) created->Level = level;
    return created;
}

void ClientUnit::InitSkills() {
    for (size_t slot = 0; slot < skills_.size(); ++slot) skills_[slot]->SetSkill(CreateSkill(skillSpecs_[slot], 1));
}

// The recall skill sees each message and does not end the search; among the slots, the first skill
// that accepts the state does.
void ClientUnit::OnUnitSkillState(const FromServer::UnitSkillState& message) {
    if (recallSkill_) recallSkill_->TakeState(message);
    for (const auto& slot : skills_) {
        if (slot->Skill() && slot->Skill()->TakeState(message)) break;
    }
}

void ClientUnit::OnUnitAutoAttack(const FromServer::UnitAutoAttack& message) {
    constexpr int32_t none = Core::CommonStatics::InvalidInstanceId;
    // A missing target and the invalid id both mean no attack. The flag is set before the event,
    // so listeners already read the new state.
    isAttacking_ = message.TargetInstanceId.value_or(none) != none;
    OnRemoteAutoAttackTargetChanged.Raise(*this, mapService_.Find<ClientDestructibleObject>(message.TargetInstanceId),
                                          message.EnableAutoAttacks);
}

// --- Its looks

void ClientUnit::ReleaseModel() {
    // The steps that still need the model come before the base class releases it: its rest pose
    // and its original materials must be back by then.
    RestModel();
    DropMotors();
    SwitchCloakedMaterial(false);  // the next owner of the model may be in plain view
    trackAnimator_ = nullptr;
    ClientDestructibleObject::ReleaseModel();
}

void ClientUnit::InternChangeModel(SceneObject* modelTemplate) {
    ClientDestructibleObject::InternChangeModel(modelTemplate);
    if (!modelObject_) return;
    // Read before anything shifts the model between steps; RestModel later restores exactly these
    // local values.
    modelPositionAtRest_ = modelObject_->LocalPosition();
    modelRotationAtRest_ = modelObject_->LocalRotation();
    trackAnimator_ = modelObject_->GetComponent<Core::TrackAnimator>();
    CreateMotors();
    UnitMarks::Show(*this);
    SwitchCloakedMaterial(LooksCloaked());
}

// Changes materials for the player's team only. It also runs on attribute changes, so the same
// state may be applied repeatedly. Effects of modifiers that are flagged for tank materials follow
// the model.
void ClientUnit::SwitchCloakedMaterial(bool cloaked) {
    if (!Common::Teams::IsPlayerTeam(Team()) || !materialManager_) return;
    const auto change = [cloaked](Core::UnitMaterialManager& materials) {
        if (cloaked) {
            materials.ExchangeMaterials(Core::MapMain::Current().CloakedMaterial);
        } else {
            materials.RestoreOriginalMaterials();
        }
    };
    change(*materialManager_);
    for (const auto& modifier : Modifiers()) {
        for (const auto& [effect, object] : modifier->Effects) {
            if (!effect.ApplyTankMaterials || !object) continue;
            for (auto* materials : object->GetComponentsInChildren<Core::UnitMaterialManager>()) change(*materials);
        }
    }
}

bool ClientUnit::IsVisibleOnScreen() const {
    const Engine::Camera* camera = Engine::Camera::Main();
    if (!camera) return false;
    const Vector3 point = camera->WorldToViewport(Position());
    // The lower edge has some slack: Y = -0.05 still counts, while Y = 1.05 does not. Z must be
    // positive because points behind the camera can also project into the 0 to 1 range.
    return 0 <= point.X && point.X <= 1 && -0.1f <= point.Y && point.Y <= 1 && point.Z > 0;
}

}  // namespace Vornholt::Game::Client
