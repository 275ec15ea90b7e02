/*
 * Connects the widgets that the player works to bound properties, mostly in both directions.
 * Values that arrive are put into the widget, while its Changed or Moved event writes the player's
 * change back; buttons run commands instead. Where a value could come round again, it is compared
 * with the last one, so that the widget is not disturbed.
 */
#include "ui/framework/input_controls.h"

#include "engine/core/field_table.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/input_field.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "engine/ui/toggle.h"
#include "game/core/loading/common_context.h"
#include "nls/nls_text.h"
#include "ui/framework/display_controls.h"
#include "ui/framework/extended_button.h"
#include "ui/framework/pointer_sounds.h"

namespace Vornholt::UI {

using Engine::ScrollView;

namespace {

static_assert(Engine::Registered<ButtonControl, BuyButtonControl, InputFieldControl, SliderControl, ToggleControl,
                                 ScrollPositionBinding, ScrollToTopControl>);

/// Unless the layout has chosen another sound.
void AddClickSound(const Engine::Control& control) {
    if (!control.Object()->GetComponent<ClickOnPointerDown>()) control.Object()->AddComponent<ClickOnPointerDown>();
}

void UseBundleSprites(Engine::Button& button, Engine::Image* icon) {
    const auto& context = Game::Core::CommonContext::Current();
    // Without bundles the sprites from the layout stay.
    if (!context.HasAssetBundles()) return;
    for (Ref<Engine::Sprite>* sprite : {&button.HighlightedSprite, &button.PressedSprite, &button.DisabledSprite}) {
        *sprite = context.GetSpriteFromBundle(*sprite);
    }
    // The button's surface and its icon; either may be missing.
    for (Engine::Image* image : {button.Object()->GetComponent<Engine::Image>(), icon}) {
        if (image) image->SetSprite(context.GetSpriteFromBundle(Ref<Engine::Sprite>(image->Sprite())));
    }
    if (auto* extended = dynamic_cast<ExtendedButton*>(&button)) extended->GetIconsFromBundle();
}

}  // namespace

void ButtonControl::CreateBindings() {
    const auto icon = SkinInstance() ? SkinInstance()->Icon : nullptr;  // the image of a bare button is its surface
    Bind(Label, Adapters::ResourceId(Widget(&ButtonSkin::Label)));
    if (const auto button = Widget(&ButtonSkin::Button)) {
        AddClickSound(*button);
        UseBundleSprites(*button, icon.Get());
        BindCommand(Click, *button);
    }
    // Without a skin the icon is null, and the adapter ignores what arrives.
    Bind(Icon, Adapters::Sprite(icon));
}

void BuyButtonControl::CreateBindings() {
    const auto button = Widget(&BuyButtonSkin::Button);
    AddClickSound(*button);
    Bind(Label, Adapters::ResourceId(Widget(&BuyButtonSkin::Label)));
    Bind(PriceValue, Adapters::Text(Widget(&BuyButtonSkin::PriceValue)));
    // This binding and the next drive the same image, so the one that delivers last is seen.
    Bind(Currency, Adapters::CurrencyIcon(Widget(&BuyButtonSkin::CurrencyIcon)));
    Bind(CurrencyIcon, Adapters::Sprite(Widget(&BuyButtonSkin::CurrencyIcon)));
    BindCommand(PurchaseCommand, *button);
}

void InputFieldControl::ClearInput() {
    if (const auto field = Widget(&InputFieldSkin::InputField)) field->SetContent("");
}

void InputFieldControl::CreateBindings() {
    if (const auto clear = Widget(&InputFieldSkin::ClearButton)) clear->Click.Add(this, &InputFieldControl::ClearInput);
    const auto field = Widget(&InputFieldSkin::InputField);
    Bind(Text, [field](const std::string& text) {
        // Typed text is written back below and may return here; the field is not set again when it
        // already has it.
        if (text != field->Content()) field->SetSilently(text);
    });
    Keep(field->Changed.Subscribe([this](const std::string& text) { WriteBack(Text, text); }));
    Bind(Confirm, [this](const Command& command) { confirm_ = command; });
    Keep(field->Confirmed.Subscribe([this, field] {
        // Taken as a copy, because Execute may lead to a new Confirm. It may also close the view,
        // so the field is checked before writing goes on.
        const Command command = confirm_;
        if (!command || !command->CanExecute()) return;
        command->Execute();
        if (field) field->Begin();
    }));
    if (WritesFirst) field->Begin();
}

void SliderControl::CreateBindings() {
    const auto slider = Widget(&SliderSkin::Slider);
    if (!slider) return;
    Bind(Value, [slider](float value) { slider->SetSilently(value); });
    // With OneWay, moving the slider leaves the property as it is.
    if (!OneWay) Keep(slider->Changed.Subscribe([this](float value) { WriteBack(Value, value); }));
}

void ToggleControl::CreateBindings() {
    Bind(Label, Adapters::ResourceId(Widget(&ToggleSkin::Label)));
    const auto toggle = Widget(&ToggleSkin::Toggle);
    if (!toggle) return;
    AddClickSound(*toggle);
    Bind(IsOn, [toggle](bool on) { toggle->SetSilently(on); });
    BindCondition(Interactable, [toggle](bool interactable) { toggle->SetInteractable(interactable); });
    Keep(toggle->Changed.Subscribe([this](bool on) { WriteBack(IsOn, on); }));
}

void ScrollPositionBinding::CreateBindings() {
    const Ref<ScrollView> view = Object()->GetComponent<ScrollView>();
    Bind(Position, [this, view](Vector2 position) {
        // The start value {-1, -1} lies outside the normalized range, so even a first {0, 0} moves
        // the view. A position equal to the last known one, such as one the view itself reported,
        // does not.
        if (std::exchange(position_, position) != position) view->SetNormalizedPosition(position);
    });
    Keep(view->Moved.Subscribe([this, view](float x, float y) {
        constexpr float rounding = 0.001f;
        // Content 300 high in a viewport of 500 counts as being at the end, and so does a y of
        // 0.0004: both are stored as exactly 0, which the handler below tests for. A y of 0.4 is
        // kept.
        const bool fits = view->Content()->Size().Y <= view->Viewport()->Size().Y;
        position_ = {x, fits || y < rounding ? 0 : y};
        WriteSilently(Position, position_);
    }));
    // Comes from the layout, so that no picture shows the new rows elsewhere.
    Keep(view->Content()->DimensionsChanged.Subscribe([this, view] {
        // At the end the position is set again for the new size; higher up the view is left alone.
        if (position_.Y <= 0) view->SetNormalizedPosition(position_);
    }));
}

void ScrollToTopControl::CreateBindings() {
    // A first tab of 0 equals the start value of tab_ and leaves the view alone; a first 2, or a
    // later change, goes to the top.
    Bind(Tab, [this, view = Ref(Object()->GetComponent<ScrollView>())](int32_t tab) {
        if (std::exchange(tab_, tab) != tab) view->SetNormalizedPosition({0, 1});
    });
}

}  // namespace Vornholt::UI
