/*
 * Gives the audio sources of effects their settings and keeps their loudness in step with the
 * player's volume for effects. SFXSoundEffect fills the source of its object once, at its start,
 * from a shared AudioSourceSettings or from another AudioSource. It remembers the volume found
 * there and scales it by the viewer's volume, at once and again whenever the sound settings
 * change. Without a viewer it destroys itself on waking, and its later steps rely on that. The
 * components for pitch and for listeners work independently of it.
 */
#include "engine/audio/audio_source.h"
#include "engine/core/field_table.h"
#include "engine/core/random.h"
#include "engine/core/scene_object.h"
#include "game/core/pool/world_object_pool_manager.h"
#include "game/core/visuals/viewer.h"

// The sounds of effects.
namespace Vornholt::Game::Core {

using Engine::AudioSource;

namespace {

struct SoundSettings3D {
    float doppelLevel = 1;
    int32_t spread = 0;
    Engine::AudioRollOff VolumeRollOff = Engine::AudioRollOff::Logarithmic;
    float minDistance = 1, maxDistance = 500;
    // A curve counts only when its flag is set.
    bool useCustomRollOffCurve = false, useReverbZoneMixCurve = false, useSpatialBlendCurve = false,
         useSpreadCurve = false;
    Curve customRollOffCurve, reverbZoneMixCurve, spatialBlendCurve, spreadCurve;

    static void Fields(auto&& f) {
        f(Member<&SoundSettings3D::doppelLevel>);
        f(Member<&SoundSettings3D::spread>);
        f(Member<&SoundSettings3D::VolumeRollOff>);
        f(Member<&SoundSettings3D::minDistance>);
        f(Member<&SoundSettings3D::maxDistance>);
        f(Member<&SoundSettings3D::useCustomRollOffCurve>);
        f(Member<&SoundSettings3D::customRollOffCurve>);
        f(Member<&SoundSettings3D::useReverbZoneMixCurve>);
        f(Member<&SoundSettings3D::reverbZoneMixCurve>);
        f(Member<&SoundSettings3D::useSpatialBlendCurve>);
        f(Member<&SoundSettings3D::spatialBlendCurve>);
        f(Member<&SoundSettings3D::useSpreadCurve>);
        f(Member<&SoundSettings3D::spreadCurve>);
    }
};

/// Settings that the sources of many effects share.
class AudioSourceSettings final : public Component {
public:
    Ref<Engine::AudioMixerGroup> output;
    bool mute = false, BypassEffects = false, BypassListenerEffects = false, BypassReverbZones = false;
    bool PlayOnWake = true, Loop = false;
    int32_t priority = 128;
    float volume = 1, pitch = 1, stereoPan = 0, spatialBlend = 1, reverbZoneMix = 1;
    // The type is qualified because the member has the same name, which from here on hides the
    // type inside this class.
    Core::SoundSettings3D SoundSettings3D;

    // Overwrites the source's settings but leaves its clip alone. CopySettings covers the same
    // settings for the other kind of template, so a new one has to be added in both places.
    void ApplyTo(AudioSource& source) const {
        source.Output = output;
        source.Mute = mute;
        source.BypassEffects = BypassEffects;
        source.BypassListenerEffects = BypassListenerEffects;
        source.BypassReverbZones = BypassReverbZones;
        source.PlayOnWake = PlayOnWake;
        source.Loop = Loop;
        source.Priority = priority;
        source.Volume = volume;
        source.Pitch = pitch;
        source.StereoPan = stereoPan;
        source.SpatialBlend = spatialBlend;
        source.ReverbZoneMix = reverbZoneMix;

        const auto& space = SoundSettings3D;
        source.DopplerLevel = space.doppelLevel;
        source.Spread = static_cast<float>(space.spread);
        source.RollOff = space.VolumeRollOff;
        source.MinDistance = space.minDistance;
        source.MaxDistance = space.maxDistance;
        // Without its flag a curve is skipped and the source keeps the one it has. The flag for
        // the custom roll-off does not choose the roll-off mode; that comes from VolumeRollOff
        // above.
        if (space.useCustomRollOffCurve) source.CustomRollOff = space.customRollOffCurve;
        if (space.useReverbZoneMixCurve) source.ReverbZoneMixCurve = space.reverbZoneMixCurve;
        if (space.useSpatialBlendCurve) source.SpatialBlendCurve = space.spatialBlendCurve;
        if (space.useSpreadCurve) source.SpreadCurve = space.spreadCurve;
    }

    static void Fields(auto&& f) {
        f(Member<&AudioSourceSettings::output>);
        f(Member<&AudioSourceSettings::mute>);
        f(Member<&AudioSourceSettings::BypassEffects>);
        f(Member<&AudioSourceSettings::BypassListenerEffects>);
        f(Member<&AudioSourceSettings::BypassReverbZones>);
        f(Member<&AudioSourceSettings::PlayOnWake>);
        f(Member<&AudioSourceSettings::Loop>);
        f(Member<&AudioSourceSettings::priority>);
        f(Member<&AudioSourceSettings::volume>);
        f(Member<&AudioSourceSettings::pitch>);
        f(Member<&AudioSourceSettings::stereoPan>);
        f(Member<&AudioSourceSettings::spatialBlend>);
        f(Member<&AudioSourceSettings::reverbZoneMix>);
        f(Member<&AudioSourceSettings::SoundSettings3D>);
    }
};

/// All but the clip.
void CopySettings(const AudioSource& from, AudioSource& to) {
    // Each argument is a pointer to a member of AudioSource, and the fold over the comma assigns
    // them one after another, whatever their types.
    const auto copy = [&](auto... setting) { ((to.*setting = from.*setting), ...); };
    using S = AudioSource;
    // An AudioSource carries no flags for its curves, so all four are copied here, unlike in
    // ApplyTo.
    copy(&S::Output, &S::Mute, &S::BypassEffects, &S::BypassListenerEffects, &S::BypassReverbZones, &S::PlayOnWake,
         &S::Loop, &S::Priority, &S::Volume, &S::Pitch, &S::StereoPan, &S::SpatialBlend, &S::ReverbZoneMix,
         &S::DopplerLevel, &S::Spread, &S::RollOff, &S::MinDistance, &S::MaxDistance, &S::CustomRollOff,
         &S::ReverbZoneMixCurve, &S::SpatialBlendCurve, &S::SpreadCurve);
}

/// Sets up the audio source of its object from one of two kinds of template, and keeps it at the player's volume for
/// sound effects.
class SFXSoundEffect final : public Component, public ISoundEffect {
public:
    Ref<AudioSourceSettings> audioSourceSettingsObjectTemplate;
    Ref<AudioSource> audioSourceObjectTemplate;
    bool loop = false;  // whatever the template says

    // Where nobody watches, the component goes before it starts. OnStart and UpdateVolume
    // therefore use Viewer::Current without a check.
    void OnWake() override {
        if (!Viewer::Current) Engine::Destroy(this);
    }

    // Throws if the object has no source or if neither template is set. The message begins with
    // the name of the root object, by which the faulty effect can be found.
    void OnStart() override {
        source_ = Object()->GetComponent<AudioSource>();
        const std::string& root = Object()->Root()->Name();
        if (!source_) throw std::logic_error(root + ": No AudioSource component found!");
        // The settings component wins when both templates are set.
        if (audioSourceSettingsObjectTemplate) {
            audioSourceSettingsObjectTemplate->ApplyTo(*source_);
        } else if (audioSourceObjectTemplate) {
            CopySettings(*audioSourceObjectTemplate, *source_);
        } else {
            throw std::logic_error(root + ": AudioSourceSettingsObjectTemplate is missing!");
        }
        // Has to follow the template, which overwrites Loop. With `loop` true the sound repeats
        // even if the template says no; with false the template decides.
        source_->Loop = source_->Loop || loop;
        // Read before the player's volume is applied, so that it stays the unscaled base for later
        // changes.
        templateVolume_ = source_->Volume;
        UpdateVolume();
        Viewer::Current->SoundSettingsChanged().Add(this, &SFXSoundEffect::UpdateVolume);
    }

    static void Fields(auto&& f) {
        f(Member<&SFXSoundEffect::audioSourceSettingsObjectTemplate>);
        f(Member<&SFXSoundEffect::audioSourceObjectTemplate>);
        f(Member<&SFXSoundEffect::loop>);
    }

private:
    // Scales from the remembered volume, not from the current one, so that repeated changes do not
    // pile up. With a template volume of 0.5, a player's volume of 0.8 gives 0.4, and a later 0.5
    // gives 0.25 rather than 0.2.
    void UpdateVolume() {
        if (source_) source_->Volume = templateVolume_ * Viewer::Current->SfxVolume();
    }

    Ref<AudioSource> source_;
    float templateVolume_ = 1;
};

/// Gives a pooled effect one of three pitches at each further use.
class SFXRandomPitch final : public Component {
public:
    float pitch_variance = 0.15f;

    // Chooses the pitch when a use ends, so it is ready for the next one, and the first use keeps
    // the pitch the source was set up with. The random whole number is -1, 0 or 1, which with a
    // variance of 0.15 gives 0.85, 1 or 1.15. The result is centred on 1, not on the pitch of a
    // template.
    void OnDisable() override {
        auto* source = Object()->GetComponent<AudioSource>();
        if (source) source->Pitch = 1 + pitch_variance * static_cast<float>(Engine::Random::Effects().Range(-1, 2));
    }

    static void Fields(auto&& f) { f(Member<&SFXRandomPitch::pitch_variance>); }
};

/// For a scene that is loaded beside others: leaves only the listener of its own object.
class DisableAllOtherListeners final : public Component {
public:
    // Compares objects rather than listeners, so this component needs no reference to the one that
    // stays. It looks once; a listener that is added later is not switched off.
    void OnStart() override {
        for (auto* listener : SceneObject::FindComponents<Engine::AudioListener>()) {
            if (listener->Object() != Object()) listener->SetEnabled(false);
        }
    }
};

static_assert(Engine::Registered<AudioSourceSettings, SFXSoundEffect, SFXRandomPitch, DisableAllOtherListeners>);

}  // namespace

}  // namespace Vornholt::Game::Core
