#include "client/context/audio_controller.h"

#include "client/context/cached_prefs.h"
#include "engine/audio/audio_source.h"
#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"

namespace Vornholt::Game::Client {

using Sound = CachedPrefs::Sound;

namespace {
static_assert(Engine::Registered<AudioController>);
}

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

}  // namespace Vornholt::Game::Client
