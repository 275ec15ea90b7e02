/*
 * Gathers the tanks and objectives around one tank and flattens them into a row of numbers, and
 * reads a decision back out of a row of outputs. The sensors are filled once, at construction, and
 * hold shared objects, so `Inputs` can be called again later and reads their current state.
 * Nothing joins the two ends: the bot itself throws when asked to decide or about its log.
 */
#include "server/ai/simple/neural_network_bot.h"

#include <algorithm>

#include "engine/core/require.h"
#include "engine/core/scene_object.h"
#include "game/core/script/variable_container.h"
#include "game/server/i_server_map_service.h"
#include "game/server/objectives/server_control_point.h"
#include "game/server/objectives/server_observer_spot.h"
#include "game/server/objectives/server_power_up_spot.h"
#include "game/server/objectives/server_research.h"
#include "game/server/objects/server_tank.h"

namespace Vornholt::Game::Server {

using Engine::Require;

namespace {
constexpr const char* noLog = "The log of the neural network bot is not implemented.";
}

// `Team{Tank}` seeds the list with the tank itself. `Tank` must therefore be initialised first,
// and the loop skips it so that it is not listed twice.
BotSensors::BotSensors(ServerTank& tank) : Tank(tank.Shared<ServerTank>()), Team{Tank} {
    IServerMapService& service = tank.MapService();
    for (const auto& other : service.Tanks()) {
        if (other != Tank) (other->Team() == tank.Team() ? Team : EnemyTeam).push_back(other);
    }
    for (const auto& point : service.All<ServerControlPoint>()) CapturePoints.push_back(point);
    for (const auto& station : service.All<ServerResearchStation>()) ResearchStations.push_back(station);
    if (const auto spots = service.All<ServerObserverSpot>(); !spots.empty()) ObserverSpot = spots[0];
    if (const auto spots = service.All<ServerPowerUpSpot>(); !spots.empty()) PowerUpSot = spots[0];
    // Once: each call moves on to the team's next spawn point.
    BasePosition = Require(service.GetSpawnLocationForTeam(tank.Team())).Position();
}

std::vector<double> NeuralNetworkSensors::Inputs() const {
    const ServerTank& own = *Tank;
    std::vector<double> inputs;
    const auto add = [&](auto... values) { (inputs.push_back(values), ...); };
    const auto addPlace = [&](const ServerTank& tank) {
        add(tank.Position().X, tank.Position().Z, tank.Rotation().EulerAngles().Y);
    };
    const auto addState = [&](const ServerTank& tank) {
        add(tank.HullPoints(), tank.DriveSpeed(), tank.EnergyPoints());
    };
    const auto addDistance = [&](const Vector3& place) { add((place - own.Position()).SqrMagnitude()); };
    const auto addObjective = [&](const ServerCaptureableObject& objective) {
        addDistance(objective.Position());
        add(objective.Team() == own.Team(), objective.IsContestedFor(own.Team()));
    };

    add(own.Credits(), own.HullPoints(), own.HullRepair(), own.DriveSpeed(), own.EnergyPoints());
    addPlace(own);
    // A slot has its size whatever is known about it.
    for (size_t slot = 0; slot < 3; ++slot) {
        // Six values to a slot. A missing mate leaves them zero, which keeps every later number at
        // its index; mates beyond the third are left out. Slot 0 is the tank itself.
        const size_t end = inputs.size() + 6;
        if (slot < Team.size()) {
            addState(*Team[slot]);
            addPlace(*Team[slot]);
        }
        inputs.resize(end);
    }
    for (size_t slot = 0; slot < 4; ++slot) {
        const size_t end = inputs.size() + 7;
        if (slot < EnemyTeam.size()) {
            const ServerTank& enemy = *EnemyTeam[slot];
            add(enemy.IsVisible(own.Team()));
            addState(enemy);
            // Out of sight, the place is left to the `resize` below: the slot then holds 0, the
            // three state values and three zeros.
            if (enemy.IsVisible(own.Team())) addPlace(enemy);
        }
        inputs.resize(end);
    }
    addDistance(BasePosition);
    // `at` throws when there are fewer than three points; a fourth is not read.
    for (size_t point = 0; point < 3; ++point) addObjective(*CapturePoints.at(point));
    for (const auto& station : ResearchStations) addObjective(*station);
    addObjective(Require(ObserverSpot));
    addDistance(Require(PowerUpSot).Position());
    add(PowerUpSot->HasPowerUp());
    return inputs;
}

TankAIMovementAction NeuralNetworkActors::AIMovementAction() const {
    return static_cast<TankAIMovementAction>(std::max_element(Outputs.begin(), Outputs.begin() + Movements) -
                                             Outputs.begin());
}

TankAIAutoAttackAction NeuralNetworkActors::AIAutoAttackAction() const {
    // The attack outputs follow the 18 movement outputs. If the largest of them is at index 20,
    // the answer is 20 - 18 = 2, `AttackBossCreep`.
    const auto first = Outputs.begin() + Movements;
    return static_cast<TankAIAutoAttackAction>(std::max_element(first, Outputs.end()) - first);
}

BotActors NeuralNetworkBot::Solve() { throw Core::NotSupportedError("There is no neural network to decide."); }

bool NeuralNetworkBot::LoggingEnabled() const { throw std::logic_error(noLog); }

void NeuralNetworkBot::SetLoggingEnabled(bool) { throw std::logic_error(noLog); }

}  // namespace Vornholt::Game::Server
