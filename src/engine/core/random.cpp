#include "engine/core/random.h"

#include <cmath>
#include <random>

namespace Engine {

namespace {
Random Seeded() {
    Random random;
    random.SetSeed(static_cast<int32_t>(std::random_device()()));
    return random;
}
}  // namespace

Random& Random::Game() {
    static Random random = Seeded();
    return random;
}

Random& Random::Effects() {
    static Random random = Seeded();
    return random;
}

uint32_t Random::Next() {
    // A counter whose steps of the golden ratio are scrambled: all its state is the seed that can be read and set.
    uint32_t x = state_ += 0x9e3779b9u;
    x = (x ^ (x >> 16)) * 0x21f0aaadu;
    x = (x ^ (x >> 15)) * 0x735a2d97u;
    return x ^ (x >> 15);
}

float Random::Range(float from, float to) {
    // 24 bits fill a float exactly, so 0 and 1 both come up.
    return std::lerp(from, to, static_cast<float>(Next() >> 8) / 0xffffff);
}

int32_t Random::Range(int32_t from, int32_t end) {
    if (from == end) return from;
    if (from > end) return Range(end, from);
    const uint32_t count = static_cast<uint32_t>(end) - static_cast<uint32_t>(from);
    return static_cast<int32_t>(static_cast<uint32_t>(from) + static_cast<uint32_t>(uint64_t{Next()} * count >> 32));
}

Vector3 Random::InUnitSphere() {
    for (;;) {
        const Vector3 point{Range(-1.f, 1.f), Range(-1.f, 1.f), Range(-1.f, 1.f)};
        if (point.SqrMagnitude() <= 1) return point;
    }
}

Quaternion Random::Rotation() {
    // A direction in four dimensions; near the centre it would be too coarse.
    for (;;) {
        const Quaternion q{Range(-1.f, 1.f), Range(-1.f, 1.f), Range(-1.f, 1.f), Range(-1.f, 1.f)};
        if (const float square = Dot(q, q); square <= 1 && square > 0.01f) return q.Normalized();
    }
}

}  // namespace Engine
