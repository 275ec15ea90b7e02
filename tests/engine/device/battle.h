#pragma once

#include "engine/assets/resources.h"
#include "engine/core/scene_object.h"
#include "engine/render/camera.h"
#include "engine/render/draw_list.h"
#include "engine/render/light.h"
#include "engine/render/particle_system.h"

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
            const Vector3 place{float(i % 10) * 6 - 27, 0, float(i / 10) * 6 - 27};
            Instantiate(*tank, place, Quaternion::Euler(0, float(i * 37), 0));
        }
        for (int i = 0; i < 200; ++i) {
            SceneObject* object = SceneObject::Create("Smoke");
            object->SetPosition({float(i % 20) * 3 - 28, 0, float(i / 20) * 6 - 27});
            auto* smoke = object->AddComponent<ParticleSystem>();
            smoke->Rate = 20;
        }
        constexpr int quads = 400 + 150 * 15;
        for (uint32_t i = 0; i < quads; ++i) {
            const float x = float(i % 60) * 20, y = float(i / 60) * 15;
            const uint32_t first = 4 * i;
            for (const Vector2 corner : {Vector2{0, 0}, Vector2{18, 0}, Vector2{18, 12}, Vector2{0, 12}}) {
                interface_.Vertices.push_back({{x + corner.X, y + corner.Y, 0}, {}, {255, 255, 255, 40}});
            }
            interface_.Indices.insert(interface_.Indices.end(),
                                      {first, first + 1, first + 2, first, first + 2, first + 3});
        }
        interface_.Batches = {{nullptr, nullptr, {}, 0, 6 * quads}};
        DrawList::Shown() = {&interface_};
    }
    ~Battle() { DrawList::Shown().clear(); }

private:
    DrawList interface_;
};

}  // namespace Engine
