/*
 * Builds small AI graphs from XML text and checks how they judge and steer one bot in a running
 * match. Conditions are read through the summed score of a graph, scorers are asked directly for
 * the value of one position, target or goal, and actions are executed and then judged by what the
 * bot does. The graphs share one bot context, so targets that a test sets there count for the
 * graphs it evaluates later. Actions that need time to show their effect are followed by match.Run
 * before the check.
 */
#include "engine/assets/memory_store.h"
#include "game/server/npcs/server_lane_unit.h"
#include "game/server/objectives/server_base.h"
#include "game/server/objectives/server_control_point.h"
#include "game/server/skills/auto_attack_skill_manager.h"
#include "game/server/skills/server_user_triggered_skill.h"
#include "server/ai/bot_fixture.h"
#include "server/ai/utility/bot_graph.h"

namespace Vornholt::Game::Server {
namespace {

// The tank under test, with its enemies scanned and the nearer one as dedicated target before a
// test body starts. Tests change the world through the tanks and the bot's choices through the
// context.
class UtilityBot : public BotTest {
protected:
    // The members bot and stores_ are declared further down, yet they are initialized before this
    // body runs, so Do may already use both.
    UtilityBot() {
        Do(R"(<ScanUnits Distance="40"/>)");
        bot.DedicatedTarget = Near().Shared<ServerTank>();
    }

    /// The qualifier with these scorers and actions.
    const Engine::AIQualifier& Graph(const std::string& elements) {
        // A store holds just one document, stored as "Graph.xml" and loaded as "Graph", so every
        // call gets a new store and graphs with the same name do not collide. Keeping the store in
        // stores_ lets callers hold on to the returned reference after this call.
        stores_.push_back(std::make_shared<Engine::MemoryStore>(
            std::map<std::string, std::string>{{"Graph.xml", "<SumOfScorers>" + elements + "</SumOfScorers>"}}));
        return *stores_.back()->Load<Engine::SumOfScorers>("Graph");
    }
    // Executes the top-level actions in document order, whatever their order of merit. Scorers
    // that stand beside them in the graph are not asked; Holds is the way to read those.
    void Do(const std::string& actions) { Do(Graph(actions)); }
    void Do(const Engine::AIQualifier& graph) {
        for (const auto& action : graph.Actions) action->Execute(bot);
    }
    /// Thinks three times a second. False when the condition has not come true in time.
    bool Repeat(const std::string& actions, const std::function<bool()>& condition, double seconds) {
        // Loaded once, before the loop, so the same action objects run in each pass and may carry
        // state from one to the next.
        const Engine::AIQualifier& graph = Graph(actions);
        // The condition is tested before a pass, so one that is already true costs no time. The
        // limit is rounded up to whole passes: 25 seconds allow 84 passes, which is 25.2 seconds
        // of match time.
        for (; seconds > 0 && !condition(); seconds -= 0.3) {
            Do(graph);
            match.Run(0.3);
        }
        // Asked again because the last pass may have fulfilled the condition just as the time ran
        // out.
        return condition();
    }

    /// What a scorer, which is given without its brackets, answers within an action.
    template <class Option>
    float Rate(const std::string& action, const std::string& scorer, Option option) {
        // The scorer text may bring attributes, as the closing slash is added after it.
        // "TacticalAttack" with "NormHullPoints" becomes a TacticalAttack element around one empty
        // NormHullPoints element. The action serves as a holder and is not executed.
        const auto& graph = Graph("<" + action + "><" + scorer + "/></" + action + ">");
        // Option must be exactly the type that the action chooses between, or the cast throws
        // std::bad_cast. That is why the tables below spell out base class pointers instead of
        // letting the type follow from the object.
        return dynamic_cast<const Engine::AIActionWithOptions<Option>&>(*graph.Actions.at(0))
            .Scorers.at(0)
            ->Score(bot, option);
    }
    // The condition is the only scorer in the graph, so the sum is its own score: 2 when it holds.
    // Another sum counts as not holding.
    bool Holds(const std::string& condition) { return Graph("<" + condition + R"( score="2"/>)").Score(bot) == 2; }

    // Bound to the tank from the base fixture, whose constructor has finished by the time this is
    // initialized.
    BotContext bot{Self()};

private:
    // Holds the graphs' stores until the fixture goes. Growing the vector moves the pointers but
    // not the stores, so earlier graphs stay where they are.
    std::vector<std::shared_ptr<Engine::MemoryStore>> stores_;
};

// One table row: the scorer with its attributes, the option it judges and the score expected. The
// type of Of becomes the Option of Rate.
template <class Option>
struct Rating {
    const char* Scorer;
    Option Of;
    float Score;
};

TEST_F(UtilityBot, ConditionsHoldOrNot) {
    Self().SetCredits(500);
    Self().SetEnergyPoints(0);
    bot.SelectedStrategicTarget = bot.HomeBase;
    // With 500 credits, a threshold of 500 fails with and without "Below", so that comparison is
    // strict both ways. FriendsOverEnemiesThreshold holds both ways at 1, so equality counts
    // there. EnemyUnitsNearBy finds more than one enemy within 35, as a range of 0 to 1 units does
    // not hold.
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
    // The match does not advance between rows, so they all judge the same situation. The streamed
    // text names the row that failed.
    for (const auto& [condition, holds] : cases) EXPECT_EQ(Holds(condition), holds) << condition;
}

TEST_F(UtilityBot, ATowerTurnsOnHimWhoHurtsATankUnderIt) {
    const Vector3 tower = Nearest<ServerControlTower>(Team::Team02).Position();
    // Both tanks are put on the same side of the hostile tower, 20 and 10 units from it. The run
    // that follows lets the tower react to them before the first check, which shows that being in
    // range alone does not make him its target.
    Self().SetPosition(tower + Vector3(0, 0, -20));
    Near().SetPosition(tower + Vector3(0, 0, -10));
    match.Run(0.5);
    EXPECT_TRUE(Holds("IsInHostileControlTowerRange"));
    EXPECT_FALSE(Holds("IsTargetedByControlTower"));

    // The source matters here, not the amount: a single point of damage credited to Self() is
    // enough to draw the tower's aim.
    Near().AddDamage({.Source = Self().Shared()}, {1, Common::DamageType::Pure});
    match.Run(0.5);
    EXPECT_TRUE(Holds("IsTargetedByControlTower"));
}

TEST_F(UtilityBot, RatesPositions) {
    const Vector3 ahead = At(0, 5), behind = At(0, -30);
    // Curves are written as pairs of distance and score. For "0 0; 5 7; 10 0" the position 5 units
    // ahead meets the peak and scores 7; for "0 -3; 20 0" the enemy base's own position has
    // distance 0 and scores -3.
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
    // The common base pointer lets tanks and towers share a table and matches the options of
    // TacticalAttack. Near() has a quarter of its hull left, so LowHullPoints with a NormScore of
    // 2 gives 2 * (1 - 0.25) = 1.5.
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

    // A table of its own, since this action chooses between ServerUnit pointers. Self() misses
    // 0.25 of its hull, which agrees with the threshold of 0.75 in the conditions test.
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
    // Ownership decides several rows: an own tower is not attackable, and the enemy base scores 0
    // as a home base even with a threshold of 1. The raw pointers stay valid through the shared
    // ones in bot.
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
    // Rate passes only this bot and the tower, so the scorer has to find the team mate's choice by
    // itself. Each call loads a new graph, so no earlier answer can linger in the scorer.
    const auto score = [&] { return Rate("PickStrategicTargetAction", "UniqueStrategicPositionScorer", tower); };
    {
        // The inner scope ends the mate's context, and with it the claim on the tower: the score
        // rises from 0 to 0.5 without the match moving on.
        BotContext mate(Friend());
        mate.SelectedStrategicTarget = tower->Shared();
        EXPECT_EQ(score(), 0);
    }
    EXPECT_EQ(score(), 0.5f);
}

TEST_F(UtilityBot, ShootsAtTheBestTargetInRangeAndStops) {
    Do("<TacticalAttack><NormHullPoints/></TacticalAttack>");
    EXPECT_EQ(Self().AutoAttack()->Target(), &Near());
    // The healthier Far() now comes into range and wins over Near() with its 0.25. Neither a scan
    // nor a match step lies between, so the action must work with the new position at once.
    Far().SetPosition(At(5, 15));
    Do("<TacticalAttack><NormHullPoints/></TacticalAttack>");
    EXPECT_EQ(Self().AutoAttack()->Target(), &Far());
    Do("<StopAutoAttack/>");
    EXPECT_FALSE(Self().AutoAttack()->AutoAttackEnabled());
}

TEST_F(UtilityBot, DrivesHomeAroundTanksThatStandInItsWay) {
    // The two tanks stand 3 units to either side of the straight line behind him, where his home
    // base lies.
    Near().SetPosition(At(3, -10));
    Far().SetPosition(At(-3, -10));
    bot.SelectedStrategicTarget = bot.HomeBase;
    EXPECT_TRUE(Repeat(
        "<FollowPathToStrategicPosition/>", [&] { return bot.DistanceTo(*bot.HomeBase) < 3; }, 25));
}

TEST_F(UtilityBot, UsesASkillOnlyWhenItsActionFindsATarget) {
    const ServerUserTriggeredSkill& skill = *bot.FindSkill("Tank024SiegeRound");
    // LowHullPoints gives 1 minus the hull share. At 0.25 that is 0.75, short of the 0.8 required,
    // so the skill stays ready; at 0.19 it is 0.81 and the skill is used.
    const std::string weakest = R"(<TriggerSkillOnHostileTarget SkillId="Tank024SiegeRound" ScoreThreshold="0.8">
                                       <LowHullPoints/>
                                   </TriggerSkillOnHostileTarget>)";
    Do(weakest + R"(<TriggerSimpleSkillAction SkillId="Unknown"/>)");
    match.Run(1);
    EXPECT_TRUE(skill.Ready());

    SetHull(Near(), 0.19f);
    Do(weakest);
    // Leaves time for the shot to land, as the last check needs the hull to have dropped from 0.19
    // to below 0.18.
    match.Run(1.5);
    EXPECT_FALSE(skill.Ready());
    EXPECT_LT(Near().NormHullPoints(), 0.18f);
}

}  // namespace
}  // namespace Vornholt::Game::Server
