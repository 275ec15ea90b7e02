#pragma once

#include <array>
#include <optional>
#include <vector>

#include "engine/device/mesh.h"
#include "engine/device/shaders.h"
#include "engine/device/sprites.h"

namespace Engine {

/// What must be equal for things to be drawn in one call.
struct DrawState {
    const Engine::Shader* Shader = nullptr;  // none: only the depth counts
    std::array<GLuint, Material::TextureSlots> Textures{};
    const Engine::Mesh* Mesh = nullptr;  // none: sprites
    const MeshData::Part* Part = nullptr;
    bool Blends = false;
    std::optional<Rect> Clip;
    bool OnlyWhereCovered = false;  // by what was drawn before

    bool operator==(const DrawState&) const = default;
};

/// Takes what a picture consists of, in any order, and draws it sorted, in as few calls as possible.
class DrawQueue {
public:
    DrawQueue();

    // Lower orders are drawn first, those of a lower render queue before all others.
    /// For solids and for what glows: sorted so that equal materials share a draw call.
    static uint64_t OrderByState(int renderQueue, const DrawState& state);
    /// For what blends with what is behind it: the farthest first. The lower 16 bits are free, for parts of one thing.
    static uint64_t OrderByDistance(int renderQueue, float distance);

    /// The instance stays the caller's until the queue is drawn.
    void Add(uint64_t order, const DrawState& state, const MeshInstance& instance);
    /// The sprites whose indices stand from `firstIndex` on.
    void AddSprites(uint64_t order, const DrawState& state, size_t firstIndex);
    SpriteBuffer Sprites;

    bool IsEmpty() const { return items_.empty(); }
    /// Into the current framebuffer. The queue is empty afterwards.
    void Draw(Shaders& shaders, bool shadows);

    /// Where meshes find their instances.
    GLuint Instances() const { return instanceBuffer_; }
    /// Since the last reset.
    int Calls = 0;

    /// For a processor that draws: its other threads fill pixels while this one still goes through triangles. A phone
    /// would have to write and read the picture each time.
    bool StartsEarly = false;

private:
    struct Item {
        uint64_t Order;
        uint32_t State;
        uint32_t First, Count;  // indices of sprites, or places in the list of instances
        const MeshInstance* Instance;
    };

    /// Puts instances and indices into the order in which they are drawn, and notes what goes together.
    void Arrange();
    static void Prepare(const DrawState& state, Shaders& shaders, bool shadows);

    GlBuffer instanceBuffer_, vertexBuffer_, indexBuffer_;
    GlVertexArray spriteArray_;

    // Kept from picture to picture, so that a frame allocates nothing.
    std::vector<DrawState> states_;
    std::vector<Item> items_, runs_;
    std::vector<MeshInstance> instances_;
    std::vector<uint32_t> indices_;
};

}  // namespace Engine
