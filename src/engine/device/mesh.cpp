/*
 * Uploads meshes to GL and draws many instances of a part in one call. Vertices and indices are
 * laid down once, when a mesh is made; the instances come from a buffer that all meshes of a store
 * share and that must be filled before drawing. The store makes each shape or file when it is
 * first asked for and keeps it.
 */
#include "engine/device/mesh.h"

#include <cmath>
#include <cstddef>
#include <numbers>

#include "engine/assets/resources.h"
#include "engine/core/log.h"

namespace Engine {

namespace {

const void* At(size_t offset) { return reinterpret_cast<const void*>(offset); }

struct Attribute {
    GLuint Index;
    GLint Size;
    size_t Offset;
};

constexpr Attribute vertexAttributes[] = {
    {0, 3, offsetof(MeshData::Vertex, Position)},
    {1, 3, offsetof(MeshData::Vertex, Normal)},
    {2, 2, offsetof(MeshData::Vertex, Uv)},
    {3, 3, offsetof(MeshData::Vertex, Inset)},
};
// One attribute holds at most four floats, so the rows are spread over three, 16 bytes apart.
constexpr Attribute instanceAttributes[] = {
    {5, 4, offsetof(MeshInstance, Rows)},       {6, 4, offsetof(MeshInstance, Rows) + 16},
    {7, 4, offsetof(MeshInstance, Rows) + 32},  {8, 4, offsetof(MeshInstance, Color)},
    {9, 4, offsetof(MeshInstance, Alternate)},  {10, 4, offsetof(MeshInstance, Inset)},
    {11, 4, offsetof(MeshInstance, Threshold)},
};

}  // namespace

Mesh::Mesh(const MeshData& data, GLuint instances) : instances_(instances), parts_(data.Parts) {
    // Starts at a vertex rather than at the origin, which would otherwise be included even where
    // the mesh lies away from it.
    if (!data.Vertices.empty()) bounds_ = {data.Vertices[0].Position, data.Vertices[0].Position};
    for (const MeshData::Vertex& vertex : data.Vertices) bounds_.Include(vertex.Position);

    gl.BindVertexArray(array_);
    gl.BindBuffer(GL_ARRAY_BUFFER, vertices_);
    gl.BufferData(GL_ARRAY_BUFFER, GLsizeiptr(data.Vertices.size() * sizeof(MeshData::Vertex)), data.Vertices.data(),
                  GL_STATIC_DRAW);
    for (const Attribute& attribute : vertexAttributes) {
        gl.EnableVertexAttribArray(attribute.Index);
        gl.VertexAttribPointer(attribute.Index, attribute.Size, GL_FLOAT, GL_FALSE, sizeof(MeshData::Vertex),
                               At(attribute.Offset));
    }
    // The colour stands outside the table because it is made of bytes, which GL scales from 0..255
    // to 0..1.
    gl.EnableVertexAttribArray(4);
    gl.VertexAttribPointer(4, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(MeshData::Vertex),
                           At(offsetof(MeshData::Vertex, Color)));
    for (const Attribute& attribute : instanceAttributes) {
        gl.EnableVertexAttribArray(attribute.Index);
        // Moves on once per instance instead of once per vertex. The pointers are missing until
        // Draw sets them.
        gl.VertexAttribDivisor(attribute.Index, 1);
    }
    // Bound while the vertex array is, which remembers it; Draw therefore binds no indices.
    gl.BindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices_);
    gl.BufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(data.Indices.size() * sizeof(uint32_t)), data.Indices.data(),
                  GL_STATIC_DRAW);
}

void Mesh::Draw(const MeshData::Part& part, size_t firstInstance, size_t count) const {
    gl.BindVertexArray(array_);
    gl.BindBuffer(GL_ARRAY_BUFFER, instances_);
    // OpenGL ES 3.0 has no draw call that takes a first instance, so the pointers are moved
    // instead: each attribute starts firstInstance whole records further on.
    for (const Attribute& attribute : instanceAttributes) {
        gl.VertexAttribPointer(attribute.Index, attribute.Size, GL_FLOAT, GL_FALSE, sizeof(MeshInstance),
                               At(firstInstance * sizeof(MeshInstance) + attribute.Offset));
    }
    gl.DrawElementsInstanced(GL_TRIANGLES, GLsizei(part.IndexCount), GL_UNSIGNED_INT,
                             At(part.FirstIndex * sizeof(uint32_t)), GLsizei(count));
}

std::unique_ptr<Mesh> MeshStore::MakeMesh(MeshRenderer::Form shape, int segments) const {
    auto mesh = std::make_unique<Mesh>(MakeShape(shape, segments), instances_);
    using Form = MeshRenderer::Form;
    const bool isRound =
        shape == Form::Sphere || shape == Form::Cylinder || shape == Form::Capsule || shape == Form::Cone;
    // Calls itself for ever coarser versions: 28 segments lead to 16, then 9, and end there, since
    // the next would have 5.
    if (const int fewer = segments * 3 / 5; isRound && fewer >= 6) {
        // It does until the middle of a segment lies a third of a pixel within the circle.
        const float depth = 0.5f * (1 - std::cos(std::numbers::pi_v<float> / float(fewer)));
        // The gap between circle and chord for a radius of 0.5. With 16 segments it is about
        // 0.0096, so they do up to some 34 pixels; 9 segments do up to about 11.
        mesh->SetCoarser(MakeMesh(shape, fewer), 0.33f / depth);
    }
    return mesh;
}

const Mesh* MeshStore::Find(const MeshRenderer& renderer) {
    if (renderer.Shape != MeshRenderer::Form::File) {
        std::unique_ptr<Mesh>& shape = shapes_[size_t(renderer.Shape)];
        if (!shape) shape = MakeMesh(renderer.Shape, 28);
        return shape.get();
    }
    const auto known = files_.find(renderer.File);
    if (known != files_.end()) return known->second.get();
    // The entry exists before the file is read. If reading fails it stays null, and later calls
    // return that null without trying again.
    std::unique_ptr<Mesh>& file = files_[renderer.File];
    Guarded([&] { file = std::make_unique<Mesh>(ReadModel(renderer.File), instances_); });
    return file.get();
}

}  // namespace Engine
