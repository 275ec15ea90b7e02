#pragma once

#include "game/core/records/npc_specifications.h"
#include "game/core/records/objective_specifications.h"
#include "game/server/objects/server_unit.h"

namespace Vornholt::Game::Server {

/// A team's home: it keeps the team's tanks in until the match begins, and then sends waves of marching creeps.
class ServerBase final : public ServerMapObject {
public:
    ServerBase(const Core::BaseSpecification& specification, const ObjectOrigin& origin);

    bool EnableMarchingCreeps;
    /// The next creep comes so many seconds from now.
    void SetNextMarchingCreepsSpawnOffset(float seconds);

private:
    void OnTick() override;
    void KeepTanksInPreparationArea();
    void UpdateWaves();
    void SpawnMarchingCreep();

    const Core::BaseSpecification& specification_;
    uint32_t nextMarchingCreepSpawnTick_;
    int32_t creepsLeftInWave_;
};

class ServerBaseBarrier final : public ServerMapObject {
public:
    ServerBaseBarrier(const Core::BaseBarrierSpecification& specification, const ObjectOrigin& origin);
    void Init() override;
};

/// Shoots at the first enemy tank in range until that one is dead or gone.
class ServerBaseDefense final : public ServerUnit {
public:
    ServerBaseDefense(const Core::BaseDefenseSpecification& specification, const ObjectOrigin& origin);

private:
    void OnTick() override;
    bool CanAttack(const ServerTank& tank) const;
};

/// Its destruction ends a skirmish.
class ServerBaseTarget final : public ServerUnit, public Core::IDestructibleBuilding {
public:
    ServerBaseTarget(const Core::BaseTargetSpecification& specification, const ObjectOrigin& origin);

    /// For bots: it lacks the modifier that protects it.
    bool IsVulnerable() const;
};

}  // namespace Vornholt::Game::Server
