#include "engine/assets/resources.h"
#include "game/core/loading/cached_resource_loader.h"
#include "game/core/records/objective_specifications.h"
#include "game/core/records/tank_specification.h"
#include "game/server/objectives/server_base.h"
#include "game/server/server_context.h"
#include "game/server/skills/server_linked_effect.h"
#include "game/server/skills/skill_world.h"
#include "protocol/match/server_to_client/announcements.h"
#include "protocol/match/server_to_client/appearance.h"
#include "protocol/match/server_to_client/effects.h"
#include "protocol/match/server_to_client/skills.h"

// The authored skills, as their players see them.
namespace Vornholt::Game::Server {
namespace {

using Common::Team;
using ToClient::CombatMessageType;

class TankSkills : public SkillWorld {
protected:
    /// What Anna was shown above an object.
    float Shown(CombatMessageType type, const ServerMapObject& object) const {
        float sum = 0;
        for (const auto* info : anna_->Received<ToClient::CombatInfo>(object.InstanceId())) {
            if (info->MessageType == type) sum += info->Value;
        }
        return sum;
    }

    /// So that Anna's hits arrive as they are authored.
    void IgnoreResistances() {
        Anna().AddModifier(Author<Core::ModifierSpecification>("Sharp", R"(
            <ModifierSpecification ModifierNature="Friendly">
              <FloatAttributeModifierList>
                <FloatAttributeModifierEntry Attribute="ArmorPenetration" FixValue="1000"/>
                <FloatAttributeModifierEntry Attribute="ShieldPentration" FixValue="1000"/>
              </FloatAttributeModifierList>
            </ModifierSpecification>)"),
                           Anna());
    }

    ServerDestructibleObject& SpawnEnemy(const Vector3& fromStart) {
        return *match_.Spawn("Tank002", Team::Team02, Start + fromStart)->As<ServerDestructibleObject>();
    }
    /// What the drones of Anna's skills have dealt to Bert in her name.
    float DroneDamage() const {
        float sum = 0;
        for (const CombatHistoryEntry& entry : Bert().CombatHistory()) {
            const bool byDrone = entry.SourceSkill && entry.SourceSkill->Id == "DroneAutoAttack";
            if (byDrone && entry.SourceMapObject.get() == &Anna()) sum += entry.Amount;
        }
        return sum;
    }
    size_t SkillUnits() const { return match_.Service().All<ServerSkillUnit>().size(); }
};

// ---- All 32 ----

enum Use { AtBert, AtHerself, WithOneAttack };

struct Row {
    const char* Skill;
    Use How;
    float Cooldown;
    float Damage = 0;  // to Bert
    const char* Modifier = nullptr;
    float ModifierSec = 0;  // on either of the two
    float Repair = 0;       // of Anna
};
void PrintTo(const Row& row, std::ostream* out) { *out << row.Skill; }

const Row rows[] = {
    {"Tank024SiegeRound", AtBert, 8.5f, 170 + 100 * 10 / 30.f},
    {"Tank024DigIn", AtHerself, 11, 0, "DugIn", 4},
    {"Tank024Tremor", AtBert, 10.5f, 105, "Slowed", 2},
    {"Tank024Barrage", AtBert, 55, 8 * 125},
    {"Tank007Tracer", AtBert, 7.5f, 120, "Marked", 5},
    {"Tank007Vanish", AtHerself, 15, 0, "Cloak", 4.5f},
    {"Tank007Scope", AtHerself, 2},
    {"Tank007Killshot", AtBert, 46, 380, "Braced", 0.9f},
    {"Tank001Spray", AtBert, 6.5f, 155, "Corrosion", 5},
    {"Tank001Pool", AtBert, 10.5f, 5 * 70, "Corrosion", 4 + 5},
    {"Tank001CausticRounds", WithOneAttack, 0, 64, "Corrosion", 5},
    {"Tank001Meltdown", AtHerself, 46, 200, "Braced", 0.6f},
    {"Tank008FireWall", AtBert, 8.5f, 195},
    {"Tank008Embers", AtBert, 9.5f, 3 * 58},
    {"Tank008Furnace", WithOneAttack, 0, 50},
    {"Tank008Firestorm", AtBert, 37, 5 * 160, "Slowed", 4 + 2},
    {"Tank002Charge", AtBert, 11, 145, "Charging", 10 / 30.f},
    {"Tank002Hook", AtBert, 12, 110},
    {"Tank002Bulwark", AtHerself, 13, 0, "Bulwark", 4},
    {"Tank002Quake", AtHerself, 50, 280, "Stunned", 1.3f},
    {"Tank005Pendulum", AtBert, 7.5f, 2 * 100},
    {"Tank005Skip", AtBert, 11, 85},
    {"Tank005TimeWell", AtBert, 12, 4 * 40, "Slowed", 3 + 2},
    {"Tank005Rewind", AtHerself, 55, 0, nullptr, 0, 900},
    {"Tank006Virus", AtBert, 8.5f, 140, "Jamming", 1.5f},
    {"Tank006Siphon", AtBert, 10.5f, 6 * 45},
    {"Tank006Firewall", AtHerself, 11, 0, "Firewall", 3.5f},
    {"Tank006Blackout", AtHerself, 50, 135, "Cloak", 4.5f},
    {"Tank009RepairBeam", AtHerself, 9.5f, 0, nullptr, 0, 6 * 36},
    {"Tank009Escort", AtHerself, 15},
    {"Tank009Harrier", AtBert, 11.5f, 16 * 18},
    {"Tank009Station", AtHerself, 50, 0, nullptr, 0, 10 * 70},
};

class EverySkill : public TankSkills, public testing::WithParamInterface<Row> {};

TEST_P(EverySkill, DoesWhatItsRecordSays) {
    const Row& row = GetParam();
    Begin(std::string(row.Skill).substr(0, 7));
    IgnoreResistances();
    Anna().SetTokens(100);
    match_.Run(1);
    Hurt(Anna(), Bert(), 900);
    const size_t objects = match_.Service().MapObjects().size();
    const size_t modifiers = Anna().Modifiers().size() + Bert().Modifiers().size();
    const auto slot = std::ranges::find(Anna().Skills(), row.Skill,
                                        [](const UnitSkillSlot& s) { return s.Skill()->Specification().Id; });
    ASSERT_NE(slot, Anna().Skills().end());
    anna_->Clear();

    const auto oneShot = Anna().OnAutoAttack.Subscribe([&](auto&&...) { Anna().AutoAttack()->SetTarget(nullptr); });
    Request(row.Skill, row.How == AtHerself ? &Anna() : &Bert());
    if (row.How == WithOneAttack) Attack(Bert());
    uint32_t finished = 0, added = 0, removed = 0;
    for (size_t seen = 0, step = 0; step < 13 * 32; ++step, match_.Step()) {
        if (!finished && !slot->Skill()->Ready() && slot->Skill()->State() == UserTriggeredSkillState::Idle)
            finished = Now();
        for (; seen < anna_->Messages.size(); ++seen) {
            const auto* update = dynamic_cast<const ToClient::UnitModifierUpdate*>(anna_->Messages[seen].get());
            if (!update || !row.Modifier || update->ModifierId != row.Modifier) continue;
            (update->Operation == ToClient::UnitModifierUpdate::UpdateOperation::Add ? added : removed) = Now();
        }
    }

    EXPECT_NEAR(Shown(CombatMessageType::Damage, Bert()), row.Damage, 0.5);
    EXPECT_NEAR(Shown(CombatMessageType::Repair, Anna()), row.Repair, 0.5);
    EXPECT_NEAR(removed - added, row.ModifierSec * 32, 2);
    if (row.How != WithOneAttack) {
        const auto& state = anna_->Last<ToClient::UnitSkillState>();
        EXPECT_EQ(state.SkillId, slot->Skill()->Specification().Id);
        EXPECT_EQ(state.State, 0);
        EXPECT_NEAR(state.CooldownFinishedTime - finished, row.Cooldown * 32, 1);
    }
    EXPECT_EQ(match_.Service().MapObjects().size(), objects);
    EXPECT_EQ(Anna().Modifiers().size() + Bert().Modifiers().size(), modifiers + Anna().HasModifier("Scoped"));
}

INSTANTIATE_TEST_SUITE_P(, EverySkill, testing::ValuesIn(rows), testing::PrintToStringParamName());

TEST_F(TankSkills, AllStandInTheTable) {
    for (const auto* tank : ServerContext::Current().ResourceManager()->Tanks()) {
        for (const std::string& id : tank->SkillIds) EXPECT_TRUE(std::ranges::count(rows, id, &Row::Skill)) << id;
    }
}

// ---- What the table cannot see ----

TEST_F(TankSkills, AnAttackPassesAllButItsTarget) {
    Begin();
    Place(Bert(), {20, 0, 0});
    const auto& between = SpawnEnemy({10, 0, 0});
    match_.Step();
    Attack(Bert());
    match_.Run(2);
    EXPECT_LT(Bert().HullPoints(), Bert().MaxHullPoints());
    EXPECT_EQ(between.HullPoints(), between.MaxHullPoints());
}

TEST_F(TankSkills, AStraightShellStopsAtTheFirstEnemyAndPassesFriends) {
    Begin();
    Place(Bert(), {12, 0, 0});
    const auto& behind = SpawnEnemy({20, 0, 0});
    const auto ally = As<ServerTank>(match_.Spawn("Tank002", Team::Team01, Start + East * 6));
    Request("Tank024SiegeRound");
    match_.Run(2);
    EXPECT_LT(Bert().HullPoints(), Bert().MaxHullPoints());
    EXPECT_EQ(behind.HullPoints(), behind.MaxHullPoints());
    EXPECT_EQ(ally->HullPoints(), ally->MaxHullPoints());
}

TEST_F(TankSkills, AStunOrAStepAsideBeatsTheKillshot) {
    Begin("Tank007");
    for (const bool stun : {true, false}) {
        Anna().Skills()[3].Skill()->SetCooldownFinishedTime(0);
        Request("Tank007Killshot");
        ASSERT_TRUE(match_.RunUntil([&] { return Anna().HasModifier("Braced"); }, 2));
        EXPECT_EQ(bert_->Last<ToClient::MapObjectState>().Visible, true);  // the warning
        if (stun) {
            Anna().AddModifier(*Engine::Resources::Load<Core::ModifierSpecification>("GameData/Modifiers/Stunned"),
                               Bert());
        } else {
            Place(Bert(), {10, 0, -4});
        }
        match_.Run(2);
        EXPECT_EQ(Bert().HullPoints(), Bert().MaxHullPoints());
        EXPECT_FALSE(Anna().HasModifier("Braced"));
    }
}

class QuickSkills : public TankSkills, public testing::WithParamInterface<std::string> {};

TEST_P(QuickSkills, SpareWhoLeavesTheirWarning) {
    Begin(GetParam().substr(0, 7));
    Request(GetParam());
    const auto isWarning = [](const auto& object) { return object->SpecificationId().starts_with("Warning"); };
    ASSERT_TRUE(match_.RunUntil([&] { return std::ranges::any_of(match_.Service().MapObjects(), isWarning); }, 2));
    match_.Run(0.2);
    EXPECT_EQ(Anna().HasModifier("Cloak"), GetParam() == "Tank006Blackout");  // an escape does not wait
    Place(Bert(), {20, 0, 0});
    match_.Run(1);
    EXPECT_EQ(Bert().HullPoints(), Bert().MaxHullPoints());
}

INSTANTIATE_TEST_SUITE_P(, QuickSkills, testing::Values("Tank001Spray", "Tank005Skip", "Tank006Blackout"));

TEST_F(TankSkills, TheScopeSwitchesGunAndButtonAndBack) {
    Begin("Tank007");
    Attack(Bert());
    Request("Tank007Scope");
    EXPECT_EQ(anna_->Last<ToClient::SetSkillSlotSkill>().SkillId, "Tank007Unscope");
    EXPECT_EQ(Anna().AttackRange(), 28);
    match_.Run(2.1);
    EXPECT_EQ(Bert().CombatHistory().back().SourceSkill->Id, "Tank007ScopedAttack");

    Request("Tank007Unscope");
    match_.Run(1);
    EXPECT_EQ(Anna().AttackRange(), 24);
    EXPECT_EQ(Bert().CombatHistory().back().SourceSkill->Id, "Tank007AutoAttack");
    EXPECT_EQ(Anna().Skills()[2].Skill()->Level(), 1);
}

class Cloaks : public TankSkills, public testing::WithParamInterface<std::string> {};

TEST_P(Cloaks, HideWhoIsFightingUntilHisNextShot) {
    Begin(GetParam().substr(0, 7));
    Attack(Bert());
    Request(GetParam());
    match_.Run(1.5);
    EXPECT_FALSE(Anna().IsVisible(Team::Team02));
    Attack(Bert());
    match_.Run(0.5);
    EXPECT_TRUE(Anna().IsVisible(Team::Team02));
}

INSTANTIATE_TEST_SUITE_P(, Cloaks, testing::Values("Tank007Vanish", "Tank006Blackout"));

class Blasts : public TankSkills, public testing::WithParamInterface<std::string> {};

TEST_P(Blasts, StrikeWhereTheyWarnWhereverTheirTankIsDragged) {
    Begin(GetParam().substr(0, 7));
    Place(Bert(), {6, 0, 0});
    Request(GetParam());
    ASSERT_TRUE(match_.RunUntil([&] { return Anna().HasModifier("Braced"); }, 2));
    Place(Anna(), {-20, 0, 0});
    const auto& beside = SpawnEnemy({-16, 0, 0});
    match_.Run(2);
    EXPECT_LT(Bert().HullPoints(), Bert().MaxHullPoints());
    EXPECT_EQ(beside.HullPoints(), beside.MaxHullPoints());
}

INSTANTIATE_TEST_SUITE_P(, Blasts, testing::Values("Tank001Spray", "Tank001Meltdown", "Tank002Quake"));

TEST_F(TankSkills, MeltdownCashesInCorrosionOfWhoStandsRightBeside) {
    Begin("Tank001");
    IgnoreResistances();
    Place(Bert(), {3.3f, 0, 0});
    Request("Tank001Spray");
    match_.Run(1);
    Request("Tank001Meltdown");
    match_.Run(2);
    EXPECT_NEAR(Shown(CombatMessageType::Damage, Bert()), 155 + 200 + 2 * 60, 0.5);
    EXPECT_FALSE(Bert().HasModifier("Corrosion"));
}

TEST_F(TankSkills, TheAttackGoesOnAfterTwoWindUpsThatOverlap) {
    Begin("Tank001");
    Place(Bert(), {4, 0, 0});
    Attack(Bert());
    Request("Tank001Spray");
    ASSERT_TRUE(match_.RunUntil([&] { return Anna().HasModifier("Braced"); }, 2));
    Request("Tank001Meltdown");
    match_.Run(2);
    EXPECT_FALSE(Anna().HasModifier("Braced"));
    EXPECT_TRUE(Anna().AutoAttack()->AutoAttackEnabled());
}

TEST_F(TankSkills, AnOrderDuringAWindUpHoldsAfterIt) {
    Begin("Tank002");
    Place(Bert(), {4, 0, 0});
    const auto shots = Anna().OnAutoAttack.Subscribe([&](auto&&...) { EXPECT_FALSE(Anna().HasModifier("Braced")); });
    for (const bool attack : {true, false}) {
        Anna().OrderAttack(&Bert(), !attack);
        Anna().Skills()[3].Skill()->SetCooldownFinishedTime(0);
        Request("Tank002Quake");
        ASSERT_TRUE(Anna().HasModifier("Braced"));
        EXPECT_EQ(anna_->Last<ToClient::UnitAutoAttack>().EnableAutoAttacks, !attack) << "else he could not change it";
        FromClient::ActivateUnitAutoAttack order;
        if (attack) order.TargetInstanceId = Bert().InstanceId();
        order.EnableAutoAttacks = attack;
        anna_->Command(order);
        match_.Run(2);
        EXPECT_FALSE(Anna().HasModifier("Braced"));
        EXPECT_EQ(Anna().AutoAttack()->AutoAttackEnabled(), attack);
    }
}

TEST_F(TankSkills, WhoHammersOnAButtonStartsItsSkillAndDoesNotCallItOff) {
    Begin();
    for (const char* skill : {"Tank024DigIn", "Recall"}) {
        const std::string modifier = skill == std::string("Recall") ? "Recalling" : "DugIn";
        for (int tap = 0; tap < 5; ++tap, match_.Run(0.4)) Request(skill);
        EXPECT_TRUE(Anna().HasModifier(modifier));
        match_.Run(0.2);
        Request(skill);
        EXPECT_FALSE(Anna().HasModifier(modifier));
    }
}

TEST_F(TankSkills, TheFurnaceBurnsNeighboursAndHitsGiveHeat) {
    Begin("Tank008");
    IgnoreResistances();
    Place(Bert(), {6, 0, 0});
    match_.Run(3.1);
    EXPECT_NEAR(Shown(CombatMessageType::Damage, Bert()), 3 * 22, 0.5);
    Attack(Bert());
    ASSERT_TRUE(match_.RunUntil([&] { return Anna().Tokens() > 0; }, 2));
    EXPECT_EQ(Anna().Tokens(), 6);
}

TEST_F(TankSkills, TheHookDragsItsCatchAndAChargeThrowsItAside) {
    Begin("Tank002");
    Place(Bert(), {20, 0, 0});
    Request("Tank002Hook");
    match_.Run(2.5);
    EXPECT_NEAR(Distance(Anna().Position(), Bert().Position()), 6, 0.5);

    Place(Anna(), {});
    Place(Bert(), {10, 0, -2});
    FromClient::ActivateUnitSkill far;
    far.SkillId = "Tank002Charge";
    far.TargetPosition = Start + Vector3{500, 80, 0};
    anna_->Command(far);
    match_.Run(1.5);
    EXPECT_NEAR(Anna().Position().X, Start.X + 20, 1);  // its range
    EXPECT_NEAR(Distance(Bert().Position().Flat(), (Start + Vector3{10, 0, -2}).Flat()), 6, 0.6);
}

TEST_F(TankSkills, ATowEndsWhenItsCatchGetsFreeAndWhenItsTankDies) {
    Begin("Tank002", "Tank005");
    const std::function<void()> ends[] = {
        [&] {
            const auto bulwark = Engine::Resources::Load<Core::ModifierSpecification>("GameData/Modifiers/Bulwark");
            Bert().AddModifier(*bulwark, Bert());
            match_.Step();
        },
        [&] {
            FromClient::ActivateUnitSkill skip;
            skip.SkillId = "Tank005Skip";
            skip.TargetPosition = Bert().Position() + Vector3{0, 0, 10};
            bert_->Command(skip);
            EXPECT_TRUE(match_.RunUntil([&] { return Bert().Position().Z > Start.Z + 8; }, 1));
        },
        [&] { Hurt(Anna(), Bert(), 1e6); },
    };
    for (const auto& end : ends) {
        SCOPED_TRACE(&end - ends);
        Bert().RemoveModifier("Bulwark");
        Place(Bert(), {20, 0, 0});
        for (const UnitSkillSlot& slot : Anna().Skills()) slot.Skill()->SetCooldownFinishedTime(0);
        Request("Tank002Hook");
        ASSERT_TRUE(match_.RunUntil([&] { return Bert().Position().X < Start.X + 17; }, 2));
        end();
        const Vector3 free = Bert().Position();
        match_.Run(1);
        EXPECT_LT(Distance(Bert().Position(), free), 0.5f);
        EXPECT_TRUE(match_.Service().All<ServerLinkedEffect>().empty());
    }
}

TEST_F(TankSkills, WhoDiesWhileHisHookFliesDragsNobody) {
    Begin("Tank002");
    Place(Bert(), {20, 0, 0});
    const Vector3 stand = Bert().Position();
    Request("Tank002Hook");
    Hurt(Anna(), Bert(), 1e6);
    match_.Run(3);
    EXPECT_LT(Distance(Bert().Position(), stand), 0.5f);
}

TEST_F(TankSkills, WhoIsKilledByTheHookAndBoughtBackIsNotDragged) {
    Begin("Tank002");
    Place(Bert(), {20, 0, 0});
    Bert().SetHullPoints(1);
    Request("Tank002Hook");
    ASSERT_TRUE(match_.RunUntil([&] { return Bert().IsDead(); }, 2));
    EXPECT_TRUE(match_.Service().All<ServerLinkedEffect>().empty());
    EXPECT_LT(DriftOfBertBoughtBack(), 0.2f);
}

TEST_F(TankSkills, TheVirusHopsTwiceAndNeverBack) {
    Begin("Tank006");
    const ServerDestructibleObject* others[] = {&SpawnEnemy({16, 0, -6}), &SpawnEnemy({24, 0, -2}),
                                                &SpawnEnemy({31, 0, 3})};
    Request("Tank006Virus");
    match_.Run(1.4);
    EXPECT_EQ(anna_->Received<ToClient::CombatInfo>(Bert().InstanceId()).size(), 1u);
    EXPECT_TRUE(others[0]->HasModifier("Jamming"));
    EXPECT_TRUE(others[1]->HasModifier("Jamming"));
    match_.Run(1);
    EXPECT_EQ(others[2]->HullPoints(), others[2]->MaxHullPoints());
}

TEST_F(TankSkills, NobodyDrainsATower) {
    Begin("Tank006");
    const auto tower = match_.Spawn("TowerDefense", Team::Team02, Start + East * 15);
    match_.Step(2);
    Request("Tank006Siphon", tower.get());
    EXPECT_EQ(anna_->Last<ToClient::ShowSystemMessage>().Message, ToClient::SystemMessage::InvalidTarget);
}

TEST_F(TankSkills, ASkillThatAimsWhileAnotherEndsIsNotLostToTheAttack) {
    Begin("Tank001");
    const ServerDestructibleObject& behind = SpawnEnemy(East * -20);
    Attack(Bert());
    match_.Run(0.5);
    Request("Tank001Meltdown");  // ceases fire for 0.6 s
    match_.Run(0.5);
    Request("Tank001Pool", &behind);
    match_.Run(4);
    EXPECT_FALSE(Anna().Skills()[1].Skill()->Ready());
    EXPECT_EQ(Anna().AutoAttack()->Target(), &Bert());
    const float hull = Bert().HullPoints();
    match_.Run(2);
    EXPECT_LT(Bert().HullPoints(), hull) << "he is attacked again";
}

TEST_F(TankSkills, ADroneIsSentAfterAnotherDroneButNotAfterATowerOrAnEffect) {
    Begin("Tank009");
    for (const char* target : {"TowerDefense", "TimeWell", "HarrierDrone"}) {
        const auto object = match_.Spawn(target, Team::Team02, Start + East * 15);
        match_.Step(2);
        anna_->Clear();
        const size_t units = SkillUnits();
        Request("Tank009Harrier", object.get());
        const bool isValid = object->Is<ServerSkillUnit>();
        EXPECT_EQ(SkillUnits(), units + isValid) << target;
        if (isValid) continue;
        EXPECT_EQ(anna_->Last<ToClient::ShowSystemMessage>().Message, ToClient::SystemMessage::InvalidTarget);
    }
}

TEST_F(TankSkills, TheEscortAttacksWithItsMasterAndOutlivesTheirTarget) {
    Begin("Tank009");
    Request("Tank009Escort");
    const auto escort = match_.Service().All<ServerSkillUnit>()[0];
    Attack(Bert());
    match_.Run(3);
    EXPECT_GT(DroneDamage(), 40);
    EXPECT_EQ(escort->DriveSpeed(), 32);

    Hurt(Bert(), Anna(), 1e6);
    Anna().MovementMotor()->SetTargetPoint(Start + East * 25);
    match_.Run(5);
    EXPECT_LT(Distance(escort->Position(), Anna().Position()), 8);
}

TEST_F(TankSkills, TheHarrierCirclesAndFiresUntilItsTargetGetsAway) {
    Begin("Tank009");
    Request("Tank009Harrier");
    const auto harrier = match_.Service().All<ServerSkillUnit>()[0];
    match_.Run(4);
    EXPECT_GT(DroneDamage(), 6 * 17);
    EXPECT_LT(Distance(harrier->Position(), Bert().Position()), 12);
    Bert().SetPosition({250, 0.05f, 290});
    match_.Step(2);
    EXPECT_TRUE(harrier->Destroyed());
}

TEST_F(TankSkills, DronesHitHarderWithTheirMastersSkills) {
    Begin("Tank009");
    IgnoreResistances();
    Anna().AddModifier(Author<Core::ModifierSpecification>("Brilliant", R"(
        <ModifierSpecification ModifierNature="Friendly">
          <FloatAttributeModifierList>
            <FloatAttributeModifierEntry Attribute="AbilityDamageMultiplier" FixValue="1"/>
          </FloatAttributeModifierList>
        </ModifierSpecification>)"),
                       Anna());
    Request("Tank009Harrier");
    ASSERT_TRUE(match_.RunUntil([&] { return DroneDamage() > 0; }, 4));
    EXPECT_NEAR(DroneDamage(), 2 * 24, 0.5);
}

TEST_F(TankSkills, AStationIsRammedAndDoesNotBarTheWay) {
    Begin("Tank002");
    const auto station = As<ServerUnit>(match_.Spawn("RepairStation", Team::Team02, Start + East * 10));
    Place(Bert(), {50, 0, 0});
    match_.Step(2);
    Request("Tank002Charge");
    match_.Run(1.5);
    EXPECT_LT(station->HullPoints(), station->MaxHullPoints());
    EXPECT_NEAR(Anna().Position().X, Start.X + 20, 1);
}

TEST_F(TankSkills, TheStationFightsWhileNobodyNeedsItAndStopsWhenItIsDestroyed) {
    Begin("Tank009");
    IgnoreResistances();
    Request("Tank009Station");
    match_.Run(2.5);
    EXPECT_NEAR(Shown(CombatMessageType::Damage, Bert()), 2 * 65, 0.5);
    Hurt(*match_.Service().All<ServerSkillUnit>()[0], Bert(), 1e6);
    match_.Run(3);
    EXPECT_NEAR(Shown(CombatMessageType::Damage, Bert()), 2 * 65, 0.5);
    EXPECT_EQ(SkillUnits(), 0u);
}

// ---- What all tanks have ----

TEST_F(TankSkills, RecallBringsHomeWhereTheBaseRepairs) {
    match_.KeepOnlyMapObjects([](const auto& record) { return dynamic_cast<const Core::BaseSpecification*>(&record); });
    Begin();
    Hurt(Anna(), Bert(), 1000);
    match_.Step(2);
    EXPECT_FALSE(Anna().IsInBase());
    Anna().MovementMotor()->SetTargetDirection(-East);
    match_.Run(0.5);
    Request("Recall");
    EXPECT_EQ(
        anna_->Last<ToClient::StartTankChanneling>().EndTick - anna_->Last<ToClient::StartTankChanneling>().StartTick,
        6u * 32);
    match_.Run(6.5);
    EXPECT_TRUE(Anna().IsInBase());
    match_.Run(9);
    EXPECT_EQ(Anna().HullPoints(), Anna().MaxHullPoints());

    Hurt(Anna(), Bert(), 1e6);
    ASSERT_TRUE(match_.RunUntil([&] { return Anna().IsAlive(); }, 30));
    match_.Run(1);
    EXPECT_TRUE(Anna().IsInBase());
}

TEST_F(TankSkills, RecallIsBrokenOffByAnythingThatHappens) {
    Begin();
    const std::function<void()> events[] = {
        [&] { Hurt(Anna(), Bert(), 1); },
        [&] { Request("Recall"); },
        [&] { Request("Tank024Tremor"); },
        [&] { Attack(Bert()); },
        [&] { Anna().MovementMotor()->SetTargetPoint(Start - East * 2); },
        [&] { Afflict(Anna(), "InterruptRecall"); },
    };
    for (const auto& event : events) {
        SCOPED_TRACE(&event - events);
        Request("Recall");
        match_.Run(1);
        ASSERT_TRUE(Anna().HasModifier("Recalling"));
        event();
        match_.Run(2);
        EXPECT_FALSE(Anna().HasModifier("Recalling"));
        EXPECT_EQ(Anna().ActiveSkillInterruptTaskCounter(), 0);
        EXPECT_LT(Distance(Anna().Position(), Start), 5);
    }
}

TEST_F(TankSkills, ConsumablesAndSuppliesAreUsedUp) {
    Begin();
    Hurt(Anna(), Bert(), 1e6);  // the dead may buy anywhere
    Anna().SetCredits(1000);
    ASSERT_TRUE(Anna().BuySellItem("RepairKit", 0, true));
    Anna().SetHullPoints(100);
    Request("RepairKit");
    match_.Run(7);
    EXPECT_NEAR(Anna().HullPoints(), 100 + 0.3f * 1400 + 7 * 4, 80);
    EXPECT_FALSE(Anna().HasHealingConsumable());

    Anna().Supply().Replace(Engine::Resources::Load<Core::SkillSpecification>("GameData/Supplies/Supply002"), 0);
    for (int use = 0; use < 4; ++use) {
        if (Anna().Supply().Skill()) Anna().Supply().Skill()->SetCooldownFinishedTime(0);
        Request("Supply002");
    }
    EXPECT_EQ(SkillUnits(), 3u);
    Anna().MovementMotor()->SetTargetPoint(Anna().Position() + East * 15);
    match_.Run(4);
    EXPECT_LT(Distance(match_.Service().All<ServerSkillUnit>()[0]->Position(), Anna().Position()), 8);
}

TEST_F(TankSkills, TheLastLevelsOfItemsBringTheirAbilities) {
    Begin();
    for (const char* item :
         {"MaterialExtractor", "PiercingShells", "LayeredPlating", "TwinTurbine", "SensorArray", "FireControl"}) {
        const std::string id = std::string("GameData/Modifiers/") + item + "Level3";
        Anna().AddModifier(*Engine::Resources::Load<Core::IModifierSpecification>(id), Anna());
    }
    Attack(Bert());
    ASSERT_TRUE(match_.RunUntil([&] { return Bert().HasModifier("BrokenTracks"); }, 2));
    const float speed = Bert().DriveSpeed();
    const auto slowed = Engine::Resources::Load<Core::ModifierSpecification>("GameData/Modifiers/Slowed");
    Bert().AddModifier(*slowed, Anna(), 3);
    EXPECT_LT(Bert().DriveSpeed(), speed) << "the slow of a skill still counts";
    Anna().AddDamage({.Source = Bert().Shared()}, {1, Common::DamageType::Ability});
    EXPECT_TRUE(Anna().HasModifier("Shielded"));
    Request("Tank024SiegeRound");
    EXPECT_TRUE(match_.RunUntil([&] { return Anna().HasModifier("Boosted"); }, 1));

    const uint32_t ready = Anna().Skills()[0].Skill()->CooldownFinishedTime();
    Hurt(Bert(), Anna(), 1e6);
    match_.Step();
    EXPECT_EQ(Anna().Skills()[0].Skill()->CooldownFinishedTime(), ready - 4 * 32);
    EXPECT_THAT(anna_->Received<ToClient::CombatInfo>(Anna().InstanceId()),
                testing::Contains(testing::Field(&ToClient::CombatInfo::Value, 50)));
    EXPECT_TRUE(Anna().HasModifier("HotStreak"));
}

TEST_F(TankSkills, ReactiveArmorIsNotReadyAgainWhenItsItemIsSoldAndBoughtBack) {
    Begin();
    const auto item = Engine::Resources::Load<Core::IModifierSpecification>("GameData/Modifiers/LayeredPlatingLevel3");
    const auto shieldsFromAHit = [&] {
        Anna().AddDamage({.Source = Bert().Shared()}, {1, Common::DamageType::Ability});
        return Anna().HasModifier("Shielded");
    };
    Anna().AddModifier(*item, Anna());
    ASSERT_TRUE(shieldsFromAHit());
    Anna().RemoveModifier(item->Id, 1);
    match_.Run(4);
    Anna().AddModifier(*item, Anna());
    EXPECT_FALSE(shieldsFromAHit());
}

TEST_F(TankSkills, TheSmokeLauncherHidesItsTankUntilItFires) {
    Begin();
    Anna().SetCredits(1400);
    ASSERT_TRUE(Anna().BuySellItem("SmokeLauncher", 3, true));
    Request("SmokeCloud");
    ASSERT_TRUE(Anna().HasModifier("Cloak"));
    Attack(Bert());
    EXPECT_TRUE(match_.RunUntil([&] { return !Anna().HasModifier("Cloak"); }, 2));
}

TEST_F(TankSkills, ARespawnIsShownAsAnArrival) {
    Begin();
    Hurt(Anna(), Bert(), 1e6);
    ASSERT_TRUE(match_.RunUntil([&] { return !Anna().IsDead(); }, 60));
    match_.Run(1);
    EXPECT_THAT(anna_->Received<ToClient::AddUnitEffect>(Anna().InstanceId()),
                testing::ElementsAre(testing::Field(&ToClient::AddUnitEffect::EffectId, "Arrival")));
}

TEST_F(TankSkills, AShotGivesAwayWhoFiresFromAHideout) {
    Begin();
    Place(Bert(), East * 16);
    match_.Spawn("MiddleHideoutTeam01", Team::TeamNeutral, Start);
    match_.Run(0.5);
    EXPECT_FALSE(Anna().IsVisible(Team::Team02));
    Attack(Bert());
    EXPECT_TRUE(match_.RunUntil([&] { return Anna().IsVisible(Team::Team02); }, 2));
    Anna().AutoAttack()->SetTarget(nullptr);
    EXPECT_TRUE(match_.RunUntil([&] { return !Anna().IsVisible(Team::Team02); }, 4));
}

TEST_F(TankSkills, ResearchesReachTheWholeTeamAndStopAtTheirLimits) {
    Begin();
    const auto research = [&](const std::string& id) {
        Anna().Skills()[0].Replace(Engine::Resources::Load<Core::SkillSpecification>("GameData/Research/" + id), 0);
        Anna().ActivateUnitSkill(*Anna().Skills()[0].Skill());
    };
    Bert().SetPosition({250, 0.05f, 398});
    research("Overdrive");
    research("GlobalScan");
    match_.Step();
    EXPECT_TRUE(Anna().HasModifier("Overdriven"));
    EXPECT_FALSE(Bert().HasModifier("Overdriven"));
    EXPECT_TRUE(Bert().IsVisible(Team::Team01));

    for (int i = 0; i < 6; ++i) research("SentryCount");
    research("ObserverSpotUpgrade");
    EXPECT_EQ(match_.Service().GetSentryCount(Team::Team01), 4);
    EXPECT_EQ(match_.Service().GetCapturableObjectLevel(Common::CapturableObjectType::ObserverSpot, Team::Team01), 1);
    EXPECT_EQ(match_.Service().GetSentryCount(Team::Team02), 1);
}

}  // namespace
}  // namespace Vornholt::Game::Server
