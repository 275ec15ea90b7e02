#pragma once

#include "engine/math/vector.h"

namespace Engine {

/// A rotation. In a * b, b applies first; +90 degrees about y turn +z to +x.
struct Quaternion {
    float X = 0, Y = 0, Z = 0, W = 1;

    static const Quaternion Identity;

    /// Degrees, applied in the order z, x, y.
    static Quaternion Euler(float x, float y, float z);
    static Quaternion Euler(const Vector3& degrees) { return Euler(degrees.X, degrees.Y, degrees.Z); }
    static Quaternion AngleAxis(float degrees, const Vector3& axis);
    /// Identity for a zero direction; defined for directions parallel to up.
    static Quaternion LookRotation(const Vector3& forward, const Vector3& up = Vector3::Up);
    /// The shortest arc from one direction to another.
    static Quaternion FromTo(const Vector3& from, const Vector3& to);

    constexpr Quaternion operator*(const Quaternion& b) const {
        return {W * b.X + X * b.W + Y * b.Z - Z * b.Y, W * b.Y + Y * b.W + Z * b.X - X * b.Z,
                W * b.Z + Z * b.W + X * b.Y - Y * b.X, W * b.W - X * b.X - Y * b.Y - Z * b.Z};
    }
    constexpr Vector3 operator*(const Vector3& v) const {
        const Vector3 axis{X, Y, Z};
        const Vector3 t = Cross(axis, v) * 2.f;
        return v + t * W + Cross(axis, t);
    }

    /// Degrees, each 0 <= a < 360.
    Vector3 EulerAngles() const;
    constexpr Quaternion Inverse() const { return {-X, -Y, -Z, W}; }
    Quaternion Normalized() const;
    /// 2 * acos(min(|w|, 1)) in degrees.
    float Angle() const;
    bool IsFinite() const { return std::isfinite(X) && std::isfinite(Y) && std::isfinite(Z) && std::isfinite(W); }
};

inline constexpr Quaternion Quaternion::Identity{0, 0, 0, 1};

constexpr float Dot(const Quaternion& a, const Quaternion& b) { return a.X * b.X + a.Y * b.Y + a.Z * b.Z + a.W * b.W; }
/// Rotations are equal when their dot product exceeds 0.999999.
constexpr bool operator==(const Quaternion& a, const Quaternion& b) { return Dot(a, b) > 0.999999f; }
/// Degrees between two rotations.
float Angle(const Quaternion& a, const Quaternion& b);
/// Interpolate along the shorter arc. The factor is clamped to 0..1.
Quaternion Nlerp(const Quaternion& a, const Quaternion& b, float factor);
Quaternion Slerp(const Quaternion& a, const Quaternion& b, float factor);
Quaternion RotateTowards(const Quaternion& from, const Quaternion& to, float maxDegrees);

}  // namespace Engine
