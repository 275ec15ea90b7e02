#pragma once

#include <gmock/gmock.h>

#include "engine/assets/memory_store.h"
#include "engine/assets/resources.h"
#include "game/core/records/npc_specifications.h"
#include "game/core/records/objective_specifications.h"
#include "game/server/objectives/server_power_up_spot.h"
#include "game/server/objects/server_tank.h"
#include "support/match/match_harness.h"

namespace Vornholt::Game::Server {

using Common::Team;

/// Four tanks south of the middle of the map that do nothing by themselves. Of the map's objects there are the bases,
/// their targets, the towers, the control points and the camps.
class BotTest : public testing::Test {
protected:
    BotTest() {
        match.KeepOnlyMapObjects([](const Core::MapObjectSpecification& record) {
            return IsOneOf<Core::BaseSpecification, Core::BaseTargetSpecification, Core::ControlTowerSpecification,
                           Core::ControlPointSpecification, Core::CreepCampSpecification>(record);
        });
        match.AddBot(Team::Team01, "Tank024");
        match.AddPlayer(Team::Team01, "Tank009");
        match.AddBot(Team::Team02, "Tank002");
        match.AddBot(Team::Team02, "Tank007");
        match.Prepare();
        powerUpSpot_ = *Engine::Resources::Load<Core::PowerUpSpotSpecification>("GameData/MapObjects/PowerUpSpot");
        powerUpSpot_.PowerUpInitialSpawnS = 1;
        for (const float x : {-100.f, 100.f})
            match.Service().CreateObject(nullptr, &powerUpSpot_, "Spot", At(x, 0), {}, Team::TeamNeutral);
        match.Service().StartMatch();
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

    /// Moves the map's two power-up spots there, and waits until they have filled.
    void OfferPowerUps(const Vector3& first, const Vector3& second) {
        const auto spots = match.Service().All<ServerPowerUpSpot>();
        spots[0]->SetPosition(first);
        spots[1]->SetPosition(second);
        EXPECT_TRUE(match.RunUntil([&] { return spots[1]->HasPowerUp(); }, 1));
    }

    /// An asset that the test has written. It may refer to the other one as "Other".
    template <class T>
    const T& Load(const std::string& xml, const std::string& other = "") {
        stores_.push_back(std::make_shared<Engine::MemoryStore>(
            std::map<std::string, std::string>{{"Asset.xml", xml}, {"Other.xml", other}}));
        return *stores_.back()->Load<T>("Asset");
    }

private:
    // They outlive the match.
    std::vector<std::shared_ptr<Engine::MemoryStore>> stores_;
    Core::PowerUpSpotSpecification powerUpSpot_;

protected:
    MatchHarness match;

private:
    template <class... Records>
    static bool IsOneOf(const Core::MapObjectSpecification& record) {
        return (dynamic_cast<const Records*>(&record) || ...);
    }
};

}  // namespace Vornholt::Game::Server
