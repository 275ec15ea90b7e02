#include "ui/widgets/tab_controller.h"

#include "engine/animation/animator.h"
#include "engine/core/field_table.h"
#include "engine/core/require.h"

namespace Vornholt::UI {

namespace {
static_assert(Engine::Registered<TabController, TabControllerAnimated>);
}

void AbstractTabController::AddHeader(Engine::Event<>& click) {
    const auto tab = static_cast<int32_t>(headerClicks_.size());
    headerClicks_.push_back(click.Subscribe([this, tab] { SwitchTab(tab); }));
}

void AbstractTabController::ShowPane(int32_t tab) {
    for (const Ref<SceneObject>& pane : TabPanes) pane->SetActive(false);
    if (tab != -1) Engine::At(TabPanes, tab)->SetActive(true);
}

void TabController::OnStart() {
    SwitchTab(StartTab);
    for (const auto& button : Buttons) AddHeader(button->OnClick);
}

void TabController::SwitchTab(int32_t tab) {
    ShowPane(UsePanes ? tab : -1);
    for (int32_t i = 0; const auto& button : Buttons) button->Selected = i++ == tab;
    if (UsePanes) OnTabSwitched.Raise(tab);
}

void TabControllerAnimated::OnStart() {
    for (const auto& button : Buttons) AddHeader(button->Click);
    SwitchTab(StartTab);
}

/// An animator forgets its parameters while it is inactive.
void TabControllerAnimated::OnEnable() {
    if (currentSelection_ != -1) ShowHeaders();
}

void TabControllerAnimated::SwitchTab(int32_t tab) {
    currentSelection_ = tab;
    ShowPane(tab);
    ShowHeaders();
    OnTabSwitched.Raise(tab);
}

void TabControllerAnimated::ShowHeaders() {
    for (int32_t i = 0; const auto& button : Buttons) {
        const bool isSelected = i++ == currentSelection_;
        if (auto* animator = button->Object()->GetComponent<Engine::Animator>())
            animator->SetBool("Selected", isSelected);
        button->Object()->SetSiblingIndex(0);  // so each lies below the one before it
    }
    if (currentSelection_ == -1) return;
    Engine::At(Buttons, currentSelection_)->Object()->SetSiblingIndex(static_cast<int>(Buttons.size()) - 1);
}

}  // namespace Vornholt::UI
