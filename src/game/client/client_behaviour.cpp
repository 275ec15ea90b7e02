/*
 * Gives scene components static access to the match client, looked up anew through `ClientMapMain`
 * at each call because it comes and goes with the match. `PlayerTank` and `AllTanks` answer with
 * null or an empty list when there is none, while the other queries throw. `OnStart` also
 * subscribes the component to the creation of tanks, which feeds the hook `OnPlayerTankCreated`.
 */
#include "game/client/client_behaviour.h"

#include "game/client/client_map_main.h"
#include "game/client/client_map_service.h"
#include "game/client/objects/client_map_object.h"

namespace Vornholt::Game::Client {

ClientMapService& ClientBehaviour::ClientMapService() {
    if (auto* service = ClientMapMain::FindService()) return *service;
    throw std::logic_error("ClientMapService was not initialized.");
}

std::shared_ptr<ClientTank> ClientBehaviour::PlayerTank() {
    const auto* service = ClientMapMain::FindService();
    return service ? service->PlayerTank() : nullptr;
}

Common::Team ClientBehaviour::PlayerTeam() { return ClientMapService().PlayerTeam(); }
const std::vector<std::shared_ptr<ClientMapObject>>& ClientBehaviour::MapObjects() {
    return ClientMapService().MapObjects();
}
const std::vector<std::shared_ptr<ClientUnit>>& ClientBehaviour::AllUnits() { return ClientMapService().AllUnits(); }

const std::vector<std::shared_ptr<ClientTank>>& ClientBehaviour::AllTanks() {
    // The result is a reference, so the empty list must be static; a plain local would be gone
    // when the caller reads it.
    static const std::vector<std::shared_ptr<ClientTank>> none;
    const auto* service = ClientMapMain::FindService();
    return service ? service->AllTanks() : none;
}

void ClientBehaviour::OnStart() {
    auto* service = ClientMapMain::FindService();
    // A component that starts before the match client exists stays without a subscription.
    if (!service) return;
    playerTankCreated_ = service->OnTankInstantiateNotification.Subscribe([this](ClientMapObject& object, int32_t) {
        // Lets through the player's own tank only. The lambda holds `this`, which is why
        // `OnDestroy` has to reset the subscription.
        if (object.Mine() && object.AsTank()) OnPlayerTankCreated();
    });
}

}  // namespace Vornholt::Game::Client
