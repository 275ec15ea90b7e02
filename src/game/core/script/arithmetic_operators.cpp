/*
 * Defines the script operators that calculate, compare and combine values, and those that read the
 * match's ticks. Simple ones are just a table of named functions, registered under the name that
 * files use. Those with a constant, a variable number of inputs or a need for the map service are
 * structs of their own: they list their fields for loading, and CreateContainer binds the inputs
 * and returns a container that computes from them. Binding happens once per container, while the
 * inputs are read inside the computing function.
 */
#include <algorithm>
#include <cmath>

#include "engine/math/curve.h"
#include "game/core/map_service.h"
#include "game/core/records/npc_specifications.h"
#include "game/core/records/unit_specification.h"
#include "game/core/script/operators.h"
#include "game/core/script/skill_task_context.h"
#include "net/common/match.h"
#include "net/common/team.h"

namespace Vornholt::Game::Core {

namespace {

using Engine::Register;
using Engine::Registered;

// ---- Two operands ----

constexpr CalculationRow<float, float> floatCalculationRows[] = {
    {"Add", AddFloat},
    {"Substract", SubstractFloat},
    {"Multiply", MultiplyFloat},
    {"Divide", DivideFloat},
    {"Power", PowerFloat},
    {"Random", RandomFloat},
    {"Min", [](float l, float r) { return l < r ? l : r; }},
    {"Max", [](float l, float r) { return l > r ? l : r; }},
};
// Files choose a row by its name, so the names must stay as they are spelled. Min and Max return
// the right operand when either one is NaN, since the comparison is then false: Min of NaN and 2
// is 2, Min of 2 and NaN is NaN.
const Register<Operator<floatCalculationRows>> floatCalculation("FloatCalculationSpecification");

// Add, Substract and Multiply wrap around, while Divide throws on a zero divisor and on a quotient
// that does not fit. There is no Power row for whole numbers.
constexpr CalculationRow<int32_t, int32_t> intCalculationRows[] = {
    {"Add", AddInt},
    {"Substract", SubstractInt},
    {"Multiply", MultiplyInt},
    {"Divide", DivideInt},
    {"Random", [](int32_t l, int32_t r) { return Engine::Random::Game().Range(l, r); }},
    {"Min", [](int32_t l, int32_t r) { return std::min(l, r); }},
    {"Max", [](int32_t l, int32_t r) { return std::max(l, r); }},
};
const Register<Operator<intCalculationRows>> intCalculation("IntCalculationSpecification");

// One table serves both number types. Floats are compared exactly, without a tolerance, and a NaN
// on either side makes every row false except Unequal.
template <class T>
constexpr CalculationRow<bool, T> comparisonRows[] = {
    {"Smaller", [](T l, T r) { return l < r; }},         {"Equal", [](T l, T r) { return l == r; }},
    {"Greater", [](T l, T r) { return l > r; }},         {"SmallerOrEqual", [](T l, T r) { return l <= r; }},
    {"GreaterOrEqual", [](T l, T r) { return l >= r; }}, {"Unequal", [](T l, T r) { return l != r; }},
};
const Register<Operator<comparisonRows<float>>> floatComparison("FloatComparisonSpecification");
const Register<Operator<comparisonRows<int32_t>>> intComparision("IntComparisionSpecification");

// For enums, which are only tested for being the same. Another enum type needs no new rows, just a
// registration like those below.
template <class T>
constexpr CalculationRow<bool, T> equalityRows[] = {
    {"Equal", [](T l, T r) { return l == r; }},
    {"Unequal", [](T l, T r) { return l != r; }},
};
const Register<Operator<equalityRows<CreepType>>> creepTypeComparision("CreepTypeComparisionSpecification");
const Register<Operator<equalityRows<UnitSpecification::Role>>> tankRoleComparision("TankRoleComparisionSpecification");
const Register<Operator<equalityRows<Common::Team>>> teamComparision("TeamComparisionSpecification");
const Register<Operator<equalityRows<Common::TutorialResponseEventType>>> tutorialResponseEventTypeComparision(
    "TutorialResponseEventTypeComparisionSpecification");

// A missing text counts as one without characters: a missing one and "ab" give "ab", and two
// missing ones still give a text rather than none.
constexpr CalculationRow<Text, Text> stringOperationRows[] = {
    {"Concat", [](Text l, Text r) -> Text { return l.value_or("") + r.value_or(""); }},
};
const Register<Operator<stringOperationRows>> stringOperation("StringOperationSpecification");

// The rows take the containers and not their values, so that each row decides whether the right
// operand is read at all.
struct BoolRow {
    std::string_view Name;
    bool (*Read)(const IGenericVariableContainer<bool>& left, const IGenericVariableContainer<bool>& right);
};
constexpr BoolRow boolOperationRows[] = {
    {"AND", [](const auto& l, const auto& r) { return l.Variable() && r.Variable(); }},
    {"OR", [](const auto& l, const auto& r) { return l.Variable() || r.Variable(); }},
    {"XOR",
     [](const auto& l, const auto& r) {
         // XOR needs both values. The left one is stored first because the operands of != may be
         // evaluated in either order, which would matter for inputs whose reading has an effect.
         const bool left = l.Variable();
         return left != r.Variable();
     }},
};

/// Reads its right operand only when the left one leaves the answer open.
struct BoolOperationSpecification final : OperatorSpecification<bool, BoolRow> {
    Variable<bool> LeftVariableSpecification, RightVariableSpecification;

    BoolOperationSpecification() : OperatorSpecification(boolOperationRows) {}

    static void Fields(auto&& f) {
        f(Extends<BoolOperationSpecification, OperatorSpecification<bool, BoolRow>>);
        f(Member<&BoolOperationSpecification::LeftVariableSpecification>);
        f(Member<&BoolOperationSpecification::RightVariableSpecification>);
    }

protected:
    Container CreateContainer(const Asker& asker, VariableContext) const override {
        // Both operands are bound here, even if the right one is never read later. The row's
        // function is copied, so the lambda does not depend on this specification.
        return Computed<bool>([read = row->Read, left = Bind(LeftVariableSpecification, asker),
                               right = Bind(RightVariableSpecification, asker)] { return read(*left, *right); });
    }
};
static_assert(Registered<BoolOperationSpecification>);

// ---- Against a constant, and over several ----

constexpr CalculationRow<float, float> floatFixedCalculationRows[] = {
    {"Add", AddFloat},
    {"Substract", SubstractFloat},
    {"Multiply", MultiplyFloat},
    {"Divide", DivideFloat},
    {"Power", PowerFloat},
    {"Threshold", [](float l, float r) { return l >= r ? 1.f : 0.f; }},
    {"InvertThreshold", [](float l, float r) { return l >= r ? 0.f : 1.f; }},
    {"ZeroOrOne", [](float l, float r) { return l > r ? 1.f : 0.f; }},
};

// Compares or combines an input with a number fixed in the file. The three step rows differ at the
// limit: for 5 against 5, Threshold gives 1, InvertThreshold 0 and ZeroOrOne 0, because the last
// asks for strictly greater.
struct FloatFixedCalculationSpecification final : OperatorSpecification<float, CalculationRow<float, float>> {
    Variable<float> LeftVariableSpecification;
    float RightVariable = 0;

    FloatFixedCalculationSpecification() : OperatorSpecification(floatFixedCalculationRows) {}

    static void Fields(auto&& f) {
        f(Extends<FloatFixedCalculationSpecification, OperatorSpecification<float, CalculationRow<float, float>>>);
        f(Member<&FloatFixedCalculationSpecification::LeftVariableSpecification>);
        f(Member<&FloatFixedCalculationSpecification::RightVariable>);
    }

protected:
    Container CreateContainer(const Asker& asker, VariableContext) const override {
        // The row and the constant are read through this, so the specification must outlive the
        // container.
        return Computed<float>([this, left = Bind(LeftVariableSpecification, asker)] {
            return row->Compute(left->Variable(), RightVariable);
        });
    }
};
static_assert(Registered<FloatFixedCalculationSpecification>);

// Start is the value before the first input, and so also the result when there are no inputs.
struct FoldRow {
    std::string_view Name;
    float Start;
    float (*Fold)(float x, float value);
};
// ZeroOrOne turns to 1 at an input of exactly 1 and stays there: 0.5, 1, 3 gives 0, 1, 1. In Min
// and Max a NaN is taken over and then kept, since no later comparison with it is true; the rows
// for two operands behave differently.
constexpr FoldRow floatMultiCalculationRows[] = {
    {"Add", 0, [](float x, float value) { return x + value; }},
    {"Substract", 0, [](float x, float value) { return x - value; }},
    {"Multiply", 1, [](float x, float value) { return x * value; }},
    {"ZeroOrOne", 0, [](float x, float value) { return value == 1 ? 1 : x; }},
    {"Min", 0, [](float x, float value) { return std::isnan(value) || value < x ? value : x; }},
    {"Max", 0, [](float x, float value) { return std::isnan(value) || value > x ? value : x; }},
};

/// Folds from a fixed start: the difference of 5 and 3 is -8, the smallest of 2 and 3 is 0.
struct FloatMultiCalculationSpecification final : OperatorSpecification<float, FoldRow> {
    Variable<float> Variable1, Variable2, Variable3, Variable4, Variable5, Variable6;

    FloatMultiCalculationSpecification() : OperatorSpecification(floatMultiCalculationRows) {}

    static void Fields(auto&& f) {
        f(Extends<FloatMultiCalculationSpecification, OperatorSpecification<float, FoldRow>>);
        f(Member<&FloatMultiCalculationSpecification::Variable1>);
        f(Member<&FloatMultiCalculationSpecification::Variable2>);
        f(Member<&FloatMultiCalculationSpecification::Variable3>);
        f(Member<&FloatMultiCalculationSpecification::Variable4>);
        f(Member<&FloatMultiCalculationSpecification::Variable5>);
        f(Member<&FloatMultiCalculationSpecification::Variable6>);
    }

protected:
    Container CreateContainer(const Asker& asker, VariableContext) const override {
        std::vector<Input<float>> inputs;
        for (const auto* variable : {&Variable1, &Variable2, &Variable3, &Variable4, &Variable5, &Variable6}) {
            // Unset inputs are left out instead of counting as 0, which would turn any product
            // into 0. The rest keep their order.
            if (*variable) inputs.push_back(Bind(*variable, asker));
        }
        // The lambda owns its inputs and its own copy of the row choice. With Multiply and the
        // inputs 2 and 3 it goes 1, 2, 6; with no inputs it returns 1.
        return Computed<float>([row = row, inputs = std::move(inputs)] {
            float x = row->Start;
            for (const Input<float>& input : inputs) x = row->Fold(x, input->Variable());
            return x;
        });
    }
};
static_assert(Registered<FloatMultiCalculationSpecification>);

struct FloatAnimationCurveSpecification final : GenericVariableSpecification<float> {
    Engine::Curve Curve{{{0, 1, 0, -1}, {1, 0, -1, 0}}};
    Variable<float> LeftVariableSpecification;

    static void Fields(auto&& f) {
        f(Extends<FloatAnimationCurveSpecification, GenericVariableSpecification<float>>);
        f(Member<&FloatAnimationCurveSpecification::Curve>);
        f(Member<&FloatAnimationCurveSpecification::LeftVariableSpecification>);
    }

protected:
    Container CreateContainer(const Asker& asker, VariableContext) const override {
        // The curve is not copied but read through this, so the specification has to live as long
        // as the container.
        return Computed<float>(
            [this, left = Bind(LeftVariableSpecification, asker)] { return Curve.Evaluate(left->Variable()); });
    }
};
static_assert(Registered<FloatAnimationCurveSpecification>);

// ---- Time ----

constexpr OnlyRow deltaSecRows[] = {{"DeltaSec"}}, currentRows[] = {{"Current"}};

/// Seconds from the right tick to the left one.
struct TimestampCalculationSpecification final : OperatorSpecification<float, OnlyRow> {
    Variable<uint32_t> LeftVariableSpecification, RightVariableSpecification;

    TimestampCalculationSpecification() : OperatorSpecification(deltaSecRows) {}

    static void Fields(auto&& f) {
        f(Extends<TimestampCalculationSpecification, OperatorSpecification<float, OnlyRow>>);
        f(Member<&TimestampCalculationSpecification::LeftVariableSpecification>);
        f(Member<&TimestampCalculationSpecification::RightVariableSpecification>);
    }

protected:
    Container CreateContainer(const Asker& asker, VariableContext) const override {
        // The map service is looked up once, here, and held by reference, so it must outlive the
        // container.
        return Computed<float>([&map = asker.Context.MapService(), left = Bind(LeftVariableSpecification, asker),
                                right = Bind(RightVariableSpecification, asker)] {
            // Stored first so that the left tick is read before the right one; the order of
            // evaluation among call arguments is unspecified. The wider signed type holds every
            // 32-bit tick unchanged.
            const int64_t now = left->Variable();
            return map.ConvertDeltaTicksToSeconds(now, right->Variable());
        });
    }
};
static_assert(Registered<TimestampCalculationSpecification>);

// Has no inputs: the tick is asked of the map service when the value is computed, not when the
// container is made.
struct TimestampGetSpecification final : OperatorSpecification<uint32_t, OnlyRow> {
    TimestampGetSpecification() : OperatorSpecification(currentRows) {}
    static void Fields(auto&& f) { f(Extends<TimestampGetSpecification, OperatorSpecification<uint32_t, OnlyRow>>); }

protected:
    Container CreateContainer(const Asker& asker, VariableContext) const override {
        return Computed<uint32_t>([&map = asker.Context.MapService()] { return map.CurrentTick(); });
    }
};
static_assert(Registered<TimestampGetSpecification>);

}  // namespace

}  // namespace Vornholt::Game::Core
