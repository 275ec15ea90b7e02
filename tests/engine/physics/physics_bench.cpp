#include <benchmark/benchmark.h>
#include <btBulletCollisionCommon.h>

#include <memory>

#include "engine/physics/battlefield.h"
#include "engine/physics/mesh_tree.h"
#include "engine/physics/physics_world.h"

// One tick's work on the battlefield, each part beside the same calls made straight to the collision library, which
// finds the same colliders in the same places.
namespace Engine {

namespace {

constexpr uint32_t sight = Layers::Mask(Layers::EnvironmentOpaque, Layers::Hideout);

struct Cast {
    Vector3 From, Way;
    float Length;
    Vector3 To() const { return From + Way * Length; }
};

struct TickOfWork {
    Battlefield Field;
    std::vector<Cast> Sights, Shots;
    std::vector<std::pair<CharacterController*, Vector3>> Drives;
    std::vector<CastHit> Hits;

    TickOfWork() {
        const auto& units = Field.Units;
        for (size_t i = 0; i < 500; ++i) {
            Sights.push_back(
                {units[i % units.size()]->Object()->Position() + Vector3::Up * 2, Field.AnyDirection(), 60});
        }
        for (size_t i = 0; i < 50; ++i) {
            const Vector3 aim = Field.AnyDirection();
            Shots.push_back({units[i]->Object()->Position() + Vector3::Up * 1.5f - aim * 8, aim, 10});
        }
        for (size_t i = 0; i < 70; ++i) Drives.push_back({units[i], Field.AnyDirection() * 0.25f});
    }

    void Look() {
        for (const Cast& cast : Sights) {
            Physics::RayAll(cast.From, cast.Way, cast.Length, sight, Hits);
            benchmark::DoNotOptimize(Hits.data());
        }
    }
    void Shoot() {
        for (const Cast& cast : Shots) {
            Physics::SweepSphereAll(cast.From, 0.3f, cast.Way, cast.Length, Layers::Mask(Layers::UnitHit), Hits);
            benchmark::DoNotOptimize(Hits.data());
        }
    }
    /// There and back again, so that the scene stays the same.
    void Drive() {
        constexpr float tick = 0.03125f;
        for (auto& [unit, way] : Drives) {
            unit->Move(way + Physics::Gravity * tick);
            way = -way;
        }
    }
};

btVector3 ToBullet(const Vector3& v) { return {v.X, v.Y, v.Z}; }

/// The battlefield as the library sees it.
struct LibraryWorld {
    btDefaultCollisionConfiguration Configuration;
    btCollisionDispatcher Dispatcher{&Configuration};
    btDbvtBroadphase Broadphase;
    btCollisionWorld World{&Dispatcher, &Broadphase, &Configuration};
    std::vector<std::unique_ptr<btCollisionShape>> Shapes;
    std::vector<std::unique_ptr<btCollisionObject>> Objects;
    btTriangleMesh Ground;

    LibraryWorld() {
        for (const Collider* collider : SceneObject::FindComponents<Collider>()) {
            const WorldShape& shape = PhysicsWorld::EntryOf(*collider).Shape;
            const int layer = 1 << collider->Object()->Layer();
            if (const auto* box = std::get_if<TurnedBox>(&shape)) {
                const auto& [x, y, z] = box->Axes;
                Add(new btBoxShape(ToBullet(box->Half)),
                    btTransform({x.X, y.X, z.X, x.Y, y.Y, z.Y, x.Z, y.Z, z.Z}, ToBullet(box->Center)), layer);
            } else if (const auto* round = std::get_if<Capsule>(&shape)) {
                Add(new btSphereShape(round->Radius), btTransform(btMatrix3x3::getIdentity(), ToBullet(round->A)),
                    layer);
            } else {
                const auto& mesh = std::get<PlacedMesh>(shape);
                mesh.Tree->VisitTriangles(BoundsOf(mesh), mesh, [&](const Triangle& t) {
                    Ground.addTriangle(ToBullet(t.A), ToBullet(t.B), ToBullet(t.C));
                });
                Add(new btBvhTriangleMeshShape(&Ground, true), btTransform::getIdentity(), layer);
            }
        }
    }

    void Add(btCollisionShape* shape, const btTransform& place, int layer) {
        Shapes.emplace_back(shape);
        Objects.push_back(std::make_unique<btCollisionObject>());
        Objects.back()->setCollisionShape(shape);
        Objects.back()->setWorldTransform(place);
        World.addCollisionObject(Objects.back().get(), layer, -1);
    }

    struct SweptObjects : btCollisionWorld::ConvexResultCallback {
        int Count = 0;
        btScalar addSingleResult(btCollisionWorld::LocalConvexResult&, bool) override {
            ++Count;
            return m_closestHitFraction;
        }
    };

    void Sweep(const btConvexShape& shape, const Vector3& from, const Vector3& to, uint32_t mask) {
        const auto at = [](const Vector3& center) { return btTransform(btMatrix3x3::getIdentity(), ToBullet(center)); };
        SweptObjects swept;
        swept.m_collisionFilterGroup = -1;
        swept.m_collisionFilterMask = int(mask);
        World.convexSweepTest(&shape, at(from), at(to), swept);
        benchmark::DoNotOptimize(swept.Count);
    }
};

void SightRays(benchmark::State& state) {
    TickOfWork work;
    for (auto _ : state) work.Look();
}

void SightRaysOfTheLibrary(benchmark::State& state) {
    const TickOfWork work;
    LibraryWorld library;
    for (auto _ : state) {
        for (const Cast& cast : work.Sights) {
            btCollisionWorld::AllHitsRayResultCallback hits(ToBullet(cast.From), ToBullet(cast.To()));
            hits.m_collisionFilterGroup = -1;
            hits.m_collisionFilterMask = int(sight);
            library.World.rayTest(hits.m_rayFromWorld, hits.m_rayToWorld, hits);
            benchmark::DoNotOptimize(hits.m_hitFractions);
        }
    }
}

void SphereSweeps(benchmark::State& state) {
    TickOfWork work;
    for (auto _ : state) work.Shoot();
}

void SphereSweepsOfTheLibrary(benchmark::State& state) {
    const TickOfWork work;
    LibraryWorld library;
    const btSphereShape sphere(0.3f);
    for (auto _ : state) {
        for (const Cast& cast : work.Shots) library.Sweep(sphere, cast.From, cast.To(), Layers::Mask(Layers::UnitHit));
    }
}

void ControllerMoves(benchmark::State& state) {
    TickOfWork work;
    for (auto _ : state) work.Drive();
}

/// A move takes at least one sweep along and one down.
void ControllerMovesOfTheLibrary(benchmark::State& state) {
    const TickOfWork work;
    LibraryWorld library;
    const btSphereShape hull(1.6f);
    for (auto _ : state) {
        for (const auto& [unit, way] : work.Drives) {
            const Vector3 from = unit->Object()->Position() + Vector3::Up * 1.7f, to = from + way;
            const uint32_t mask = Layers::Table[Layers::Unit].Touches & ~Layers::Mask(Layers::Unit);
            library.Sweep(hull, from, to, mask);
            library.Sweep(hull, to, to - Vector3::Up * 0.4f, mask);
        }
    }
}

void WholeTick(benchmark::State& state) {
    TickOfWork work;
    for (auto _ : state) {
        work.Drive();
        work.Look();
        work.Shoot();
    }
}

BENCHMARK(SightRays)->Unit(benchmark::kMicrosecond);
BENCHMARK(SightRaysOfTheLibrary)->Unit(benchmark::kMicrosecond);
BENCHMARK(SphereSweeps)->Unit(benchmark::kMicrosecond);
BENCHMARK(SphereSweepsOfTheLibrary)->Unit(benchmark::kMicrosecond);
BENCHMARK(ControllerMoves)->Unit(benchmark::kMicrosecond);
BENCHMARK(ControllerMovesOfTheLibrary)->Unit(benchmark::kMicrosecond);
BENCHMARK(WholeTick)->Unit(benchmark::kMicrosecond);

}  // namespace

}  // namespace Engine
