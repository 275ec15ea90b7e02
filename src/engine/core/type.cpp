#include "engine/core/type.h"

#include <cxxabi.h>

#include <algorithm>
#include <cstdlib>
#include <typeindex>
#include <unordered_map>

namespace Engine {

namespace {

/// "Core::TankMotor" for "Vornholt::Game::Core::TankMotor".
std::string_view LastTwoParts(std::string_view qualifiedName) {
    const size_t last = qualifiedName.rfind("::");
    if (last == std::string_view::npos || last == 0) return qualifiedName;
    const size_t before = qualifiedName.rfind("::", last - 1);
    return before == std::string_view::npos ? qualifiedName : qualifiedName.substr(before + 2);
}

/// Classes by name and by their name with a namespace; null where several share it.
std::unordered_map<std::string_view, const Type*>& Names() {
    static auto& names = *new std::unordered_map<std::string_view, const Type*>;
    return names;
}

std::unordered_map<std::type_index, const Type*>& Classes() {
    static auto& classes = *new std::unordered_map<std::type_index, const Type*>;
    return classes;
}

}  // namespace

std::string FullName(const std::type_info& type) {
    const std::unique_ptr<char, decltype(&std::free)> demangled(
        abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr), std::free);
    constexpr std::string_view hidden = "(anonymous namespace)::";
    std::string name;
    for (std::string_view rest = demangled ? demangled.get() : type.name(); !rest.empty();) {
        if (rest.starts_with(hidden)) {
            rest.remove_prefix(hidden.size());
        } else if (rest.starts_with("::")) {
            rest.remove_prefix(2);
            name += '.';
        } else {
            name += rest.front();
            rest.remove_prefix(1);
        }
    }
    return name;
}

const Type* Type::Find(std::string_view name) {
    const auto found = Names().find(name);
    return found == Names().end() ? nullptr : found->second;
}

const Type* Type::Find(const std::type_info& info) {
    const auto found = Classes().find(info);
    return found == Classes().end() ? nullptr : found->second;
}

std::vector<const Type*> Type::All() {
    std::vector<const Type*> types;
    for (const auto& [info, type] : Classes()) types.push_back(type);
    std::ranges::sort(types, {}, &Type::QualifiedName);
    return types;
}

void Type::Add(const Type& type) {
    Classes()[*type.Info] = &type;
    for (const std::string_view name : {type.Name, LastTwoParts(type.QualifiedName)}) {
        const auto [entry, isNew] = Names().emplace(name, &type);
        if (!isNew && entry->second != &type) entry->second = nullptr;
    }
}

}  // namespace Engine
