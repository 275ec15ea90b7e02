#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/server/objects/object_kinds.h"
#include "game/server/protocol_names.h"

// What the combat history of a dead object tells.
namespace Vornholt::Game::Server {

struct KillEvaluation {
    /// The victim itself when nobody else is to blame.
    std::shared_ptr<ServerMapObject> Killer;
    /// Each once, and never the killer. For a tank: the enemies who harmed it, and the friends who helped the last of
    /// them. For a tower, and a creep that missions count: the tanks that harmed it. For other victims none.
    std::vector<std::shared_ptr<ServerTank>> Assistants;
};

KillEvaluation EvaluateKill(ServerDestructibleObject& victim);

/// The entries of the history that players are shown.
MessageToClient DeathRecapMessage(const ServerDestructibleObject& victim);

}  // namespace Vornholt::Game::Server
