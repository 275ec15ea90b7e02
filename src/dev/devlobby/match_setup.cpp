#include "dev/devlobby/match_setup.h"

#include <algorithm>

#include "dev/devlobby/account_messages.h"
#include "dev/devlobby/account_store.h"
#include "dev/devlobby/catalogue.h"
#include "dev/devlobby/match_queue.h"
#include "dev/devlobby/settings.h"
#include "dev/devlobby/tokens.h"
#include "engine/core/require.h"

namespace Vornholt::Dev {

namespace {

using Common::GameMode;
using Common::Team;
using Entry = ToServer::BeginMatch::PlayerEntry;

constexpr std::array botNames{"Anvil", "Bolt", "Cinder", "Dozer", "Ember", "Flint", "Gasket", "Havoc"};

/// A drone without modules must say so: for an absent list the match fits its own.
std::vector<ToServer::BeginMatch::Drone> DronesFor(const Account& account, const Catalogue::Tank& tank) {
    std::vector<ToServer::BeginMatch::Drone> drones;
    for (const SavedDrone& drone : account.Drones) {
        if (drone.TankId != tank.Id) continue;
        drones.push_back({.DroneName = drone.Name,
                          .DroneModelId = drone.ModelId.empty() ? tank.DroneModelId : drone.ModelId,
                          .ModuleIds = drone.ModuleIds,
                          .DroneSlot = drone.Slot});
    }
    if (drones.empty()) drones.push_back({.DroneModelId = tank.DroneModelId, .ModuleIds = SavedDrone().ModuleIds});
    std::ranges::sort(drones, {}, &ToServer::BeginMatch::Drone::DroneSlot);
    return drones;
}

/// The tank's default when the chosen one is not the player's, or not of this tank.
std::optional<std::string> DesignFor(const Account& account, const FromClient::RequestMatch& request,
                                     const Catalogue& catalogue) {
    const Catalogue::Design* design = catalogue.FindDesign(request.SelelectedTankDesign.value_or(""));
    const bool isHis = design && design->TankId == request.TankId && HasDesign(account, *design);
    return isHis ? std::optional(design->Id) : std::nullopt;
}

Entry EntryOf(const Account& account, const Ticket& ticket, const Catalogue& catalogue) {
    const FromClient::RequestMatch& request = ticket.Request;
    const AccountTank tank = account.TankOf(request.TankId.value());
    Entry entry;
    entry.OneTimeToken = NewToken();
    entry.AccountId = account.Id;
    entry.TeamId = ticket.Team;
    entry.IsInGroup = ticket.GroupSize > 1;
    entry.TankId = tank.Id;
    entry.TankLevel = tank.Experience.Level;
    entry.SkillLevels = tank.SkillLevels;
    entry.ModuleSlotCount = AbilityPointRules.CalculateDroneLevel(entry.TankLevel);
    entry.AvailableDrones = DronesFor(account, Engine::Require(catalogue.FindTank(tank.Id)));
    for (const FittedComponent& fitted : account.FittedComponents)
        if (fitted.TankId == tank.Id) entry.UpgradeConfigs.push_back({fitted.ItemId, fitted.ComponentId});
    for (const RecommendedItems& recommended : account.Recommendations)
        if (recommended.TankId == tank.Id) entry.RecommendedUpgrades = recommended.ItemIds;
    entry.TankDesignId = DesignFor(account, request, catalogue);
    entry.SupplyId = request.SelelectedSupply;
    entry.SimulateAsBot = request.SimulateAsBot;
    if (entry.SimulateAsBot) entry.BotLevel = Common::BotMode::UtilityAI;
    entry.Name = account.FullName();
    entry.CountryCode = account.Country;
    entry.ProfileLevel = account.Profile.Level;
    entry.HasPremium = account.HasPremium();
    entry.IsFirstMatch = account.TotalMatches == 0;
    return entry;
}

/// The tanks that bots may drive, in an order that differs from match to match.
std::vector<std::string> BotTanks(const Catalogue& catalogue) {
    std::vector<std::pair<Net::Guid, std::string>> lots;
    for (const Catalogue::Tank& tank : catalogue.Tanks)
        if (tank.ForBots) lots.emplace_back(NewGuid(), tank.Id);
    std::ranges::sort(lots);
    std::vector<std::string> ids;
    for (auto& [lot, id] : lots) ids.push_back(std::move(id));
    return ids;
}

void FillWithBots(ToServer::BeginMatch& match, Team team, const Entry& strongest, const Catalogue& catalogue) {
    for (const std::string& tankId : BotTanks(catalogue)) {
        if (std::ranges::count(match.Players, team, &Entry::TeamId) >= match.TeamSize) return;
        const auto drivesIt = [&](const Entry& entry) { return entry.TeamId == team && entry.TankId == tankId; };
        if (std::ranges::any_of(match.Players, drivesIt)) continue;

        Entry bot;
        bot.OneTimeToken = NewToken();
        bot.TeamId = team;
        bot.TankId = tankId;
        bot.TankLevel = strongest.TankLevel;
        bot.SkillLevels = strongest.SkillLevels;
        bot.ModuleSlotCount = strongest.ModuleSlotCount;
        bot.BotLevel = Common::BotMode::UtilityAI;
        bot.Name = std::string(botNames[match.Players.size() % botNames.size()]) + ".Bot";
        match.Players.push_back(std::move(bot));
    }
}

}  // namespace

ToServer::BeginMatch SetUpMatch(std::span<const Ticket> tickets, bool isLocal, const DevLobbySettings& settings,
                                const Catalogue& catalogue, const AccountStore& accounts) {
    ToServer::BeginMatch match;
    match.MatchId = NewGuid();
    match.GameMode = tickets.front().GameMode();
    match.PlayMode = Common::GamePlayMode::Skirmish;
    match.TeamSize = match.GameMode == GameMode::Tutorial1 ? 1 : settings.TeamSize;
    match.UseUdp = !isLocal && settings.UseUdp;
    match.ComponentTankLevelRequirements = ComponentTankLevelRequirements;

    match.DevelopmentRights = accounts.Get(tickets.front().AccountId).Rights;
    for (const Ticket& ticket : tickets) {
        const Account& account = accounts.Get(ticket.AccountId);
        match.Players.push_back(EntryOf(account, ticket, catalogue));
        match.DevelopmentRights = match.DevelopmentRights & account.Rights;
    }
    if (IsPvp(match.GameMode)) {
        const Entry strongest = std::ranges::max(match.Players, {}, &Entry::TankLevel);
        for (const Team team : Common::Teams::PlayerTeams) FillWithBots(match, team, strongest, catalogue);
    }
    return match;
}

}  // namespace Vornholt::Dev
