/*
 * Checks the positions and texture coordinates that images produce for each way of drawing. The
 * images are 100 by 50 and the sprite's texture is 40 by 40, from which the expected numbers
 * follow. Drawn runs a step first, so that earlier changes are in the mesh it returns.
 */
#include "engine/ui/image.h"

#include <cmath>

#include "engine/ui/ui_world.h"

namespace Engine {

class ImageTest : public UiWorld {
protected:
    Texture texture_{"t", 40, 40};
    // The empty area stands for the whole texture, as the coordinates below show: a border of 10
    // ends at 10 / 40.
    Sprite sprite_{"s", &texture_, {}};

    Image& MakeSprite(Image::ImageType type) {
        auto& image = *MakeImage("", {0, 0, 100, 50}).GetComponent<Image>();
        image.SetSprite(&sprite_);
        image.SetType(type);
        return image;
    }
    const GraphicMesh& Drawn(Graphic& graphic) {
        Step();
        return graphic.Mesh(*Canvas);
    }
};

TEST_F(ImageTest, FillsFromWhereItIsTold) {
    using enum Image::FillDirection;
    // Y grows upwards, so Down at 0.5 shows the upper half, from 25 on. Left at 0.25 starts at 100
    // - 25 = 75. The round ones start at the top: a clockwise quarter is the upper right one. An
    // amount of 7 counts as 1.
    const struct {
        Image::FillDirection Direction;
        float Amount;
        Rect Seen;
    } cases[] = {
        {Right, 0.25f, {0, 0, 25, 50}},       {Left, 0.25f, {75, 0, 25, 50}},
        {Up, 0.5f, {0, 0, 100, 25}},          {Down, 0.5f, {0, 25, 100, 25}},
        {Clockwise, 0.25f, {50, 25, 50, 25}}, {CounterClockwise, 0.25f, {0, 25, 50, 25}},
        {Right, 7, {0, 0, 100, 50}},
    };
    Image& image = MakeSprite(Image::ImageType::Filled);
    for (const auto& c : cases) {
        SCOPED_TRACE(NameOf(c.Direction));
        image.SetDirection(c.Direction);
        image.SetFillAmount(c.Amount);
        const Rect& seen = Drawn(image).Bounds;
        EXPECT_NEAR(seen.X, c.Seen.X, 1e-3f);
        EXPECT_NEAR(seen.Y, c.Seen.Y, 1e-3f);
        EXPECT_NEAR(seen.Width, c.Seen.Width, 1e-3f);
        EXPECT_NEAR(seen.Height, c.Seen.Height, 1e-3f);
    }
    // NaN is false in each comparison with a number, so it needs care to end up as nothing.
    for (const float nothing : {0.f, -1.f, std::nanf("")}) {
        image.SetFillAmount(nothing);
        EXPECT_TRUE(Drawn(image).Indices.empty());
    }
}

TEST_F(ImageTest, SlicesKeepTheirBorders) {
    Image& image = MakeSprite(Image::ImageType::Sliced);
    sprite_.Border = {10, 8, 4, 6};  // left, bottom, right, top
    const auto& vertices = Drawn(image).Vertices;
    // Four rows of four vertices. Number 5 is the inner lower left corner, at 10 / 40 = 0.25 and 8
    // / 40 = 0.2 of the texture. Number 10 is the inner upper right one: 100 - 4 = 96 and 50 - 6 =
    // 44, with 36 / 40 = 0.9 and 34 / 40 = 0.85.
    ASSERT_EQ(vertices.size(), 16u);
    EXPECT_EQ(vertices[5].Position, (Vector3{10, 8, 0}));
    EXPECT_EQ(vertices[5].Uv, (Vector2{0.25f, 0.2f}));
    EXPECT_EQ(vertices[10].Position, (Vector3{96, 44, 0}));
    EXPECT_EQ(vertices[10].Uv, (Vector2{0.9f, 0.85f}));
}

TEST_F(ImageTest, TilesEndAtTheEdge) {
    const auto& vertices = Drawn(MakeSprite(Image::ImageType::Tiled)).Vertices;
    // Tiles of 40 need three columns for 100 and two rows for 50. The last is cut to 20 by 10, and
    // its texture coordinates with it: 20 / 40 = 0.5 and 10 / 40 = 0.25.
    ASSERT_EQ(vertices.size(), 4 * 3 * 2u);
    const DrawList::Vertex& last = vertices[4 * 5 + 2];
    EXPECT_EQ(last.Position, (Vector3{100, 50, 0}));
    EXPECT_EQ(last.Uv, (Vector2{0.5f, 0.25f}));
}

TEST_F(ImageTest, ARawImageShowsAPartOfItsTextureOrMoreThanThat) {
    auto& image = *Make("", {0, 0, 100, 50}).Object()->AddComponent<RawImage>();
    image.SetTextureRect({-0.5f, 0.25f, 5, 0.5f});
    const auto& vertices = Drawn(image).Vertices;
    // The coordinates are not limited to 0 to 1: they run from -0.5 to -0.5 + 5 = 4.5.
    EXPECT_EQ(vertices[0].Uv, (Vector2{-0.5f, 0.25f}));
    EXPECT_EQ(vertices[2].Uv, (Vector2{4.5f, 0.75f}));
}

}  // namespace Engine
