#include "engine/assets/resources.h"
#include "engine/core/scene_object.h"
#include "engine/device/window_fixture.h"
#include "engine/ui/canvas.h"
#include "engine/ui/input_field.h"

namespace Engine {

/// `PICTURES=/tmp ./test content/pictures` shows every screen and widget to its author.
class InterfaceTest : public WindowTest {};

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
