/*
 * Combines the clips of one moment into a single placement for each part of a model. Clear opens
 * the pose, Add takes in one clip after another, and Write puts the sums on the objects.
 */
#include "engine/animation/animation_pose.h"

#include <algorithm>

namespace Engine {

// A name without an object is remembered too, so the tree is searched once per name. The reference
// holds only until the next Find, which may move the vector.
AnimationPose::Part& AnimationPose::Find(const std::string& name) {
    const auto known = std::ranges::find(parts_, name, &Part::Name);
    if (known != parts_.end()) return *known;
    return parts_.emplace_back(Part{name, name.empty() ? &root_ : root_.FindDescendant(name)});
}

void AnimationPose::Clear() {
    for (Part& part : parts_) {
        // An element of the interface follows its anchor also while a clip moves it.
        if (part.Position.Moved && part.Object) part.Position.Own += part.Object->LocalPosition() - part.Position.Next;
        // Comes after the shift above, which still needs Moved. If 12 was written and the object
        // now stands at 15, Own goes from 10 to 13.
        part.Position.Clear();
        part.Rotation.Clear();
        part.Scale.Clear();
    }
}

void AnimationPose::Add(const Clip& clip, float time) {
    using enum AnimationTrack::Target;
    for (const AnimationTrack& track : clip.Tracks) {
        Part& part = Find(track.Child);
        if (!part.Object) continue;
        SceneObject& object = *part.Object;
        const Vector3 value = track.Evaluate(time);
        if (track.Property == Position) {
            // Offsets add up: an own place of 10 with clips of 2 and 3 gives 15.
            part.Position.Move(object.LocalPosition()) += value;
        } else if (track.Property == Rotation) {
            Quaternion& rotation = part.Rotation.Move(object.LocalRotation());
            rotation = rotation * Quaternion::Euler(value);
        } else if (track.Property == Scale) {
            Vector3& scale = part.Scale.Move(object.LocalScale());
            scale = Engine::Scale(scale, value);
        } else if (track.Property == Active) {
            // Takes effect at once rather than in Write, so the last clip added wins.
            object.SetActive(value.X >= 0.5f);
        } else if (const auto write = AnimationTrack::WriterOf(track.Property)) {
            write(object, value);
        }
    }
}

void AnimationPose::Write() {
    for (const Part& part : parts_) {
        if (!part.Object) continue;
        // A part that clips have just let go of gets its own place once; after that Result is null
        // and others may move it.
        if (const Vector3* position = part.Position.Result()) part.Object->SetLocalPosition(*position);
        if (const Quaternion* rotation = part.Rotation.Result()) part.Object->SetLocalRotation(*rotation);
        if (const Vector3* scale = part.Scale.Result()) part.Object->SetLocalScale(*scale);
    }
}

}  // namespace Engine
