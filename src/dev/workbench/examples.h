#pragma once

#include <string>

#include "client/context/generic_view_model.h"
#include "ui/framework/binding_source.h"
#include "ui/widgets/tab_strips.h"

// The smallest uses of data binding and of some widgets. Their layouts are in assets/Workbench/.
namespace Vornholt::Dev {

/// Puts the layout on the stage, with a view model.
void ShowExample(std::string_view layout, const UI::BindingSource& viewModel);
/// Whether the open scene shows one, or would if its layout had no mistake.
bool HasExample();
void ForgetExample();

// Two screens: A has a button that opens B, and the shell a button that leads back.
void ShowNavigationExample();

struct ReflectionTestControlViewModel final : UI::GenericViewModel {
    std::string TestText = "It does work!";

    static void Fields(auto&& f) {
        f(UI::Extends<ReflectionTestControlViewModel, GenericViewModel>);
        f(UI::Member<&ReflectionTestControlViewModel::TestText>);
    }
};

struct ExampleStringListItemViewModel final : UI::GenericViewModel {
    explicit ExampleStringListItemViewModel(std::string text = "Initial Value") : ExampleString(std::move(text)) {}

    std::string ExampleString;

    static void Fields(auto&& f) {
        f(UI::Extends<ExampleStringListItemViewModel, GenericViewModel>);
        f(UI::Member<&ExampleStringListItemViewModel::ExampleString>);
    }
};

struct ExampleStringListViewModel final : UI::GenericViewModel {
    std::vector<std::shared_ptr<ExampleStringListItemViewModel>> ListItems;

    static void Fields(auto&& f) {
        f(UI::Extends<ExampleStringListViewModel, GenericViewModel>);
        f(UI::Member<&ExampleStringListViewModel::ListItems>);
    }
};
std::shared_ptr<ExampleStringListViewModel> ListExample();

std::shared_ptr<UI::AccordionViewModel> AccordionExample();

/// Each assignment is logged, also those of the slider that is bound to it.
class SliderViewModel final : public UI::GenericViewModel {
public:
    SliderViewModel() { SetSliderValue(0.5f); }

    float SliderValue() const { return value_; }
    void SetSliderValue(float value);

    static void Fields(auto&& f) {
        f(UI::Extends<SliderViewModel, GenericViewModel>);
        f(UI::Member<&SliderViewModel::SliderValue>, &SliderViewModel::SetSliderValue);
    }

private:
    float value_ = 0;
};

}  // namespace Vornholt::Dev
