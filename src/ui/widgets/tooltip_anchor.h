#pragma once

#include <any>

#include "engine/core/component.h"
#include "engine/core/enum.h"
#include "engine/core/fields.h"
#include "engine/ui/pointer_event.h"
#include "game/core/engine_names.h"
#include "ui/framework/view.h"

namespace Vornholt::UI {

struct ITooltipProvider;

ENUM(TooltipPosition, int32_t, Above, Right, Below, Left);

/// Shows a panel beside its object while the player holds a finger on it.
class TooltipAnchor final : public Component,
                            public Engine::PointerDownHandler,
                            public Engine::PointerUpHandler,
                            public Engine::BeginDragHandler {
public:
    Ref<SceneObject> ObjectTemplate;  // the panel, with an `AbstractTooltip`
    TooltipPosition Position = TooltipPosition::Above;
    float Padding = 0;
    float DurationThreshold = 1;  // seconds
    bool CloseTooltipAfterDrag = true;

    /// What the panel's `PopulateUI` gets; without data there is no panel.
    std::any Data;
    /// The data of a `SimpleTooltip`; null takes it away. The provider must outlive its use here, as records do.
    void SetProvider(const ITooltipProvider* provider);

    /// Until the next press, so that the owner can tell the click that ends a long press from a tap.
    bool LongPressTriggered() const { return longPressTriggered_; }

    void OnPointerDown(Engine::PointerEvent& event) override;
    void OnPointerUp(Engine::PointerEvent& event) override;
    void OnBeginDrag(Engine::PointerEvent& event) override;
    void OnFrame() override;
    void OnDisable() override;

    static void Fields(auto&& f) {
        f(Member<&TooltipAnchor::ObjectTemplate>);
        f(Member<&TooltipAnchor::Position>);
        f(Member<&TooltipAnchor::Padding>);
        f(Member<&TooltipAnchor::DurationThreshold>);
        f(Member<&TooltipAnchor::CloseTooltipAfterDrag>);
    }

private:
    void ShowTooltip();
    void EndPress();
    Engine::Routine PlaceTooltip();

    bool isPointerDown_ = false, longPressTriggered_ = false;
    double timePressStarted_ = 0;
    Ref<SceneObject> instance_;
};

/// Gives the `TooltipAnchor` on its object an `ITooltipProvider`.
struct TooltipControl final : ViewControl {
    Bound<BindingSource> Tooltip;

    void CreateBindings() override;

    static void Fields(auto&& f) {
        f(Extends<TooltipControl, ViewControl>);
        f(Member<&TooltipControl::Tooltip>);
    }

private:
    BindingSource provider_;  // the anchor does not keep it alive
};

/// The layer of the lobby on which tooltips lie above everything else, on the object "Tooltip".
class TooltipPresenterControl final : public Component {
public:
    static TooltipPresenterControl& Current();

    static void Fields(auto&&) {}
};

}  // namespace Vornholt::UI
