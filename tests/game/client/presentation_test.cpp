/*
 * Checks components by their visible result: a small template is written as text, instantiated in
 * the scene, given some time or a change, and then its transform, parts or component values are
 * read. Most of these tests begin with PlayInPeace and work on a running match, while the one for
 * health bar segments calls its component directly. The speeds and delays in the templates are
 * matched to the waits in the tests, so neither can change alone.
 */
#include <gmock/gmock.h>

#include "client/context/client_configuration.h"
#include "client/context/client_context.h"
#include "engine/animation/animator.h"
#include "engine/audio/audio_source.h"
#include "engine/render/particle_system.h"
#include "engine/render/renderer.h"
#include "engine/render/texture.h"
#include "engine/ui/image.h"
#include "game/client/health_bar_rendered_segments.h"
#include "protocol/match/server_to_client/skills.h"
#include "support/player/client_fixture.h"

namespace Vornholt::Game::Client {
namespace {

using testing::ElementsAre;
using PresentationTest = ClientFixture;

template <class T>
T& Get(const SceneObject& object) {
    // Inactive children count too, so a component is still found when its object is switched off.
    return Engine::Require(object.GetComponentInChildren<T>(Engine::Include::Inactive));
}

// Reads the part's own flag, so a switched-off parent does not make it hidden. A part that is gone
// altogether is a case for LostPart, not for HidesPart.
bool ShowsPart(const SceneObject& object) { return Engine::Require(object.FindChild("Part")).ActiveSelf(); }
bool HidesPart(const SceneObject& object) { return !ShowsPart(object); }
bool LostPart(const SceneObject& object) { return !object.FindChild("Part"); }

TEST_F(PresentationTest, ComponentsThatModelsMayCarryDoTheirWork) {
    using Engine::LineRenderer;
    // Rows that append one of these start with the part in the state their check rejects, so a
    // component that does nothing fails its row.
    const std::string part = R"(<object name="Part"/>)", hiddenPart = R"(<object name="Part" active="false"/>)";
    // Each hangs on the player's tank for a second. That has a modifier, and is turned to the east at the start.
    const struct {
        std::string Content;
        // Judged one second after the tank's turn, which gives the limits: ModelRotator adds 90
        // degrees to the tank's 90, so it faces backwards with Z near -1, and a line with alpha 1
        // and a fade speed of -0.5 is left with 0.5.
        std::function<bool(const SceneObject&)> HasWorked;
    } rows[] = {
        {"<IgnoreParentRotation/>", [](auto& it) { return it.Forward().Z > 0.99f; }},
        {R"(<ModelRotator speed="90"/>)", [](auto& it) { return it.Forward().Z < -0.99f; }},
        {"<RotateRandom/>", [](auto& it) { return Angle(it.LocalRotation(), {}) > 0.1f; }},
        {R"(<LineRenderer/><Line myLine="#It" fadeEnabled="true" fadeSpeed="-0.5" startColor="1 1 1 1"/>)",
         [](auto& it) { return std::abs(Get<LineRenderer>(it).StartColor.A - 0.5f) < 0.05f; }},
        {R"(<LineRenderer/><RailgunPath origin="#It" destination="#End"/><object name="End" position="0 60 0"/>)",
         [](auto& it) { return std::abs(Get<LineRenderer>(it).Points.at(1).Y - 32) < 1.5f; }},
        {R"(<TrailRenderer/><TrailRendererRandomLength trailLengthMin="7" trailLengthMax="8"/>)",
         [](auto& it) { return Get<Engine::TrailRenderer>(it).Time >= 7; }},
        {R"(<ParticleSystem/><SetEffectTeamColor alpha="1"/>)",
         [](auto& it) {
             return Get<Engine::ParticleSystem>(it).StartColor ==
                    ClientContext::Current().ClientConfigurationFixed->MyTeamColorMapObjects;
         }},
        {R"(<ProximityEnabler EnableDistance="5" TargetWorldObject="#Part"/>)" + hiddenPart, ShowsPart},
        {R"(<ComponentFrustumCuller frustumCheckCollider="#Far" worldObjects="#Part"/>
            <object name="Far" position="0 0 200"><SphereCollider IsTrigger="true"/></object>)" +
             part,
         HidesPart},
        {R"(<ComponentRemover><ComponentRemoveEntry QualityLevels="7 8" ObjectsToRemove="#Part"/></ComponentRemover>)" +
             part,
         LostPart},
        {R"(<object name="Part"><DisableOnQualityLevel ClientFastest="true" ClientFantastic="true"/></object>)",
         LostPart},
        {R"(<object name="Part"><DisableOnQualityLevel Server="true"/></object>)", ShowsPart},
        {R"(<DisableOutsideBase onlyAvailableInBaseOverlay="#Part"/>)" + hiddenPart, ShowsPart},
        {R"(<ModifierDependentEffect><DependentPart Modifier="GameData/Modifiers/DugIn" Effect="#Part"/>
            </ModifierDependentEffect>)" +
             hiddenPart,
         ShowsPart},
        {R"(<ModifierStackEffect targetModifier="GameData/Modifiers/DugIn">
            <EffectValue minStacks="2" deactivationEffects="#Part"/><EffectValue minStacks="1" activationEffects="#Part"/>
            </ModifierStackEffect>)" +
             part,
         HidesPart},
        {R"(<HitColliderManager hitCollidersTurret="#Part"/><object name="turret"/>
            <object name="Part"><MeshCollider/></object>)",
         [](auto& it) { return it.FindChild("turret")->FindChild("Part") != nullptr; }},
        {R"(<SimpleAnimation PlayOnWake="false"><Clip><Clip Length="5"/></Clip></SimpleAnimation>
            <ActivateAnimationOnFirstOrSecondMatch/>)",
         [](auto& it) { return Get<Engine::SimpleAnimation>(it).IsPlaying(); }},
        {R"(<DisableAllOtherListeners/>)",
         [](auto&) { return !Get<Engine::AudioListener>(*SceneObject::Find("CameraTarget")).Enabled(); }},
    };
    PlayInPeace();
    // Two stacks satisfy both entries of the ModifierStackEffect row. The entry for two has to win
    // over the one for one, so the part ends up hidden.
    Tell<FromServer::UnitModifierUpdate>([](auto& m) { m.ModifierId = "DugIn", m.CurrentStacks = 2; });
    for (const auto& [content, hasWorked] : rows) {
        // Undoes the turn of the previous row, so that each object is created under an unrotated
        // tank.
        Tank().SetRotation({});
        SceneObject* object = Engine::Instantiate(
            Authored<SceneObject>(R"(<template><object name="It">)" + content + "</object></template>"),
            Tank().UnitObject());
        // The turn must follow the creation: only then does IgnoreParentRotation have a change to
        // resist. It takes the tank's forward from Z to X, so a child that merely follows has a Z
        // near 0.
        Tank().SetRotation(Quaternion::AngleAxis(90, Vector3::Up));
        player.Wait(1);
        EXPECT_TRUE(hasWorked(*object)) << content;
        Engine::Destroy(object);
    }
}

TEST_F(PresentationTest, ASquadronTakesOffOneByOneFiresAndLands) {
    PlayInPeace();
    SceneObject& squadron = *Engine::Instantiate(Authored<SceneObject>(R"(<template><object name="Squadron">
        <SquadronMovementEffect unitObjectTemplate="#Craft" unitAmount="3" delay="0.5" duration="3" turnSpeedFactor="2"
            defaultStartPoints="0 3 2" defaultWayPoints="6 5 0; -6 5 0" defaultEndPoints="0 1 0"/>
        <object name="Templates" active="false">
          <object name="Craft"><AttackEffect effectObjectTemplate="#Shot" projectileSpawnPoint="#Craft"/></object>
          <object name="Shot"/>
        </object></object></template>)"),
                                                 Tank().UnitObject());
    // The inactive Templates object is a child of the squadron as well and is not counted.
    const auto crafts = [&] { return squadron.Children().size() - 1; };
    // With a delay of 0.5 the crafts are due at 0, 0.5 and 1 second, so two are out at 0.7.
    player.Wait(0.7f);
    EXPECT_EQ(crafts(), 2u);
    player.Wait(2.5f);
    // By 3.2 seconds the third has joined and the first has not landed yet. This has to be an
    // ASSERT, as the next line indexes the children.
    ASSERT_EQ(crafts(), 3u);
    const SceneObject& first = *squadron.Children()[1];
    // Start points have a height of 3 and way points one of 5, so a greater height than 3 shows a
    // craft that has climbed.
    EXPECT_GT(first.Position().Y, 3);
    // The Craft template has no children, and its shots spawn at the craft itself, so a child here
    // is a shot.
    EXPECT_FALSE(first.Children().empty()) << "no shot";
    // Landed crafts have to disappear, until only Templates is left.
    player.WaitUntil([&] { return crafts() == 0; }, 10, "the landing");
}

TEST_F(PresentationTest, ATriggerShowsItsObjectsWhileAUnitIsInside) {
    PlayInPeace();
    SceneObject& trigger = *Engine::Instantiate(Authored<SceneObject>(R"(<template>
        <object name="Trigger" layer="CaptureArea" position="220 0 225">
        <SphereCollider Radius="2" IsTrigger="true"/><SpawnParticleOnCollision TestObjects="#Part"/>
        <object name="Part" active="false"/></object></template>)"));
    // Inside comes first because the part starts inactive: the first pass proves that it is shown,
    // the second that it is hidden again.
    for (const bool isInside : {true, false}) {
        Put(HostTank(), isInside ? trigger.Position() : square);
        EXPECT_EQ(ShowsPart(trigger), isInside);
    }
}

TEST_F(PresentationTest, AReusedEffectGetsOneOfThreePitches) {
    PlayInPeace();
    SceneObject& effect = *Engine::Instantiate(Authored<SceneObject>(R"(<template><object name="Effect">
        <AudioSource/><SFXRandomPitch pitch_variance="0.25"/></object></template>)"));
    std::set<float> pitches;
    // Enough uses to meet every pitch: if the three are equally likely, the chance that one is
    // missing after 60 draws is below one in ten billion.
    for (int use = 0; use < 60; ++use) {
        player.Wait(0.05f);
        pitches.insert(Get<Engine::AudioSource>(effect).Pitch);
        // Switching the object off and on stands for the reuse of an effect. The pitch is read
        // before that, so the first pass sees the one from the creation.
        effect.SetActive(false);
        effect.SetActive(true);
    }
    // The set is sorted and drops repeats, so this also proves that no fourth value occurred.
    // Steps of 0.25 are exact in a float, which allows comparing without a tolerance.
    EXPECT_THAT(pitches, ElementsAre(0.75f, 1, 1.25f));
}

TEST_F(PresentationTest, SegmentsOfAHealthBarAreMarkedUpToItsValue) {
    SceneObject* bar = Engine::Instantiate(Authored<SceneObject>(R"(<template><object name="Bar">
        <Rectangle/><RawImage/><HealthBarRenderedSegments SegmentsRawImage="#Bar"/></object></template>)"));
    auto& segments = *bar->GetComponent<HealthBarRenderedSegments>();
    const auto marks = [&] {
        std::vector<int> found;
        // The index runs over all pixels, transparent ones included, so it equals the column only
        // within the first row.
        for (int x = 0; const Engine::Pixel& pixel : segments.SegmentsRawImage->Texture()->Pixels()) {
            if (pixel.A) found.push_back(x);
            ++x;
        }
        return found;
    };
    segments.CalculateRenderedSegments(1000, 100, true, 5);
    // The marks fit a width of 128: 1000 / 100 gives ten segments of 12.8 pixels, rounded down to
    // 12, 25, 38 and so on, with the last at 127 instead of 128. The fifth, at 64, is three pixels
    // wide.
    EXPECT_THAT(marks(), ElementsAre(12, 25, 38, 51, 63, 64, 65, 76, 89, 102, 115, 127));
    segments.UpdateRenderedSegments(550, 100, false, 5);
    // 1001 exceeds the 1000 that the bar was calculated for and must change nothing. The marks
    // remain those of 550, which has five full hundreds and so ends at 64, now one pixel wide.
    segments.UpdateRenderedSegments(1001, 100, false, 5);
    EXPECT_THAT(marks(), ElementsAre(12, 25, 38, 51, 64));
}

}  // namespace
}  // namespace Vornholt::Game::Client
