/*
 * Turns lobby data into badges, which are set under paths such as `Tanks/<id>/Upgrades/Ability1`.
 * The constructor ties each mark function to the events of the data it depends on. When one is
 * raised, the function works out its whole subject afresh from the data context and hands the
 * result to the notification manager. The reward design is the exception, as it reacts to a single
 * tank's change of level.
 */
#include "client/context/lobby_badges.h"

#include <algorithm>
#include <string>

#include "client/context/client_context.h"
#include "client/context/social/social_service.h"
#include "client/context/user_tank.h"
#include "engine/core/text.h"
#include "net/common/ability_points.h"
#include "net/common/global_statics.h"
#include "protocol/lobby/acquisitions.h"
#include "protocol/lobby/rewards.h"
#include "protocol/lobby/tanks.h"

namespace Vornholt::Game::Client {

namespace {

using Common::AbilityPointsCalculator;

UI::DefaultNotificationManager& Badges() { return Context().NotificationManager; }

std::string BadgeOf(const FromLobby::UserTankData& tank, std::string_view upgrade) {
    return Engine::Format("Tanks/{0}/Upgrades/{1}", tank.TankId, upgrade);
}

// `skill` counts from 0, while the badge names count from 1.
bool CanLevelUpSkill(const AbilityPointsCalculator& calculator, const FromLobby::UserTankData& tank, size_t skill) {
    // The calculator adds up the costs of all skills, so it needs one for each.
    if (skill >= tank.AbilityLevels.size() || tank.AbilityLevels.size() > calculator.SkillLevelUpCost.size())
        return false;
    return Common::VHServiceExtensions::IsSkillLevelUpAvailable(calculator, tank.TankLevel, tank.AbilityLevels,
                                                                static_cast<Common::AbilityIndex>(skill));
}

/// Each level of the drone opens one slot. The lobby has no record of a drone that was never changed: it is empty.
bool HasEmptyModuleSlot(const FromLobby::UserDrones& drones, const FromLobby::UserTankData& tank, int32_t droneLevel) {
    // A tank without a record gets a default drone.
    const auto found = std::ranges::find(drones.Drones, tank.TankId, &FromLobby::UserDrone::TankId);
    const FromLobby::UserDrone drone = found != drones.Drones.end() ? *found : FromLobby::UserDrone();
    // Slot 0 opens at drone level 1. At level 2 the first two slots are looked at and the third is
    // ignored, even if it has no module. A missing id and an empty one both count as empty.
    const auto isEmpty = [&](int32_t slot, const auto& id) { return droneLevel > slot && id.value_or("").empty(); };
    return isEmpty(0, drone.Module1Id) || isEmpty(1, drone.Module2Id) || isEmpty(2, drone.Module3Id);
}

void MarkTankUpgrades() {
    constexpr size_t skills = 4;
    const DataContext& data = Data();
    const AbilityPointsCalculator* calculator = Context().AbilityPointsCalculator();
    // Leaves the badges as they are until the data is there; a later event runs this again.
    if (!calculator || !data.UserTanks) return;
    for (const FromLobby::UserTankData& tank : data.UserTanks->Tanks) {
        const UserTank known(tank);
        if (!known.IsOwned && !known.IsFreeToPlay()) {
            // This path is the start of every name that `BadgeOf` makes for the tank. The loop
            // then skips it, so no upgrade is marked for a tank the player cannot use.
            Badges().RemoveNotification("Tanks/" + known.TankId);
            continue;
        }
        // The result is passed on even when it is false, so a badge also goes out once the upgrade
        // is no longer available.
        for (size_t skill = 0; skill < skills; ++skill)
            Badges().SetNotification(BadgeOf(tank, Engine::Format("Ability{0}", skill + 1)),
                                     CanLevelUpSkill(*calculator, tank, skill));
        const int32_t droneLevel = calculator->CalculateDroneLevel(tank.TankLevel);
        Badges().SetNotification(BadgeOf(tank, "ModuleSlot"),
                                 data.UserDrones && HasEmptyModuleSlot(*data.UserDrones, tank, droneLevel));
    }
}

/// At the highest level there is a design to see. It is news and no state: its badge goes when the player has seen it.
void MarkRewardDesign(const FromLobby::UserTankData& tank) {
    if (tank.TankLevel == Common::GlobalStatics::MaxTankLevel)
        Badges().SetNotification(BadgeOf(tank, "RewardDesign"), true);
}

void MarkRewards() {
    const auto isClaimable = [](const auto& reward) { return reward.Unlocked && !reward.Claimed; };
    // One badge for all rewards: it stays on while at least one is unlocked and not yet claimed.
    Badges().SetNotification("Rewards/", std::ranges::any_of(Data().RewardStatus->AccountRewards, isClaimable));
}

/// Those that the player can answer.
void MarkFriendRequests() {
    // Stays empty if the player may not manage friends, and is still handed over below.
    std::vector<std::string> names;
    if (Context().CanManageFriends)
        for (const auto& user : Data().SocialService().Invitations()) names.push_back(user->Username());
    Badges().SetNotifications("Friends/FriendInvitations/", names);
}

}  // namespace

LobbyBadges::LobbyBadges(DataContext& data) {
    // Subscribes one function to several events. What an event carries is ignored, since the
    // function reads the data context itself. The subscriptions are kept in the member.
    const auto follow = [this](void (*mark)(), auto&... events) {
        (listening_.push_back(events.Subscribe([mark](const auto&) { mark(); })), ...);
    };
    follow(MarkTankUpgrades, data.UserTanks, data.UserDrones, data.FreeTankRoster, data.GlobalServerData);
    follow(MarkRewards, data.RewardStatus);
    follow(MarkFriendRequests, data.SocialService().OnUserDataChanged);
    // Not done through `follow`, because the function needs the tank from the event.
    listening_.push_back(
        data.UserTankLevelChanged.Subscribe([](const auto& tank, int32_t) { MarkRewardDesign(tank); }));
}

}  // namespace Vornholt::Game::Client
