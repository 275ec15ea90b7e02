/*
 * Checks quaternions by what they do to vectors and by the angle between them, because different
 * Euler angles can stand for one rotation. The cases fix the directions of turning, the order of
 * the axes and the results for extreme or empty input.
 */
#include "engine/math/quaternion.h"

#include <gtest/gtest.h>

namespace Engine {
namespace {

void ExpectNear(const Vector3& a, const Vector3& b, float tolerance = 1e-4f) {
    EXPECT_LT(Distance(a, b), tolerance) << a.X << ' ' << a.Y << ' ' << a.Z;
}

// In the last case right goes to up, then to forward, then back to right; another order would end
// elsewhere.
TEST(Quaternion, TurnsForwardToRightAboutUp) {
    ExpectNear(Quaternion::Euler(0, 90, 0) * Vector3::Forward, Vector3::Right);
    ExpectNear(Quaternion::Euler(90, 0, 0) * Vector3::Forward, -Vector3::Up);
    ExpectNear(Quaternion::Euler(0, 0, 90) * Vector3::Right, Vector3::Up);
    // z first, then x, then y.
    ExpectNear(Quaternion::Euler(90, 90, 90) * Vector3::Right, Vector3::Right);
}

TEST(Quaternion, GivesItsEulerAnglesBackInRange) {
    // At 90 and 270 degrees about x the other two angles cannot be told apart, so the rotations
    // are compared and not the angles.
    const Vector3 cases[] = {{0, 0, 0},     {10, 20, 30},  {350, 200, 270}, {90, 45, 0},
                             {270, 300, 0}, {89, 10, 350}, {0, 359, 0},     {0, 180, 0}};
    for (const Vector3& degrees : cases) {
        const Vector3 back = Quaternion::Euler(degrees).EulerAngles();
        for (float angle : {back.X, back.Y, back.Z}) EXPECT_TRUE(angle >= 0 && angle < 360) << angle;
        EXPECT_LT(Angle(Quaternion::Euler(degrees), Quaternion::Euler(back)), 0.1f) << degrees.X << ' ' << degrees.Y;
    }
    ExpectNear(Quaternion::Euler(10, 20, 30).EulerAngles(), {10, 20, 30}, 1e-3f);
}

TEST(Quaternion, LooksInEveryDirection) {
    const Vector3 directions[] = {Vector3::Forward, -Vector3::Forward, Vector3::Right,    -Vector3::Right, Vector3::Up,
                                  -Vector3::Up,     {1, 2, 3},         {-3, 0.5f, -0.1f}, {0, 3, -1e-3f}};
    for (const Vector3& direction : directions) {
        const Quaternion look = Quaternion::LookRotation(direction);
        ExpectNear(look * Vector3::Forward, direction.Normalized());
        // The view never hangs upside down. Looking straight up or down leaves its own up level,
        // hence the small allowance.
        EXPECT_GE((look * Vector3::Up).Y, -1e-3f);
        ExpectNear(Quaternion::FromTo({1, 2, 3}, direction) * Vector3{1, 2, 3}.Normalized(), direction.Normalized(),
                   2e-3f);
    }
    // Zero has no direction to look in and gives no turn.
    EXPECT_EQ(Quaternion::LookRotation({}), Quaternion::Identity);
}

TEST(Quaternion, InterpolatesTheShortWay) {
    // The short way is 20 degrees through zero, not 340 the other way, so its middle is no
    // rotation at all. Shares beyond 0 and 1 stop at the ends.
    const Quaternion from = Quaternion::Euler(0, 10, 0), to = Quaternion::Euler(0, 350, 0);
    for (const auto& lerp : {Nlerp, Slerp}) {
        EXPECT_LT(Angle(lerp(from, to, 0.5f), Quaternion::Identity), 0.1f);
        EXPECT_LT(Angle(lerp(from, to, 7), to), 0.1f);
        EXPECT_LT(Angle(lerp(from, to, -1), from), 0.1f);
    }
    EXPECT_NEAR(Slerp(Quaternion::Identity, Quaternion::Euler(0, 120, 0), 0.25f).EulerAngles().Y, 30, 1e-3f);
    // Five degrees from 10 towards 350 lead to 5. A step of 20.1 is longer than the way and ends
    // exactly at the goal.
    EXPECT_NEAR(RotateTowards(from, to, 5).EulerAngles().Y, 5, 1e-2f);
    EXPECT_EQ(RotateTowards(from, to, 20.1f), to);
}

}  // namespace
}  // namespace Engine
