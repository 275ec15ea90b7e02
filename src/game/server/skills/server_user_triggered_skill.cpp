#include "game/server/skills/server_user_triggered_skill.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/math/scalar.h"
#include "game/core/motors/geometry_util.h"
#include "game/server/i_server_map_service.h"
#include "game/server/objects/server_unit.h"
#include "game/server/server_context.h"
#include "game/server/skills/start_tasks.h"
#include "protocol/match/server_to_client/announcements.h"
#include "protocol/match/server_to_client/skills.h"

namespace Vornholt::Game::Server {

namespace {

using Core::ResourceType;
using Core::SkillTargetingType;
using ToClient::SystemMessage;

const Logger triggeredSkillLog = Logger::Get("UserTriggeredSkill");
const SkillManagerEntry<ServerUserTriggeredSkill, Core::UserTriggeredSkillSpecification> userTriggeredSkillEntry;

struct Resource {
    ResourceType Type;
    float (ServerUnit::*Held)() const;
    void (*Pay)(ServerUnit& unit, const Cause& cause, float amount);
    SystemMessage Warning;
};
constexpr Resource resources[] = {
    {ResourceType::Energy, &ServerUnit::EnergyPoints,
     [](ServerUnit& unit, const Cause& cause, float amount) { unit.Discharge(cause, amount); },
     SystemMessage::EnergyWarning},
    {ResourceType::Tokens, &ServerUnit::Tokens,
     [](ServerUnit& unit, const Cause& cause, float amount) { unit.RemoveTokens(cause, amount); },
     SystemMessage::TokensWarning},
    {ResourceType::HullPoints, &ServerUnit::HullPoints,
     [](ServerUnit& unit, const Cause&, float amount) { unit.SetHullPoints(unit.HullPoints() - amount); },
     SystemMessage::HullPointsWarning},
};
static_assert(Engine::RowsFollowEnum(resources, &Resource::Type));

const Resource& ResourceOf(const Core::UserTriggeredSkillSpecification& skill) {
    return Engine::At(resources, static_cast<int32_t>(skill.CostType));
}

void Tell(const ServerUnit& unit, SystemMessage message) {
    unit.SendToOwner(std::make_shared<ToClient::ShowSystemMessage>(message));
}

bool IsFinite(const std::optional<Vector3>& vector) { return !vector || vector->IsFinite(); }

bool IsUntargetable(const ServerMapObject& target, const ServerUnit& unit) {
    const auto* object = target.As<ServerDestructibleObject>();
    if (!object) return false;
    return (object->UntargetableByFriendlySkills() && object->Team() == unit.Team()) ||
           (object->UntargetableByHostileSkills() &&
            Common::TeamExtensions::GetEnemyTeam(object->Team()) == unit.Team());
}

/// Why the skill cannot be aimed there.
std::optional<SystemMessage> Objection(const Core::UserTriggeredSkillSpecification& skill, const ServerUnit& unit,
                                       const SkillTarget& target) {
    if (skill.TargetingType == SkillTargetingType::Area || skill.TargetingType == SkillTargetingType::AreaRangeOnly) {
        if (!target.TargetPoint) return SystemMessage::InvalidTarget;
        if (skill.AreaTargetingUseNavmesh &&
            !Engine::Navigation::Sample(*target.TargetPoint, 1, Core::NavMeshLayerMask::DefaultLayerMask)) {
            return SystemMessage::InvalidTarget;
        }
    } else if (skill.TargetingType == SkillTargetingType::Unit) {
        if (!target.TargetUnit) return SystemMessage::NoTarget;
        // The filter lets pass what is of no kind it knows, such as the effects of other skills.
        if (!target.TargetUnit->Is<ServerDestructibleObject>() ||
            !skill.UnitTargetingFilter.IsValidTarget(unit, *target.TargetUnit)) {
            return SystemMessage::InvalidTarget;
        }
        if (IsUntargetable(*target.TargetUnit, unit)) return SystemMessage::ImmuneToAbilities;
    } else if (skill.TargetingType == SkillTargetingType::Direction) {
        // A shot without a heading would stand still for ever, and its skill would never finish.
        if (target.TargetDirection.value_or(Vector3()).Flat().Normalized() == Vector3())
            return SystemMessage::InvalidTarget;
    }
    return std::nullopt;
}

}  // namespace

ServerUserTriggeredSkill::ServerUserTriggeredSkill(const Core::UserTriggeredSkillSpecification& specification,
                                                   const std::shared_ptr<ServerMapObject>& source)
    : ServerEventTriggeredSkill(specification, source), specification_(specification) {}

void ServerUserTriggeredSkill::OnAttach(ServerMapObject& actor) {
    ServerEventTriggeredSkill::OnAttach(actor);
    sourceUnit_ = actor.Shared<ServerUnit>();
    attached_ = true;
}

void ServerUserTriggeredSkill::OnDetach(ServerMapObject& actor) {
    AbandonTarget();
    attached_ = false;
    ServerEventTriggeredSkill::OnDetach(actor);
}

/// Looked up at each use: the unit's motors come and go with its model.
Core::UnitTargetingMotor* ServerUserTriggeredSkill::TurretMotor() const {
    const auto unit = attached_ ? SourceUnit() : nullptr;
    return unit ? unit->TargetingMotor(specification_.Turret).get() : nullptr;
}

// ---- State ----

bool ServerUserTriggeredSkill::Ready() const {
    return state_ == UserTriggeredSkillState::Idle && mapService_.CurrentTick() >= cooldownFinishedTime_;
}

bool ServerUserTriggeredSkill::IsDisabled() const {
    const auto unit = SourceUnit();
    return !unit || unit->CastsDisabled();
}

float ServerUserTriggeredSkill::NoteTap() {
    const uint32_t now = mapService_.CurrentTick();
    return mapService_.ConvertDeltaTicksToSeconds(now, std::exchange(lastTapTick_, now));
}

void ServerUserTriggeredSkill::SetState(UserTriggeredSkillState state) {
    state_ = state;
    stateMessageChanged_ = true;
}

void ServerUserTriggeredSkill::SetLevel(int32_t level) {
    ServerEventTriggeredSkill::SetLevel(level);
    stateMessageChanged_ = true;
}

void ServerUserTriggeredSkill::SetCooldownFinishedTime(uint32_t tick) {
    cooldownFinishedTime_ = tick;
    stateMessageChanged_ = true;
}

void ServerUserTriggeredSkill::SetIsInterruptableByUser(bool interruptable) {
    if (state_ == UserTriggeredSkillState::Idle || interruptable == IsInterruptableByUser()) return;
    SetState(interruptable ? UserTriggeredSkillState::ActiveInterruptable : UserTriggeredSkillState::Active);
}

std::shared_ptr<ToClient::UnitSkillState> ServerUserTriggeredSkill::StateMessage() {
    stateMessageChanged_ = false;
    return std::make_shared<UnitSkillState>(Engine::Require(Source()).InstanceId(), specification_.Id,
                                            static_cast<int32_t>(state_), cooldownFinishedTime_, Level());
}

// ---- Requests ----

bool ServerUserTriggeredSkill::CanAct(const ServerUnit* unit) const {
    return unit && unit->IsAlive() && (!IsDisabled() || specification_.CanNotBeDisabled) &&
           state_ == UserTriggeredSkillState::Idle;
}

void ServerUserTriggeredSkill::Activate(const SkillTarget& target) {
    const auto unit = SourceUnit();
    if (!CanAct(unit.get()) || specification_.TargetingType == SkillTargetingType::Passive) return;
    if (!IsFinite(target.TargetPoint) || !IsFinite(target.TargetDirection)) return;
    if (!Ready()) return Tell(*unit, SystemMessage::CooldownActive);
    if (const auto objection = Objection(specification_, *unit, target)) return Tell(*unit, *objection);

    activeSkillTarget_ = target;
    if (Core::UnitTargetingMotor* turret = TurretMotor(); turret && NeedsTurret(target)) {
        if (Core::IMovementMotor* hull = unit->MovementMotor()) {
            movementChanges_ =
                hull->OnNextTargetChanged.Subscribe([this](auto& motor) { OnNextMovementChanged(motor); });
        }
        turret->TryToActivateController(*this, true);
    } else if (IsInRange(target)) {
        StartSkill();
    }
}

void ServerUserTriggeredSkill::Interrupt() {
    if (const auto root = activeTask_.lock()) FireUserInterrupt(*root);
}

bool ServerUserTriggeredSkill::NeedsTurret(const SkillTarget& target) const {
    switch (specification_.TargetingType) {
        case SkillTargetingType::Area:
        case SkillTargetingType::Unit:
            return !specification_.IgnoreTurretRotation || !IsInRange(target);
        case SkillTargetingType::AreaRangeOnly:
        case SkillTargetingType::Direction:
            return !specification_.IgnoreTurretRotation;
        default:
            return false;
    }
}

bool ServerUserTriggeredSkill::IsInRange(const SkillTarget& target) const {
    return IsInRange(target, Engine::Require(Source()).Position());
}

bool ServerUserTriggeredSkill::IsInRange(const SkillTarget& target, const Vector3& from) const {
    Vector3 aim;
    float range = specification_.GetRange(Level());
    switch (specification_.TargetingType) {
        case SkillTargetingType::Unit:
            aim = Engine::Require(target.TargetUnit).Position();
            if (const auto object = As<ServerDestructibleObject>(target.TargetUnit))
                range += object->AttackableRadius();
            break;
        case SkillTargetingType::Area:
        case SkillTargetingType::AreaRangeOnly:
            aim = Engine::Require(target.TargetPoint);
            break;
        default:
            return true;
    }
    return (aim - from).SqrMagnitude() <= range * range;
}

// ---- Waiting for the turret ----

void ServerUserTriggeredSkill::OnTargetingMotorAcquired(Core::UnitTargetingMotor& motor) {
    if (!activeSkillTarget_) return;
    const SkillTargetingType type = specification_.TargetingType;
    const bool ignoreRotation = specification_.IgnoreTurretRotation;
    if (type == SkillTargetingType::Direct || type == SkillTargetingType::AreaRangeOnly ||
        (type == SkillTargetingType::Direction && ignoreRotation)) {
        return OnTargetingMotorTargetingFinished(motor);
    }

    // The motor tests the range of what it aims at, so a client must not get it to aim at something nearer.
    SkillTarget target = *activeSkillTarget_;
    if (type == SkillTargetingType::Area) target.TargetUnit = nullptr;
    if (type == SkillTargetingType::Unit) target.TargetPoint = target.TargetUnit->Position();

    const float range = specification_.GetRange(Level());
    std::optional<float> speed;
    if (specification_.OverrideTurretTraverseSpeed > 0) speed = specification_.OverrideTurretTraverseSpeed;
    if (const auto object = As<ServerDestructibleObject>(target.TargetUnit)) {
        motor.SetTargetUnit(*object, specification_.UnitSkeletonPoint, range + object->AttackableRadius(), speed,
                            ignoreRotation);
    } else if (target.TargetPoint) {
        motor.SetTargetPoint(*target.TargetPoint, range, speed, ignoreRotation);
    } else if (target.TargetDirection) {
        motor.SetTargetDirection(*target.TargetDirection, speed, ignoreRotation);
    }
}

void ServerUserTriggeredSkill::OnTargetingMotorTargetingFinished(Core::UnitTargetingMotor&) {
    const auto self = shared_from_this();  // the graph may take the skill out of its slot
    Engine::Guarded([this] { StartSkill(); });
    AbandonTarget();
}

void ServerUserTriggeredSkill::OnTargetingMotorLost(Core::UnitTargetingMotor&) { AbandonTarget(); }

void ServerUserTriggeredSkill::OnTargetingMotorTargetingFailed(Core::UnitTargetingMotor&) { AbandonTarget(); }

/// A new order to drive gives up a target that is out of range, unless it leads up to it: a client may send that order
/// after its request for the skill.
void ServerUserTriggeredSkill::OnNextMovementChanged(Core::UnitTargetingMotor& motor) {
    const Core::MotorCommandPtr order = motor.NextCommand();
    if (!order || !order->IsNewCommand || !activeSkillTarget_ || IsInRange(*activeSkillTarget_)) return;
    const auto& unit = activeSkillTarget_->TargetUnit;
    const bool leadsToTarget =
        order->FinalTargetUnit ? unit && unit->InstanceId() == order->FinalTargetUnit
                               : order->FinalTargetPoint && IsInRange(*activeSkillTarget_, *order->FinalTargetPoint);
    if (!leadsToTarget) AbandonTarget();
}

void ServerUserTriggeredSkill::AbandonTarget() {
    activeSkillTarget_.reset();
    movementChanges_.Reset();
    if (Core::UnitTargetingMotor* turret = TurretMotor()) turret->RemoveController(*this);
}

// ---- Running the graph ----

void ServerUserTriggeredSkill::StartSkill() {
    const auto self = shared_from_this();
    const auto unit = SourceUnit();
    const std::optional<SkillTarget> target = std::exchange(activeSkillTarget_, std::nullopt);
    if (!unit || !target) return;
    const Resource& resource = ResourceOf(specification_);
    if (!ServerContext::Current().NoSkillCosts() && ((*unit).*resource.Held)() < specification_.GetCosts(Level())) {
        return Tell(*unit, resource.Warning);
    }
    if (CanAct(unit.get())) StartActivationTask(*target);
}

void ServerUserTriggeredSkill::StartActivationTask(const SkillTarget& target) {
    triggeredSkillLog.Debug("Activate user triggered skill " + specification_.Id);
    const std::shared_ptr<ServerUnit> unit = SourceUnit();
    const auto root = CreateRoot(specification_.ActivationTask.Get());
    SetState(UserTriggeredSkillState::ActiveInterruptable);
    lastTapTick_ = mapService_.CurrentTick();
    activeTask_ = root;
    root->OnFinished = [this](Core::SkillTask&) { StartCooldown(); };  // a graph keeps its skill alive

    // Whatever the listeners of these events throw, the skill must not stay busy.
    Engine::Guarded([&] {
        PayCosts(*unit);
        if (specification_.TriggersCastEvent) unit->FireCastEvent(specification_, target);
    });
    const Core::UnitTargetingMotor* turret = TurretMotor();
    SetDefaultInputs(*root, {.SourceUnit = Source(),
                             .SourceTargetingSystem = turret ? turret->SystemType : Common::TargetingSystem::None,
                             .Target = target,
                             .Level = Level(),
                             .Range = specification_.GetRange(Level()),
                             .ImpactRadius = specification_.GetImpactRadius(Level()),
                             .Cost = specification_.GetCosts(Level())});

    const auto victim = As<ServerModifiableObject>(target.TargetUnit);
    if (specification_.TargetingType == SkillTargetingType::Unit && victim && victim->Team() != unit->Team() &&
        victim->PreventEnemyUnitSkills()) {
        StartCooldown();
        victim->FireUnitSkillPrevented({Source(), &specification_});
    } else {
        root->Start();
    }
    if (specification_.AutoTriggerOnActivationEvent) OnActivation.Raise(*this);
}

void ServerUserTriggeredSkill::PayCosts(ServerUnit& unit) {
    if (!specification_.AutoCost || ServerContext::Current().NoSkillCosts()) return;
    ResourceOf(specification_).Pay(unit, {.Source = Source()}, specification_.GetCosts(Level()));
}

void ServerUserTriggeredSkill::StartCooldown() {
    if (state_ == UserTriggeredSkillState::Idle) return;
    activeTask_.reset();
    triggeredSkillLog.Debug("User triggered skill finished " + specification_.Id);
    SetState(UserTriggeredSkillState::Idle);
    if (!specification_.AutoCooldown) return;

    const auto unit = SourceUnit();
    const float share = ServerContext::Current().NoSkillCooldowns() || !unit ? 0 : 1 - unit->CooldownReduction();
    // The one timer that is rounded instead of truncated.
    const int32_t ticks =
        Engine::RoundToInt(specification_.GetCooldownSec(Level()) * share * mapService_.TicksPerSec());
    SetCooldownFinishedTime(mapService_.CurrentTick() + static_cast<uint32_t>(std::max(ticks, 0)));
}

}  // namespace Vornholt::Game::Server
