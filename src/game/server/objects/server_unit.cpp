// A unit's life, energy and tokens. Its skills stand in unit_skills.cpp, its motors in unit_motors.cpp.
#include "game/server/objects/server_unit.h"

#include "engine/math/scalar.h"
#include "game/core/modifiers/modifier_specification.h"
#include "game/core/records/npc_specifications.h"
#include "game/server/i_server_map_service.h"
#include "game/server/objects/debug_log.h"
#include "net/common/global_statics.h"
#include "protocol/match/server_to_client/effects.h"
#include "protocol/match/server_to_client/units.h"

namespace Vornholt::Game::Server {

namespace {

// Keeps a unit's energy and tokens between 0 and their maximum and tells listeners and clients of
// changes. The four operations from Recharge to RemoveTokens clamp the request, store the result
// through SetEnergyPoints or SetTokens and raise an event with the amount really moved. The
// setters note a change in unitStateChanged_, which OnNetworkSync turns into one message. The
// overrides for tick, death, respawn and destruction wrap those of ServerDestructibleObject, and
// the place of the base call decides what comes first.
const Logger unitLog = Logger::Get("ServerUnit");
const ServerObjectEntry<ServerSkillUnit, Core::SkillUnitSpecification> skillUnitEntry;

/// Not-a-number gives 0.
float Clamp(float value, float most) { return std::max(0.f, std::min(value, most)); }

}  // namespace

ServerUnit::ServerUnit(const Core::UnitSpecification& specification, const ObjectOrigin& origin)
    : ServerDestructibleObject(specification, origin),
      base_(specification),
      energyPoints_(std::max(0.f, specification.EnergyPoints)),
      tokens_(Clamp(specification.Tokens, specification.MaxTokens)) {
    AddKind<ServerUnit>();
}

ServerUnit::~ServerUnit() = default;

void ServerUnit::Init() {
    ServerDestructibleObject::Init();
    CreateSkills();
}

// The interrupt event precedes the check for death, so it is raised for a dead unit too. A unit
// that dies in the base tick or in a listener no longer moves, regenerates or steps its motors in
// this tick.
void ServerUnit::OnTick() {
    ServerDestructibleObject::OnTick();
    if (InterruptRecall()) OnInterruptRecall.Raise(*this);
    if (IsDead()) return;
    RaiseMove();
    RegenerateEnergy();
    StepMotors();
}

void ServerUnit::InternOnDeathEvent() {
    // Most targets are out of sight after the respawn, which would end it too, but a tower never is.
    OrderAttack(nullptr, false);
    ResetMotors();
    ServerDestructibleObject::InternOnDeathEvent();
    // Has energy and tokens sent at the next sync even if neither has changed.
    unitStateChanged_ = true;
}

void ServerUnit::InternOnRespawnEvent() {
    // Energy returns to its maximum, tokens only to the record's starting value. Both are set
    // before the base step, so whatever runs there reads the new values.
    SetEnergyPoints(MaxEnergyPoints());
    SetTokens(base_.Tokens);
    ServerDestructibleObject::InternOnRespawnEvent();
    LogDebug(unitLog, "Respawn at tick {0}, UnitObject: {1}", CurrentTick(), Name());
}

void ServerUnit::InternOnDestroyEvent() {
    DropMotors();
    ServerDestructibleObject::InternOnDestroyEvent();
}

// --- Attacks

float ServerUnit::MaxAttackSpeed() const { return std::min(MapService().GlobalMaxAttackSpeed(), base_.MaxAttackSpeed); }

float ServerUnit::AttackDelay() const {
    const float speed = AttackSpeed();
    // A BaseAttackTime of 1.5 at speed 1.2 gives 1.25 seconds. A speed of 0 or less never reaches
    // the division and gets the longest delay.
    if (speed > 0) return std::min(base_.BaseAttackTime / speed, Common::GlobalStatics::MaxAttackDelay);
    if (base_.BaseAttackTime > 0) {
        std::vector<std::string> modifierIds;
        for (const auto& record : Modifiers()) modifierIds.push_back(record->Specification.Id);
        unitLog.Error("Attack speed has become a negative value which by design must never happen.");
        unitLog.Error("Unit: " + base_.Id + ", active modifiers: " + Engine::Join(", ", modifierIds));
    }
    return Common::GlobalStatics::MaxAttackDelay;
}

// --- Energy and tokens

float ServerUnit::NormEnergyPoints() const { return MaxEnergyPoints() > 0 ? energyPoints_ / MaxEnergyPoints() : 1; }

void ServerUnit::SetEnergyPoints(float energyPoints) {
    const float now = Clamp(energyPoints, MaxEnergyPoints());
    // The exchange hands back the old value, so a request that the clamp cuts to the present one,
    // such as more energy for a full unit, causes no message.
    if (std::exchange(energyPoints_, now) != now) unitStateChanged_ = true;
}

void ServerUnit::SetTokens(float tokens) {
    const float now = Clamp(tokens, MaxTokens());
    if (std::exchange(tokens_, now) != now) unitStateChanged_ = true;
}

void ServerUnit::RegenerateEnergy() {
    if (CurrentTick() < nextRechargeTick_) return;
    const uint32_t ticks = Engine::ToUnsigned(MapService().TicksPerSec());
    nextRechargeTick_ = CurrentTick() + ticks;
    // Pays a whole second at once: at 20 ticks of 0.05 seconds, a recharge of 3 adds 3 every 20
    // ticks. Time spent dead is not made up for, as the next step counts from the current tick.
    SetEnergyPoints(energyPoints_ + EnergyRecharge() * MapService().SecondsPerTick() * static_cast<float>(ticks));
}

void ServerUnit::OnAttributesChanged(const Core::UnitAttributeModifier& before, bool stacksAdded) {
    ServerDestructibleObject::OnAttributesChanged(before, stacksAdded);
    if (IsDead()) return;
    const float maxBefore = std::max(0.f, base_.EnergyPoints + before.InreasedEnergyPoints);
    // A raised maximum brings its gain along: at 40 of 100, a bonus of 50 leads to 90 of 150.
    // Otherwise 0 is added, and the call only cuts the energy to a lowered maximum.
    SetEnergyPoints(energyPoints_ + (stacksAdded ? std::max(0.f, MaxEnergyPoints() - maxBefore) : 0));
}

float ServerUnit::Recharge(const Cause& cause, float value) {
    // A dead unit gets nothing; its respawn fills the energy anyway.
    if (IsDead()) return 0;
    const float amount = Clamp(value, MaxEnergyPoints() - energyPoints_);
    Record(CombatHistoryEntry::Kind::Recharge, cause, amount);
    SetEnergyPoints(energyPoints_ + amount);
    LogDebug(unitLog, "recharge done: {0}", amount);
    ShowCombatText({.Type = ToClient::CombatMessageType::Recharge, .Value = amount, .ToOwner = cause.Show},
                   cause.Source.get());
    Announce(OnRecharge, cause, amount);
    return amount;
}

float ServerUnit::Discharge(const Cause& cause, float value) {
    // Nothing keeps a unit from paying for its own skills.
    if (IsDead() || (cause.Source.get() != this && InvincibleAgainstDischarge())) return 0;
    // Takes what is there instead of refusing: with 30 left, a request for 50 removes and returns
    // 30. A negative request counts as 0.
    const float amount = Clamp(value, energyPoints_);
    Record(CombatHistoryEntry::Kind::Discharge, cause, amount);
    SetEnergyPoints(energyPoints_ - amount);
    LogDebug(unitLog, "discharge done: {0}", amount);
    ShowCombatText({.Type = ToClient::CombatMessageType::Discharge, .Value = amount, .ToOwner = cause.Show},
                   cause.Source.get());
    Announce(OnDischarge, cause, amount);
    return amount;
}

// Unlike energy, tokens leave no entry in the combat history and show no combat text; listeners
// still hear of an amount of 0.
float ServerUnit::AddTokens(const Cause& cause, float value) {
    if (IsDead()) return 0;
    const float amount = Clamp(value, MaxTokens() - tokens_);
    SetTokens(tokens_ + amount);
    LogDebug(unitLog, "tokens added: {0}", amount);
    Announce(OnTokensAdded, cause, amount);
    return amount;
}

float ServerUnit::RemoveTokens(const Cause& cause, float value) {
    if (IsDead()) return 0;
    const float amount = Clamp(value, tokens_);
    SetTokens(tokens_ - amount);
    LogDebug(unitLog, "tokens removed: {0}", amount);
    Announce(OnTokensRemoved, cause, amount);
    return amount;
}

void ServerUnit::Announce(const Engine::Event<ServerUnit&, const ResourceEventArgs&>& event, const Cause& cause,
                          float amount) {
    // Called after the new value is stored, so listeners read the resource as it stands after the
    // change.
    event.Raise(*this, {Shared<ServerUnit>(), cause.Source, amount, cause.Show, cause.Collision});
}

// --- Keeping the clients up to date

MessageToClient ServerUnit::UnitAttributesMessage() const {
    auto message = NewMessage<ToClient::UnitAttributes>();
    message->EnergyPoints = energyPoints_;
    message->Tokens = tokens_;
    return message;
}

void ServerUnit::OnNetworkSync() {
    ServerDestructibleObject::OnNetworkSync();
    // Clears the mark while reading it. Several changes between two syncs thus share one message,
    // which carries absolute values, not differences.
    if (std::exchange(unitStateChanged_, false))
        SendTo(ServerPlayerPredicate::IsNetworkVisible, UnitAttributesMessage());
    SyncMotors();
    SyncSkills();
}

void ServerUnit::OnVisibilityChanged(Clients clients, bool visible) {
    ServerDestructibleObject::OnVisibilityChanged(clients, visible);
    // Clients that have just come to see the unit missed earlier messages, so they get the present
    // values even when nothing has changed.
    if (visible) MapService().SendTo(clients, UnitAttributesMessage());
}

// --- ServerSkillUnit

ServerSkillUnit::ServerSkillUnit(const Core::SkillUnitSpecification& specification, const ObjectOrigin& origin)
    : ServerUnit(specification, origin) {
    AddKind<ServerSkillUnit>();
}

// The enemy's clients must not learn where a mine was laid.
bool ServerSkillUnit::SendCreateInstantly(Common::Team team) const { return team == Team(); }

}  // namespace Vornholt::Game::Server
