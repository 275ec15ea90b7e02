/*
 * Drives the lobby's social and profile screens as a player would, by taps, typing and waits, and
 * checks what is read on the screen against what the development lobby holds in its accounts. News
 * reaches the client in two ways: through the lobby itself, whose accounts a test arranges
 * beforehand, or by handing a message straight to Social() or Data(), of which the lobby then
 * knows nothing. Accounts are best arranged before the screen that lists them is opened. The short
 * waits before pictures and presses let the screen settle first.
 */
#include "client/context/cached_prefs.h"
#include "client/context/social/social_service.h"
#include "engine/ui/scroll_view.h"
#include "protocol/lobby/group.h"
#include "protocol/lobby/match_result.h"
#include "protocol/lobby/profile.h"
#include "protocol/lobby/tanks.h"
#include "support/player/lobby_player.h"
#include "ui/lobby/screen_helpers.h"

namespace Vornholt::UI {
namespace {

// Hands the notification straight to the social service, so the lobby has no record of it. That is
// why accepting it later ends in "The invitation has expired."
void ReceiveGroupInvitation() {
    FromLobby::GroupInviteNotification invitation;
    invitation.User = {.Username = "Ann.2", .IsFriend = true};
    Social().HandleGroupInviteNotification(invitation);
}

// Returns only once the invitation can be read on the screen, so it also serves as the check that
// an invitation is shown at all.
void InviteToGroup(LobbyPlayer& player) {
    ReceiveGroupInvitation();
    player.WaitForText("Ann.2 invites you to a squad.");
    player.Wait(0.3f);
}

// Tries three ends in turn: the cancel button, another pop-up coming up, and the OK button. After
// each one the list of inviters must be empty, or the next round would not start afresh.
TEST(GroupInvitation, IsAcceptedByItsButtonAndDeclinedByEverythingElse) {
    LobbyPlayer player;
    InviteToGroup(player);
    player.Picture("group_invitation");
    player.Tap("CancelButton");
    EXPECT_TRUE(Social().GroupInviters().empty());

    InviteToGroup(player);
    // Neither button is tapped here. Another pop-up coming up is enough to decline, and it does so
    // at once, without a wait.
    ShowPopUp(std::make_shared<PleaseWaitPopUpViewModel>());
    EXPECT_TRUE(Social().GroupInviters().empty());
    // The pop-up has to go before the next round, since an invitation does not get its turn while
    // another one is open.
    Context().PopUpManager->GetActivePopup()->Close();

    InviteToGroup(player);
    player.Tap("OkButton");
    player.WaitForText("The invitation has expired.");
    EXPECT_TRUE(Social().GroupInviters().empty());
}

// The invitation arrives behind an open pop-up, and the lobby is lost before it is shown. The same
// friend then invites again, so a leftover of the first invitation would be in the way. The wait
// for the text inside InviteToGroup is the actual check.
TEST(GroupInvitation, ThatNeverHadItsTurnDoesNotKeepTheNextOneAway) {
    LobbyPlayer player;
    ShowPopUp(std::make_shared<PleaseWaitPopUpViewModel>());
    ReceiveGroupInvitation();
    // Has to be announced before the lobby stops, because stopping it is what brings the error
    // about.
    player.ExpectError("LobbyClientDriver");
    player.StopLobby();
    player.WaitForScene("ClientLauncher");
    player.StartLobby();
    player.EnterLobby();
    InviteToGroup(player);
}

TEST(GroupInvitation, OfAFriendWhoTakesAnotherNameCanStillBeAnswered) {
    LobbyPlayer player;
    InviteToGroup(player);
    const auto update = std::make_shared<FromLobby::UserDataUpdate>();
    // The old name ties the update to the invitation that is already open. Its text must then
    // change in place, without a second notification.
    update->OldUsername = "Ann.2";
    update->User = {.Username = "Bea.2", .OnlineStatus = Common::UserOnlineStatus::Online, .IsFriend = true};
    Data().UserDataUpdate.Set(update);
    player.WaitForText("Bea.2 invites you to a squad.");
    player.Tap("OkButton");
    player.WaitForText("The invitation has expired.");  // the lobby knows of none
}

int64_t MakeAccount(LobbyPlayer& player, const char* name) {
    Dev::Account& account = player.Lobby().Accounts().Create(name);
    account.Prefix = name;
    // A fixed suffix lets a test know the full name beforehand: "Annika" becomes "Annika.7", the
    // name used by HearOfStranger's callers.
    account.Suffix = "7";
    return account.Id;
}

TEST(Friends, AreFoundByNameAskedAndRemovedAgain) {
    LobbyPlayer player;
    const int64_t ann = MakeAccount(player, "Annika");
    player.Tap("FriendsButton");
    player.WaitForText("No friends yet.");
    player.Wait(0.3f);
    player.Picture("friends_none");
    EXPECT_TRUE(player.Reads(Data().FullUsername())) << "what he tells his friends";

    player.Tap("AddFriendButton");
    player.Tap("SearchField");
    // The search is given only the beginning of the name, and in small letters.
    player.Type("ann");
    player.WaitForText("Annika");
    player.Wait(0.3f);
    player.Picture("friends_found");
    player.Tap("InviteFriend");
    player.WaitFor("FriendsManagementScreen");
    player.WaitForText("Invited");
    // The request is stored with the one who is asked, not with the one who asks. The player's own
    // account has the id 1.
    EXPECT_EQ(player.Lobby().Accounts().Get(ann).FriendRequests, std::vector<int64_t>{1});

    // Removing needs a confirmation, and it also withdraws a request that was not answered yet:
    // Annika's account must be rid of it afterwards.
    player.Tap("RemoveFriend");
    player.Tap("OkButton");
    player.WaitForText("No friends yet.");
    EXPECT_TRUE(player.Lobby().Accounts().Get(ann).FriendRequests.empty());
}

TEST(Friends, ARefusedRequestIsTold) {
    LobbyPlayer player;
    // Annika ignores account 1, the player, before he asks her, so the lobby itself refuses the
    // request.
    player.Lobby().Accounts().Edit(MakeAccount(player, "Annika")).Ignored = {1};
    player.Tap("FriendsButton");
    player.Tap("AddFriendButton");
    player.Tap("SearchField");
    player.Type("annika");
    player.Tap("InviteFriend");
    player.WaitForText("This player does not accept your invitations.");
}

TEST(Friends, TheTabsListFriendsRequestsAndBlockedPlayers) {
    LobbyPlayer player;
    const int64_t ann = MakeAccount(player, "Annika"), bob = MakeAccount(player, "Bobby");
    player.Account().FriendRequests = {ann, bob};
    player.Account().Ignored = {MakeAccount(player, "Eve")};
    player.Tap("FriendsButton");
    player.Tap("RequestsButton");
    player.WaitForText("wants to be your friend");
    player.Wait(0.3f);
    player.Picture("friends_requests");
    player.Tap("Accept");
    // Both requests have the same buttons. Waiting until Annika's is gone makes sure that the next
    // tap rejects Bobby and not her.
    player.WaitUntil([&] { return !player.Reads("Annika"); });
    player.Tap("Reject");
    player.WaitForText("No friend requests.");
    EXPECT_EQ(player.Account().Friends, std::vector<int64_t>{ann});

    player.Tap("AllButton");
    player.WaitForText("Annika");
    EXPECT_FALSE(player.Reads("Bobby"));
    player.Picture("friends");
    player.Tap("OnlineButton");
    // Annika is a friend by now but is not in the lobby, so this tab stays empty although the one
    // for all friends lists her.
    player.WaitForText("None of your friends is free right now.");
    player.Tap("BlacklistButton");
    player.WaitForText("Eve");
    EXPECT_FALSE(player.Reads("Annika"));
}

TEST(Friends, ATabOpensAtItsTop) {
    LobbyPlayer player;
    for (int number = 0; number < 40; ++number) {
        Dev::Account& account = player.Account();
        // Odd numbers become friends and even ones requests, 20 of each. Player39 therefore shows
        // that the friends are listed, and Player38 that the requests are.
        auto& people = number % 2 ? account.Friends : account.FriendRequests;
        people.push_back(MakeAccount(player, Engine::Format("Player{0}", number).c_str()));
    }
    player.Tap("FriendsButton");
    player.WaitForText("Player39");
    auto& list = *player.WaitFor("FriendsManagementScreen/List").GetComponent<Engine::ScrollView>();
    // Moves the list away from its top, which is 1. The same scroll view serves both tabs, so
    // without a reset the requests would open at 0.3 too.
    list.SetNormalizedPosition({0, 0.3f});
    player.Tap("RequestsButton");
    player.WaitForText("Player38");
    EXPECT_FLOAT_EQ(list.NormalizedPosition().Y, 1);
}

/// What the lobby says of somebody who asks the player for friendship.
void HearOfStranger(const std::string& name, const std::string& country) {
    const auto update = std::make_shared<FromLobby::UserDataUpdate>();
    update->User = {.Username = name, .IsFriendInviter = true, .CountryCode = country};
    Data().UserDataUpdate.Set(update);
}

// A press counts for the person it began on. First Annika's entry arrives while the finger is down
// on Bobby's button, and nobody may be accepted. Then the press begins on Annika and only her flag
// changes, which must not spoil it.
TEST(Friends, APressAcceptsNobodyWhoHasComeUnderTheFinger) {
    LobbyPlayer player;
    const int64_t ann = MakeAccount(player, "Annika"), bob = MakeAccount(player, "Bobby");
    player.Account().FriendRequests = {bob};
    player.Tap("FriendsButton");
    player.Tap("RequestsButton");
    player.WaitForText("Bobby");
    const auto pressWhileAnnikaChanges = [&](const char* country) {
        player.Press("Accept");
        HearOfStranger("Annika.7", country);
        player.Wait(0.1f);
        player.Release();
        player.Wait(0.3f);
    };
    // The lobby has to know both requests, so that an acceptance of either would take effect. Only
    // then does an empty list of friends prove that none was sent.
    player.Account().FriendRequests = {ann, bob};
    pressWhileAnnikaChanges("se");
    EXPECT_TRUE(player.Account().Friends.empty());
    pressWhileAnnikaChanges("no");
    EXPECT_EQ(player.Account().Friends, std::vector<int64_t>{ann}) << "another flag, but the same Annika";
}

TEST(Friends, AreListedOnceAFrameHoweverManyStrangersAsk) {
    LobbyPlayer player;
    player.Tap("FriendsButton");
    player.Tap("RequestsButton");
    // The screen settles before the counting begins, so that opening it is not counted.
    player.Wait(0.3f);
    int lists = 0;
    const auto counting = Screens().CurrentScreen()->PropertyChanged.Subscribe([&] { ++lists; });
    for (int number = 10; number < 60; ++number) HearOfStranger(Engine::Format("Stranger{0}.7", number), "se");
    EXPECT_TRUE(player.Reads("Stranger10")) << "the first one at once";
    player.Wait(0.1f);
    EXPECT_TRUE(player.Reads("Stranger59"));
    // 50 strangers, numbers 10 to 59, make two lists: one at once for the first, and one later for
    // the other 49 together.
    EXPECT_EQ(lists, 2);
}

FromLobby::HistoricMatch Fought(Common::GameMode mode, const char* tankId, double seconds) {
    FromLobby::HistoricMatch match;
    match.GameMode = mode;
    match.TankId = tankId;
    // The start is fixed and the end derived from it, so the length of the match is exactly the
    // given seconds.
    match.MatchStartDate.Utc = Engine::DateTime::UnixEpoch.AddSeconds(1'700'000'000);
    match.MatchEndDate.Utc = match.MatchStartDate.Utc.AddSeconds(seconds);
    return match;
}

TEST(Profile, ShowsTheFullNameWhichCanBeChangedThere) {
    LobbyPlayer player;
    player.Tap("ProfileButton");
    player.WaitForText(Data().FullUsername());
    player.Tap("ChangeNameButton");
    player.WaitFor("NameField");
    // The line break at the end confirms the name, so no button is tapped. Only "Rook." is awaited
    // below, because the suffix after the dot is not known here.
    player.Type("Rook\n");  // the pop-up is there to be written into
    player.WaitForText("Rook.");
    player.Wait(0.3f);
    player.Picture("profile");
}

TEST(Profile, AChosenFlagIsKeptOnceItIsConfirmed) {
    using Game::Client::CachedPrefs;
    LobbyPlayer player;
    player.Tap("ProfileButton");
    player.Tap("FlagButton");
    player.WaitFor("ChangeFlag");
    player.Wait(0.3f);
    const std::string before = CachedPrefs::Lobby::CountryCode();
    const auto flags = player.WaitFor("Flags/Rows").Children();
    // Two flags are tapped one after the other, and the last one counts: index 2 is "at". Until
    // the OK button is tapped, the stored country must stay as it was.
    player.TapAt(player.PlaceOf(*flags[3]));
    player.TapAt(player.PlaceOf(*flags[2]));
    player.Picture("profile_flags");
    EXPECT_EQ(CachedPrefs::Lobby::CountryCode(), before);
    player.Tap("OkButton");
    // The lobby takes the change over with some delay, so the account is awaited before the stored
    // preference is compared.
    player.WaitUntil([&] { return player.Account().Country == "at"; });
    EXPECT_EQ(CachedPrefs::Lobby::CountryCode(), "at");
    player.Wait(0.3f);
    player.Picture("profile_flag");
}

TEST(Profile, OfAnotherPlayerToleratesTheHighestLevelAndUnknownMatches) {
    LobbyPlayer player;
    OpenProfilePopupCommand("Ann.2")->Execute();
    player.Wait(0.3f);
    const auto profile = std::make_shared<FromLobby::UserProfile>();
    profile->UserName = "Ann.2";
    profile->ProfileLevel = std::make_shared<FromLobby::ProfileLevel>();
    profile->ProfileLevel->NewProfilePointsSinceLastProfileLevelUp = 29800;
    profile->ProfileLevel->IsMaxLevel = true;
    // The tutorial's 60 seconds would read 01:00, which must not appear, as tutorials are left
    // out. 779.6 seconds are rounded to 780, hence 13:00. 3723 seconds are 1 hour, 2 minutes and 3
    // seconds, of which 02:03 is looked for. The unknown tank is shown by its bare id.
    profile->MatchHistory = {Fought(Common::GameMode::Tutorial1, "Tank024", 60),
                             Fought(Common::GameMode::NormalPvp, "Tank024", 779.6),
                             Fought(Common::GameMode::Coop, "Tank999", 3723)};
    Data().UserProfile.Set(profile);
    player.WaitForText("Max");
    player.Wait(0.3f);
    player.Picture("profile_pop_up");
    EXPECT_TRUE(player.Reads("13:00"));
    EXPECT_TRUE(player.Reads("02:03"));
    EXPECT_TRUE(player.Reads("Tank999"));
    EXPECT_FALSE(player.Reads("01:00"));

    player.Tap("ReportButton");
    player.WaitForText("Ann.2");
    player.Wait(0.3f);
    player.Picture("profile_report");
    player.Tap("OkButton");
    EXPECT_EQ(Context().ReportedUsernames, std::vector<std::string>{"Ann.2"});
}

}  // namespace
}  // namespace Vornholt::UI
