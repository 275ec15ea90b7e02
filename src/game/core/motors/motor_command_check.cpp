/*
 * Passes a command only if the value that its kind of target needs is there and the vectors and
 * floats it carries are finite, even those that this kind does not use.
 */
#include "game/core/motors/motor_command_check.h"

#include "game/core/motors/motor_command.h"

namespace Vornholt::Game::Core {

namespace {

bool HasTarget(const MotorCommand& command) {
    switch (command.TargetingType) {
        case Common::TargetingType::None:
            return true;
        case Common::TargetingType::Direction:
            return command.TargetDirection.has_value();
        case Common::TargetingType::Point:
            return command.TargetPoint.has_value();
        case Common::TargetingType::Unit:
            return command.TargetUnit.has_value();
    }
    // An enum can hold a number that no case names; a command with such a kind is refused.
    return false;
}

// Absent counts as finite: whether a value must be there is decided by `HasTarget`.
bool IsFinite(const std::optional<Vector3>& vector) { return !vector || vector->IsFinite(); }
bool IsFinite(const std::optional<float>& number) { return !number || std::isfinite(*number); }

}  // namespace

bool CanBeCarriedOut(const MotorCommand& command) {
    return HasTarget(command) && IsFinite(command.TargetDirection) && IsFinite(command.TargetPoint) &&
           IsFinite(command.FinalTargetPoint) && IsFinite(command.Range) && IsFinite(command.TraverseSpeed);
}

}  // namespace Vornholt::Game::Core
