#pragma once

#include "engine/core/component.h"
#include "ui/hud/hud_names.h"
#include "ui/hud/messages.h"

namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient {
enum class SystemMessage : int32_t;
}

namespace Vornholt::UI {

class AuxiliaryMessageHandler;
class MessageHandler;
class StatusMessageHandler;

/// Plays the sound of a message and hands it to the part of the HUD that shows it; on the object "MessageController".
class MessageController final : public Component {
public:
    using Sound = Game::Core::SoundEffectSpecification;

    Ref<UI::StatusMessageHandler> StatusMessageHandler;
    Ref<MessageHandler> SystemMessageHandler;
    Ref<UI::AuxiliaryMessageHandler> AuxiliaryMessageHandler;

    static MessageController& Current();

    // Shows a line of text if its type is `System`.
    void ShowMessage(std::string content, MessageType messageType = MessageType::System, const Sound* sound = nullptr);
    void ShowMessage(const Message& message);
    void ShowMessage(FromServer::SystemMessage message);
    void ShowStatusMessage(const StatusMessage& message, const Sound* sound);
    void ShowAuxiliaryMessage(const AuxiliaryMessage& message, const Sound* sound);

    static void Fields(auto&& f) {
        f(Member<&MessageController::StatusMessageHandler>);
        f(Member<&MessageController::SystemMessageHandler>);
        f(Member<&MessageController::AuxiliaryMessageHandler>);
    }
};

}  // namespace Vornholt::UI
