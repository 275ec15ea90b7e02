/*
 * Tests two rectangles for overlap by strict comparison: touching edges don't count.
 */
#pragma once

#include "engine/math/geometry.h"

namespace Engine {

constexpr bool Overlap(const Rect& a, const Rect& b) {
    return a.X < b.X + b.Width && b.X < a.X + a.Width && a.Y < b.Y + b.Height && b.Y < a.Y + a.Height;
}

}  // namespace Engine
