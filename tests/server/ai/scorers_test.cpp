/*
 * Asks the utility bot's conditions and scorers one at a time, in the words a record would use,
 * and compares the answers with figures worked out from a small staged scene. Holds answers for a
 * condition; Rate answers for a scorer under the action whose options it rates: positions,
 * targets, friendly units or goals. The tests share the scene and the bot context of their
 * fixture: they move tanks, set hull, energy or credits, and then ask. Scan or match.Run comes in
 * between where the answer depends on what the bot has noticed or the match has worked out.
 */
#include <regex>

#include "engine/assets/resources.h"
#include "engine/core/text.h"
#include "game/core/modifiers/modifier_specification.h"
#include "game/server/npcs/server_creep_camp.h"
#include "server/ai/utility_fixture.h"

namespace Vornholt::Game::Server {
namespace {

using Engine::Format;

// One row of a table: a scorer, what it is asked to rate, and the score expected. Option is the
// type that the action chooses among, so a table holds one type only, and a pointer to a tower or
// a tank is converted to the base class that Rate needs for that action.
template <class Option>
struct Rating {
    // Name and attributes as in a record. An attribute left out keeps its default, and many rows
    // rely on that.
    const char* Scorer;
    // A position by value, or a plain pointer that owns nothing, so the object has to stay in the
    // match while the table is in use.
    Option Of;
    // Compared within 0.01 in the broad tables, but exactly in the test that places its options on
    // an edge.
    float Score;
};

// One scene serves the whole table, so no row may change it. Where two rows differ in a single
// attribute, the pair shows what that attribute does.
TEST_F(UtilityBot, ConditionsHoldOrNot) {
    Self().SetCredits(500);
    // With no energy at all, the level is not above a threshold of 0, while the same tank counts
    // as below the default threshold.
    Self().SetEnergyPoints(0);
    // Needed by the rows about the strategic target: it is the home base, and it lies more than
    // 100 m away.
    bot.SelectedStrategicTarget = bot.HomeBase;
    // Near() stands 15 m ahead, so an arc of 16 m finds it and one of 14 m does not; it is within
    // the 28 m range of Tank024Tremor but outside the impact radius of 5 m. One enemy is in attack
    // range and two are within 35 m, so a MaxUnitCount of 1 holds for the first and fails for the
    // second. A skill id that the tank does not have makes a condition false rather than raising
    // an error, and Not then turns it to true.
    const std::pair<const char*, bool> cases[] = {
        // At the threshold itself, some hold and some do not.
        {R"(CreditsThreshold Threshold="499")", true},
        {R"(CreditsThreshold Threshold="500")", false},
        {R"(CreditsThreshold Threshold="500" Comparison="Below")", false},
        {R"(HullPointsThreshold NormHullPointsThreshold="0.75")", false},
        {R"(HullPointsThreshold NormHullPointsThreshold="0.8" Comparison="Below")", true},
        {R"(EnergyPointsThreshold Comparison="Below")", true},
        {R"(EngergyLevelAboveThreshold NormThreshold="0")", false},
        {R"(TokenResourceThreshold ThresholdValue="0")", true},
        {R"(DeathPenaltyThreshold)", true},
        {R"(DeathPenaltyThreshold PenaltyDeltaSec="1")", false},
        {R"(FriendsOverEnemiesThreshold ValueControlTower="0" ThresholdValue="1")", true},
        {R"(FriendsOverEnemiesThreshold ValueControlTower="0" ThresholdValue="1" ThresholdComparison="Below")", true},
        {R"(FriendsOverEnemiesThreshold ValueControlTower="0" ThresholdValue="1.1" ThresholdSummation="NormHullPoints")",
         false},

        {R"(IsMatchPhase Phase="InMatch")", true},
        {R"(IsMatchPhase Phase="InMatch" Not="true")", false},
        {R"(MatchTimeThreshold ThresholdValueSeconds="5")", true},
        {R"(ContextualScorer::HasModifier ModifierId="Recalling" Not="true")", true},

        {R"(IsSkillReady SkillId="Tank024Tremor")", false},
        {R"(IsSkillReady SkillId="Recall")", true},
        {R"(IsSkillReady SkillId="Unknown" Not="true")", true},
        {R"(IsSkillActive SkillId="Recall")", false},
        {R"(IsSkillReadyOrActive SkillId="Recall")", true},
        {R"(IsChanneling)", false},
        {R"(DedicatedTargetInSkillRange SkillId="Tank024Tremor")", true},
        {R"(DedicatedTargetInSkillRange SkillId="Unknown")", false},
        {R"(DedicatedTargetInSkillImpactRadius SkillId="Tank024Tremor")", false},
        {R"(FriendlyUnitsInSkillRange SkillId="Tank024Tremor")", false},
        {R"(FriendlyUnitsInSkillRange SkillId="Tank024Tremor" NormHullPointsComparison="Below"
            NormHullPointsComparisonThreshold="0.6")",
         true},

        {R"(EnemiesInRange)", true},
        {R"(HostileUnitsInAttackRange)", true},
        {R"(EnemyUnitsInAttackRange)", false},
        {R"(EnemyUnitsInAttackRange MinUnitCount="1" MaxUnitCount="1")", true},
        {R"(EnemyUnitsNearBy NearByThreshold="35")", true},
        {R"(EnemyUnitsNearBy NearByThreshold="35" MinUnitCount="0" MaxUnitCount="1")", false},
        {R"(EnemyUnitsInForwardArc Distance="16" ArcDegrees="10")", true},
        {R"(EnemyUnitsInForwardArc Distance="14")", false},
        {R"(DedicatedTargetNearBy)", true},
        {R"(DedicatedTankTargetHPThreshold Comparison="Below")", true},

        {R"(StrategicTargetIsHomeBase)", true},
        {R"(DistanceToStrategicTargetThreshold ThresholdValue="100")", true},
        {R"(IsNearHomeBase Distance="100" Not="true")", true},
        {R"(FriendlyBaseTargetNearBy NearByThreshold="130")", true},
        {R"(FriendlyControlTowerNearBy)", false},
        {R"(FriendlyControlTowerNearBy NearByThreshold="80")", true},
        {R"(IsInHostileControlTowerRange)", false},
        {R"(PowerUpInRange)", false},
    };
    for (const auto& [condition, holds] : cases) EXPECT_EQ(Holds(condition), holds) << condition;
}

// Being in range and being the tower's target are two conditions. The first holds as soon as the
// tank stands there, the second only once it has harmed a tank of the tower's team.
TEST_F(UtilityBot, ATowerTurnsOnHimWhoHurtsATankUnderIt) {
    const Vector3 tower = Nearest<ServerControlTower>(Team::Team02).Position();
    // Both tanks stay where they are put, 20 m and 10 m from the tower, so that the damage is the
    // only thing that differs between the two checks.
    Self().SetPosition(tower + Vector3(0, 0, -20));
    Near().SetPosition(tower + Vector3(0, 0, -10));
    match.Run(0.5);
    EXPECT_TRUE(Holds("IsInHostileControlTowerRange"));
    EXPECT_FALSE(Holds("IsTargetedByControlTower"));

    // One point is enough, because the answer hangs on who did the damage and not on how much.
    // Source is what names the culprit.
    Near().AddDamage({.Source = Self().Shared()}, {1, Common::DamageType::Pure});
    // The tower chooses its target while the match runs, so without this half second the answer
    // would still be the old one.
    match.Run(0.5);
    EXPECT_TRUE(Holds("IsTargetedByControlTower"));
}

TEST_F(UtilityBot, RatesPositions) {
    // Near() stands at 15 m north, so ahead is 10 m from it and behind is 45 m from it.
    const Vector3 ahead = At(0, 5), behind = At(0, -30);
    // Curves are written as pairs of distance and score. DistanceToAgentScorerVector3 reads its
    // curve at the 5 m between Self() and ahead and finds the peak of 7;
    // AvoidEnemyBaseTacticalPosition reads its own at distance 0 and finds -3, so a score can also
    // count against a position. TeamNearBy gives 2 at 5 m south, where Self() and Friend() are
    // each 5 m away.
    const Rating<Vector3> cases[] = {
        {"AttackTargetAvailable", ahead, 1},
        {"AttackTargetAvailable", behind, 0},
        {"AvoidEnemyUnitsTacticalPosition", At(0, 20), 0},
        {"AvoidEnemyUnitsTacticalPosition", behind, 1},
        {R"(DistanceToHostileUnits DistanceScore="0 0; 1 4")", At(0, 15), 2},
        {"DedicatedTargetNearByTacticalPosition", ahead, 1},
        {"DesignatedTargetInAttackRange", behind, 0},
        {"DesignatedTargetInAttackRangeTacticalPosition", ahead, 1},
        {R"(DistanceToDesignatedTargetTacticalPosition DistanceNormScore="0 0; 10 4; 20 0")", ahead, 2},
        {"OutOfRangeOfControlTowers", ahead, 1},
        {"OutOfRangeOfControlTowers", Nearest<ServerControlTower>(Team::Team02).Position(), 0},
        {R"(AvoidEnemyBaseTacticalPosition DistanceScore="0 -3; 20 0")", bot.EnemyHomeBase->Position(), -3},
        {"TeamNearBy", At(0, -5), 2},
        {"HumanPlayerInRange", At(0, -25), 3},
        {R"(HumanPlayerInRange TankRole="Titan")", At(0, -25), 0},
        {"FriendlyControlTowerNearByTacticalPosition", Nearest<ServerControlTower>(Team::Team01).Position(), 1},
        {"TowardsHomeBaseTacticalPositionScorer", behind, 0.25f},
        {"TowardsHomeBaseTacticalPositionScorer", ahead, 0},
        {R"(DistanceToAgentScorerVector3 ScoreCurve="0 0; 5 7; 10 0")", ahead, 7},
        {"DistanceToControlPoint", Nearest<ServerControlPoint>(Team::TeamNeutral).Position() + Vector3(15, 0, 0), 99},
        {"InControlPointRangeScorer", Nearest<ServerControlPoint>(Team::TeamNeutral).Position(), 1},
        {"InHideoutTacticalPosition", ahead, 0},
    };
    for (const auto& [scorer, position, score] : cases)
        EXPECT_NEAR(Rate("TacticalMovement", scorer, position), score, 0.01) << scorer;
}

TEST_F(UtilityBot, RatesTargetsAndFriends) {
    auto& tower = Nearest<ServerControlTower>(Team::Team02);
    // Near() has a quarter of its hull left, so LowHullPoints gives 2 * 0.75 = 1.5 for what is
    // lost, and NormHullPoints gives 0.25 for what remains. A tower has no tank role and simply
    // scores 0 when asked for one.
    const Rating<ServerDestructibleObject*> targets[] = {
        {R"(IsControlTower IsControlTowerScore="2")", &tower, 2},
        {R"(IsControlTower IsControlTowerScore="2" Not="true")", &tower, 0},
        {"ControlTowerWithCreepsInRange", &tower, 0},
        {"IsDedicatedTarget", &Near(), 1},
        {"IsDedicatedTarget", &Far(), 0},
        {R"(IndividualTankId TankId="Tank007")", &Far(), 1},
        {R"(HasTankRole TitanScore="5")", &Near(), 5},
        {R"(HasTankRole TitanScore="5")", &tower, 0},
        {R"(LowHullPoints NormScore="2")", &Near(), 1.5f},
        {"NormHullPoints", &Near(), 0.25f},
    };
    for (const auto& [scorer, target, score] : targets)
        EXPECT_NEAR(Rate("TacticalAttack", scorer, target), score, 0.01) << scorer;

    // The bot's own tank is among the friendly units that can be rated: it lacks a quarter of its
    // hull. A historical index of -1 scores 0 instead of reading before the start of the history.
    const Rating<ServerUnit*> friends[] = {
        {"MissingNormHullPoints", &Self(), 0.25f},
        {"IsHumanPlayer", &Friend(), 1},
        {"IsHumanPlayer", &Self(), 0},
        {R"(GainOnHistoricalReset historicalDataIndex="-1")", &Friend(), 0},
    };
    for (const auto& [scorer, unit, score] : friends)
        EXPECT_NEAR(Rate("TriggerSkillOnFriendlyUnit", scorer, unit), score, 0.01) << scorer;
}

TEST_F(UtilityBot, RatesGoals) {
    ServerMapObject *ownTower = &Nearest<ServerControlTower>(Team::Team01),
                    *enemyTower = &Nearest<ServerControlTower>(Team::Team02),
                    *point = &Nearest<ServerControlPoint>(Team::TeamNeutral);
    // Self() has 0.75 of its hull. A low threshold of 0.75 includes that edge and adds 1, a
    // critical threshold of 0.8 adds 3, and together they make 4; with the defaults neither
    // applies. The enemy's base scores 0 even when the low threshold is 1. The own tower is worth
    // 0.75 only with an enemy close enough, and within 20 m there is none.
    const Rating<ServerMapObject*> cases[] = {
        {R"(AttackableControlTower ControlTowerScore="2")", enemyTower, 2},
        {R"(AttackableControlTower ControlTowerScore="2")", ownTower, 0},
        {R"(AttackableEnemyBase ServerBaseTargetScore="2")", bot.EnemyHomeBaseTarget.get(), 0},  // shielded
        {"HomeBaseScorer", bot.HomeBase.get(), 0},
        {R"(HomeBaseScorer LowHPNormThreshold="0.75" CriticalHPNormThreshold="0.8")", bot.HomeBase.get(), 4},
        {R"(HomeBaseScorer LowHPNormThreshold="1")", bot.EnemyHomeBase.get(), 0},
        {R"(HumanPlayerInArea InAreaDistance="70")", ownTower, 3},
        {R"(NearbyCapturableControlPoint NearbyDistance="100")", point, 1},
        {"DefendableControlPointScorer", point, 0},
        {"CaptureableObjectValueScorer", point, 1},
        {"CaptureableObjectValueScorer", ownTower, 0.75f},
        {R"(CaptureableObjectValueScorer IsDefendableEnemyRangeThreshold="20")", ownTower, 0},
    };
    for (const auto& [scorer, goal, score] : cases)
        EXPECT_NEAR(Rate("PickStrategicTargetAction", scorer, goal), score, 0.01) << scorer;
}

TEST_F(UtilityBot, LeavesAGoalToATeamMateAsLongAsThatBotExists) {
    ServerMapObject* tower = &Nearest<ServerControlTower>(Team::Team02);
    // Rates afresh at each call, so the same question can be put while the team mate has its goal
    // and again afterwards.
    const auto score = [&] { return Rate("PickStrategicTargetAction", "UniqueStrategicPositionScorer", tower); };
    {
        // Lives only in this block. While it exists, its goal takes the tower's score down to 0;
        // when the block ends it is destroyed, and the score must return to 0.5 without anybody
        // clearing the goal.
        BotContext mate(Friend());
        mate.SelectedStrategicTarget = tower->Shared();
        EXPECT_EQ(score(), 0);
    }
    EXPECT_EQ(score(), 0.5f);
}

// Each is asked with a figure just below the true one, with the true one, and with one just above.
TEST_F(UtilityBot, EachConditionHasItsOwnComparisonAtItsThreshold) {
    Self().SetCredits(500);
    // Half of the maximum, whatever that is for this tank, so that the normalised figure is
    // exactly 0.5.
    Self().SetEnergyPoints(Self().MaxEnergyPoints() / 2);
    // Near() as the goal makes the distance to the strategic target a round 15 m.
    bot.SelectedStrategicTarget = Near().Shared();
    // Gives SkillsOnCoolDown its figure: ten seconds remain, which is longer than 9 but not longer
    // than 10.
    bot.FindSkill("Recall")->SetCooldownFinishedTime(match.Service().TickIn(10));
    // Measured rather than written down, since it depends on where the map puts the tower.
    const float toTower = bot.DistanceTo(Nearest<ServerControlTower>(Team::Team01));
    const struct {
        // Ends with the name of the attribute under test, without a value. The loop below
        // completes it, so that attribute has to come last.
        const char* Condition;
        // The true value in the scene. The match time is read when the table is built and stays
        // right because the match does not run after that.
        float Figure;
        // Expected below, at and above the figure. {1, 0, 0} means strictly more than the
        // threshold, {1, 1, 0} at least as much, {0, 0, 1} strictly less and {0, 1, 1} at most as
        // much.
        std::array<bool, 3> Holds;
    } cases[] = {
        {"CreditsThreshold Threshold", 500, {1, 0, 0}},
        {"CreditsThreshold Comparison='Below' Threshold", 500, {0, 0, 1}},
        {"HullPointsThreshold NormHullPointsThreshold", 0.75f, {1, 0, 0}},
        {"HullPointsThreshold Comparison='Below' NormHullPointsThreshold", 0.75f, {0, 0, 1}},
        {"EnergyPointsThreshold NormEnergyThreshold", 0.5f, {1, 0, 0}},
        {"EnergyPointsThreshold Comparison='Below' NormEnergyThreshold", 0.5f, {0, 0, 1}},
        {"EngergyLevelAboveThreshold NormThreshold", 0.5f, {1, 0, 0}},
        {"TokenResourceThreshold ThresholdValue", 0, {1, 1, 0}},
        {"TokenResourceThreshold Comparison='Below' ThresholdValue", 0, {0, 1, 1}},
        {"DedicatedTankTargetHPThreshold NormHullPointsThreshold", 0.25f, {1, 0, 0}},
        {"DeathPenaltyThreshold PenaltyDeltaSec", 0, {1, 1, 0}},
        {"SkillsOnCoolDown ThresholdSeconds", 10, {1, 0, 0}},
        {"MatchTimeThreshold ThresholdValueSeconds", match.Service().CurrentPhaseTimeSec(), {0, 1, 1}},
        {"DistanceToStrategicTargetThreshold ThresholdValue", 15, {1, 0, 0}},
        {"IsNearHomeBase Distance", bot.DistanceTo(*bot.HomeBase), {0, 0, 1}},
        {"FriendlyBaseTargetNearBy NearByThreshold", bot.DistanceTo(*bot.HomeBaseTarget), {0, 0, 1}},
        {"FriendlyControlTowerNearBy NearByThreshold", toTower, {0, 0, 1}},
        {"DedicatedTargetNearBy NearByThreshold", 15, {0, 0, 1}},
        {"EnemyUnitsInAttackRange MinUnitCount", 1, {1, 1, 0}},
        {"EnemyUnitsInAttackRange MinUnitCount='0' MaxUnitCount", 1, {0, 1, 1}},
        {"EnemyUnitsNearBy MinUnitCount='1' NearByThreshold", 15, {0, 0, 1}},
        {"EnemyUnitsInForwardArc Distance", 15, {0, 0, 1}},
        {"FriendsOverEnemiesThreshold ValueControlTower='2' ThresholdValue", 2, {1, 1, 0}},
        {"FriendsOverEnemiesThreshold ThresholdComparison='Below' ThresholdValue", 2, {0, 1, 1}},
        {"FriendlyUnitsInSkillRange SkillId='Tank024Tremor' TanksOnly='true' NormHullPointsComparison='Below' "
         "NormHullPointsComparisonThreshold",
         0.5f,
         {0, 0, 1}},
    };
    for (const auto& [condition, figure, holds] : cases) {
        // The three sides are the figure minus one, the figure itself and the figure plus one. For
        // 500 credits that is 499, 500 and 501; for a hull of 0.75 it is -0.25, 0.75 and 1.75,
        // which are just as good for telling the sides apart.
        for (int side = 0; side < 3; ++side) {
            // Nine decimals let a measured distance come back from the text as the same float.
            // With fewer, the middle question could land beside the edge.
            const std::string text = Format("{0}='{1:F9}'", condition, figure + static_cast<float>(side - 1));
            // Strips decimals that are all zero, so a count is asked as 1 and not as 1.000000000.
            // A figure such as 0.750000000 has other digits after the point and stays as it is.
            EXPECT_EQ(Holds(std::regex_replace(text, std::regex(R"(\.0+')"), "'")), holds[side]) << text;
        }
    }
}

// Each case moves one tank across the edge of a range, from 0.1 m inside to 0.1 m outside. Attack
// range and a skill's reach to an enemy leave out the edge itself, while a skill's reach to a
// friend and a tower's range take it in.
TEST_F(UtilityBot, SomeRangesIncludeTheirEdgeAndSomeDoNot) {
    // The range and radius of Tank024Tremor are written out here and must agree with the skill's
    // data, or the edges below are in the wrong place.
    const float attackRange = Self().AttackRange(), skillRange = 28, impactRadius = 5;
    const Vector3 tower = Nearest<ServerControlTower>(Team::Team02).Position();
    const float towerRange = Nearest<ServerControlTower>(Team::Team02).AttackRange();
    // The last row moves Self(), from whose place the other edges are measured, so it has to stay
    // last.
    const struct {
        const char* Condition;
        ServerTank& Tank;
        Vector3 Edge;  // north of the one whose range it is
        bool HoldsThere;
    } cases[] = {
        {"HostileUnitsInAttackRange", Near(), At(0, attackRange), false},
        {"EnemyUnitsInAttackRange MinUnitCount='1'", Near(), At(0, attackRange), false},
        {"DedicatedTargetInSkillRange SkillId='Tank024Tremor'", Near(), At(0, skillRange), false},
        {"DedicatedTargetInSkillImpactRadius SkillId='Tank024Tremor'", Near(), At(0, impactRadius), false},
        {"FriendlyUnitsInSkillRange SkillId='Tank024Tremor' NormHullPointsComparison='Below' "
         "NormHullPointsComparisonThreshold='0.6'",
         Friend(), At(0, skillRange), true},
        {"IsInHostileControlTowerRange", Self(), tower + Vector3(0, 0, towerRange), true},
    };
    for (const auto& [condition, tank, edge, holdsThere] : cases) {
        // The middle entry stands exactly on the edge, and only there do the rows differ.
        for (const auto& [beyond, holds] : {std::pair{-0.1f, true}, {0, holdsThere}, {0.1f, false}}) {
            tank.SetPosition(edge + Vector3(0, 0, beyond));
            EXPECT_EQ(Holds(condition), holds) << condition << ", beyond by " << beyond;
        }
    }
}

// The same idea for scorers of positions and goals. A tower's range shows why each needs its own
// row: on its edge OutOfRangeOfControlTowers already counts a position as outside, while the
// condition IsInHostileControlTowerRange still counts a tank there as inside.
TEST_F(UtilityBot, EachOptionScorerHasItsOwnComparisonAtItsDistance) {
    auto& point = Nearest<ServerControlPoint>(Team::TeamNeutral);
    auto &ownTower = Nearest<ServerControlTower>(Team::Team01), &enemyTower = Nearest<ServerControlTower>(Team::Team02);
    // Added to the position of a point or a tower it gives a distance of exactly 10 m, with no
    // rounding that could tip a comparison.
    const Vector3 tenEast(10, 0, 0);
    // Each position lies just on the edge.
    const Rating<Vector3> positions[] = {
        {"AttackTargetAvailable AttackRangeDistance='15'", At(0, 0), 0},
        {"AvoidEnemyUnitsTacticalPosition AttackRangeMultiplier='1'", At(0, 15 - Near().AttackRange()), 1},
        {"DedicatedTargetNearByTacticalPosition NearByDistance='15'", At(0, 0), 0},
        {"DesignatedTargetInAttackRange", At(0, 15 - Self().AttackRange()), 0},
        {"DesignatedTargetInAttackRange", At(0, 15.1f - Self().AttackRange()), 1},
        {"DesignatedTargetInAttackRangeTacticalPosition", At(0, 15 - Self().AttackRange()), 0},
        {"OutOfRangeOfControlTowers ControlTowerAttackRangeMultiplier='1'",
         enemyTower.Position() + Vector3(enemyTower.AttackRange(), 0, 0), 1},
        {"TeamNearBy NearByDistance='10'", At(10, 0), 1},
        {"HumanPlayerInRange InRangeDistance='10'", At(0, 0), 0},
        {"FriendlyControlTowerNearByTacticalPosition NearByThreshold='10'", ownTower.Position() + tenEast, 0},
        {"InControlPointRangeScorer ControlPointRadius='10'", point.Position() + tenEast, 1},
        {"InControlPointRangeScorer ControlPointRadius='9.9'", point.Position() + tenEast, 0},
        {"DistanceToControlPoint ScorePerUnitDistance='-50'", point.Position() + tenEast, 0},
        {"TowardsHomeBaseTacticalPositionScorer", At(0, 0), 0},
    };
    // Compared exactly, because an option on the edge gets either the full score or none.
    for (const auto& [scorer, position, score] : positions)
        EXPECT_EQ(Rate("TacticalMovement", scorer, position), score) << scorer;

    // A quarter is above the default threshold for low energy, so the plain HomeBaseScorer gives
    // 0, and a threshold of 0.26 is just enough to make it 1.
    Self().SetEnergyPoints(Self().MaxEnergyPoints() / 4);
    // Comes after the positions have been rated, as those count on Self() standing at the origin.
    // From here the control point is 10 m away, which is the peak of the curve that is worth 7.
    Self().SetPosition(point.Position() + tenEast);
    const Rating<ServerMapObject*> goals[] = {
        {"NearbyCapturableControlPoint NearbyDistance='10'", &point, 0},
        {"HumanPlayerInArea InAreaDistance='25'", &Near(), 0},
        {"CaptureableObjectValueScorer IsDefendableEnemyRangeThreshold='25'", &Friend(), 0.75f},
        {"HomeBaseScorer", bot.HomeBase.get(), 0},
        {"HomeBaseScorer LowEnergyThreshold='0.26'", bot.HomeBase.get(), 1},
        {"HomeBaseScorer CriticalHPNormThreshold='0.75'", bot.HomeBase.get(), 3},
        {"DistanceToAgentScorerMapObject ScoreCurve='0 0; 10 7; 20 0'", &point, 7},
        {"DistanceToHostileBase DistanceScore='0 4; 10 0'", bot.EnemyHomeBase.get(), 4},
    };
    for (const auto& [scorer, goal, score] : goals)
        EXPECT_EQ(Rate("PickStrategicTargetAction", scorer, goal), score) << scorer;
}

TEST_F(UtilityBot, RatesCreepsAndWhatTheyDraw) {
    auto& tower = Nearest<ServerControlTower>(Team::Team02);
    const auto crawler = As<ServerUnit>(match.Spawn("MarchingCreep", Team::Team01, At(5, 0)));
    const auto marauder = As<ServerUnit>(match.Spawn("Marauder", Team::TeamAI, At(-5, 0)));
    // Filled by hand, so that the tower scorer has exactly one friendly creep to count.
    bot.FriendlyUnitsInRange = {crawler};
    const auto rate = [&](const char* scorer, ServerDestructibleObject& target) {
        return Rate("TacticalAttack", scorer, &target);
    };
    // The two kinds of creep exclude each other: a marching creep does not count for IsCreep, nor
    // a neutral one for IsMarchingCreep.
    EXPECT_EQ(rate("IsMarchingCreep", *crawler), 1);
    EXPECT_EQ(rate("IsMarchingCreep", *marauder), 0);
    EXPECT_EQ(rate("IsCreep CreepScore='2'", *marauder), 2);
    EXPECT_EQ(rate("IsCreep CreepScore='2'", *crawler), 0);
    EXPECT_EQ(rate("IsPreferredTarget Not='true'", Near()), 1) << "a tank prefers nobody";

    // Exactly at the tower's range the creep does not count yet; at 10 m it does. Without
    // MinCreepCount one creep is too few.
    crawler->SetPosition(tower.Position() + Vector3(tower.AttackRange(), 0, 0));
    EXPECT_EQ(rate("ControlTowerWithCreepsInRange MinCreepCount='1'", tower), 0);
    crawler->SetPosition(tower.Position() + Vector3(10, 0, 0));
    EXPECT_EQ(rate("ControlTowerWithCreepsInRange MinCreepCount='1'", tower), 1);
    EXPECT_EQ(rate("ControlTowerWithCreepsInRange", tower), 0);

    // The same power source is rated before and after its tower falls. While the shield is on, it
    // does not count as an enemy base that can be attacked.
    auto& source = *bot.EnemyHomeBaseTarget->As<ServerBaseTarget>();
    const char* shielded = "OptionScorer::HasModifier ModifierId='PowerSourceShield' HasModifierScore='2'";
    EXPECT_EQ(rate(shielded, source), 2);
    EXPECT_EQ(rate("IsEnemyBase IsEnemyBaseScore='3'", source), 0);
    // Far more than a tower can have, so it falls at once and the shield goes with it. This ends
    // the scene for anything that needs the tower, hence its place at the end.
    tower.AddDamage({.Source = Self().Shared()}, {1e6f, Common::DamageType::Pure});
    EXPECT_EQ(rate(shielded, source), 0);
    EXPECT_EQ(rate("IsEnemyBase IsEnemyBaseScore='3'", source), 3);
    // The type is named because the source is a pointer to a derived class, from which it would
    // not be deduced as this action's option.
    EXPECT_EQ(
        Rate<ServerMapObject*>("PickStrategicTargetAction", "AttackableEnemyBase ServerBaseTargetScore='2'", &source),
        2);
}

TEST_F(UtilityBot, RatesWhatAFriendHasSuffered) {
    const auto rate = [&](const char* scorer) {
        return Rate<ServerUnit*>("TriggerSkillOnFriendlyUnit", scorer, &Friend());
    };
    const auto modifier = [](const std::string& id) {
        return Engine::Resources::Load<Core::ModifierSpecification>("GameData/Modifiers/" + id);
    };
    // One modifier comes from an enemy and one from a friend, and only the harmful one may count,
    // so NegativeEffects is 1 and not 2.
    Friend().AddModifier(*modifier("Slowed"), Near());
    Friend().AddModifier(*modifier("Overdriven"), Self());
    EXPECT_EQ(rate("NegativeEffects"), 1);
    EXPECT_EQ(rate("NormHullPointsUnit"), 0.5f);

    // One entry of the past with 30 more hull points and 10 fewer energy points than now. Going
    // back to it would gain 30 - 10 = 20. Index 1 lies beyond this single entry and scores 0.
    Friend().Owner()->History = {{Friend().HullPoints() + 30, Friend().EnergyPoints() - 10, Friend().Tokens(), {}}};
    EXPECT_EQ(rate("GainOnHistoricalReset historicalDataIndex='0'"), 20);
    EXPECT_EQ(rate("GainOnHistoricalReset historicalDataIndex='1'"), 0);
}

TEST_F(UtilityBot, KnowsOfPowerUpsAndLeavesThoseUnderATower) {
    const Vector3 underTower = Nearest<ServerControlTower>(Team::Team02).Position() + Vector3(10, 0, 0);
    // One power-up lies in the open, 10 m towards the enemy's base, and the other under an enemy
    // tower. The first is found, but not when those towards the enemy's base are excluded.
    OfferPowerUps(At(0, 10), underTower);
    Scan();
    EXPECT_TRUE(Holds("PowerUpInRange"));
    EXPECT_FALSE(Holds("PowerUpInRange ExcludeTowardsEnemnyBase='true'"));
    Self().SetEnergyPoints(0);
    SetHull(Self(), 0.75f);
    // At the power-up itself the curve gives 8, and the 2 expected is a quarter of that, just as a
    // quarter of the hull is gone.
    EXPECT_EQ(Rate("TacticalMovement", "PowerUpDistance DistanceScore='0 8; 5 0'", At(0, 10)), 2);

    // With both under the tower nothing is left to fetch, unless the tower's range is expressly
    // not to be ignored.
    OfferPowerUps(underTower, underTower);
    EXPECT_FALSE(Holds("PowerUpInRange"));
    EXPECT_TRUE(Holds("PowerUpInRange IgnoreInRangeOfHostileControlTower='false'"));
}

TEST_F(UtilityBot, DefendsAPointUnderAttackAndHuntsWhoIsAlone) {
    const auto rate = [&](const char* scorer, ServerMapObject& goal) {
        return Rate("PickStrategicTargetAction", scorer, &goal);
    };
    // Asked first while Far() is still close enough to Near() for it not to be alone.
    EXPECT_EQ(rate("IsIsolatedEnemyScorer", Near()), 0);

    auto& point = Nearest<ServerControlPoint>(Team::TeamNeutral);
    // A neutral point scores nothing for defence, so it has to belong to the bot's team before an
    // enemy is put 5 m from its middle.
    point.ChangeTeam(Team::Team01);
    Near().SetPosition(point.Position() + Vector3(0, 0, -5));
    Far().SetPosition(bot.EnemyHomeBase->Position());
    // Gives the match time to register the enemy at the point; Scan then brings the bot's own view
    // up to date.
    match.Run(3);
    Scan();
    EXPECT_EQ(rate("IsIsolatedEnemyScorer", Near()), 1);
    // The point is about 62 m from the bot, so taking 0.1 m off the limit is enough to drop it.
    EXPECT_EQ(rate("DefendableControlPointScorer MaxDistance='62'", point), 3);
    EXPECT_EQ(rate("DefendableControlPointScorer MaxDistance='61.9'", point), 0);
}

TEST_F(UtilityBot, FarmsTheCampsThatItCanBeatWhileItIsPoor) {
    const auto rate = [&](const char* scorer, const char* campId) {
        const auto camps = match.Service().All<ServerCreepCamp>();
        // The id must be that of a camp on the map, because the result of the search is used
        // directly.
        return Rate<ServerMapObject*>("PickStrategicTargetAction", scorer,
                                      std::ranges::find(camps, campId, &ServerMapObject::SpecificationId)->get());
    };
    // Still poor by the default limit, but no longer when the limit is 1499.
    Self().SetCredits(1500);
    EXPECT_EQ(rate("CreepCamp", "MaraudersTeam02"), 1);
    EXPECT_EQ(rate("CreepCamp", "ReaperLair"), 0);
    // The lair is too strong for the default limit; raising the limit to 6 is what lets it in.
    EXPECT_EQ(rate("CreepCamp MaximumCreepStrength='6'", "ReaperLair"), 1);
    EXPECT_EQ(rate("CreepCamp LowCreditsThreshold='1499'", "MaraudersTeam02"), 0);
}

}  // namespace
}  // namespace Vornholt::Game::Server
