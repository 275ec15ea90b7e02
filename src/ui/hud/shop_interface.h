#pragma once

#include <vector>

#include "ui/hud/shop_widgets.h"

namespace Vornholt::UI {

/// The inside of the shop: the player picks a slot, then an item for it, and buys it level by level. Only requests go
/// from here; what is shown follows the tank's inventory.
class ShopInterface final : public Component {
public:
    Ref<SceneObject> MatchStartBox;
    Ref<Engine::Text> MatchStartText;
    std::vector<Ref<ItemSlot>> ItemSlots;
    // While no slot is selected: what to buy next. It leads to its slot.
    Ref<SceneObject> HintBox;
    Ref<Engine::Image> AdvisedIcon;
    Ref<Engine::Slider> AdvisedTier;
    Ref<Engine::Text> AdvisedName, AdvisedPrice;
    // The choice for an empty slot, or the item of a filled one.
    Ref<SceneObject> ItemBox, SellBox;
    Ref<Engine::Text> ItemBoxLabel;
    Ref<ItemListView> ItemList;
    Ref<Engine::Image> SellBoxIcon;
    Ref<Engine::Slider> SellBoxLevel;
    // The levels of the selected item, or the selected consumable.
    Ref<SceneObject> DetailsBox, ConsumableDetailsBox;
    Ref<Engine::Text> DetailsBoxLabel, ConsumableOwnedLabel;
    std::vector<Ref<ShopOfferRow>> Levels;
    Ref<ShopOfferRow> Consumable;

    void Init(ClientTank& tank);
    void Opened() { Redraw(); }
    void SetSelectedItemSlot(ItemSlot* slot);
    void OnFollowAdvice();
    void OnBuy();
    void OnSell();

    void OnFrame() override;

    static void Fields(auto&& f) {
        f(Member<&ShopInterface::MatchStartBox>);
        f(Member<&ShopInterface::MatchStartText>);
        f(Member<&ShopInterface::ItemSlots>);
        f(Member<&ShopInterface::HintBox>);
        f(Member<&ShopInterface::AdvisedIcon>);
        f(Member<&ShopInterface::AdvisedTier>);
        f(Member<&ShopInterface::AdvisedName>);
        f(Member<&ShopInterface::AdvisedPrice>);
        f(Member<&ShopInterface::ItemBox>);
        f(Member<&ShopInterface::SellBox>);
        f(Member<&ShopInterface::ItemBoxLabel>);
        f(Member<&ShopInterface::ItemList>);
        f(Member<&ShopInterface::SellBoxIcon>);
        f(Member<&ShopInterface::SellBoxLevel>);
        f(Member<&ShopInterface::DetailsBox>);
        f(Member<&ShopInterface::ConsumableDetailsBox>);
        f(Member<&ShopInterface::DetailsBoxLabel>);
        f(Member<&ShopInterface::ConsumableOwnedLabel>);
        f(Member<&ShopInterface::Levels>);
        f(Member<&ShopInterface::Consumable>);
    }

private:
    /// Null while nothing is selected.
    const MatchItem* SelectedItem() const;
    void FillList();
    /// Null when there is no such item in the list.
    std::shared_ptr<ShopItemData> EntryOf(const MatchItem* item) const;
    void Redraw();
    void ShowDetails(const MatchItem& item);

    Ref<ItemSlot> selectedSlot_;
    const MatchItem* recommended_ = nullptr;
    std::vector<Engine::Subscription> subscriptions_;
};

}  // namespace Vornholt::UI
