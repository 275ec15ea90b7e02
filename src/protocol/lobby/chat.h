#pragma once

#include "protocol/lobby/base_message.h"

namespace Vornholt::LobbyAgentGameClientProtocol {

ENUM(ChatMessageType, int32_t, Private, Group, Global);

namespace GameClientToLobbyAgent {

struct ChatMessage : BaseMessage {
    ChatMessageType MessageType{};
    /// A friend's full name, the id of the group, or "Global_" and the language code.
    Text Addressee;
    Text Message;

    static void Fields(auto&& f) {
        f(1, "MessageType", &ChatMessage::MessageType);
        f(2, "Addressee", &ChatMessage::Addressee);
        f(4, "Message", &ChatMessage::Message);
    }
};

}  // namespace GameClientToLobbyAgent

namespace LobbyAgentToGameClient {

struct ChatMessage : BaseMessage {
    Text MessageId;
    Net::DateTimeOffset MessageTime;
    ChatMessageType MessageType{};
    /// A friend's full name, the id of the group, or "Global_" and the language code.
    Text Addressee;
    Text Sender;
    Text Message;
    /// Replayed from the stored history.
    bool IsHistoric = false;

    static void Fields(auto&& f) {
        f(1, "MessageId", &ChatMessage::MessageId);
        f(2, "MessageTime", &ChatMessage::MessageTime);
        f(3, "MessageType", &ChatMessage::MessageType);
        f(4, "Addressee", &ChatMessage::Addressee);
        f(5, "Sender", &ChatMessage::Sender);
        f(6, "Message", &ChatMessage::Message);
        f(7, "IsHistoric", &ChatMessage::IsHistoric);
    }
};

/// No further private lines can be left for a player who is offline.
struct OfflineMessageLimitReached : EmptyMessage {};

}  // namespace LobbyAgentToGameClient

}  // namespace Vornholt::LobbyAgentGameClientProtocol
