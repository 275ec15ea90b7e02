// From the launcher through a match to its rewards, with everything real.
#include "client/context/client_context.h"
#include "client/context/navigation.h"
#include "dev/devlobby/account_store.h"
#include "engine/core/scenes.h"
#include "play/running_match.h"
#include "support/match/game_server_process.h"
#include "support/player/test_player.h"

namespace Vornholt::Game::Client {

namespace {

Vector3 Place() { return Tank().Position(); }

UI::ScreenId Screen() {
    const UI::IScreenSwitcher* screens = ClientContext::Current().ScreenSwitcher;
    return screens && screens->CurrentScreen() ? screens->CurrentScreen()->ScreenId() : UI::ScreenId::None;
}

class WholeGame : public testing::Test {
protected:
    WholeGame() {
        // With this right a test can end its match.
        player.Lobby().Settings().DevelopmentRights = Common::DevelopmentRights::EnableMapDevelopmentMenu;
        player.Lobby().Settings().TeamSize = 2;
    }

    void UseGameServer() {
        player.Lobby().Settings().Matches = "dedicated";
        player.KeepsRealTime = true;
        gameServer.emplace(Server::GameServerProcess::ConfigurationFor(player.Lobby().CorePort()),
                           Server::GameServerProcess::FreePort());
    }

    void Drive() {
        player.WaitUntil([] { return ClientContext::Current().Phase >= Common::ServerMapState::PreparationPhase; }, 30,
                         "the start");
        if (player.Sees("ConfirmDroneButton")) player.Tap("ConfirmDroneButton");
        const Vector3 start = Place();
        player.PressKey("W", 2);
        EXPECT_GT(Distance(Place(), start), 3);
    }

    void WinAndLeave() {
        WinNow();
        player.WaitFor("LeaveMatchButton", 30);
        player.Wait(1);
        player.Picture("4-statistics");
        player.Tap("LeaveMatchButton");
    }

    void CollectRewards() {
        player.WaitUntil([] { return Screen() == UI::ScreenId::MatchReward; }, 20, "the rewards");
        player.WaitFor("CollectButton", 30);
        player.Wait(1);
        player.Picture("5-rewards");
        const Dev::Account& account = player.Lobby().Accounts().Get(1);
        ASSERT_EQ(account.History.size(), 1u);
        EXPECT_TRUE(account.History[0].Won);
        EXPECT_GT(account.BattlePoints, player.Lobby().Settings().StartBattlePoints);
    }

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
    CollectRewards();

    player.EnterMatch("Tank002");
    Drive();
}

TEST_F(WholeGame, AMatchGoesOnWithoutTheLobbyAndEndsInTheLauncher) {
    player.ExpectError("LobbyConnection");
    player.EnterMatch();
    player.StopLobby();
    Drive();
    player.StartLobby();
    WinAndLeave();
    player.WaitForScene("ClientLauncher");
    player.WaitUntil([] { return Screen() == UI::ScreenId::MainScreen; });
}

TEST_F(WholeGame, AClientKilledInADedicatedMatchComesBackIntoIt) {
    UseGameServer();
    player.EnterLobby();
    player.Tap("PlayButton");
    player.WaitForOwnTank();
    ASSERT_FALSE(Engine::Scenes::IsLoaded("ServerMap"));
    Drive();
    player.Wait(0.5f);
    const Vector3 left = Place();

    player.Kill();
    player.Start();
    player.WaitForOwnTank();
    EXPECT_LT(Distance(Place(), left), 15) << "it is the same tank in the same match";
    WinAndLeave();
    CollectRewards();
}

}  // namespace Vornholt::Game::Client
