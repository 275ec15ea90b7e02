#include "engine/assets/resources.h"
#include "engine/core/scene_object.h"
#include "engine/core/scenes.h"
#include "engine/device/window_fixture.h"
#include "engine/input/input.h"
#include "engine/render/screen.h"
#include "engine/ui/canvas.h"
#include "engine/ui/input_field.h"

namespace Engine {

/// `PICTURES=/tmp ./test content/pictures` shows every screen and widget to its author.
class InterfaceTest : public WindowTest {
protected:
    ~InterfaceTest() override { Input::ReleaseAll(); }
};

TEST_F(InterfaceTest, ThePanelOfTheArenaAnswersTouches) {
    Scenes::Load("TestArena");
    Step(4);
    const auto corners = SceneObject::Find("Try")->GetComponent<Rectangle>()->WorldCorners();
    const Vector2 inside = Vector2{corners[0].X, corners[0].Y} * 0.9f + Vector2{corners[2].X, corners[2].Y} * 0.1f;
    const auto shown = [&](const std::string& name) {
        Step(2);
        return ColorAt(Capture(name), {inside.X / float(Screen::Width), inside.Y / float(Screen::Height)});
    };
    const Color idle = shown("panel");
    EXPECT_GT(idle.R, idle.B + 0.4f) << "amber";
    Input::SetPointer(0, inside, true);
    EXPECT_LT(shown("panel_pressed").R, idle.R - 0.1f);
}

TEST_F(InterfaceTest, EveryTemplateIsSeen) {
    for (const std::string& id : Resources::Store().Ids("UserInterface/")) {
        Loop::Reset();
        const std::string name = id.substr(id.rfind('/') + 1);
        const auto* layout = Resources::Load<SceneObject>(id);
        if (!layout) continue;  // a part of one
        SceneObject* canvas = SceneObject::Create("Canvas");
        canvas->AddComponent<Canvas>();
        const SceneObject* shown = Instantiate(*layout, canvas);
        if (auto* field = shown->GetComponent<InputField>()) {
            field->SetContent("Механик <b> und ein viel zu langer Name");
            field->Begin();
        }
        Step(2);
        const Picture picture = Capture("interface_" + name);
        EXPECT_LT(std::ranges::count(picture.Pixels, picture.Pixels.front()), std::ssize(picture.Pixels)) << id;
    }
}

}  // namespace Engine
