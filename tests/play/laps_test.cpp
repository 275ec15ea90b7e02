// The road that a player goes again and again, and that two players go to meet.
#include <filesystem>

#include "client/context/client_configuration.h"
#include "engine/core/scenes.h"
#include "engine/core/text.h"
#include "game/client/control/tank_player_controller.h"
#include "play/heap.h"
#include "play/running_match.h"
#include "protocol/lobby/match_making.h"
#include "support/match/game_server_process.h"
#include "support/player/lobby_player.h"
#include "ui/lobby/shop/purchase.h"

namespace Vornholt::Game::Client {
namespace {

using UI::LobbyPlayer;

void WaitForBattle(TestPlayer& player) {
    player.WaitForOwnTank();
    player.WaitUntil([] { return ClientContext::Current().Phase == Common::ServerMapState::InMatch; }, 60,
                     "the battle");
}

void LeaveForRewards(TestPlayer& player) {
    player.WaitFor("LeaveMatchButton", 60);
    player.Wait(1);
    player.Tap("LeaveMatchButton");
    player.WaitFor("MatchReward", 20);
    player.WaitUntil([] { return !Engine::Scenes::IsLoaded("LobbyLoader"); });
}

TEST(Laps, ThreeInOneProcessBringWhatWasBookedAndLeaveNothingBehind) {
    LobbyPlayer player;
    player.Lobby().Settings().TeamSize = 2;
    player.Account().Rights = Common::DevelopmentRights::EnableMapDevelopmentMenu;
    player.Account().Profile.Points = Dev::PointsForProfileLevel(0) - 1;
    std::vector<size_t> components, bytes;

    for (const std::string tankId : {"Tank002", "Tank009", "Tank002"}) {
        const int32_t balance = player.Account().BattlePoints, level = player.Account().Profile.Level;
        player.AskForMatch("PlaySoloButton", tankId);
        EXPECT_TRUE(SceneObject::Find("LobbyMusic"));
        WaitForBattle(player);
        EXPECT_EQ(Tank().SpecificationId(), tankId);
        player.Wait(5);
        EXPECT_FALSE(SceneObject::Find("LobbyMusic"));
        EXPECT_EQ(Tank().TankDroneSpecification(), Tank().Specification().Drone.Get());
        WinNow();
        LeaveForRewards(player);
        player.WaitUntil([&] { return player.Sees("LevelUpOverlay") || !player.Sees("SkipButton"); }, 20);
        player.Wait(1);
        EXPECT_GT(player.Account().BattlePoints, balance);
        EXPECT_EQ(player.TextOf("Gains/BattlePoints/Number"),
                  Engine::FormatLocal("+{0:N0}", player.Account().BattlePoints - balance));
        player.CollectRewards();
        if (player.Account().Profile.Level > level) player.Tap("PlayerLevelUp");
        player.Wait(3);
        components.push_back(SceneObject::FindComponents<Component>(Engine::Include::Inactive).size());
        bytes.push_back(AllocatedBytes());
    }
    EXPECT_GE(player.Account().Profile.Level, 1);
    EXPECT_EQ(components[2], components[0]);  // the same tank stands in the hangar
    EXPECT_LT(bytes[2], bytes[1] + 1'000'000);
    std::cout << "After each lap: " << Engine::Join(", ", components) << " components in " << Engine::Join(", ", bytes)
              << " bytes\n";

    // The first mission of every day asks for no more than this.
    player.Tap("MissionsButton");
    player.Tap("ClaimButton");
    player.WaitFor("DailyActivity/Reached");
    const int32_t balance = player.Account().BattlePoints, level = player.Account().Profile.Level;

    player.Quit();
    player.StartLobby();
    player.EnterLobby();
    player.WaitFor("MainScreen");
    EXPECT_EQ(player.TextOf("ProfileLevel"), std::to_string(level + 1));
    EXPECT_EQ(player.TextOf("HangarTankName"), "BATTERING RAM");
    EXPECT_EQ(player.Account().BattlePoints, balance);
    EXPECT_EQ(player.Account().History.size(), 3);
}

TEST(Laps, ASupplyLastsUntilAMatchHasUsedIt) {
    LobbyPlayer player;
    player.Lobby().Settings().TeamSize = 1;
    player.Account().Rights = Common::DevelopmentRights::EnableMapDevelopmentMenu;
    UI::OpenPurchaseScreenCommand(Common::ShopCategory::Supplies, "Supply001")->Execute();
    player.Tap("BuyButton");
    player.TapText("OK");
    player.Tap("NavigationBackButton");
    for (const bool uses : {false, true}) {
        EXPECT_EQ(player.Account().Supplies.CountOf("Supply001"), 1);
        player.AskForMatch("PlaySoloButton", "Tank024");
        WaitForBattle(player);
        if (uses) player.PressKey("F");
        player.Wait(1);
        WinNow();
        LeaveForRewards(player);
        player.CollectRewards();
    }
    EXPECT_EQ(player.Account().Supplies.CountOf("Supply001"), 0);
    player.AskForMatch("PlayPvpButton", "Tank024");
    player.WaitFor("WaitForMatch");
    EXPECT_FALSE(ClientContext::Current().MatchMakeRequest->SelelectedSupply);
}

/// From the main screen into a match against a person, and there into a duel until one tank is dead.
void SeekAndFight(TestPlayer& player) {
    constexpr Vector3 square{235, 0.05f, 225};
    player.Tap("PlayPvpButton");
    player.Tap("Tanks/Tank024");
    player.WaitFor("TankInfo");
    player.Tap("StartButton");
    WaitForBattle(player);
    EXPECT_FALSE(Engine::Scenes::IsLoaded("ServerMap"));

    TankPlayerController::Current().MoveToPosition(square + (Tank().Position() - square).Normalized() * 8, false);
    const auto rival = [] {
        for (const auto& tank : Match().AllTanks())
            if (tank.get() != &Tank()) return tank;
        return std::shared_ptr<ClientTank>();
    };
    player.WaitUntil([&] { return rival() && Distance(rival()->Position(), Tank().Position()) < 22; }, 60, "the rival");
    player.Tap("AttackButton");
    const auto isHurt = [](const ClientTank& tank) { return tank.HullPoints() < tank.MaxHullPoints() * 0.7f; };
    player.WaitUntil([&] { return isHurt(Tank()) && isHurt(Engine::Require(rival())); }, 30, "hits on both tanks");
    player.Picture("duel");
    player.WaitUntil([&] { return Tank().HullPoints() <= 0 || !rival() || rival()->HullPoints() <= 0; }, 60, "a kill");
}

/// The other process of the test below.
TEST(LongTwoPlayers, DISABLED_TheRival) {
    TestPlayer player;
    player.KeepsRealTime = true;
    player.Configuration().PublicLobbyAgents.at(0).Port = std::stoi(&Engine::Require(std::getenv("LOBBY_PORT")));
    player.EnterLobby();
    SeekAndFight(player);
    LeaveForRewards(player);
    EXPECT_TRUE(player.Sees("Defeat"));
}

TEST(LongTwoPlayers, MeetOnAGameServerHurtEachOtherAndGetOppositeResults) {
    LobbyPlayer player;
    player.KeepsRealTime = true;
    Dev::DevLobbySettings& lobby = player.Lobby().Settings();
    lobby.TeamSize = 1;
    lobby.PvpWaitSec = 100;
    lobby.DevelopmentRights = player.Account().Rights = Common::DevelopmentRights::EnableMapDevelopmentMenu;
    const Server::GameServerProcess gameServer(Server::GameServerProcess::ConfigurationFor(player.Lobby().CorePort()),
                                               Server::GameServerProcess::FreePort());
    const std::string command =
        Engine::Format("LOBBY_PORT={0} '{1}' --gtest_also_run_disabled_tests --gtest_filter='*TheRival' >&2",
                       player.Lobby().AgentPort(), std::filesystem::read_symlink("/proc/self/exe").string());
    std::unique_ptr<FILE, decltype(&pclose)> rival(popen(command.c_str(), "r"), pclose);

    SeekAndFight(player);
    player.Wait(2);
    WinNow();
    LeaveForRewards(player);
    EXPECT_TRUE(player.Sees("Victory"));
    player.WaitUntil([&] { return player.Lobby().ConnectedClients() == 1; }, 60, "the rival to leave");
    EXPECT_EQ(pclose(rival.release()), 0);

    const Dev::PlayedMatch& own = player.Account().History.at(0);
    const Dev::PlayedMatch& other = player.Lobby().Accounts().Get(2).History.at(0);
    EXPECT_TRUE(own.Won);
    EXPECT_FALSE(other.Won);
    EXPECT_GT(own.Kills + other.Kills, 0);
}

}  // namespace
}  // namespace Vornholt::Game::Client
