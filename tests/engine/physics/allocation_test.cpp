/*
 * Checks that physics queries and moves stop allocating once their buffers have grown, by running
 * the same tick for each unit of the battlefield and comparing the allocation counter around it.
 */
#include "engine/allocations.h"
#include "engine/physics/battlefield.h"
#include "engine/test_world.h"

namespace Engine {

TEST(PhysicsMemory, QueriesAndMovesUseWhatIsThere) {
    Battlefield field;
    std::vector<CastHit> hits;
    std::vector<Collider*> colliders;
    const auto tick = [&] {
        for (CharacterController* unit : field.Units) {
            const Vector3 from = unit->Object()->Position() + Vector3::Up;
            // The hull hangs below the unit, so comparing roots leaves out its hits as well.
            const auto isOther = [&, unit](const Collider& hit) { return hit.Object()->Root() != unit->Object(); };
            unit->Move({0.1f, -0.3f, 0.1f});
            Physics::RayAll(from, Vector3::Forward, 60, Layers::All, hits, isOther);
            Physics::RayNearest(from, Vector3::Right, 60, Layers::All, isOther);
            Physics::SweepSphereAll(from, 1, Vector3::Right, 10, Layers::All, hits, isOther);
            Physics::OverlapSphere(from, 10, Layers::All, colliders, isOther);
        }
    };
    // Two ticks let the result vectors and inner buffers grow first.
    tick();
    tick();
    const size_t before = allocations;
    tick();
    EXPECT_EQ(allocations, before);
}

}  // namespace Engine
