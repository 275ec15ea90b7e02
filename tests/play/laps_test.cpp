// The road that a player goes again and again.
#include "engine/core/scenes.h"
#include "engine/core/text.h"
#include "play/heap.h"
#include "play/running_match.h"
#include "protocol/lobby/match_making.h"
#include "support/player/lobby_player.h"
#include "ui/lobby/shop/purchase.h"

namespace Vornholt::Game::Client {
namespace {

using UI::LobbyPlayer;

// The own tank can be there before the battle has begun, so the phase is awaited as well.
void WaitForBattle(TestPlayer& player) {
    player.WaitForOwnTank();
    player.WaitUntil([] { return ClientContext::Current().Phase == Common::ServerMapState::InMatch; }, 60,
                     "the battle");
}

// Besides the reward screen it waits until the loader scene is gone, so that the caller does not
// count or find objects that are about to disappear.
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
    // One point is missing to the threshold, so the first rewards should raise the level and bring
    // up the overlay for it.
    player.Account().Profile.Points = Dev::PointsForProfileLevel(0) - 1;
    std::vector<size_t> components, bytes;

    // The first and the last lap use the same tank, which makes their component counts comparable.
    // The one between forces a change of tank.
    for (const std::string tankId : {"Tank002", "Tank009", "Tank002"}) {
        // Both are read before the match, since the gains shown and the level-up are judged by the
        // difference.
        const int32_t balance = player.Account().BattlePoints, level = player.Account().Profile.Level;
        player.AskForMatch("PlaySoloButton", tankId);
        // The lobby's music has to last until the match is there and be gone once the battle runs.
        EXPECT_TRUE(SceneObject::Find("LobbyMusic"));
        WaitForBattle(player);
        EXPECT_EQ(Tank().SpecificationId(), tankId);
        player.Wait(5);
        EXPECT_FALSE(SceneObject::Find("LobbyMusic"));
        EXPECT_EQ(Tank().TankDroneSpecification(), Tank().Specification().Drone.Get());
        WinNow();
        LeaveForRewards(player);
        // The show of rewards ends either with the level-up or with nothing left to skip, and both
        // are fine here.
        player.WaitUntil([&] { return player.Sees("LevelUpOverlay") || !player.Sees("SkipButton"); }, 20);
        player.Wait(1);
        EXPECT_GT(player.Account().BattlePoints, balance);
        EXPECT_EQ(player.TextOf("Gains/BattlePoints/Number"),
                  Engine::FormatLocal("+{0:N0}", player.Account().BattlePoints - balance));
        player.CollectRewards();
        // The overlay is there only after a rise in level. Tapping it in other laps would look for
        // a control that does not exist.
        if (player.Account().Profile.Level > level) player.Tap("PlayerLevelUp");
        player.Wait(3);
        components.push_back(SceneObject::FindComponents<Component>(Engine::Include::Inactive).size());
        bytes.push_back(AllocatedBytes());
    }
    EXPECT_GE(player.Account().Profile.Level, 1);
    EXPECT_EQ(components[2], components[0]);  // the same tank stands in the hangar
    // The second lap is the baseline, not the first, which still fills caches. A megabyte is
    // allowed for.
    EXPECT_LT(bytes[2], bytes[1] + 1'000'000);
    std::cout << "After each lap: " << Engine::Join(", ", components) << " components in " << Engine::Join(", ", bytes)
              << " bytes\n";

    // The first mission of every day asks for no more than this.
    player.Tap("MissionsButton");
    player.Tap("ClaimButton");
    player.WaitFor("DailyActivity/Reached");
    // Read after the claim, so that the comparison after the restart includes its reward.
    const int32_t balance = player.Account().BattlePoints, level = player.Account().Profile.Level;

    // The lobby is left and entered anew, so what is checked below must come from the account and
    // not from objects that were still on the screen.
    player.Quit();
    player.StartLobby();
    player.EnterLobby();
    player.WaitFor("MainScreen");
    // Levels are stored from 0 and shown from 1: a stored 1 reads "2".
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
    // The first match leaves the supply unused and the second uses it. The check at the head of
    // the second round thus proves that merely taking it along costs nothing.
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
    // With the last one gone, the next request must not carry it any more, although it was
    // selected for the matches before.
    EXPECT_FALSE(ClientContext::Current().MatchMakeRequest->SelelectedSupply);
}

}  // namespace
}  // namespace Vornholt::Game::Client
