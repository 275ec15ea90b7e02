/*
 * Builds small live demonstrations of data binding, screens, buttons, lists and a slider, and puts
 * them into the open scene. ShowExample instantiates a layout and binds a view model to it, while
 * ListExample and AccordionExample only make view models for a caller to pass on. The navigation
 * example shows its layout first, then looks up the navigation control and opens screen A there.
 * ButtonTestSetup and ListViewExample work the other way round: they are components that fill
 * their widgets when they start. One flag records that an example was asked for, until
 * ForgetExample clears it.
 */
#include "dev/workbench/examples.h"

#include "client/context/client_context.h"
#include "client/context/navigation.h"
#include "engine/animation/animation_operation.h"
#include "engine/assets/resources.h"
#include "engine/core/engine_log.h"
#include "engine/core/field_table.h"
#include "engine/core/require.h"
#include "engine/core/scene_object.h"
#include "engine/core/text.h"
#include "engine/ui/text.h"
#include "ui/framework/abstract_list_item.h"
#include "ui/framework/development_navigation.h"
#include "ui/framework/interface_resources.h"
#include "ui/framework/old_button_control.h"
#include "ui/framework/view.h"
#include "ui/widgets/list_view.h"

namespace Vornholt::Dev {

using Engine::Extends;
using Engine::Member;
using UI::ScreenId;

namespace {

static_assert(Engine::Registered<ReflectionTestControlViewModel, ExampleStringListItemViewModel,
                                 ExampleStringListViewModel, SliderViewModel>);

void Log(const std::string& text) { Engine::EngineLog::Write(Engine::EngineLogType::Log, text); }

bool hasExample = false;

}  // namespace

bool HasExample() { return hasExample; }
void ForgetExample() { hasExample = false; }

void ShowExample(std::string_view layout, const UI::BindingSource& viewModel) {
    // Set before anything is loaded, so the flag holds even when Require rejects a missing layout.
    // ReloadLayouts relies on this to reopen the scene once the file has been mended.
    hasExample = true;
    const auto* original = Engine::Resources::Load<SceneObject>(Engine::Format("Workbench/{0}", layout));
    // In the lobby it lies over the screen.
    SceneObject* stage = SceneObject::Find("Stage");
    SceneObject* example =
        Engine::Instantiate(Engine::Require(original), stage ? stage : SceneObject::Find("MainContent"));
    // An empty source leaves the layout unbound, as for "Navigation", whose caller passes {}.
    if (viewModel) UI::View::Show(*example, viewModel);
}

// ---- Navigation ----

/// What the two screens have in common: they log when they open and close.
template <ScreenId id>
struct ExampleScreen : UI::Screen<id> {
    bool ShowChatButton() const override { return false; }

protected:
    void OnActivate() override { Log("Opened " + Letter()); }
    void OnDeactivate() override { Log("Closed " + Letter()); }
    // Only two letters exist: each id other than ExampleA gives "B".
    static std::string Letter() { return id == ScreenId::ExampleA ? "A" : "B"; }
};

// Stands before A, because the command of A constructs one.
struct ExampleBViewModel final : ExampleScreen<ScreenId::ExampleB> {
    std::string Title() const override { return "TestB"; }
    bool ShowCurrencyPanel() const override { return false; }

    static void Fields(auto&& f) { f(Extends<ExampleBViewModel, IScreenViewModel>); }
};

struct ExampleAViewModel final : ExampleScreen<ScreenId::ExampleA> {
    std::string Title() const override { return "TestA"; }
    bool ShowTitle() const override { return false; }
    // The switcher is looked up in the context when the command runs, not when it is made, and
    // each run opens a new B.
    UI::Command OpenBCommand() const {
        return MakeCommand(
            [] { Game::Client::Context().ScreenSwitcher->SwitchToScreen(std::make_shared<ExampleBViewModel>()); });
    }

    static void Fields(auto&& f) {
        f(Extends<ExampleAViewModel, IScreenViewModel>);
        f(Member<&ExampleAViewModel::OpenBCommand>);
    }
};

void ShowNavigationExample() {
    ShowExample("Navigation", {});
    // Can only come after ShowExample, which brings the control. Require stops here if there is
    // none, as the lines below dereference it.
    const auto& navigation = Engine::Require(SceneObject::FindComponent<UI::NavigationControl>()).ViewModel();
    // It lives as long as the shell, which the next scene replaces.
    Game::Client::Context().ScreenSwitcher = navigation.get();
    // Comes after the switcher is set, since the button on A reaches for it through the context.
    navigation->SwitchToScreen(std::make_shared<ExampleAViewModel>());
}

// ---- Buttons ----

/// Can execute once.
class TestCommand final : public UI::ICommand {
public:
    explicit TestCommand(UI::ButtonViewModel& viewModel) : viewModel_(&viewModel) {}

    bool CanExecute() override { return canExecute_; }
    void Execute() override {
        Log("Button was clicked!");
        canExecute_ = false;
        // Announced after canExecute_ has changed, so that whoever reacts by asking CanExecute
        // gets the new answer.
        viewModel_->NotifyViewModelChanged();
    }

private:
    // The view model owns the command through ClickCommand, so a shared_ptr back to it would keep
    // both alive for good.
    Ref<UI::ButtonViewModel> viewModel_;  // which holds this command
    bool canExecute_ = true;
};

/// Fills a button whose panel has no view model.
struct ButtonTestSetup final : Engine::Component {
    Ref<UI::OldButtonControl> Control;

    void OnStart() override {
        const auto button = std::make_shared<UI::ButtonViewModel>();
        // The command needs its view model and the view model its command, so the view model is
        // made first and the command is put in afterwards.
        button->ClickCommand = std::make_shared<TestCommand>(*button);
        button->LabelResourceId = "ui.text.send";
        Control->SetViewModel(button);
    }

    static void Fields(auto&& f) { f(Member<&ButtonTestSetup::Control>); }
};

// ---- Lists ----

std::shared_ptr<ExampleStringListViewModel> ListExample() {
    auto list = std::make_shared<ExampleStringListViewModel>();
    for (const char* text : {"This is an ExampleString.", "This is an other one.", "And this is a third one."})
        list->ListItems.push_back(std::make_shared<ExampleStringListItemViewModel>(text));
    return list;
}

using TableRow = std::array<std::string, 3>;

/// A row that a list view fills by hand.
struct ExampleListItem final : UI::AbstractListItem {
    Ref<Engine::Text> Text1, Text2, Text3;

    void SetSelected(bool) override {}
    // The value must hold exactly a const TableRow*, for any_cast throws on another type, even on
    // a pointer to a row that is not const. ListViewExample takes its addresses from const
    // references, which gives this type.
    void PopulateUI(const std::any& data) override {
        const TableRow& row = *std::any_cast<const TableRow*>(data);
        Text1->SetContent(row[0]);
        Text2->SetContent(row[1]);
        Text3->SetContent(row[2]);
    }
    void OnButtonClicked() { Log("Button clicked!"); }

    static void Fields(auto&& f) {
        f(Member<&ExampleListItem::Text1>);
        f(Member<&ExampleListItem::Text2>);
        f(Member<&ExampleListItem::Text3>);
    }
};

/// On the object of a `ListView`.
class ListViewExample final : public Engine::Component {
public:
    void OnStart() override {
        // The last column falls evenly from 23512 to 7322. The product is formed before the
        // division by 9, so rank 2 gets 23512 - 1798 = 21714 and rank 10 exactly 7322. The names
        // run from Guest.1397 to Guest.4970.
        for (int rank = 1; rank <= 10; ++rank) {
            rows_.push_back({std::to_string(rank), Engine::Format("Guest.{0}", 1000 + rank * 397),
                             std::to_string(23512 - (rank - 1) * (23512 - 7322) / 9)});
        }
        auto& list = Engine::Require(Object()->GetComponent<UI::ListView>());
        std::vector<UI::ListObject> objects;
        // The list gets addresses of elements of rows_, so this waits until all rows are in.
        // Adding one later could move them and leave the list with dangling pointers.
        for (const TableRow& row : rows_) objects.emplace_back(&row);
        list.SetObjects(std::move(objects));
        list.UpdateList(true);
        // Subscribed last, so a selection raised while the list is being filled would not be
        // logged.
        list.OnItemSelected.Add(this, &ListViewExample::OnSelected);
    }

    static void Fields(auto&&) {}

private:
    void OnSelected(int index) {
        // Dropped before the cast, which would turn a negative index into a huge one. Past the
        // last row, at() throws. Index 0 logs "1 - Guest.1397 - 23512".
        if (index < 0) return;
        const TableRow& row = rows_.at(size_t(index));
        Log(row[0] + " - " + row[1] + " - " + row[2]);
    }

    std::vector<TableRow> rows_;
};

std::shared_ptr<UI::AccordionViewModel> AccordionExample() {
    auto accordion = std::make_shared<UI::AccordionViewModel>();
    for (const char* title : {"Category 1", "Category 2", "Category 3"}) {
        const auto item = std::make_shared<UI::AccordionItemViewModel>();
        item->Title = title;
        item->Icon = UI::UserInterfaceResources::Instance()->TankInfoIcon;
        // The command comes from the accordion and is given the item, so a click on one category
        // can change what is selected among all of them.
        item->ClickCommand = accordion->SelectCommand(item);
        accordion->Items.push_back(item);
    }
    // Needs at least one item, as front() on an empty list is undefined.
    accordion->SelectedItem = accordion->Items.front();
    return accordion;
}

// ---- Slider ----

void SliderViewModel::SetSliderValue(float value) {
    // The constructor comes through here too, so a new view model logs its 0.5 before a slider has
    // touched it.
    value_ = value;
    Log(Engine::Format("SlideValue: {0}", value));
}

namespace {
// These types are defined in this source only, so their check has to stand below them. The one at
// the top covers the types of the header.
static_assert(
    Engine::Registered<ExampleAViewModel, ExampleBViewModel, ButtonTestSetup, ExampleListItem, ListViewExample>);
// Pairs the name with the method of ExampleListItem, which nothing here calls directly.
const Engine::AnimationOperation onButtonClicked("OnButtonClicked", &ExampleListItem::OnButtonClicked);
}  // namespace

}  // namespace Vornholt::Dev
