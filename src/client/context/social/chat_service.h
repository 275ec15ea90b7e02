#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "client/context/lobby_messages.h"
#include "engine/core/enum.h"
#include "engine/core/event.h"
#include "engine/core/time.h"
#include "game/core/engine_names.h"

namespace Engine {
class Sprite;
}

namespace Vornholt::Game::Client {

class SocialServiceClientContext;

ENUM(ChatMode, int32_t, Private, Group, Global);

struct ChatPanelItemViewModel {
    std::string MessageId;
    Engine::DateTime MessageTimeUTC;
    std::string Sender, Addressee, Message;
};

/// The conversation that a chat panel shows.
struct ChatPanelViewModel {
    Ref<Engine::Sprite> AvatarImage;
    std::string Username;
    /// A friend's name or the id of the group; empty without a conversation.
    std::string Addressee, AddresseeComent;
    /// What is being typed.
    std::string CurrentMessage;
    std::vector<ChatPanelItemViewModel> Messages;

    Engine::Event<ChatPanelViewModel&> ChatPanelViewModelChanged;
    void NotifyViewModelChanged() { ChatPanelViewModelChanged.Raise(*this); }
};

/// Keeps the private and the group chat, counts what is unread, and fills the model of the chat panel. Global lines are
/// only in the data context.
class LobbyMainChatService {
public:
    explicit LobbyMainChatService(SocialServiceClientContext& socialService);

    ChatPanelViewModel ViewModel;
    ChatMode Mode = ChatMode::Private;

    /// With the name of the sender.
    Engine::Event<const std::string&> PendingPrivateMessagesChanged;
    Engine::Event<> PendingGroupMessagesChanged;

    // A line shows when the lobby sends it back.
    void SendGlobalMessage(const std::string& message, const std::string& addressee);
    void SendGroupMessage(const std::string& message, const std::string& addressee);
    void SendPrivateMessage(const std::string& message, const std::string& addressee);

    // What the panel shows. A restored conversation counts as read.
    void ClearChat();
    /// An empty name clears the panel.
    void RestorePrivateChat(const std::string& userName, const std::string& userComment);
    void RestoreGroupChat(const std::string& groupId);

    void AddChatMessage(const FromLobby::ChatMessage& message);
    void HandleUserRename(const std::string& oldUsername, const std::string& username);

    /// Counts senders, not lines.
    int32_t GetNumPendingPrivateChatMessages() const;
    int32_t GetNumPendingPrivateChatMessagesFiltered(std::string_view sender) const;
    int32_t GetNumPendingGroupChatMessages() const { return numPendingGroupChatMessages_; }

    void Reset();

private:
    void OpenConversation(const std::string& addressee, const std::string& comment);
    void ShowChannel(const std::string& channel);

    SocialServiceClientContext& socialService_;
    /// By the other user's name or the id of the group; each in the order of time.
    std::map<std::string, std::vector<ChatPanelItemViewModel>> chatHistory_;
    std::map<std::string, int32_t, std::less<>> pendingPrivateChatMessages_;
    int32_t numPendingGroupChatMessages_ = 0;
    Engine::Subscription groupChanged_;
};

}  // namespace Vornholt::Game::Client
