#pragma once

#include <functional>

#include "game/server/objects/server_tank.h"
#include "server/ai/simple/i_bot.h"

namespace Vornholt::Game::Server {

/// Drives a tank to where its bot wants it, corner by corner along a path.
class BotDriver final : private Core::IUnitTargetingController {
public:
    /// It gives no orders while `mustStandStill`, since an order would break off what the tank is doing.
    BotDriver(ServerTank& tank, std::function<bool()> mustStandStill)
        : tank_(tank), mustStandStill_(std::move(mustStandStill)) {}
    virtual ~BotDriver() = default;

    /// Nothing changes when the tank is on its way there already, is there, or cannot get there.
    void DriveTo(const MovementActor& goal);
    /// Twice a second: follows a goal that moves, and plans anew for a tank that may be blocked.
    void CheckPath();

private:
    void Plan(MovementActor goal);
    std::optional<Vector3> SpotFor(const MovementActor& goal) const;
    MovementActor PresentGoal() const;
    Core::MotorCommandPtr CommandForNextCorner() const;

    void OnTargetingMotorAcquired(Core::UnitTargetingMotor& motor) override;
    void OnTargetingMotorLost(Core::UnitTargetingMotor& motor) override;
    void OnTargetingMotorTargetingFailed(Core::UnitTargetingMotor&) override { path_.clear(); }
    void OnTargetingMotorTargetingFinished(Core::UnitTargetingMotor& motor) override;

    ServerTank& tank_;
    const std::function<bool()> mustStandStill_;
    MovementActor goal_;
    std::optional<Vector3> plannedUnitPosition_;
    std::vector<Vector3> path_;  // empty when it follows none
    size_t nextCorner_ = 0;
    Core::MotorCommandPtr command_;
};

}  // namespace Vornholt::Game::Server
