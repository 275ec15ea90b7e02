/*
 * Opens a copy of a template at a screen position, fills its numbered buttons from `Entries`, and
 * destroys it after a choice or a press outside. `openMenu` and `opener` are shared by all
 * instances, so opening one menu closes that of another.
 */
#include "ui/widgets/radial_menu.h"

#include "engine/animation/animation_operation.h"
#include "engine/core/field_table.h"
#include "engine/core/require.h"
#include "engine/input/input.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace Vornholt::UI {

using Engine::Input;
using Engine::Require;

namespace {

static_assert(Engine::Registered<RadialMenu>);
const Engine::AnimationOperation open("OpenRadialMenu", &RadialMenu::OpenRadialMenu),
    close("CloseRadialMenu", &RadialMenu::CloseRadialMenu);

Ref<SceneObject> openMenu;
Ref<RadialMenu> opener;

}  // namespace

void RadialMenu::OpenRadialMenu() {
    OpenAt(Input::Pointers().empty() ? Vector2() : Input::Pointers().front().Position);
}

void RadialMenu::OpenAt(Vector2 screenPosition) {
    CloseRadialMenu();
    opener = this;
    // The press that opened the menu may still count as new in the next `OnFrame`, and would close
    // it at once if it lies outside the rectangle.
    hasJustOpened_ = true;
    openMenu = Instantiate(*ObjectTemplate, Require(Engine::Canvas::Around(*Object())).Object());
    openMenu->SetPosition({screenPosition.X, screenPosition.Y, 0});
    for (int number = 0; const RadialMenuEntry& entry : Entries) {
        // Counts skipped entries too, so the third entry gets "Button3" even when the second is
        // empty.
        ++number;
        if (entry.Label.empty() && !entry.Image && entry.Click.Calls.empty()) continue;
        ShowEntry(entry, Require(openMenu->FindChild("Button" + std::to_string(number))));
    }
}

void RadialMenu::ShowEntry(const RadialMenuEntry& entry, SceneObject& object) {
    object.SetActive(true);
    Require(object.GetComponentInChildren<Engine::Text>()).SetContent(entry.Label);
    if (SceneObject* image = entry.Image ? object.FindChild("Image") : nullptr) {
        image->SetActive(true);
        Require(image->GetComponent<Engine::Image>()).SetSprite(entry.Image);
    }
    auto& button = Require(object.GetComponent<Engine::Button>());
    // Replaces the calls that the template brought along, then adds the closing after those of the
    // entry.
    button.Click.Calls = entry.Click.Calls;
    button.Click.Add(this, &RadialMenu::CloseRadialMenu);
}

void RadialMenu::CloseRadialMenu() { Destroy(openMenu.Get()); }

void RadialMenu::OnFrame() {
    // The exchange comes first so that the flag is cleared in any case. Only the instance that
    // opened the menu watches for presses outside it.
    if (std::exchange(hasJustOpened_, false) || !openMenu || opener != this) return;
    for (const Input::Pointer& pointer : Input::Pointers()) {
        if (pointer.WasPressed && !Engine::Rectangle::Of(*openMenu).Contains(pointer.Position, nullptr)) {
            return CloseRadialMenu();
        }
    }
}

}  // namespace Vornholt::UI
