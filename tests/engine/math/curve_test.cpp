/*
 * Checks curves, gradients, the change between RGB and HSV, and the turning of floats into
 * integers. Tables of inputs and results cover the plain cases as well as the edges, such as
 * missing keys, grey colours, NaN and infinity.
 */
#include "engine/math/curve.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

#include "engine/math/scalar.h"

namespace Engine {
namespace {

TEST(Curve, IsSmoothBetweenItsKeysAndFlatOutside) {
    // A key is time, value, slope before and slope after. With -1 on both inner sides the curve is
    // a straight line, so 0.25 gives 0.75; outside, the end values hold.
    const Curve falling{{{0, 1, 0, -1}, {1, 0, -1, 0}}};
    const struct {
        float time, value;
    } cases[] = {{-5, 1}, {0, 1}, {0.25f, 0.75f}, {0.5f, 0.5f}, {0.9f, 0.1f}, {1, 0}, {9, 0}};
    for (const auto& [time, value] : cases) EXPECT_NEAR(falling.Evaluate(time), value, 1e-6f) << time;

    // Without slopes the curve is flat at its keys and passes the middle, 2, at time 1. Of two
    // keys at the same time the later counts, NaN gives the last value, and no keys give 0.
    const Curve step{{{0, 0}, {2, 4}, {2, 10}, {3, 10}}};
    EXPECT_FLOAT_EQ(step.Evaluate(1), 2);
    EXPECT_FLOAT_EQ(step.Evaluate(2), 10);
    EXPECT_FLOAT_EQ(step.Evaluate(NAN), 10);
    EXPECT_EQ(Curve{}.Evaluate(1), 0);
}

TEST(Gradient, HasKeysOfItsOwnForAlpha) {
    // Alpha holds 1 until its first key at 0.5 and is half gone at 0.75, while the colour changes
    // over the whole range.
    const Gradient fading{{{0, {1, 0, 0}}, {1, {0, 0, 1}}}, {{0.5f, 1}, {1, 0}}};
    EXPECT_EQ(fading.Evaluate(0.25f), (Color{0.75f, 0, 0.25f, 1}));
    EXPECT_EQ(fading.Evaluate(0.75f), (Color{0.25f, 0, 0.75f, 0.5f}));
    EXPECT_EQ(Gradient{}.Evaluate(0.5f), Color{});
}

TEST(Color, GoesToHsvAndBack) {
    // Hue is a share of the full circle, and 0 where there is none, as in grey and black. For the
    // last row it is 0.25 / 0.5 / 6 = 1/12.
    const struct {
        Color color;
        float h, s, v;
    } cases[] = {{{1, 0, 0}, 0, 1, 1},
                 {{0, 1, 0}, 1 / 3.f, 1, 1},
                 {{0, 0, 1}, 2 / 3.f, 1, 1},
                 {{1, 0, 1}, 5 / 6.f, 1, 1},
                 {{0.5f, 0.5f, 0.5f}, 0, 0, 0.5f},
                 {{0, 0, 0}, 0, 0, 0},
                 {{0.5f, 0.25f, 0}, 1 / 12.f, 1, 0.5f}};
    for (const auto& [color, hue, saturation, value] : cases) {
        float h, s, v;
        color.ToHsv(h, s, v);
        EXPECT_NEAR(h, hue, 1e-6f);
        EXPECT_NEAR(s, saturation, 1e-6f);
        EXPECT_NEAR(v, value, 1e-6f);
        const Color back = Color::FromHsv(h, s, v);
        EXPECT_NEAR(back.R, color.R, 1e-6f);
        EXPECT_NEAR(back.G, color.G, 1e-6f);
        EXPECT_NEAR(back.B, color.B, 1e-6f);
    }
}

TEST(Scalar, BecomesAnIntegerWithoutOverflow) {
    // Halves go to the even neighbour, 2.5 to 2 and 3.5 to 4. NaN becomes 0 and what does not fit
    // becomes the nearest limit, where a plain cast would be undefined.
    const struct {
        float value;
        int32_t truncated, nearest;
        uint32_t counted;
    } cases[] = {{2.5f, 2, 2, 2},
                 {3.5f, 3, 4, 3},
                 {-2.7f, -2, -3, 0},
                 {NAN, 0, 0, 0},
                 {3e9f, INT32_MAX, INT32_MAX, 3000000000u},
                 {INFINITY, INT32_MAX, INT32_MAX, UINT32_MAX},
                 {-INFINITY, INT32_MIN, INT32_MIN, 0}};
    for (const auto& [value, truncated, nearest, counted] : cases) {
        EXPECT_EQ(ToInt(value), truncated) << value;
        EXPECT_EQ(RoundToInt(value), nearest) << value;
        EXPECT_EQ(ToUnsigned(value), counted) << value;
    }
}

}  // namespace
}  // namespace Engine
