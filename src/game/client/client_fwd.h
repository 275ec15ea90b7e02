/*
 * Declares the classes of the match client and the base messages of both directions without
 * defining them, so that headers can hold pointers and references to them without pulling in their
 * definitions. Code that calls their members, derives from them or destroys them needs the full
 * header.
 */
#pragma once

#include "game/core/engine_names.h"

namespace Vornholt::GameServerGameClientProtocol {
namespace GameClientToGameServer {
struct BaseMessage;
}
namespace GameServerToGameClient {
// Both directions use the same name for their base, so only the namespace, or the aliases
// `ToServer` and `FromServer` below, tells them apart.
struct BaseMessage;
}
}  // namespace Vornholt::GameServerGameClientProtocol

// The classes of the match client, for headers that only name them.
namespace Vornholt::Game::Client {

namespace ToServer = GameServerGameClientProtocol::GameClientToGameServer;
namespace FromServer = GameServerGameClientProtocol::GameServerToGameClient;

class ClientMapMain;
class ClientMapService;

class ClientMapObject;
class ClientModifiableObject;
class ClientDestructibleObject;
class ClientUnit;
class ClientTank;
class ClientCaptureableObject;
class ClientControlPoint;
class ClientControlTower;
class ClientResearchSpot;
class ClientBase;
class ClientBaseTarget;

class ClientUserTriggeredSkill;
class ClientConsumableSkillManager;
class ClientUnitSkillSlot;
class ClientTankInventorySlot;

class TankPlayerController;
class TrackUnitController;

}  // namespace Vornholt::Game::Client
