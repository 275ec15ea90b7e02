#pragma once

#include <gmock/gmock.h>

#include "game/core/records/npc_specifications.h"
#include "game/core/records/objective_specifications.h"
#include "game/server/objects/server_tank.h"
#include "support/match/match_harness.h"

namespace Vornholt::Game::Server {

using Common::Team;

/// Four tanks south of the middle of the map that do nothing by themselves. Of the map's objects there are the bases,
/// their targets, the towers and the control points.
class BotTest : public testing::Test {
protected:
    BotTest() {
        match.KeepOnlyMapObjects([](const Core::MapObjectSpecification& record) {
            return IsOneOf<Core::BaseSpecification, Core::BaseTargetSpecification, Core::ControlTowerSpecification,
                           Core::ControlPointSpecification>(record);
        });
        match.AddBot(Team::Team01, "Tank024");
        match.AddPlayer(Team::Team01, "Tank009");
        match.AddBot(Team::Team02, "Tank002");
        match.AddBot(Team::Team02, "Tank007");
        match.Play();
        Self().SetPosition(At(0, 0));
        Friend().SetPosition(At(0, -10));
        Near().SetPosition(At(0, 15));
        Far().SetPosition(At(-6, 32));
        match.Run(0.5);  // to be seen
        SetHull(Self(), 0.75f);
        SetHull(Friend(), 0.5f);
        SetHull(Near(), 0.25f);
    }

    /// Seen from the bot, who looks north, towards the enemy's base.
    static Vector3 At(float x, float z) { return {250 + x, 0.05f, 180 + z}; }
    static void SetHull(ServerTank& tank, float share) { tank.SetHullPoints(tank.MaxHullPoints() * share); }

    ServerTank& Self() { return match.Tank(0); }
    /// A human.
    ServerTank& Friend() { return match.Tank(1); }
    // The enemies: a titan in attack range, and one beyond.
    ServerTank& Near() { return match.Tank(2); }
    ServerTank& Far() { return match.Tank(3); }

    /// The one of this team that is nearest to the bot.
    template <class T>
    T& Nearest(Team team) {
        return *std::ranges::min(match.Service().AllOfTeam<T>(team), {},
                                 [&](const auto& object) { return Distance(object->Position(), At(0, 0)); });
    }

    MatchHarness match;

private:
    template <class... Records>
    static bool IsOneOf(const Core::MapObjectSpecification& record) {
        return (dynamic_cast<const Records*>(&record) || ...);
    }
};

}  // namespace Vornholt::Game::Server
