#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/component.h"
#include "engine/core/event.h"
#include "ui/framework/bound.h"
#include "ui/framework/property_path.h"

namespace Engine {
class Button;
}

namespace Vornholt::UI {

class ViewControl;

/// Shows a data context: its bindings copy properties into widgets whenever the context is replaced or announces a
/// change, and when the language changes. Controls below it in the tree share its context.
///
/// A binding that fails is logged, and the others still update.
class View : public Component {
public:
    /// The class of the data context. `./test content` checks the paths of the layout against it.
    std::string Model;

    /// Gives every view on the object this context, and starts what is below it at once instead of in the next frame,
    /// so that no unbound widget is ever seen.
    static void Show(SceneObject& object, const BindingSource& context);
    static void StartAllBelow(SceneObject& object);

    virtual const BindingSource& DataContext() const { return ownContext_; }
    /// Nothing happens when it is the same object.
    void SetDataContext(BindingSource context);
    /// Lets go of its own context; the widgets stay as they are.
    void ForgetDataContext();
    void UpdateBindings();
    /// What happens when the context announces a change.
    void Refresh();

    /// Comes before a screen is destroyed, to the innermost controls first: they give back what they took from the
    /// pool, and all let go of their contexts.
    virtual void DestroySignal();

    void OnWake() override;
    void OnStart() override;
    void OnDestroy() override;

    static void Fields(auto&& f) { f(Member<&View::Model>); }

protected:
    template <class T>
    using Adapter = std::type_identity_t<std::function<void(const T&)>>;

    /// Once, at the start: the place to call `Bind`.
    virtual void CreateBindings() {}
    /// Another object has become the context; the bindings still show the old one.
    virtual void OnDataContextChanged() {}
    /// The context has announced a change.
    virtual void OnDataContextPropertyChanged() { UpdateBindings(); }

    /// The adapter gets the value at every update: `Bind<float>("Progress", [this](float share) { … })`.
    template <class T>
    void Bind(const Bound<T>& specification, Adapter<T> adapter) {
        using Type = BoundType<Carried<T>>;
        if (specification.Type() == BindingSpecification::BindingType::Fix) {
            return adapter(static_cast<T>(Type::Parse(specification.Operand())));
        }
        AddBinding(specification,
                   [adapter](const BoundValue& value) { adapter(static_cast<T>(Type::Convert(value))); });
    }
    /// Minds the "!" in front of the path.
    void BindCondition(const Bound<Condition>& specification, std::function<void(bool)> adapter);
    /// The button runs the command, and is interactable while that can execute.
    void BindCommand(const Bound<Command>& specification, Engine::Button& button);

    /// Sets the property at the path to what the player chose, and announces the change. A property with a setter
    /// announces it itself, or does not, as for a text field beside a long list.
    template <class T>
    void WriteBack(const Bound<T>& specification, const std::type_identity_t<T>& value) {
        if (WriteSilently(specification, value)) AnnounceChange();
    }
    /// Announces nothing, for what changes in every frame. True when somebody should.
    template <class T>
    bool WriteSilently(const Bound<T>& specification, const std::type_identity_t<T>& value) {
        if (specification.Type() != BindingSpecification::BindingType::Reflection) return false;
        return PropertyPath(specification.Operand()).Write(DataContext(), static_cast<Carried<T>>(value));
    }
    /// Holds the subscription until the view is destroyed.
    void Keep(Engine::Subscription subscription) { subscriptions_.push_back(std::move(subscription)); }

private:
    friend class ViewControl;

    struct Binding {
        PropertyPath Path;
        std::function<void(const BoundValue&)> Adapter;
        bool IsUpdating = false;
    };

    virtual void FindParentDataContext() {}
    void Start();
    void AddBinding(const BindingSpecification& specification, std::function<void(const BoundValue&)> adapter);
    /// Calls it for the controls that show this view's context.
    void ForEachHeir(void (View::*call)());
    void ContextReplaced();
    void AnnounceChange() const;
    void LanguageChanged();

    BindingSource ownContext_;
    Engine::Subscription contextChanged_;
    std::vector<Binding> bindings_;
    std::vector<Engine::Subscription> subscriptions_;
    std::vector<Ref<ViewControl>> controls_;  // those whose parent it is
    bool hasStarted_ = false;
    bool isIdle_ = false;  // from `ForgetDataContext` to the next context
};

/// A view that, without a context of its own, shows that of the nearest view above its object.
class ViewControl : public View {
public:
    const BindingSource& DataContext() const override;

    void DestroySignal() override;
    void OnWake() override {}

    static void Fields(auto&& f) { f(Extends<ViewControl, View>); }

private:
    void FindParentDataContext() override;

    Ref<View> parent_;
};

/// A view with a view model of a known class, for code that fills widgets or binds them itself. It begins with a new
/// one where the class allows that; a data context of the class takes its place.
template <class ViewModelType>
class ViewBehaviour : public View {
public:
    const std::shared_ptr<ViewModelType>& ViewModel() const { return viewModel_; }
    void SetViewModel(const std::shared_ptr<ViewModelType>& viewModel) { SetDataContext(viewModel); }

    void OnWake() override {
        View::OnWake();
        if constexpr (std::is_default_constructible_v<ViewModelType>) {
            if (!DataContext()) SetViewModel(std::make_shared<ViewModelType>());
        }
    }

    static void Fields(auto&& f) { f(Extends<ViewBehaviour, View>); }

protected:
    void OnDataContextChanged() override { viewModel_ = DataContext().template Shared<ViewModelType>(); }

private:
    std::shared_ptr<ViewModelType> viewModel_;
};

}  // namespace Vornholt::UI
