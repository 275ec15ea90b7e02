#pragma once

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

namespace Engine {

/// One weight of the typeface that all texts are set in. Lengths are shares of the font size.
class Font {
public:
    static const Font& Regular();
    static const Font& Bold();

    ~Font();

    struct Glyph {
        uint32_t Index = 0;
        uint32_t Byte = 0;  // where its character begins in the text
        float Advance = 0;
        float X = 0, Y = 0;  // from the pen
    };
    /// Adds the glyphs of a text of one style.
    void Shape(std::string_view text, size_t begin, size_t end, std::vector<Glyph>& glyphs) const;

    /// From line to line. Capitals stand in the middle of a line, so that a label looks centred in its button.
    static constexpr float LineHeight = 1.25f;
    /// From the upper edge of a line.
    float Baseline() const { return (LineHeight + capitalHeight_) / 2; }

    struct Picture {
        int Left = 0, Top = 0;  // from the pen on the baseline, y up
        int Width = 0, Height = 0;
        std::vector<uint8_t> Coverage;  // rows from the top down
    };
    /// At a size in pixels, moved to the right by a part of one.
    Picture Draw(uint32_t glyph, float pixels, float shift) const;

private:
    struct Face;
    explicit Font(std::string_view file);

    std::unique_ptr<Face> face_;  // null when the file is missing: then texts take room and stay invisible
    float capitalHeight_ = 0.7f;
};

}  // namespace Engine
