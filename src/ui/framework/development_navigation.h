#pragma once

#include <memory>
#include <vector>

#include "client/context/navigation.h"
#include "engine/core/time.h"
#include "ui/framework/view.h"

// A shell that runs single screens without the lobby, for development scenes: UserInterface/DevelopmentShell.
namespace Vornholt::UI {

/// Shows nothing.
struct NoScreen final : IScreenViewModel {
    UI::ScreenId ScreenId() const override { return UI::ScreenId::None; }
    bool ShowBackButton() const override { return false; }
    bool ShowTitle() const override { return false; }
    bool ShowCurrencyPanel() const override { return false; }
    bool ShowChatButton() const override { return false; }

    static void Fields(auto&& f) { f(Extends<NoScreen, IScreenViewModel>); }
};

/// The stack of screens, and its switcher.
class NavigationViewModel final : public GenericViewModel, public IScreenSwitcher {
public:
    /// A `NoScreen` while the stack is empty.
    std::shared_ptr<IScreenViewModel> CurrentScreen() const override;
    void Back() override;
    /// Goes back two screens at most.
    void Home() override { GoBack(2); }
    /// Shows the screen and reports the visit to the analytics service.
    void SwitchToScreen(std::shared_ptr<IScreenViewModel> screen) override;
    bool IsScreenOnStack(const std::function<bool(const IScreenViewModel&)>& predicate) const override;
    std::vector<ScreenId> GetScreenStack() const override;

    Command BackButtonCommand();

    // For the currency panel; zero where no lobby has told of an account.
    int32_t BattlePoints() const;
    int32_t BraskPoints() const;
    Engine::DateTime PremiumExpiration() const;

    static void Fields(auto&& f) {
        f(Extends<NavigationViewModel, GenericViewModel>);
        f(Member<&NavigationViewModel::CurrentScreen>);
        f(Member<&NavigationViewModel::BackButtonCommand>);
        f(Member<&NavigationViewModel::BattlePoints>);
        f(Member<&NavigationViewModel::BraskPoints>);
        f(Member<&NavigationViewModel::PremiumExpiration>);
    }

private:
    /// The last screen stays.
    void GoBack(size_t count);

    std::vector<std::shared_ptr<IScreenViewModel>> screens_;
};

/// The root of the shell.
struct NavigationControl final : ViewBehaviour<NavigationViewModel> {
    static void Fields(auto&& f) { f(Extends<NavigationControl, ViewBehaviour>); }
};

}  // namespace Vornholt::UI
