#pragma once

#include <set>

#include "engine/core/component.h"
#include "engine/core/enum.h"
#include "engine/core/event.h"
#include "engine/ui/pointer_event.h"
#include "ui/hud/hud_names.h"

namespace Vornholt::UI {

/// Covers the HUD during a tutorial, lets touches through to one control only, and reports the input that the tutorial
/// waits for. It lies on the object "TutorialLayer".
class TutorialInputLayer final : public Component,
                                 public Engine::PointerDownHandler,
                                 public Engine::PointerUpHandler,
                                 public Engine::PointerClickHandler,
                                 public Engine::BeginDragHandler,
                                 public Engine::DragHandler,
                                 public Engine::EndDragHandler {
public:
    CLASS_ENUM(WaitEventType, int32_t, None, PointerDown, PointerClick, PointerUp, BeginDrag, Drag, EndDrag,
               PointerClickOrEndDrag);

    Ref<SceneObject> Canvas;             // a child that takes all hits while it is active
    Ref<Engine::RawImage> TutorialMask;  // darkens all but the allowed control

    WaitEventType WaitEvent = WaitEventType::None;
    // Events of a kind that is not enabled are swallowed.
    bool PointerDownEnabled = true, PointerUpEnabled = true, PointerClickEnabled = true;
    bool BeginDragEnabled = true, DragEnabled = true, EndDragEnabled = true;
    bool DisableClickDuringDrag = false;
    // With `LimitEvents`, events of a limited kind pass only for a pointer that has hit the allowed control.
    bool LimitEvents = false;
    bool LimitPointerDown = false, LimitPointerUp = false, LimitPointerClick = false;
    bool LimitBeginDrag = false, LimitDrag = false, LimitEndDrag = false;

    /// The pointer event is null when the input came from a button of the HUD.
    Engine::Event<TutorialInputLayer&, Engine::PointerEvent*> OnUserInput;

    static TutorialInputLayer& Current();

    /// Whether the layer covers the HUD; not the switch of this component.
    bool LayerEnabled() const;
    void SetLayerEnabled(bool enabled);
    bool ShowMask() const;
    void SetShowMask(bool show);
    SceneObject* AllowedWorldObject() const;
    void SetAllowedWorldObject(SceneObject* control);

    void FireOnUserInput(Engine::PointerEvent* event);
    void ForceEndDrag();

    void OnPointerDown(Engine::PointerEvent& event) override;
    void OnPointerUp(Engine::PointerEvent& event) override;
    void OnPointerClick(Engine::PointerEvent& event) override;
    void OnBeginDrag(Engine::PointerEvent& event) override;
    void OnDrag(Engine::PointerEvent& event) override;
    void OnEndDrag(Engine::PointerEvent& event) override;
    void OnLateFrame() override;

    static void Fields(auto&& f) {
        f(Member<&TutorialInputLayer::Canvas>);
        f(Member<&TutorialInputLayer::TutorialMask>);
    }

private:
    bool CheckLimits(bool limit, const Engine::PointerEvent& event);
    bool IsAllowedPointer(bool limit, const Engine::PointerEvent& event) const;
    template <class Handler>
    void Forward(void (Handler::*handle)(Engine::PointerEvent&), Engine::PointerEvent& event);
    void FitMask();

    Ref<SceneObject> allowedWorldObject_;
    std::set<int> allowedPointers_;
    Ref<Engine::PointerEvent> lastDragEvent_;
    bool isDragging_ = false;
};

}  // namespace Vornholt::UI
