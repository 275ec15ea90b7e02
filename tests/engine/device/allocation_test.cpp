#include <cstdlib>
#include <new>

#include "engine/core/loop.h"
#include "engine/device/battle.h"
#include "engine/device/painter.h"
#include "engine/render/quality.h"
#include "engine/test_world.h"

namespace {
int allocations = 0;
}

#ifndef __SANITIZE_ADDRESS__  // which counts on operators of its own
void* operator new(size_t size) {
    ++allocations;
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }
#endif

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
    const int before = allocations;
    draw();
    EXPECT_EQ(allocations, before);
}

}  // namespace Engine
