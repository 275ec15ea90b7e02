/*
 * Exercises the developer buttons in the lobby and in a match, and the log console, through a
 * simulated player who taps them. The rights go into the lobby's settings before the player logs
 * in, and that decides which buttons he sees. Some tests then take the rights from the account
 * while the buttons are still on his screen, to show that lobby and match server check for
 * themselves. Effects are read from the lobby's account, the match host or the HUD.
 */
#include "client/context/client_configuration.h"
#include "engine/core/engine_log.h"
#include "engine/services/json.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "game/server/npcs/server_lane_unit.h"
#include "support/player/lobby_player.h"
#include "support/player/match_fixture.h"

namespace Vornholt::UI {
namespace {

using Common::DevelopmentRights;
constexpr auto allRights = DevelopmentRights(63);

const std::vector<const char*> accountButtons{
    "RequestBattlePoints",  "RequestBraskPoints", "RequestMaxOutTanks", "RequestMaxProfileLevel",
    "RequestRookieRewards", "GrantAllMissions",   "ResetDailyMissions", "ResetWeeklyActivityPoints"};

// A player who stands in the lobby with the given rights as soon as he is constructed.
struct Developer : TestPlayer {
    explicit Developer(DevelopmentRights rights) {
        // Has to precede EnterLobby, since the login is what brings the rights to the client.
        Lobby().Settings().DevelopmentRights = rights;
        EnterLobby();
    }
    // Account 1 is the one made by the player's own login, the first in a fresh lobby. The
    // reference leads to the lobby's own record, so tests can both read and change it.
    Dev::Account& Account() { return Lobby().Accounts().Edit(1); }
    /// Presses the button, and closes what it celebrates.
    void Try(const char* button) {
        Tap(button);
        // Gives the lobby's answer time to arrive and open its pop-up; without the wait the loop
        // below could find nothing to close.
        Wait(0.3f);
        // One button may bring several pop-ups in a row. The short wait after each lets the next
        // one open before the loop looks again, and a pop-up left open could cover the button
        // tapped next.
        while (const auto popUp = ClientContext::Current().PopUpManager->GetActivePopup()) {
            popUp->Close();
            Wait(0.1f);
        }
    }
};

TEST(LobbyDevButtons, ChangeTheAccountAtOnce) {
    Developer player(allRights);
    player.Tap("DevMenuButton");
    player.Picture("developer_lobby");
    for (const char* button : accountButtons) player.Try(button);
    // Compares the text on the screen with the lobby's record, so a grant that reached just one of
    // the two fails.
    EXPECT_EQ(player.TextOf("CurrencyPanel/BraskPoints"), std::to_string(player.Account().BraskPoints));
    EXPECT_GT(player.Account().BraskPoints, 10'000);
    EXPECT_GE(std::ranges::count(player.Account().Tanks, true, &Dev::AccountTank::IsOwned), 8);
    player.Tap("ReportSelf");

    player.Tap("SimulatedMatch");
    player.WaitFor("TankPickingScreen");
    player.Tap("Logout");
    player.WaitFor("LoginChoice");
}

TEST(LobbyDevButtons, TheLobbyRefusesThoseWhoHaveLostTheirRights) {
    Developer player(allRights);
    // Taken away after the login: the client still shows the menu, and the refusal has to come
    // from the lobby.
    player.Account().Rights = DevelopmentRights::None;
    // The whole account as text, so a change to any written field shows. It is taken after the
    // rights were removed, or that edit would itself count as a difference.
    const std::string before = Engine::ToJson(player.Account());
    player.Tap("DevMenuButton");
    for (const char* button : accountButtons) player.Try(button);
    EXPECT_EQ(Engine::ToJson(player.Account()), before);
}

TEST(LobbyDevButtons, OthersSeeNothing) {
    Developer player(DevelopmentRights::None);
    EXPECT_FALSE(player.Sees("DevMenuButton"));
    EXPECT_FALSE(player.Sees("LogButton"));
}

TEST(LobbyDevButtons, LeadToAnotherLobbyWhereThatIsAllowed) {
    TestPlayer player;
    Game::Client::ClientConfiguration& configuration = player.Configuration();
    // The office agent is a copy of the first public one, so the tap on "Office" leads to a lobby
    // that is really running.
    configuration.OfficeLobbyAgents = {configuration.PublicLobbyAgents.front()};
    configuration.OfficeLobbyAgents.front().Label = "Office";
    player.Start();
    ClientContext::Current().EnableServerSelectionMenu = true;
    // Replaced by the tap on "Office": the check below expects the agent's address here instead.
    ClientContext::Current().LobbyAgentHost = "localhost";
    player.EnterLobby();
    player.Tap("Office");
    player.WaitForScene("ClientLauncher");
    EXPECT_EQ(ClientContext::Current().LobbyAgentHost, configuration.OfficeLobbyAgents.front().Address);
    player.EnterLobby();
}

TEST(Console, FollowsTheNewestLine) {
    Developer player(DevelopmentRights::EnableLog);
    EXPECT_FALSE(player.Sees("DevMenuButton"));
    const auto log = [](const std::string& line) { Engine::EngineLog::Write(Engine::EngineLogType::Log, line); };
    // Enough older lines to overflow the view, or it would have nothing to scroll and the position
    // would prove little.
    for (int line = 0; line < 50; ++line) log("an older line");
    log("<b>the newest</b>");
    player.Tap("LogButton");
    player.WaitForText("the newest");
    // The wait looks for the words without their tags; the content must still hold the tags and
    // end with a line break.
    EXPECT_TRUE(player.WaitFor("LogText").GetComponent<Engine::Text>()->Content().ends_with("<b>the newest</b>\n"));
    player.Wait(0.1f);
    player.Picture("developer_log");
    const auto position = [&] {
        return player.WaitFor("Log").GetComponent<Engine::ScrollView>()->NormalizedPosition().Y;
    };
    // 0 is the lower end of the scroll view, where the newest line stands.
    EXPECT_NEAR(position(), 0, 0.01f);

    player.Tap("LogButton");
    EXPECT_FALSE(player.Sees("LogText"));
    // Written while no console is open, so it has to be there, and scrolled to, when the console
    // opens again.
    log("while it was closed");
    player.Tap("LogButton");
    player.WaitForText("while it was closed");
    EXPECT_NEAR(position(), 0, 0.01f);
}

struct ClientMapDevButtonsTest : Game::Client::MatchFixture {
    // Sets the rights before Play, which logs the player in, and then opens the menu. Without
    // rights there is no menu button, and a tap on it would fail.
    void PlayWith(DevelopmentRights rights) {
        player.Lobby().Settings().DevelopmentRights = rights;
        Play(2);
        if (rights != DevelopmentRights::None) player.Tap("DevMenuButton");
    }
    static bool IsShown(const char* name) {
        const SceneObject& part = Engine::Require(SceneObject::Find("HudCanvas")->FindDescendant(name));
        const auto* group = part.GetComponent<Engine::CanvasGroup>();
        // The toggles fade a part through its canvas group instead of removing it. A part without
        // a group cannot be faded and counts as shown; one that is half faded does not. A name
        // that is not in the HUD fails in Require.
        return !group || group->Alpha() == 1;
    }
};

TEST_F(ClientMapDevButtonsTest, SwitchPartsOfTheHudOffAndOn) {
    PlayWith(allRights);
    player.Picture("developer_match");
    const std::pair<const char*, const char*> parts[] = {
        {"ToggleCombatMessages", "CombatMessages"}, {"ToggleEnemyUnitFrames", "Enemy1"},
        {"ToggleOwnUnitFrames", "Ally1"},           {"ToggleMenu", "MenuDrawer"},
        {"ToggleOwnInfoFrame", "PlayerInfoFrame"},  {"ToggleTargetInfoFrame", "TargetInfoFrame"},
        {"ToggleSkillButtons", "SkillButtons"},     {"ToggleUpgrades", "ShopBox"},
        {"ToggleMessages", "MessageController"},    {"ToggleMinimap", "Minimap"},
        {"ToggleDevButtons", "DevButtons"},         {"ShowHideUI", "Hud"}};
    for (const auto& [button, part] : parts) {
        // Fetched before the first tap, because "ToggleDevButtons" hides the very buttons it
        // belongs to. The second press is raised on the event directly, as a hidden button could
        // not be tapped.
        auto& press = Engine::Require(SceneObject::Find(button)->GetComponent<Engine::Button>()).Click;
        player.Tap(button);
        EXPECT_FALSE(IsShown(part)) << part;
        press.Raise();  // it may have faded itself away
        EXPECT_TRUE(IsShown(part)) << part;
    }
    // This one is tested with Sees instead of the alpha, and its button must remain within reach
    // while the rest is hidden.
    player.Tap("EnableDisableUI");
    EXPECT_FALSE(player.Sees("PlayerInfoFrame"));
    player.Tap("EnableDisableUI");
    EXPECT_TRUE(player.Sees("PlayerInfoFrame"));

    Game::Client::ClientContext& context = Game::Client::Context();
    const std::pair<const char*, Game::Client::DisplayThrottle*> counters[] = {
        {"ShowCombatMessages", &context.ShowCombatMessages},
        {"MapEffects", &context.ShowMapEffects},
        {"ModifierEffects", &context.ShowModifierEffects},
        {"UnitEffects", &context.ShowUnitEffects}};
    for (const auto& [button, counter] : counters) {
        // A counter starts at 1 and each tap adds one; after 4 it falls to 0. Five taps thus give
        // 2, 3, 4, 0, 1 and leave the counter as it was.
        for (const int32_t every : {2, 3, 4, 0, 1}) {
            player.Tap(button);
            EXPECT_EQ(counter->Every, every) << button;
        }
    }
    EXPECT_EQ(player.TextOf("MapEffects"), "MapEffects: 1");
    // Pressed twice to go there and back. Nothing is compared; a logged error is what would fail
    // here.
    for (const char* button : {"ShowHideHealthbars", "ShowSkillCooldowns", "TogglePlayerNames", "ReportSelf"})
        for (int press = 0; press < 2; ++press) player.Tap(button);
}

TEST_F(ClientMapDevButtonsTest, TheGroundCanBeTappedWhileTheHudIsHidden) {
    PlayWith(allRights);
    player.Tap("EnableDisableUI");
    player.Tap("DevMenuButton");
    player.TapAt({640, 500});  // a logged error would end the test
}

TEST_F(ClientMapDevButtonsTest, SteerTheMatch) {
    PlayWith(allRights);
    // Counts on the host and not on the client, so the waits below see what the server really did.
    const auto creeps = [] { return Host().All<Game::Server::ServerMarchingCreep>().size(); };
    // The first creeps take a while to march, and without them the wipe would have nothing to
    // prove.
    player.WaitUntil([&] { return creeps() > 0; }, 120, "creeps");
    player.Tap("WipeCreeps");
    player.WaitUntil([&] { return creeps() == 0; }, 5, "their end");
    for (const char* button : {"DominationPoolA", "DominationPoolB", "DominationPoolC"}) player.Tap(button);
    player.Tap("WipeTanks");
    player.WaitUntil([] { return HostTank().IsDead(); }, 5, "his death");
    // Comes last, because it ends the match that the other buttons need.
    player.Tap("InstantMatchFinishVictory");
    player.WaitUntil([] { return Game::Client::ClientMapMain::Current().IsMatchOver(); }, 5, "the end");
}

TEST_F(ClientMapDevButtonsTest, TheServerRefusesThoseWhoHaveLostTheirRights) {
    player.Lobby().Settings().DevelopmentRights = allRights;
    // Logs in while the rights still stand, so account 1 exists and the client has its buttons.
    // The next line then removes the rights from the account before the match begins.
    player.LogInDirectly();
    player.Lobby().Accounts().Edit(1).Rights = DevelopmentRights::None;
    Play(2);
    player.Tap("DevMenuButton");
    const auto creeps = [] { return Host().All<Game::Server::ServerMarchingCreep>().size(); };
    player.WaitUntil([&] { return creeps() > 0; }, 120, "creeps");
    for (const char* button : {"WipeCreeps", "WipeTanks", "DominationPoolA", "DominationPoolB", "DominationPoolC",
                               "InstantMatchFinishVictory", "InstantMatchFinishDefeat"})
        player.Tap(button);
    // Time for a wrongly accepted command to take effect; checked at once, the expectations below
    // would hold even if the server obeyed.
    player.Wait(0.3f);
    EXPECT_GT(creeps(), 0);
    EXPECT_FALSE(HostTank().IsDead());
    EXPECT_FALSE(Game::Client::ClientMapMain::Current().IsMatchOver());
}

TEST_F(ClientMapDevButtonsTest, OthersSeeNothing) {
    PlayWith(DevelopmentRights::None);
    EXPECT_FALSE(player.Sees("DevMenuButton"));
    EXPECT_FALSE(player.Sees("LogButton"));
}

}  // namespace
}  // namespace Vornholt::UI
