#include <algorithm>

#include "engine/core/scene_object.h"
#include "engine/core/text.h"
#include "game/core/items/permanent_modifier_specification.h"
#include "game/core/records/tank_equipment.h"
#include "game/core/records/tank_specification.h"
#include "game/core/scene/i_map.h"
#include "game/server/objects/server_tank.h"
#include "game/server/server_context.h"
#include "game/server/skills/auto_attack_skill_manager.h"
#include "game/server/skills/server_user_triggered_skill.h"
#include "protocol/match/client_to_server/match_service_messages.h"
#include "protocol/match/server_to_client/match_flow.h"
#include "protocol/match/server_to_client/skills.h"
#include "protocol/match/server_to_client/tank_setup.h"
#include "server/match/server_map_service.h"

namespace Vornholt::Game::Server {

using Engine::Format;
using ToClient::TankConfiguration;

namespace {

constexpr size_t longestNameBytes = 64;
constexpr int32_t lastGuidedProfileLevel = 3;
constexpr float muchMoney = 10'000'000;

/// What a client calls itself goes to all others and into the logs: short, in whole characters, on one line.
std::string Tamed(std::string name) {
    if (name.size() > longestNameBytes) {
        size_t end = longestNameBytes;
        while (end > 0 && (name[end] & 0xc0) == 0x80) --end;
        name.resize(end);
    }
    std::ranges::replace_if(
        name, [](unsigned char letter) { return letter < ' '; }, ' ');
    return name;
}

void HelpBeginner(const ServerMapPlayer& player, const Core::MapSpecification::GameModeSpecification& mode) {
    const int32_t profileLevel = player.BeginMatchEntry.ProfileLevel;
    const auto help = [&](const Core::ModifierSpecificationLink& modifier) {
        if (modifier) player.Tank->AddModifier(*modifier, *player.Tank);
    };
    const auto& byProfileLevel = mode.HumanPlayerModifiers;
    if (0 <= profileLevel && profileLevel < std::ssize(byProfileLevel)) help(byProfileLevel[profileLevel]);
    if (profileLevel <= lastGuidedProfileLevel) help(mode.GuidedMatchModifier);
}

/// A client that comes back has the skills of the tank's record, and takes them for ready. The match may have put
/// others into the slots, or they may be cooling down.
void SendSkillSlots(IServerMapService& service, const ServerMapPlayer& player) {
    int32_t index = 0;
    for (UnitSkillSlot& slot : player.Tank->Skills()) {
        if (const auto& skill = slot.Skill()) {
            const auto message = player.Tank->NewMessage<ToClient::SetSkillSlotSkill>();
            message->SlotType = ToClient::SetSkillSlotSkill::Type::TankSkills;
            message->SlotIndex = index;
            message->SkillId = skill->Specification().Id;
            message->Level = skill->Level();
            service.SendTo(&player, message);
            service.SendTo(&player, slot.StateMessage());
        }
        ++index;
    }
}

}  // namespace

ServerMapPlayer* ServerMapService::PlayerOf(size_t entryIndex) const {
    const auto found = playersByEntry_.find(entryIndex);
    return found == playersByEntry_.end() ? nullptr : found->second;
}

std::vector<ServerMapPlayer*> ServerMapService::HumanPlayers() const {
    std::vector<ServerMapPlayer*> humans = players_;
    std::erase_if(humans, std::mem_fn(&ServerMapPlayer::IsBot));
    return humans;
}

void ServerMapService::OnLogin(const Connection& connection, const FromClient::Login& login) {
    const std::string claimedName = Tamed(login.playerName.value_or(""));
    const Entry* entry = beginMatch_.FindPlayer(login.OneTimeToken);
    if (!entry || revokedTokens_.contains(*entry->OneTimeToken)) {
        wrongLogins_.Log(log, Engine::LogLevel::Warn, "player " + claimedName + " uses a wrong one-time token");
        // Who is logged in already leaves like everybody else: a bot takes the tank.
        if (connection->Client) OnClientLost(connection, nullptr);
        return CloseConnection(connection);
    }
    if (connection->Client) {  // a connection stands for one client; the login is only a sign of life
        if (connection->IsPlayer()) MarkActive(*connection->Player());
        return;
    }
    comingsAndGoings_.Log(log, Engine::LogLevel::Info,
                          (login.Spectator ? "on spectator login: " : "on player login: ") + claimedName);
    if (login.Spectator) return LogInSpectator(connection, *entry);
    const bool lobbyKnowsName = entry->Name && !entry->Name->empty();
    LogInPlayer(connection, entry - beginMatch_.Players.data(), lobbyKnowsName ? *entry->Name : claimedName);
}

void ServerMapService::LogInSpectator(const Connection& connection, const Entry& entry) {
    const auto former = std::ranges::find_if(clients_, [&](const auto& client) {
        return !client->AsPlayer() && client->OneTimeToken == entry.OneTimeToken;
    });
    if (former != clients_.end()) CloseConnection((*former)->Connection);

    ServerMapClient& spectator = *clients_.emplace_back(std::make_unique<ServerMapSpectator>(entry.TeamId));
    spectator.ClientId = ++lastClientId_;
    spectator.OneTimeToken = *entry.OneTimeToken;
    spectator.Connection = connection;
    connection->Client = &spectator;
    SendWelcome(spectator);
}

void ServerMapService::LogInPlayer(const Connection& connection, size_t entryIndex, const std::string& name) {
    const bool isFirstLogin = !PlayerOf(entryIndex);
    ServerMapPlayer& player = isFirstLogin ? CreateHumanPlayer(entryIndex, name) : *PlayerOf(entryIndex);
    if (!isFirstLogin) {
        player.ConnectionLostStatus = {};
        MarkActive(player);
    }
    if (player.Connection) {
        comingsAndGoings_.Log(log, Engine::LogLevel::Info, "connection take over, remove old connection");
        CloseConnection(player.Connection);
    }
    // Also he who comes late, to a tank that a bot has brought. That bot needed no help.
    if (!std::exchange(player.HasLoggedIn, true) && gameMode_) HelpBeginner(player, *gameMode_);
    player.Connection = connection;
    connection->Client = &player;
    player.Tank->SetPlayerIsConnected(true);
    if (context_.MuchMoney()) player.Tank->AddCredits(muchMoney, CreditsChangeContext::Miscellaneous);

    SendWelcome(player);
    if (isFirstLogin) {
        OnPlayerJoined.Raise(player);
    } else {
        SendSkillSlots(*this, player);
        if (const auto& attack = player.Tank->AutoAttack()) attack->TellOwner();  // his bot may have begun it
    }
    if (player.BeginMatchEntry.SimulateAsBot) {
        InstallAI(*player.Tank);
    } else {
        UninstallAI(*player.Tank);
    }
}

std::shared_ptr<TankConfiguration> ServerMapService::ConfigurationOf(const Entry& entry) {
    const auto configuration = std::make_shared<TankConfiguration>();
    configuration->Level = entry.TankLevel;
    configuration->SkillLevels = entry.SkillLevels;
    configuration->Supply = entry.SupplyId.value_or("");
    configuration->TankDesignId = entry.TankDesignId.value_or("");
    configuration->ModuleSlotCount = entry.ModuleSlotCount;
    configuration->PlayerCountryCode = entry.CountryCode.value_or("");
    for (const auto& upgrade : entry.UpgradeConfigs) {
        configuration->UpgradeConfigs.push_back({upgrade.UpgradeId, 0, upgrade.ComponentId});
    }
    configuration->RecommendedUpgrades = entry.RecommendedUpgrades;
    return configuration;
}

ServerMapPlayer& ServerMapService::CreateHumanPlayer(size_t entryIndex, const std::string& name) {
    const Entry& entry = beginMatch_.Players[entryIndex];
    if (entry.TankId.value_or("").empty()) throw std::logic_error("ServerContext: No TankID specified for players.");
    const auto* specification =
        dynamic_cast<const Core::TankSpecification*>(map_.GetMapObjectSpecification(*entry.TankId));
    if (!specification) throw std::logic_error(*entry.TankId + " is no tank.");
    if (specification->DeveloperTank && gameMode_ && gameMode_->ForcedTankId.empty() &&
        !HasRight(Common::DevelopmentRights::EnableDevelopmentTanks)) {
        throw std::runtime_error(Format("developer tanks not allowed {0} {1}", specification->Id, name));
    }

    const bool isConfigured = !gameMode_ || !gameMode_->DisableTankConfiguration;
    ServerMapPlayer& player = AddPlayer(entryIndex, name, *specification,
                                        isConfigured ? ConfigurationOf(entry) : std::make_shared<TankConfiguration>());
    log.Info(Format("create new player {0} {1}", player.ClientId, name));
    return player;
}

ServerMapPlayer& ServerMapService::AddPlayer(size_t entryIndex, const std::string& name,
                                             const Core::TankSpecification& tank,
                                             std::shared_ptr<const TankConfiguration> configuration) {
    auto created = std::make_unique<ServerMapPlayer>();
    ServerMapPlayer& player = *created;
    player.BeginMatchEntry = beginMatch_.Players[entryIndex];
    player.ClientId = ++lastClientId_;
    player.OneTimeToken = player.BeginMatchEntry.OneTimeToken.value_or("");
    player.PlayerName = name;
    player.Configuration = std::move(configuration);

    const Team team = player.BeginMatchEntry.TeamId;
    Vector3 position{static_cast<float>(entryIndex) * 10, 0, 10};
    Quaternion rotation;
    if (!context_.DisableSpawnLocations()) {
        const SceneObject* spawnPoint = GetSpawnLocationForTeam(team);
        if (!spawnPoint) throw std::logic_error(Format("The map has no spawn point for {0}.", team));
        position = spawnPoint->Position();
        rotation = spawnPoint->Rotation();
    }
    player.Tank = std::static_pointer_cast<ServerTank>(
        CreateObject(&player, &tank, "Tank (" + name + ")", position, rotation, team));

    clients_.push_back(std::move(created));
    players_.push_back(&player);
    playersByEntry_[entryIndex] = &player;
    player.Tank->SetPlayerIsConnected(true);
    return player;
}

void ServerMapService::SendWelcome(ServerMapClient& client) {
    const ServerMapPlayer* player = client.AsPlayer();
    const auto result = std::make_shared<ToClient::LoginResult>();
    result->Result = true;
    result->GameMode = GameMode();
    result->PlayerId = client.ClientId;
    result->TeamId = static_cast<int32_t>(player ? player->BeginMatchEntry.TeamId : client.Team());
    result->ServerTick = currentTick_;
    result->DroneAlreadySelected = !player || player->DroneAlreadySelected;
    if (player && player->Configuration->DroneModelId.empty()) {
        for (const auto& drone : player->BeginMatchEntry.AvailableDrones) {
            result->AvailableDrones.push_back({drone.DroneName, drone.DroneModelId, drone.ModuleIds});
        }
    }
    if (player) log.Debug("send loginresult to player " + player->PlayerName);
    SendTo(&client, result);
    if (preloadMessage_) SendTo(&client, preloadMessage_);
    SendTo(&client, GetStartPhasePackage());

    if (player) {
        const auto loading = std::make_shared<ToClient::PlayerLoadingState>();
        for (const ServerMapPlayer* loaded : players_) {
            if (!loaded->PlayerName.empty()) loading->LoadedPlayers.push_back(loaded->PlayerName);
        }
        SendToAll(loading);
    }
    instances.ReconnectNetworkInstances(client);
    SendTo(&client, std::make_shared<ToClient::ReconnectFinished>());
}

void ServerMapService::AddDrone(TankConfiguration& configuration, const FromLobbyCore::BeginMatch::Drone& drone) const {
    configuration.DroneName = drone.DroneName.value_or("");
    const auto* defaultModel = context_.Tuning().DefaultDroneModel.Get();
    configuration.DroneModelId = drone.DroneModelId.value_or(defaultModel ? defaultModel->Id : "");
    configuration.Modules = drone.ModuleIds;
    if (drone.ModuleIds.empty()) {
        for (const auto& module : context_.Tuning().DefaultModules) configuration.Modules.push_back(module->Id);
    }
}

void ServerMapService::SetPlayerDrone(ServerMapPlayer& player, int32_t drone) {
    const auto& offered = player.BeginMatchEntry.AvailableDrones;
    // A tank that a bot has brought into the match may have a drone already, and would get a second one.
    const bool hasDrone = player.DroneAlreadySelected || !player.Configuration->DroneModelId.empty();
    if (hasDrone || drone < 0 || drone >= std::ssize(offered)) return;
    player.DroneAlreadySelected = true;

    const auto configuration = std::make_shared<TankConfiguration>(*player.Configuration);
    AddDrone(*configuration, offered[drone]);
    player.Configuration = configuration;
    // Earlier than that, the start of the preparation phase hands it over. Each hand-over spawns a drone.
    if (gameState_ >= State::PreparationPhase) player.Tank->SetTankConfiguration(*configuration);
}

}  // namespace Vornholt::Game::Server
