#pragma once

#include <optional>

#include "game/core/records/objective_specifications.h"
#include "game/server/objects/server_map_object.h"

namespace Vornholt::Game::Server {

/// Offers one power-up after the other to tanks that are damaged or drained.
class ServerPowerUpSpot final : public ServerMapObject {
public:
    ServerPowerUpSpot(const Core::PowerUpSpotSpecification& specification, const ObjectOrigin& origin);

    const Core::PowerUpSpotSpecification& Specification() const override { return specification_; }
    bool HasPowerUp() const { return currentPowerUp_.has_value(); }
    /// None while the spot is empty.
    const Core::PowerUpSpecification* CurrentPowerUp() const;
    /// Empties this spot for the rest of the match. Other spots of its specification stop respawning.
    void Deactivate();

    void ChangeModel(SceneObject* modelTemplate, const std::string& clientModelId = {}) override;
    void OnNetworkInstanceInitialized(IServerMapService& mapService, int32_t instanceId,
                                      ServerMapPlayer* owner) override;

private:
    void OnTick() override;
    void OnVisibilityChanged(Clients clients, bool visible) override;
    void InternOnDestroyEvent() override;
    void SpawnPowerUp();
    void OfferTo(ServerTank& tank);
    std::optional<uint32_t> NextSpawnTick() const;
    MessageToClient StateMessage() const;

    const Core::PowerUpSpotSpecification& specification_;
    Core::PowerUpRespawnMode respawnMode_;
    std::optional<size_t> currentPowerUp_;  // index into the list of its record
    std::optional<uint32_t> nextPowerUpSpawn_;
    Engine::Subscription visits_, gameStates_;
};

}  // namespace Vornholt::Game::Server
