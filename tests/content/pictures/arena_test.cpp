#include "engine/core/scenes.h"
#include "engine/device/window_fixture.h"
#include "engine/render/quality.h"

namespace Engine {

/// As large as a window, since the panel beside the tank has a fixed size.
class ArenaTest : public WindowTest {
protected:
    static void SetUpTestSuite() { Open(960, 540); }
};

TEST_F(ArenaTest, ShowsTheTankOnItsRoad) {
    Scenes::Load("TestArena");
    for (const int quality : {7, 8}) {
        Quality::SetLevel(quality);
        Step(2);
        const Picture picture = Capture("arena" + std::to_string(quality));
        const Color road = ColorAt(picture, {0.5f, 0.15f});
        bool hasMuzzle = false;  // amber, somewhere before the tank
        for (float y = 0.5f; y < 0.62f; y += 0.005f) {
            const Color color = ColorAt(picture, {0.5f, y});
            hasMuzzle |= color.R > color.B + 0.3f;
        }
        EXPECT_TRUE(hasMuzzle);
        EXPECT_LT(std::abs(road.R - road.B), 0.12f) << "grey stone";
        EXPECT_LT(Window::DrawCalls(), 60);
    }
}

}  // namespace Engine
