#include <algorithm>
#include <cmath>
#include <set>

#include "client/context/client_configuration.h"
#include "client/context/client_context.h"
#include "engine/audio/audio_source.h"
#include "engine/core/time.h"
#include "engine/device/sound.h"
#include "engine/input/input.h"
#include "engine/render/renderer.h"
#include "game/client/objects/unit_marks.h"
#include "game/core/visuals/wreck.h"
#include "game/server/objectives/server_control_point.h"
#include "game/server/skills/auto_attack_skill_manager.h"
#include "support/player/match_fixture.h"

namespace Vornholt::Game::Client {
namespace {

using Engine::MeshRenderer;

class LookAndSound : public MatchFixture {
protected:
    static constexpr Vector3 nearby{244, 0.05f, 222};  // in plain view of the square

    static void Attack(Server::ServerTank& attacker, Server::ServerTank& target) {
        attacker.AutoAttack()->SetTarget(&target);
        attacker.AutoAttack()->SetAutoAttackEnabled(true);
    }
    static SceneObject& Part(const ClientTank& tank, std::string_view name) {
        return Engine::Require(tank.ModelObject()->FindDescendant(name));
    }
};

class Guns : public LookAndSound, public testing::WithParamInterface<std::string> {};

TEST_P(Guns, RecoilWhenTheyFire) {
    Play(1, GetParam());
    MakePeace();
    Put(HostEnemy(), nearby);
    const SceneObject& gun = Part(Tank(), "gun");
    const float rest = gun.LocalPosition().Z;
    Attack(HostTank(), HostEnemy());
    player.WaitUntil([&] { return gun.LocalPosition().Z < rest - 0.3f; }, 4, "the recoil");
}

INSTANTIATE_TEST_SUITE_P(, Guns, testing::Values("Tank024", "Tank001"));  // with powder and without

TEST_F(LookAndSound, TracksRunAndTheEngineSoundsOnlyWhileATankDrives) {
    PlayInPeace();
    const auto& belt = *Part(Tank(), "belt").GetComponent<MeshRenderer>();
    const auto& engine = *Part(Tank(), "engine").GetComponent<Engine::AudioSource>();
    const Vector2 rest = belt.SharedMaterial()->Offsets[Engine::Material::MainTex];
    EXPECT_FALSE(engine.IsPlaying());
    player.PressKey("A", 1.5f);
    EXPECT_NE(belt.SharedMaterial()->Offsets[Engine::Material::MainTex], rest);
    EXPECT_TRUE(engine.IsPlaying());

    // The end of the match stops the clock while he drives.
    Engine::Input::SetKey("A", true);
    player.Wait(1);
    Host().FinishMatch(Common::MatchEndReason::AbortMatch);
    player.Wait(1);
    EXPECT_FALSE(engine.IsPlaying());
}

TEST_F(LookAndSound, SidesDifferInTheShapeOfTheirRings) {
    PlayInPeace(2);
    std::set<const Engine::Texture*> shapes;
    float x = 0;
    for (const auto& tank : Host().Tanks()) {
        Put(*tank, square + Vector3{x += 6, 0, -6});
        const auto& marks = Engine::Require(OnClient(*tank).ModelObject()->GetComponentInChildren<UnitMarks>());
        shapes.insert(marks.Ring->SharedMaterial()->Textures[Engine::Material::MainTex].Get());
    }
    EXPECT_EQ(shapes.size(), 3u);
}

TEST_F(LookAndSound, ReedsBendDownAroundThePlayersTankAlone) {
    PlayInPeace();
    const SceneObject& reeds = player.WaitFor("Reeds");
    const auto heightAround = [&](Server::ServerTank& tank) {
        Put(tank, reeds.Position());
        player.Wait(1);
        player.Picture("hideout-" + tank.Name());
        const float height = reeds.LocalScale().Y;
        Put(tank, square);
        player.Wait(1);
        EXPECT_EQ(reeds.LocalScale().Y, 1);
        return height;
    };
    EXPECT_EQ(heightAround(HostEnemy()), 1);
    EXPECT_LT(heightAround(HostTank()), 0.5f);
}

TEST_F(LookAndSound, ADeadTankLeavesAWreckWhereItStoodAndNoMoreOfIt) {
    PlayInPeace();
    size_t parts = 0;
    for (int death = 0; death < 2; ++death) {  // the second effect comes from the pool
        player.WaitUntil([] { return HostEnemy().IsAlive(); }, 30, "the respawn");
        player.Wait(1);
        Put(HostEnemy(), nearby);
        HostEnemy().SetHullPoints(0);
        player.Wait(1);
        const SceneObject& wreck = *Engine::Require(SceneObject::FindComponent<Core::Wreck>()).Object();
        EXPECT_LT(Distance(Engine::Require(wreck.FindDescendant("chassis")).Position(), nearby), 1);
        const size_t shown = wreck.GetComponentsInChildren<MeshRenderer>().size();
        EXPECT_EQ(shown, death == 0 ? parts = shown : parts);
        player.WaitUntil([] { return !SceneObject::FindComponent<Core::Wreck>(); }, 10, "the end of the wreck");
    }
}

TEST_F(LookAndSound, ACaptureIsShownInTheColourOfTheCaptor) {
    PlayInPeace();
    Put(HostEnemy(), {250, 0.05f, 236});
    const SceneObject& effect = player.WaitFor("Capture(Clone)", 20);
    player.Wait(0.1f);
    const Color shown = effect.FindDescendant("area")->GetComponent<MeshRenderer>()->SharedMaterial()->Color;
    EXPECT_EQ(shown, ClientContext::Current().ClientConfigurationFixed->OtherTeamColorMapObjects);
}

TEST_F(LookAndSound, ASentryRisesThroughItsOpenHatch) {
    PlayInPeace();
    Put(HostTank(), {360, 0.05f, 238});
    player.WaitFor("Capture(Clone)", 20);
    for (const auto& point : Host().All<Server::ServerControlPoint>()) {
        if (point->Team() == HostTank().Team()) point->BuildSentryImmediately();
    }
    Put(HostTank(), {360, 0.05f, 229});
    player.Wait(3);
    HostEnemy().SetPosition({360, 0.05f, 247});

    float widest = 0, lowest = 0, last = -1;
    player.BeforeFrame = [&] {
        for (const auto& object : Match().MapObjects()) {
            const SceneObject* model = object->ModelObject();
            if (!model) continue;
            if (const SceneObject* lid = model->FindDescendant("lidRight"))
                widest = std::max(widest, lid->LocalPosition().X);
            if (object->SpecificationId() != "SentryLevel0" || !object->Visible()) continue;
            last = model->FindDescendant("chassis")->LocalPosition().Y;
            lowest = std::min(lowest, last);
        }
    };
    player.Wait(3);
    player.BeforeFrame = nullptr;
    EXPECT_GT(widest, 1.5f);
    EXPECT_LT(lowest, -1.5f);
    EXPECT_EQ(last, 0);
}

TEST_F(LookAndSound, ABowDoesNotSinkIntoAWall) {
    Play(1, "Tank002");
    MakePeace();
    constexpr float wall = 242 - 125, bow = 3.3f;  // the inside of the southern base's wall, and the Ram's plough
    HostTank().SetRotation({});
    Put(HostTank(), {280, 0.05f, wall - 2.2f});
    EXPECT_NEAR(Part(Tank(), "chassis").Position().Z + bow, wall, 0.1f);
    Put(HostTank(), nearby);
    EXPECT_NEAR(Distance(Part(Tank(), "chassis").Position(), Tank().Position()), 0, 0.01f);
}

TEST_F(LookAndSound, AHitOnThePlayerIsLouderThanOneBesideHim) {
    PlayInPeace();
    Put(HostEnemy(), nearby);
    const auto loudnessOfAHit = [&](Server::ServerTank& attacker, Server::ServerTank& target) {
        Attack(attacker, target);
        const auto* source = player.WaitFor("HitSpark(Clone)").GetComponentInChildren<Engine::AudioSource>();
        player.WaitUntil([&] { return source->HasBegun(); });
        const auto heard = source->Hear();
        attacker.AutoAttack()->SetTarget(nullptr);
        player.Wait(3);
        return heard.Left + heard.Right;
    };
    const float beside = loudnessOfAHit(HostTank(), HostEnemy());
    EXPECT_GT(beside, 0);
    EXPECT_GT(loudnessOfAHit(HostEnemy(), HostTank()), 1.7f * beside);
}

TEST_F(LookAndSound, TheMusicOfTheLobbyFadesOutOnTheWayToAMatch) {
    player.EnterLobby();
    std::vector<float> volumes;
    player.BeforeFrame = [&] {
        const SceneObject* music = SceneObject::Find("LobbyMusic");
        volumes.push_back(music ? music->GetComponent<Engine::AudioSource>()->Hear().Left : 0);
    };
    player.EnterMatch();
    player.Wait(3);
    player.BeforeFrame = nullptr;
    ASSERT_GT(volumes.front(), 0.1f);
    EXPECT_EQ(volumes.back(), 0);
    for (size_t i = 1; i < volumes.size(); ++i) {
        EXPECT_NEAR(volumes[i], volumes[i - 1], 0.05f * volumes.front()) << "frame " << i;
    }
}

using LongLookAndSound = LookAndSound;

TEST_F(LongLookAndSound, ATeamFightIsHeardAndHardlyNeedsTheLimiter) {
    Play(4);
    Host().InstallAI(HostTank());
    player.Wait(30);
    float x = 236;
    for (const auto& tank : Host().Tanks())
        tank->SetPosition({x += 3, 0.05f, tank->Team() == HostTank().Team() ? 216.f : 234.f});

    setenv("SDL_AUDIODRIVER", "dummy", 1);
    Engine::Sound::Open();
    double energy = 0, samples = 0, limited = 0;
    player.BeforeFrame = [&] {
        for (const double sample : Engine::Sound::Capture(Engine::Time::StepLength())) {
            energy += sample * sample;
            limited += std::abs(sample) > 31000;
            ++samples;
        }
    };
    player.Wait(15);
    player.BeforeFrame = nullptr;
    Engine::Sound::Close();
    EXPECT_NEAR(10 * std::log10(energy / samples / (32768.0 * 32768.0)), -22, 7) << "dB";
    EXPECT_LT(limited / samples, 1e-4);
}

}  // namespace
}  // namespace Vornholt::Game::Client
