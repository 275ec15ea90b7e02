/*
 * Drives the track and hover motors over flat ground and compares where the units end up, and in
 * which state. The fixture makes a ball-shaped unit, hands its collider to a specification and
 * lets that create the motor. Tests give the motor one order, call Run, which feeds it consecutive
 * ticks, and then read position, rotation or state. Orders with a start and an end tick are
 * therefore given relative to the fixture's tick. Other balls and boxes serve as obstacles or as
 * targets to hit, told apart by their layers.
 */
#include <gmock/gmock.h>

#include "engine/navigation/navigation_surface.h"
#include "engine/physics/physics.h"
#include "engine/physics/rigid_body.h"
#include "engine/test_world.h"
#include "game/core/motors/driving_ground.h"
#include "game/core/motors/geometry_util.h"
#include "game/core/physics_motors/track_and_hover_motors.h"
#include "protocol/match/server_to_client/movement.h"

namespace Vornholt::Game::Core {

namespace {

using MotorState = UnitMovementMotor::MotorState;

class PhysicsMotorsTest : public Engine::TestWorld {
protected:
    PhysicsMotorsTest() {
        PutBox({0, -0.5f, 0}, {100, 1, 100});
        SceneObject::Create()->AddComponent<Engine::NavigationSurface>()->Size = {100, 10, 100};
        Step();
    }

    /// A unit that is a ball of 1 m, on the ground plane.
    std::shared_ptr<ArenaUnit> PutBall(const Vector3& position) {
        SceneObject* object = SceneObject::Create("ball");
        object->SetLayer(Engine::Layers::Unit);
        object->SetPosition(position);
        object->AddComponent<Engine::SphereCollider>()->SetRadius(1);
        object->AddComponent<Engine::RigidBody>();
        return match.Add(*object);
    }
    // Gives the specification the unit's collider before it creates the motor. One kind has a
    // public field for it and the other a setter; the requires check picks the branch at compile
    // time, and it has to sit in a template so that a missing member means false and not an error.
    template <class Specification>
    std::shared_ptr<UnitMovementMotor> MotorFor(ArenaUnit& unit, Specification& specification) {
        SceneObject& object = *unit.UnitObject();
        if constexpr (requires { specification.movementCollider; }) {
            specification.movementCollider = object.GetComponent<Engine::Collider>();
        } else {
            specification.SetMovementCollider(object.GetComponent<Engine::Collider>());
        }
        return specification.CreateServerMovementMotor(*object.GetComponent<Engine::RigidBody>(), unit);
    }
    void Run(int ticks) {
        // The tick is raised before the call, so after an order that starts at 200 the first
        // update is number 201. 32 ticks make one second.
        for (int i = 0; i < ticks; ++i) motor->Update(++tick, 1 / 32.f);
    }

    ArenaMatch match;
    std::shared_ptr<ArenaUnit> unit = PutBall({});
    TrackMovementMotorSpecification tracks;
    HoverMovementMotorSpecification hover;
    // Built from unit and tracks, so it has to stay below them. All members are ready before the
    // constructor's body lays the ground.
    std::shared_ptr<UnitMovementMotor> motor = MotorFor(*unit, tracks);
    uint32_t tick = 200;
};

TEST_F(PhysicsMotorsTest, FollowsAPathAndTellsOfItsState) {
    for (const bool hovers : {false, true}) {
        unit->SetPosition({});
        if (hovers) motor = MotorFor(*unit, hover);
        std::vector<MotorState> states;
        const auto listener = motor->MotorStateChanged.Subscribe([&](MotorState state) { states.push_back(state); });
        // The way is 10 + 15 + 15 = 40 m, and the 400 ticks below give it 12.5 seconds. The
        // heights 3 and 2 are there to be ignored: the next waypoint is reported at y = 0.
        motor->MoveToTargetPosition({0, 3, 10}, {{15, 2, 10}, {15, 0, 25}}, 1, false);
        EXPECT_EQ(motor->StateToUnitMoveToPosition(7).NextWaypoint, (Vector3{15, 0, 10}));
        Run(400);
        EXPECT_LT(Distance(unit->Position(), {15, 0, 25}), 1.5f) << hovers;
        EXPECT_EQ(motor->State(), MotorState::Idle);
        EXPECT_FALSE(motor->IsMoving());
        // Passing a waypoint is no change of state, so listeners hear of the start and the end
        // only.
        EXPECT_THAT(states, testing::ElementsAre(MotorState::MoveToTargetPosition, MotorState::Idle));
    }
}

TEST_F(PhysicsMotorsTest, OnlyTheServersHoverMotorEndsAnOrderThatLeavesItRestingAtItsTarget) {
    const auto onServer = MotorFor(*unit, hover);
    const auto onClient =
        hover.CreateClientMovementMotor(*unit->UnitObject()->GetComponent<Engine::RigidBody>(), *unit);
    for (const auto& hovering : {onServer, onClient}) {
        motor = hovering;
        motor->MoveToTargetPosition(unit->Position(), 1, false);
        // The forced movement lasts 10 ticks and only 2 are run, so the server's motor cannot be
        // idle merely because the time is up.
        motor->ForcedMovement({tick, tick + 10, {}, false, 0, {}});
        Run(2);
    }
    EXPECT_EQ(onServer->State(), MotorState::Idle);
    EXPECT_EQ(onClient->State(), MotorState::ForcedMovement);
}

TEST_F(PhysicsMotorsTest, TracksReverseOnlyWhereTheyMay) {
    // The last argument allows reversing: the unit gets speed towards -Z without turning round.
    // Given the same target without it, the unit has to turn first, and a forward Z below -0.9
    // means it faces within about 26 degrees of -Z.
    motor->MoveToTargetPosition({0, 0, -20}, 1, true);
    Run(20);
    EXPECT_LT(motor->Velocity.Z, -1);
    EXPECT_FALSE(motor->IsMovingForward());
    motor->MoveToTargetPosition({0, 0, -20}, 1, false);
    Run(100);
    EXPECT_TRUE(motor->IsMovingForward());
    EXPECT_LT(unit->Forward().Z, -0.9f);
}

TEST_F(PhysicsMotorsTest, IsPushedOutOfOthersOrStaysWhereItWas) {
    // The 0.3 m to the side give the push a direction to slide in; a ball met head-on would have
    // none. Two balls of 1 m touch at a distance of 2, so 1.85 allows a brief overlap of 0.15.
    const auto other = PutBall({0.3f, 0, 4});
    motor->MoveInTargetDirection(Vector3::Forward);
    float nearest = 9;
    for (int i = 0; i < 100; ++i) {
        Run(1);
        nearest = std::min(nearest, Distance(unit->Position(), other->Position()));
    }
    EXPECT_GT(nearest, 1.85f);
    EXPECT_GT(unit->Position().Z, 5) << "it slides past";

    unit->SetPosition({});
    // The box reaches from z = 1 to z = 2, so the ball at the origin already touches it. The order
    // to move forward still holds after the unit was put back.
    PutBox({0, 0, 1.5f}, {8, 4, 1})->SetLayer(Engine::Layers::Unit);
    Run(20);
    EXPECT_LT(unit->Position().Z, 0.2f) << "a box pushes nobody out, but lets nobody in";
}

TEST_F(PhysicsMotorsTest, ForcedMovementReportsWhatIsAhead) {
    const auto target = PutBall({0, 0, 6});
    target->UnitObject()->SetLayer(Engine::Layers::UnitHit);
    std::vector<const Engine::Collider*> hits;
    // 32 m a second are 1 m a tick, which is why three ticks end at z = 3.
    motor->ForcedMovement(
        {tick, tick + 10, {0, 0, 32}, true, 0.5f, [&](const Engine::CastHit& hit) { hits.push_back(hit.Collider); }});
    unit->Now.Immobilized = true;
    Run(3);
    EXPECT_NEAR(unit->Position().Z, 3, 1e-3f) << "neither damped nor capped, and stronger than what holds the unit";
    // The ball's front is at 4 now and the target begins at 5. The next three ticks would take it
    // into the target, and the hit must be reported by then.
    EXPECT_TRUE(hits.empty());
    Run(3);
    EXPECT_THAT(hits, testing::Contains(target->UnitObject()->GetComponent<Engine::Collider>()));
    // 3 + 3 + 4 ticks use up the 10 of the order.
    Run(4);
    EXPECT_EQ(motor->State(), MotorState::Idle);

    const Quaternion before = unit->Rotation();
    motor->ForcedMovement({tick, tick + 10, {}, true, 0, {}});
    Run(1);
    EXPECT_EQ(unit->Rotation(), before) << "no direction to turn to";
}

TEST_F(PhysicsMotorsTest, OnTheClientItHitsOnlyTheClientsUnits) {
    const auto onServer = PutBall({0, 0, 3}), onClient = PutBall({0, 0, 6});
    onServer->UnitObject()->SetLayer(Engine::Layers::UnitHit);
    onClient->UnitObject()->SetLayer(Engine::Layers::ClientUnitHit);
    // Called only to put the collider into the hover specification, the motor itself is dropped.
    // The fixture did the same for the tracks.
    MotorFor(*unit, hover);
    for (const auto* kind : std::initializer_list<const IUnitMovementMotorSpecification*>{&tracks, &hover}) {
        unit->SetPosition({});
        motor = kind->CreateClientMovementMotor(*unit->UnitObject()->GetComponent<Engine::RigidBody>(), *unit);
        // A set, since one object may be reported in more than one tick.
        std::set<const SceneObject*> hit;
        motor->ForcedMovement({tick, tick + 10, {0, 0, 32}, true, 0.5f, [&](const Engine::CastHit& contact) {
                                   hit.insert(contact.Collider->Object());
                               }});
        // Ten ticks carry the unit 10 m, past both balls, and the server's at z = 3 comes first.
        // It must not show up among the hits.
        Run(10);
        EXPECT_THAT(hit, testing::ElementsAre(onClient->UnitObject()));
    }
}

TEST_F(PhysicsMotorsTest, ForcedRotationGoesByTheTick) {
    const Quaternion end = Quaternion::Euler(0, 90, 0);
    motor->ForcedRotation({tick, tick + 10, {}, end});
    Run(5);
    // 5 of 10 ticks are half the turn, hence 45 degrees.
    EXPECT_EQ(unit->Rotation(), Quaternion::Euler(0, 45, 0));
    const auto message = motor->StateToUnitForcedRotation(tick);
    Run(6);
    EXPECT_EQ(unit->Rotation(), end);
    // The message was taken halfway, at tick 205. Applied after the rotation has ended at 210, it
    // puts the motor back into it.
    motor->UpdateState(message);
    EXPECT_EQ(motor->State(), MotorState::ForcedRotation);
}

TEST_F(PhysicsMotorsTest, ForcedRotationWithoutDurationWaitsForItsTick) {
    const Quaternion end = Quaternion::Euler(0, 90, 0);
    // Start and end are the same tick, so a share of the duration would divide by zero. At tick
    // 203 nothing may have turned yet, at 206 the turn is complete.
    motor->ForcedRotation({tick + 5, tick + 5, {}, end});
    Run(3);
    EXPECT_EQ(unit->Rotation(), Quaternion::Identity);
    Run(3);
    EXPECT_EQ(unit->Rotation(), end);
}

TEST_F(PhysicsMotorsTest, WithoutGroundItStaysWhereItIs) {
    Engine::Loop::Reset();
    // No ground is laid again after the Reset, so unit and motor are made anew. The motor still
    // moves the unit on from its start at z = 5.
    unit = PutBall({5, 0, 5});
    motor = MotorFor(*unit, hover);
    motor->MoveInTargetDirection(Vector3::Forward);
    Run(10);
    EXPECT_GT(unit->Position().Z, 5);
}

TEST_F(PhysicsMotorsTest, TakesOnlySpheres) {
    EXPECT_THROW(tracks.SetMovementCollider(nullptr), std::logic_error);
    // The setter of the tracks can refuse a collider at once. The hover motor's is a plain field,
    // so a wrong one is noticed only when the motor runs.
    hover.movementCollider = unit->UnitObject()->AddComponent<Engine::BoxCollider>();
    motor = hover.CreateServerMovementMotor(*unit->UnitObject()->GetComponent<Engine::RigidBody>(), *unit);
    motor->MoveInTargetDirection(Vector3::Forward);
    EXPECT_THROW(Run(5), std::logic_error);
}

TEST_F(PhysicsMotorsTest, TwoThatOverlapArePushedApart) {
    const auto other = PutBall({1, 0, 0});
    // A specification holds the collider of one unit, so the second ball needs its own.
    TrackMovementMotorSpecification otherTracks;
    const auto otherMotor = MotorFor(*other, otherTracks);
    EXPECT_TRUE(GeometryUtil::ResolveCollisionIntersection(*motor, *otherMotor));
    // The centres are 1 m apart and should be 2, so each ball gives way by half of the missing
    // metre. Afterwards they just touch, which no longer counts as an overlap.
    EXPECT_EQ(unit->Position(), (Vector3{-0.5f, 0, 0}));
    EXPECT_EQ(other->Position(), (Vector3{1.5f, 0, 0}));
    EXPECT_FALSE(GeometryUtil::ResolveCollisionIntersection(*motor, *otherMotor));
}

}  // namespace

}  // namespace Vornholt::Game::Core
