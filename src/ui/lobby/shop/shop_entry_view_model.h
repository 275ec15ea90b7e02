#pragma once

#include "client/context/generic_view_model.h"
#include "ui/lobby/shop/shop_item.h"

namespace Vornholt::UI {

/// A thing on sale in a list. A tap opens the screen that buys it.
class ShopEntryViewModel final : public GenericViewModel {
public:
    explicit ShopEntryViewModel(ShopItem item) : Item(std::move(item)) {}

    const ShopItem Item;

    std::string ShopEntryId() const { return Item.Entry->ShopEntryId; }
    Ref<Engine::Sprite> Image() const { return Item.Entry->Image; }
    int32_t PriceValue() const { return Item.Offer.PriceValue; }
    Common::ShopCurrency PriceCurrency() const { return Item.Offer.PriceCurrency; }
    std::string Title() const { return Item.Texts().Title; }
    std::string Summary() const;
    /// "5×" for a pack of components, else empty.
    std::string AmountText() const;
    /// A design for a tank that the player cannot drive.
    bool IsLocked() const;
    bool IsAffordable() const;
    Command ShopEntryClickCommand() const;

    static void Fields(auto&& f) {
        using Self = ShopEntryViewModel;
        f(Extends<Self, GenericViewModel>);
        f(Member<&Self::ShopEntryId>);
        f(Member<&Self::Image>);
        f(Member<&Self::PriceValue>);
        f(Member<&Self::PriceCurrency>);
        f(Member<&Self::Title>);
        f(Member<&Self::Summary>);
        f(Member<&Self::AmountText>);
        f(Member<&Self::IsLocked>);
        f(Member<&Self::IsAffordable>);
        f(Member<&Self::ShopEntryClickCommand>);
    }
};

}  // namespace Vornholt::UI
