#include "ui/lobby/rewards/reward_item_view_model.h"

#include "client/context/client_context.h"
#include "game/core/items/permanent_modifier_specification.h"
#include "game/core/loading/cached_resource_loader.h"
#include "game/core/loading/catalogue.h"
#include "game/core/records/tank_equipment.h"
#include "game/core/records/tank_specification.h"
#include "game/core/skill/skill_specification.h"
#include "nls/nls_adapter.h"
#include "ui/framework/currency_tooltip_provider.h"
#include "ui/lobby/screen_helpers.h"

namespace Vornholt::UI {

using Common::PremiumId;
using Kind = Common::RewardType;

namespace {

static_assert(Engine::Registered<RewardItemViewModel>);

constexpr struct {
    PremiumId Id;
    int64_t Length;
    const char* TextId;
} premiumTimes[] = {
    {PremiumId::PremiumSubscription2Hours, 2, "ui.hours"},
    {PremiumId::PremiumSubscription6Hours, 6, "ui.hours"},
    {PremiumId::PremiumSubscription12Hours, 12, "ui.hours"},
    {PremiumId::PremiumSubscription1Day, 1, "ui.reward.days"},
    {PremiumId::PremiumSubscription3Days, 3, "ui.reward.days"},
    {PremiumId::PremiumSubscription7Days, 7, "ui.reward.days"},
    {PremiumId::PremiumSubscription14Days, 14, "ui.reward.days"},
    {PremiumId::PremiumSubscription30Days, 30, "ui.reward.days"},
    {PremiumId::PremiumSubscription90Days, 90, "ui.reward.days"},
    {PremiumId::PremiumSubscription180Days, 180, "ui.reward.days"},
};

std::string PremiumDuration(const std::string& id, int32_t quantity) {
    for (const auto& time : premiumTimes)
        if (Engine::NameOf(time.Id) == id) return Engine::Format(NLS::Localize(time.TextId), time.Length * quantity);
    return {};
}

std::optional<CurrencyTooltipProvider::CurrencyType> CurrencyOf(Kind kind) {
    using Currency = CurrencyTooltipProvider::CurrencyType;
    if (kind == Kind::BattlePoints) return Currency::BattlePoints;
    if (kind == Kind::BraskPoints) return Currency::BraskPoints;
    if (kind == Kind::ProfilePoints) return Currency::ProfilePoints;
    return {};
}

}  // namespace

const ITooltipProvider* FindRewardedItem(Kind type, const std::string& itemId) try {
    Game::Core::IResourceLoader& loader = Context().ResourceManager();
    switch (type) {
        case Kind::Components:
            return loader.GetComponentSpecification(itemId);
        case Kind::Supplies:
            return loader.GetSupplySpecification(itemId);
        case Kind::Tanks:
            return Records().GetTankSpecification(itemId);
        case Kind::DroneModels:
            return loader.GetTankDroneSpecification(itemId);
        case Kind::TankDesigns:
            return loader.GetTankDesignSpecification(itemId);
        default:
            return nullptr;
    }
} catch (const Game::Core::MissingRecordError&) {
    return nullptr;
}

RewardItemViewModel::RewardItemViewModel(Kind rewardType, const std::string& itemId, int32_t quantity)
    : RewardType(rewardType), itemId_(itemId), quantity_(quantity) {
    if (const auto currency = CurrencyOf(rewardType))
        currency_ = std::make_shared<CurrencyTooltipProvider>(*currency, quantity);
}

const ITooltipProvider* RewardItemViewModel::Provider() const {
    return currency_ ? currency_.get() : FindRewardedItem(RewardType, itemId_);
}

int32_t RewardItemViewModel::Style() const {
    switch (RewardType) {
        case Kind::BattlePoints:
        case Kind::BraskPoints:
        case Kind::PremiumDays:
            return 1;
        case Kind::Components:
        case Kind::Supplies:
            return 2;
        case Kind::Tanks:
        case Kind::DroneModels:
        case Kind::TankDesigns:
            return 3;
        default:
            return 0;
    }
}

bool RewardItemViewModel::ShowQuantity() const {
    return Style() == 1 || Style() == 2 || RewardType == Kind::ProfilePoints;
}

std::string RewardItemViewModel::QuantityText() const {
    if (RewardType == Kind::PremiumDays) return PremiumDuration(itemId_, quantity_);
    if (Style() == 1) return std::to_string(quantity_);
    return Style() == 2 && Provider() ? "x" + std::to_string(quantity_) : "";
}

Sprite* RewardItemViewModel::TooltipIcon() const {
    if (RewardType == Kind::PremiumDays) return MetaGameInterfaceResources::Instance()->premiumTimeIcon.Get();
    return Provider() ? Provider()->TooltipIcon() : nullptr;
}

Ref<Sprite> RewardItemViewModel::Icon() const {
    return TooltipIcon() || Provider() ? Ref<Sprite>(TooltipIcon()) : Records().GetUnknownTankIcon();
}

Ref<Sprite> RewardItemViewModel::Background() const {
    for (const RewardItemBackground& row : MetaGameInterfaceResources::Instance()->RewardItemBackgrounds)
        if (row.RewardType == RewardType) return row.Background;
    return {};
}

RewardItemList RewardItemsOf(const AccountReward& reward) {
    RewardItemList items;
    for (const auto& entry : reward.RewardEntries)
        items.push_back(std::make_shared<RewardItemViewModel>(entry.Type, entry.ItemId.value_or(""), entry.Quantity));
    return items;
}

}  // namespace Vornholt::UI
