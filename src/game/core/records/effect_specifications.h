#pragma once

#include <limits>

#include "engine/math/curve.h"
#include "game/core/records/unit_specification.h"

namespace Vornholt::Game::Core {

// What skills put on the map for a while.

/// A growing sphere that hits what it reaches.
struct ExplosionSpecification final : MapObjectSpecification {
    float Velocity = 0;
    float TurnSpeed = 0;       // degrees per second
    float ExplosionSpeed = 0;  // growth of the radius scale per second; the scale begins at 1
    // Measured around the vertical axis from the direction it faces; 180 hits all around.
    float ExplosionAngle = 180;
    float MaxExplosionRadiusScale = std::numeric_limits<float>::infinity();
    float InitialExplosionRadius = 0;
    float InitialInnerExplosionRadius = 0;  // nothing is hit inside of it
    bool FreezeY = false;

    static void Fields(auto&& f) {
        f(Extends<ExplosionSpecification, MapObjectSpecification>);
        f(Member<&ExplosionSpecification::Velocity>);
        f(Member<&ExplosionSpecification::TurnSpeed>);
        f(Member<&ExplosionSpecification::ExplosionSpeed>);
        f(Member<&ExplosionSpecification::ExplosionAngle>);
        f(Member<&ExplosionSpecification::MaxExplosionRadiusScale>);
        f(Member<&ExplosionSpecification::InitialExplosionRadius>);
        f(Member<&ExplosionSpecification::InitialInnerExplosionRadius>);
        f(Member<&ExplosionSpecification::FreezeY>);
    }
};

/// Stands still.
struct MapEffectSpecification final : ModifiableObjectSpecification {
    bool DisableAtLowQualitySetting = false;
    bool OnlyVisibleForCreator = false;

    MapEffectSpecification() { Unhidden = true; }

    static void Fields(auto&& f) {
        f(Extends<MapEffectSpecification, ModifiableObjectSpecification>);
        f(Member<&MapEffectSpecification::DisableAtLowQualitySetting>);
        f(Member<&MapEffectSpecification::OnlyVisibleForCreator>);
    }

protected:
    void InternPreloadModel(PreloadPass& pass) const override;
};

/// Drawn between two objects.
struct MapLinkedEffectSpecification final : ModifiableObjectSpecification {
    // Drawn only while it turns less than this, in degrees; from 180 on always.
    float LimitYAngle = std::numeric_limits<float>::infinity();
    bool OnlyVisibleForCreator = false;

    MapLinkedEffectSpecification() { Unhidden = true; }

    static void Fields(auto&& f) {
        f(Extends<MapLinkedEffectSpecification, ModifiableObjectSpecification>);
        f(Member<&MapLinkedEffectSpecification::LimitYAngle>);
        f(Member<&MapLinkedEffectSpecification::OnlyVisibleForCreator>);
    }
};

/// Flies until it hits something.
struct ProjectileSpecification final : DestructibleObjectSpecification {
    float Velocity = 0;   // metres per second
    float TurnSpeed = 0;  // degrees per second
    float CollisionRadius = 0;
    bool FreezeY = false;
    // Offsets along the flight: upwards and to the side.
    Curve BallisticCurveY, BallisticCurveX;

    static void Fields(auto&& f) {
        f(Extends<ProjectileSpecification, DestructibleObjectSpecification>);
        f(Member<&ProjectileSpecification::Velocity>);
        f(Member<&ProjectileSpecification::TurnSpeed>);
        f(Member<&ProjectileSpecification::CollisionRadius>);
        f(Member<&ProjectileSpecification::FreezeY>);
        f(Member<&ProjectileSpecification::BallisticCurveY>);
        f(Member<&ProjectileSpecification::BallisticCurveX>);
    }
};

}  // namespace Vornholt::Game::Core
