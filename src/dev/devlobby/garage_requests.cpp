// What is fitted to tanks and their drones, and the levels of skills.

#include <algorithm>

#include "dev/devlobby/account_messages.h"
#include "dev/devlobby/account_store.h"
#include "dev/devlobby/lobby_agent.h"
#include "dev/devlobby/prices.h"

namespace Vornholt::Dev {

namespace {

using ToClient::PaidChangeResult;

/// What a request would do, and its price. Refused when there is nothing to apply.
struct GarageChange {
    int32_t Cost = 0;
    /// Taken from the components in stock.
    Stock::Item Pieces;
    std::function<void()> Apply;
};

/// The client asks for the price first, and builds the confirmed request from the answer. Price and stock are only
/// looked at then, since the pop-up shows the player what he lacks.
template <class TRequest, class TResponse>
void OnPaidChange(LobbyAgent& agent, GarageChange (*changeOf)(LobbyAgent&, Account&, const TRequest&),
                  auto changedDataOf) {
    using enum PaidChangeResult;
    agent.On<TRequest>(
        [&agent, changeOf, changedDataOf](Session& session, const TRequest& request) {
            TResponse response;
            response.TankId = request.TankId;
            if constexpr (requires { request.UpgradeId; }) response.UpgradeId = request.UpgradeId;
            if constexpr (requires { request.RecipeId; }) response.RecipeId = request.RecipeId;
            if constexpr (requires { request.DroneSlotIndex; }) response.DroneSlotIndex = request.DroneSlotIndex;
            if constexpr (requires { request.ModuleSlotIndex; }) response.ModuleSlotIndex = request.ModuleSlotIndex;
            if constexpr (requires { request.ModuleId; }) response.ModuleId = request.ModuleId;

            Account& account = agent.Edit(session);
            const GarageChange change = changeOf(agent, account, request);
            response.BattlePointCost = change.Cost;
            if (!change.Apply) {
                response.Result = InternalError;
            } else if (!request.IsConfirmed) {
                response.Result = ConfirmationRequired;
            } else if (account.BattlePoints < change.Cost) {
                response.Result = InsufficientBattlePoints;
            } else if (account.Components.CountOf(change.Pieces.Id) < change.Pieces.Count) {
                response.Result = InternalError;
            } else {
                account.BattlePoints -= change.Cost;
                if (change.Pieces.Count > 0) account.Components.Add(change.Pieces.Id, -change.Pieces.Count);
                change.Apply();
                agent.Clients.Send(session, AcquisitionsOf(account, agent.Records));
                agent.Clients.Send(session, changedDataOf(account));
            }
            agent.Clients.Send(session, response);
        },
        Share(With(&TResponse::Result, InternalError)));
}

FittedComponent* FindFitted(Account& account, std::string_view tankId, std::string_view itemId) {
    const auto found = std::ranges::find_if(account.FittedComponents, [&](const FittedComponent& fitted) {
        return fitted.TankId == tankId && fitted.ItemId == itemId;
    });
    return found == account.FittedComponents.end() ? nullptr : &*found;
}

/// Gives back the last pieces of a component that was made by upgrades.
void GiveBack(Account& account, const Catalogue& catalogue, const std::string& componentId) {
    const Catalogue::Component* component = catalogue.FindComponent(componentId);
    const bool isMade = component && component->Tier > 1;
    account.Components.Add(isMade ? component->BasicId : componentId, isMade ? PiecesPerUpgrade : 1);
}

bool IsTierAllowed(const Account& account, std::string_view tankId, const Catalogue::Component& component) {
    return account.TankOf(tankId).Experience.Level >= ComponentTankLevelRequirements.at(size_t(component.Tier));
}

GarageChange UpgradeOf(LobbyAgent& agent, Account& account, const FromClient::UpgradeComponent& request) {
    FittedComponent* fitted = FindFitted(account, request.TankId.value_or(""), request.UpgradeId.value_or(""));
    const Catalogue::Component* next = agent.Records.FindComponent(request.RecipeId.value_or(""));
    const bool isPossible = fitted && next && next->Tier > 1 && next->LowerId == fitted->ComponentId &&
                            agent.MayDrive(account, fitted->TankId) && IsTierAllowed(account, fitted->TankId, *next);
    if (!isPossible) return {};
    return {.Cost = Prices::ComponentUpgrades.at(size_t(next->Tier - 2)),
            .Pieces = {next->BasicId, PiecesPerUpgrade},
            .Apply = [=] { fitted->ComponentId = next->Id; }};
}

GarageChange RemovalOf(LobbyAgent& agent, Account& account, const FromClient::RemoveComponent& request) {
    FittedComponent* fitted = FindFitted(account, request.TankId.value_or(""), request.UpgradeId.value_or(""));
    if (!fitted) return {};
    return {.Apply = [&agent, &account, fitted] {
        GiveBack(account, agent.Records, fitted->ComponentId);
        account.FittedComponents.erase(account.FittedComponents.begin() + (fitted - account.FittedComponents.data()));
    }};
}

/// Null when the drone or the slot does not exist.
std::string* FindModuleSlot(Account& account, const auto& request) {
    SavedDrone* drone = account.FindDrone(request.TankId.value_or(""), request.DroneSlotIndex);
    const bool exists = drone && 0 <= request.ModuleSlotIndex && request.ModuleSlotIndex < ModuleSlots;
    return exists ? &drone->ModuleIds.at(size_t(request.ModuleSlotIndex)) : nullptr;
}

GarageChange InstallationOf(LobbyAgent& agent, Account& account, const FromClient::InstallModule& request) {
    const std::string tankId = request.TankId.value_or(""), moduleId = request.ModuleId.value_or("");
    std::string* slot = FindModuleSlot(account, request);
    const int32_t droneLevel = AbilityPointRules.CalculateDroneLevel(account.TankOf(tankId).Experience.Level);
    const bool isPossible = slot && slot->empty() && request.ModuleSlotIndex < droneLevel &&
                            agent.MayDrive(account, tankId) && std::ranges::count(agent.Records.ModuleIds, moduleId);
    if (!isPossible) return {};
    return {.Cost = Prices::Modules.at(size_t(request.ModuleSlotIndex)), .Apply = [=] { *slot = moduleId; }};
}

GarageChange RemovalOf(LobbyAgent&, Account& account, const FromClient::RemoveModule& request) {
    std::string* slot = FindModuleSlot(account, request);
    if (!slot || slot->empty()) return {};
    return {.Apply = [slot] { slot->clear(); }};
}

/// The client asks only when the player has confirmed, and waits for no answer.
void Install(LobbyAgent& agent, Session& session, const FromClient::InstallComponents& request) {
    const std::string tankId = request.TankId.value_or(""), itemId = request.UpgradeId.value_or("");
    Account& account = agent.Edit(session);
    const Catalogue::Component* component = agent.Records.FindComponent(request.ComponentId.value_or(""));
    const bool isPossible = request.IsConfirmed && component && agent.Records.FindItem(itemId) &&
                            agent.MayDrive(account, tankId) && account.Components.CountOf(component->Id) > 0 &&
                            IsTierAllowed(account, tankId, *component);
    if (!isPossible) return;
    account.Components.Add(component->Id, -1);
    if (FittedComponent* fitted = FindFitted(account, tankId, itemId)) {
        GiveBack(account, agent.Records, fitted->ComponentId);
        fitted->ComponentId = component->Id;
    } else {
        account.FittedComponents.push_back({tankId, itemId, component->Id});
    }
    agent.Clients.Send(session, AcquisitionsOf(account, agent.Records));
    agent.Clients.Send(session, ConfigsOf(account));
}

bool IsNameOfDrone(std::string_view name) {
    constexpr int64_t longest = 32;  // characters, not bytes
    return std::ranges::count_if(name, [](uint8_t byte) { return (byte & 0xc0) != 0x80; }) <= longest &&
           std::ranges::none_of(name, [](uint8_t byte) { return byte < ' ' || byte == 0x7f; });
}

/// Refused without an answer, which nobody waits for.
void SaveDrone(LobbyAgent& agent, Session& session, const FromClient::SaveTankDrone& request) {
    const std::string tankId = request.TankId.value_or(""), modelId = request.DroneModelId.value_or("");
    Account& account = agent.Edit(session);
    if (!agent.MayDrive(account, tankId) || !IsNameOfDrone(request.DroneName.value_or(""))) return;
    const bool hasModel = modelId.empty() || modelId == agent.Records.FindTank(tankId)->DroneModelId ||
                          std::ranges::count(account.DroneModels, modelId);
    const bool hasSlot = 0 <= request.DroneSlot && request.DroneSlot <= account.TankOf(tankId).BoughtDroneSlots;
    if (!hasModel || !hasSlot) return;

    SavedDrone* drone = account.FindDrone(tankId, request.DroneSlot);
    if (!drone) drone = &account.Drones.emplace_back(SavedDrone{.TankId = tankId, .Slot = request.DroneSlot});
    drone->ModelId = modelId;
    drone->Name = request.DroneName.value_or("");
    agent.Clients.Send(session, DronesOf(account));
}

ToClient::RequestTankSkillLevelUpResponse RaiseSkill(LobbyAgent& agent, Account& account,
                                                     const FromClient::RequestTankSkillLevelUp& request) {
    ToClient::RequestTankSkillLevelUpResponse response;
    response.TankId = request.TankId;
    response.Skill = request.Skill;
    const auto refuse = [&](auto reason) {
        response.Result = reason;
        return response;
    };
    using enum ToClient::RequestTankSkillLevelUpResponse::ResultCode;
    const std::string tankId = request.TankId.value_or("");
    const auto skill = int32_t(request.Skill);
    if (!agent.MayDrive(account, tankId) || skill < 0 || skill >= SkillsPerTank) return refuse(InternalError);

    const AccountTank tank = account.TankOf(tankId);
    const int32_t level = tank.SkillLevels.at(size_t(skill));
    response.AbilityLevel = Common::AbilityLevelIndex(level);
    if (level >= HighestSkillLevel) return refuse(MaxLevelReached);
    response.BattlePointCost = Prices::SkillLevels.at(size_t(level));
    if (!AbilityPointRules.IsSkillLevelUpAvailable(tank.Experience.Level, tank.SkillLevels, skill))
        return refuse(TankLevelRequirementsNotMet);
    if (!request.LevelUpConfirmed) return refuse(ConfirmationRequired);
    if (account.BattlePoints < response.BattlePointCost) return refuse(InsufficientBattlePoints);

    account.BattlePoints -= response.BattlePointCost;
    account.EditTank(tankId).SkillLevels.at(size_t(skill)) = level + 1;
    response.AbilityLevel = Common::AbilityLevelIndex(level + 1);
    return response;
}

void Recommend(LobbyAgent& agent, Account& account, const FromClient::SetUserRecommendation& request) {
    RecommendedItems recommended{request.TankId.value_or(""), {}};
    std::vector<Common::ItemType> types;
    for (const auto slot : UpgradeSlots<FromClient::SetUserRecommendation>) {
        const Catalogue::Item* item = agent.Records.FindItem((request.*slot).value_or(""));
        if (!item || std::ranges::count(types, item->Type)) return;
        types.push_back(item->Type);
        recommended.ItemIds.push_back(item->Id);
    }
    if (!agent.MayDrive(account, recommended.TankId)) return;
    std::erase_if(account.Recommendations, [&](const auto& old) { return old.TankId == recommended.TankId; });
    account.Recommendations.push_back(std::move(recommended));
}

}  // namespace

void EmptyLockedTanks(LobbyAgent& agent) {
    for (const auto& [id, stored] : agent.Accounts.All()) {
        const auto mayDrive = [&](const FittedComponent& fitted) { return agent.MayDrive(stored, fitted.TankId); };
        if (std::ranges::all_of(stored.FittedComponents, mayDrive)) continue;
        Account& account = agent.Accounts.Edit(id);
        const auto locked = std::ranges::stable_partition(account.FittedComponents, mayDrive);
        for (const FittedComponent& fitted : locked) account.Components.Add(fitted.ComponentId, 1);
        account.FittedComponents.erase(locked.begin(), locked.end());
        agent.Clients.Notify(id, Share(AcquisitionsOf(account, agent.Records)));
        agent.Clients.Notify(id, Share(ConfigsOf(account)));
    }
}

void AnswerGarageRequests(LobbyAgent& agent) {
    using SkillResponse = ToClient::RequestTankSkillLevelUpResponse;
    agent.On<FromClient::RequestTankSkillLevelUp>(
        [&agent](Session& session, const auto& request) {
            Account& account = agent.Edit(session);
            const SkillResponse response = RaiseSkill(agent, account, request);
            if (response.Result == SkillResponse::ResultCode::Success) {
                agent.Clients.Send(session, AcquisitionsOf(account, agent.Records));
                agent.Clients.Send(session, UserTanksOf(account, agent.Records));
            }
            agent.Clients.Send(session, response);
        },
        Share(With(&SkillResponse::Result, SkillResponse::ResultCode::InternalError)));

    agent.On<FromClient::InstallComponents>(
        [&agent](Session& session, const auto& request) { Install(agent, session, request); });
    OnPaidChange<FromClient::UpgradeComponent, ToClient::UpgradeComponentResponse>(agent, UpgradeOf, ConfigsOf);
    OnPaidChange<FromClient::RemoveComponent, ToClient::RemoveComponentResponse>(agent, RemovalOf, ConfigsOf);

    agent.On<FromClient::SaveTankDrone>(
        [&agent](Session& session, const auto& request) { SaveDrone(agent, session, request); });
    OnPaidChange<FromClient::InstallModule, ToClient::InstallModuleResponse>(agent, InstallationOf, DronesOf);
    OnPaidChange<FromClient::RemoveModule, ToClient::RemoveModuleResponse>(agent, RemovalOf, DronesOf);

    agent.Tell<FromClient::RequestUserRecommendations>(RecommendationsOf);
    const auto none = std::make_shared<ToClient::UserRecommendations>();
    agent.On<FromClient::SetUserRecommendation>(
        [&agent](Session& session, const auto& request) {
            Recommend(agent, agent.Edit(session), request);
            agent.Clients.Send(session, RecommendationsOf(agent.AccountOf(session)));
        },
        none);
    agent.On<FromClient::ResetUserRecommendation>(
        [&agent](Session& session, const auto& request) {
            std::erase_if(agent.Edit(session).Recommendations,
                          [&](const auto& recommended) { return recommended.TankId == request.TankId; });
            agent.Clients.Send(session, RecommendationsOf(agent.AccountOf(session)));
        },
        none);
}

}  // namespace Vornholt::Dev
