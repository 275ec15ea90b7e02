// Two friends write to each other, each with a client of his own, through the real lobby.
#include <gmock/gmock.h>

#include "engine/core/text.h"
#include "play/online_world.h"

namespace Vornholt::Game::Client {
namespace {

using testing::HasSubstr;

/// Annika and Benno are friends.
struct Talk : testing::Test {
    // The order of the members matters: the players need the world's port, and the names come from
    // commands to running players. All of this is done before the constructor's body makes them
    // friends.
    OnlineWorld world;
    PlayerProcess ann{world.Port()}, ben{world.Port()};
    std::string annName = Rename(ann, "Annika"), benName = Rename(ben, "Benno");

    Talk() { MakeFriends(ben, ann, annName); }

    static void OpenChat(PlayerProcess& player) { player.Do("Tap ChatButton", "WaitFor ChatOverlay"); }
    // Needs an open chat. The line break at the end sends the message.
    static void Say(PlayerProcess& player, const std::string& words) {
        player.Do("Tap MessageField", "Type " + words + "\n");
    }
};
using LongTalk = Talk;

TEST_F(Talk, GoesOnUnderANewName) {
    ben.Do("Tap FriendsButton", "Tap OpenChat", "WaitFor ChatOverlay");
    // The tags must not reach the reader: Ann waits for the plain "Are you there?" below.
    Say(ben, "<size=900>Are you </color>there?");
    ann.Do("WaitFor ChatButton/Badge/Dot");
    EXPECT_EQ(ann.Do("TextOf ChatButton/Badge"), "1");
    OpenChat(ann);
    ann.Do("WaitForText Are you there?", "Wait 0.5", "Picture talk");
    EXPECT_EQ(ann.Do("Sees ChatFriend/Badge/Dot"), "no");
    Say(ann, "Yes!");
    ben.Do("WaitForText Yes!", "Tap ChatOverlay/CloseButton", "Tap NavigationBackButton");

    // Keeps the former full name in oldName while benName takes the new one, so that both can be
    // looked for.
    const std::string oldName = std::exchange(benName, Rename(ben, "Rook"));
    ann.Do("WaitForText " + benName);
    EXPECT_THAT(ann.Do("TextOf Lines"), HasSubstr(benName));
    EXPECT_EQ(ann.Do("Reads " + oldName), "no");
    ann.Do("Tap ChatOverlay/CloseButton");
    EXPECT_EQ(ann.Do("Sees ChatButton/Badge/Dot"), "no");

    OpenChat(ben);
    ben.Do("TapText " + annName, "WaitForText Yes!");
    Say(ben, "I have a new name.");
    // This message stays unread while Ben changes his name again. The badge thus arose under
    // "Rook" and has to vanish when Ann reads under "Bishop".
    ann.Do("WaitFor ChatButton/Badge/Dot");
    ben.Do("Tap ChatOverlay/CloseButton");
    benName = Rename(ben, "Bishop");
    OpenChat(ann);
    ann.Do("WaitForText " + benName, "WaitForText I have a new name.", "Tap ChatOverlay/CloseButton", "Wait 0.2");
    EXPECT_EQ(ann.Do("Sees ChatButton/Badge/Dot"), "no") << "a badge under his old name could not be cleared";
}

TEST_F(LongTalk, ASquadHasAChatOfItsOwn) {
    ann.Do("Tap PlayPvpButton", "Tap Tanks/Tank002", "Tap TeamMember/Invite", "Tap InviteToGroup");
    ben.Do("WaitForText invites you to a squad.", "Tap OkButton", "WaitFor TankPickingScreen");
    OpenChat(ben);
    Say(ben, "I take the Behemoth.");
    ann.Do("WaitFor ChatButton/Badge/Dot");
    OpenChat(ann);
    ann.Do("WaitForText I take the Behemoth.");
    Say(ann, "Fine!");
    ben.Do("WaitForText Fine!");
    ann.Do("Tap ChatOverlay/CloseButton", "Wait 0.2");
    EXPECT_EQ(ann.Do("Sees ChatButton/Badge/Dot"), "no");
}

// Twenty messages are kept for a friend who is offline, and the next one is refused. The badge
// must count exactly those twenty.
TEST_F(LongTalk, WordsForAnAbsentFriendWaitForHerOnce) {
    ann.Do("Quit");
    OpenChat(ben);
    ben.Do("WaitForText Offline", "TapText " + annName);
    std::string all;
    for (int i = 1; i <= 20; ++i) {
        Say(ben, Engine::Format("Word{0}!", i));
        ben.Do("Wait 1.1");
    }
    Say(ben, "Too much.");
    ben.Do("WaitForText cannot receive any more messages", "Picture absent");

    // Each word must stand no earlier than the one before it, and must not occur again after its
    // place. The exclamation mark keeps "Word1!" from being found in "Word10!".
    const auto expectAll = [this] {
        const std::string lines = ann.Do("TextOf Lines");
        size_t place = 0;
        for (int i = 1; i <= 20; ++i) {
            const std::string words = Engine::Format("Word{0}!", i);
            EXPECT_GE(lines.find(words), place) << lines;
            place = lines.find(words);
            EXPECT_EQ(lines.find(words, place + 1), std::string::npos) << "twice";
        }
    };
    ann.Do("EnterLobby", "WaitFor ChatButton/Badge/Dot");
    EXPECT_EQ(ann.Do("TextOf ChatButton/Badge"), "20");
    OpenChat(ann);
    expectAll();

    // Has to come before the lobby is killed, since an error that the client logs unannounced
    // makes its next command fail.
    for (PlayerProcess* player : {&ann, &ben}) player->Do("ExpectError LobbyClientDriver");
    world.KillLobby();
    world.StartLobby();
    ann.Do("EnterLobby");
    EXPECT_EQ(ann.Do("Sees ChatButton/Badge/Dot"), "no");
    OpenChat(ann);
    // The second look shows that the messages outlive a restart of the lobby, and that entering
    // again neither doubles them nor marks them as unread.
    ann.Do("TapText " + benName);
    expectAll();
}

}  // namespace
}  // namespace Vornholt::Game::Client
