#include "game/core/motors/driving_record.h"

#include <bit>

#include "engine/core/loop.h"
#include "game/core/motors/driving_ground.h"
#include "game/core/motors/movement_force.h"

namespace Vornholt::Game::Core {

namespace {

/// Numbers that stay the same for ever.
class Dice {
public:
    int Below(int count) {
        state_ = state_ * 6364136223846793005u + 1442695040888963407u;
        return int((state_ >> 33) % uint64_t(count));
    }
    float Between(float low, float high) { return low + (high - low) * (float(Below(1 << 16)) / (1 << 16)); }
    Vector3 Place() { return {Between(-40, 40), 0, Between(-40, 40)}; }
    bool Chance(int percent) { return Below(100) < percent; }

private:
    uint64_t state_ = 20240;
};

MotorCommandPtr RollCommand(Dice& dice, int units) {
    auto command = std::make_shared<MotorCommand>();
    command->TargetingType = Common::TargetingType(dice.Below(4));
    command->TargetPoint = dice.Place();
    command->TargetDirection = dice.Place();
    command->TargetUnit = 1 + dice.Below(units);
    if (dice.Chance(20)) command->Range = dice.Between(0, 15);
    command->Movement = MotorCommand::MovementOptions{dice.Chance(60), dice.Chance(30)};
    return command;
}

std::shared_ptr<MovementForce> RollForce(Dice& dice, uint32_t tick) {
    auto force = std::make_shared<MovementForce>();
    force->ForceType = Common::MovementForceType(dice.Below(4));
    force->StartTick = tick - 3 + uint32_t(dice.Below(6));
    force->CompletionTick = force->StartTick + 8 + uint32_t(dice.Below(30));
    force->MovementForceTarget =
        force->ForceType == Common::MovementForceType::Direction ? dice.Place().Normalized() : dice.Place();
    force->MovementForceTargetRotation = Quaternion::Euler(0, dice.Between(0, 360), 0);
    force->MovementSpeed = dice.Between(5, 30);
    force->RotationSpeed = dice.Between(90, 400);
    force->CollidesWithTerrain = dice.Chance(80);
    force->CollidesWithUnits = dice.Chance(50);
    return force;
}

void PutGround(Dice& dice) {
    PutBox({0, -0.5f, 0}, {400, 1, 400});
    for (int side = 0; side < 4; ++side) {
        const Quaternion turn = Quaternion::Euler(0, float(side) * 90, 0);
        PutBox(turn * Vector3{0, 2, 50}, {100, 4, 2}, turn);
    }
    for (int i = 0; i < 20; ++i) {
        // One after the other: in which order arguments are evaluated is each compiler's choice.
        const float degrees = dice.Between(0, 90);
        const Vector3 size{dice.Between(1, 8), 5, dice.Between(1, 8)};
        PutBox(dice.Place(), size, Quaternion::Euler(0, degrees, 0));
    }
    PutBox({10, 0, 10}, {12, 0.5f, 12}, Quaternion::Euler(6, 30, 0));  // up and over
}

}  // namespace

std::vector<uint32_t> DriveRecord() {
    Engine::Loop::Reset();
    Dice dice;
    PutGround(dice);
    std::vector<uint32_t> record;
    {
        ArenaMatch match;
        std::vector<std::shared_ptr<ArenaUnit>> units;
        for (int i = 0; i < DrivingRecord::Units; ++i) {
            const Vector3 place{float(i) * 5 - 10, 0, -45};
            const bool flies = i + 1 == DrivingRecord::Units;
            units.push_back(flies ? PutUnit<AtlasDroneMovementSpecificationLink>(match, place) : PutUnit(match, place));
        }
        for (int tick = 0; tick < DrivingRecord::Ticks; ++tick) {
            ArenaUnit& chosen = *units[dice.Below(DrivingRecord::Units)];
            if (dice.Chance(8)) {
                const bool aims = dice.Chance(30);
                chosen.Motor(aims ? Common::TargetingSystem::Main : Common::TargetingSystem::Movement)
                    .SetTarget(RollCommand(dice, DrivingRecord::Units));
            }
            if (dice.Chance(1)) chosen.Now.MovementForce = RollForce(dice, match.CurrentTick());
            if (dice.Chance(1)) chosen.Now.DriveSpeed = dice.Between(4, 18);
            if (dice.Chance(1)) chosen.Now.IgnoreUnitCollisions = !chosen.Now.IgnoreUnitCollisions;
            chosen.Now.Immobilized = dice.Chance(2);
            match.Step();

            for (const auto& unit : units) {
                const auto& hull = static_cast<HullMotor&>(*unit->MovementMotor());
                const Vector3 place = unit->Position(), aim = unit->UnitObject()->Children()[0]->Forward();
                const Quaternion turn = unit->Rotation();
                for (const float value :
                     {float(hull.State.MovementDirection), place.X, place.Y, place.Z, turn.X, turn.Y, turn.Z, turn.W,
                      aim.X, aim.Y, aim.Z, hull.State.AccelerationState, hull.State.CurrentVelocity}) {
                    record.push_back(std::bit_cast<uint32_t>(value));
                }
            }
        }
    }
    Engine::Loop::Reset();
    return record;
}

}  // namespace Vornholt::Game::Core
