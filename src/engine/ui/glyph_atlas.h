#pragma once

#include <cstdint>

#include "engine/math/geometry.h"
#include "engine/render/texture.h"

namespace Engine {

class Font;

/// The glyphs that texts have shown lately, on one texture. Main thread only.
class GlyphAtlas {
public:
    struct Glyph {
        Rect Place;  // in pixels from the pen on the baseline, y up
        Rect Uv;
    };
    /// `quarters`: how far the pen stands to the right of a whole pixel, 0 to 3.
    static const Glyph& Find(const Font& font, uint32_t index, float pixels, int quarters);

    /// The texture that holds the glyphs now; when they outgrow it, there is another one.
    static Engine::Texture* Texture();
    /// Grows when all glyphs have moved: who shows some has to look them up again.
    static uint64_t Generation();
    /// Puts new glyphs on the texture.
    static void Finish();
};

}  // namespace Engine
