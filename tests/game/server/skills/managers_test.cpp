/*
 * Checks how a skill in a tank's slot is refused, paid for, held back by the turret, given up and
 * cooled down, and how auto attacks run beside it. A test equips a skill built from attributes and
 * a graph, activates it, lets the match advance, and then reads the counter raised by the graph,
 * the messages sent to the client and the state of tank and skill. The counter carries over from
 * one skill to the next within a test, so expected values are running totals. Durations become
 * ticks at 32 a second, which lets cooldown ends be compared exactly.
 */
#include "game/server/skills/consumable_skill.h"
#include "game/server/skills/skill_world.h"
#include "protocol/match/server_to_client/announcements.h"
#include "protocol/match/server_to_client/skills.h"

namespace Vornholt::Game::Server {
namespace {

using ToClient::SystemMessage;
const std::string enemyTanks = "<UnitTargetingFilter EnemyTanks='true'/>";

class SkillManager : public SkillWorld {
protected:
    SkillManager() { Begin(); }

    // Returns the last system message Anna's client got, or nullopt if none came. The 1.5 seconds
    // also give a wrongly accepted skill time to run, so callers can check the counter right
    // afterwards. Clearing the client keeps one refusal from being read again as the next.
    std::optional<SystemMessage> Refusal() {
        match_.Run(1.5);
        const auto told = anna_->Received<ToClient::ShowSystemMessage>();
        const auto last = told.empty() ? std::nullopt : std::optional(told.back()->Message);
        anna_->Clear();
        return last;
    }
};

TEST_F(SkillManager, RefusesWithTheReason) {
    const SkillTarget bert{.TargetUnit = Bert().Shared()};
    const struct {
        std::string Attributes;
        SkillTarget Target;
        // A nullopt here means the skill is refused silently, not that it is accepted; the loop
        // still expects no run.
        std::optional<SystemMessage> Message;
    } cases[] = {
        {"TargetingType='Passive'", {}, std::nullopt},
        {"TargetingType='Area'", {}, SystemMessage::InvalidTarget},
        {"TargetingType='Area' AreaTargetingUseNavmesh='true'", {Vector3{-50, 0, 0}}, SystemMessage::InvalidTarget},
        {"TargetingType='Area' RangeLevels='inf'", {Vector3{NAN, 0, 0}}, std::nullopt},
        {"TargetingType='Direction'", {.TargetDirection = Vector3{0, INFINITY, 0}}, std::nullopt},
        {"TargetingType='Direction'", bert, SystemMessage::InvalidTarget},
        {"TargetingType='Direction'", {.TargetDirection = Vector3::Up}, SystemMessage::InvalidTarget},
        {"TargetingType='Direction'", {.TargetDirection = East * 3e38f}, SystemMessage::InvalidTarget},
        {"TargetingType='Area' Turret='Main' RangeLevels='20'", {Start + East * 90, {}, Bert().Shared()}, std::nullopt},
        {"TargetingType='Unit'", {}, SystemMessage::NoTarget},
        {"TargetingType='Unit'", {.TargetUnit = Anna().Shared()}, SystemMessage::InvalidTarget},
        {"TargetingType='Unit' Turret='Main' RangeLevels='8'", bert, std::nullopt},  // 8 + 1.8 < 10
        {"TargetingType='Direct' CostLevels='0 401'", {}, SystemMessage::EnergyWarning},
        {"TargetingType='Direct' CostType='Tokens' CostLevels='1'", {}, SystemMessage::TokensWarning},
        {"TargetingType='Direct' CostType='HullPoints' CostLevels='1401'", {}, SystemMessage::HullPointsWarning},
    };
    for (const auto& refused : cases) {
        SCOPED_TRACE(refused.Attributes);
        // The 9 second cooldown outlasts the 1.5 seconds spent in Refusal, so a cooldown started
        // by a refused cast would still be running when Ready is checked.
        ServerUserTriggeredSkill& skill = Equip(refused.Attributes + " CooldownSecLevels='9'", Count, enemyTanks);
        skill.Activate(refused.Target);
        EXPECT_EQ(Refusal(), refused.Message);
        EXPECT_EQ(Number(), 0);
        EXPECT_TRUE(skill.Ready());
    }
    // The modifier stays on Bert, so this has to follow the table. Range 20 covers the 10 units to
    // him, which leaves immunity as the only ground for refusal.
    Afflict(Bert(), "UntargetableByHostileSkills");
    Equip("TargetingType='Unit' RangeLevels='20'", Count, enemyTanks).Activate(bert);
    EXPECT_EQ(Refusal(), SystemMessage::ImmuneToAbilities);

    // A Direct skill runs inside Activate, so the counter can be read without stepping the match.
    Afflict(Anna(), "CastsDisabled");
    Equip("TargetingType='Direct'", Count).Activate({});
    EXPECT_EQ(Number(), 0);
    Equip("TargetingType='Direct' CanNotBeDisabled='true'", Count).Activate({});
    EXPECT_EQ(Number(), 1);
}

TEST_F(SkillManager, PaysAtTheStartAndCoolsDownFromTheEndRoundedToEven) {
    // Halves go to the even tick: 0.078125 * 32 = 2.5 becomes 2, and 0.109375 * 32 = 3.5 becomes
    // 4. Rounding halves up would give 3 for the first, and truncating would give 3 for the
    // second.
    for (const auto& [seconds, ticks] : {std::pair{"0.078125", 2u}, {"0.109375", 4u}}) {
        auto& skill =
            Equip(std::string("TargetingType='Direct' CostLevels='10 100' CooldownSecLevels='") + seconds + "'",
                  "<SkillChannelingTaskSpecification ChannelingDurationSec='1'/>");
        // Equip sets level 1, which picks the second entry of CostLevels, so 100 is paid and not
        // 10. It is gone while the channel still runs.
        const float energy = Anna().EnergyPoints();
        skill.Activate({});
        EXPECT_EQ(Anna().EnergyPoints(), energy - 100);
        // One second of channelling is 32 ticks; the cooldown is added to this end and not to the
        // activation.
        const uint32_t end = Now() + 32;
        ASSERT_TRUE(match_.RunUntil([&] { return skill.State() == UserTriggeredSkillState::Idle; }, 2));
        EXPECT_EQ(skill.CooldownFinishedTime(), end + ticks);
        // This must follow at once, because the cooldown lasts only 2 or 4 ticks.
        skill.Activate({});
        EXPECT_EQ(Refusal(), SystemMessage::CooldownActive);
    }
}

TEST_F(SkillManager, WaitsForTheTurretAndGivesItBackToTheAttack) {
    Attack(Bert());
    auto& skill = Equip("TargetingType='Direction' Turret='Main'", Count);
    // The turret is on Bert, so it has to swing round to the opposite side first. The checks at
    // 0.5 and 1 second bracket the moment it arrives.
    skill.Activate({.TargetDirection = -East});
    match_.Run(0.5);
    EXPECT_EQ(Number(), 0);
    match_.Run(0.5);
    EXPECT_EQ(Number(), 1);
    // Losing more than 20 hull points from here on shows that the attack has the turret again.
    const float hull = Bert().HullPoints();
    EXPECT_TRUE(match_.RunUntil([&] { return Bert().HullPoints() < hull - 20; }, 2));
}

TEST_F(SkillManager, DoesNotTakeTheAimOfTheAttackForItsOwn) {
    Attack(Bert());
    auto& skill = Equip("TargetingType='Area' Turret='Main' RangeLevels='20'", Count);
    skill.Activate({Bert().Position()});
    ASSERT_TRUE(match_.RunUntil([&] { return Number() == 1; }, 2));
    // The attack has just got the turret back, and its command still waits.
    skill.Activate({Start + East * 90});
    // The point is 90 units away with a range of 20, but in the same direction as Bert. A skill
    // that trusted the attack's aim would find the turret already in line and fire.
    match_.Run(1);
    EXPECT_EQ(Number(), 1);
}

TEST_F(SkillManager, GivesUpAFarTargetWhenTheTankIsSentElsewhereOrTheSkillIsReplaced) {
    Equip("TargetingType='Area' Turret='Main' RangeLevels='8'", Count).Activate({Start + East * 12});
    // From 6 units along, the target at 12 is only 6 away and inside the range of 8. A skill that
    // had kept its target would therefore fire on the way.
    Anna().MovementMotor()->SetTargetPoint(Start + East * 6);
    match_.Run(2);
    EXPECT_EQ(Number(), 0);

    Equip("TargetingType='Direction' Turret='Main'", Count).Activate({.TargetDirection = -East});
    const auto replaced = Anna().Skills()[0].Skill();
    Equip("");
    // Read before any tick passes: replacing the skill has to release the turret immediately, not
    // at the next update.
    EXPECT_EQ(Anna().TargetingMotor(Common::TargetingSystem::Main)->ActiveController(), nullptr);
    match_.Run(2);
    EXPECT_EQ(Number(), 0);
}

TEST_F(SkillManager, ABlockedSkillCostsAndCoolsDownButDoesNotRun) {
    Afflict(Bert(), "PreventEnemyUnitSkills");
    int prevented = 0;
    const auto listener = Bert().OnUnitSkillPrevented.Subscribe([&](auto&&...) { ++prevented; });
    // Range 8.5 plus 1.8 reaches Bert at 10, and the turret is ignored, so the cast is decided
    // inside Activate and the checks need no step.
    auto& skill = Equip(
        "TargetingType='Unit' IgnoreTurretRotation='true' RangeLevels='8.5' CostLevels='100' CooldownSecLevels='5'",
        Count, enemyTanks);
    skill.Activate({.TargetUnit = Bert().Shared()});
    EXPECT_EQ(prevented, 1);
    EXPECT_EQ(Number(), 0);
    // 400 energy less the cost of 100. The 5 second cooldown is likewise charged in full, as 5 *
    // 32 = 160 ticks.
    EXPECT_EQ(Anna().EnergyPoints(), 300);
    EXPECT_EQ(skill.CooldownFinishedTime(), Now() + 160);
}

TEST_F(SkillManager, AGraphThatFailsLeavesItsCasterFree) {
    Attack(Bert());
    // Has to be announced before the graph runs; the error comes after the half second channel,
    // when the rotation task is reached.
    match_.ExpectError("SkillForcedRotationTask: A rotation speed of 0 is not allowed.");
    auto& skill = Run(R"(
        <SkillInterruptHandlerTaskSpecification style="guard" IsSkillInterruptTask="true" StopAutoAttack="true"
            ResumeAutoAttackAfterCompletion="true"/>
        <StartFunctionTaskSpecification>
          <FunctionTask>
            <DefineFunctionTaskSpecification/>
            <SkillChannelingTaskSpecification ChannelingDurationSec="0.5"/>
            <SkillForcedRotationTaskSpecification serverMapObject="Graphs/Cast#caster" direction="0 0 1" rotationSpeed="0"
                executionModifier="GameData/Modifiers/Braced"/>
          </FunctionTask>
        </StartFunctionTaskSpecification>)" +
                      Count);
    // The guard is in force during the channel, which gives the checks after the failure something
    // to undo.
    EXPECT_EQ(Anna().ActiveSkillInterruptTaskCounter(), 1);
    EXPECT_TRUE(Anna().IsAutoAttackPaused());
    match_.Run(1);
    EXPECT_TRUE(skill.Ready());
    EXPECT_EQ(Number(), 0);
    EXPECT_EQ(Anna().ActiveSkillInterruptTaskCounter(), 0);
    EXPECT_FALSE(Anna().IsAutoAttackPaused());
    EXPECT_TRUE(Anna().AutoAttack()->AutoAttackEnabled());
    EXPECT_FALSE(Anna().HasModifier("Braced"));
}

TEST_F(SkillManager, AGraphCanStartItsCooldownAndUseUpStacksItself) {
    // Both automatic steps are switched off, so any change in stacks or cooldown comes from the
    // graph's own tasks.
    Anna().Skills()[0].Replace(&Author<Core::SkillSpecification>("Flares", R"(
        <ConsumableSkillSpecification TargetingType="Direct" InitialStacks="5" AutoDecrementStacks="false" AutoCooldown="false">
          <ActivationTask>
            <InitialSkillTaskSpecification/>
            <SkillStartCooldownTaskSpecification OverrideCooldownS="2.5"/>
            <SkillDecreaseConsumableStacksTaskSpecification OverrideStacks="2"/>
          </ActivationTask>
        </ConsumableSkillSpecification>)"),
                               0);
    Anna().Skills()[0].Skill()->Activate({});
    // 2.5 seconds are 80 ticks, counted from the activation.
    const uint32_t ready = Now() + 80;
    match_.Step(10);
    // 5 stacks less the override of 2, as reported to the client.
    EXPECT_EQ(anna_->Last<ToClient::ConsumableSkillState>().StacksLeft, 3);
    EXPECT_EQ(anna_->Last<ToClient::ConsumableSkillState>().CooldownFinishedTime, ready);
}

TEST_F(SkillManager, AttacksKeepTheirPaceAndEndWithTheirTarget) {
    std::vector<uint32_t> shots;
    const auto listener = Anna().OnAutoAttack.Subscribe([&](auto&&...) { shots.push_back(Now()); });
    Attack(Bert());
    // With a shot every 32 ticks, 2.5 seconds hold three shots if the first falls within the first
    // half second. The exact list also rules out extra ones.
    match_.Run(2.5);
    EXPECT_THAT(shots, testing::ElementsAre(shots.at(0), shots.at(0) + 32, shots.at(0) + 64));

    Hurt(Bert(), Anna(), 1e6);
    match_.Step();
    EXPECT_EQ(Anna().AutoAttack()->Target(), nullptr);
    EXPECT_FALSE(anna_->Last<ToClient::UnitAutoAttack>().EnableAutoAttacks);
    // The closing message still names the lost target, although the server's own target is already
    // null.
    EXPECT_EQ(anna_->Last<ToClient::UnitAutoAttack>().TargetInstanceId, Bert().InstanceId());
}

TEST_F(SkillManager, AttacksSpareFriendsAndTheImmune) {
    Attack(*match_.Spawn("Tank002", Common::Team::Team01, Start + Vector3{0, 0, 8}));
    EXPECT_EQ(Refusal(), SystemMessage::InvalidTarget);
    Afflict(Bert(), "UntargetableByAutoAttacks");
    Attack(Bert());
    EXPECT_EQ(Refusal(), SystemMessage::ImmuneToAttacks);
    // Each Refusal ran the match for 1.5 seconds, long enough for a shot from an attack that had
    // been wrongly accepted.
    EXPECT_EQ(Anna().SummedDamageDealt, 0);
}

}  // namespace
}  // namespace Vornholt::Game::Server
