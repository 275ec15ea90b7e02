#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "engine/core/ref.h"
#include "engine/math/geometry.h"
#include "engine/render/texture.h"

namespace Engine {

class Camera;
class SceneObject;
struct Material;

/// What a canvas shows: triangles, ready to be drawn. Its canvas rebuilds it when something changed, else it is
/// drawn again as it stands.
struct DrawList {
    struct Vertex {
        Vector3 Position;  // pixels of the screen, y up from the lower left corner; or metres in the space of `Space`
        Vector2 Uv;        // 0 to 1 from the lower left corner of the texture
        Pixel Color;       // multiplied with the texture
    };

    /// Triangles that share texture, material and clip, drawn in the order of the list.
    struct Batch {
        Ref<Engine::Texture> Texture;    // none: white
        Ref<Engine::Material> Material;  // its shader, colours and other textures; none: blended by alpha
        std::optional<Rect> Clip;        // in pixels of the screen; what lies outside is not drawn
        uint32_t FirstIndex = 0, IndexCount = 0;
    };

    std::vector<Vertex> Vertices;
    std::vector<uint32_t> Indices;  // three for a triangle, seen from both sides
    std::vector<Batch> Batches;
    /// Never the same for two lists that lie on the screen, or for two states of one.
    uint64_t Revision = 0;

    /// None: the list lies on the screen, above all cameras. Else it stands in the world at this object, is seen by the
    /// cameras that see the object's layer, and hides behind solids.
    Ref<SceneObject> Space;
    /// Only this camera sees it.
    Ref<Engine::Camera> Camera;

    /// The lists to draw, the lowest first. The user interface fills it at the loop's layout stage; the device reads it
    /// at the picture stage.
    static std::vector<const DrawList*>& Shown() {
        static std::vector<const DrawList*> shown;
        return shown;
    }
};

}  // namespace Engine
