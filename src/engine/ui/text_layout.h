#pragma once

#include <limits>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/color.h"
#include "engine/math/geometry.h"
#include "engine/ui/font.h"

namespace Engine {

enum class Alignment : int32_t;
struct GraphicMesh;

/// A text as glyphs in lines. Glyphs are made once for a text, lines for each width and size.
class TextLayout {
public:
    /// A stretch of one style.
    struct Run {
        size_t Begin = 0;  // byte
        bool Bold = false;
        std::optional<Engine::Color> Color;
        float Size = 0;  // 0: that of the whole text
    };
    struct Glyph : Font::Glyph {
        uint32_t Run = 0;
    };
    struct Line {
        size_t Begin = 0, End = 0;  // glyphs
        float Width = 0;            // without blanks at its end
        float Size = 0;             // of its largest glyph
    };

    /// With markup, `<b>`, `<color=#RRGGBB>`, `<color=#RRGGBBAA>` and `<size=n>` are tags; all others are shown.
    void SetText(std::string_view text, bool isBold, bool hasMarkup);

    static constexpr float AnyWidth = std::numeric_limits<float>::infinity();
    /// Breaks lines between words. False when one had to be cut, since it is wider than the line.
    bool Break(float width, float size);

    /// After `Break`: a copy with no more than fits into the room, ending in an ellipsis where something is left out.
    TextLayout CutTo(Vector2 room) const;

    /// Without tags.
    const std::string& Plain() const { return plain_; }
    const std::vector<Glyph>& Glyphs() const { return glyphs_; }
    const std::vector<Line>& Lines() const { return lines_; }
    const Run& RunOf(const Glyph& glyph) const { return runs_[glyph.Run]; }
    float SizeOf(const Glyph& glyph) const { return RunOf(glyph).Size > 0 ? RunOf(glyph).Size : size_; }
    static const Font& FontOf(const Run& run) { return run.Bold ? Font::Bold() : Font::Regular(); }
    /// The size of all lines together.
    Vector2 Extent() const;

    /// Adds the glyphs as triangles. `scale`: how many pixels a unit is likely to have on the screen.
    void Draw(const Rect& place, Alignment alignment, float scale, const Color& color, GraphicMesh& mesh) const;

private:
    void ParseMarkup(std::string_view text);
    void AddLine(size_t begin, size_t end);

    std::string plain_;
    std::vector<Run> runs_;
    std::vector<Glyph> glyphs_;
    std::vector<Font::Glyph> shaped_;
    std::vector<Line> lines_;
    float width_ = -1, size_ = 0;
    bool cut_ = false;
};

}  // namespace Engine
