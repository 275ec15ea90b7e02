/*
 * Measures a text, finds carets in it and builds its mesh, all through one shared layout. A change
 * of the words marks the glyphs as stale, and they are shaped anew on the next use. The layout
 * holds only the lines of the last Break, so a method has to break them for its own width and size
 * before it reads an extent.
 */
#include "engine/ui/text.h"

#include <algorithm>
#include <cmath>

#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/math/scalar.h"
#include "engine/ui/canvas.h"
#include "engine/ui/glyph_atlas.h"

namespace Engine {

namespace {
static_assert(Registered<Text>);
}

TextLayout& Text::Words() const {
    if (std::exchange(wordsChanged_, false)) layout_.SetText(content_, bold_, markup_);
    return layout_;
}

float Text::PreferredWidth() const {
    TextLayout& words = Words();
    words.Break(TextLayout::AnyWidth, size_);
    return words.Extent().X;
}

float Text::PreferredHeight() const {
    TextLayout& words = Words();
    words.Break(LineWidth(Own().Fitted().Width), size_);
    return words.Extent().Y;
}

float Text::PlaceOf(size_t byte) const {
    const TextLayout& words = Words();
    // PreferredWidth also breaks the layout at size_, which SizeOf below needs for glyphs without
    // a size of their own.
    float place = (Own().Size().X - PreferredWidth()) * ShareOf(alignment_, Axis::Horizontal);
    for (const TextLayout::Glyph& glyph : words.Glyphs()) {
        if (glyph.Byte < byte) place += glyph.Advance * words.SizeOf(glyph);
    }
    return place;
}

size_t Text::ByteAt(float place) const {
    size_t nearest = 0;
    float distance = std::abs(PlaceOf(0) - place);
    const std::string& plain = Words().Plain();
    for (size_t byte = 1; byte <= plain.size(); ++byte) {
        if (byte < plain.size() && (plain[byte] & 0xc0) == 0x80) continue;  // within a character
        const float away = std::abs(PlaceOf(byte) - place);
        if (away >= distance) continue;
        distance = away;
        nearest = byte;
    }
    return nearest;
}

uint64_t Text::Source() const { return GlyphAtlas::Generation(); }

float Text::FindSize(const Rect& rect) {
    const auto fits = [&](float size) {
        const bool whole = Words().Break(LineWidth(rect.Width), size);
        const Vector2 extent = Words().Extent();
        return whole && extent.X <= rect.Width && extent.Y <= rect.Height;
    };
    int low = ToInt(minSize_), high = std::max(ToInt(maxSize_), low);  // whole sizes share their glyphs
    while (low < high) {
        // Rounded up, since with 10 and 11 left, a middle of 10 that fits would be tried for ever.
        // From 10 to 40 the first try is 25. The smallest size is returned untested when nothing
        // larger fits.
        const int middle = (low + high + 1) / 2;
        if (fits(static_cast<float>(middle))) {
            low = middle;
        } else {
            high = middle - 1;
        }
    }
    return static_cast<float>(low);
}

void Text::Build(const Canvas& canvas, const Rect& rect, GraphicMesh& mesh) {
    const float scale = canvas.ScaleFactor();
    if (content_.empty() || !(scale > 0)) return;
    if (bestFit_) bestFitSize_ = FindSize(rect);
    TextLayout& words = Words();
    // The last try of FindSize need not be the size it found, so the lines are broken again.
    words.Break(LineWidth(rect.Width), bestFit_ ? bestFitSize_ : size_);
    if (ellipsis_) return words.CutTo({rect.Width, rect.Height}).Draw(rect, alignment_, scale, Color(), mesh);
    words.Draw(rect, alignment_, scale, Color(), mesh);
}

}  // namespace Engine
