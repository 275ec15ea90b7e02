/*
 * Stores a map object's team and raises the change event if it differs.
 */
#include "game/core/objects/map_object_base.h"

namespace Vornholt::Game::Core {

void MapObjectBase::SetTeam(Common::Team team) {
    const Common::Team before = std::exchange(team_, team);
    if (before != team) onTeamChanged_.Raise(before, team);
}

}  // namespace Vornholt::Game::Core
