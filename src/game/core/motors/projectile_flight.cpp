/*
 * Computes one step of a projectile: a straight advance towards the target plus the change in a
 * curved offset that depends on progress. The offset is remembered between calls, so the caller
 * must apply each displacement before asking for the next step.
 */
#include "game/core/motors/projectile_flight.h"

#include <algorithm>
#include <cmath>

#include "game/core/objects/i_map_object.h"
#include "game/core/records/effect_specifications.h"

namespace Vornholt::Game::Core {

namespace {

float Progress(float remaining, float total) {
    // Both special cases avoid an undefined division: no path at all counts as complete, an
    // endless one as not begun. Otherwise 30 remaining of 40 gives 0.25.
    if (total == 0) return 1;
    return std::isinf(total) ? 0 : std::clamp(1 - remaining / total, 0.f, 1.f);
}

float OffsetAt(const Curve& curve, float progress) { return curve.Empty() ? 0 : curve.Evaluate(progress); }

Quaternion TurnTowards(const IMapObject& projectile, const Vector3& direction, float maxDegrees) {
    const Quaternion turn = Quaternion::FromTo(projectile.Forward(), direction);
    const float angle = turn.Angle();
    // Limits the turn to this step's share: 30 of 90 degrees gives a third. No angle left counts
    // as a full share, which avoids dividing by zero.
    const float share = angle == 0 ? 1 : std::clamp(maxDegrees / angle, 0.f, 1.f);
    return Nlerp(Quaternion(), turn, share) * projectile.Rotation();
}

}  // namespace

ProjectileFlight::Step ProjectileFlight::Advance(const IMapObject& projectile, const MovementTarget& target,
                                                 float velocity, float turnSpeed, float seconds) {
    const float limit = directionDistance_.value_or(std::numeric_limits<float>::infinity());
    // The offset is taken off as it is stored, although it was applied turned with the heading. Peers do the same.
    const Vector3 straight = projectile.Position() - ballisticOffset_;
    auto [aim, remaining] =
        MovementHelper::GetNormalizedDirectionAndDistance(straight, target, specification_->FreezeY, limit);
    const float travelled = Distance(straight, startPosition_);
    float total = travelled + remaining;
    // A mere direction reports the full limit as remaining at each step, so the part already flown
    // comes off here: limit 50 and 20 travelled give 30 remaining and progress 0.4.
    if (total > limit) {
        remaining = limit - travelled;
        total = limit;
    }

    const float progress = Progress(remaining, total);
    const Vector3 offset{OffsetAt(specification_->BallisticCurveX, progress),
                         OffsetAt(specification_->BallisticCurveY, progress), 0};
    // Only the change since the last step is added, so the old offset must be read before it is
    // overwritten below.
    const Vector3 bend = Quaternion::LookRotation(aim.Flat()) * (offset - ballisticOffset_);
    ballisticOffset_ = offset;

    const float reach = velocity * seconds;
    const Vector3 displacement = aim * std::min(remaining, reach) + bend;
    // Uses the new offset, to measure the end of the step on the straight path again.
    const Vector3 arrival = projectile.Position() + displacement - ballisticOffset_;
    return {aim, displacement, TurnTowards(projectile, displacement, turnSpeed * seconds),
            remaining <= reach || (target.Direction && Distance(arrival, startPosition_) >= limit)};
}

}  // namespace Vornholt::Game::Core
