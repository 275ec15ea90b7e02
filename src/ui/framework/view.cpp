/*
 * Runs the life of views and the flow of data into their widgets. A view starts once: it finds its
 * parent, creates its bindings and updates them. From then on a replaced context, an announced
 * change or a new language leads to `UpdateBindings`, which reads each path from `DataContext()`
 * and passes the value to its adapter. Controls register with their parent in `controls_`, and
 * `ForEachHeir` carries changes down to those that show the parent's context.
 */
#include "ui/framework/view.h"

#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/ui/button.h"
#include "nls/nls_adapter.h"

namespace Vornholt::UI {

namespace {

static_assert(Engine::Registered<View, ViewControl>);

Engine::CallbackSet<>& LanguageEvent() { return NLS::NLSAdapter::LocalizationManager().PrimaryLanguageChanged; }

/// Sets a flag for as long as it lives, however its scope is left.
class RaisedFlag {
public:
    explicit RaisedFlag(bool& flag) : flag_(flag) { flag_ = true; }
    ~RaisedFlag() { flag_ = false; }

private:
    bool& flag_;
};

}  // namespace

// ---- Life ----

void View::Show(SceneObject& object, const BindingSource& context) {
    // The contexts come first, so that the views started next read the new one in their first
    // update.
    for (View* view : object.GetComponents<View>()) view->SetDataContext(context);
    StartAllBelow(object);
}

void View::StartAllBelow(SceneObject& object) {
    for (View* view : object.GetComponentsInChildren<View>()) {
        // Checked anew for each view, since starting one may start, expire or deactivate another
        // in the list.
        if (!view->hasStarted_ && !view->IsExpired() && view->IsActive()) Engine::Guarded([view] { view->Start(); });
    }
}

void View::OnWake() { LanguageEvent().Add(this, &View::LanguageChanged); }

void View::OnStart() { Start(); }

void View::Start() {
    // Both `StartAllBelow` and `OnStart` lead here, and the second call does nothing. The flag is
    // set before the work, so a start that fails is not repeated.
    if (std::exchange(hasStarted_, true)) return;
    // Has to precede the bindings: a control without its own context reads through its parent.
    FindParentDataContext();
    CreateBindings();
    UpdateBindings();
}

void View::DestroySignal() {
    // The list is emptied before the walk, so nothing that a control does on its way out can
    // disturb the loop.
    for (const Ref<ViewControl>& control : std::exchange(controls_, {})) {
        if (control) control->DestroySignal();
    }
    ForgetDataContext();
}

void View::OnDestroy() {
    LanguageEvent().Remove(this, &View::LanguageChanged);
    contextChanged_.Reset();
    subscriptions_.clear();
}

// ---- Data contexts ----

void View::SetDataContext(BindingSource context) {
    // After `ForgetDataContext` even an equal context gets through: null set on an idle view
    // compares equal to null, yet still ends the idleness and updates the bindings.
    if (!std::exchange(isIdle_, false) && context == ownContext_) return;
    contextChanged_.Reset();
    const BindingSource old = std::exchange(ownContext_, std::move(context));  // lives until no binding shows it
    if (auto* viewModel = ownContext_.As<GenericViewModel>()) {
        contextChanged_ = viewModel->PropertyChanged.Subscribe([self = Ref<View>(this)] {
            if (self) self->Refresh();
        });
    }
    // Runs before the adapters, so that a `ViewBehaviour` has its typed view model when they are
    // called.
    OnDataContextChanged();
    ForEachHeir(&View::ContextReplaced);
    UpdateBindings();
}

void View::ForgetDataContext() {
    contextChanged_.Reset();
    ownContext_ = nullptr;
    isIdle_ = true;
}

void View::ContextReplaced() {
    OnDataContextChanged();
    UpdateBindings();
    ForEachHeir(&View::ContextReplaced);
}

void View::Refresh() {
    Engine::Guarded([this] { OnDataContextPropertyChanged(); });
    ForEachHeir(&View::Refresh);
}

void View::AnnounceChange() const {
    if (auto* viewModel = DataContext().As<GenericViewModel>()) viewModel->NotifyViewModelChanged();
}

/// View models make many of their texts when they are read.
void View::LanguageChanged() {
    for (View* view : Object()->GetComponentsInChildren<View>(Engine::Include::Inactive)) {
        // Other views than controls hear of it themselves.
        if (view->isIdle_ || !view->DataContext()) continue;
        if (view == this || dynamic_cast<ViewControl*>(view)) Engine::Guarded([view] { view->UpdateBindings(); });
    }
}

void View::ForEachHeir(void (View::*call)()) {
    std::erase(controls_, nullptr);
    const std::vector<Ref<ViewControl>> controls = controls_;  // an update may start or destroy controls
    for (const Ref<ViewControl>& control : controls) {
        // A control with its own context is passed over together with its heirs, as the walk goes
        // on only through the controls it calls.
        if (control && !control->ownContext_ && !control->isIdle_) (control.Get()->*call)();
    }
}

const BindingSource& ViewControl::DataContext() const {
    // Climbs until a view has a context. For a control in a control in a view, where only the view
    // has one, both controls return the view's. The result is a reference into that view, so copy
    // it if the context may change meanwhile.
    return ownContext_ || !parent_ ? ownContext_ : parent_->DataContext();
}

void ViewControl::FindParentDataContext() {
    if (parent_ || !Object()->Parent()) return;
    parent_ = Object()->Parent()->GetComponentInParent<View>(Engine::Include::Inactive);
    if (!parent_) return;
    // A child may start before its parent. Linking the parent first completes the chain, so that
    // the inherited context is found at once.
    parent_->FindParentDataContext();
    parent_->controls_.emplace_back(this);
    // An inherited context never passes through this control's `SetDataContext`, so the hook is
    // called here.
    if (!ownContext_ && DataContext()) OnDataContextChanged();
}

void ViewControl::DestroySignal() {
    View::DestroySignal();
    parent_ = nullptr;
}

// ---- Bindings ----

void View::AddBinding(const BindingSpecification& specification, std::function<void(const BoundValue&)> adapter) {
    using enum BindingSpecification::BindingType;
    PropertyPath path(specification.Operand());
    if (specification.Type() == Reflection)
        bindings_.push_back({std::move(path), std::move(adapter)});
    else if (specification.Type() == ViewReflection)
        path.Read(BindingSource(this), adapter);
}

void View::UpdateBindings() {
    for (Binding& binding : bindings_) {
        // An adapter may write back and so announce a change that leads here again. The flag skips
        // the binding already at work while the others update. Flag and loop refer into
        // `bindings_`, so no adapter may add a binding.
        if (binding.IsUpdating || IsExpired()) continue;
        const RaisedFlag updating(binding.IsUpdating);
        // The change may have come with a message of the lobby, whose link a failure would close.
        Engine::Guarded([&] { binding.Path.Read(DataContext(), binding.Adapter); });
    }
}

void View::BindCondition(const Bound<Condition>& specification, std::function<void(bool)> adapter) {
    Bind(specification, [adapter = std::move(adapter), inverted = specification.IsInverted()](Condition condition) {
        // With "!" in front, a condition that holds gives true != true, which is false; one that
        // does not gives true.
        adapter(condition.Holds != inverted);
    });
}

void View::BindCommand(const Bound<Command>& specification, Engine::Button& button) {
    if (specification.Type() == BindingSpecification::BindingType::None) return;
    // Click handler and binding share this cell: the button is subscribed to once, and each update
    // only swaps the command in it.
    const auto bound = std::make_shared<Command>();
    Keep(button.Click.Subscribe([this, bound] {
        // The command may replace itself and the context that it works on.
        const Command command = *bound;
        const BindingSource context = DataContext();
        if (command) command->Execute();
    }));
    Bind(specification, [bound, button = Ref<Engine::Button>(&button)](const Command& command) {
        *bound = command;
        // `CanExecute` is asked only when the binding updates, so the context must announce a
        // change for the button to follow. A null command disables it.
        if (button) button->SetInteractable(command && command->CanExecute());
    });
}

}  // namespace Vornholt::UI
