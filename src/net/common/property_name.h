/*
 * Finds the listed name of a property from its member pointer. Create runs the class's own Fields
 * with a Search visitor, which compares the listed members with the wanted one and keeps the name
 * of the match.
 */
#pragma once

#include <cstdint>
#include <stdexcept>
#include <string>
#include <type_traits>

#include "engine/core/fields.h"

namespace Vornholt::Common {

/// The name under which a class lists a property, so that code can bind to it without writing it as a text:
/// `PropertyName::Create(&ProfileViewModel::Title)` is "Title".
class PropertyName {
public:
    // T is the class that declares the member: a pointer written through a derived class still has
    // the base's type, so the base's Fields is searched. A property that Fields leaves out throws.
    template <class Property, class T>
    static PropertyName Create(Property T::*property) {
        Search<Property T::*> search{property};
        T::Fields(search);
        if (search.Found.empty())
            throw std::invalid_argument(
                "You must pass a lambda of the form: '() => Class.Property' or '() => object.Property'");
        return PropertyName(search.Found);
    }

    operator const std::string&() const { return name_; }
    const std::string& ToString() const { return name_; }

private:
    template <class Pointer>
    struct Search {
        Pointer Wanted;
        std::string Found;

        void operator()(const char* name, auto member, auto&&...) {
            // Pointers to members of different types cannot be compared, so the type check has to
            // come first, at compile time.
            if constexpr (std::is_same_v<decltype(member), Pointer>)
                if (member == Wanted) Found = name;
        }
        template <class Other>
        void operator()(Engine::NamedMember<Other> member, auto&&...) {
            (*this)(member.Name().c_str(), member.Target);
        }
        void operator()(int, auto member, auto&&...) { (*this)(member); }
        // Base members need no visit, since Create starts at the class that declares them.
        template <class T, class Base>
        void operator()(Engine::ExtendsTag<T, Base>) {}
    };

    explicit PropertyName(std::string name) : name_(std::move(name)) {}

    std::string name_;
};

}  // namespace Vornholt::Common
