#pragma once

#include "engine/ui/graphic.h"
#include "game/core/engine_names.h"

namespace Vornholt::UI {

/// Eight copies of the text on its object behind it, one in each direction. The outline of a text that shrinks to fit
/// shrinks with it.
class TextOutline final : public Engine::MeshEffect {
public:
    const Color& EffectColor() const { return effectColor_; }
    void SetEffectColor(const Color& color);
    Vector2 EffectDistance() const { return effectDistance_; }
    void SetEffectDistance(Vector2 distance);
    /// Whether the outline fades with the letters.
    bool UseGraphicAlpha() const { return useGraphicAlpha_; }
    void SetUseGraphicAlpha(bool use);

    void ModifyMesh(std::vector<Engine::DrawList::Vertex>& triangles) override;

    static void Fields(auto&& f) {
        f(Member<&TextOutline::effectColor_>);
        f(Member<&TextOutline::EffectDistance>, &TextOutline::SetEffectDistance);
        f(Member<&TextOutline::useGraphicAlpha_>);
    }

private:
    Color effectColor_{0, 0, 0, 0.5f};
    Vector2 effectDistance_{1, -1};
    bool useGraphicAlpha_ = true;
};

}  // namespace Vornholt::UI
