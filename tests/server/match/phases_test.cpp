#include "protocol/match/server_to_client/match_flow.h"
#include "support/match/match_harness.h"
namespace Vornholt::Game::Server {
TEST(Phases, Start) {
    MatchHarness match;
    match.KeepOnlyMapObjects();
    match.AddPlayer(Common::Team::Team01);
    match.Start();
    match.Run(1);
}
}  // namespace Vornholt::Game::Server
