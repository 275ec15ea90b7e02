/*
 * Plays two scripted clients against the development lobby and checks what each is told about
 * friendship, chat, names and profiles. The fixture logs both in and names their accounts straight
 * in the account store, which tests also use for states that would take long to reach by messages.
 * A test then sends from one client and reads the replies on both sides. Time is moved by Pass or
 * the engine clock, and a restart leaves the lobby only what it has stored.
 */
#include <list>

#include "dev/devlobby/lobby_fixture.h"
#include "engine/services/json.h"
#include "protocol/lobby/account_settings.h"
#include "protocol/lobby/chat.h"
#include "protocol/lobby/connection.h"
#include "protocol/lobby/group.h"
#include "protocol/lobby/profile.h"

namespace Vornholt::Dev {
namespace {

using LobbyAgentGameClientProtocol::ChatMessageType;
using InviteResult = ToClient::InviteToFriendsListResponseResult;

// The message type follows from the member pointer, so a call names just the field. It suits
// messages that need one optional string; the other fields keep their defaults.
template <class TMessage>
TMessage About(std::optional<std::string> TMessage::*field, const std::string& name) {
    TMessage message;
    message.*field = name;
    return message;
}

FromClient::ChatMessage Line(ChatMessageType type, const std::string& addressee, const std::string& text) {
    FromClient::ChatMessage line;
    line.MessageType = type;
    line.Addressee = addressee;
    line.Message = text;
    return line;
}

FromClient::InvitationAcceptDecline FriendAnswer(const std::string& name, bool accept) {
    auto answer = About(&FromClient::InvitationAcceptDecline::Playername, name);
    answer.InvitationType = Common::InvitationType::FriendList;
    answer.Accept = accept;
    return answer;
}

/// Ann and Bob are online, and strangers at first.
struct SocialTest : DevLobbyTest {
    // Optional, so that a test can end a session with reset() and start another with emplace().
    // Friends see a client that is gone as offline.
    std::optional<ScriptedClient> ann{Lobby()}, bob{Lobby()};

    SocialTest() {
        // The tests write out Ann.1001 and Bob.1002, which rests on Ann coming before Bob here.
        // Only the part before the dot is set.
        Lobby().Accounts().Edit(ann->LogIn().AccountId).Prefix = "Ann";
        Lobby().Accounts().Edit(bob->LogIn().AccountId).Prefix = "Bob";
    }

    // Friendship stands in both accounts, so both lists are written. No request is sent, so a test
    // has no updates to read before it begins.
    void MakeFriends() {
        Lobby().Accounts().Edit(ann->AccountId).Friends = {bob->AccountId};
        Lobby().Accounts().Edit(bob->AccountId).Friends = {ann->AccountId};
    }
    static ToClient::UserData ExpectUpdate(ScriptedClient& client) {
        return client.Expect<ToClient::UserDataUpdate>().User.value();
    }
    static ToClient::PlayerSocialData SocialDataOf(ScriptedClient& client) {
        client.Send(FromClient::RequestSocialData());
        return client.Expect<ToClient::PlayerSocialData>();
    }
};

TEST_F(SocialTest, TwoPlayersFindEachOtherAndAreFriendsFromThenOn) {
    bob->Send(About(&FromClient::SearchUserRequest::Match, "aNN"));
    const auto found = bob->Expect<ToClient::SearchUserResponse>();
    ASSERT_EQ(found.PlayerData.size(), 1);
    EXPECT_EQ(found.PlayerData[0].Username, "Ann.1001");

    bob->Send(About(&FromClient::InviteToFriendsListRequest::FullUserName, "Ann.1001"));
    // One request has two ends: Bob sees Ann as the invitee, and Ann sees Bob as the inviter.
    EXPECT_TRUE(bob->Expect<ToClient::InviteToFriendsListResponse>().PlayerData->IsFriendInvitee);
    EXPECT_TRUE(ExpectUpdate(*ann).IsFriendInviter);
    EXPECT_EQ(ann->Expect<ToClient::FriendInviteNotification>().Username, "Bob.1002");
    ann->Send(FriendAnswer("Bob.1002", true));
    for (ScriptedClient* client : {&*ann, &*bob}) {
        const auto user = ExpectUpdate(*client);
        EXPECT_TRUE(user.IsFriend && !user.IsFriendInvitee && !user.IsFriendInviter);
        EXPECT_EQ(user.OnlineStatus, Common::UserOnlineStatus::Online);
    }

    const std::string tokens[] = {ann->Token, bob->Token};
    ann.reset();
    bob.reset();
    Restart();
    ann.emplace(Lobby()).LogIn(tokens[0]);
    // Ann is back before Bob, so she is the one who hears a friend come online.
    bob.emplace(Lobby()).LogIn(tokens[1]);
    EXPECT_EQ(ExpectUpdate(*ann).OnlineStatus, Common::UserOnlineStatus::Online);
    const auto known = SocialDataOf(*bob);
    EXPECT_TRUE(known.GroupStatus) << "the client would leave its group";
    EXPECT_TRUE(known.KnownPlayers.at(0).IsFriend);

    // The message that takes back an open request also ends a friendship, and both sides are told.
    bob->Send(About(&FromClient::UninviteUserRequest::Username, "Ann.1001"));
    EXPECT_FALSE(ExpectUpdate(*ann).IsFriend);
    EXPECT_FALSE(ExpectUpdate(*bob).IsFriend);
    EXPECT_TRUE(SocialDataOf(*bob).KnownPlayers.empty());
}

TEST_F(SocialTest, ARequestThatAFullListCannotTakeWaitsAndItsPlayerIsTold) {
    bob->Send(About(&FromClient::InviteToFriendsListRequest::FullUserName, "Ann.1001"));
    ann->ExpectLast<ToClient::FriendInviteNotification>();
    // Only the length counts here, so the list is filled to 100 entries without making 100
    // accounts.
    Lobby().Accounts().Edit(ann->AccountId).Friends.resize(100);
    ann->Send(FriendAnswer("Bob.1002", true));
    EXPECT_EQ(ann->Expect<ToClient::InviteToFriendsListResponse>().Result, InviteResult::InvitationLimitReached);
    EXPECT_TRUE(ExpectUpdate(*ann).IsFriendInviter);
}

TEST_F(SocialTest, RequestsAreRefusedWithTheirReason) {
    const auto invite = [&](const std::string& name) {
        bob->Send(About(&FromClient::InviteToFriendsListRequest::FullUserName, name));
        return bob->Expect<ToClient::InviteToFriendsListResponse>().Result;
    };
    EXPECT_EQ(invite("Bob.1002"), InviteResult::InvitationFailed);
    EXPECT_EQ(invite("Ann"), InviteResult::InvitationFailed);

    EXPECT_EQ(invite("Ann.1001"), InviteResult::Success);
    ann->Send(FriendAnswer("Bob.1002", false));
    ann->ExpectLast<ToClient::FriendInviteNotification>();
    EXPECT_FALSE(ExpectUpdate(*ann).IsFriendInviter);
    EXPECT_FALSE(ExpectUpdate(*bob).IsFriendInvitee);
    EXPECT_EQ(invite("Ann.1001"), InviteResult::InvitationLimitReached);

    // Eleven steps of 59 make 649 seconds, after which Bob's requests get through again. Neither
    // side may hear anything meanwhile.
    for (int minute = 0; minute < 11; ++minute) {
        Pass(59);
        ann->ExpectNothing();
        bob->ExpectNothing();
    }
    // Each round asks and takes back. The fourth request is refused although none is open, so
    // taking one back does not clear the count. Nothing is then left to take back, so no update is
    // read in that round.
    for (const auto result :
         {InviteResult::Success, InviteResult::Success, InviteResult::Success, InviteResult::InvitationLimitReached}) {
        EXPECT_EQ(invite("Ann.1001"), result) << "who takes it back can ask again, but not all the time";
        bob->Send(About(&FromClient::UninviteUserRequest::Username, "Ann.1001"));
        if (result == InviteResult::Success) ExpectUpdate(*bob);
    }
    // Each request brought Ann an update, a notification and one more update when it was taken
    // back. The last of these is left for the line below.
    for (int i = 0; i < 3; ++i) ann->ExpectLast<ToClient::FriendInviteNotification>();
    ExpectUpdate(*ann);

    ann->Send(About(&FromClient::IgnoreUser::Username, "Bob.1002"));
    EXPECT_TRUE(ExpectUpdate(*ann).IsIgnored);
    // The request before this one was refused for the limit, so being ignored outweighs the limit
    // as a reason.
    EXPECT_EQ(invite("Ann.1001"), InviteResult::Blacklisted);
    ann->ExpectNothing();
}

TEST_F(SocialTest, FriendsHearOfANewNameAndNobodyChangesItAllTheTime) {
    MakeFriends();
    using enum ToClient::ChangeUsernameResult;
    for (const auto& [name, result] :
         {std::pair("Eve", SUCCESS), {"Eva", SUCCESS}, {"Ada", SUCCESS}, {"Amy", RESTRICTED}}) {
        const std::string oldName = ann->Stored().FullName();
        ann->Send(FromClient::ChangeUsername(name));
        EXPECT_EQ(ann->Expect<ToClient::ChangeUsernameResponse>().changeUsernameResult, result);
        if (result == RESTRICTED) continue;
        const auto update = bob->Expect<ToClient::UserDataUpdate>();
        EXPECT_EQ(update.OldUsername, oldName);
        EXPECT_EQ(update.User->Username, std::string(name) + ".1001");
    }
    bob->ExpectNothing();
}

TEST_F(SocialTest, WordsForAnAbsentFriendWaitForHim) {
    MakeFriends();
    const std::string token = ann->Token;
    ann.reset();
    EXPECT_EQ(ExpectUpdate(*bob).OnlineStatus, Common::UserOnlineStatus::Offline);
    for (int i = 0; i < 20; ++i) {
        // Lines go out in pairs with no time passed between them: 0 and 1 after 2.5 seconds, 2 and
        // 3 after 5. The lobby must still give each a later time than the one before.
        Pass(i % 2 == 0 ? 2.5 : 0);
        bob->Send(Line(ChatMessageType::Private, "Ann.1001", std::to_string(i)));
        EXPECT_EQ(bob->Expect<ToClient::ChatMessage>().Sender, "Bob.1002");
    }
    Pass(1);
    bob->Send(Line(ChatMessageType::Private, "Ann.1001", "one too many"));
    bob->Expect<ToClient::OfflineMessageLimitReached>();

    // The first time her program ends before it shows the lobby.
    for (const int visit : {1, 2, 3}) {
        ann.emplace(Lobby()).LogIn(token);
        Engine::DateTime before;
        for (int i = 0; i < 20; ++i) {
            const auto line = ann->Expect<ToClient::ChatMessage>();
            EXPECT_GT(line.MessageTime.Utc, before) << "else the client could not keep their order";
            before = line.MessageTime.Utc;
            EXPECT_EQ(line.Message, std::to_string(i));
            // Delivery alone does not make a line old. Visit 1 sends no ping, so visit 2 gets the
            // same lines as new; visit 2 pings, so visit 3 gets them as historic.
            EXPECT_EQ(line.IsHistoric, visit == 3) << "only a line that is new gets a badge";
        }
        ann->ExpectNothing();
        if (visit == 1) continue;
        ann->Send(FromClient::LobbyPing());
        ann->Expect<ToClient::LobbyPingResponse>();
    }
}

TEST_F(SocialTest, NewLinesStandBelowOldOnesAlsoWhenTheClockIsSetBack) {
    MakeFriends();
    Engine::DateTime before;
    const auto expectLater = [&](const std::string& text) {
        const auto line = ann->Expect<ToClient::ChatMessage>();
        EXPECT_EQ(line.Message, text);
        EXPECT_GT(line.MessageTime.Utc, before) << text;
        before = line.MessageTime.Utc;
    };
    // Goes back an hour after each line: if "one" is sent at 12:00, "two" is sent at about 11:00
    // and must still be stamped later than "one".
    const auto setBack = [] { Engine::Clock::SetUtc(Engine::Clock::UtcNow().AddSeconds(-3600)); };
    for (const char* text : {"one", "two"}) {
        bob->Send(Line(ChatMessageType::Private, "Ann.1001", text));
        expectLater(text);
        setBack();
    }
    // After a restart the lobby knows only what it has kept.
    const std::string tokens[] = {ann->Token, bob->Token};
    Restart();
    // Bob comes first, since news of his coming online would otherwise reach Ann among the lines
    // she reads.
    bob.emplace(Lobby()).LogIn(tokens[1]);
    ann.emplace(Lobby()).LogIn(tokens[0]);
    before = {};
    expectLater("one");
    expectLater("two");
    bob->Send(Line(ChatMessageType::Private, "Ann.1001", "three"));
    expectLater("three");
}

TEST_F(SocialTest, ALineOfChatIsOneLineAndReachesOnlyItsChannel) {
    // In the first case the carriage return, the line feed and the control character each become a
    // space, blanks and the line separator at the ends are cut off, and the tag stays as text.
    // Nobody hears the others: 501 characters, only blanks, an unknown channel, a stranger, and a
    // group neither player has joined.
    const struct {
        ChatMessageType Type;
        std::string Addressee, Text;
        /// Empty when nobody hears it.
        std::string Heard;
    } cases[] = {
        {ChatMessageType::Global, "Global_en", " <size=900>\r\nAnn: \x01hi\xE2\x80\xA8 ", "<size=900>  Ann:  hi"},
        {ChatMessageType::Global, "Global_en", std::string(501, 'x'), ""},
        {ChatMessageType::Global, "Global_en", " \n ", ""},
        {ChatMessageType::Global, "Global_xx", "hi", ""},
        {ChatMessageType::Private, "Ann.1001", "hi", ""},
        {ChatMessageType::Group, Net::Guid().ToString(), "hi", ""},
    };
    for (const auto& [type, addressee, text, heard] : cases) {
        bob->Send(Line(type, addressee, text));
        for (ScriptedClient* client : {&*bob, &*ann}) {
            if (!heard.empty()) {
                EXPECT_EQ(client->Expect<ToClient::ChatMessage>().Message, heard);
            }
            client->ExpectNothing();
        }
    }
}

TEST_F(SocialTest, WhoFloodsTheChatIsHeardTenTimesAndThenThrownOut) {
    for (int i = 0; i < 1000; ++i) bob->Send(Line(ChatMessageType::Global, "Global_en", "buy!"));
    // Once Bob's connection is closed, no more of his lines can follow when Ann is checked for
    // silence.
    bob->WaitUntilClosed();
    for (int i = 0; i < 10; ++i) ann->Expect<ToClient::ChatMessage>();
    ann->ExpectNothing();
    for (int i = 0; i < 10; ++i) bob->Expect<ToClient::ChatMessage>();
    bob->Expect<ToClient::NotifyRestriction>();
}

TEST_F(SocialTest, OneAddressDoesNotDrownTheChatOfAll) {
    std::list<ScriptedClient> others;
    for (int i = 0; i < 4; ++i) {
        others.emplace_back(Lobby()).LogIn();
        for (int j = 0; j < 10; ++j) others.back().Send(Line(ChatMessageType::Global, "Global_en", "buy!"));
        // The answer to Alive shows that the ten lines sent before it have been handled.
        others.back().Send(FromClient::Alive());
        others.back().ExpectLast<ToClient::AliveResponse>();
    }
    // 4 * 10 = 40 lines were sent and no client passed its own ten, yet Ann hears 20: a limit they
    // share cuts off the rest.
    for (int i = 0; i < 20; ++i) ann->Expect<ToClient::ChatMessage>();
    ann->ExpectNothing();
}

TEST_F(SocialTest, AFriendWhoWritesMuchPushesOutOnlyHisOwnWords) {
    MakeFriends();
    const int64_t annId = ann->AccountId;
    const size_t rowSize = Engine::ToJson(ann->Stored()).size();
    Lobby().Accounts().AddLine({.AccountId = annId, .FriendId = 99, .Text = "from another friend"});
    std::string longest;
    // Each emoji takes four bytes in UTF-8, so this line has 500 characters and 2000 bytes. It
    // gets through where 501 letters do not, so the limit is not one on bytes.
    for (int i = 0; i < 500; ++i) longest += "\U0001F600";
    for (int i = 0; i < 60; ++i) {
        Pass(1);
        bob->Send(Line(ChatMessageType::Private, "Ann.1001", longest));
        bob->Expect<ToClient::ChatMessage>();
        ann->Expect<ToClient::ChatMessage>();
        ann->ExpectNothing();
    }
    size_t kept = 0;
    for (const auto& [number, line] : Lobby().Accounts().LinesOf(annId)) kept += line.Text.size();
    // 60 * 2000 = 120,000 bytes were sent. The bounds allow 15 to 34 of Bob's lines beside the 19
    // bytes from the other friend.
    EXPECT_GT(kept, 30'000);
    EXPECT_LT(kept, 70'000);
    EXPECT_EQ(Lobby().Accounts().LinesOf(annId).begin()->second.FriendId, 99);
    EXPECT_EQ(Engine::ToJson(ann->Stored()).size(), rowSize) << "each change of an account writes all of it";
}

TEST_F(SocialTest, OfManyRequestsForFriendshipTheOldestGivesWay) {
    // This refers into the stored account, so the test relies on the store leaving accounts in
    // place while Create adds a hundred more.
    std::vector<int64_t>& requests = Lobby().Accounts().Edit(ann->AccountId).FriendRequests;
    for (int i = 0; i < 100; ++i) requests.push_back(Lobby().Accounts().Create(std::to_string(i)).Id);
    // At 100 the list is full. Bob's request pushes out requests[0], so the entry that was second
    // must end up in front.
    const int64_t second = requests[1];
    bob->Send(About(&FromClient::InviteToFriendsListRequest::FullUserName, "Ann.1001"));
    EXPECT_EQ(bob->Expect<ToClient::InviteToFriendsListResponse>().Result, InviteResult::Success);
    EXPECT_EQ(requests.size(), 100);
    EXPECT_EQ(requests.front(), second);
    EXPECT_EQ(requests.back(), bob->AccountId);
}

TEST_F(SocialTest, AProfileIsToldUnderTheNameThatWasAskedFor) {
    Lobby().Accounts().Edit(ann->AccountId).EditTank("Tank001").Experience.Level = 4;
    Lobby().Accounts().Edit(ann->AccountId).History = {{.TankId = "Tank001", .GameMode = Common::GameMode::Tutorial1},
                                                       {.TankId = "Tank001", .GameMode = Common::GameMode::Solo}};
    bob->Send(About(&FromClient::RequestProfileData::UserName, "Ann.1001"));
    const auto profile = bob->Expect<ToClient::UserProfile>();
    EXPECT_EQ(profile.BestTanks.at(0).TankId, "Tank001");
    // Two battles are stored but one is told; they differ in their game mode.
    EXPECT_EQ(profile.MatchHistory.size(), 1);
    bob->Send(About(&FromClient::RequestProfileData::UserName, "Nobody.7"));
    EXPECT_EQ(bob->Expect<ToClient::UserProfile>().UserName, "Nobody.7");
}

}  // namespace
}  // namespace Vornholt::Dev
