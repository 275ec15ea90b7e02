#pragma once

#include <vector>

#include "engine/math/vector.h"
#include "engine/ui/rectangle.h"
#include "ui/framework/view.h"

// Controls that show, hide, move and name parts of a layout.
namespace Vornholt::UI {

/// Its object is active while the condition holds: `<HideControl Binding="!IsBusy"/>`. The object must be active in
/// the layout, or the control never starts.
struct HideControl final : ViewControl {
    Bound<Condition> Binding;

    void CreateBindings() override;

    static void Fields(auto&& f) {
        f(Extends<HideControl, ViewControl>);
        f(Member<&HideControl::Binding>);
    }
};

/// Enables components and activates objects while a condition holds.
struct EnableControl final : ViewControl {
    Bound<Condition> Enable;
    std::vector<Ref<SceneObject>> WorldObjects;
    std::vector<Ref<Component>> Controls;

    void CreateBindings() override;

    static void Fields(auto&& f) {
        f(Extends<EnableControl, ViewControl>);
        f(Member<&EnableControl::Enable>);
        f(Member<&EnableControl::WorldObjects>);
        f(Member<&EnableControl::Controls>);
    }
};

/// While the condition holds, the corners of its rectangle have other offsets than in the layout.
struct RectTransformChangerControl final : ViewControl {
    Bound<Condition> Enable;
    Ref<Engine::Rectangle> WorldObject;  // none: its own
    Vector2 TrueOffsetMin, TrueOffsetMax;

    void CreateBindings() override;

    static void Fields(auto&& f) {
        f(Extends<RectTransformChangerControl, ViewControl>);
        f(Member<&RectTransformChangerControl::Enable>);
        f(Member<&RectTransformChangerControl::WorldObject>);
        f(Member<&RectTransformChangerControl::TrueOffsetMin>);
        f(Member<&RectTransformChangerControl::TrueOffsetMax>);
    }
};

/// Sets the cell size of the grid on its object.
struct GridCellSizeControl final : ViewControl {
    Bound<Vector2> CellSize;

    void CreateBindings() override;

    static void Fields(auto&& f) {
        f(Extends<GridCellSizeControl, ViewControl>);
        f(Member<&GridCellSizeControl::CellSize>);
    }
};

/// Puts its object at a share of a bar's width.
struct ThresholdOffsetXControl final : ViewControl {
    Bound<float> X;
    Ref<Engine::Rectangle> ProgressBar;

    void CreateBindings() override;

    static void Fields(auto&& f) {
        f(Extends<ThresholdOffsetXControl, ViewControl>);
        f(Member<&ThresholdOffsetXControl::X>);
        f(Member<&ThresholdOffsetXControl::ProgressBar>);
    }
};

/// Names its object, so that a tutorial can point at it. An empty name is ignored.
struct RenameWorldObjectControl final : ViewControl {
    Bound<std::string> Name;

    void CreateBindings() override;

    static void Fields(auto&& f) {
        f(Extends<RenameWorldObjectControl, ViewControl>);
        f(Member<&RenameWorldObjectControl::Name>);
    }
};

/// Shows one of several templates below its object, made anew at every update.
struct SwitchControl final : ViewControl {
    Bound<int32_t> Index;
    std::vector<Ref<SceneObject>> Options;

    void CreateBindings() override;

    static void Fields(auto&& f) {
        f(Extends<SwitchControl, ViewControl>);
        f(Member<&SwitchControl::Index>);
        f(Member<&SwitchControl::Options>);
    }

private:
    Ref<SceneObject> shown_;
};

/// Gives a view a property as its data context. The view stands on an object directly below, or is a template.
class ViewPresenterControl final : public ViewControl {
public:
    Bound<BindingSource> ViewModel;
    Ref<View> ViewTemplate;

    View* ViewInstance() const { return viewInstance_.Get(); }
    /// In place of a binding.
    void Present(const BindingSource& context);

    void OnWake() override;
    void CreateBindings() override;

    static void Fields(auto&& f) {
        f(Extends<ViewPresenterControl, ViewControl>);
        f(Member<&ViewPresenterControl::ViewModel>);
        f(Member<&ViewPresenterControl::ViewTemplate>);
    }

private:
    Ref<View> viewInstance_;
};

/// Puts a copy of a template below its object when it wakes.
class GenericPlaceholder : public Component {
public:
    Ref<SceneObject> Template;

    SceneObject* Substitute() const { return substitute_.Get(); }

    void OnWake() override;

    static void Fields(auto&& f) { f(Member<&GenericPlaceholder::Template>); }

private:
    Ref<SceneObject> substitute_;
};

}  // namespace Vornholt::UI
