#include "ui/framework/bound.h"

#include <stdexcept>

#include "engine/assets/resources.h"
#include "engine/core/field_table.h"
#include "engine/core/text.h"
#include "engine/math/color.h"
#include "engine/math/vector.h"
#include "engine/render/material.h"
#include "engine/render/sprite.h"

namespace Vornholt::UI {

using Engine::IntegerType;
using Engine::ValueKind;
using Engine::ValueType;
using Engine::ValueTypeOf;

BindingSpecification::BindingType BindingSpecification::Type() const {
    if (text_.starts_with('=')) return BindingType::Fix;
    if (Operand().empty()) return BindingType::None;
    return text_.starts_with('@') ? BindingType::ViewReflection : BindingType::Reflection;
}

std::string_view BindingSpecification::Operand() const {
    return std::string_view(text_).substr(text_.find_first_of("=@!") == 0 ? 1 : 0);
}

bool BoundValueType::Parse(std::string_view text, void* value) const {
    *static_cast<BindingSpecification*>(value) = std::string(text);
    return true;
}

void BoundValueType::Print(const void* value, std::string& text) const {
    text += static_cast<const BindingSpecification*>(value)->Text();
}

void BoundValueType::Copy(const void* from, void* to, Engine::FieldCopy&) const {
    *static_cast<BindingSpecification*>(to) = *static_cast<const BindingSpecification*>(from);
}

// ---- Conversions ----

namespace {

template <class T>
bool Is(const ValueType& type) {
    return &type == &ValueTypeOf<T>();
}

bool IsObject(const ValueType& type) { return type.Kind == ValueKind::Pointer || type.Kind == ValueKind::Reference; }

template <class T>
const T& At(const BoundValue& value) {
    return *static_cast<const T*>(value.Value);
}

/// Throws when the object is of another class.
template <class T>
BindingSource ObjectOf(const BoundValue& value) {
    BindingSource object(*value.Type, value.Value);
    if (object && !object.As<T>()) {
        throw std::invalid_argument(
            Engine::Format("A {0} cannot be bound as {1}", object.Record().ClassName, Engine::TargetClassOf<T>.Name));
    }
    return object;
}

/// The rule for plain values: exactly that type.
template <class T>
struct Rule {
    static bool Accepts(const ValueType& type) { return Is<T>(type); }
    static T Convert(const BoundValue& value) { return At<T>(value); }
    static bool Parse(std::string_view text, T& value) { return ValueTypeOf<T>().Parse(text, &value); }
};

struct NoFixedValue {
    static bool Parse(std::string_view, auto&) { return false; }
};

template <>
bool Rule<int32_t>::Accepts(const ValueType& type) {
    return Is<int32_t>(type) || type.Kind == ValueKind::Enum;
}
template <>
int32_t Rule<int32_t>::Convert(const BoundValue& value) {
    return static_cast<int32_t>(static_cast<const IntegerType&>(*value.Type).Get(value.Value));
}

template <>
struct Rule<Condition> {
    static bool Accepts(const ValueType& type) { return Is<bool>(type) || Is<std::string>(type) || IsObject(type); }
    static Condition Convert(const BoundValue& value) {
        if (Is<bool>(*value.Type)) return {At<bool>(value)};
        if (Is<std::string>(*value.Type)) return {!At<std::string>(value).empty()};
        const BindingSource object(*value.Type, value.Value);
        if (auto* command = object.As<ICommand>()) return {command->CanExecute()};
        return {bool(object)};
    }
    static bool Parse(std::string_view text, Condition& value) { return Rule<bool>::Parse(text, value.Holds); }
};

template <>
struct Rule<Printable> {
    static bool Accepts(const ValueType& type) {
        return Is<std::string>(type) || Is<float>(type) || type.Kind == ValueKind::Integer ||
               type.Kind == ValueKind::Enum;
    }
    static Printable Convert(const BoundValue& value) {
        if (Is<std::string>(*value.Type)) return {At<std::string>(value)};
        if (Is<float>(*value.Type)) return {Engine::FormatLocal("{0}", At<float>(value))};
        Printable printed;
        value.Type->Print(value.Value, printed.Text);
        return printed;
    }
    static bool Parse(std::string_view text, Printable& value) { return value.Text = text, true; }
};

template <class T>
struct Rule<Ref<T>> {
    static bool Accepts(const ValueType& type) { return IsObject(type) && type.Name == Engine::TargetClassOf<T>.Name; }
    static Ref<T> Convert(const BoundValue& value) { return ObjectOf<T>(value).template As<T>(); }
    static bool Parse(std::string_view text, Ref<T>& value) { return bool(value = Engine::Resources::Load<T>(text)); }
};

template <>
struct Rule<Command> : NoFixedValue {
    static bool Accepts(const ValueType& type) { return IsObject(type) && type.Name.find("Command") != type.Name.npos; }
    static Command Convert(const BoundValue& value) { return ObjectOf<ICommand>(value).Shared<ICommand>(); }
};

template <>
struct Rule<BindingSource> : NoFixedValue {
    static bool Accepts(const ValueType& type) { return IsObject(type); }
    static BindingSource Convert(const BoundValue& value) { return {*value.Type, value.Value}; }
};

template <>
struct Rule<BoundList> : NoFixedValue {
    static bool Accepts(const ValueType& type) {
        return type.Kind == ValueKind::List && IsObject(static_cast<const Engine::ListType&>(type).Element);
    }
    static BoundList Convert(const BoundValue& value) {
        const auto& list = static_cast<const Engine::ListType&>(*value.Type);
        BoundList elements;
        for (size_t i = 0; i < list.Size(value.Value); ++i)
            elements.emplace_back(list.Element, list.At(value.Value, i));
        return elements;
    }
};

}  // namespace

template <class T>
bool BoundType<T>::Accepts(const ValueType& property) {
    const bool isOptional = property.Kind == ValueKind::Optional;
    return Rule<T>::Accepts(isOptional ? static_cast<const Engine::OptionalType&>(property).Element : property);
}

template <class T>
T BoundType<T>::Convert(const BoundValue& value) {
    if (!value.Value) return {};
    if (!Rule<T>::Accepts(*value.Type)) {
        throw std::invalid_argument(
            Engine::Format("A {0} cannot be bound as {1}", value.Type->Name, Engine::Detail::ClassName<T>()));
    }
    return Rule<T>::Convert(value);
}

template <class T>
T BoundType<T>::Parse(std::string_view text) {
    T value{};
    if (Rule<T>::Parse(text, value)) return value;
    throw std::invalid_argument(Engine::Format("\"{0}\" is no fixed {1}", text, Engine::Detail::ClassName<T>()));
}

template struct BoundType<bool>;
template struct BoundType<Condition>;
template struct BoundType<int32_t>;
template struct BoundType<int64_t>;
template struct BoundType<float>;
template struct BoundType<std::string>;
template struct BoundType<Printable>;
template struct BoundType<Vector2>;
template struct BoundType<Color>;
template struct BoundType<Engine::DateTime>;
template struct BoundType<Ref<Engine::Sprite>>;
template struct BoundType<Ref<Engine::Material>>;
template struct BoundType<Command>;
template struct BoundType<BindingSource>;
template struct BoundType<BoundList>;

}  // namespace Vornholt::UI
