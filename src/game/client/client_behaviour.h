#pragma once

#include <memory>
#include <vector>

#include "engine/core/component.h"
#include "engine/core/event.h"
#include "game/client/client_fwd.h"
#include "net/common/team.h"

namespace Vornholt::Game::Client {

/// The base of components in the match scene that need the match client. Who overrides `OnStart` or `OnDestroy` calls
/// the one of this class.
class ClientBehaviour : public Component {
public:
    /// Fails while there is no match client.
    static Client::ClientMapService& ClientMapService();
    /// None until the server has created it, and without a match client.
    static std::shared_ptr<ClientTank> PlayerTank();
    static Common::Team PlayerTeam();
    static const std::vector<std::shared_ptr<ClientMapObject>>& MapObjects();
    static const std::vector<std::shared_ptr<ClientUnit>>& AllUnits();
    /// Empty without a match client.
    static const std::vector<std::shared_ptr<ClientTank>>& AllTanks();

    void OnStart() override;
    void OnDestroy() override { playerTankCreated_.Reset(); }

protected:
    /// Not for a component that starts later than the tank: that one finds `PlayerTank` set.
    virtual void OnPlayerTankCreated() {}

private:
    Engine::Subscription playerTankCreated_;
};

}  // namespace Vornholt::Game::Client
