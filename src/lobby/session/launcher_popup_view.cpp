/*
 * Loads the launcher's pop-up layouts and shows one of them at a time. Both message helpers end in
 * `ShowPopup`, which puts a copy of a layout below this view's object and binds it to a view
 * model. `popUp_` is the only state, and `ShowsPopup` reads it.
 */
#include "lobby/session/launcher_popup_view.h"

#include "engine/assets/resources.h"
#include "engine/core/field_table.h"
#include "engine/core/require.h"
#include "engine/core/scene_object.h"
#include "nls/static_string_resource.h"
#include "ui/framework/view.h"

namespace Vornholt::Game::Client {

namespace {
static_assert(Engine::Registered<LauncherUserInterfaceResources, LauncherPopUpViewModel, LauncherPopupView>);
}

const LauncherUserInterfaceResources& LauncherUserInterfaceResources::Instance() {
    return Engine::Require(
        Engine::Resources::Load<LauncherUserInterfaceResources>("UserInterface/LauncherUserInterfaceResources"));
}

void LauncherPopupView::ShowPopup(const UI::View& popupView, std::shared_ptr<UI::GenericViewModel> dataContext) {
    // `popUp_` can hold one object only. Without this the former pop-up would stay on screen with
    // nothing left to close it by.
    ClosePopup();
    popUp_ = Engine::Instantiate(*popupView.Object(), Object());
    UI::View::Show(*popUp_, dataContext);
}

void LauncherPopupView::ClosePopup() {
    // Does nothing when no pop-up is open. `popUp_` is not reset, so `ShowsPopup` counts on a
    // `Ref` reading as null once its object is destroyed.
    if (popUp_) Engine::Destroy(popUp_.Get());
}

void LauncherPopupView::ShowMessage(std::string title, std::string text, std::string buttonLabel,
                                    std::function<void()> action) {
    const auto message = std::make_shared<LauncherPopUpViewModel>();
    message->Title = std::move(title);
    message->ContentMessageText = std::move(text);
    message->ActionButtonLabel = std::move(buttonLabel);
    // The button runs just the given action; an action that should also close the pop-up must call
    // `ClosePopup` itself.
    message->ActionButtonCommand = std::make_shared<UI::GenericCommand>(std::move(action));
    ShowPopup(*LauncherUserInterfaceResources::Instance().messagePopup, message);
}

void LauncherPopupView::ShowFailure(std::string text, std::function<void()> onOk) {
    ShowMessage(StaticStringResource::FailureHeader(), std::move(text),
                StaticStringResource::GenericPopUpPositiveButtonOK(), std::move(onOk));
}

}  // namespace Vornholt::Game::Client
