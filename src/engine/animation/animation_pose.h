#pragma once

#include <vector>

#include "engine/animation/animation_set.h"
#include "engine/core/scene_object.h"

namespace Engine {

/// The parts of a model that clips move, and their own places.
class AnimationPose {
public:
    explicit AnimationPose(SceneObject& root) : root_(root) {}

    /// Begins a pose; `Add` moves parts in thought, `Write` shows the result. A part that no clip moves any more
    /// returns to its own place.
    void Clear();
    void Add(const Clip& clip, float time);
    void Write();

private:
    struct Placement {
        Vector3 Position;
        Quaternion Rotation;
        Vector3 Scale{1, 1, 1};
    };
    struct Part {
        std::string Name;
        Ref<SceneObject> Object;
        Placement Own, Next;
        bool Moved = false, WasMoved = false;
    };
    Part& Find(const std::string& name);

    SceneObject& root_;
    std::vector<Part> parts_;
};

}  // namespace Engine
