/*
 * Holds the behaviour of the objects in a team's base. The base itself keeps its team's tanks
 * inside the preparation area before the match, and during the match sends out marching creeps in
 * waves, timed by a planned tick and a count of creeps left. The barrier is made visible to the
 * player teams at its start. The defense switches its automatic attack on for one enemy tank at a
 * time, and the target tells from a configured modifier whether it can be harmed.
 */
#include "game/server/objectives/server_base.h"

#include "engine/core/scene_object.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "game/core/common_statics.h"
#include "game/core/modifiers/modifier_specification.h"
#include "game/core/records/effect_specifications.h"
#include "game/core/records/map_specification.h"
#include "game/core/scene/i_map.h"
#include "game/server/i_server_map_service.h"
#include "game/server/objects/server_tank.h"
#include "game/server/server_context.h"
#include "game/server/skills/auto_attack_skill_manager.h"

namespace Vornholt::Game::Server {

using Common::ServerMapState;

namespace {
const ServerObjectEntry<ServerBase, Core::BaseSpecification> baseEntry;
const ServerObjectEntry<ServerBaseBarrier, Core::BaseBarrierSpecification> barrierEntry;
const ServerObjectEntry<ServerBaseDefense, Core::BaseDefenseSpecification> defenseEntry;
const ServerObjectEntry<ServerBaseTarget, Core::BaseTargetSpecification> targetEntry;
}  // namespace

// --- ServerBase

ServerBase::ServerBase(const Core::BaseSpecification& specification, const ObjectOrigin& origin)
    : ServerMapObject(specification, origin),
      EnableMarchingCreeps(origin.MapService.GameMode() != Common::GameMode::Tutorial1),
      specification_(specification),
      nextMarchingCreepSpawnTick_(origin.MapService.TickIn(specification.spawnMarchingCreepsInitialDelay)),
      creepsLeftInWave_(specification.CreepWaveSize) {
    AddKind<ServerBase>();
}

void ServerBase::SetNextMarchingCreepsSpawnOffset(float seconds) {
    // Counts from the current tick and replaces whatever spawn time was planned before.
    nextMarchingCreepSpawnTick_ = MapService().TickIn(seconds);
}

void ServerBase::OnTick() {
    ServerMapObject::OnTick();
    if (!ServerContext::Current().DisableSpawnLocations()) KeepTanksInPreparationArea();
    if (EnableMarchingCreeps) UpdateWaves();
}

void ServerBase::KeepTanksInPreparationArea() {
    Engine::SphereCollider* area = specification_.preparationPhaseArea.Get();
    if (!area) return;
    const bool preparing = MapService().GameState() == ServerMapState::PreparationPhase;
    // Set before the return below, so that the collider is also switched off once the phase is
    // over.
    area->SetEnabled(preparing);
    if (!preparing) return;

    const Vector3 center = area->Object()->Position();
    std::vector<Engine::Collider*> areas;
    for (const auto& tank : MapService().GetTanksOfTeam(Team())) {
        const Vector3 offset = tank->Position() - center;
        if (offset.Magnitude() <= area->Radius()) continue;
        // A sphere of radius 0 asks which areas of this layer contain the tank's own position.
        // Inside one of them, a tank may stand beyond the main sphere.
        Engine::Physics::OverlapSphere(tank->Position(), 0, Core::CommonStatics::PreparationPhaseAreaLayerMask, areas);
        // Put back on the edge in the direction in which it left: with radius 50, a tank 60 east
        // of the center lands 50 east. The offset is longer than the radius here, so it has a
        // direction to normalize.
        if (areas.empty()) tank->SetPosition(center + offset.Normalized() * area->Radius());
    }
}

void ServerBase::UpdateWaves() {
    // Reached on the tick after a wave's last creep, where the long pause replaces the short
    // interval set by that spawn. With a wave of 3, an interval of 1 s and a pause of 30 s, creeps
    // come at about 0, 1 and 2 s, and the next wave at about 32 s.
    if (creepsLeftInWave_ <= 0) {
        creepsLeftInWave_ = specification_.CreepWaveSize;
        SetNextMarchingCreepsSpawnOffset(specification_.spawnMarchingCreepsWaveIntervalSec);
        return;
    }
    // The planned tick may pass while the match is not running; the next creep then comes on the
    // first tick that allows it.
    if (!specification_.enableMarchingCreeps || MapService().GameState() != ServerMapState::InMatch ||
        CurrentTick() < nextMarchingCreepSpawnTick_) {
        return;
    }
    // Planned before the attempt, so a failed spawn is tried again after the interval and not on
    // every tick.
    SetNextMarchingCreepsSpawnOffset(specification_.spawnMarchingCreepsIntervalSec);
    SpawnMarchingCreep();
}

void ServerBase::SpawnMarchingCreep() {
    IServerMapService& match = MapService();
    const SceneObject* location = match.GetSpawnLocationForCreeps(Team());
    if (!location) return;
    // Counted only once a location is known, so a failed attempt does not shorten the wave.
    --creepsLeftInWave_;
    const auto create = [&](const Core::MapObjectSpecification* specification, const std::string& name) {
        return match.CreateObject(nullptr, specification, name, location->Position(), location->Rotation(), Team(),
                                  Shared());
    };
    const auto creep =
        Server::As<ServerUnit>(create(specification_.marchingCreepSpecificationLink.Get(), "Marching Creep"));
    create(specification_.spawnEffectSpecificationLink.Get(), "Marching Creep Spawn Effect");

    const auto& teamWipe = match.Map().MapSpecification().TeamWipeModifier;
    const auto enjoysIt = [&](const auto* player) { return player->Tank && player->Tank->HasModifier(teamWipe->Id); };
    // One player whose tank has the modifier is enough for the creep to receive it. The null test
    // has to stand first, since the lambda reads the modifier's id.
    if (teamWipe && std::ranges::any_of(match.GetPlayersOfTeam(Team()), enjoysIt))
        creep->AddModifier(*teamWipe, *creep);
}

// --- ServerBaseBarrier

ServerBaseBarrier::ServerBaseBarrier(const Core::BaseBarrierSpecification& specification, const ObjectOrigin& origin)
    : ServerMapObject(specification, origin) {
    AddKind<ServerBaseBarrier>();
}

void ServerBaseBarrier::Init() {
    ServerMapObject::Init();
    for (const auto team : Common::Teams::PlayerTeams) SetVisibleByTeam(team);
}

// --- ServerBaseDefense

ServerBaseDefense::ServerBaseDefense(const Core::BaseDefenseSpecification& specification, const ObjectOrigin& origin)
    : ServerUnit(specification, origin) {
    AddKind<ServerBaseDefense>();
}

bool ServerBaseDefense::CanAttack(const ServerTank& tank) const {
    return Common::TeamExtensions::IsEnemyPlayerTeam(Team(), tank.Team()) && tank.IsAlive() &&
           Distance(tank.Position(), Position()) <= AttackRange();
}

void ServerBaseDefense::OnTick() {
    ServerUnit::OnTick();
    const auto attack = AutoAttack();
    if (!attack || IsDead()) return;
    if (attack->AutoAttackEnabled()) {
        const auto* target = Server::As<ServerTank>(attack->Target());
        // The target is kept as long as it can be attacked, even if another tank comes nearer.
        if (target && CanAttack(*target)) return;
        attack->SetTarget(nullptr);
        attack->SetAutoAttackEnabled(false);
        // The search for a new target waits for the next tick.
        return;
    }
    for (const auto& tank : MapService().Tanks()) {
        if (!CanAttack(*tank)) continue;
        // Takes the first tank in the match's order that can be attacked, not the nearest.
        attack->SetTarget(tank.get());
        attack->SetAutoAttackEnabled(true);
        return;
    }
}

// --- ServerBaseTarget

ServerBaseTarget::ServerBaseTarget(const Core::BaseTargetSpecification& specification, const ObjectOrigin& origin)
    : ServerUnit(specification, origin) {
    AddKind<ServerBaseTarget>();
}

bool ServerBaseTarget::IsVulnerable() const {
    const auto& bots = ServerContext::Current().ServerConfigurationFixed->UlmorUtilityAIConfiguration;
    // Without the configuration or its modifier the target counts as vulnerable; otherwise it does
    // only while it does not carry that modifier.
    return !bots || !bots->BaseTargetModifier || !HasModifier(bots->BaseTargetModifier->Id);
}

}  // namespace Vornholt::Game::Server
