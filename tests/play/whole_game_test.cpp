// From the launcher through a match to its rewards, with everything real.
#include <gmock/gmock.h>

#include "client/context/client_configuration.h"
#include "client/context/client_context.h"
#include "client/context/i_lobby.h"
#include "client/context/navigation.h"
#include "dev/devlobby/account_store.h"
#include "engine/core/files.h"
#include "engine/core/scenes.h"
#include "engine/core/text.h"
#include "play/running_match.h"
#include "protocol/lobby/account_information.h"
#include "protocol/lobby/connection.h"
#include "support/match/game_server_process.h"
#include "support/match/lobby_process.h"
#include "support/player/test_player.h"

namespace Vornholt::Game::Client {

namespace {

// Returns a copy, so a place kept in a variable stays put while the tank drives on and can be
// compared with a later call.
Vector3 TankPlace() { return Tank().Position(); }

// Gives None while there is no switcher or no current screen, so a wait can poll it during a
// change of scene.
UI::ScreenId Screen() {
    const UI::IScreenSwitcher* screens = ClientContext::Current().ScreenSwitcher;
    return screens && screens->CurrentScreen() ? screens->CurrentScreen()->ScreenId() : UI::ScreenId::None;
}

// The helpers follow a match in order: Drive, WinAndLeave, SeeRewards, then ExpectVictoryBooked on
// the account. How the match is entered is left to the test.
class WholeGame : public testing::Test {
protected:
    WholeGame() {
        // With this right a test can end its match.
        player.Lobby().Settings().DevelopmentRights = Common::DevelopmentRights::EnableMapDevelopmentMenu;
        player.Lobby().Settings().TeamSize = 2;
    }

    // Call it before tapping play in a dedicated match. The port is the core port of the lobby
    // that the server has to join, which may be the player's own or a LobbyProcess.
    void StartGameServer(int32_t corePort) {
        player.KeepsRealTime = true;
        gameServer.emplace(Server::GameServerProcess::ConfigurationFor(corePort),
                           Server::GameServerProcess::FreePort());
    }

    // Waits with >= because the match may already be past its preparation phase. The start is
    // measured after the drone dialog, which may not appear; two seconds of W must then bring the
    // tank more than 3 away in a straight line.
    void Drive() {
        player.WaitUntil([] { return ClientContext::Current().Phase >= Common::ServerMapState::PreparationPhase; }, 30,
                         "the start");
        if (player.Sees("ConfirmDroneButton")) player.Tap("ConfirmDroneButton");
        const Vector3 start = TankPlace();
        player.PressKey("W", 2);
        EXPECT_GT(Distance(TankPlace(), start), 3);
    }

    // WinNow relies on the development right of the lobby in use, so a test with its own lobby
    // process must grant it there too.
    void WinAndLeave() {
        WinNow();
        player.WaitFor("LeaveMatchButton", 30);
        player.Wait(1);
        player.Picture("4-statistics");
        player.Tap("LeaveMatchButton");
    }

    void SeeRewards() {
        player.WaitUntil([] { return Screen() == UI::ScreenId::MatchReward; }, 20, "the rewards");
        player.WaitFor("CollectButton", 30);
        player.Wait(1);
        player.Picture("5-rewards");
    }

    // Expects a fresh account with exactly one match, so call it before a second match is
    // finished. The size is asserted first because History[0] would be out of bounds on an empty
    // history. Points are compared with the default starting amount, not with a test's changed
    // settings.
    static void ExpectVictoryBooked(const Dev::Account& account) {
        ASSERT_EQ(account.History.size(), 1u);
        EXPECT_TRUE(account.History[0].Won);
        EXPECT_GT(account.BattlePoints, Dev::DevLobbySettings().StartBattlePoints);
    }

    // Members are destroyed in reverse order, so the game server goes before the player and the
    // player's lobby.
    TestPlayer player;
    std::optional<Server::GameServerProcess> gameServer;
};

}  // namespace

TEST_F(WholeGame, ALocalMatchAndAnotherOne) {
    player.EnterLobby();
    player.Picture("1-main-screen");
    player.Tap("PlayButton");
    player.WaitForScene("MapLoader");
    player.Picture("2-loading");
    player.WaitForOwnTank();
    Drive();
    player.Picture("3-match");
    WinAndLeave();
    SeeRewards();
    ExpectVictoryBooked(player.Lobby().Accounts().Get(1));

    // The second match only has to start and drive. It comes after the booking check, which allows
    // a single history entry.
    player.EnterMatch("Tank002");
    Drive();
}

TEST_F(WholeGame, AMatchGoesOnWithoutTheLobbyAndEndsInTheLauncher) {
    player.ExpectError("LobbyConnection");
    player.EnterMatch();
    player.StopLobby();
    Drive();
    // The lobby is back before the win, so this covers a gap during the match; the next test
    // covers a link still missing at the win.
    player.StartLobby();
    WinAndLeave();
    player.WaitForScene("ClientLauncher");
    SeeRewards();
    ExpectVictoryBooked(player.Lobby().Accounts().Get(1));
}

TEST_F(WholeGame, AVictoryIsBookedAlthoughTheLobbyWasAwayWhenItWasWon) {
    player.ExpectError("LobbyConnection");
    player.EnterMatch();
    // The lobby closes the link of a client that says too much, and keeps its match for a while.
    for (int message = 0; message < 400; ++message) SendToLobby(ToLobby::Alive());
    // Waiting for the null link makes sure that the match is driven and won without it, while the
    // lobby itself keeps running.
    player.WaitUntil([] { return ClientContext::Current().Lobby() == nullptr; });
    Drive();
    WinAndLeave();
    SeeRewards();
    ExpectVictoryBooked(player.Lobby().Accounts().Get(1));
}

TEST_F(WholeGame, AClientKilledInADedicatedMatchComesBackIntoIt) {
    player.Lobby().Settings().Matches = "dedicated";
    StartGameServer(player.Lobby().CorePort());
    player.EnterLobby();
    player.Tap("PlayButton");
    player.WaitForOwnTank();
    // The server's map must not be loaded in this process, which shows that the match runs on the
    // dedicated server.
    ASSERT_FALSE(Engine::Scenes::IsLoaded("ServerMap"));
    Drive();
    player.Wait(0.5f);
    const Vector3 left = TankPlace();

    player.Kill();
    player.Start();
    // The stand-in would not offer the tutorial now, but another lobby might.
    const auto offering = ClientContext::Current().DataContext.GlobalServerData.Subscribe(
        [](const auto& rules) { rules->DisableTutorial = false; });
    // No lobby entry and no tap on play come before this: after the restart the client has to find
    // its way back into the match by itself.
    player.WaitForOwnTank();
    EXPECT_LT(Distance(TankPlace(), left), 15) << "it is the same tank in the same match";
    WinAndLeave();
    SeeRewards();
    ExpectVictoryBooked(player.Lobby().Accounts().Get(1));
}

TEST_F(WholeGame, AllThreeProgramsFromTheLauncherToTheRewards) {
    constexpr double patience = 120;  // real seconds
    const std::string accountFile = player.Folder() + "/accounts.db";
    player.StopLobby();
    // The fixture's settings reach only the player's own lobby, so team size and development right
    // are repeated here as options.
    LobbyProcess lobby({"--DataFile=" + accountFile, "--Matches=dedicated", "--TeamSize=2", "--MatchDelaySec=0",
                        "--FreeTanks=all", "--DevelopmentRights=EnableMapDevelopmentMenu"});
    StartGameServer(lobby.CorePort());

    // The program `client` has no hands, so it only goes as far as the lobby, twice.
    for (int start = 0; start < 2; ++start) {
        // Both windows get the same data folder, and that makes the second one refuse to start
        // with exit code 1.
        const std::vector<std::string> arguments{Engine::Format("--lobby=127.0.0.1:{0}", lobby.AgentPort()),
                                                 "--data=" + player.Folder() + "/other"};
        ProgramProcess client("client", arguments);
        ASSERT_TRUE(client.WaitForLog(R"("event":"scene_loaded","name":"ClientLobby")", patience));
        ProgramProcess secondWindow("client", arguments);
        EXPECT_EQ(secondWindow.Wait(patience), 1);
        EXPECT_THAT(secondWindow.Log(), testing::HasSubstr("already playing in another window"));
        EXPECT_THAT(Engine::ReadFile(player.Folder() + "/other/logs/client.log"), testing::HasSubstr("ClientLobby"))
            << "it is still the first window's";
        // The first window must be gone before the next pass, or the new client would be turned
        // away as a second window.
        client.Terminate();
        EXPECT_EQ(client.Wait(patience), 0);
    }

    // Must come before EnterLobby, which would otherwise look for the player's own lobby, stopped
    // above.
    player.Configuration().PublicLobbyAgents[0].Port = lobby.AgentPort();
    player.EnterLobby();
    player.Tap("PlayButton");
    player.WaitForOwnTank();
    ASSERT_FALSE(Engine::Scenes::IsLoaded("ServerMap"));
    Drive();
    WinAndLeave();
    SeeRewards();

    player.Quit();
    lobby.Kill();
    const Dev::AccountStore accounts(accountFile);
    // The two passes of the program share a data folder and so one account, number 1. The test
    // player comes later and gets number 2, the one checked below.
    ASSERT_EQ(accounts.All().size(), 2u) << "one for the program, one for the test player";
    ExpectVictoryBooked(accounts.Get(2));
}

}  // namespace Vornholt::Game::Client
