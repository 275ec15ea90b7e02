#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <map>
#include <random>

#include "client/context/client_context.h"
#include "engine/input/input.h"
#include "protocol/lobby/match_making.h"
#include "support/match/game_server_process.h"
#include "support/player/match_fixture.h"

namespace Vornholt::Game::Client {
namespace {

/// Passes datagrams between one client and a server on loopback: late, out of order, and one in twenty not at all.
class LossyRelay {
public:
    explicit LossyRelay(int32_t serverPort) : server_(Loopback(serverPort)) {
        sockaddr_in own = Loopback(0);
        socklen_t size = sizeof own;
        EXPECT_EQ(bind(socket_, reinterpret_cast<sockaddr*>(&own), size), 0);
        getsockname(socket_, reinterpret_cast<sockaddr*>(&own), &size);
        Port = ntohs(own.sin_port);
    }
    ~LossyRelay() { close(socket_); }

    int32_t Port = 0, Lost = 0;

    void Step() {
        const double now = Engine::Clock::Steady();
        char bytes[65536];
        sockaddr_in sender{};
        socklen_t size = sizeof sender;
        for (ssize_t length; (length = recvfrom(socket_, bytes, sizeof bytes, MSG_DONTWAIT,
                                                reinterpret_cast<sockaddr*>(&sender), &size)) >= 0;) {
            const bool isFromServer = sender.sin_port == server_.sin_port;
            if (!isFromServer) client_ = sender;
            if (random_() % 20 == 0) {
                ++Lost;
                continue;
            }
            // With the waits for a frame on the way, that makes a round trip of 150 ms or more.
            waiting_.insert({now + std::uniform_real_distribution(0.0, 0.03)(random_),
                             {isFromServer ? client_ : server_, {bytes, size_t(length)}}});
        }
        for (; !waiting_.empty() && waiting_.begin()->first <= now; waiting_.erase(waiting_.begin())) {
            const auto& [receiver, datagram] = waiting_.begin()->second;
            sendto(socket_, datagram.data(), datagram.size(), 0, reinterpret_cast<const sockaddr*>(&receiver), size);
        }
    }

private:
    static sockaddr_in Loopback(int32_t port) { return {AF_INET, htons(uint16_t(port)), {htonl(INADDR_LOOPBACK)}, {}}; }

    const int socket_ = socket(AF_INET, SOCK_DGRAM, 0);
    sockaddr_in server_, client_{};
    std::multimap<double, std::pair<sockaddr_in, std::string>> waiting_;  // by the time of arrival
    std::mt19937 random_{1};
};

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
    LossyRelay relay(port);
    player.BeforeFrame = [&] { relay.Step(); };
    player.RequestMatch();
    ClientContext::Current().DataContext.MatchMakeResponse->Port = relay.Port;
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
    std::cout << "round trip " << Match().SimulationPing() << " s, " << relay.Lost << " lost, " << driven
              << " m driven, longest step " << longestStep << " m\n";
    EXPECT_GT(relay.Lost, 5);
    EXPECT_GT(driven, 40);
    EXPECT_LT(longestStep, 1.5f);
    player.BeforeFrame = nullptr;
}

}  // namespace
}  // namespace Vornholt::Game::Client
