#include "dev/arena/arena_panel.h"

#include "dev/arena/arena_driver.h"
#include "engine/core/scenes.h"
#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "engine/test_world.h"

namespace Dev {

using namespace Engine;

class ArenaPanelTest : public TestWorld {
protected:
    ArenaPanelTest() {
        Scenes::Load("TestArena");
        Step(2);
    }
    ~ArenaPanelTest() override { Input::ReleaseAll(); }

    /// The middle of what shows this text.
    static Vector2 Find(const std::string& words) {
        for (const Text* text : SceneObject::FindComponents<Text>()) {
            if (text->Content() != words) continue;
            const auto corners = text->Object()->GetComponent<Rectangle>()->WorldCorners();
            return {(corners[0].X + corners[2].X) / 2, (corners[0].Y + corners[2].Y) / 2};
        }
        ADD_FAILURE() << "nothing says " << words;
        return {};
    }
    static void Touch(Vector2 place, bool held, int steps = 1) {
        Input::SetPointer(0, place, held);
        Step(steps);
    }
    static std::string Report() { return SceneObject::Find("Report")->GetComponent<Text>()->Content(); }
};

TEST_F(ArenaPanelTest, ItsListScrollsAndChangesTheTank) {
    const SceneObject& player = *SceneObject::Find("Player");
    const Vector2 row = Find("Battering Ram"), above{row.X, row.Y + 60};
    Touch(row, true);
    Touch(above, true, 30);
    Touch(above, false, 30);
    EXPECT_NEAR(Find("Battering Ram").Y, above.Y, 5);
    EXPECT_FALSE(player.FindDescendant("plough")) << "a drag is no choice";

    Touch(above, true);
    Touch(above, false);
    EXPECT_TRUE(player.FindDescendant("plough"));
    EXPECT_TRUE(SceneObject::Find("Interface")->GetComponent<AudioSource>()->IsPlaying());
    Step(30);
    EXPECT_LT(player.Position().Magnitude(), 0.5f) << "touching the panel sends the tank nowhere";
}

TEST_F(ArenaPanelTest, ItsButtonTellsWhatTheFingerDoes) {
    const Vector2 button = Find("Press, hold or drag");
    Touch(button, true, 3);
    Touch(button, false);
    EXPECT_EQ(Report(), "Pressed");
    Touch(button, true, 48);
    EXPECT_EQ(Report(), "Held for <b>1.5 s</b>");
    Touch({button.X - 40, button.Y + 5}, true);
    EXPECT_EQ(Report(), "Dragged by <b>-40, 5</b>");
    Touch({button.X - 40, button.Y + 5}, false);
    EXPECT_EQ(Report(), "Let go");

    const Vector2 upgrade = Find("Better engine");
    Touch(upgrade, true);
    Touch(upgrade, false);
    EXPECT_TRUE(Report().starts_with("Now it drives <b>1")) << Report();
}

TEST_F(ArenaPanelTest, FitsOnEveryScreen) {
    const int width = Screen::Width, height = Screen::Height;
    for (const auto& [w, h] : {std::pair{2400, 1080}, {1024, 768}, {640, 360}}) {
        Screen::Width = w;
        Screen::Height = h;
        Step();
        const auto corners = SceneObject::Find("Panel")->GetComponent<Rectangle>()->WorldCorners();
        EXPECT_TRUE(corners[0].X > 0 && corners[0].Y > 0 && corners[2].X < float(w) && corners[2].Y < float(h)) << w;
    }
    Screen::Width = width;
    Screen::Height = height;
}

TEST_F(ArenaPanelTest, ItsSliderMovesTheCamera) {
    const SceneObject& slider = *SceneObject::Find("Slider");
    const auto corners = slider.GetComponent<Rectangle>()->WorldCorners();
    Touch({corners[2].X - 5, corners[0].Y + 5}, true);
    EXPECT_EQ(SceneObject::Find("Main Camera")->GetComponent<ArenaCamera>()->Away, 70);
}

}  // namespace Dev
