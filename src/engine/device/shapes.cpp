#include <array>
#include <cmath>
#include <functional>
#include <numbers>
#include <utility>

#include "engine/device/mesh.h"

namespace Engine {

namespace {

/// Turns every triangle to the side that its normals look at, so that shapes need not care for the order of corners.
/// Those without an area, at the poles of what is round, are left out.
void TurnOutwards(MeshData& mesh) {
    const std::vector<uint32_t> corners = std::exchange(mesh.Indices, {});
    const auto place = [&](uint32_t i) { return mesh.Vertices[i].Position + mesh.Vertices[i].Inset * 0.1f; };
    for (size_t i = 0; i < corners.size(); i += 3) {
        const uint32_t a = corners[i], b = corners[i + 1], c = corners[i + 2];
        const Vector3 normal = mesh.Vertices[a].Normal + mesh.Vertices[b].Normal + mesh.Vertices[c].Normal;
        const Vector3 area = Cross(place(b) - place(a), place(c) - place(a));
        if (area.Magnitude() < 1e-6f) continue;
        Dot(area, normal) < 0 ? mesh.AddTriangle(a, c, b) : mesh.AddTriangle(a, b, c);
    }
}

/// Its faces end before the edge, by the inset; the bands between them are rounded by their normals.
void AddBox(MeshData& mesh) {
    // Three vertices for each corner, one on each face that meets there. Bits of the corner: x, y, z.
    const auto vertex = [](int corner, int face) { return uint32_t(corner * 3 + face); };
    for (int corner = 0; corner < 8; ++corner) {
        const float side[3] = {corner & 1 ? 0.5f : -0.5f, corner & 2 ? 0.5f : -0.5f, corner & 4 ? 0.5f : -0.5f};
        for (int face = 0; face < 3; ++face) {
            float normal[3] = {}, inset[3];
            normal[face] = 2 * side[face];
            for (int axis = 0; axis < 3; ++axis) inset[axis] = axis == face ? 0 : -2 * side[axis];
            const int u = face == 0 ? 2 : 0, v = face == 1 ? 2 : 1;
            mesh.Vertices.push_back({{side[0], side[1], side[2]},
                                     {normal[0], normal[1], normal[2]},
                                     {side[u] + 0.5f, side[v] + 0.5f},
                                     {inset[0], inset[1], inset[2]}});
        }
    }
    for (int face = 0; face < 3; ++face) {
        const int along = 1 << face, a = 1 << (face + 1) % 3, b = 1 << (face + 2) % 3;
        for (const int side : {0, along}) {
            mesh.AddQuad(vertex(side, face), vertex(side | a, face), vertex(side | a | b, face),
                         vertex(side | b, face));
        }
        // The four edges along this axis, between the two other faces.
        const int first = (face + 1) % 3, second = (face + 2) % 3;
        for (const int edge : {0, a, b, a | b}) {
            mesh.AddQuad(vertex(edge, first), vertex(edge, second), vertex(edge | along, second),
                         vertex(edge | along, first));
        }
    }
    for (int corner = 0; corner < 8; ++corner)
        mesh.AddTriangle(vertex(corner, 0), vertex(corner, 1), vertex(corner, 2));
}

/// Bands of quads around the y axis: each profile point gives one ring of vertices.
void AddLathe(MeshData& mesh, int segments, int rings,
              const std::function<MeshData::Vertex(int ring, const Vector3& outwards)>& make) {
    const uint32_t base = uint32_t(mesh.Vertices.size());
    for (int ring = 0; ring < rings; ++ring) {
        for (int segment = 0; segment <= segments; ++segment) {
            const float share = float(segment) / float(segments), angle = share * 2 * std::numbers::pi_v<float>;
            MeshData::Vertex vertex = make(ring, {std::sin(angle), 0, std::cos(angle)});
            vertex.Uv.X = share;
            mesh.Vertices.push_back(vertex);
        }
    }
    const auto vertex = [&](int ring, int segment) { return base + uint32_t(ring * (segments + 1) + segment); };
    for (int ring = 0; ring + 1 < rings; ++ring) {
        for (int segment = 0; segment < segments; ++segment) {
            mesh.AddQuad(vertex(ring, segment), vertex(ring, segment + 1), vertex(ring + 1, segment + 1),
                         vertex(ring + 1, segment));
        }
    }
}

void AddCylinder(MeshData& mesh, int segments) {
    // Center of the bottom, its edge, the side, the edge of the top and its center.
    AddLathe(mesh, segments, 6, [](int ring, const Vector3& outwards) -> MeshData::Vertex {
        const float y = ring < 3 ? -0.5f : 0.5f;
        const Vector3 up{0, ring < 3 ? -1.f : 1.f, 0};
        if (ring == 0 || ring == 5) return {{0, y, 0}, up, {0, y + 0.5f}};
        const Vector3 position = outwards * 0.5f + Vector3{0, y, 0};
        if (ring == 1 || ring == 4) return {position, up, {0, y + 0.5f}, -outwards};
        return {position, outwards, {0, y + 0.5f}, -up};
    });
}

void AddCone(MeshData& mesh, int segments) {
    AddLathe(mesh, segments, 4, [](int ring, const Vector3& outwards) -> MeshData::Vertex {
        const Vector3 side = (outwards + Vector3{0, 0.5f, 0}).Normalized(),
                      edge = outwards * 0.5f - Vector3{0, 0.5f, 0};
        switch (ring) {
            case 0:
                return {{0, -0.5f, 0}, -Vector3::Up, {0, 0}};
            case 1:
                return {edge, -Vector3::Up, {0, 0}, -outwards};
            case 2:
                return {edge, side, {0, 0}, Vector3{0, 1, 0} - outwards * 0.5f};
            default:
                return {{0, 0.5f, 0}, side, {0, 1}};
        }
    });
}

void AddSphere(MeshData& mesh, int segments) {
    const int rings = segments / 2 + 3;
    AddLathe(mesh, segments, rings, [&](int ring, const Vector3& outwards) -> MeshData::Vertex {
        const float share = float(ring) / (rings - 1), angle = (share - 0.5f) * std::numbers::pi_v<float>;
        const Vector3 normal = outwards * std::cos(angle) + Vector3{0, std::sin(angle), 0};
        return {normal * 0.5f, normal, {0, share}};
    });
}

/// The inset, as long as the radius, bends the ends of a cylinder into half spheres.
void AddCapsule(MeshData& mesh, int segments) {
    const int half = segments / 4 + 1;
    AddLathe(mesh, segments, 2 * half, [&](int ring, const Vector3& outwards) -> MeshData::Vertex {
        const bool top = ring >= half;
        const float angle =
            float(top ? ring - half : half - 1 - ring) / float(half - 1) * std::numbers::pi_v<float> / 2;
        const float sign = top ? 1 : -1;
        const Vector3 normal = outwards * std::cos(angle) + Vector3{0, sign * std::sin(angle), 0};
        return {outwards * (0.5f * std::cos(angle)) + Vector3{0, sign * 0.5f, 0},
                normal,
                {0, top ? 1.f : 0.f},
                {0, -sign * (1 - std::sin(angle)), 0}};
    });
}

/// The inset, as a share of the radius, moves the inner edge outwards from the center.
void AddRing(MeshData& mesh) {
    AddLathe(mesh, 72, 2, [](int ring, const Vector3& outwards) -> MeshData::Vertex {
        const Vector3 edge = outwards * 0.5f;
        return {edge, Vector3::Up, {0, float(ring)}, ring == 0 ? -edge : Vector3()};
    });
}

void AddPlane(MeshData& mesh) {
    for (const Vector2 corner : {Vector2{0, 0}, Vector2{0, 1}, Vector2{1, 1}, Vector2{1, 0}}) {
        mesh.Vertices.push_back({{corner.X - 0.5f, 0, corner.Y - 0.5f}, Vector3::Up, corner});
    }
    mesh.AddQuad(0, 1, 2, 3);
}

}  // namespace

MeshData MakeShape(MeshRenderer::Form shape, int segments) {
    using Form = MeshRenderer::Form;
    MeshData mesh;
    switch (shape) {
        case Form::Sphere:
            AddSphere(mesh, segments);
            break;
        case Form::Cylinder:
            AddCylinder(mesh, segments);
            break;
        case Form::Capsule:
            AddCapsule(mesh, segments);
            break;
        case Form::Cone:
            AddCone(mesh, segments);
            break;
        case Form::Plane:
            AddPlane(mesh);
            break;
        case Form::Ring:
            AddRing(mesh);
            break;
        case Form::Box:
        case Form::File:
            AddBox(mesh);
            break;
    }
    TurnOutwards(mesh);
    mesh.Parts = {{0, uint32_t(mesh.Indices.size())}};
    return mesh;
}

}  // namespace Engine
