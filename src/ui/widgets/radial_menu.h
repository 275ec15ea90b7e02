#pragma once

#include <string>
#include <vector>

#include "engine/render/sprite.h"
#include "engine/ui/pointer_event.h"
#include "engine/ui/widget_event.h"
#include "game/core/engine_names.h"

namespace Vornholt::UI {

struct RadialMenuEntry {
    std::string Label;
    Ref<Engine::Sprite> Image;
    Engine::LayoutCalls Click;

    static void Fields(auto&& f) {
        f(Member<&RadialMenuEntry::Label>);
        f(Member<&RadialMenuEntry::Image>);
        f(Member<&RadialMenuEntry::Click>);
    }
};

/// A click on its object opens a menu there. One menu is open at a time; choosing, or a press outside, closes it.
class RadialMenu final : public Component, public Engine::PointerClickHandler {
public:
    /// With the inactive children "Button1" to "Button6", each with a text and perhaps a child "Image".
    Ref<SceneObject> ObjectTemplate;
    std::vector<RadialMenuEntry> Entries;

    /// At the pointer.
    void OpenRadialMenu();
    void OpenAt(Vector2 screenPosition);
    void CloseRadialMenu();

    void OnPointerClick(Engine::PointerEvent& event) override { OpenAt(event.Position); }
    void OnFrame() override;

    static void Fields(auto&& f) {
        f(Member<&RadialMenu::ObjectTemplate>);
        f(Member<&RadialMenu::Entries>);
    }

private:
    void ShowEntry(const RadialMenuEntry& entry, SceneObject& object);

    bool hasJustOpened_ = false;  // a quick tap presses and clicks in one frame
};

}  // namespace Vornholt::UI
