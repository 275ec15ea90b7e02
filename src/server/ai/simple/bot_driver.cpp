#include "server/ai/simple/bot_driver.h"

#include "engine/core/random.h"
#include "engine/render/debug_draw.h"
#include "game/core/motors/geometry_util.h"
#include "game/core/motors/movement_helper.h"
#include "game/server/i_server_map_service.h"

namespace Vornholt::Game::Server {

using Common::TargetingType;

namespace {

constexpr float arrivalDistance = 0.1f;

}  // namespace

MovementActor BotDriver::PresentGoal() const {
    const Core::IMovementMotor* motor = tank_.MovementMotor();
    const Core::MotorCommandPtr command = motor ? motor->CurrentCommand() : nullptr;
    if (!command || motor->Finished() || command->TargetingType == TargetingType::None) return {};
    return {As<ServerMapObject>(motor->FinalTargetObject()), command->FinalTargetPoint, command->TargetDirection};
}

void BotDriver::DriveTo(const MovementActor& goal) {
    if (!goal.HasSameGoal(PresentGoal())) Plan(goal);
}

void BotDriver::CheckPath() {
    if (path_.empty()) return;
    if (Distance(tank_.Position(), path_.back()) <= arrivalDistance) return path_.clear();
    const bool goalHasStayed = goal_.TargetUnit && plannedUnitPosition_ == goal_.TargetUnit->Position();
    const bool isStanding = tank_.MovementMotor() && tank_.MovementMotor()->Velocity() == Vector3::Zero;
    if (!goalHasStayed || isStanding) Plan(goal_);
}

/// None when the tank is there already, or finds no free place.
std::optional<Vector3> BotDriver::SpotFor(const MovementActor& goal) const {
    Vector3 spot = (goal.TargetUnit ? goal.TargetUnit->Position() : *goal.TargetPosition).Flat();
    if (Distance(tank_.Position(), spot) <= goal.TargetRange.value_or(arrivalDistance)) return std::nullopt;

    if (goal.FreeSpotSearchMode == FreeSpotSearch::Random && goal.TargetRange) {
        Engine::Random& random = Engine::Random::Game();
        const float distance = random.Range(0.f, *goal.TargetRange);
        spot += Quaternion::AngleAxis(random.Range(0.f, 360.f), Vector3::Up) * Vector3::Forward * distance;
    } else if (goal.FreeSpotSearchMode == FreeSpotSearch::Normal) {
        const Core::MovementHelper::FreeSpotSearch search{.SearchRadius = goal.TargetRange.value_or(0),
                                                          .IgnoreSource = true};
        if (!Core::MovementHelper::FindFreeSpot(tank_, Vector3(spot), search, spot)) return std::nullopt;
    }
    return spot;
}

void BotDriver::Plan(MovementActor goal) {
    const ServerMapObject* unit = goal.TargetUnit.get();
    const bool isHidden = unit && unit->Is<ServerDestructibleObject>() && !unit->IsVisible(tank_.Team());
    if (isHidden || (!unit && !goal.TargetPosition)) return path_.clear();

    const std::optional<Vector3> spot = SpotFor(goal);
    std::vector<Vector3> path;
    if (!spot || !Engine::Navigation::Path(tank_.Position(), *spot, Core::NavMeshLayerMask::DefaultLayerMask, path))
        return;
    for (size_t corner = 1; corner < path.size(); ++corner)
        Engine::DebugDraw::Line(path[corner - 1], path[corner], {0, 1, 1}, 10);

    const auto nextWaypoint = [this] {
        return nextCorner_ < path_.size() ? std::optional(path_[nextCorner_]) : std::nullopt;
    };
    const std::optional<Vector3> formerWaypoint = nextWaypoint();
    path_ = std::move(path);
    nextCorner_ = 1;
    plannedUnitPosition_ = unit ? std::optional(unit->Position()) : std::nullopt;
    goal_ = std::move(goal);
    if (nextWaypoint() == formerWaypoint || !tank_.MovementMotor()) return;

    command_ = CommandForNextCorner();
    command_->IsNewCommand = true;
    tank_.MovementMotor()->TryToActivateController(*this, true);
}

/// Past the last corner it is one to stop.
Core::MotorCommandPtr BotDriver::CommandForNextCorner() const {
    const auto command = std::make_shared<Core::MotorCommand>();
    command->InstanceId = tank_.InstanceId();
    command->System = Common::TargetingSystem::Movement;
    command->StartTick = tank_.MapService().CurrentTick() + 1;
    command->Movement.emplace();
    if (nextCorner_ >= path_.size()) return command;

    command->TargetingType = TargetingType::Point;
    command->TargetPoint = path_[nextCorner_];
    command->FinalTargetPoint = goal_.TargetPosition;
    if (goal_.TargetUnit) command->FinalTargetUnit = goal_.TargetUnit->InstanceId();
    if (nextCorner_ + 1 == path_.size()) {
        command->Range = goal_.TargetRange;
        command->Movement->ExactStop = true;
    }
    return command;
}

void BotDriver::OnTargetingMotorAcquired(Core::UnitTargetingMotor& motor) {
    if (command_ && !mustStandStill_()) motor.SetExternTarget(command_);
}

void BotDriver::OnTargetingMotorLost(Core::UnitTargetingMotor&) {
    path_.clear();
    command_ = nullptr;
}

void BotDriver::OnTargetingMotorTargetingFinished(Core::UnitTargetingMotor& motor) {
    if (!command_ || command_->TargetingType != TargetingType::Point || path_.empty() || mustStandStill_())
        return path_.clear();
    ++nextCorner_;
    command_ = CommandForNextCorner();
    if (nextCorner_ >= path_.size()) path_.clear();
    motor.SetExternTarget(command_);
}

}  // namespace Vornholt::Game::Server
