#pragma once

#include "game/server/objectives/server_captureable_object.h"

namespace Vornholt::Game::Server {

/// Spots for its team whatever is inside its observer areas, and marks the enemies inside its triggers.
class ServerObserverSpot final : public ServerCaptureableObject {
public:
    ServerObserverSpot(const Core::ObserverSpotSpecification& specification, const ObjectOrigin& origin);

    bool TestSpotting(const ServerMapObject& other) const override;
    void OnNetworkInstanceInitialized(IServerMapService& mapService, int32_t instanceId,
                                      ServerMapPlayer* owner) override;

private:
    struct Visitor {
        std::weak_ptr<ServerModifiableObject> Object;
        int32_t Contacts = 0;  // triggers may overlap
    };

    void OnTeamChange(Common::Team before, Common::Team now) override;
    void InternOnDestroyEvent() override;
    void OnEnter(ServerModifiableObject& object);
    void OnExit(ServerModifiableObject& object);
    /// Whether the spot marks the object while it belongs to that team.
    bool Marks(Common::Team team, const ServerModifiableObject& object) const;

    const Core::ObserverSpotSpecification& specification_;
    std::map<int32_t, Visitor> visitors_;  // by instance id
    std::vector<Engine::Subscription> reports_;
};

}  // namespace Vornholt::Game::Server
