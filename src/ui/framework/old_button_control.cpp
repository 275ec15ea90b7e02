/*
 * Fills a button from a view model: the control binds command, label and icon to its widgets, and
 * the placeholder, on waking, copies its own icon and label into the view model of the control
 * inside its substitute.
 */
#include "ui/framework/old_button_control.h"

#include "engine/core/field_table.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "nls/nls_text.h"
#include "ui/framework/display_controls.h"

namespace Vornholt::UI {

namespace {
static_assert(Engine::Registered<ButtonViewModel, OldButtonControl, ButtonPlaceholder>);
}

void OldButtonControl::CreateBindings() {
    BindCommand("ClickCommand", *Button);
    Bind<std::string>("LabelResourceId", Adapters::ResourceId(Label));
    Bind<Ref<Engine::Sprite>>("Icon", Adapters::Sprite(Icon));
}

OldButtonControl& ButtonPlaceholder::ButtonControl() const {
    // Both steps are required: a missing substitute, or one without the control on it, fails here.
    return Engine::Require(Engine::Require(Substitute()).GetComponent<OldButtonControl>());
}

void ButtonPlaceholder::OnWake() {
    GenericPlaceholder::OnWake();
    ButtonViewModel& button = Engine::Require(ButtonControl().ViewModel());
    button.Icon = Icon;
    button.LabelResourceId = Label;
}

}  // namespace Vornholt::UI
