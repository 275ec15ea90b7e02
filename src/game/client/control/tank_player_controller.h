#pragma once

#include <optional>

#include "engine/core/enum.h"
#include "engine/core/fields.h"
#include "engine/ui/pointer_event.h"
#include "game/client/client_behaviour.h"
#include "game/client/control/path_follower.h"

namespace Engine {
class Renderer;
}

namespace Vornholt::Game::Client {

class AimingButton;
class TouchInputController;

/// Among which units the next target is selected.
ENUM(TargetingMode, int32_t, None, EnemyUnits, FriendlyUnits);

/// Turns what the HUD tells it, and taps and drags on the ground, into orders for the player's tank, and shows those
/// orders by markers. Its object "TankPlayerController" is the surface that catches the pointers.
class TankPlayerController final : public ClientBehaviour,
                                   public Engine::PointerClickHandler,
                                   public Engine::BeginDragHandler,
                                   public Engine::DragHandler,
                                   public Engine::EndDragHandler {
public:
    using Target = std::shared_ptr<ClientDestructibleObject>;

    /// Fails when the scene has none.
    static TankPlayerController& Current();

    // Markers lie in the x-y plane of a parent that is turned flat onto the ground.
    Ref<SceneObject> PositionMarker, DirectionMarker, SelectionMarker, AttackMarker;
    Ref<Engine::Renderer> SelectionMarkerImage;
    /// Held for the skill buttons, which share them.
    Ref<SceneObject> SkillMarker, RangeMarker, ImpactMarker, TargetMarker, TargetDirectionMarker;
    std::vector<Ref<AimingButton>> SkillButtons;
    Ref<TouchInputController> touchInputController;

    Engine::Event<const Vector3&> OnMoveToPosition, OnMoveInDirection;
    Engine::Event<> OnAutoAttackActivated;
    /// At each tap on the ground, whatever comes of it.
    Engine::Event<> OnGroundTapped;
    Engine::Event<const Target&> OnSelectedUnitChanged;

    // --- Driving

    /// The zero vector stops.
    void MoveInDirection(const Vector3& direction);
    /// Whenever the joystick has another direction.
    void SteerByStick(const Vector3& direction);
    void MoveToPosition(const Vector3& position, bool showMarker);
    /// Drives after the unit until it is within the range.
    void FollowUnit(Target unit, float followRange);
    void StopMovement();
    /// After a stop that was not the player's: the stick tells only of changes, and a thumb may have held it all the
    /// while.
    void ObeyHeldStick();
    /// A finger on the ground leads the tank.
    bool IsSteeredByDrag() const { return draggingPointerId_.has_value(); }
    /// Follows a path or a unit.
    bool IsMovingToPositionOrUnit() const { return !TravelPath().empty() || followedUnit_; }
    /// Empty while the tank follows none.
    const std::vector<Vector3>& TravelPath() const { return path_.Corners(); }
    /// Forgets the path; the tank drives on to its next corner.
    void StopPathfinding() { path_.Clear(); }
    /// False without a path.
    bool IsAtPathfindingTargetLocation() const;

    // --- Targets

    const Target& SelectedUnit() const { return selectedUnit_; }
    /// A unit that automatic attacks cannot target is ignored.
    void SetSelectedUnit(Target unit);
    /// The attacked unit, as the server has confirmed it.
    const Target& AttackedUnit() const { return attackedUnit_; }
    /// Those on the screen and within the distance, the best first.
    std::vector<std::shared_ptr<ClientUnit>> FindTargets(TargetingMode mode, float distanceLimit,
                                                         bool includeCreeps) const;
    /// The one of them that comes after the selected one, else the first, else none.
    void SelectNextTarget(TargetingMode mode, float distanceLimit, bool includeCreeps);
    /// Stops the attack when that unit is being attacked.
    void AttackSelectedUnit();
    void StopAttacking();

    // --- Skill buttons

    /// The one that is aiming, or none.
    AimingButton* GetActiveSkillButton() const;
    void DeactivateSkillButtons();
    /// Ends its own drag and those of the skill buttons.
    void ForceEndDrag();

    void OnPointerClick(Engine::PointerEvent& event) override;
    void OnBeginDrag(Engine::PointerEvent& event) override;
    void OnDrag(Engine::PointerEvent& event) override;
    void OnEndDrag(Engine::PointerEvent& event) override;
    void OnFrame() override;
    void OnFixedStep() override;
    void OnDestroy() override;

    static void Fields(auto&& f) {
        f(Member<&TankPlayerController::PositionMarker>);
        f(Member<&TankPlayerController::DirectionMarker>);
        f(Member<&TankPlayerController::SelectionMarker>);
        f(Member<&TankPlayerController::SelectionMarkerImage>);
        f(Member<&TankPlayerController::AttackMarker>);
        f(Member<&TankPlayerController::SkillMarker>);
        f(Member<&TankPlayerController::RangeMarker>);
        f(Member<&TankPlayerController::ImpactMarker>);
        f(Member<&TankPlayerController::TargetMarker>);
        f(Member<&TankPlayerController::TargetDirectionMarker>);
        f(Member<&TankPlayerController::SkillButtons>);
        f(Member<&TankPlayerController::touchInputController>);
    }

private:
    void OnPlayerTankCreated() override;
    void OnPlayerTankDied(ClientDestructibleObject& tank);
    void OnPlayerTankRevived(ClientDestructibleObject&) { ObeyHeldStick(); }
    void MoveTo(const PathFollower::Destination& destination, bool isNewCommand, bool showMarker);
    void Follow(const ClientTank& tank);
    void RepeatRefusedSteering(const ClientTank& tank);
    void ShowMarkers();

    // player_input.cpp
    void EndOwnDrag();
    void StopForTwoFingers();
    bool IsTwoFingerTouch() const;

    // player_targets.cpp
    void SetAttackedUnit(Target unit);
    void DropLostTargets();
    void OnRemoteAutoAttackTargetChanged(ClientUnit& tank, const Target& target, bool enabled);
    void OnAttackedUnitDied();

    PathFollower path_;
    bool showPositionMarker_ = false;
    Target followedUnit_;
    std::weak_ptr<ClientDestructibleObject> lastFollowedUnit_;
    float followRange_ = 0;
    double nextPathfindingUpdate_ = 0;  // fixed-step time

    Target selectedUnit_, attackedUnit_;
    Engine::Subscription attackedUnitDied_;

    std::optional<int> draggingPointerId_;  // of the drag that steers
    std::optional<double> lastTapTime_;     // of a tap that a second one would make a double tap
    struct Steering {
        Vector3 Direction;
        uint32_t Tick;
        bool WasRefused = false;
    };
    std::optional<Steering> lastSteering_;  // while the server may have refused it
    Vector3 orderedDirection_;
    uint32_t repeatDirectionAt_ = 0;  // tick
    Vector3 stickDirection_;
};

}  // namespace Vornholt::Game::Client
