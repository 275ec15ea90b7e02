#include "ui/hud/skill_button.h"

#include <cmath>

#include "client/context/audio_controller.h"
#include "client/context/named_colors.h"
#include "engine/core/field_table.h"
#include "engine/core/time.h"
#include "engine/input/input.h"
#include "engine/ui/rectangle.h"
#include "game/client/control/tank_player_controller.h"
#include "game/core/items/item_configuration_specification.h"
#include "ui/hud/hud_context.h"
#include "ui/hud/hud_manager.h"
#include "ui/hud/skill_button_view.h"

namespace Vornholt::UI {

using Engine::PointerEvent;
using Game::Client::UserTriggeredSkillState;
using Game::Core::SkillTargetingType;

namespace {

static_assert(Engine::Registered<SkillButton>);

// A button of the game pad that is held for longer aims with the right stick.
constexpr float longestGamePadTapSeconds = 0.2f;

}  // namespace

void SkillButton::OnWake() {
    view_ = Object()->GetComponent<SkillButtonView>();
    view_->ShowSkill({});
    if (!DebugButton.empty()) gamePadButton_.emplace(DebugButton);
}

void SkillButton::OnPlayerTankCreated() {
    const auto& slots = RequirePlayerTank().Skills();
    if (static_cast<size_t>(AbilityIndex) < slots.size()) BindSlot(*Engine::At(slots, AbilityIndex));
}

void SkillButton::BindSlot(Slot& slot) {
    const auto showSlot = [this](Slot& changed, const std::shared_ptr<Skill>& skill) {
        SetSkill(skill);
        ShowStacksOf(changed);
    };
    skillChanged_ = slot.OnSkillChanged.Subscribe(showSlot);
    showSlot(slot, slot.Skill());
}

void SkillButton::SetSkill(std::shared_ptr<Skill> skill) {
    if (!skill) StopAiming();
    skill_ = std::move(skill);
    if (!skill_) return view_->ShowSkill({});
    view_->ShowSkill({skill_->Level, &Specification(), &RequirePlayerTank().Specification()});
}

/// Items that are used up show their quantity, supplies their stacks.
void SkillButton::ShowStacksOf(Slot& slot) {
    const auto show = [this](auto&, auto count) { view_->ShowStacks(static_cast<float>(count)); };
    stacksChanged_.Reset();
    if (auto* item = dynamic_cast<Game::Client::ClientTankInventorySlot*>(&slot)) {
        if (!skill_ || item->Empty() || item->ItemConfigurationSpecification->ConsumeQuantity <= 0) return;
        stacksChanged_ = item->OnQuantityChanged.Subscribe(show);
        show(slot, item->Quantity());
    } else if (auto* supply = dynamic_cast<Game::Client::ClientConsumableSkillManager*>(skill_.get())) {
        if (!std::isfinite(supply->Specification().MaxStacks)) return;
        stacksChanged_ = supply->OnStacksLeftChanged.Subscribe(show);
        show(slot, supply->StacksLeft());
    }
}

const Game::Core::UserTriggeredSkillSpecification& SkillButton::Specification() const {
    return Engine::Require(skill_).Specification();
}

float SkillButton::Range() const { return Specification().GetRange(skill_->Level); }

bool SkillButton::IsAvailable() const {
    return skill_ && ClientMapService().EstimatedTick() >= skill_->CooldownFinishedTime && skill_->CheckCosts() &&
           !IsDisabled();
}

bool SkillButton::IsPushable() const {
    return IsAvailable() && Specification().TargetingType != SkillTargetingType::Passive;
}

bool SkillButton::IsDisabled() const {
    if (!skill_) return true;
    const ClientTank& tank = RequirePlayerTank();
    return (IsLockedOn(tank) || tank.SkillUserInputDisabled()) && !Specification().CanNotBeDisabled;
}

bool SkillButton::IsLockedOn(const ClientTank& tank) const { return tank.CastsDisabled(); }

void SkillButton::OnFrame() {
    if (HudManager::Current().TakesKeys()) {
        ReadKeys();
    } else if (gamePadButton_) {
        // A trigger that is let go meanwhile must not fire afterwards.
        gamePadButton_->UpdateButton();
        if (std::exchange(gamePadAims_, false)) StopAiming();
    }
    ShowState();
    if (skill_) RefreshAim();
}

void SkillButton::ShowState() {
    const bool isCoolingDown = skill_ && ClientMapService().EstimatedTick() < skill_->CooldownFinishedTime;
    if (isCoolingDown) {
        view_->ShowCooldown(SecondsUntil(skill_->CooldownFinishedTime), Specification().GetCooldownSec(skill_->Level));
    } else {
        view_->ShowCooldown(0, 0);
    }
    const bool isActive = skill_ && (skill_->State != UserTriggeredSkillState::Idle || targetModeActive_);
    view_->ShowFrame(isActive        ? view_->FrameActive
                     : buttonPushed_ ? view_->FramePushed
                     : IsPushable()  ? view_->FrameIdle
                                     : view_->FrameDisabled);
    view_->PushedState->SetActive(buttonPushed_);
    view_->NoEnergyOverlay->SetActive(skill_ && !skill_->CheckCosts());
    view_->LockedOverlay->SetActive(skill_ && IsDisabled());
}

void SkillButton::ReadKeys() {
    if (!DebugKey.empty() && Engine::Input::WasPressed(DebugKey)) SingleTap();
    if (gamePadButton_) ReadGamePad();
}

void SkillButton::ReadGamePad() {
    gamePadButton_->UpdateButton();
    if (gamePadButton_->GetButtonDown()) gamePadDownTime_ = Engine::Time::GameTime();
    if (gamePadButton_->GetButton()) {
        const bool isHeld = Engine::Time::GameTime() - gamePadDownTime_ > longestGamePadTapSeconds;
        if (!gamePadAims_ && isHeld && !RefusesDrag()) {
            gamePadAims_ = true;
            OnBeginDrag(GamePadEvent());
        }
        if (gamePadAims_) OnDrag(GamePadEvent());
    }
    if (gamePadButton_->GetButtonUp()) std::exchange(gamePadAims_, false) ? OnEndDrag(GamePadEvent()) : SingleTap();
}

PointerEvent& SkillButton::GamePadEvent() {
    const Vector3 deflection{Engine::Input::Axis("RightHorizontal"), Engine::Input::Axis("RightVertical"), 0};
    const Vector3 knob = view_->StickBackground->Object()->ToWorld(deflection * view_->StickRadius());
    gamePadEvent_.Position = {knob.X, knob.Y};
    gamePadEvent_.Pressed = gamePadEvent_.Dragged = Object();
    return gamePadEvent_;
}

void SkillButton::OnPointerDown(PointerEvent&) {
    view_->ShowGesture(Game::Client::NamedColors::Green);
    buttonPushed_ = IsPushable();
}

void SkillButton::OnPointerUp(PointerEvent& event) {
    view_->ShowGesture({});
    buttonPushed_ = false;
    if (!isDragging_) return;
    OnEndDrag(event);
    event.Dragging = event.Used = true;  // the click that follows is no tap
}

void SkillButton::OnPointerClick(PointerEvent& event) {
    if (event.Dragging || event.Used) return;
    if (skill_ && Specification().TargetingType == SkillTargetingType::Passive) return;
    PlayClickSound();
    if (Uses(Game::Client::ControlType::Classic)) return SingleTap();
    // Aims on the map begin and end at once: the finger may be there before a second tap could come.
    const bool beginsAim = IsAimedOnMap() && !taps_.IsWaiting();
    if (beginsAim) {
        SingleTap();
    } else if (skill_) {
        Game::Client::TankPlayerController::Current().DeactivateSkillButtons();
    }
    const auto singleTap = [this, beginsAim] {
        if (beginsAim || IsAimedOnMap()) return;  // a skill that was tapped to end it may have ended by itself
        OnSingleTap.Raise();
        if (skill_) UseWithoutAim();
    };
    taps_.Tap(*this, singleTap, [this] { DoubleTap(); });
}

/// Else another window that comes to the front would cast the skill: it lifts all fingers.
void SkillButton::OnFocus(bool focused) {
    if (!focused) StopAiming();
}

/// A button can go in the middle of a gesture: an item is used up, or the recall gives way to the cancel button.
void SkillButton::OnDisable() {
    buttonPushed_ = gamePadAims_ = false;
    if (view_) StopAiming();
}

}  // namespace Vornholt::UI
