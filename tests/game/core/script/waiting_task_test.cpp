/*
 * Tests tasks that stay alive between calls, woken by a bell outside the scripts or by the ticks
 * of the map. It defines its own records and tasks for this, registered so that the XML of the
 * tests can name them. The bell, the door and the count of rings are globals shared by tasks and
 * tests, since a graph creates its tasks itself and hands out no pointer to them. The tests ring
 * the bell or pass a tick, then look at these globals, at the log and at how many owners a context
 * still has.
 */
#include <gmock/gmock.h>

#include "engine/core/field_table.h"
#include "game/core/script/script_world.h"

// Tasks that wait for what happens outside of all scripts.
namespace Vornholt::Game::Core {

namespace {

using testing::ElementsAre;

struct RingEventArgs : SkillEventArgs {
    float Volume;
};
struct RingEventSpecification final : GenericSkillEventSpecification<RingEventArgs> {
    Variable<float> Volume;

    // Puts the volume into the variable of the given task, from where the graph of the event can
    // read it; this is how a ring of 0.5 gets into the log as text.
    void SetParameters(SkillTask& task, const RingEventArgs& args) const override {
        task.SetVariableValue(Volume, args.Volume);
    }
    static void Fields(auto&& f) {
        f(Extends<RingEventSpecification, GenericSkillEventSpecification<RingEventArgs>>);
        f(Member<&RingEventSpecification::Volume>);
    }
};
static_assert(Engine::Registered<RingEventSpecification>);

// One bell for all tests: a ring reaches whoever still listens, which shows whether a task has let
// go.
struct {
    Engine::Event<float> OnRing;
    Engine::Event<> OnBroken;
} bell;

struct ListenToBellTaskSpecification final : InterruptableTaskSpecification {
    Variable<GenericSkillEvent<RingEventArgs>> Event;

    std::shared_ptr<SkillTask> CreateSkillTask(TaskPlace place) const override;
    static void Fields(auto&& f) {
        f(Extends<ListenToBellTaskSpecification, InterruptableTaskSpecification>);
        f(Member<&ListenToBellTaskSpecification::Event>);
    }
};
static_assert(Engine::Registered<ListenToBellTaskSpecification>);

class ListenToBellTask final : public TaskOf<ListenToBellTaskSpecification> {
    using TaskOf::TaskOf;

    // Returns without completing, so the task stays and waits. From here on only the two bell
    // events or an interruption move it.
    void OnStart() override {
        Listen(bell.OnRing, &ListenToBellTask::OnRing);
        Listen(bell.OnBroken, &ListenToBellTask::OnBroken);
    }
    void OnRing(float volume) {
        // The inner braces fill the SkillEventArgs at the base, with this task and its context as
        // the origin; the volume follows as the member added by RingEventArgs.
        GetVariableValue(specification.Event)->FireSkillEvent({{Shared(), Context()}, volume});
    }
    // No ring can come any more. The task then stays only if its interruption can still be fired
    // from elsewhere, and otherwise ends.
    void OnBroken() { WaitForSkillEventsOnly(); }
    void OnInterruptEvent(const SkillEventArgs&) override { CompleteTask(); }
};
// Stands after the class of the task because make_shared needs it complete, while that class in
// turn needs the record.
std::shared_ptr<SkillTask> ListenToBellTaskSpecification::CreateSkillTask(TaskPlace place) const {
    return std::make_shared<ListenToBellTask>(*this, std::move(place));
}

/// Manages it at the second try.
struct StumbleTaskSpecification final : AbstractNextTaskSpecification {
    std::shared_ptr<SkillTask> CreateSkillTask(TaskPlace place) const override;
    static void Fields(auto&& f) { f(Extends<StumbleTaskSpecification, AbstractNextTaskSpecification>); }
};
static_assert(Engine::Registered<StumbleTaskSpecification>);

class StumbleTask final : public TaskOf<StumbleTaskSpecification, SkillTask> {
    using TaskOf::TaskOf;

    void OnStart() override { StartTicks(); }
    void OnTick() override {
        // The exchange stores true before the throw, so the exception does not undo it: the first
        // tick finds false and throws, the second finds true and goes on to complete.
        if (!std::exchange(hasStumbled_, true)) throw std::runtime_error("stumbled");
        CompleteTask();
    }

    // Belongs to the single task, so each new run stumbles once again.
    bool hasStumbled_ = false;
};
std::shared_ptr<SkillTask> StumbleTaskSpecification::CreateSkillTask(TaskPlace place) const {
    return std::make_shared<StumbleTask>(*this, std::move(place));
}

/// Holds a door open for all that follows.
struct DoorTaskSpecification final : AbstractNextTaskSpecification {
    std::shared_ptr<SkillTask> CreateSkillTask(TaskPlace place) const override;
    static void Fields(auto&& f) { f(Extends<DoorTaskSpecification, AbstractNextTaskSpecification>); }
};
static_assert(Engine::Registered<DoorTaskSpecification>);
bool isDoorOpen = false;
int ringsHeard = 0;

class DoorTask final : public TaskOf<DoorTaskSpecification, SkillTask> {
    using TaskOf::TaskOf;

    // All is set up before CompleteTask, which starts what follows. The count begins anew with
    // each door.
    void OnStart() override {
        isDoorOpen = true;
        ringsHeard = 0;
        // The task completes at once but is to go on hearing the bell while its followers run;
        // this extends the listening until they have finished.
        ListenUntilFinished();
        Listen(bell.OnRing, [](float) { ++ringsHeard; });
        // Runs at the finish, after all that follows, and not already at CompleteTask.
        AtFinish([] { isDoorOpen = false; });
        CompleteTask();
    }
};
std::shared_ptr<SkillTask> DoorTaskSpecification::CreateSkillTask(TaskPlace place) const {
    return std::make_shared<DoorTask>(*this, std::move(place));
}

struct EndMatchTaskSpecification final : InstantTaskSpecification {
    // Ends all scripts from inside one of them, while the tick that woke it is still under way.
    void Run(SkillTask& task) const override { task.MapService().Scripts.End(); }
    static void Fields(auto&& f) { f(Extends<EndMatchTaskSpecification, InstantTaskSpecification>); }
};
static_assert(Engine::Registered<EndMatchTaskSpecification>);

class WaitingTaskTest : public ScriptWorld {
protected:
    /// With an interruption of that scope.
    void WriteListener(const std::string& scope) {
        // The scope goes into the record of "stop", the rest is fixed. Each ring fires the nested
        // event, whose graph turns "#volume" into the message of a log line.
        Write("<SkillEventSpecification id='stop' Context='" + scope + R"('/>
            <ListenToBellTaskSpecification id="start" InterruptEvent="#stop">
              <Event>
                <RingEventSpecification>
                  <Volume><FloatVariableSpecification id="volume"/></Volume>
                  <Task>
                    <LogTaskSpecification EditorOnly="false">
                      <Message><VariableToStringConverterSpecification SourceVariableSpecification="#volume"/></Message>
                    </LogTaskSpecification>
                  </Task>
                </RingEventSpecification>
              </Event>
            </ListenToBellTaskSpecification>
            <SkillFireEventTaskSpecification id="interrupt" Event="#stop"/>)");
    }
};

TEST_F(WaitingTaskTest, HearsWhatHappensUntilItIsInterrupted) {
    WriteListener("Skill");
    const auto skill = std::make_shared<FakeSkill>();
    const auto context = Run("start", NewContext(skill));
    bell.OnRing.Raise(2);
    bell.OnRing.Raise(0.5f);
    Run("interrupt", NewContext(skill));
    // Rung after the interruption, so no line with 3 may appear in the log.
    bell.OnRing.Raise(3);
    EXPECT_THAT(log, ElementsAre("LogTask: 2", "LogTask: 0.5"));
    map.Pass();
    // The pointer of this test is the last owner once a tick has passed: neither the listener nor
    // the graphs of its event hold on to the context.
    EXPECT_EQ(context.use_count(), 1);
}

TEST_F(WaitingTaskTest, GoesWithWhatItListensToUnlessItCanBeInterrupted) {
    for (const bool canBeInterrupted : {false, true}) {
        // An event of scope "Skill" can be fired by any later run for that skill. One of scope
        // "SkillExecution" belongs to this run alone, in which nobody is left to fire it.
        WriteListener(canBeInterrupted ? "Skill" : "SkillExecution");
        const auto context = Run("start", NewContext(std::make_shared<FakeSkill>()));
        EXPECT_GT(context.use_count(), 1);
        bell.OnBroken.Raise();
        // No tick passes in between, so the task without a reachable interruption has to let go of
        // its context within the Raise itself.
        EXPECT_EQ(context.use_count() > 1, canBeInterrupted);
    }
}

TEST_F(WaitingTaskTest, TakesItsLastStepWhenAllThatFollowsHasFinished) {
    Write(R"(<DoorTaskSpecification id="start">
               <NextTask><SkillChannelingTaskSpecification ChannelingDurationSec="0.1"/></NextTask>
             </DoorTaskSpecification>)");
    // Starts as true so that a callback that is never called fails the last check.
    bool wasOpenAtTheEnd = true;
    Run("start", nullptr, [&](SkillTask&) { wasOpenAtTheEnd = isDoorOpen; });
    // The door has completed already, but the channel after it still runs for one tick of 0.1
    // seconds.
    EXPECT_TRUE(isDoorOpen);
    map.Pass();
    EXPECT_FALSE(isDoorOpen);
    // The callback has to find the door closed: the steps of AtFinish come before whoever waits
    // for the graph is told.
    EXPECT_FALSE(wasOpenAtTheEnd);
}

TEST_F(WaitingTaskTest, AGuardListensAndCleansUpAlsoWhenNobodyWaitsForItAnyMore) {
    Write(R"(<DoorTaskSpecification id="start">
               <NextTask><SkillChannelingTaskSpecification ChannelingDurationSec="0.1"/></NextTask>
             </DoorTaskSpecification>)");
    // Created by hand, as Run gives back only a context and this test needs the task itself.
    const auto door = Find<SkillTaskSpecification>("start").CreateSkillTask({nullptr, NewContext()});
    door->Start();
    // Takes away the one who waits, while the channel after the door is still running.
    door->OnFinished = nullptr;
    bell.OnRing.Raise(1);
    map.Pass();
    bell.OnRing.Raise(1);
    // The first ring falls into the time of the channel and counts; the second comes after the
    // finish and does not.
    EXPECT_EQ(ringsHeard, 1);
    EXPECT_FALSE(isDoorOpen);
}

TEST_F(WaitingTaskTest, MayEndTheMatchWhenItIsWoken) {
    Write(R"(<SkillChannelingTaskSpecification id="start">
               <NextTask>
                 <EndMatchTaskSpecification/>
                 <LogTaskSpecification EditorOnly="false"/>
               </NextTask>
             </SkillChannelingTaskSpecification>)");
    // A weak pointer, so that the test does not itself keep alive the context whose end it checks.
    const std::weak_ptr<SkillTaskContext> context = Run("start");
    map.Pass();
    // The log task stands in the same list, after the one that ends the match, and must not be
    // started any more.
    EXPECT_TRUE(log.empty());
    EXPECT_TRUE(context.expired());
}

/// The graph of a bot goes on after a tick that failed; somebody who waits for a graph is not kept waiting.
TEST_F(WaitingTaskTest, ATickThatFailsEndsOnlyWhatIsAwaited) {
    Write(R"(<LogTaskSpecification id="start" NextTask="#stumble"/>
             <StumbleTaskSpecification id="stumble">
               <NextTask><LogTaskSpecification EditorOnly="false" Message="arrived"/></NextTask>
             </StumbleTaskSpecification>)");
    int finished = 0;
    // Adds 1 only for a root that has failed, so finishing twice as failed would show as 2 and
    // finishing well as 0.
    Run("start", nullptr, [&](SkillTask& root) { finished += root.HasFailed(); });
    map.Pass();
    EXPECT_EQ(finished, 1) << "as failed, though the failure lies further down";
    // On this tick the task would manage its second try and log "arrived" if it were still alive.
    map.Pass();
    const auto failure = testing::AllOf(testing::HasSubstr("StumbleTask"), testing::HasSubstr("Fireball"));
    EXPECT_THAT(log, ElementsAre(failure));
    // Without a callback nobody waits: the first tick fails, the second completes. The log still
    // holds the failure of the first run, hence two failures before "arrived".
    Run("start");
    map.Pass(2);
    EXPECT_THAT(log, ElementsAre(failure, failure, "LogTask: arrived"));
}

}  // namespace

}  // namespace Vornholt::Game::Core
