#pragma once

#include "engine/core/enum.h"
#include "ui/widgets/tab_strips.h"

// A row of tabs for the main screen, each a "UserInterface/Lobby/MainScreenTab". The present layout has a menu instead.
namespace Vornholt::UI {

ENUM(MainScreenTabId, int32_t, Play, Tanks, Friends, Community, Rewards, News, Leaderboard);

class MainScreenTabItemViewModel final : public GenericViewModel, public IAccordionKey {
public:
    MainScreenTabId TabId{};
    std::string Key() const override { return std::string(Engine::NameOf(TabId)); }

    std::string TitleResourceId;
    Ref<Engine::Sprite> Icon, SelectedIcon;
    Command IconClickCommand;
    std::string RenameWorldObjectTo;

    /// The path of the badges that the tab counts, such as "Chat".
    std::string NotificationPath;
    int32_t Notifications() const;
    /// While it is active it announces every change of them.
    void SetActive(bool active);

    static void Fields(auto&& f) {
        using Self = MainScreenTabItemViewModel;
        f(Extends<Self, GenericViewModel>);
        f(Member<&Self::TitleResourceId>);
        f(Member<&Self::Icon>);
        f(Member<&Self::SelectedIcon>);
        f(Member<&Self::IconClickCommand>);
        f(Member<&Self::RenameWorldObjectTo>);
        f(Member<&Self::Notifications>);
    }

private:
    Engine::Subscription notificationsChanged_;
};

/// Selects the tab of this id, or none. No button can run it.
struct SelectMainScreenTabCommand final : ICommand {
    std::shared_ptr<GenericViewModel> MainScreen;
    std::shared_ptr<AccordionViewModel> Tabs;
    MainScreenTabId TabId{};

    bool CanExecute() override { return false; }
    void Execute() override;
};

}  // namespace Vornholt::UI
