#pragma once

#include "client/context/generic_view_model.h"
#include "game/core/skill/i_tooltip_provider.h"
#include "ui/lobby/rewards/account_rewards.h"

namespace Vornholt::UI {

/// One reward as a tile. It is also the tile's tooltip, where its kind has one.
class RewardItemViewModel final : public GenericViewModel, public ITooltipProvider {
public:
    /// The id names the item within its kind; for premium time it is the name of a `PremiumId`.
    RewardItemViewModel(Common::RewardType rewardType, const std::string& itemId, int32_t quantity);

    const Common::RewardType RewardType;
    /// The look of the tile: 0 plain, 1 an amount, 2 a count, 3 a single thing.
    int32_t Style() const;
    bool ShowQuantity() const;
    std::string QuantityText() const;
    /// The placeholder for an item of which there is no record.
    Ref<Engine::Sprite> Icon() const;
    Ref<Engine::Sprite> Background() const;
    /// Null for a tile without tooltip.
    const RewardItemViewModel* TooltipProvider() const { return Provider() ? this : nullptr; }

    Engine::Sprite* TooltipIcon() const override;
    std::string NameString() const override { return Provider() ? Provider()->NameString() : ""; }
    std::string DescriptionString() const override { return Provider() ? Provider()->DescriptionString() : ""; }

    static void Fields(auto&& f) {
        using Self = RewardItemViewModel;
        f(Extends<Self, GenericViewModel>);
        f(Member<&Self::Style>);
        f(Member<&Self::ShowQuantity>);
        f(Member<&Self::QuantityText>);
        f(Member<&Self::Icon>);
        f(Member<&Self::Background>);
        f(Member<&Self::TooltipProvider>);
    }

private:
    const ITooltipProvider* Provider() const;

    const std::string itemId_;
    const int32_t quantity_;
    std::shared_ptr<const ITooltipProvider> currency_;
};

using RewardItemList = std::vector<std::shared_ptr<RewardItemViewModel>>;
RewardItemList RewardItemsOf(const AccountReward& reward);

/// The record of a component, supply, tank, drone or design that is given as a reward; null when there is none.
const ITooltipProvider* FindRewardedItem(Common::RewardType type, const std::string& itemId);

}  // namespace Vornholt::UI
