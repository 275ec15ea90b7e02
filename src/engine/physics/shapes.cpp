/*
 * Answers where a ray enters a shape and how far a capsule is from one, and computes the bounds of
 * shapes. The public Enter picks the routine for the kind of shape and then drops hits behind the
 * start or beyond the length, so the helpers may return negative distances. The Separate functions
 * find the nearest points of the capsule's middle line and the other shape, then subtract the
 * radius; where the line meets a box or triangle, they choose a way out instead. Ray directions
 * must have length 1, since distances are measured along them.
 */
#include "engine/physics/shapes.h"

#include <array>
#include <cmath>
#include <limits>

#include "engine/physics/mesh_tree.h"

namespace Engine {

namespace {

/// Below this length a difference of positions is only rounding and has no direction.
constexpr float noDistance = 1e-6f;
/// The cosine of an angle at which a normal still counts as that of the face.
constexpr float sameDirection = 0.9999f;
/// A start no deeper than this is not inside.
constexpr float onSurface = -1e-5f;

Vector3 Min(const Vector3& a, const Vector3& b) { return {std::min(a.X, b.X), std::min(a.Y, b.Y), std::min(a.Z, b.Z)}; }
Vector3 Max(const Vector3& a, const Vector3& b) { return {std::max(a.X, b.X), std::max(a.Y, b.Y), std::max(a.Z, b.Z)}; }
Vector3 Abs(const Vector3& v) { return {std::abs(v.X), std::abs(v.Y), std::abs(v.Z)}; }
// Limits each coordinate to the range from -half to half, which gives the point of a box around
// the origin nearest to v.
Vector3 Clamp(const Vector3& v, const Vector3& half) { return Min(Max(v, -half), half); }

using Coordinates = std::array<float, 3>;
Coordinates List(const Vector3& v) { return {v.X, v.Y, v.Z}; }

// ---- Rays ----

std::optional<RayEntry> EnterSphere(const Ray& ray, const Vector3& center, float radius) {
    // From the point of the ray nearest to the centre, so that far starts lose no digits.
    const Vector3 toCenter = center - ray.Origin;
    const float middle = Dot(toCenter, ray.Direction);
    // The square of half the chord that the ray cuts from the sphere; below zero the ray passes
    // by.
    const float half = radius * radius - (toCenter - ray.Direction * middle).SqrMagnitude();
    if (middle < 0 || half < 0) return {};
    // A centre 5 ahead on the ray and a radius of 1 give 5 - 1 = 4. With the centre only 0.5 ahead
    // the start is inside and the result is -0.5, which the public Enter drops.
    const float distance = middle - std::sqrt(half);
    return RayEntry{distance, (ray.At(distance) - center).Normalized()};
}

// Treats the side as an endless cylinder by removing the part along the axis from both start and
// direction, then cuts it to the capsule's length. The line must not have zero length, which the
// caller checks first.
std::optional<RayEntry> EnterSide(const Ray& ray, const Capsule& capsule) {
    const Vector3 line = capsule.B - capsule.A;
    const float length = line.Magnitude();
    const Vector3 axis = line / length;
    const Vector3 across = ray.Direction - axis * Dot(axis, ray.Direction);
    const float speed = across.SqrMagnitude();
    // Nearly parallel to the axis, the ray can only come in through an end, and the divisions
    // below would blow up.
    if (speed < noDistance) return {};
    const Vector3 start = ray.Origin - capsule.A;
    const Vector3 offset = start - axis * Dot(axis, start);
    const float middle = -Dot(offset, across) / speed;
    // The direction across the axis is shorter than 1, so dividing by its squared length turns the
    // result back into distances along the ray.
    const float half = (capsule.Radius * capsule.Radius - (offset + across * middle).SqrMagnitude()) / speed;
    if (middle < 0 || half < 0) return {};
    const float distance = middle - std::sqrt(half);
    const float along = Dot(axis, start + ray.Direction * distance);
    // Beyond the ends the surface belongs to the spheres, which are tested separately.
    if (along < 0 || along > length) return {};
    return RayEntry{distance, (offset + across * distance).Normalized()};
}

std::optional<RayEntry> Enter(const Ray& ray, const Capsule& capsule) {
    auto first = EnterSphere(ray, capsule.A, capsule.Radius);
    // The limit applies to the squared length, so a line shorter than about 0.001 counts as a
    // sphere.
    if ((capsule.B - capsule.A).SqrMagnitude() < noDistance) return first;
    // Started in one part of it, a ray would find the next part ahead.
    if (Separate({ray.Origin, ray.Origin, 0}, capsule).Distance < onSurface) return {};
    for (const auto& other : {EnterSphere(ray, capsule.B, capsule.Radius), EnterSide(ray, capsule)}) {
        if (other && (!first || other->Distance < first->Distance)) first = other;
    }
    return first;
}

// Works in the box's own directions, where the box is the overlap of three slabs. The ray is
// inside from the last slab it enters until the first one it leaves.
std::optional<RayEntry> Enter(const Ray& ray, const TurnedBox& box) {
    const Coordinates from = List(box.TurnedBack(ray.Origin - box.Center));
    const Coordinates motion = List(box.TurnedBack(ray.Direction)), half = List(box.Half);
    float in = -std::numeric_limits<float>::infinity(), out = -in;
    int side = 0;
    for (int i = 0; i < 3; ++i) {
        if (std::abs(motion[i]) < 1e-9f) {
            // The ray runs along this slab: it either starts between the two planes or never gets
            // there.
            if (std::abs(from[i]) > half[i]) return {};
            continue;
        }
        // The distance to the middle of the slab, and from there to either plane. Starting at 5
        // with motion -1 and half 1, these are 5 and 1, so the ray enters at 4 and leaves at 6.
        const float middle = -from[i] / motion[i], reach = half[i] / std::abs(motion[i]);
        if (middle - reach > in) {
            in = middle - reach;
            side = i;
        }
        out = std::min(out, middle + reach);
    }
    if (in > out) return {};
    // The normal points against the motion: a ray going up an axis comes in through its low side.
    return RayEntry{in, motion[side] > 0 ? -box.Axes[side] : box.Axes[side]};
}

// ---- Distances ----

Separation Apart(const Vector3& fromShape, const Vector3& point, float radius) {
    // The vector runs between the two middles, so both radii come off its length: 0.8 apart with
    // radii adding up to 1 gives -0.2, an overlap.
    const float distance = fromShape.Magnitude();
    return {distance - radius, distance > noDistance ? fromShape / distance : Vector3{}, point};
}

/// The fractions of two lines at which they are nearest to each other.
std::pair<float, float> NearestFractions(const Vector3& a, const Vector3& wayA, const Vector3& b, const Vector3& wayB) {
    const auto clamped = [](float dividend, float divisor) {
        // A divisor of zero means parallel lines or a line that is a single point; the start is
        // then as good as any other fraction.
        return divisor > 0 ? std::clamp(dividend / divisor, 0.f, 1.f) : 0.f;
    };
    const Vector3 offset = a - b;
    const float lengthA = wayA.SqrMagnitude(), lengthB = wayB.SqrMagnitude();
    const float alongA = Dot(wayA, offset), alongB = Dot(wayB, offset), both = Dot(wayA, wayB);
    // Solves for endless lines first. Limiting this fraction to 0 to 1 can shift the best place on
    // the other line, so that one follows from it, and the first is then worked out once more.
    const float fractionA = clamped(both * alongB - alongA * lengthB, lengthA * lengthB - both * both);
    const float fractionB = clamped(both * fractionA + alongB, lengthB);
    return {clamped(both * fractionB - alongA, lengthA), fractionB};
}

/// The fraction of a line at which it is nearest to a box around the origin.
float NearestToBox(const Vector3& start, const Vector3& motion, const Vector3& half) {
    // How fast the line moves away from the box: grows along the line, and linearly between the planes of the sides.
    const auto leaving = [&](float fraction) {
        const Vector3 point = start + motion * fraction;
        return Dot(point - Clamp(point, half), motion);
    };
    float before = 0, after = 1, leavingBefore = leaving(0), leavingAfter = leaving(1);
    // If the line is not approaching at its start, it never will later, so the start is nearest;
    // the next test is the same for the end.
    if (leavingBefore >= 0) return 0;
    if (leavingAfter <= 0) return 1;
    const Coordinates starts = List(start), ways = List(motion), halves = List(half);
    for (int i = 0; i < 3; ++i) {
        if (ways[i] == 0) continue;
        for (const float side : {-halves[i], halves[i]}) {
            const float fraction = (side - starts[i]) / ways[i];
            // Only planes between the two known fractions can narrow the range, which keeps
            // approaching at its lower end and leaving at its upper one.
            if (fraction <= before || fraction >= after) continue;
            const float speed = leaving(fraction);
            if (speed == 0) return fraction;
            (speed < 0 ? before : after) = fraction;
            (speed < 0 ? leavingBefore : leavingAfter) = speed;
        }
    }
    // No plane is left in between, so the speed is linear and its zero can be read off: from -1 at
    // 0.25 to 1 at 0.75 gives 0.5. The signs differ, so the divisor is not zero.
    return before + (after - before) * leavingBefore / (leavingBefore - leavingAfter);
}

/// The point of a triangle that is nearest to the origin.
Vector3 NearestToOrigin(const Triangle& t) {
    const Vector3 ab = t.B - t.A, ac = t.C - t.A;
    // Each value tells how far the origin lies from a corner along an edge, scaled by the length
    // of that edge. The tests below use them to try corners and edges before the inside.
    const float abA = -Dot(ab, t.A), acA = -Dot(ac, t.A);
    if (abA <= 0 && acA <= 0) return t.A;
    const float abB = -Dot(ab, t.B), acB = -Dot(ac, t.B);
    if (abB >= 0 && acB <= abB) return t.B;
    const float outsideC = abA * acB - abB * acA;
    // Beyond edge AB and between its ends. With abA 4 and abB -12 the nearest point is 4 / 16, a
    // quarter of the way to B.
    if (outsideC <= 0 && abA >= 0 && abB <= 0) return t.A + ab * (abA / (abA - abB));
    const float abC = -Dot(ab, t.C), acC = -Dot(ac, t.C);
    if (acC >= 0 && abC <= acC) return t.C;
    const float outsideB = abC * acA - abA * acC;
    if (outsideB <= 0 && acA >= 0 && acC <= 0) return t.A + ac * (acA / (acA - acC));
    const float outsideA = abB * acC - abC * acB;
    const float towardsC = acB - abB, towardsB = abC - acC;
    if (outsideA <= 0 && towardsC >= 0 && towardsB >= 0) {
        return t.B + (t.C - t.B) * (towardsC / (towardsC + towardsB));
    }
    const float sum = outsideA + outsideB + outsideC;
    // Over the inside, the three values are the weights of the corners. If they do not add up to
    // more than zero, corner A is returned instead of dividing.
    return sum > 0 ? t.A + ab * (outsideB / sum) + ac * (outsideC / sum) : t.A;
}

}  // namespace

// ---- Placed meshes ----

Vector3 PlacedMesh::VectorToLocal(const Vector3& motion) const {
    // Undoes VectorToWorld in reverse order, rotation before scale. No part of the scale may be
    // zero.
    const Vector3 turned = Rotation.Inverse() * motion;
    return {turned.X / Scale.X, turned.Y / Scale.Y, turned.Z / Scale.Z};
}

Bounds PlacedMesh::ToLocal(const Bounds& region) const {
    // The turned region is boxed in again along the mesh's axes, so the result contains the whole
    // region but may be larger. Its centre is zero, so the upper corner is also the half size.
    const TurnedBox turned({}, Rotation.Inverse(), region.Size() * 0.5f);
    const Vector3 center = ToLocal(region.Center()), half = BoundsOf(turned).Max;
    // A mirrored mesh has a negative scale, which would swap the lower and upper corner.
    const Vector3 scaled{half.X / std::abs(Scale.X), half.Y / std::abs(Scale.Y), half.Z / std::abs(Scale.Z)};
    return {center - scaled, center + scaled};
}

// ---- Bounds ----

Bounds BoundsOf(const Capsule& capsule) {
    const Vector3 radius = Vector3::One * capsule.Radius;
    return {Min(capsule.A, capsule.B) - radius, Max(capsule.A, capsule.B) + radius};
}

Bounds BoundsOf(const TurnedBox& box) {
    // Adds up how far each half axis reaches along the world axes. A cube of half size 1 turned by
    // 45 degrees about y reaches 0.707 + 0.707 = 1.414 along x.
    const Vector3 half = Abs(box.Axes[0]) * box.Half.X + Abs(box.Axes[1]) * box.Half.Y + Abs(box.Axes[2]) * box.Half.Z;
    return {box.Center - half, box.Center + half};
}

Bounds BoundsOf(const Triangle& t) { return {Min(t.A, Min(t.B, t.C)), Max(t.A, Max(t.B, t.C))}; }

Bounds BoundsOf(const PlacedMesh& mesh) {
    const Bounds& local = mesh.Tree->Around();
    return BoundsOf(
        TurnedBox(mesh.ToWorld(local.Center()), mesh.Rotation, Abs(Scale(mesh.Scale, local.Size() * 0.5f))));
}

Bounds BoundsOf(const WorldShape& shape) {
    // Each kind of shape needs a BoundsOf of its own; without one it would convert back to a
    // WorldShape and call this function again without end.
    return std::visit([](const auto& form) { return BoundsOf(form); }, shape);
}

// ---- Questions ----

std::optional<RayEntry> Enter(const Ray& ray, float length, const WorldShape& shape) {
    std::optional<RayEntry> entry;
    if (const auto* mesh = std::get_if<PlacedMesh>(&shape)) {
        entry = mesh->Tree->Enter(ray, length, *mesh);
    } else if (const auto* box = std::get_if<TurnedBox>(&shape)) {
        entry = Enter(ray, *box);
    } else {
        entry = Enter(ray, std::get<Capsule>(shape));
    }
    if (!entry || entry->Distance < onSurface || entry->Distance > length) return {};
    // A start that rounding put slightly below the surface counts as touching, at distance 0.
    entry->Distance = std::max(entry->Distance, 0.f);
    return entry;
}

Separation Separate(const Capsule& capsule, const Capsule& other) {
    const Vector3 motion = capsule.B - capsule.A, otherWay = other.B - other.A;
    const auto [fraction, otherFraction] = NearestFractions(capsule.A, motion, other.A, otherWay);
    const Vector3 middle = other.A + otherWay * otherFraction;
    Separation apart = Apart(capsule.A + motion * fraction - middle, middle, capsule.Radius + other.Radius);
    // Moves the point from the middle line of the other capsule out to its surface.
    apart.Point += apart.Normal * other.Radius;
    return apart;
}

Separation Separate(const Capsule& capsule, const TurnedBox& box) {
    const Vector3 a = box.TurnedBack(capsule.A - box.Center), b = box.TurnedBack(capsule.B - box.Center);
    const Vector3 point = a + (b - a) * NearestToBox(a, b - a, box.Half);
    const Vector3 nearest = Clamp(point, box.Half);
    const Vector3 outwards = point - nearest;
    const float distance = outwards.Magnitude();
    if (distance > noDistance) {
        // The normal is still in the box's directions here. One part near 1 means it stands on a
        // face; at an edge or corner it is shared among several.
        const Vector3 normal = outwards / distance, sides = Abs(normal);
        return {distance - capsule.Radius, box.Turned(normal), box.Center + box.Turned(nearest),
                std::max({sides.X, sides.Y, sides.Z}) > sameDirection};
    }
    // The line itself is inside: the shortest way out through a side.
    const Coordinates lows = List(Min(a, b)), highs = List(Max(a, b)), halves = List(box.Half);
    Separation out{std::numeric_limits<float>::lowest(), {}, box.Center + box.Turned(nearest)};
    for (int i = 0; i < 3; ++i) {
        // How far the line is from clearing the top or bottom side, both negative. From 0.2 to 0.4
        // in a half size of 1 these are -0.8 and -1.4, so up is the shorter way; the largest value
        // over all axes wins.
        const float up = lows[i] - halves[i], down = -highs[i] - halves[i];
        if (std::max(up, down) <= out.Distance) continue;
        out.Distance = std::max(up, down);
        out.Normal = up > down ? box.Axes[i] : -box.Axes[i];
    }
    out.Distance -= capsule.Radius;
    return out;
}

Separation Separate(const Capsule& capsule, const Triangle& triangle) {
    // Relative to the capsule, where small differences keep their digits.
    const Triangle t{triangle.A - capsule.A, triangle.B - capsule.A, triangle.C - capsule.A};
    const Vector3 face = Cross(t.B - t.A, t.C - t.A).Normalized();
    const Vector3 motion = capsule.B - capsule.A;
    // Heights of the two ends of the line over the plane of the triangle; the sign tells the side.
    const float startHeight = -Dot(face, t.A), endHeight = Dot(face, motion) + startHeight;

    // Begins with the capsule's start, which is the origin here. For a sphere that is the whole
    // answer.
    Vector3 nearest = NearestToOrigin(t), onLine;
    if (motion.SqrMagnitude() > noDistance) {
        const auto consider = [&](const Vector3& point, const Vector3& linePoint) {
            if ((point - linePoint).SqrMagnitude() >= (nearest - onLine).SqrMagnitude()) return;
            nearest = point;
            onLine = linePoint;
        };
        // Shifts the triangle so that the other end becomes the origin, and shifts the result
        // back.
        consider(NearestToOrigin({t.A - motion, t.B - motion, t.C - motion}) + motion, motion);
        for (const auto& [from, to] : {std::pair(t.A, t.B), std::pair(t.B, t.C), std::pair(t.C, t.A)}) {
            const auto [fraction, edgeFraction] = NearestFractions({}, motion, from, to - from);
            consider(from + (to - from) * edgeFraction, motion * fraction);
        }
        if (startHeight * endHeight < 0) {
            // The ends lie on different sides, so the line crosses the plane: heights 3 and -1 put
            // the crossing at 3 / 4 of the way. If that point is within the triangle, the distance
            // becomes zero.
            const Vector3 crossing = motion * (startHeight / (startHeight - endHeight));
            consider(NearestToOrigin({t.A - crossing, t.B - crossing, t.C - crossing}) + crossing, crossing);
        }
    }

    const Vector3 outwards = onLine - nearest;
    const float distance = outwards.Magnitude();
    if (distance > noDistance) {
        const Vector3 normal = outwards / distance;
        return {distance - capsule.Radius, normal, capsule.A + nearest, std::abs(Dot(normal, face)) > sameDirection};
    }
    // The line touches the triangle or goes through it: out on the side where more of it is.
    const float side = startHeight + endHeight < 0 ? -1.f : 1.f;
    // With heights 3 and -1 the capsule leaves on the upper side and must rise by 1 plus its
    // radius, to lift its lowest end out.
    return {std::min({side * startHeight, side * endHeight, 0.f}) - capsule.Radius, face * side, capsule.A + nearest};
}

}  // namespace Engine
