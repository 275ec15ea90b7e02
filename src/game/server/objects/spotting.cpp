#include "game/server/objects/spotting.h"

#include <limits>

#include "engine/core/scene_object.h"
#include "game/server/i_server_map_service.h"
#include "game/server/objectives/server_observer_spot.h"
#include "game/server/objects/server_destructible_object.h"
#include "game/server/server_context.h"

namespace Vornholt::Game::Server {

namespace {

using Common::Team;

/// The one pass of a tick that grows with the square of the objects. So the spotters are gathered once for each team,
/// and the search for an object stops at the first sighting.
struct Spotter {
    const ServerMapObject* Object;
    Vector3 Position;
    float ReachSqr;  // beyond it nothing needs a closer look
};

struct SpottingTeam {
    Common::Team Team;
    std::vector<Spotter> Spotters{};
};

bool IsDead(const ServerMapObject& object) {
    const auto* destructible = object.As<ServerDestructibleObject>();
    return destructible && destructible->IsDead();
}

void LookFor(ServerMapObject& object, const SpottingTeam& observers, float networkRangeSqr) {
    const Team team = observers.Team;
    const bool cloaked = object.Cloaked() && !object.Detected();
    const bool hidden = object.IsInHideout() && !object.IsUnhidden(team);
    if (!cloaked && !hidden && object.IsUncovered(team)) {
        object.SetVisibleByTeam(team);
        return;
    }
    const Vector3 position = object.Position();
    for (const auto& [spotter, place, reachSqr] : observers.Spotters) {
        const float distanceSqr = (place - position).SqrMagnitude();
        if (distanceSqr < networkRangeSqr) object.SetNetworkVisibleByTeam(team);
        if (distanceSqr > reachSqr) continue;
        if (hidden && spotter->ActiveHideout() != object.ActiveHideout()) continue;
        if (cloaked && !spotter->Detector()) continue;
        if (!spotter->TestSpotting(object)) continue;
        object.SetVisibleByTeam(team);
        if (object.IsVisible(team)) return;  // a folded sentry refuses, and may still be near the next spotter
    }
}

using SpottingTeams = std::array<SpottingTeam, 3>;

SpottingTeams GatherSpotters(IServerMapService& mapService) {
    SpottingTeams teams{{{Team::Team01}, {Team::Team02}, {Team::TeamAI}}};
    for (const auto& object : mapService.MapObjects()) {
        if (!object->SpottingEnabled() || IsDead(*object)) continue;
        const float reach =
            object->Is<ServerObserverSpot>() ? std::numeric_limits<float>::infinity() : object->SightRadius();
        for (SpottingTeam& team : teams) {
            if (team.Team == object->Team()) team.Spotters.push_back({object.get(), object->Position(), reach * reach});
        }
    }
    return teams;
}

void Spot(ServerMapObject& object, const SpottingTeams& teams) {
    if (!object.UnitObject() || !object.UnitObject()->IsActive()) return;
    // A destroyed object is still here while a team has not seen its ruins.
    if (object.Destroyed() || !IsDead(object)) {
        const float networkRange = ServerContext::Current().Tuning().NetworkVisibilityCollisionRange;
        object.SetVisibleByTeam(object.Team());
        for (const SpottingTeam& team : teams) {
            if (team.Team != object.Team()) LookFor(object, team, networkRange * networkRange);
        }
    }
    object.UpdateNetworkVisibility();
}

}  // namespace

void UpdateSpotting(IServerMapService& mapService) {
    const auto objects = mapService.MapObjects();
    for (const auto& object : objects) object->ClearVisibilityFlags();
    const SpottingTeams teams = GatherSpotters(mapService);
    for (const auto& object : objects) Spot(*object, teams);
}

void UpdateSpottingOf(ServerMapObject& object) {
    object.ClearVisibilityFlags();
    Spot(object, GatherSpotters(object.MapService()));
}

}  // namespace Vornholt::Game::Server
