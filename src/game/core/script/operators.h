#pragma once

#include "engine/core/field_table.h"
#include "game/core/script/arithmetic.h"
#include "game/core/script/choice.h"
#include "game/core/script/variables.h"

// Variables that compute their value from others, anew at every read. An operator is a table of what it can do and a
// line that gives it its name for files:
//
//     constexpr CalculationRow<float, float> floatCalculationRows[] = {
//         {"Add", [](float left, float right) { return left + right; }},
//         …
//     };
//     const Engine::Register<Operator<floatCalculationRows>> floatCalculation("FloatCalculationSpecification");
//
// One with other variables than a left and a right one, or a source, is a record of its own: see vector_operators.cpp.
namespace Vornholt::Game::Core {

/// A variable that an operator reads.
template <class T>
using Input = std::shared_ptr<IGenericVariableContainer<ValueOf<T>>>;

/// For `CreateContainer`: an operator keeps the container that it found first.
template <class T>
Input<T> Bind(const Variable<T>& variable, const Asker& asker) {
    if (!variable) throw MissingInput(&variable);
    return variable->Share(asker);
}
/// For a variable that may be left out.
template <class T>
Input<T> BindOptional(const Variable<T>& variable, const Asker& asker) {
    return variable ? variable->Share(asker) : nullptr;
}

/// An operator whose `Type` says which row of its table it uses.
template <class Value, class Row>
struct OperatorSpecification : GenericVariableSpecification<Value> {
    std::string Type() const { return row.Name(); }
    void SetType(const std::string& name) { row.Set(name); }

    static void Fields(auto&& f) {
        f(Extends<OperatorSpecification, GenericVariableSpecification<Value>>);
        f(Member<&OperatorSpecification::Type>, &OperatorSpecification::SetType);
    }

protected:
    explicit OperatorSpecification(std::span<const Row> rows) : row(rows) {}

    Choice<Row> row;
};

/// For an operator that can do one thing only.
struct OnlyRow {
    std::string_view Name;
};

template <class Value, class Operand>
struct CalculationRow;

/// Over two operands of one type.
template <class Value, class Operand>
struct Calculation : OperatorSpecification<Value, CalculationRow<Value, Operand>> {
    using Base = OperatorSpecification<Value, CalculationRow<Value, Operand>>;

    Variable<Operand> LeftVariableSpecification, RightVariableSpecification;

    static void Fields(auto&& f) {
        f(Extends<Calculation, Base>);
        f(Member<&Calculation::LeftVariableSpecification>);
        f(Member<&Calculation::RightVariableSpecification>);
    }

protected:
    using Base::Base;

    VariableSpecification::Container CreateContainer(const Asker& asker, VariableContext) const override {
        const Input<Operand> left = Bind(LeftVariableSpecification, asker);
        const Input<Operand> right = Bind(RightVariableSpecification, asker);
        return Computed<ValueOf<Value>>([compute = this->row->Compute, left, right] {
            const ValueOf<Operand> first = left->Variable();  // random numbers are drawn in this order
            return compute(first, right->Variable());
        });
    }
};

template <class Value, class Operand>
struct CalculationRow {
    using Specification = Calculation<Value, Operand>;

    std::string_view Name;
    ValueOf<Value> (*Compute)(ValueOf<Operand> left, ValueOf<Operand> right);
};

template <class Value, class Source>
struct ConverterRow;

/// Over one variable. Some can be written, and pass it on.
template <class Value, class Source>
struct Converter : OperatorSpecification<Value, ConverterRow<Value, Source>> {
    using Base = OperatorSpecification<Value, ConverterRow<Value, Source>>;

    Variable<Source> SourceVariableSpecification;

    static void Fields(auto&& f) {
        f(Extends<Converter, Base>);
        f(Member<&Converter::SourceVariableSpecification>);
    }

protected:
    using Base::Base;

    VariableSpecification::Container CreateContainer(const Asker& asker, VariableContext) const override {
        const Input<Source> source = Bind(SourceVariableSpecification, asker);
        return Computed<ValueOf<Value>>([read = this->row->Read, source] { return read(*source); },
                                        [write = this->row->Write, source](const ValueOf<Value>& value) {
                                            if (!write) throw NotSupportedError();
                                            write(*source, value);
                                        });
    }
};

template <class Value, class Source>
struct ConverterRow {
    using Specification = Converter<Value, Source>;
    using Container = IGenericVariableContainer<ValueOf<Source>>;

    std::string_view Name;
    ValueOf<Value> (*Read)(const Container& source);
    void (*Write)(Container& source, const ValueOf<Value>& value) = nullptr;
};

/// The record of a table of rows.
template <auto& rows>
struct Operator final : std::remove_cvref_t<decltype(*rows)>::Specification {
    using Base = typename std::remove_cvref_t<decltype(*rows)>::Specification;

    Operator() : Base(rows) {}
    static void Fields(auto&& f) { f(Extends<Operator, Base>); }
};

}  // namespace Vornholt::Game::Core
