#pragma once

#include <cstdint>

#include "engine/core/component.h"
#include "engine/core/fields.h"

namespace Engine {

/// Joins the colliders on its object and below to one thing, which hears of their contacts. Nothing moves by itself:
/// position and rotation are the object's, and the settings are only kept.
class RigidBody final : public Component {
public:
    bool IsKinematic = false;
    bool UseGravity = true;
    float Drag = 0;
    uint32_t Constraints = 0;  // bits 1 to 3 freeze the position along x, y, z, bits 4 to 6 the rotation about them

    static void Fields(auto&& f) {
        f(Member<&RigidBody::IsKinematic>);
        f(Member<&RigidBody::UseGravity>);
        f(Member<&RigidBody::Drag>);
        f(Member<&RigidBody::Constraints>);
    }
};

}  // namespace Engine
