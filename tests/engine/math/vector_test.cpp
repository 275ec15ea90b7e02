#include "engine/math/vector.h"

#include <gtest/gtest.h>

namespace Engine {

TEST(Vector, NormalisesOnlyWhatHasALength) {
    EXPECT_EQ(Vector3(0, 0, 1e-5f).Normalized().Magnitude(), 0.f);
    EXPECT_FLOAT_EQ(Vector3(0, 0, 2e-5f).Normalized().Z, 1.f);
}

TEST(Vector, StandsAtARightAngleToZero) { EXPECT_FLOAT_EQ(Angle(Vector3::Zero, Vector3::Up), 90.f); }

}  // namespace Engine
