#include <algorithm>

#include "engine/assets/resources.h"
#include "engine/core/scene_object.h"
#include "engine/core/scenes.h"
#include "engine/device/window_fixture.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/quality.h"
#include "engine/render/renderer.h"

namespace Engine {

/// Everything that is authored, seen by a camera that stands back far enough. `PICTURES=/tmp ./test content/pictures`
/// shows it to its author.
class AuthoredTest : public WindowTest {
protected:
    AuthoredTest() { Quality::SetLevel(8); }

    /// From a player's angle. False when there is nothing to see.
    static bool Show(const std::string& name) {
        const auto& renderers = Renderer::All();
        const auto isSolid = [](Renderer* renderer) { return dynamic_cast<MeshRenderer*>(renderer) != nullptr; };
        const auto first = std::ranges::find_if(renderers, isSolid);
        if (first == renderers.end()) return false;
        Bounds bounds = (*first)->Bounds();
        for (Renderer* renderer : renderers) {
            if (!isSolid(renderer)) continue;
            bounds.Include(renderer->Bounds().Min);
            bounds.Include(renderer->Bounds().Max);
        }
        const auto cameras = Camera::All();  // those of a scene look elsewhere
        for (Camera* camera : cameras) camera->SetEnabled(false);

        SceneObject* eye = SceneObject::Create("Eye");
        auto* camera = eye->AddComponent<Camera>();
        camera->FieldOfView = 30;
        camera->Background = {0.62f, 0.68f, 0.72f, 1};
        eye->SetRotation(Quaternion::Euler(48, 25, 0));
        const float away = bounds.Size().Magnitude() * 1.5f;
        camera->NearPlane = away / 4;
        camera->FarPlane = away * 4 + 10;
        eye->SetPosition(bounds.Center() - eye->Forward() * away);
        if (Light::All().empty()) {
            SceneObject* sun = SceneObject::Create("Sun");
            sun->SetRotation(Quaternion::Euler(48, -38, 0));
            sun->AddComponent<Light>()->Ambient = {0.5f, 0.57f, 0.69f, 1};
        }
        Step();
        const Picture picture = Capture(name);
        return std::ranges::count(picture.Pixels, picture.Pixels.front()) < std::ssize(picture.Pixels) * 99 / 100;
    }
};

TEST_F(AuthoredTest, EveryModelIsSeen) {
    for (const std::string& id : Resources::Store().Ids("Models/")) {
        const auto* model = Resources::Load<SceneObject>(id);
        if (!model) continue;  // a part of one
        Loop::Reset();
        Instantiate(*model);
        EXPECT_TRUE(Show(id.substr(id.rfind('/') + 1))) << id;
    }
}

TEST_F(AuthoredTest, EveryMapIsSeen) {
    for (const std::string& id : Resources::Store().Ids("Scenes/")) {
        const std::string name = id.substr(id.find('/') + 1);
        if (name.find("Map") == name.npos || name.find('/') != name.npos) continue;
        Scenes::Load(name);
        Step();
        Show(name);
    }
}

}  // namespace Engine
