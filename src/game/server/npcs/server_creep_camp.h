#pragma once

#include "game/core/records/objective_specifications.h"
#include "game/server/objects/server_map_object.h"

namespace Vornholt::Game::Server {

class CreepController;

/// Keeps a group of neutral creeps, and brings them back some time after the last one has died.
class ServerCreepCamp final : public ServerMapObject {
public:
    ServerCreepCamp(const Core::CreepCampSpecification& specification, const ObjectOrigin& origin);
    ~ServerCreepCamp() override;

    const Core::CreepCampSpecification& Specification() const override { return specification_; }

private:
    void OnTick() override;
    void InternOnDestroyEvent() override;

    const Core::CreepCampSpecification& specification_;
    std::unique_ptr<CreepController> creeps_;
};

}  // namespace Vornholt::Game::Server
