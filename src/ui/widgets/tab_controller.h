#pragma once

#include <vector>

#include "engine/ui/button.h"
#include "ui/widgets/generic_button.h"

namespace Vornholt::UI {

/// Shows one of several panes, for screens without view model.
class AbstractTabController : public Component {
public:
    int32_t StartTab = 0;
    std::vector<Ref<SceneObject>> TabPanes;
    Engine::WidgetEvent<int> OnTabSwitched;

    virtual void SwitchTab(int32_t tab) = 0;

    static void Fields(auto&& f) {
        f(Member<&AbstractTabController::StartTab>);
        f(Member<&AbstractTabController::TabPanes>);
        f(Member<&AbstractTabController::OnTabSwitched>);
    }

protected:
    /// The next tab's header.
    void AddHeader(Engine::Event<>& click);
    /// With -1 none.
    void ShowPane(int32_t tab);

private:
    std::vector<Engine::Subscription> headerClicks_;
};

class TabController final : public AbstractTabController {
public:
    std::vector<Ref<GenericButton>> Buttons;
    bool UsePanes = true;  // else it only marks the header, and raises nothing

    void SwitchTab(int32_t tab) override;
    void OnStart() override;

    static void Fields(auto&& f) {
        f(Extends<TabController, AbstractTabController>);
        f(Member<&TabController::Buttons>);
        f(Member<&TabController::UsePanes>);
    }
};

/// Its headers overlap, the chosen one on top, and have animators with the bool "Selected". -1 chooses none.
class TabControllerAnimated final : public AbstractTabController {
public:
    std::vector<Ref<Engine::Button>> Buttons;

    void SwitchTab(int32_t tab) override;
    void OnStart() override;
    void OnEnable() override;

    static void Fields(auto&& f) {
        f(Extends<TabControllerAnimated, AbstractTabController>);
        f(Member<&TabControllerAnimated::Buttons>);
    }

private:
    void ShowHeaders();

    int32_t currentSelection_ = -1;
};

}  // namespace Vornholt::UI
