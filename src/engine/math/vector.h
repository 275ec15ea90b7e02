#pragma once

#include <cmath>

// Vectors of our own instead of a library's: rounding must agree to the bit between client and server, and half the
// code base includes this file. y is up, +z forward, +x right.
namespace Engine {

struct Vector2 {
    float X = 0, Y = 0;

    constexpr Vector2 operator+(Vector2 b) const { return {X + b.X, Y + b.Y}; }
    constexpr Vector2 operator-(Vector2 b) const { return {X - b.X, Y - b.Y}; }
    constexpr Vector2 operator-() const { return {-X, -Y}; }
    constexpr Vector2 operator*(float f) const { return {X * f, Y * f}; }
    constexpr Vector2 operator/(float f) const { return {X / f, Y / f}; }
    constexpr Vector2& operator+=(Vector2 b) { return *this = *this + b; }
    constexpr Vector2& operator-=(Vector2 b) { return *this = *this - b; }
    constexpr Vector2& operator*=(float f) { return *this = *this * f; }

    constexpr float SqrMagnitude() const { return X * X + Y * Y; }
    float Magnitude() const { return std::sqrt(SqrMagnitude()); }
    /// Zero for a length of 1e-5 or less.
    Vector2 Normalized() const;
};

struct Vector3 {
    float X = 0, Y = 0, Z = 0;

    static const Vector3 Zero, One, Up, Forward, Right;

    constexpr Vector3 operator+(const Vector3& b) const { return {X + b.X, Y + b.Y, Z + b.Z}; }
    constexpr Vector3 operator-(const Vector3& b) const { return {X - b.X, Y - b.Y, Z - b.Z}; }
    constexpr Vector3 operator-() const { return {-X, -Y, -Z}; }
    constexpr Vector3 operator*(float f) const { return {X * f, Y * f, Z * f}; }
    constexpr Vector3 operator/(float f) const { return {X / f, Y / f, Z / f}; }
    constexpr Vector3& operator+=(const Vector3& b) { return *this = *this + b; }
    constexpr Vector3& operator-=(const Vector3& b) { return *this = *this - b; }
    constexpr Vector3& operator*=(float f) { return *this = *this * f; }

    constexpr float SqrMagnitude() const { return X * X + Y * Y + Z * Z; }
    float Magnitude() const { return std::sqrt(SqrMagnitude()); }
    /// Zero for a length of 1e-5 or less.
    Vector3 Normalized() const;
    bool IsFinite() const { return std::isfinite(X) && std::isfinite(Y) && std::isfinite(Z); }
    /// The same point on the ground plane.
    constexpr Vector3 Flat() const { return {X, 0, Z}; }
};

inline constexpr float RadiansToDegrees = 57.29578f, DegreesToRadians = 0.017453293f;

inline constexpr Vector3 Vector3::Zero{0, 0, 0}, Vector3::One{1, 1, 1}, Vector3::Up{0, 1, 0}, Vector3::Forward{0, 0, 1},
    Vector3::Right{1, 0, 0};

constexpr Vector2 operator*(float f, Vector2 v) { return v * f; }
constexpr Vector3 operator*(float f, const Vector3& v) { return v * f; }

/// Vectors are equal when the squared distance is below 1e-10.
constexpr bool operator==(const Vector2& a, const Vector2& b) { return (a - b).SqrMagnitude() < 1e-10f; }
constexpr bool operator==(const Vector3& a, const Vector3& b) { return (a - b).SqrMagnitude() < 1e-10f; }

constexpr float Dot(Vector2 a, Vector2 b) { return a.X * b.X + a.Y * b.Y; }
constexpr float Dot(const Vector3& a, const Vector3& b) { return a.X * b.X + a.Y * b.Y + a.Z * b.Z; }
constexpr Vector3 Cross(const Vector3& a, const Vector3& b) {
    return {a.Y * b.Z - a.Z * b.Y, a.Z * b.X - a.X * b.Z, a.X * b.Y - a.Y * b.X};
}
constexpr Vector3 Scale(const Vector3& a, const Vector3& b) { return {a.X * b.X, a.Y * b.Y, a.Z * b.Z}; }
inline float Distance(const Vector3& a, const Vector3& b) { return (a - b).Magnitude(); }
/// The factor is clamped to 0..1.
Vector3 Lerp(const Vector3& a, const Vector3& b, float factor);
Vector2 Lerp(Vector2 a, Vector2 b, float factor);
/// Degrees, 0 to 180; 90 when one of them is zero.
float Angle(const Vector3& a, const Vector3& b);
/// Degrees about the axis, -180 to 180.
float SignedAngle(const Vector3& from, const Vector3& to, const Vector3& axis);
Vector3 Project(const Vector3& v, const Vector3& onto);
Vector3 ProjectOnPlane(const Vector3& v, const Vector3& normal);
Vector3 MoveTowards(const Vector3& from, const Vector3& to, float maxDistance);

}  // namespace Engine
