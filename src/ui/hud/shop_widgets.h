#pragma once

#include <string>

#include "client/context/user_tank.h"
#include "engine/ui/pointer_event.h"
#include "net/common/tank.h"
#include "ui/hud/shop_items.h"
#include "ui/widgets/typesafe_list_control.h"

// The parts of the shop. `ShopInterface` tells them what to show.
namespace Vornholt::UI {

using Game::Client::ShopItemData;

/// The button of one slot of the tank, with the item that lies in it.
class ItemSlot final : public Component {
public:
    Common::ItemType SlotType = Common::ItemType::None;
    Ref<Engine::Toggle> SlotToggle;
    Ref<Engine::Image> Icon;
    Ref<Engine::Slider> LevelSlider;
    Ref<SceneObject> EmptyIcon, StackBox, RecommendedSlotFrame;
    Ref<Engine::Text> StackText;

    /// The slot in the inventory of the player's tank.
    const Game::Client::ClientTankInventorySlot& InventorySlot() const;
    /// Null while the slot is empty.
    const MatchItem* Item() const;
    void Redraw(bool isRecommended);

    static void Fields(auto&& f) {
        f(Member<&ItemSlot::SlotType>);
        f(Member<&ItemSlot::SlotToggle>);
        f(Member<&ItemSlot::Icon>);
        f(Member<&ItemSlot::LevelSlider>);
        f(Member<&ItemSlot::EmptyIcon>);
        f(Member<&ItemSlot::StackBox>);
        f(Member<&ItemSlot::RecommendedSlotFrame>);
        f(Member<&ItemSlot::StackText>);
    }
};

class ItemListItem final : public TypesafeListItem<ShopItemData> {
public:
    Ref<Engine::Image> Icon;
    Ref<Engine::Slider> LevelSlider;
    Ref<Engine::Text> Name;
    Ref<SceneObject> SelectedItemFrame, RecommendedItemFrame;

    void SetItemData(std::shared_ptr<ShopItemData> item) override;
    void OnFrame() override;

    static void Fields(auto&& f) {
        f(Member<&ItemListItem::Icon>);
        f(Member<&ItemListItem::LevelSlider>);
        f(Member<&ItemListItem::Name>);
        f(Member<&ItemListItem::SelectedItemFrame>);
        f(Member<&ItemListItem::RecommendedItemFrame>);
    }
};

/// The items for the selected slot.
class ItemListView final : public TypesafeListControl<ShopItemData> {
public:
    static void Fields(auto&& f) { f(Extends<ItemListView, RowList>); }
};

/// One level of the selected item, or a consumable: what it gives, and its price, its button or its check mark.
class ShopOfferRow final : public Component {
public:
    enum class State { Owned, Next, Later };

    Ref<Engine::Text> Description, Price, ButtonPrice;
    Ref<Engine::Button> BuyButton;
    Ref<SceneObject> PriceBox, Checkmark, RecommendedArrow;

    void Show(const Game::Core::ItemLevelConfigurationSpecification& level, State state);
    void ShowAdvice(bool canBuy, bool isRecommended);

    static void Fields(auto&& f) {
        f(Member<&ShopOfferRow::Description>);
        f(Member<&ShopOfferRow::Price>);
        f(Member<&ShopOfferRow::ButtonPrice>);
        f(Member<&ShopOfferRow::BuyButton>);
        f(Member<&ShopOfferRow::PriceBox>);
        f(Member<&ShopOfferRow::Checkmark>);
        f(Member<&ShopOfferRow::RecommendedArrow>);
    }
};

}  // namespace Vornholt::UI
