#pragma once

#include "client/context/server_settings.h"
#include "engine/ui/pointer_event.h"
#include "game/client/client_behaviour.h"
#include "ui/hud/hud_names.h"

namespace Vornholt::UI {

/// The ring on the ground that shows how far the player's tank shoots; one world unit across at scale 1.
class AutoAttackRangeIndicator final : public Game::Client::ClientBehaviour {
public:
    Ref<Engine::CanvasGroup> CanvasGroup;
    float RangeIndicatorAlpha = 0.3f;
    bool Opaque = false;  // while the attack button is held

    void OnLateFrame() override;

    static void Fields(auto&& f) {
        f(Member<&AutoAttackRangeIndicator::CanvasGroup>);
        f(Member<&AutoAttackRangeIndicator::RangeIndicatorAlpha>);
    }
};

/// Starts the automatic attack and picks its target; on the object "AttackButton". Switched off, it hears no keys.
class AttackButton final : public Game::Client::ClientBehaviour,
                           public Engine::PointerDownHandler,
                           public Engine::PointerUpHandler {
public:
    Ref<SceneObject> CancelAttackButton, RecallButton;  // they take turns in one place
    Ref<SceneObject> EnemySelectionButton, FriendlySelectionButton, LockIcon;
    Ref<Engine::CanvasGroup> CanvasGroup;
    Ref<AutoAttackRangeIndicator> RangeIndicator;

    static AttackButton& Current();
    static bool IsInstantiated();

    void SetControlMode(Game::Client::ControlType controlType);
    /// Whether a click would attack anybody.
    bool HasTarget() const;
    void OnAttackButtonClick();
    void OnCancelAttackClick();
    void OnEnemyUnitSelect();
    void OnFriendlyUnitSelect();

    void OnPointerDown(Engine::PointerEvent& event) override;
    void OnPointerUp(Engine::PointerEvent& event) override;
    void OnWake() override;
    void OnFrame() override;

    static void Fields(auto&& f) {
        f(Member<&AttackButton::CancelAttackButton>);
        f(Member<&AttackButton::RecallButton>);
        f(Member<&AttackButton::EnemySelectionButton>);
        f(Member<&AttackButton::FriendlySelectionButton>);
        f(Member<&AttackButton::LockIcon>);
        f(Member<&AttackButton::CanvasGroup>);
        f(Member<&AttackButton::RangeIndicator>);
    }

private:
    void ReadKeys();
};

}  // namespace Vornholt::UI
