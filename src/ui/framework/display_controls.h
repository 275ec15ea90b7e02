#pragma once

#include "engine/core/time.h"
#include "engine/math/color.h"
#include "engine/render/material.h"
#include "engine/render/sprite.h"
#include "net/common/shop.h"
#include "ui/framework/skins.h"

// Controls that show something and take no input. Each `Bound` field is an attribute in the layout.
namespace Vornholt::UI {

/// `<Text style="body"/><TextControl Label="PlayerName"/>`
struct TextControl final : SkinnedControl<TextSkin> {
    Bound<Printable> Label;
    Bound<int32_t> Currency;          // an amount; a large one as "12m"
    Bound<Engine::DateTime> Premium;  // an end, as "30d"
    Bound<Color> LabelColor;

    void CreateBindings() override;

    static void Fields(auto&& f) {
        f(Extends<TextControl, SkinnedControl>);
        f(Member<&TextControl::Label>);
        f(Member<&TextControl::Currency>);
        f(Member<&TextControl::Premium>);
        f(Member<&TextControl::LabelColor>);
    }
};

/// Shows the text of a resource id. What is no id is shown as it is; an empty one changes nothing.
struct NLSTextControl final : SkinnedControl<NLSTextSkin> {
    Bound<std::string> Label;

    void CreateBindings() override;

    static void Fields(auto&& f) {
        f(Extends<NLSTextControl, SkinnedControl>);
        f(Member<&NLSTextControl::Label>);
    }
};

struct InfoBoxControl final : SkinnedControl<InfoBoxSkin> {
    Bound<std::string> Text;  // a resource id

    void CreateBindings() override;

    static void Fields(auto&& f) {
        f(Extends<InfoBoxControl, SkinnedControl>);
        f(Member<&InfoBoxControl::Text>);
    }
};

/// Binds the image on its object. Without a sprite the image shows the `DefaultSprite`, or nothing.
struct ImageControl final : ViewControl {
    Bound<Ref<Engine::Sprite>> Sprite;
    Ref<Engine::Sprite> DefaultSprite;
    Bound<Common::ShopCurrency> Currency;  // shows its icon
    Bound<Engine::Color> Color;
    Bound<Ref<Engine::Material>> Material;
    Bound<float> FillAmount;

    void CreateBindings() override;

    static void Fields(auto&& f) {
        f(Extends<ImageControl, ViewControl>);
        f(Member<&ImageControl::Sprite>);
        f(Member<&ImageControl::DefaultSprite>);
        f(Member<&ImageControl::Currency>);
        f(Member<&ImageControl::Color>);
        f(Member<&ImageControl::Material>);
        f(Member<&ImageControl::FillAmount>);
    }
};

struct ProgressBarControl final : SkinnedControl<ProgressBarSkin> {
    Bound<float> ProgressBar;
    Bound<Color> ProgressBarColor;
    Bound<std::string> ProgressBarLabel;  // a resource id

    void CreateBindings() override;

    static void Fields(auto&& f) {
        f(Extends<ProgressBarControl, SkinnedControl>);
        f(Member<&ProgressBarControl::ProgressBar>);
        f(Member<&ProgressBarControl::ProgressBarColor>);
        f(Member<&ProgressBarControl::ProgressBarLabel>);
    }
};

/// A badge: its skin is seen while the count is above zero.
struct NotificationControl final : SkinnedControl<NotificationSkin> {
    Bound<int32_t> Count;

    void CreateBindings() override;

    static void Fields(auto&& f) {
        f(Extends<NotificationControl, SkinnedControl>);
        f(Member<&NotificationControl::Count>);
    }
};

struct CurrencyPanelControl final : SkinnedControl<CurrencyPanelSkin> {
    Bound<Engine::DateTime> Premium;
    Bound<int32_t> BattlePoints, BraskPoints;

    void CreateBindings() override;

    static void Fields(auto&& f) {
        f(Extends<CurrencyPanelControl, SkinnedControl>);
        f(Member<&CurrencyPanelControl::Premium>);
        f(Member<&CurrencyPanelControl::BattlePoints>);
        f(Member<&CurrencyPanelControl::BraskPoints>);
    }
};

/// What the controls share with views that bind in code.
namespace Adapters {
std::function<void(const std::string&)> ResourceId(Ref<NLS::NLSText> label);
std::function<void(const Printable&)> Text(Ref<Engine::Text> text);
std::function<void(const int32_t&)> Currency(Ref<Engine::Text> text);
/// Without a sprite the image is switched off, since it would show a plain area.
std::function<void(const Ref<Engine::Sprite>&)> Sprite(Ref<Engine::Image> image, Ref<Engine::Sprite> otherwise = {});
std::function<void(const Common::ShopCurrency&)> CurrencyIcon(Ref<Engine::Image> image);
/// Activates an object, and starts the controls below it.
std::function<void(bool)> Active(Ref<SceneObject> object);
}  // namespace Adapters

}  // namespace Vornholt::UI
