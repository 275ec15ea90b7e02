#include "engine/physics/character_controller.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <tuple>
#include <vector>

#include "engine/core/scene_object.h"
#include "engine/physics/contacts.h"
#include "engine/physics/mesh_tree.h"
#include "engine/physics/physics_world.h"

namespace Engine {

namespace {

/// What is left between a capsule and a wall, so that rounding never counts as an overlap.
constexpr float gap = 0.0005f;
/// Steeper ground than this (about 63 degrees) is a wall, whatever the slope limit says: it bounds how far a move
/// climbs.
constexpr float steepest = 0.45f;
/// Even ground is walkable also with a slope limit of 0.
constexpr float slopeTolerance = 0.001f;

/// A convex part of what is around.
struct Obstacle {
    std::variant<Capsule, TurnedBox, Triangle> Part;
    Bounds Around;
    bool IsController;
};

/// What can block a controller, collected once for the region where its way is expected to lead.
class Surroundings {
public:
    explicit Surroundings(const CharacterController& controller) : controller_(controller) { obstacles_.clear(); }

    /// Looks farther when the way leads out of the region.
    const std::vector<Obstacle>& Within(const Bounds& region) {
        if (!known_.Contains(region.Min) || !known_.Contains(region.Max)) Collect(region);
        return obstacles_;
    }

    void Collect(const Bounds& region) {
        static std::vector<const ColliderEntry*> near;
        near.clear();
        PhysicsWorld::VisitRegion(Layers::Table[controller_.Object()->Layer()].Touches, region,
                                  [&](const ColliderEntry& entry) {
                                      if (entry.Owner.IsTrigger() || IsSameBody(entry.Owner, controller_)) return;
                                      near.push_back(&entry);
                                  });
        std::sort(near.begin(), near.end(), [](const auto* a, const auto* b) { return a->Age < b->Age; });
        obstacles_.clear();
        for (const ColliderEntry* entry : near) {
            VisitParts(entry->Shape, region, [&](const auto& part) {
                const Bounds around = BoundsOf(part);
                if (around.Intersects(region)) obstacles_.push_back({part, around, IsController(entry->Owner)});
            });
        }
        known_ = region;
    }

private:
    const CharacterController& controller_;
    Bounds known_{Vector3::One, -Vector3::One};
    static std::vector<Obstacle> obstacles_;  // keeps its memory from move to move
};

std::vector<Obstacle> Surroundings::obstacles_;

/// One stride of a controller: short enough to start and to end on the ground.
class Stride {
public:
    struct Limits {
        float WalkableNormal;  // the height of the normal from which on a slope carries
        float StepOffset;
    };

    Stride(const Capsule& start, const Limits& limits, Surroundings& surroundings)
        : start_(start), limits_(limits), surroundings_(surroundings) {}

    const Vector3& Moved() const { return moved_; }

    /// Up to the first obstacle; false when there is one.
    bool Rise(float height) {
        const Vector3 up{0, height, 0};
        const Touch ceiling = First(up, 0);
        moved_ += up * ceiling.Time;
        return !ceiling.Hits;
    }

    /// Along the ground: over slopes and steps, and along walls.
    void Drive(Vector3 rest) {
        constexpr int maxTurns = 8;
        constexpr float standstill = 1e-6f;
        std::array<Vector3, maxTurns> walls;
        int wallCount = 0;
        for (int turn = 0; turn < maxTurns && rest.Flat().Magnitude() > standstill; ++turn) {
            const Touch touch = First(rest, gap);
            moved_ += rest * touch.Time;
            climbed_ += rest.Y * touch.Time;
            if (!touch.Hits) return;
            rest *= 1 - touch.Time;

            const Vector3& normal = touch.At.Normal;
            if (IsSlope(touch)) {
                rest.Y -= Dot(rest, normal) / normal.Y;  // uphill at the same pace
                continue;
            }
            if (IsStep(touch) && RiseWhole(touch.At.Point.Y - Bottom() + 2 * gap)) continue;

            const Vector3 wall = normal.Flat().Normalized();
            rest = rest.Flat() - wall * Dot(rest, wall);
            for (int i = 0; i < wallCount; ++i) {
                if (Dot(rest, walls[i]) < -1e-4f * rest.Magnitude()) return;  // a corner
            }
            walls[wallCount++] = wall;
        }
    }

    /// Down to the ground. What does not carry, such as a steep slope or an edge under one side, turns the fall aside.
    void Drop(float height) {
        constexpr int maxTurns = 4;
        Vector3 rest{0, -height, 0};
        for (int turn = 0; turn < maxTurns; ++turn) {
            const Touch ground = First(rest, 0);
            moved_ += rest * ground.Time;
            if (!ground.Hits) return;
            const Separation& at = ground.At;
            if (Carries(ground)) {
                if (at.Distance < -nearEnough) Rise(-at.Distance / at.Normal.Y);  // it stood in the ground
                return;
            }
            rest *= 1 - ground.Time;
            rest -= at.Normal * Dot(rest, at.Normal);
            const float length = rest.Magnitude(), longest = start_.Radius;
            if (length > longest) rest *= longest / length;
        }
    }

private:
    struct Touch {
        float Time = 1;
        Separation At;
        bool Hits = false;
        bool HitsController = false;
    };

    Touch First(const Vector3& motion, float distance) {
        const Capsule capsule = start_.MovedBy(moved_);
        const Bounds start = BoundsOf(capsule);
        Bounds swept = start;
        swept.Include(start.Min + motion - Vector3::One * distance);
        swept.Include(start.Max + motion + Vector3::One * distance);
        // When several are met at once, the one most in the way counts, not the oldest: client and
        // server create their units in other orders.
        const auto rank = [&](float time, const Vector3& normal) {
            return std::tuple(time, Dot(normal, motion), normal.X, normal.Z);
        };
        Touch first;
        for (const Obstacle& obstacle : surroundings_.Within(swept)) {
            if (!obstacle.Around.Intersects(swept)) continue;
            const auto entry = std::visit(
                [&](const auto& part) { return Sweep(capsule, motion, part, distance, first.Time); }, obstacle.Part);
            if (!entry) continue;
            if (first.Hits && rank(first.Time, first.At.Normal) <= rank(entry->Time, entry->At.Normal)) continue;
            first = {entry->Time, entry->At, true, obstacle.IsController};
        }
        return first;
    }

    float Bottom() const { return std::min(start_.A.Y, start_.B.Y) - start_.Radius + moved_.Y; }

    bool RiseWhole(float height) {
        const Vector3 before = moved_;
        if (Rise(height)) return true;
        moved_ = before;
        return false;
    }

    bool IsSlope(const Touch& touch) const {
        return !touch.HitsController && touch.At.OnFace && touch.At.Normal.Y >= limits_.WalkableNormal;
    }

    /// An edge or corner, no higher above the ground than a step may be.
    bool IsStep(const Touch& touch) {
        if (touch.HitsController || touch.At.OnFace || touch.At.Normal.Y <= 0) return false;
        if (!ground_) ground_ = GroundAtStart();
        return touch.At.Point.Y <= *ground_ + climbed_ + limits_.StepOffset + gap;
    }

    bool Carries(const Touch& touch) const {
        if (touch.HitsController) return false;
        if (touch.At.Normal.Y >= limits_.WalkableNormal) return true;
        return !touch.At.OnFace && touch.At.Point.Y - Bottom() <= limits_.StepOffset + gap;
    }

    /// The height of what the capsule stood on: on a slope or on an edge that is not its bottom, but the lowest point
    /// that carries it. Steps are measured from there.
    float GroundAtStart() {
        const Bounds around = BoundsOf(start_);
        const float bottom = around.Min.Y;
        float lowest = start_.A.Y;
        bool stands = false;
        for (const Obstacle& obstacle : surroundings_.Within(around)) {
            if (!obstacle.Around.Intersects(around)) continue;
            const Separation at = std::visit([&](const auto& part) { return Separate(start_, part); }, obstacle.Part);
            const bool carries = at.Normal.Y >= limits_.WalkableNormal ||
                                 (!at.OnFace && at.Normal.Y > 0 && at.Point.Y - bottom <= limits_.StepOffset);
            if (at.Distance > 4 * gap || !carries) continue;
            lowest = std::min(lowest, at.Point.Y);
            stands = true;
        }
        return stands ? lowest : bottom;
    }

    const Capsule start_;
    const Limits& limits_;
    Surroundings& surroundings_;
    Vector3 moved_;
    float climbed_ = 0;  // up slopes, not steps
    std::optional<float> ground_;
};

}  // namespace

void CharacterController::Move(const Vector3& displacement) {
    if (!IsActive() || !PhysicsWorld::IsFinite(displacement, Object()->Position())) return;
    const Capsule start = std::get<Capsule>(Place());
    const float radians = std::clamp(slopeLimit_, 0.f, 90.f) * 0.017453292f;
    const Stride::Limits limits{std::max(std::cos(radians) - slopeTolerance, steepest), std::max(stepOffset_, 0.f)};

    constexpr float mostStrides = 1000;
    const float longest = std::max(start.Radius, 0.1f);
    const float strides = std::clamp(std::ceil(displacement.Flat().Magnitude() / longest), 1.f, mostStrides);
    const Vector3 stride = displacement / strides;
    const float pace = stride.Flat().Magnitude(), up = std::max(stride.Y, 0.f), down = std::max(-stride.Y, 0.f);

    // On its way it may climb a little, and come down as much farther.
    const float climb = limits.StepOffset + pace;
    const Vector3 lowest{-pace, -down, -pace}, highest{pace, up + climb, pace}, around = Vector3::One * (2 * gap);

    Surroundings surroundings(*this);
    Vector3 motion;
    for (int i = 0; i < strides; ++i) {
        const Capsule capsule = start.MovedBy(motion);
        const Bounds bounds = BoundsOf(capsule);
        surroundings.Collect({bounds.Min + lowest - around, bounds.Max + highest + around});

        Stride next(capsule, limits, surroundings);
        if (up > 0) next.Rise(up);
        const float before = next.Moved().Y;
        next.Drive(stride.Flat());
        next.Drop(down + std::max(next.Moved().Y - before, 0.f));
        motion += next.Moved();
    }
    if (motion.X != 0 || motion.Y != 0 || motion.Z != 0) Object()->SetPosition(Object()->Position() + motion);
}

}  // namespace Engine
