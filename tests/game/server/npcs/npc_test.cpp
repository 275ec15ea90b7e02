#include "game/server/npcs/server_creep_camp.h"
#include "game/server/npcs/server_lane_unit.h"
#include "game/server/npcs/server_npc.h"
#include "game/server/objectives/server_control_point.h"
#include "game/server/objects/battle_fixture.h"
#include "protocol/match/server_to_client/objectives.h"

namespace Vornholt::Game::Server {

namespace {
bool IsHurt(const ServerDestructibleObject& object) { return object.HullPoints() < object.MaxHullPoints(); }
}  // namespace

/// The marauders in the south-east, with Anna at the mouth of their hollow.
class CampTest : public BattleTest {
protected:
    CampTest() {
        match.KeepOnlyMapObjects([](const auto& record) { return record.Id == "MaraudersTeam01"; });
        match.Play();
        camp = First<ServerCreepCamp>(Team::TeamAI);
        anna.Tank().SetPosition(camp->Position() + Vector3{0, 0, 26});
        match.Run(1);
    }
    std::vector<std::shared_ptr<ServerCreep>> Creeps() const {
        return match.Service().AllOfTeam<ServerCreep>(Team::TeamAI);
    }

    std::shared_ptr<ServerCreepCamp> camp;
};

TEST_F(CampTest, AllFightWhoHurtsOneAndGoHomeToHealWhenHeIsGone) {
    const auto creeps = Creeps();
    ASSERT_EQ(creeps.size(), 3u);
    EXPECT_FALSE(creeps[1]->ActiveNpc());
    Hit(anna.Tank(), *creeps[0], 100);
    EXPECT_TRUE(creeps[1]->ActiveNpc());
    ASSERT_TRUE(match.RunUntil([&] { return IsHurt(anna.Tank()); }, 6));
    match.Run(2);
    EXPECT_TRUE(creeps[0]->IsAttackingTeam(Team::Team01));
    EXPECT_GT(Distance(creeps[0]->Position(), creeps[0]->SpawnPoint->Position()), 3);

    anna.Tank().SetPosition(Yard(0));
    match.Step(3);
    EXPECT_TRUE(creeps[0]->ActiveNpc()) << "it stood still, but has not arrived";
    ASSERT_TRUE(match.RunUntil([&] { return std::ranges::none_of(creeps, &ServerNpc::ActiveNpc); }, 10));
    for (const auto& creep : creeps) EXPECT_LT(Distance(creep->Position(), creep->SpawnPoint->Position()), 1);
    EXPECT_TRUE(IsHurt(*creeps[0]));
    EXPECT_TRUE(match.RunUntil([&] { return !IsHurt(*creeps[0]); }, 10));
}

TEST_F(CampTest, PaysForEachCreepAndComesBackOnlyAfterTheLast) {
    const auto creeps = Creeps();
    const float credits = anna.Tank().Credits(), research = match.Service().GetResearchPoints(Team::Team01);
    Kill(anna.Tank(), *creeps[0]);
    EXPECT_EQ(anna.Tank().Credits() - credits, creeps[0]->CreditsReward());
    EXPECT_NEAR(match.Service().GetResearchPoints(Team::Team01) - research, creeps[0]->ResearchPointsReward(), 0.001);
    EXPECT_EQ(anna.Tank().Statistics.NpcKills.MaraudersKilled, 1);
    anna.Tank().SetPosition(Yard(0));
    match.Run(3);

    for (const auto& creep : creeps) Kill(anna.Tank(), *creep);
    match.Run(camp->Specification().RespawnTimeSec - 0.1);
    EXPECT_EQ(Creeps().size(), 0u);
    match.Run(0.2);
    EXPECT_EQ(Creeps().size(), 3u);
}

TEST_F(CampTest, WithTooFewSpawnPointsHasAsManyCreepsAsPointsAndSaysSoOnce) {
    auto& record = NewRecord<Core::CreepCampSpecification>();
    record = camp->Specification();
    record.SpawnPoints.resize(1);
    record.RespawnTimeSec = 1;
    for (const auto& creep : Creeps()) creep->Destroy();
    camp->Destroy();
    Spawn<ServerCreepCamp>(record, Team::TeamAI, camp->Position());
    for (int round = 0; round < 2; ++round) {
        match.Run(2);
        ASSERT_EQ(Creeps().size(), 1u);
        Kill(anna.Tank(), *Creeps()[0]);
    }
    EXPECT_THAT(match.Warnings(), testing::ElementsAre(testing::HasSubstr("lacks a spawn point")));
}

/// Anna's team holds the western point, which has built its sentry.
class SentryTest : public BattleTest {
protected:
    SentryTest() {
        match.KeepOnlyMapObjects([](const auto& record) { return record.Id == "ControlPointA"; });
        match.Play();
        point = First<ServerControlPoint>(Team::TeamNeutral);
        point->OverrideSentryBuildDurationSec = 1;
        point->ChangeTeam(Team::Team01);
        match.Run(1.1);
        sentry = First<ServerSentry>(Team::Team01);
    }

    std::shared_ptr<ServerControlPoint> point;
    std::shared_ptr<ServerSentry> sentry;
};

TEST_F(SentryTest, ComesOutForAnEnemyAndFoldsInAgainWhenHeHasLeft) {
    EXPECT_EQ(Hit(bert.Tank(), *sentry, 100), 0);
    EXPECT_FALSE(sentry->IsVisible(Team::Team01));
    bert.Tank().SetPosition(point->Position() + Vector3{19, 0, 0});
    ASSERT_TRUE(match.RunUntil([&] { return IsHurt(bert.Tank()); }, 5));
    EXPECT_TRUE(sentry->IsVisible(Team::Team02));
    EXPECT_EQ(Hit(bert.Tank(), *sentry, 100), 100);
    match.Run(2);
    EXPECT_GT(Distance(sentry->Position(), sentry->SpawnPoint->Position()), 3);

    bert.Tank().SetPosition(Yard(0));
    ASSERT_TRUE(match.RunUntil([&] { return !sentry->ActiveNpc(); }, 10));
    EXPECT_LT(Distance(sentry->Position(), sentry->SpawnPoint->Position()), 0.6);
    EXPECT_TRUE(match.RunUntil([&] { return !IsHurt(*sentry); }, 10));

    std::vector<bool> switches;
    for (const auto* state : anna.Received<ToClient::ControlPointState>()) {
        if (state->SentryInstanceId == sentry->InstanceId()) switches.push_back(state->Activated.value());
    }
    EXPECT_THAT(switches, testing::ElementsAre(true, false));
}

TEST_F(SentryTest, FiresAtWhomItSeesWhileACloakedTankIsNearer) {
    const auto& cloaked = match.Spawn("Tank007", Team::Team02, point->Position() + Vector3{10, 0, 0});
    cloaked->As<ServerTank>()->AddModifier(NewModifier({}, {Core::BoolAttributedModifierEntry::Cloaked}), *cloaked);
    match.Run(2);
    bert.Tank().SetPosition(point->Position() + Vector3{17, 0, 0});
    EXPECT_TRUE(match.RunUntil([&] { return IsHurt(bert.Tank()); }, 5));
}

TEST_F(SentryTest, HoldsThePointWhileItLives) {
    bert.Tank().SetPosition(point->Position());
    match.Run(2);
    EXPECT_EQ(point->CaptureLevel(), 0);
    Kill(bert.Tank(), *sentry);
    match.Run(2);
    EXPECT_GT(point->CaptureLevel(), 0);
    EXPECT_THAT(match.Service().All<ServerSentry>(), testing::IsEmpty()) << "none is built under attack";
}

TEST_F(SentryTest, FollowsItsTeamsResearchAsFarAsHatchesAndRecordsGo) {
    match.Service().AddSentryCount(Team::Team01, 9);
    match.Service().AddSentryLevel(Team::Team01, 9);
    match.Run(8);
    const auto sentries = match.Service().All<ServerSentry>();
    EXPECT_EQ(sentries.size(), 4u);
    for (const auto& better : sentries) EXPECT_EQ(better->Level(), 2);
    EXPECT_TRUE(sentry->Destroyed());
    EXPECT_LE(match.Warnings().size(), 1u);
}

using TowerTest = BattleTest;

TEST_F(TowerTest, PrefersWhoHurtsItsTanksAndTellsTheEnemyWhatIsInItsRange) {
    Keep<Core::ControlTowerSpecification>();
    match.Play();
    const auto tower = First<ServerControlTower>(Team::Team01);
    const auto state = [&] {
        match.Step(12);
        return &bert.Last<ToClient::ControlTowerState>(tower->InstanceId());
    };
    Hit(bert.Tank(), anna.Tank(), 1);
    EXPECT_THAT(tower->PreferredTargets(), testing::IsEmpty()) << "from afar";

    bert.Tank().SetPosition(tower->Position() + Vector3{0, 0, 20});
    Hit(bert.Tank(), anna.Tank(), 1);
    Hit(bert.Tank(), anna.Tank(), 1);
    const auto creep = match.Spawn("MarchingCreep", Team::Team02, tower->Position() + Vector3{0, 0, 10});
    EXPECT_THAT(state()->PreferredTargets, testing::ElementsAre(bert.TankId()));
    EXPECT_TRUE(state()->MarchingCreepsInRange);

    creep->Destroy();
    bert.Tank().SetPosition(Yard(0));
    tower->UpdatePreferredTargets();
    state();
    EXPECT_THAT(state()->PreferredTargets, testing::IsEmpty());
    EXPECT_FALSE(state()->MarchingCreepsInRange);
    EXPECT_THAT(anna.Received<ToClient::ControlTowerState>(tower->InstanceId()), testing::IsEmpty());
}

TEST_F(TowerTest, ADeadCreepStopsListeningToItsTeamsTanks) {
    match.Play();
    ASSERT_FALSE(anna.Tank().OnDamage.HasListeners());
    const auto creep = As<ServerMarchingCreep>(match.Spawn("MarchingCreep", Team::Team01, Yard(0)));
    EXPECT_TRUE(anna.Tank().OnDamage.HasListeners());
    Kill(bert.Tank(), *creep);
    EXPECT_FALSE(anna.Tank().OnDamage.HasListeners());
}

}  // namespace Vornholt::Game::Server
