/*
 * Leads a tank along a path over the navigation mesh by giving its movement motor one corner at a
 * time. `Start` finds the path and asks for the motor; once the motor is acquired, it gets the
 * current command, and when it has finished that, the next corner follows. `WatchHeadway` looks
 * for a new path when the tank gets no nearer to its corner. When the motor is lost, path and
 * command are dropped.
 */
#include "game/client/control/path_follower.h"

#include <algorithm>

#include "engine/core/time.h"
#include "engine/navigation/navigation.h"
#include "engine/render/debug_draw.h"
#include "game/client/client_map_service.h"
#include "game/client/motors/client_motors.h"
#include "game/client/objects/client_unit.h"
#include "game/core/common_statics.h"
#include "game/core/motors/geometry_util.h"

namespace Vornholt::Game::Client {

using Common::TargetingType;
using Core::CommonStatics;
using Engine::Navigation;
using Engine::Time;

namespace {

constexpr float smallestHeadway = 0.1f;  // metres
constexpr float patience = 0.5f;         // seconds without headway
/// Metres. A tank that is stuck so near its destination has another one standing on it, and has arrived.
constexpr float besideDestination = 4.5f;

/// Empty when there is no path, not even from the mesh beside the start.
std::vector<Vector3> FindPath(const Vector3& from, const Vector3& to) {
    const int areas = Core::NavMeshLayerMask::DefaultLayerMask;
    std::vector<Vector3> corners;
    const auto searchFrom = [&](const Vector3& point, float radius) {
        const std::optional<Vector3> start = Navigation::Sample(point, radius, areas);
        return start && Navigation::Path(*start, to, areas, corners);
    };
    // The second attempt starts from a point one metre towards the destination and accepts mesh
    // within 10 metres of it.
    if (!searchFrom(from, 0)) searchFrom(from + (to - from).Normalized(), 10);
    return corners;
}

}  // namespace

// A unit is asked for its present position, so a new search follows it when it has moved. Without
// a unit the position must be set, or `value` throws.
Vector3 PathFollower::Destination::Point() const { return Unit ? Unit->Position() : Position.value(); }

void PathFollower::Start(const Destination& destination, bool isNewCommand) {
    const auto tank = tank_.lock();
    if (!CommonStatics::IsValidMapObject(tank.get()) || tank->IsDead()) return;
    std::vector<Vector3> corners = FindPath(tank->Position(), destination.Point());
    // Nothing has been changed so far: when no path is found, the tank keeps the one that it has.
    if (corners.empty()) return;

    const std::optional<Vector3> oldCorner = NextCorner();
    destination_ = destination;
    corners_ = std::move(corners);
    // Corner 0 is where the path starts, so the tank heads for corner 1.
    nextCorner_ = 1;

    // A destination beside the mesh is farther from the last corner than from the end of the path.
    rangeAtLastCorner_ = destination.Range;
    const float shortfall = (destination.Point() - corners_.back()).Flat().Magnitude();
    if (destination.Range && shortfall > CommonStatics::MoveInRangeOvershoot / 3) {
        // With a range of 20 and a path that ends 6 short of the destination, the tank may stop 14
        // from the last corner. A shortfall of 25 would give a negative range, hence the limit at
        // 0.
        rangeAtLastCorner_ = std::max(0.f, *destination.Range - shortfall);
    }
    float squaredLengths = 0;
    for (size_t i = 1; i < corners_.size(); ++i) {
        squaredLengths += (corners_[i] - corners_[i - 1]).SqrMagnitude();
        Engine::DebugDraw::Line(corners_[i - 1], corners_[i], {0, 1, 1, 1}, 10);
    }
    onlyForward_ =
        squaredLengths >= CommonStatics::TravelOnlyForwardPathDistance * CommonStatics::TravelOnlyForwardPathDistance;

    // The old corner was read before the path was replaced. If the new path leads to the same one,
    // the motor goes on with its present command.
    if (NextCorner() != oldCorner) TakeMotor(*tank, isNewCommand);
}

void PathFollower::Clear() {
    // `nextCorner_` may stay as it is, since no index is below the size of an empty list and
    // `NextCorner` then gives none.
    corners_.clear();
    destination_ = {};
}

void PathFollower::Stop() {
    Clear();
    // With the path cleared, the command has no target point, and that is what ends the drive.
    if (const auto tank = tank_.lock()) TakeMotor(*tank, true);
}

void PathFollower::WatchHeadway() {
    const auto tank = tank_.lock();
    const std::optional<Vector3> corner = NextCorner();
    if (!tank || !corner) return;
    const float distance = (*corner - tank->Position()).Flat().Magnitude();
    // `TakeMotor` sets the nearest distance to infinity, so the first look at a corner counts as
    // headway. After that, from a nearest distance of 10, 9.95 is not enough and 9.85 is.
    const bool hasHeadway = distance < nearestToCorner_ - smallestHeadway;
    if (!hasHeadway && Time::FixedTime() < lastHeadway_ + patience) return;
    // Also done when patience has run out, which gives the tank another half second before the
    // next attempt.
    nearestToCorner_ = distance;
    lastHeadway_ = Time::FixedTime();
    if (hasHeadway) return;

    const bool isBlockedAtItsEnd = nextCorner_ + 1 == corners_.size() && distance < besideDestination &&
                                   tank->MovementMotor() && tank->MovementMotor()->IsDriving();
    // The search for a way round continues the same order, so it does not count as a new command.
    isBlockedAtItsEnd ? Stop() : Start(Destination(destination_), false);
}

std::optional<Vector3> PathFollower::NextCorner() const {
    return nextCorner_ < corners_.size() ? std::optional(corners_[nextCorner_]) : std::nullopt;
}

Core::MotorCommandPtr PathFollower::MakeCommand(const ClientUnit& tank, bool isNewCommand) const {
    auto command = std::make_shared<Core::MotorCommand>();
    command->InstanceId = tank.InstanceId();
    command->System = Common::TargetingSystem::Movement;
    command->StartTick = tank.MapService().EstimatedTick() + 1;
    command->IsNewCommand = isNewCommand;
    command->Movement.emplace();
    command->TargetPoint = NextCorner();
    if (!command->TargetPoint) return command;

    const bool isLast = nextCorner_ + 1 == corners_.size();
    command->TargetingType = TargetingType::Point;
    // Range and exact stop belong to the last corner; at the corners before it the tank need not
    // halt.
    if (isLast) command->Range = rangeAtLastCorner_;
    command->Movement = {.ExactStop = isLast, .OnlyForward = onlyForward_};
    command->FinalTargetPoint = destination_.Position;
    if (destination_.Unit) command->FinalTargetUnit = destination_.Unit->InstanceId();
    return command;
}

void PathFollower::TakeMotor(ClientUnit& tank, bool isNewCommand) {
    if (!tank.MovementMotor()) return;
    // The command must be ready before the motor is asked for, because `OnTargetingMotorAcquired`
    // hands over whatever is stored here.
    currentCommand_ = MakeCommand(tank, isNewCommand);
    nearestToCorner_ = std::numeric_limits<float>::infinity();
    tank.MovementMotor()->TryToActivateController(*this, true);
}

void PathFollower::OnTargetingMotorAcquired(Core::UnitTargetingMotor& motor) {
    if (currentCommand_) motor.SetTarget(currentCommand_);
}

void PathFollower::OnTargetingMotorLost(Core::UnitTargetingMotor&) {
    Clear();
    currentCommand_ = nullptr;
}

void PathFollower::OnTargetingMotorTargetingFinished(Core::UnitTargetingMotor& motor) {
    // An earlier command may finish while the latest still waits for its tick, or finish once more in a replay.
    const auto tank = tank_.lock();
    if (!tank || !NextCorner() || !SameCommand(motor.CurrentCommand().get(), currentCommand_.get())) return;
    // With three corners the index goes from 1 to 2, then to 3, which clears the path. `TakeMotor`
    // follows in both cases, with the next corner or with a command that has no target.
    if (++nextCorner_ == corners_.size()) Clear();
    TakeMotor(*tank, false);
}

}  // namespace Vornholt::Game::Client
