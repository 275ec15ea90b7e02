/*
 * Runs a creep camp as a map object whose tick and destruction are passed on to its controller
 * before the base class acts. The controller clears out dead creeps, counts down once none are
 * left, and then spawns the whole list of the specification.
 */
#include "game/server/npcs/server_creep_camp.h"

#include "engine/physics/collider.h"
#include "game/server/i_server_map_service.h"
#include "game/server/npcs/npc_controller.h"
#include "game/server/npcs/server_npc.h"

namespace Vornholt::Game::Server {

namespace {
const ServerObjectEntry<ServerCreepCamp, Core::CreepCampSpecification> creepCampEntry;
}

ServerCreepCamp::ServerCreepCamp(const Core::CreepCampSpecification& specification, const ObjectOrigin& origin)
    : ServerMapObject(specification, origin),
      specification_(specification),
      creeps_(std::make_unique<CreepController>(*this)) {
    AddKind<ServerCreepCamp>();
}

ServerCreepCamp::~ServerCreepCamp() = default;

void ServerCreepCamp::OnTick() {
    creeps_->UpdateUnits();
    ServerMapObject::OnTick();
}

void ServerCreepCamp::InternOnDestroyEvent() {
    creeps_->Release();
    ServerMapObject::InternOnDestroyEvent();
}

CreepController::CreepController(ServerCreepCamp& camp)
    : NpcController(camp, false, 0, camp.Specification().CreepRangeCollider->Radius()), camp_(camp) {}

void CreepController::UpdateUnits() {
    DestroyUnitsIf(&ServerNpc::IsDead);
    // The countdown moves only while the camp is empty, since the subtraction is skipped
    // otherwise. It starts at 0, so the first tick fills the camp.
    if (Units().empty() && (secondsToRespawn_ -= camp_.MapService().SecondsPerTick()) <= 0) {
        const Core::CreepCampSpecification& specification = camp_.Specification();
        secondsToRespawn_ = specification.RespawnTimeSec;
        // Enemies of the last fight are forgotten before the new creeps join.
        StandDown();
        for (const auto& creep : specification.Creeps) Spawn(creep.Get(), specification.SpawnPoints);
    }
    UpdateGroup();
}

}  // namespace Vornholt::Game::Server
