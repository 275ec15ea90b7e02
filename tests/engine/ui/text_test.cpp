/*
 * Checks text from its source to its triangles: tags become runs, words become lines, and lines
 * become a mesh that is aligned, fitted or cut. The tests of tags, breaking and cutting use a
 * TextLayout alone and need no frame. Those of Text and TextMesh go through the scene and must run
 * a frame before they look at what is drawn.
 */
#include "engine/ui/text.h"

#include <gmock/gmock.h>

#include "engine/render/renderer.h"
#include "engine/ui/canvas_draw_list.h"
#include "engine/ui/ui_world.h"

namespace Engine {

namespace {

class TextTest : public UiWorld {
protected:
    Text& MakeText(const std::string& content, const Rect& place = {0, 0, 200, 100}) {
        auto* text = Make("text", place).Object()->AddComponent<Text>();
        text->SetContent(content);
        return *text;
    }
    std::vector<std::string> Lines(std::string_view text, float width) {
        TextLayout layout;
        layout.SetText(text, false, true);
        layout.Break(width, 20);
        std::vector<std::string> lines;
        for (const TextLayout::Line& line : layout.Lines()) {
            std::string& letters = lines.emplace_back();
            // Takes one byte for each glyph, so it is right for ASCII text only. Begin and End
            // count glyphs, and End is the first one no longer in the line.
            for (size_t i = line.Begin; i < line.End; ++i) letters += layout.Plain()[layout.Glyphs()[i].Byte];
        }
        return lines;
    }
    /// Around all glyphs, in pixels of the screen.
    Rect Drawn(const Text& text) {
        // The frame brings the mesh up to date after changes to the text. Its bounds are relative
        // to the object, so the position is added; at a scale of 1 that gives pixels.
        Step();
        const GraphicMesh& mesh = const_cast<Text&>(text).Mesh(*Canvas);
        const Vector3 pivot = text.Object()->Position();
        return {pivot.X + mesh.Bounds.X, pivot.Y + mesh.Bounds.Y, mesh.Bounds.Width, mesh.Bounds.Height};
    }
};

}  // namespace

TEST_F(TextTest, KnownTagsFormatAndOthersAreShown) {
    // A closing tag counts only for the innermost open one. In "<b>a<color=#ffffff>b</b>c</color>"
    // the colour is innermost when "</b>" comes, so that stays as text, and the bold lasts to the
    // end. Names of colours and sizes below zero are no known tags and are shown as well.
    const struct {
        const char *Text, *Plain, *Runs;  // b bold, c colour, s size; by the letter at which they begin
    } cases[] = {
        {"plain", "plain", "0"},
        {"a<b>b</b>c", "abc", "0 1b 2"},
        {"<color=#9DD1FCFF>7</color>\nx", "7\nx", "0c 1"},
        {"<color=#AAAAAA><size=18>.1</size>2</color>", ".12", "0cs 2c"},
        {"<b>a<color=#ffffff>b</b>c</color>", "ab</b>c", "0b 1bc"},
        {"1 < 2 <i>x</i> <color=red>y <size=-1>", "1 < 2 <i>x</i> <color=red>y <size=-1>", "0"},
        {"<b>open", "open", "0b"},
        {"</b><", "</b><", "0"},
    };
    for (const auto& c : cases) {
        TextLayout layout;
        layout.SetText(c.Text, false, true);
        EXPECT_EQ(layout.Plain(), c.Plain);
        std::string runs;
        const TextLayout::Run* last = nullptr;
        for (const TextLayout::Glyph& glyph : layout.Glyphs()) {
            const TextLayout::Run& run = layout.RunOf(glyph);
            // Glyphs of one run refer to the same Run object, so comparing addresses finds where
            // the next begins.
            if (&run == last) continue;
            last = &run;
            runs += (runs.empty() ? "" : " ") + std::to_string(run.Begin);
            if (run.Bold) runs += 'b';
            if (run.Color) runs += 'c';
            if (run.Size > 0) runs += 's';
        }
        EXPECT_EQ(runs, c.Runs) << c.Text;

        // With the last argument false no tag is read and the source comes out unchanged.
        layout.SetText(c.Text, false, false);
        EXPECT_EQ(layout.Plain(), c.Text);
    }
}

TEST_F(TextTest, LinesBreakBetweenWords) {
    using testing::ElementsAre;
    // The space at which a line breaks stays at the end of that line, so no glyph gets lost.
    EXPECT_THAT(Lines("one two three", 100), ElementsAre("one two ", "three"));
    // "\r\n" is a single break and belongs to neither line. A break at the very end opens one
    // more, empty line, and even an empty text has one line.
    EXPECT_THAT(Lines("one\r\ntwo\n", 100), ElementsAre("one", "two", ""));
    EXPECT_THAT(Lines("one two", TextLayout::AnyWidth), ElementsAre("one two"));
    EXPECT_GT(Lines("Donaudampfschifffahrtsgesellschaft", 100).size(), 2u) << "a word that is too long is cut";
    EXPECT_THAT(Lines("", 100), ElementsAre(""));
}

TEST_F(TextTest, StandsInNinePlaces) {
    Text& text = MakeText("<size=20>HH</size>\nHHHHHH", {100, 100, 300, 200});
    text.SetSize(20);
    Rect drawn = Drawn(text);
    // Alignment moves the text without resizing it, so measuring once is enough.
    const float width = drawn.Width, height = drawn.Height;
    for (int place = 0; place < 9; ++place) {
        text.SetAlignment(static_cast<Alignment>(place));
        drawn = Drawn(text);
        // The places run by rows from the upper left. Place 5 is column 5 % 3 = 2 and row 5 / 3 =
        // 1: all of the free width is on its left and half of the free height below it. Rows count
        // downwards but y upwards, hence 2 - row.
        const float x = 100 + (300 - width) * static_cast<float>(place % 3) / 2;
        const float y = 100 + (200 - height) * static_cast<float>(2 - place / 3) / 2;
        EXPECT_NEAR(drawn.X, x, 3) << place;
        EXPECT_NEAR(drawn.Y, y, 6) << place;
    }
}

TEST_F(TextTest, BestFitFindsTheLargestSize) {
    Text& text = MakeText("Battle points", {0, 0, 200, 60});
    text.SetBestFit(true);
    const Rect drawn = Drawn(text);
    EXPECT_GT(text.BestFitSize(), 20);
    EXPECT_LT(text.BestFitSize(), 40);
    EXPECT_LE(drawn.Width, 200);
    // Each new rectangle needs another frame, here through Drawn, before the size is found again.
    Rectangle::Of(*text.Object()).SetSizeDelta({1000, 200});
    Drawn(text);
    EXPECT_EQ(text.BestFitSize(), 40) << "the largest allowed";
    Rectangle::Of(*text.Object()).SetSizeDelta({20, 10});
    Drawn(text);
    EXPECT_EQ(text.BestFitSize(), 10) << "the smallest allowed, even if it does not fit";
}

TEST_F(TextTest, ShowsLatinAndCyrillic) {
    for (const std::string letter : {"Q", "ß", "é", "Ж", "щ", "Ё", "…"}) {
        Text& text = MakeText(letter);
        Text& missing = MakeText("\xf0\x9f\x82\xa1");  // a playing card
        EXPECT_NE(Drawn(text), Drawn(missing)) << letter;
        EXPECT_EQ(text.Mesh(*Canvas).Vertices.size(), 4u);
    }
}

TEST_F(TextTest, MeshEffectsSeeTheTrianglesInTheOrderOfDrawing) {
    struct Twice : MeshEffect {
        size_t Seen = 0;
        void ModifyMesh(std::vector<DrawList::Vertex>& triangles) override {
            Seen = triangles.size();
            triangles.insert(triangles.end(), triangles.begin(), triangles.end());
        }
    };
    Text& text = MakeText("H");
    auto* effect = text.Object()->AddComponent<Twice>();
    Step();
    // The mesh keeps four corners for a letter, but an effect gets two whole triangles, which
    // makes six. What it hands back is used as it is: 12 after doubling.
    EXPECT_EQ(effect->Seen, 6u);
    EXPECT_EQ(text.Mesh(*Canvas).Vertices.size(), 12u);
    effect->SetEnabled(false);
    Step();
    EXPECT_EQ(text.Mesh(*Canvas).Vertices.size(), 4u);
}

TEST_F(TextTest, SignsInTheWorldAreAsHighAsTheySay) {
    SceneObject* object = SceneObject::Create("sign");
    auto* sign = object->AddComponent<TextMesh>();
    sign->Text = "H\nH\nH\nH";
    sign->Size = 2;
    Step();
    ASSERT_EQ(DrawList::Shown().size(), 1u);
    const DrawList& list = *DrawList::Shown()[0];
    EXPECT_EQ(list.Space, object);
    ASSERT_EQ(list.Vertices.size(), 16u);
    // Four vertices to a letter make vertices 0 and 4 the same corner in two successive lines.
    // Their distance shows that Size is the height of one line, not of the whole sign. Vertices 0
    // and 2 are on opposite sides, so equal amounts mean that the text is centred.
    EXPECT_NEAR(list.Vertices[0].Position.Y - list.Vertices[4].Position.Y, 2, 0.1f);
    EXPECT_NEAR(list.Vertices[0].Position.X, -list.Vertices[2].Position.X, 0.1f);
    sign->Text = "H";
    Step();
    // The list from before is read again: a sign refills its draw list instead of replacing it.
    EXPECT_EQ(list.Vertices.size(), 4u);
    sign->SetEnabled(false);
    Step();
    EXPECT_TRUE(DrawList::Shown().empty());
}

TEST_F(TextTest, WhatDoesNotFitEndsInAnEllipsis) {
    TextLayout layout;
    layout.SetText("Some words that need more than one line", false, true);
    // Once the text has several lines of which one fits into a height of 30, once a single line
    // that is too wide. Both must lose words until the ellipsis fits as well.
    for (const float width : {100.f, TextLayout::AnyWidth}) {
        layout.Break(width, 20);
        const TextLayout cut = layout.CutTo({100, 30});
        EXPECT_LE(cut.Extent().X, 100);
        EXPECT_EQ(cut.Lines().size(), 1u);
        // The ellipsis takes several bytes, so everything from the first byte of the last glyph is
        // compared.
        EXPECT_EQ(cut.Plain().substr(cut.Glyphs().back().Byte), "…");
    }
    EXPECT_EQ(layout.CutTo({1000, 30}).Plain(), layout.Plain());
}

// An empty mesh would have no width, so something must be drawn in place of the character.
TEST_F(TextTest, ACharacterThatTheFontLacksIsSeen) { EXPECT_GT(Drawn(MakeText("漢")).Width, 0); }

}  // namespace Engine
