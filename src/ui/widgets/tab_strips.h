#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/render/sprite.h"
#include "ui/framework/entry_list.h"
#include "ui/framework/view.h"

// Two rows of tabs in which the chosen one may grow wide while the others shrink to their `MinWidth`. Both make their
// entries below their own object, each with a `LayoutElement` on its root.
namespace Vornholt::UI {

/// Optional, on the root of an accordion's entry.
struct IAccordionItem {
    virtual ~IAccordionItem() = default;
    virtual void SetSelected(bool selected) = 0;
};

/// Optional, for the view model of an entry: a selected item of the same key stands for it.
struct IAccordionKey {
    virtual ~IAccordionKey() = default;
    virtual std::string Key() const = 0;
};

/// A plain entry.
struct AccordionItemViewModel : GenericViewModel, IAccordionKey {
    std::string Key() const override { return Title; }

    std::string Title;
    Ref<Engine::Sprite> Icon;
    Command ClickCommand;

    static void Fields(auto&& f) {
        f(Extends<AccordionItemViewModel, GenericViewModel>);
        f(Member<&AccordionItemViewModel::Title>);
        f(Member<&AccordionItemViewModel::Icon>);
        f(Member<&AccordionItemViewModel::ClickCommand>);
    }
};

struct AccordionViewModel final : GenericViewModel {
    std::vector<std::shared_ptr<GenericViewModel>> Items;
    std::shared_ptr<GenericViewModel> SelectedItem;

    Command SelectCommand(const std::shared_ptr<GenericViewModel>& item);

    static void Fields(auto&& f) {
        f(Extends<AccordionViewModel, GenericViewModel>);
        f(Member<&AccordionViewModel::Items>);
        f(Member<&AccordionViewModel::SelectedItem>);
    }
};

/// Its entries come from the view model.
class AccordionControl final : public ViewControl {
public:
    Bound<BoundList> Items = "Items";
    Bound<BindingSource> SelectedItem = "SelectedItem";
    Ref<SceneObject> ItemTemplate;
    float AnimationTimeSeconds = 0.2f;

    void AnimateSelection(const BindingSource& selected);
    void DestroySignal() override;

    static void Fields(auto&& f) {
        f(Extends<AccordionControl, ViewControl>);
        f(Member<&AccordionControl::Items>);
        f(Member<&AccordionControl::SelectedItem>);
        f(Member<&AccordionControl::ItemTemplate>);
        f(Member<&AccordionControl::AnimationTimeSeconds>);
    }

private:
    void CreateBindings() override;

    BoundList items_;
    EntryList entries_{EntryList::Surplus::Pooled};
    Engine::RoutineHandle animation_;
};

/// A tab as the layout describes it.
struct Tab {
    std::string Label;  // a resource id
    Ref<Engine::Sprite> Icon, IconSelected;
    std::string NotificationPath;  // of the badges that it counts
    std::string Name;              // of its object
    Ref<SceneObject> Panel;        // active while the tab is

    static void Fields(auto&& f) {
        f(Member<&Tab::Label>);
        f(Member<&Tab::Icon>);
        f(Member<&Tab::IconSelected>);
        f(Member<&Tab::NotificationPath>);
        f(Member<&Tab::Name>);
        f(Member<&Tab::Panel>);
    }
};

/// What the template of a tab binds.
struct TabViewModel final : GenericViewModel {
    explicit TabViewModel(UI::Tab tab) : Tab(std::move(tab)) {}

    UI::Tab Tab;
    bool Active = false;
    Command SelectCommand;

    Ref<Engine::Sprite> Icon() const { return Active && Tab.IconSelected ? Tab.IconSelected : Tab.Icon; }
    int32_t NotificationCount() const;

    static void Fields(auto&& f) {
        f(Extends<TabViewModel, GenericViewModel>);
        f(Member<&TabViewModel::Tab>);
        f(Member<&TabViewModel::Active>);
        f(Member<&TabViewModel::SelectCommand>);
        f(Member<&TabViewModel::Icon>);
        f(Member<&TabViewModel::NotificationCount>);
    }
};

/// Its tabs stand in the layout. The chosen one is a number or an enum of the view model, bound in both directions.
class TabBarControl final : public ViewControl {
public:
    std::vector<Tab> Tabs;
    Bound<int32_t> SelectedIndex;
    Ref<SceneObject> ItemTemplate;
    bool AnimateTabSize = false;
    float AnimationTimeSeconds = 0.2f;

    static void Fields(auto&& f) {
        f(Extends<TabBarControl, ViewControl>);
        f(Member<&TabBarControl::Tabs>);
        f(Member<&TabBarControl::SelectedIndex>);
        f(Member<&TabBarControl::ItemTemplate>);
        f(Member<&TabBarControl::AnimateTabSize>);
        f(Member<&TabBarControl::AnimationTimeSeconds>);
    }

private:
    void CreateBindings() override;
    void ShowSelection(int32_t index);

    std::vector<std::shared_ptr<TabViewModel>> tabs_;
    int32_t shownIndex_ = -1;
    EntryList entries_;
    Engine::RoutineHandle animation_;
};

}  // namespace Vornholt::UI
