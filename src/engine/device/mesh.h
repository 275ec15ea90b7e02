#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/device/gl.h"
#include "engine/math/geometry.h"
#include "engine/render/renderer.h"

namespace Engine {

/// Triangles as they go to the device. Their corners are ordered so that the normal looks at whoever sees them run
/// clockwise.
struct MeshData {
    struct Vertex {
        Vector3 Position, Normal;
        Vector2 Uv;
        Vector3 Inset;  // moves the position by the amount that a renderer asks for: rounded edges, the hole of a ring
        Pixel Color{255, 255, 255, 255};
    };
    /// Triangles of one material.
    struct Part {
        uint32_t FirstIndex = 0, IndexCount = 0;
    };
    std::vector<Vertex> Vertices;
    std::vector<uint32_t> Indices;
    std::vector<Part> Parts;

    void AddTriangle(uint32_t a, uint32_t b, uint32_t c) { Indices.insert(Indices.end(), {a, b, c}); }
    void AddQuad(uint32_t a, uint32_t b, uint32_t c, uint32_t d) { Indices.insert(Indices.end(), {a, b, c, a, c, d}); }
};

/// One of the simple shapes, 1 m wide, high and long. What is round has so many segments.
MeshData MakeShape(MeshRenderer::Form shape, int segments);
/// A model file, glTF with everything in it (.glb) or beside it (.gltf). Throws when it is damaged.
MeshData ReadModel(const std::string& path);

/// Attributes of what is drawn many times at once.
struct MeshInstance {
    float Rows[3][4];    // from the mesh to the world
    float Color[4];      // multiplied with everything
    float Alternate[4];  // instead of the colour where u is below the threshold
    float Inset[3];      // how much of the vertices' insets applies
    float RigidNormals;  // 1: they do not follow the scale
    float Threshold;
    float Offset[2];  // of the main texture
    float Unused;
};

class Mesh {
public:
    /// Instances are read from the buffer.
    Mesh(const MeshData& data, GLuint instances);

    void Draw(const MeshData::Part& part, size_t firstInstance, size_t count) const;

    /// It looks the same with fewer triangles, up to so many pixels across.
    void SetCoarser(std::unique_ptr<Mesh> mesh, float pixels) {
        coarser_ = std::move(mesh);
        coarserPixels_ = pixels;
    }
    /// The mesh with the fewest triangles that will do.
    const Mesh& ForPixels(float pixels) const {
        return coarser_ && pixels <= coarserPixels_ ? coarser_->ForPixels(pixels) : *this;
    }

    const std::vector<MeshData::Part>& Parts() const { return parts_; }
    const Engine::Bounds& Bounds() const { return bounds_; }

private:
    GlVertexArray array_;
    GlBuffer vertices_, indices_;
    GLuint instances_;
    std::vector<MeshData::Part> parts_;
    Engine::Bounds bounds_;
    std::unique_ptr<Mesh> coarser_;
    float coarserPixels_ = 0;
};

/// Every shape and model once, made when it is first drawn.
class MeshStore {
public:
    explicit MeshStore(GLuint instances) : instances_(instances) {}
    /// None when its file is missing or damaged, which is logged once.
    const Mesh* Find(const MeshRenderer& renderer);

private:
    /// With its coarser meshes.
    std::unique_ptr<Mesh> MakeMesh(MeshRenderer::Form shape, int segments) const;

    GLuint instances_;
    std::unique_ptr<Mesh> shapes_[8];
    std::map<std::string, std::unique_ptr<Mesh>, std::less<>> files_;
};

}  // namespace Engine
