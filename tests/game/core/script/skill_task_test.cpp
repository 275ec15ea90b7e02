/*
 * Runs small graphs and judges them by what they log, how often they report their end and what is
 * still alive afterwards. Time passes only through the map's ticks of 0.1 seconds, so each test
 * decides when a waiting task goes on. The tasks of a graph hold its context, and the tests
 * therefore use the context's use count, or a weak pointer to it, to see whether a graph is still
 * there. The later tests cover errors and graphs that call themselves.
 */
#include "game/core/script/skill_task.h"

#include <gmock/gmock.h>

#include "game/core/script/script_world.h"

namespace Vornholt::Game::Core {

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::StartsWith;

class SkillTaskTest : public ScriptWorld {};

/// A loop over ticks with a branch, an operator and an event.
TEST_F(SkillTaskTest, RunsAGraph) {
    // The counter starts at 0, and each round waits, adds one, logs and compares. While it is
    // below 3 the compare task leads back to "charge"; at 3 it fires the event and then logs
    // "reload". The start task stands outside the loop, so the counter is set to 0 only once.
    Write(R"(
        <SkillIntSetTaskSpecification id="start" SetValue="0">
          <ResultInt><IntVariableSpecification id="charges"/></ResultInt>
          <NextTask>
            <SkillChannelingTaskSpecification id="charge" ChannelingDurationSec="0.2"/>
            <SkillIntCalculationTaskSpecification Left="#charges" Operation="Add" Right="1" Result="#charges"/>
            <LogTaskSpecification EditorOnly="false" Logger="Siege">
              <Message>
                <StringOperationSpecification LeftVariableSpecification="charge ">
                  <RightVariableSpecification>
                    <VariableToStringConverterSpecification SourceVariableSpecification="#charges"/>
                  </RightVariableSpecification>
                </StringOperationSpecification>
              </Message>
            </LogTaskSpecification>
            <SkillIntCompareTaskSpecification Left="#charges" Operation="Smaller" Right="3" TrueTask="#charge">
              <FalseTask>
                <SkillFireEventTaskSpecification>
                  <Event>
                    <SkillEventSpecification>
                      <Task><LogTaskSpecification EditorOnly="false" Logger="Siege" Message="fire"/></Task>
                    </SkillEventSpecification>
                  </Event>
                </SkillFireEventTaskSpecification>
                <LogTaskSpecification EditorOnly="false" Message="reload"/>
              </FalseTask>
            </SkillIntCompareTaskSpecification>
          </NextTask>
        </SkillIntSetTaskSpecification>)");
    Run("start");
    // A round waits 0.2 seconds, which is two ticks, so after three ticks only the first round is
    // done.
    map.Pass(3);
    EXPECT_THAT(log, ElementsAre("Siege: charge 1"));
    // Ten more ticks leave time to spare after the third round and so also show that nothing
    // follows "reload".
    map.Pass(10);
    // The task of the event comes before the one after the firing, so firing runs its listeners at
    // once. The last message names no logger and appears under LogTask.
    EXPECT_THAT(log,
                ElementsAre("Siege: charge 1", "Siege: charge 2", "Siege: charge 3", "Siege: fire", "LogTask: reload"));
}

// ---- Who lives how long ----

constexpr const char* waitAndLog = R"(
    <SkillChannelingTaskSpecification id="start" ChannelingDurationSec="0.5">
      <NextTask><LogTaskSpecification EditorOnly="false" Message="done"/></NextTask>
    </SkillChannelingTaskSpecification>)";

TEST_F(SkillTaskTest, WaitingTasksNeedNobodyToHoldThem) {
    Write(waitAndLog);
    // The weak pointer keeps nothing alive, so from here on only the waiting graph can hold the
    // context.
    const std::weak_ptr<SkillTaskContext> context = Run("start");
    map.Pass(4);
    EXPECT_FALSE(context.expired());
    // The fifth tick completes the 0.5 seconds; the context is let go one tick later.
    map.Pass();
    EXPECT_THAT(log, ElementsAre("LogTask: done"));
    EXPECT_FALSE(context.expired()) << "the callback that completed a task may still be using it";
    map.Pass();
    EXPECT_TRUE(context.expired());
}

/// Skills, their owners, tasks and variables that hold each other in circles.
TEST_F(SkillTaskTest, AMatchThatEndsLeavesNothingBehind) {
    // The listener waits for one event kept at the skill and one kept at its owner, so the graph
    // is tied to both of them.
    Write(R"(
        <SkillFireEventTaskSpecification id="start">
          <Event><SkillEventSpecification id="event" Context="Skill"/></Event>
          <NextTask>
            <SkillEventListenerTaskSpecification EventIn="#event">
              <InterruptEvent><SkillEventSpecification Context="MapObject"/></InterruptEvent>
            </SkillEventListenerTaskSpecification>
          </NextTask>
        </SkillFireEventTaskSpecification>)");
    auto skill = std::make_shared<FakeSkill>();
    auto context = NewContext(skill);
    // This closes a circle: the skill holds the task, the task its context, and the context the
    // skill.
    skill->activeTask = Find<SkillTaskSpecification>("start").CreateSkillTask({nullptr, context});
    skill->activeTask->Start();
    const GenericVariableSpecification<IMapObject> target;
    for (IVariableContext* owner :
         std::initializer_list<IVariableContext*>{context.get(), skill->Owner(), skill.get()}) {
        using Container = GenericVariableContainer<std::shared_ptr<IMapObject>>;
        // The owner is stored as a value in the variables of the context, of the skill and of the
        // owner itself, which makes it hold itself.
        owner->Variables().Add(&target, std::make_shared<Container>(skill->owner), map.Scripts);
    }
    // The weak pointers have to be taken while the strong ones still exist.
    const std::weak_ptr weakSkill = skill;
    const std::weak_ptr weakOwner = skill->owner;
    const std::weak_ptr weakContext = context;
    skill = nullptr;
    context = nullptr;
    // With no holder left outside, the circle alone keeps the skill alive, so what follows is the
    // work of End.
    EXPECT_FALSE(weakSkill.expired());
    map.Scripts.End();
    EXPECT_TRUE(weakSkill.expired());
    EXPECT_TRUE(weakOwner.expired());
    EXPECT_TRUE(weakContext.expired());
}

TEST_F(SkillTaskTest, NoTaskRunsAfterTheMatch) {
    Write(waitAndLog);
    Run("start");
    // Three cases are tried: a graph that already waits when the match ends, one started later in
    // a context from before, and one whose context is made only after the end. Ten ticks would be
    // enough for each of them to log, and the empty log also rules out error messages.
    const auto context = NewContext();
    map.Scripts.End();
    map.Pass(10);
    Run("start", context);
    Run("start");
    map.Pass(10);
    EXPECT_THAT(log, IsEmpty());
}

TEST_F(SkillTaskTest, AnHourOfLoopingOverTicksNeitherGrowsNorOverflows) {
    // The wait has no duration and takes one tick, so the counter equals the number of ticks
    // passed and the graph ends exactly at tick 115200.
    Write(R"(
        <SkillIntSetTaskSpecification id="start" SetValue="0">
          <ResultInt><IntVariableSpecification id="count"/></ResultInt>
          <NextTask>
            <SkillChannelingTaskSpecification id="wait"/>
            <SkillIntCalculationTaskSpecification Left="#count" Operation="Add" Right="1" Result="#count"/>
            <SkillIntCompareTaskSpecification Left="#count" Operation="Smaller" Right="115200" TrueTask="#wait"/>
          </NextTask>
        </SkillIntSetTaskSpecification>)");
    const auto context = NewContext();
    int finished = 0;
    Run("start", context, [&](SkillTask&) { ++finished; });
    map.Pass(115199);
    EXPECT_EQ(finished, 0);
    // If finished tasks were kept, each round would add holders of the context, and the count
    // would run into the thousands.
    EXPECT_LT(context.use_count(), 100) << "every task of the graph knows it";
    map.Pass();
    EXPECT_EQ(finished, 1);
    map.Pass();
    // One tick after the end the graph has let go, and the test's own pointer is the last.
    EXPECT_EQ(context.use_count(), 1);
}

TEST_F(SkillTaskTest, ALoopThroughAStarterDoesNotGrow) {
    // Here the loop goes through a task that starts others, not through a successor, so each round
    // could stay nested in the one before.
    Write(R"(<SkillChannelingTaskSpecification id="start">
               <NextTask><SkillMultipleTaskStarterTaskSpecification Tasks="#start"/></NextTask>
             </SkillChannelingTaskSpecification>)");
    const auto context = Run("start");
    map.Pass(2000);
    // More than one holder shows that the loop still runs; the bound shows that past rounds are
    // gone.
    EXPECT_GT(context.use_count(), 1);
    EXPECT_LT(context.use_count(), 100);
}

TEST_F(SkillTaskTest, AListenerPassesOnTheFiringThatInterruptsIt) {
    // One event is both what the listener waits for and what stops it.
    Write(R"(<SkillEventSpecification id="in" Context="Skill"/>
             <SkillEventListenerTaskSpecification id="start" EventIn="#in" InterruptEvent="#in">
               <EventOut>
                 <SkillEventSpecification>
                   <Task><LogTaskSpecification EditorOnly="false" Message="relayed"/></Task>
                 </SkillEventSpecification>
               </EventOut>
             </SkillEventListenerTaskSpecification>
             <SkillFireEventTaskSpecification id="fire" Event="#in"/>)");
    const auto skill = std::make_shared<FakeSkill>();
    // The graphs have contexts of their own and meet only through the event at the shared skill.
    // The first firing is relayed and ends the listener, so the second finds nobody and the log
    // has one line, not two.
    for (const char* id : {"start", "fire", "fire"}) Run(id, NewContext(skill));
    EXPECT_THAT(log, ElementsAre("LogTask: relayed"));
}

TEST_F(SkillTaskTest, GraphsThatOnlyTheyThemselvesCouldWakeAreGone) {
    constexpr const char* listener = R"(
        <SkillEventListenerTaskSpecification id="start">
          <EventIn><SkillEventSpecification id="event" Context="{}"/></EventIn>
          <InterruptEvent><SkillEventSpecification id="end"/></InterruptEvent>
        </SkillEventListenerTaskSpecification>)";
    const struct {
        std::string scope;
        // An event of a single execution can only be fired from within it, so a graph that waits
        // for one is dropped, unless somebody waits for its end. An event of the skill can still
        // come from another graph, so that listener stays.
        bool isAwaited, stays;
    } cases[] = {{"SkillExecution", false, false}, {"SkillExecution", true, true}, {"Skill", false, true}};
    for (const auto& [scope, isAwaited, stays] : cases) {
        Write(std::string(listener).replace(std::string(listener).find("{}"), 2, scope));
        const auto context = NewContext(std::make_shared<FakeSkill>());
        // Even a callback that does nothing counts as somebody waiting; an empty function does
        // not.
        Run("start", context, isAwaited ? [](SkillTask&) {} : std::function<void(SkillTask&)>());
        // No tick has passed, so a graph that cannot be woken is let go within Run.
        EXPECT_EQ(context.use_count() > 1, stays) << scope;
    }
}

// ---- Failures ----

/// The middle one of three cannot divide.
TEST_F(SkillTaskTest, AFailureIsLoggedAndEndsItsGraph) {
    Write(R"(
        <SkillChannelingTaskSpecification id="start">
          <NextTask>
            <SkillConditionalNextTaskSpecification Condition="true">
              <TrueTask>
                <SkillIntCalculationTaskSpecification id="divide" Left="1" Right="0" Operation="Divide"/>
                <LogTaskSpecification EditorOnly="false" Message="never"/>
              </TrueTask>
            </SkillConditionalNextTaskSpecification>
          </NextTask>
        </SkillChannelingTaskSpecification>)");
    int finished = 0;
    Run("start", NewContext(), [&](SkillTask&) { ++finished; });
    map.Pass();
    // The next lines read the first entry, so the test has to stop here if there is none.
    ASSERT_EQ(log.size(), 1u);
    // The message lists the failed task and then its parents up to the root; the gap in the middle
    // is the conditional task, which has no id.
    EXPECT_THAT(log[0],
                StartsWith("SimpleSkillTask: exception in task(Test#divide <  < Test#start < ) context(Fireball)"));
    EXPECT_THAT(log[0], HasSubstr("division by zero"));
    // The end is reported in spite of the error, and only once.
    EXPECT_EQ(finished, 1);
}

TEST_F(SkillTaskTest, GraphsWithoutEndAreStopped) {
    // Three ways for a graph to call itself without waiting: by its successor, by the tasks it
    // starts, and by the event it fires. The second starts itself twice at every level, so it
    // would also grow in width.
    Write(R"(
        <SkillMultipleTaskStarterTaskSpecification>
          <Tasks>
            <LogTaskSpecification id="chain" NextTask="#chain"/>
            <SkillMultipleTaskStarterTaskSpecification id="starter" Tasks="#starter #starter" NextTask="#starter"/>
            <SkillFireEventTaskSpecification id="event" NextTask="#event">
              <Event><SkillEventSpecification Task="#event"/></Event>
            </SkillFireEventTaskSpecification>
          </Tasks>
        </SkillMultipleTaskStarterTaskSpecification>)");
    for (const std::string id : {"chain", "starter", "event"}) {
        // The log belongs to the fixture and would still hold the error of the previous graph.
        log.clear();
        int finished = 0;
        Run(id, NewContext(), [&](SkillTask&) { ++finished; });
        // A single entry shows that the first error stops the whole graph, even where many
        // branches are open.
        ASSERT_EQ(log.size(), 1u) << id;
        EXPECT_THAT(log[0], HasSubstr("exception in task(Test#" + id + " < Test#" + id + " < "));
        EXPECT_THAT(log[0], HasSubstr("the graph calls itself without end"));
        EXPECT_EQ(finished, 1) << "whoever waits for it goes on";
    }
}

/// A callback that fails tells its caller, and the task ends all the same.
TEST_F(SkillTaskTest, AFailureWhileWaitingEndsTheGraph) {
    // The converter has no source to pass the result on to, so the task fails only when its wait
    // is over and not while it starts.
    Write(R"(
        <SkillChannelingTaskSpecification id="start">
          <CompletionResult>
            <IntToFloatConverterSpecification/>
          </CompletionResult>
        </SkillChannelingTaskSpecification>)");
    int finished = 0;
    Run("start", NewContext(), [&](SkillTask&) { ++finished; });
    // The wait is over after one tick; the further ticks show that the end is not reported again.
    map.Pass(3);
    EXPECT_EQ(finished, 1);
}

}  // namespace

}  // namespace Vornholt::Game::Core
