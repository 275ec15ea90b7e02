/*
 * Defines variables whose value is calculated from other variables: sums and parts of vectors,
 * random points, and rotations. Simple calculations are rows of a table handed to the `Operator`
 * template, while the structs further down write their own `CreateContainer`. Those bind their
 * inputs once, when the container is made, and calculate at every read. Results therefore follow
 * their inputs, two reads of a random point may differ, and a write throws `NotSupportedError`.
 */
#include <cmath>

#include "engine/core/random.h"
#include "game/core/script/operators.h"

namespace Vornholt::Game::Core {

namespace {

using Engine::Register;
using Engine::Registered;

constexpr CalculationRow<Vector3, Vector3> vector3CalculationRows[] = {
    {"Add", [](Vector3 l, Vector3 r) { return l + r; }},
    {"Substract", [](Vector3 l, Vector3 r) { return l - r; }},
};
const Register<Operator<vector3CalculationRows>> vector3Calculation("Vector3CalculationSpecification");

// The first type is that of the result, the second that of both operands: here two vectors give a
// rotation.
constexpr CalculationRow<Quaternion, Vector3> vector3QuaternionRows[] = {
    {"FromToRotation", [](Vector3 l, Vector3 r) { return Quaternion::FromTo(l, r); }},
};
const Register<Operator<vector3QuaternionRows>> vector3QuaternionConverter("Vector3QuaternionConverterSpecification");

// These rows get the container of the input rather than its value, and read it themselves. For (3,
// 0, 4) `Magnitude` gives 5 and `SqrtMagnitude` 25.
constexpr ConverterRow<float, Vector3> vector3FloatRows[] = {
    {"Magnitude", [](auto& v) { return v.Variable().Magnitude(); }},
    {"SqrtMagnitude", [](auto& v) { return v.Variable().SqrMagnitude(); }},  // the square, whatever its name says
    {"X", [](auto& v) { return v.Variable().X; }},
    {"Y", [](auto& v) { return v.Variable().Y; }},
    {"Z", [](auto& v) { return v.Variable().Z; }},
};
const Register<Operator<vector3FloatRows>> vector3FloatConverter("Vector3FloatConverterSpecification");

// The same calculations as the first two rows of the table above, with another name for the
// second.
constexpr ConverterRow<float, Vector3> vector3MagnitudeRows[] = {
    {"Magnitude", [](auto& v) { return v.Variable().Magnitude(); }},
    {"SqrMagnitude", [](auto& v) { return v.Variable().SqrMagnitude(); }},
};
const Register<Operator<vector3MagnitudeRows>> vector3MagnitudeConverter("Vector3MagnitudeConverterSpecification");

constexpr ConverterRow<Vector3, Vector3> vector3Vector3Rows[] = {
    {"Normalize", [](auto& v) { return v.Variable().Normalized(); }},
};
const Register<Operator<vector3Vector3Rows>> vector3Vector3("Vector3Vector3Specification");

// ---- Vectors and numbers ----

/// Every point of the disc is equally likely.
Vector3 RandomPointAround(const Vector3& center, float radius) {
    // With NaN the comparison in the loop would never hold, and the loop would never end.
    if (!std::isfinite(radius) || !center.IsFinite()) throw std::domain_error("a random point needs finite numbers");
    // Draws from the square around the centre until a point falls into the circle, which takes 4
    // draws for 3 hits or so. With radius 2, offsets of 1.5 and 1.8 give 5.49, more than 4, and
    // are drawn again; 1 and 1.5 give 3.25 and stay. The height is that of the centre.
    for (;;) {
        const float x = RandomFloat(center.X - radius, center.X + radius);
        const float z = RandomFloat(center.Z - radius, center.Z + radius);
        const Vector3 point{x, center.Y, z};
        // Equality has to count: with a radius of 0 the centre itself is the answer, and a strict
        // comparison would refuse it forever.
        if ((point - center).SqrMagnitude() <= radius * radius) return point;
    }
}

struct Vector3FloatRow {
    std::string_view Name;
    // The meaning of `parameter` depends on the row: a radius for `RandomPoint`, a factor for
    // `Scale`.
    Vector3 (*Compute)(const Vector3& vector, float parameter);
};
constexpr Vector3FloatRow vector3FloatCalculationRows[] = {
    {"RandomPoint", RandomPointAround},
    {"Scale", [](const Vector3& vector, float factor) { return vector * factor; }},
};

struct Vector3FloatCalculationSpecification final : OperatorSpecification<Vector3, Vector3FloatRow> {
    Variable<Vector3> Vector;
    Variable<float> Parameter;

    Vector3FloatCalculationSpecification() : OperatorSpecification(vector3FloatCalculationRows) {}

    static void Fields(auto&& f) {
        f(Extends<Vector3FloatCalculationSpecification, OperatorSpecification<Vector3, Vector3FloatRow>>);
        f(Member<&Vector3FloatCalculationSpecification::Vector>);
        f(Member<&Vector3FloatCalculationSpecification::Parameter>);
    }

protected:
    Container CreateContainer(const Asker& asker, VariableContext) const override {
        return Computed<Vector3>(
            [compute = row->Compute, vector = Bind(Vector, asker), parameter = Bind(Parameter, asker)] {
                // Read in a statement of its own because C++ leaves the order of arguments open.
                // The vector thus comes before the parameter, which matters when both draw random
                // numbers.
                const Vector3 center = vector->Variable();
                return compute(center, parameter->Variable());
            });
    }
};
static_assert(Registered<Vector3FloatCalculationSpecification>);

// The row has just a name: there is nothing to choose, and the calculation stands in
// `CreateContainer`.
constexpr OnlyRow randomPointRows[] = {{"RandomPoint"}};

/// A point in a sector. It is the distance that is equally likely, so points gather around the position.
struct RandomVector3Specification final : OperatorSpecification<Vector3, OnlyRow> {
    Variable<Vector3> Position;
    Variable<float> Radius;
    Variable<float> MinAngle, MaxAngle;  // degrees from forward to the right; all around when left out

    RandomVector3Specification() : OperatorSpecification(randomPointRows) {}

    static void Fields(auto&& f) {
        f(Extends<RandomVector3Specification, OperatorSpecification<Vector3, OnlyRow>>);
        f(Member<&RandomVector3Specification::Position>);
        f(Member<&RandomVector3Specification::Radius>);
        f(Member<&RandomVector3Specification::MinAngle>);
        f(Member<&RandomVector3Specification::MaxAngle>);
    }

protected:
    Container CreateContainer(const Asker& asker, VariableContext) const override {
        return Computed<Vector3>([position = Bind(Position, asker), radius = Bind(Radius, asker),
                                  minAngle = BindOptional(MinAngle, asker), maxAngle = BindOptional(MaxAngle, asker)] {
            const Vector3 center = position->Variable();
            const float farthest = radius->Variable();
            // Each limit has its own default. `MinAngle` 90 alone gives 90 to 360, `MaxAngle` 90
            // alone gives 0 to 90.
            const float from = minAngle ? minAngle->Variable() : 0;
            const float to = maxAngle ? maxAngle->Variable() : 360;
            // The angle is drawn before the distance, and the turn is about the up axis, so the
            // point keeps the height of the centre.
            const Quaternion heading = Quaternion::AngleAxis(RandomFloat(from, to), Vector3::Up);
            // The heading turns the forward vector first, then the distance scales it: 90 degrees
            // and 3 lead 3 units to the right. Half of the points land within half the radius,
            // which is a quarter of the area.
            return center + heading * Vector3::Forward * RandomFloat(0, farthest);
        });
    }
};
static_assert(Registered<RandomVector3Specification>);

struct SetVector3ValuesSpecifaction final : GenericVariableSpecification<Vector3> {
    Variable<float> X, Y, Z;

    static void Fields(auto&& f) {
        f(Extends<SetVector3ValuesSpecifaction, GenericVariableSpecification<Vector3>>);
        f(Member<&SetVector3ValuesSpecifaction::X>);
        f(Member<&SetVector3ValuesSpecifaction::Y>);
        f(Member<&SetVector3ValuesSpecifaction::Z>);
    }

protected:
    Container CreateContainer(const Asker& asker, VariableContext) const override {
        return Computed<Vector3>([x = Bind(X, asker), y = Bind(Y, asker), z = Bind(Z, asker)] {
            // The braces matter: they fix the order of the reads as x, y, z, which parentheses
            // would leave open.
            return Vector3{x->Variable(), y->Variable(), z->Variable()};
        });
    }
};
static_assert(Registered<SetVector3ValuesSpecifaction>);

// ---- Rotations ----

struct Vector3RotationSpecification final : GenericVariableSpecification<Vector3> {
    Variable<Vector3> LeftVariableSpecification;
    Variable<Quaternion> RightVariableSpecification;

    static void Fields(auto&& f) {
        f(Extends<Vector3RotationSpecification, GenericVariableSpecification<Vector3>>);
        f(Member<&Vector3RotationSpecification::LeftVariableSpecification>);
        f(Member<&Vector3RotationSpecification::RightVariableSpecification>);
    }

protected:
    Container CreateContainer(const Asker& asker, VariableContext) const override {
        return Computed<Vector3>(
            [vector = Bind(LeftVariableSpecification, asker), rotation = Bind(RightVariableSpecification, asker)] {
                // The rotation is read first, in its own statement, since the operands of the
                // product have no fixed order. A vector 2 units forward, turned by 90 degrees
                // about the up axis, ends 2 units to the right.
                const Quaternion turn = rotation->Variable();
                return turn * vector->Variable();
            });
    }
};
static_assert(Registered<Vector3RotationSpecification>);

/// Leaves out the turns about some axes. Without those about x and z the heading remains.
struct QuaternionFilterSpecification final : GenericVariableSpecification<Quaternion> {
    bool IgnoreX = false, IgnoreY = false, IgnoreZ = false;
    Variable<Quaternion> SourceVariableSpecification;

    static void Fields(auto&& f) {
        f(Extends<QuaternionFilterSpecification, GenericVariableSpecification<Quaternion>>);
        f(Member<&QuaternionFilterSpecification::IgnoreX>);
        f(Member<&QuaternionFilterSpecification::IgnoreY>);
        f(Member<&QuaternionFilterSpecification::IgnoreZ>);
        f(Member<&QuaternionFilterSpecification::SourceVariableSpecification>);
    }

protected:
    Container CreateContainer(const Asker& asker, VariableContext) const override {
        // `this` is captured, so the flags are looked up at each read and the record must outlive
        // the container.
        return Computed<Quaternion>([this, source = Bind(SourceVariableSpecification, asker)] {
            // Single axes can be dropped only as angles, hence the way there and back. With
            // `IgnoreX` and `IgnoreZ` set, angles of (10, 90, 5) become (0, 90, 0).
            const Vector3 angles = source->Variable().EulerAngles();
            return Quaternion::Euler(IgnoreX ? 0 : angles.X, IgnoreY ? 0 : angles.Y, IgnoreZ ? 0 : angles.Z);
        });
    }
};
static_assert(Registered<QuaternionFilterSpecification>);

}  // namespace

}  // namespace Vornholt::Game::Core
