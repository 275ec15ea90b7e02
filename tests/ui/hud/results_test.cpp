// The scoreboard, the profiles and the summary.
#include <map>

#include "client/context/client_context.h"
#include "client/context/data_context_service_impl.h"
#include "game/core/items/item_configuration_specification.h"
#include "game/core/items/permanent_modifier_specification.h"
#include "hud_fixture.h"
#include "nls/nls_string_resource.h"
#include "protocol/lobby/social.h"
#include "ui/hud/match_player_data.h"

namespace Vornholt::UI {
namespace {

using testing::HasSubstr;
using PlayerResult = LobbyCoreGameServerProtocol::GameServerToLobbyCore::PlayerResult;

// RowOf is the yardstick here: the same text is sought in the scoreboard of the running match, in
// the rows after its end and in each opened profile.
class ResultTest : public HandsFixture {
protected:
    /// Tank number n kills n enemies, with the help of its neighbour, so that no two rows of a side are alike.
    void DealOutKills() {
        // Both sides take their turn, so each side needs at least four tanks. Tank 1 destroys
        // enemy 1, then tank 2 destroys enemies 2 and 3. Enemy 0 is spared in both turns.
        for (const Common::Team team : {Tank().Team(), HostEnemy().Team()}) {
            const auto killers = Host().GetTanksOfTeam(team);
            const auto victims = Host().GetTanksOfTeam(Common::TeamExtensions::GetEnemyTeam(team));
            for (size_t killer = 1; killer < 3; ++killer) {
                for (size_t victim = 0; victim < killer; ++victim) {
                    auto& target = *victims.at(victim + killer);
                    // The neighbour's 100 must land before the deadly 1e6, or there would be
                    // nobody left to help against. For killer 2 the helper is tank 1, who so comes
                    // to one kill and two assists.
                    target.AddDamage({.Source = Host().FindMapObject(killers[killer - 1]->InstanceId())},
                                     {.Amount = 100});
                    target.AddDamage({.Source = Host().FindMapObject(killers[killer]->InstanceId())}, {.Amount = 1e6});
                }
            }
            // The victims of this turn are the killers of the next one, so they all have to be
            // back in the match first.
            player.WaitUntil([&] { return std::ranges::all_of(victims, [](auto& tank) { return tank->IsAlive(); }); },
                             60);
        }
    }

    // The parts stand in the order in which the screen shows them, as in "Name 2 1 0 350". The
    // credits lose their fraction, because the screen shows whole numbers.
    static std::string RowOf(const PlayerResult& result) {
        return Engine::Format(
            "{0} {1} {2} {3} {4}",
            NLS::Localize(ClientContext::Current().DataServices().GetTankSpecification(*result.TankId)->Name),
            result.Kills, result.Deaths, result.Assists, int32_t(result.AccumulatedCredits));
    }
    // Blue is the side of the player's own tank, whichever team number that is.
    static std::string SideOf(const PlayerResult& result) {
        return result.PlayerTeam == Tank().Team() ? "BluePlayers" : "RedPlayers";
    }

    std::vector<SceneObject*> RowsOn(const std::string& side) { return player.WaitFor(side + "/Rows").Children(); }

    /// Taps the row with his tank, which his side has only once.
    void OpenProfileOf(const PlayerResult& result) {
        const auto rows = RowsOn(SideOf(result));
        // Other words may stand before the tank's name in a row, hence the comparison with its end
        // only.
        const auto row =
            std::ranges::find_if(rows, [&](auto* each) { return WordsOn(*each).ends_with(RowOf(result)); });
        // A fatal failure leaves only this helper, so the caller has to check for it before it
        // reads a profile.
        ASSERT_NE(row, rows.end()) << RowOf(result) << " is not in " << player.TextOf(SideOf(result));
        Click(player.PlaceOf(**row));
    }

    // Needs the profile of this result to be open. It compares both the text on the screen and the
    // data that the HUD holds behind it.
    void ExpectProfileToTell(const PlayerResult& result) {
        const std::string profile = player.TextOf("ProfileBackground");
        EXPECT_THAT(profile, HasSubstr(RowOf(result)));
        const MatchPlayerData& shown = *HudManager::Current().CurrentProfileMatchPlayerData;
        // A player without a supply counts as one with an empty id, on both sides of the
        // comparison.
        EXPECT_EQ(shown.Supply ? shown.Supply->Id : "", result.SupplyId.value_or(""));
        EXPECT_EQ(shown.IsBot, !result.AccountId);
        for (const MatchPlayerData::Item& item : shown.Items) {
            const auto entry = result.ItemConfigurationData.find(item.Slot);
            // A slot can be missing from the result or be there without an item. Either way the
            // profile must hold no specification for it.
            const bool isOwned = entry != result.ItemConfigurationData.end() && entry->second.ItemConfigurationId;
            ASSERT_EQ(item.Specification != nullptr, isOwned) << Engine::NameOf(item.Slot);
            if (!isOwned) continue;
            EXPECT_EQ(item.Specification->Id, entry->second.ItemConfigurationId);
            EXPECT_EQ(item.Level, entry->second.Level);
            EXPECT_THAT(profile, HasSubstr(NLS::Localize(item.Specification->BaseName)));
            // Counts the items that were really compared, so that the test can tell a match
            // without any items from a good one.
            ++comparedItems;
        }
    }

    int comparedItems = 0;
};

TEST_P(ResultTest, ScoreboardSummaryAndProfilesEqualTheMatchResult) {
    // One player gets a supply, so that the supplies are not all compared as empty.
    EnterChangedMatch(4, [](MatchSetup& setup) { setup.Players.at(0).SupplyId = "Supply001"; });
    ChooseControls(GetParam().Controls);
    DealOutKills();

    // Just after a payment, so that nobody earns anything between the look at the scoreboard and the end.
    player.WaitUntil([earned = HostTank().AccumulatedCredits()] { return HostTank().AccumulatedCredits() > earned; });
    player.Wait(1.2f);
    Click("InvisibleMatchStatsButton");
    std::map<std::string, std::string> scoreboard;
    for (const char* side : {"BluePlayers", "RedPlayers"}) scoreboard[side] = player.TextOf(side);
    Click("StatsCloseButton");
    // Hands with both stick and keys, or with neither, win. Hands with just one of them lose. This
    // way one test body serves both endings.
    const bool wins = HasStick() == HasKeys();
    wins ? Win() : Lose();
    player.Wait(1);
    player.Picture(wins ? "victory" : "defeat");

    // The host's own result is the truth against which the screens are held.
    const auto match = Host().MatchResult();
    EXPECT_EQ(match->WinningTeam == Tank().Team(), wins);
    EXPECT_EQ(player.Reads("VICTORY"), wins);
    EXPECT_EQ(player.Reads("DEFEAT"), !wins);
    EXPECT_EQ(RowsOn("BluePlayers").size() + RowsOn("RedPlayers").size(), match->PlayerResults.size());
    for (const PlayerResult& result : match->PlayerResults) {
        SCOPED_TRACE(RowOf(result));
        EXPECT_THAT(scoreboard[SideOf(result)], HasSubstr(RowOf(result)));
        // Without this check a row that was not found would let the next line compare a profile
        // that was never opened.
        ASSERT_NO_FATAL_FAILURE(OpenProfileOf(result));
        ExpectProfileToTell(result);
        Click("ProfileBackButton");
        player.Wait(0.1f);
    }
    // The loop over the items passes when all slots are empty, so at least one item must have been
    // compared.
    EXPECT_GT(comparedItems, 0);
    Click("LeaveMatchButton");
    player.WaitForScene("ClientLobby", 20);
}

// The empty prefix keeps the test names short: only the name of the hands follows the name of the
// test.
INSTANTIATE_TEST_SUITE_P(, ResultTest, HandsFixture::AllHands(), HandsFixture::NameOf);

using OtherPlayerTest = HudFixture;

TEST_F(OtherPlayerTest, AHumanCanBeInvitedAndReportedOnceAndABotNot) {
    EnterChangedMatch(2, [](MatchSetup& setup) {
        // The rival starts as a copy of the first player and then gets a token, side, account and
        // name of his own. The account id makes him a human, since a result without one counts as
        // a bot.
        auto& rival = setup.Players.emplace_back(setup.Players.at(0));
        rival.OneTimeToken = "never used";
        rival.TeamId = Common::TeamExtensions::GetEnemyTeam(rival.TeamId);
        rival.AccountId = 2;
        rival.Name = "Rival.4711";
        rival.CountryCode = "de";
    });
    Open("MatchStatsButton");
    player.Picture("scoreboard-with-human");
    EXPECT_FALSE(player.Sees("BluePlayers/AddFriend"));
    player.Tap("RedPlayers/AddFriend");
    EXPECT_EQ(SentToLobby<ToLobby::InviteToFriendsListRequest>(), 1);
    EXPECT_FALSE(player.Sees("AddFriend"));

    // Taps the first row of the enemies that contains the name. FAIL leaves only the lambda, not
    // the test.
    const auto openProfile = [&](std::string_view name) {
        for (const SceneObject* row : player.WaitFor("RedPlayers/Rows").Children()) {
            if (WordsOn(*row).find(name) != std::string::npos) return player.TapAt(player.PlaceOf(*row));
        }
        FAIL() << name;
    };
    openProfile("Rival");
    player.Picture("profile-of-human");
    player.Tap("AddFriendButton");
    // The count runs on from the scoreboard's invitation, so the profile has sent exactly one
    // more.
    EXPECT_EQ(SentToLobby<ToLobby::InviteToFriendsListRequest>(), 2);
    EXPECT_FALSE(player.Sees("AddFriendButton"));
    player.Tap("ReportButton");
    player.Wait(0.5f);
    player.Picture("report");
    player.TapText("Yes");
    EXPECT_EQ(SentToLobby<ToLobby::ReportNameViolation>(), 1);
    // The full name is noted as soon as the report is sent, before any answer has been set.
    EXPECT_THAT(ClientContext::Current().ReportedUsernames, testing::ElementsAre("Rival.4711"));
    // The test gives the lobby's answer itself, by setting it in the data context.
    ClientContext::Current().DataContext.ReportNameViolationResponse.Set(
        std::make_shared<FromLobby::ReportNameViolationResponse>());
    EXPECT_FALSE(player.Sees("ReportButton"));

    // The rival's profile is opened a second time to see that his buttons stay away, and the bot's
    // to see that it has none.
    for (const char* name : {"Rival", "Bot"}) {
        player.Tap("ProfileBackButton");
        player.Wait(0.2f);
        openProfile(name);
        // Waits for the open profile, because missing buttons would prove nothing while it is
        // still closed.
        player.WaitFor("ProfileBackButton");
        EXPECT_FALSE(player.Sees("AddFriendButton") || player.Sees("ReportButton")) << name;
    }
}

}  // namespace

}  // namespace Vornholt::UI
