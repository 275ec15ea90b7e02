#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/math/vector.h"
#include "game/client/client_fwd.h"
#include "game/core/motors/i_unit_targeting_controller.h"
#include "game/core/motors/motor_command.h"

namespace Vornholt::Game::Client {

/// Drives the player's tank along a path over the navigation mesh, with one command for each corner.
class PathFollower final : private Core::IUnitTargetingController {
public:
    /// A unit, or else a point.
    struct Destination {
        std::shared_ptr<ClientMapObject> Unit{};
        std::optional<Vector3> Position{};
        /// Near enough, in metres.
        std::optional<float> Range{};

        Vector3 Point() const;
    };

    void SetTank(std::weak_ptr<ClientUnit> tank) { tank_ = std::move(tank); }

    /// Changes nothing when there is no path.
    void Start(const Destination& destination, bool isNewCommand);
    /// Forgets the path; the motor keeps its command.
    void Clear();
    /// Forgets the path and halts the tank.
    void Stop();
    /// In every fixed step: plans again when something has kept the tank from its corner for a while.
    void WatchHeadway();

    /// Empty while there is no path.
    const std::vector<Vector3>& Corners() const { return corners_; }

private:
    std::optional<Vector3> NextCorner() const;
    /// To the next corner; a halt when there is none.
    Core::MotorCommandPtr MakeCommand(const ClientUnit& tank, bool isNewCommand) const;
    void TakeMotor(ClientUnit& tank, bool isNewCommand);

    void OnTargetingMotorAcquired(Core::UnitTargetingMotor& motor) override;
    void OnTargetingMotorLost(Core::UnitTargetingMotor& motor) override;
    void OnTargetingMotorTargetingFailed(Core::UnitTargetingMotor&) override { Clear(); }
    void OnTargetingMotorTargetingFinished(Core::UnitTargetingMotor& motor) override;

    std::weak_ptr<ClientUnit> tank_;
    Destination destination_;
    std::vector<Vector3> corners_;
    size_t nextCorner_ = 0;
    std::optional<float> rangeAtLastCorner_;
    bool onlyForward_ = false;
    Core::MotorCommandPtr currentCommand_;

    float nearestToCorner_ = 0;  // metres
    double lastHeadway_ = 0;     // fixed-step time
};

}  // namespace Vornholt::Game::Client
