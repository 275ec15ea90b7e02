#include "client/context/user_tank.h"

#include <algorithm>

#include "client/context/client_context.h"
#include "client/context/data_context_service_impl.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "game/core/items/item_configuration_specification.h"
#include "game/core/records/tank_specification.h"
#include "net/common/ability_points.h"
#include "net/common/global_statics.h"
#include "nls/nls_string_resource.h"
#include "protocol/lobby/acquisitions.h"
#include "protocol/lobby/garage.h"
#include "protocol/lobby/tanks.h"

namespace Vornholt::Game::Client {

namespace {

std::string BadgeOf(const FromLobby::UserTankData& tank, std::string_view upgrade) {
    return Engine::Format("Tanks/{0}/Upgrades/{1}", tank.TankId, upgrade);
}

bool CanLevelUpSkill(const Common::AbilityPointsCalculator& calculator, const FromLobby::UserTankData& tank,
                     size_t skill) {
    // The calculator adds up the costs of all skills, so it needs one for each.
    if (skill >= tank.AbilityLevels.size() || tank.AbilityLevels.size() > calculator.SkillLevelUpCost.size())
        return false;
    return Common::VHServiceExtensions::IsSkillLevelUpAvailable(calculator, tank.TankLevel, tank.AbilityLevels,
                                                                static_cast<Common::AbilityIndex>(skill));
}

/// Each level of the drone opens one slot.
bool HasEmptyModuleSlot(const FromLobby::UserDrone& drone, int32_t droneLevel) {
    const auto isEmpty = [&](int32_t slot, const auto& id) { return droneLevel > slot && id.value_or("").empty(); };
    return isEmpty(0, drone.Module1Id) || isEmpty(1, drone.Module2Id) || isEmpty(2, drone.Module3Id);
}

}  // namespace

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

void TankNotifications::Update(const FromLobby::UserTankData& tank, const FromLobby::UserTankData* previous) {
    constexpr size_t skills = 4;
    ClientContext& context = ClientContext::Current();
    UI::INotificationManager& badges = context.NotificationManager;
    const Common::AbilityPointsCalculator* calculator = context.AbilityPointsCalculator();

    for (size_t skill = 0; skill < skills; ++skill) {
        badges.SetNotification(BadgeOf(tank, "Ability" + std::to_string(skill + 1)),
                               calculator && CanLevelUpSkill(*calculator, tank, skill));
    }

    if (!previous || previous->TankLevel >= tank.TankLevel) return;
    if (calculator &&
        calculator->CalculateDroneLevel(tank.TankLevel) > calculator->CalculateDroneLevel(previous->TankLevel))
        badges.AddNotification(BadgeOf(tank, "ModuleSlot"));
    if (tank.TankLevel == Common::GlobalStatics::MaxTankLevel) badges.AddNotification(BadgeOf(tank, "RewardDesign"));
    context.DataContext.UserTankLevelChanged.Raise(tank, previous->TankLevel);
}

void TankNotifications::UpdateUserDronesChangedNotifications() {
    ClientContext& context = ClientContext::Current();
    const Common::AbilityPointsCalculator* calculator = context.AbilityPointsCalculator();
    const auto tanks = context.DataContext.UserTanks();
    const auto drones = context.DataContext.UserDrones();
    if (!calculator) {
        Logger::Get("ClientLobbyMain")
            .Info(Engine::Format("tanks: {0}, drones: {1}, abCalc: {2}", tanks != nullptr, drones != nullptr, false));
    }
    if (!calculator || !tanks || !drones) return;

    for (const FromLobby::UserTankData& tank : tanks->Tanks) {
        const auto drone = std::ranges::find(drones->Drones, tank.TankId, &FromLobby::UserDrone::TankId);
        context.NotificationManager.SetNotification(
            BadgeOf(tank, "ModuleSlot"),
            drone != drones->Drones.end() &&
                HasEmptyModuleSlot(*drone, calculator->CalculateDroneLevel(tank.TankLevel)));
    }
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
