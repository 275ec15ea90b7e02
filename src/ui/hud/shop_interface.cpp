#include "ui/hud/shop_interface.h"

#include <algorithm>

#include "client/context/client_context.h"
#include "engine/animation/animation_operation.h"
#include "engine/core/field_table.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "engine/ui/toggle.h"
#include "net/common/development_rights.h"
#include "nls/nls_adapter.h"
#include "nls/nls_string_resource.h"
#include "protocol/lobby/account_information.h"
#include "ui/hud/game_time_display.h"
#include "ui/hud/hud_context.h"
#include "ui/widgets/user_interface_helper.h"

namespace Vornholt::UI {

namespace {

static_assert(Engine::Registered<ShopInterface>);
const Engine::AnimationOperation shopInterfaceOperations[] = {{"OnSell", &ShopInterface::OnSell},
                                                              {"OnFollowAdvice", &ShopInterface::OnFollowAdvice}};

bool OffersDevelopmentItems() {
    constexpr auto right = Common::DevelopmentRights::EnableDevelopmentItems;
    const auto& server = ClientContext::Current().DataContext.GlobalServerData;
    return server && (server->DevelopmentRights & right) == right;
}

/// Credits that are too few for an upgrade are better spent on the map's consumable than kept.
std::optional<Recommendation> RecommendedItem(const ClientTank& tank) {
    if (const auto next = NextRecommendation(tank, tank.Credits(), false)) return next;
    const MatchItem* consumable = MatchClient().Map().MapSpecification().RecommendedConsumable.Get();
    if (consumable && 150 < tank.Credits() && tank.Credits() < 500) return Recommendation{consumable, 0};
    return {};
}

}  // namespace

void ShopInterface::Init(ClientTank& tank) {
    subscriptions_.clear();
    subscriptions_.push_back(ItemList->ItemSelected.Subscribe([this](auto&) { Redraw(); }));
    subscriptions_.push_back(tank.OnInventoryChanged.Subscribe([this](auto&) { Redraw(); }));
    subscriptions_.push_back(tank.OnConfigurationChanged.Subscribe([this](auto&) { FillList(); }));
    NLS::NLSAdapter::LocalizationManager().PrimaryLanguageChanged.Add(this, &ShopInterface::FillList);
    const auto buy = [this] { OnBuy(); };
    for (const Ref<ShopOfferRow>& row : Levels) subscriptions_.push_back(row->BuyButton->Click.Subscribe(buy));
    subscriptions_.push_back(Consumable->BuyButton->Click.Subscribe(buy));
    for (const Ref<ItemSlot>& slot : ItemSlots) {
        subscriptions_.push_back(slot->SlotToggle->Changed.Subscribe([this, slot](bool on) {
            if (on) SetSelectedItemSlot(slot.Get());
        }));
    }
}

void ShopInterface::SetSelectedItemSlot(ItemSlot* slot) {
    if (selectedSlot_ == slot) return;
    selectedSlot_ = slot;
    if (slot) slot->SlotToggle->SetOn(true);
    FillList();
}

const MatchItem* ShopInterface::SelectedItem() const {
    return selectedSlot_ && ItemList->SelectedItem() ? ItemList->SelectedItem()->ItemSpecification : nullptr;
}

void ShopInterface::FillList() {
    if (!selectedSlot_) return Redraw();
    std::vector<std::shared_ptr<ShopItemData>> entries;
    for (const MatchItem* item : MatchClient().Map().DefaultItemConfigurations()) {
        if (item->Type != selectedSlot_->SlotType || (item->DevConfiguration && !OffersDevelopmentItems())) continue;
        entries.push_back(std::make_shared<ShopItemData>(ShopItemData{item}));
    }
    std::ranges::stable_sort(entries, {}, [](const auto& entry) {
        return std::pair(entry->ItemSpecification->SortIndex, entry->ItemSpecification->Name());
    });
    // Only now, since a customized copy has no sort index.
    for (const auto& entry : entries) {
        entry->ItemSpecification = &Customized(*entry->ItemSpecification, RequirePlayerTank());
    }
    ItemList->SetListItems(entries);
    ItemList->ScrollToTop();
    const auto recommended = EntryOf(recommended_);
    ItemList->SetSelectedItem(recommended || entries.empty() ? recommended : entries.front());
    Redraw();
}

std::shared_ptr<ShopItemData> ShopInterface::EntryOf(const MatchItem* item) const {
    for (const auto& entry : ItemList->ListItems()) {
        if (item && entry->ItemSpecification->Id == item->Id) return entry;
    }
    return nullptr;
}

void ShopInterface::Redraw() {
    if (!IsActive()) return;  // the shop is closed
    const ClientTank& tank = RequirePlayerTank();
    const auto advice = RecommendedItem(tank);
    recommended_ = advice ? advice->ItemSpec : nullptr;
    if (!selectedSlot_ && !advice && !ItemSlots.empty()) return SetSelectedItemSlot(ItemSlots.front().Get());
    for (const auto& entry : ItemList->ListItems()) entry->NextReommendedItem = recommended_;
    for (const Ref<ItemSlot>& slot : ItemSlots) {
        slot->Redraw(slot != selectedSlot_ && recommended_ && recommended_->Type == slot->SlotType);
    }

    const MatchItem* owned = selectedSlot_ ? selectedSlot_->Item() : nullptr;
    if (owned) ItemList->SetSelectedItem(EntryOf(owned));
    const MatchItem* item = SelectedItem();
    HintBox->SetActive(!selectedSlot_);
    if (advice) {
        const MatchItem& advised = Customized(*advice->ItemSpec, tank);
        ShowItem(&advised, *AdvisedIcon, *AdvisedTier);
        AdvisedName->SetContent(NLS::Localize(advised.BaseName));
        AdvisedPrice->SetContent(Engine::FormatLocal("{0}", Engine::At(advised.Levels, advice->NextLevel).Price));
    }
    ItemBox->SetActive(selectedSlot_ && !owned);
    SellBox->SetActive(owned != nullptr);
    DetailsBox->SetActive(item && item->IsEditable());
    ConsumableDetailsBox->SetActive(item && !item->IsEditable());
    DetailsBoxLabel->SetContent(item ? NLS::Localize(item->BaseName) : "");
    ItemBoxLabel->SetContent(
        selectedSlot_ ? Engine::ToUpperLocal(UserInterfaceHelper::ItemTypeToLocalizedString(selectedSlot_->SlotType))
                      : "");
    ShowItem(owned, *SellBoxIcon, *SellBoxLevel);
    if (item) ShowDetails(*item);
}

void ShopInterface::ShowDetails(const MatchItem& item) {
    using enum ShopOfferRow::State;
    const ClientTank& tank = RequirePlayerTank();
    if (!item.IsEditable()) {
        const auto& level = item.Levels.at(0);
        Consumable->Show(level, Next);
        ConsumableOwnedLabel->SetContent(Engine::FormatLocal(NLS::Localize("hud.shop.owned"), level.NumOwned(tank)));
        return;
    }
    const auto owns = [&](size_t level) { return item.Levels[level].NumOwned(tank) > 0; };
    for (size_t i = 0; i < Levels.size(); ++i) {
        Levels[i]->Object()->SetActive(i < item.Levels.size());
        if (i < item.Levels.size())
            Levels[i]->Show(item.Levels[i], owns(i) ? Owned : i == 0 || owns(i - 1) ? Next : Later);
    }
}

void ShopInterface::OnFrame() {
    const bool isPreparing = ClientContext::Current().Phase == Common::ServerMapState::PreparationPhase;
    MatchStartBox->SetActive(isPreparing);
    if (isPreparing) MatchStartText->SetContent(GameTimeDisplay::FormatGameTime(GameTimeDisplay::GetGameTime()));

    const MatchItem* item = SelectedItem();
    if (!item) return;
    const ClientTank& tank = RequirePlayerTank();
    const bool isRecommended = recommended_ && recommended_->Id == item->Id;
    if (item->IsEditable()) {
        for (size_t i = 0; i < std::min(Levels.size(), item->Levels.size()); ++i) {
            Levels[i]->ShowAdvice(item->Levels[i].Price <= tank.Credits(), isRecommended);
        }
    } else {
        Consumable->ShowAdvice((tank.IsDead() || tank.IsInBase()) &&
                                   tank.Credits() >= static_cast<float>(item->Price()) &&
                                   selectedSlot_->InventorySlot().Quantity() < item->MaxQuantitiy,
                               isRecommended);
    }
}

void ShopInterface::OnFollowAdvice() {
    for (const Ref<ItemSlot>& slot : ItemSlots) {
        if (recommended_ && slot->SlotType == recommended_->Type) return SetSelectedItemSlot(slot.Get());
    }
}

/// The next level, also for a further consumable: the server knows that it has only one.
void ShopInterface::OnBuy() {
    if (const MatchItem* item = SelectedItem()) {
        RequirePlayerTank().BuyItem(item->Id, selectedSlot_->Item() ? selectedSlot_->InventorySlot().Level + 1 : 0);
    }
}

void ShopInterface::OnSell() {
    if (const MatchItem* item = SelectedItem()) RequirePlayerTank().SellItem(item->Id, 0);
}

}  // namespace Vornholt::UI
