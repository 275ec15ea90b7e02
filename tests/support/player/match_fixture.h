#pragma once

#include "engine/core/require.h"
#include "engine/core/scene_object.h"
#include "game/client/client_map_main.h"
#include "game/client/client_map_service.h"
#include "game/client/control/tank_player_controller.h"
#include "game/client/objects/client_tank.h"
#include "game/server/i_server_map_service.h"
#include "game/server/objects/server_tank.h"
#include "support/player/test_player.h"

namespace Vornholt::Game::Client {

enum class ControlType : int32_t;

/// The test player in a local match. Since its server runs in this process, a test can also arrange things there, and
/// compare what both sides believe.
class MatchFixture : public testing::Test {
protected:
    /// Open ground in the middle of the map, out of reach of all towers.
    static constexpr Vector3 square{235, 0.05f, 225};

    /// Enters a match of so many tanks a side, and begins it at once.
    void Play(int32_t teamSize = 1, const std::string& tankId = "Tank024");
    /// The same where nothing moves or shoots unless the test makes it. The player's tank stands on the `square`.
    void PlayInPeace(int32_t teamSize = 1);
    void MakePeace();
    /// Moves it on the server, and waits for the client to hear of it.
    void Put(Server::ServerTank& tank, const Vector3& position);
    /// Every unit that the client hears of has the server's hull, modifiers and items, and there are no others.
    void ExpectSameAsOnServer();

    static ClientMapService& Match() { return Engine::Require(ClientMapMain::FindService()); }
    static ClientTank& Tank() { return Engine::Require(Match().PlayerTank()); }
    static TankPlayerController& Controller() { return TankPlayerController::Current(); }
    static Server::IServerMapService& Host() { return Server::IServerMapService::Current(); }
    static Server::ServerTank& HostTank() { return OnHost(Tank()); }
    static Server::ServerTank& HostEnemy();
    static Server::ServerTank& OnHost(const ClientTank& tank);
    static ClientTank& OnClient(const Server::ServerTank& tank);
    /// In pixels.
    static Vector2 OnScreen(const Vector3& position);
    static bool HasDrawnParts(const ClientMapObject& object);

    TestPlayer player;
};

}  // namespace Vornholt::Game::Client
