#pragma once

#include "client/context/highlight_manager.h"
#include "client/context/navigation.h"
#include "ui/framework/view.h"

// The layers of the lobby's shell. Each follows one property and shows the layout of the view model there, made anew
// for every view model. One without layout gets the automatic view.
namespace Vornholt::UI {

class PresenterControl : public ViewControl {
public:
    Bound<BindingSource> ViewModel;

    /// Null while nothing is shown.
    SceneObject* Instance() const { return instance_.Get(); }

    /// Builds the layout of what is shown once more, for authors who have changed it.
    void ShowAnew() { OnViewModelReplaced(); }

    void CreateBindings() override;

    static void Fields(auto&& f) {
        f(Extends<PresenterControl, ViewControl>);
        f(Member<&PresenterControl::ViewModel>);
    }

protected:
    virtual void OnViewModelReplaced() = 0;
    /// Destroys what is shown and builds the layout of the present view model; a failure is logged.
    template <class ViewModelType, class Id>
    void Rebuild(Id (ViewModelType::*idOf)() const, const char* logger, const char* failure);

private:
    BindingSource viewModel_;
    Ref<SceneObject> instance_;
};

/// Builds its screen a frame later, behind the loading indicator.
class ScreenPresenterControl final : public PresenterControl {
public:
    static void Fields(auto&& f) { f(Extends<ScreenPresenterControl, PresenterControl>); }

private:
    void OnViewModelReplaced() override;
};

class PopUpPresenterControl final : public PresenterControl {
public:
    static void Fields(auto&& f) { f(Extends<PopUpPresenterControl, PresenterControl>); }

private:
    void OnViewModelReplaced() override;
};

class HighlightPresenterControl final : public PresenterControl {
public:
    static void Fields(auto&& f) { f(Extends<HighlightPresenterControl, PresenterControl>); }

private:
    void OnViewModelReplaced() override;
};

}  // namespace Vornholt::UI
