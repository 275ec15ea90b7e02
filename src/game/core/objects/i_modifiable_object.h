/*
 * Lets callers ask a map object which modifiers it carries and what these forbid or protect it
 * from. The queries are const and pure, so an implementing class keeps the state and decides the
 * answers.
 */
#pragma once

#include <span>
#include <string_view>

#include "game/core/objects/i_map_object.h"
#include "net/common/skeleton_point_type.h"

namespace Vornholt::Game::Core {

struct ModifierAttributes;
struct SkeletonPoint;

/// Can carry modifiers.
struct IModifiableObject : virtual IMapObject {
    virtual bool PreventCrowdControl() const = 0;
    virtual bool PreventEnemyUnitSkills() const = 0;
    virtual bool ImmutableAgainstHostileModifier() const = 0;
    virtual bool ImmutableAgainstFriendlyModifier() const = 0;
    virtual bool InterruptSkills() const = 0;
    virtual bool CanHideInHideout() const = 0;

    virtual std::span<const std::shared_ptr<ModifierAttributes>> Modifiers() const = 0;
    virtual bool HasModifier(std::string_view modifierId) const = 0;
    /// A point of the current model; none when the model lacks it.
    virtual const SkeletonPoint* FindSkeletonPoint(Common::SkeletonPointType type) const = 0;
    virtual SceneObject* GetEffectParent(Common::SkeletonPointType type) const = 0;

    // Being final, it answers the same way for each implementing class, so a holder of a plain
    // IMapObject gets this view without a cast.
    IModifiableObject* AsModifiable() final { return this; }
};

}  // namespace Vornholt::Game::Core
