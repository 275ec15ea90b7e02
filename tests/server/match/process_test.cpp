/*
 * Tests the game server as a separate process over the loopback interface, with a scripted lobby
 * core on one side and real clients on the other. The lobby core sends the set-up, the server
 * answers that the match is ready, clients log in with the tokens from the set-up, and the result
 * goes back to the lobby core. Await drives the network on the test's side, so messages are taken
 * in while a test waits there. The tests with a parameter run once over TCP and once over
 * datagrams; those of ProcessStart check starts that have to fail.
 */
#include <gmock/gmock.h>

#include <thread>

#include "engine/core/text.h"
#include "net/link/datagram_connection.h"
#include "net/link/datagram_worker.h"
#include "net/link/generic_client.h"
#include "net/link/network_connection.h"
#include "protocol/match/client_to_server/match_service_messages.h"
#include "protocol/match/server_to_client/announcements.h"
#include "protocol/match/server_to_client/match_flow.h"
#include "protocol/match/server_to_client/units.h"
#include "support/match/game_server_process.h"
#include "support/match/scripted_lobby_core.h"

// The real program, over real sockets, in real time.
namespace Vornholt::Game::Server {
namespace {

using Common::ServerMapState;
using Common::Team;
using testing::HasSubstr;

struct RemoteClient : Inbox {
    std::shared_ptr<Net::GenericClient> Link;

    bool IsConnected() const { return Link->ConnectionState() == Net::ClientConnectionState::Connected; }
    bool IsClosed() const { return Link->ConnectionState() == Net::ClientConnectionState::Closed; }
    template <class T>
    void Send(T message) {
        Link->Send(std::make_shared<T>(std::move(message)));
    }
};

/// The parameter says whether clients come over datagrams.
struct Process : testing::TestWithParam<bool> {
    /// Fails the test after half a minute.
    void Await(const std::function<bool()>& condition, const std::string& what) {
        const auto deadline = std::chrono::steady_clock::now() + std::chrono::seconds(30);
        // The condition is checked before events are pumped, so what is already in an inbox ends
        // the wait at once. The exception on timeout ends the test, which could not go on sensibly
        // without the awaited message.
        while (!condition()) {
            if (std::chrono::steady_clock::now() > deadline) throw std::runtime_error("Waited in vain for " + what);
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
            Net::DatagramWorker::Instance().ProcessEvents();
            Net::DatagramWorker::Instance().ProcessSendEvents();
            lobby.ProcessEvents();
            for (RemoteClient& client : clients) client.Link->ProcessEvents();
        }
    }
    template <class T>
    const T& Await(const Inbox& inbox, size_t count = 1) {
        // Counts what the inbox holds and takes nothing out, so an old message satisfies a later
        // wait too. A count of 2 waits for the second message of the type, and the latest is
        // returned.
        Await([&] { return inbox.Received<T>().size() >= count; }, Net::ShortName(&typeid(T)));
        return inbox.Last<T>();
    }
    void AwaitLog(const std::string& text) {
        Await([&] { return server.Log().find(text) != std::string::npos; }, text);
    }

    /// Anna and Boris against four bots.
    void BeginMatch() {
        SendSetUp();
        Await<ToLobbyCore::MatchReady>(lobby);
    }
    void SendSetUp() {
        Await<ToLobbyCore::LauncherReady>(lobby);
        FromLobbyCore::BeginMatch setup;
        setup.GameMode = Common::GameMode::Coop;
        setup.PlayMode = Common::GamePlayMode::Skirmish;
        setup.TeamSize = 4;
        setup.UseUdp = GetParam();
        setup.DevelopmentRights = Common::DevelopmentRights::EnableMapDevelopmentMenu;
        for (const char* name : {"Anna", "Boris"}) {
            // LoginOf builds the same token from the name, so the two must change together. The
            // word at its start also lets a test search the log for tokens.
            setup.Players.push_back({.OneTimeToken = std::string("secret of ") + name,
                                     .AccountId = 1,
                                     .TeamId = Team::Team01,
                                     .TankId = "Tank024",
                                     .Name = name});
        }
        // Removes messages of an earlier match before the new one can answer; otherwise the wait
        // for MatchReady or MatchResult would end on an old one.
        lobby.Clear();
        lobby.Send(setup);
    }
    RemoteClient& Connect() {
        constexpr auto protocol = Net::ProtocolOf<ToClient::BaseMessage, FromClient::BaseMessage>;
        // Tests and the handler below keep references to this client. A deque leaves them valid
        // when more are added at its end, which a vector would not.
        RemoteClient& client = clients.emplace_back();
        std::shared_ptr<Net::Connection> connection = std::make_shared<Net::NetworkConnection>(protocol);
        if (GetParam()) connection = std::make_shared<Net::DatagramConnection>(protocol);
        client.Link = std::make_shared<Net::GenericClient>(connection);
        client.Link->EventActions.SetAction<Net::MessageReceivedEventArgs>(
            [&client](const auto& event) { client.Messages.push_back(event.Message); });
        client.Link->Connect("127.0.0.1", port);
        Await([&] { return client.IsConnected(); }, "a connection");
        return client;
    }
    static FromClient::Login LoginOf(const std::string& name) {
        FromClient::Login login;
        login.playerName = name;
        login.OneTimeToken = "secret of " + name;
        return login;
    }
    RemoteClient& LogIn(const std::string& name) {
        RemoteClient& client = Connect();
        client.Send(LoginOf(name));
        Await<ToClient::ReconnectFinished>(client);
        return client;
    }
    static void Win(RemoteClient& client) {
        // Works because the set-up grants development rights. It only sends the request; the
        // caller has to wait for the result.
        FromClient::InstantMatchFinishRequest request;
        request.MatchEndReason = Common::MatchEndReason::EndMatch;
        request.WinningTeam = Team::Team01;
        client.Send(request);
    }

    // The order of the members matters: the server needs the lobby core's port and its own when it
    // is constructed, and it is destroyed before the lobby core.
    ScriptedLobbyCore lobby;
    const int32_t port = GameServerProcess::FreePort();
    GameServerProcess server{GameServerProcess::ConfigurationFor(lobby.Port()), port};
    std::deque<RemoteClient> clients;
};

TEST_P(Process, ServesAMatchFromItsSetUpToItsResetAndEndsOnSigterm) {
    const auto registration = Await<ToLobbyCore::RegisterGameServer>(lobby);
    EXPECT_EQ(registration.Port, port);
    EXPECT_EQ(registration.HostName, "arena.example");
    EXPECT_EQ(registration.InstanceID, "instance-7");
    EXPECT_EQ(registration.Region, "moon-1");
    BeginMatch();
    RemoteClient &anna = LogIn("Anna"), &boris = LogIn("Boris");
    EXPECT_EQ(Await<ToClient::StartPhase>(anna, 2).Phase, ServerMapState::PreparationPhase);

    boris.Link->Close();
    AwaitLog("client connection lost Boris");
    // The inbox of the closed connection is still there for comparison: the same token must lead
    // back to the same player.
    EXPECT_EQ(LogIn("Boris").Last<ToClient::LoginResult>().PlayerId, boris.Last<ToClient::LoginResult>().PlayerId);

    Win(anna);
    // The answer comes at once, and the clients hear of the end all the same.
    EXPECT_EQ(Await<ToLobbyCore::MatchResult>(lobby).PlayerResults.size(), 8u);
    lobby.Send(FromLobbyCore::ResetMatch());
    EXPECT_EQ(Await<ToClient::StartPhase>(anna, 3).WinningTeam, Team::Team01);
    Await<ToLobbyCore::LauncherReady>(lobby);
    // SendSetUp emptied the inbox, so a registration found here would be a second one; after a
    // reset the first still holds.
    EXPECT_TRUE(lobby.Received<ToLobbyCore::RegisterGameServer>().empty());

    server.Terminate();
    EXPECT_EQ(server.Wait(20), 0);
    EXPECT_THAT(server.Log(), testing::Not(testing::AnyOf(HasSubstr("ERROR"), HasSubstr("secret"))));
    EXPECT_THAT(
        server.File(Engine::Format("vornholt.logging.gameserver.{0}.arena.example.log", port)),
        testing::ContainsRegex(R"("message": ?"[^"]*Match finished: EndMatch[^"]*", ?"component": ?"GameServer")"));
}

TEST_P(Process, AnAttackCostsOnlyTheAttackersConnection) {
    BeginMatch();
    RemoteClient& anna = LogIn("Anna");

    RemoteClient& giant = Connect();
    FromClient::Login hugeLogin = LoginOf("Boris");
    hugeLogin.playerName = std::string(100'000, 'B');
    giant.Send(hugeLogin);
    Await([&] { return giant.IsClosed(); }, "the end of a connection with too long a frame");

    for (const bool asSpectator : {false, true}) {
        // Three tokens, each tried as player and as spectator, make six connections. They must be
        // closed without a single message in answer.
        for (const auto& token : {std::optional<std::string>(), {""}, {"guessed"}}) {
            RemoteClient& intruder = Connect();
            FromClient::Login login;
            login.OneTimeToken = token;
            login.Spectator = asSpectator;
            intruder.Send(login);
            Await([&] { return intruder.IsClosed(); }, "the end of a connection without a good token");
            EXPECT_TRUE(intruder.Messages.empty());
        }
    }

    // Over TCP, 200 silent connections against fewer than 150 open descriptors mean that the
    // server does not keep them all. Boris must still get in afterwards.
    for (int silent = 0; silent < (GetParam() ? 70 : 200); ++silent) Connect();
    EXPECT_LT(server.OpenDescriptors(), 150);
    RemoteClient& boris = LogIn("Boris");

    FromClient::PlayerSelectDrone noSuchDrone;
    noSuchDrone.Drone = 1 << 30;
    boris.Send(noSuchDrone);

    constexpr size_t flood = 3000;
    for (size_t ping = 0; ping < flood; ++ping) boris.Send(FromClient::EmotePing());
    Await<ToClient::EmotePing>(anna);
    // This exchange shows that Anna is still served during the flood, and it gives forwarded pings
    // time to arrive before they are counted.
    anna.Send(FromClient::TimeSyncRequest());
    Await<ToClient::TimeSyncResponse>(anna);
    EXPECT_LT(anna.Received<ToClient::EmotePing>().size(), flood / 2);
}

TEST_P(Process, MayBeRetiredWhileItWaits) {
    Await<ToLobbyCore::LauncherReady>(lobby);
    FromLobbyCore::ResetMatch reset;
    reset.ShutdownGameServer = true;
    lobby.Send(reset);
    EXPECT_EQ(server.Wait(20), 0);
}

INSTANTIATE_TEST_SUITE_P(, Process, testing::Bool(), [](const auto& info) { return info.param ? "Datagrams" : "Tcp"; });

TEST(ProcessStart, AReplayThatIsNoneEndsTheProgramWithTheCause) {
    for (const char* file : {"missing.dump", "config.json"}) {
        GameServerProcess server(Engine::Format(R"({{"replaysession": "{0}"}})", file), 0);
        EXPECT_EQ(server.Wait(20), 1);
        EXPECT_THAT(server.Log(), HasSubstr(file));
    }
}

TEST(ProcessStart, AMistakeInItsAddressesEndsTheProgramWithTheCause) {
    // Pairs of public and local address. In the second, 300 is beyond the 255 that one part of an
    // IPv4 address can hold; the third has a word in place of the local address.
    const std::pair<std::string, std::string> mistakes[] = {
        {"", "0.0.0.0"}, {"203.0.113.300", "0.0.0.0"}, {"203.0.113.7", "here"}, {"203.0.113.7", "203.0.113.7"}};
    for (const auto& [publicIP, localIP] : mistakes) {
        const std::string file = Engine::Format(R"({{"PublicIP": "{0}", "LocalIP": "{1}"}})", publicIP, localIP);
        const ProgramProcess server("gameserver", {}, {{"public_interface.json", file}});
        EXPECT_TRUE(server.WaitForLog("public_interface.json cannot be used", 30)) << file << server.Log();
    }
}

// Behaves like its base under a name of its own, so that a filter can select these longer tests or
// leave them out.
struct LongProcess : Process {};

TEST_P(LongProcess, ALobbyCoreThatDiesInTheMatchGetsTheResultOnceAndMayRetireTheServer) {
    BeginMatch();
    RemoteClient& anna = LogIn("Anna");
    // Must come before Win, so that the result arises while nobody can receive it.
    lobby.Stop();
    Win(anna);
    AwaitLog("lobby core connection failed");
    lobby.StartAgain();
    Await<ToLobbyCore::MatchResult>(lobby);
    // Two more signs of life give a repeated result time to arrive before the count.
    Await<ToLobbyCore::Alive>(lobby, lobby.Received<ToLobbyCore::Alive>().size() + 2);
    EXPECT_EQ(lobby.Received<ToLobbyCore::MatchResult>().size(), 1u);

    FromLobbyCore::ResetMatch reset;
    reset.ShutdownGameServer = true;
    lobby.Send(reset);
    EXPECT_EQ(server.Wait(20), 0);
}

TEST_P(LongProcess, APortThatIsTakenIsTriedAgain) {
    auto squatter = std::make_unique<Net::GenericServer<int>>(
        Net::ProtocolOf<ToLobbyCore::BaseMessage, FromLobbyCore::BaseMessage>);
    // TCP and UDP ports are separate, so the port must be taken with the protocol the clients will
    // use.
    squatter->UseUdp = GetParam();
    squatter->Start({"127.0.0.1", port});
    SendSetUp();
    AwaitLog("game server exception");
    EXPECT_TRUE(lobby.Received<ToLobbyCore::MatchReady>().empty()) << "the players would go to the squatter";
    squatter = nullptr;
    Await<ToLobbyCore::MatchReady>(lobby);
    LogIn("Anna");
}

TEST_P(LongProcess, TwentyMatchesLeaveTheMemoryLevel) {
    double afterFifth = 0;
    for (int number = 1; number <= 20; ++number) {
        BeginMatch();
        RemoteClient& anna = LogIn("Anna");
        LogIn("Boris");
        Await<ToClient::SyncGameTime>(anna, 4);
        Win(anna);
        Await<ToLobbyCore::MatchResult>(lobby);
        for (RemoteClient& client : clients) client.Link->Close();
        lobby.Send(FromLobbyCore::ResetMatch());
        Await<ToLobbyCore::LauncherReady>(lobby);
        // Measured when the server is ready again, with no match running. The 3 MB allowed below
        // for the 15 matches that follow come to 0.2 MB a match.
        if (number == 5) afterFifth = server.ResidentMegabytes();
    }
    std::cout << "resident after 5 matches: " << afterFifth << " MB, after 20: " << server.ResidentMegabytes()
              << " MB\n";
    EXPECT_LT(server.ResidentMegabytes(), afterFifth + 3);
}

INSTANTIATE_TEST_SUITE_P(, LongProcess, testing::Bool(),
                         [](const auto& info) { return info.param ? "Datagrams" : "Tcp"; });

}  // namespace
}  // namespace Vornholt::Game::Server
