#pragma once

#include "engine/ui/button.h"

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
        f("Icon", &ExtendedButton::Icon);
        f("IconHighlightedSprite", &ExtendedButton::IconHighlightedSprite);
        f("IconPressedSprite", &ExtendedButton::IconPressedSprite);
        f("IconDisabledSprite", &ExtendedButton::IconDisabledSprite);
    }

protected:
    void ShowState(LookState state) override;
};

}  // namespace Vornholt::UI
