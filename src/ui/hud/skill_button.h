#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "client/context/server_settings.h"
#include "engine/ui/pointer_event.h"
#include "engine/ui/widget_event.h"
#include "game/client/control/aiming_button.h"
#include "game/core/scene/controller_button_wrapper.h"
#include "ui/hud/double_tap.h"
#include "ui/hud/hud_names.h"

namespace Vornholt::Game::Core {
struct UserTriggeredSkillSpecification;
}

namespace Vornholt::UI {

class SkillButtonView;

/// One skill of the player's tank: shows its state, and turns taps and drags into an aimed activation. How it is aimed
/// depends on the control type: `Thumb` with a stick around the button, `Classic` by dragging onto the map, `Touch` by
/// a tap on the button (target mode) and then on the map.
///
/// The code is split into state and taps (skill_button.cpp), aiming (skill_aiming.cpp) and activation
/// (skill_activation.cpp).
class SkillButton : public Game::Client::AimingButton,
                    public Engine::PointerDownHandler,
                    public Engine::PointerUpHandler,
                    public Engine::PointerClickHandler {
public:
    using Skill = Game::Client::ClientUserTriggeredSkill;
    using Slot = Game::Client::ClientUnitSkillSlot;

    int32_t AbilityIndex = 0;
    std::string DebugKey, DebugButton;  // on the keyboard and on the game pad; empty for none

    Engine::WidgetEvent<> OnSingleTap;

    bool TargetModeActive() const override { return targetModeActive_; }
    void SetTargetModeActive(bool active) override;

    bool HasSkill() const { return skill_ != nullptr; }
    bool IsAvailable() const;
    bool IsPushable() const;
    virtual bool IsDisabled() const;

    void SingleTap();
    void DoubleTap();
    /// Once per frame while the HUD takes keys. An inactive button does not do it by itself.
    void ReadKeys();
    void ForceEndDrag() override;

    void OnPointerDown(Engine::PointerEvent& event) override;
    void OnPointerUp(Engine::PointerEvent& event) override;
    void OnPointerClick(Engine::PointerEvent& event) override;
    void OnBeginDrag(Engine::PointerEvent& event) override;
    void OnDrag(Engine::PointerEvent& event) override;
    void OnEndDrag(Engine::PointerEvent& event) override;
    void OnPlayerTankCreated() override;
    void OnWake() override;
    void OnFrame() override;
    void OnFocus(bool focused) override;
    void OnDisable() override;

    static void Fields(auto&& f) {
        f(Member<&SkillButton::AbilityIndex>);
        f(Member<&SkillButton::DebugKey>);
        f(Member<&SkillButton::DebugButton>);
        f(Member<&SkillButton::OnSingleTap>);
    }
    using Requires = SkillButtonView;

protected:
    /// From now on the button shows whatever skill the slot holds.
    void BindSlot(Slot& slot);
    void SetSkill(std::shared_ptr<Skill> skill);
    /// Whether the tank forbids skills of this button's kind.
    virtual bool IsLockedOn(const ClientTank& tank) const;

private:
    const Game::Core::UserTriggeredSkillSpecification& Specification() const;
    float Range() const;

    // State and taps
    void ShowStacksOf(Slot& slot);
    void ShowState();
    void ReadGamePad();

    // Aiming
    bool Uses(Game::Client::ControlType type) const;
    bool IsAimedOnMap() const;
    bool RefusesDrag() const;
    Vector3 AimPoint(const Engine::PointerEvent& event);
    void StopAiming();
    void RefreshAim();
    void ShowMarkers(bool showTargetMarker);
    void MoveMarkers(const Vector3& target);
    void HideMarkers();
    std::shared_ptr<ClientUnit> GetNearestUnit(const Vector3& point) const;
    Engine::PointerEvent& GamePadEvent();

    // Activation
    void UseWithoutAim();
    bool IsValidTarget(const ClientDestructibleObject& target) const;
    void TriggerSkill(std::shared_ptr<ClientDestructibleObject> target, std::optional<Vector3> point);

    Ref<SkillButtonView> view_;
    std::shared_ptr<Skill> skill_;
    Engine::Subscription skillChanged_, stacksChanged_;
    DoubleTapDetector taps_;
    bool targetModeActive_ = false, isDragging_ = false, buttonPushed_ = false;
    Ref<Engine::PointerEvent> previousEvent_;  // of the aim in progress

    std::optional<Game::Core::ControllerButtonWrapper> gamePadButton_;
    Engine::PointerEvent gamePadEvent_;  // the right stick, told as a finger on the aiming stick
    double gamePadDownTime_ = 0;
    bool gamePadAims_ = false;
};

}  // namespace Vornholt::UI
