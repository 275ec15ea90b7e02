/*
 * Plays against a separate game server process over relays that delay and lose datagrams. The
 * first test drives a full client and measures how far its tank moves on screen from tick to tick.
 * The second connects eight light clients that have no scenes, each behind a relay of its own, and
 * watches their round trips. Nothing runs in the background for those clients: the test's wait
 * loop pumps the lobby, the datagram worker and the players, so time must be spent through it.
 */
#include <thread>

#include "client/context/client_context.h"
#include "engine/core/time.h"
#include "engine/input/input.h"
#include "net/link/datagram_connection.h"
#include "net/link/datagram_worker.h"
#include "net/link/generic_client.h"
#include "protocol/lobby/match_making.h"
#include "protocol/match/client_to_server/instance_messages.h"
#include "protocol/match/client_to_server/match_service_messages.h"
#include "protocol/match/server_to_client/match_flow.h"
#include "protocol/match/server_to_client/units.h"
#include "support/match/game_server_process.h"
#include "support/match/scripted_lobby_core.h"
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
    // The port is chosen first because both the server and the relay need it.
    const int32_t port = Server::GameServerProcess::FreePort();
    const Server::GameServerProcess gameServer(Server::GameServerProcess::ConfigurationFor(player.Lobby().CorePort()),
                                               port);
    LoopbackRelay relay(LoopbackRelay::Transport::Datagrams, port);
    relay.RoundTrip = 0.06;  // with the waits for a frame on the way, that makes 150 ms or more
    relay.Jitter = 0.02;
    relay.Loss = 0.05;
    // The relay moves datagrams when it is told to, here once before each frame. The hook refers
    // to the local relay, so it is taken off again before the test ends.
    player.BeforeFrame = [&] { relay.Take(), relay.Deliver(0); };
    player.RequestMatch();
    // The answer names the server's own port. It is replaced before the client connects, or the
    // datagrams would go past the relay and the line would be perfect.
    ClientContext::Current().DataContext.MatchMakeResponse->Port = relay.Port();
    player.WaitForOwnTank();
    player.Wait(3);

    const float tick = Match().SecondsPerTick();
    float longestStep = 0, driven = 0;
    // Four rounds of four keys with 40 steps each make 640 ticks. W and S as well as D and A are
    // opposites, so the tank stays in the same area.
    for (int round = 0; round < 4; ++round) {
        for (const char* key : {"W", "D", "S", "A"}) {
            Engine::Input::SetKey(key, true);
            for (int step = 0; step < 40; ++step) {
                // The shown position is compared over a single tick, so a sudden correction
                // appears as one long step instead of vanishing in an average.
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
    // Without real losses the test would prove nothing.
    EXPECT_GT(relay.Down().Lost, 5);
    // A tank that stands still would pass the check for jumps. 40 m over 640 ticks is an average
    // of about 6 cm a tick, far below the 1.5 m allowed for a single step.
    EXPECT_GT(driven, 40);
    EXPECT_LT(longestStep, 1.5f);
    player.BeforeFrame = nullptr;
}

/// Fights at the far end of a bad line, without a client's scenes: eight of those would be too much for one machine.
class DistantPlayer {
public:
    // The handler is set before connecting, so no message can arrive unheard. It holds a pointer
    // to this object, which must therefore stay where it was built.
    DistantPlayer(const std::string& token, int32_t serverPort)
        : token_(token), line_(LoopbackRelay::Transport::Datagrams, serverPort) {
        line_.RoundTrip = 0.25;
        line_.Loss = 0.05;
        link_.EventActions.SetAction<Net::MessageReceivedEventArgs>(
            [this](const auto& event) { Hear(*event.Message); });
        link_.Connect("127.0.0.1", line_.Port());
    }

    bool IsConnected() const { return link_.ConnectionState() == Net::ClientConnectionState::Connected; }
    float LongestRoundTrip() const { return longestRoundTrip_; }

    // The token doubles as the name. It has to be one of those announced to the server in
    // BeginMatch.
    void LogIn() {
        ToServer::Login login;
        login.OneTimeToken = login.playerName = token_;
        Send(login);
    }
    void Poll() {
        line_.Take();
        line_.Deliver(0);
        link_.ProcessEvents();
    }
    /// Drives out of the base and then to and fro among the others, and shoots at one after the other.
    void Act(int turn) {
        // The question goes out even before the tank is known, so round trips are measured from
        // the first turn. The check below also keeps the choice of a target from dividing by zero.
        ToServer::TimeSyncRequest question;
        question.requestTime = Now();
        Send(question);
        if (tank_ == 0 || enemies_.empty()) return;

        ToServer::UnitMovementMotorCommand drive;
        drive.InstanceId = tank_;
        drive.System = Common::TargetingSystem::Movement;
        drive.TargetingType = Common::TargetingType::Direction;
        // For 90 turns it goes straight ahead, then it changes sides every four turns: turns 92 to
        // 95 go to -1, turns 96 to 99 to 1. The teams head in opposite directions along the third
        // axis, towards each other.
        drive.TargetDirection = {turn < 90      ? 0.f
                                 : turn % 8 < 4 ? 1.f
                                                : -1.f,
                                 0, team_ == Common::Team::Team01 ? 1.f : -1.f};
        drive.IsNewCommand = true;
        Send(drive);
        ToServer::ActivateUnitAutoAttack attack;
        attack.InstanceId = tank_;
        // The target changes every eight turns and wraps around: with three enemies, turn 24 gives
        // 24 / 8 = 3 and so the first one again.
        attack.TargetInstanceId = enemies_[size_t(turn / 8) % enemies_.size()];
        attack.EnableAutoAttacks = true;
        Send(attack);
    }

private:
    // The start is subtracted as a double before the value is narrowed. A float near 1,000,000 s
    // can only tell apart steps of about 0.06 s, too coarse for a round trip.
    static float Now() {
        static const double start = Engine::Clock::Steady();
        return float(Engine::Clock::Steady() - start);
    }
    template <class T>
    void Send(const T& message) {
        link_.Send(std::make_shared<T>(message));
    }
    // The login result must come before the units, since they are sorted by the id and team that
    // it brings. Units with owner 0 belong to nobody and are not targets. The server returns the
    // request time unchanged, so the difference is taken on one clock and needs no
    // synchronization.
    void Hear(const Net::Message& message) {
        if (const auto* login = dynamic_cast<const FromServer::LoginResult*>(&message)) {
            id_ = login->PlayerId;
            team_ = Common::Team(login->TeamId);
        } else if (const auto* unit = dynamic_cast<const FromServer::CreateUnit*>(&message)) {
            if (unit->OwnerId == id_) tank_ = unit->InstanceId;
            if (unit->OwnerId != 0 && Common::Team(unit->Team) != team_) enemies_.push_back(unit->InstanceId);
        } else if (const auto* answer = dynamic_cast<const FromServer::TimeSyncResponse*>(&message)) {
            longestRoundTrip_ = std::max(longestRoundTrip_, Now() - answer->requestTime);
        }
    }

    const std::string token_;
    LoopbackRelay line_;
    Net::GenericClient link_{
        std::make_shared<Net::DatagramConnection>(Net::ProtocolOf<FromServer::BaseMessage, ToServer::BaseMessage>)};
    // -1 matches no unit without an owner, whose OwnerId is 0. A tank_ of 0 means that there is
    // none yet.
    int32_t id_ = -1, tank_ = 0;
    Common::Team team_{};
    std::vector<int32_t> enemies_;
    float longestRoundTrip_ = 0;
};

TEST(LongBadNetwork, EightDistantPlayersFightAndTheirRoundTripsDoNotGrow) {
    Server::ScriptedLobbyCore lobby;
    const int32_t port = Server::GameServerProcess::FreePort();
    const Server::GameServerProcess gameServer(Server::GameServerProcess::ConfigurationFor(lobby.Port()), port);
    // The players hand out pointers to themselves, and a deque does not move its elements when it
    // grows at the end.
    std::deque<DistantPlayer> players;
    // Pumps everything until the condition holds or the time is up, and reports which it was.
    // Sending comes last, so that what the players have queued leaves in the same pass.
    const auto wait = [&](double seconds, const std::function<bool()>& condition) {
        for (const double end = Engine::Clock::Steady() + seconds; !condition() && Engine::Clock::Steady() < end;) {
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
            lobby.ProcessEvents();
            Net::DatagramWorker::Instance().ProcessEvents();
            for (DistantPlayer& player : players) player.Poll();
            Net::DatagramWorker::Instance().ProcessSendEvents();
        }
        return condition();
    };

    ASSERT_TRUE(wait(30, [&] { return !lobby.Received<Server::ToLobbyCore::LauncherReady>().empty(); }));
    Server::FromLobbyCore::BeginMatch setup;
    setup.GameMode = Common::GameMode::NormalPvp;
    setup.PlayMode = Common::GamePlayMode::Skirmish;
    setup.TeamSize = 4;
    setup.UseUdp = true;
    // Odd numbers join the first team and even ones the second, which gives four on each side, as
    // TeamSize says.
    for (int32_t number = 1; number <= 8; ++number) {
        setup.Players.push_back({.OneTimeToken = "token " + std::to_string(number),
                                 .AccountId = number,
                                 .TeamId = number % 2 ? Common::Team::Team01 : Common::Team::Team02,
                                 .TankId = "Tank024",
                                 .Name = "Player " + std::to_string(number)});
    }
    lobby.Send(setup);
    ASSERT_TRUE(wait(60, [&] { return !lobby.Received<Server::ToLobbyCore::MatchReady>().empty(); }));
    for (const auto& player : setup.Players) players.emplace_back(*player.OneTimeToken, port);
    ASSERT_TRUE(wait(10, [&] { return std::ranges::all_of(players, &DistantPlayer::IsConnected); }));
    for (DistantPlayer& player : players) player.LogIn();

    for (int turn = 0; turn < 400; ++turn) {
        for (DistantPlayer& player : players) player.Act(turn);
        // The condition is never true, so this just keeps the lines running for a quarter of a
        // second. 400 turns make about 100 s of fighting.
        wait(0.25, [] { return false; });
    }
    for (const DistantPlayer& player : players) {
        EXPECT_TRUE(player.IsConnected());
        std::cout << "longest round trip " << player.LongestRoundTrip() << " s\n";
        // The line itself accounts for 0.25 s. The longest value is kept over the whole fight, so
        // a queue that builds up at some point shows even if it drains again.
        EXPECT_LT(player.LongestRoundTrip(), 4);
    }
}

}  // namespace
}  // namespace Vornholt::Game::Client
