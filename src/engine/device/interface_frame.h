#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "engine/math/color.h"
#include "engine/math/geometry.h"

namespace Engine {

struct Shader;

/// A frame in which no camera sees anything, as on most screens of a lobby: all that decides its pixels. Two equal ones
/// look the same.
struct InterfaceFrame {
    /// Gives its part of the window a colour.
    struct Camera {
        float Depth;
        Rect Viewport;
        Color Background;

        bool operator==(const Camera&) const = default;
    };
    struct Batch {
        uint64_t ListRevision;  // changes with places, colours and clips, and with which texture it is
        uint32_t TextureRevision;
        const Engine::Shader* Shader;

        bool operator==(const Batch&) const = default;
    };

    int Width, Height;
    std::vector<Camera> Cameras;
    std::vector<Batch> Batches;

    bool operator==(const InterfaceFrame&) const = default;

    /// The one to draw now; none when there is more to see.
    static std::optional<InterfaceFrame> Current();
};

}  // namespace Engine
