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
    /// Of everything.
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

    // Kept for whoever reads them, but not heard.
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
    /// Seconds since the clip began; negative while it waits.
    float Position() const;
    /// Another number for every start.
    uint32_t Playback() const { return playback_; }

    void OnEnable() override;
    void OnDisable() override;

    static void Fields(auto&& f) {
        using S = AudioSource;
        f("Clip", &S::Clip);
        f("Output", &S::Output);
        f("Volume", &S::Volume);
        f("Pitch", &S::Pitch);
        f("Loop", &S::Loop);
        f("Mute", &S::Mute);
        f("PlayOnWake", &S::PlayOnWake);
        f("StereoPan", &S::StereoPan);
        f("SpatialBlend", &S::SpatialBlend);
        f("RollOff", &S::RollOff);
        f("MinDistance", &S::MinDistance);
        f("MaxDistance", &S::MaxDistance);
        f("CustomRollOff", &S::CustomRollOff);
        f("Priority", &S::Priority);
        f("BypassEffects", &S::BypassEffects);
        f("BypassListenerEffects", &S::BypassListenerEffects);
        f("BypassReverbZones", &S::BypassReverbZones);
        f("DopplerLevel", &S::DopplerLevel);
        f("Spread", &S::Spread);
        f("ReverbZoneMix", &S::ReverbZoneMix);
        f("SpatialBlendCurve", &S::SpatialBlendCurve);
        f("SpreadCurve", &S::SpreadCurve);
        f("ReverbZoneMixCurve", &S::ReverbZoneMixCurve);
    }

private:
    bool playing_ = false;
    float startsAt_ = 0;  // game time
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
    /// Those of this frame.
    static const std::vector<OneShot>& OneShots();
};

}  // namespace Engine
