/*
 * Runs small XML graphs on Anna's skill slot and checks what their tasks do to the match, the
 * clients and the shared output variables. Most tests build a graph as a string, start it with Run
 * and then read the number, object, vector or list it left behind. Those outputs outlast a single
 * skill, so a test may start several graphs and must allow for what earlier ones wrote. Errors a
 * graph is meant to raise are announced before it starts. Waiting is measured in ticks, 32 to the
 * second.
 */
#include "game/server/skills/skill_world.h"
#include "game/server/skills/tasks/map_object_events.h"
#include "protocol/match/server_to_client/announcements.h"
#include "protocol/match/server_to_client/tutorial.h"

// Events, functions, behaviour trees, expressions, and the tasks that game modes and tutorials are made of.
namespace Vornholt::Game::Server {
namespace {

using Common::Team;

class ScriptTasks : public SkillWorld {
protected:
    ScriptTasks() { Begin(); }

    // Runs a graph that stores the expression in Out#number and reads it straight back, with no
    // tick in between. It overwrites whatever the counter held.
    float Evaluate(const std::string& expression) {
        Run("<SkillFloatSetTaskSpecification ResultFloat='Out#number'><SetValue>" + expression +
            "</SetValue></SkillFloatSetTaskSpecification>");
        return Number();
    }
};

// ---- Events ----

TEST_F(ScriptTasks, EachKindOfEventFiresOnlyForWhatItNames) {
    std::vector<std::string> fired;
    std::vector<Engine::Subscription> subscriptions;
    // Listens to every kind there is, so an event that fires when it should not is caught as well
    // as one that is missing.
    for (const Engine::EnumMember& kind : Engine::MembersOf<MapObjectEventType>) {
        subscriptions.push_back(SubscribeToEvent(static_cast<MapObjectEventType>(kind.Value), Anna(),
                                                 [&](const Occurrence&) { fired.emplace_back(kind.Name); }));
    }
    const Cause bert{.Source = Bert().Shared()}, anna{.Source = Anna().Shared()};
    // Unlike the modifiers made by Afflict, this one is not marked Friendly and is added with Bert
    // as its source, so protection against crowd control and hostile modifiers can reject it.
    const auto& slow = Author<Core::ModifierSpecification>(
        "Net", "<ModifierSpecification><BoolAttributeModifierList Entries='Immobilized'/></ModifierSpecification>");
    // The id is derived from the record's text, so different records do not overwrite each other.
    // The event is fired directly, without activating a skill, which leaves costs, targeting and
    // turret out of it.
    const auto cast = [&](const std::string& record, const SkillTarget& target = {}) {
        Anna().FireCastEvent(Author<Core::UserTriggeredSkillSpecification>(
                                 "Cast" + std::to_string(std::hash<std::string>()(record)), record),
                             target);
    };
    using enum Common::DamageType;
    // The cases share one Anna and one Bert and depend on their order: modifiers from earlier
    // cases stay on, and the last case revives the Anna killed just before it.
    const struct {
        std::function<void()> Act;
        // The complete set of expected kinds; an empty set means that nothing may fire.
        std::vector<std::string> Kinds;
    } cases[] = {
        {[&] {
             // The third value marks the damage as an auto attack. One hit then fires from the
             // specific kind to the general one, both before and after the damage.
             Anna().AddDamage(bert, {9, Basic, true});
         },
         {"OnBeforeAutoAttackDamage", "OnBeforeBasicDamage", "OnBeforeDamage", "OnAutoAttackDamage", "OnBasicDamage",
          "OnDamage"}},
        {[&] {
             Anna().AddDamage(bert, {9, Ability});
         },
         {"OnBeforeAbilityDamage", "OnBeforeDamage", "OnAbilityDamage", "OnDamage"}},
        {[&] {
             Anna().AddDamage(bert, {9, Pure});
         },
         {"OnBeforePureDamage", "OnBeforeDamage", "OnPureDamage", "OnDamage"}},
        {[&] {
             // Anna is the dealer here, so she hears OnHit and none of the damage kinds. Without
             // the auto attack mark, OnAutoAttackHit stays out too.
             Bert().AddDamage(anna, {9, Basic});
         },
         {"OnHit"}},
        {[&] {
             // Kills Bert, whom later cases still use as a source and target.
             Bert().AddDamage(anna, {1e6, Basic, true});
         },
         {"OnHit", "OnAutoAttackHit", "OnKill"}},
        {[&] { Anna().Repair(bert, 5), Anna().Discharge(bert, 5); }, {"OnRepair", "OnDischarge"}},
        {[&] { Anna().Recharge(bert, 5), Anna().AddTokens(bert, 5); }, {"OnRecharge", "OnTokensAdded"}},
        {[&] { cast("<UserTriggeredSkillSpecification/>", {.TargetUnit = Bert().Shared()}); },
         {"OnCast", "OnCastSkill", "OnCastOnEnemyUnit"}},
        {[&] { cast("<RecallSkillSpecification/>", {.TargetUnit = Anna().Shared()}); }, {"OnCast", "OnCastRecall"}},
        {[&] { cast("<SupplySpecification/>"); }, {"OnCast", "OnCastSupply"}},
        {[&] { cast("<AccessorySpecification Type='Consumable'/>"); },
         {"OnCast", "OnCastAccessory", "OnCastConsumable"}},
        {[&] { cast("<AccessorySpecification Type='Attachment'/>"); },
         {"OnCast", "OnCastAccessory", "OnCastAttachment"}},
        {[&] { Anna().FireUnitSkillPrevented({Anna().Shared()}), Anna().FireCrowdControlRejected({}); }, {}},
        {[&] { Anna().FireUnitSkillPrevented({Bert().Shared()}); }, {"OnEnemyUnitSkillPrevented"}},
        {[&] { Afflict(Anna(), "PreventCrowdControl"), Anna().AddModifier(slow, Bert()); },
         {"OnCrowdControlPrevented"}},
        {[&] { Afflict(Anna(), "ImmutableAgainstHostileModifier"), Anna().AddModifier(slow, Bert()); },
         {"OnModifierRejected", "OnHostileModifierRejected"}},
        {[&] { Afflict(Anna(), "InterruptAll Anchored"), match_.Step(); },
         {"OnInterruptSkills", "OnInterruptRecall", "OnInterruptAccessories", "OnAnchored"}},
        {[&] {
             // The kinds named Before still fire for blocked damage; only those that follow the
             // damage are replaced by their Blocked forms.
             Afflict(Anna(), "InvincibleAgainstBasicDamage"), Anna().AddDamage(bert, {9, Basic, true});
         },
         {"OnBeforeAutoAttackDamage", "OnBeforeBasicDamage", "OnBeforeDamage", "OnDamageBlocked",
          "OnAutoAttackDamageBlocked", "OnBasicDamageBlocked"}},
        {[&] {
             // Pure damage gets past the protection against basic damage that the previous case
             // left on her.
             Anna().AddDamage(bert, {1e6, Pure});
         },
         {"OnBeforePureDamage", "OnBeforeDamage", "OnPureDamage", "OnDamage", "OnDeath", "OnKilled"}},
        {[&] { Anna().SetHullPoints(1), Anna().SetTeam(Team::Team02); }, {"OnRevive", "OnTeamChanged"}},
    };
    for (const auto& event : cases) {
        fired.clear();
        event.Act();
        // The order of events within a case is not checked. Since event refers to the array
        // element itself, the pointer difference gives the index of the failing case.
        EXPECT_THAT(fired, testing::UnorderedElementsAreArray(event.Kinds)) << "case " << &event - cases;
    }
}

TEST_F(ScriptTasks, AWaitingTaskPassesOnWhatHappenedAtMostOncePerCooldown) {
    // The task between listening and counting is a channel without a duration, so passing on an
    // event does not end the wait.
    auto& skill = Run(R"(
        <SkillWaitForMapObjectEventTaskSpecification MapObject="Graphs/Cast#caster" WaitEvent="OnDamage" EventCooldownSec="0.5"
            InterruptEvent="Graphs/Cast#interrupt">
          <EventMapObjectSignal>
            <SkillMapObjectEventSpecification TriggerObject="Out#object" FloatParameter1="Out#number">
              <Task><SkillChannelingTaskSpecification/></Task>
            </SkillMapObjectEventSpecification>
          </EventMapObjectSignal>
        </SkillWaitForMapObjectEventTaskSpecification>)");
    Hurt(Anna(), Bert(), 7);
    // The cooldown of 0.5 seconds is 16 ticks. After 15 the hit for 8 is still swallowed, and one
    // tick later the hit for 9 gets through.
    match_.Step(15);
    Hurt(Anna(), Bert(), 8);
    EXPECT_EQ(Number(), 7);
    EXPECT_EQ(Out<ServerMapObject>("object"), Bert().Shared());
    match_.Step();
    Hurt(Anna(), Bert(), 9);
    skill.Interrupt();
    // Lets the cooldown from the hit for 9 run out, so that silence on the next hit can only come
    // from the interrupt.
    match_.Run(1);
    Hurt(Anna(), Bert(), 10);
    EXPECT_EQ(Number(), 9);
}

TEST_F(ScriptTasks, AConvertedSignalRelaysOnlyWhileItsScopeLasts) {
    // The signal is scoped to the skill and outlives one run, while the converter is scoped to the
    // execution. Firing the signal counts once and also ends the channel, which frees the skill
    // for the next activation.
    auto& skill = Equip("TargetingType='Direct'", R"(
        <SkillChannelingTaskSpecification>
          <InterruptEvent>
            <SkillMapObjectEventToSkillEventConverterSpecification Task="Out#count" Context="SkillExecution">
              <SourceVariableSpecification><SkillMapObjectEventSpecification id="signal" Context="Skill"/></SourceVariableSpecification>
            </SkillMapObjectEventToSkillEventConverterSpecification>
          </InterruptEvent>
        </SkillChannelingTaskSpecification>
        <SkillFireMapObjectEventTaskSpecification Event="#signal"/>)");
    for (int run = 1; run <= 3; ++run) {
        skill.Activate({});
        match_.Step(4);
        // A converter left over from an earlier run would count as well: the second run would then
        // add 2 and give 3 in place of 2.
        EXPECT_EQ(Number(), run);
    }
}

// ---- Graphs within graphs ----

TEST_F(ScriptTasks, AFunctionGetsItsArgumentsAndGivesItsResultWhenItHasFinished) {
    // The result starts at -1, a value the calculation cannot give for 2.5, so the state before
    // and after the channel can be told apart.
    Author("Twice", R"(
        <DefineFunctionTaskSpecification>
          <Arguments><FloatVariableSpecification id="value"/></Arguments>
          <ReturnValues><FloatVariableSpecification id="result" initialValue="-1"/></ReturnValues>
          <NextTask>
            <SkillChannelingTaskSpecification ChannelingDurationSec="1"/>
            <SkillFloatCalculationTaskSpecification Left="#value" Operation="Multiply" Right="2" Result="#result"/>
          </NextTask>
        </DefineFunctionTaskSpecification>)");
    // Count stands behind the call, so it shows when the graph goes on after the function.
    const auto call = [&](const std::string& argument) {
        Run("<StartFunctionTaskSpecification FunctionTask='Twice' ReturnValues='Out#number'><Arguments>" + argument +
            "</Arguments></StartFunctionTaskSpecification>" + Count);
    };
    call("<FloatVariableSpecification initialValue='2.5'/>");
    // The initial result already shows while the function channels, and Count has not run, or this
    // would be 0.
    EXPECT_EQ(Number(), -1);
    match_.Run(1.1);
    // 2.5 * 2 = 5 is written first and then counted up once. A Count that ran too early would be
    // overwritten and leave 5.
    EXPECT_EQ(Number(), 5 + 1);

    match_.ExpectError("variable type not supported IntVariableSpecification");
    call("<IntVariableSpecification/>");
    // A call that fails on its arguments must not leave the skill stuck in its activation.
    EXPECT_TRUE(Anna().Skills()[0].Skill()->Ready());
}

TEST_F(ScriptTasks, ANestedGraphRunsAtLevelZeroWithTheInputsGiven) {
    // The nested graph is given Bert as its source and a fixed position, both different from what
    // the outer cast supplies, so inherited inputs would be noticed.
    Run(R"(<StartSkillGraphSpecification InputSourceObject="Graphs/Cast#target" InputTargetPosition="1 2 3">
             <InitialStep>
               <InitialSkillTaskSpecification OutputSourceUnit="Out#object" OutputTargetPositionDirect="Out#vector"
                   OutputLevel="Graphs/Cast#level"/>
               <SkillIntSetTaskSpecification SetValue="Graphs/Cast#level" ResultFloat="Out#number"/>
             </InitialStep>
           </StartSkillGraphSpecification>)" +
        Count);
    EXPECT_EQ(Out<ServerMapObject>("object"), Bert().Shared());
    EXPECT_EQ(Out<Vector3>("vector"), (Vector3{1, 2, 3}));
    // The outer skill is at level 1. Had the nested graph inherited that, the count behind it
    // would give 2.
    EXPECT_EQ(Number(), 0 + 1);
}

// ---- Behaviour trees ----

TEST_F(ScriptTasks, TreesRunWhatTheirBranchesChoose) {
    // These three are leaves: one that counts, one that fails and one that succeeds. The last two
    // carry no task.
    const std::string count = "<ActionNodeSpecification Task='Out#count'/>",
                      no = "<ActionNodeSpecification Result='false'/>", yes = "<ActionNodeSpecification/>";
    const auto running = [](const std::string& task) {
        return "<ActionNodeSpecification><Task>" + task + "</Task></ActionNodeSpecification>";
    };
    // 9 seconds is far beyond the 12 ticks a case lasts, so this leaf stays running until the tree
    // is interrupted.
    const std::string wait = running("<SkillChannelingTaskSpecification ChannelingDurationSec='9'/>");
    // No object is named, so the task raises the error expected below; the tree has to treat that
    // as a failed action.
    const std::string fail = running("<SkillSetAttributeTaskSpecification/>");
    // Fires the same event that the tree names as its InterruptEvent, so the tree is stopped from
    // inside.
    const std::string stop = running("<SkillFireEventTaskSpecification Event='Graphs/Cast#interrupt'/>");
    const auto node = [](const std::string& kind, const std::string& children) {
        return "<" + kind + "NodeSpecification><Children>" + children + "</Children></" + kind + "NodeSpecification>";
    };
    // The number is how often the counting leaf starts in 8 ticks. At two ticks a time that is 4,
    // which requires the tree to begin again whenever it finishes. With the waiting leaf behind
    // it, the sequence never gets round again and the number is 1.
    const std::pair<std::string, float> cases[] = {
        // An action takes two ticks: one to start, one to answer.
        {node("Sequence", yes + count), 4},
        {node("Sequence", no + count), 0},
        {node("Sequence", "<item/><item/>" + count + wait), 1},
        {node("Sequence", fail + count), 0},
        {node("Selector", no + count), 4},
        {node("Selector", yes + count), 0},
        {node("Parallel", wait + no + count), 4},
        {node("Sequence", node("Parallel", no + yes) + count), 4},
        {node("Parallel", count + stop + count), 1},
    };
    match_.ExpectError("SkillSetAttributeTask can only be applied to IServerUnit.");
    for (const auto& [tree, runs] : cases) {
        // The counter keeps its value across cases, so only the difference belongs to this tree.
        const float before = Number();
        auto& skill =
            Run("<SkillStartBehaviorTreeTaskSpecification InterruptEvent='Graphs/Cast#interrupt'><BehaviorTreeStart>"
                "<BehaviorTreeStartTaskSpecification><Child>" +
                tree +
                "</Child></BehaviorTreeStartTaskSpecification>"
                "</BehaviorTreeStart></SkillStartBehaviorTreeTaskSpecification>");
        match_.Step(8);
        skill.Interrupt();
        // These further ticks would raise the difference if the tree went on after its interrupt.
        match_.Step(4);
        EXPECT_EQ(Number() - before, runs) << tree;
    }
}

// ---- Expressions ----

TEST_F(ScriptTasks, AttributesAreReadAndWrittenThroughVariables) {
    // The same converter serves as a source when read and as a destination when written.
    const auto of = [](const std::string& type, const std::string& object) {
        return "<MapObjectFloatConverterSpecification Type='" + type + "' SourceVariableSpecification='" + object +
               "'/>";
    };
    EXPECT_EQ(Evaluate(of("Armor", "Graphs/Cast#target")), Bert().Armor());
    EXPECT_EQ(Evaluate(of("DominationLossPerSec", "Graphs/Cast#target")), 0);
    // Nothing has set Out#object in this test; reading an attribute of no object gives 0 and
    // raises no error.
    EXPECT_EQ(Evaluate(of("HullPoints", "Out#object")), 0);

    const auto write = [&](const std::string& variable) {
        Run("<SkillFloatSetTaskSpecification SetValue='77'><ResultFloat>" + variable +
            "</ResultFloat></SkillFloatSetTaskSpecification>");
    };
    write(of("EnergyPoints", "Graphs/Cast#target"));
    // Reads the value back through a different task, so a converter that merely remembered its own
    // write would not pass.
    Run("<SkillGetMapObjectAttributeTaskSpecification MapObject='Graphs/Cast#target' Attribute='EnergyPoints' "
        "Result='Out#number'/>");
    EXPECT_EQ(Number(), 77);
    // Armor was readable above but cannot be written.
    match_.ExpectError("not supported");
    write(of("Armor", "Graphs/Cast#target"));
}

TEST_F(ScriptTasks, ListsAreFilteredByPriorityAndCombined) {
    // Gives four distinct distances from Anna: herself 0, the ally 5, the drone 8 and Bert 10, so
    // sorting by distance has one right answer.
    const auto ally = match_.Spawn("Tank002", Team::Team01, Start + Vector3{0, 0, 5});
    const auto drone = match_.Spawn("ScoutDrone", Team::Team02, Start + Vector3{0, 0, -8});
    const auto anna = Anna().Shared(), bert = Bert().Shared();
    Author("Lists", R"(
        <SkillGraphLibrary>
          <ServerMapObjectListVariableSpecification id="all"/>
          <MapObjectListFilterSpecification id="ranked" SortBy="Distance" SourceVariableSpecification="#all"
              MapObjectVariableSpecification="Graphs/Cast#caster">
            <FilterEntry Types="Tanks NotSelf" Priority="1"/>
            <FilterEntry Types="Enemy" Priority="5"/>
          </MapObjectListFilterSpecification>
          <MapObjectListSortSpecification id="farFirst" OrderBy="DistanceDesc" SourceVariableSpecification="#all"
              ReferencePosition="Graphs/Cast#position"/>
          <style name="both" LeftVariableSpecification="#ranked" RightVariableSpecification="#farFirst"/>
          <MapObjectListOperationSpecification id="merged" Type="Merge" style="both"/>
          <MapObjectListOperationSpecification id="rest" Type="Exclude" style="both" LeftVariableSpecification="#all"
              RightVariableSpecification="#ranked"/>
        </SkillGraphLibrary>)");
    // Enemies have priority 5 and come first, nearest first: drone, then Bert. Bert also matches
    // the tank entry but is listed once, and Anna matches neither. Merge appends only what the
    // left list lacks, here Anna, and Exclude leaves just her.
    const std::pair<std::string, std::vector<MapObjectPtr>> cases[] = {
        {"ranked", {drone, bert, ally}},
        {"farFirst", {bert, drone, ally, anna}},
        {"merged", {drone, bert, ally, anna}},
        {"rest", {anna}},
    };
    // The search is repeated for each list, because Lists#all has to be filled in the same run
    // that reads it.
    for (const auto& [list, expected] : cases) {
        Run("<SkillSearchTargetsVariableTaskSpecification style='around' FoundMapObjects='Lists#all'/>"
            "<SkillMapObjectListSetTaskSpecification Result='Out#list' SetValue='Lists#" +
            list + "'/>");
        EXPECT_EQ(*Out<MapObjectList>("list"), expected) << list;
    }
}

// ---- Commands and the match ----

TEST_F(ScriptTasks, ASpawnedTankTakesOrdersAndDoesNotComeBack) {
    // Two units are offered and the skill's level 1 picks the second, Tank002, whose own skill is
    // then ordered. The move covers 7 units, from 235 to 228.
    Run(R"(<SkillSpawnUnitTaskSpecification style="spawn" skillUnitSpecifications="GameData/MapObjects/Tank001 GameData/MapObjects/Tank002"
               level="Graphs/Cast#level" spanLocation="235 0.05 230" spawnedUnit="Out#object"/>
           <SkillMovementCommandTaskSpecification unit="Out#object" position="228 0 230"/>
           <SkillActivateSkillCommandTaskSpecification Unit="Out#object" Skill="GameData/Skills/Tank002Bulwark"/>)");
    const auto tank = As<ServerTank>(Out<ServerMapObject>("object"));
    match_.Run(3);
    EXPECT_TRUE(tank->HasModifier("Bulwark"));
    EXPECT_NEAR(tank->Position().X, 228, 1.5);
    Hurt(*tank, Bert(), 1e6);
    // Leaves 10 seconds for a respawn that must not happen.
    match_.Run(10);
    EXPECT_TRUE(tank->IsDead());
}

TEST_F(ScriptTasks, ATutorialWaitsForItsPlayerAndFinishesTheMatch) {
    // Everything up to the interaction runs at once, so the credits are set when Run returns. The
    // interaction holds back the rest until the player answers. The finishing task stands twice to
    // cover finishing a match that is already over.
    Run(R"(<SkillMapObjectSendInteractionRequestTaskSpecification WaitForClientRequest="true"/>
           <SkillMostWantedGameMessageTaskSpecification amount="5"/>
           <SkillAddCreditsTaskSpecification mapObject="Graphs/Cast#caster" ManipulationOperation="Set" amount="1234"/>
           <SkillMapObjectInteractionTaskSpecification MapObject="Graphs/Cast#caster">
             <InteractionScript><InteractionScriptSpecification id="Welcome"/></InteractionScript>
           </SkillMapObjectInteractionTaskSpecification>
           <SkillSearchTargetsVariableTaskSpecification SearchRadius="inf" FoundMapObjects="Out#list"/>
           <SkillMostWantedGameMessageTaskSpecification mapObjects="Out#list" amount="-250.7"/>
           <SkillFinishMatchTaskSpecification/>
           <SkillFinishMatchTaskSpecification/>)");
    EXPECT_EQ(Anna().Credits(), 1234);
    match_.Run(1);
    EXPECT_EQ(anna_->Last<ToClient::TutorialEvent>().InteractionScriptId, "Welcome");
    // Covers two things: the first message names no map objects and does not reach Bert, and the
    // second is still held back after a full second.
    EXPECT_THAT(bert_->Received<ToClient::MostWantedMessage>(), testing::IsEmpty());
    anna_->Command(FromClient::TutorialResponseEvent{});
    match_.Step(2);
    // From -250.7 the sign is dropped and the fraction cut off; rounding would give 251.
    EXPECT_EQ(bert_->Last<ToClient::MostWantedMessage>().CreditsReward, 250);
    EXPECT_TRUE(match_.Service().MatchResult());
}

}  // namespace
}  // namespace Vornholt::Game::Server
