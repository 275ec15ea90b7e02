#include <malloc.h>

#include <set>

#include "engine/assets/resources.h"
#include "engine/core/random.h"
#include "game/server/skills/skill_world.h"

// All tanks on one square, doing anything at any time.
namespace Vornholt::Game::Server {
namespace {

class Storm {
public:
    explicit Storm(int32_t seed) : match_(seed) {
        random_.SetSeed(seed);
        match_.KeepOnlyMapObjects();
        for (const std::string& id : Engine::Resources::Store().Ids("GameData/MapObjects/Tank")) {
            players_.push_back(&match_.AddPlayer(players_.size() % 2 ? Common::Team::Team02 : Common::Team::Team01,
                                                 id.substr(id.rfind('/') + 1)));
        }
        match_.Play();
        for (ScriptedClient* player : players_) {
            casts_.push_back(
                player->Tank().OnCast.Subscribe([this](auto&, const auto& skill, auto&) { Cast.insert(skill.Id); }));
            lastingModifiers_ += player->Tank().Modifiers().size();
        }
    }

    void Blow(double seconds) {
        for (int step = 0; step < seconds * 32; ++step) {
            Act(Anybody());
            match_.Step();
            for (ScriptedClient* player : players_) player->Clear();
        }
    }

    /// Waits for all to end, and expects that nothing is left.
    void ExpectCalm() {
        for (ScriptedClient* player : players_) {
            player->Tank().AutoAttack()->SetTarget(nullptr);
            player->Tank().SetPosition({205 + 10.f * player->TankId(), 0.05f, 84});  // out of each other's furnace
            player->Tank().MovementMotor()->SetTargetNone();
        }
        match_.Run(50);
        size_t modifiers = 0;
        for (ScriptedClient* player : players_) {
            ServerTank& tank = player->Tank();
            SCOPED_TRACE(tank.SpecificationId());
            for (const UnitSkillSlot& slot : tank.Skills())
                EXPECT_EQ(slot.Skill()->State(), UserTriggeredSkillState::Idle);
            EXPECT_EQ(tank.RecallSkill()->State(), UserTriggeredSkillState::Idle);
            EXPECT_EQ(tank.ActiveSkillInterruptTaskCounter(), 0);
            EXPECT_EQ(tank.HasModifier("Scoped"), tank.AutoAttack()->Specification().Id == "Tank007ScopedAttack");
            EXPECT_TRUE(tank.Position().IsFinite() && tank.Position().Y > -1);
            modifiers += tank.Modifiers().size() - tank.HasModifier("Scoped");
            player->Clear();
        }
        EXPECT_EQ(modifiers, lastingModifiers_);
        EXPECT_EQ(match_.Service().MapObjects().size(), players_.size());
    }

    std::vector<std::weak_ptr<ServerMapObject>> Objects() const {
        const auto all = match_.Service().MapObjects();
        return {all.begin(), all.end()};
    }

    std::set<std::string> Cast;

private:
    ScriptedClient& Anybody() { return *players_[random_.Range(0, 8)]; }
    Vector3 Anywhere() { return {250 + random_.Range(-22.f, 22.f), 0.05f, 224 + random_.Range(-6.f, 8.f)}; }

    void Act(ScriptedClient& player) {
        ServerTank& tank = player.Tank();
        if (tank.IsAlive() && Distance(tank.Position(), {250, 0, 224}) > 45) tank.SetPosition(Anywhere());
        const int32_t dice = random_.Range(0, 100);
        if (dice < 50) return UseSkill(player);
        if (dice < 62) {
            FromClient::ActivateUnitAutoAttack attack;
            attack.TargetInstanceId = Anybody().TankId();
            attack.EnableAutoAttacks = true;
            return player.Command(attack);
        }
        if (dice < 74) return tank.MovementMotor()->SetTargetPoint(Anywhere());
        if (dice < 92) {
            tank.SetEnergyPoints(1e6);
            tank.SetTokens(100);
            return tank.Skills()[random_.Range(0, 4)].Skill()->SetCooldownFinishedTime(0);
        }
        if (dice < 95) return tank.AddModifier(stun_, Anybody().Tank());
        if (dice < 96) return void(tank.AddDamage({.Source = Anybody().Tank().Shared()}, {1e6}));
        if (dice < 99) return tank.SetHullPoints(1e6);
        player.Login();
    }

    void UseSkill(ScriptedClient& player) {
        const int32_t slot = random_.Range(-1, 12);
        FromClient::ActivateUnitSkill request;
        request.SkillId = slot < 0 ? "Recall" : player.Tank().Skills()[slot % 4].Skill()->Specification().Id;
        if (random_.Range(0, 2)) request.TargetInstanceId = Anybody().TankId();
        if (random_.Range(0, 9)) request.TargetPosition = Anywhere();
        if (random_.Range(0, 9)) request.TargetDirection = random_.Range(0, 9) ? random_.InUnitSphere() : Vector3();
        player.Command(request);
    }

    MatchHarness match_;
    Engine::Random random_;
    std::vector<ScriptedClient*> players_;
    std::vector<Engine::Subscription> casts_;
    size_t lastingModifiers_ = 0;
    const Core::ModifierSpecification& stun_ =
        *Engine::Resources::Load<Core::ModifierSpecification>("GameData/Modifiers/Stunned");
};

TEST(SkillStorm, LeavesNothingBehind) {
    Storm storm(1);
    storm.Blow(90);
    storm.ExpectCalm();
    EXPECT_GE(storm.Cast.size(), 27u);  // of the 29 that announce their casts
}

TEST(SkillStorm, AMatchThatEndsInTheMiddleFreesAllItsObjects) {
    std::vector<std::weak_ptr<ServerMapObject>> objects;
    {
        Storm storm(2);
        storm.Blow(20);
        objects = storm.Objects();
    }
    EXPECT_GT(objects.size(), 8u);
    for (const auto& object : objects) EXPECT_TRUE(object.expired()) << object.lock()->Name();
}

TEST(LongSkillStorm, OtherSeedsLeaveNothingBehindEither) {
    for (int32_t seed = 3; seed < 13; ++seed) {
        SCOPED_TRACE(seed);
        Storm storm(seed);
        storm.Blow(120);
        storm.ExpectCalm();
    }
}

TEST(LongSkillStorm, TwentyMinutesDoNotGrow) {
    Storm storm(1);
    const auto bytesAfter = [&](double minutes) {
        storm.Blow(minutes * 60);
        storm.ExpectCalm();
        return static_cast<int64_t>(mallinfo2().uordblks);
    };
    const int64_t warm = bytesAfter(5);  // the pools have filled
    const int64_t growth = bytesAfter(15) - warm;
    std::printf("grown by %ld of %ld bytes\n", growth, warm);
    EXPECT_LT(growth, 1'000'000);
}

}  // namespace
}  // namespace Vornholt::Game::Server
