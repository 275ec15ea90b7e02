#pragma once

#include <functional>
#include <memory>
#include <string>

#include "client/context/generic_view_model.h"
#include "engine/core/asset.h"
#include "engine/core/component.h"

namespace Vornholt::UI {
class View;
}

namespace Vornholt::Game::Client {

/// The layouts of the launcher's pop-ups.
struct LauncherUserInterfaceResources final : Engine::Asset {
    Ref<UI::View> messagePopup, spinningWheelPopup, loginPopup, enterNamePopup;

    static const LauncherUserInterfaceResources& Instance();

    static void Fields(auto&& f) {
        f(Member<&LauncherUserInterfaceResources::messagePopup>);
        f(Member<&LauncherUserInterfaceResources::spinningWheelPopup>);
        f(Member<&LauncherUserInterfaceResources::loginPopup>);
        f(Member<&LauncherUserInterfaceResources::enterNamePopup>);
    }
};

/// A message with one button.
struct LauncherPopUpViewModel final : UI::GenericViewModel {
    std::string Title, ContentMessageText, ActionButtonLabel;
    UI::Command ActionButtonCommand;

    static void Fields(auto&& f) {
        f(Engine::Extends<LauncherPopUpViewModel, GenericViewModel>);
        f(Member<&LauncherPopUpViewModel::Title>);
        f(Member<&LauncherPopUpViewModel::ContentMessageText>);
        f(Member<&LauncherPopUpViewModel::ActionButtonLabel>);
        f(Member<&LauncherPopUpViewModel::ActionButtonCommand>);
    }
};

/// Shows the pop-ups of the start-up below its own object, one at a time. The lobby's pop-up manager does not exist
/// yet.
class LauncherPopupView final : public Component {
public:
    /// Replaces the one that is shown.
    void ShowPopup(const UI::View& popupView, std::shared_ptr<UI::GenericViewModel> dataContext);
    void ClosePopup();
    bool ShowsPopup() const { return popUp_ != nullptr; }

    // Their buttons leave them open.
    void ShowMessage(std::string title, std::string text, std::string buttonLabel, std::function<void()> action);
    void ShowFailure(std::string text, std::function<void()> onOk);

    static void Fields(auto&&) {}

private:
    Ref<SceneObject> popUp_;
};

}  // namespace Vornholt::Game::Client
