#pragma once

#include <optional>

#include "game/core/motors/movement_helper.h"

namespace Vornholt::Game::Core {

struct ProjectileSpecification;

/// The path of a projectile to one target. The server flies it in ticks, clients in frames.
class ProjectileFlight {
public:
    /// `directionDistance` is how far a mere direction is followed.
    ProjectileFlight(const ProjectileSpecification& specification, const Vector3& startPosition,
                     std::optional<float> directionDistance)
        : specification_(&specification), startPosition_(startPosition), directionDistance_(directionDistance) {}

    struct Step {
        Vector3 Aim;  // along the straight path, normalised
        Vector3 Displacement;
        Quaternion Rotation;  // of the projectile after the step
        bool ReachesTarget = false;
    };
    /// The next step of the projectile from where it is; the caller moves it. Speeds are per second.
    Step Advance(const IMapObject& projectile, const MovementTarget& target, float velocity, float turnSpeed,
                 float seconds);

private:
    const ProjectileSpecification* specification_;
    Vector3 startPosition_;
    std::optional<float> directionDistance_;
    Vector3 ballisticOffset_;  // from the straight path: sideways, up, 0
};

}  // namespace Vornholt::Game::Core
