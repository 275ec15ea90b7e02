/*
 * Tests how the driver connects, reconnects, stays idle and logs out, using a real socket to an
 * agent in the same process. The agent answers nothing; it only records the type of each message
 * and the session it came from. Game time moves with Step and network traffic with ExchangeUntil,
 * so a test decides which of the two goes on.
 */
#include "lobby/connection/lobby_client_driver.h"

#include <thread>

#include "client/context/context_fixture.h"
#include "dev/devlobby/sessions.h"
#include "dev/devlobby/settings.h"
#include "engine/core/scene_object.h"
#include "lobby/auth/authentication_manager.h"
#include "net/link/generic_client.h"
#include "protocol/lobby/connection.h"
#include "protocol/lobby/login.h"

namespace Vornholt::Game::Client {

namespace {

/// The driver against an agent that only listens.
class LobbyClientDriverTest : public ContextTest {
protected:
    LobbyClientDriverTest() { context.LobbyAgentPort = agent.Port(); }

    void AddDriver() { driver = SceneObject::Create()->AddComponent<LobbyClientDriver>(); }

    /// No time of the game passes.
    void ExchangeUntil(const std::function<bool()>& isDone) {
        // Both ends are served by turns on this thread, so neither may block. After 10,000 rounds
        // of at least a millisecond it throws instead of hanging.
        for (int milliseconds = 0; !isDone(); ++milliseconds) {
            if (milliseconds > 10'000) throw std::runtime_error("The exchange does not end");
            agent.Step();
            if (driver) driver->LobbyClient().ProcessEvents();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }
    void Connect() {
        // Counted beforehand, so that the wait ends with a new greeting and not with one from an
        // earlier link.
        const auto before = Heard<ToLobby::ClientInfo>();
        Step(33);  // a second lies between two attempts
        ExchangeUntil([&] { return Heard<ToLobby::ClientInfo>() > before; });
    }
    template <class Message>
    ptrdiff_t Heard() const {
        return std::ranges::count(heard, Net::TypeOf<Message>());
    }

    // Port 0 lets the system pick a free one, which the constructor then passes on to the context.
    Dev::Sessions agent{{.AgentPort = 0}};
    std::vector<Net::MessageType> heard;
    std::shared_ptr<Dev::Session> session;
    // Declared after the members its callback writes to, so it is destroyed before them. The
    // session is the one heard last, which after a reconnect is the new one.
    Engine::Subscription listening = agent.OnMessage.Subscribe([this](Dev::Session& from, const Net::Message& message) {
        session = from.shared_from_this();
        heard.push_back(Net::TypeOf(message));
    });
    Ref<LobbyClientDriver> driver;
};

}  // namespace

TEST_F(LobbyClientDriverTest, KeepsOneStreamOfAliveMessagesOverDropsInAMatch) {
    configuration.LobbyAgentAliveIntervalSec = 2;
    context.IsInRunningMatch = true;
    AddDriver();
    Connect();
    for (int drop = 0; drop < 2; ++drop) {
        agent.Close(*session);
        // The driver must have noticed the drop and cleared the lobby before the next attempt is
        // timed.
        ExchangeUntil([&] { return !driver->IsLobbyConnected() && !context.Lobby(); });
        Connect();
    }
    // With an interval of 2 seconds, two messages fit into the 4.5 to 5.5 seconds since the last
    // link. Streams left over from the two dropped links would add to them.
    Step(4.5 * 32);  // the last link came up within the second before

    driver->LobbyClient().Send(std::make_shared<ToLobby::LobbyPing>());  // all that was sent arrives before it
    ExchangeUntil([&] { return Heard<ToLobby::LobbyPing>() > 0; });
    EXPECT_EQ(Heard<ToLobby::Alive>(), 2);
}

TEST_F(LobbyClientDriverTest, ClosesALinkThatIsStillConnecting) {
    AddDriver();
    const Net::GenericClient& client = driver->LobbyClient();  // the context's lobby keeps it
    driver->LobbyClient().Connect("127.0.0.1", agent.Port());
    // The agent has not been stepped since the attempt began, so the link is still being set up
    // when the driver goes.
    Engine::DestroyNow(driver->Object());
    EXPECT_EQ(client.ConnectionState(), Net::ClientConnectionState::Closed);
}

TEST_F(LobbyClientDriverTest, StaysIdleInASceneThatWantsNoLobby) {
    context.EnableGameClientLobby = false;
    AddDriver();
    Step();
    EXPECT_EQ(context.Lobby(), lobby);
}

TEST_F(LobbyClientDriverTest, LogsOutWhenItIsReplacedButNotWhenTheApplicationQuits) {
    for (const bool quits : {false, true}) {
        AddDriver();
        // Set after the driver was added, so that the fixture's lobby is the one that receives the
        // logout.
        context.SetLobby(lobby);
        AuthenticationManager::Instance().IsAuthenticated = true;
        if (quits) driver->OnQuit();
        Engine::DestroyNow(driver->Object());
        EXPECT_EQ(lobby->Take<ToLobby::Logout>().size(), quits ? 0u : 1u);
    }
}

}  // namespace Vornholt::Game::Client
