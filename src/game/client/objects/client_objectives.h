#pragma once

#include <vector>

#include "game/client/objects/client_map_object.h"
#include "game/core/records/objective_specifications.h"

namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient {
struct PowerUpSpotState;
struct ResearchSpotState;
}  // namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient

// The fixed parts of a map that can be neither captured nor destroyed.
namespace Vornholt::Game::Client {

/// Lets the player's tank buy research while it stands there and its team holds the objective of the spot.
class ClientResearchSpot final : public ClientMapObject {
public:
    ClientResearchSpot(ClientMapService& mapService, const Core::ResearchSpotSpecification& specification);

    /// The skill that was last bought here is running.
    bool SkillActive() const { return skillActive_; }
    /// None in the place of a link that leads nowhere.
    std::vector<const Core::ResearchSkillSpecification*> Research() const;
    /// None when the spot belongs to no objective, or that is not known yet.
    std::shared_ptr<ClientCaptureableObject> CapturableObject() const;
    void BuyResearch(const ClientTank& tank, const std::string& researchId);

    void Create(const Core::MapObjectSetup& setup) override;
    void OnNetworkInstanceInitialized(int32_t instanceId, int32_t owner) override;
    void OnNetworkInstanceRemoved() override;

private:
    void OnResearchSpotState(const FromServer::ResearchSpotState& message);
    void OnTick();

    const Core::ResearchSpotSpecification& specification_;
    bool skillActive_ = false, playerInRadius_ = false;
    std::vector<Ref<Engine::SphereCollider>> spheres_;
    mutable std::weak_ptr<ClientCaptureableObject> capturableObject_;
};

/// Shows the power-up that waits there, or a placeholder that counts down to the next one.
class ClientPowerUpSpot final : public ClientMapObject {
public:
    ClientPowerUpSpot(ClientMapService& mapService, const Core::PowerUpSpotSpecification& specification);

private:
    void OnPowerUpSpotState(const FromServer::PowerUpSpotState& message);
    void ShowPowerUp(const Core::PowerUpSpecification* powerUp);
    void ShowPlaceholder(bool deactivated);
    void InternOnDestroyEvent() override;

    const Core::PowerUpSpotSpecification& specification_;
    const Core::PowerUpSpecification* currentPowerUp_ = nullptr;
    Ref<SceneObject> currentPowerUpModel_, placeholder_;
};

/// A team's home. Until the match begins it keeps the player's tank inside, as the server does.
class ClientBase final : public ClientMapObject {
public:
    ClientBase(ClientMapService& mapService, const Core::BaseSpecification& specification)
        : ClientMapObject(mapService, specification), specification_(specification) {}

    void OnNetworkInstanceInitialized(int32_t instanceId, int32_t owner) override;
    void OnNetworkInstanceRemoved() override;

private:
    void OnTick();

    const Core::BaseSpecification& specification_;
};

class ClientBaseBarrier final : public ClientMapObject {
public:
    using ClientMapObject::ClientMapObject;
};

class ClientHideout final : public ClientMapObject {
public:
    using ClientMapObject::ClientMapObject;

    const std::string& HideoutId() const { return SpecificationId(); }

private:
    void OnContactBroken(const FromServer::ContactBroken&) override {}
};

class ClientCreepCamp final : public ClientMapObject {
public:
    using ClientMapObject::ClientMapObject;
};

}  // namespace Vornholt::Game::Client
