#include "game/core/scene/callback_handlers.h"
#include "game/core/scene/i_map.h"
#include "game/core/skill/skill_specification.h"
#include "game/server/objectives/server_control_point.h"
#include "game/server/objectives/server_observer_spot.h"
#include "game/server/objectives/server_research.h"
#include "game/server/objects/battle_fixture.h"
#include "protocol/match/client_to_server/match_service_messages.h"
#include "protocol/match/server_to_client/announcements.h"
#include "protocol/match/server_to_client/objectives.h"
#include "protocol/match/server_to_client/research.h"

namespace Vornholt::Game::Server {

class CaptureTest : public BattleTest {
protected:
    CaptureTest() {
        match.Configuration.ResearchAutoBuyList.clear();
        Keep<Core::CaptureableObjectSpecification, Core::ResearchSpotSpecification>();
        match.Play();
        point = First<ServerControlPoint>(Team::TeamNeutral);
        point->OverrideCapturePointsPerSecondPerTank = 0.25f;
        point->OverrideSentryBuildDurationSec = 1000;
    }

    void Enter(const ScriptedClient& player, const ServerMapObject& place) {
        const float side = &player == &anna ? -4 : &player == &bert ? 4 : 0;
        player.Tank().SetPosition(place.Position() + Vector3{side, 0, side == 0 ? 4.f : 0.f});
    }
    static void Leave(const ScriptedClient& player) { player.Tank().SetPosition(Yard(float(player.TankId() % 8) * 5)); }

    ScriptedClient& carl = match.AddPlayer(Team::Team01);
    std::shared_ptr<ServerControlPoint> point;
};

TEST_F(CaptureTest, GoesFasterWithMoreTanksAndFreezesWhenContestedOrEmpty) {
    Enter(anna, *point);
    match.Run(1);
    EXPECT_NEAR(point->CaptureLevel(), 0.25, 0.02);
    Enter(bert, *point);
    match.Run(1);
    Leave(anna);
    Leave(bert);
    match.Run(1);
    EXPECT_NEAR(point->CaptureLevel(), 0.25, 0.02);

    Enter(anna, *point);
    Enter(carl, *point);
    match.Run(1.4);
    EXPECT_EQ(point->Team(), Team::TeamNeutral);
    match.Run(0.25);
    EXPECT_EQ(point->Team(), Team::Team01);
    EXPECT_THAT(bert.Last<ToClient::CapturableObjectTeamChanged>().Players,
                testing::ElementsAre(anna.Player().ClientId, carl.Player().ClientId));
    EXPECT_EQ(bert.Last<ToClient::CaptureableObjectState>(point->InstanceId()).CapturingTeam, Team::TeamNeutral);
}

TEST_F(CaptureTest, ARivalFirstWearsDownWhatWasGainedOnANeutralPoint) {
    Enter(anna, *point);
    match.Run(2);
    Leave(anna);
    Enter(bert, *point);
    match.Run(1);
    EXPECT_EQ(point->CapturingTeam(), Team::Team01);
    match.Run(2);
    EXPECT_EQ(point->CapturingTeam(), Team::Team02);
    EXPECT_NEAR(point->CaptureLevel(), 0.25, 0.03);
}

TEST_F(CaptureTest, TheOwnersHearOfAnAttackAndOfItsRepulse) {
    point->ChangeTeam(Team::Team01);
    Enter(bert, *point);
    match.Run(1);
    EXPECT_EQ(carl.Received<ToClient::ControlPointAttacked>().size(), 1u);
    Leave(bert);
    Enter(anna, *point);
    match.Run(1.2);
    EXPECT_EQ(point->CapturingTeam(), Team::TeamNeutral);
    EXPECT_THAT(carl.Last<ToClient::ControlPointDefended>().Players, testing::ElementsAre(anna.Player().ClientId));
    EXPECT_THAT(bert.Received<ToClient::ControlPointAttacked>(), testing::IsEmpty());
}

TEST_F(CaptureTest, APointDrainsTheEnemysPoolToZeroAndSaysSoOnce) {
    point->OverrideDominationLossPerSec = point->DominationPoolPerTeam() / 2;
    point->ChangeTeam(Team::Team01);
    match.Run(1);
    EXPECT_NEAR(point->GetDominationPointPool(Team::Team02), point->DominationPoolPerTeam() / 2, 0.01);
    match.Run(2);
    const auto& state = bert.Last<ToClient::ControlPointState>(point->InstanceId());
    EXPECT_EQ(state.Team2DominationPointPool, 0);
    EXPECT_EQ(state.Team1DominationPointPool, point->DominationPoolPerTeam());
    EXPECT_EQ(bert.Received<ToClient::ControlPointCompleted>().size(), 1u);
}

TEST_F(CaptureTest, AStationPaysItsOwners) {
    const auto station = First<ServerResearchStation>(Team::TeamNeutral);
    Enter(anna, *station);
    ASSERT_TRUE(match.RunUntil([&] { return station->Team() == Team::Team01; }, 15));
    match.Run(6);
    EXPECT_GT(match.Service().GetResearchPoints(Team::Team01), match.Service().GetResearchPoints(Team::Team02));
}

TEST_F(CaptureTest, ResearchIsSoldOnlyToTheOwnersOnTheSpotWhoCanPay) {
    IServerMapService& service = match.Service();
    const auto spot = First<ServerResearchSpot>(Team::TeamNeutral);
    ASSERT_EQ(spot->CapturableObject(), point);
    const auto buy = [&](ScriptedClient& player) {
        FromClient::PurchaseResearch request;
        request.ResearchSpotInstanceId = spot->InstanceId();
        request.ResearchSkillId = "SentryCount";
        match.Step(2);
        player.Command(request);
        match.Step(3);
        return service.GetSentryCount(player.Tank().Team());
    };
    point->ChangeTeam(Team::Team01);
    Enter(anna, *point);
    Enter(bert, *point);
    EXPECT_EQ(buy(anna), 1);
    EXPECT_EQ(anna.Last<ToClient::ShowSystemMessage>().Message, ToClient::SystemMessage::NotEnoughResearchPoints);

    const auto& research =
        dynamic_cast<const Core::ResearchSkillSpecification&>(*service.Map().GetSkillSpecification("SentryCount"));
    for (const Team team : Common::Teams::PlayerTeams)
        service.AddResearchPoints(team, research.Price(), ResearchPointsChangeContext::BaseRate);
    EXPECT_EQ(buy(bert), 1) << "not his point";
    EXPECT_EQ(buy(carl), 1) << "not there";
    carl.Tank().SetEnableRespawn(false);  // the wreck stays on the spot
    Enter(carl, *point);
    match.Step(2);
    FromClient::PurchaseResearch lastWish;
    lastWish.ResearchSpotInstanceId = spot->InstanceId();
    lastWish.ResearchSkillId = research.Id;
    ASSERT_TRUE(spot->IsInRadius(carl.Tank()));
    Kill(bert.Tank(), carl.Tank());
    carl.Command(lastWish);
    match.Step(2);
    EXPECT_GE(service.GetResearchPoints(Team::Team01), research.Price()) << "dead";
    EXPECT_EQ(buy(anna), 2);
    EXPECT_LT(service.GetResearchPoints(Team::Team01), 1);
    EXPECT_EQ(carl.Last<ToClient::ResearchExecuted>().Level, 2);
}

TEST_F(CaptureTest, OnlyADeveloperSetsThePoolOfAPoint) {
    FromClient::SetControlPointState request;
    request.InstanceId = point->InstanceId();
    request.Team = Team::Team01;
    request.DominationPoolPercentage = 25;
    anna.Send(request);
    match.Step(2);
    EXPECT_EQ(point->GetDominationPointPool(Team::Team02), point->DominationPoolPerTeam());
    point->SetControlPointState(request.Team, request.DominationPoolPercentage);
    EXPECT_EQ(point->GetDominationPointPool(Team::Team02), point->DominationPoolPerTeam() * 0.75f);
}

TEST_F(CaptureTest, AnObserverSpotShowsItsAreasAndMarksEnemiesInItsTriggers) {
    const auto spot = First<ServerObserverSpot>(Team::TeamNeutral);
    const auto& record = dynamic_cast<const Core::ObserverSpotSpecification&>(spot->Specification());
    ServerTank& enemy = bert.Tank();
    enemy.SetPosition({364, 0.05f, 242});
    match.Step(2);
    EXPECT_FALSE(enemy.IsVisible(Team::Team01));
    spot->ChangeTeam(Team::Team01);
    match.Step();
    EXPECT_TRUE(enemy.IsVisible(Team::Team01));

    const Vector3 lair{104, 0.05f, 242};
    enemy.SetPosition(lair);
    match.Step(2);
    EXPECT_TRUE(enemy.HasModifier(record.TriggerModifier->Id));
    spot->ChangeTeam(Team::Team02);
    EXPECT_FALSE(enemy.HasModifier(record.TriggerModifier->Id));
    spot->ChangeTeam(Team::Team01);
    EXPECT_TRUE(enemy.HasModifier(record.TriggerModifier->Id));
    Leave(bert);
    match.Step(2);
    EXPECT_FALSE(enemy.HasModifier(record.TriggerModifier->Id));
}

TEST_F(CaptureTest, AnEnemyInTwoTriggersOfAnObserverSpotIsMarkedUntilHeHasLeftBoth) {
    const auto original = First<ServerObserverSpot>(Team::TeamNeutral);
    auto& record = NewRecord<Core::ObserverSpotSpecification>();
    record = dynamic_cast<const Core::ObserverSpotSpecification&>(original->Specification());
    // The map's trigger is 40 m wide: the second covers its eastern half, and as much beyond.
    SceneObject& first = *record.Triggers.at(0)->Object();
    SceneObject& second = *Engine::Instantiate(first);
    second.SetPosition(first.Position() + Vector3{20, 0, 0});
    record.Triggers.push_back(second.GetComponent<Core::CollisionCallbackHandler>());
    Spawn<ServerObserverSpot>(record, Team::Team01, Yard(40));

    for (const auto& [east, stacks] : {std::pair(-10.f, 1), {10.f, 1}, {30.f, 1}, {50.f, 0}}) {
        bert.Tank().SetPosition(first.Position() + Vector3{east, 0.05f, 0});
        match.Step(2);
        EXPECT_EQ(bert.Tank().GetModifierStacks(record.TriggerModifier->Id), stacks) << east;
    }
}

}  // namespace Vornholt::Game::Server
