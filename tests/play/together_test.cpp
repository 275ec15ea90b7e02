// Several players, each with a client of his own, meet in the real lobby and on a real game server.
#include <gmock/gmock.h>

#include <future>

#include "dev/devlobby/account_store.h"
#include "engine/core/text.h"
#include "play/online_world.h"

namespace Vornholt::Game::Client {
namespace {

using testing::HasSubstr;

// Starts on the main screen and returns once the player has asked for a match, without waiting for
// one. So several players can be sent to the queue one after another.
void SeekPvp(PlayerProcess& player, const std::string& tankId) {
    player.Do("Tap PlayPvpButton", "Tap Tanks/" + tankId, "WaitFor TankInfo", "Tap StartButton");
}

/// From the end of a match to its rewards.
void LeaveMatch(PlayerProcess& player) {
    player.Do("WaitFor LeaveMatchButton", "Wait 1", "Tap LeaveMatchButton", "WaitFor MatchReward");
}

/// From there to the main screen.
void CollectRewards(PlayerProcess& player) {
    player.Do("CollectRewards", "Wait 1");
    // Asks with Sees because the window need not come; WaitFor would then run out of patience and
    // fail the test.
    if (player.Do("Sees PlayerLevelUp") == "yes") player.Do("Tap PlayerLevelUp", "WaitUntilGone PlayerLevelUp");
}

/// Ann, and two friends of hers, on their main screens.
struct Friends {
    // Ben and Cid each ask Ann, so both are her friends but not each other's. Tests that invite
    // both therefore let Ann lead the squad.
    explicit Friends(const OnlineWorld& world) : Ann(world.Port()), Ben(world.Port()), Cid(world.Port()) {
        const std::string annName = Rename(Ann, "Annika");
        Rename(Ben, "Benno");
        Rename(Cid, "Cidney");
        MakeFriends(Ben, Ann, annName);
        MakeFriends(Cid, Ann, annName);
    }
    PlayerProcess Ann, Ben, Cid;
};

/// From the choice of tanks.
void Invite(PlayerProcess& boss, const std::string& name) {
    // The name picks the friend's row, so the boss may have several friends. It may be the short
    // one: "Benno" is found within his full name too.
    boss.Do("Tap TeamMember/Invite", "TapBeside InviteToGroup " + name, "WaitForText Waiting for the friends");
}

void Accept(PlayerProcess& player) {
    player.Do("WaitForText invites you to a squad.", "Tap OkButton", "WaitFor TankPickingScreen");
}

/// The first one leads a group of both, who are friends. They choose these tanks, and queue.
void SeekPvpTogether(PlayerProcess& boss, const std::string& tankOfBoss, PlayerProcess& member,
                     const std::string& tankOfMember) {
    // Taps InviteToGroup without a name, which is clear only while the boss has a single friend.
    // With more friends, use Invite.
    boss.Do("Tap PlayPvpButton", "Tap Tanks/" + tankOfBoss, "Tap TeamMember/Invite", "Tap InviteToGroup");
    Accept(member);
    // The boss is ready first and has to wait; the group enters the queue when the member taps his
    // own StartButton.
    boss.Do("Tap StartButton", "WaitForText Waiting for your squad");
    member.Do("Tap Tanks/" + tankOfMember, "Tap StartButton");
}

TEST(LongTogether, TwoRivalsHurtEachOtherAndGetOppositeResults) {
    // The world's own wait of 0 seconds would not leave the second rival time to queue. With 100
    // seconds even a slow machine brings the two together.
    OnlineWorld world({"--TeamSize=1", "--PvpWaitSec=100"});
    PlayerProcess ann(world.Port()), ben(world.Port());
    SeekPvp(ann, "Tank024");
    SeekPvp(ben, "Tank024");
    // The same goal for both makes them meet. Commands go to one player after the other, but each
    // client plays on in its own process while the other one is being commanded.
    for (PlayerProcess* player : {&ann, &ben}) player->Do("WaitForBattle", "DriveTo 235 225");
    for (PlayerProcess* player : {&ann, &ben}) player->Do("WaitForEnemy 22", "Tap AttackButton");
    // Demands that both have lost at least 30 percent, so the hits went in both directions.
    for (PlayerProcess* player : {&ann, &ben}) player->Do("WaitForHull 70");
    ann.Do("Picture duel");
    while (std::min(std::stoi(ann.Do("Hull")), std::stoi(ben.Do("Hull"))) > 0) ann.Do("Wait 0.2");

    // Ends the match in favour of Ann's team whatever the duel has brought, which makes the
    // results below certain.
    ann.Do("Wait 2", "WinNow");
    for (PlayerProcess* player : {&ann, &ben}) LeaveMatch(*player);
    EXPECT_EQ(ann.Do("Sees Victory"), "yes");
    EXPECT_EQ(ben.Do("Sees Defeat"), "yes");
    for (PlayerProcess* player : {&ann, &ben}) {
        CollectRewards(*player);
        player->Do("Tap LeaderboardButton", "WaitFor PvpLeague/Rank");
    }
    EXPECT_EQ(ann.Do("TextOf PvpLeague/Own"), "1 1") << "rank and victories";
    EXPECT_EQ(ben.Do("TextOf PvpLeague/Own"), "2 0");
    // The lobby has to be gone before the test opens its account file.
    world.KillLobby();
    const Dev::AccountStore accounts(world.AccountFile);
    // The two clients started together, so either may own account 1. The checks hold both ways
    // round: one has won and the other has not, and there was a kill on at least one side.
    const Dev::PlayedMatch &first = accounts.Get(1).History.at(0), &second = accounts.Get(2).History.at(0);
    EXPECT_NE(first.Won, second.Won);
    EXPECT_GT(first.Kills + second.Kills, 0);
}

// Each entry must occur somewhere in the list. Further tanks, such as those of bots, do not
// disturb it.
void ExpectSides(PlayerProcess& player, std::initializer_list<std::string> tanks) {
    for (const std::string& tank : tanks) EXPECT_THAT(player.Do("Tanks"), HasSubstr(tank));
}

TEST(Together, FriendsWhoQueueTogetherFightSideBySide) {
    const OnlineWorld world({"--TeamSize=2", "--PvpWaitSec=5"});
    PlayerProcess ann(world.Port()), ben(world.Port()), cid(world.Port());
    const std::string annName = Rename(ann, "Annika"), benName = Rename(ben, "Benno"), cidName = Rename(cid, "Cidney");
    MakeFriends(ben, ann, annName);

    // He is but one tap away from the queue when the friends enter it, or a slow machine would leave him out.
    cid.Do("Tap PlayPvpButton", "Tap Tanks/Tank002", "WaitFor TankInfo");
    SeekPvpTogether(ann, "Tank002", ben, "Tank024");
    cid.Do("Tap StartButton");
    for (PlayerProcess* player : {&ann, &ben, &cid}) player->Do("WaitForOwnTank");
    for (PlayerProcess* player : {&ann, &ben})
        ExpectSides(*player, {"friend " + annName, "friend " + benName, "enemy " + cidName});
    // The sides are relative to who is asked: the tanks that Ann and Ben call friends are enemies
    // to Cid.
    ExpectSides(cid, {"enemy " + annName, "enemy " + benName, "friend " + cidName});
}

TEST(Together, ANewDesignIsSeenByTheOthers) {
    const OnlineWorld world({"--TeamSize=2", "--PvpWaitSec=1", "--StartBraskPoints=1000"});
    PlayerProcess ann(world.Port()), ben(world.Port());
    const std::string annName = Rename(ann, "Annika");
    MakeFriends(ben, ann, annName);
    // The design is tapped twice, first to buy it and then, back on the tank's screen, to equip
    // it. Both must be done before the queue, and the last taps lead back to the main screen where
    // SeekPvpTogether begins.
    ann.Do("Tap GarageButton", "Tap BehemothEntryWorldObject", "Tap Tank024Tier02Design01", "Tap BuyDesignButton",
           "Tap BuyButton", "TapText Yes", "TapText OK", "Press Escape", "WaitFor TankInventoryDetailScreen",
           "Tap Tank024Tier02Design01", "Tap EquipButton", "Tap NavigationBackButton", "WaitFor TankInventoryScreen",
           "Tap NavigationBackButton");
    SeekPvpTogether(ann, "Tank024", ben, "Tank002");
    // Looks in Ben's client for a part below Ann's tank, so the design must have travelled through
    // lobby and game server to another player.
    ben.Do("WaitForOwnTank", "Picture design_of_a_friend", "WaitFor Client(Tank (" + annName + "))/tent");
}

TEST(LongTogether, TwoFriendsGoIntoBattleSideBySideAndAgain) {
    OnlineWorld world({"--TeamSize=2", "--PvpWaitSec=3"});
    PlayerProcess ann(world.Port()), ben(world.Port()), cid(world.Port());
    const std::string annName = Rename(ann, "Annika"), benName = Rename(ben, "Benno");
    MakeFriends(ben, ann, annName);
    SeekPvpTogether(ann, "Tank002", ben, "Tank024");
    SeekPvp(cid, "Tank002");
    for (PlayerProcess* player : {&ann, &ben, &cid}) player->Do("WaitForBattle");
    ann.Do("WinNow");
    for (PlayerProcess* player : {&ann, &ben, &cid}) LeaveMatch(*player);
    EXPECT_EQ(ben.Do("Sees Victory"), "yes");
    EXPECT_EQ(cid.Do("Sees Defeat"), "yes");
    // Cid stays behind at his rewards, so the second match is for the two friends alone.
    for (PlayerProcess* player : {&ann, &ben}) CollectRewards(*player);
    // Nobody is invited again: the squad and the chosen tanks have outlasted the match. Boss and
    // member return by different buttons, and both ways must lead to the same queue.
    ann.Do("Tap PlayPvpButton", "WaitFor TankInfo", "Tap StartButton");
    ben.Do("Tap PlayButton", "WaitFor TankInfo", "Tap StartButton");
    for (PlayerProcess* player : {&ann, &ben}) player->Do("WaitForBattle");
    EXPECT_THAT(ann.Do("Tanks"), HasSubstr("friend " + benName));
}

TEST(LongTogether, WhoComesLateAndWhoseLaptopSleptPlayTheNextMatchWithTheOthers) {
    const OnlineWorld world({"--PvpWaitSec=20"});
    PlayerProcess ann(world.Port()), ben(world.Port()), cid(world.Port());
    const std::string annName = Rename(ann, "Annika"), benName = Rename(ben, "Benno"), cidName = Rename(cid, "Cidney");
    for (PlayerProcess* player : {&ann, &ben}) SeekPvp(*player, "Tank024");
    for (PlayerProcess* player : {&ann, &ben}) player->Do("WaitForBattle");
    // Must be announced now, because a suspended process cannot obey and the error comes up when
    // it wakes.
    ben.Do("ExpectError connection to game server lost");
    ben.Suspend();
    // The world has one game server, and the match of Ann and Ben occupies it. Cid is therefore
    // told to wait instead of getting a match of his own.
    SeekPvp(cid, "Tank024");
    cid.Do("WaitForText All game servers are in use.", "Picture wait_servers", "Wait 12");  // until Ben is missed

    ann.Do("WinNow");
    LeaveMatch(ann);
    ben.Resume();
    // The match is over, yet Cid does not start at once: the lobby gives Ann and Ben time to
    // collect their rewards and queue again.
    cid.Do("WaitForText The players of the last match are coming back.", "Picture wait_players");
    // Ben learns of the lost connection when he wakes, but the match still counts for him and
    // leads to its rewards.
    ben.Do("WaitForText Connection lost", "TapText OK", "WaitFor MatchReward");
    for (PlayerProcess* player : {&ann, &ben}) {
        CollectRewards(*player);
        SeekPvp(*player, "Tank024");
    }
    for (PlayerProcess* player : {&ann, &ben, &cid}) player->Do("WaitForOwnTank");
    // Only the names matter here. Who fights on whose side is left open.
    for (const std::string& name : {annName, benName, cidName}) EXPECT_THAT(ann.Do("Tanks"), HasSubstr(name));
}

TEST(LongTogether, TwoWhoComeLatePlayTheNextMatchWithTheSquadOfTheOthers) {
    const OnlineWorld world({"--PvpWaitSec=20"});
    Friends friends(world);
    PlayerProcess &ann = friends.Ann, &ben = friends.Ben, &cid = friends.Cid, dan(world.Port());
    Rename(dan, "Daniel");
    for (PlayerProcess* player : {&ann, &ben}) SeekPvp(*player, "Tank024");
    for (PlayerProcess* player : {&ann, &ben}) player->Do("WaitForBattle");
    // These two queue singly while the only game server is in use, and stay in the queue until the
    // end of the test.
    for (PlayerProcess* player : {&cid, &dan}) SeekPvp(*player, "Tank024");
    for (PlayerProcess* player : {&cid, &dan}) player->Do("WaitForText All game servers are in use.");

    ann.Do("WinNow");
    for (PlayerProcess* player : {&ann, &ben}) {
        LeaveMatch(*player);
        CollectRewards(*player);
    }
    ann.Do("Tap PlayPvpButton", "Tap Tanks/Tank002");
    Invite(ann, "Benno");
    Accept(ben);
    // The 25 seconds exceed the 20 of PvpWaitSec. If the late ones did not wait for the squad,
    // their match would have begun by now, and the text expected in the next line would be gone.
    ann.Do("Tap StartButton", "WaitForText Waiting for your squad", "Wait 25");
    for (PlayerProcess* player : {&cid, &dan}) player->Do("WaitForText The players of the last match are coming back.");
    // Ben's tap completes the squad, and the match can start with the four of them.
    ben.Do("Tap Tanks/Tank024", "Tap StartButton");
    for (PlayerProcess* player : {&ann, &ben, &cid, &dan}) player->Do("WaitForOwnTank");
    ExpectSides(ann, {"friend Annika", "friend Benno", "enemy Cidney", "enemy Daniel"});
}

TEST(LongTogether, AMatchEndsForEachAsHeHasPlayedIt) {
    OnlineWorld world({"--TeamSize=3", "--PvpWaitSec=15"});
    // One after another, so that the accounts are numbered in this order, and the teams dealt.
    PlayerProcess plays(world.Port());
    plays.Do("WaitFor MainScreen");
    PlayerProcess comesLate(world.Port());
    comesLate.Do("WaitFor MainScreen");
    PlayerProcess returns(world.Port());
    returns.Do("WaitFor MainScreen");
    PlayerProcess idles(world.Port());
    idles.Do("WaitFor MainScreen");
    PlayerProcess goes(world.Port());
    // With the accounts numbered from 1 in this order, the odd ones (plays, returns, goes) form
    // one team and the even ones (comesLate, idles) the other.
    for (PlayerProcess* player : {&plays, &comesLate, &returns, &idles, &goes}) SeekPvp(*player, "Tank024");

    // He has been given a match but ends his client before he has a tank in it.
    comesLate.Do("WaitUntilGone WaitForMatch", "Kill");
    plays.Do("Wait 20");  // they wait a minute for the late one
    for (PlayerProcess* player : {&plays, &returns, &idles, &goes}) player->Do("WaitForBattle");
    // Ends the whole process, so this player cannot come back. The command "Kill" in the next line
    // ends only the client within its process, which can obey "Start" afterwards.
    goes.Kill();
    returns.Do("Kill", "Wait 3");
    for (PlayerProcess* player : {&comesLate, &returns}) player->Do("Start", "WaitForOwnTank");
    idles.Do("ExpectError connection to game server lost");
    // Eight rounds of 10 seconds keep three players moving for at least 80 seconds, to and fro
    // between two places: round 0 goes to 225 215, round 1 to 235 225. The one who gets no orders
    // is meanwhile dropped as idle.
    for (int round = 0; round < 8; ++round) {
        for (PlayerProcess* player : {&plays, &comesLate, &returns})
            player->Do(round % 2 ? "DriveTo 235 225" : "DriveTo 225 215");
        plays.Do("Wait 10");
    }
    idles.Do("WaitForText Connection lost");
    plays.Do("Picture scores", "WinNow");
    for (PlayerProcess* player : {&plays, &comesLate, &returns}) LeaveMatch(*player);
    EXPECT_EQ(plays.Do("Sees Victory"), "yes");
    EXPECT_EQ(comesLate.Do("Sees Defeat"), "yes");
    EXPECT_EQ(returns.Do("Sees Victory"), "yes");
    idles.Do("TapText OK", "WaitFor MatchReward", "Picture idle");
    EXPECT_EQ(idles.Do("Sees Defeat"), "yes");

    world.KillLobby();
    const Dev::AccountStore accounts(world.AccountFile);
    for (int64_t id = 1; id <= 5; ++id) {
        SCOPED_TRACE(id);
        const Dev::Account& account = accounts.Get(id);
        ASSERT_EQ(account.History.size(), 1u);
        // Accounts 1, 3 and 5 have won with the player who ended the match, even though number 5
        // left early and did not return.
        EXPECT_EQ(account.History[0].Won, id % 2 == 1);
        // The comparison has to be true for account 4 and false for the others, so it also demands
        // that those who left or came late have earned something.
        EXPECT_EQ(account.TankOf("Tank024").Experience == Dev::Progress(), id == 4) << "who idles earns nothing";
    }
}

TEST(LongTogether, FriendsFindEachOtherAndStaySoAfterARestart) {
    OnlineWorld world;
    PlayerProcess ann(world.Port()), ben(world.Port());
    const std::string annName = Rename(ann, "Annika"), benName = Rename(ben, "Benno");
    // Part of the name in small letters is enough: "anni" finds Annika. The steps of MakeFriends
    // are spelled out here to check what each side sees on the way.
    ben.Do("Tap FriendsButton", "Tap AddFriendButton", "Tap SearchField", "Type anni", "WaitForText " + annName,
           "Tap InviteFriend", "WaitForText Invited");
    ann.Do("WaitFor FriendsButton/Badge", "Tap FriendsButton", "Tap RequestsButton", "WaitForText " + benName,
           "Tap Accept", "Tap AllButton", "WaitForText Online");
    // Ben has not left his screen, so the news of her answer must reach him there.
    ben.Do("WaitForText Online");

    // They quit before the lobby does, so no client logs a lost connection and no error has to be
    // announced.
    for (PlayerProcess* player : {&ann, &ben}) player->Do("Quit");
    world.KillLobby();
    world.StartLobby();
    for (PlayerProcess* player : {&ann, &ben}) player->Do("EnterLobby", "Tap FriendsButton");
    // Both clients have entered anew, so the lobby can know of the friendship only from its
    // account file.
    ann.Do("WaitForText " + benName, "WaitForText Online");
    ben.Do("WaitForText " + annName, "WaitForText Online");
}

TEST(LongTogether, WhoeverLeavesSendsHisFriendBackToHisTanks) {
    const OnlineWorld world({"--TeamSize=2", "--PvpWaitSec=3"});
    Friends friends(world);
    PlayerProcess &ann = friends.Ann, &ben = friends.Ben, &cid = friends.Cid;
    ann.Do("Tap PlayPvpButton", "Tap Tanks/Tank002");
    // The 5 seconds are longer than the 3 of PvpWaitSec. Had Ann stayed in the queue, a match
    // would have begun by then and she would no longer see her tanks.
    const auto expectBackAtTanks = [&](const std::string& name) {
        ann.Do("WaitForText " + name, "WaitForText has left the squad.", "Tap NeutralButton", "Wait 5");
        EXPECT_EQ(ann.Do("Sees TankPickingScreen"), "yes") << "no match is found for one who does not seek one";
    };

    Invite(ann, "Benno");
    Accept(ben);
    ann.Do("Tap StartButton", "WaitForText Waiting for your squad");
    ben.Do("Tap LeaveGroupButton");
    expectBackAtTanks("Benno");

    Invite(ann, "Benno");
    Accept(ben);
    ann.Do("Tap StartButton", "WaitForText Waiting for your squad");
    // Now he vanishes without a word instead of tapping a button. His process is gone for good, so
    // the third case needs Cid.
    ben.Kill();
    expectBackAtTanks("Benno");

    Invite(ann, "Cidney");
    Accept(cid);
    ann.Do("Tap StartButton");
    // Here both are ready and the squad is already in the queue. Cid has to vanish before the 3
    // seconds of PvpWaitSec are over.
    cid.Do("Tap Tanks/Tank024", "Tap StartButton", "WaitFor WaitForMatch", "Wait 1");
    cid.Kill();
    expectBackAtTanks("Cidney");
    // Ann is still able to find a match alone after the three farewells.
    ann.Do("Tap StartButton", "WaitForOwnTank");
}

TEST(LongTogether, NobodyWaitsLongerThanAMinuteForAnAnswer) {
    const OnlineWorld world;
    Friends friends(world);
    PlayerProcess &ann = friends.Ann, &ben = friends.Ben, &cid = friends.Cid;
    ann.Do("Tap PlayPvpButton", "Tap Tanks/Tank002");
    Invite(ann, "Cidney");
    cid.Do("WaitForText invites you to a squad.");
    // First the invitation is withdrawn by hand: Ann taps the place of the invited friend and
    // confirms, and Cid is told.
    ann.Do("Tap TeamMember/Member", "Tap OkButton");
    cid.Do("WaitForText has withdrawn the invitation.", "Tap NeutralButton");

    // Leaves Ben in the middle of typing, so that the invitation comes while he is busy.
    ben.Do("Tap ProfileButton", "Tap ChangeNameButton", "Tap NameField", "Type Ben");
    Invite(ann, "Benno");
    Invite(ann, "Cidney");
    ben.Do("Type jamin");
    // Nobody answers, so Cid's invitation has to end by itself. The commands' patience of 70
    // seconds is long enough to see that after a minute.
    cid.Do("WaitForText invites you to a squad.", "WaitForText has withdrawn the invitation.");
    // The field still held his old name, and the typing went on undisturbed: "Benno", "Ben" and
    // "jamin" make "BennoBenjamin".
    ben.Do("Wait 1", "Tap OkButton", "WaitForText BennoBenjamin.", "Wait 1");
    EXPECT_EQ(ben.Do("Reads invites you"), "no") << "the invitation has ended meanwhile";
    // Neither unanswered invitation may keep Ann from starting alone.
    ann.Do("Tap StartButton", "WaitForOwnTank");
}

TEST(LongTogether, ThreeAgainstMachines) {
    const OnlineWorld world({"--TeamSize=4"});
    Friends friends(world);
    PlayerProcess &ann = friends.Ann, &ben = friends.Ben, &cid = friends.Cid;
    ann.Do("Tap PlayPvpButton", "Tap Tanks/Tank002");
    Invite(ann, "Benno");
    Invite(ann, "Cidney");
    for (PlayerProcess* player : {&ben, &cid}) Accept(*player);
    ann.Do("Wait 1");
    // A team has four tanks here, but a squad ends at three.
    EXPECT_EQ(ann.Do("Sees TeamMember/Invite"), "no") << "there is no fourth place";

    // The boss changes the kind of match while the squad exists. The others are told, and choose
    // their tanks again.
    ann.Do("Tap NavigationBackButton", "Tap PlayButton", "Tap BotMatchButton", "WaitForText Battle against bots");
    ben.Do("WaitForText Your squad now fights against bots.", "Tap NeutralButton", "Tap Tanks/Tank024",
           "Tap StartButton");
    cid.Do("Tap NeutralButton", "Tap Tanks/Tank001", "Tap StartButton");
    ann.Do("Tap StartButton");
    for (PlayerProcess* player : {&ann, &ben, &cid}) player->Do("WaitForOwnTank");
    // The list is sorted and separated by commas, so "Bot, enemy" matches where the entry of an
    // enemy bot is followed by that of another enemy.
    ExpectSides(ann, {"friend Annika", "friend Benno", "friend Cidney", "Bot, enemy"});
}

TEST(LongTogether, WhenTheLobbyDiesAllComeBackByThemselves) {
    OnlineWorld world;
    Friends friends(world);
    PlayerProcess &ann = friends.Ann, &ben = friends.Ben, &cid = friends.Cid;
    cid.Do("Tap PlayPvpButton", "Tap Tanks/Tank002");
    Invite(cid, "Annika");
    Accept(ann);
    cid.Do("Tap StartButton", "WaitForText Waiting for your squad");
    // Ann sends one message and leaves a second one half typed, so the lobby dies in the midst of
    // her work.
    ann.Do("Tap ChatButton", "Tap ChatFilter/FriendsButton", "TapBeside Select Benno", "Tap MessageField", "Type Hi!",
           "Tap SendButton", "WaitForText Hi!", "Type Are you");
    ben.Do("Tap FriendsButton");

    // The announcement must precede the end of the lobby, or the lost connection would count as a
    // failure of the client.
    for (PlayerProcess* player : {&ann, &ben, &cid}) player->Do("ExpectError LobbyConnection");
    world.KillLobby();
    ann.Do("Wait 1");
    world.StartLobby();
    // Ben was in no squad and has nothing to confirm.
    for (PlayerProcess* player : {&ann, &cid})
        player->Do("WaitForText You are no longer in your squad.", "Tap NeutralButton");
    // Nobody is given the command "EnterLobby": the clients must find the new lobby on the old
    // port on their own.
    for (PlayerProcess* player : {&ann, &ben, &cid}) player->Do("WaitFor MainScreen", "Tap FriendsButton");
    ann.Do("WaitForText Benno", "WaitForText Cidney");
    ben.Do("Tap OpenChat", "WaitForText Hi!");
    cid.Do("Tap NavigationBackButton", "Tap PlayPvpButton", "WaitFor TankPickingScreen", "Wait 0.5");
    // The squad existed only in the old lobby, so Cid finds himself alone at his tanks.
    EXPECT_EQ(cid.Do("Sees LeaveGroupButton"), "no");
}

TEST(LongTogether, ACrashCostsTheMatchAndTheSquadAndEachIsToldSoOnce) {
    OnlineWorld world({"--TeamSize=2", "--PvpWaitSec=3"});
    PlayerProcess ann(world.Port()), ben(world.Port());
    const std::string annName = Rename(ann, "Annika");
    Rename(ben, "Benno");
    MakeFriends(ben, ann, annName);
    // The first round ends only the game server, the second one the lobby as well. The squad is
    // lost in both, so SeekPvpTogether can form a new one each time.
    for (const bool lobbyCrashesToo : {false, true}) {
        SeekPvpTogether(ann, "Tank002", ben, "Tank024");
        for (PlayerProcess* player : {&ann, &ben})
            player->Do("WaitForOwnTank", "ExpectError connection to game server lost", "ExpectError LobbyConnection");
        // The lobby goes before the game server and returns after it, so it cannot have watched
        // the match break off. It must still tell the players about it.
        if (lobbyCrashesToo) world.KillLobby();
        world.RestartGameServer();
        if (lobbyCrashesToo) world.StartLobby();
        for (PlayerProcess* player : {&ann, &ben}) {
            player->Do("WaitForText Connection lost", "TapText OK");
            std::string told;
            // The two messages may come in either order. Their texts are gathered first and
            // checked together afterwards.
            for (const std::string picture : {"lost_first", "lost_second"}) {
                player->Do("WaitFor NeutralButton", "Wait 0.5", "Picture " + picture);
                told += player->Do("TextOf PopUps");
                player->Do("Tap NeutralButton");
            }
            EXPECT_THAT(told, HasSubstr("You are no longer in your squad."));
            EXPECT_THAT(told, HasSubstr("Your last match was broken off"));
        }
        for (PlayerProcess* player : {&ann, &ben}) {
            // Gives a repeated message 35 seconds to appear, since each loss may be told just
            // once.
            player->Do("Wait 35");
            EXPECT_EQ(player->Do("Sees NeutralButton"), "no");
        }
    }
}

TEST(LongTogether, AMatchIsBookedInACopyOfTheAccountsThatWasMadeDuringIt) {
    OnlineWorld world({"--TeamSize=1", "--PvpWaitSec=5"});
    PlayerProcess ann(world.Port()), ben(world.Port());
    SeekPvp(ann, "Tank002");
    SeekPvp(ben, "Tank024");
    for (PlayerProcess* player : {&ann, &ben}) player->Do("WaitForBattle", "ExpectError LobbyConnection");
    // The copy is taken while the match runs, and the new lobby works with it. The game server
    // stays up, so the result has to reach a lobby that did not start this match.
    world.RestoreLobbyFromACopy();
    ann.Do("WinNow");
    for (PlayerProcess* player : {&ann, &ben}) LeaveMatch(*player);

    world.KillLobby();
    const Dev::AccountStore accounts(world.AccountFile);
    const Dev::Account &one = accounts.Get(1), &other = accounts.Get(2);
    // Two matches and one victory in total mean that the result was booked once for each player.
    // The sums do not depend on which of them owns account 1.
    EXPECT_EQ(one.TotalMatches + other.TotalMatches, 2);
    EXPECT_EQ(one.TotalWins + other.TotalWins, 1);
}

TEST(LongTogether, APlayersProfileIsTheSameToOthers) {
    const OnlineWorld world({"--TeamSize=1", "--PvpWaitSec=5"});
    PlayerProcess ann(world.Port()), ben(world.Port());
    const std::string annName = Rename(ann, "Annika");
    Rename(ben, "Benno");
    SeekPvp(ann, "Tank002");
    SeekPvp(ben, "Tank024");
    for (PlayerProcess* player : {&ann, &ben}) player->Do("WaitForBattle");
    ann.Do("WinNow");
    // They are not friends yet, so Ben may report Ann. The button is asked for again at the end,
    // when they are.
    ben.Do("WaitFor LeaveMatchButton", "TapBeside OpenProfile Annika", "WaitForText " + annName, "WaitFor ReportButton",
           "Tap ProfileBackButton");
    // Both finish the match and its rewards first, so that Ann's profile no longer changes while
    // its texts are compared.
    for (PlayerProcess* player : {&ann, &ben}) {
        LeaveMatch(*player);
        CollectRewards(*player);
    }

    ann.Do("Tap ProfileButton", "WaitFor Profile/Matches");
    // The text that Ann sees herself is the measure for the two looks by Ben, first as a stranger
    // and then as a friend.
    const std::string own = ann.Do("TextOf Profile");
    EXPECT_THAT(own, HasSubstr("Victory"));
    ben.Do("Tap FriendsButton", "Tap AddFriendButton", "Tap SearchField", "Type anni", "TapBeside OpenProfile Annika",
           "WaitFor PlayerProfile/Matches", "WaitFor ReportButton");
    EXPECT_EQ(ben.Do("TextOf PlayerProfile/Profile"), own);
    ben.Do("Tap PlayerProfile/CloseButton", "Tap InviteFriend");
    ann.Do("Tap NavigationBackButton", "Tap FriendsButton", "Tap RequestsButton", "Tap Accept");
    ben.Do("WaitForText Online", "TapBeside OpenProfile Annika", "WaitFor PlayerProfile/Matches");
    EXPECT_EQ(ben.Do("TextOf PlayerProfile/Profile"), own);
    EXPECT_EQ(ben.Do("Sees ReportButton"), "no") << "she is a friend";
}

TEST(LongTogether, ThreeMonkeysWhoAreFriendsBreakNothing) {
    // The last setting replaces the world's default, so that random taps do not come upon the
    // development menu.
    const OnlineWorld world({"--TeamSize=2", "--PvpWaitSec=2", "--DevelopmentRights=None"});
    Friends friends(world);
    std::vector<std::future<std::string>> monkeys;
    for (PlayerProcess* player : {&friends.Ann, &friends.Ben, &friends.Cid}) {
        // The seeds are consecutive: with a random seed of 40 the three get 40, 41 and 42. Passing
        // the same seed to the test program repeats the choice.
        const int32_t seed = GTEST_FLAG_GET(random_seed) + int32_t(monkeys.size());
        // Do blocks for the whole 300 seconds, so each player needs a thread of his own for them
        // to play at the same time. No connection is shared between threads.
        monkeys.push_back(std::async(
            std::launch::async,
            [player, command = Engine::Format("PlayAtRandom {0} 300", seed)] { return player->Do(command); }));
    }
    // get rethrows what Do has thrown in the thread. EXPECT lets the loop go on, so the failure of
    // one monkey does not hide those of the others.
    for (auto& monkey : monkeys) EXPECT_NO_THROW(monkey.get());
}

}  // namespace
}  // namespace Vornholt::Game::Client
