#pragma once

#include "engine/core/enum.h"
#include "engine/ui/image.h"
#include "engine/ui/pointer_event.h"
#include "engine/ui/widget_event.h"
#include "game/core/engine_names.h"

// Widgets that draw themselves with the colours and sprites of the interface settings, for screens without view model.
namespace Vornholt::UI {

/// What a button and a tab have in common.
class SelfDrawnControl : public Component,
                         public Engine::PointerDownHandler,
                         public Engine::PointerUpHandler,
                         public Engine::PointerClickHandler {
public:
    bool Interactable = true;
    Ref<Engine::Image> Border, Overlay, Icon;  // the icon is optional; the overlay is seen while it is pushed
    Engine::WidgetEvent<> OnClick;

    void OnPointerDown(Engine::PointerEvent&) override { pushed_ = true; }
    void OnPointerUp(Engine::PointerEvent&) override { pushed_ = false; }
    void OnPointerClick(Engine::PointerEvent& event) override;

    static void Fields(auto&& f) {
        f(Member<&SelfDrawnControl::Interactable>);
        f(Member<&SelfDrawnControl::Border>);
        f(Member<&SelfDrawnControl::Overlay>);
        f(Member<&SelfDrawnControl::Icon>);
        f(Member<&SelfDrawnControl::OnClick>);
    }

protected:
    /// Idle, pushed or disabled.
    void ShowUnselected();

    bool pushed_ = false;
};

ENUM(ButtonColor, int32_t, Blue, Green, Red);

/// Its background is the image on its object.
class GenericButton final : public SelfDrawnControl {
public:
    bool LargeButton = false;
    UI::ButtonColor ButtonColor = UI::ButtonColor::Blue;
    bool Selected = false;

    void OnFrame() override;

    static void Fields(auto&& f) {
        f(Extends<GenericButton, SelfDrawnControl>);
        f(Member<&GenericButton::LargeButton>);
        f(Member<&GenericButton::ButtonColor>);
        f(Member<&GenericButton::Selected>);
    }

private:
    int shownState_ = -1;
};

/// A tab header that slides to the left while it is on.
class GenericTab final : public SelfDrawnControl {
public:
    Ref<Engine::Image> Background;
    Ref<Engine::Sprite> BackgroundIdle, BackgroundActive;
    Ref<SceneObject> Line;  // seen while it is off

    bool IsOn() const { return isOn_; }
    void SetOn(bool on);

    void OnWake() override;
    void OnFrame() override;
    void OnPointerClick(Engine::PointerEvent& event) override;

    static void Fields(auto&& f) {
        f(Extends<GenericTab, SelfDrawnControl>);
        f(Member<&GenericTab::Background>);
        f(Member<&GenericTab::BackgroundIdle>);
        f(Member<&GenericTab::BackgroundActive>);
        f(Member<&GenericTab::Line>);
        f(Member<&GenericTab::isOn_>);
    }

private:
    bool isOn_ = true;
    Vector2 targetPosition_;
};

/// Shows one of two sprites in the image on its object.
class GenericToggle final : public Component {
public:
    Ref<Engine::Sprite> OffSprite, OnSprite;

    bool Value() const { return value_; }
    void SetValue(bool value);

    static void Fields(auto&& f) {
        f(Member<&GenericToggle::OffSprite>);
        f(Member<&GenericToggle::OnSprite>);
        f(Member<&GenericToggle::value_>);
    }

private:
    bool value_ = false;
};

}  // namespace Vornholt::UI
