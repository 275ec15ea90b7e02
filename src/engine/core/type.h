#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "engine/core/component.h"
#include "engine/core/fields.h"
#include "engine/core/ref.h"

// What the engine knows of a class at run time: its name, its hooks, and the table made from its field list, which the
// asset reader, templates, JSON and data binding walk.
namespace Engine {

class FieldTable;  // field_table.h

/// The hooks that a class overrides.
enum Hook : uint32_t {
    HookStart = 1 << 0,
    HookFixedStep = 1 << 1,
    HookFrame = 1 << 2,
    HookLateFrame = 1 << 3,
    HookContact = 1 << 4,
};

struct TargetClass;

/// "Vornholt.Game.Core.TankMotor", as logs name a class.
std::string FullName(const std::type_info& type);

struct Type {
    using Create = Referable* (*)();
    using ListFields = void (*)(FieldTable&);

    std::string_view Name;           // "TankMotor", without namespaces
    std::string_view QualifiedName;  // "Vornholt::Game::Core::TankMotor"
    const std::type_info* Info = nullptr;
    Create New = nullptr;  // null for abstract classes
    ListFields List = nullptr;
    bool IsComponent = false;
    bool HasFields = false;  // whether or not it is registered
    uint32_t Hooks = 0;
    int Order = 0;
    /// What must stand before a component of this class on its object: `using Requires = ViewControl;` in the class.
    const TargetClass* Required = nullptr;

    /// Made from the field list at the first call.
    const FieldTable& Fields() const;

    /// By class name; where two classes share it, with the last part of the namespace in front. Null when unknown.
    static const Type* Find(std::string_view name);
    /// The registered class of an object: `Type::Find(typeid(object))`.
    static const Type* Find(const std::type_info& info);
    static void Add(const Type& type);
    /// All registered classes, by name.
    static std::vector<const Type*> All();

    mutable const FieldTable* CachedFields = nullptr;  // ask `Fields`
};

namespace Detail {

/// "Vornholt::Game::Core::TankMotor", read off the compiler's text for this function.
template <class T>
constexpr std::string_view QualifiedName() {
    constexpr std::string_view text = __PRETTY_FUNCTION__;
    constexpr size_t begin = text.find("T = ") + 4;
    return text.substr(begin, text.find_first_of(";]", begin) - begin);
}

constexpr std::string_view LastPart(std::string_view name) {
    const size_t colon = name.substr(0, name.find('<')).rfind("::");
    return colon == std::string_view::npos ? name : name.substr(colon + 2);
}

template <class T>
constexpr uint32_t HooksOf() {
    uint32_t hooks = 0;
    if constexpr (std::is_base_of_v<Component, T>) {
        using Plain = void (Component::*)();
        if (!std::is_same_v<decltype(&T::OnStart), Plain>) hooks |= HookStart;
        if (!std::is_same_v<decltype(&T::OnFixedStep), Plain>) hooks |= HookFixedStep;
        if (!std::is_same_v<decltype(&T::OnFrame), Plain>) hooks |= HookFrame;
        if (!std::is_same_v<decltype(&T::OnLateFrame), Plain>) hooks |= HookLateFrame;
        if (!std::is_same_v<decltype(&T::OnContact), void (Component::*)(const Contact&)>) hooks |= HookContact;
    }
    return hooks;
}

template <class T>
void ListFieldsOf(FieldTable& table);  // field_table.h

template <class T>
constexpr Type::Create CreatorOf() {
    if constexpr (std::is_default_constructible_v<T> && std::is_base_of_v<Referable, T>)
        return []() -> Referable* { return new T; };
    return nullptr;
}

template <class T>
constexpr int OrderOf() {
    if constexpr (requires { T::Order; }) return T::Order;
    return 0;
}

template <class T>
inline constinit Type storedType{.Name = LastPart(QualifiedName<T>()),
                                 .QualifiedName = QualifiedName<T>(),
                                 .Info = &typeid(T),
                                 .New = CreatorOf<T>(),
                                 .IsComponent = std::is_base_of_v<Component, T>,
                                 .HasFields = requires {T::Fields([](auto&&...) {});
}  // namespace Detail
, .Hooks = HooksOf<T>(), .Order = OrderOf<T>(),
};  // namespace Engine

}  // namespace Detail

/// A class or interface as seen from any object.
struct TargetClass {
    std::string_view Name;
    void* (*Cast)(Referable* object);  // null when the object is of another class
};

template <class T>
inline constexpr TargetClass TargetClassOf{
    Detail::LastPart(Detail::QualifiedName<std::remove_const_t<T>>()),
    [](Referable* object) -> void* { return const_cast<std::remove_const_t<T>*>(dynamic_cast<T*>(object)); }};

/// Works for every class; its fields are known once the class is registered.
template <class T>
const Type& TypeOf() {
    return Detail::storedType<T>;
}

/// Makes an instance of a template known to the asset reader by a name. Other classes use `Registered`, below.
///     const Engine::Register<GenericVariableSpecification<bool>> boolean("BoolVariableSpecification");
template <class... Classes>
struct Register {
    Register() { (Add<Classes>(), ...); }
    explicit Register(std::string_view name) requires(sizeof...(Classes) == 1) {
        ((Detail::storedType<Classes>.Name = Detail::storedType<Classes>.QualifiedName = name), ...);
        (Add<Classes>(), ...);
    }

private:
    template <class T>
    static void Add() {
        Type& type = Detail::storedType<T>;
        type.List = &Detail::ListFieldsOf<T>;
        if constexpr (requires { typename T::Requires; }) type.Required = &TargetClassOf<typename T::Requires>;
        Type::Add(type);
    }
};

namespace Detail {
template <class... Classes>
inline const Register<Classes...> registration;
}

/// Makes classes known to the asset reader. One line in their own source file, which includes field_table.h:
///     static_assert(Engine::Registered<TankMotor, TurretMotor>);
/// Whoever asks makes the compiler emit the object that registers them when the program starts.
template <class... Classes>
constexpr bool Registered = (static_cast<void>(&Detail::registration<Classes...>), true);

}  // namespace Engine
