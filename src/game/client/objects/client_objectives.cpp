/*
 * Runs the research spots, power-up spots and bases of a map on the client. Research spots and
 * bases listen to the simulation tick from their network registration until their removal, and
 * compare the player tank's position with their areas. A research spot thereby sets or clears the
 * tank's current spot, while a base holds its own team's tank inside during preparation. Power-up
 * spots do not tick: a server state message swaps their model and placeholder.
 */
#include "game/client/objects/client_objectives.h"

#include <algorithm>

#include "client/context/client_context.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "game/client/client_map_service.h"
#include "game/client/objects/client_control_point.h"
#include "game/client/objects/client_tank.h"
#include "game/client/objects/pooled_objects.h"
#include "game/core/common_statics.h"
#include "game/core/visuals/unit_behaviours.h"
#include "game/server/server_context.h"
#include "protocol/match/client_to_server/instance_messages.h"
#include "protocol/match/server_to_client/objectives.h"
#include "protocol/match/server_to_client/research.h"

namespace Vornholt::Game::Client {

// --- Research spots

ClientResearchSpot::ClientResearchSpot(ClientMapService& mapService,
                                       const Core::ResearchSpotSpecification& specification)
    : ClientMapObject(mapService, specification), specification_(specification) {
    Handle(&ClientResearchSpot::OnResearchSpotState);
}

void ClientResearchSpot::Create(const Core::MapObjectSetup& setup) {
    ClientMapObject::Create(setup);
    // The spheres are gathered once, after the base class has set up the object, and OnTick tests
    // each reference before using it.
    for (auto* sphere : unitObject_->GetComponentsInChildren<Engine::SphereCollider>()) spheres_.emplace_back(sphere);
}

void ClientResearchSpot::OnNetworkInstanceInitialized(int32_t instanceId, int32_t owner) {
    ClientMapObject::OnNetworkInstanceInitialized(instanceId, owner);
    mapService_.OnSimulationTick().Add(this, &ClientResearchSpot::OnTick);
}

void ClientResearchSpot::OnNetworkInstanceRemoved() {
    mapService_.OnSimulationTick().Remove(this, &ClientResearchSpot::OnTick);
    ClientMapObject::OnNetworkInstanceRemoved();
}

void ClientResearchSpot::OnResearchSpotState(const FromServer::ResearchSpotState& message) {
    skillActive_ = message.SkillActive;
}

std::vector<const Core::ResearchSkillSpecification*> ClientResearchSpot::Research() const {
    std::vector<const Core::ResearchSkillSpecification*> research;
    for (const auto& link : specification_.Research) research.push_back(link.Get());
    return research;
}

std::shared_ptr<ClientCaptureableObject> ClientResearchSpot::CapturableObject() const {
    // The found object is kept only weakly, so the spot does not prolong its life. A search runs
    // again while nothing is cached, which covers an objective that appears after the spot.
    if (capturableObject_.expired() && specification_.CapturableObject) {
        const auto& all = mapService_.AllCapturableObjects();
        const auto found =
            std::ranges::find(all, specification_.CapturableObject->Id, &ClientMapObject::SpecificationId);
        if (found != all.end()) capturableObject_ = *found;
    }
    return capturableObject_.lock();
}

void ClientResearchSpot::BuyResearch(const ClientTank& tank, const std::string& researchId) {
    auto request = std::make_shared<ToServer::PurchaseResearch>();
    request->InstanceId = tank.InstanceId();
    request->ResearchSpotInstanceId = InstanceId();
    request->ResearchSkillId = researchId;
    mapService_.Send(std::move(request));
}

void ClientResearchSpot::OnTick() {
    const auto& tank = mapService_.PlayerTank();
    if (!tank) return;
    bool isOpen = std::ranges::any_of(spheres_, [&](const auto& sphere) {
        return sphere &&
               Distance(sphere->Object()->Position() + sphere->Center(), tank->Position()) <= sphere->Radius();
    });
    // The objective is looked up only when the tank stands in a sphere. A spot for which none is
    // found stays open to either team.
    if (const auto objective = isOpen ? CapturableObject() : nullptr)
        isOpen = objective->Team() == mapService_.PlayerTeam();

    // Only a change goes further, so standing in the spot does not set it again on every tick.
    // Losing the objective while inside counts as leaving.
    if (std::exchange(playerInRadius_, isOpen) == isOpen) return;
    if (isOpen) {
        tank->SetCurrentResearchSpot(Shared(*this));
    } else if (tank->CurrentResearchSpot().get() == this) {
        // Another spot may have become current in the meantime, so a spot clears only its own
        // entry.
        tank->SetCurrentResearchSpot(nullptr);
    }
}

// --- Power-up spots

ClientPowerUpSpot::ClientPowerUpSpot(ClientMapService& mapService, const Core::PowerUpSpotSpecification& specification)
    : ClientMapObject(mapService, specification), specification_(specification) {
    Handle(&ClientPowerUpSpot::OnPowerUpSpotState);
}

void ClientPowerUpSpot::OnPowerUpSpotState(const FromServer::PowerUpSpotState& message) {
    // A missing number becomes -1 and fails the range check below. With three power-ups, 0 to 2
    // are known, while -1 and 3 both lead to no power-up.
    const int32_t number = message.PowerUpNr.value_or(-1);
    const bool isKnown = 0 <= number && number < std::ssize(specification_.PowerUps);
    ShowPowerUp(isKnown ? specification_.PowerUps[number].Get() : nullptr);
    // Must come after ShowPowerUp, because the placeholder gives way to a power-up model that is
    // already in place.
    ShowPlaceholder(message.Deactivated);
}

void ClientPowerUpSpot::ShowPowerUp(const Core::PowerUpSpecification* powerUp) {
    // Repeated messages about the same power-up keep the model that is standing there.
    if (std::exchange(currentPowerUp_, powerUp) == powerUp) return;
    Release(currentPowerUpModel_);
    if (!powerUp || !powerUp->Model) return;
    currentPowerUpModel_ = &TakeFromPoolBelow(mapService_, *powerUp->Model, *unitObject_);
    ApplyActivationState();
}

void ClientPowerUpSpot::ShowPlaceholder(bool deactivated) {
    // The old placeholder goes first, so one that is shown again starts its countdown from the
    // full PowerUpRespawnS.
    Release(placeholder_);
    if (deactivated || currentPowerUpModel_ || !specification_.respawnPlaceholderModel) return;
    placeholder_ = mapService_.WorldObjectPoolManager().GetFreeObject(*specification_.respawnPlaceholderModel,
                                                                      Position(), Rotation());
    if (auto* countdown = placeholder_->GetComponentInChildren<Core::MissingPowerUpEffekt>()) {
        countdown->StartEffekt(specification_.PowerUpRespawnS);
    }
}

void ClientPowerUpSpot::InternOnDestroyEvent() {
    // The spot holds these two itself, so it releases them before the base class does its part.
    Release(placeholder_);
    Release(currentPowerUpModel_);
    ClientMapObject::InternOnDestroyEvent();
}

// --- Bases

void ClientBase::OnNetworkInstanceInitialized(int32_t instanceId, int32_t owner) {
    ClientMapObject::OnNetworkInstanceInitialized(instanceId, owner);
    mapService_.OnSimulationTick().Add(this, &ClientBase::OnTick);
}

void ClientBase::OnNetworkInstanceRemoved() {
    mapService_.OnSimulationTick().Remove(this, &ClientBase::OnTick);
    ClientMapObject::OnNetworkInstanceRemoved();
}

void ClientBase::OnTick() {
    const ClientContext& context = ClientContext::Current();
    const bool isPreparing = context.Phase == Common::ServerMapState::PreparationPhase;
    if (SceneObject* fence = ModelObject() ? ModelObject()->FindChild("PreparationFence") : nullptr) {
        // Set on every tick, before the early returns, so that the fence also disappears once the
        // preparation phase is over.
        fence->SetActive(isPreparing);
    }
    if (!isPreparing) return;
    // A local game can lift the restriction through its server's settings; the server context is
    // read only when running locally.
    if (context.RunLocal() && Server::ServerContext::Current().DisableSpawnLocations()) return;
    const auto& tank = mapService_.PlayerTank();
    const auto& area = specification_.preparationPhaseArea;
    if (!tank || tank->Team() != Team() || !area) return;

    const Vector3 center = area->Object()->Position(), outwards = tank->Position() - center;
    // Past this line the tank is away from the centre, so the direction normalized below has a
    // length.
    if (outwards.Magnitude() <= area->Radius()) return;
    std::vector<Engine::Collider*> areas;
    // A sphere of radius 0 tests just the tank's own point. If it lies in any collider of the
    // preparation layer, the tank may stay although it is outside the round area. Otherwise it
    // goes back to the edge in the same direction: with a radius of 10, a tank 12 away is put 10
    // away.
    Engine::Physics::OverlapSphere(tank->Position(), 0, Core::CommonStatics::PreparationPhaseAreaLayerMask, areas);
    if (areas.empty()) tank->SetPosition(center + outwards.Normalized() * area->Radius());
}

}  // namespace Vornholt::Game::Client
