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
        f(1, Member<&ChatMessage::MessageType>);
        f(2, Member<&ChatMessage::Addressee>);
        f(4, Member<&ChatMessage::Message>);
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
        f(1, Member<&ChatMessage::MessageId>);
        f(2, Member<&ChatMessage::MessageTime>);
        f(3, Member<&ChatMessage::MessageType>);
        f(4, Member<&ChatMessage::Addressee>);
        f(5, Member<&ChatMessage::Sender>);
        f(6, Member<&ChatMessage::Message>);
        f(7, Member<&ChatMessage::IsHistoric>);
    }
};

/// No further private lines can be left for a player who is offline.
struct OfflineMessageLimitReached : EmptyMessage {};

}  // namespace LobbyAgentToGameClient

}  // namespace Vornholt::LobbyAgentGameClientProtocol
