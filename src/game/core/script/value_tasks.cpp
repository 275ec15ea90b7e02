/*
 * Defines script statements that finish as soon as they start: they take values from variables or
 * the map service, compute, and write the outcome back through the running task. The comparing and
 * calculating records share a base that picks one row of a constexpr table. A comparison also
 * returns its answer, by which its record chooses the branch that follows, while the other
 * statements return 0 and go on to NextTask. Run and Test are const and keep nothing in the
 * record, so what they produce lives only in variables. An exception from either fails the task
 * and ends its chain.
 */
#include "engine/core/field_table.h"
#include "engine/math/scalar.h"
#include "game/core/map_service.h"
#include "game/core/script/arithmetic.h"
#include "game/core/script/choice.h"
#include "game/core/script/skill_task.h"
#include "game/core/script/variables.h"
#include "net/common/skeleton_point_type.h"
#include "net/common/team.h"

// The statements of scripts: they take values of the moment and write them down, where an operator would compute them
// anew at every read.
namespace Vornholt::Game::Core {

namespace {

using Engine::Register;
using Engine::Registered;

// ---- Comparing and calculating: a table and a line each ----

template <class Value, class T>
struct OperationRow {
    using OperandType = T;

    // The text by which a record refers to the row, so it belongs to the script data and not just
    // to this table.
    std::string_view Name;
    // A plain function pointer, so that a row can stay constexpr. The lambdas in the tables
    // convert to it because they capture nothing.
    Value (*Compute)(T left, T right);
};
// The array decays to its first element, so tables of any length work, and stripping const and the
// reference leaves the bare row type.
template <auto& rows>
using OperationRowOf = std::remove_cvref_t<decltype(*rows)>;

/// Does what one row of a table says.
template <class Base, auto& rows>
struct OperationTaskSpecification : Base {
    // The field is exposed as text through this pair, because the record itself holds a choice of
    // a row and not a string.
    std::string Operation() const { return operation.Name(); }
    void SetOperation(const std::string& name) { operation.Set(name); }

    static void Fields(auto&& f) {
        f(Extends<OperationTaskSpecification, Base>);
        // Only a table with bool for both the answer and the operands calls its field "Operator".
        // A float comparison answers with a bool too, but its operands are floats, so its field is
        // "Operation", as it is for the vector table.
        f(std::is_same_v<OperationRowOf<rows>, OperationRow<bool, bool>> ? "Operator" : "Operation",
          &OperationTaskSpecification::Operation, &OperationTaskSpecification::SetOperation);
    }

protected:
    // Tied to the table of this instantiation, so a record can choose only among the rows of its
    // own kind.
    Choice<OperationRowOf<rows>> operation{rows};
};

/// Branches by the answer.
template <auto& rows>
struct CompareTaskSpecification final : OperationTaskSpecification<ConditionalTaskSpecification, rows> {
    using Base = OperationTaskSpecification<ConditionalTaskSpecification, rows>;
    using T = typename OperationRowOf<rows>::OperandType;

    // A missing operand counts as T{}, so an integer Left of 3 that is "Greater" than an unset
    // Right compares with 0 and gives true.
    Variable<T> Left, Right;
    Variable<bool> Result;

    bool Test(SkillTask& task) const override {
        // Left is read in a statement of its own to fix the order, since C++ leaves open which
        // function argument is evaluated first. This matters when reading has an effect, as with a
        // random value.
        const T left = task.GetVariableValue(Left, T{});
        // Both operands are read before the row runs, so "And" and "Or" do not skip the right one,
        // even when the left one has settled the answer.
        const bool result = this->operation->Compute(left, task.GetVariableValue(Right, T{}));
        // Written before the task completes, so the tasks of either branch can already read it.
        // With 3 "Smaller" 5, Result becomes true, Perform returns 1 and TrueTask follows.
        task.SetVariableValue(Result, result);
        return result;
    }

    static void Fields(auto&& f) {
        f(Extends<CompareTaskSpecification, Base>);
        f(Member<&CompareTaskSpecification::Left>);
        f(Member<&CompareTaskSpecification::Right>);
        f(Member<&CompareTaskSpecification::Result>);
    }
};

// A table must have static storage, as here at namespace scope, because it is passed to the
// templates by reference as an argument.
constexpr OperationRow<bool, bool> boolOperation[] = {
    {"And", [](bool l, bool r) { return l && r; }},
    {"Or", [](bool l, bool r) { return l || r; }},
};
// The record type is an instance of a template, so the name under which scripts know it is given
// as text.
const Register<CompareTaskSpecification<boolOperation>> skillBoolOperationTask("SkillBoolOperationTaskSpecification");

// If either float is NaN, all five rows answer false, so the task takes the false branch even for
// "SmallerOrEqual" and "GreaterOrEqual". "Equal" on floats is exact, without a tolerance.
template <class T>
constexpr OperationRow<bool, T> comparison[] = {
    {"Smaller", [](T l, T r) { return l < r; }}, {"SmallerOrEqual", [](T l, T r) { return l <= r; }},
    {"Equal", [](T l, T r) { return l == r; }},  {"GreaterOrEqual", [](T l, T r) { return l >= r; }},
    {"Greater", [](T l, T r) { return l > r; }},
};
const Register<CompareTaskSpecification<comparison<float>>> skillFloatCompareTask("SkillFloatCompareTaskSpecification");
const Register<CompareTaskSpecification<comparison<int32_t>>> skillIntCompareTask("SkillIntCompareTaskSpecification");

// For types where only sameness is asked. An order is not offered, so T needs no more than == and
// !=.
template <class T>
constexpr OperationRow<bool, T> equality[] = {
    {"Equal", [](T l, T r) { return l == r; }},
    {"Unequal", [](T l, T r) { return l != r; }},
};
const Register<CompareTaskSpecification<equality<Text>>> skillStringCompareTask("SkillStringCompareTaskSpecification");
const Register<CompareTaskSpecification<equality<Common::Team>>> skillTeamCompareTask(
    "SkillTeamCompareTaskSpecification");

template <auto& rows>
struct CalculationTaskSpecification final : OperationTaskSpecification<InstantTaskSpecification, rows> {
    using Base = OperationTaskSpecification<InstantTaskSpecification, rows>;
    using T = typename OperationRowOf<rows>::OperandType;

    // Result may be the same variable as an operand: both operands are read before it is written,
    // so a counter can add 1 to itself.
    Variable<T> Left, Right, Result;

    void Run(SkillTask& task) const override {
        const T left = task.GetVariableValue(Left, T{});
        // When the row throws, the write never happens and Result keeps what it had.
        task.SetVariableValue(Result, this->operation->Compute(left, task.GetVariableValue(Right, T{})));
    }

    static void Fields(auto&& f) {
        f(Extends<CalculationTaskSpecification, Base>);
        f(Member<&CalculationTaskSpecification::Left>);
        f(Member<&CalculationTaskSpecification::Right>);
        f(Member<&CalculationTaskSpecification::Result>);
    }
};

constexpr OperationRow<float, float> floatOperations[] = {
    {"Add", AddFloat},       {"Substract", SubstractFloat}, {"Multiply", MultiplyFloat},
    {"Divide", DivideFloat}, {"Power", PowerFloat},         {"Random", RandomFloat},
};
const Register<CalculationTaskSpecification<floatOperations>> skillFloatCalculationTask(
    "SkillFloatCalculationTaskSpecification");

// Lets the integer table carry the same six names as the float table. A record that picks "Power"
// or "Random" can therefore be set up, but its task fails when it runs and nothing follows it.
int32_t NotForInts(int32_t, int32_t) { throw NotSupportedError(); }
constexpr OperationRow<int32_t, int32_t> intOperations[] = {
    {"Add", AddInt},       {"Substract", SubstractInt}, {"Multiply", MultiplyInt},
    {"Divide", DivideInt}, {"Power", NotForInts},       {"Random", NotForInts},
};
const Register<CalculationTaskSpecification<intOperations>> skillIntCalculationTask(
    "SkillIntCalculationTaskSpecification");

// Has a third operand and no OperandType, so this row does not fit CalculationTaskSpecification
// and has a record of its own below.
struct Vector3Row {
    std::string_view Name;
    Vector3 (*Compute)(const Vector3& left, const Vector3& right, float scalar);
};
// The rows share one signature and ignore the operands they do not need. The row "Scale"
// multiplies by the number, so (1, 2, 3) with 2 gives (2, 4, 6), while the function Scale serves
// "ComponentwiseMultiply".
constexpr Vector3Row vector3Operations[] = {
    {"Add", [](const Vector3& l, const Vector3& r, float) { return l + r; }},
    {"ComponentwiseMultiply", [](const Vector3& l, const Vector3& r, float) { return Scale(l, r); }},
    {"Normalize", [](const Vector3& l, const Vector3&, float) { return l.Normalized(); }},
    {"Substract", [](const Vector3& l, const Vector3& r, float) { return l - r; }},
    {"Scale", [](const Vector3& l, const Vector3&, float scalar) { return l * scalar; }},
};

struct SkillVector3CalculationTaskSpecification final
    : OperationTaskSpecification<InstantTaskSpecification, vector3Operations> {
    Variable<Vector3> Left, Right;
    Variable<float> Scalar;
    Variable<Vector3> Result;

    void Run(SkillTask& task) const override {
        const Vector3 left = task.GetVariableValue(Left, {});
        const Vector3 right = task.GetVariableValue(Right, {});
        // Right and Scalar are read for every operation, also for "Normalize", which uses neither.
        // A missing Scalar counts as 0, so "Scale" then yields the zero vector for a finite Left.
        task.SetVariableValue(Result, operation->Compute(left, right, task.GetVariableValue(Scalar, 0)));
    }

    static void Fields(auto&& f) {
        using Self = SkillVector3CalculationTaskSpecification;
        f(Extends<Self, OperationTaskSpecification<InstantTaskSpecification, vector3Operations>>);
        f(Member<&Self::Left>);
        f(Member<&Self::Right>);
        f(Member<&Self::Scalar>);
        f(Member<&Self::Result>);
    }
};
static_assert(Registered<SkillVector3CalculationTaskSpecification>);

// ---- Writing a value down ----

/// The value is read twice, so that the two results of a random one differ.
struct SkillFloatSetTaskSpecification final : InstantTaskSpecification {
    Variable<float> SetValue, ResultFloat;
    Variable<int32_t> ResultInt;

    void Run(SkillTask& task) const override {
        task.SetVariableValue(ResultFloat, task.GetVariableValue(SetValue, 0));
        // This read comes after ResultFloat has been written and sees that change. If SetValue
        // computes x + 1 and ResultFloat is x, starting at 4, then x becomes 5 and ResultInt gets
        // 6.
        task.SetVariableValue(ResultInt, Engine::ToInt(task.GetVariableValue(SetValue, 0)));
    }

    static void Fields(auto&& f) {
        f(Extends<SkillFloatSetTaskSpecification, InstantTaskSpecification>);
        f(Member<&SkillFloatSetTaskSpecification::SetValue>);
        f(Member<&SkillFloatSetTaskSpecification::ResultFloat>);
        f(Member<&SkillFloatSetTaskSpecification::ResultInt>);
    }
};
static_assert(Registered<SkillFloatSetTaskSpecification>);

/// Sets an integer variable.
struct SkillIntSetTaskSpecification final : InstantTaskSpecification {
    Variable<int32_t> SetValue, ResultInt;
    Variable<float> ResultFloat;

    void Run(SkillTask& task) const override {
        task.SetVariableValue(ResultInt, task.GetVariableValue(SetValue, 0));
        // A float holds whole numbers exactly only up to 16,777,216, so 16,777,217 arrives as
        // 16,777,216. ResultInt keeps the exact value.
        task.SetVariableValue(ResultFloat, static_cast<float>(task.GetVariableValue(SetValue, 0)));
    }

    static void Fields(auto&& f) {
        f(Extends<SkillIntSetTaskSpecification, InstantTaskSpecification>);
        f(Member<&SkillIntSetTaskSpecification::SetValue>);
        f(Member<&SkillIntSetTaskSpecification::ResultInt>);
        f(Member<&SkillIntSetTaskSpecification::ResultFloat>);
    }
};
static_assert(Registered<SkillIntSetTaskSpecification>);

struct SkillSetBoolTaskSpecification final : InstantTaskSpecification {
    Variable<bool> input, output;

    // A missing input writes false and does not leave the output as it was.
    void Run(SkillTask& task) const override { task.SetVariableValue(output, task.GetVariableValue(input, false)); }

    static void Fields(auto&& f) {
        f(Extends<SkillSetBoolTaskSpecification, InstantTaskSpecification>);
        f(Member<&SkillSetBoolTaskSpecification::input>);
        f(Member<&SkillSetBoolTaskSpecification::output>);
    }
};
static_assert(Registered<SkillSetBoolTaskSpecification>);

struct SkillStringSetTaskSpecification final : InstantTaskSpecification {
    Variable<Text> SetValue, ResultString;

    void Run(SkillTask& task) const override {
        // Without a SetValue the result is overwritten with an empty text, which makes this a way
        // to clear it.
        task.SetVariableValue(ResultString, task.GetVariableValue(SetValue, {}));
    }

    static void Fields(auto&& f) {
        f(Extends<SkillStringSetTaskSpecification, InstantTaskSpecification>);
        f(Member<&SkillStringSetTaskSpecification::SetValue>);
        f(Member<&SkillStringSetTaskSpecification::ResultString>);
    }
};
static_assert(Registered<SkillStringSetTaskSpecification>);

struct TeamSetTaskSpecification final : InstantTaskSpecification {
    Variable<Common::Team> SetValue, ResultTeam;

    void Run(SkillTask& task) const override {
        // A missing team is written as TeamInvalid, so later tasks can tell it from a real one.
        task.SetVariableValue(ResultTeam, task.GetVariableValue(SetValue, Common::Team::TeamInvalid));
    }

    static void Fields(auto&& f) {
        f(Extends<TeamSetTaskSpecification, InstantTaskSpecification>);
        f(Member<&TeamSetTaskSpecification::SetValue>);
        f(Member<&TeamSetTaskSpecification::ResultTeam>);
    }
};
static_assert(Registered<TeamSetTaskSpecification>);

/// The current tick, unless there is a value.
struct SkillTimestampSetTaskSpecification final : InstantTaskSpecification {
    Variable<uint32_t> SetValue, Result;

    void Run(SkillTask& task) const override {
        // The tick is fetched even when SetValue has a value, since it is passed as the fallback.
        // Run at tick 120 without one, Result stays 120 while the match goes on.
        task.SetVariableValue(Result, task.GetVariableValue(SetValue, task.MapService().CurrentTick()));
    }

    static void Fields(auto&& f) {
        f(Extends<SkillTimestampSetTaskSpecification, InstantTaskSpecification>);
        f(Member<&SkillTimestampSetTaskSpecification::SetValue>);
        f(Member<&SkillTimestampSetTaskSpecification::Result>);
    }
};
static_assert(Registered<SkillTimestampSetTaskSpecification>);

struct SkillSkeletonPointSetTaskSpecification final : InstantTaskSpecification {
    // A constant of the record, used only where SetValue gives nothing. If the record sets
    // neither, None is written.
    Common::SkeletonPointType SkeletonPoint = Common::SkeletonPointType::None;
    Variable<Common::SkeletonPointType> SetValue, ResultInt;

    void Run(SkillTask& task) const override {
        task.SetVariableValue(ResultInt, task.GetVariableValue(SetValue, SkeletonPoint));
    }

    static void Fields(auto&& f) {
        f(Extends<SkillSkeletonPointSetTaskSpecification, InstantTaskSpecification>);
        f(Member<&SkillSkeletonPointSetTaskSpecification::SkeletonPoint>);
        f(Member<&SkillSkeletonPointSetTaskSpecification::SetValue>);
        f(Member<&SkillSkeletonPointSetTaskSpecification::ResultInt>);
    }
};
static_assert(Registered<SkillSkeletonPointSetTaskSpecification>);

/// Made of three numbers, unless there is a vector.
struct SkillVector3SetTaskSpecification final : InstantTaskSpecification {
    Variable<Vector3> input, output;
    Variable<float> x, y, z;

    void Run(SkillTask& task) const override {
        // Missing components count as 0, so with only x = 1 and z = 2 the vector is (1, 0, 2).
        const auto number = [&](const Variable<float>& variable) { return task.GetVariableValue(variable, 0); };
        // The test is on the variable itself, before any value is read. With an input, the three
        // numbers are not read at all; without one, the braces guarantee that they are read in the
        // order x, y, z.
        task.SetVariableValue(output, input ? task.GetVariableValue(input) : Vector3{number(x), number(y), number(z)});
    }

    static void Fields(auto&& f) {
        f(Extends<SkillVector3SetTaskSpecification, InstantTaskSpecification>);
        f(Member<&SkillVector3SetTaskSpecification::input>);
        f(Member<&SkillVector3SetTaskSpecification::output>);
        f(Member<&SkillVector3SetTaskSpecification::x>);
        f(Member<&SkillVector3SetTaskSpecification::y>);
        f(Member<&SkillVector3SetTaskSpecification::z>);
    }
};
static_assert(Registered<SkillVector3SetTaskSpecification>);

struct SkillConvertNullableVector3ToVector3TaskSpecification final : InstantTaskSpecification {
    Variable<std::optional<Vector3>> Input;
    Variable<Vector3> Result;
    // Decides whether a missing vector is an error of the skill or an expected case that NullValue
    // covers.
    bool ThrowOnNull = false;
    Vector3 NullValue;

    void Run(SkillTask& task) const override {
        // The fallback is an empty optional, so an unset Input and one that holds null are treated
        // alike from here on.
        const std::optional<Vector3> value = task.GetVariableValue(Input, {});
        // Thrown before the write, so Result stays untouched, and the failed task keeps the rest
        // of the chain from running with a made-up vector.
        if (!value && ThrowOnNull) {
            throw std::logic_error(
                "The given Vector3 was null, but must be set to a valid value in order for the skill to work.");
        }
        task.SetVariableValue(Result, value.value_or(NullValue));
    }

    static void Fields(auto&& f) {
        using Self = SkillConvertNullableVector3ToVector3TaskSpecification;
        f(Extends<Self, InstantTaskSpecification>);
        f(Member<&Self::Input>);
        f(Member<&Self::Result>);
        f(Member<&Self::ThrowOnNull>);
        f(Member<&Self::NullValue>);
    }
};
static_assert(Registered<SkillConvertNullableVector3ToVector3TaskSpecification>);

/// Seconds since the match began to count.
struct SkillGetTimeTaskSpecification final : InstantTaskSpecification {
    Variable<float> Result;

    void Run(SkillTask& task) const override {
        const IMapService& map = task.MapService();
        // Ticks times their length: tick 90 at 0.5 seconds each gives 45. The count becomes a
        // float first, so beyond 16,777,216 ticks single ones can no longer be told apart.
        task.SetVariableValue(Result, static_cast<float>(map.CurrentTick()) * map.SecondsPerTick());
    }

    static void Fields(auto&& f) {
        f(Extends<SkillGetTimeTaskSpecification, InstantTaskSpecification>);
        f(Member<&SkillGetTimeTaskSpecification::Result>);
    }
};
static_assert(Registered<SkillGetTimeTaskSpecification>);

// ---- Vectors on the ground ----

struct SkillGetVector3MagnitudeTaskSpecification final : InstantTaskSpecification {
    Variable<Vector3> inputVector;
    Variable<float> magnitude;

    void Run(SkillTask& task) const override {
        // The height is dropped before measuring: 3 and 4 along the ground with 10 upwards give 5.
        // A vector that points straight up therefore has the magnitude 0.
        task.SetVariableValue(magnitude, task.GetVariableValue(inputVector, {}).Flat().Magnitude());
    }

    static void Fields(auto&& f) {
        f(Extends<SkillGetVector3MagnitudeTaskSpecification, InstantTaskSpecification>);
        f(Member<&SkillGetVector3MagnitudeTaskSpecification::inputVector>);
        f(Member<&SkillGetVector3MagnitudeTaskSpecification::magnitude>);
    }
};
static_assert(Registered<SkillGetVector3MagnitudeTaskSpecification>);

/// Degrees, positive from the left vector clockwise as seen from above.
struct SkillVector3GetAngleTaskSpecification final : InstantTaskSpecification {
    Variable<Vector3> left, right;
    Variable<float> angle;

    void Run(SkillTask& task) const override {
        // Both vectors are flattened, so a difference in height does not change the angle. The
        // order matters: swapping left and right turns 90 into -90.
        const Vector3 from = task.GetVariableValue(left).Flat();
        const Vector3 to = task.GetVariableValue(right).Flat();
        task.SetVariableValue(angle, SignedAngle(from, to, Vector3::Up));
    }

    static void Fields(auto&& f) {
        f(Extends<SkillVector3GetAngleTaskSpecification, InstantTaskSpecification>);
        f(Member<&SkillVector3GetAngleTaskSpecification::left>);
        f(Member<&SkillVector3GetAngleTaskSpecification::right>);
        f(Member<&SkillVector3GetAngleTaskSpecification::angle>);
    }
};
static_assert(Registered<SkillVector3GetAngleTaskSpecification>);

/// By the angle about the up axis if there is one, else by the rotation.
struct SkillVector3RotateTaskSpecification final : InstantTaskSpecification {
    Variable<Vector3> input;
    Variable<Quaternion> rotation;
    Variable<float> angle;
    Variable<Vector3> output;

    void Run(SkillTask& task) const override {
        // Read even when there is no angle; the 0 is then discarded and does not stand for a turn
        // by nothing.
        const float degrees = task.GetVariableValue(angle, 0);
        const Vector3 vector = task.GetVariableValue(input);
        // An angle wins over a rotation, which is then not read. Turning about the up axis leaves
        // the height of the vector as it is, while a free rotation may tilt it.
        const Quaternion turn = angle ? Quaternion::AngleAxis(degrees, Vector3::Up) : task.GetVariableValue(rotation);
        // The quaternion must stand on the left, as it is applied to the vector. The input was
        // read before this write, so output may be the same variable.
        task.SetVariableValue(output, turn * vector);
    }

    static void Fields(auto&& f) {
        f(Extends<SkillVector3RotateTaskSpecification, InstantTaskSpecification>);
        f(Member<&SkillVector3RotateTaskSpecification::input>);
        f(Member<&SkillVector3RotateTaskSpecification::rotation>);
        f(Member<&SkillVector3RotateTaskSpecification::angle>);
        f(Member<&SkillVector3RotateTaskSpecification::output>);
    }
};
static_assert(Registered<SkillVector3RotateTaskSpecification>);

}  // namespace

}  // namespace Vornholt::Game::Core
