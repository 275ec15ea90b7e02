/*
 * Puts the yaw set by a motor back on a bone and leaves its other two angles alone; in the lobby
 * scene it switches itself off and gives the animator another set instead.
 */
#include "game/core/motors/animation_overwriter.h"

#include <stdexcept>

#include "engine/animation/animator.h"
#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/core/scenes.h"

namespace Vornholt::Game::Core {

namespace {
static_assert(Engine::Registered<AnimationOverwriter>);

// With angles (10, 20, 5) and a yaw of 90 the result is (10, 90, 5).
Quaternion WithYawOf(const Quaternion& rotation, const Quaternion& yaw) {
    const Vector3 angles = rotation.EulerAngles();
    return Quaternion::Euler(angles.X, yaw.EulerAngles().Y, angles.Z);
}
}  // namespace

void AnimationOverwriter::OnStart() {
    const Engine::Scene* scene = Engine::Scenes::Active();
    // Without an active scene the object is taken to be in a match.
    const bool isInMatch = !scene || scene->Name() != "ClientLobby";
    if (isInMatch) return;
    SetEnabled(false);
    auto* animator = Object()->GetComponent<Engine::Animator>();
    if (animator && animatorControllerMetagame) animator->SetSet(animatorControllerMetagame);
}

void AnimationOverwriter::OverwriteAnimation() {
    // Checked before the type, so the default type None is accepted as long as no bone is set;
    // with a bone it throws.
    if (!overrideTransform) return;
    switch (Type) {
        case OverwriteType::YRotation:
            overrideTransform->SetRotation(WithYawOf(overrideTransform->Rotation(), OverwriteRotation));
            break;
        case OverwriteType::YLocalRotation:
            overrideTransform->SetLocalRotation(WithYawOf(overrideTransform->LocalRotation(), OverwriteRotation));
            break;
        default:
            throw std::logic_error("Unexpected Case");
    }
}

}  // namespace Vornholt::Game::Core
