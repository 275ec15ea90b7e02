#pragma once

#include <vector>

#include "engine/audio/audio_clip.h"
#include "engine/core/component.h"
#include "engine/core/enum.h"
#include "engine/math/curve.h"

namespace Engine {

ENUM(AudioRollOff, int32_t, Logarithmic, Linear, Custom);

/// Hears what sounds in the world; the oldest one that is switched on counts.
class AudioListener final : public Component {
public:
    /// The volume of all that is heard, 0 to 1.
    static inline float MasterVolume = 1;

    static const AudioListener* Current();

    void OnEnable() override;
    void OnDisable() override;

    static void Fields(auto&&) {}
};

/// Plays a clip. It keeps its own time, so that a server and a machine without sound know when it ends.
class AudioSource final : public Component {
public:
    Ref<AudioClip> Clip;
    Ref<AudioMixerGroup> Output;
    float Volume = 1, Pitch = 1;
    bool Loop = false, Mute = false, PlayOnWake = true;
    float StereoPan = 0;     // -1 left, 1 right
    float SpatialBlend = 0;  // 0: the same everywhere; 1: from its place in the world
    AudioRollOff RollOff = AudioRollOff::Logarithmic;
    float MinDistance = 1, MaxDistance = 500;
    Curve CustomRollOff;  // over the distance, as a share of the greatest one

    // Stored only: the mixer ignores them.
    int Priority = 128;
    bool BypassEffects = false, BypassListenerEffects = false, BypassReverbZones = false;
    float DopplerLevel = 1, Spread = 0, ReverbZoneMix = 1;
    Curve SpatialBlendCurve, SpreadCurve, ReverbZoneMixCurve;

    /// From the start.
    void Play() { PlayDelayed(0); }
    void PlayDelayed(float seconds);
    void Stop();
    bool IsPlaying() const;
    /// Once, beside whatever the source plays.
    void PlayOneShot(Ref<AudioClip> clip, float volume = 1) const;

    struct Loudness {
        float Left = 0, Right = 0;
    };
    /// How the listener hears it at this moment.
    Loudness Hear() const;
    /// A device may begin the clip: its time has come, and its object has started, which sets volume and output.
    bool HasBegun() const { return hasStarted_ && Position() >= 0; }
    /// Another number for every start.
    uint32_t Playback() const { return playback_; }

    void OnEnable() override;
    void OnDisable() override;
    void OnStart() override { hasStarted_ = true; }

    static void Fields(auto&& f) {
        using S = AudioSource;
        f(Member<&S::Clip>);
        f(Member<&S::Output>);
        f(Member<&S::Volume>);
        f(Member<&S::Pitch>);
        f(Member<&S::Loop>);
        f(Member<&S::Mute>);
        f(Member<&S::PlayOnWake>);
        f(Member<&S::StereoPan>);
        f(Member<&S::SpatialBlend>);
        f(Member<&S::RollOff>);
        f(Member<&S::MinDistance>);
        f(Member<&S::MaxDistance>);
        f(Member<&S::CustomRollOff>);
        f(Member<&S::Priority>);
        f(Member<&S::BypassEffects>);
        f(Member<&S::BypassListenerEffects>);
        f(Member<&S::BypassReverbZones>);
        f(Member<&S::DopplerLevel>);
        f(Member<&S::Spread>);
        f(Member<&S::ReverbZoneMix>);
        f(Member<&S::SpatialBlendCurve>);
        f(Member<&S::SpreadCurve>);
        f(Member<&S::ReverbZoneMixCurve>);
    }

private:
    /// Seconds since the clip began; negative while it waits.
    float Position() const;

    bool playing_ = false, hasStarted_ = false;
    double startsAt_ = 0;  // game time
    uint32_t playback_ = 0;
};

/// What sounds now. A device reads it once in each frame.
struct AudibleWorld {
    struct OneShot {
        Ref<AudioClip> Clip;
        AudioSource::Loudness Loudness;
        float Pitch;
    };
    static const std::vector<AudioSource*>& Playing();
    /// The sounds that were started in this frame with `PlayOneShot`.
    static const std::vector<OneShot>& OneShots();
};

}  // namespace Engine
