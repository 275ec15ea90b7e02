/*
 * Gives each kind of variable value an overload that turns it into text, which
 * `IGenericVariableContainer::Text` calls. Enums, pointers, references and optionals go through
 * templates that end in another overload or in the name of the object. An absent value becomes an
 * empty text.
 */
#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/core/enum.h"
#include "engine/core/ref.h"
#include "game/core/engine_names.h"

// The values of variables as text, for logs and messages: "True", "2.5", "Team01", "(1, 2, 3)", the name of an object.
namespace Vornholt::Game::Core {

std::string VariableText(bool value);
std::string VariableText(int32_t value);
std::string VariableText(uint32_t value);
std::string VariableText(float value);
std::string VariableText(const std::string& value);
std::string VariableText(const Vector3& value);
std::string VariableText(const Quaternion& value);
std::string VariableText(const Color& value);

template <Engine::ListedEnum E>
std::string VariableText(E value) {
    // A value without a listed name is shown as its number, so 7 becomes "7" when no name belongs
    // to it.
    const std::string_view name = Engine::NameOf(value);
    return name.empty() ? VariableText(static_cast<int32_t>(value)) : std::string(name);
}

/// Empty for what has no name.
template <class T>
std::string TextOfObject(T* object) {
    // The type decides at compile time: `Name()` goes before `AssetName`, and a type with neither,
    // such as a list of floats, gives an empty text even when the object exists.
    if constexpr (requires { std::string(object->Name()); }) {
        if (object) return std::string(object->Name());
    } else if constexpr (requires { object->AssetName; }) {
        if (object) return object->AssetName;
    }
    return {};
}

template <class T>
std::string VariableText(const std::shared_ptr<T>& value) {
    return TextOfObject(value.get());
}
template <class T>
std::string VariableText(const Engine::Ref<T>& value) {
    return TextOfObject(value.Get());
}
template <class T>
std::string VariableText(const std::optional<T>& value) {
    return value ? VariableText(*value) : std::string();
}

}  // namespace Vornholt::Game::Core
