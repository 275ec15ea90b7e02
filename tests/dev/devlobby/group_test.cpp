/*
 * Plays out the life of a group in the lobby, from invitation through queue and match to its end,
 * with scripted clients and one scripted game server. A test acts as one client and then reads
 * what the others were sent: Expect demands the very next message, while ExpectLast drops whatever
 * comes before the wanted class. Unread messages stay in a client's queue, so Drain stands between
 * steps, both to remove old news and to make sure that one client's requests are handled before
 * another client sends.
 */
#include "protocol/lobby/group.h"
#include "dev/devlobby/lobby_fixture.h"
#include "protocol/lobby/chat.h"

namespace Vornholt::Dev {
namespace {

using Common::GameMode;
using Joining = ToClient::HandleInvitationRespose::ResultType;
using enum Status;
using enum ToClient::InviteToGroupResponseResult;

/// Ann and Bob are friends of everybody. Eve and Ada know only those two.
struct GroupTest : DevLobbyTest {
    ScriptedGameServer server{Lobby()};
    ScriptedClient ann{Lobby()}, eve{Lobby()}, ada{Lobby()};
    // Optional so that a test can call reset, which closes the connection without a LeaveGroup.
    // After that, bob must not be dereferenced.
    std::optional<ScriptedClient> bob{Lobby()};

    GroupTest() {
        const std::vector<ScriptedClient*> all{&ann, &*bob, &eve, &ada};
        for (ScriptedClient* client : all) client->LogIn();
        for (ScriptedClient* one : all) {
            for (ScriptedClient* other : all) {
                // Skips a client paired with itself, and Eve paired with Ada, whose ids are above
                // Bob's because he logs in before them. With ids 1 to 4 in login order, 3 with 4
                // is skipped and 2 with 3 is kept. The loops meet each pair in both directions, so
                // both sides store the friendship.
                if (one == other || (one->AccountId > bob->AccountId && other->AccountId > bob->AccountId)) continue;
                Lobby().Accounts().Edit(one->AccountId).Friends.push_back(other->AccountId);
            }
        }
        server.Send(FromServer::LauncherReady());
        server.ExpectNothing();
    }

    static std::string NameOf(const ScriptedClient& client) { return client.Stored().FullName(); }
    static void Choose(ScriptedClient& client, GameMode mode) {
        FromClient::ChangeDesiredGameMode choice;
        choice.SelectedGameMode = mode;
        client.Send(choice);
    }
    // Takes the first InviteToGroupResponse in the queue. The inviter gets another one when the
    // invitee answers, so that one must be read or drained before the next call, as Join does.
    static auto Invite(ScriptedClient& inviter, const std::string& name) {
        FromClient::InviteToGroupRequest request;
        request.FullUserName = name;
        inviter.Send(request);
        return inviter.ExpectLast<ToClient::InviteToGroupResponse>().Result;
    }
    static void Answer(ScriptedClient& client, const std::string& inviter, bool accept) {
        FromClient::InvitationAcceptDecline answer;
        answer.Playername = inviter;
        answer.InvitationType = Common::InvitationType::Group;
        answer.Accept = accept;
        client.Send(answer);
    }
    static Joining Accept(ScriptedClient& client, const std::string& inviter) {
        Answer(client, inviter, true);
        return client.ExpectLast<ToClient::HandleInvitationRespose>().Result;
    }
    static void Join(ScriptedClient& inviter, ScriptedClient& invitee) {
        EXPECT_EQ(Invite(inviter, NameOf(invitee)), Success);
        EXPECT_EQ(Accept(invitee, NameOf(inviter)), Joining::Success);
        Drain(inviter);
        Drain(invitee);
    }
    // Drops everything up to the answer, where ExpectNothing would throw. Afterwards the lobby has
    // handled all that this client sent before, which is how tests put an order between separate
    // connections.
    static void Drain(ScriptedClient& client) {
        for (int round = 0; round < 2; ++round) {
            client.Send(FromClient::Alive());
            client.ExpectLast<ToClient::AliveResponse>();
        }
    }
    /// Friends hear much of each other in between.
    static std::string NextStatus(ScriptedClient& client) {
        return std::string(Engine::NameOf(client.ExpectLast<ToClient::MatchMakeResponse>().Status));
    }
    // The first request only makes Ann ready; the group enters the queue when Bob asks too, and
    // his tank must differ from hers. With a MatchDelaySec of zero the match would begin at once.
    void QueueTogether() {
        Join(ann, *bob);
        ann.RequestMatch(GameMode::Coop, "Tank001");
        EXPECT_EQ(NextStatus(ann), "READYFORGROUP");
        bob->RequestMatch(GameMode::Coop, "Tank002");
        for (ScriptedClient* client : {&ann, &*bob}) EXPECT_EQ(NextStatus(*client), "INPROGRESS");
    }
};

TEST_F(GroupTest, ANewMemberIsToldAllBeforeHeChoosesHisTank) {
    Choose(ann, GameMode::RankedPvp);
    EXPECT_EQ(Invite(ann, NameOf(*bob)), Success);
    EXPECT_EQ(bob->ExpectLast<ToClient::GroupInviteNotification>().User->Username, NameOf(ann));
    // The checks below read message by message, so older news must go first. Accept would not do
    // here either: it skips the group status and the user data that reach Bob before the response.
    Drain(*bob);
    Answer(*bob, NameOf(ann), true);

    EXPECT_EQ(ann.Expect<ToClient::InviteToGroupResponse>().Result, Accepted);
    for (ScriptedClient* client : {&ann, &*bob}) {
        const auto group = client->Expect<ToClient::GroupStatus>();
        EXPECT_EQ(group.Bossname, NameOf(ann));
        EXPECT_EQ(group.GroupMembers.size(), 2);
        EXPECT_EQ(group.BossGameMode, GameMode::RankedPvp);
        EXPECT_EQ(client->Expect<ToClient::UserDataUpdate>().User->ActiveGroupId, group.GroupId);
    }
    EXPECT_EQ(bob->Expect<ToClient::HandleInvitationRespose>().User->ActiveGameMode, GameMode::RankedPvp);
}

TEST_F(GroupTest, PlaysTheModeOfItsBossWithDifferentTanks) {
    Choose(ann, GameMode::NormalPvp);
    Join(ann, *bob);
    ann.RequestMatch(GameMode::NormalPvp, "Tank001");
    EXPECT_EQ(NextStatus(ann), "READYFORGROUP");
    EXPECT_TRUE(bob->Expect<ToClient::UserDataUpdate>().User->IsReadyForMatch);
    EXPECT_EQ(bob->Expect<ToClient::UserDataUpdate>().User->ActiveTankId, "Tank001");
    // Bob's Solo gives way to the mode of the boss, so the match below is NormalPvp. The refusal
    // for a tank already taken in the group leaves him free to ask again with another.
    bob->RequestMatch(GameMode::Solo, "Tank001");
    EXPECT_EQ(NextStatus(*bob), "DOUBLETANKSINGROUP");
    bob->RequestMatch(GameMode::Solo, "Tank002");
    for (ScriptedClient* client : {&ann, &*bob}) {
        const auto response = client->ExpectLast<ToClient::MatchMakeResponse>();
        EXPECT_EQ(response.Status, INPROGRESS);
        EXPECT_EQ(response.GameMode, GameMode::NormalPvp);
        EXPECT_EQ(response.MatchedPlayers.size(), 2);
    }
}

TEST_F(GroupTest, TheModeStaysWhenItsBossLeaves) {
    Join(ann, *bob);
    Join(ann, eve);
    Choose(ann, GameMode::RankedPvp);
    // Ann goes first: once her choice is handled, what it makes the lobby send to Eve comes before
    // the answers that Eve's drain waits for. Otherwise the status read below could be an old one
    // that still names Ann.
    Drain(ann);
    Drain(eve);
    ann.Send(FromClient::LeaveGroup());
    const auto group = eve.ExpectLast<ToClient::GroupStatus>();
    EXPECT_EQ(group.Bossname, NameOf(*bob));
    EXPECT_EQ(group.BossGameMode, GameMode::RankedPvp);
}

TEST_F(GroupTest, AGroupIsNotDividedWhoeverAsksFirst) {
    Lobby().Settings().TeamSize = 2;
    Choose(ann, GameMode::RankedPvp);
    Join(ann, *bob);
    eve.RequestMatch(GameMode::RankedPvp);
    ann.RequestMatch(GameMode::RankedPvp, "Tank001");
    bob->RequestMatch(GameMode::RankedPvp, "Tank002");
    // Ada must ask last. Teams of two filled in order of arrival would split the group, with Eve
    // beside Ann and Bob beside Ada; the checks want Ann with Bob and Eve with Ada.
    Drain(ann);
    Drain(*bob);
    ada.RequestMatch(GameMode::RankedPvp);

    const auto match = server.Expect<ToServer::BeginMatch>();
    std::map<std::optional<int64_t>, ToServer::BeginMatch::PlayerEntry> entries;
    for (const auto& entry : match.Players) entries[entry.AccountId] = entry;
    EXPECT_EQ(entries.at(ann.AccountId).TeamId, entries.at(bob->AccountId).TeamId);
    EXPECT_EQ(entries.at(eve.AccountId).TeamId, entries.at(ada.AccountId).TeamId);
    EXPECT_NE(entries.at(ann.AccountId).TeamId, entries.at(ada.AccountId).TeamId);
    EXPECT_TRUE(entries.at(ann.AccountId).IsInGroup);
    EXPECT_FALSE(entries.at(eve.AccountId).IsInGroup);

    server.Send(FromServer::MatchReady());
    server.ExpectNothing();
    server.Report(match);
    // Reading up to MatchFinished discards the group statuses from before the match, so the next
    // one is new.
    ann.ExpectLast<ToClient::MatchFinished>();
    const auto group = ann.ExpectLast<ToClient::GroupStatus>();
    EXPECT_EQ(group.GroupMembers.size(), 2) << "they stay together";
    EXPECT_FALSE(group.IsReadyForGroupMatch) << "for the next match they must ask again";
}

TEST_F(GroupTest, ASmallGroupIsNotKeptOutByTwoLargeOnes) {
    Lobby().Settings().TeamSize = 2;
    ScriptedClient fay(Lobby());
    fay.LogIn().RequestMatch(GameMode::NormalPvp);
    // Each boss is a friend of the member, which an invitation needs. The two pairs are four
    // players, enough to fill two teams of two without Fay.
    for (auto [boss, member] : {std::pair(&ann, &eve), std::pair(&*bob, &ada)}) {
        Choose(*boss, GameMode::NormalPvp);
        Join(*boss, *member);
        boss->RequestMatch(GameMode::NormalPvp, "Tank001");
        Drain(*boss);
        member->RequestMatch(GameMode::NormalPvp, "Tank002");
        Drain(*member);
    }
    Pass(20);
    const auto match = server.Expect<ToServer::BeginMatch>();
    EXPECT_EQ(std::ranges::count(match.Players, fay.AccountId, &ToServer::BeginMatch::PlayerEntry::AccountId), 1);
    // Two grouped players mean that one pair plays while the other waits.
    EXPECT_EQ(std::ranges::count_if(match.Players, [](const auto& entry) { return entry.IsInGroup; }), 2);
}

TEST_F(GroupTest, AGroupAgainstMachinesNeedsAServer) {
    Join(ann, *bob);
    Join(ann, eve);
    EXPECT_EQ(Invite(ann, NameOf(ada)), GroupIsFull);
    ann.RequestMatch(GameMode::Coop, "Tank001");
    bob->RequestMatch(GameMode::Coop, "Tank002");
    // Bob's request is handled before Eve's goes out, so hers is the one that completes the group.
    Drain(*bob);
    eve.RequestMatch(GameMode::Coop, "Tank024");
    const auto match = server.Expect<ToServer::BeginMatch>();
    EXPECT_EQ(match.Players.size(), 3);
    for (const auto& entry : match.Players) EXPECT_EQ(entry.TeamId, Common::Team::Team01);
}

TEST_F(GroupTest, WhoeverLeavesTakesTheOthersOutOfTheQueue) {
    Lobby().Settings().MatchDelaySec = 5;
    for (const bool isKilled : {false, true}) {
        QueueTogether();
        isKilled ? bob.reset() : bob->Send(FromClient::LeaveGroup());
        EXPECT_EQ(NextStatus(ann), "CANCELLED");
        ann.Expect<ToClient::LeaveGroupNotification>();
        EXPECT_EQ(ann.Expect<ToClient::GroupStatus>().GroupId, Net::Guid());
        // The next round forms the group anew and needs queues without leftovers. In the last
        // round Bob no longer exists.
        if (!isKilled) Drain(*bob);
        Drain(ann);
        // Thirty seconds are well beyond the delay of five, so a match still pending for the two
        // would reach the server here.
        Pass(30);
        server.ExpectNothing();
    }
    ann.RequestMatch(GameMode::Coop);
    EXPECT_EQ(NextStatus(ann), "INPROGRESS");
}

TEST_F(GroupTest, AnAbortLeavesTheOthersWaitingEvenWhenTheirMatchIsBeingSetUp) {
    for (const double delay : {5, 0}) {
        Lobby().Settings().MatchDelaySec = float(delay);
        // The order of the rounds matters. The second uses the group of the first and Bob's
        // readiness, which Ann's abort did not take away, so her request alone starts the match.
        // The server gets BeginMatch but never answers MatchReady, so the abort falls into the
        // setting up.
        delay > 0 ? QueueTogether() : ann.RequestMatch(GameMode::Coop, "Tank001");
        if (delay == 0) {
            EXPECT_EQ(NextStatus(ann), "INPROGRESS");
            EXPECT_EQ(NextStatus(*bob), "INPROGRESS");
            server.Expect<ToServer::BeginMatch>();
            EXPECT_EQ(NextStatus(ann), "FOUND");
            EXPECT_EQ(NextStatus(*bob), "FOUND");
        }
        Drain(*bob);
        ann.Send(FromClient::AbortMatchMaking());
        EXPECT_EQ(NextStatus(ann), "CANCELLED");
        EXPECT_FALSE(bob->ExpectLast<ToClient::UserDataUpdate>().User->IsReadyForMatch);
        EXPECT_EQ(NextStatus(*bob), "READYFORGROUP");
    }
}

TEST_F(GroupTest, AnInvitationWithoutAnswerEndsAfterAMinute) {
    EXPECT_EQ(Invite(ann, NameOf(*bob)), Success);
    EXPECT_EQ(Invite(*bob, NameOf(ann)), InvitationLimitReached) << "one for each pair";
    // The steady clock goes from 1000 to 1060 and the invitation lapses. Ann sees the same
    // Rejected as after a refusal, and Bob gets a kick notification though he was in no group.
    Pass(60);
    EXPECT_EQ(ann.ExpectLast<ToClient::InviteToGroupResponse>().Result, Rejected);
    EXPECT_EQ(bob->ExpectLast<ToClient::KickFromGroupNotification>().KickerName, NameOf(ann));
    EXPECT_EQ(Accept(*bob, NameOf(ann)), Joining::InvitationExpired);

    // A lapsed invitation may be repeated at once, but a refusal blocks it for a while: refused at
    // 1060, a new one passes at 1090.
    EXPECT_EQ(Invite(ann, NameOf(*bob)), Success);
    Answer(*bob, NameOf(ann), false);
    EXPECT_EQ(ann.ExpectLast<ToClient::InviteToGroupResponse>().Result, Rejected);
    EXPECT_EQ(Invite(ann, NameOf(*bob)), InvitationLimitReached) << "he has just said no";
    Pass(30);
    EXPECT_EQ(Invite(ann, NameOf(*bob)), Success);
}

TEST_F(GroupTest, OnlyFriendsWhoHaveTimeAreInvited) {
    EXPECT_EQ(Invite(eve, NameOf(ada)), InternalError);
    ada.BeginLocalMatch();
    EXPECT_EQ(Invite(ann, NameOf(ada)), InviteeIsInMatch);
    Join(ann, *bob);
    EXPECT_EQ(Invite(*bob, NameOf(eve)), InternalError) << "he does not lead the group";
    const std::string name = NameOf(*bob);
    bob.reset();
    // Waits until the lobby has noticed the closed connection; an invitation sent sooner could
    // still find Bob online.
    ann.ExpectLast<ToClient::LeaveGroupNotification>();
    EXPECT_EQ(Invite(ann, name), InviteeOffline);
}

TEST_F(GroupTest, ACheatChangesNoGroup) {
    EXPECT_EQ(Invite(ann, NameOf(*bob)), Success);
    EXPECT_EQ(Accept(eve, NameOf(ann)), Joining::InvitationExpired) << "it was not for her";
    EXPECT_EQ(Accept(*bob, NameOf(ann)), Joining::Success);
    const auto group = ann.ExpectLast<ToClient::GroupStatus>();
    Drain(ann);
    Drain(*bob);

    FromClient::KickFromGroup kick;
    kick.Membername = NameOf(*bob);
    eve.Send(kick);
    FromClient::ChatMessage line;
    line.MessageType = LobbyAgentGameClientProtocol::ChatMessageType::Group;
    line.Addressee = group.GroupId.ToString();
    line.Message = "hello";
    eve.Send(line);
    // Makes sure that the kick and the line have been handled before the silence of the others is
    // checked.
    Drain(eve);
    ann.ExpectNothing();
    bob->ExpectNothing();

    // The same line from a member arrives, so Eve's was held back for who she is and not for its
    // form.
    bob->Send(line);
    EXPECT_EQ(ann.Expect<ToClient::ChatMessage>().Sender, NameOf(*bob));
}

}  // namespace
}  // namespace Vornholt::Dev
