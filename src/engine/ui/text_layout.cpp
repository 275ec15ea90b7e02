/*
 * Turns a text into quads in three stages: SetText splits it into runs of one style and shapes
 * them into glyphs, Break gathers the glyphs into lines, and Draw places them. Advances are kept
 * without a size and scaled by SizeOf, so a new width or size needs only another Break. Glyphs
 * refer to bytes and runs by index, and lines to glyphs, so a copy stands on its own. Extent,
 * CutTo and Draw read the lines of the last Break.
 */
#include "engine/ui/text_layout.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "engine/math/hex_color.h"
#include "engine/math/scalar.h"
#include "engine/ui/glyph_atlas.h"
#include "engine/ui/graphic.h"
#include "engine/ui/layout.h"

namespace Engine {

namespace {

constexpr float tolerance = 0.01f;  // a text shall fit into the width that it preferred

/// What stands between the angle brackets; false when it is no tag.
bool Apply(std::string_view tag, TextLayout::Run& run) {
    if (tag == "b") {
        run.Bold = true;
        return true;
    }
    if (tag.starts_with("color=")) {
        const std::optional<Color> color = ParseHexColor(tag.substr(6));
        if (color) run.Color = color;
        return color.has_value();
    }
    if (tag.starts_with("size=")) {
        float size = 0;
        const auto [end, error] = std::from_chars(tag.data() + 5, tag.data() + tag.size(), size);
        // The number must reach the end of the tag, so "size=12px" is shown as text. The negated
        // test also turns away NaN.
        if (error != std::errc() || end != tag.data() + tag.size() || !(size > 0 && size < 1000)) return false;
        run.Size = size;
        return true;
    }
    return false;
}

}  // namespace

void TextLayout::ParseMarkup(std::string_view text) {
    struct Open {
        std::string_view Name;
        Run Before;
    };
    // The innermost tag is last, and only that one can be closed. Closing it brings back the whole
    // style from before it.
    std::vector<Open> open;
    while (!text.empty()) {
        const size_t begin = text.find('<');
        plain_ += text.substr(0, begin);
        if (begin == text.npos) return;
        text.remove_prefix(begin);

        const size_t end = text.find('>');
        const std::string_view tag = end == text.npos ? std::string_view() : text.substr(1, end - 1);
        Run run = runs_.back();
        bool known = false;
        if (tag.starts_with('/')) {
            known = !open.empty() && open.back().Name == tag.substr(1);
            if (known) {
                run = open.back().Before;
                open.pop_back();
            }
        } else if (Apply(tag, run)) {
            known = true;
            open.push_back({tag.substr(0, tag.find('=')), runs_.back()});
        }
        // Only the bracket becomes text and the search goes on right behind it, so a tag that
        // follows a lone bracket is still found.
        if (!known) {
            plain_ += '<';
            text.remove_prefix(1);
            continue;
        }
        text.remove_prefix(end + 1);
        run.Begin = plain_.size();
        // Tags with no text between them share one run: since run began as a copy of the last one,
        // "b" and then "size=30" leave a single run with both.
        if (runs_.back().Begin == run.Begin) {
            runs_.back() = run;
        } else {
            runs_.push_back(run);
        }
    }
}

void TextLayout::SetText(std::string_view text, bool isBold, bool hasMarkup) {
    plain_.clear();
    glyphs_.clear();
    runs_.assign(1, {0, isBold, {}, 0});
    // Matches no usual width, so that the next Break does not take the old text's lines for its
    // own.
    width_ = -1;
    if (hasMarkup) {
        ParseMarkup(text);
    } else {
        plain_ = text;
    }
    for (uint32_t run = 0; run < runs_.size(); ++run) {
        const size_t end = run + 1 < runs_.size() ? runs_[run + 1].Begin : plain_.size();
        shaped_.clear();
        FontOf(runs_[run]).Shape(plain_, runs_[run].Begin, end, shaped_);
        for (const Font::Glyph& glyph : shaped_) glyphs_.push_back({glyph, run});
    }
    // Line ends take no room and show nothing.
    std::erase_if(glyphs_, [&](const Glyph& glyph) { return plain_[glyph.Byte] == '\r'; });
    for (Glyph& glyph : glyphs_) {
        if (plain_[glyph.Byte] == '\n') glyph.Advance = 0;
    }
}

bool TextLayout::Break(float width, float size) {
    if (width == width_ && size == size_) return !cut_;
    width_ = width;
    size_ = size;
    cut_ = false;
    lines_.clear();

    size_t begin = 0, gap = 0;   // the line's first glyph; the first one behind its latest blank
    float right = 0, gapAt = 0;  // where the pen stands, and where it stood there
    for (size_t i = 0; i < glyphs_.size(); ++i) {
        const char letter = plain_[glyphs_[i].Byte];
        if (letter == '\n') {
            AddLine(begin, i);
            begin = gap = i + 1;
            right = 0;
            continue;
        }
        const float advance = glyphs_[i].Advance * SizeOf(glyphs_[i]);
        // With 10 for each glyph and a width of 35, "ab cd" stands at 30 behind the blank and c
        // would end at 40, so c starts the next line. "abcdef" has no gap and is cut before d.
        // Blanks may hang over the edge, and a line broken here has at least one glyph. It is a
        // loop because what moves down may still be too wide together with this glyph.
        while (right + advance > width + tolerance && letter != ' ' && i > begin) {
            if (gap > begin) {
                right -= gapAt;
            } else {
                gap = i;
                right = 0;
                cut_ = true;
            }
            AddLine(begin, gap);
            begin = gap;
        }
        right += advance;
        if (letter == ' ' || letter == '-') {
            gap = i + 1;
            gapAt = right;
        }
    }
    // Also adds the empty line of an empty text, or the one behind a final line end.
    AddLine(begin, glyphs_.size());
    return !cut_;
}

void TextLayout::AddLine(size_t begin, size_t end) {
    // An empty line has no glyph to take its height from, so it gets the size of the text.
    Line line{begin, end, 0, begin == end ? size_ : 0};
    float right = 0;
    for (size_t i = begin; i < end; ++i) {
        right += glyphs_[i].Advance * SizeOf(glyphs_[i]);
        if (plain_[glyphs_[i].Byte] != ' ') line.Width = right;
        line.Size = std::max(line.Size, SizeOf(glyphs_[i]));
    }
    lines_.push_back(line);
}

TextLayout TextLayout::CutTo(Vector2 room) const {
    TextLayout cut = *this;
    while (cut.lines_.size() > 1 && cut.Extent().Y > room.Y + tolerance) cut.lines_.pop_back();
    const auto tooWide =
        std::ranges::find_if(cut.lines_, [&](const Line& line) { return line.Width > room.X + tolerance; });
    if (tooWide != cut.lines_.end()) {
        cut.lines_.erase(tooWide + 1, cut.lines_.end());
    } else if (cut.lines_.size() == lines_.size()) {
        return cut;
    }

    const Line last = cut.lines_.back();
    // An empty last line may begin one past the last glyph; the ellipsis then takes the style of
    // the glyph before.
    const uint32_t run = glyphs_[std::min(last.Begin, glyphs_.size() - 1)].Run;
    cut.plain_ += "…";
    cut.shaped_.clear();
    FontOf(runs_[run]).Shape(cut.plain_, plain_.size(), cut.plain_.size(), cut.shaped_);
    const Glyph ellipsis{cut.shaped_.front(), run};
    // The ellipsis is counted first: with 10 for each glyph and a room of 35, two letters stay
    // before it, as a third would make 40.
    float width = ellipsis.Advance * SizeOf(ellipsis);
    size_t end = last.Begin;
    while (end < last.End && (width += glyphs_[end].Advance * SizeOf(glyphs_[end])) <= room.X) ++end;
    cut.glyphs_.resize(end);
    cut.glyphs_.push_back(ellipsis);
    cut.lines_.pop_back();
    cut.AddLine(last.Begin, end + 1);
    return cut;
}

Vector2 TextLayout::Extent() const {
    Vector2 extent;
    for (const Line& line : lines_) {
        extent.X = std::max(extent.X, line.Width);
        extent.Y += line.Size * Font::LineHeight;
    }
    return extent;
}

void TextLayout::Draw(const Rect& place, Alignment alignment, float scale, const Color& color,
                      GraphicMesh& mesh) const {
    // All in whole pixels from the origin, so that glyphs meet the screen's pixels as they were drawn.
    const float left = std::round(place.X * scale), top = std::round((place.Y + place.Height) * scale);
    float down = (place.Height - Extent().Y) * ShareOf(alignment, Axis::Vertical);
    for (const Line& line : lines_) {
        const float baseline = top - std::round((down + line.Size * Font::Regular().Baseline()) * scale);
        float pen = (place.Width - line.Width) * ShareOf(alignment, Axis::Horizontal);
        for (size_t i = line.Begin; i < line.End; ++i) {
            const Glyph& glyph = glyphs_[i];
            const Run& run = RunOf(glyph);
            const float size = SizeOf(glyph);
            // The nearest quarter of a pixel: 10.3 gives 41, which is pixel 10 and the picture for
            // one quarter. Below zero it works alike: -0.25 gives -1, which is pixel -1 and three
            // quarters.
            const int quarters = ToInt(std::floor((pen + glyph.X * size) * scale * 4 + 0.5f));
            // The pen itself is not rounded, so errors do not add up along the line.
            pen += glyph.Advance * size;

            const GlyphAtlas::Glyph& picture = GlyphAtlas::Find(FontOf(run), glyph.Index, size * scale, quarters & 3);
            if (picture.Place.Width <= 0) continue;
            const float x = left + static_cast<float>(quarters >> 2) + picture.Place.X;
            const float y = baseline + std::round(glyph.Y * size * scale) + picture.Place.Y;
            Color own = color;
            // The alphas are multiplied, so coloured words fade with the rest: 0.5 and 0.5 give
            // 0.25.
            if (run.Color) own = {run.Color->R, run.Color->G, run.Color->B, run.Color->A * color.A};
            mesh.AddQuad({x / scale, y / scale, picture.Place.Width / scale, picture.Place.Height / scale}, picture.Uv,
                         Pixel::Of(own));
        }
        down += line.Size * Font::LineHeight;
    }
    mesh.Texture = GlyphAtlas::Texture();
    mesh.OnWholePixels = true;
}

}  // namespace Engine
