#pragma once

#include <memory>
#include <string>

#include "engine/core/component.h"
#include "game/core/engine_names.h"
#include "server/match/lobby_core_link.h"

namespace Vornholt::Game::Server {

class ServerContext;

/// Where players come to, and where the server listens, from "public_interface.json" in the working folder. False
/// without that file. Fails, and changes nothing, for a mistake in it.
bool LoadPublicInterface(ServerContext& context);

/// Where a game server waits between two matches, on the object "_Main" of the scene "ServerLauncher": it reads its
/// configuration, tells the lobby core that it is free, and loads the map when it is given a match.
class ServerLauncherMain final : public Component {
public:
    /// Fails during a match.
    static ServerLauncherMain& Current();

    void OnWake() override;
    void OnStart() override;
    void OnFixedStep() override;
    void OnDestroy() override;

private:
    Engine::Routine Start();
    /// Takes the bundles of the update address that are newer than this build.
    Engine::Routine UpdateAssetBundles();
    void WaitForMatch();

    std::string loadingError_;
    std::unique_ptr<LobbyCoreLink> lobbyCore_;
};

}  // namespace Vornholt::Game::Server
