/*
 * Draws a text nine times over: eight shifted copies in one colour, then the letters themselves.
 * The setters store a value and call MarkChanged; the mesh work happens in ModifyMesh, which gets
 * the triangles of the graphic and replaces them with the longer list.
 */
#include "ui/widgets/text_outline.h"

#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/ui/text.h"

namespace Vornholt::UI {

namespace {
static_assert(Engine::Registered<TextOutline>);
}

void TextOutline::SetEffectColor(const Color& color) {
    effectColor_ = color;
    MarkChanged();
}

void TextOutline::SetEffectDistance(Vector2 distance) {
    constexpr float limit = 600;
    distance = {std::clamp(distance.X, -limit, limit), std::clamp(distance.Y, -limit, limit)};
    // Compares the clamped value, so that going from 700 to 800 stores 600 twice and marks nothing
    // the second time.
    if (std::exchange(effectDistance_, distance) != distance) MarkChanged();
}

void TextOutline::SetUseGraphicAlpha(bool use) {
    useGraphicAlpha_ = use;
    MarkChanged();
}

void TextOutline::ModifyMesh(std::vector<Engine::DrawList::Vertex>& triangles) {
    const auto* text = Object()->GetComponent<Engine::Text>();
    // A maximum above 1 keeps the divisor below positive.
    const bool shrinks = text && text->BestFit() && text->MaxSize() > 1;
    const auto [dx, dy] = effectDistance_ * (shrinks ? text->BestFitSize() / (text->MaxSize() - 1) : 1);
    const Vector2 offsets[] = {{dx, dy}, {dx, -dy}, {-dx, dy}, {-dx, -dy}, {dx, 0}, {-dx, 0}, {0, dy}, {0, -dy}};
    const Engine::Pixel color = Engine::Pixel::Of(effectColor_);

    std::vector<Engine::DrawList::Vertex> outlined;
    outlined.reserve(triangles.size() * (std::size(offsets) + 1));
    for (const Vector2 offset : offsets) {
        for (Engine::DrawList::Vertex vertex : triangles) {
            // Alphas of 128 and 128 give 128 * 128 / 255 = 64.
            const auto alpha = static_cast<uint8_t>(useGraphicAlpha_ ? color.A * vertex.Color.A / 255 : color.A);
            vertex.Position.X += offset.X;
            vertex.Position.Y += offset.Y;
            vertex.Color = {color.R, color.G, color.B, alpha};
            outlined.push_back(vertex);
        }
    }
    // Later triangles cover earlier ones, so the letters must come last.
    outlined.insert(outlined.end(), triangles.begin(), triangles.end());
    triangles = std::move(outlined);
}

}  // namespace Vornholt::UI
