#include "client/context/social/chat_service.h"

#include <algorithm>
#include <stdexcept>

#include "client/context/data_context.h"
#include "client/context/i_lobby.h"
#include "client/context/social/social_service.h"
#include "protocol/lobby/chat.h"

namespace Vornholt::Game::Client {

using LobbyAgentGameClientProtocol::ChatMessageType;
using Line = ChatPanelItemViewModel;

namespace {

void Send(ChatMessageType type, const std::string& text, const std::string& addressee) {
    ToLobby::ChatMessage message;
    message.MessageType = type;
    message.Addressee = addressee;
    message.Message = text;
    SendToLobby(std::move(message));
}

/// Behind all lines that are not later. False for a line that the channel has already.
bool Insert(std::vector<Line>& channel, Line line) {
    if (std::ranges::count(channel, line.MessageId, &Line::MessageId) > 0) return false;
    const auto place = std::ranges::upper_bound(channel, line.MessageTimeUTC, {}, &Line::MessageTimeUTC);
    channel.insert(place, std::move(line));
    return true;
}

}  // namespace

LobbyMainChatService::LobbyMainChatService(SocialServiceClientContext& socialService) : socialService_(socialService) {
    groupChanged_ = socialService.OnGroupStatusChanged.Subscribe([this] {
        if (Mode != ChatMode::Group) return;
        socialService_.IsInGroup() ? RestoreGroupChat(socialService_.ActiveGroupId().ToString()) : ClearChat();
    });
}

void LobbyMainChatService::SendGlobalMessage(const std::string& message, const std::string& addressee) {
    Send(ChatMessageType::Global, message, addressee);
}

void LobbyMainChatService::SendGroupMessage(const std::string& message, const std::string& addressee) {
    Send(ChatMessageType::Group, message, addressee);
}

void LobbyMainChatService::SendPrivateMessage(const std::string& message, const std::string& addressee) {
    Send(ChatMessageType::Private, message, addressee);
}

void LobbyMainChatService::ShowChannel(const std::string& channel) {
    const auto found = chatHistory_.find(channel);
    ViewModel.Username = Data().FullUsername();
    ViewModel.Messages = found != chatHistory_.end() ? found->second : std::vector<Line>();
    ViewModel.NotifyViewModelChanged();
}

void LobbyMainChatService::ClearChat() { OpenConversation({}, {}); }

void LobbyMainChatService::OpenConversation(const std::string& addressee, const std::string& comment) {
    ViewModel.Addressee = addressee;
    ViewModel.AddresseeComent = comment;
    ViewModel.CurrentMessage.clear();
    ShowChannel(addressee);
}

void LobbyMainChatService::RestorePrivateChat(const std::string& userName, const std::string& userComment) {
    if (userName.empty()) return ClearChat();
    if (pendingPrivateChatMessages_.erase(userName) > 0) PendingPrivateMessagesChanged.Raise(userName);
    OpenConversation(userName, userComment);
}

void LobbyMainChatService::RestoreGroupChat(const std::string& groupId) {
    numPendingGroupChatMessages_ = 0;
    OpenConversation(groupId, groupId);
}

void LobbyMainChatService::AddChatMessage(const FromLobby::ChatMessage& message) {
    if (!Engine::IsDeclared(message.MessageType)) throw std::logic_error("ChatMessageType unknown.");
    if (message.MessageType == ChatMessageType::Global) return;

    const Line line{message.MessageId.value_or(""), message.MessageTime.Utc, message.Sender.value_or(""),
                    message.Addressee.value_or(""), message.Message.value_or("")};
    const std::string player = Data().FullUsername();
    const bool isPrivate = message.MessageType == ChatMessageType::Private;
    const std::string channel = line.Addressee == player                   ? line.Sender
                                : !isPrivate && socialService_.IsInGroup() ? socialService_.ActiveGroupId().ToString()
                                                                           : line.Addressee;
    if (channel.empty() || !Insert(chatHistory_[channel], line)) return;

    if (isPrivate && Mode == ChatMode::Private && ViewModel.Addressee == channel) {
        ShowChannel(channel);
    } else if (isPrivate) {
        if (line.Sender == player || message.IsHistoric) return;
        ++pendingPrivateChatMessages_[line.Sender];
        PendingPrivateMessagesChanged.Raise(line.Sender);
    } else if (Mode == ChatMode::Group) {
        ViewModel.Addressee = ViewModel.AddresseeComent = channel;
        ShowChannel(channel);
    } else {
        ++numPendingGroupChatMessages_;
        PendingGroupMessagesChanged.Raise();
    }
}

void LobbyMainChatService::HandleUserRename(const std::string& oldUsername, const std::string& username) {
    if (oldUsername.empty() || oldUsername == username) return;
    for (auto& [key, channel] : chatHistory_) {
        for (Line& line : channel) {
            if (line.Sender == oldUsername) line.Sender = username;
            if (line.Addressee == oldUsername) line.Addressee = username;
        }
    }
    // Lines under the new name may have come before the news of it.
    if (auto old = chatHistory_.extract(oldUsername))
        for (Line& line : old.mapped()) Insert(chatHistory_[username], std::move(line));
    if (const auto unread = pendingPrivateChatMessages_.extract(oldUsername))
        pendingPrivateChatMessages_[username] += unread.mapped();

    if (ViewModel.Addressee == oldUsername) ViewModel.Addressee = username;
    ShowChannel(ViewModel.Addressee);
}

int32_t LobbyMainChatService::GetNumPendingPrivateChatMessages() const {
    return static_cast<int32_t>(pendingPrivateChatMessages_.size());
}

int32_t LobbyMainChatService::GetNumPendingPrivateChatMessagesFiltered(std::string_view sender) const {
    const auto found = pendingPrivateChatMessages_.find(sender);
    return found != pendingPrivateChatMessages_.end() ? found->second : 0;
}

void LobbyMainChatService::Reset() {
    chatHistory_.clear();
    pendingPrivateChatMessages_.clear();
    numPendingGroupChatMessages_ = 0;
    ClearChat();
}

}  // namespace Vornholt::Game::Client
