/*
 * Gives modifiers to a dummy or a tank, lets them stack, expire or be refused, and compares the
 * unit's values with the messages that clients received. The fixture starts the match and spawns a
 * Team01 dummy before the test body runs. A test fills in the record from NewModifier, adds it
 * together with the unit that causes it, and steps the match where time, sight or delivery
 * matters.
 */
#include "game/core/models/unit_effect_link.h"
#include "game/server/objects/battle_fixture.h"
#include "protocol/match/server_to_client/effects.h"
#include "protocol/match/server_to_client/skills.h"

namespace Vornholt::Game::Server {

using Core::AttributeType;
using Flag = Core::BoolAttributedModifierEntry;
using Operation = ToClient::UnitModifierUpdate::UpdateOperation;

class ModifierTest : public BattleTest {
protected:
    ModifierTest() {
        match.Play();
        unit = Spawn(NewDummy(), Team::Team01);
        match.Step();
    }

    std::shared_ptr<ServerUnit> unit;
};

TEST_F(ModifierTest, StacksUpToItsMaximumKeepsItsFirstLevelAndExpires) {
    auto& plating = NewModifier({{AttributeType::Armor, 10}});
    plating.MaxStackSizeLevels = {5, 9};
    plating.DurationSecLevels = {1, 2};
    unit->AddModifier(plating, *unit, 0, 4);
    // The modifier stays at level 0, whose maximum is 5, so 4 + 3 stacks are cut to 5 and not kept
    // as 7 under the 9 of level 1. Armor is then 5 * 10 = 50.
    unit->AddModifier(plating, *unit, 1, 3);
    EXPECT_EQ(unit->Armor(), 50);
    EXPECT_EQ(unit->GetModifierLevel(plating.Id), 0);
    unit->RemoveModifier(plating.Id, 1);

    match.Step(64);  // the duration is that of the last level
    EXPECT_EQ(unit->Armor(), 40);
    match.Step(2);
    EXPECT_EQ(unit->Armor(), 0);

    std::vector<std::pair<Operation, int32_t>> told;
    for (const auto* update : anna.Received<ToClient::UnitModifierUpdate>(unit->InstanceId()))
        told.emplace_back(update->Operation, update->CurrentStacks);
    EXPECT_EQ(told, (decltype(told){
                        {Operation::Add, 4}, {Operation::Update, 5}, {Operation::Update, 4}, {Operation::Remove, 0}}));
    EXPECT_THAT(bert.Received<ToClient::UnitModifierUpdate>(unit->InstanceId()), testing::IsEmpty());
}

TEST_F(ModifierTest, ARaisedMaximumRaisesTheValueAndItsEndOnlyClamps) {
    const auto& bulk = NewModifier({{AttributeType::HullPoints, 200}, {AttributeType::EnergyPoints, 20}});
    unit->SetHullPoints(900);
    unit->SetEnergyPoints(50);
    // The current values rise with their maximum, 900 + 200 and 50 + 20. Nothing is subtracted
    // when the modifier ends: 1100 is cut to the plain maximum of 1000, while 70 still fits and
    // stays.
    unit->AddModifier(bulk, *unit);
    EXPECT_EQ(unit->HullPoints(), 1100);
    EXPECT_EQ(unit->EnergyPoints(), 70);
    unit->RemoveModifier(bulk.Id);
    EXPECT_EQ(unit->HullPoints(), 1000);
    EXPECT_EQ(unit->EnergyPoints(), 70);
}

TEST_F(ModifierTest, BeingUnrejectableBeatsImmunityButNotTheWardAgainstCrowdControl) {
    int rejected = 0, prevented = 0;
    const auto rejections = unit->OnModifierRejected.Subscribe([&](auto&, auto&) { ++rejected; });
    const auto preventions = unit->OnCrowdControlPrevented.Subscribe([&](auto&, auto&) { ++prevented; });
    unit->AddModifier(NewModifier({}, {Flag::ImmutableAgainstHostileModifier, Flag::PreventCrowdControl}), *unit);

    auto &curse = NewModifier(), &mark = NewModifier(), &stun = NewModifier({}, {Flag::Immobilized});
    mark.unrejectable = stun.unrejectable = true;
    // Bert's tank as the source makes all three hostile. The immunity rejects curse but lets the
    // unrejectable mark pass. The ward stops stun although it is unrejectable, and that counts as
    // prevented, not as rejected.
    for (const auto* modifier : {&curse, &mark, &stun}) unit->AddModifier(*modifier, bert.Tank());
    EXPECT_FALSE(unit->HasModifier(curse.Id));
    EXPECT_TRUE(unit->HasModifier(mark.Id));
    EXPECT_FALSE(unit->HasModifier(stun.Id));
    EXPECT_EQ(rejected, 1);
    EXPECT_EQ(prevented, 1);
}

TEST_F(ModifierTest, TheEndOfOneMayRemoveAnotherThatEndsInTheSameTick) {
    auto &first = NewModifier(), &second = NewModifier();
    first.DurationSecLevels = second.DurationSecLevels = {0.5f};
    second.MaxStackSizeLevels = {0};  // counts as 1
    int removed = 0;
    const auto listener = unit->OnModifierRemoved.Subscribe([&](auto& self, auto&) {
        ++removed;
        // The end of first takes second away while both are due to expire. This also runs for the
        // removal of second itself and must then find nothing, or the count would pass 2.
        self.RemoveModifier(second.Id);
    });
    unit->AddModifier(first, *unit);
    unit->AddModifier(second, *unit);
    match.Run(1);
    EXPECT_EQ(removed, 2);
}

TEST_F(ModifierTest, DeathTakesOnlyThoseThatSaySo) {
    auto &buff = NewModifier(), &trait = NewModifier();
    trait.removeOnDeath = false;
    ServerTank& tank = anna.Tank();
    tank.AddModifier(buff, tank);
    tank.AddModifier(trait, tank);
    Kill(bert.Tank(), tank);
    // The tank is dead by now, so a modifier that death would remove must not take hold again
    // either.
    tank.AddModifier(buff, tank);
    EXPECT_FALSE(tank.HasModifier(buff.Id));
    EXPECT_TRUE(tank.HasModifier(trait.Id));
}

TEST_F(ModifierTest, TheOwnerOfANewUnitHearsOfThoseThatItHadBeforeItsCreationWasSent) {
    const auto& innate = NewModifier();
    IServerMapService& service = match.Service();
    const auto minion =
        As<ServerUnit>(NewDummy().CreateServerMapObject(service, {"minion", Team::Team01, Yard(0), {}}, nullptr));
    // Added before AddMapObject, so the owner can learn of it only from the list that follows the
    // creation.
    minion->AddModifier(innate, *minion);
    service.AddMapObject(minion, &anna.Player());
    match.Step(2);
    EXPECT_EQ(anna.Last<ToClient::UnitModifiers>(minion->InstanceId()).Modifiers.at(0).ModifierId, innate.Id);
}

TEST_F(ModifierTest, WhoSeesAnObjectLateGetsItsModifiersAndEachFollowingEffectOnce) {
    const auto& modifier = NewModifier();
    const auto* effect = match.Service().FindUnitEffectLink("RepairGlow");
    const Quaternion offset = Quaternion::Euler(0, 30, 0);
    unit->SetRotation(Quaternion::Euler(0, 90, 0));
    unit->AddModifier(modifier, *unit);
    unit->AddEffect(*effect, {.RotationOffset = offset, .FollowObject = true});

    const Vector3 home = bert.Tank().Position();
    bert.Tank().SetPosition(Yard(10));
    match.Step(2);
    bert.Tank().SetPosition(home);
    match.Step(2);
    EXPECT_EQ(bert.Last<ToClient::UnitModifiers>(unit->InstanceId()).Modifiers.at(0).ModifierId, modifier.Id);
    const auto effects = bert.Received<ToClient::AddUnitEffect>(unit->InstanceId());
    ASSERT_EQ(effects.size(), 1u);
    // The offset arrives relative to the unit, as 30, without the unit's own turn of 90 added to
    // it.
    EXPECT_EQ(effects[0]->RotationOffset, offset);
}

}  // namespace Vornholt::Game::Server
