#pragma once

#include <optional>

#include "engine/math/vector.h"

namespace Engine {

/// Pixels or shares of a picture; y up from the lower left corner.
struct Rect {
    float X = 0, Y = 0, Width = 0, Height = 0;

    constexpr bool operator==(const Rect&) const = default;
    constexpr bool Contains(Vector2 p) const { return X <= p.X && p.X < X + Width && Y <= p.Y && p.Y < Y + Height; }
};

/// A box along the world's axes.
struct Bounds {
    Vector3 Min, Max;

    static constexpr Bounds Around(const Vector3& center, const Vector3& size) {
        return {center - size * 0.5f, center + size * 0.5f};
    }

    constexpr Vector3 Center() const { return (Min + Max) * 0.5f; }
    constexpr Vector3 Size() const { return Max - Min; }
    constexpr bool Contains(const Vector3& p) const {
        return Min.X <= p.X && p.X <= Max.X && Min.Y <= p.Y && p.Y <= Max.Y && Min.Z <= p.Z && p.Z <= Max.Z;
    }
    constexpr bool Intersects(const Bounds& b) const {
        return Min.X <= b.Max.X && b.Min.X <= Max.X && Min.Y <= b.Max.Y && b.Min.Y <= Max.Y && Min.Z <= b.Max.Z &&
               b.Min.Z <= Max.Z;
    }
    /// Grows until the point lies inside.
    constexpr void Include(const Vector3& p) {
        Min = {p.X < Min.X ? p.X : Min.X, p.Y < Min.Y ? p.Y : Min.Y, p.Z < Min.Z ? p.Z : Min.Z};
        Max = {p.X > Max.X ? p.X : Max.X, p.Y > Max.Y ? p.Y : Max.Y, p.Z > Max.Z ? p.Z : Max.Z};
    }
};

/// The points p with Dot(Normal, p) + Distance = 0; positive on the side that the normal points to.
struct Plane {
    Vector3 Normal{0, 1, 0};
    float Distance = 0;

    constexpr Plane() = default;
    constexpr Plane(const Vector3& normal, float distance) : Normal(normal), Distance(distance) {}
    constexpr Plane(const Vector3& normal, const Vector3& point) : Normal(normal), Distance(-Dot(normal, point)) {}

    constexpr float DistanceTo(const Vector3& point) const { return Dot(Normal, point) + Distance; }
};

struct Ray {
    Vector3 Origin, Direction{0, 0, 1};  // of length 1

    constexpr Vector3 At(float distance) const { return Origin + Direction * distance; }
    /// How far ahead the ray meets the plane; none when it runs along it or away from it.
    constexpr std::optional<float> Hit(const Plane& plane) const {
        const float approach = Dot(plane.Normal, Direction), distance = plane.DistanceTo(Origin);
        if (approach == 0 || distance / approach > 0) return {};
        return -distance / approach;
    }
};

}  // namespace Engine
