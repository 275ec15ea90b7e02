#include "engine/math/quaternion.h"

#include <algorithm>

#include "engine/math/scalar.h"

namespace Engine {

namespace {
constexpr float shortestQuaternion = 1e-5f;

constexpr Quaternion operator*(const Quaternion& q, float f) { return {q.X * f, q.Y * f, q.Z * f, q.W * f}; }
constexpr Quaternion operator+(const Quaternion& a, const Quaternion& b) {
    return {a.X + b.X, a.Y + b.Y, a.Z + b.Z, a.W + b.W};
}

float PositiveDegrees(float radians) {
    const float degrees = radians * RadiansToDegrees;
    // A tiny negative angle rounds up to 360 itself, which is 0 again.
    const float positive = degrees < 0 ? degrees + 360.f : degrees;
    return positive < 360.f ? positive : 0.f;
}

/// The rotation that turns the axes to these three, which are perpendicular and of length 1.
Quaternion FromAxes(const Vector3& x, const Vector3& y, const Vector3& z) {
    // Divides by the largest component, whichever that is.
    if (const float trace = x.X + y.Y + z.Z; trace > 0) {
        const float s = std::sqrt(trace + 1.f) * 2.f;
        return {(y.Z - z.Y) / s, (z.X - x.Z) / s, (x.Y - y.X) / s, s / 4.f};
    }
    if (x.X > y.Y && x.X > z.Z) {
        const float s = std::sqrt(1.f + x.X - y.Y - z.Z) * 2.f;
        return {s / 4.f, (y.X + x.Y) / s, (z.X + x.Z) / s, (y.Z - z.Y) / s};
    }
    if (y.Y > z.Z) {
        const float s = std::sqrt(1.f + y.Y - x.X - z.Z) * 2.f;
        return {(y.X + x.Y) / s, s / 4.f, (z.Y + y.Z) / s, (z.X - x.Z) / s};
    }
    const float s = std::sqrt(1.f + z.Z - x.X - y.Y) * 2.f;
    return {(z.X + x.Z) / s, (z.Y + y.Z) / s, s / 4.f, (x.Y - y.X) / s};
}
}  // namespace

Quaternion Quaternion::Euler(float x, float y, float z) {
    return AngleAxis(y, Vector3::Up) * AngleAxis(x, Vector3::Right) * AngleAxis(z, Vector3::Forward);
}

Quaternion Quaternion::AngleAxis(float degrees, const Vector3& axis) {
    const Vector3 direction = axis.Normalized();
    if (direction.SqrMagnitude() == 0) return Identity;
    const float half = degrees * DegreesToRadians * 0.5f;
    const Vector3 v = direction * std::sin(half);
    return {v.X, v.Y, v.Z, std::cos(half)};
}

Quaternion Quaternion::LookRotation(const Vector3& forward, const Vector3& up) {
    const Vector3 z = forward.Normalized();
    if (z.SqrMagnitude() == 0) return Identity;
    const Vector3 x = Cross(up.Normalized(), z).Normalized();
    if (x.SqrMagnitude() == 0) return FromTo(Vector3::Forward, z);
    return FromAxes(x, Cross(z, x), z);
}

Quaternion Quaternion::FromTo(const Vector3& from, const Vector3& to) {
    const Vector3 a = from.Normalized(), b = to.Normalized();
    if (a.SqrMagnitude() == 0 || b.SqrMagnitude() == 0) return Identity;
    const float cosine = Dot(a, b);
    if (cosine > -0.999999f) {
        const Vector3 axis = Cross(a, b);
        return Quaternion{axis.X, axis.Y, axis.Z, 1.f + cosine}.Normalized();
    }
    // Opposite directions: half a turn about anything perpendicular.
    const Vector3 axis = Cross(a, std::abs(a.Y) < 0.9f ? Vector3::Up : Vector3::Right).Normalized();
    return {axis.X, axis.Y, axis.Z, 0};
}

Vector3 Quaternion::EulerAngles() const {
    const Vector3 right = *this * Vector3::Right, up = *this * Vector3::Up, forward = *this * Vector3::Forward;
    const float horizontal = std::sqrt(forward.X * forward.X + forward.Z * forward.Z);
    const float x = PositiveDegrees(ArcTangent(-forward.Y, horizontal));
    // Looking straight up or down, only the sum of the other two is known: all of it goes to y.
    if (horizontal < 1e-4f) return {x, PositiveDegrees(ArcTangent(-right.Z, right.X)), 0};
    return {x, PositiveDegrees(ArcTangent(forward.X, forward.Z)), PositiveDegrees(ArcTangent(right.Y, up.Y))};
}

Quaternion Quaternion::Normalized() const {
    const float length = std::sqrt(Dot(*this, *this));
    return length > shortestQuaternion ? *this * (1.f / length) : Identity;
}

float Quaternion::Angle() const { return 2.f * ArcCosine(std::min(std::abs(W), 1.f)) * RadiansToDegrees; }

float Angle(const Quaternion& a, const Quaternion& b) {
    return 2.f * ArcCosine(std::min(std::abs(Dot(a, b)), 1.f)) * RadiansToDegrees;
}

Quaternion Nlerp(const Quaternion& a, const Quaternion& b, float factor) {
    const float t = std::clamp(factor, 0.f, 1.f);
    return (a * (1.f - t) + b * (Dot(a, b) < 0 ? -t : t)).Normalized();
}

Quaternion Slerp(const Quaternion& a, const Quaternion& b, float factor) {
    const float t = std::clamp(factor, 0.f, 1.f);
    const float cosine = std::abs(Dot(a, b));
    // For so small an angle the sines below cancel out, and the chord is as good as the arc.
    if (cosine > 0.9995f) return Nlerp(a, b, t);
    const float angle = ArcCosine(cosine);
    const float toB = std::sin(t * angle) / std::sin(angle);
    return (a * (std::sin((1.f - t) * angle) / std::sin(angle)) + b * (Dot(a, b) < 0 ? -toB : toB)).Normalized();
}

Quaternion RotateTowards(const Quaternion& from, const Quaternion& to, float maxDegrees) {
    const float angle = Angle(from, to);
    return angle <= maxDegrees || angle == 0 ? to : Slerp(from, to, maxDegrees / angle);
}

}  // namespace Engine
