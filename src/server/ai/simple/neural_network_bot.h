#pragma once

#include <array>
#include <vector>

#include "server/ai/simple/i_bot.h"

// The two ends of a bot that learns: what it would see and what it would answer. There is no network between them.
namespace Vornholt::Game::Server {

struct IServerMapService;

ENUM(TankAIMovementAction, int32_t, Unknown = -1, Wait, DriveToBase, DriveToClosestCreep, DriveToBossCreep,
     DriveToFriendlyTank1, DriveToFriendlyTank2, DriveToFriendlyTank3, DriveToEnemyTank1, DriveToEnemyTank2,
     DriveToEnemyTank3, DriveToEnemyTank4, CapturePointA, CapturePointB, CapturePointC, CaptureResearchStation1,
     CaptureResearchStation2, CaptureObserverSpot, TakePowerUp, Count);
ENUM(TankAIAutoAttackAction, int32_t, Unknown = -1, StopAttack, AttackClosestCreep, AttackBossCreep,
     AttackClosestEnemySentry, AttackClosestEnemySkillUnit, AttackEnemyTank1, AttackEnemyTank2, AttackEnemyTank3,
     AttackEnemyTank4, Count);

/// The tanks and objectives of a match as one tank found them.
struct BotSensors {
    explicit BotSensors(ServerTank& tank);

    std::shared_ptr<ServerTank> Tank;
    /// The tank itself comes first in its team.
    std::vector<std::shared_ptr<ServerTank>> Team, EnemyTeam;
    std::vector<std::shared_ptr<ServerCaptureableObject>> CapturePoints, ResearchStations;
    // The first of each, or none.
    std::shared_ptr<ServerCaptureableObject> ObserverSpot;
    std::shared_ptr<ServerPowerUpSpot> PowerUpSot;
    Vector3 BasePosition;
};

struct NeuralNetworkSensors : BotSensors {
    using BotSensors::BotSensors;

    /// 69 plain numbers and three more for each research station. Fails on a map without three control points, an
    /// observer spot and a power-up spot.
    std::vector<double> Inputs() const;
};

struct NeuralNetworkActors {
    static constexpr size_t Movements = static_cast<size_t>(TankAIMovementAction::Count);
    static constexpr size_t Attacks = static_cast<size_t>(TankAIAutoAttackAction::Count);

    std::array<double, Movements + Attacks> Outputs{};

    void Set(TankAIMovementAction action, double value) { Outputs.at(static_cast<size_t>(action)) = value; }
    void Set(TankAIAutoAttackAction action, double value) {
        Outputs.at(Movements + static_cast<size_t>(action)) = value;
    }
    // The one with the largest output, the first among equals.
    TankAIMovementAction AIMovementAction() const;
    TankAIAutoAttackAction AIAutoAttackAction() const;
};

struct NeuralNetworkBot final : IBot {
    void SetCommanderOrder(ServerMapObject*, float) override {}
    // These always fail.
    BotActors Solve() override;
    bool LoggingEnabled() const override;
    void SetLoggingEnabled(bool) override;
};

}  // namespace Vornholt::Game::Server
