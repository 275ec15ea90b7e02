#include "game/server/npcs/server_lane_unit.h"
#include "game/server/objectives/server_control_point.h"
#include "game/server/objects/battle_fixture.h"

// What the authored graphs make of situations that a player sees in every match.
namespace Vornholt::Game::Server {
namespace {

class ConductTest : public BattleTest {
protected:
    /// On the middle lane, measured from the middle of the map.
    static Vector3 Lane(float x, float z) { return {250 + x, 0.05f, 242 + z}; }

    /// An enemy who neither moves nor falls.
    void HoldUpBert(const Vector3& position) {
        bert.Tank().SetPosition(position);
        match.AfterStep = [this] { bert.Tank().SetHullPoints(bert.Tank().MaxHullPoints()); };
    }

    static float SmallestGap(const std::vector<Vector3>& places) {
        float gap = std::numeric_limits<float>::infinity();
        for (size_t one = 0; one < places.size(); ++one) {
            for (size_t other = 0; other < one; ++other) gap = std::min(gap, Distance(places[one], places[other]));
        }
        return gap;
    }
};

TEST_F(ConductTest, ABotStopsToTakeAControlPointOnItsWayAndThenGoesOn) {
    Keep<Core::BaseTargetSpecification, Core::ControlPointSpecification>();
    match.AddBot(Team::Team01, "Tank007", Common::BotMode::UtilityAI);
    match.Play();
    match.Tank(2).SetPosition(Lane(0, -60));
    EXPECT_TRUE(match.RunUntil([&] { return match.Tank(2).Position().Z > Lane(0, 40).Z; }, 30));
    EXPECT_EQ(match.Service().AllOfTeam<ServerControlPoint>(Team::Team01).size(), 1u);
}

TEST_F(ConductTest, TanksThatComeInFileFightWithRoomBetweenThem) {
    for (int bot = 0; bot < 3; ++bot) match.AddBot(Team::Team01, "Tank024", Common::BotMode::UtilityAI);
    match.Play();
    HoldUpBert(Lane(0, -20));
    for (const size_t bot : {2, 3, 4}) match.Tank(bot).SetPosition(Lane(0, -34 - 5 * static_cast<float>(bot - 1)));
    match.Run(8);
    EXPECT_GT(SmallestGap({match.Tank(2).Position(), match.Tank(3).Position(), match.Tank(4).Position()}), 7);
}

TEST_F(ConductTest, AHurtBotUsesItsCloakToGetAway) {
    Keep<Core::BaseSpecification, Core::BaseTargetSpecification>();
    match.AddBot(Team::Team01, "Tank007", Common::BotMode::UtilityAI);
    match.Play();
    HoldUpBert(Lane(0, -20));
    ServerTank& bot = match.Tank(2);
    bot.SetPosition(Lane(0, -36));
    bot.SetHullPoints(bot.MaxHullPoints() * 0.25f);
    ASSERT_TRUE(match.RunUntil([&] { return bot.HasModifier("Cloak"); }, 5));
    match.Run(3);
    EXPECT_TRUE(bot.HasModifier("Cloak"));
    EXPECT_GT(Distance(bot.Position(), bert.Tank().Position()), 30);
}

TEST_F(ConductTest, CreepsThatComeInFileStopSideBySide) {
    Keep<Core::BaseTargetSpecification>();
    match.Play();
    HoldUpBert(Lane(0, -40));
    for (const float z : {-66.f, -69.f, -72.f}) match.Spawn("MarchingCreep", Team::Team01, Lane(0, z));
    match.Run(8);
    std::vector<Vector3> places;
    for (const auto& creep : match.Service().All<ServerMarchingCreep>()) {
        EXPECT_LT(Distance(creep->Position(), bert.Tank().Position()), creep->AttackRange());
        places.push_back(creep->Position());
    }
    EXPECT_GT(SmallestGap(places), 3);
}

}  // namespace
}  // namespace Vornholt::Game::Server
