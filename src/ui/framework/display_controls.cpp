/*
 * Feeds bound values into texts, images and bars. A control's CreateBindings pairs its Bound
 * fields with setter functions, many of them from Adapters, which hold a widget and later receive
 * the values. Widgets are looked up while the bindings are made, so a setter keeps writing to the
 * widget it was given. Some setters also decide what is visible or remember the value before.
 */
#include "ui/framework/display_controls.h"

#include <optional>

#include "engine/animation/animator.h"
#include "engine/core/field_table.h"
#include "engine/ui/image.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "nls/nls_text.h"
#include "ui/framework/adapters.h"
#include "ui/framework/interface_resources.h"

namespace Vornholt::UI {

using Engine::DateTime;
using Engine::Image;

namespace {

static_assert(Engine::Registered<TextControl, NLSTextControl, InfoBoxControl, ImageControl, ProgressBarControl,
                                 NotificationControl, CurrencyPanelControl>);

// The time left is worked out against UTC when an end arrives; this does not count down on its
// own.
auto PremiumAdapter(Ref<Engine::Text> text) {
    return [text](DateTime end) { text->SetContent(PremiumTimeString(end.SecondsSince(Engine::Clock::UtcNow()))); };
}

/// Shows a balance, whose icon pulses when it grows.
auto BalanceAdapter(Ref<Engine::Text> text) {
    // The first amount finds shown empty and does not pulse. After that, 100 to 150 sets the
    // trigger, while 150 to 120 or an equal amount does not.
    return [text, shown = std::optional<int32_t>()](int32_t amount) mutable {
        text->SetContent(CurrencyString(amount));
        auto* animator = text->Object()->GetComponentInParent<Engine::Animator>();
        if (animator && shown && amount > *shown) animator->SetTrigger("Grown");
        shown = amount;
    };
}

}  // namespace

std::function<void(const std::string&)> Adapters::ResourceId(Ref<NLS::NLSText> label) {
    return [label](const std::string& id) {
        if (label) label->SetResourceId(id);
    };
}

std::function<void(const Printable&)> Adapters::Text(Ref<Engine::Text> text) {
    return [text](const Printable& value) { text->SetContent(value.Text); };
}

std::function<void(const int32_t&)> Adapters::Currency(Ref<Engine::Text> text) {
    return [text](int32_t amount) { text->SetContent(CurrencyString(amount)); };
}

std::function<void(const Ref<Engine::Sprite>&)> Adapters::Sprite(Ref<Image> image, Ref<Engine::Sprite> otherwise) {
    return [image, otherwise](const Ref<Engine::Sprite>& sprite) {
        if (!image) return;
        ShowSprite(*image, sprite ? sprite : otherwise);
        // Decided by what the image holds after ShowSprite, so a later sprite also switches it on
        // again.
        image->SetEnabled(image->Sprite() != nullptr);
    };
}

std::function<void(const Common::ShopCurrency&)> Adapters::CurrencyIcon(Ref<Image> image) {
    // No fallback is passed, so a currency without an icon switches the image off.
    return [show = Sprite(image)](Common::ShopCurrency currency) {
        show(MetaGameInterfaceResources::Instance()->GetCurrencyImage(currency));
    };
}

std::function<void(bool)> Adapters::Active(Ref<SceneObject> object) {
    return [object](bool active) {
        // An object already in the wanted state is left alone, so a repeated true does not start
        // its controls again.
        if (!object || object->ActiveSelf() == active) return;
        object->SetActive(active);
        if (active) View::StartAllBelow(*object);
    };
}

void TextControl::CreateBindings() {
    const auto text = Widget(&TextSkin::Label);
    // Label, Currency and Premium write into the same text; if a layout binds more than one, the
    // last to deliver shows.
    Bind(Label, Adapters::Text(text));
    Bind(Currency, Adapters::Currency(text));
    Bind(Premium, PremiumAdapter(text));
    Bind(LabelColor, [text](const Color& color) { text->SetColor(color); });
}

void NLSTextControl::CreateBindings() { Bind(Label, Adapters::ResourceId(Widget(&NLSTextSkin::Label))); }

void InfoBoxControl::CreateBindings() { Bind(Text, Adapters::ResourceId(Widget(&InfoBoxSkin::Text))); }

void ImageControl::CreateBindings() {
    const Ref<Image> image = Object()->GetComponent<Image>();
    // Sprite and Currency share one image. DefaultSprite is read once, here, and stands in for a
    // missing Sprite, not for a currency without an icon.
    Bind(Sprite, Adapters::Sprite(image, DefaultSprite));
    Bind(Currency, Adapters::CurrencyIcon(image));
    Bind(Color, [image](const Engine::Color& color) { image->SetColor(color); });
    Bind(Material, [image](const Ref<Engine::Material>& material) { image->SetMaterial(material); });
    Bind(FillAmount, [image](float amount) { image->SetFillAmount(amount); });
}

void ProgressBarControl::CreateBindings() {
    Bind(ProgressBar, [bar = Widget(&ProgressBarSkin::ProgressBar)](float value) { bar->SetValue(value); });
    Bind(ProgressBarColor,
         [image = Widget(&ProgressBarSkin::ProgressBarImage)](const Color& color) { image->SetColor(color); });
    Bind(ProgressBarLabel, Adapters::ResourceId(Widget(&ProgressBarSkin::ProgressBarLabel)));
}

void NotificationControl::CreateBindings() {
    // A count of 3 shows the skin with the text 3; 0 or less hides it. The label is optional.
    Bind(Count, [skin = Ref<NotificationSkin>(SkinInstance())](int32_t count) {
        skin->Object()->SetActive(count > 0);
        if (skin->Label) skin->Label->SetContent(std::to_string(count));
    });
}

void CurrencyPanelControl::CreateBindings() {
    Bind(Premium, PremiumAdapter(Widget(&CurrencyPanelSkin::PremiumValueText)));
    Bind(BattlePoints, BalanceAdapter(Widget(&CurrencyPanelSkin::BattlePointsValueText)));
    Bind(BraskPoints, BalanceAdapter(Widget(&CurrencyPanelSkin::BraskPointsValueText)));
}

}  // namespace Vornholt::UI
