#include "client/context/user_tank.h"

#include <algorithm>

#include "client/context/client_context.h"
#include "client/context/data_context_service_impl.h"
#include "game/core/items/item_configuration_specification.h"
#include "game/core/records/tank_specification.h"
#include "nls/nls_string_resource.h"
#include "protocol/lobby/acquisitions.h"
#include "protocol/lobby/garage.h"
#include "protocol/lobby/tanks.h"

namespace Vornholt::Game::Client {

UserTank::UserTank(const FromLobby::UserTankData& data)
    : TankId(data.TankId.value_or("")),
      TankLevel(data.TankLevel),
      ExperiencePointsForLevelUp(data.ExperiencePointsForLevelUp),
      ExperiencePointsSinceLevelUp(data.ExperiencePointsSinceLevelUp),
      SkillLevels(data.AbilityLevels),
      CanLevelUp(data.CanLevelUp),
      IsOwned(data.IsOwned),
      OfferIdBattlePoints(data.BattlePointsOfferId),
      OfferIdBraskPoints(data.BraskPointsOfferId),
      PriceBattlePoints(data.BattlePointsPrice),
      PriceBraskPoints(data.BraskPointsPrice) {}

const Core::TankSpecification* UserTank::Specification() const {
    return ClientContext::Current().DataServices().GetTankSpecification(TankId);
}

std::string UserTank::TankName() const {
    const Core::TankSpecification* tank = Specification();
    return tank ? NLS::Localize(tank->Name) : "";
}

bool UserTank::IsFreeToPlay() const {
    const auto& roster = ClientContext::Current().DataContext.FreeTankRoster;
    return roster && std::ranges::count(roster->TankIds, TankId) > 0;
}

UpgradeRecommendation::UpgradeRecommendation(const FromLobby::UserRecommendation& from)
    : TankId(from.TankId.value_or("")),
      UpgradeIds{from.Slot1UpgradeId.value_or(""), from.Slot2UpgradeId.value_or(""), from.Slot3UpgradeId.value_or(""),
                 from.Slot4UpgradeId.value_or(""), from.Slot5UpgradeId.value_or(""), from.Slot6UpgradeId.value_or("")} {
}

bool ShopItemData::IsRecommendedItem() const {
    return ItemSpecification && NextReommendedItem && ItemSpecification->Id == NextReommendedItem->Id;
}

}  // namespace Vornholt::Game::Client
