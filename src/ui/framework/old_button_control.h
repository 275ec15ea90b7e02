#pragma once

#include "engine/render/sprite.h"
#include "ui/framework/layout_controls.h"
#include "ui/framework/skins.h"

// A button that code fills through a view model of its own, for panels that have none.
namespace Vornholt::UI {

/// Changes show with its `NotifyViewModelChanged`.
struct ButtonViewModel final : GenericViewModel {
    Command ClickCommand;
    std::string LabelResourceId;
    Ref<Engine::Sprite> Icon;

    static void Fields(auto&& f) {
        f(Extends<ButtonViewModel, GenericViewModel>);
        f(Member<&ButtonViewModel::ClickCommand>);
        f(Member<&ButtonViewModel::LabelResourceId>);
        f(Member<&ButtonViewModel::Icon>);
    }
};

struct OldButtonControl final : ViewBehaviour<ButtonViewModel> {
    Ref<Engine::Button> Button;
    Ref<NLS::NLSText> Label;
    Ref<Engine::Image> Icon;

    void CreateBindings() override;

    static void Fields(auto&& f) {
        f(Extends<OldButtonControl, ViewBehaviour>);
        f(Member<&OldButtonControl::Button>);
        f(Member<&OldButtonControl::Label>);
        f(Member<&OldButtonControl::Icon>);
    }
};

/// Its template has an `OldButtonControl`.
struct ButtonPlaceholder final : GenericPlaceholder {
    Ref<Engine::Sprite> Icon;
    std::string Label;  // a resource id

    OldButtonControl& ButtonControl() const;

    void OnWake() override;

    static void Fields(auto&& f) {
        f(Extends<ButtonPlaceholder, GenericPlaceholder>);
        f(Member<&ButtonPlaceholder::Icon>);
        f(Member<&ButtonPlaceholder::Label>);
    }
};

}  // namespace Vornholt::UI
