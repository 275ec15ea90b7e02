#pragma once

#include "engine/core/component.h"
#include "engine/core/enum.h"
#include "engine/ui/image.h"
#include "engine/ui/pointer_event.h"
#include "engine/ui/widget_event.h"
#include "game/core/engine_names.h"
#include "ui/framework/view.h"

// Small things that a layout lets an object do.
namespace Vornholt::UI {

/// Turns clockwise.
struct RotateUI final : Component {
    float Speed = 20;  // degrees per second

    void OnFrame() override;

    static void Fields(auto&& f) { f(Member<&RotateUI::Speed>); }
};

/// Writes the game's version into the text on its object.
struct VersionText final : Component {
    void OnStart() override;

    static void Fields(auto&&) {}
};

/// Makes its object smaller the farther it is from the middle of the screen, to the left or to the right.
struct Shrink final : Component {
    float ShrunkSize = 0.8f;  // at the screen's edges

    void OnFrame() override;

    static void Fields(auto&& f) { f(Member<&Shrink::ShrunkSize>); }
};

/// Lets the event "OnAnimationEvent" of a clip make the calls of the layout.
struct AnimationEventForwarder final : Component {
    Engine::WidgetEvent<> Forwarded;

    void OnAnimationEvent() { Forwarded.Raise(); }

    static void Fields(auto&& f) { f(Member<&AnimationEventForwarder::Forwarded>); }
};

ENUM(TransformAlongAxis, int32_t, X, Y, Z);

/// Bobs along one axis by half of the distance at which it starts.
class PositionMarkerAnimator final : public Component {
public:
    TransformAlongAxis WhichAxis = TransformAlongAxis::X;
    float Speed = 5;  // radians per second

    /// Begins the movement anew.
    void Reset() { seconds_ = 0; }

    void OnStart() override;
    void OnEnable() override { Reset(); }
    void OnLateFrame() override;

    static void Fields(auto&& f) {
        f(Member<&PositionMarkerAnimator::WhichAxis>);
        f(Member<&PositionMarkerAnimator::Speed>);
    }

private:
    float& Along(Vector3& position) const;

    float start_ = 0, seconds_ = 0;
};

/// Gives its rectangle the proportions of a sprite; the shorter side is `TargetSize`.
struct FitToSpriteSize final : Component {
    Ref<Engine::Image> ReferenceImage;
    float Margin = 0;  // pixels, added to both sides of the sprite
    float TargetSize = 288;

    void OnFrame() override;

    static void Fields(auto&& f) {
        f(Member<&FitToSpriteSize::ReferenceImage>);
        f(Member<&FitToSpriteSize::Margin>);
        f(Member<&FitToSpriteSize::TargetSize>);
    }
};

/// Each click shows or hides another object.
struct ClickToggleActive final : Component, Engine::PointerClickHandler {
    Ref<SceneObject> ToggledObject;

    void OnPointerClick(Engine::PointerEvent&) override { ToggledObject->SetActive(!ToggledObject->ActiveSelf()); }

    static void Fields(auto&& f) { f(Member<&ClickToggleActive::ToggledObject>); }
};

/// Makes its layout element 5 mm high, and at least 50 units.
struct DynamicHeightButton final : Component {
    void OnStart() override;

    static void Fields(auto&&) {}
};

/// Passes presses and clicks on to `Target`; without one, to the control that lay behind its object at the first press.
class ForwardClickEvents final : public ViewControl,
                                 public Engine::PointerDownHandler,
                                 public Engine::PointerUpHandler,
                                 public Engine::PointerClickHandler {
public:
    Ref<SceneObject> Target;
    /// Runs before the click is passed on, and may destroy this object.
    Bound<Command> Before;

    void OnPointerDown(Engine::PointerEvent& event) override;
    void OnPointerUp(Engine::PointerEvent& event) override;
    void OnPointerClick(Engine::PointerEvent& event) override;

    static void Fields(auto&& f) {
        f(Extends<ForwardClickEvents, ViewControl>);
        f(Member<&ForwardClickEvents::Target>);
        f(Member<&ForwardClickEvents::Before>);
    }

private:
    void CreateBindings() override;
    SceneObject* FindTarget(Engine::PointerEvent& event);

    Command before_;
};

struct ForwardDragEvents final : Component, Engine::BeginDragHandler, Engine::DragHandler, Engine::EndDragHandler {
    Ref<SceneObject> Target;

    void OnBeginDrag(Engine::PointerEvent& event) override;
    void OnDrag(Engine::PointerEvent& event) override;
    void OnEndDrag(Engine::PointerEvent& event) override;

    static void Fields(auto&& f) { f(Member<&ForwardDragEvents::Target>); }
};

}  // namespace Vornholt::UI
