/*
 * Tests a bot that decides by weighing inputs, on three levels: the answers to single inputs, the
 * choices made from them, and a tank that really plays under its control. Perceive takes in the
 * scene, Consider picks the object or skill that later inputs are about, GetInput answers, and
 * Solve makes a whole decision and returns it without steering the tank. Only a skill attached to
 * the tank carries decisions out, and it does so while the match runs. The last two tests cover a
 * bot built on a neural network, whose sensors and choice of outputs work but whose decisions are
 * refused.
 */
#include "server/ai/simple/simple_bot.h"

#include "engine/assets/memory_store.h"
#include "engine/assets/resources.h"
#include "engine/core/log_outputs.h"
#include "engine/core/scene_object.h"
#include "engine/core/text.h"
#include "game/server/objectives/server_base.h"
#include "game/server/objectives/server_control_point.h"
#include "game/server/server_context.h"
#include "game/server/skills/server_event_triggered_skill.h"
#include "game/server/skills/server_user_triggered_skill.h"
#include "server/ai/bot_fixture.h"
#include "server/ai/simple/bot_info.h"
#include "server/ai/simple/neural_network_bot.h"

namespace Vornholt::Game::Server {
namespace {

/// A skill that starts this task for the tank that carries it.
std::string SkillWith(const std::string& task) {
    // The first task stores the carrying tank in the variable called tank, and the next one reads
    // it as #tank. The argument is put in as the element's name, so it may bring attributes along
    // but no angle brackets.
    return R"(<EventTriggeredSkillSpecification><AttachTask><SkillAttachStartTaskSpecification>
                <OutputMapObject><ServerMapObjectVariableSpecification id="tank"/></OutputMapObject>
                <NextTask><)" +
           task + R"( MapObject="#tank"/></NextTask>
              </SkillAttachStartTaskSpecification></AttachTask></EventTriggeredSkillSpecification>)";
}

// Adds to the staged scene a bot for Self() that nobody drives. Tests of single decisions ask it
// directly; tests of real play attach the Autopilot skill instead.
class SimpleBotTest : public BotTest {
protected:
    /// In charge of the bot's tank from now on.
    std::shared_ptr<ServerEventTriggeredSkill> Autopilot() {
        const auto skill = std::make_shared<ServerEventTriggeredSkill>(
            *Engine::Resources::Load<Core::EventTriggeredSkillSpecification>("GameData/Skills/Autopilot"),
            Self().Shared());
        // Attaching is what starts the skill. The caller keeps the pointer in order to detach it
        // again.
        skill->OnAttach(Self());
        return skill;
    }
    std::shared_ptr<ServerUserTriggeredSkill> SkillOf(const ServerTank& tank, std::string_view id) {
        // Searches by the id of the skill in each slot. The tank must have that skill, because the
        // result is used without a check.
        const auto slot =
            std::ranges::find(tank.Skills(), id, [](const auto& slot) { return slot.Skill()->Specification().Id; });
        return slot->Skill();
    }
    void SendEnemiesHome() {
        const Vector3 home = Nearest<ServerBase>(Team::Team02).Position();
        Near().SetPosition(home);
        Far().SetPosition(home + Vector3(5, 0, 0));
        // Lets the match work with the new places; for a skill that decides every half second it
        // is also time enough to decide again.
        match.Run(1);
    }

    // Built after the base class, whose scene already has to exist because Self() is needed here.
    SimpleBot bot{*Engine::Resources::Load<SimpleBotSpecification>("AI/SimpleBot"), Self(), 0.2f};
};

TEST_F(SimpleBotTest, TakesOneMovementOneAttackAndEachSkillOnce) {
    BotActors actors = bot.Solve();
    // Near() is chosen both to drive to and to shoot at, yet the two are separate results, as the
    // second half shows.
    EXPECT_EQ(actors.Movement.value().TargetUnit.get(), &Near());
    EXPECT_EQ(actors.AutoAttack.value().Target.get(), &Near());
    ASSERT_FALSE(actors.Skills.empty());
    // Several uses of one skill may compete while the bot decides, but only one of each may be
    // left in the result.
    for (const SkillActor& use : actors.Skills)
        EXPECT_EQ(std::ranges::count(actors.Skills, use.SkillManager, &SkillActor::SkillManager), 1);

    // With a fifth of its hull the tank turns for home, while its gun stays on the enemy: movement
    // and attack are decided independently.
    SetHull(Self(), 0.2f);
    actors = bot.Solve();
    EXPECT_EQ(actors.Movement.value().TargetUnit.get(), &Nearest<ServerBase>(Team::Team01));
    EXPECT_EQ(actors.AutoAttack.value().Target.get(), &Near());
}

TEST_F(SimpleBotTest, AnswersAboutItselfAndRefusesAboutNothing) {
    using enum SimpleBotInput;
    // Nothing has been considered yet. An input that needs an object throws, whereas IsTank simply
    // answers 0.
    EXPECT_THROW(bot.GetInput(IsEnemy), std::exception);
    EXPECT_EQ(bot.GetInput(IsTank), 0);

    bot.Solve();
    // The shares use squared distances. The enemy squad is 15 m away, which gives 15 * 15 / (25 *
    // 25) = 0.36 and grows with distance; the own base at 101 m gives 1 - 10201 / 250000 = 0.959
    // and shrinks with it. The inputs without Perc are plain metres.
    const std::pair<SimpleBotInput, float> cases[] = {
        {HullPoints, 0.75f},
        {MissingHullPoints, 0.25f},
        {CriticalHullPoints, 0.625f},
        {Energy, 1},
        {Tokens, 0},
        {IsSupporter, 0},
        {IsEnemySquadPresent, 1},
        {EnemySquadHullpoints, 0.25f},
        {RemainingPoints, 1},
        {FixedOne, 1},
        {MissingEnergy, 0},
        {IsCloakedAndNotDetected, 0},
        {DistanceToEnemySquadPerc, 15.f * 15 / (25 * 25)},
        {DistanceToEnemyBase, 225},
        {DistanceToBasePerc, 1 - 101.f * 101 / (500 * 500)},
        {DistanceToEnemyBasePerc, 1 - 225.f * 225 / (500 * 500)},
        {DistanceToBase, Engine::Distance(At(0, 0), Nearest<ServerBase>(Team::Team01).Position())},
    };
    for (const auto& [input, answer] : cases)
        EXPECT_NEAR(bot.GetInput(input), answer, 0.01) << Engine::Format("{0}", input);
}

TEST_F(SimpleBotTest, AnswersAboutWhatItConsiders) {
    using enum SimpleBotInput;
    auto& point = Nearest<ServerControlPoint>(Team::TeamNeutral);
    // Half of one team's pool is used up. The own share is then 0.5, the enemy's is still 1, and
    // RemainingPoints is their mean, 0.75.
    point.SetDominationPointPool(Team::Team01, point.DominationPoolPerTeam() / 2);
    const auto marauder = match.Spawn("Marauder", Team::TeamAI, At(0, -60));
    const auto reaper = match.Spawn("Reaper", Team::TeamAI, At(0, -70));
    // The amount hardly matters; this makes Self() a target under attack and Near() its attacker.
    Self().AddDamage({.Source = Near().Shared()}, {1, Common::DamageType::Pure});
    // Exactly at the attack range, which here still counts as within it.
    Far().SetPosition(At(0, Self().AttackRange()));
    bot.SetCommanderOrder(&point, 2);
    // Comes after the whole scene is set, since the answers rest on what was last perceived.
    bot.Perceive();
    // The control point is 62 m away and gets 1 - 3844 / 250000 = 0.985. The commander's order
    // doubles the preference for the point and lowers that for any other target, such as Near(),
    // to 0.8.
    const struct {
        SimpleBotInput Input;
        ServerMapObject& Object;
        float Answer;
    } cases[] = {
        {Distance, point, 1 - 62.f * 62 / (500 * 500)},
        {ActivationRadius, Near(), 1 - 15.f * 15 / (60 * 60)},
        {IsInAttackRange, Far(), 1},
        {IsInAttackRange, point, 0},
        {IsControlPoint, point, 1},
        {IsResearchStation, point, 0},
        {IsObserverSpot, point, 0},
        {IsCaptured, point, 0},
        {IsContested, point, 0},
        {IsNotCaptured, point, 1},
        {IsEnemy, point, 1},
        {IsFriendly, Friend(), 1},
        {IsTank, Near(), 1},
        {IsSentry, *marauder, 0},
        {IsSkillUnit, Near(), 0},
        {IsCreep, *marauder, 1},
        {IsCreep, *reaper, 0},
        {IsCreepBoss, *reaper, 1},
        {TargetHullPoints, Near(), 0},
        {MissingTargetHullPoints, Near(), 0.75f},
        {TargetMovementSpeed, Near(), 0},
        {TargetUnderAttack, Self(), 1},
        {TargetUnderAttack, Friend(), 0},
        {TargetIsAttacker, Near(), 1},
        {TargetIsAttacker, Far(), 0},
        {TargetCombatValue, point, 1},
        {IsEnemySquadPresentOnTarget, Friend(), 1},
        {IsEnemySquadPresentOnTarget, point, 0},
        {IsCommanderOrderTarget, point, 1},
        {TargetPreferenceMultiplierCommander, point, 2},
        {TargetPreferenceMultiplierCommander, Near(), 0.8f},
        {RemainingPointsOwn, point, 0.5f},
        {RemainingPointsEnemy, point, 1},
        {RemainingPoints, point, 0.75f},
        {RemainingPoints, Near(), 1},
    };
    for (const auto& [input, object, answer] : cases) {
        bot.Consider(object.Shared());
        EXPECT_NEAR(bot.GetInput(input), answer, 0.002) << Engine::Format("{0} of {1}", input, object.Name());
    }
    // Relies on the last row of the table, which leaves Near(), a tank, as the object considered.
    EXPECT_THROW(bot.GetInput(IsCaptured), std::exception) << "a tank cannot be";
    // Asked twice about the same object, the bot must not change its mind.
    EXPECT_EQ(bot.GetInput(TargetPreference), bot.GetInput(TargetPreference));
}

TEST_F(SimpleBotTest, WeighsSquadsPointsAndTheSkillInHand) {
    using enum SimpleBotInput;
    SimpleBotSpecification nearSighted;
    nearSighted.SquadDistance = 15;  // just as far as the nearer enemy
    // A second bot for the same tank, with its own record, so the shared one keeps its usual squad
    // distance.
    SimpleBot weigher(nearSighted, Self(), 0.2f);
    weigher.Solve();
    // The own squad is Self() and Friend(), and its share is their hull taken together, not the
    // mean of two shares.
    const float own = Self().HullPoints() + Friend().HullPoints();
    const float ownShare = own / (Self().MaxHullPoints() + Friend().MaxHullPoints());
    EXPECT_NEAR(weigher.GetInput(SquadHullPoints), ownShare, 0.001);
    EXPECT_NEAR(weigher.GetInput(MissingSquadHullPoints), 1 - ownShare, 0.001);
    // Near() stands exactly at the squad distance and still counts. If the edge were left out,
    // there would be no enemy hull in the sum and the answer would be 1.
    EXPECT_NEAR(weigher.GetInput(SquadCombatValue), own / (own + Near().HullPoints()), 0.001);
    EXPECT_EQ(weigher.GetInput(IsInBase), 0);
    EXPECT_EQ(weigher.GetInput(Random), weigher.GetInput(Random));

    auto& point = Nearest<ServerControlPoint>(Team::TeamNeutral);
    // A quarter used up leaves 0.75 for the own team and 1 for the enemy, and thus 0.875 as the
    // mean.
    point.SetDominationPointPool(Team::Team01, point.DominationPoolPerTeam() / 4);
    ServerContext::Current().SetPlayMode(Common::GamePlayMode::Domination);  // which sums the pools up
    match.Run(0.5);
    weigher.Consider(point.Shared());
    EXPECT_NEAR(weigher.GetInput(GlobalRemainingPointsOwn), 0.75, 0.001);
    EXPECT_NEAR(weigher.GetInput(GlobalRemainingPointsEnemy), 1, 0.001);
    EXPECT_NEAR(weigher.GetInput(GlobalRemainingPoints), 0.875, 0.001);

    // The skill has to be considered as well as a target, since the next input sets the squad's
    // distance against the skill's impact radius: 15 * 15 / (5 * 5) = 9.
    weigher.Consider(*SkillOf(Self(), "Tank024Tremor"));
    weigher.Consider(Self().Shared());
    EXPECT_NEAR(weigher.GetInput(SkillImpactDistanceToEnemySquadPerc), 15 * 15 / (5 * 5), 0.01);
    EXPECT_EQ(weigher.GetInput(ResearchPriority), 0);
    const float preference = weigher.GetInput(SkillPreference);
    weigher.Consider(*SkillOf(Self(), "Tank024DigIn"));
    // The preference belongs to the skill in hand, so taking up another one has to change it.
    EXPECT_NE(weigher.GetInput(SkillPreference), preference);
}

TEST_F(SimpleBotTest, RemembersWhereItWasBoundAndWhomItSaw) {
    using enum SimpleBotInput;
    bot.Solve();
    SendEnemiesHome();
    Near().SetPosition(At(-40, 130));  // away from all that its team has built
    // Perceives Near() at its new place, far from its own base and towers, and must report an
    // enemy there.
    bot.Perceive();
    bot.Consider(Near().Shared());
    EXPECT_EQ(bot.GetInput(IsEnemySquadPresentOnTarget), 1);

    // With the enemies gone, the bot is bound for a control point. While that is the present goal
    // it does not count as a recent one.
    const auto point = bot.Solve().Movement.value().TargetUnit;
    bot.Consider(point);
    EXPECT_EQ(bot.GetInput(TargetIsMovementTarget), 1);
    EXPECT_EQ(bot.GetInput(TargetWasRecentMovementTarget), 0);

    // Badly damaged, the bot gives up the point and goes home at the next Solve. Six seconds later
    // the point is remembered with 0.9 and not with a full 1, and the sighting of Near() no longer
    // counts.
    SetHull(Self(), 0.1f);
    match.Run(6);
    bot.Solve();
    bot.Consider(point);
    EXPECT_NEAR(bot.GetInput(TargetWasRecentMovementTarget), 0.9, 0.001);
    bot.Consider(Near().Shared());
    EXPECT_EQ(bot.GetInput(IsEnemySquadPresentOnTarget), 0);
}

TEST_F(SimpleBotTest, EachTypeOfBehaviourAimsItsOwnWay) {
    using enum Core::SkillBehaviorType;
    std::string priorities;
    // Gives each type the same priority, so that none is held back by its weight. The loop needs
    // the values to run from 0 without gaps and PioneerMaintenanceBeamCancel to be the last of
    // them.
    for (int32_t type = 0; type <= static_cast<int32_t>(PioneerMaintenanceBeamCancel); ++type) {
        priorities += Engine::Format("<SkillPriorityOutput BehaviorType='{0}' PrioritySpecification='0.5'/>",
                                     static_cast<Core::SkillBehaviorType>(type));
    }
    SimpleBot eager(Load<SimpleBotSpecification>("<SimpleBotSpecification>" + priorities + "</SimpleBotSpecification>"),
                    Self(), 0.2f);
    const auto tremor = SkillOf(Self(), "Tank024Tremor");  // reaches 28 m, and 5 m around
    // Turns the bot's proposals into a short text: at a unit, at a position with its distance from
    // the origin in whole metres, in a direction, or with no aim. Each command must hold a
    // SkillActor, or std::get throws.
    const auto aims = [&] {
        std::string text;
        for (const SimpleBot::Command& command : eager.ResultList()) {
            const auto& use = std::get<SkillActor>(command.Actor);
            text += use.TargetInstance    ? "unit;"
                    : use.TargetPosition  ? Engine::Format("at {0:F0};", Distance(*use.TargetPosition, At(0, 0)))
                    : use.TargetDirection ? "direction;"
                                          : "plain;";
        }
        return text;
    };
    const auto expect = [&](std::initializer_list<Core::SkillBehaviorType> types, const char* expected) {
        for (const auto type : types) {
            // Perceiving anew before each type keeps the proposals of one type out of the next
            // one's list.
            eager.Perceive();
            eager.DoSkillBehavior(tremor, type);
            EXPECT_EQ(aims(), expected) << Engine::Format("{0}", type);
        }
    };
    // Sets Far() beyond the skill's 28 m, but by less than the 5 m of its impact. Behaviours aimed
    // at a unit therefore find only Near(), while those aimed at an area also propose a spot at 28
    // m, from which the impact still reaches Far().
    Far().SetPosition(At(-18, 24));  // 30 m away
    expect({None, ResearchUpgrade, ToggleEnergyInterruptLowHullPoints, MovementArea, ItemConsumableHeal,
            ItemConsumableEnergySupply},
           "");
    expect({PioneerMaintenanceBeamCancel}, "plain;");
    expect({AttackUnit, HealUnit, ProtectUnit, HealArea, ApplyInCombat, AggressiveProtectUnit, DamageAura,
            HealUnitIfEnoughMana},
           "unit;");
    // Gave a plain use before any unit had been aimed at and gives none now, so the order of these
    // calls matters.
    expect({PioneerMaintenanceBeamCancel}, "");
    expect({DamageArea, DamageAreaIfEnoughEnergyOrInCombat, PrismOrbitalRay}, "at 15;at 28;");
    expect({MeleeDamageArea}, "at 15;");
    expect({Escape, InterruptHealArea, Recall, ToggleEnergyActivate, ToggleEnergyInterrupt, DeadeyeSteadyAim,
            DeadeyeSteadyAimCancel, BerserkerDissipate, BerserkerDissipateCancel, ShredderFireModeSingle,
            ShredderFireModeDouble, ShredderFireModeQuad, ShredderHeatManagement, ShredderDeflectorShield},
           "plain;");

    // Now within reach, so there is a direction for each of the two enemies; the types with a
    // shorter reach still find only Near().
    Far().SetPosition(At(-15, 20));  // 25 m away
    expect({DamageDirection}, "direction;direction;");
    expect({DamageDirectionDecreasedRange, MeleeDamageDirection, PioneerGrapplingHook}, "direction;");

    // Both consumables gave nothing above, with more hull and energy; now each has a reason to be
    // used.
    SetHull(Self(), 0.33f);
    Self().SetEnergyPoints(0);
    expect({ItemConsumableHeal, ItemConsumableEnergySupply}, "plain;");
    // A full decision leaves something behind in the bot: the fire mode that was proposed above is
    // not proposed again.
    eager.Solve();
    expect({ShredderFireModeSingle}, "");

    // MovementArea proposed nothing for a standing tank. Once the tank has somewhere to go, the
    // skill is aimed at that place, 20 m away.
    Self().MovementMotor()->SetTargetPoint(At(20, 0));
    match.Spawn("MarchingCreep", Team::Team02, At(0, 8));
    match.Step(4);
    expect({MovementArea}, "at 20;");
    eager.Perceive();
    eager.DoImmediateAreaSkillBehavior(tremor, DamageArea);
    EXPECT_EQ(aims(), "at 15;at 25;at 8;") << "also a creep, but not the own tower";
}

TEST_F(SimpleBotTest, ShowsAndLogsItsDecisionsForADeveloper) {
    std::string logged;
    // Writes into a local string, so the outputs are reset before that string goes out of scope.
    Engine::AddLogOutput({.Write = [&](const std::string& text) { logged += text; }});
    const std::string point = Nearest<ServerControlPoint>(Team::TeamNeutral).Name();
    // Added before the skill starts, so that the first decision already finds a place to show
    // itself.
    const BotInfo& info = *Self().UnitObject()->AddComponent<BotInfo>();
    // The second record is the one that BotSpec calls Other. Its auto attack refers to #near,
    // which is defined further down in the same record, so a reference may come before its target.
    const auto& record = Load<Core::EventTriggeredSkillSpecification>(
        SkillWith("SkillMapObjectSimpleBotTaskSpecification BotSpec='Other' enableLogging='true'"),
        R"(<SimpleBotSpecification AiIntervalS="0.5" ActorDelayS="0.2 0.2" AutoAttackPrioritySpecification="#near">
              <CapturePrioritySpecification><SimpleBotInputSpecification InputType="IsContested"/></CapturePrioritySpecification>
              <SkillPriorityOutput BehaviorType="DamageArea">
                <PrioritySpecification><SimpleBotInputSpecification id="near" InputType="Distance"/></PrioritySpecification>
              </SkillPriorityOutput>
            </SimpleBotSpecification>)");
    const auto skill = std::make_shared<ServerEventTriggeredSkill>(record, Self().Shared());
    skill->OnAttach(Self());
    // Long enough for one decision, which comes every 0.5 s, and for the 0.2 s by which its actors
    // are delayed.
    match.Run(0.6);
    Engine::ResetLogOutputs();
    EXPECT_EQ(info.MovementActorInfo, Near().Name() + " TargetRange:10 FreeSpotSearchMode:None");
    EXPECT_EQ(info.AutoAttackActorInfo, Near().Name() + " Enabled:True");
    EXPECT_THAT(info.SkillActorInfos, testing::Contains(testing::StartsWith("Tremor @ (")));
    // Each line is searched for as a part of the log. The distance is 1 - 225 / 250000 = 0.9991,
    // of which 0.99 is the beginning.
    for (const std::string& line :
         {"=> " + Self().Name() + " move to " + Near().Name(), Self().Name() + " trigger skill Tremor",
          "Distance " + Near().Name() + " 0.99", "capture type: " + point + " False True",
          "Description: auto attack => attack " + Near().Name() + " Available:True",
          "Description: skill Tremor => attack " + Near().Name()})
        EXPECT_THAT(logged, testing::HasSubstr(line));

    // With nobody in reach the display has to say so, rather than keep showing the last target.
    SendEnemiesHome();
    EXPECT_EQ(info.AutoAttackActorInfo, "no AutoAttack");
    EXPECT_THAT(info.SkillActorInfos, testing::ElementsAre("no Skills."));
    skill->OnDetach(Self());
}

TEST_F(SimpleBotTest, ItsRecordHasATableForEachLevelAndNoResearchTwice) {
    const auto& record = Load<SimpleBotSpecification>("<SimpleBotSpecification AiIntervalS='2 1.5'/>");
    EXPECT_EQ(record.GetBotIntervalS(0), 2);
    // A level beyond the end of the table takes its last entry.
    EXPECT_EQ(record.GetBotIntervalS(7), 1.5f);
    EXPECT_EQ(record.GetActorDelayS(0), 1);

    SimpleBotSpecification twice;
    const auto research = Engine::Resources::Load<Core::ResearchSkillSpecification>("GameData/Research/Overdrive");
    twice.ResearchPriorities = {{research, 3}, {research, 2}};
    // Loading would call this by itself; a record put together in code has to be checked by hand.
    EXPECT_THROW(twice.OnLoaded(), std::exception);
}

TEST_F(SimpleBotTest, FollowsItsCommander) {
    SendEnemiesHome();
    ServerMapObject* nearest = &Nearest<ServerControlPoint>(Team::TeamNeutral);
    // The choice without orders, for comparison: the loop then has to draw the bot to each point
    // in turn, however far away.
    EXPECT_EQ(bot.Solve().Movement.value().TargetUnit.get(), nearest);
    for (const auto& point : match.Service().All<ServerControlPoint>()) {
        bot.SetCommanderOrder(point.get(), 2);
        EXPECT_EQ(bot.Solve().Movement.value().TargetUnit, point);
    }
    // Without an order the bot must return to its own choice, so nothing of the last one may
    // linger.
    bot.SetCommanderOrder(nullptr, 0);
    EXPECT_EQ(bot.Solve().Movement.value().TargetUnit.get(), nearest);
}

TEST_F(SimpleBotTest, FightsCapturesAndRecallsUntilItsSkillIsDetached) {
    const auto autopilot = Autopilot();
    // The stages build on each other: with both enemies destroyed the tank is free to take the
    // point, and only then is it damaged so that it recalls.
    ASSERT_TRUE(match.RunUntil([&] { return Self().Kills() == 2; }, 40));

    const ServerControlPoint& point = Nearest<ServerControlPoint>(Team::TeamNeutral);
    ASSERT_TRUE(match.RunUntil([&] { return point.Team() == Team::Team01; }, 40));

    SetHull(Self(), 0.2f);
    const Vector3 home = Nearest<ServerBase>(Team::Team01).Position();
    ASSERT_TRUE(match.RunUntil([&] { return Self().HasModifier("Recalling"); }, 10));
    ASSERT_TRUE(match.RunUntil([&] { return Distance(Self().Position(), home) < 30; }, 7));

    autopilot->OnDetach(Self());
    // A tank still under control would have left for a control point in this time; one that stays
    // shows that detaching has stopped the bot.
    match.Run(20);
    EXPECT_LT(Distance(Self().Position(), home), 30);
}

TEST(NeuralNetworkBot, ChoosesTheLargestOutputAndCannotDecide) {
    // Movement and attack are separate groups, each with its own largest output, so the 0.9 of the
    // attack does not outweigh the 0.5 of the movement.
    NeuralNetworkActors actors;
    actors.Set(TankAIMovementAction::CapturePointB, 0.5);
    actors.Set(TankAIAutoAttackAction::AttackEnemyTank4, 0.9);
    EXPECT_EQ(actors.AIMovementAction(), TankAIMovementAction::CapturePointB);
    EXPECT_EQ(actors.AIAutoAttackAction(), TankAIAutoAttackAction::AttackEnemyTank4);
    EXPECT_THROW(NeuralNetworkBot().Solve(), std::exception);
    EXPECT_THROW(NeuralNetworkBot().LoggingEnabled(), std::exception);
}

TEST(NeuralNetworkBot, ItsSensorsAreRecordedAndItsTaskFails) {
    const auto store = std::make_shared<Engine::MemoryStore>(std::map<std::string, std::string>{
        {"Record.xml", SkillWith("SkillMapObjectRecordTrainingDataTaskSpecification")},
        {"Drive.xml", SkillWith("SkillMapObjectNeuralNetworkBotTaskSpecification")}});
    MatchHarness match;
    match.AddPlayer(Team::Team01);
    match.Play();
    ServerTank& tank = match.Tank(0);
    const NeuralNetworkSensors sensors(tank);
    // A fixed part of 69 and three inputs for each research station, so the total depends on the
    // map.
    EXPECT_EQ(sensors.Inputs().size(), 69 + 3 * sensors.ResearchStations.size());

    const auto attach = [&](const char* id) {
        const auto skill = std::make_shared<ServerEventTriggeredSkill>(
            *store->Load<Core::EventTriggeredSkillSpecification>(id), tank.Shared());
        skill->OnAttach(tank);
        match.Run(2);
    };
    attach("Record");
    // Announced only after the recording skill has run, as that one is meant to work without an
    // error.
    match.ExpectError("not implemented");
    attach("Drive");
}

}  // namespace
}  // namespace Vornholt::Game::Server
