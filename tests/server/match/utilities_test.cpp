/*
 * Tests helpers around the match server: the status page, the signal listener and a few scene
 * components. The status server is asked over a real loopback connection and is driven by hand
 * through Update, on the test's own thread. The scene tests share a fixture that plays a small
 * match and puts objects from in-memory templates into it, then look at what their components did.
 */
#include <arpa/inet.h>
#include <gmock/gmock.h>

#include <csignal>
#include <thread>

#include "engine/assets/memory_store.h"
#include "engine/core/engine_log.h"
#include "engine/core/scene_object.h"
#include "engine/core/text.h"
#include "engine/render/renderer.h"
#include "engine/services/http_request.h"
#include "server/match/status_server.h"
#include "server/match/unix_signal_listener.h"
#include "support/match/match_harness.h"

namespace Vornholt::Game::Server {
namespace {

using Engine::EngineLog;
using testing::HasSubstr;

// The server answers only while it is updated, so the loop drives it until the request is done.
// The query in the address must not keep the page from being found.
std::string Fetch(StatusServer& server) {
    const Engine::HttpRequest request("http://127.0.0.1:" + std::to_string(server.Port()) + "/?filter=x", 10);
    while (!request.IsDone()) server.Update();
    EXPECT_TRUE(request.Succeeded());
    return request.Body();
}

/// Asks for the page and resets the connection.
void AskAndHangUp(uint16_t port) {
    const int link = socket(AF_INET, SOCK_STREAM, 0);
    const sockaddr_in address{AF_INET, htons(port), {htonl(INADDR_LOOPBACK)}, {}};
    // The server need not be updated for this: the system completes the connection for a listening
    // socket. A failed ASSERT leaves just this helper, not the calling test.
    ASSERT_EQ(connect(link, reinterpret_cast<const sockaddr*>(&address), sizeof address), 0);
    constexpr std::string_view request = "GET / HTTP/1.1\r\n\r\n";
    EXPECT_EQ(write(link, request.data(), request.size()), std::ssize(request));
    // Lingering for zero seconds makes close send a reset instead of an orderly end, so the server
    // later meets a request whose sender is gone.
    const linger atOnce{1, 0};
    setsockopt(link, SOL_SOCKET, SO_LINGER, &atOnce, sizeof atOnce);
    close(link);
}

// 1000 numbered lines and the login line make 1001, so "(1)" drops out and the page begins with
// "(2)". Angle brackets from the log must arrive as character references, or a player's text could
// become markup.
TEST(StatusServer, ShowsTheLastThousandLinesBetweenMatchesWithoutLettingThemWriteThePage) {
    StatusServer server;
    server.Start(0);
    testing::internal::CaptureStderr();
    for (int line = 1; line <= 1000; ++line)
        EngineLog::Write(Engine::EngineLogType::Log, Engine::Format("({0})", line));
    EngineLog::Write(Engine::EngineLogType::Log, "on player login: <script>");
    testing::internal::GetCapturedStderr();

    // The broken connection is already waiting when the proper request comes; the server has to
    // get over it and still answer.
    AskAndHangUp(server.Port());
    const std::string page = Fetch(server);
    EXPECT_THAT(page, HasSubstr("<pre>(2)\n(3)\n"));
    EXPECT_THAT(page, HasSubstr("on player login: &#60;script&#62;"));

    MatchHarness match;
    match.KeepOnlyMapObjects();
    match.AddPlayer(Common::Team::Team01);
    match.Start();
    // While a match runs the page is empty, yet the request itself succeeds, as Fetch checks.
    EXPECT_EQ(Fetch(server), "");
}

// The exception has to be caught within Update, and its text is escaped like the log. Fetch still
// expects a successful request.
TEST(StatusServer, AFailureBecomesThePage) {
    struct : StatusServer {
        std::string GetRecentEngineLog() const override { throw std::runtime_error("<lost>"); }
    } server;
    server.Start(0);
    EXPECT_THAT(Fetch(server), testing::AllOf(HasSubstr("<h2>Internal Error</h2>"), HasSubstr("&#60;lost&#62;")));
}

TEST(UnixSignalListener, HearsSignalsFromEachStartToItsStop) {
    // By default SIGUSR1 would end the process. Ignored, it can be raised while the listener is
    // stopped, and it must not show up among the heard signals.
    const auto former = std::signal(SIGUSR1, SIG_IGN);
    UnixSignalListener listener;
    std::vector<int> heard;
    const auto hearing = listener.OnUnixSignal.Subscribe([&](int signal) { heard.push_back(signal); });
    const auto send = [&](int signal) {
        const size_t before = heard.size();
        std::raise(signal);
        // Polls for up to 10,000 waits of a millisecond, at least ten seconds. If nothing is
        // heard, it returns all the same and the comparison at the end fails.
        for (int waited = 0; waited < 10'000 && heard.size() == before; ++waited) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            listener.ProcessEvents();
        }
    };
    listener.Start();
    // A second Start must not make a signal count twice: SIGTERM is expected once.
    listener.Start();
    send(SIGTERM);
    listener.Stop();
    std::raise(SIGUSR1);
    listener.Start();
    send(SIGHUP);
    listener.Stop();
    EXPECT_THAT(heard, testing::ElementsAre(SIGTERM, SIGHUP));
    std::signal(SIGUSR1, former);
}

// Members are initialized in the order of declaration, so the player has been added before the
// constructor's body starts to play.
struct SceneUtilities : testing::Test {
    SceneUtilities() {
        match.KeepOnlyMapObjects();
        match.Play();
    }
    // The steps give the new object's components time to do their work before the test looks at
    // them.
    SceneObject& Put(const std::string& id) {
        SceneObject& object = *Engine::Instantiate(*files.Load<SceneObject>(id));
        match.Step(2);
        return object;
    }

    Engine::MemoryStore files{{
        {"Info.xml", R"(<template><object name="Info">
            <ServerInfo TickText="#Tick" GameStateText="#State" PlayerAfkText="#Afk" TrafficIn="#In"/>
            <object name="Tick"><TextMesh/></object><object name="State"><TextMesh/></object>
            <object name="Afk"><TextMesh/></object><object name="In"><TextMesh/></object></object></template>)"},
        {"Marker.xml", "<template><object name='Marker'><TextMesh/><Hidden/><MapObjectManager/></object></template>"},
        {"Check.xml", "<template><object name='Check'><MainCameraController/></object></template>"},
    }};
    MatchHarness match;
    ScriptedClient& anna = match.AddPlayer(Common::Team::Team01);
};

// The labels come in the order of the template: tick, state, afk, traffic. After 0.5 seconds the
// text still stands, after 1.1 seconds in all it must have changed.
TEST_F(SceneUtilities, ServerInfoTellsOfTheMatchOnceASecond) {
    const auto labels = Put("Info").GetComponentsInChildren<Engine::TextMesh>();
    EXPECT_EQ(labels.at(1)->Text, "GameState: InMatch/active");
    EXPECT_EQ(labels.at(2)->Text, "Players Afk: Player1:online/no warning\n");
    EXPECT_EQ(labels.at(3)->Text, "Traffic In: 0KB");
    const std::string tick = labels.at(0)->Text;
    EXPECT_THAT(tick, testing::MatchesRegex("Tick: 1[0-9][0-9]"));
    match.Run(0.5);
    EXPECT_EQ(labels[0]->Text, tick);
    match.Run(0.6);
    EXPECT_NE(labels[0]->Text, tick);
}

TEST_F(SceneUtilities, AHiddenObjectStaysActiveUnseen) {
    const SceneObject& marker = Put("Marker");
    EXPECT_TRUE(marker.IsActive());
    EXPECT_FALSE(marker.GetComponent<Engine::Renderer>()->Enabled());
}

TEST_F(SceneUtilities, ASceneWithoutMainCameraIsReported) {
    // Announced beforehand, because the error is already raised while Put runs.
    match.ExpectError("Please supply a MainCamera");
    Put("Check");
}

}  // namespace
}  // namespace Vornholt::Game::Server
