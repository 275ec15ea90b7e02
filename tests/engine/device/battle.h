/*
 * Builds one fixed, heavy scene in its constructor, so that whoever draws it measures the same
 * load each time. Camera and sun come first, then the units, the smoke and the interface.
 * Positions and angles follow from the loop index, without chance.
 */
#pragma once

#include <memory>

#include "engine/assets/resources.h"
#include "engine/core/scene_object.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/particle_system.h"
#include "engine/ui/canvas.h"
#include "engine/ui/crowded_screen.h"

namespace Engine {

/// As much as a full match shows at once: 100 units, 200 particle systems, and an interface of 400 rectangles and 150
/// texts.
class Battle {
public:
    Battle() {
        SceneObject* eye = SceneObject::Create("Eye");
        eye->SetPlacement({0, 45, -40}, Quaternion::Euler(48, 0, 0));
        eye->AddComponent<Camera>();
        SceneObject::Create("Sun")->AddComponent<Light>()->Object()->SetRotation(Quaternion::Euler(50, 30, 0));

        const auto* tank = Resources::Load<SceneObject>("Models/TestTank");
        for (int i = 0; i < 100; ++i) {
            // Ten columns and ten rows, 6 m apart, run from -27 to 27 and so lie centred on the
            // origin.
            const Vector3 place{float(i % 10) * 6 - 27, 0, float(i / 10) * 6 - 27};
            // Steps of 37 degrees give each of the 100 tanks a different heading.
            Instantiate(*tank, place, Quaternion::Euler(0, float(i * 37), 0));
        }
        for (int i = 0; i < 200; ++i) {
            SceneObject* object = SceneObject::Create("Smoke");
            object->SetPosition({float(i % 20) * 3 - 28, 0, float(i / 20) * 6 - 27});
            auto* smoke = object->AddComponent<ParticleSystem>();
            smoke->Rate = 20;
        }
        SceneObject* canvas = SceneObject::Create("Canvas");
        canvas->AddComponent<Canvas>();
        interface_ = std::make_unique<CrowdedScreen>(*canvas);
    }

private:
    // Held by pointer because it can be built only once its canvas exists.
    std::unique_ptr<CrowdedScreen> interface_;
};

}  // namespace Engine
