#pragma once

#include <array>
#include <memory>
#include <span>
#include <string_view>
#include <vector>

#include "engine/animation/animation_set.h"
#include "engine/animation/clip_player.h"
#include "engine/core/component.h"

namespace Engine {

class AnimationPose;

/// Whatever plays clips on its object and what is below it. It moves on once per frame, after all `OnFrame`.
class ClipComponent : public Component {
public:
    ClipComponent();
    ~ClipComponent() override;

    /// Off for the models of a server: the clips advance and raise events, but move no children.
    bool PosesModel = true;

    void OnEnable() override;
    void OnDisable() override;

    static void Fields(auto&& f) { f(Member<&ClipComponent::PosesModel>); }

    /// All running ones; the loop calls it.
    static void AdvanceAll(float seconds);

protected:
    /// After its object was inactive: from the beginning.
    virtual void Begin() = 0;
    virtual void Advance(float seconds) = 0;
    /// Puts the model as the clips have it at this moment.
    void Pose(std::span<const ClipPlayer> players);

private:
    std::unique_ptr<AnimationPose> pose_;  // once there is a clip that moves something
    bool fresh_ = true;                    // its object was inactive until now
};

/// Plays the states of a set. Names that the set does not know are ignored.
///
/// A trigger acts at the animator's next advance: a state read in the same frame is still the old one. An animator in
/// an inactive object stands still; on activation it begins in its entry state.
class Animator final : public ClipComponent {
public:
    Ref<AnimationSet> Set() const { return set_; }
    /// Begins in the new set's entry state, with its parameters.
    void SetSet(Ref<AnimationSet> set);

    void SetFloat(std::string_view name, float value) { SetParameter(name, value, false); }
    void SetInt(std::string_view name, int value) { SetParameter(name, static_cast<float>(value), false); }
    void SetBool(std::string_view name, bool value) { SetParameter(name, value, false); }
    /// Stays set until a change of state uses it up.
    void SetTrigger(std::string_view name) { SetParameter(name, 1, true); }
    void ResetTrigger(std::string_view name) { SetParameter(name, 0, true); }
    /// 0 for unknown names; bools and triggers are 1 or 0.
    float GetFloat(std::string_view name) const;

    /// At once, from a share of the clip on: 1 is its last moment.
    void Play(std::string_view state, int layer = 0, float normalizedTime = 0);

    /// None without a set.
    const AnimationState* CurrentState(int layer = 0) const;
    bool IsInState(std::string_view name, int layer = 0) const;
    /// The clip of the current state; none when that has no length.
    const Clip* PlayingClip(int layer = 0) const;

    /// Neither moves on nor poses the model, as when switched off.
    bool PlaybackMode = false;

    static void Fields(auto&& f) {
        f(Extends<Animator, ClipComponent>);
        f(Member<&Animator::set_>);
    }

private:
    struct Parameter {
        float Value = 0;
        bool IsTrigger = false;
    };

    void Begin() override;
    void Advance(float seconds) override;

    void SetParameter(std::string_view name, float value, bool isTrigger);
    void LearnParameters();
    void AdvanceLayer(int layer, float seconds);
    /// Uses up the trigger that leads there; null to stay.
    const AnimationState* NextState(int layer);
    bool Holds(const AnimationTransition& transition) const;
    void UseTrigger(int number);

    Ref<AnimationSet> set_;
    std::vector<Parameter> parameters_;
    std::array<ClipPlayer, AnimationSet::MaxLayers> layers_;
    bool resting_ = false;  // nothing happens until a parameter changes
};

/// Plays a single clip, without states.
class SimpleAnimation final : public ClipComponent {
public:
    Ref<Engine::Clip> Clip;
    bool PlayOnWake = true;

    /// From where it stands; from the beginning when it has ended.
    void Play();
    void Rewind();
    void Stop() { playing_ = false; }
    bool IsPlaying() const { return playing_; }

    static void Fields(auto&& f) {
        f(Extends<SimpleAnimation, ClipComponent>);
        f(Member<&SimpleAnimation::Clip>);
        f(Member<&SimpleAnimation::PlayOnWake>);
    }

private:
    void Begin() override;
    void Advance(float seconds) override;

    ClipPlayer player_;
    bool playing_ = false;
};

}  // namespace Engine
