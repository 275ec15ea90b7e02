#pragma once

#include <array>
#include <optional>
#include <vector>

#include "engine/device/mesh.h"
#include "engine/device/shaders.h"
#include "engine/device/sprites.h"
#include "engine/device/textures.h"
#include "engine/render/camera.h"

namespace Engine {

/// Draws what the cameras see of all scenes, then the lists of the user interface.
///
/// It owns every GL object. When a phone takes the context away, a new painter goes on from the same scenes.
class Painter {
public:
    Painter();

    /// Lets time pass for particles and trails.
    void Step();
    /// One picture, into the window's framebuffer.
    void Draw(int width, int height);

    /// Of the last picture.
    int DrawCalls() const { return drawCalls_; }

private:
    /// What must be equal for things to be drawn in one call.
    struct Look {
        const Engine::Shader* Shader = nullptr;  // none: only the depth counts
        std::array<GLuint, Material::TextureSlots> Textures{};
        const Engine::Mesh* Mesh = nullptr;  // none: sprites
        const MeshData::Part* Part = nullptr;
        bool Blends = false;
        std::optional<Rect> Clip;

        bool operator==(const Look&) const = default;
        uint64_t Hash() const;
    };
    struct Solid {
        Engine::Bounds Bounds;
        MeshInstance Instance;
        int Layer, Queue;
    };
    /// Something to draw, a solid or a range of the sprites' indices. Each has a look of the same index.
    struct Item {
        uint64_t Order;
        uint32_t Look;
        uint32_t First, Count;
    };

    void Collect();
    void Collect(MeshRenderer& renderer);
    Look LookOf(const Material& material);

    void DrawCamera(const Camera& camera);
    void DrawShadows(const Camera& camera, const Matrix& view, FrameValues& frame);
    void DrawInterface(int width, int height);

    void GatherSolids(const Camera& camera, const Vector3& eye);
    void GatherSprites(const Camera& camera, const Viewpoint& viewpoint);
    void AddSprites(const Material* material, const Ref<Texture>& texture, size_t firstIndex, int queue,
                    float distance);
    /// The batches of an interface's list; those of the world at the place of their object.
    void AddList(const DrawList& list, uint64_t order);
    /// What was gathered, in order, in as few calls as possible.
    void DrawItems(bool shadows);
    void Prepare(const Look& look, bool shadows);
    void SetFrame(const FrameValues& frame);

    Textures textures_;
    Shaders shaders_;
    GlBuffer frameValues_, instanceBuffer_, spriteVertices_, spriteIndices_;
    GlVertexArray spriteArray_, noArray_;
    MeshStore meshes_;
    GlTexture shadowMap_, sceneTexture_;
    GlFramebuffer shadowFrame_;
    std::optional<RenderTarget> scene_;
    Texture softDot_;

    // Filled anew for every picture, and kept so that a frame allocates nothing.
    std::vector<Solid> solids_;
    std::vector<Look> solidLooks_, looks_;
    std::vector<Item> items_;
    std::vector<MeshInstance> instances_;
    SpriteBuffer sprites_;
    std::vector<uint32_t> orderedIndices_;
    std::vector<Item> runs_;
    std::vector<const Camera*> cameras_;
    uint32_t frame_ = 1;
    int drawCalls_ = 0;
};

}  // namespace Engine
