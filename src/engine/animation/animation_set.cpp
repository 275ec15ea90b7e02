/*
 * Reads, checks and evaluates animation data. Key text becomes ascending keys, events are sorted,
 * and the names in states and transitions become parameter numbers, so that an animator can work
 * with indices. Data that breaks the rules throws std::invalid_argument. Evaluate and the Find
 * methods rely on what loading has put in order.
 */
#include "engine/animation/animation_set.h"

#include <algorithm>
#include <cmath>
#include <locale>
#include <sstream>
#include <stdexcept>

#include "engine/core/field_table.h"
#include "engine/core/text.h"
#include "engine/math/scalar.h"

namespace Engine {

namespace {
static_assert(Registered<AnimationSet, AnimationState, Clip>);
}  // namespace

Vector3 AnimationTrack::Evaluate(float time) const {
    // The first key later than the time. Before the first key its value holds, after the last key
    // the last value, and without keys the result is zero.
    const auto next = std::ranges::upper_bound(Keys, time, {}, &Key::Time);
    if (next == Keys.begin()) return Keys.empty() ? Vector3{} : Keys.front().Value;
    const Key& last = next[-1];
    if (next == Keys.end()) return last.Value;
    // The last key is not later than the time and the next one is, so the divisor is positive.
    // Between keys at 1.5 and 2, time 1.75 gives 0.5.
    const float share = (time - last.Time) / (next->Time - last.Time);
    return Lerp(last.Value, next->Value, Smooth ? SmoothStep(0, 1, share) : share);
}

AnimationTrack::Writer& AnimationTrack::WriterOf(Target target) {
    // The slots start as null, and a target keeps null until a writer is assigned through the
    // returned reference.
    static std::array<Writer, MembersOf<Target>.size()> writers{};
    return writers[static_cast<size_t>(target)];
}

std::string AnimationTrack::KeyText() const {
    std::string text;
    for (const Key& key : Keys) {
        text += Format(text.empty() ? "{0} {1} {2} {3}" : "; {0} {1} {2} {3}", key.Time, key.Value.X, key.Value.Y,
                       key.Value.Z);
    }
    return text;
}

// Replaces all keys; empty text leaves none. When a part is refused, the keys before it have
// already been stored.
void AnimationTrack::SetKeyText(const std::string& text) {
    Keys.clear();
    std::istringstream keys(text);
    for (std::string part; std::getline(keys, part, ';');) {
        std::istringstream numbers(part);
        // Keeps the point as decimal sign, whatever the global locale is.
        numbers.imbue(std::locale::classic());
        Key key;
        std::string rest;
        numbers >> key.Time >> key.Value.X;
        // Nothing but spaces follows the first value, so "1.5 2" becomes the vector 2, 2, 2 at 1.5
        // seconds.
        if (numbers && (numbers.eof() || (numbers >> std::ws).eof())) {
            key.Value.Y = key.Value.Z = key.Value.X;
        } else if (!(numbers >> key.Value.Y >> key.Value.Z) || numbers >> rest) {
            throw std::invalid_argument("A key of an animation track is \"time x y z\", not \"" + part + "\".");
        }
        // Equal times are refused too. Evaluate searches by halves and needs this order.
        if (!Keys.empty() && key.Time <= Keys.back().Time) {
            throw std::invalid_argument("The keys of an animation track do not ascend in time.");
        }
        Keys.push_back(key);
    }
}

void Clip::OnLoaded() {
    // The comparison alone would let NaN and infinity through.
    if (!std::isfinite(Length) || Length < 0)
        throw std::invalid_argument("The clip " + Name + " has no proper length.");
    // What would run hundreds of times in each frame stands still instead.
    if (Loop && Length < 0.01f) Length = 0;
    // Stable, so events of the same time keep their order from the data.
    std::ranges::stable_sort(Events, {}, &AnimationEvent::Time);
}

int AnimationSet::FindParameter(std::string_view name) const {
    const auto found = std::ranges::find(Parameters, name, &AnimationParameter::Name);
    return found == Parameters.end() ? -1 : int(found - Parameters.begin());
}

const AnimationState* AnimationSet::FindState(int layer, std::string_view name) const {
    for (const Owned<AnimationState>& state : States) {
        if (state->Layer == layer && (name.empty() || state->Name == name)) return state.get();
    }
    return nullptr;
}

void AnimationSet::OnLoaded() {
    const auto parameter = [this](const std::string& name) {
        // A name seen for the first time is appended with the value 0, so numbers given out
        // earlier stay valid. An empty name yields -1, which stands for no parameter.
        if (!name.empty() && FindParameter(name) < 0) Parameters.push_back({name});
        return name.empty() ? -1 : FindParameter(name);
    };
    for (const Owned<AnimationState>& state : States) {
        const auto check = [&](const std::string& next) {
            // The empty name is ruled out first, because FindState would answer it with the first
            // state of the layer.
            if (!next.empty() && FindState(state->Layer, next)) return;
            throw std::invalid_argument("The animation state " + state->Name + " leads to \"" + next +
                                        "\", which is no state of its layer.");
        };
        if (state->Layer < 0 || state->Layer >= MaxLayers) {
            throw std::invalid_argument("The animation state " + state->Name + " is in none of the layers 0 to 3.");
        }
        state->OnNumber = parameter(state->On);
        state->SpeedNumber = parameter(state->SpeedParameter);
        // A state may go without a successor, but a transition must name its target.
        if (!state->Next.empty()) check(state->Next);
        for (AnimationTransition& transition : state->Transitions) {
            transition.WhenNumber = parameter(transition.When);
            check(transition.To);
        }
    }
}

}  // namespace Engine
