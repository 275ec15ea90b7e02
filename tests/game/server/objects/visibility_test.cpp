/*
 * Places units, buildings and hideouts around a yard and checks what each team's spotting finds
 * and what its client is told. Visibility is worked out once per step, so a test moves things
 * first and steps the match before it asks. The early tests read the flags through Look, from the
 * view of a lone observer of the AI team. Those on buildings, creation and jumps compare the
 * messages of Anna and Bert, who stand on opposite sides. One test measures the whole pass against
 * a plain comparison of all pairs.
 */
#include "engine/core/layers.h"
#include "engine/physics/collider.h"
#include "game/core/scene/scene_map_object_spawner.h"
#include "game/server/objectives/server_hideout.h"
#include "game/server/objects/battle_fixture.h"
#include "game/server/objects/spotting.h"
#include "game/server/skills/placement.h"
#include "protocol/match/server_to_client/appearance.h"
#include "protocol/match/server_to_client/motors.h"
#include "protocol/match/server_to_client/movement.h"
#include "protocol/match/server_to_client/units.h"
#include "support/match/bot_match.h"

namespace Vornholt::Game::Server {

using Flag = Core::BoolAttributedModifierEntry;

class VisibilityTest : public BattleTest {
protected:
    // Network means that the team's clients are kept informed of an object which the team does not
    // see. Seen is tested first in Look, so it wins when both flags are set.
    enum class Sight { None, Network, Seen };

    /// What the AI's team, which has nothing else on this map, knows of the object.
    Sight Look(const ServerMapObject& object) {
        match.Step();
        if (object.IsVisible(Team::TeamAI)) return Sight::Seen;
        return object.IsNetworkVisible(Team::TeamAI) ? Sight::Network : Sight::None;
    }

    std::shared_ptr<ServerUnit> SpawnObserver(const Vector3& position) {
        auto& record = NewDummy();
        record.SightRadius = 30;
        // Lets the observer share a hideout with the tank, which the hideout test needs when it
        // moves him to Yard(4).
        record.CanHideInHideout = true;
        return Spawn(record, Team::TeamAI, position);
    }
};

TEST_F(VisibilityTest, NeedsAFreeLineWithinTheSightRadiusWhileNearnessAloneKeepsTheClientsInformed) {
    match.Play();
    SceneObject* wall = SceneObject::Create("Wall");
    wall->SetLayer(Engine::Layers::EnvironmentOpaque);
    wall->SetPosition(Yard(-5));
    wall->AddComponent<Engine::BoxCollider>()->SetSize({1, 10, 10});
    const auto observer = SpawnObserver(Yard(0)), target = Spawn(NewDummy(), Team::Team01);

    // The wall stands at -5. At 30 the target is exactly on the sight radius, which still counts,
    // and 30.5 is too far for both kinds. Behind the wall there is no free line, so only nearness
    // helps: -24 is within its range and -25 is not.
    const std::pair<float, Sight> cases[] = {
        {30, Sight::Seen}, {30.5f, Sight::None}, {-24, Sight::Network}, {-25, Sight::None}};
    for (const auto& [x, sight] : cases) {
        target->SetPosition(Yard(x));
        EXPECT_EQ(Look(*target), sight) << x;
    }
    target->SetPosition(Yard(10));
    observer->Destroy();
    EXPECT_EQ(Look(*target), Sight::None);
}

TEST_F(VisibilityTest, ACloakHoldsUntilItIsDetected) {
    match.Play();
    const auto observer = SpawnObserver(Yard(0)), target = Spawn(NewDummy(), Team::Team01, Yard(10));
    target->AddModifier(NewModifier({}, {Flag::Cloaked, Flag::Uncovered}), *target);
    // The cloak also defeats Uncovered, so only the distance of 10 keeps the clients informed.
    // Once the observer is gone even that ends, until Detected lifts the cloak and Uncovered takes
    // effect.
    EXPECT_EQ(Look(*target), Sight::Network);
    observer->AddModifier(NewModifier({}, {Flag::Detector}), *observer);
    EXPECT_EQ(Look(*target), Sight::Seen);
    observer->Destroy();
    EXPECT_EQ(Look(*target), Sight::None);
    target->AddModifier(NewModifier({}, {Flag::Detected}), *target);
    EXPECT_EQ(Look(*target), Sight::Seen) << "uncovered, so nobody needs to be near";
}

TEST_F(VisibilityTest, AHideoutHidesFromThoseOutsideUntilTheTankIsUnhidden) {
    match.Play();
    const auto hideout = As<ServerHideout>(match.Spawn("MiddleHideoutTeam01", Team::TeamNeutral, Yard(0)));
    const std::string& hidden = hideout->HideOutModifier()->Id;
    const auto observer = SpawnObserver(Yard(15));
    ServerTank& tank = anna.Tank();
    tank.SetPosition(Yard(0));
    EXPECT_EQ(Look(tank), Sight::Network);
    EXPECT_TRUE(tank.HasModifier(hidden));
    EXPECT_TRUE(observer->IsVisible(Team::Team01)) << "one sees out of it";

    // Close enough to be in the same hideout, where its cover does not work against him.
    observer->SetPosition(Yard(4));
    EXPECT_EQ(Look(tank), Sight::Seen);
    observer->SetPosition(Yard(15));
    const auto& givenAway = NewModifier({}, {Flag::Unhidden});
    tank.AddModifier(givenAway, tank);
    EXPECT_EQ(Look(tank), Sight::Seen);
    EXPECT_FALSE(tank.HasModifier(hidden));

    tank.RemoveModifier(givenAway.Id);
    // Outside again, but with the hideout between the two. The distance is 15 + 9 = 24, just
    // inside the range in which clients stay informed.
    tank.SetPosition(Yard(-9));
    EXPECT_EQ(Look(tank), Sight::Network) << "behind it";
    EXPECT_FALSE(tank.HasModifier(hidden));
}

TEST_F(VisibilityTest, ATeamLearnsOfADestroyedBuildingWhenItLooks) {
    Keep<Core::DestructibleBuildingSpecification>();
    match.Play();
    const auto building = First<ServerDestructibleBuilding>(Team::TeamNeutral);
    const Vector3 beside = building->Position() + Vector3{-12, 0, 0};
    anna.Tank().SetPosition(beside);
    // The spotting must have put the building in Anna's sight before it falls, or her team would
    // not learn of it at once either.
    match.Step();
    Kill(anna.Tank(), *building);
    anna.Tank().SetPosition(Yard(0));
    match.Run(1);
    EXPECT_EQ(anna.Received<ToClient::DestroyUnit>(building->InstanceId()).size(), 1u);
    EXPECT_EQ(bert.Received<ToClient::DestroyUnit>(building->InstanceId()).size(), 0u);
    EXPECT_TRUE(match.Service().TestPositionInHideout(building->Position()));

    bert.Tank().SetPosition(beside);
    match.Step(2);
    EXPECT_EQ(bert.Received<ToClient::DestroyUnit>(building->InstanceId()).size(), 1u);
    // The building leaves the match only after both teams have learned of its end.
    EXPECT_FALSE(match.Service().FindMapObject(building->InstanceId()));
}

TEST_F(VisibilityTest, RuinsStandInTheSceneAsLongAsTheirHideout) {
    Keep<Core::DestructibleBuildingSpecification>();
    match.Play();
    const auto building = First<ServerDestructibleBuilding>(Team::TeamNeutral);
    const SceneObject& ruins = *dynamic_cast<const Core::DestructibleBuildingSpecification&>(building->Specification())
                                    .spawnedHideout->Object();
    EXPECT_FALSE(ruins.IsActive());
    Kill(anna.Tank(), *building);
    EXPECT_TRUE(ruins.IsActive());

    const auto hideout = First<ServerHideout>(Team::TeamNeutral);
    hideout->SetVisible();
    // Comes after SetVisible, so that Team02 alone lacks sight of the hideout when it is
    // destroyed. A step in between would let the spotting judge these flags anew.
    hideout->SetHiddenByTeam(Team::Team02);
    hideout->Destroy();
    EXPECT_TRUE(ruins.IsActive()) << "Bert has not seen it go";
    bert.Tank().SetPosition(hideout->Position() + Vector3{-12, 0, 0});
    match.Step(2);
    EXPECT_FALSE(ruins.IsActive());
}

TEST_F(VisibilityTest, ThePassFindsWhatAskingEveryPairFinds) {
    // Has to be cleared before Play loads the map.
    match.OnMapLoaded = nullptr;  // with all that stands on the map
    match.Play();
    AddCreepsUpTo(match, 200);
    const auto& cloak = NewModifier({}, {Flag::Cloaked});
    const auto& detector = NewModifier({}, {Flag::Detector});
    for (const auto& unit : match.Service().Units()) {
        // Ids that divide by 5 get the detector, those with a remainder of 1 the cloak, and the
        // other three fifths nothing.
        if (unit->InstanceId() % 5 < 2) unit->AddModifier(unit->InstanceId() % 5 ? cloak : detector, *unit);
    }
    match.Step();
    // Things move within a step after its spotting. Another pass brings the flags up to the
    // present places, which the loops below measure.
    UpdateSpotting(match.Service());

    const auto lives = [](const ServerMapObject& object) {
        return !object.Is<ServerDestructibleObject>() || object.As<ServerDestructibleObject>()->IsAlive();
    };
    std::map<Sight, int> found;
    for (const auto& object : match.Service().MapObjects()) {
        for (const Team team : {Team::Team01, Team::Team02, Team::TeamAI}) {
            if (team == object->Team() || !lives(*object)) continue;
            const bool cloaked = object->Cloaked() && !object->Detected();
            const bool hidden = object->IsInHideout() && !object->IsUnhidden(team);
            // An uncovered object is seen without any spotter, but not while an undetected cloak
            // or a hideout covers it.
            bool seen = object->IsUncovered(team) && !cloaked && !hidden, near = false;
            for (const auto& spotter : match.Service().MapObjects()) {
                if (spotter->Team() != team || !lives(*spotter) || !spotter->SpottingEnabled()) continue;
                near |= Distance(spotter->Position(), object->Position()) <
                        match.Configuration.NetworkVisibilityCollisionRange;
                // A spotter has to get past both covers before the line of sight counts: the
                // hideout by being in the same one, the cloak by being a detector.
                seen |= (!hidden || spotter->ActiveHideout() == object->ActiveHideout()) &&
                        (!cloaked || spotter->Detector()) && spotter->TestSpotting(*object);
            }
            EXPECT_EQ(object->IsVisible(team), seen) << object->Name();
            EXPECT_EQ(object->IsNetworkVisible(team), seen || near) << object->Name();
            ++found[seen ? Sight::Seen : near ? Sight::Network : Sight::None];
        }
    }
    // All three grades must occur, or the comparison would have left one untested.
    EXPECT_EQ(found.size(), 3u);
}

TEST_F(VisibilityTest, NothingThatAClientGetsTellsWhereAnEnemyOutOfSightIs) {
    match.Play();
    ServerTank& enemy = bert.Tank();
    enemy.SetPosition(Yard(0));
    match.Step(2);
    EXPECT_TRUE(anna.Last<ToClient::MapObjectState>(enemy.InstanceId()).Visible);

    const Vector3 secret{250, 0.05f, 388};
    enemy.SetPosition(secret);
    match.Step();
    anna.Clear();
    // Belongs to Bert's team despite its name and appears where Anna has never looked, so not even
    // its creation may reach her.
    const auto mine = Spawn(NewDummy(), Team::Team02, secret);
    bert.Command(DriveTo(secret + Vector3{10, 0, 0}));
    match.Run(2);
    // A new login makes the server send the state of the match again, which must not give away
    // more than the running messages did.
    anna.Login();
    match.Run(1);

    // Anna is given the place where her team last saw the tank, not the one it has driven to
    // since.
    EXPECT_LT(Distance(anna.Last<ToClient::CreateUnit>(enemy.InstanceId()).Position, Yard(0)), 1);
    EXPECT_THAT(anna.Received<ToClient::CreateUnit>(mine->InstanceId()), testing::IsEmpty());
    EXPECT_THAT(anna.Received<ToClient::UnitTargetingMotorTarget>(enemy.InstanceId()), testing::IsEmpty());
    EXPECT_THAT(anna.Received<ToClient::UnitTargetingMotorSynchronization>(enemy.InstanceId()), testing::IsEmpty());

    anna.Tank().SetPosition(secret - Vector3{10, 0, 0});
    match.Step(2);
    EXPECT_EQ(anna.Last<ToClient::CreateUnit>(mine->InstanceId()).Position, secret);
    const auto& place = anna.Last<ToClient::TankMovementMotorSynchronization>(enemy.InstanceId());
    EXPECT_LT(Distance(place.Position, enemy.Position()), 1);
}

TEST_F(VisibilityTest, EnemiesHearOfAJumpOnlyWhenItEndsInTheirSight) {
    match.Play();
    ServerTank& enemy = bert.Tank();
    enemy.SetPosition(Yard(0));
    match.Step(2);
    for (const Vector3& place : {Yard(5), Vector3{250, 0.05f, 388}}) {
        enemy.SetPosition(place);
        AnnouncePlacement(enemy);
        match.Step(2);
        EXPECT_EQ(bert.Last<ToClient::ChangeMapObjectPositionRotation>(enemy.InstanceId()).Position, place);
        // Holds in both rounds: the first jump ends at Yard(5) in Anna's sight, and the second
        // ends out of it, so her last message stays the old one.
        EXPECT_EQ(anna.Last<ToClient::ChangeMapObjectPositionRotation>(enemy.InstanceId()).Position, Yard(5));
    }
}

}  // namespace Vornholt::Game::Server
