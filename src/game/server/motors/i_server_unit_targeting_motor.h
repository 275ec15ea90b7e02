#pragma once

#include <iosfwd>
#include <memory>

#include "game/core/motors/unit_targeting_motor.h"
#include "game/server/protocol_names.h"

namespace Vornholt::Game::Server {

/// What the server adds to a motor: it keeps the clients' copies in line. Only the unit needs this side; skills and
/// bots direct the motor itself, see `ServerUnit::TargetingMotor`.
struct IServerUnitTargetingMotor {
    virtual ~IServerUnitTargetingMotor() = default;
    virtual Core::UnitTargetingMotor& Motor() = 0;

    /// Since the last `GetSynchronizationMessage`.
    virtual bool SynchronizationMessageChanged() const = 0;
    /// The motor's state; none for a motor that has none. With `newPosition` clients take it over at once.
    virtual MessageToClient GetSynchronizationMessage(bool newPosition) = 0;

    /// For a developer who compares server and client: a motor with a queue writes a line for each command and tick.
    std::ostream* syncFile = nullptr;
};

}  // namespace Vornholt::Game::Server
