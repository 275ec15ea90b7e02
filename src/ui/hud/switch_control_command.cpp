#include "ui/hud/switch_control_command.h"

#include "client/context/cached_prefs.h"
#include "engine/core/scene_object.h"
#include "game/client/control/tank_player_controller.h"
#include "ui/hud/attack_button.h"
#include "ui/hud/skill_button_manager.h"
#include "ui/hud/virtual_joystick.h"

namespace Vornholt::UI {

bool SwitchControlCommand::CanExecute() { return CachedPrefs::Controls::ControlType() != controlType_; }

void SwitchControlCommand::Execute() {
    CachedPrefs::Controls::ControlType.Set(controlType_);
    CachedPrefs::Save();
    if (VirtualJoystick::IsInstantiated())
        VirtualJoystick::Current().Object()->SetActive(controlType_ == Game::Client::ControlType::Thumb);
    if (AttackButton::IsInstantiated()) AttackButton::Current().SetControlMode(controlType_);
    if (!SkillButtonManager::IsInstantiated()) return;
    SkillButtonManager::Current().SetControlMode(controlType_);
    auto& driver = Game::Client::TankPlayerController::Current();
    driver.DeactivateSkillButtons();
    // With the joystick a finger that leaves the ground stops nothing.
    if (driver.IsSteeredByDrag()) driver.MoveInDirection({});
}

}  // namespace Vornholt::UI
