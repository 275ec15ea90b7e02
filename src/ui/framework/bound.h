#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/core/value_type.h"
#include "ui/framework/binding_source.h"

// What a layout says about one binding, and the types of the values that bindings carry.
namespace Vornholt::UI {

/// One attribute of a control:
///
///     Label="Tank.Name"      follows that property of the data context; "Skills.0.Icon" and "Skills.Count" for lists
///     Binding="!IsBusy"      a condition may be turned round
///     Label="=ui.shop.buy"   a fixed value, set once
///     Label="@Name"          a field of the control itself, read once
///
/// Without the attribute the widget keeps what the layout gave it.
class BindingSpecification {
public:
    enum class BindingType { None, Fix, Reflection, ViewReflection };

    BindingSpecification() = default;
    BindingSpecification(const char* text) : text_(text) {}
    BindingSpecification(std::string text) : text_(std::move(text)) {}

    BindingType Type() const;
    bool IsInverted() const { return text_.starts_with('!'); }
    /// The path, or the fixed value.
    std::string_view Operand() const;
    const std::string& Text() const { return text_; }

private:
    std::string text_;
};

/// A binding of values of type T: `bool`, `Condition`, `int32_t` or an enum, `int64_t`, `float`, `std::string`,
/// `Printable`, `Vector2`, `Color`, `DateTime`, `Ref<Sprite>`, `Ref<Material>`, `Command`, `BindingSource` or
/// `BoundList`. The property must have exactly that type, or be an optional one; numbers are never converted.
template <class T>
struct Bound : BindingSpecification {
    using BindingSpecification::BindingSpecification;
};

/// A `bool`; else whether there is an object, a text that is not empty, or a command that can execute.
struct Condition {
    bool Holds = false;
};

/// A text, a number or a member of an enum, written out.
struct Printable {
    std::string Text;
};

/// A `std::vector` of shared pointers or references.
using BoundList = std::vector<BindingSource>;

/// A property's value where it stands; absent when `Value` is null.
struct BoundValue {
    const Engine::ValueType* Type = nullptr;
    const void* Value = nullptr;
};

/// Enums are bound as their numbers.
template <class T>
using Carried = std::conditional_t<std::is_enum_v<T>, int32_t, T>;

/// Defined for the types named at `Bound`.
template <class T>
struct BoundType {
    static bool Accepts(const Engine::ValueType& property);
    /// The default for an absent value; throws for one of another type.
    static T Convert(const BoundValue& value);
    /// Reads a fixed value; throws when the text is none.
    static T Parse(std::string_view text);
};

/// How the asset reader sees a `Bound` field: as its text. The check of layouts asks what it accepts.
class BoundValueType final : public Engine::ValueType {
public:
    bool (*const Accepts)(const Engine::ValueType& property);

    BoundValueType(std::string_view name, bool (*accepts)(const Engine::ValueType&))
        : ValueType(Engine::ValueKind::Text, name), Accepts(accepts) {}

    bool Parse(std::string_view text, void* value) const override;
    void Print(const void* value, std::string& text) const override;
    void Copy(const void* from, void* to, Engine::FieldCopy& copy) const override;
};

}  // namespace Vornholt::UI

namespace Engine::Detail {

template <class V>
struct Describe;

template <class T>
struct Describe<Vornholt::UI::Bound<T>> {
    static const ValueType& Get() {
        using namespace Vornholt::UI;
        static const BoundValueType type(std::is_same_v<T, BoundList> ? "BoundList" : "Bound",
                                         &BoundType<Carried<T>>::Accepts);
        return type;
    }
};

}  // namespace Engine::Detail
