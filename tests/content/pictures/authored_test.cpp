#include <algorithm>

#include "engine/assets/resources.h"
#include "engine/core/scene_object.h"
#include "engine/core/scenes.h"
#include "engine/device/window_fixture.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/quality.h"
#include "engine/render/renderer.h"
#include "game/core/loading/cached_resource_loader.h"
#include "game/core/records/map_object_specification.h"
#include "game/core/scene/match_side.h"
#include "game/core/scene/scene_map_object_spawner.h"

namespace Engine {

using namespace Vornholt::Game::Core;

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
        return Look(name, bounds.Center(), bounds.Size().Magnitude() * 1.5f);
    }

    /// At a place, from so many metres away.
    static bool Look(const std::string& name, const Vector3& place, float away) {
        const auto cameras = Camera::All();  // those of a scene look elsewhere
        for (Camera* camera : cameras) camera->SetEnabled(false);

        SceneObject* eye = SceneObject::Create("Eye");
        auto* camera = eye->AddComponent<Camera>();
        camera->FieldOfView = 30;
        camera->Background = {0.62f, 0.68f, 0.72f, 1};
        eye->SetRotation(Quaternion::Euler(48, 25, 0));
        camera->NearPlane = away / 4;
        camera->FarPlane = away * 4 + 10;
        eye->SetPosition(place - eye->Forward() * away);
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
        // The parts of tanks need parameters, and what skills spawn shows only in motion.
        if (id.starts_with("Models/Tanks/") || id.starts_with("Models/Skills/")) continue;
        const auto* model = Resources::Load<SceneObject>(id);
        if (!model) continue;  // a part of one
        Loop::Reset();
        Instantiate(*model);
        EXPECT_TRUE(Show(id.substr(id.rfind('/') + 1))) << id;
    }
}

TEST_F(AuthoredTest, EveryMapIsSeen) {
    CachedResourceLoader loader(nullptr, nullptr);
    MatchSide::Client.ResourceManager = [&]() -> IResourceLoader& { return loader; };
    for (const std::string& id : Resources::Store().Ids("GameData/Maps/")) {
        const std::string name = id.substr(id.rfind('/') + 1);
        Scenes::Load(name);
        Step(2);
        for (const auto* spawner : SceneObject::FindComponents<SceneMapObjectSpawner>()) {
            const SceneObject& place = *spawner->Object();
            if (spawner->ObjectSpec) Instantiate(*spawner->ObjectSpec->Model, place.Position(), place.Rotation());
        }
        EXPECT_TRUE(Show(name));
        const auto* first = SceneObject::FindComponents<SpawnLocation>().at(0);
        EXPECT_TRUE(Look(name + "Home", first->Object()->Position(), 60));
    }
}

}  // namespace Engine
