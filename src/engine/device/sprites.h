#pragma once

#include <vector>

#include "engine/render/draw_list.h"
#include "engine/render/particle_system.h"
#include "engine/render/renderer.h"
#include "engine/ui/text_layout.h"

namespace Engine {

/// A camera's position and axes: billboards turn towards it.
struct Viewpoint {
    Vector3 Eye, Right, Up;
};

/// Triangles of one picture.
struct SpriteBuffer {
    std::vector<DrawList::Vertex> Vertices;
    std::vector<uint32_t> Indices;

    void Clear() {
        Vertices.clear();
        Indices.clear();
    }
    /// The last vertices, as a triangle strip from `first` on.
    void AddStrip(size_t first);
    void AddQuad(const Vector3& center, const Vector3& right, const Vector3& up, Pixel color);
    /// A band through points, turned towards the viewer.
    template <class Point>
    void AddBand(size_t count, const Point& point, const Viewpoint& viewpoint);
};

/// The particles of one system that are in the air.
class ParticleCloud final : public RendererMemory {
public:
    static ParticleCloud& Of(ParticleSystem& system);
    void Step(const ParticleSystem& system, float seconds, uint32_t frame);
    void Draw(const ParticleSystem& system, const Color& tint, const Viewpoint& viewpoint, SpriteBuffer& sprites) const;
    bool IsEmpty() const { return particles_.empty(); }

private:
    struct Particle {
        Vector3 Position, Velocity;
        float Age, Lifetime, Size, Angle, Spin;
    };
    void Emit(const ParticleSystem& system, float age);

    std::vector<Particle> particles_;
    float time_ = -1, due_ = 0;  // of the playback at the last step; -1 before the first one
    uint32_t frame_ = 0;
};

/// The path along which a trail's object came.
class TrailPath final : public RendererMemory {
public:
    static TrailPath& Of(TrailRenderer& trail);
    void Step(const TrailRenderer& trail, double now, uint32_t frame);
    void Draw(const TrailRenderer& trail, const Color& tint, double now, const Viewpoint& viewpoint,
              SpriteBuffer& sprites) const;

private:
    struct Point {
        Vector3 Position;
        double Time;
    };
    std::vector<Point> points_;  // the newest last
    uint32_t frame_ = 0;
};

/// The glyphs of a text in the world.
class TextPicture final : public RendererMemory {
public:
    static TextPicture& Of(TextMesh& text);
    struct Sheet {
        Vector3 Center, Right, Up;
        float LineHeight;  // in lengths of the two axes
    };
    void Draw(const std::string& text, const Color& color, const Color& tint, const Sheet& sheet,
              SpriteBuffer& sprites);

private:
    std::string text_;
    TextLayout layout_;
};

void DrawLine(const LineRenderer& line, const Color& tint, const Viewpoint& viewpoint, SpriteBuffer& sprites);

/// What developers noted down with `DebugDraw`, in pixels of the screen.
void DrawDebugLines(SpriteBuffer& sprites);
void DrawDebugLabels(SpriteBuffer& sprites);

Color operator*(const Color& a, const Color& b);

}  // namespace Engine
