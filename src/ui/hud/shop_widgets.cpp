#include "ui/hud/shop_widgets.h"

#include "engine/core/field_table.h"
#include "engine/core/text.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "engine/ui/toggle.h"
#include "game/core/items/permanent_modifier_specification.h"
#include "nls/nls_string_resource.h"
#include "ui/hud/hud_context.h"

namespace Vornholt::UI {

namespace {
static_assert(Engine::Registered<ItemSlot, ItemListItem, ItemListView, ShopOfferRow>);
}

const Game::Client::ClientTankInventorySlot& ItemSlot::InventorySlot() const {
    return *RequirePlayerTank().Inventory().at(SlotType).at(0);
}

const MatchItem* ItemSlot::Item() const { return InventorySlot().ItemConfigurationSpecification; }

void ItemSlot::Redraw(bool isRecommended) {
    ShowItem(Item(), *Icon, *LevelSlider);
    EmptyIcon->SetActive(!Icon->Enabled());
    StackBox->SetActive(Item() != nullptr);
    if (Item())
        StackText->SetContent(
            std::to_string(Item()->IsEditable() ? InventorySlot().Level + 1 : InventorySlot().Quantity()));
    RecommendedSlotFrame->SetActive(isRecommended);
}

void ItemListItem::SetItemData(std::shared_ptr<ShopItemData> item) {
    ShowItem(item->ItemSpecification, *Icon, *LevelSlider);
    Name->SetContent(NLS::Localize(item->ItemSpecification->BaseName));
    TypesafeListItem::SetItemData(std::move(item));
}

void ItemListItem::OnFrame() {
    SelectedItemFrame->SetActive(Selected());
    RecommendedItemFrame->SetActive(!Selected() && ItemData() && ItemData()->IsRecommendedItem());
}

void ShopOfferRow::Show(const Game::Core::ItemLevelConfigurationSpecification& level, State state) {
    // Some items add something of their own to what the component gives.
    const std::string own = level.ComponentSpecification ? level.ItemSpecification->DescriptionString() : "";
    Description->SetContent(own + DescriptionOf(level));
    Price->SetContent(Engine::FormatLocal("{0}", level.Price));
    ButtonPrice->SetContent(Price->Content());
    Checkmark->SetActive(state == State::Owned);
    BuyButton->Object()->SetActive(state == State::Next);
    PriceBox->SetActive(state == State::Later);
}

void ShopOfferRow::ShowAdvice(bool canBuy, bool isRecommended) {
    BuyButton->SetInteractable(canBuy);
    RecommendedArrow->SetActive(isRecommended);
}

}  // namespace Vornholt::UI
