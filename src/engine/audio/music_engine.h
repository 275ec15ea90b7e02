#pragma once

#include "engine/audio/audio_source.h"

namespace Engine {

/// Music that follows the heat of a match: a calm and a tense loop, mixed by an intensity from 0 to 1. The intensity
/// falls slowly unless it is held.
class MusicEngine final : public Component {
public:
    /// The oldest one that is switched on; one without sound when there is no music.
    static MusicEngine& Current();

    Ref<AudioSource> Calm, Tense;  // play from the start on, in step with each other
    float Volume = 1;

    void HoldIntensity(bool hold) { holds_ = hold; }
    float Intensity() const { return intensity_; }
    void AddIntensity(float amount);
    /// At once, and until its object is switched on again.
    void Stop();

    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;

    static void Fields(auto&& f) {
        f(Member<&MusicEngine::Calm>);
        f(Member<&MusicEngine::Tense>);
        f(Member<&MusicEngine::Volume>);
    }

private:
    float intensity_ = 0, heard_ = 0;
    bool holds_ = false;
};

}  // namespace Engine
