/*
 * Runs small graphs of skill tasks in a two-tank match and checks what they do to the world. A
 * test hands the tasks' markup to Run, lets the match go on, and reads the outcome from the
 * graph's outputs, from the tanks or from the messages the players received. Where Count is
 * appended, Number() rises once the tasks before it are over, which tells a task that still waits
 * from one that has ended. Step counts ticks and the match's own Run counts seconds, at 32 ticks a
 * second.
 */
#include "engine/navigation/navigation.h"
#include "game/server/skills/server_linked_effect.h"
#include "game/server/skills/server_projectile.h"
#include "game/server/skills/skill_world.h"
#include "protocol/match/server_to_client/appearance.h"
#include "protocol/match/server_to_client/effects.h"
#include "protocol/match/server_to_client/skills.h"
#include "protocol/match/server_to_client/units.h"

// The tasks that act on the world, where the authored skills do not try them.
namespace Vornholt::Game::Server {
namespace {

using Common::Team;

class WorldTasks : public SkillWorld {
protected:
    WorldTasks() { Begin(); }

    // Gives null for none and also for several, so a result that is not null proves there is
    // exactly one.
    template <class T>
    std::shared_ptr<T> Only() const {
        const auto all = match_.Service().All<T>();
        return all.size() == 1 ? all[0] : nullptr;
    }
    // Looks for drivable ground up to 5 metres around, but accepts it only within 0.2 metres. The
    // distance is measured flat, so a difference in height does not count.
    bool StandsOnDrivableGround(const ServerMapObject& object) const {
        const auto nearest = Engine::Navigation::Sample(object.Position(), 5, -1);
        return nearest && Distance(nearest->Flat(), object.Position().Flat()) < 0.2f;
    }
};

// ---- Projectiles and explosions ----

TEST_F(WorldTasks, AProjectileLosesATargetThatDisjointsAndEndsWithOneThatDies) {
    const std::string shot =
        R"(<SkillStartProjectileTaskSpecification style="homing" ProjectileFactory="GameData/MapObjects/Ember"
                                    Interrupted="Out#flag"/>)" +
        Count;
    Place(Bert(), {24, 0, 0});
    Run(shot);
    match_.Step(3);
    EXPECT_EQ(bert_->Last<ToClient::ProjectileSetTarget>().TargetUnit, Bert().InstanceId());
    // Losing its target turns the shot from the unit to the point where that unit stands. It
    // therefore still has an end to reach, and the graph goes on to Count.
    Afflict(Bert(), "ProjectileDisjointing");
    match_.Step(2);
    EXPECT_EQ(bert_->Last<ToClient::ProjectileSetTarget>().TargetPoint, Bert().Position());
    match_.Run(1);
    EXPECT_EQ(Number(), 1);

    Run(shot);
    // The target's death ends the second shot within one step. That is an ordinary end and no
    // interruption: Count runs and the flag stays false.
    Hurt(Bert(), Anna(), 1e6);
    match_.Step();
    EXPECT_EQ(Number(), 2);
    EXPECT_FALSE(Out<bool>("flag"));
    EXPECT_FALSE(Only<ServerProjectile>());
}

TEST_F(WorldTasks, AnEndlessCurvedShotStaysFiniteUntilItIsInterrupted) {
    auto& skill =
        Run(R"(<SkillStartProjectileTaskSpecification style="straight" ProjectileFactory="GameData/MapObjects/Ember"
        MaxDirectionDistanceOuter="inf" InterruptEvent="Graphs/Cast#interrupt" Interrupted="Out#flag"/>)");
    // The infinite distance must not leak into the computed position. A NaN would fail the check
    // below, as no comparison with it holds.
    match_.Run(1);
    EXPECT_NEAR(Only<ServerProjectile>()->Position().X, Start.X + 26, 1);
    // No step follows, so the interrupt itself has to set the output and remove the projectile.
    skill.Interrupt();
    EXPECT_TRUE(Out<bool>("flag"));
    EXPECT_FALSE(Only<ServerProjectile>());
}

TEST_F(WorldTasks, ALobRisesAlsoWhenItFliesDueSouth) {
    // Source and target differ only in Z, 230 against 200, so the shot flies straight against the
    // forward axis. A turn between opposite directions has no single axis, and the arc could tip
    // over instead of rising.
    Run(R"(<SkillStartProjectileTaskSpecification ProjectileFactory="GameData/MapObjects/TremorShell" SourcePosition="235 0 230"
        TargetPosition="235 0 200"/>)");
    match_.Run(0.5);
    EXPECT_NEAR(Only<ServerProjectile>()->Position().Y, 7, 0.2);
}

TEST_F(WorldTasks, AnExplosionSparesItsHoleAndWhatIsOutsideItsSector) {
    // The explosion lives 0.7 seconds and may hit a tank again after 0.5, so one that reaches Bert
    // from the start hits him twice. He is reached somewhere between a radius of 7 and 9, which
    // puts him outside the second explosion and in the hole of the third.
    const struct {
        const char* Shape;
        float HitsOfBert;
    } cases[] = {
        {"InitialExplosionRadius='9'", 2},
        {"InitialExplosionRadius='7'", 0},
        {"InitialExplosionRadius='12' InitialInnerExplosionRadius='9'", 0},
        {"InitialExplosionRadius='12' ExplosionAngle='89'", 0},  // it faces north
        {"InitialExplosionRadius='12' ExplosionAngle='91'", 2},
        {"InitialExplosionRadius='1' ExplosionSpeed='20' MaxExplosionRadiusScale='7'", 0},
        {"InitialExplosionRadius='1' ExplosionSpeed='20'", 1},
    };
    for (const auto& explosion : cases) {
        const float before = Number();
        Run(R"(<SkillStartExplosionTaskSpecification SourcePosition="Graphs/Cast#position" CollisionCooldownSec="0.5">
                 <Explosion><ExplosionSpecification LifeTimeSec="0.7" )" +
            std::string(explosion.Shape) + R"(/></Explosion>
                 <CollisionEvent>
                   <SkillCollisionEventSpecification style="hit">
                     <Task><SkillConditionalNextTaskSpecification style="enemy" TrueTask="Out#count"/></Task>
                   </SkillCollisionEventSpecification>
                 </CollisionEvent>
               </SkillStartExplosionTaskSpecification>)");
        match_.Run(1);
        EXPECT_EQ(Number() - before, explosion.HitsOfBert) << explosion.Shape;
    }
}

TEST_F(WorldTasks, OnlyABufferedTriggerSeesItsVisitorsOffAtItsEnd) {
    // Bert enters, leaves and enters again, which makes three events in both modes. The interrupt
    // then takes the trigger away while he is inside: Buffered reports this as one more exit,
    // Direct does not.
    for (const auto& [mode, events] : {std::pair{"Direct", 3}, {"Buffered", 4}}) {
        const float before = Number();
        auto& skill =
            Run(R"(<SkillAddCollisionTriggerTaskSpecification Position="247 0 224" OnEnterEvent="Out#hitCounter"
            OnExitEvent="Out#hitCounter" CollisionTriggerObjectTemplate="Volumes/Furnace" InterruptEvent="Graphs/Cast#interrupt"
            Mode=")" +
                std::string(mode) + "\"/>");
        for (const float x : {10.f, 25.f, 10.f}) {
            Place(Bert(), {x, 0, 0});
            match_.Step(4);
        }
        skill.Interrupt();
        match_.Step(4);
        EXPECT_EQ(Number() - before, events) << mode;
    }
}

// ---- Channels ----

TEST_F(WorldTasks, ABrokenChannelTellsHowFarItGotButNeverAll) {
    // Two seconds are 64 ticks, so a break after 16 gives 16/64 = 0.25. After 63 the plain share
    // would be 0.98, but a broken channel tells 0.9 at most, which leaves 1 to a completed one.
    for (const auto& [ticks, share] : {std::pair{16, 0.25f}, {63, 0.9f}, {64, 1.f}}) {
        auto& skill = Run(
            R"(<SkillVariableChannelingTaskSpecification ChannelingObject="Graphs/Cast#caster" ChannelingDurationSec="2"
            InterruptEvent="Graphs/Cast#interrupt" CompletionResult="Out#number" CompletionStatus="Out#flag"/>)");
        // Counted by the match's own clock, since a single tick decides between 0.9 and 1.
        const uint32_t end = Now() + ticks;
        while (Now() < end) match_.Step();
        if (ticks < 64) skill.Interrupt();
        match_.Step(2);
        EXPECT_EQ(Number(), share);
        EXPECT_EQ(Out<bool>("flag"), share == 1);
        // An end tick of 0 tells the client that the channel is over, be it broken or completed.
        EXPECT_EQ(anna_->Last<ToClient::StartTankChanneling>().EndTick, 0u);
    }
}

TEST_F(WorldTasks, ALinkIsShownAgainAfterAReconnectAndBreaksWithDistance) {
    Run(R"(<SkillLinkedChannelingTaskSpecification style="link" LinkedEffectFactory="GameData/MapObjects/SiphonLink"
        MaxDistance="15" ChannelingDuration="inf"/>)" +
        Count);
    match_.Run(1);
    // Cleared first, so that the link found below must have been sent after the new login.
    bert_->Clear();
    bert_->Login();
    match_.Step(2);
    EXPECT_EQ(bert_->Last<ToClient::LinkedEffectSetupLink>().TargetObjectId, Bert().InstanceId());
    Afflict(Anna(), "Cloaked");
    match_.Step();
    EXPECT_TRUE(Only<ServerLinkedEffect>()->Cloaked());

    // Half a metre beyond MaxDistance. The break also ends the task, so Count runs.
    Place(Bert(), {15.5f, 0, 0});
    match_.Step();
    EXPECT_EQ(Number(), 1);
    EXPECT_FALSE(Only<ServerLinkedEffect>());
}

TEST_F(WorldTasks, ALinkIsToldToTheEnemyOnlyWhenHeComesNear) {
    // The link leads back to the caster, so Bert's distance cannot break it and decides only what
    // he is told.
    Place(Bert(), {15, 0, 164});
    match_.Step();
    Run(R"(<SkillLinkedChannelingTaskSpecification style="link" LinkedEffectFactory="GameData/MapObjects/RepairLink"
        TargetMapObject="Graphs/Cast#caster" MaxDistance="15" ChannelingDuration="inf"/>)");
    match_.Run(0.5);
    const int32_t link = Only<ServerLinkedEffect>()->InstanceId();
    EXPECT_EQ(anna_->Received<ToClient::LinkedEffectSetupLink>(link).size(), 1u);
    EXPECT_THAT(bert_->Received<ToClient::CreateUnit>(link), testing::IsEmpty());
    EXPECT_THAT(bert_->Received<ToClient::LinkedEffectSetupLink>(link), testing::IsEmpty());

    Place(Bert(), {10, 0, 0});
    match_.Step(2);
    EXPECT_EQ(bert_->Received<ToClient::LinkedEffectSetupLink>(link).size(), 1u);
}

TEST_F(WorldTasks, ALockedTurretMakesTheAttackWait) {
    auto& skill = Run(R"(<SkillLockTargetTaskSpecification MapObject="Graphs/Cast#caster" TargetingSystem="Main"
        TargetDirection="0 0 1" lockTargetSystem="true" Locked="Out#counter" InterruptEvent="Graphs/Cast#interrupt"/>)");
    // The order stands, but the turret is held in another direction and no shot falls. Number()
    // counts the Locked event here, not the end of the task.
    Attack(Bert());
    match_.Run(2);
    EXPECT_GT(Number(), 0);
    EXPECT_EQ(Anna().SummedDamageDealt, 0);
    // The attack is not ordered again: releasing the turret must be enough for the waiting one to
    // go on.
    skill.Interrupt();
    match_.Run(1);
    EXPECT_GT(Anna().SummedDamageDealt, 0);
}

// ---- Forces and teleports ----

TEST_F(WorldTasks, APushEndsAnOrderThatLeadsElsewhereUnlessItWasRefused) {
    // Tells whether an order to drive east outlives a push. Three metres at 12 a second take 0.25
    // seconds, so after 0.5 the push is over and what still moves him is the order.
    const auto keepsDriving = [&](const std::string& direction) {
        Place(Bert(), {10, 0, 0});
        Bert().MovementMotor()->SetTargetDirection(East);
        match_.Step(2);
        Run(R"(<SkillForcedMovementTaskSpecification unitSpec="Graphs/Cast#target" triggerObject="Graphs/Cast#caster"
            distance="3" travelSpeed="12" targetDirection=")" +
            direction + "\"/>");
        match_.Run(0.5);
        return Bert().MovementMotor()->IsMoving();
    };
    // These directions lie about 11 and 31 degrees off east. The first is close enough to leave
    // the order alone, the second ends it.
    EXPECT_TRUE(keepsDriving("1 0 0.2"));
    EXPECT_FALSE(keepsDriving("1 0 0.6"));
    // The refused push points south, across the order, so that any effect of it would show in Z.
    Afflict(Bert(), "PreventCrowdControl");
    EXPECT_TRUE(keepsDriving("0 0 -1"));
    EXPECT_NEAR(Bert().Position().Z, Start.Z, 0.1);
}

TEST_F(WorldTasks, APushDoesNotOutliveTheTank) {
    // Nine metres at 3 a second would take three seconds, but Bert dies right at the start. What
    // is left of the push must not move the tank he gets next.
    Run(R"(<SkillForcedMovementTaskSpecification unitSpec="Graphs/Cast#target" targetDirection="1 0 0" distance="9"
        travelSpeedMeterPerSec="3"/>)");
    Hurt(Bert(), Anna(), 1e6);
    EXPECT_LT(DriftOfBertBoughtBack(), 0.2f);
}

TEST_F(WorldTasks, ADashWithoutSpeedEndsAtOnceAndOneDueSouthKeepsTheTankUpright) {
    // Without a speed the task must end within a step instead of waiting for an arrival. The dash
    // also points straight against the forward axis, where a turn could roll the tank over; the up
    // vector shows that it did not.
    Run(R"(<SkillForcedMovementTaskSpecification unitSpec="Graphs/Cast#caster" targetDirection="0 0 -1" distance="9"
        lookAtTarget="true"/>)" +
        Count);
    match_.Step();
    EXPECT_EQ(Number(), 1);
    EXPECT_GT((Anna().Rotation() * Vector3::Up).Y, 0.99f);
}

TEST_F(WorldTasks, NoMoveThroughTheTerrainEndsInsideIt) {
    // If there were drivable ground here, the moves below would prove nothing, so the test stops
    // at once.
    ASSERT_FALSE(Engine::Navigation::Sample(Needle, 1, -1));
    for (
        const char* task :
        {R"(<SkillForcedMovementTaskSpecification unitSpec="Graphs/Cast#caster" targetPosition="250 0.05 242" travelSpeed="40" ignoreTerrain="true"/>)",
         R"(<SkillTeleportUnitTaskSpecification sourceMapObject="Graphs/Cast#caster" targetPosition="250 0.05 242" ignoreObstacles="true"/>)",
         R"(<SkillTeleportUnitTaskSpecification sourceMapObject="Graphs/Cast#caster" targetPosition="250 0.05 260"/>)",
         R"(<SkillExtendedTeleportTaskSpecification SourceMapObject="Graphs/Cast#caster" TargetPosition="250 0.05 242"/>)"}) {
        Place(Anna(), East * 15);
        Run(task);
        match_.Run(1);
        EXPECT_TRUE(StandsOnDrivableGround(Anna())) << task;
        // Good ground alone is not enough: the move must also end near the place it was aimed at.
        EXPECT_LT(Distance(Anna().Position(), Needle), 8) << task;
    }
}

TEST_F(WorldTasks, ATeleportStopsShortOfAnotherTank) {
    Run(R"(<SkillTeleportUnitTaskSpecification sourceMapObject="Graphs/Cast#caster" targetPosition="255 2 224"/>)");
    // The lower bound shows that the tank did leave, the upper one that it stopped in front of the
    // other.
    EXPECT_GT(Anna().Position().X, Start.X + 5);
    EXPECT_LT(Anna().Position().X, Start.X + 7.5f);
}

TEST_F(WorldTasks, AForcedTurnTakesItsTimeAndEndsExactly) {
    Run(R"(<SkillForcedRotationTaskSpecification serverMapObject="Graphs/Cast#target" direction="0 0 1" rotationSpeed="160"
        executionModifier="GameData/Modifiers/Braced"/>)");
    // A quarter turn at 160 degrees a second takes 0.5625 seconds, which is 18 ticks. The modifier
    // must still be there after 17 and gone after 21.
    match_.Step(17);
    EXPECT_TRUE(Bert().HasModifier("Braced"));
    match_.Step(4);
    EXPECT_FALSE(Bert().HasModifier("Braced"));
    // Compared exactly, so the last step has to set the direction asked for and not merely come
    // close.
    EXPECT_EQ(Bert().Forward(), Vector3::Forward);
}

// ---- Impacts and looks ----

TEST_F(WorldTasks, ImpactsThatMakeNoSenseDoNothing) {
    // A warning on the map serves here as the source of an impact, as the target of one and as the
    // target of a shot. Each task must give way without effect, so that the chain still reaches
    // Count.
    Run(R"(<SkillAddMapEffectTaskSpecification style="warning" MapEffect="GameData/MapObjects/Warning5"/>
           <SkillApplyPermanentImpactTaskSpecification SourceMapObject="Graphs/Cast#warning" TargetMapObject="Graphs/Cast#target"
               OperationValue="100"/>
           <SkillApplyPermanentImpactTaskSpecification SourceMapObject="Graphs/Cast#caster" TargetMapObject="Graphs/Cast#warning"
               ModificationType="Discharge" OperationValue="100"/>
           <SkillStartProjectileTaskSpecification style="straight" ProjectileFactory="GameData/MapObjects/Shell"
               TargetMapObject="Graphs/Cast#warning"/>)" +
        Count);
    match_.Run(1);
    EXPECT_EQ(Number(), 1);
    EXPECT_EQ(Bert().HullPoints(), Bert().MaxHullPoints());
}

TEST_F(WorldTasks, EffectsAreAwaitedOnlyWhileTheyCanEnd) {
    // Only the flash holds up the chain. The count is 0 after half a second and 1 after a whole
    // one, before the sound's delay of 2 is over, so that delay is not awaited.
    Run(R"(<SkillPlayAnimationTaskSpecification MapObject="Graphs/Cast#caster" Trigger="Wave"/>
           <SkillChangeUnitMaterialTaskSpecification MapObject="Graphs/Cast#caster" CustomColorH="0.5"/>
           <SkillPlaySoundEffectTaskSpecification MapObject="Graphs/Cast#caster" Delay="2">
             <Effect><SoundEffectSpecification id="Horn"/></Effect>
           </SkillPlaySoundEffectTaskSpecification>
           <SkillAddUnitEffectTaskSpecification style="flash" WaitForEffectDestruction="true"/>)" +
        Count);
    match_.Run(0.5);
    EXPECT_EQ(bert_->Last<ToClient::PlayUnitAnimation>().Trigger, "Wave");
    EXPECT_EQ(bert_->Last<ToClient::ChangeUnitMaterial>().CustomColorH, 0.5f);
    EXPECT_FALSE(bert_->Last<ToClient::ChangeUnitMaterial>().Color);
    EXPECT_EQ(bert_->Last<ToClient::PlaySoundEffect>().SoundEffectId, "Horn");
    EXPECT_EQ(bert_->Last<ToClient::AddUnitEffect>().EffectId, "Flash");
    EXPECT_EQ(Number(), 0);
    match_.Run(0.5);
    EXPECT_EQ(Number(), 1);

    Hurt(Bert(), Anna(), 1e6);
    // A dead tank will not send the animation event. The count must rise at once, without a step,
    // or the graph would wait for good.
    Run(R"(<SkillPlayAnimationTaskSpecification MapObject="Graphs/Cast#target" Trigger="Wave" WaitForAnimationEvent="true"/>)" +
        Count);
    EXPECT_EQ(Number(), 2);
}

TEST_F(WorldTasks, ANewModelKeepsTheAttackGoingAndItsAnimationEventsAreHeard) {
    Attack(Bert());
    Author("Walker", R"(
        <template>
          <object template="Models/Tank002">
            <ModelLink Id="Walker"/>
            <AnimationCallbackHandler/>
            <Animator>
              <Set>
                <AnimationSet>
                  <AnimationState Name="Idle"/>
                  <AnimationState Name="Stomping" On="Stomp" Length="2"><AnimationEvent Time="1" Text="FOOTDOWN"/></AnimationState>
                </AnimationSet>
              </Set>
            </Animator>
          </object>
        </template>)");
    // The event lies one second into the animation, between the checks at 0.8 and 2.0 seconds. It
    // is authored as FOOTDOWN and awaited as FootDown, so case does not matter.
    Run(R"(<SkillChangeUnitModelTaskSpecification MapObject="Graphs/Cast#caster" Model="Walker"/>
           <SkillPlayAnimationTaskSpecification MapObject="Graphs/Cast#caster" Trigger="Stomp" WaitForAnimationEvent="true"
               AnimationEvent="FootDown"/>)" +
        Count);
    match_.Run(0.8);
    EXPECT_EQ(Number(), 0);
    // Taken after the change of model, so that further damage can only come from the tank with its
    // new one.
    const float dealt = Anna().SummedDamageDealt;
    match_.Run(1.2);
    EXPECT_EQ(Number(), 1);
    EXPECT_EQ(bert_->Last<ToClient::ChangeUnitModel>().ModelId, "Walker");
    EXPECT_GT(Anna().SummedDamageDealt, dealt);
}

}  // namespace
}  // namespace Vornholt::Game::Server
