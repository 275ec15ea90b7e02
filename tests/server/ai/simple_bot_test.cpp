#include "server/ai/simple/simple_bot.h"

#include "engine/assets/memory_store.h"
#include "engine/assets/resources.h"
#include "engine/core/text.h"
#include "game/server/objectives/server_base.h"
#include "game/server/objectives/server_control_point.h"
#include "game/server/skills/server_event_triggered_skill.h"
#include "server/ai/bot_fixture.h"
#include "server/ai/simple/neural_network_bot.h"

namespace Vornholt::Game::Server {
namespace {

class SimpleBotTest : public BotTest {
protected:
    /// In charge of the bot's tank from now on.
    std::shared_ptr<ServerEventTriggeredSkill> Autopilot() {
        const auto skill = std::make_shared<ServerEventTriggeredSkill>(
            *Engine::Resources::Load<Core::EventTriggeredSkillSpecification>("GameData/Skills/Autopilot"),
            Self().Shared());
        skill->OnAttach(Self());
        return skill;
    }
    void SendEnemiesHome() {
        const Vector3 home = Nearest<ServerBase>(Team::Team02).Position();
        Near().SetPosition(home);
        Far().SetPosition(home + Vector3(5, 0, 0));
        match.Run(1);
    }

    SimpleBot bot{*Engine::Resources::Load<SimpleBotSpecification>("AI/SimpleBot"), Self(), 0.2f};
};

TEST_F(SimpleBotTest, TakesOneMovementOneAttackAndEachSkillOnce) {
    BotActors actors = bot.Solve();
    EXPECT_EQ(actors.Movement.value().TargetUnit.get(), &Near());
    EXPECT_EQ(actors.AutoAttack.value().Target.get(), &Near());
    ASSERT_FALSE(actors.Skills.empty());
    for (const SkillActor& use : actors.Skills)
        EXPECT_EQ(std::ranges::count(actors.Skills, use.SkillManager, &SkillActor::SkillManager), 1);

    SetHull(Self(), 0.2f);
    actors = bot.Solve();
    EXPECT_EQ(actors.Movement.value().TargetUnit.get(), &Nearest<ServerBase>(Team::Team01));
    EXPECT_EQ(actors.AutoAttack.value().Target.get(), &Near());
}

TEST_F(SimpleBotTest, AnswersAboutItselfAndRefusesAboutNothing) {
    using enum SimpleBotInput;
    EXPECT_THROW(bot.GetInput(IsEnemy), std::exception);
    EXPECT_EQ(bot.GetInput(IsTank), 0);

    bot.Solve();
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
        {DistanceToBase, Engine::Distance(At(0, 0), Nearest<ServerBase>(Team::Team01).Position())},
    };
    for (const auto& [input, answer] : cases)
        EXPECT_NEAR(bot.GetInput(input), answer, 0.01) << Engine::Format("{0}", input);
}

TEST_F(SimpleBotTest, FollowsItsCommander) {
    SendEnemiesHome();
    ServerMapObject* nearest = &Nearest<ServerControlPoint>(Team::TeamNeutral);
    EXPECT_EQ(bot.Solve().Movement.value().TargetUnit.get(), nearest);
    for (const auto& point : match.Service().All<ServerControlPoint>()) {
        bot.SetCommanderOrder(point.get(), 2);
        EXPECT_EQ(bot.Solve().Movement.value().TargetUnit, point);
    }
    bot.SetCommanderOrder(nullptr, 0);
    EXPECT_EQ(bot.Solve().Movement.value().TargetUnit.get(), nearest);
}

TEST_F(SimpleBotTest, FightsCapturesAndRecallsUntilItsSkillIsDetached) {
    const auto autopilot = Autopilot();
    ASSERT_TRUE(match.RunUntil([&] { return Self().Kills() == 2; }, 40));

    const ServerControlPoint& point = Nearest<ServerControlPoint>(Team::TeamNeutral);
    ASSERT_TRUE(match.RunUntil([&] { return point.Team() == Team::Team01; }, 40));

    SetHull(Self(), 0.2f);
    const Vector3 home = Nearest<ServerBase>(Team::Team01).Position();
    ASSERT_TRUE(match.RunUntil([&] { return Self().HasModifier("Recalling"); }, 10));
    ASSERT_TRUE(match.RunUntil([&] { return Distance(Self().Position(), home) < 30; }, 7));

    autopilot->OnDetach(Self());
    match.Run(20);
    EXPECT_LT(Distance(Self().Position(), home), 30);
}

TEST(NeuralNetworkBot, ChoosesTheLargestOutputAndCannotDecide) {
    NeuralNetworkActors actors;
    actors.Set(TankAIMovementAction::CapturePointB, 0.5);
    actors.Set(TankAIAutoAttackAction::AttackEnemyTank4, 0.9);
    EXPECT_EQ(actors.AIMovementAction(), TankAIMovementAction::CapturePointB);
    EXPECT_EQ(actors.AIAutoAttackAction(), TankAIAutoAttackAction::AttackEnemyTank4);
    EXPECT_THROW(NeuralNetworkBot().Solve(), std::exception);
}

TEST(NeuralNetworkBot, ItsSensorsAreRecordedAndItsTaskFails) {
    const auto skillWith = [](const std::string& task) {
        return R"(<EventTriggeredSkillSpecification><AttachTask><SkillAttachStartTaskSpecification>
                    <OutputMapObject><ServerMapObjectVariableSpecification id="tank"/></OutputMapObject>
                    <NextTask><)" +
               task + R"( MapObject="#tank"/></NextTask>
                  </SkillAttachStartTaskSpecification></AttachTask></EventTriggeredSkillSpecification>)";
    };
    const auto store = std::make_shared<Engine::MemoryStore>(std::map<std::string, std::string>{
        {"Record.xml", skillWith("SkillMapObjectRecordTrainingDataTaskSpecification")},
        {"Drive.xml", skillWith("SkillMapObjectNeuralNetworkBotTaskSpecification")}});
    MatchHarness match;
    match.AddPlayer(Team::Team01);
    match.Play();
    ServerTank& tank = match.Tank(0);
    const NeuralNetworkSensors sensors(tank);
    EXPECT_EQ(sensors.Inputs().size(), 69 + 3 * sensors.ResearchStations.size());

    const auto attach = [&](const char* id) {
        const auto skill = std::make_shared<ServerEventTriggeredSkill>(
            *store->Load<Core::EventTriggeredSkillSpecification>(id), tank.Shared());
        skill->OnAttach(tank);
        match.Run(2);
    };
    attach("Record");
    match.ExpectError("not implemented");
    attach("Drive");
}

}  // namespace
}  // namespace Vornholt::Game::Server
