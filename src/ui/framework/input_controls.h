#pragma once

#include "engine/math/vector.h"
#include "engine/render/sprite.h"
#include "net/common/shop.h"
#include "ui/framework/skins.h"

// Controls that the player works. What he changes is written back into the bound property.
namespace Vornholt::UI {

struct ButtonControl final : SkinnedControl<ButtonSkin> {
    Bound<Command> Click;
    Bound<std::string> Label;  // a resource id
    Bound<Ref<Engine::Sprite>> Icon;

    void CreateBindings() override;

    static void Fields(auto&& f) {
        f(Extends<ButtonControl, SkinnedControl>);
        f(Member<&ButtonControl::Click>);
        f(Member<&ButtonControl::Label>);
        f(Member<&ButtonControl::Icon>);
    }
};

struct BuyButtonControl final : SkinnedControl<BuyButtonSkin> {
    Bound<std::string> Label;  // a resource id
    Bound<Printable> PriceValue;
    Bound<Common::ShopCurrency> Currency;
    Bound<Ref<Engine::Sprite>> CurrencyIcon;  // in place of `Currency`
    Bound<Command> PurchaseCommand;

    void CreateBindings() override;

    static void Fields(auto&& f) {
        f(Extends<BuyButtonControl, SkinnedControl>);
        f(Member<&BuyButtonControl::Label>);
        f(Member<&BuyButtonControl::PriceValue>);
        f(Member<&BuyButtonControl::Currency>);
        f(Member<&BuyButtonControl::CurrencyIcon>);
        f(Member<&BuyButtonControl::PurchaseCommand>);
    }
};

struct InputFieldControl final : SkinnedControl<InputFieldSkin> {
    Bound<std::string> Text;
    Bound<Command> Confirm;    // by the enter key, after which the player can write on
    bool WritesFirst = false;  // what is typed goes here before anything was tapped

    void ClearInput();
    void CreateBindings() override;

    static void Fields(auto&& f) {
        f(Extends<InputFieldControl, SkinnedControl>);
        f(Member<&InputFieldControl::Text>);
        f(Member<&InputFieldControl::Confirm>);
        f(Member<&InputFieldControl::WritesFirst>);
    }

private:
    Command confirm_;
};

struct SliderControl final : SkinnedControl<SliderSkin> {
    Bound<float> Value;
    bool OneWay = false;

    void CreateBindings() override;

    static void Fields(auto&& f) {
        f(Extends<SliderControl, SkinnedControl>);
        f(Member<&SliderControl::Value>);
        f(Member<&SliderControl::OneWay>);
    }
};

struct ToggleControl final : SkinnedControl<ToggleSkin> {
    Bound<bool> IsOn;
    Bound<std::string> Label;  // a resource id
    Bound<Condition> Interactable;

    void CreateBindings() override;

    static void Fields(auto&& f) {
        f(Extends<ToggleControl, SkinnedControl>);
        f(Member<&ToggleControl::IsOn>);
        f(Member<&ToggleControl::Label>);
        f(Member<&ToggleControl::Interactable>);
    }
};

/// The normalized position of the scroll view on its object; y is 1 at the top. While it is 0 the view follows the end
/// of a list that grows; else the rows on the screen stay where they are. A list that fits shows its end, too.
struct ScrollPositionBinding final : ViewControl {
    Bound<Vector2> Position;

    void CreateBindings() override;

    static void Fields(auto&& f) {
        f(Extends<ScrollPositionBinding, ViewControl>);
        f(Member<&ScrollPositionBinding::Position>);
    }

private:
    Vector2 position_{-1, -1};  // as the view model knows it
};

/// Brings the scroll view on its object back to the top when another tab or filter is chosen.
struct ScrollToTopControl final : ViewControl {
    Bound<int32_t> Tab;

    void CreateBindings() override;

    static void Fields(auto&& f) {
        f(Extends<ScrollToTopControl, ViewControl>);
        f(Member<&ScrollToTopControl::Tab>);
    }

private:
    int32_t tab_ = 0;
};

}  // namespace Vornholt::UI
