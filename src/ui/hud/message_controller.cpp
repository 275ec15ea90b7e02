#include "ui/hud/message_controller.h"

#include "client/context/audio_controller.h"
#include "client/context/client_context.h"
#include "engine/audio/audio_clip.h"
#include "engine/core/field_table.h"
#include "game/core/records/sound_effect_specification.h"
#include "nls/nls_adapter.h"
#include "nls/nls_string_resource.h"
#include "protocol/match/server_to_client/announcements.h"
#include "ui/hud/game_time_display.h"
#include "ui/hud/hud_context.h"
#include "ui/hud/message_handlers.h"
#include "ui/widgets/scene_singleton.h"

namespace Vornholt::UI {

namespace {

static_assert(Engine::Registered<MessageController>);

void Play(const MessageController::Sound* sound) {
    auto* audio = Game::Client::AudioController::Current();
    if (!sound || !audio) return;
    if (sound->AudioSourceId == Game::Core::AudioSourceId::Announcer) {
        audio->PlayAnnouncerSound(sound->SoundFile);
    } else {
        audio->PlaySoundEffect(sound->SoundFile);
    }
}

}  // namespace

MessageController& MessageController::Current() {
    return RequireSceneSingleton(FindSceneSingleton<MessageController>("MessageController"),
                                 "No MessageController found");
}

void MessageController::ShowMessage(std::string content, MessageType messageType, const Sound* sound) {
    if (messageType != MessageType::System) return;
    Play(sound);
    const float duration = ClientContext::Current().ClientConfigurationMatch->MessageSettings.SystemMessageDuration;
    ShowMessage(Message{std::move(content), messageType, duration, GameTimeDisplay::GetGameTime()});
}

void MessageController::ShowMessage(const Message& message) {
    if (message.Type == MessageType::System) SystemMessageHandler->ShowMessage(message);
}

void MessageController::ShowMessage(FromServer::SystemMessage message) {
    if (message == FromServer::SystemMessage::None || !Engine::IsDeclared(message)) return;
    std::string text = NLS::Localize(Engine::Format("SystemMessage{0}.Static", message));
    if (message == FromServer::SystemMessage::TokensWarning) {
        text = Engine::FormatLocal(text, NLS::Localize(RequirePlayerTank().Specification().TokenName));
    }
    ShowMessage(std::move(text), MessageType::System, Configuration().SoundEffects.StandardSystemMessage.Get());
}

void MessageController::ShowStatusMessage(const StatusMessage& message, const Sound* sound) {
    Play(sound);
    if (StatusMessageHandler) StatusMessageHandler->ShowMessage(message);
}

void MessageController::ShowAuxiliaryMessage(const AuxiliaryMessage& message, const Sound* sound) {
    Play(sound);
    if (AuxiliaryMessageHandler) AuxiliaryMessageHandler->ShowMessage(message);
}

}  // namespace Vornholt::UI
