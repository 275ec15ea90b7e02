#include "engine/math/vector.h"

#include <algorithm>

#include "engine/math/scalar.h"

namespace Engine {

namespace {
constexpr float shortest = 1e-5f;
}  // namespace

Vector2 Vector2::Normalized() const {
    const float length = Magnitude();
    return length > shortest ? *this / length : Vector2{};
}

Vector3 Vector3::Normalized() const {
    const float length = Magnitude();
    return length > shortest ? *this / length : Vector3{};
}

Vector3 Lerp(const Vector3& a, const Vector3& b, float factor) { return a + (b - a) * std::clamp(factor, 0.f, 1.f); }

Vector2 Lerp(Vector2 a, Vector2 b, float factor) { return a + (b - a) * std::clamp(factor, 0.f, 1.f); }

float Angle(const Vector3& a, const Vector3& b) {
    const float cosine = Dot(a.Normalized(), b.Normalized());
    return ArcCosine(std::clamp(cosine, -1.f, 1.f)) * RadiansToDegrees;
}

float SignedAngle(const Vector3& from, const Vector3& to, const Vector3& axis) {
    const float angle = Angle(from, to);
    return Dot(axis, Cross(from, to)) < 0 ? -angle : angle;
}

Vector3 Project(const Vector3& v, const Vector3& onto) {
    const float square = onto.SqrMagnitude();
    return square < shortest * shortest ? Vector3{} : onto * (Dot(v, onto) / square);
}

Vector3 ProjectOnPlane(const Vector3& v, const Vector3& normal) { return v - Project(v, normal); }

Vector3 MoveTowards(const Vector3& from, const Vector3& to, float maxDistance) {
    const Vector3 way = to - from;
    const float length = way.Magnitude();
    return length <= maxDistance || length == 0 ? to : from + way * (maxDistance / length);
}

}  // namespace Engine
