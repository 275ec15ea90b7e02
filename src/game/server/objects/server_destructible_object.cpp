#include "game/server/objects/server_destructible_object.h"

#include "engine/core/scene_object.h"
#include "engine/math/scalar.h"
#include "engine/navigation/navigation_obstacle.h"
#include "engine/physics/collider.h"
#include "game/core/common_statics.h"
#include "game/core/modifiers/modifier_specification.h"
#include "game/core/motors/movement_force.h"
#include "game/server/i_server_map_service.h"
#include "game/server/npcs/server_lane_unit.h"
#include "game/server/objects/debug_log.h"
#include "game/server/objects/server_unit.h"
#include "game/server/server_context.h"
#include "game/server/skills/i_server_skill_manager.h"
#include "protocol/match/server_to_client/effects.h"
#include "protocol/match/server_to_client/movement.h"
#include "protocol/match/server_to_client/objectives.h"

namespace Vornholt::Game::Server {

using Common::DamageType;
using ToClient::CombatMessageType;
using History = CombatHistoryEntry::Kind;

namespace {

const Logger damageLog = Logger::Get("ServerDestructibleObject");

/// The armour or shield that halves the damage.
constexpr float halvingResistance = 150;
/// What a lethal hit leaves of a protected object.
constexpr float protectedHull = 0.1f;

}  // namespace

ServerDestructibleObject::ServerDestructibleObject(const Core::DestructibleObjectSpecification& specification,
                                                   const ObjectOrigin& origin)
    : ServerModifiableObject(specification, origin),
      base_(specification),
      hullPoints_(std::max(0.f, std::min(specification.HullPoints, specification.MaxHullPoints))) {
    AddKind<ServerDestructibleObject>();
    assistModifiers_ = OnModifierAdded.Subscribe([this](auto&, const Core::ModifierAttributes& record) {
        if (!record.Specification.ConsiderAsAssist) return;
        const bool friendly = record.Specification.ModifierNature() == Core::ModifierNature::Friendly;
        Record(friendly ? History::FriendlyModifier : History::HostileModifier,
               {.Source = Server::As<ServerMapObject>(record.Source)}, 0);
    });
}

// --- Damage and repair

bool ServerDestructibleObject::Invincible() const {
    return InvincibleAgainstBasicDamage() && InvincibleAgainstAbilityDamage() && InvincibleAgainstPureDamage();
}

bool ServerDestructibleObject::BlocksDamage(DamageType type) const {
    return (type == DamageType::Basic && InvincibleAgainstBasicDamage()) ||
           (type == DamageType::Ability && InvincibleAgainstAbilityDamage()) ||
           (type == DamageType::Pure && InvincibleAgainstPureDamage());
}

float ServerDestructibleObject::ReducedDamage(const RawDamage& damage, const ServerUnit* attacker) const {
    float factor = damage.IsAutoAttack ? AutoAttackVulnerabilityMultiplier() : 1;
    float resistance = 0;
    switch (damage.Type) {
        case DamageType::Basic:
            resistance = Armor() - (attacker ? std::max(0.f, attacker->ArmorPenetration()) : 0);
            factor *= BasicDamageVulnerabilityMultiplier();
            break;
        case DamageType::Ability:
            resistance = Shield() - (attacker ? std::max(0.f, attacker->ShieldPentration()) : 0);
            factor *= AbilityDamageVulnerabilityMultiplier();
            break;
        case DamageType::Pure:
            factor *= PureDamageVulnerabilityMultiplier();
            break;
    }
    resistance = std::max(0.f, resistance);
    // Protections that add up to more than all must not turn a hit into a repair.
    return std::max(0.f, factor * damage.Amount * (1 - resistance / (resistance + halvingResistance)));
}

float ServerDestructibleObject::AddDamage(const Cause& cause, const RawDamage& damage) {
    if (IsDead()) return 0;
    const auto attacker = Server::As<ServerUnit>(cause.Source);
    RawDamage raw = damage;
    if (const auto* tower = attacker ? attacker->As<ServerControlTower>() : nullptr; tower && Is<ServerMarchingCreep>())
        raw.Amount *= tower->MarchingCreepDamageMultiplier();
    raw.Amount = std::max(0.f, raw.Amount);

    DamageEventArgs args{.SourceUnit = attacker,
                         .SourceSkill = cause.Skill,
                         .Target = Shared<ServerDestructibleObject>(),  // also keeps this alive through its death
                         .IsAutoAttack = raw.IsAutoAttack,
                         .DamageType = raw.Type,
                         .DamageDone = raw.Amount,
                         .Critical = raw.IsCritical,
                         .Show = cause.Show,
                         .CollisionData = cause.Collision};
    OnBeforeDamage.Raise(*this, args);
    if (IsDead()) return 0;
    if (BlocksDamage(raw.Type)) {
        ShowCombatText({CombatMessageType::Invincible}, attacker.get());
        OnDamageBlocked.Raise(*this, args);
        return 0;
    }

    const float reduced = ReducedDamage(raw, attacker.get());
    float amount = reduced;
    if (hullPoints_ <= reduced) {
        args.ProtectedTriggered = Protected();
        amount = args.ProtectedTriggered ? std::max(0.f, hullPoints_ - protectedHull) : hullPoints_;
    }
    args.DamageDone = amount;
    if (attacker && raw.IsAutoAttack) Drain(*attacker, cause, amount);

    CombatHistoryEntry& entry = Record(History::Damage, {attacker, cause.Skill, cause.Show}, amount);
    entry.DamageType = raw.Type;
    entry.IsCritical = raw.IsCritical;
    entry.IsAutoAttack = raw.IsAutoAttack;

    if (cause.Show) {
        const auto type = args.ProtectedTriggered ? CombatMessageType::Protected : CombatMessageType::Damage;
        ShowCombatText({type, amount, raw.IsCritical}, attacker.get());
    }
    // What a listener does in answer may kill the object; then this hit has nothing left to take.
    if (attacker) attacker->OnHit.Raise(*attacker, args);
    if (IsDead()) return 0;
    OnDamage.Raise(*this, args);
    if (IsDead()) return 0;
    if (!ServerContext::Current().NoDamage()) {
        // The listeners may have dealt damage of their own, which must not add up to the death of a protected object.
        SetHullPoints(std::max(hullPoints_ - amount, Protected() ? std::min(hullPoints_, protectedHull) : 0));
    }

    SummedDamageReceived += amount;
    if (attacker) attacker->SummedDamageDealt += amount;
    LogDebug(damageLog, "damage done: {0} after reduction: {1}", amount, reduced);
    return amount;
}

void ServerDestructibleObject::Drain(ServerUnit& attacker, const Cause& cause, float amount) {
    const Cause itself{attacker.Shared(), cause.Skill, true, cause.Collision};
    if (attacker.HullDrain() > 0) attacker.Repair(itself, amount * attacker.HullDrain());
    if (attacker.EnergyDrain() > 0) attacker.Recharge(itself, amount * attacker.EnergyDrain());
}

float ServerDestructibleObject::Repair(const Cause& cause, float value) {
    if (IsDead()) return 0;
    const float amount = std::min(std::max(0.f, value), MaxHullPoints() - hullPoints_);
    const RepairEventArgs args{Shared<ServerDestructibleObject>(), cause.Source, amount, cause.Show, cause.Collision};
    Record(History::Repair, cause, amount);
    SetHullPoints(hullPoints_ + amount);
    LogDebug(damageLog, "repair done: {0}", amount);
    RaiseRepair(args);
    return amount;
}

void ServerDestructibleObject::RaiseRepair(const RepairEventArgs& args) {
    ShowCombatText({.Type = CombatMessageType::Repair, .Value = args.Value, .ToOwner = args.Show}, args.Trigger.get());
    OnRepair.Raise(*this, args);
}

void ServerDestructibleObject::OnRicochet(ServerMapObject* source) {
    ShowCombatText({CombatMessageType::Ricochet}, source);
}

void ServerDestructibleObject::ShowCombatText(const CombatText& text, const ServerMapObject* source) const {
    const ServerMapPlayer* owner = text.ToOwner ? Owner() : nullptr;
    const ServerMapPlayer* sourcePlayer = source ? source->Driver() : nullptr;
    if (sourcePlayer && (sourcePlayer == Owner() || !IsVisible(sourcePlayer->Team()))) sourcePlayer = nullptr;
    if (!owner && !sourcePlayer) return;
    const auto message = std::make_shared<ToClient::CombatInfo>(InstanceId(), text.Value, text.Type, text.Critical);
    MapService().SendTo(owner, message);
    MapService().SendTo(sourcePlayer, message);
}

CombatHistoryEntry& ServerDestructibleObject::Record(History what, const Cause& cause, float amount) {
    return combatHistory_.emplace_back(what, CurrentTick(), cause.Show, cause.Source,
                                       cause.Skill ? &cause.Skill->Specification() : nullptr, amount);
}

// --- Hull, death and respawn

void ServerDestructibleObject::SetHullPoints(float hullPoints) {
    const float now = std::max(0.f, std::min(hullPoints, MaxHullPoints()));
    if (now == hullPoints_ || Destroyed()) return;
    const auto keepAlive = shared_from_this();
    const float before = std::exchange(hullPoints_, now);
    stateChanged_ = true;
    OnHullPointsChanged.Raise(*this);

    if (before <= 0) {
        combatHistory_.clear();  // who hit the last life has no part in the end of this one
        SetActive(true);
        SendTo(ServerPlayerPredicate::IsNetworkVisible, CreateDestructibleObjectState(true));
        OnRevive.Raise(*this);
    } else if (now <= 0) {
        stateChanged_ = false;
        SendTo(ServerPlayerPredicate::IsNetworkVisible, CreateDestructibleObjectState(false));
        OnDeath.Raise(*this);
        InternOnDeathEvent();
    }
}

void ServerDestructibleObject::OnAttributesChanged(const Core::UnitAttributeModifier& before, bool stacksAdded) {
    if (IsDead()) return;
    const float gain = stacksAdded ? std::max(0.f, mod_.InreasedHullPoints - before.InreasedHullPoints) : 0;
    SetHullPoints(hullPoints_ + gain);
}

void ServerDestructibleObject::InternOnDeathEvent() {
    RemoveModifiersIf([](const Core::ModifierAttributes& record) { return record.Specification.RemoveOnDeath(); });
    ClearEffects();
    movementForce_ = nullptr;  // a push must not go on at the spawn point after a buyback
    if (base_.DecoupleModelOnDeath) ChangeModel(EnableRespawn() ? OwnModel() : nullptr);
    SetActive(false);
    if (base_.EnableRespawn) {
        HandleRespawn();
        return;
    }
    if (connected) OnNetworkSync();
    Destroy();
}

void ServerDestructibleObject::HandleRespawn() {
    SetRespawn(MapService().TickIn(base_.StaticRespawnTimeSeconds), base_.StaticRespawnTimeSeconds);
    SendTo(ServerPlayerPredicate::IsNetworkVisible, CreateDestructibleObjectState(false));
}

void ServerDestructibleObject::SetRespawn(uint32_t tick, float remainingSeconds) {
    respawnTick_ = tick;
    remainingRespawnTime_ = remainingSeconds;
    stateChanged_ = true;
}

void ServerDestructibleObject::InternOnRespawnEvent() { SetHullPoints(MaxHullPoints()); }

void ServerDestructibleObject::Destroy() {
    if (Destroyed()) return;
    const auto keepAlive = shared_from_this();
    SetHullPoints(0);
    ServerModifiableObject::Destroy();
}

void ServerDestructibleObject::InternOnDestroyEvent() {
    ServerModifiableObject::InternOnDestroyEvent();
    // Objects that have fought hold each other.
    combatHistory_.clear();
    movementForce_ = nullptr;
}

void ServerDestructibleObject::OnTick() {
    ServerModifiableObject::OnTick();
    if (IsAlive()) {
        TickAlive();
    } else if (EnableRespawn() && !Destroyed()) {
        SetRespawn(respawnTick_, remainingRespawnTime_ - MapService().SecondsPerTick());
        if (CurrentTick() >= respawnTick_) InternOnRespawnEvent();
    }
}

void ServerDestructibleObject::TickAlive() {
    if (!combatHistory_.empty()) {
        const uint32_t span =
            MapService().ConvertSecondsToTicksUnsigned(ServerContext::Current().Tuning().AssistTimeSpanSec);
        while (!combatHistory_.empty() && CurrentTick() - combatHistory_.front().Tick > span)
            combatHistory_.pop_front();
    }
    if (Anchored()) OnAnchored.Raise(*this);
    if (RegenerateHull(HullRepair())) CreditRepairSupporters();
}

bool ServerDestructibleObject::RegenerateHull(float perSecond) {
    if (CurrentTick() < nextRepairTick_ || IsDead()) return false;
    const uint32_t ticks = Engine::ToUnsigned(MapService().TicksPerSec());
    nextRepairTick_ = CurrentTick() + ticks;
    const float before = hullPoints_;
    SetHullPoints(hullPoints_ + perSecond * MapService().SecondsPerTick() * static_cast<float>(ticks));
    return hullPoints_ != before;
}

void ServerDestructibleObject::CreditRepairSupporters() {
    // A copy: a listener may change the modifiers.
    for (const auto& [source, value] : std::vector(mod_.IncreasedHullRepairMapObjectsWithValue)) {
        const auto supporter = Server::As<ServerMapObject>(source);
        if (supporter && supporter.get() != this && supporter->Team() == Team() && supporter->Is<ServerTank>())
            RaiseRepair({Shared<ServerDestructibleObject>(), supporter, value});
    }
}

// --- What a dead object does not do

void ServerDestructibleObject::AddModifier(const Core::IModifierSpecification& modifier, ServerMapObject& source,
                                           int32_t level, int32_t stacks) {
    if (IsAlive() || !modifier.RemoveOnDeath()) ServerModifiableObject::AddModifier(modifier, source, level, stacks);
}

bool ServerDestructibleObject::PlayAnimation(Core::AnimatorType animatorType, const std::string& trigger, float speed,
                                             const std::string& speedParameter) {
    return IsAlive() && ServerModifiableObject::PlayAnimation(animatorType, trigger, speed, speedParameter);
}

void ServerDestructibleObject::SetActive(bool active) {
    if (std::exchange(active_, active) != active) SwitchColliders();
}

void ServerDestructibleObject::ChangeModel(SceneObject* modelTemplate, const std::string& clientModelId) {
    ServerModifiableObject::ChangeModel(modelTemplate, clientModelId);
    SwitchColliders();  // also those of a model that went back to the pool dead
}

void ServerDestructibleObject::SwitchColliders() {
    SceneObject* object = UnitObject();
    if (!object) return;
    for (auto* collider : object->GetComponentsInChildren<Engine::Collider>()) collider->SetEnabled(active_);
    const bool blocksPaths = active_ && object->Layer() != Core::CommonStatics::GhostUnitLayer;
    for (auto* obstacle : object->GetComponentsInChildren<Engine::NavigationObstacle>())
        obstacle->SetEnabled(blocksPaths);
}

// --- Movement force

void ServerDestructibleObject::ApplyMovementForce(std::shared_ptr<Core::MovementForce> force) {
    if (Unmoveable() || Anchored() || IsDead() || force == movementForce_) return;
    if (const auto& present = movementForce_; present && !present->Interruptable) {
        if (!present->CompletionTick || *present->CompletionTick >= CurrentTick()) return;
    }
    movementForce_ = std::move(force);
    SendTo(ServerPlayerPredicate::IsNetworkVisible, MovementForceMessage());
}

MessageToClient ServerDestructibleObject::MovementForceMessage() const {
    static const Core::MovementForce none{.CompletionTick = 0, .Interruptable = true};
    const Core::MovementForce& force = movementForce_ ? *movementForce_ : none;
    auto message = NewMessage<ToClient::ApplyMovementForce>();
    message->StartTick = force.StartTick;
    message->CompletionTick = force.CompletionTick;
    message->ForceType = force.ForceType;
    if (force.TargetObject) message->TargetObject = force.TargetObject->InstanceId();
    message->TargetObjectPoint = force.TargetObjectPoint;
    message->MovementForceTarget = force.MovementForceTarget;
    message->MovementForceTargetRotation = force.MovementForceTargetRotation;
    message->MovementSpeed = force.MovementSpeed;
    message->RotationSpeed = force.RotationSpeed;
    message->RotateToTarget = force.RotateToTarget;
    message->CollidesWithTerrain = force.CollidesWithTerrain;
    message->CollidesWithUnits = force.CollidesWithUnits;
    message->Interruptable = force.Interruptable;
    return message;
}

// --- Keeping the clients up to date

MessageToClient ServerDestructibleObject::CreateDestructibleObjectState(bool instantChange) const {
    auto message = NewMessage<ToClient::DestructibleObjectState>();
    message->HullPoints = hullPoints_;
    message->RespawnTick = respawnTick_;
    message->RemainingRespawnTime = remainingRespawnTime_;
    message->InstantChange = instantChange;
    return message;
}

void ServerDestructibleObject::OnNetworkSync() {
    if (std::exchange(stateChanged_, false))
        SendTo(ServerPlayerPredicate::IsNetworkVisible, CreateDestructibleObjectState(false));
}

void ServerDestructibleObject::OnNetworkInstanceReconnect(ServerMapClient& client) {
    ServerModifiableObject::OnNetworkInstanceReconnect(client);
    if (IsCreated(client.Team()) && IsVisible(client.Team()))
        MapService().SendTo(&client, CreateDestructibleObjectState(true));
}

void ServerDestructibleObject::OnNetworkVisibilityChanged(Clients clients, bool networkVisible) {
    ServerModifiableObject::OnNetworkVisibilityChanged(clients, networkVisible);
    if (!networkVisible || Destroyed()) return;
    MapService().SendTo(clients, CreateDestructibleObjectState(true));
    MapService().SendTo(clients, MovementForceMessage());
}

}  // namespace Vornholt::Game::Server
