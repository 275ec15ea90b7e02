/*
 * Checks who is credited with a kill and what follows from it: rewards, assists, streaks, team
 * wipes, respawn and buyback. Most tests strike the server objects directly, where statistics and
 * credits change at once, and then step the match so that the clients receive the messages. The
 * times between hits are chosen against the spans set in the fixture, so a changed span or an
 * added run can change who gets the credit. The last test stands apart and checks that a finished
 * match frees its objects.
 */
#include "game/core/records/map_specification.h"
#include "game/core/records/objective_specifications.h"
#include "game/core/scene/i_map.h"
#include "game/server/npcs/server_lane_unit.h"
#include "game/server/objects/battle_fixture.h"
#include "protocol/match/server_to_client/announcements.h"
#include "protocol/match/server_to_client/death_recap.h"
#include "protocol/match/server_to_client/objectives.h"
#include "protocol/match/server_to_client/units.h"

namespace Vornholt::Game::Server {

using Common::UnitType;
using ToClient::PlayerKilled;

/// Anna has two friends; Bert is alone.
class KillTest : public BattleTest {
protected:
    KillTest() {
        ServerConfiguration& rules = match.Configuration;
        rules.KillReward = {};  // 100 for a tank, 100 for the first strike, half for the assistants
        // Without this the reward would depend on the time of the kill and the exact sums below
        // would not hold.
        rules.KillReward.KillTimeMaxBonus = 0;
        rules.AssistTimeSpanSec = 10;
        rules.ComboTimeSpanSec = 5;
        rules.BaseRespawnTime = 3;
        rules.RespawnPenaltyTimeMultiplier = 0.5f;
        rules.BaseBuybackCost = 200;
        rules.BuybackCostMultiplier = 1;
        rules.BaseBuybackCooldown = 20;
        match.Play();
    }

    // The kill is told to the clients in the next tick, so this steps once before it reads Anna's
    // last message.
    const PlayerKilled& LastKill() {
        match.Step();
        return anna.Last<PlayerKilled>();
    }
    void Revive(ServerTank& tank) {
        // Waits for the ordinary respawn. The wait grows by half a second with each second of the
        // match, so the limit must leave room for late deaths.
        ASSERT_TRUE(match.RunUntil([&] { return tank.IsAlive(); }, 46));
    }

    ScriptedClient& carl = match.AddPlayer(Team::Team01);
    ScriptedClient& dora = match.AddPlayer(Team::Team01);
};

TEST_F(KillTest, TheLastEnemyTankGetsItAndThoseWhoHelpedShareTheAssist) {
    Hit(carl.Tank(), bert.Tank(), 100);
    // Dora never touches Bert. Her repair of Anna, who then hits him, is enough for an assist,
    // though nothing has damaged Anna here.
    anna.Tank().Repair({dora.Tank().Shared()}, 10);
    match.Run(2);
    Hit(anna.Tank(), bert.Tank(), 200);
    const float rest = bert.Tank().HullPoints();
    // The final blow comes from a unit of no player team, so the kill passes to Anna, the last
    // enemy tank that hit. She gets 100 + 100 for the first strike; Carl and Dora share 50.
    Kill(*Spawn(NewDummy(), Team::TeamAI), bert.Tank());

    const PlayerKilled& kill = LastKill();
    EXPECT_EQ(kill.KillerId, anna.TankId());
    EXPECT_TRUE(kill.FirstStrike);
    EXPECT_EQ(anna.Tank().Statistics.KillCredits, 200);
    for (const ScriptedClient* helper : {&carl, &dora}) {
        EXPECT_EQ(helper->Tank().Statistics.KillAssistCredits, 25);
        EXPECT_EQ(helper->Tank().Assists(), 1);
    }

    const auto& recap = bert.Last<ToClient::DeathRecap>().CombatHistory;
    // Carl's hit, Anna's hit and the final blow; the repair is not listed.
    ASSERT_EQ(recap.size(), 3u);
    EXPECT_EQ(recap[0]->SourceName, carl.Player().PlayerName);
    EXPECT_EQ(recap[1]->Timestamp - recap[0]->Timestamp, 2);
    EXPECT_LT(recap[0]->Timestamp, 1) << "seconds of the phase";
    EXPECT_EQ(dynamic_cast<const ToClient::DeathRecap::DeathRecapDamageEntry&>(*recap[2]).Amount, rest);
}

TEST_F(KillTest, AModifierInAnswerToTheFatalHitDoesNotStealTheKill) {
    auto& trap = NewModifier();
    trap.ConsiderAsAssist = true;
    // Carl's modifier is added during the fatal hit and is thus newer than the hit itself. The
    // killer must be settled without it.
    const auto answer = bert.Tank().OnDamage.Subscribe([&](auto& tank, auto&) { tank.AddModifier(trap, carl.Tank()); });
    Kill(anna.Tank(), bert.Tank());
    EXPECT_EQ(LastKill().KillerId, anna.TankId());
}

TEST_F(KillTest, WhatLiesBeyondTheAssistSpanIsForgotten) {
    Hit(carl.Tank(), bert.Tank(), 100);
    match.Run(10.1);
    // Damage without a source. Carl's hit is 10.1 seconds old, past the span of 10, so nobody is
    // left to credit and Bert counts as his own killer.
    bert.Tank().AddDamage({}, {1e6f, Common::DamageType::Pure});
    const PlayerKilled& kill = LastKill();
    EXPECT_EQ(kill.KillerId, bert.TankId());
    EXPECT_EQ(kill.KillerType, UnitType::None);
    EXPECT_EQ(carl.Tank().Kills() + carl.Tank().Assists(), 0);
    EXPECT_THAT(bert.Received<ToClient::TeamWipe>(), testing::IsEmpty()) << "nobody wipes himself";
}

TEST_F(KillTest, WhoHitTheLastLifeHasNoPartInTheEndOfTheNext) {
    Hit(carl.Tank(), bert.Tank(), 100);
    Kill(anna.Tank(), bert.Tank());
    // The respawn takes about 3 seconds, well within the assist span of 10. Carl's hit is
    // therefore forgotten because a life has ended, not because of its age.
    Revive(bert.Tank());
    bert.Tank().AddDamage({.Show = true}, {1e6f, Common::DamageType::Pure});
    EXPECT_EQ(LastKill().KillerId, bert.TankId());
    // This one assist belongs to the first death.
    EXPECT_EQ(carl.Tank().Assists(), 1);
    EXPECT_EQ(bert.Last<ToClient::DeathRecap>().CombatHistory.size(), 1u);
}

TEST_F(KillTest, ATowerKeepsItsKillAndItsTeamSharesTheReward) {
    const auto tower = match.Spawn("TowerDefense", Team::Team01, Yard(0));
    const float before = dora.Tank().Credits();
    Hit(anna.Tank(), bert.Tank(), 100);
    // Unlike the neutral unit above, a tower of an enemy team keeps the kill even though Anna has
    // hit the same tank.
    Kill(*tower, bert.Tank());
    // 100 among three tanks, cut to whole credits. No tick has passed, so no income is mixed in.
    EXPECT_EQ(dora.Tank().Credits() - before, 33);
    EXPECT_EQ(LastKill().KillerType, UnitType::Tower);
    EXPECT_EQ(anna.Tank().Kills(), 0);
}

TEST_F(KillTest, ATowerPaysItsDestroyerAndCountsForHisTeam) {
    const auto tower = As<ServerControlTower>(match.Spawn("TowerDefense", Team::Team02, Yard(0)));
    const float before = anna.Tank().Credits();
    Hit(carl.Tank(), *tower, 10);
    Kill(anna.Tank(), *tower);
    EXPECT_EQ(anna.Tank().Credits() - before, tower->CreditsReward());
    EXPECT_TRUE(anna.Tank().Statistics.FirstTowerDestroyed);
    EXPECT_EQ(dora.Tank().Statistics.TowersDestroyedByTeam, 1);
    // Carl's hit of 10 earns him a share in the destruction; Dora, who did nothing, only has the
    // count of the team.
    EXPECT_EQ(carl.Tank().Statistics.NpcKills.TowersDestroyed, 1);
    EXPECT_EQ(dora.Tank().Statistics.NpcKills.TowersDestroyed, 0);
    match.Step();
    EXPECT_EQ(bert.Last<ToClient::TowerDestroyed>().KillerId, anna.TankId());
}

TEST_F(KillTest, ATowerFallsAlsoWhenItsPowerUpSpotIsNotOnTheMap) {
    auto& record = NewRecord<Core::ControlTowerSpecification>();
    // Copies the whole record, so the one of the map stays as it is. The spot must be set
    // afterwards, or the copy would overwrite it.
    record = dynamic_cast<const Core::ControlTowerSpecification&>(
        *match.Service().Map().GetMapObjectSpecification("TowerDefense"));
    record.powerUpSpot = &NewRecord<Core::PowerUpSpotSpecification>();
    const auto tower = Spawn(record, Team::Team02);
    Kill(anna.Tank(), *tower);
    EXPECT_FALSE(tower->Active());
}

TEST_F(KillTest, ATankOfNoPlayerTeamIsWorthTheBaseReward) {
    Kill(anna.Tank(), *As<ServerTank>(match.Spawn("Tank024", Team::TeamAI, Yard(0))));
    EXPECT_EQ(LastKill().CreditsReward, 100);
}

TEST_F(KillTest, AStreakPutsAPriceOnATanksHeadAndItsVictimMayTakeRevenge) {
    std::vector<int32_t> combos;
    for (int kill = 0; kill < 3; ++kill) {
        Kill(anna.Tank(), bert.Tank());
        combos.push_back(LastKill().KillCombo);
        // The combo span is 5 seconds. Waits of 3 and 4.6 let the second and third kill join the
        // combo; the last wait of 6.9 lets it run out, so KillCombo is 0 below.
        Revive(bert.Tank());  // after 3 seconds, 4.6, 6.9
    }
    EXPECT_THAT(combos, testing::ElementsAre(1, 2, 3));
    EXPECT_EQ(anna.Tank().KillCombo(), 0);
    EXPECT_TRUE(anna.Tank().Statistics.TripleKill);

    Kill(bert.Tank(), anna.Tank());
    // 100 above the base reward, for ending a streak of three. Unlike the combo, the streak lasts
    // until its owner dies.
    EXPECT_EQ(LastKill().CreditsReward, 200);
    EXPECT_TRUE(bert.Tank().Statistics.Revenge);
    EXPECT_EQ(anna.Tank().Statistics.KillStreak, 0);
    EXPECT_EQ(anna.Tank().Statistics.BiggestKillStreak, 3);
}

TEST_F(KillTest, ATeamWipeHelpsTheKillersTeamOnceInAWhile) {
    const std::string& reward = match.Service().Map().MapSpecification().TeamWipeModifier->Id;
    // Bert is the only tank of his team, so each of his deaths at an enemy's hand is a wipe. Dora
    // gets the modifier without having taken part.
    Kill(anna.Tank(), bert.Tank());
    EXPECT_TRUE(dora.Tank().HasModifier(reward));
    Revive(bert.Tank());
    Kill(anna.Tank(), bert.Tank());
    match.Step();
    EXPECT_EQ(bert.Received<ToClient::TeamWipe>().size(), 1u);
}

TEST_F(KillTest, ATankThatSurvivesItsLastHullPointsIsASurvivor) {
    // Set after the match has begun and still in force. The run of 7 seconds outlasts it by one.
    match.Configuration.MatchRewardData.SurvivorTimeout = 6;
    for (ScriptedClient* player : {&anna, &carl}) player->Tank().SetHullPoints(5);
    Kill(carl.Tank(), carl.Tank());
    match.Run(7);
    EXPECT_TRUE(anna.Tank().Statistics.Survivor);
    EXPECT_FALSE(carl.Tank().Statistics.Survivor);
}

// --- By messages alone

TEST_F(KillTest, OneTankDrivesUpToAnotherShootsItAndSeesItReturn) {
    ServerTank &hunter = anna.Tank(), &prey = bert.Tank();
    const Vector3 home = prey.Position();
    // Only the starting places are set by hand; driving and shooting follow from commands. Anna
    // covers 35 and halts 15 short of Bert.
    hunter.SetPosition(Yard(-30));
    prey.SetPosition(Yard(20));
    anna.Command(DriveTo(Yard(5)));
    match.Run(6);
    ASSERT_LT(Distance(hunter.Position(), Yard(5)), 1);

    anna.Command(Attack(prey));
    ASSERT_TRUE(match.RunUntil([&] { return prey.HullPoints() < prey.MaxHullPoints(); }, 3));
    // The run stops in the first tick that shows a loss, so the difference is a single shot.
    EXPECT_NEAR(prey.MaxHullPoints() - prey.HullPoints(), hunter.Damage() * 150 / (150 + prey.Armor()), 0.01);
    ASSERT_TRUE(match.RunUntil([&] { return prey.IsDead(); }, 40));

    const IServerMapService& service = match.Service();
    // The run ends after the tick of the death is complete, when the counter already stands on the
    // next one.
    const uint32_t deathTick = service.CurrentTick() - 1;
    // The base time plus half of the match time so far: a death after 20 seconds would mean 3 + 10
    // = 13 seconds, or 416 ticks.
    const float wait = 3 + 0.5f * service.ConvertDeltaTicksToSeconds(deathTick, service.PreparationPhaseStartTick());
    match.Run(1);
    EXPECT_NEAR(bert.Last<ToClient::DestructibleObjectState>(bert.TankId()).RespawnTick, deathTick + wait * 32, 1.5);
    EXPECT_EQ(anna.Last<ToClient::GlobalTankAttributes>(anna.TankId()).Kills, 1);
    // With the second already run, this ends 0.2 seconds after the respawn is due.
    match.Run(wait - 0.8);
    EXPECT_EQ(bert.Last<ToClient::DestructibleObjectState>(bert.TankId()).HullPoints, prey.MaxHullPoints());
    EXPECT_LT(Distance(prey.Position(), home), 30);
}

TEST_F(KillTest, ABuybackIsOnlyForADeadTankWithEnoughCreditsAndNotTwiceInARow) {
    ServerTank& tank = bert.Tank();
    const auto buyBack = [&] {
        bert.Command(FromClient::Buyback{});
        match.Step(2);
    };
    // Low enough that a buyback granted by mistake would show as a full hull, while a little
    // repair stays below the limit of 200.
    tank.SetHullPoints(100);
    buyBack();
    EXPECT_LT(tank.HullPoints(), 200) << "it lives";

    Kill(anna.Tank(), tank);
    EXPECT_EQ(tank.BuybackCost(), 200u);
    // One credit short of the cost.
    tank.SetCredits(199);
    buyBack();
    EXPECT_TRUE(tank.IsDead());
    tank.SetCredits(500);
    buyBack();
    EXPECT_EQ(tank.HullPoints(), tank.MaxHullPoints());
    EXPECT_EQ(tank.Credits(), 300);

    // Only a few ticks after the buyback, far less than the cooldown of 20.
    Kill(anna.Tank(), tank);
    buyBack();
    EXPECT_TRUE(tank.IsDead());
}

// Uses no fixture, as the match of a fixture would outlive the test body; here it must end with
// the inner block.
TEST(EndOfMatch, InTheMiddleOfAFightLeavesNoObjectBehind) {
    std::vector<std::weak_ptr<ServerMapObject>> objects;
    {
        MatchHarness match;
        ScriptedClient &anna = match.AddPlayer(Team::Team01), &bert = match.AddPlayer(Team::Team02);
        match.Play();
        anna.Tank().SetPosition({244, 0.05f, 222});
        bert.Tank().SetPosition({256, 0.05f, 222});
        match.Step(2);
        for (const auto& [player, enemy] : {std::pair(&anna, &bert), std::pair(&bert, &anna)}) {
            FromClient::ActivateUnitAutoAttack attack;
            attack.TargetInstanceId = enemy->TankId();
            attack.EnableAutoAttacks = true;
            player->Command(attack);
        }
        for (int step = 0; step < 100; ++step) {
            match.Step();
            // Collected in every tick, so that short-lived objects are caught too. The same object
            // may be listed many times, which does no harm.
            for (const auto& object : match.Service().MapObjects()) objects.push_back(object);
        }
        // Without a real exchange of fire the check below would prove little.
        ASSERT_FALSE(anna.Tank().CombatHistory().empty());
    }
    for (const auto& object : objects) ASSERT_TRUE(object.expired()) << object.lock()->Name();
}

}  // namespace Vornholt::Game::Server
