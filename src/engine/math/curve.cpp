#include "engine/math/curve.h"

#include <algorithm>

#include "engine/math/scalar.h"

namespace Engine {

namespace {
/// The first key behind a time; not-a-number lies behind all.
template <class Key>
auto After(const std::vector<Key>& keys, float time) {
    return std::upper_bound(keys.begin(), keys.end(), time, [](float t, const Key& key) { return t < key.Time; });
}

template <class Key>
auto Linear(const std::vector<Key>& keys, float time) {
    const auto next = After(keys, time);
    if (next == keys.begin()) return next->Value;
    const auto last = next - 1;
    if (next == keys.end()) return last->Value;
    return Lerp(last->Value, next->Value, (time - last->Time) / (next->Time - last->Time));
}
}  // namespace

float Curve::Evaluate(float time) const {
    if (Keys.empty()) return 0;
    const auto next = After(Keys, time);
    if (next == Keys.begin()) return next->Value;
    const auto last = next - 1;
    if (next == Keys.end()) return last->Value;

    const float length = next->Time - last->Time;
    const float t = (time - last->Time) / length, t2 = t * t, t3 = t2 * t;
    return (2 * t3 - 3 * t2 + 1) * last->Value + (t3 - 2 * t2 + t) * length * last->OutTangent +
           (3 * t2 - 2 * t3) * next->Value + (t3 - t2) * length * next->InTangent;
}

Color Gradient::Evaluate(float time) const {
    Color color = Colors.empty() ? Color{} : Linear(Colors, time);
    if (!Alphas.empty()) color.A = Linear(Alphas, time);
    return color;
}

}  // namespace Engine
