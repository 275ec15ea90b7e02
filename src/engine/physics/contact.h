#pragma once

#include "engine/core/ref.h"

namespace Engine {

class Collider;

/// Solid is what blocks on both sides. Such a pair is reported where one stands on a layer for areas: `SkillTrigger` or
/// `CaptureArea`.
enum class ContactKind { Trigger, Solid };
enum class ContactPhase { Enter, Stay, Exit };

/// What `Component::OnContact` hears, on the objects of both colliders and of their bodies, for each pair of colliders.
/// Once per fixed step: `Enter` and `Stay` in the first one, then `Stay`, and `Exit` when they part or when one of them
/// is switched off, removed or moved to a layer that does not touch the other. Components of inactive objects hear
/// nothing, not even that.
struct Contact {
    ContactKind Kind = ContactKind::Trigger;
    ContactPhase Phase = ContactPhase::Enter;
    /// The other collider; valid during the call even when it is just being destroyed.
    Collider* Other = nullptr;
};

}  // namespace Engine
