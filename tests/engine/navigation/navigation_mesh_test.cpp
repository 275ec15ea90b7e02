/*
 * Tests a navigation mesh made from hand-built geometry, without a scene or a running loop.
 * Field() collects quads and boxes, Ground::Of turns them into ground, and the fixture gives each
 * test a mesh on it that is asked for places, rays and routes. Footprints change that mesh at run
 * time: Add and Remove are followed by Update before the next question.
 */
#include "engine/navigation/navigation_mesh.h"

#include <gtest/gtest.h>

namespace Engine {

namespace {

// The ground lies 5 cm up, while many questions are asked at height 0, which shows that answers
// come back at the height of the mesh.
constexpr float level = 0.05f;

void AddQuad(GroundGeometry& geometry, const Vector3& a, const Vector3& b, const Vector3& c, const Vector3& d) {
    // Indices count from the vertices already there, so one geometry can hold many quads.
    const int first = int(geometry.Vertices.size());
    geometry.Vertices.insert(geometry.Vertices.end(), {a, b, c, d});
    for (int corner : {0, 1, 2, 0, 2, 3}) geometry.Triangles.push_back(first + corner);
}

void AddBox(GroundGeometry& geometry, const Vector3& min, const Vector3& max) {
    const Vector3 a = min, b{min.X, min.Y, max.Z}, c{max.X, min.Y, max.Z}, d{max.X, min.Y, min.Z};
    const Vector3 up{0, max.Y - min.Y, 0};
    AddQuad(geometry, a + up, b + up, c + up, d + up);
    AddQuad(geometry, a, b, b + up, a + up);
    AddQuad(geometry, b, c, c + up, b + up);
    AddQuad(geometry, c, d, d + up, c + up);
    AddQuad(geometry, d, a, a + up, d + up);
}

/// A field of 100 by 100 m with a wall across it that leaves a gap at its north end, and a house with a flat roof.
GroundGeometry Field() {
    GroundGeometry geometry;
    AddQuad(geometry, {0, level, 0}, {0, level, 100}, {100, level, 100}, {100, level, 0});
    AddBox(geometry, {49, 0, 0}, {51, 4, 80});
    AddBox(geometry, {70, 0, 20}, {85, 6, 35});
    return geometry;
}

GroundSettings Settings() { return {.Area = {{0, -1, 0}, {100, 20, 100}}}; }

float Length(const std::vector<Vector3>& corners) {
    float length = 0;
    for (size_t i = 1; i < corners.size(); ++i) length += Distance(corners[i - 1], corners[i]);
    return length;
}

class NavigationMeshTest : public testing::Test {
protected:
    NavigationMesh mesh_{Ground::Of(Field(), Settings())};
    std::vector<Vector3> corners_;
};

}  // namespace

TEST_F(NavigationMeshTest, FindsTheGroundUnderATank) {
    const auto spot = mesh_.Sample({20, level, 20}, 0);
    ASSERT_TRUE(spot);
    EXPECT_LT(Distance(*spot, {20, level, 20}), 1e-3f);
    // A tank that touches the wall, one in the air, places on the roof, inside the house and beside the map.
    const struct {
        Vector3 Point;
        float Distance;
        // The roof is no ground: from X 77 in the house the nearest edge is at 70 - 1.6 = 68.4, so
        // 3 m finds nothing and 12 m does.
        bool Found;
    } cases[] = {{{49 - 1.6f, level, 40}, 0, true}, {{20, 0.5f, 20}, 0, true},
                 {{20, 5, 20}, 1, false},           {{20, 5, 20}, 6, true},
                 {{77, 6, 27}, 3, false},           {{77, level, 27}, 3, false},
                 {{77, level, 27}, 12, true},       {{-50, level, 20}, 10, false},
                 {{-50, level, 20}, 60, true},      {{1e30f, 0, 0}, 10, false}};
    for (const auto& [point, distance, found] : cases) {
        EXPECT_EQ(mesh_.Sample(point, distance).has_value(), found) << point.X << " " << point.Y << " " << distance;
    }
}

TEST_F(NavigationMeshTest, ARayStopsAtTheWall) {
    const auto free = mesh_.Raycast({10, 0, 10}, {40, 0, 90});
    EXPECT_FALSE(free.Stopped);
    EXPECT_LT(Distance(free.Point, {40, level, 90}), 1e-3f);
    const auto wall = mesh_.Raycast({10, 0, 40}, {90, 0, 40});
    EXPECT_TRUE(wall.Stopped);
    // Rays end where a tank's centre would, its radius of 1.6 m before the wall, give or take one
    // cell of the mesh.
    EXPECT_NEAR(wall.Point.X, 49 - 1.6f, Ground::CellSize);
    EXPECT_NEAR(wall.Point.Y, level, 1e-3f);
    // This ray starts inside the wall at X 50, off the mesh, and counts as stopped.
    EXPECT_TRUE(mesh_.Raycast({50, 0, 40}, {90, 0, 90}).Stopped);
}

TEST_F(NavigationMeshTest, ARayOverOpenGroundIsFreeAlsoBetweenRoundCoordinates) {
    std::vector<Vector3> places;
    // 264 places, 11 by 24, clear of the wall and the map's edges. Each pair is tried in both
    // directions.
    for (float x = 4; x <= 44; x += 4) {
        for (float z = 4; z <= 96; z += 4) places.push_back({x, level, z});
    }
    for (const Vector3& from : places) {
        for (const Vector3& to : places) {
            ASSERT_FALSE(mesh_.Raycast(from, to).Stopped) << from.X << " " << from.Z << " to " << to.X << " " << to.Z;
        }
    }
}

TEST_F(NavigationMeshTest, AWayLeadsRoundTheWall) {
    ASSERT_TRUE(mesh_.Path({30, 0, 40}, {65, 0, 40}, corners_));
    EXPECT_LT(Distance(corners_.front(), {30, level, 40}), 1e-3f);
    EXPECT_LT(Distance(corners_.back(), {65, level, 40}), 1e-3f);
    // The corners of the wall moved out by 1.6 m: 49 - 1.6 = 47.4, 51 + 1.6 = 52.6 and 80 + 1.6 =
    // 81.6. That makes about 93.7 m.
    const float shortest = Length({{30, 0, 40}, {47.4f, 0, 81.6f}, {52.6f, 0, 81.6f}, {65, 0, 40}});
    EXPECT_NEAR(Length(corners_), shortest, 2);
}

TEST_F(NavigationMeshTest, AWayOverOpenGroundIsStraight) {
    const Vector3 ends[][2] = {{{3, 0, 5}, {44, 0, 95}}, {{5, 0, 90}, {44, 0, 10}}, {{55, 0, 5}, {65, 0, 95}}};
    for (const auto& [from, to] : ends) {
        ASSERT_TRUE(mesh_.Path(from, to, corners_));
        EXPECT_EQ(corners_.size(), 2u);
        EXPECT_NEAR(Length(corners_), Distance(from, to), 0.1f);
    }
}

TEST_F(NavigationMeshTest, BothEndsGoToTheMesh) {
    // To the roof of the house: the way ends beside it.
    ASSERT_TRUE(mesh_.Path({60, 100, 10}, {77, 6, 27}, corners_));
    EXPECT_LT(Distance(corners_.back(), {77, level, 27}), 10);
    ASSERT_TRUE(mesh_.Path({20, 0, 20}, {20, 3, 20}, corners_));
    EXPECT_EQ(corners_.size(), 1u);
    EXPECT_FALSE(mesh_.Path({20, 0, 20}, {-20, 0, 20}, corners_));
    // A failed search also empties the corners left by the call before.
    EXPECT_TRUE(corners_.empty());
}

TEST_F(NavigationMeshTest, GoesRoundFootprintsWhereItCanAndOverThemWhereItMust) {
    const Footprint tank{{20, level, 50}, 3.2f, 3.2f};
    mesh_.Add(tank);
    mesh_.Update(10);
    ASSERT_TRUE(mesh_.Path({20, 0, 20}, {20, 0, 80}, corners_));
    // The straight line is 60 m long and runs through the footprint, so the way needs a bend but
    // may only grow by 2 m.
    EXPECT_GE(corners_.size(), 3u);
    EXPECT_LT(Length(corners_), 62);
    // A footprint does not take the ground away: its centre can still be sampled and rays cross
    // it.
    EXPECT_TRUE(mesh_.Sample(tank.Center, 0));
    EXPECT_FALSE(mesh_.Raycast({20, 0, 20}, {20, 0, 80}).Stopped);

    // Four of them close the gap beside the wall: there is no other way.
    const Footprint block[] = {
        {{50, level, 84}, 3.2f, 3}, {{50, level, 89}, 3.2f, 3}, {{50, level, 94}, 3.2f, 3}, {{50, level, 99}, 3.2f, 3}};
    for (const Footprint& footprint : block) mesh_.Add(footprint);
    mesh_.Update(10);
    EXPECT_TRUE(mesh_.Path({30, 0, 40}, {65, 0, 40}, corners_));

    mesh_.Remove(tank);
    mesh_.Update(10);
    ASSERT_TRUE(mesh_.Path({20, 0, 20}, {20, 0, 80}, corners_));
    EXPECT_EQ(corners_.size(), 2u);
}

TEST(GroundTest, IsBuiltOnceForTheSameContent) {
    const auto ground = Ground::Of(Field(), Settings());
    EXPECT_EQ(Ground::Of(Field(), Settings()), ground);
    // The radius decides where a tank fits, so ground made for another one must not be shared.
    GroundSettings other = Settings();
    other.AgentRadius = 1;
    EXPECT_NE(Ground::Of(Field(), other), ground);
}

}  // namespace Engine
