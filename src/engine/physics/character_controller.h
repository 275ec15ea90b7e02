#pragma once

#include "engine/physics/collider.h"

namespace Engine {

/// An upright capsule that drives: it collides, slides along what is in its way, climbs steps and stays on the ground.
class CharacterController final : public Collider {
public:
    /// Moves the object, which stands at its new place when this returns. Triggers and colliders of the same body never
    /// block. The downward part only presses to the ground: it neither sinks in nor slides down a walkable slope. From
    /// inside an overlap every move outwards is free, none deeper in.
    void Move(const Vector3& displacement);

    float Radius() const { return radius_; }
    void SetRadius(float radius) { Change(radius_, radius); }
    /// With both round ends.
    float Height() const { return height_; }
    void SetHeight(float height) { Change(height_, height); }
    /// The steepest slope it climbs, in degrees.
    float SlopeLimit() const { return slopeLimit_; }
    void SetSlopeLimit(float degrees) { slopeLimit_ = degrees; }
    /// The highest step it climbs.
    float StepOffset() const { return stepOffset_; }
    void SetStepOffset(float stepOffset) { stepOffset_ = stepOffset; }
    /// Stored only: at rest the capsule stands on the ground, without a gap.
    float SkinWidth() const { return skinWidth_; }
    void SetSkinWidth(float skinWidth) { skinWidth_ = skinWidth; }
    /// Stored only: it changes neither moves nor queries.
    bool DetectCollisions() const { return detectCollisions_; }
    void SetDetectCollisions(bool detectCollisions) { detectCollisions_ = detectCollisions; }

    static void Fields(auto&& f) {
        f(Extends<CharacterController, Collider>);
        f(Member<&CharacterController::radius_>);
        f(Member<&CharacterController::height_>);
        f(Member<&CharacterController::slopeLimit_>);
        f(Member<&CharacterController::stepOffset_>);
        f(Member<&CharacterController::skinWidth_>);
        f(Member<&CharacterController::detectCollisions_>);
    }

private:
    WorldShape Place() const override;
    float radius_ = 0.5f, height_ = 2;
    float slopeLimit_ = 45, stepOffset_ = 0.3f, skinWidth_ = 0.08f;
    bool detectCollisions_ = true;
};

}  // namespace Engine
