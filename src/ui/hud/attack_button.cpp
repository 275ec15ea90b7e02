/*
 * Turns clicks, keys and pad buttons into orders for the controller of the player's tank, and
 * shows the state of the fight on the buttons around it. Clicks and keys end in the same click
 * methods, so both follow the same rules. Which unit is selected and which is attacked is kept by
 * the controller, not here: each frame reads it afresh and swaps the recall and cancel buttons
 * accordingly. Holding the button sets a flag on the range ring, which turns it into transparency
 * late in the frame.
 */
#include "ui/hud/attack_button.h"

#include "client/context/audio_controller.h"
#include "client/context/cached_prefs.h"
#include "engine/animation/animation_operation.h"
#include "engine/core/field_table.h"
#include "engine/input/input.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "game/client/control/tank_player_controller.h"
#include "ui/hud/hud_context.h"
#include "ui/hud/hud_manager.h"
#include "ui/hud/skill_button.h"
#include "ui/widgets/scene_singleton.h"

namespace Vornholt::UI {

using Engine::Input;
using Game::Client::TankPlayerController;
using Game::Client::TargetingMode;

namespace {

/// On the image of what points at the attack button: it shows only while a click would attack anybody.
class AttackHint final : public Component {
public:
    void OnFrame() override {
        Engine::Require(Object()->GetComponent<Engine::Image>()).SetEnabled(AttackButton::Current().HasTarget());
    }

    static void Fields(auto&&) {}
};

static_assert(Engine::Registered<AttackButton, AttackHint, AutoAttackRangeIndicator>);
const Engine::AnimationOperation attackButtonOperations[] = {
    {"OnAttackButtonClick", &AttackButton::OnAttackButtonClick},
    {"OnCancelAttackClick", &AttackButton::OnCancelAttackClick},
    {"OnEnemyUnitSelect", &AttackButton::OnEnemyUnitSelect},
    {"OnFriendlyUnitSelect", &AttackButton::OnFriendlyUnitSelect},
};

AttackButton* FindAttackButton() { return FindSceneSingleton<AttackButton>("AttackButton"); }

// Searches as far as the tank sees, while the attack button searches only as far as it shoots, so
// a unit selected here may still be out of range.
void SelectNextInSight(TargetingMode mode) {
    if (const ClientTank* tank = FindPlayerTank()) {
        TankPlayerController::Current().SelectNextTarget(mode, tank->SightRadius(), false);
    }
}

}  // namespace

void AutoAttackRangeIndicator::OnLateFrame() {
    const ClientTank* tank = FindPlayerTank();
    const float idleAlpha = CachedPrefs::Game::ShowAutoAttackRange() ? RangeIndicatorAlpha : 0;
    // A missing or dead tank hides the ring before anything else counts. After that the held
    // button wins over the preference, so a player who has switched the ring off still sees it
    // while aiming.
    CanvasGroup->SetAlpha(!tank || tank->IsDead() ? 0 : Opaque ? 1 : idleAlpha);
    if (!tank) return;
    const float diameter = 2 * tank->AttackRange();
    Object()->SetLocalScale({diameter, diameter, 1});
    Object()->SetPosition(tank->ShownPosition().Flat());
}

AttackButton& AttackButton::Current() { return RequireSceneSingleton(FindAttackButton(), "No attack button found"); }

bool AttackButton::IsInstantiated() { return FindAttackButton() != nullptr; }

// The preference is read once here; a later change takes effect only through another call of
// SetControlMode.
void AttackButton::OnWake() { SetControlMode(CachedPrefs::Controls::ControlType()); }

void AttackButton::SetControlMode(Game::Client::ControlType controlType) {
    CanvasGroup->SetAlpha(controlType == Game::Client::ControlType::Thumb ? 1 : 0);
}

bool AttackButton::HasTarget() const {
    const ClientTank* tank = FindPlayerTank();
    const TankPlayerController& controller = TankPlayerController::Current();
    // A selected enemy counts at whatever distance, because a click attacks it without a new
    // search. A selected teammate does not count, and leaves the answer to the search within
    // attack range.
    if (controller.SelectedUnit() && controller.SelectedUnit()->Team() != PlayerTeam()) return true;
    return tank && !controller.FindTargets(TargetingMode::EnemyUnits, tank->AttackRange(), true).empty();
}

void AttackButton::OnAttackButtonClick() {
    const ClientTank* tank = FindPlayerTank();
    // The lock icon doubles as the lock itself. Keys are read before OnFrame refreshes it, so they
    // are tested against the state of the frame before.
    if (!tank || !Enabled() || LockIcon->ActiveSelf()) return;
    PlayClickSound();
    TankPlayerController& controller = TankPlayerController::Current();
    const auto selectEnemy = [&] { controller.SelectNextTarget(TargetingMode::EnemyUnits, tank->AttackRange(), true); };
    // A click on the unit already under attack asks for another target. With no selection, or a
    // teammate selected, an enemy in range is picked first; any other selected enemy is attacked
    // as it is.
    if (controller.AttackedUnit() && controller.SelectedUnit() == controller.AttackedUnit()) {
        // Without a selection the controller picks its best target, which may still be the attacked one.
        controller.SetSelectedUnit(nullptr);
        selectEnemy();
        // The search came back to the same unit, so the running attack is left alone.
        if (controller.SelectedUnit() == controller.AttackedUnit()) return;
    } else if (!controller.SelectedUnit() || controller.SelectedUnit()->Team() == PlayerTeam()) {
        selectEnemy();
    }
    controller.AttackSelectedUnit();
}

void AttackButton::OnCancelAttackClick() { TankPlayerController::Current().StopAttacking(); }

void AttackButton::OnEnemyUnitSelect() { SelectNextInSight(TargetingMode::EnemyUnits); }

void AttackButton::OnFriendlyUnitSelect() { SelectNextInSight(TargetingMode::FriendlyUnits); }

void AttackButton::OnPointerDown(Engine::PointerEvent&) {
    if (RangeIndicator && FindPlayerTank()) RangeIndicator->Opaque = true;
}

void AttackButton::OnPointerUp(Engine::PointerEvent&) {
    // Unlike the press, the release does not ask for a tank: one lost while the button was held
    // must not leave the ring opaque.
    if (RangeIndicator) RangeIndicator->Opaque = false;
}

// The order matters when several are pressed in one frame: a new selection comes before the attack
// that uses it, and cancelling has the last word.
void AttackButton::ReadKeys() {
    if (Input::WasPressed("PadB")) OnEnemyUnitSelect();
    if (Input::WasPressed("PadX")) OnFriendlyUnitSelect();
    if (Input::WasPressed("Q") || Input::WasPressed("PadA")) OnAttackButtonClick();
    if (Input::WasPressed("C") || Input::WasPressed("PadBack")) OnCancelAttackClick();
}

void AttackButton::OnFrame() {
    const ClientTank* tank = FindPlayerTank();
    if (!tank) return;
    const bool takesKeys = HudManager::Current().TakesKeys();
    if (takesKeys) ReadKeys();

    const bool isAttacking = TankPlayerController::Current().AttackedUnit() != nullptr;
    LockIcon->SetActive(tank->AutoAttacksDisabled() || tank->AttackUserInputDisabled());
    RecallButton->SetActive(!isAttacking);
    CancelAttackButton->SetActive(isAttacking);
    // Who flees from a fight needs the recall, whose button has made room and hears no keys.
    if (isAttacking && takesKeys) Engine::Require(RecallButton->GetComponent<SkillButton>()).ReadKeys();
    EnemySelectionButton->SetActive(CachedPrefs::Game::ShowSelectionButtons());
    FriendlySelectionButton->SetActive(CachedPrefs::Game::ShowSelectionButtons());
}

}  // namespace Vornholt::UI
