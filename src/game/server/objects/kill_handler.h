#pragma once

#include "game/server/objects/object_kinds.h"

// Settles a death: who gets the kill and who assisted, what they earn, and what the players are told. The victim calls
// one of these first thing in its death, while its combat history and its modifiers are still there.
namespace Vornholt::Game::Server {

void HandleTankKill(ServerTank& victim);
void HandleNpcKill(ServerNpc& victim);
void HandleMarchingCreepKill(ServerMarchingCreep& victim);
/// Rewards the kill and deactivates the tower's power-up spot.
void HandleControlTowerKill(ServerControlTower& victim);

}  // namespace Vornholt::Game::Server
