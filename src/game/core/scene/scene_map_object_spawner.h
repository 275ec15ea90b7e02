#pragma once

#include <vector>

#include "engine/core/component.h"
#include "engine/core/fields.h"
#include "game/core/engine_names.h"
#include "game/core/records/links.h"
#include "net/common/match.h"
#include "net/common/team.h"

namespace Vornholt::Game::Core {

/// A place in a map scene where the server creates a map object when the match starts. The object gets the name of the
/// scene object.
///
/// The record stands in a file of its own when several places share it, else right here, and may then name what stands
/// around it. The children are switched off, since they only show measures: volumes that physics must see stand beside.
class SceneMapObjectSpawner final : public Engine::Component {
public:
    MapObjectSpecificationLink ObjectSpec;
    Common::Team Team = Common::Team::TeamNeutral;
    std::vector<Common::GameMode> ExcludedGameModes;

    void OnWake() override;

    static void Fields(auto&& f) {
        f(Member<&SceneMapObjectSpawner::ObjectSpec>);
        f(Member<&SceneMapObjectSpawner::Team>);
        f(Member<&SceneMapObjectSpawner::ExcludedGameModes>);
    }
};

/// Where the tanks of a team appear.
class SpawnLocation final : public Engine::Component {
public:
    Common::Team team = Common::Team::TeamInvalid;

    static void Fields(auto&& f) { f(Member<&SpawnLocation::team>); }
};

}  // namespace Vornholt::Game::Core
