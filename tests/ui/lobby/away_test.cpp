// What the lobby has said while no screen listened: during the launcher, or before a screen came to the top again.
#include <gmock/gmock.h>

#include "client/context/base_client_main.h"
#include "client/context/cached_prefs.h"
#include "client/context/social/social_service.h"
#include "protocol/lobby/group.h"
#include "protocol/lobby/rewards.h"
#include "protocol/lobby/shop.h"
#include "protocol/lobby/tanks.h"
#include "support/player/lobby_player.h"
#include "ui/lobby/screen_helpers.h"
#include "ui/lobby/shop/purchase.h"

namespace Vornholt::UI {
namespace {

// The tests tap lobby buttons at once, so they rely on the player standing in the lobby when a
// body begins.
class Away : public testing::Test {
protected:
    // The clock is shared by the whole process, and two tests move it a day ahead. Without this
    // reset the tests after them would run in that future.
    ~Away() override { Engine::Clock::SetUtc({}); }

    /// Goes through the launcher, as after a lost link.
    void LogInAgain() {
        // The launcher is awaited before EnterLobby, so that the lobby scene which is about to go
        // is not taken for the new one.
        Game::Client::ClientMain::ReconnectConnections();
        player.WaitForScene("ClientLauncher");
        player.EnterLobby();
    }
    static int32_t Badges(std::string_view path) { return Context().NotificationManager.GetNotifications(path); }

    LobbyPlayer player;
};

TEST_F(Away, BadgesAreThoseOfTheAccountHoweverThePlayerComesBack) {
    auto& accounts = player.Lobby().Accounts();
    const int64_t friendId = accounts.Create("Ann").Id;
    const char* const moduleSlot = "Tanks/Tank024/Upgrades/ModuleSlot";
    player.Account().EditTank("Tank024").Experience.Level = 3;
    // The order matters: the first login has to count one request and the second has to bring that
    // count back to 0. The slot stays at 1 in both, so counts are not added up over logins.
    for (const bool isAsked : {true, false}) {
        player.Account().FriendRequests = isAsked ? std::vector{friendId} : std::vector<int64_t>();
        LogInAgain();
        EXPECT_EQ(Badges("Friends/FriendInvitations"), isAsked ? 1 : 0);
        EXPECT_EQ(Badges(moduleSlot), 1);
    }
    // The last pass ended with 0 requests, so a count of 1 after the restart can come only from
    // what the account holds now.
    player.Account().FriendRequests = {friendId};
    player.Quit();
    player.EnterLobby();
    EXPECT_EQ(Badges("Friends/FriendInvitations"), 1);
    EXPECT_EQ(Badges(moduleSlot), 1);
}

TEST_F(Away, HeIsToldOnceWhatHasEndedWithTheLink) {
    // Unlike LogInAgain this never calls EnterLobby: the client has to find its way back to the
    // main screen by itself.
    const auto loseLink = [&] {
        Game::Client::ClientMain::ReconnectConnections();
        player.WaitForScene("ClientLauncher");
        player.WaitFor("MainScreen", 20);
    };
    // The lobby itself has no such group. It is handed straight to the client's service, so after
    // the new login nothing confirms it.
    const auto group = std::make_shared<FromLobby::GroupStatus>();
    group->GroupId = Net::Guid{{1}};
    Data().SocialService().HandleGroupStatusChanged(group);
    loseLink();
    player.WaitForText("You are no longer in your squad.");
    player.Tap("NeutralButton");
    player.AskForMatch("PlayPvpButton", "Tank024");
    player.WaitFor("WaitForMatch");
    loseLink();
    player.WaitForText("Your search for a match has ended.");
    // The message about the search is still open here. A further loss must neither keep it nor
    // tell it again, and the wait gives a late one time to show up.
    loseLink();
    player.Wait(1);
    EXPECT_FALSE(player.Sees("NeutralButton"));
}

TEST_F(Away, ASeasonThatBeganMeanwhileIsNewUntilThePlayerLooks) {
    auto& accounts = player.Lobby().Accounts();
    CachedPrefs::Lobby::LastSeasonCheckTime.Set(Engine::Clock::UtcNow().AddSeconds(-7200));
    player.Quit();
    const auto season = accounts.CurrentSeason();
    accounts.BeginSeason({season.Id + 1, season.Begin - 3600});
    // Neither start opens the leaderboard, so the badge has to outlive a restart. The second pass
    // stays in the lobby for the tap that follows.
    for (int start = 0; start < 2; ++start) {
        player.EnterLobby();
        player.Wait(0.1f);
        EXPECT_EQ(Badges("Leaderboard"), 1);
        if (start == 0) player.Quit();
    }
    player.Tap("LeaderboardButton");
    player.WaitFor("SoloLeague/Rank");
    player.Quit();
    player.EnterLobby();
    player.Wait(0.1f);
    EXPECT_EQ(Badges("Leaderboard"), 0);
}

TEST_F(Away, TheGiftsOfADayThatAreClaimedForThePlayerAreNotOfferedAgain) {
    Engine::Clock::SetUtc(Engine::Clock::UtcNow().AddSeconds(24 * 3600));
    player.Tap("RewardsButton");
    // The supply drop comes up without a further tap and is only closed here. No claim button is
    // tapped, yet afterwards none may be left.
    player.WaitFor("SupplyDrop");
    player.Wait(0.5f);
    player.Tap("SupplyDropCloseButton");
    player.WaitFor("RewardsScreen");
    player.Wait(0.3f);
    player.Picture("rewards_after_supply_drop");
    EXPECT_FALSE(player.Sees("ClaimButton")) << player.TextOf("RewardsScreen");
}

TEST_F(Away, WhoLooksAtHisMissionsAtMidnightSeesThoseOfTheNewDay) {
    player.Tap("MissionsButton");
    player.WaitFor("DailyActivity");
    player.Wait(0.2f);
    // Kept from before the clock moves. The screen stays open and nothing is tapped, so it has to
    // fetch the new rows by itself.
    const std::string missions = player.TextOf("MissionScreen/Rows");
    Engine::Clock::SetUtc(Engine::Clock::UtcNow().AddSeconds(24 * 3600));
    player.WaitUntil([&] { return player.TextOf("MissionScreen/Rows") != missions; }, 15, "the new missions");
}

TEST_F(Away, APurchaseScreenThatWasCoveredHasTheNewPriceAndEndsWithTheFreeWeek) {
    OpenPurchaseScreenCommand(Common::ShopCategory::Supplies, "Supply001")->Execute();
    player.WaitForText("100");
    OpenScreen(ScreenId::NewsScreen)->Execute();
    // Changing the values in place tells nobody; Raise does. It happens while the news cover the
    // purchase screen, which must show 123 and no longer 100 when it is uncovered.
    for (auto& offer : Data().ShopData->OfferData) offer.PriceValue = 123;
    Data().ShopData.Raise();
    player.Tap("NavigationBackButton");
    player.WaitForText("123");
    player.Tap("NavigationBackButton");

    const char* const design = "Tank002Tier02Design01";
    // The free roster is what lets him buy a design for this tank. Once it is empty, the open
    // screen has to close and the same command must refuse.
    Data().FreeTankRoster->TankIds = {"Tank002"};
    OpenPurchaseScreenCommand(Common::ShopCategory::TankDesigns, design)->Execute();
    player.WaitFor("PurchaseTankScreen");
    Data().FreeTankRoster->TankIds.clear();
    Data().FreeTankRoster.Raise();
    player.WaitFor("MainScreen");
    EXPECT_FALSE(OpenPurchaseScreenCommand(Common::ShopCategory::TankDesigns, design)->CanExecute());
}

}  // namespace
}  // namespace Vornholt::UI
