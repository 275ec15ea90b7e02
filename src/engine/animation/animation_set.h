#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/asset.h"
#include "engine/core/enum.h"
#include "engine/core/fields.h"
#include "engine/math/quaternion.h"

// Animations as data. A table of triggers with the states that they start, their length and their events is complete;
// movement of the model's parts is an addition:
//
//     <AnimationSet>
//       <AnimationState Name="Idle"/>
//       <AnimationState Name="Opening" On="HatchAnimation" Length="2" Next="Idle">
//         <AnimationEvent Time="1.5" Text="Opened"/>
//         <AnimationTrack Child="hatch" Property="Rotation" Keys="0 0 0 0; 1.5 -70 0 0; 2 0 0 0"/>
//       </AnimationState>
//     </AnimationSet>
namespace Engine {

class SceneObject;

/// Calls an operation of the components beside the animator; see animation_operation.h.
struct AnimationEvent {
    float Time = 0;  // seconds from the start of the clip
    std::string Operation = "OnAnimationCallback";
    std::string Text;

    static void Fields(auto&& f) {
        f(Member<&AnimationEvent::Time>);
        f(Member<&AnimationEvent::Operation>);
        f(Member<&AnimationEvent::Text>);
    }
};

/// Moves a part of the model away from its own place: positions and degrees are added, scales multiplied. So one clip
/// serves models of different measures.
///
/// The other targets are set, not added, and stay as the clip leaves them: `Alpha` of a `CanvasGroup` or else of a
/// graphic, its `Color` (red, green, blue), the `Fill` of an image, and whether the part is `Active` (from 0.5 on).
struct AnimationTrack {
    CLASS_ENUM(Target, int32_t, Position, Rotation, Scale, Alpha, Color, Fill, Active);
    struct Key {
        float Time = 0;
        Vector3 Value;
    };

    std::string Child;  // by name, at any depth; empty: the animator's own object
    Target Property = Target::Position;
    std::vector<Key> Keys;  // ascending in time
    bool Smooth = true;     // slows down towards its keys; off for steady turning

    Vector3 Evaluate(float time) const;

    /// How a target that is no placement is written; the layer that knows the component says so once, at start.
    using Writer = void (*)(SceneObject& part, const Vector3& value);
    static Writer& WriterOf(Target target);

    static void Fields(auto&& f) {
        f(Member<&AnimationTrack::Child>);
        f(Member<&AnimationTrack::Property>);
        f("Keys", &AnimationTrack::KeyText, &AnimationTrack::SetKeyText);
        f(Member<&AnimationTrack::Smooth>);
    }

    /// "time x y z; time x y z"; one value stands for all three.
    std::string KeyText() const;
    void SetKeyText(const std::string& text);
};

struct Clip : Asset {
    std::string Name;
    float Length = 0;  // seconds
    bool Loop = false;
    std::vector<AnimationEvent> Events;
    std::vector<AnimationTrack> Tracks;

    /// Puts the events in order; a loop shorter than a hundredth of a second stands still.
    void OnLoaded() override;

    static void Fields(auto&& f) {
        f(Member<&Clip::Name>);
        f(Member<&Clip::Length>);
        f(Member<&Clip::Loop>);
        f(Member<&Clip::Events>);
        f(Member<&Clip::Tracks>);
    }
};

/// Leads from the state that holds it to another one.
struct AnimationTransition {
    CLASS_ENUM(Comparison, int32_t, Equal, NotEqual, Above, Below);

    std::string To;
    std::string When;  // a trigger or a parameter
    Comparison Is = Comparison::NotEqual;
    float Value = 0;     // a bool is 1 or 0; triggers count as set
    bool AtEnd = false;  // only once the clip has ended

    int WhenNumber = -1;  // the number of `When`, set after loading

    static void Fields(auto&& f) {
        f(Member<&AnimationTransition::To>);
        f(Member<&AnimationTransition::When>);
        f(Member<&AnimationTransition::Is>);
        f(Member<&AnimationTransition::Value>);
        f(Member<&AnimationTransition::AtEnd>);
    }
};

struct AnimationState : Clip {
    std::string Tag;
    int Layer = 0;               // layers run side by side; the first state of each is its entry
    std::string On;              // the trigger that starts this state from any other
    std::string Next;            // the state that follows at the clip's end
    std::string SpeedParameter;  // the float that the clip's speed is multiplied with
    std::vector<AnimationTransition> Transitions;

    int OnNumber = -1, SpeedNumber = -1;  // the numbers of those named above, set after loading

    static void Fields(auto&& f) {
        f(Extends<AnimationState, Clip>);
        f(Member<&AnimationState::Tag>);
        f(Member<&AnimationState::Layer>);
        f(Member<&AnimationState::On>);
        f(Member<&AnimationState::Next>);
        f(Member<&AnimationState::SpeedParameter>);
        f(Member<&AnimationState::Transitions>);
    }
};

struct AnimationParameter {
    std::string Name;
    float Value = 0;  // at the start

    static void Fields(auto&& f) {
        f(Member<&AnimationParameter::Name>);
        f(Member<&AnimationParameter::Value>);
    }
};

/// What an animator can do. Parameters that states and transitions name need no entry of their own.
class AnimationSet final : public Asset {
public:
    std::vector<AnimationParameter> Parameters;
    std::vector<Owned<AnimationState>> States;

    /// The number of a parameter; -1 for unknown names.
    int FindParameter(std::string_view name) const;
    /// The first state of a layer when no name is given; null when there is none.
    const AnimationState* FindState(int layer, std::string_view name = {}) const;

    static constexpr int MaxLayers = 4;

    /// Adds the parameters that are only named; fails for a transition to a state that is missing.
    void OnLoaded() override;

    static void Fields(auto&& f) {
        f(Member<&AnimationSet::Parameters>);
        f(Member<&AnimationSet::States>);
    }
};

}  // namespace Engine
