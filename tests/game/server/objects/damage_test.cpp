/*
 * Applies hits straight to server objects and checks the damage they return together with what
 * they leave behind: hull, energy, events, messages and respawns. A hit takes effect within the
 * call, so its result can be read at once; the match is stepped where messages, recovery, respawn
 * or the release of an object matter. The last two tests need no match and check the steps and the
 * success rate of the pseudo-random roll.
 */
#include "game/server/objects/battle_fixture.h"
#include "game/server/objects/pseudo_probability.h"
#include "protocol/match/server_to_client/effects.h"
#include "protocol/match/server_to_client/objectives.h"

namespace Vornholt::Game::Server {

using Common::DamageType;
using Core::AttributeType;
using Flag = Core::BoolAttributedModifierEntry;

class DamageTest : public BattleTest {
protected:
    DamageTest() { match.Play(); }
};

// The factor is 150 / (150 + what is left of the resistance), and what is left never falls below
// zero. The vulnerabilities come on top: 0.2 for basic damage, and 0.5 for automatic attacks, so
// that 60 becomes 90.
TEST_F(DamageTest, IsReducedByWhatIsLeftOfTheResistanceAfterPenetration) {
    const struct {
        DamageType Type;
        bool IsAutoAttack;
        float Penetration, Applied;
    } cases[] = {
        {DamageType::Basic, false, 0, 60},     // 100 * 1.2 * 150 / 300
        {DamageType::Basic, false, 50, 72},    // 100 * 1.2 * 150 / 250
        {DamageType::Basic, false, 400, 120},  // no bonus beyond the armour
        {DamageType::Basic, true, 0, 90},      // half as much again
        {DamageType::Ability, false, 0, 75},   // the shield of 50 counts, not the armour
        {DamageType::Ability, false, 50, 100}, {DamageType::Pure, false, 0, 100},
    };
    auto& armored = NewDummy();
    armored.Armor = 150;
    armored.Shield = 50;
    const auto& exposed = NewModifier({{AttributeType::AutoAttackVulnerabilityMultiplier, 0.5f},
                                       {AttributeType::BasicDamageVulnerabilityMultiplier, 0.2f}});
    for (const auto& [type, isAutoAttack, penetration, applied] : cases) {
        // Fresh units for each case, because the expected hull counts down from 1000 and the dealt
        // damage counts up from zero.
        auto& piercing = NewDummy();
        // Both get the same value, so that the type of the damage alone decides which resistance
        // it works against.
        piercing.ArmorPenetration = piercing.ShieldPentration = penetration;
        const auto attacker = Spawn(piercing, Team::Team01), target = Spawn(armored, Team::Team02);
        target->AddModifier(exposed, *attacker);
        EXPECT_NEAR(target->AddDamage({attacker}, {100, type, isAutoAttack}), applied, 0.001);
        EXPECT_NEAR(target->HullPoints(), 1000 - applied, 0.001);
        EXPECT_NEAR(attacker->SummedDamageDealt, applied, 0.001);
    }
}

TEST_F(DamageTest, ALethalHitTakesWhatIsLeftAndLeavesAProtectedObjectAlive) {
    const auto victim = Spawn(NewDummy(), Team::Team02), guarded = Spawn(NewDummy(), Team::Team02);
    guarded->AddModifier(NewModifier({}, {Flag::Protected}), *guarded);

    EXPECT_EQ(Hit(anna.Tank(), *victim, 5000), 1000);
    EXPECT_TRUE(victim->Destroyed());
    EXPECT_FALSE(match.Service().FindMapObject(victim->InstanceId()));
    // The shared pointer keeps the victim usable after it has left the map; a further hit must
    // then take nothing.
    EXPECT_EQ(Hit(anna.Tank(), *victim, 10), 0);
    EXPECT_EQ(victim->Position(), Yard(0));

    // The first hit brings the hull down to the remainder, the next two strike an object that has
    // nothing more to give.
    for (int hit = 0; hit < 3; ++hit) Hit(anna.Tank(), *guarded, 5000);
    EXPECT_NEAR(guarded->HullPoints(), 0.1, 0.001);
}

TEST_F(DamageTest, AListenerMayMakeTheObjectInvincibleJustInTime) {
    const auto target = Spawn(NewDummy(), Team::Team02, anna.Tank().Position());
    const auto& ward = NewModifier({}, {Flag::InvincibleAgainstPureDamage});
    // The modifier arrives while AddDamage is already running, so the flags must be looked up
    // after this event.
    const auto listener = target->OnBeforeDamage.Subscribe([&](auto& self, auto&) { self.AddModifier(ward, self); });
    match.Step();

    EXPECT_EQ(Hit(anna.Tank(), *target, 100), 0);
    EXPECT_EQ(target->AddDamage({}, {100, DamageType::Basic}), 100) << "another type, and without any source";
    match.Step();
    // This is still the message of the first hit: the second, which does not set Show, has put
    // none after it.
    EXPECT_EQ(anna.Last<ToClient::CombatInfo>(target->InstanceId()).MessageType,
              ToClient::CombatMessageType::Invincible);
}

TEST_F(DamageTest, OnlyAutomaticAttacksDrain) {
    auto& vampire = NewDummy();
    vampire.HullDrain = 0.5f;
    vampire.EnergyDrain = 0.1f;
    const auto attacker = Spawn(vampire, Team::Team01), target = Spawn(NewDummy(), Team::Team02);
    // Below the maximum, so that a gain can show. Of two hits of 100 only the second drains: 500 +
    // 100 * 0.5 and 0 + 100 * 0.1.
    attacker->SetHullPoints(500);
    attacker->SetEnergyPoints(0);
    target->AddDamage({attacker}, {100, DamageType::Basic, false});
    target->AddDamage({attacker}, {100, DamageType::Basic, true});
    EXPECT_EQ(attacker->HullPoints(), 550);
    EXPECT_EQ(attacker->EnergyPoints(), 10);
}

TEST_F(DamageTest, HullAndEnergyComeBackOnceASecond) {
    auto& record = NewDummy();
    record.HullRepair = 10;
    record.EnergyRecharge = 2;
    const auto unit = Spawn(record, Team::Team01);
    unit->SetHullPoints(100);
    unit->SetEnergyPoints(0);
    match.Step(64);  // at once, and after 32 ticks
    EXPECT_EQ(unit->HullPoints(), 120);
    EXPECT_EQ(unit->EnergyPoints(), 4);
    // The 65th tick opens the third second, hence 100 + 3 * 10.
    match.Step();
    EXPECT_EQ(unit->HullPoints(), 130);
}

TEST_F(DamageTest, OnlyAUnitItselfGetsPastItsProtectionAgainstDischarge) {
    auto& record = NewDummy();
    record.InvincibleAgainstDischarge = true;
    const auto unit = Spawn(record, Team::Team02);
    EXPECT_EQ(unit->Discharge({anna.Tank().Shared()}, 30), 0);
    // The result is what was really moved: 130 asked of 100 energy gives 100, and the way back
    // stops at the maximum.
    EXPECT_EQ(unit->Discharge({unit}, 130), 100);
    EXPECT_EQ(unit->Recharge({unit}, 130), 100);
}

TEST_F(DamageTest, AnObjectThatRespawnsIsSolidAgainAndKeepsItsMotors) {
    auto& record = NewDummy();
    // A dummy has no model of its own, and this test is about what becomes of the model and the
    // motors after death.
    record.Model = anna.Tank().Specification().Model;
    record.EnableRespawn = record.DecoupleModelOnDeath = true;
    record.StaticRespawnTimeSeconds = 2;
    const auto unit = Spawn(record, Team::Team01);
    Kill(bert.Tank(), *unit);
    // Just short of the 2 seconds of the record; the next 0.2 carry it past them.
    match.Run(1.9);
    EXPECT_FALSE(unit->Active());
    match.Run(0.2);
    EXPECT_EQ(unit->HullPoints(), 1000);
    EXPECT_TRUE(unit->Active());
    EXPECT_TRUE(unit->MovementMotor());
}

TEST_F(DamageTest, ADeadTankWhoseHullIsWrittenCanBeHitAgain) {
    match.Play();
    Kill(anna.Tank(), bert.Tank());
    EXPECT_FALSE(bert.Tank().Active());
    bert.Tank().SetHullPoints(500);
    EXPECT_TRUE(bert.Tank().Active());
}

TEST_F(DamageTest, AListenerMayDestroyTheObjectInTheMiddleOfAHit) {
    // The match alone owns the unit here, so the pointer expires as soon as the match lets go.
    std::weak_ptr<ServerUnit> weak = Spawn(NewDummy(), Team::Team02);
    ServerUnit& unit = *weak.lock();
    const auto listener = unit.OnDamage.Subscribe([](auto& self, auto&) { self.Destroy(); });
    Hit(anna.Tank(), unit, 10);
    match.Step();
    EXPECT_TRUE(weak.expired());
}

TEST_F(DamageTest, AHitThatKillsByItsSideEffectIsCountedOnceAndToldFirst) {
    // The kill raises OnHit again from inside this listener. The test for 10 stops the recursion,
    // as the inner hit does what is left of the hull. Together both make exactly the full hull: 10
    // + (maximum - 10).
    const auto sideEffect = anna.Tank().OnHit.Subscribe([&](auto&, const DamageEventArgs& hit) {
        if (hit.DamageDone == 10) Kill(anna.Tank(), bert.Tank());
    });
    Hit(anna.Tank(), bert.Tank(), 10);
    EXPECT_EQ(anna.Tank().SummedDamageDealt, bert.Tank().MaxHullPoints());
    match.Step();
    EXPECT_EQ(bert.Received<ToClient::CombatInfo>(bert.TankId()).at(0)->Value, 10);
}

TEST(PseudoProbability, StepsAreThoseOfTheWholePerCent) {
    const struct {
        float Chance, Step;
    } cases[] = {{-1, 0},
                 {0.01f, 0.00015604169f},
                 {0.15f, 0.032220914f},
                 {0.159f, 0.032220914f},
                 {0.1f + 0.2f, 0.11894919f},
                 {0.5f, 0.30210303f},
                 {0.75f, 0.66666667f},
                 {0.9f, 0.88888889f},
                 {7, 1},
                 {NAN, 0}};
    for (const auto& [chance, step] : cases) EXPECT_FLOAT_EQ(PseudoProbability::GetPseudoStep(chance), step) << chance;
}

TEST(PseudoProbability, SucceedsAsOftenAsItSaysWithoutLongDroughts) {
    PseudoProbability roll;
    int successes = 0, drought = 0, longestDrought = 0;
    for (int attempt = 0; attempt < 20000; ++attempt) {
        drought = roll.Attempt(0.25f) ? 0 : drought + 1;
        // The drought is zero exactly when this attempt succeeded.
        successes += drought == 0;
        longestDrought = std::max(longestDrought, drought);
    }
    EXPECT_NEAR(successes, 5000, 150);
    // Independent rolls would fail 12 times in a row with a probability of 0.75^12, about 3 per
    // cent, and so almost surely somewhere in 20000 attempts.
    EXPECT_LT(longestDrought, 12);
}

}  // namespace Vornholt::Game::Server
