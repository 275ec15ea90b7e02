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
    /// Position, rotation or scale of a part. What no clip moves is left to others: a turret turns by itself.
    template <class T>
    struct Channel {
        T Own, Next;
        bool Moved = false, WasMoved = false;

        void Clear() { WasMoved = std::exchange(Moved, false); }
        /// The value of this pose so far.
        T& Move(const T& current) {
            if (std::exchange(Moved, true)) return Next;
            if (!WasMoved) Own = current;
            return Next = Own;
        }
        /// Null when there is nothing to write.
        const T* Result() const { return Moved ? &Next : WasMoved ? &Own : nullptr; }
    };
    struct Part {
        std::string Name;
        Ref<SceneObject> Object;
        Channel<Vector3> Position, Scale;
        Channel<Quaternion> Rotation;
    };
    Part& Find(const std::string& name);

    SceneObject& root_;
    std::vector<Part> parts_;
};

}  // namespace Engine
