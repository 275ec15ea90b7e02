/*
 * Writes operators as XML elements, reads their values as text and compares them with the expected
 * ones. Element completes a shortened element, and Compute writes it next to a few helper records,
 * reads it in a new context and returns the text of an error in place of a value. One table can
 * thus cover results and failures alike. The other tests look at what needs a context that lasts:
 * writing through an operator, reading again, and inputs that stay bound.
 */
#include <gmock/gmock.h>

#include "engine/core/random.h"
#include "game/core/script/script_world.h"

namespace Vornholt::Game::Core {

namespace {

/// In the tests L, R and S stand for the names of the operands and of the source.
std::string Element(std::string text, const std::string& id) {
    // The space before each letter keeps the search from hitting the end of a longer attribute
    // name, and the length 3 covers the space, the letter and the equals sign. So " L='1'" becomes
    // " LeftVariableSpecification='1'". Only the first hit of each is replaced, and an operand
    // that is left out stays unset.
    for (const auto& [name, field] : {std::pair{" L=", " LeftVariableSpecification="},
                                      {" R=", " RightVariableSpecification="},
                                      {" S=", " SourceVariableSpecification="}}) {
        if (const size_t at = text.find(name); at != text.npos) text.replace(at, 3, field);
    }
    // The first space ends the element's name, so context and id become its first attributes. The
    // text therefore needs at least one attribute: without a space the insertion would throw.
    return "<" + text.insert(text.find(' '), " Context='Local' id='" + id + "'") + "/>";
}

class OperatorTest : public ScriptWorld {
protected:
    std::string Compute(const std::string& element) {
        // These records are there for rows that need more than a literal: a list with three items,
        // a string without a value, and a variable that holds a skill aimed at an area. The
        // element under test is always "x".
        Write(R"(
            <FloatListVariableSpecification id="list" Context="Local" initialValue="10 20 30"/>
            <StringVariableSpecification id="nothing" Context="Local"/>
            <RecallSkillSpecification id="recall" TargetingType="Area"/>
            <SkillSpecificationVariableSpecification id="skill" Context="Local" initialValue="#recall"/>)" +
              Element(element, "x"));
        try {
            // The new context is a temporary that lives until the whole expression is done, so the
            // reference is good for the read, and no row sees values of another.
            return Read("x", *NewContext());
        } catch (const std::exception& error) {
            return error.what();
        }
    }

    // For tests that read several times in one and the same context; the map it needs belongs to
    // the base class and exists by then.
    const std::shared_ptr<SkillTaskContext> context = NewContext();
};

// Numbers at the edge: a float divided by zero gives Infinity, an int throws. The int quotient -7
// / 2 is cut towards zero to -3, and 2147483647 + 1 wraps round to the smallest int. That smallest
// int has no positive counterpart, so its absolute value stays as it is and its division by -1 is
// refused. Rounding 2.5 gives the even neighbour 2, and 1e20 is held at the largest int.
TEST_F(OperatorTest, ComputeTheirValues) {
    // Operands that are not set count as zero in a sum or a minimum: 0 - 5 - 3 is -8, and the
    // least of 2, 3 and the unset ones is 0, yet a product of nothing is 1. Min passes over a nan
    // and returns the 3. Timestamps 10 and 20 lie ten ticks of 0.1 seconds apart, hence -1.
    // SqrtMagnitude gives the squared length, 9 + 16 = 25, and the default type gives 5. Index 99
    // with Nearest ends at the last item, 30.
    const struct {
        std::string element, value;
    } cases[] = {
        {"FloatCalculationSpecification L='1' R='0' Type='Divide'", "Infinity"},
        {"FloatCalculationSpecification L='2' R='10' Type='Power'", "1024"},
        {"FloatCalculationSpecification L='nan' R='3' Type='Min'", "3"},
        {"FloatCalculationSpecification L='3' R='3' Type='Random'", "3"},
        {"IntCalculationSpecification L='-7' R='2' Type='Divide'", "-3"},
        {"IntCalculationSpecification L='2147483647' R='1' Type='Add'", "-2147483648"},
        {"IntCalculationSpecification L='5' R='0' Type='Divide'", "division by zero"},
        {"IntCalculationSpecification L='-2147483648' R='-1' Type='Divide'", "the quotient is too large"},
        {"IntCalculationSpecification L='5' R='5' Type='Random'", "5"},
        {"FloatComparisonSpecification L='nan' R='1' Type='Unequal'", "True"},
        {"FloatComparisonSpecification L='1' R='1' Type='GreaterOrEqual'", "True"},
        {"IntComparisionSpecification L='1' R='2' Type='Greater'", "False"},
        {"TeamComparisionSpecification L='Team01' R='Team01' Type='Unequal'", "False"},
        {"TankRoleComparisionSpecification L='Titan' R='Titan'", "True"},
        {"BoolOperationSpecification L='true' R='true' Type='XOR'", "False"},
        {"StringOperationSpecification L='#nothing' R='abc'", "abc"},
        {"FloatFixedCalculationSpecification L='2' RightVariable='2' Type='Threshold'", "1"},
        {"FloatFixedCalculationSpecification L='2' RightVariable='2' Type='ZeroOrOne'", "0"},
        {"FloatFixedCalculationSpecification L='nan' RightVariable='2' Type='InvertThreshold'", "1"},
        {"FloatMultiCalculationSpecification Variable1='5' Variable4='3' Type='Substract'", "-8"},
        {"FloatMultiCalculationSpecification Variable1='2' Variable2='3' Type='Min'", "0"},
        {"FloatMultiCalculationSpecification Variable1='0.5' Variable2='1' Type='ZeroOrOne'", "1"},
        {"FloatMultiCalculationSpecification Type='Multiply'", "1"},
        {"FloatAnimationCurveSpecification L='0.25'", "0.75"},
        {"TimestampCalculationSpecification L='10' R='20'", "-1"},
        {"TimestampGetSpecification Type='Current'", "100"},
        {"AbsoluteFloatConverterSpecification S='0.25' Type='OneMinusValue'", "0.75"},
        {"AbsoluteIntConverterSpecification S='-2147483648'", "-2147483648"},
        {"FloatToIntConverterSpecification S='-1.5' Type='Floor'", "-2"},
        {"FloatToIntConverterSpecification S='2.5' Type='Round'", "2"},
        {"FloatToIntConverterSpecification S='1e20' Type='Ceil'", "2147483647"},
        {"FloatToTutorialResponseEventTypeConverterSpecification S='1.9'", "Ok"},
        {"FloatToTutorialResponseEventTypeConverterSpecification S='2'", "2"},
        {"FloatListItemConverterSpecification S='#list' IndexVariableSpecification='99' Type='Nearest'", "30"},
        {"FloatListItemConverterSpecification S='#list' IndexVariableSpecification='1' Type='OneBasedIndex'", "10"},
        {"VariableToStringConverterSpecification S='#nothing'", ""},
        {"TeamBoolConverterSpecification S='TeamAI' Type='IsPlayerOrAITeam'", "True"},
        {"TeamBoolConverterSpecification S='TeamNeutral' Type='IsPlayerOrAITeam'", "False"},
        {"SkillSpecificationBoolConverterSpecification S='#skill' Type='IsAreaSkill'", "True"},
        {"SkillSpecificationBoolConverterSpecification S='#skill' Type='IsUnitSkill'", "False"},
        {"FloatToColorConverterSpecification SourceVariableSpecificationA='0.5' SourceVariableSpecificationR='1' "
         "SourceVariableSpecificationG='2' SourceVariableSpecificationB='3'",
         "(1, 2, 3, 0.5)"},
        {"Vector3CalculationSpecification L='1 1 1' R='1 2 3' Type='Substract'", "(0, -1, -2)"},
        {"Vector3FloatCalculationSpecification Vector='1 2 3' Parameter='2' Type='Scale'", "(2, 4, 6)"},
        {"Vector3FloatCalculationSpecification Vector='1 2 3' Parameter='0' Type='RandomPoint'", "(1, 2, 3)"},
        {"Vector3FloatCalculationSpecification Vector='1 2 3' Parameter='nan' Type='RandomPoint'",
         "a random point needs finite numbers"},
        {"SetVector3ValuesSpecifaction X='1' Y='2' Z='3'", "(1, 2, 3)"},
        {"Vector3FloatConverterSpecification S='3 4 0' Type='SqrtMagnitude'", "25"},
        {"Vector3Vector3Specification S='0 0 0.000001'", "(0, 0, 0)"},
        {"Vector3FloatConverterSpecification S='3 4 0'", "5"},
        {"FloatCalculationSpecification L='3'",
         "FloatCalculationSpecification in Test#x: RightVariableSpecification is not set"},
    };
    // A wrong row does not stop the loop, and the element is printed with it because all rows fail
    // at this same line.
    for (const auto& [element, value] : cases) EXPECT_EQ(Compute(element), value) << element;
}

TEST_F(OperatorTest, SomePassOnWhatIsWritten) {
    const struct {
        std::string element, written, source;
    } cases[] = {
        {"AbsoluteFloatConverterSpecification S='#number' Type='OneMinusValue'", "0.3", "0.3"},
        {"IntToFloatConverterSpecification S='#whole'", "-2.9", "-2"},
    };
    // Each row writes a value to the operator and then reads the variable behind it. OneMinusValue
    // is not applied on the way back, so 0.3 arrives as 0.3, while -2.9 loses its fraction on the
    // way into an int and arrives as -2.
    for (const auto& [element, written, source] : cases) {
        Write(
            "<FloatVariableSpecification id='number' Context='Local'/>"
            "<IntVariableSpecification id='whole' Context='Local'/>" +
            Element(element, "x"));
        const auto own = NewContext();
        // Writing and reading share this one context, since a local variable is looked up there
        // and a new context would not know the value.
        FindVariable<float>("x")->Get({nullptr, *own}).SetVariable(std::stof(written));
        EXPECT_EQ(Read(element.find("#whole") == element.npos ? "number" : "whole", *own), source) << element;
    }
    Write(Element("FloatCalculationSpecification L='1' R='2'", "sum"));
    // A sum of two operands has no single variable to pass a value on to, so writing to it throws.
    EXPECT_THROW(FindVariable<float>("sum")->Get({nullptr, *context}).SetVariable(1), NotSupportedError);
}

/// Nothing is remembered between two reads, and what is not needed is not read.
TEST_F(OperatorTest, RandomNumbersAreDrawnAtEveryRead) {
    // The records form two chains that end at the same random number: "more" reads it directly,
    // and "never" would reach it through "isSmall".
    Write(Element("FloatCalculationSpecification L='0' R='1' Type='Random'", "random") +
          Element("FloatFixedCalculationSpecification L='#random' RightVariable='1'", "more") +
          Element("FloatComparisonSpecification L='#random' R='2'", "isSmall") +
          Element("BoolOperationSpecification L='false' R='#isSmall' Type='AND'", "never"));
    // Two reads in the same context must differ, which shows that neither the outer operator nor
    // the random one keeps its result.
    EXPECT_NE(Read("more", *context), Read("more", *context));
    // Drawing a number changes the seed, so an equal seed afterwards proves that the right operand
    // was not read once the left one was false.
    const int32_t seed = Engine::Random::Game().Seed();
    EXPECT_EQ(Read("never", *context), "False");
    EXPECT_EQ(Engine::Random::Game().Seed(), seed);
}

// The points are random, so the test checks what has to hold for each of them and repeats this 20
// times.
TEST_F(OperatorTest, RandomPointsKeepTheirDistanceAndDirection) {
    Write(Element("Vector3FloatCalculationSpecification Vector='5 1 5' Parameter='2' Type='RandomPoint'", "disc") +
          Element("RandomVector3Specification Position='5 1 5' Radius='2' MinAngle='90' MaxAngle='90'", "right"));
    for (int i = 0; i < 20; ++i) {
        const Vector3 onDisc = FindVariable<Vector3>("disc")->Get({nullptr, *context}).Variable() - Vector3(5, 1, 5);
        EXPECT_EQ(onDisc.Y, 0);
        // The small excess over the radius 2 allows for rounding when the centre is added and
        // taken away again.
        EXPECT_LE(onDisc.Magnitude(), 2.001f);
        const Vector3 ahead = FindVariable<Vector3>("right")->Get({nullptr, *context}).Variable() - Vector3(5, 1, 5);
        // Both angles are 90, which leaves only the distance to chance: the offset must point
        // along X, whatever its length.
        EXPECT_EQ(ahead, Vector3(ahead.Magnitude(), 0, 0));
    }
}

TEST_F(OperatorTest, TurnVectors) {
    // "heading" keeps only the 90 degrees about Y of its three angles, which turns (0, 0, 1) into
    // (1, 0, 0). It is written after the record that refers to it, so the order in the file does
    // not matter. "turn" leads from one direction to another, and the lengths 2 and 3 have no
    // influence.
    Write(Element("Vector3RotationSpecification L='0 0 1' R='#heading'", "ahead") +
          Element("QuaternionFilterSpecification S='30 90 10' IgnoreX='true' IgnoreZ='true'", "heading") +
          Element("Vector3QuaternionConverterSpecification L='0 0 2' R='3 0 0'", "turn"));
    EXPECT_EQ(FindVariable<Vector3>("ahead")->Get({nullptr, *context}).Variable(), Vector3(1, 0, 0));
    EXPECT_EQ(FindVariable<Quaternion>("turn")->Get({nullptr, *context}).Variable(), Quaternion::Euler(0, 90, 0));
}

/// An operator that outlives its inputs goes on with those that it found first.
TEST_F(OperatorTest, InputsAreBoundOnce) {
    // The input belongs to one execution, the operator to the skill, so two executions share the
    // operator but have an input each.
    Write(R"(
        <FloatVariableSpecification id="charge" Context="SkillExecution"/>
        <FloatFixedCalculationSpecification id="double" Context="Skill" Type="Multiply" RightVariable="2"
                                            LeftVariableSpecification="#charge"/>)");
    const auto skill = std::make_shared<FakeSkill>();
    // Both contexts must get the same skill; with a skill each, the second read would make a new
    // operator and find the 5.
    const auto first = NewContext(skill), second = NewContext(skill);
    FindVariable<float>("charge")->Get({nullptr, *first}).SetVariable(4);
    EXPECT_EQ(Read("double", *first), "8");
    FindVariable<float>("charge")->Get({nullptr, *second}).SetVariable(5);
    // The second execution holds 5, which would give 10, but the shared operator is still bound to
    // the 4 of the first one.
    EXPECT_EQ(Read("double", *second), "8");
}

}  // namespace

}  // namespace Vornholt::Game::Core
