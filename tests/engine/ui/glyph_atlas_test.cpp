/*
 * Checks that the glyph atlas grows when the glyphs on the screen need more room, but keeps its
 * size when only outdated ones have piled up. The tests show alphabets in many sizes, run a step
 * and compare the atlas width and generation. After each change the drawn quads are traced back to
 * the atlas pixels, which reveals coordinates left over from an earlier atlas.
 */
#include "engine/ui/glyph_atlas.h"
#include "engine/render/draw_list.h"
#include "engine/ui/text.h"
#include "engine/ui/ui_world.h"

namespace Engine {
namespace {

class GlyphAtlasTest : public UiWorld {
protected:
    Text& ShowAlphabet(float size) {
        Text& text = *Make("Alphabet", {0, 0, 1200, 700}).Object()->AddComponent<Text>();
        text.SetContent("ABCDEFGHIJKLMNOPQRSTUVWXYZ");
        text.SetSize(size);
        return text;
    }

    /// Whether every quad on the screen shows a part of the present atlas that has ink on it.
    static bool AllGlyphsAreThere() {
        const Texture& atlas = *GlyphAtlas::Texture();
        // Turns a texture coordinate into a pixel: 0.25 of a width of 512 is 128. The width serves
        // for Y as well, so this relies on a square atlas.
        const auto texel = [&](float share) { return int(std::lround(share * float(atlas.Width()))); };
        for (const DrawList* list : DrawList::Shown()) {
            for (size_t i = 0; i < list->Vertices.size(); i += 4) {
                // A quad has four vertices, of which the first and third are opposite corners.
                const Vector2 from = list->Vertices[i].Uv, to = list->Vertices[i + 2].Uv;
                int ink = 0;
                for (int y = texel(from.Y); y < texel(to.Y); ++y)
                    for (int x = texel(from.X); x < texel(to.X); ++x) ink += atlas.Pixels()[y * atlas.Width() + x].A;
                if (ink == 0) return false;
            }
        }
        // An empty screen must not pass as a good one.
        return !DrawList::Shown().empty();
    }
};

TEST_F(GlyphAtlasTest, GrowsForWhatIsShownTogetherAndNotForWhatWasShownBefore) {
    ShowAlphabet(20);
    // The first alphabet never changes, yet its quads must follow each new atlas too.
    Text& changing = ShowAlphabet(30);
    Step();
    const int width = GlyphAtlas::Texture()->Width();
    const uint64_t generation = GlyphAtlas::Generation();
    // Each size needs new glyphs while those of the size before are no longer shown, until the
    // atlas has been renewed three times.
    for (float size = 30; GlyphAtlas::Generation() < generation + 3; size += 0.125f) {
        changing.SetSize(size);
        Step();
        ASSERT_TRUE(AllGlyphsAreThere()) << size;
    }
    EXPECT_EQ(GlyphAtlas::Texture()->Width(), width);

    // These 40 alphabets are all visible together, so none of their glyphs can be dropped to make
    // room.
    for (float size = 60; size < 100; ++size) ShowAlphabet(size);
    Step();
    EXPECT_GT(GlyphAtlas::Texture()->Width(), width);
    EXPECT_TRUE(AllGlyphsAreThere());
}

}  // namespace
}  // namespace Engine
