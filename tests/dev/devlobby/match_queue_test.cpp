#include "dev/devlobby/match_queue.h"

#include <gmock/gmock.h>

#include "dev/devlobby/settings.h"

namespace Vornholt::Dev {
namespace {

using Common::GameMode;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;
using enum WaitsFor;

constexpr int64_t ann = 1, ben = 2, cid = 3, dan = 4;
constexpr Net::Guid squad{{1}};

/// A host has one game server.
struct MatchQueueTest : testing::Test {
    DevLobbySettings settings;
    MatchQueue queue{settings};
    double now = 1000;
    bool isServerFree = true;
    std::set<int64_t> offline;
    std::vector<int64_t> gone;

    void Ask(int64_t accountId, const Net::Guid& group = {}, size_t groupSize = 1) {
        Ticket ticket{accountId, {}, "", group, groupSize};
        ticket.Request.SelectedGameMode = GameMode::NormalPvp;
        queue.Remove(accountId);
        queue.Add(ticket, now);
        Decide();
    }
    void Decide() {
        const auto isIdle = [this](int64_t accountId) { return !offline.contains(accountId); };
        for (const auto& lineUp : queue.TakeDue(now, isServerFree, isIdle)) {
            isServerFree = false;
            for (const Ticket& ticket : lineUp.Players) gone.push_back(ticket.AccountId);
        }
    }
    /// Returns who has gone into a match meanwhile. It takes the game server.
    std::vector<int64_t> Pass(int seconds) {
        for (; seconds > 0; --seconds, ++now, Decide()) {
        }
        return std::exchange(gone, {});
    }
    void EndMatchOf(std::initializer_list<int64_t> accountIds) {
        for (const int64_t accountId : accountIds) queue.ExpectBack(accountId, now);
        isServerFree = true;
        Decide();
    }
    WaitsFor StateOf(int64_t accountId) { return queue.Find(accountId)->Wait.For; }
};

TEST_F(MatchQueueTest, OfFourFriendsTheSquadOfThreeStandsOnOneSide) {
    Ask(dan);
    for (const int64_t member : {ann, ben, cid}) Ask(member, squad, 3);
    now += 20;
    const auto due = queue.TakeDue(now, 1, [](int64_t) { return true; });
    ASSERT_EQ(due.size(), 1u);
    for (const Ticket& ticket : due[0].Players)
        EXPECT_EQ(ticket.Team, ticket.AccountId == dan ? Common::Team::Team02 : Common::Team::Team01);
}

TEST_F(MatchQueueTest, WhoComesLateWaitsTwoMinutesForThoseWhoComeOutOfTheLastMatch) {
    isServerFree = false;
    Ask(cid);
    Pass(300);
    EndMatchOf({ann, ben});
    EXPECT_EQ(StateOf(cid), ReturningPlayers);
    EXPECT_THAT(Pass(119), IsEmpty());
    EXPECT_THAT(Pass(1), ElementsAre(cid));
}

TEST_F(MatchQueueTest, WhoeverSetsOutAgainIsAwaitedAnewWhenThatMatchBreaksOff) {
    EndMatchOf({ann, ben});
    Ask(ann);
    Ask(ben);
    EXPECT_THAT(Pass(30), UnorderedElementsAre(ann, ben));
    Ask(cid);
    EndMatchOf({ann, ben});
    EXPECT_THAT(Pass(119), IsEmpty());
    EXPECT_THAT(Pass(1), ElementsAre(cid));
}

TEST_F(MatchQueueTest, WhoHasMissedAMatchWaitsBehindTheOthersForFiveMinutesAndNoLonger) {
    settings.TeamSize = 1;
    isServerFree = false;
    queue.NoteMissed({ann}, now);
    for (const int64_t player : {ann, ben, cid}) Ask(player);
    Pass(298);
    EndMatchOf({});
    EXPECT_THAT(Pass(1), UnorderedElementsAre(ben, cid));
    for (const int64_t player : {ben, cid}) Ask(player);
    Pass(1);
    EndMatchOf({});
    EXPECT_THAT(Pass(2), UnorderedElementsAre(ann, ben));
}

TEST_F(MatchQueueTest, WhoWaitsForTheThirdOfHisSquadIsNotBackYet) {
    isServerFree = false;
    Ask(cid);
    Pass(300);
    EndMatchOf({ann, ben});
    Ask(ann, squad, 3);
    Ask(ben, squad, 3);
    EXPECT_THAT(Pass(60), IsEmpty());
    EXPECT_EQ(StateOf(cid), ReturningPlayers);
    Ask(dan, squad, 3);
    EXPECT_THAT(Pass(20), UnorderedElementsAre(ann, ben, cid, dan));
}

TEST_F(MatchQueueTest, TheTimeWithoutAGameServerIsNoneInWhichOneWaitsForPlayers) {
    isServerFree = false;
    Ask(cid);
    Pass(300);
    EndMatchOf({ann});
    Pass(30);
    Ask(ann);
    Pass(1);
    Ask(dan);
    EXPECT_THAT(Pass(20), UnorderedElementsAre(ann, cid, dan));
}

TEST_F(MatchQueueTest, ThatAllServersAreInUseIsSoWhoeverElseJoins) {
    isServerFree = false;
    Ask(ann);
    EXPECT_EQ(StateOf(ann), GameServer);
    Pass(60);
    queue.TakeNews();
    Ask(ben);
    EXPECT_EQ(StateOf(ann), GameServer);
    for (const Party& party : queue.TakeNews()) EXPECT_EQ(party.Tickets[0].AccountId, ben);
}

}  // namespace
}  // namespace Vornholt::Dev
