/*
 * Plays clips as time passes and poses the model with them. Enabled components stand in a shared
 * list, which the animation stage of the loop advances by the frame time. Animator runs states in
 * parallel layers, changes them by parameters or at a clip's end, and rests when no layer needs
 * more time; SimpleAnimation plays a single clip. Both finish a step by giving their players to
 * Pose.
 */
#include "engine/animation/animator.h"

#include <algorithm>

#include "engine/animation/animation_pose.h"
#include "engine/core/event.h"
#include "engine/core/field_table.h"
#include "engine/core/loop.h"
#include "engine/core/scene_object.h"
#include "engine/core/time.h"

namespace Engine {

namespace {
static_assert(Registered<Animator, SimpleAnimation>);

auto& Running() {
    // Never deleted, so a component that is disabled during program exit can still take itself off
    // the list.
    static auto& running = *new std::vector<ClipComponent*>;
    return running;
}

const bool takesPart = [] {
    Loop::AddStep(Loop::Stage::Animation, [] { ClipComponent::AdvanceAll(Time::FrameTime()); });
    return true;
}();

}  // namespace

ClipComponent::ClipComponent() = default;
ClipComponent::~ClipComponent() = default;

void ClipComponent::OnEnable() {
    Running().push_back(this);
    if (std::exchange(fresh_, false)) Begin();
}

void ClipComponent::OnDisable() {
    std::erase(Running(), this);
    // Switching off the component alone lets it continue later where it stood; deactivating its
    // object makes the next OnEnable begin anew.
    fresh_ = !Object()->IsActive();
}

void ClipComponent::AdvanceAll(float seconds) {
    static std::vector<ClipComponent*> advancing;  // events switch others on and off
    // Works on a copy, since OnEnable and OnDisable change the list meanwhile. Components that
    // join during the pass wait for the next one, and those switched off are skipped by the check
    // below.
    advancing = Running();
    for (ClipComponent* component : advancing) {
        if (component->IsActive()) Guarded([&] { component->Advance(seconds); });
    }
}

void ClipComponent::Pose(std::span<const ClipPlayer> players) {
    const auto moves = [](const ClipPlayer& player) { return player.Clip() && !player.Clip()->Tracks.empty(); };
    // No pose is made until a clip has tracks. Once there is one, it is also used for clips
    // without tracks, so that parts return to their own places.
    if (!PosesModel || (!pose_ && std::ranges::none_of(players, moves))) return;
    if (!pose_) pose_ = std::make_unique<AnimationPose>(*Object());
    pose_->Clear();
    for (const ClipPlayer& player : players) {
        if (player.Clip()) pose_->Add(*player.Clip(), player.Time());
    }
    pose_->Write();
}

void Animator::SetSet(Ref<AnimationSet> set) {
    set_ = std::move(set);
    // Parameter numbers belong to one set, so the old values would be read under wrong names.
    // LearnParameters fills in the new start values.
    parameters_.clear();
    Begin();
}

void Animator::SetParameter(std::string_view name, float value, bool isTrigger) {
    const int number = set_ ? set_->FindParameter(name) : -1;
    if (number < 0) return;
    LearnParameters();
    // Only a changed value wakes a resting animator.
    if (parameters_[number].Value != value) resting_ = false;
    parameters_[number] = {value, isTrigger};
}

float Animator::GetFloat(std::string_view name) const {
    const int number = set_ ? set_->FindParameter(name) : -1;
    if (number < 0) return 0;
    // Until the parameters have been learned, the start value in the set answers.
    return size_t(number) < parameters_.size() ? parameters_[number].Value : set_->Parameters[number].Value;
}

void Animator::LearnParameters() {
    // Adds only what is missing, so values that were set already survive.
    for (size_t i = parameters_.size(); i < set_->Parameters.size(); ++i) {
        parameters_.push_back({set_->Parameters[i].Value, false});
    }
}

void Animator::Play(std::string_view name, int layer, float normalizedTime) {
    const AnimationState* state = set_ && !name.empty() ? set_->FindState(layer, name) : nullptr;
    if (!state) return;
    // A state was found, and loading admits only layers 0 to 3, so the index is in range. A
    // normalized time of 0.5 in a clip of 2 seconds starts at 1 second.
    layers_[layer].Start(state, std::clamp(normalizedTime, 0.f, 1.f) * state->Length);
    resting_ = false;
}

const AnimationState* Animator::CurrentState(int layer) const {
    if (layer < 0 || layer >= AnimationSet::MaxLayers) return nullptr;
    // The cast holds because layers are only ever started with states of a set.
    return static_cast<const AnimationState*>(layers_[layer].Clip());
}

bool Animator::IsInState(std::string_view name, int layer) const {
    const AnimationState* state = CurrentState(layer);
    return state && state->Name == name;
}

const Clip* Animator::PlayingClip(int layer) const {
    const AnimationState* state = CurrentState(layer);
    return state && state->Length > 0 ? state : nullptr;
}

void Animator::Begin() {
    for (int layer = 0; layer < AnimationSet::MaxLayers; ++layer) {
        layers_[layer].Start(set_ ? set_->FindState(layer) : nullptr);
    }
    resting_ = false;
}

void Animator::Advance(float seconds) {
    if (PlaybackMode || resting_ || !set_) return;
    LearnParameters();
    // Set before the layers run, so that a running layer, or an event that changes a parameter,
    // can revoke it.
    resting_ = true;
    for (int layer = 0; layer < AnimationSet::MaxLayers && set_; ++layer) AdvanceLayer(layer, seconds);
    Pose(layers_);
}

void Animator::AdvanceLayer(int layer, float seconds) {
    ClipPlayer& player = layers_[layer];
    if (!player.Clip()) return;
    // Looks for a change before time passes, so a trigger set since the last step gives the new
    // state the whole step.
    if (const AnimationState* next = NextState(layer)) player.Start(next);
    // States without length may follow each other, but not for ever.
    for (size_t standing = 0; standing <= set_->States.size(); ++standing) {
        const int speedNumber = CurrentState(layer)->SpeedNumber;
        const float speed = speedNumber < 0 ? 1 : std::min(parameters_[speedNumber].Value, 1000.f);
        // Dividing by the speed turns leftover clip time back into frame time. At speed 2, a step
        // of 0.1 offers 0.2; if the clip needs 0.06, 0.14 remains, which is 0.07 for the next
        // state. A speed of 0 or less stands still.
        const float left = speed > 0 ? player.Advance(seconds * speed, *this) / speed : 0;
        // Events of the clip may have switched off the animator or removed its set.
        if (!IsActive() || !set_) return;
        if (!player.HasEnded()) break;
        const AnimationState* next = NextState(layer);
        // An ended clip without a successor leaves resting_ alone, so the animator can rest if the
        // other layers agree.
        if (!next) return;
        player.Start(next);
        // A state that used up time starts the count again; only an unbroken run of states that
        // use none reaches the limit and waits for the next step.
        if (left < seconds) standing = 0;
        seconds = left;
    }
    resting_ = false;
}

// States started by their own parameter come first, in the order of the set, then the transitions
// of the current state, and Next last. The parameter that decides is used up if it is a trigger.
const AnimationState* Animator::NextState(int layer) {
    LearnParameters();
    const AnimationState* current = CurrentState(layer);
    for (const Owned<AnimationState>& state : set_->States) {
        if (state->Layer != layer || state->OnNumber < 0) continue;
        const Parameter& on = parameters_[state->OnNumber];
        // A trigger may restart the current state. A lasting value may not, or it would restart
        // the state at every check.
        if (on.Value == 0 || (state.get() == current && !on.IsTrigger)) continue;
        UseTrigger(state->OnNumber);
        return state.get();
    }
    const bool ended = layers_[layer].HasEnded();
    for (const AnimationTransition& transition : current->Transitions) {
        if ((transition.AtEnd && !ended) || !Holds(transition)) continue;
        UseTrigger(transition.WhenNumber);
        return set_->FindState(layer, transition.To);
    }
    return ended && !current->Next.empty() ? set_->FindState(layer, current->Next) : nullptr;
}

bool Animator::Holds(const AnimationTransition& transition) const {
    if (transition.WhenNumber < 0) return true;
    // With the defaults, NotEqual and 0, naming a parameter is enough: a value of 1 holds and 0
    // does not.
    const float value = parameters_[transition.WhenNumber].Value;
    switch (transition.Is) {
        case AnimationTransition::Comparison::Equal:
            return value == transition.Value;
        case AnimationTransition::Comparison::NotEqual:
            return value != transition.Value;
        case AnimationTransition::Comparison::Above:
            return value > transition.Value;
        case AnimationTransition::Comparison::Below:
            return value < transition.Value;
    }
    return false;
}

void Animator::UseTrigger(int number) {
    // The first taker resets the trigger, so a lower layer can take it from a higher one. Other
    // values stay.
    if (number >= 0 && parameters_[number].IsTrigger) parameters_[number].Value = 0;
}

void SimpleAnimation::Play() {
    // Only an ended clip starts over; one that was under way goes on from its place.
    if (player_.HasEnded()) player_.Start(Clip.Get());
    playing_ = true;
}

void SimpleAnimation::Rewind() {
    player_.Start(Clip.Get());
    // Shows the start at once, without waiting for a step, and leaves open whether the clip plays.
    Pose({&player_, 1});
}

void SimpleAnimation::Begin() {
    player_.Start(Clip.Get());
    playing_ = PlayOnWake;
}

void SimpleAnimation::Advance(float seconds) {
    if (!playing_) return;
    player_.Advance(seconds, *this);
    if (player_.HasEnded()) playing_ = false;
    // Also runs in the step that ends the clip, so its final placement is shown before the steps
    // stop.
    Pose({&player_, 1});
}

}  // namespace Engine
