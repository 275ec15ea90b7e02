#include "protocol/lobby/chat.h"
#include "client/context/cached_prefs.h"
#include "engine/core/text.h"
#include "engine/render/screen.h"
#include "engine/ui/scroll_view.h"
#include "lobby/connection/lobby_connection.h"
#include "protocol/lobby/social.h"
#include "support/player/lobby_player.h"
#include "ui/lobby/screen_helpers.h"

namespace Vornholt::UI {
namespace {

using LobbyAgentGameClientProtocol::ChatMessageType;

/// Annika.7 is his friend and offline; what she says comes from the test.
struct Chat : testing::Test {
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

    static void Receive(auto message) {
        dynamic_cast<Game::Client::LobbyConnection&>(Lobby()).OnLobbyMessageReceived(
            std::make_shared<decltype(message)>(std::move(message)));
    }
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
    void HearFriend(const std::string& words) { Hear(ChatMessageType::Private, Context().GetFullPlayerName(), words); }
    void OpenChat(std::string_view button = "ChatButton") {
        player.Tap(button);
        player.WaitFor("ChatOverlay");
        player.Wait(0.2f);
    }

    LobbyPlayer player;
    int lines = 0;
};

TEST_F(Chat, ATalkWithAFriend) {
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
    EXPECT_EQ(player.TextOf("MessageField"), "Write a message");
    player.Picture("chat_friend");
    player.Tap("ChatOverlay/CloseButton");
    EXPECT_FALSE(player.Sees("ChatButton/Badge/Dot"));
}

}  // namespace
}  // namespace Vornholt::UI
