#include "client/context/user_tank.h"

#include <algorithm>

#include "client/context/client_context.h"
#include "client/context/data_context_service_impl.h"
#include "engine/core/log.h"
#include "game/core/items/item_configuration_specification.h"
#include "game/core/loading/cached_resource_loader.h"
#include "game/core/records/tank_specification.h"
#include "nls/nls_string_resource.h"
#include "protocol/lobby/account_information.h"
#include "protocol/lobby/acquisitions.h"
#include "protocol/lobby/garage.h"
#include "protocol/lobby/tanks.h"

namespace Vornholt::Game::Client {

namespace {
const Logger itemLog = Logger::Get("GetItemConfig");
}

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
    const auto& roster = Data().FreeTankRoster;
    return roster && std::ranges::count(roster->TankIds, TankId) > 0;
}

UpgradeRecommendation::UpgradeRecommendation(const FromLobby::UserRecommendation& from)
    : TankId(from.TankId.value_or("")),
      UpgradeIds{from.Slot1UpgradeId.value_or(""), from.Slot2UpgradeId.value_or(""), from.Slot3UpgradeId.value_or(""),
                 from.Slot4UpgradeId.value_or(""), from.Slot5UpgradeId.value_or(""), from.Slot6UpgradeId.value_or("")} {
}

std::shared_ptr<const Core::ItemConfigurationSpecification> GetItemConfig(const FromLobby::ConfigData& config) {
    constexpr size_t levelsWithComponent = 3;
    Core::CachedResourceLoader& records = ClientContext::Current().ResourceManager();
    const Core::ItemConfigurationSpecification* item = nullptr;
    try {
        item = records.GetItemConfiguration(config.UpgradeId.value_or(""));
    } catch (const std::exception& unknown) {
        itemLog.Warn("The lobby names an unknown item", unknown);
    }
    if (!item) return nullptr;

    std::vector<const Core::ComponentSpecification*> components;
    if (const auto* component = records.GetComponentSpecification(config.ComponentId.value_or("")))
        components.assign(levelsWithComponent, component);
    return item->Customize(components);
}

bool ShopItemData::IsRecommendedItem() const {
    return ItemSpecification && NextReommendedItem && ItemSpecification->Id == NextReommendedItem->Id;
}

}  // namespace Vornholt::Game::Client
