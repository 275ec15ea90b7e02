#pragma once

#include <cstddef>

#include "game/client/client_fwd.h"
#include "net/common/team.h"

namespace Vornholt::UI {
class MatchLoadingScreen;
}

namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient {
struct PlayerLoadingState;
struct Preload;
struct StartPhase;
}  // namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient

namespace Vornholt::Game::Client {

/// The client's side of the phases of a match: the loading screen, the preload, and the end with its summary.
class MatchFlow {
public:
    explicit MatchFlow(ClientMapService& mapService) : mapService_(mapService) {}

    void OnPreload(const FromServer::Preload& message);
    void OnPlayerLoadingState(const FromServer::PlayerLoadingState& message);
    void OnStartPhase(const FromServer::StartPhase& message);
    /// In every tick: tells the ad attribution how long a beginner has stayed.
    void ReportMinutesPlayed();

    /// False once the player can get back to the lobby without the game server.
    bool NeedsServer() const;

private:
    UI::MatchLoadingScreen* LoadingScreen() const;
    bool IsBeginnersMatch() const;
    void FinishMatch(Common::Team winner);
    void ShowResult(Common::Team winner);
    void FinishTutorial(Common::Team winner);

    ClientMapService& mapService_;
    size_t loadedPlayers_ = 0;
    bool loadingScreenClosed_ = false, finished_ = false;
    size_t reportedMilestones_ = 0;
};

}  // namespace Vornholt::Game::Client
