#include "engine/audio/audio_source.h"

#include <algorithm>
#include <cmath>

#include "engine/core/field_table.h"
#include "engine/core/loop.h"
#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/math/scalar.h"

namespace Engine {

namespace {

static_assert(Registered<AudioListener>);
static_assert(Registered<AudioSource>);

struct Sounds {
    std::vector<const AudioListener*> Listeners;
    std::vector<AudioSource*> Playing;
    std::vector<AudibleWorld::OneShot> OneShots;
    uint32_t Playbacks = 0;
};

Sounds& State() {
    static auto& state = *new Sounds;
    return state;
}

const bool forgetsOneShots = [] {
    Loop::AddStep(Loop::Stage::FrameEnd, [] { State().OneShots.clear(); });
    return true;
}();

}  // namespace

const std::vector<AudioSource*>& AudibleWorld::Playing() {
    std::erase_if(State().Playing, [](const AudioSource* source) { return !source->IsPlaying(); });
    return State().Playing;
}

const std::vector<AudibleWorld::OneShot>& AudibleWorld::OneShots() { return State().OneShots; }

const AudioListener* AudioListener::Current() {
    return State().Listeners.empty() ? nullptr : State().Listeners.front();
}
void AudioListener::OnEnable() { State().Listeners.push_back(this); }
void AudioListener::OnDisable() { std::erase(State().Listeners, this); }

void AudioSource::PlayDelayed(float seconds) {
    Stop();
    if (!Clip || !IsActive()) return;
    playing_ = true;
    startsAt_ = Time::GameTime() + std::max(seconds, 0.f);
    playback_ = ++State().Playbacks;
    State().Playing.push_back(this);
}

void AudioSource::Stop() {
    playing_ = false;
    std::erase(State().Playing, this);
}

float AudioSource::Position() const { return (Time::GameTime() - startsAt_) * Pitch; }

bool AudioSource::IsPlaying() const { return playing_ && Clip && (Loop || Position() < Clip->Length()); }

void AudioSource::OnEnable() {
    if (PlayOnWake) Play();
}

void AudioSource::OnDisable() { Stop(); }

void AudioSource::PlayOneShot(Ref<AudioClip> clip, float volume) const {
    if (!clip || !IsActive()) return;
    const Loudness heard = Hear();
    State().OneShots.push_back({std::move(clip), {heard.Left * volume, heard.Right * volume}, Pitch});
}

AudioSource::Loudness AudioSource::Hear() const {
    const AudioListener* listener = AudioListener::Current();
    if (Mute || !listener) return {};
    float volume = std::clamp(Volume, 0.f, 1.f) * AudioListener::MasterVolume * (Output ? Output->Volume : 1);
    float side = StereoPan;
    if (SpatialBlend > 0) {
        const SceneObject& ear = *listener->Object();
        const Vector3 way = Object()->Position() - ear.Position();
        const float distance = way.Magnitude(), nearest = std::max(MinDistance, 0.01f);
        const float farthest = std::max(MaxDistance, nearest + 0.01f);
        float share = 1;
        switch (RollOff) {
            case AudioRollOff::Logarithmic:
                share = nearest / std::clamp(distance, nearest, farthest);
                break;
            case AudioRollOff::Linear:
                share = 1 - (distance - nearest) / (farthest - nearest);
                break;
            case AudioRollOff::Custom:
                share = CustomRollOff.Evaluate(distance / farthest);
                break;
        }
        volume *= Lerp(1, std::clamp(share, 0.f, 1.f), SpatialBlend);
        // Within the nearest distance it moves over to the other side little by little, as it passes the ear.
        side = Lerp(StereoPan, Dot(way, ear.Right()) / std::max(distance, nearest), SpatialBlend);
    }
    // In the middle both sides have the full volume; beside it one of them falls, and the other never rises above it.
    const float angle = (std::clamp(side, -1.f, 1.f) + 1) * 0.7853982f;
    return {volume * std::min(std::cos(angle) * 1.4142136f, 1.f), volume * std::min(std::sin(angle) * 1.4142136f, 1.f)};
}

}  // namespace Engine
