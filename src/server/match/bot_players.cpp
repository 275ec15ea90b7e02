#include <openssl/rand.h>

#include <algorithm>
#include <numeric>

#include "engine/core/random.h"
#include "engine/core/scene_object.h"
#include "engine/core/text.h"
#include "game/core/items/item_configuration_specification.h"
#include "game/core/items/permanent_modifier_specification.h"
#include "game/core/motors/i_movement_motor.h"
#include "game/core/records/tank_equipment.h"
#include "game/core/records/tank_specification.h"
#include "game/core/scene/i_map.h"
#include "game/server/objects/server_tank.h"
#include "game/server/server_context.h"
#include "protocol/match/server_to_client/tank_setup.h"
#include "server/match/server_map_service.h"

namespace Vornholt::Game::Server {

using Core::TankSpecification;
using Engine::Format;

namespace {

constexpr int32_t tankLevelsPerModuleSlot = 5;

/// Whoever knows a bot's token can take its tank, so the game's own random numbers will not do.
std::string NewToken() {
    Net::Guid token;
    if (RAND_bytes(token.Bytes.data(), static_cast<int>(token.Bytes.size())) != 1) {
        throw std::runtime_error("The system has no random numbers for a token.");
    }
    return token.ToString();
}

/// No warning: every match against bots would begin with seven.
std::string GenerateRandomCountryCode(const Logger& log) {
    log.Debug("GenerateRandomCountryCode returns hardcoded 'de'");
    return "de";
}

template <class T>
T Draw(const std::vector<T>& candidates) {
    return candidates.at(Engine::Random::Game().Range(0, static_cast<int32_t>(candidates.size())));
}

/// Fails with the reason why the id gives no tank.
const TankSpecification& GetTank(Core::IMap& map, const std::optional<std::string>& tankId) {
    const auto* record = map.GetMapObjectSpecification(tankId.value_or(""));
    if (const auto* tank = dynamic_cast<const TankSpecification*>(record)) return *tank;
    throw std::invalid_argument(tankId.value_or("") + " is no tank.");
}

/// The tanks that are left for one team's bots: first those of a role that the team lacks.
class TankChoice {
public:
    explicit TankChoice(Core::IMap& map) : unused_(map.Tanks()) {
        std::erase_if(unused_, [](const auto* tank) { return !tank || !tank->BotTank || tank->DeveloperTank; });
        ofUnusedRole_ = unused_;
    }
    void Exclude(const TankSpecification& used) {
        std::erase(unused_, &used);
        std::erase_if(ofUnusedRole_, [&](const auto* tank) { return tank->UnitRole == used.UnitRole; });
    }
    const TankSpecification& Take() {
        if (unused_.empty()) throw std::invalid_argument("not enough tank specifications");
        const TankSpecification& tank = *Draw(ofUnusedRole_.empty() ? unused_ : ofUnusedRole_);
        Exclude(tank);
        return tank;
    }

private:
    std::vector<const TankSpecification*> unused_, ofUnusedRole_;
};

/// The first slot takes a module of level 0, the second one of level 0 or 1, and so on.
std::vector<std::string> DrawModules(Core::IMap& map, int32_t slots) {
    std::vector<std::string> chosen;
    while (std::ssize(chosen) < slots) {
        auto eligible = map.Modules();
        std::erase_if(eligible, [&](const auto* module) {
            return module->Level > std::ssize(chosen) || std::ranges::count(chosen, module->Id) > 0;
        });
        if (eligible.empty()) break;
        chosen.push_back(Draw(eligible)->Id);
    }
    return chosen;
}

/// One for each upgrade slot.
std::vector<const Core::ItemConfigurationSpecification*> DrawItems(Core::IMap& map) {
    using enum Common::ItemType;
    std::vector<const Core::ItemConfigurationSpecification*> chosen;
    for (const Common::ItemType type : {Turret, Hull, Ammo, Electronics, Engine, Attachment}) {
        auto ofType = map.DefaultItemConfigurations();
        std::erase_if(ofType, [&](const auto* item) { return item->Type != type; });
        chosen.push_back(Draw(ofType));
    }
    return chosen;
}

}  // namespace

void ServerMapService::AddBot(const std::string& tankId, Team team, int32_t tankLevel, std::vector<int32_t> skillLevels,
                              int32_t moduleSlotCount, Common::BotMode botMode) {
    Entry& entry = beginMatch_.Players.emplace_back();
    entry.OneTimeToken = NewToken();
    entry.TeamId = team;
    entry.TankId = tankId;
    entry.TankLevel = tankLevel;
    entry.SkillLevels = std::move(skillLevels);
    entry.ModuleSlotCount = moduleSlotCount;
    entry.BotLevel = botMode;
    entry.CountryCode = GenerateRandomCountryCode(log);
}

void ServerMapService::FillTeamsWithBots() {
    const bool isTest = GameMode() == Common::GameMode::TestMatch;

    // Bots are as strong as the strongest player.
    Entry model;
    if (isTest) {
        model.TankLevel = 15;
        model.SkillLevels = {3, 3, 3, 3};
    } else if (!beginMatch_.Players.empty()) {
        model = *std::ranges::max_element(beginMatch_.Players, {}, [](const Entry& entry) {
            return std::accumulate(entry.SkillLevels.begin(), entry.SkillLevels.end(), int64_t{0});
        });
    }

    for (const Team team : Common::Teams::PlayerTeams) {
        TankChoice choice(map_);
        int64_t freePlaces = beginMatch_.TeamSize;
        for (const Entry& entry : beginMatch_.Players) {
            if (isTest || entry.TeamId != team) continue;
            --freePlaces;
            try {
                choice.Exclude(GetTank(map_, entry.TankId));
            } catch (const std::exception&) {
                // Reported when the player's tank is to be made.
            }
        }
        for (; freePlaces > 0; --freePlaces) {
            const TankSpecification& tank = choice.Take();
            AddBot(tank.Id, team, model.TankLevel, model.SkillLevels, model.TankLevel / tankLevelsPerModuleSlot,
                   Common::BotMode::UtilityAI);
            beginMatch_.Players.back().Name = tank.Name.ResourceString + " Bot";
        }
    }
}

void ServerMapService::SpawnBot(size_t entryIndex) {
    const Entry& entry = beginMatch_.Players[entryIndex];
    const TankSpecification* specification = nullptr;
    try {
        specification = &GetTank(map_, entry.TankId);
    } catch (const std::exception& failure) {
        return log.Error(Format("No bot for {0}.", entry.Name), failure);
    }

    const auto configuration = ConfigurationOf(entry);  // what a missing human has brought is here when he comes
    if (!entry.AvailableDrones.empty()) {
        AddDrone(*configuration, entry.AvailableDrones.front());
    } else if (specification->Drone) {
        configuration->DroneName = "BotDrone";
        configuration->DroneModelId = specification->Drone->Id;
        configuration->Modules = DrawModules(map_, entry.ModuleSlotCount);
    }

    ServerTank& tank = *AddPlayer(entryIndex, entry.Name.value_or(""), *specification, configuration).Tank;
    tank.AutobuyShopItems = true;
    if (context_.BotsUseRandomRecommendedItems()) tank.CustomRecommendedItems = DrawItems(map_);
    // In a ranked match a bot would decide other people's rating: its tank stands until the idle time is over.
    if (entry.BotLevel == Common::BotMode::UtilityAI && GameMode() != Common::GameMode::RankedPvp) InstallAI(tank);
}

void ServerMapService::InstallAI(ServerTank& tank) {
    log.Debug(Format("Installing Ulmor AI on tank {0}, playmode {1}", tank.Name(), context_.PlayMode()));
    AIGameMode mode = AIGameMode::Tutorial;
    if (GameMode() != Common::GameMode::Tutorial1) {
        switch (context_.PlayMode()) {
            case Common::GamePlayMode::Skirmish:
                mode = AIGameMode::Skirmish;
                break;
            case Common::GamePlayMode::Domination:
                mode = AIGameMode::Domination;
                break;
            default:
                throw std::logic_error(
                    Format("GameServer is running an unknown GamePlayMode : {0}", context_.PlayMode()));
        }
    }
    DestroyAI(tank);
    tank.IsAIControlled = true;
    const auto& ais = *context_.ServerConfigurationFixed->UlmorUtilityAIConfiguration;
    installedAIs_[tank.InstanceId()] =
        Engine::Instantiate(*ais.GetAIObjectTemplate(tank.TankId(), mode), tank.UnitObject());
}

bool ServerMapService::DestroyAI(const ServerTank& tank) {
    const auto installed = installedAIs_.extract(tank.InstanceId());
    if (!installed || !installed.mapped()) return false;
    Engine::DestroyNow(installed.mapped().Get());
    return true;
}

void ServerMapService::UninstallAI(ServerTank& tank) {
    if (DestroyAI(tank) && tank.MovementMotor()) tank.MovementMotor()->SetTargetNone();
    tank.IsAIControlled = false;
}

}  // namespace Vornholt::Game::Server
