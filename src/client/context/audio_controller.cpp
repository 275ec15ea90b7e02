#include "client/context/audio_controller.h"

#include "client/context/cached_prefs.h"
#include "client/context/client_configuration.h"
#include "engine/audio/audio_source.h"
#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/render/quality.h"

namespace Vornholt::Game::Client {

using Sound = CachedPrefs::Sound;

namespace {
static_assert(Engine::Registered<AudioController>);

AudioController* AudibleController() { return Sound::Mute() ? nullptr : AudioController::Current(); }
}  // namespace

AudioController* AudioController::Current() {
    static Ref<AudioController> current;
    if (!current) current = SceneObject::FindComponent<AudioController>();
    return current.Get();
}

void AudioController::Play(const Source& source) {
    if (!source) return;
    source->Volume = Sound::UIVolume();
    source->Play();
}

void AudioController::PlaySoundEffect(const Ref<Engine::AudioClip>& clip, Engine::AudioSource* source, float delay) {
    if (!source) source = DefaultSource.Get();
    if (!source || Sound::Mute()) return;
    source->Clip = clip;
    source->Volume = Sound::SfxVolume();
    source->PlayDelayed(delay);
}

void AudioController::PlayAnnouncerSound(const Ref<Engine::AudioClip>& clip) {
    if (!AnnouncerSource || AnnouncerSource->IsPlaying()) return;
    AnnouncerSource->Clip = clip;
    Play(AnnouncerSource);
}

void AudioController::PlayShowPopupNotificationSound() {
    if (ShowPopupNotificationSource && !ShowPopupNotificationSource->IsPlaying()) Play(ShowPopupNotificationSource);
}

void PlayClickSound() {
    if (AudioController* audio = AudibleController()) audio->PlayDefaultClickSound();
}

void PlayLongTouchSound() {
    if (AudioController* audio = AudibleController()) audio->PlayLongTouchSound();
}

bool EnableMusic() {
    return Configuration().EnableMusic &&
           Engine::Quality::Level() != static_cast<int>(Core::CommonStatics::ClientFastest);
}

}  // namespace Vornholt::Game::Client
