/*
 * Checks ray, sphere sweep and sphere overlap queries against small worlds in which the distance
 * to each surface is known beforehand. The fixture's helpers run a query over its member vectors
 * and return a reference to them, so an answer has to be read before the next query of that kind.
 * A table of shapes, each with its reach along +x, drives three of the tests. The others cover
 * limits: exact lengths, overlap at the start, changes between queries, order of answers, and
 * numbers that are not finite.
 */
#include "engine/physics/physics.h"

#include <limits>

#include "engine/core/engine_log.h"
#include "engine/physics/scenery.h"
#include "engine/test_world.h"

namespace Engine {

namespace {

constexpr float infinity = std::numeric_limits<float>::infinity();
constexpr uint32_t all = Layers::All;

class PhysicsTest : public TestWorld {
protected:
    // Both Ray and Sweep write here; a reference kept from one shows the other's answer after the
    // next call.
    std::vector<CastHit> Hits;
    std::vector<Collider*> Colliders;

    const std::vector<CastHit>& Ray(const Vector3& from, const Vector3& direction, float length, uint32_t mask = all) {
        Physics::RayAll(from, direction, length, mask, Hits);
        return Hits;
    }
    const std::vector<CastHit>& Sweep(const Vector3& from, float radius, const Vector3& direction, float length) {
        Physics::SweepSphereAll(from, radius, direction, length, all, Hits);
        return Hits;
    }
    const std::vector<Collider*>& Overlap(const Vector3& center, float radius, uint32_t mask = all) {
        Physics::OverlapSphere(center, radius, mask, Colliders);
        return Colliders;
    }
};

// The height includes the round ends: radius 0.5 and height 4 reach 2 from the centre along the
// axis and 0.5 across it. The direction is the index of the axis, 0 for x and 1 for y.
CapsuleCollider* PutCapsule(float radius, float height, int direction) {
    auto* capsule = Put({}, Layers::Default)->AddComponent<CapsuleCollider>();
    capsule->SetRadius(radius);
    capsule->SetHeight(height);
    capsule->SetDirection(direction);
    return capsule;
}

/// A closed box of triangles, 2 by 2 by 2.
MeshCollider* PutCrate() {
    auto mesh = std::make_unique<CollisionMesh>();
    // The three bits of i choose the signs of x, y and z, so corner 5 (binary 101) is (1, -1, 1).
    for (int i = 0; i < 8; ++i) mesh->Vertices.push_back({i & 1 ? 1.f : -1.f, i & 2 ? 1.f : -1.f, i & 4 ? 1.f : -1.f});
    // The winding makes Cross(b - a, c - a) point out of the box: corners 0, 2, 1 give (0, 0, -4)
    // on the side at z = -1. The triangle test relies on this.
    mesh->Triangles = {0, 2, 1, 1, 2, 3, 4, 5, 6, 5, 7, 6, 0, 1, 4, 1, 5, 4,
                       2, 6, 3, 3, 6, 7, 0, 4, 2, 2, 4, 6, 1, 3, 5, 3, 7, 5};
    return PutMesh(std::move(mesh), Layers::Default);
}

struct ShapeCase {
    const char* Name;
    // A function rather than a collider, so that each test builds the shape in its own world.
    std::function<Collider*()> Put;
    float Reach;  // how far it goes from the origin along +x
};

const ShapeCase shapes[] = {
    {"sphere", [] { return PutSphere({}, 1.5f, Layers::Default); }, 1.5f},
    {"box",
     [] {
         return PutBox({}, {2, 4, 4}, Layers::Default);
     },
     1},
    {"turned box",
     [] {
         // The turn about the vertical points an edge of the cube along +x, at sqrt(1 + 1) =
         // 1.4142 instead of 1.
         return PutBox({}, {2, 2, 2}, Layers::Default, Quaternion::AngleAxis(45, Vector3::Up));
     },
     1.4142135f},
    {"capsule along x", [] { return PutCapsule(0.5f, 4, 0); }, 2},
    {"capsule along y", [] { return PutCapsule(0.5f, 4, 1); }, 0.5f},
    {"mesh", PutCrate, 1},
    {"controller",
     [] {
         // PutTank centres the hull 1.6 above the position, so placing it at -1.6 brings the
         // centre to the origin.
         return PutTank({0, -1.6f, 0}, Layers::Default);
     },
     1.6f},
};

}  // namespace

TEST_F(PhysicsTest, EveryShapeIsFoundWhereItsSurfaceIs) {
    for (const auto& [name, put, reach] : shapes) {
        SCOPED_TRACE(name);
        const Collider* collider = put();
        const Vector3 surface{reach, 0, 0};

        // The direction has length 2 on purpose: distances are still in units of the world, 8.5
        // for the sphere of radius 1.5.
        ASSERT_EQ(Ray({10, 0, 0}, {-2, 0, 0}, 20).size(), 1u);
        EXPECT_EQ(Hits[0].Collider, collider);
        EXPECT_NEAR(Hits[0].Distance, 10 - reach, 1e-4f);
        EXPECT_LT(Distance(Hits[0].Point, surface), 1e-4f);
        // The bound is 0.7 and not 1 because the ray meets the turned box at an edge, where either
        // face's normal has an x of 0.7071.
        EXPECT_GT(Hits[0].Normal.X, 0.7f);
        EXPECT_TRUE(Ray({10, 0, 0}, {-1, 0, 0}, 10 - reach - 0.01f).empty());
        EXPECT_TRUE(Ray({0.1f, 0, 0}, {1, 0, 0}, 20).empty()) << "starts inside";
        EXPECT_TRUE(Ray({10, 0, 0}, {1, 0, 0}, 20).empty()) << "behind the start";
        EXPECT_TRUE(Physics::RayCollider(*collider, {10, 0, 0}, {-1, 0, 0}, infinity));

        ASSERT_EQ(Sweep({10, 0, 0}, 0.5f, {-1, 0, 0}, 20).size(), 1u);
        // The distance is that of the sphere's centre, which stops its radius of 0.5 before the
        // surface, while the point lies on the surface itself.
        EXPECT_NEAR(Hits[0].Distance, 9.5f - reach, 1e-3f);
        EXPECT_LT(Distance(Hits[0].Point, surface), 1e-3f);
        EXPECT_TRUE(Sweep({10, 0, 0}, 0.5f, {-1, 0, 0}, 9.5f - reach - 0.01f).empty());

        EXPECT_EQ(Overlap({reach + 1, 0, 0}, 1.001f).size(), 1u);
        EXPECT_TRUE(Overlap({reach + 1, 0, 0}, 0.999f).empty());
        // Radius 0 asks about a single point. The crate must answer as a solid too, though its
        // nearest triangle is 0.01 away.
        EXPECT_EQ(Overlap({reach - 0.01f, 0, 0}, 0).size(), 1u) << "a point inside";
        EXPECT_TRUE(Overlap({reach + 0.01f, 0, 0}, 0).empty()) << "a point outside";

        EXPECT_NEAR(collider->WorldBounds().Max.X, reach, 1e-5f);
        // Removed at once, because the next shape takes the same place and the checks above expect
        // exactly one answer.
        DestroyNow(collider->Object());
    }
}

TEST_F(PhysicsTest, EveryShapeGivesItsSurfaceAsTriangles) {
    for (const auto& [name, put, reach] : shapes) {
        SCOPED_TRACE(name);
        const Collider* collider = put();
        std::vector<Vector3> vertices;
        std::vector<int> triangles;
        collider->AppendTriangles(vertices, triangles);
        const Vector3 center = collider->WorldBounds().Center();
        float farthest = 0, volume = 0;
        for (size_t i = 0; i < triangles.size(); i += 3) {
            const Vector3 a = vertices[triangles[i]] - center, b = vertices[triangles[i + 1]] - center;
            // The cross product has twice the triangle's area as its length. Its dot product with
            // a is six times the volume of the tetrahedron between triangle and centre, so a
            // negative value means a triangle wound inwards. This holds because the shapes are
            // convex.
            const Vector3 outwards = Cross(b - a, vertices[triangles[i + 2]] - center - a);
            EXPECT_GE(Dot(outwards, a), -1e-4f);
            volume += Dot(outwards, a) / 6;
        }
        for (const Vector3& vertex : vertices) farthest = std::max(farthest, vertex.X);
        EXPECT_GT(volume, 0);
        EXPECT_GE(farthest, reach - 1e-5f);
        // Round shapes are made of flat facets, so their vertices may lie up to a tenth outside
        // the true surface.
        EXPECT_LE(farthest, reach * 1.1f);
        DestroyNow(collider->Object());
    }
}

TEST_F(PhysicsTest, ARayHitsAtExactlyItsLength) {
    // The centre at -0.5 and the height of 1 put the top of the ground at y = 0, so a start at y =
    // 100 is exactly 100 away.
    PutBox({0, -0.5f, 0}, {500, 1, 500});
    const uint32_t ground = Layers::Mask(Layers::EnvironmentOpaque);
    EXPECT_EQ(Ray({3, 100, -7}, -Vector3::Up, 100, ground).size(), 1u);
    EXPECT_EQ(Ray({233.3f, 33.3f, -7}, -Vector3::Up, 33.3f, ground).size(), 1u);
    EXPECT_TRUE(Ray({3, 100, -7}, -Vector3::Up, 99.99f, ground).empty());
    // A ray without length or without direction finds nothing, even when it starts on the surface.
    EXPECT_TRUE(Ray({3, 0, -7}, -Vector3::Up, 0, ground).empty());
    EXPECT_TRUE(Ray({3, 1, -7}, Vector3::Zero, 10, ground).empty());
}

TEST_F(PhysicsTest, ASweepReportsWhatItOverlapsAtTheStart) {
    PutBox({0, 0, 0}, {2, 2, 2}, Layers::UnitHit);
    PutBox({5, 0, 0}, {2, 2, 2}, Layers::UnitHit);
    // The sphere spans 0.7 to 1.7 and so overlaps the first box, which ends at 1. The second
    // begins at 4, and 4 - 0.5 - 1.2 gives the 2.3 below.
    ASSERT_EQ(Sweep({1.2f, 0, 0}, 0.5f, {1, 0, 0}, 10).size(), 2u);
    EXPECT_EQ(Hits[0].Distance, 0);
    // An overlap at the start has no point of contact; distance and point are both zero.
    EXPECT_EQ(Hits[0].Point, Vector3::Zero);
    EXPECT_NEAR(Hits[1].Distance, 2.3f, 1e-3f);
    // Unlike a ray, a sweep that goes nowhere still reports what it overlaps.
    EXPECT_EQ(Sweep({1.2f, 0, 0}, 0.5f, Vector3::Zero, 10).size(), 1u);
    EXPECT_EQ(Sweep({1.2f, 0, 0}, 0.5f, {1, 0, 0}, 0).size(), 1u);
}

TEST_F(PhysicsTest, QueriesSeeTheWorldAsItIsNow) {
    BoxCollider* box = PutBox({0, 0, 0}, {1, 1, 1}, Layers::Hideout);
    SceneObject* object = box->Object();
    const auto isAt = [&](float x) { return !Overlap({x, 0, 0}, 0.1f, Layers::Mask(Layers::Hideout)).empty(); };
    EXPECT_TRUE(isAt(0));
    object->SetPosition({20, 0, 0});
    EXPECT_FALSE(isAt(0));
    EXPECT_TRUE(isAt(20));
    // Keep::Local leaves 20 as the position relative to the new parent at 5, which makes 25 in the
    // world.
    object->SetParent(Put({5, 0, 0}, 0), Keep::Local);
    EXPECT_TRUE(isAt(25));
    // The centre moves to 5 + 2 * 20 = 45 and the width doubles to 2, so the box spans 44 to 46.
    // With size 4 it then spans 41 to 49.
    object->Parent()->SetLocalScale({2, 2, 2});
    EXPECT_TRUE(isAt(45.9f)) << "the scale moves and widens it";
    box->SetSize({4, 1, 1});
    EXPECT_TRUE(isAt(48.9f));
    box->SetTrigger(true);
    EXPECT_TRUE(isAt(45)) << "triggers are found";

    object->SetLayer(Layers::UnitHit);
    EXPECT_FALSE(isAt(45));
    object->SetLayer(Layers::Hideout);
    box->SetEnabled(false);
    EXPECT_FALSE(isAt(45));
    box->SetEnabled(true);
    object->Parent()->SetActive(false);
    EXPECT_FALSE(isAt(45));
    object->Parent()->SetActive(true);
    EXPECT_TRUE(isAt(45));
    Destroy(object);
    EXPECT_FALSE(isAt(45)) << "gone from the call on, though its last hooks are still to come";
}

TEST_F(PhysicsTest, ACopyHasTheSameShape) {
    for (const auto& [name, put, reach] : shapes) {
        SCOPED_TRACE(name);
        const Collider* collider = put();
        const Vector3 place = collider->Object()->Position() + Vector3(50, 0, 0);
        const SceneObject* copy = Instantiate(*collider->Object(), place, collider->Object()->Rotation());
        // The ray covers x from 60 down to 40, so it can meet the copy at 50 but not the original
        // at the origin.
        ASSERT_EQ(Ray({60, 0, 0}, {-1, 0, 0}, 20).size(), 1u);
        EXPECT_EQ(Hits[0].Collider->Object(), copy);
        EXPECT_NEAR(Hits[0].Distance, 10 - reach, 1e-4f);
        // Empties the world of original and copy, so that the next shape's ray again finds a
        // single hit.
        Loop::Reset();
    }
}

TEST_F(PhysicsTest, AnswersComeInTheOrderOfAgeAndPassTheFilter) {
    std::vector<Collider*> expected;
    for (const float x : {7.f, 2.f, 9.f, 4.f, 5.f}) expected.push_back(PutBox({x, 0, 0}, {0.5f, 1, 1}));
    // Neither a move nor switching a collider off and on changes its age, so the expected order
    // stays that of creation and not that of distance.
    expected[1]->Object()->SetPosition({8, 0, 0});
    expected[3]->SetEnabled(false);
    expected[3]->SetEnabled(true);

    Ray({0, 0, 0}, {1, 0, 0}, 20);
    ASSERT_EQ(Hits.size(), expected.size());
    for (size_t i = 0; i < expected.size(); ++i) EXPECT_EQ(Hits[i].Collider, expected[i]);
    EXPECT_EQ(Overlap({5, 0, 0}, 20), expected);

    // Leaves out the box at 4, so the next one along the ray, at 5, has to be the answer.
    const auto notTheNearest = [&](const Collider& collider) { return &collider != expected[3]; };
    const auto nearest = Physics::RayNearest({0, 0, 0}, {1, 0, 0}, 20, all, notTheNearest);
    ASSERT_TRUE(nearest);
    EXPECT_EQ(nearest->Collider, expected[4]);
}

TEST_F(PhysicsTest, NumbersThatAreNotFiniteFindNothingAndAreLoggedOnce) {
    int warnings = 0;
    const auto listening = EngineLog::Subscribe([&](const auto&, const auto&, auto) { ++warnings; });
    BoxCollider* box = PutBox({0, 0, 0}, {2, 2, 2});
    CharacterController* tank = PutTank({10, 0, 0});
    for (const float bad : {std::nanf(""), infinity, -infinity}) {
        EXPECT_TRUE(Ray({bad, 0, 0}, {1, 0, 0}, 10).empty());
        EXPECT_TRUE(Ray({-5, 0, 0}, {bad, 0, 0}, 10).empty());
        EXPECT_TRUE(Sweep({0, 0, 0}, bad, {1, 0, 0}, 10).empty());
        EXPECT_TRUE(Overlap({0, bad, 0}, 1).empty());
        tank->Move({bad, 0, 0});
        EXPECT_EQ(tank->Object()->Position(), Vector3(10, 0, 0));
        // A collider at such a position drops out of the queries and returns as soon as its
        // position is finite again.
        box->Object()->SetPosition({0, bad, 0});
        EXPECT_TRUE(Overlap({0, 0, 0}, 1).empty());
        box->Object()->SetPosition({0, 0, 0});
        EXPECT_EQ(Overlap({0, 0, 0}, 1).size(), 1u);
    }
    EXPECT_TRUE(Ray({-5, 0, 0}, {1, 0, 0}, std::nanf("")).empty());
    // An infinite length is allowed, unlike an infinite start, direction or radius. The ray at y =
    // 0 just touches the bottom of the tank's hull, hence two hits.
    EXPECT_EQ(Ray({-5, 0, 0}, {1, 0, 0}, infinity).size(), 2u);
    // One warning for the whole test, though three bad values went through several kinds of call.
    EXPECT_EQ(warnings, 1);
}

TEST_F(PhysicsTest, AMeshWithAWrongIndexIsRefused) {
    CollisionMesh mesh;
    mesh.Vertices = {{0, 0, 0}, {1, 0, 0}, {0, 0, 1}};
    // Three vertices allow the indices 0 to 2, so 3 is the first one out of range.
    mesh.Triangles = {0, 1, 3};
    EXPECT_THROW(mesh.OnLoaded(), std::invalid_argument);
}

}  // namespace Engine
