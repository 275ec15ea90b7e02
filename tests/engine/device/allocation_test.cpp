/*
 * Draws the same battle 40 times so that buffers reach their size, then counts the allocations of
 * one more picture, which must be none.
 */
#include "engine/allocations.h"
#include "engine/core/loop.h"
#include "engine/device/battle.h"
#include "engine/device/painter.h"
#include "engine/render/quality.h"
#include "engine/test_world.h"

namespace Engine {

using PainterMemory = TestWorld;

TEST_F(PainterMemory, APictureUsesWhatIsThere) {
    LoadSilentGl();
    Quality::SetLevel(8);
    const Battle battle;
    Step();
    Painter painter;
    const auto draw = [&] {
        painter.Step();
        painter.Draw(1280, 720);
    };
    for (int i = 0; i < 40; ++i) draw();  // until the air is full of smoke
    // The world is not stepped between the two counts.
    const size_t before = allocations;
    draw();
    EXPECT_EQ(allocations, before);
}

}  // namespace Engine
