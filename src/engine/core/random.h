#pragma once

#include <cstdint>

#include "engine/math/quaternion.h"

namespace Engine {

/// A source of random numbers that a single integer puts back to where it was.
class Random {
public:
    /// For everything that decides something; a recorded match is replayed from its seed.
    static Random& Game();
    /// For what is only seen or heard, so that drawing a picture changes no match.
    static Random& Effects();

    /// What follows depends on this number alone.
    int32_t Seed() const { return static_cast<int32_t>(state_); }
    void SetSeed(int32_t seed) { state_ = static_cast<uint32_t>(seed); }

    /// Both ends are possible.
    float Range(float from, float to);
    /// `end` itself never comes, unless the two are equal.
    int32_t Range(int32_t from, int32_t end);
    Vector3 InUnitSphere();
    Quaternion Rotation();

private:
    uint32_t Next();

    uint32_t state_ = 0;
};

}  // namespace Engine
