/*
 * Carries bound values from a view's data context into the scene: each `CreateBindings` registers
 * a callback that applies a new value to objects, rectangles or components. `ViewPresenterControl`
 * and `GenericPlaceholder` also prepare an object in `OnWake`. The presenter's must run before
 * `Present`, which uses the view it found or made.
 */
#include "ui/framework/layout_controls.h"

#include "engine/core/field_table.h"
#include "engine/ui/layout.h"
#include "ui/framework/display_controls.h"

namespace Vornholt::UI {

using Engine::Rectangle;

namespace {
static_assert(Engine::Registered<HideControl, EnableControl, RectTransformChangerControl, GridCellSizeControl,
                                 ThresholdOffsetXControl, RenameWorldObjectControl, SwitchControl, ViewPresenterControl,
                                 GenericPlaceholder>);
}

void HideControl::CreateBindings() { BindCondition(Binding, Adapters::Active(Object())); }

void EnableControl::CreateBindings() {
    BindCondition(Enable, [this](bool enabled) {
        for (const Ref<Component>& control : Controls) {
            if (control) control->SetEnabled(enabled);
        }
        for (const Ref<SceneObject>& object : WorldObjects) Adapters::Active(object)(enabled);
    });
}

void RectTransformChangerControl::CreateBindings() {
    // Must come before the binding, whose captures already read the rectangle's offsets.
    if (!WorldObject) WorldObject = &Rectangle::Of(*Object());
    // `min` and `max` keep the layout's offsets as they are at binding time. `isMoved` drops
    // repeats: for false, true, true, false only the second and the last value move the corners.
    BindCondition(Enable, [this, min = WorldObject->LowerLeftOffset(), max = WorldObject->UpperRightOffset(),
                           isMoved = false](bool holds) mutable {
        if (!WorldObject || holds == std::exchange(isMoved, holds)) return;
        WorldObject->SetLowerLeftOffset(holds ? TrueOffsetMin : min);
        WorldObject->SetUpperRightOffset(holds ? TrueOffsetMax : max);
    });
}

void GridCellSizeControl::CreateBindings() {
    Bind(CellSize, [this](Vector2 size) {
        if (auto* grid = Object()->GetComponent<Engine::GridLayout>()) grid->SetCellSize(size);
    });
}

void ThresholdOffsetXControl::CreateBindings() {
    Bind(X, [this](float share) {
        // A share of 0.25 on a bar 200 wide gives x = 50. Shares are not clamped, and NaN or
        // infinity leaves the position alone.
        if (std::isfinite(share)) Rectangle::Of(*Object()).SetAnchoredPosition({ProgressBar->Size().X * share, 0});
    });
}

void RenameWorldObjectControl::CreateBindings() {
    Bind(Name, [this](const std::string& name) {
        if (!name.empty()) Object()->SetName(name);
    });
}

void SwitchControl::CreateBindings() {
    Bind(Index, [this](int32_t index) {
        Destroy(shown_.Get());
        shown_ = Instantiate(*Engine::At(Options, index), Object());
        Show(*shown_, DataContext());
    });
}

void ViewPresenterControl::OnWake() {
    // A view already in the layout is used as it is; a template is copied first.
    viewInstance_ = IsAlreadyInstantiated(*ViewTemplate, Object())
                        ? ViewTemplate
                        : Ref<View>(Instantiate(*ViewTemplate->Object(), Object())->GetComponent<View>());
}

void ViewPresenterControl::CreateBindings() {
    Bind(ViewModel, [this](const BindingSource& context) { Present(context); });
}

void ViewPresenterControl::Present(const BindingSource& context) {
    if (viewInstance_->Object() == Object()) {
        viewInstance_->SetDataContext(context);  // the presenter keeps the context that it reads from
    } else {
        Show(*viewInstance_->Object(), context);
    }
}

void GenericPlaceholder::OnWake() { substitute_ = Instantiate(*Template, Object()); }

}  // namespace Vornholt::UI
