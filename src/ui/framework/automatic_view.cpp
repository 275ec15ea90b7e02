#include "ui/framework/automatic_view.h"

#include "client/context/navigation.h"
#include "engine/core/field_table.h"
#include "engine/core/require.h"
#include "engine/core/scene_object.h"
#include "engine/core/text.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"

namespace Vornholt::UI {

namespace {
static_assert(Engine::Registered<AutomaticView>);
}

void AutomaticView::CreateBindings() {
    const Engine::RecordView viewModel = DataContext().Record();
    if (!viewModel.Fields) return;
    Heading->SetContent(std::string(viewModel.ClassName));
    for (const Engine::Field& field : *viewModel.Fields) {
        const bool isForTheShell = Engine::TypeOf<IScreenViewModel>().Fields().Find(field.Name);
        if (!isForTheShell || field.Name == "Entries") AddField(field);
    }
}

void AutomaticView::AddField(const Engine::Field& field) {
    const std::string name(field.Name);
    const auto line = [&] {
        return
            [text = AddLine(), name](const auto& value) { text->SetContent(Engine::Format("{0}: {1}", name, value)); };
    };
    if (BoundType<Command>::Accepts(*field.Value)) {
        SceneObject* button = Instantiate(*CommandTemplate, Commands.Get());
        button->SetName(name);
        Engine::Require(button->GetComponentInChildren<Engine::Text>()).SetContent(name);
        BindCommand(name, Engine::Require(button->GetComponent<Engine::Button>()));
    } else if (BoundType<Printable>::Accepts(*field.Value)) {
        Bind<Printable>(name, [show = line()](const Printable& value) { show(value.Text); });
    } else if (BoundType<bool>::Accepts(*field.Value)) {
        Bind<bool>(name, line());
    } else if (field.Value->Kind == Engine::ValueKind::List) {
        Bind<int32_t>(name + ".Count", line());
    }
}

Ref<Engine::Text> AutomaticView::AddLine() {
    return Instantiate(*ValueTemplate, Values.Get())->GetComponent<Engine::Text>();
}

}  // namespace Vornholt::UI
