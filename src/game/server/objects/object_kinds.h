#pragma once

#include <cstdint>
#include <type_traits>

// The classes of the server's map objects, declared in one place. Each has a bit in the objects that are of that class,
// so that `object.Is<ServerTank>()` and `object.As<ServerTank>()` cost one test instead of a `dynamic_cast`.
namespace Vornholt::Game::Server {

class ServerMapObject;
class ServerModifiableObject;
class ServerDestructibleObject;
class ServerUnit;
class ServerTank;

// Made by skills
class ServerEffect;
class ServerLinkedEffect;
class ServerProjectile;
class ServerExplosion;
class ServerSkillUnit;

// Objectives
class ServerCaptureableObject;
class ServerControlPoint;
class ServerObserverSpot;
class ServerResearchStation;
class ServerResearchSpot;
class ServerPowerUpSpot;
class ServerHideout;
class ServerDestructibleBuilding;
class ServerBase;
class ServerBaseBarrier;
class ServerBaseDefense;
class ServerBaseTarget;

// Units that nobody drives
class ServerCreepCamp;
class ServerNpc;
class ServerCreep;
class ServerSentry;
class ServerLaneUnit;
class ServerMarchingCreep;
class ServerControlTower;

namespace Detail {
template <class T, class... Kinds>
constexpr uint32_t BitAmong() {
    static_assert((std::is_same_v<T, Kinds> || ...), "the class is missing in KindBit");
    static_assert(sizeof...(Kinds) <= 32);
    uint32_t bit = 1;
    (void)((std::is_same_v<T, Kinds> || (bit <<= 1, false)) || ...);
    return bit;
}
}  // namespace Detail

/// The constructor of each of these classes calls `AddKind<Class>()`.
template <class T>
constexpr uint32_t KindBit = Detail::BitAmong<
    std::remove_const_t<T>, ServerMapObject, ServerModifiableObject, ServerDestructibleObject, ServerUnit, ServerTank,
    ServerEffect, ServerLinkedEffect, ServerProjectile, ServerExplosion, ServerSkillUnit, ServerCaptureableObject,
    ServerControlPoint, ServerObserverSpot, ServerResearchStation, ServerResearchSpot, ServerPowerUpSpot, ServerHideout,
    ServerDestructibleBuilding, ServerBase, ServerBaseBarrier, ServerBaseDefense, ServerBaseTarget, ServerCreepCamp,
    ServerNpc, ServerCreep, ServerSentry, ServerLaneUnit, ServerMarchingCreep, ServerControlTower>();

}  // namespace Vornholt::Game::Server
