#include "engine/core/scene_object.h"
#include "engine/navigation/navigation_surface.h"
#include "game/server/server_context.h"
#include "game/server/skills/auto_attack_skill_manager.h"
#include "server/ai/utility_fixture.h"

namespace Vornholt::Game::Server {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::ThrowsMessage;

TEST_F(UtilityBot, SortsWhatItSeesWithinItsDistance) {
    const auto marauder = match.Spawn("Marauder", Team::TeamAI, At(8, 0));
    match.Run(0.5);
    Do("<ScanUnits Distance='15'/>");
    EXPECT_THAT(bot.AttackableObjects, ElementsAre(Near().Shared(), marauder));
    EXPECT_THAT(bot.HostileUnitsInRange, ElementsAre(Near().Shared()));
    EXPECT_THAT(bot.EnemyTanksInRange, ElementsAre(Near().Shared()));
    EXPECT_THAT(bot.FriendlyUnitsInRange, testing::UnorderedElementsAre(Self().Shared(), Friend().Shared()));
    EXPECT_EQ(bot.EnemyControlTowers.size(), 3u);

    Do("<TacticalAttack IncludeCreeps='true'><IsCreep CreepScore='1'/></TacticalAttack>");
    EXPECT_EQ(Self().AutoAttack()->Target(), marauder.get());
    Do("<ScanUnits Distance='14.9'/><PickDedicatedTargetAction/>");
    EXPECT_EQ(bot.DedicatedTarget, nullptr);
}

TEST_F(UtilityBot, GathersPositionsUntilItClearsThem) {
    const std::string ring = "Radius='5' ScanSampleCount='4' RandomOffest='0' SampleTolerance='1'/>";
    Do("<ScanForPositions " + ring + "<ScanForPositions " + ring);
    EXPECT_EQ(bot.TravelPositions.size(), 8u);
    Do("<ScanForPositions ClearPositions='true' " + ring);
    ASSERT_EQ(bot.TravelPositions.size(), 5u);
    EXPECT_EQ(bot.TravelPositions[0], Self().Position());
    EXPECT_LT(Distance(bot.TravelPositions[2], At(5, 0)), 0.6);
}

TEST_F(UtilityBot, ItsGoalsDependOnTheWayOfPlaying) {
    const auto goals = [&] {
        Do("<UpdateStrategicTargets/>");
        std::map<std::string, int> counts;
        for (const auto& goal : bot.StrategicTargets) ++counts[ClassNameOf(typeid(*goal))];
        return counts;
    };
    std::map<std::string, int> skirmish = {{"ServerBase", 1}, {"ServerBaseTarget", 1}, {"ServerControlTower", 6}};
    EXPECT_EQ(goals(), skirmish);
    Do("<SetIncludeCreepCampsInStrategicTargets IncludeCreepCamps='true'/>");
    skirmish["ServerCreepCamp"] = 4;
    EXPECT_EQ(goals(), skirmish);
    ServerContext::Current().SetPlayMode(Common::GamePlayMode::Domination);
    EXPECT_EQ(goals(), (std::map<std::string, int>{{"ServerBase", 1}, {"ServerControlPoint", 3}}));
}

TEST_F(UtilityBot, ActionsRefuseTheWrongAgentOrContext) {
    EXPECT_THAT([&] { Do("<UpdateControlTowerPreferredTargets/>"); },
                ThrowsMessage<std::exception>(HasSubstr("on non Control Tower")));
    EXPECT_THAT([&] { Do("<UpdateMarchingCreepPreferredTargets/>"); },
                ThrowsMessage<std::exception>(HasSubstr("on non Marching Creep")));
    Engine::AIContext foreign;
    EXPECT_THAT([&] { Graph("<TacticalMovement/>").Actions[0]->Execute(foreign); },
                ThrowsMessage<std::exception>(testing::StrEq("TacticalMovement requires an IBotContext to operate.")));
}

TEST_F(UtilityBot, EachMovementHeadsItsOwnWay) {
    const auto tower = Nearest<ServerControlTower>(Team::Team01).Shared<ServerControlTower>();
    const Vector3 none;
    const struct {
        const char* Action;
        std::shared_ptr<ServerDestructibleObject> Dedicated;
        Vector3 Towards;
    } cases[] = {
        {"<ApproachClosestEnemyTank/>", Far().Shared<ServerTank>(), Near().Position()},
        {"<ApproachDedicatedTarget TanksOnly='true'/>", Far().Shared<ServerTank>(), Far().Position()},
        {"<ApproachDedicatedTarget TanksOnly='true'/>", tower, none},
        {"<ApproachDedicatedTarget/>", tower, tower->Position()},
        {"<TacticalMovement/>", tower, At(6, 0)},
        {"<TacticalMovement/>", nullptr, none},
        {"<TacticalMovement atDestinationThreshold='6'/>", tower, none},
        {"<FollowPathToStrategicPosition AtWaypointThreshold='15'/>", nullptr, Near().Position()},
        {"<FollowPathToStrategicPosition AtWaypointThreshold='15.1'/>", nullptr, none},
        {"<PickUpPowerUp/>", nullptr, At(-12, -6)},
        {"<PickUpPowerUp TowardsEnemyBaseDistanceMalus='0'/>", nullptr, At(-6, 4)},
    };
    OfferPowerUps(At(-6, 4), At(-12, -6));
    Scan();
    bot.TravelPositions = {At(6, 0)};
    bot.SelectedStrategicTarget = Near().Shared();
    for (const auto& [action, dedicated, towards] : cases) {
        bot.DedicatedTarget = dedicated;
        Do(std::string("<StopMovement/>") + action);
        const auto order = Self().MovementMotor()->NextCommand();
        Vector3 heading;
        if (order)
            heading = order->TargetPoint ? *order->TargetPoint - At(0, 0) : order->TargetDirection.value_or(none);
        const Vector3 expected = towards == none ? none : towards - At(0, 0);
        EXPECT_LT(Distance(heading.Normalized(), expected.Normalized()), 0.1) << action;
    }
}

TEST_F(UtilityBot, APathThatFailsIsReportedAndNotPassedOn) {
    BotContext tower(Nearest<ServerControlTower>(Team::Team01));
    tower.SelectedStrategicTarget = Near().Shared();
    Engine::AIContext foreign;
    const auto& follow = *Graph("<FollowPathToStrategicPosition/>").Actions[0];
    for (const char* line : {"AI FAILURE in match of type Skirmish", "Agent = ", "Agent does not have a MovementMotor",
                             "SelectedStrategicTarget = ", "called without context."})
        match.ExpectError(line);
    follow.Execute(tower);
    follow.Execute(foreign);
}

TEST_F(UtilityBot, GivesUpAPathOnAMapWithoutAMesh) {
    Engine::NavigationSurface::Current()->SetEnabled(false);
    bot.SelectedStrategicTarget = bot.HomeBase;
    Do("<FollowPathToStrategicPosition/>");
    match.Run(0.5);
    EXPECT_EQ(Self().Position(), At(0, 0));
}

TEST_F(UtilityBot, ShootsAtTheBestTargetInRangeAndStops) {
    Do("<TacticalAttack><NormHullPoints/></TacticalAttack>");
    EXPECT_EQ(Self().AutoAttack()->Target(), &Near());
    Far().SetPosition(At(5, 15));
    Do("<TacticalAttack><NormHullPoints/></TacticalAttack>");
    EXPECT_EQ(Self().AutoAttack()->Target(), &Far());
    Do("<StopAutoAttack/>");
    EXPECT_FALSE(Self().AutoAttack()->AutoAttackEnabled());
}

TEST_F(UtilityBot, DrivesHomeAroundTanksThatStandInItsWay) {
    Near().SetPosition(At(3, -10));
    Far().SetPosition(At(-3, -10));
    bot.SelectedStrategicTarget = bot.HomeBase;
    EXPECT_TRUE(Repeat(
        "<FollowPathToStrategicPosition/>", [&] { return bot.DistanceTo(*bot.HomeBase) < 3; }, 25));
}

TEST_F(UtilityBot, UsesASkillOnlyWhenItsActionFindsATarget) {
    const ServerUserTriggeredSkill& skill = *bot.FindSkill("Tank024SiegeRound");
    const std::string weakest = R"(<TriggerSkillOnHostileTarget SkillId="Tank024SiegeRound" ScoreThreshold="0.8">
                                       <LowHullPoints/>
                                   </TriggerSkillOnHostileTarget>)";
    Do(weakest + R"(<TriggerSimpleSkillAction SkillId="Unknown"/>)");
    match.Run(1);
    EXPECT_TRUE(skill.Ready());

    SetHull(Near(), 0.19f);
    Do(weakest);
    match.Run(1.5);
    EXPECT_FALSE(skill.Ready());
    EXPECT_LT(Near().NormHullPoints(), 0.18f);
}

TEST_F(UtilityBot, EachSkillActionAimsItsOwnWay) {
    ServerUserTriggeredSkill& tremor = *bot.FindSkill("Tank024Tremor");
    const auto tower = Nearest<ServerControlTower>(Team::Team01).Shared<ServerControlTower>();
    const auto aim = [&](const std::string& action, const std::string& attributes = "",
                         const std::string& scorer = "") {
        tremor.SetCooldownFinishedTime(0);
        Self().SetEnergyPoints(Self().MaxEnergyPoints());
        SetHull(Friend(), 0.5f);
        SetHull(Near(), 0.25f);
        Do("<" + action + " SkillId='Tank024Tremor' " + attributes + ">" + scorer + "</" + action + ">");
        const Core::MotorCommandPtr order = Self().TargetingMotor(Common::TargetingSystem::Main)->NextCommand();
        match.Run(2);
        if (tremor.Ready()) return std::string("nothing");
        const Vector3 offset = order->FinalTargetPoint.value_or(order->TargetPoint.value_or(Vector3())) - At(0, 0);
        return std::to_string(std::lround(offset.X)) + " " + std::to_string(std::lround(offset.Z));
    };
    EXPECT_EQ(aim("TriggerSkillOnDedicatedTarget"), "0 15");
    EXPECT_EQ(aim("TriggerSkillOnHostileTarget", "ScoreThreshold='0.75'", "<LowHullPoints/>"), "nothing");
    EXPECT_EQ(aim("TriggerSkillOnHostileTarget", "ScoreThreshold='0.8' Comparison='Below'", "<LowHullPoints/>"),
              "0 15");
    EXPECT_EQ(aim("TriggerSkillOnFriendlyUnit", "ScoreThreshold='0.5'", "<MissingNormHullPoints/>"), "0 -10");
    EXPECT_EQ(aim("TriggerSkillOnFriendlyUnit", "ScoreThreshold='0.51'", "<MissingNormHullPoints/>"), "nothing");

    EXPECT_EQ(aim("TriggerSkillOnStrategicTargetPosition"), "nothing");
    bot.SelectedStrategicTarget = bot.HomeBase;
    EXPECT_EQ(aim("TriggerSkillOnStrategicTargetPosition", "TanksOnly='true'"), "0 -28");
    bot.TravelPositions = {At(-100, 0)};
    EXPECT_EQ(aim("TriggerSkillOnTravelPosition"), "-28 0");
    bot.DedicatedTarget = tower;
    EXPECT_EQ(aim("TriggerSkillOnDedicatedTarget"), "nothing");

    Self().AutoAttack()->SetTarget(&Near());
    EXPECT_EQ(aim("TriggerOffensiveAreaOfEffetSkill"), "nothing");
    Far().SetPosition(At(5, 15));
    EXPECT_EQ(aim("TriggerOffensiveAreaOfEffetSkill"), "0 15");
}

TEST_F(UtilityBot, UsesAUnitSkillOnTheBestEnemyTank) {
    BotContext healer(Friend());
    Near().SetPosition(At(-8, 10));
    Far().SetPosition(At(8, 10));
    Do(healer, R"(<ScanUnits Distance="40"/>
        <TriggerTargetUnitSkillAction SkillId="Tank009Harrier"><NormHullPoints/></TriggerTargetUnitSkillAction>)");
    match.Run(3);
    EXPECT_LT(Far().NormHullPoints(), 1);
    EXPECT_GE(Near().NormHullPoints(), 0.25f);
}

TEST_F(UtilityBot, BuysHealsAndRecalls) {
    Self().SetCredits(2000);
    Do("<PerformAutobuy/>");
    EXPECT_LT(Self().Credits(), 2000);

    BotContext healer(Friend());
    Do(healer, "<TriggerSelfHealSkill/>");
    Do("<TriggerRecallSkill/>");
    match.Run(2);
    EXPECT_GT(Friend().NormHullPoints(), 0.55f);
    EXPECT_TRUE(Holds("IsChanneling"));
    EXPECT_TRUE(Holds("IsSkillActive SkillId='Recall'"));
    EXPECT_TRUE(Holds("ContextualScorer::HasModifier ModifierId='Recalling'"));
}

}  // namespace
}  // namespace Vornholt::Game::Server
