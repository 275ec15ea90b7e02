#pragma once

#include <memory>
#include <vector>

#include "engine/core/component.h"
#include "engine/core/fields.h"
#include "engine/math/quaternion.h"
#include "game/core/engine_names.h"
#include "game/core/records/links.h"

namespace Engine {
class Renderer;
}

namespace Vornholt::Game::Core {

struct ITank;

/// Scrolls the textures of the two tracks: the same way while the tank drives, against each other while it turns on the
/// spot.
class TrackAnimator final : public Component {
public:
    Ref<Engine::Renderer> leftTrackRenderer, rightTrackRenderer;
    float speedFactor = 10;
    // From -1 to 1; the client's unit sets them in every tick.
    float normalizedMovementSpeed = 0, normalizedTurnSpeed = 0;

    void OnFrame() override;

    static void Fields(auto&& f) {
        f(Member<&TrackAnimator::leftTrackRenderer>);
        f(Member<&TrackAnimator::rightTrackRenderer>);
        f(Member<&TrackAnimator::speedFactor>);
    }
};

/// The companion of a tank on the client. It rests until the tank pulls away, catches up, and hides with the tank.
class TankDrone final : public Component {
public:
    /// Follows a tank. Without this call, as in the hangar, the drone does nothing.
    void Follow(const std::shared_ptr<ITank>& tank, const TankDroneSpecification& specification);

    /// After the tank has taken the pose in which it is drawn.
    void OnFrame() override;

private:
    void SetVisible(bool visible);
    void SetParticlesEnabled(bool enabled);
    void MoveDrone(const ITank& tank, const Vector3& target);

    std::weak_ptr<ITank> parentTank_;
    const TankDroneSpecification* specification_ = nullptr;
    bool visible_ = true, particlesEnabled_ = true, isMoving_ = false;
};

/// On the placeholder of a power-up: leads its animator through three phases until the next power-up comes.
class MissingPowerUpEffekt final : public Component {
public:
    // Shares of the whole time.
    float firstAnimationPhaseDuration = 0.3f, secondAnimationPhaseDuration = 0.3f;

    void StartEffekt(float seconds) { StartRoutine(PlayPhases(seconds)); }

    static void Fields(auto&& f) {
        f(Member<&MissingPowerUpEffekt::firstAnimationPhaseDuration>);
        f(Member<&MissingPowerUpEffekt::secondAnimationPhaseDuration>);
    }

private:
    Engine::Routine PlayPhases(float seconds);
};

}  // namespace Vornholt::Game::Core
