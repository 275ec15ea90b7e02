#pragma once

#include "protocol/match/server_to_client/base_message.h"

// Scripted steps of tutorials, and a voice channel that was never built.
namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient {

/// The receiver's tank starts an interaction script, in place of the one that runs.
struct TutorialEvent : BaseMessage, IInstanceMessage {
    /// Id of a skill specification.
    Text InteractionScriptId;

    TutorialEvent() = default;
    TutorialEvent(int32_t id, Text interactionScriptId)
        : IInstanceMessage{id}, InteractionScriptId(std::move(interactionScriptId)) {}

    static void Fields(auto&& f) {
        f(1, Member<&TutorialEvent::InstanceId>);
        f(2, Member<&TutorialEvent::InteractionScriptId>);
    }
};

/// Wakes the scripts that wait for this request on the receiver's tank.
struct InteractionRequest : BaseMessage, IInstanceMessage {
    Text RequestId;

    InteractionRequest() = default;
    InteractionRequest(int32_t id, Text requestId) : IInstanceMessage{id}, RequestId(std::move(requestId)) {}

    static void Fields(auto&& f) {
        f(1, Member<&InteractionRequest::InstanceId>);
        f(2, Member<&InteractionRequest::RequestId>);
    }
};

/// Nobody sends or handles it.
struct CreateVoiceChatController : BaseMessage {
    int32_t instanceId = 0;
    int32_t ownerId = 0;

    static void Fields(auto&& f) {
        f(1, Member<&CreateVoiceChatController::instanceId>);
        f(2, Member<&CreateVoiceChatController::ownerId>);
    }
};

/// Nobody sends or handles it.
struct VoiceChat : BaseMessage, IInstanceMessage {
    int64_t index = 0;
    int32_t frequency = 0;
    std::optional<Net::Bytes> rawData;

    static void Fields(auto&& f) {
        f(1, Member<&VoiceChat::InstanceId>);
        f(2, Member<&VoiceChat::index>);
        f(3, Member<&VoiceChat::frequency>);
        f(4, Member<&VoiceChat::rawData>);
    }
};

}  // namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient
