#pragma once

#include "engine/core/component.h"
#include "engine/core/enum.h"
#include "engine/core/event.h"
#include "engine/core/fields.h"
#include "engine/math/vector.h"
#include "engine/ui/pointer_event.h"
#include "game/core/engine_names.h"

namespace Engine {
class Button;
class Image;
class Rectangle;
class Sprite;
}  // namespace Engine

namespace Vornholt::UI {

/// Slides a panel out of view and back, and moves along a little to stay at its edge.
class SlideButton : public Component {
public:
    /// In which the panel moves when it hides.
    CLASS_ENUM(Direction, int32_t, LeftToRight, RightToLeft, BottomToTop, TopToBottom);

    Ref<Engine::Rectangle> ObjectToHide;
    float AnimationTime = 11;  // a rate: the share of the remaining distance per second
    float ButtonMoveDistance = 12;
    bool Hidden = true;  // at the start it says which of its two places the layout gives the panel
    Direction DirectionToMove = Direction::LeftToRight;

    virtual void TogglePosition();
    /// Shows a hidden panel, without a sound.
    void ToHidePosition();

    void OnStart() override;
    void OnFrame() override;

    static void Fields(auto&& f) {
        f(Member<&SlideButton::ObjectToHide>);
        f(Member<&SlideButton::AnimationTime>);
        f(Member<&SlideButton::ButtonMoveDistance>);
        f(Member<&SlideButton::Hidden>);
        f(Member<&SlideButton::DirectionToMove>);
    }

protected:
    virtual void ShowState() = 0;

private:
    void SlideTo(bool hidden);

    Vector2 panelTarget_, buttonTarget_;
    bool isMoving_ = false;
};

/// Shows its state by sprites, and may hide its panel again after a while.
class HideButton final : public SlideButton {
public:
    Ref<Engine::Button> Button;  // none: the look stays
    Ref<Engine::Sprite> ClosedIdle, ClosedPushed, OpenedIdle, OpenedPushed;
    float AutohideTime = -1;  // seconds; 0 or less is never

    void TogglePosition() override;
    void OnStart() override;

    static void Fields(auto&& f) {
        f(Extends<HideButton, SlideButton>);
        f(Member<&HideButton::Button>);
        f(Member<&HideButton::ClosedIdle>);
        f(Member<&HideButton::ClosedPushed>);
        f(Member<&HideButton::OpenedIdle>);
        f(Member<&HideButton::OpenedPushed>);
        f(Member<&HideButton::AutohideTime>);
    }

private:
    void ShowState() override;
    Engine::Routine Autohide();

    Engine::RoutineHandle autohide_;
    Engine::Subscription bundlesLoaded_;
};

/// Shows its state by two icons and a coloured border.
class OldHideButton final : public SlideButton, public Engine::PointerDownHandler, public Engine::PointerUpHandler {
public:
    Ref<SceneObject> Icon, HideIcon, Pushed;
    Ref<Engine::Image> Border;

    void OnPointerDown(Engine::PointerEvent& event) override;
    void OnPointerUp(Engine::PointerEvent& event) override;
    void OnStart() override;

    static void Fields(auto&& f) {
        f(Extends<OldHideButton, SlideButton>);
        f(Member<&OldHideButton::Icon>);
        f(Member<&OldHideButton::HideIcon>);
        f(Member<&OldHideButton::Pushed>);
        f(Member<&OldHideButton::Border>);
    }

private:
    void ShowState() override;
    void ShowReleased();
};

}  // namespace Vornholt::UI
