#include "client/context/client_context.h"
#include "engine/input/input.h"
#include "protocol/lobby/match_making.h"
#include "support/match/game_server_process.h"
#include "support/player/loopback_relay.h"
#include "support/player/match_fixture.h"

namespace Vornholt::Game::Client {
namespace {

using LongBadNetworkTest = MatchFixture;

TEST_F(LongBadNetworkTest, HeDrivesWithoutJumpsOverDatagramsThatAreLateOrLost) {
    player.KeepsRealTime = true;
    Dev::DevLobbySettings& lobby = player.Lobby().Settings();
    lobby.TeamSize = 1;
    lobby.Matches = "dedicated";
    lobby.UseUdp = true;
    const int32_t port = Server::GameServerProcess::FreePort();
    const Server::GameServerProcess gameServer(Server::GameServerProcess::ConfigurationFor(player.Lobby().CorePort()),
                                               port);
    LoopbackRelay relay(LoopbackRelay::Transport::Datagrams, port);
    relay.RoundTrip = 0.06;  // with the waits for a frame on the way, that makes 150 ms or more
    relay.Jitter = 0.02;
    relay.Loss = 0.05;
    player.BeforeFrame = [&] { relay.Take(), relay.Deliver(0); };
    player.RequestMatch();
    ClientContext::Current().DataContext.MatchMakeResponse->Port = relay.Port();
    player.WaitForOwnTank();
    player.Wait(3);

    const float tick = Match().SecondsPerTick();
    float longestStep = 0, driven = 0;
    for (int round = 0; round < 4; ++round) {
        for (const char* key : {"W", "D", "S", "A"}) {
            Engine::Input::SetKey(key, true);
            for (int step = 0; step < 40; ++step) {
                const Vector3 before = Tank().ShownPosition();
                player.Wait(tick);
                longestStep = std::max(longestStep, Distance(before, Tank().ShownPosition()));
                driven += Distance(before, Tank().ShownPosition());
            }
            Engine::Input::SetKey(key, false);
        }
    }
    std::cout << "round trip " << Match().SimulationPing() << " s, " << relay.Down().Lost << " lost, " << driven
              << " m driven, longest step " << longestStep << " m\n";
    EXPECT_GT(relay.Down().Lost, 5);
    EXPECT_GT(driven, 40);
    EXPECT_LT(longestStep, 1.5f);
    player.BeforeFrame = nullptr;
}

}  // namespace
}  // namespace Vornholt::Game::Client
