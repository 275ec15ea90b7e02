#include "client/context/audio_controller.h"
#include "client/context/client_context.h"
#include "engine/core/field_table.h"
#include "engine/core/time.h"
#include "engine/input/input.h"
#include "game/core/records/sound_effect_specification.h"
#include "protocol/match/client_to_server/match_service_messages.h"
#include "protocol/match/server_to_client/announcements.h"
#include "ui/hud/hud_context.h"

namespace Vornholt::UI {

namespace {

/// Tells the server that the player is there also while he gives no orders, as when he reads the shop. Who is not there
/// gets the server's warning, and finds after the match why it has ended.
class Presence final : public Component {
public:
    Ref<SceneObject> Warning;  // until he touches something
    Ref<SceneObject> Reason;   // in the summary

    void OnStart() override {
        MatchClient().OnMessage<FromServer::ShowSystemMessage>().Add(this, &Presence::OnSystemMessage);
        MatchClient().OnConnectionLost.Add(this, &Presence::OnConnectionLost);
        MatchClient().OnMatchOver.Add(this, &Presence::OnMatchOver);
    }

    void OnFrame() override {
        secondsUnused_ += Engine::Time::FrameTime();
        secondsUnreported_ += Engine::Time::FrameTime();
        if (Engine::Input::IsUsed()) {
            Warning->SetActive(false);
            secondsUnused_ = 0;
            isNews_ = true;
        }
        if (ClientContext::Current().Phase != Common::ServerMapState::InMatch) {
            secondsUnused_ = 0;  // nobody is asked to do anything yet
        } else if (isNews_ && secondsUnreported_ >= secondsBetweenReports) {
            isNews_ = false;
            secondsUnreported_ = 0;
            SendToServer(ToServer::Ping());
        }
    }

    static void Fields(auto&& f) {
        f(Member<&Presence::Warning>);
        f(Member<&Presence::Reason>);
    }

private:
    static constexpr float secondsBetweenReports = 5;
    /// The server waits longer than that before it ends a match in which nobody is left.
    static constexpr float secondsOfAbsence = 30;

    void OnSystemMessage(const FromServer::ShowSystemMessage& notice) {
        if (notice.Message != FromServer::SystemMessage::AfkWarning) return;
        Warning->SetActive(true);
        const auto& sound = Configuration().SoundEffects.StandardSystemMessage;
        auto* audio = Game::Client::AudioController::Current();
        if (sound && audio) audio->PlaySoundEffect(sound->SoundFile);
    }

    /// The player reads that his connection is lost, and the warning would lie in front of that.
    void OnConnectionLost() { Warning->SetActive(false); }

    void OnMatchOver(Common::Team winner) {
        Warning->SetActive(false);
        Reason->SetActive(!Common::Teams::IsPlayerTeam(winner) && secondsUnused_ > secondsOfAbsence);
    }

    float secondsUnused_ = 0, secondsUnreported_ = 0;
    bool isNews_ = false;  // he has used something since the last report
};

static_assert(Engine::Registered<Presence>);

}  // namespace

}  // namespace Vornholt::UI
