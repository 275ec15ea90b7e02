#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "engine/animation/animation_set.h"
#include "engine/core/component.h"

namespace Engine {

class AnimationPose;

/// Plays the states of a set on its object and what is below it. Names that the set does not know are ignored.
///
/// A trigger acts at the animator's next advance, after all `OnFrame`: a state read in the same frame is still the old
/// one. An animator in an inactive object stands still; on activation it begins in its entry state.
class Animator final : public Component {
public:
    Animator();
    ~Animator() override;

    Ref<AnimationSet> Set() const { return set_; }
    /// Begins in the new set's entry state, with its parameters.
    void SetSet(Ref<AnimationSet> set);

    void SetFloat(std::string_view name, float value);
    void SetInt(std::string_view name, int value) { SetFloat(name, static_cast<float>(value)); }
    void SetBool(std::string_view name, bool value) { SetFloat(name, value); }
    void SetTrigger(std::string_view name) { SetFloat(name, 1); }
    void ResetTrigger(std::string_view name) { SetFloat(name, 0); }
    /// 0 for unknown names.
    float GetFloat(std::string_view name) const;

    /// At once, from a share of the clip on: 1 is its last moment.
    void Play(std::string_view state, int layer = 0, float normalizedTime = 0);

    /// None without a set.
    const AnimationState* CurrentState(int layer = 0) const;
    bool IsInState(std::string_view name, int layer = 0) const;
    /// The clips of a layer that have a length; the first is the state's own.
    std::vector<const Clip*> PlayingClips(int layer = 0) const;

    /// Keeps the clips from moving on and from posing the model, as switching the component off does.
    bool PlaybackMode = false;
    /// Off for the models of a server: its animators advance and raise events, but move no children.
    bool PosesModel = true;

    void OnWake() override;
    void OnEnable() override;
    void OnDisable() override;

    static void Fields(auto&& f) {
        f("Set", &Animator::set_);
        f("PosesModel", &Animator::PosesModel);
    }

private:
    friend struct AnimatorAccess;

    struct Layer {
        const AnimationState* State = nullptr;
        float Time = 0;  // seconds into the clip
        bool Done = false;
    };

    void Begin();
    void Advance(float seconds);
    bool AdvanceLayer(size_t layer, float seconds);
    const AnimationState* NextState(size_t layer);
    void Enter(size_t layer, const AnimationState* state, float time);

    Ref<AnimationSet> set_;
    std::vector<float> values_;
    std::vector<Layer> layers_;
    std::unique_ptr<AnimationPose> pose_;
    bool fresh_ = true;  // its object was inactive
};

/// Plays a single clip, without states.
class SimpleAnimation final : public Component {
public:
    SimpleAnimation();
    ~SimpleAnimation() override;

    Ref<Engine::Clip> Clip;
    bool PlayOnWake = true;

    void Play();
    /// To the beginning; goes on playing if it did.
    void Rewind() { time_ = 0; }
    void Stop() { playing_ = false; }
    bool IsPlaying() const { return playing_; }

    void OnEnable() override;
    void OnDisable() override;

    static void Fields(auto&& f) {
        f("Clip", &SimpleAnimation::Clip);
        f("PlayOnWake", &SimpleAnimation::PlayOnWake);
    }

private:
    friend struct AnimatorAccess;
    void Advance(float seconds);

    float time_ = 0;
    bool playing_ = false;
    std::unique_ptr<AnimationPose> pose_;
};

}  // namespace Engine
