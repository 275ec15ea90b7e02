/*
 * Supplies the basic calculations as plain functions that operator tables can point to.
 */
#pragma once

#include <cmath>
#include <cstdint>
#include <limits>
#include <stdexcept>

#include "engine/core/random.h"

// How scripts calculate, in operators and in tasks. Whole numbers wrap around.
namespace Vornholt::Game::Core {

inline float AddFloat(float l, float r) { return l + r; }
inline float SubstractFloat(float l, float r) { return l - r; }
inline float MultiplyFloat(float l, float r) { return l * r; }
// A zero divisor does not throw here, unlike in the whole-number version: 1 / 0 gives infinity.
inline float DivideFloat(float l, float r) { return l / r; }
inline float PowerFloat(float l, float r) { return std::pow(l, r); }
inline float RandomFloat(float l, float r) { return Engine::Random::Game().Range(l, r); }

// The sum is taken unsigned because signed overflow is undefined: 2147483647 + 1 gives
// -2147483648.
constexpr int32_t AddInt(int32_t l, int32_t r) { return static_cast<int32_t>(uint32_t(l) + uint32_t(r)); }
constexpr int32_t SubstractInt(int32_t l, int32_t r) { return static_cast<int32_t>(uint32_t(l) - uint32_t(r)); }
constexpr int32_t MultiplyInt(int32_t l, int32_t r) { return static_cast<int32_t>(uint32_t(l) * uint32_t(r)); }
constexpr int32_t DivideInt(int32_t l, int32_t r) {
    if (r == 0) throw std::domain_error("division by zero");
    // -2147483648 / -1 would be 2147483648, one more than the type can hold.
    if (r == -1 && l == std::numeric_limits<int32_t>::min()) throw std::overflow_error("the quotient is too large");
    // Rounds toward zero: -7 / 2 is -3.
    return l / r;
}

}  // namespace Vornholt::Game::Core
