#pragma once

#include <cstddef>

#include "game/client/client_fwd.h"
#include "net/common/team.h"

namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient {
struct Preload;
struct StartPhase;
}  // namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient

namespace Vornholt::Game::Client {

/// The client's side of the phases of a match: the preload, the clock, and what the lobby hears of the end.
class MatchFlow {
public:
    explicit MatchFlow(ClientMapService& mapService) : mapService_(mapService) {}

    void OnPreload(const FromServer::Preload& message);
    void OnStartPhase(const FromServer::StartPhase& message);
    /// In every tick: tells the ad attribution how long a beginner has stayed.
    void ReportMinutesPlayed();

    /// False once the player can get back to the lobby without the game server.
    bool NeedsServer() const;

private:
    bool IsBeginnersMatch() const;
    void FinishMatch(Common::Team winner);
    void FinishBattle(Common::Team winner);
    void FinishTutorial(Common::Team winner);

    ClientMapService& mapService_;
    bool finished_ = false;
    size_t reportedMilestones_ = 0;
};

}  // namespace Vornholt::Game::Client
