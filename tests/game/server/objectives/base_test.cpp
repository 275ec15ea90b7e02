#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "game/core/common_statics.h"
#include "game/core/records/effect_specifications.h"
#include "game/core/scene/i_map.h"
#include "game/server/npcs/server_lane_unit.h"
#include "game/server/objectives/server_base.h"
#include "game/server/objectives/server_power_up_spot.h"
#include "game/server/objects/battle_fixture.h"
#include "protocol/match/server_to_client/objectives.h"

namespace Vornholt::Game::Server {

using BaseTest = BattleTest;

TEST_F(BaseTest, KeepsItsTanksInUntilTheMatchBeginsAndCountsThemAsHome) {
    Keep<Core::BaseSpecification>();
    match.Prepare();
    const Vector3 center = First<ServerBase>(Team::Team01)->Position(), outside = center + Vector3{60, 0, 0};
    match.Run(1);
    EXPECT_TRUE(anna.Tank().IsInBase());
    anna.Tank().SetPosition(outside);
    match.Step();
    EXPECT_NEAR(Distance(anna.Tank().Position(), center), 40, 0.1);

    match.Service().StartMatch();
    anna.Tank().SetPosition(outside);
    match.Run(1);
    EXPECT_NEAR(Distance(anna.Tank().Position(), center), 60, 0.1);
    EXPECT_FALSE(anna.Tank().IsInBase());
}

TEST_F(BaseTest, SendsItsCreepsInWaves) {
    match.Play();
    auto& record = NewRecord<Core::BaseSpecification>();
    record.enableMarchingCreeps = true;
    record.CreepWaveSize = 3;
    record.spawnMarchingCreepsInitialDelay = 1;
    record.spawnMarchingCreepsIntervalSec = 0.5f;
    record.spawnMarchingCreepsWaveIntervalSec = 2;
    auto& creep = NewRecord<Core::MarchingCreepSpecification>();
    creep.HullPoints = creep.MaxHullPoints = 1;
    record.marchingCreepSpecificationLink = &creep;
    record.spawnEffectSpecificationLink = &NewRecord<Core::MapEffectSpecification>();
    Spawn<ServerBase>(record, Team::Team01);

    std::vector<int> ticks;
    for (int tick = 0; tick < 140; ++tick) {
        match.Step();
        if (match.Service().All<ServerMarchingCreep>().size() > ticks.size()) ticks.push_back(tick);
    }
    EXPECT_THAT(ticks, testing::ElementsAre(32, 48, 64, 129));
}

TEST_F(BaseTest, ItsDefenceShootsAtTheFirstLivingEnemyInRange) {
    Keep<Core::BaseDefenseSpecification>();
    ScriptedClient& carl = match.AddPlayer(Team::Team02);
    match.Play();
    const Vector3 gun = First<ServerBaseDefense>(Team::Team01)->Position();
    bert.Tank().SetEnableRespawn(false);  // so that his wreck stays in range
    bert.Tank().SetPosition(gun + Vector3{10, 0, 20});
    carl.Tank().SetPosition(gun + Vector3{-10, 0, 20});
    ASSERT_TRUE(match.RunUntil([&] { return bert.Tank().IsDead(); }, 20));
    EXPECT_EQ(carl.Tank().HullPoints(), carl.Tank().MaxHullPoints());
    EXPECT_TRUE(match.RunUntil([&] { return carl.Tank().IsDead(); }, 20));
    EXPECT_EQ(anna.Tank().HullPoints(), anna.Tank().MaxHullPoints());
}

TEST_F(BaseTest, ThePowerSourceIsShieldedUntilATowerFallsAndItsEndIsThatOfTheMatch) {
    Keep<Core::BaseTargetSpecification, Core::ControlTowerSpecification>();
    match.Play();
    const auto target = First<ServerBaseTarget>(Team::Team02);
    EXPECT_FALSE(target->IsVulnerable());
    EXPECT_EQ(Hit(anna.Tank(), *target, 100), 0);

    Kill(anna.Tank(), *First<ServerControlTower>(Team::Team02));
    EXPECT_TRUE(target->IsVulnerable());
    EXPECT_FALSE(First<ServerBaseTarget>(Team::Team01)->IsVulnerable());
    Kill(anna.Tank(), *target);
    match.Run(1);
    EXPECT_EQ(match.Service().MatchResult()->WinningTeam, Team::Team01);
}

TEST_F(BaseTest, BuildingsAreStrongWhenTheMatchBeginsAndCrawlersWhenItDragsOn) {
    Keep<Core::BaseTargetSpecification>();
    match.Prepare();
    match.Run(10);  // players may be waited for even longer
    match.Service().StartMatch();
    match.Step();
    const auto source = First<ServerBaseTarget>(Team::Team02);
    const auto hullOfANewCrawler = [&] {
        const auto crawler = match.Spawn("MarchingCreep", Team::Team01, {250, 0.05f, 200});
        match.Step();
        const float hull = crawler->As<ServerUnit>()->HullPoints();
        crawler->Destroy();
        return hull;
    };
    const float hull = hullOfANewCrawler();
    std::vector<float> hits;
    for (int minute = 0; minute < 12; ++minute) {
        hits.push_back(Hit(anna.Tank(), *source, 100));
        match.Run(60);
    }
    EXPECT_TRUE(std::ranges::is_sorted(hits));
    EXPECT_LT(hits[3], hits[11] / 20) << "nearly nothing for three minutes";
    EXPECT_LT(hits[5], hits[11] / 2);
    EXPECT_TRUE(source->Modifiers().empty());
    EXPECT_GT(hullOfANewCrawler(), 1.5f * hull);
}

TEST_F(BaseTest, NothingOnTheMapStandsInARock) {
    match.OnMapLoaded = nullptr;
    match.Play();
    match.Step(2);
    std::vector<Engine::Collider*> rocks;
    for (const auto& object : match.Service().All<ServerDestructibleObject>()) {
        Engine::Physics::OverlapSphere(object->Position() + Vector3{0, 2.5f, 0}, 2,
                                       Core::CommonStatics::EnvironmentLayerMask, rocks);
        EXPECT_THAT(rocks, testing::IsEmpty()) << object->Name();
    }
}

class PowerUpTest : public BattleTest {
protected:
    /// The first one comes after a second, the next ones after two.
    void StartWith(Core::PowerUpRespawnMode mode) {
        match.Prepare();
        auto& powerUp = NewRecord<PowerUp>();
        powerUp.Modifier = &gift;
        record.Model = match.Service().Map().GetMapObjectSpecification("PowerUpSpot")->Model;
        record.PowerUps = {&powerUp};
        record.PowerUpInitialSpawnS = 1;
        record.PowerUpRespawnS = 2;
        record.RespawnMode = mode;
        spot = Spawn<ServerPowerUpSpot>(record, Team::TeamNeutral);
        match.Service().StartMatch();
    }
    void DriveThrough(float shareOfHull) {
        anna.Tank().SetHullPoints(anna.Tank().MaxHullPoints() * shareOfHull);
        anna.Tank().SetPosition(Yard(0));
        match.Step(2);
        anna.Tank().SetPosition(Yard(20));
        match.Step(2);
    }
    float SecondsUntilNext() {
        EXPECT_TRUE(match.RunUntil([&] { return spot->HasPowerUp(); }, 5));
        return match.Service().CurrentPhaseTimeSec();
    }

    struct PowerUp : Core::PowerUpSpecification {
        std::string Id;
    };
    const Core::ModifierSpecification& gift = NewModifier();
    Core::PowerUpSpotSpecification& record = NewRecord<Core::PowerUpSpotSpecification>();
    std::shared_ptr<ServerPowerUpSpot> spot;
};

TEST_F(PowerUpTest, IsOnlyForATankThatNeedsItAndComesBackOnItsGrid) {
    StartWith(Core::PowerUpRespawnMode::EveryRespawnS);
    EXPECT_NEAR(SecondsUntilNext(), 1, 0.05);
    match.Run(0.5);
    DriveThrough(0.96f);
    EXPECT_TRUE(spot->HasPowerUp());
    DriveThrough(0.9f);
    EXPECT_TRUE(anna.Tank().HasModifier(gift.Id));
    EXPECT_EQ(anna.Last<ToClient::PowerUpPickedUp>().Player, anna.Player().ClientId);
    EXPECT_NEAR(SecondsUntilNext(), 3, 0.05);
}

TEST_F(PowerUpTest, GoesToWhoWaitsForItAndToWhoIsHitOnTheSpot) {
    StartWith(Core::PowerUpRespawnMode::EveryRespawnS);
    anna.Tank().SetHullPoints(anna.Tank().MaxHullPoints() / 2);
    anna.Tank().SetPosition(Yard(0));
    match.Run(1.5);
    EXPECT_TRUE(anna.Tank().HasModifier(gift.Id));

    anna.Tank().RemoveModifier(gift.Id, 1);
    anna.Tank().SetHullPoints(anna.Tank().MaxHullPoints());
    match.Run(3);
    EXPECT_TRUE(spot->HasPowerUp());
    anna.Tank().SetHullPoints(anna.Tank().MaxHullPoints() / 2);
    match.Step(2);
    EXPECT_TRUE(anna.Tank().HasModifier(gift.Id));
}

TEST_F(PowerUpTest, ComesBackAfterThePickUpUntilItsTowerFallsAndTheRecordStaysAsItWas) {
    StartWith(Core::PowerUpRespawnMode::EveryRespawnSAfterPickUp);
    match.Run(1.5);
    DriveThrough(0.5f);
    EXPECT_NEAR(SecondsUntilNext(), 3.5, 0.1);

    auto& tower = NewRecord<Core::ControlTowerSpecification>();
    tower.HullPoints = tower.MaxHullPoints = 1;
    tower.powerUpSpot = &record;
    Kill(anna.Tank(), *Spawn(tower, Team::Team02));
    match.Run(3);
    EXPECT_FALSE(spot->HasPowerUp());
    EXPECT_TRUE(bert.Last<ToClient::PowerUpSpotState>().Deactivated);
    EXPECT_EQ(record.RespawnMode, Core::PowerUpRespawnMode::EveryRespawnSAfterPickUp);
}

}  // namespace Vornholt::Game::Server
