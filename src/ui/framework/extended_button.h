#pragma once

#include "engine/ui/button.h"
#include "game/core/engine_names.h"

namespace Engine {
class Image;
}

namespace Vornholt::UI {

/// A button with an icon that follows its state.
class ExtendedButton final : public Engine::Button {
public:
    Engine::Ref<Engine::Image> Icon;
    // Shown by the icon in these states; none: its own picture.
    Engine::Ref<Engine::Sprite> IconHighlightedSprite, IconPressedSprite, IconDisabledSprite;

    /// Pictures of the icon give way to those of the same names in the asset bundles.
    void GetIconsFromBundle();

    static void Fields(auto&& f) {
        f(Engine::Extends<ExtendedButton, Engine::Button>);
        f(Member<&ExtendedButton::Icon>);
        f(Member<&ExtendedButton::IconHighlightedSprite>);
        f(Member<&ExtendedButton::IconPressedSprite>);
        f(Member<&ExtendedButton::IconDisabledSprite>);
    }

protected:
    void ShowState(LookState state) override;
};

}  // namespace Vornholt::UI
