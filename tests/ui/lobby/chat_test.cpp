/*
 * Plays the lobby's chat through its real screens and checks badges, scrolling, drafts, languages,
 * groups and renamed friends. No second client takes part: what others say or do is built as a
 * protocol message and handed to the client's connection, from where it reaches the chat data and
 * the screens. What the player writes goes the other way, through the text field and the lobby.
 * Where a line has to outlast a restart, the test also puts it into the account store. One counter
 * numbers the heard lines, and some tests work out the expected text or id from it.
 */
#include "protocol/lobby/chat.h"

#include <gmock/gmock.h>

#include "client/context/social/chat_service.h"
#include "engine/assets/resources.h"
#include "engine/core/text.h"
#include "engine/ui/scroll_view.h"
#include "lobby/connection/lobby_connection.h"
#include "protocol/lobby/group.h"
#include "protocol/lobby/social.h"
#include "support/player/lobby_player.h"
#include "ui/lobby/screen_helpers.h"

namespace Vornholt::UI {
namespace {

using LobbyAgentGameClientProtocol::ChatMessageType;

/// Annika.7 is his friend and offline; what she says comes from the test.
struct Chat : testing::Test {
    // Each account keeps its own list of friends, so the friendship is entered on both sides; 1 is
    // the player's account. He is logged in already, hence the request for fresh social data.
    // Without the wait a test could open the chat before it knows a friend.
    Chat() {
        auto& accounts = player.Lobby().Accounts();
        Dev::Account& ann = accounts.Create("Annika");
        ann.Prefix = "Annika";
        ann.Suffix = "7";
        ann.Friends = {1};
        player.Account().Friends = {ann.Id};
        Lobby().Send(ToLobby::RequestSocialData());
        player.WaitUntil([] { return !Social().Friends().empty(); });
    }

    // Takes the message by value and moves it into a shared pointer of its own type, then calls
    // the handler for arriving messages directly. The cast to a reference throws if the connection
    // is of another class.
    static void Receive(auto message) {
        dynamic_cast<Game::Client::LobbyConnection&>(Lobby()).OnLobbyMessageReceived(
            std::make_shared<decltype(message)>(std::move(message)));
    }
    // The addressee depends on the type: the player's full name for a private line, a name such as
    // Global_en for a global one, the group's id as text for a group. Ids come from the counter,
    // which rises before use, so the first line has id 1 and no two are alike.
    void Hear(ChatMessageType type, const std::string& addressee, const std::string& words,
              const std::string& sender = "Annika.7") {
        FromLobby::ChatMessage line;
        line.MessageId = std::to_string(++lines);
        line.MessageTime.Utc = Engine::Clock::UtcNow();
        line.MessageType = type;
        line.Addressee = addressee;
        line.Sender = sender;
        line.Message = words;
        Receive(line);
    }
    void HearFriend(const std::string& words) { Hear(ChatMessageType::Private, Data().FullUsername(), words); }
    void OpenChat(std::string_view button = "ChatButton") {
        player.Tap(button);
        player.WaitFor("ChatOverlay");
        player.Wait(0.2f);
    }

    LobbyPlayer player;
    int lines = 0;
};

TEST_F(Chat, ATalkWithAFriend) {
    // Tags and line breaks in a friend's words must not shape the list. The break is read as a
    // space and the tags vanish; a size of 900 would make the row far higher than the 80 allowed
    // below.
    HearFriend("<size=900>Hello\nthere</color>");
    player.Wait(0.1f);
    EXPECT_EQ(player.TextOf("ChatButton/Badge"), "1");
    player.Picture("chat_badge");
    OpenChat();
    EXPECT_TRUE(player.Reads("Hello there"));
    EXPECT_LT(Engine::Rectangle::Of(player.WaitFor("ChatLine")).Size().Y, 80) << "no tag of his is obeyed";
    EXPECT_FALSE(player.Sees("ChatFriend/Badge/Dot"));

    player.Tap("MessageField");
    player.Type("Hi!");
    player.Tap("SendButton");
    player.WaitForText("Hi!");
    player.Tap("MessageField");
    // The field is not tapped between the two lines. A line break sends the text, and the field
    // has to keep the focus for the next one.
    for (const char* words : {"How are you?\n", "We have waited.\n"}) player.Type(words);
    player.WaitForText("We have waited.");
    EXPECT_TRUE(player.Reads("How are you?"));
    // A tap beside the field takes the focus away. The hint shows again, which also proves that
    // nothing unsent was left in it.
    player.Tap("Lines");
    EXPECT_EQ(player.TextOf("MessageField"), "Write a message");
    player.Picture("chat_friend");
    player.Tap("ChatOverlay/CloseButton");
    EXPECT_FALSE(player.Sees("ChatButton/Badge/Dot"));
}

TEST_F(Chat, TheListFollowsTheNewestLineUntilThePlayerScrollsUp) {
    const auto hear = [this](int count) {
        for (int i = 0; i < count; ++i) {
            Hear(ChatMessageType::Global, "Global_en", Engine::Format("Line {0}.", lines));
            player.Wait(0.03f);
        }
    };
    OpenChat();
    player.Tap("ChatFilter/GlobalButton");
    hear(150);
    const auto newestLine = [this] {
        return player.TextOf("Lines").ends_with(Engine::Format(" Line {0}.", lines - 1));
    };
    auto& list = *player.WaitFor("Lines").GetComponent<Engine::ScrollView>();
    // A position of 0 is the lower end of the list, where the newest line stands.
    EXPECT_NEAR(list.NormalizedPosition().Y, 0, 0.001f);
    EXPECT_TRUE(newestLine());

    player.Drag("Lines", {0, -200});
    player.Wait(5);  // until the list has come to rest
    // The row is held by reference and its place is compared after 600 more lines. By then 750
    // have come but at most 200 rows may exist, so the list has to limit itself without moving or
    // replacing the row that he is reading.
    const SceneObject& row = *player.WaitFor("Lines/Rows").Children()[90];
    const Vector2 place = player.PlaceOf(row);
    hear(600);
    EXPECT_EQ(player.PlaceOf(row), place);
    EXPECT_LE(player.WaitFor("Lines/Rows").Children().size(), 200);
    EXPECT_FALSE(newestLine());

    list.SetNormalizedPosition({0, 0});
    // Back at the end, one more line is enough for the list to follow again and to show the newest
    // one, although it had left lines out meanwhile.
    hear(1);
    EXPECT_TRUE(newestLine());
    EXPECT_NEAR(list.NormalizedPosition().Y, 0, 0.001f);
}

TEST_F(Chat, ThePanelShowsTheConversationThatWasRestored) {
    const auto* layout = Engine::Resources::Load<SceneObject>("UserInterface/Lobby/ChatPanel");
    // The test puts the panel under the main screen itself. It must stay empty, even with a
    // friend's line already received, until a conversation is restored.
    Instantiate(*layout, &player.WaitFor("MainScreen"));
    HearFriend("<b>Hello");
    player.Wait(0.1f);
    EXPECT_FALSE(player.Sees("ChatPanel/SendButton"));
    EXPECT_FALSE(player.Reads("Hello"));

    Data().ChatService().RestorePrivateChat("Annika.7", "From the north");
    player.WaitForText("Hello");
    player.Tap("ChatPanel/TextField");
    player.Type("Hi!\n");
    player.WaitUntil([&] { return player.TextOf("ChatPanel/Lines").ends_with("Hi!"); });
    player.Wait(0.1f);
    player.Picture("chat_panel");
}

TEST_F(Chat, ALineBelowThePlaceWhereThePlayerReadsCountsAsUnread) {
    // Enough lines to make the list longer than its view, so that the position 0.5 is really away
    // from the end.
    for (int i = 0; i < 20; ++i) HearFriend("An older line.");
    OpenChat();
    auto& list = *player.WaitFor("Lines").GetComponent<Engine::ScrollView>();
    // The middle comes first and leaves a line unread. Going to the end in the second pass has to
    // clear that dot before the next line comes, and there the new line counts as read at once.
    for (const bool isAtEnd : {false, true}) {
        list.SetNormalizedPosition({0, isAtEnd ? 0 : 0.5f});
        player.Wait(0.1f);
        EXPECT_FALSE(player.Sees("ChatFriend/Badge/Dot"));
        HearFriend("A new line.");
        player.Wait(0.1f);
        EXPECT_EQ(player.Sees("ChatFriend/Badge/Dot"), !isAtEnd);
    }
}

TEST_F(Chat, AnUnreadLineKeepsItsBadgeOverARestartUntilItIsRead) {
    auto& accounts = player.Lobby().Accounts();
    const int64_t ann = player.Account().Friends[0], inNovember2023 = 1'700'000'000;
    // The line heard below gets the id 1 as well, so for client and lobby it is the same line. The
    // lobby calls it seen, yet the badge has to stay, because the player has not opened it.
    accounts.AddLine({.Id = "1", .AccountId = 1, .FriendId = ann, .Time = inNovember2023, .Text = "Hi!", .Seen = true});
    HearFriend("Hi!");
    // Renamed in the store only, with no message to the client, which learns the new name at its
    // next login. The unread mark must survive that too.
    accounts.Edit(ann).Prefix = "Rook";
    // The first pass ends with the conversation opened, so the second start has to come up without
    // the dot.
    for (const bool isUnread : {true, false}) {
        player.Kill();
        player.Start();
        player.EnterLobby();
        player.Wait(0.2f);
        EXPECT_EQ(player.Sees("ChatButton/Badge/Dot"), isUnread);
        OpenChat();
        player.TapText("Rook.7");
        EXPECT_TRUE(player.Reads("Hi!"));
        EXPECT_THAT(player.TextOf("ChatLine/Time"), testing::HasSubstr("2023"));
    }
    player.Tap("MessageField");
    player.Type("Hello!\n");
    player.WaitForText("Hello!");
    EXPECT_EQ(player.TextOf("Lines").find("2023"), player.TextOf("Lines").rfind("2023")) << "today needs no date";
}

TEST_F(Chat, EachLanguageHasItsGlobalChat) {
    // Both lines arrive before the chat opens and both are kept; the chosen language decides which
    // one shows.
    const auto hearAll = [this] {
        Hear(ChatMessageType::Global, "Global_en", "Who is in?");
        Hear(ChatMessageType::Global, "Global_ru", "Кто с нами?");
    };
    hearAll();
    OpenChat();
    player.Tap("ChatFilter/GlobalButton");
    player.WaitForText("Who is in?");
    EXPECT_FALSE(player.Reads("Кто с нами?"));
    player.Tap("LanguageButton");
    player.TapText("Русский (Russian)");
    player.WaitForText("Кто с нами?");
    EXPECT_FALSE(player.Reads("Who is in?"));
    EXPECT_TRUE(player.Reads("Русский"));
    player.Tap("MessageField");
    player.Type("Я!\n");
    // What he writes has to go to the language that he has chosen, so the addressee of the newest
    // message is checked.
    player.WaitUntil([&] { return Data().ChatMessages.back()->Addressee == "Global_ru"; });
}

TEST_F(Chat, WhoLeavesTheGroupIsBackAmongHisFriends) {
    FromLobby::GroupStatus group;
    // An id that is not empty makes this a group. The status sent further down has none, and that
    // means he is out.
    group.GroupId.Bytes = {1};
    Receive(group);
    Hear(ChatMessageType::Group, group.GroupId.ToString(), "I take the Behemoth.");
    OpenChat();
    EXPECT_TRUE(player.Reads("I take the Behemoth."));
    EXPECT_FALSE(player.Sees("ChatFriend"));
    // The overlay stays open here, so it has to go back to the friends and drop the group's filter
    // by itself.
    Receive(FromLobby::GroupStatus());
    player.WaitFor("ChatFriend");
    EXPECT_FALSE(player.Sees("ChatFilter/GroupButton"));
}

TEST_F(Chat, AFriendWithANewNameKeepsHisConversation) {
    HearFriend("I shall be Rook.");
    OpenChat();
    FromLobby::UserDataUpdate renamed;
    renamed.OldUsername = "Annika.7";
    renamed.User = {.Username = "Rook.7", .IsFriend = true};
    Receive(renamed);
    player.WaitForText("Rook.7");
    EXPECT_TRUE(player.Reads("I shall be Rook."));
    // The old name must be gone from the lines he had already received as well, not just from the
    // list of friends.
    EXPECT_FALSE(player.Reads("Annika"));
}

TEST_F(Chat, WhatIsHalfTypedStaysInItsConversation) {
    FromLobby::UserDataUpdate bob;
    bob.User = {.Username = "Bobby.8", .IsFriend = true};
    Receive(bob);
    OpenChat();
    player.Tap("MessageField");
    // There is no line break, so nothing is sent. Tapping the friend whose conversation is open
    // must not clear the draft, and so the two parts join.
    player.Type("Between ");
    player.TapText("Annika.7");
    player.Tap("MessageField");
    player.Type("us");
    player.Tap("ChatOverlay/CloseButton");
    // A newer line from somebody else and a new name for Annika come while the chat is closed.
    // Neither may lead him elsewhere or lose the draft.
    Hear(ChatMessageType::Private, Data().FullUsername(), "Hello!", "Bobby.8");
    FromLobby::UserDataUpdate renamed;
    renamed.OldUsername = "Annika.7";
    renamed.User = {.Username = "Rook.7", .IsFriend = true};
    Receive(renamed);

    OpenChat();
    EXPECT_EQ(player.TextOf("MessageField"), "Between us") << "it opens where he was writing";
    player.TapText("Bobby.8");
    EXPECT_EQ(player.TextOf("MessageField"), "Write a message");
    FromLobby::GroupStatus group;
    group.GroupId.Bytes = {1};
    Receive(group);
    player.Tap("ChatFilter/GroupButton");
    EXPECT_EQ(player.TextOf("MessageField"), "Write a message");
}

TEST_F(Chat, AnAbsentFriendHasRoomForSoManyLines) {
    OpenChat();
    player.TapText("Annika.7");
    player.Tap("MessageField");
    // One line more than the 20 that are allowed. The last one is refused with a message and must
    // not be added to the conversation.
    for (int i = 0; i < 21; ++i) {
        player.Type("Are you there?\n");
        player.Wait(1.1f);
    }
    player.WaitForText("This player is offline and cannot receive any more messages.");
    EXPECT_EQ(Data().ChatMessages.size(), 20);
    player.Tap("OfflineMessageLimit/CloseOfflineMessageLimitReached");
    EXPECT_FALSE(player.Sees("OfflineMessageLimit"));
}

}  // namespace
}  // namespace Vornholt::UI
