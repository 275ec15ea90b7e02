/*
 * Runs small XML task graphs and checks what they leave behind: lines in the log, values of
 * variables, a destroyed object. A test writes its records first, then starts the graph at an id
 * with Run, and at last looks at the log or reads a variable from the context that Run returned.
 * Where a graph has to wait, the test moves time on itself with map.Pass. Events and variables
 * kept with a skill are reached from several runs by handing the same FakeSkill to each new
 * context.
 */
#include <gmock/gmock.h>

#include "engine/core/scene_object.h"
#include "game/core/script/script_world.h"

namespace Vornholt::Game::Core {

namespace {

using testing::ElementsAre;

class TasksTest : public ScriptWorld {
protected:
    /// The graph at "start", with tasks "A", "B" and "C" that log their names.
    void WriteGraph(const std::string& records) {
        std::string tasks;
        // The loop variable is a std::string made from each literal, as the + below joins strings
        // and could not join two literals.
        for (const std::string name : {"A", "B", "C"}) {
            tasks += "<LogTaskSpecification id='" + name + "' EditorOnly='false' Logger='" + name + "'/>";
        }
        Write(tasks + records);
    }
    // Keeps what stands before the first colon of each line, in the order of logging, so lines
    // that begin "A:" and "C:" give "AC". A line without a colon would be kept whole.
    std::string Steps() const {
        std::string steps;
        for (const std::string& line : log) steps += line.substr(0, line.find(':'));
        return steps;
    }
};

TEST_F(TasksTest, TheConditionsDecideWhatFollows) {
    // NextTask is followed only in rows that name no TrueTask or FalseTask; a named branch that is
    // not chosen still holds it back, as with 'Smaller' and TrueTask='#A', which gives no step.
    // Float operands that are left out compare as equal, so 'SmallerOrEqual' takes A. In the
    // switch, 3 stands first and third among the conditions, and the first match wins: A runs, C
    // does not.
    const struct {
        std::string element, steps;
    } cases[] = {
        {"SkillConditionalNextTaskSpecification Condition='true' TrueTask='#A' FalseTask='#B'", "A"},
        {"SkillConditionalNextTaskSpecification TrueTask='#A'", ""},
        {"SkillConditionSwitchTaskSpecification InputValue='3' Conditions='3 1 3 7 9' ConditionsOut='#A #B #C'", "A"},
        {"SkillConditionSwitchTaskSpecification InputValue='5' Conditions='3 1 3 7 9' DefaultOut='#B'", "B"},
        {"SkillFloatCompareTaskSpecification Operation='SmallerOrEqual' TrueTask='#A' NextTask='#C'", "A"},
        {"SkillFloatCompareTaskSpecification Operation='Smaller' TrueTask='#A' NextTask='#C'", ""},
        {"SkillFloatCompareTaskSpecification Operation='Smaller' NextTask='#C'", "C"},
        {"SkillIntCompareTaskSpecification Left='2' Right='1' Operation='Greater' TrueTask='#A'", "A"},
        {"SkillBoolOperationTaskSpecification Left='true' Operator='Or' FalseTask='#A' NextTask='#B'", ""},
        {"SkillTeamCompareTaskSpecification Left='Team01' Operation='Equal' TrueTask='#A' FalseTask='#B'", "B"},
        {"SkillStringCompareTaskSpecification Left='x' Right='x' TrueTask='#A' FalseTask='#B'", "A"},
        {"SkillMultipleTaskStarterTaskSpecification Tasks='#A #B' NextTask='#C'", "ABC"},
        {"SkillFireEventTaskSpecification NextTask='#C'", "C"},
        {"SkillEventListenerTaskSpecification NextTask='#C'", "C"},
    };
    for (const auto& [element, steps] : cases) {
        // Steps reads the whole log, so the steps of the case before would otherwise count for
        // this one.
        log.clear();
        WriteGraph("<" + element + " id='start'/>");
        Run("start");
        EXPECT_EQ(Steps(), steps) << element;
    }
}

TEST_F(TasksTest, ValuesAreWrittenDown) {
    // Each element ends in the bare name of its output attribute, to which the loop adds the
    // variable. The int product wraps in 32 bits: 2147483647 * 2 = 4294967294, which reads as -2.
    // Setting an int from -2.7 cuts towards zero, and the magnitude of '3 100 4' is 5 because the
    // middle component does not count: 9 + 16 = 25.
    const struct {
        std::string element, type, value;
    } cases[] = {
        {"SkillFloatCalculationTaskSpecification Left='2' Right='3' Operation='Power' Result", "Float", "8"},
        {"SkillIntCalculationTaskSpecification Left='2147483647' Right='2' Operation='Multiply' Result", "Int", "-2"},
        {"SkillIntCalculationTaskSpecification Left='2' Right='3' Operation='Power' Result", "Int", "0"},
        {"SkillVector3CalculationTaskSpecification Left='1 2 3' Scalar='2' Operation='Scale' Result", "Vector3",
         "(2, 4, 6)"},
        {"SkillFloatSetTaskSpecification SetValue='-2.7' ResultInt", "Int", "-2"},
        {"SkillIntSetTaskSpecification SetValue='3' ResultFloat", "Float", "3"},
        {"SkillSetBoolTaskSpecification input='true' output", "Bool", "True"},
        {"SkillStringSetTaskSpecification SetValue='Mole' ResultString", "String", "Mole"},
        {"TeamSetTaskSpecification ResultTeam", "Team", "TeamInvalid"},
        {"SkillTimestampSetTaskSpecification Result", "Timestamp", "100"},
        {"SkillSkeletonPointSetTaskSpecification SkeletonPoint='Turret' ResultInt", "SkeletonPoint", "Turret"},
        {"SkillVector3SetTaskSpecification x='1' z='3' output", "Vector3", "(1, 0, 3)"},
        {"SkillConvertNullableVector3ToVector3TaskSpecification NullValue='1 1 1' Result", "Vector3", "(1, 1, 1)"},
        {"SkillGetTimeTaskSpecification Result", "Float", "10"},
        {"SkillGetVector3MagnitudeTaskSpecification inputVector='3 100 4' magnitude", "Float", "5"},
        {"SkillVector3GetAngleTaskSpecification left='0 0 1' right='1 5 0' angle", "Float", "90"},
        {"SkillVector3RotateTaskSpecification angle='0' input='0 2 1' output", "Vector3", "(0, 2, 1)"},
    };
    for (const auto& [element, type, value] : cases) {
        // For the type "Float" this yields a FloatVariableSpecification 'x' and then the task
        // with, say, Result='#x'; the type must therefore be the prefix of a variable record.
        Write("<" + type + "VariableSpecification id='x' Context='Local'/><" + element + "='#x' id='start'/>");
        // The variable is Local, so its value is found through the context of this very run. The
        // temporary pointer keeps that context alive until Read is done.
        EXPECT_EQ(Read("x", *Run("start")), value) << element;
    }
}

TEST_F(TasksTest, AChannelEndsInTimeOrIsInterrupted) {
    // The result tells three states apart: -1 is the initial value while the channel runs, 1 means
    // that it ended in time, 0 that it was interrupted.
    WriteGraph(R"(
        <FloatVariableSpecification id="result" Context="Local" initialValue="-1"/>
        <SkillEventSpecification id="stop" Context="Skill"/>
        <SkillChannelingTaskSpecification id="start" ChannelingDurationSec="2.5" CompletionResult="#result"
                                          InterruptEvent="#stop" NextTask="#A"/>
        <SkillFireEventTaskSpecification id="interrupt" Event="#stop"/>)");
    const auto skill = std::make_shared<FakeSkill>();
    const auto inTime = Run("start", NewContext(skill));
    // Ten passes make a second, so 2.5 seconds are 25 passes: after 24 the result is untouched,
    // and the next one completes the channel.
    map.Pass(24);
    EXPECT_EQ(Read("result", *inTime), "-1");
    map.Pass();
    EXPECT_EQ(Read("result", *inTime), "1");

    const auto interrupted = Run("start", NewContext(skill));
    map.Pass(10);
    // This run has a context of its own and still reaches the channel, because the event is kept
    // with the skill that both share.
    Run("interrupt", NewContext(skill));
    EXPECT_EQ(Read("result", *interrupted), "0");
    // With the 10 passes before, this goes beyond the 25 at which the channel would have ended, so
    // a channel still running would log a third A and turn the 0 into 1.
    map.Pass(20);
    EXPECT_EQ(Steps(), "AA") << "each completes once";
    EXPECT_EQ(Read("result", *interrupted), "0");
    EXPECT_EQ(Read("result", *inTime), "1");
}

/// First the event's own graph, then its listeners, then what follows the firing.
TEST_F(TasksTest, EventsReachTheirListenersUntilThoseAreInterrupted) {
    WriteGraph(R"(
        <SkillEventSpecification id="in" Context="Skill" Task="#A"/>
        <SkillEventSpecification id="out" Context="Skill" Task="#B"/>
        <SkillEventSpecification id="end" Context="Skill"/>
        <SkillEventListenerTaskSpecification id="listen" EventIn="#in" EventOut="#out" InterruptEvent="#end"
                                             NextTask="#C"/>
        <SkillFireEventTaskSpecification id="fire" Event="#in" NextTask="#C"/>
        <SkillFireEventTaskSpecification id="stop" Event="#end"/>)");
    const auto skill = std::make_shared<FakeSkill>();
    Run("listen", NewContext(skill));
    // A comes from the graph of "in", B from that of "out", which the listener fires, and C from
    // what follows the firing task.
    Run("fire", NewContext(skill));
    EXPECT_EQ(Steps(), "ABC");
    Run("fire", NewContext(std::make_shared<FakeSkill>()));
    EXPECT_EQ(Steps(), "ABCAC") << "another skill has an event of its own";
    // "stop" has no task after it; the C added here is the NextTask of the listener, which
    // completes when interrupted.
    Run("stop", NewContext(skill));
    EXPECT_EQ(Steps(), "ABCACC");
    // The listener has gone, so only A and C are added, without the B in between.
    Run("fire", NewContext(skill));
    EXPECT_EQ(Steps(), "ABCACCAC");
}

TEST_F(TasksTest, LogsUnderTheNameOfTheSkill) {
    // The second task leaves out EditorOnly and logs nothing here, although it is reached in both
    // runs.
    Write(R"(
        <LogTaskSpecification id="start" EditorOnly="false" Message="ready" LogLevel="Warning" NextTask="#silent"/>
        <LogTaskSpecification id="silent" Message="only in an editor"/>)");
    const auto skill = std::make_shared<FakeSkill>();
    skill->specification.Name.ResourceString = "Recall";
    Run("start", NewContext(skill));
    // Without a skill the line begins with "LogTask" in place of a skill's name.
    Run("start");
    EXPECT_THAT(log, ElementsAre("Recall: ready", "LogTask: ready"));
}

TEST_F(TasksTest, DestroysSceneObjects) {
    Write(R"(
        <WorldObjectVariableSpecification id="object" Context="Local"/>
        <SkillWorldObjectDestroyTaskSpecification id="start" Object="#object"/>)");
    const Ref<SceneObject> object = SceneObject::Create("Marker");
    const auto context = NewContext();
    // Fills the Local variable before the run, in the same context that the run is then given;
    // with any other context the task would find another container.
    FindVariable<SceneObject>("object")->Get({nullptr, *context}).SetVariable(object);
    Run("start", context);
    // The Ref held here compares equal to null once its object is destroyed, though nobody
    // assigned to it.
    EXPECT_EQ(object, nullptr);
    // The object is already destroyed by now; a second destruction passes without a line in the
    // log.
    Run("start", context);
    EXPECT_TRUE(log.empty());
}

}  // namespace

}  // namespace Vornholt::Game::Core
