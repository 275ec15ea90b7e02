#pragma once

namespace Vornholt::Game::Core {

struct MotorCommand;

/// For commands that strangers have sent. A motor relies on the value that its kind of target needs, in every tick
/// while the command stays current, and numbers that are not finite would put a unit nowhere. What fails here is
/// dropped with a warning.
bool CanBeCarriedOut(const MotorCommand& command);

}  // namespace Vornholt::Game::Core
