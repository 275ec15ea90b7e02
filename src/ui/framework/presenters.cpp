/*
 * Shows the layout that belongs to a bound view model. The binding stores a new model and calls
 * OnViewModelReplaced, where each presenter runs Rebuild with its own id getter and log texts:
 * directly for pop-ups and highlights, from a callback of the loading indicator for screens.
 */
#include "ui/framework/presenters.h"

#include "engine/core/field_table.h"
#include "engine/core/log.h"
#include "engine/core/require.h"
#include "engine/core/scene_object.h"
#include "engine/core/text.h"
#include "ui/framework/interface_resources.h"
#include "ui/framework/loading_indicator.h"

namespace Vornholt::UI {

namespace {
static_assert(Engine::Registered<ScreenPresenterControl, PopUpPresenterControl, HighlightPresenterControl>);
}

void PresenterControl::CreateBindings() {
    Bind(ViewModel, [this](const BindingSource& viewModel) {
        // The same view model again keeps its layout; ShowAnew goes around this check.
        if (viewModel == viewModel_) return;
        viewModel_ = viewModel;
        OnViewModelReplaced();
    });
}

template <class ViewModelType, class Id>
void PresenterControl::Rebuild(Id (ViewModelType::*idOf)() const, const char* logger, const char* failure) {
    // The old layout goes even if no new one follows, so a null model or Id::None leaves the layer
    // empty.
    Destroy(instance_.Get());
    const auto viewModel = viewModel_.Shared<ViewModelType>();
    const Id id = viewModel ? (*viewModel.*idOf)() : Id::None;
    if (id == Id::None) return;
    try {
        const auto resources = MetaGameInterfaceResources::Instance();
        const SceneObject* layout = resources->TemplateOf(id);
        instance_ = Instantiate(layout ? *layout : *resources->AutomaticView, Object());
        Show(*instance_, viewModel);
    } catch (const std::exception& cause) {
        Logger::Get(logger).Error(failure + Engine::ToText(id), cause);
    }
}

void ScreenPresenterControl::OnViewModelReplaced() {
    // The presenter may be gone when the callback runs, hence the Ref. Rebuild reads viewModel_
    // only then, so after two quick changes the later model is built.
    LoadingIndicator::Current().ShowLoadingIndicator([self = Ref<ScreenPresenterControl>(this)] {
        if (!self) return;
        // The old view must get its signal before Rebuild destroys its object.
        if (auto* view = self->Instance() ? self->Instance()->GetComponent<View>() : nullptr) view->DestroySignal();
        self->Rebuild(&IScreenViewModel::ScreenId, "ScreenPresenterControl", "couldn't create screen ");
    });
}

void PopUpPresenterControl::OnViewModelReplaced() {
    Rebuild(&IPopUpViewModel::PopUpId, "PopUpPresenterAdapter", "couldn't create popUp ");
}

void HighlightPresenterControl::OnViewModelReplaced() {
    Rebuild(&IHighlightViewModel::HighlightId, "HighlightPresenterAdapter", "Couldn't create Highlight ");
}

}  // namespace Vornholt::UI
