#include "engine/core/field_table.h"
#include "engine/input/input.h"
#include "game/client/control/tank_player_controller.h"
#include "ui/hud/hud_manager.h"
#include "ui/hud/virtual_joystick.h"

namespace Vornholt::UI {

using Engine::Input;

namespace {

/// Drives the player's tank by the letters W, A, S and D, the arrows, and the left stick of a game pad.
class DrivingKeys final : public Component {
public:
    void OnFrame() override {
        Game::Client::TankPlayerController& driver = Game::Client::TankPlayerController::Current();
        VirtualJoystick& joystick = VirtualJoystick::Current();
        if (driver.IsSteeredByDrag() || !(joystick.Direction() == Vector3::Zero)) return;

        const Vector3 direction = HudManager::Current().TakesKeys() ? HeldDirection() : Vector3::Zero;
        const Vector3 previous = std::exchange(previous_, direction);
        if (direction == Vector3::Zero && previous == Vector3::Zero) return;
        joystick.SetJoystickDirection(direction);
        // The latest order counts: a new key ends a path, but a key that was held before the path neither does nor
        // stops it when it is released.
        const bool isNewOrder = !(direction == Vector3::Zero || direction == previous);
        if (isNewOrder || !driver.IsMovingToPositionOrUnit()) driver.MoveInDirection(direction);
    }

private:
    static Vector3 HeldDirection() {
        const auto held = [](const char* letter, const char* arrow) {
            return Input::IsHeld(letter) || Input::IsHeld(arrow) ? 1.f : 0.f;
        };
        return Vector3{Input::Axis("Horizontal") + held("D", "Right") - held("A", "Left"), 0,
                       Input::Axis("Vertical") + held("W", "Up") - held("S", "Down")}
            .Normalized();
    }

    Vector3 previous_;
};

static_assert(Engine::Registered<DrivingKeys>);

}  // namespace

}  // namespace Vornholt::UI
