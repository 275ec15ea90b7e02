/*
 * Turns sprites, textures and plain areas into triangles. `Source` tells the base class when the
 * texture is another one, and `Build` then works out where the picture goes and which part of the
 * texture it shows, before one of the helpers lays out stretched borders, tiles or a partly filled
 * area. The helpers for borders and round fills number their vertices from 0, so they need the
 * empty mesh that `Graphic::Mesh` hands over.
 */
#include "engine/ui/image.h"

#include <algorithm>
#include <cmath>

#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/ui/canvas.h"

namespace Engine {

namespace {

static_assert(Registered<Image>);
static_assert(Registered<RawImage>);

// Bounds the number of quads: an area 1280 wide gets tiles at least 20 wide, even if the sprite is
// smaller.
constexpr int mostTiles = 64;  // in a row or column

/// The part of a rectangle between two shares of each side.
constexpr Rect Part(const Rect& r, float left, float bottom, float right, float top) {
    // Equal shares on both sides give a rectangle without size, which serves as a point.
    return {r.X + r.Width * left, r.Y + r.Height * bottom, r.Width * (right - left), r.Height * (top - bottom)};
}

uint64_t Number(const void* pointer) { return reinterpret_cast<uintptr_t>(pointer); }

}  // namespace

void Image::SetFillAmount(float amount) {
    Change(fillAmount_, amount > 0 ? std::min(amount, 1.f) : 0.f);  // not-a-number is 0
}

uint64_t Image::Source() const {
    // The address of the texture stands for the picture: once it differs, `Graphic::Mesh` builds
    // again.
    Engine::Sprite* sprite = Shown();
    return sprite ? Number(sprite->RequireTexture()) : 0;
}

void Image::Build(const Canvas& canvas, const Rect& own, GraphicMesh& mesh) {
    Rect place = own, uv{0, 0, 1, 1};
    const Pixel color = Pixel::Of(Color());
    const Engine::Sprite* sprite = Shown();
    if (sprite) {
        mesh.Texture = sprite->Texture.Get();
        if (!mesh.Texture) return;  // it comes later
        const auto width = static_cast<float>(mesh.Texture->Width());
        const auto height = static_cast<float>(mesh.Texture->Height());
        // A sprite whose rectangle has no width shows the whole texture.
        const Rect pixels = sprite->Rect.Width > 0 ? sprite->Rect : Rect{0, 0, width, height};
        uv = {pixels.X / width, pixels.Y / height, pixels.Width / width, pixels.Height / height};
        if (keepsAspect_ && place.Width > 0 && place.Height > 0) {
            // The smaller scale fits both sides. A sprite of 100 by 50 in a place of 200 by 200
            // gets scale 2, so it is 200 by 100 and moves up by 50 to the middle.
            const float scale = std::min(place.Width / pixels.Width, place.Height / pixels.Height);
            const Vector2 size{pixels.Width * scale, pixels.Height * scale};
            place = {place.X + (place.Width - size.X) / 2, place.Y + (place.Height - size.Y) / 2, size.X, size.Y};
        }
    }
    // Borders and tiles are measured on the texture, so without a sprite these types become a
    // plain quad. A fill works without one too.
    if (sprite && type_ == ImageType::Sliced) {
        BuildSliced(canvas, mesh, place, uv, color);
    } else if (sprite && type_ == ImageType::Tiled) {
        BuildTiled(canvas, mesh, place, uv, color);
    } else if (type_ == ImageType::Filled) {
        BuildFilled(mesh, place, uv, color);
    } else {
        mesh.AddQuad(place, uv, color);
    }
}

void Image::BuildSliced(const Canvas& canvas, GraphicMesh& mesh, const Rect& place, const Rect& uv, Pixel color) const {
    // The border's rectangle holds its widths: left, bottom, right, top.
    const Rect& border = Shown()->Border;
    const float scale = canvas.ReferencePixelsPerUnit() / 100 / density_;
    // Where the grid lines stand, as shares of the side. Borders of 10 and 10 on a side of 100
    // give 0, 0.1, 0.9, 1. On a side of 10 they shrink by half to 0, 0.5, 0.5, 1, which leaves no
    // middle.
    const auto cuts = [](float low, float high, float size) {
        const float fit = low + high > size ? size / (low + high) : 1;
        return std::array<float, 4>{0, low * fit / size, 1 - high * fit / size, 1};
    };
    const float width = uv.Width * static_cast<float>(mesh.Texture->Width());
    const float height = uv.Height * static_cast<float>(mesh.Texture->Height());
    // `cuts` divides by these sizes. Written as a negation, the test also turns away not-a-number.
    if (!(place.Width > 0 && place.Height > 0 && width > 0 && height > 0)) return;
    const auto x = cuts(border.X * scale, border.Width * scale, place.Width);
    const auto y = cuts(border.Y * scale, border.Height * scale, place.Height);
    const auto u = cuts(border.X, border.Width, width), v = cuts(border.Y, border.Height, height);
    for (int row = 0; row < 4; ++row) {
        for (int column = 0; column < 4; ++column) {
            // Only the lower left corner of each part is used, as the grid point.
            const Rect at = Part(place, x[column], y[row], 1, 1), texel = Part(uv, u[column], v[row], 1, 1);
            mesh.Vertices.push_back({{at.X, at.Y, 0}, {texel.X, texel.Y}, color});
            // All 16 points are added before this test, so that row * 4 + column finds them. The
            // last row and column start no cell, and cells without size are left out.
            if (row == 3 || column == 3 || x[column + 1] <= x[column] || y[row + 1] <= y[row]) continue;
            const auto corner = static_cast<uint32_t>(row * 4 + column);
            for (const uint32_t next : {0u, 4u, 5u, 5u, 1u, 0u}) mesh.Indices.push_back(corner + next);
        }
    }
}

void Image::BuildTiled(const Canvas& canvas, GraphicMesh& mesh, const Rect& place, const Rect& uv, Pixel color) const {
    const float scale = canvas.ReferencePixelsPerUnit() / 100 / density_;
    const float width = std::max(uv.Width * static_cast<float>(mesh.Texture->Width()) * scale, place.Width / mostTiles);
    const float height =
        std::max(uv.Height * static_cast<float>(mesh.Texture->Height()) * scale, place.Height / mostTiles);
    // With a step of 0 the loops below would not end.
    if (!(width > 0 && height > 0)) return;
    for (float y = 0; y < place.Height; y += height) {
        for (float x = 0; x < place.Width; x += width) {
            // The last tile is cut, not squeezed: in a width of 100 with tiles of 30, the fourth
            // is 10 wide and shows a third of the sprite.
            const float right = std::min(place.Width - x, width), top = std::min(place.Height - y, height);
            mesh.AddQuad({place.X + x, place.Y + y, right, top}, Part(uv, 0, 0, right / width, top / height), color);
        }
    }
}

void Image::BuildFilled(GraphicMesh& mesh, Rect place, Rect uv, Pixel color) const {
    const float amount = fillAmount_;
    if (amount <= 0) return;
    // Place and texture are cut at the same shares, so the fill uncovers the picture instead of
    // squeezing it.
    const auto add = [&](float left, float bottom, float right, float top) {
        mesh.AddQuad(Part(place, left, bottom, right, top), Part(uv, left, bottom, right, top), color);
    };
    switch (direction_) {
        case FillDirection::Right:
            return add(0, 0, amount, 1);
        case FillDirection::Left:
            return add(1 - amount, 0, 1, 1);
        case FillDirection::Up:
            return add(0, 0, 1, amount);
        case FillDirection::Down:
            return add(0, 1 - amount, 1, 1);
        case FillDirection::Clockwise:
        case FillDirection::CounterClockwise:
            break;
    }
    // A fan about the middle: from the top over the corners that are passed to where the hand stands.
    const auto addPoint = [&](float x, float y) {
        const Rect point = Part(place, x, y, x, y), texel = Part(uv, x, y, x, y);
        mesh.Vertices.push_back({{point.X, point.Y, 0}, {texel.X, texel.Y}, color});
    };
    const auto addHand = [&](float turn) {
        const float angle = turn * 6.2831853f * (direction_ == FillDirection::Clockwise ? 1.f : -1.f);
        // Stretches the hand from the circle to the edge of the square. An eighth of a turn
        // clockwise has x and y of about 0.707, so the reach is 0.707 and the point is the corner
        // (1, 1).
        const float x = std::sin(angle), y = std::cos(angle), reach = 0.5f / std::max(std::abs(x), std::abs(y));
        addPoint(0.5f + x * reach, 0.5f + y * reach);
    };
    addPoint(0.5f, 0.5f);
    addHand(0);
    for (const float corner : {0.125f, 0.375f, 0.625f, 0.875f}) {
        // A corner exactly at the amount is left to the last hand, else it would come twice. An
        // amount of 0.5 gives the middle, the top, two corners and the hand: 5 points, 3
        // triangles.
        if (corner < amount) addHand(corner);
    }
    addHand(amount);
    for (uint32_t i = 2; i < mesh.Vertices.size(); ++i) {
        for (const uint32_t index : {0u, i - 1, i}) mesh.Indices.push_back(index);
    }
}

uint64_t RawImage::Source() const { return Number(texture_.Get()); }

void RawImage::Build(const Canvas&, const Rect& place, GraphicMesh& mesh) {
    mesh.Texture = texture_.Get();
    mesh.AddQuad(place, textureRect_, Pixel::Of(Color()));
    // A material or a translucent colour may let things below show through, so the setting alone
    // is not enough.
    mesh.IsOpaque = isOpaque_ && texture_ && !Material() && Color().A >= 1;
}

}  // namespace Engine
