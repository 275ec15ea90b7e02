/*
 * Fixes the small tolerances of vectors, the sign of angles and the results for a vector of zero
 * length.
 */
#include "engine/math/vector.h"

#include <gtest/gtest.h>

namespace Engine {

TEST(Vector, NormalisesOnlyWhatHasALength) {
    // A length of 1e-5 is still taken for zero, twice that is not.
    EXPECT_EQ(Vector3(0, 0, 1e-5f).Normalized().Magnitude(), 0.f);
    EXPECT_FLOAT_EQ(Vector3(0, 0, 2e-5f).Normalized().Z, 1.f);
}

TEST(Vector, StandsAtARightAngleToZero) { EXPECT_FLOAT_EQ(Angle(Vector3::Zero, Vector3::Up), 90.f); }

TEST(Vector, IsEqualToWhatDiffersByRoundingOnly) {
    // The limit for equality lies between differences of 0.000009 and 0.00002.
    EXPECT_TRUE(Vector3(1, 2, 3) == Vector3(1, 2, 3.000009f));
    EXPECT_FALSE(Vector3(1, 2, 3) == Vector3(1, 2, 3.00002f));
}

TEST(Vector, TurnsThePositiveWayAboutAnAxis) {
    EXPECT_FLOAT_EQ(SignedAngle(Vector3::Forward, Vector3::Right, Vector3::Up), 90);
    EXPECT_FLOAT_EQ(SignedAngle(Vector3::Forward, Vector3::Right, -Vector3::Up), -90);
}

TEST(Vector, IsSplitAlongAndAcrossAnother) {
    const Vector3 v{1, 2, 3}, up{0, 5, 0};
    // The length of `up` must cancel out: 10 / 25 * 5 = 2.
    EXPECT_EQ(Project(v, up), Vector3(0, 2, 0));
    EXPECT_EQ(ProjectOnPlane(v, up), Vector3(1, 0, 3));
    EXPECT_EQ(Project(v, Vector3::Zero), Vector3::Zero);
}

}  // namespace Engine
