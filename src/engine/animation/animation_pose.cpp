#include "engine/animation/animation_pose.h"

#include <algorithm>

namespace Engine {

AnimationPose::Part& AnimationPose::Find(const std::string& name) {
    const auto known = std::ranges::find(parts_, name, &Part::Name);
    if (known != parts_.end()) return *known;
    return parts_.emplace_back(Part{name, name.empty() ? &root_ : root_.FindDescendant(name)});
}

void AnimationPose::Clear() {
    for (Part& part : parts_) part.WasMoved = std::exchange(part.Moved, false);
}

void AnimationPose::Add(const Clip& clip, float time) {
    for (const AnimationTrack& track : clip.Tracks) {
        Part& part = Find(track.Child);
        if (!part.Object) continue;
        if (!std::exchange(part.Moved, true)) {
            // Until a clip moves it, a part is others' to place: a turret turns by itself.
            const SceneObject& object = *part.Object;
            if (!part.WasMoved) part.Own = {object.LocalPosition(), object.LocalRotation(), object.LocalScale()};
            part.Next = part.Own;
        }
        const Vector3 value = track.Evaluate(time);
        switch (track.Property) {
            case AnimationTrack::Target::Position:
                part.Next.Position += value;
                break;
            case AnimationTrack::Target::Rotation:
                part.Next.Rotation = part.Next.Rotation * Quaternion::Euler(value);
                break;
            case AnimationTrack::Target::Scale:
                part.Next.Scale = Scale(part.Next.Scale, value);
                break;
        }
    }
}

void AnimationPose::Write() {
    for (const Part& part : parts_) {
        if (!part.Object || !(part.Moved || part.WasMoved)) continue;
        const Placement& place = part.Moved ? part.Next : part.Own;
        part.Object->SetLocalPosition(place.Position);
        part.Object->SetLocalRotation(place.Rotation);
        part.Object->SetLocalScale(place.Scale);
    }
}

}  // namespace Engine
