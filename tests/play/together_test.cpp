// Several players, each with a client of his own, meet in the real lobby and on a real game server.
#include <gmock/gmock.h>

#include "dev/devlobby/account_store.h"
#include "play/online_world.h"

namespace Vornholt::Game::Client {
namespace {

using testing::HasSubstr;

void SeekPvp(PlayerProcess& player, const std::string& tankId) {
    player.Do("Tap PlayPvpButton", "Tap Tanks/" + tankId, "WaitFor TankInfo", "Tap StartButton");
}

/// From the end of a match to the main screen.
void CollectRewards(PlayerProcess& player) {
    player.Do("CollectRewards", "Wait 1");
    if (player.Do("Sees PlayerLevelUp") == "yes") player.Do("Tap PlayerLevelUp", "WaitUntilGone PlayerLevelUp");
}

TEST(LongTogether, TwoRivalsHurtEachOtherAndGetOppositeResults) {
    OnlineWorld world({"--TeamSize=1", "--PvpWaitSec=100"});
    PlayerProcess ann(world.Port()), ben(world.Port());
    SeekPvp(ann, "Tank024");
    SeekPvp(ben, "Tank024");
    for (PlayerProcess* player : {&ann, &ben}) player->Do("WaitForBattle", "DriveTo 235 225");
    for (PlayerProcess* player : {&ann, &ben}) player->Do("WaitForEnemy 22", "Tap AttackButton");
    for (PlayerProcess* player : {&ann, &ben}) player->Do("WaitForHull 70");
    ann.Do("Picture duel");
    while (std::min(std::stoi(ann.Do("Hull")), std::stoi(ben.Do("Hull"))) > 0) ann.Do("Wait 0.2");

    ann.Do("Wait 2", "WinNow");
    for (PlayerProcess* player : {&ann, &ben})
        player->Do("WaitFor LeaveMatchButton", "Wait 1", "Tap LeaveMatchButton", "WaitFor MatchReward");
    EXPECT_EQ(ann.Do("Sees Victory"), "yes");
    EXPECT_EQ(ben.Do("Sees Defeat"), "yes");
    for (PlayerProcess* player : {&ann, &ben}) {
        CollectRewards(*player);
        player->Do("Tap LeaderboardButton", "WaitFor PvpLeague/Rank");
    }
    EXPECT_EQ(ann.Do("TextOf PvpLeague/Own"), "1 1") << "rank and victories";
    EXPECT_EQ(ben.Do("TextOf PvpLeague/Own"), "2 ?");
    world.Lobby.Kill();
    const Dev::AccountStore accounts(world.AccountFile);
    const Dev::PlayedMatch &first = accounts.Get(1).History.at(0), &second = accounts.Get(2).History.at(0);
    EXPECT_NE(first.Won, second.Won);
    EXPECT_GT(first.Kills + second.Kills, 0);
}

/// The first one leads a group of both. They choose these tanks, and queue.
void SeekPvpTogether(PlayerProcess& boss, const std::string& tankOfBoss, PlayerProcess& member,
                     const std::string& tankOfMember) {
    boss.Do("Tap PlayPvpButton", "Tap Tanks/" + tankOfBoss, "Tap TeamMember/Invite", "Tap InviteToGroup");
    member.Do("WaitForText invites you to a squad.", "Tap OkButton", "WaitFor TankPickingScreen");
    boss.Do("Tap StartButton", "WaitForText Waiting for your group");
    member.Do("Tap Tanks/" + tankOfMember, "Tap StartButton");
}

void ExpectSides(PlayerProcess& player, std::initializer_list<std::string> tanks) {
    for (const std::string& tank : tanks) EXPECT_THAT(player.Do("Tanks"), HasSubstr(tank));
}

TEST(Together, FriendsWhoQueueTogetherFightSideBySide) {
    const OnlineWorld world({"--TeamSize=2", "--PvpWaitSec=1"});
    PlayerProcess ann(world.Port()), ben(world.Port()), cid(world.Port());
    const std::string annName = Rename(ann, "Annika"), benName = Rename(ben, "Benno"), cidName = Rename(cid, "Cidney");
    MakeFriends(ben, ann, annName);

    SeekPvpTogether(ann, "Tank002", ben, "Tank024");
    SeekPvp(cid, "Tank002");
    for (PlayerProcess* player : {&ann, &ben, &cid}) player->Do("WaitForOwnTank");
    for (PlayerProcess* player : {&ann, &ben})
        ExpectSides(*player, {"friend " + annName, "friend " + benName, "enemy " + cidName});
    ExpectSides(cid, {"enemy " + annName, "enemy " + benName, "friend " + cidName});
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
    for (PlayerProcess* player : {&ann, &ben, &cid})
        player->Do("WaitFor LeaveMatchButton", "Wait 1", "Tap LeaveMatchButton", "WaitFor MatchReward");
    EXPECT_EQ(ben.Do("Sees Victory"), "yes");
    EXPECT_EQ(cid.Do("Sees Defeat"), "yes");
    for (PlayerProcess* player : {&ann, &ben}) CollectRewards(*player);
    ann.Do("Tap PlayPvpButton", "WaitFor TankInfo", "Tap StartButton");
    ben.Do("Tap PlayButton", "WaitFor TankInfo", "Picture b-again", "Tap StartButton");
    for (PlayerProcess* player : {&ann, &ben}) player->Do("WaitForBattle");
    EXPECT_THAT(ann.Do("Tanks"), HasSubstr("friend " + benName));
}

}  // namespace
}  // namespace Vornholt::Game::Client
