#include "engine/device/sprites.h"

#include <algorithm>
#include <cmath>

#include "engine/core/random.h"
#include "engine/core/scene_object.h"
#include "engine/math/scalar.h"
#include "engine/render/camera.h"
#include "engine/render/debug_draw.h"
#include "engine/ui/glyph_atlas.h"

namespace Engine {

namespace {

float Between(Vector2 range) { return Random::Effects().Range(range.X, range.Y); }

/// What a device keeps of a renderer; `T` anew at the first time.
template <class T>
T& MemoryOf(Renderer& renderer) {
    if (!renderer.Memory) renderer.Memory = std::make_unique<T>();
    return static_cast<T&>(*renderer.Memory);
}

struct BandPoint {
    Vector3 Position;
    float Width;
    Pixel Color;
};

}  // namespace

Color operator*(const Color& a, const Color& b) { return {a.R * b.R, a.G * b.G, a.B * b.B, a.A * b.A}; }

void SpriteBuffer::AddStrip(size_t first) {
    for (size_t i = first; i + 3 < Vertices.size(); i += 2) {
        const uint32_t a = uint32_t(i);
        Indices.insert(Indices.end(), {a, a + 1, a + 2, a + 1, a + 3, a + 2});
    }
}

void SpriteBuffer::AddQuad(const Vector3& center, const Vector3& right, const Vector3& up, Pixel color) {
    const size_t first = Vertices.size();
    Vertices.push_back({center - right - up, {0, 0}, color});
    Vertices.push_back({center + right - up, {1, 0}, color});
    Vertices.push_back({center - right + up, {0, 1}, color});
    Vertices.push_back({center + right + up, {1, 1}, color});
    AddStrip(first);
}

template <class Point>
void SpriteBuffer::AddBand(size_t count, const Point& point, const Viewpoint& viewpoint) {
    if (count < 2) return;
    const size_t first = Vertices.size();
    for (size_t i = 0; i < count; ++i) {
        const BandPoint at = point(i);
        const Vector3 along = point(std::min(i + 1, count - 1)).Position - point(i > 0 ? i - 1 : 0).Position;
        const Vector3 side = Cross(along, at.Position - viewpoint.Eye).Normalized() * (at.Width * 0.5f);
        const float share = float(i) / float(count - 1);
        Vertices.push_back({at.Position - side, {share, 0}, at.Color});
        Vertices.push_back({at.Position + side, {share, 1}, at.Color});
    }
    AddStrip(first);
}

// ---- Particles ----

ParticleCloud& ParticleCloud::Of(ParticleSystem& system) { return MemoryOf<ParticleCloud>(system); }

void ParticleCloud::Emit(const ParticleSystem& system, float age) {
    if (int(particles_.size()) >= system.MaxParticles) return;
    Random& random = Random::Effects();
    const Vector3& size = system.SourceSize;
    Vector3 position, direction = Vector3::Forward;
    switch (system.Shape) {
        case ParticleSystem::Source::Cone: {
            const float around = random.Range(0.f, 360.f) * DegreesToRadians, out = std::sqrt(random.Range(0.f, 1.f));
            const Vector3 side{std::cos(around), std::sin(around), 0};
            const float angle = size.Y * out * DegreesToRadians;
            position = side * (size.X * out);
            direction = side * std::sin(angle) + Vector3::Forward * std::cos(angle);
            break;
        }
        case ParticleSystem::Source::Sphere:
            position = random.InUnitSphere();
            direction = position.Normalized();
            position = Scale(position, size);
            break;
        case ParticleSystem::Source::Box:
            position = Scale({random.Range(-0.5f, 0.5f), random.Range(-0.5f, 0.5f), random.Range(-0.5f, 0.5f)}, size);
            break;
    }
    if (system.InWorld) {
        position = system.Object()->ToWorld(position);
        direction = system.Object()->Rotation() * direction;
    }
    const Vector3 velocity = direction * Between(system.Speed);
    particles_.push_back({position + velocity * age, velocity, age, std::max(Between(system.Lifetime), 0.01f),
                          Between(system.StartSize), random.Range(0.f, 360.f), Between(system.Spin)});
}

void ParticleCloud::Step(const ParticleSystem& system, float seconds, uint32_t frame) {
    if (frame != frame_ + 1) {  // it was switched off: what is left belongs to an earlier use
        particles_.clear();
        time_ = -1;
        due_ = 0;
    }
    frame_ = frame;

    const float slower = std::max(1 - system.Drag * seconds, 0.f), fall = 9.81f * system.Gravity * seconds;
    for (Particle& particle : particles_) {
        particle.Age += seconds;
        particle.Velocity = particle.Velocity * slower - Vector3{0, fall, 0};
        particle.Position += particle.Velocity * seconds;
        particle.Angle += particle.Spin * seconds;
    }
    std::erase_if(particles_, [](const Particle& particle) { return particle.Age >= particle.Lifetime; });

    const float now = system.PlaybackTime(), before = now < time_ ? -1 : time_;
    time_ = now;
    if (!system.IsPlaying() || !system.Emission) return;
    const float round = std::max(system.Duration, 0.01f);
    if (before < 0 || std::floor(now / round) > std::floor(before / round)) {
        for (int i = 0; i < system.Burst; ++i) Emit(system, 0);
    }
    due_ += system.Rate * seconds;
    const int count = std::min(ToInt(due_), system.MaxParticles);
    due_ -= std::floor(due_);
    for (int i = 0; i < count; ++i) Emit(system, seconds * float(i) / float(count));
}

void ParticleCloud::Draw(const ParticleSystem& system, const Color& tint, const Viewpoint& viewpoint,
                         SpriteBuffer& sprites) const {
    const Color start = system.StartColor * tint;
    const bool fades = system.ColorOverLife.Colors.empty() && system.ColorOverLife.Alphas.empty();
    const SceneObject* space = system.InWorld ? nullptr : system.Object();
    for (const Particle& particle : particles_) {
        const float life = particle.Age / particle.Lifetime;
        const Color color = start * (fades ? Color{1, 1, 1, 1 - life} : system.ColorOverLife.Evaluate(life));
        const float grown = system.SizeOverLife.Empty() ? 1 : system.SizeOverLife.Evaluate(life);
        const float half = particle.Size * grown * 0.5f, angle = particle.Angle * DegreesToRadians;
        const float sine = std::sin(angle) * half, cosine = std::cos(angle) * half;
        sprites.AddQuad(space ? space->ToWorld(particle.Position) : particle.Position,
                        viewpoint.Right * cosine + viewpoint.Up * sine, viewpoint.Up * cosine - viewpoint.Right * sine,
                        Pixel::Of(color));
    }
}

// ---- Trails and lines ----

TrailPath& TrailPath::Of(TrailRenderer& trail) { return MemoryOf<TrailPath>(trail); }

void TrailPath::Step(const TrailRenderer& trail, double now, uint32_t frame) {
    if (frame != frame_ + 1) points_.clear();
    frame_ = frame;

    const Vector3& position = trail.Object()->Position();
    const float spacing = std::max(trail.StartWidth * 0.5f, 0.05f);
    std::erase_if(points_, [&](const Point& point) { return now - point.Time > trail.Time; });
    // The newest point follows the object until it is far enough from the one before.
    if (points_.size() < 2 || Distance(points_[points_.size() - 2].Position, position) > spacing) {
        points_.push_back({position, now});
    } else {
        points_.back() = {position, now};
    }
}

void TrailPath::Draw(const TrailRenderer& trail, const Color& tint, double now, const Viewpoint& viewpoint,
                     SpriteBuffer& sprites) const {
    const auto point = [&](size_t i) -> BandPoint {
        const float age = now - points_[i].Time, share = trail.Time > 0 ? std::min(age / trail.Time, 1.f) : 1;
        return {points_[i].Position, Lerp(trail.StartWidth, trail.EndWidth, share),
                Pixel::Of(Lerp(trail.StartColor, trail.EndColor, share) * tint)};
    };
    sprites.AddBand(points_.size(), point, viewpoint);
}

// ---- Texts ----

TextPicture& TextPicture::Of(TextMesh& text) { return MemoryOf<TextPicture>(text); }

void TextPicture::Draw(const std::string& text, const Color& color, const Color& tint, const Sheet& sheet,
                       SpriteBuffer& sprites) {
    if (text_ != text) layout_.SetText(text_ = text, true, true);
    constexpr float pixels = 48;  // of every glyph, whatever its size in the world
    layout_.Break(TextLayout::AnyWidth, sheet.LineHeight / Font::LineHeight);
    const Vector2 extent = layout_.Extent();
    float top = extent.Y / 2;
    for (const TextLayout::Line& line : layout_.Lines()) {
        float pen = -line.Width / 2;
        const float baseline = top - line.Size * Font::Regular().Baseline();
        for (size_t i = line.Begin; i < line.End; ++i) {
            const TextLayout::Glyph& glyph = layout_.Glyphs()[i];
            const TextLayout::Run& run = layout_.RunOf(glyph);
            const GlyphAtlas::Glyph& picture = GlyphAtlas::Find(TextLayout::FontOf(run), glyph.Index, pixels, 0);
            const float scale = layout_.SizeOf(glyph) / pixels;
            const Rect& place = picture.Place;
            const float x = pen + glyph.X * layout_.SizeOf(glyph) + place.X * scale, y = baseline + place.Y * scale;
            const Pixel tone = Pixel::Of(run.Color.value_or(color) * tint);
            const size_t first = sprites.Vertices.size();
            for (const Vector2 corner : {Vector2{0, 0}, Vector2{1, 0}, Vector2{0, 1}, Vector2{1, 1}}) {
                const Rect& uv = picture.Uv;
                sprites.Vertices.push_back({sheet.Center + sheet.Right * (x + corner.X * place.Width * scale) +
                                                sheet.Up * (y + corner.Y * place.Height * scale),
                                            {uv.X + corner.X * uv.Width, uv.Y + corner.Y * uv.Height},
                                            tone});
            }
            sprites.AddStrip(first);
            pen += glyph.Advance * layout_.SizeOf(glyph);
        }
        top -= line.Size * Font::LineHeight;
    }
    GlyphAtlas::Finish();
}

void DrawLine(const LineRenderer& line, const Color& tint, const Viewpoint& viewpoint, SpriteBuffer& sprites) {
    const size_t count = line.Points.size();
    const auto point = [&](size_t i) -> BandPoint {
        const float share = count > 1 ? float(i) / float(count - 1) : 0;
        return {line.InWorld ? line.Points[i] : line.Object()->ToWorld(line.Points[i]),
                Lerp(line.StartWidth, line.EndWidth, share),
                Pixel::Of(Lerp(line.StartColor, line.EndColor, share) * tint)};
    };
    sprites.AddBand(count, point, viewpoint);
}

// ---- For developers ----

void DrawDebugLines(SpriteBuffer& sprites) {
    const Camera* camera = Camera::Main();
    if (!camera) return;
    const auto line = [&](const Vector3& from, const Vector3& to, Pixel color) {
        const Vector3 a = camera->WorldToScreen(from), b = camera->WorldToScreen(to);
        if (std::min(a.Z, b.Z) < camera->NearPlane) return;
        const Vector3 along{(b.X - a.X) / 2, (b.Y - a.Y) / 2, 0};
        const Vector3 side = Vector3{-along.Y, along.X, 0}.Normalized();
        sprites.AddQuad({(a.X + b.X) / 2, (a.Y + b.Y) / 2, 0}, along, side, color);
    };
    for (const DebugDraw::Item* item : DebugDraw::Visible()) {
        const Pixel color = Pixel::Of(item->Color);
        switch (item->Kind) {
            case DebugDraw::Kind::Line:
                line(item->A, item->B, color);
                break;
            case DebugDraw::Kind::Sphere:
            case DebugDraw::Kind::WireSphere: {
                constexpr int corners = 24;
                Vector3 last{0, item->Radius, 0};
                for (int i = 1; i <= corners; ++i) {
                    const float angle = 360 * DegreesToRadians * float(i) / corners;
                    const Vector3 next{item->Radius * std::sin(angle), item->Radius * std::cos(angle), 0};
                    line(item->A + last, item->A + next, color);
                    line(item->A + Vector3{last.X, 0, last.Y}, item->A + Vector3{next.X, 0, next.Y}, color);
                    line(item->A + Vector3{0, last.X, last.Y}, item->A + Vector3{0, next.X, next.Y}, color);
                    last = next;
                }
                break;
            }
            case DebugDraw::Kind::WireBox:
                for (const float y : {-0.5f, 0.5f}) {
                    for (const float z : {-0.5f, 0.5f}) {
                        const auto edge = [&](const Vector3& from, const Vector3& to) {
                            line(item->A + Scale(from, item->B), item->A + Scale(to, item->B), color);
                        };
                        edge({-0.5f, y, z}, {0.5f, y, z});
                        edge({y, -0.5f, z}, {y, 0.5f, z});
                        edge({y, z, -0.5f}, {y, z, 0.5f});
                    }
                }
                break;
            case DebugDraw::Kind::Label:
                break;
        }
    }
}

void DrawDebugLabels(SpriteBuffer& sprites) {
    constexpr float usualSize = 16;
    for (const DebugDraw::Item* item : DebugDraw::Visible()) {
        if (item->Kind != DebugDraw::Kind::Label) continue;
        const float size = item->FontSize > 0 ? item->FontSize : usualSize;
        TextPicture().Draw(item->Text, item->Color, {}, {item->A, Vector3::Right, Vector3::Up, size}, sprites);
    }
}

}  // namespace Engine
