#pragma once

#include "engine/core/component.h"
#include "engine/core/fields.h"
#include "game/core/engine_names.h"

namespace Engine {
class AudioClip;
class AudioSource;
}  // namespace Engine

namespace Vornholt::Game::Client {

/// Plays the sounds of a scene's interface, each on a source of its own at the player's interface volume. A sound whose
/// source is not set up is silent. The template "Audio/AudioController" has them all.
class AudioController final : public Component {
public:
    using Source = Ref<Engine::AudioSource>;

    /// None when the scene has none.
    static AudioController* Current();

    Source DefaultSource, AnnouncerSource, DefaultClickSource, ConfirmButtonClickSource, AbortButtonClickSource,
        ClaimRewardClickSource, InputErrorClickSource, BackCloseClickSource, TabHeaderClickSource, TabFilterClickSource,
        LevelUpSource, MenuOpenSource, NotificationLobbySource, NotificationMatchSource, ShowPopupNotificationSource,
        StartMatchMakingNotificationSource, SwipeSoundSource, CapturedLocationSource, LongTouchSource,
        ControlPointCompleteSource, UpgradeResearchSource, PingMapSource, MatchVictorySource, MatchDefeatSource;

    /// At the volume of sound effects, on the default source when none is given; nothing while the sound is muted.
    void PlaySoundEffect(const Ref<Engine::AudioClip>& clip, Engine::AudioSource* source = nullptr, float delay = 0);
    /// The announcer does not interrupt himself: what comes meanwhile is dropped.
    void PlayAnnouncerSound(const Ref<Engine::AudioClip>& clip);
    /// Is not begun again while it plays.
    void PlayShowPopupNotificationSound();

    void PlayDefaultClickSound() { Play(DefaultClickSource); }
    void PlayConfirmButtonClickSound() { Play(ConfirmButtonClickSource); }
    void PlayAbortButtonClickSound() { Play(AbortButtonClickSource); }
    void PlayClaimRewardClickSound() { Play(ClaimRewardClickSource); }
    void PlayInputErrorSound() { Play(InputErrorClickSource); }
    void PlayBackCloseButtonClickSound() { Play(BackCloseClickSource); }
    void PlayTabHeaderClickSound() { Play(TabHeaderClickSource); }
    void PlayTabFilterClickSound() { Play(TabFilterClickSource); }
    void PlayLevelUpSound() { Play(LevelUpSource); }
    void PlayMenuOpenSound() { Play(MenuOpenSource); }
    void PlayNotificationLobbySound() { Play(NotificationLobbySource); }
    void PlayNotificationMatchSound() { Play(NotificationMatchSource); }
    void PlayStartMatchMakingNotificationSound() { Play(StartMatchMakingNotificationSource); }
    void PlaySwipeSound() { Play(SwipeSoundSource); }
    void PlayCapturedLocationSound() { Play(CapturedLocationSource); }
    void PlayLongTouchSound() { Play(LongTouchSource); }
    void PlayControlPointCompleteSound() { Play(ControlPointCompleteSource); }
    void PlayUpgradeResearchSound() { Play(UpgradeResearchSource); }
    void PlayPingMapSound() { Play(PingMapSource); }
    void PlayMatchVictorySound() { Play(MatchVictorySource); }
    void PlayMatchDefeatSound() { Play(MatchDefeatSource); }

    static void Fields(auto&& f) {
        f(Member<&AudioController::DefaultSource>);
        f(Member<&AudioController::AnnouncerSource>);
        f(Member<&AudioController::DefaultClickSource>);
        f(Member<&AudioController::ConfirmButtonClickSource>);
        f(Member<&AudioController::AbortButtonClickSource>);
        f(Member<&AudioController::ClaimRewardClickSource>);
        f(Member<&AudioController::InputErrorClickSource>);
        f(Member<&AudioController::BackCloseClickSource>);
        f(Member<&AudioController::TabHeaderClickSource>);
        f(Member<&AudioController::TabFilterClickSource>);
        f(Member<&AudioController::LevelUpSource>);
        f(Member<&AudioController::MenuOpenSource>);
        f(Member<&AudioController::NotificationLobbySource>);
        f(Member<&AudioController::NotificationMatchSource>);
        f(Member<&AudioController::ShowPopupNotificationSource>);
        f(Member<&AudioController::StartMatchMakingNotificationSource>);
        f(Member<&AudioController::SwipeSoundSource>);
        f(Member<&AudioController::CapturedLocationSource>);
        f(Member<&AudioController::LongTouchSource>);
        f(Member<&AudioController::ControlPointCompleteSource>);
        f(Member<&AudioController::UpgradeResearchSource>);
        f(Member<&AudioController::PingMapSource>);
        f(Member<&AudioController::MatchVictorySource>);
        f(Member<&AudioController::MatchDefeatSource>);
    }

private:
    static void Play(const Source& source);
};

// Silent when muted, and in a scene without audio controller.
void PlayClickSound();
void PlayLongTouchSound();

/// Never at the lowest quality level.
bool EnableMusic();

}  // namespace Vornholt::Game::Client

namespace Vornholt::UI {
using Game::Client::PlayClickSound;
using Game::Client::PlayLongTouchSound;
}  // namespace Vornholt::UI
