/*
 * Moves guards through three states: resting, fighting and returning. ActivateNpc starts the
 * fight, DeactivateNpc orders the drive back, and the tick of the creep or sentry calls for rest
 * once the unit has arrived. The tick stamps taken on the way tell a finished drive from an old
 * command and measure the time at rest. Creeps heal after a delay at rest and report their
 * attackers to the controller, while sentries also switch their activity, visibility and syncs
 * with the state.
 */
#include "game/server/npcs/server_npc.h"

#include "engine/animation/animator.h"
#include "engine/core/scene_object.h"
#include "engine/math/scalar.h"
#include "game/server/i_server_map_service.h"
#include "game/server/npcs/npc_controller.h"
#include "game/server/objectives/server_control_point.h"
#include "game/server/objects/kill_handler.h"

namespace Vornholt::Game::Server {

namespace {

const ServerObjectEntry<ServerCreep, Core::CreepSpecification> creepEntry;
const ServerObjectEntry<ServerSentry, Core::SentrySpecification> sentryEntry;

/// How long a sentry is still seen after it has begun to fold in.
constexpr float foldingSeconds = 1;
// Squared, so the hatch reaches about 0.32 from the spawn point.
constexpr float hatchRadiusSqr = 0.1f;

}  // namespace

// --- ServerNpc

ServerNpc::ServerNpc(const Core::UnitSpecification& specification, const ObjectOrigin& origin)
    : ServerUnit(specification, origin) {
    AddKind<ServerNpc>();
}

int32_t ServerNpc::CreditsReward() const { return Engine::RoundToInt(Specification().RewardRespawn.RewardCredits); }

int32_t ServerNpc::ResearchPointsReward() const {
    return Engine::RoundToInt(Specification().RewardRespawn.RewardResearchPoints);
}

void ServerNpc::ActivateNpc() {
    // A unit called back into the fight while returning was still active, so it raises no second
    // event.
    const bool wasActive = ActiveNpc();
    state_ = State::Fighting;
    if (!wasActive) OnNpcActivate.Raise(*this);
}

void ServerNpc::DeactivateNpc() {
    if (state_ == State::Resting) return;
    state_ = State::Returning;
    // A repeated call while returning gives the order anew and moves this stamp, so arrival is
    // judged by the latest order.
    sentBackTick_ = CurrentTick();
    Core::IMovementMotor* motor = MovementMotor();
    if (!motor) return;
    if (SpawnPoint) {
        motor->SetTargetPoint(SpawnPoint->Position());
    } else {
        motor->SetTargetNone();
    }
}

bool ServerNpc::HasDrivenBack() const {
    const Core::IMovementMotor* motor = MovementMotor();
    // Without a motor the unit counts as back at once; otherwise it would stay in the returning
    // state for good.
    if (!motor) return true;
    // The command starts a tick after it was given; until then a motor at rest has not arrived.
    const Core::MotorCommandPtr& command = motor->CurrentCommand();
    // Sent back at tick 100, a unit at rest under a command from tick 90 has not arrived; under
    // one from tick 101 it has.
    return command && command->StartTick > sentBackTick_ && !motor->IsMoving();
}

void ServerNpc::Rest() {
    // State and stamp are set before the event, so listeners already find the unit inactive.
    state_ = State::Resting;
    restingSinceTick_ = CurrentTick();
    OnNpcDeactivate.Raise(*this);
}

float ServerNpc::SecondsAtRest() const {
    return MapService().ConvertDeltaTicksToSeconds(CurrentTick(), restingSinceTick_);
}

// --- ServerCreep

ServerCreep::ServerCreep(const Core::CreepSpecification& specification, const ObjectOrigin& origin)
    : ServerNpc(specification, origin), specification_(specification) {
    AddKind<ServerCreep>();
}

void ServerCreep::Init() {
    ServerNpc::Init();
    OnDamage.Add(this, &ServerCreep::CallCamp);
}

void ServerCreep::CallCamp(ServerDestructibleObject&, const DamageEventArgs& damage) {
    // Damage without a source unit, or to a creep that its group has let go, wakes nobody.
    if (Controller && damage.SourceUnit) Controller->AttackUnit(*damage.SourceUnit);
}

bool ServerCreep::IsAttackingTeam(Common::Team team) const {
    const auto turret = TargetingMotor(Common::TargetingSystem::Main);
    // A motor keeps its last target after the fight.
    return state_ == State::Fighting && turret && turret->TargetObject() && turret->TargetObject()->Team() == team;
}

void ServerCreep::OnTick() {
    ServerNpc::OnTick();
    if (IsDead()) return;
    if (state_ == State::Returning && HasDrivenBack()) {
        Rest();
    } else if (state_ == State::Resting && SecondsAtRest() > specification_.RegenDelaySec) {
        // Healing needs more than the delay at rest, and a new fight starts the delay over. At 20
        // points per second and 0.1 s per tick, each tick adds 2.
        SetHullPoints(HullPoints() + specification_.HullPointRegenPerSec * MapService().SecondsPerTick());
    }
}

void ServerCreep::InternOnDeathEvent() {
    HandleNpcKill(*this);
    ServerNpc::InternOnDeathEvent();
}

// --- ServerSentry

ServerSentry::ServerSentry(const Core::SentrySpecification& specification, const ObjectOrigin& origin)
    : ServerNpc(specification, origin), specification_(specification) {
    AddKind<ServerSentry>();
}

void ServerSentry::Init() {
    ServerNpc::Init();
    // Matches the resting state in which every unit begins.
    SetActive(false);
}

void ServerSentry::ChangeModel(SceneObject* modelTemplate, const std::string& clientModelId) {
    ServerNpc::ChangeModel(modelTemplate, clientModelId);
    // Stops at the model change, because ShowActivity would pass over a missing animator without a
    // word.
    if (ModelObject() && !DefaultAnimator()) throw std::logic_error("New sentry model doesnt have an animator!");
}

void ServerSentry::ActivateNpc() {
    if (IsDead()) return;
    ServerNpc::ActivateNpc();
    ShowActivity(true);
}

void ServerSentry::FoldIn() {
    // Rest comes first: from then on the sentry reports itself immune to modifiers, so it does so
    // already when the old ones are removed.
    Rest();
    RemoveAllModifiers();
    ShowActivity(false);
}

void ServerSentry::ShowActivity(bool activated) {
    SetActive(activated);  // what nobody sees must stop neither tanks nor shots
    if (auto* animator = DefaultAnimator()) animator->SetTrigger(activated ? "Activate" : "Deactivate");
    // Announced only while the sentry has a controller and that controller's owner is a control
    // point.
    if (const auto* point = Controller ? Controller->Owner().As<ServerControlPoint>() : nullptr)
        point->AnnounceSentry(*this, activated);
}

void ServerSentry::OnTick() {
    if (!ActiveNpc()) {
        // A folded sentry repairs itself from the first tick, without a creep's delay, and skips
        // the base class's tick.
        RegenerateHull(specification_.HullRepairIfDeactivated);
        return;
    }
    ServerNpc::OnTick();
    if (state_ != State::Returning || IsDead()) return;
    // A motor finishes its command half a metre before the goal, and may not coast onto the hatch.
    const bool onHatch = SpawnPoint && (Position() - SpawnPoint->Position()).Flat().SqrMagnitude() < hatchRadiusSqr;
    if (onHatch || HasDrivenBack()) FoldIn();
}

void ServerSentry::SetVisibleByTeam(Common::Team team) {
    // The extra second after folding in leaves time for the sentry to be seen closing.
    if (ActiveNpc() || SecondsAtRest() < foldingSeconds) ServerNpc::SetVisibleByTeam(team);
}

void ServerSentry::OnNetworkSync() {
    if (ActiveNpc()) ServerNpc::OnNetworkSync();
}

void ServerSentry::InternOnDeathEvent() {
    // One that ends while folded in, as when its controller exchanges it for a higher level, does
    // not count as a kill.
    if (ActiveNpc()) HandleNpcKill(*this);
    ServerNpc::InternOnDeathEvent();
}

}  // namespace Vornholt::Game::Server
