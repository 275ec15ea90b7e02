/*
 * Puts the same load of rays, sweeps and moves on the engine's physics and on Bullet, so that
 * their times can be compared. TickOfWork prepares a battlefield and lists of casts and moves, and
 * its methods run them through the engine. RawTickOfWork inherits those lists, rebuilds the
 * colliders as Bullet objects, and hides the methods with versions of its own. Because they are
 * hidden and not virtual, Compare has to be given the type and method of both sides.
 */
#pragma once

#include <benchmark/benchmark.h>
#include <btBulletCollisionCommon.h>

#include <memory>

#include "engine/physics/battlefield.h"
#include "engine/physics/mesh_tree.h"
#include "engine/physics/physics_world.h"

namespace Engine {

/// What a match asks of the physics in one tick: 500 sight rays, 50 shots, 70 moves.
struct TickOfWork {
    struct Cast {
        Vector3 From, Way;
        float Length;
        // Way must have length 1 for this to be the end of the engine's cast, which takes only the
        // direction from it.
        Vector3 To() const { return From + Way * Length; }
    };
    static constexpr uint32_t Opaque = Layers::Mask(Layers::EnvironmentOpaque, Layers::Hideout);
    static constexpr uint32_t Targets = Layers::Mask(Layers::UnitHit);

    // Declared first because the constructor fills the lists below from its units, and Drives
    // keeps pointers to them.
    Battlefield Field;
    std::vector<Cast> Sights, Shots;
    std::vector<std::pair<CharacterController*, Vector3>> Drives;
    std::vector<CastHit> Hits;

    TickOfWork() {
        const auto& units = Field.Units;
        for (size_t i = 0; i < 500; ++i) {
            // The units take turns as starting points, since there may be fewer of them than
            // sights. Shots and drives index directly and need at least 50 and 70 units.
            Sights.push_back(
                {units[i % units.size()]->Object()->Position() + Vector3::Up * 2, Field.AnyDirection(), 60});
        }
        for (size_t i = 0; i < 50; ++i) {
            const Vector3 aim = Field.AnyDirection();
            // Starts 8 before a point 1.5 above the unit and runs for 10, so the shot passes that
            // point and ends 2 behind it.
            Shots.push_back({units[i]->Object()->Position() + Vector3::Up * 1.5f - aim * 8, aim, 10});
        }
        for (size_t i = 0; i < 70; ++i) Drives.push_back({units[i], Field.AnyDirection() * 0.25f});
    }

    void Look() {
        for (const Cast& cast : Sights) {
            Physics::RayAll(cast.From, cast.Way, cast.Length, Opaque, Hits);
            benchmark::DoNotOptimize(Hits.data());
        }
    }
    void Shoot() {
        for (const Cast& cast : Shots) {
            Physics::SweepSphereAll(cast.From, 0.3f, cast.Way, cast.Length, Targets, Hits);
            benchmark::DoNotOptimize(Hits.data());
        }
    }
    /// There and back again, so that the scene stays the same.
    void Drive() {
        constexpr float tick = 0.03125f;
        // By reference, so that the sign change below is kept and the next call drives the unit
        // back.
        for (auto& [unit, way] : Drives) {
            unit->Move(way + Physics::Gravity * tick);
            way = -way;
        }
    }
};

/// The same calls made straight to the collision library, which finds the same colliders in the same places.
struct RawTickOfWork : TickOfWork {
    // The base class is constructed first, so the battlefield's colliders already exist and can be
    // searched for here.
    RawTickOfWork() {
        for (const Collider* collider : SceneObject::FindComponents<Collider>()) {
            const WorldShape& shape = PhysicsWorld::EntryOf(*collider).Shape;
            const int layer = 1 << collider->Object()->Layer();
            if (const auto* box = std::get_if<TurnedBox>(&shape)) {
                const auto& [x, y, z] = box->Axes;
                // Bullet's matrix takes its numbers row by row, and the box's axes are the
                // columns; hence all the X parts come first.
                Add(new btBoxShape(ToBullet(box->Half)),
                    btTransform({x.X, y.X, z.X, x.Y, y.Y, z.Y, x.Z, y.Z, z.Z}, ToBullet(box->Center)), layer);
            } else if (const auto* round = std::get_if<Capsule>(&shape)) {
                // Uses one end as the centre, which fits capsules whose two ends coincide, such as
                // PutTank's with height 3.2 and radius 1.6.
                Add(new btSphereShape(round->Radius), At(round->A), layer);
            } else {
                const auto& mesh = std::get<PlacedMesh>(shape);
                // Asking with the mesh's own bounds visits all its triangles. They arrive in world
                // coordinates, which is why the shape is placed with the identity transform.
                mesh.Tree->VisitTriangles(BoundsOf(mesh), mesh, [&](const Triangle& t) {
                    ground_.addTriangle(ToBullet(t.A), ToBullet(t.B), ToBullet(t.C));
                });
                // The shape builds its tree from the triangles present at this moment, so they
                // have to be added beforehand.
                Add(new btBvhTriangleMeshShape(&ground_, true), btTransform::getIdentity(), layer);
            }
        }
    }

    void Look() {
        for (const Cast& cast : Sights) {
            btCollisionWorld::AllHitsRayResultCallback hits(ToBullet(cast.From), ToBullet(cast.To()));
            // Bullet tests group against mask in both directions; with all bits set here, only the
            // mask below decides.
            hits.m_collisionFilterGroup = -1;
            hits.m_collisionFilterMask = int(Opaque);
            world_.rayTest(hits.m_rayFromWorld, hits.m_rayToWorld, hits);
            benchmark::DoNotOptimize(hits.m_hitFractions);
        }
    }
    void Shoot() {
        const btSphereShape shell(0.3f);
        for (const Cast& cast : Shots) Sweep(shell, cast.From, cast.To(), Targets);
    }
    /// A move takes at least one sweep along and one down.
    void Drive() {
        const btSphereShape hull(1.6f);
        // Units are taken out of the mask, or each hull would hit the very unit it starts from.
        constexpr uint32_t scenery = Layers::Table[Layers::Unit].Touches & ~Layers::Mask(Layers::Unit);
        for (const auto& [unit, way] : Drives) {
            // A hull resting on the ground has its centre at 1.6; the extra 0.1 lifts it clear.
            // The sweep down by 0.4 then reaches 0.3 below the resting height.
            const Vector3 from = unit->Object()->Position() + Vector3::Up * 1.7f, to = from + way;
            Sweep(hull, from, to, scenery);
            Sweep(hull, to, to - Vector3::Up * 0.4f, scenery);
        }
    }

private:
    struct SweptObjects : btCollisionWorld::ConvexResultCallback {
        int Count = 0;
        btScalar addSingleResult(btCollisionWorld::LocalConvexResult&, bool) override {
            ++Count;
            // Returning the unchanged fraction keeps the sweep at its full length, so farther
            // objects are counted too. Returning the hit's own fraction would cut them off.
            return m_closestHitFraction;
        }
    };

    static btVector3 ToBullet(const Vector3& v) { return {v.X, v.Y, v.Z}; }
    static btTransform At(const Vector3& center) { return btTransform(btMatrix3x3::getIdentity(), ToBullet(center)); }

    // Takes ownership of the shape. `layer` is a bit, not an index.
    void Add(btCollisionShape* shape, const btTransform& place, int layer) {
        shapes_.emplace_back(shape);
        objects_.push_back(std::make_unique<btCollisionObject>());
        // Shape and place have to be set before the object joins the world, which computes its
        // bounds for the broadphase from them.
        objects_.back()->setCollisionShape(shape);
        objects_.back()->setWorldTransform(place);
        world_.addCollisionObject(objects_.back().get(), layer, -1);
    }
    void Sweep(const btConvexShape& shape, const Vector3& from, const Vector3& to, uint32_t mask) {
        SweptObjects swept;
        swept.m_collisionFilterGroup = -1;
        swept.m_collisionFilterMask = int(mask);
        world_.convexSweepTest(&shape, At(from), At(to), swept);
        benchmark::DoNotOptimize(swept.Count);
    }

    btDefaultCollisionConfiguration configuration_;
    btCollisionDispatcher dispatcher_{&configuration_};
    btDbvtBroadphase broadphase_;
    btCollisionWorld world_{&dispatcher_, &broadphase_, &configuration_};
    std::vector<std::unique_ptr<btCollisionShape>> shapes_;
    std::vector<std::unique_ptr<btCollisionObject>> objects_;
    btTriangleMesh ground_;
};

/// One part of a tick's work, over and over.
template <class Work, auto Part>
void Repeat(benchmark::State& state) {
    // Built outside the timed loop, so setting up the battlefield is not measured.
    Work work;
    for (auto _ : state) (work.*Part)();
}

/// Prints the engine's figure and below it that of the library underneath.
template <class Work, auto Part, class RawWork, auto RawPart>
void Compare(const std::string& name) {
    benchmark::RegisterBenchmark(name.c_str(), Repeat<Work, Part>)->Unit(benchmark::kMicrosecond);
    benchmark::RegisterBenchmark((name + " by the library").c_str(), Repeat<RawWork, RawPart>)
        ->Unit(benchmark::kMicrosecond);
}

}  // namespace Engine
