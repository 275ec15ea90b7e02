/*
 * Gives the main screen's tabs their badge counts and their selection. An active tab listens to
 * the notification manager and announces changes under its own path; the command looks a tab up by
 * its id and tells both the strip and the main screen to refresh.
 */
#include "ui/lobby/main/main_screen_tabs.h"

#include "client/context/client_context.h"
#include "ui/lobby/screen_helpers.h"

namespace Vornholt::UI {

/// The root of a tab's layout; the controls below it bind the rest.
struct MainScreenTabItemControl final : View, IAccordionItem {
    Ref<SceneObject> selectedBackground, selectedIcon;

    void SetSelected(bool selected) override {
        selectedBackground->SetActive(selected);
        selectedIcon->SetActive(selected);
    }

    static void Fields(auto&& f) {
        f(Extends<MainScreenTabItemControl, View>);
        f(Member<&MainScreenTabItemControl::selectedBackground>);
        f(Member<&MainScreenTabItemControl::selectedIcon>);
    }
};

namespace {
static_assert(Engine::Registered<MainScreenTabItemViewModel, MainScreenTabItemControl>);
}

int32_t MainScreenTabItemViewModel::Notifications() const {
    return NotificationPath.empty() ? 0 : Context().NotificationManager.GetNotifications(NotificationPath);
}

void MainScreenTabItemViewModel::SetActive(bool active) {
    if (!active) return notificationsChanged_.Reset();
    notificationsChanged_ = Context().NotificationManager.NotificationsChanged.Subscribe([this](const std::string& id) {
        // A change of "Chat/Ann" concerns a tab with the path "Chat". The empty path is ruled out
        // first, since every id starts with it.
        if (!NotificationPath.empty() && id.starts_with(NotificationPath)) NotifyViewModelChanged();
    });
}

void SelectMainScreenTabCommand::Execute() {
    AccordionViewModel& tabs = Engine::Require(Tabs);
    const auto found = std::ranges::find_if(tabs.Items, [this](const auto& item) {
        const auto* tab = dynamic_cast<const MainScreenTabItemViewModel*>(item.get());
        return tab && tab->TabId == TabId;
    });
    // Items of another type are passed over by the cast, and an id without a tab clears the
    // selection.
    tabs.SelectedItem = found == tabs.Items.end() ? nullptr : *found;
    tabs.NotifyViewModelChanged();
    Engine::Require(MainScreen).NotifyViewModelChanged();
}

}  // namespace Vornholt::UI
