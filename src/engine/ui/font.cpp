#include "engine/ui/font.h"

#include <ft2build.h>
#include <hb.h>

#include <string>

#include "engine/assets/resources.h"
#include "engine/core/field_table.h"
#include "engine/core/log.h"
#include FT_FREETYPE_H
#include FT_OUTLINE_H

namespace Engine {

namespace {

struct FontFile final : Asset {
    std::string Bytes;
};

const bool readsFonts = [] {
    AssetStore::AddFormat<FontFile>(".ttf", [](AssetStore& store, const std::string& path) -> std::unique_ptr<Asset> {
        auto file = std::make_unique<FontFile>();
        file->Bytes = store.Read(path);
        return file;
    });
    return true;
}();

FT_Library Library() {
    static const FT_Library library = [] {
        FT_Library opened = nullptr;
        FT_Init_FreeType(&opened);
        return opened;
    }();
    return library;
}

}  // namespace

struct Font::Face {
    // Neither library copies the bytes, so they must stay unchanged and in place while the handles
    // live. As a member they are destroyed only after the destructor's body has released those.
    std::string Bytes;
    FT_Face Outlines = nullptr;
    hb_font_t* Shapes = nullptr;
    hb_buffer_t* Buffer = nullptr;
    float UnitsPerSize = 1;
    hb_codepoint_t Replacement = 0;  // the glyph for characters that the font lacks

    explicit Face(std::string bytes) : Bytes(std::move(bytes)) {
        FT_New_Memory_Face(Library(), reinterpret_cast<const FT_Byte*>(Bytes.data()),
                           static_cast<FT_Long>(Bytes.size()), 0, &Outlines);
        hb_blob_t* blob = hb_blob_create(Bytes.data(), static_cast<unsigned>(Bytes.size()), HB_MEMORY_MODE_READONLY,
                                         nullptr, nullptr);
        hb_face_t* face = hb_face_create(blob, 0);
        Shapes = hb_font_create(face);
        // A new HarfBuzz font is scaled to its units per em, so dividing by this gives shares of
        // the size: 1024 of 2048 units are 0.5.
        UnitsPerSize = static_cast<float>(hb_face_get_upem(face));
        // U+FFFD is preferred, then the question mark. If the font has neither, this is glyph 0,
        // its own sign for a missing character.
        if (!hb_font_get_nominal_glyph(Shapes, 0xfffd, &Replacement))
            hb_font_get_nominal_glyph(Shapes, '?', &Replacement);
        // The font holds a reference to the face and the face one to the blob, so both can be let
        // go here.
        hb_face_destroy(face);
        hb_blob_destroy(blob);
        Buffer = hb_buffer_create();
    }
    ~Face() {
        hb_buffer_destroy(Buffer);
        hb_font_destroy(Shapes);
        FT_Done_Face(Outlines);
    }
};

const Font& Font::Regular() {
    // Made at first use and never destroyed, so it can be used even while other statics are being
    // torn down.
    static const Font& font = *new Font("Fonts/Play-Regular");
    return font;
}

const Font& Font::Bold() {
    static const Font& font = *new Font("Fonts/Play-Bold");
    return font;
}

Font::~Font() = default;

Font::Font(std::string_view file) {
    Guarded([&] {
        // The face gets its own copy of the bytes and does not depend on the asset staying loaded.
        if (const auto* loaded = Resources::Load<FontFile>(file)) face_ = std::make_unique<Face>(loaded->Bytes);
    });
    if (!face_ || !face_->Outlines) {
        Logger::Get("UI").Error("There is no font " + std::string(file) + ": texts stay invisible");
        // A face without outlines is dropped too, so the other methods need to test only the
        // pointer.
        face_ = nullptr;
        return;
    }
    // Unscaled metrics are in font units: an H rising 1400 of 2000 units above the baseline gives
    // 0.7.
    if (FT_Load_Char(face_->Outlines, 'H', FT_LOAD_NO_SCALE) == 0) {
        capitalHeight_ = static_cast<float>(face_->Outlines->glyph->metrics.horiBearingY) / face_->UnitsPerSize;
    }
}

void Font::Shape(std::string_view text, size_t begin, size_t end, std::vector<Glyph>& glyphs) const {
    if (!face_) {
        // One glyph of half the font size for each byte, so that layout still has widths to work
        // with.
        for (size_t i = begin; i < end; ++i) glyphs.push_back({0, static_cast<uint32_t>(i), 0.5f});
        return;
    }
    hb_buffer_t* buffer = face_->Buffer;
    hb_buffer_clear_contents(buffer);
    // The whole text goes in with a range, so shaping sees the neighbours of the range, and
    // clusters are byte offsets into the whole text: with begin 6, the first character has cluster
    // 6.
    hb_buffer_add_utf8(buffer, text.data(), static_cast<int>(text.size()), static_cast<unsigned>(begin),
                       static_cast<int>(end - begin));
    hb_buffer_guess_segment_properties(buffer);
    hb_shape(face_->Shapes, buffer, nullptr, 0);
    unsigned count = 0;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, &count);
    const float share = 1 / face_->UnitsPerSize;
    for (unsigned i = 0; i < count; ++i) {
        // Control characters such as line breaks keep glyph 0 instead of showing the replacement.
        // Without the cast, a byte such as 0xC3 would be negative where char is signed, and pass
        // for one.
        const bool isControl = static_cast<unsigned char>(text[infos[i].cluster]) < ' ';
        if (infos[i].codepoint == 0 && !isControl) {
            const auto advance = static_cast<float>(hb_font_get_glyph_h_advance(face_->Shapes, face_->Replacement));
            glyphs.push_back({face_->Replacement, infos[i].cluster, advance * share});
            continue;
        }
        glyphs.push_back({infos[i].codepoint, infos[i].cluster, static_cast<float>(places[i].x_advance) * share,
                          static_cast<float>(places[i].x_offset) * share,
                          static_cast<float>(places[i].y_offset) * share});
    }
}

Font::Picture Font::Draw(uint32_t glyph, float pixels, float shift) const {
    Picture picture;
    if (!face_) return picture;
    FT_Face face = face_->Outlines;
    // Sizes are in 64ths of a point, and at 72 dpi a point is a pixel: 16.5 pixels become 1056.
    FT_Set_Char_Size(face, 0, static_cast<FT_F26Dot6>(pixels * 64), 72, 72);
    // Light hinting sharpens horizontal strokes and leaves the widths alone.
    if (FT_Load_Glyph(face, glyph, FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP) != 0) return picture;
    // Moves the outline by a part of a pixel, 0.25 being 16 units. It has to happen before
    // rendering, which turns the outline into a bitmap.
    FT_Outline_Translate(&face->glyph->outline, static_cast<FT_Pos>(shift * 64), 0);
    if (FT_Render_Glyph(face->glyph, FT_RENDER_MODE_NORMAL) != 0) return picture;
    const FT_Bitmap& bitmap = face->glyph->bitmap;
    picture.Left = face->glyph->bitmap_left;
    picture.Top = face->glyph->bitmap_top;
    picture.Width = static_cast<int>(bitmap.width);
    picture.Height = static_cast<int>(bitmap.rows);
    for (int row = 0; row < picture.Height; ++row) {
        // Rows may be padded to a pitch beyond the width, so they are copied one by one, leaving
        // Coverage with exactly Width times Height bytes.
        const uint8_t* line = bitmap.buffer + row * bitmap.pitch;
        picture.Coverage.insert(picture.Coverage.end(), line, line + picture.Width);
    }
    return picture;
}

}  // namespace Engine
