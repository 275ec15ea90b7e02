#pragma once

#include <cmath>
#include <vector>

#include "engine/core/random.h"
#include "engine/physics/scenery.h"

namespace Engine {

/// The scene of all engine benchmarks: a 4v4 map of 500 by 500 m in the middle of a battle. 300 colliders of rolling
/// ground, walls, boulders, fences, hideouts and objectives, and 100 units with a controller and a hit shape each.
/// Always the same, so that figures can be compared over the years: make it neither easier nor emptier.
struct Battlefield {
    static constexpr float Size = 500;

    std::vector<CharacterController*> Units;

    Battlefield() {
        dice_.SetSeed(4);
        PutMesh(MakeTerrain(Size, 100, GroundHeight));
        PutMany(170, [&] {
            const Vector3 size{dice_.Range(1.f, 12.f), dice_.Range(1.f, 6.f), dice_.Range(1.f, 12.f)};
            PutBoxAnywhere(size, Layers::EnvironmentOpaque);
        });
        PutMany(40, [&] {
            const float radius = dice_.Range(1.f, 4.f);
            PutSphere(OnGround(AnyPlace(), 0), radius, Layers::EnvironmentOpaque);
        });
        PutMany(39, [&] { PutBoxAnywhere({dice_.Range(4.f, 20.f), 1, 0.3f}, Layers::EnvironmentTransparent); });
        PutMany(30, [&] { PutBoxAnywhere({14, 4, 10}, Layers::Hideout)->SetTrigger(true); });
        PutMany(20, [&] { PutSphere(OnGround(AnyPlace(), 0), 15, Layers::CaptureArea)->SetTrigger(true); });
        PutMany(100, [&] { PutUnit(); });
    }
    ~Battlefield() { Loop::Reset(); }

    static float GroundHeight(float x, float z) { return 1.5f * std::sin(x / 40) * std::cos(z / 30); }
    static Vector3 OnGround(const Vector3& place, float height) {
        return {place.X, GroundHeight(place.X, place.Z) + height, place.Z};
    }

    Vector3 AnyPlace() { return {dice_.Range(-230.f, 230.f), 0, dice_.Range(-230.f, 230.f)}; }
    Vector3 AnyDirection() { return Quaternion::AngleAxis(dice_.Range(0.f, 360.f), Vector3::Up) * Vector3::Forward; }

private:
    template <class Make>
    static void PutMany(int count, Make&& make) {
        for (int i = 0; i < count; ++i) make();
    }
    BoxCollider* PutBoxAnywhere(const Vector3& size, int layer) {
        const Vector3 place = OnGround(AnyPlace(), size.Y / 2);
        return PutBox(place, size, layer, Quaternion::AngleAxis(dice_.Range(0.f, 360.f), Vector3::Up));
    }

    void PutUnit() {
        std::vector<Collider*> inTheWay;
        Vector3 place;
        do {
            place = OnGround(AnyPlace(), 0);
            constexpr uint32_t solid = Layers::Mask(Layers::EnvironmentOpaque, Layers::EnvironmentTransparent);
            Physics::OverlapSphere(place + Vector3(0, 4, 0), 3, solid | Layers::Mask(Layers::Unit), inTheWay);
        } while (!inTheWay.empty());
        CharacterController* unit = PutTank(place);
        SceneObject* hull = SceneObject::Create("hull", unit->Object());
        hull->SetLayer(Layers::UnitHit);
        auto* box = hull->AddComponent<BoxCollider>();
        box->SetCenter({0, 1, 0});
        box->SetSize({2.4f, 2, 3.2f});
        Units.push_back(unit);
    }

    Random dice_;
};

}  // namespace Engine
