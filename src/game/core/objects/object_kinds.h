#pragma once

#include "game/core/objects/i_unit.h"

// What map objects of both sides are, beside the interfaces that say what they can. An object may be of several kinds.
namespace Vornholt::Game::Core {

/// No player drives it.
struct INpc : virtual IUnit {};
struct ISentry : virtual INpc {};
struct ICreep : virtual INpc {};
/// A skill made it.
struct ISkillUnit : virtual IUnit {};
struct IDestructibleBuilding : virtual IDestructibleObject {};
struct IMarchingCreep {
    virtual ~IMarchingCreep() = default;
};

}  // namespace Vornholt::Game::Core
