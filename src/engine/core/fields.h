#pragma once

#include <string>

// The field list: every message, record, component, setting and view model names its fields once.
//
//     struct Buyback : Message {                          struct Heal : InstantTaskSpecification {
//         int32_t InstanceId = 0;                             float Amount = 10;
//         static void Fields(auto&& f) {                      static void Fields(auto&& f) {
//             f(1, Member<&Buyback::InstanceId>);                 f(Extends<Heal, InstantTaskSpecification>);
//         }                                                       f(Member<&Heal::Amount>);
//     };                                                      }
//                                                         };
//
// Code that needs the fields of T passes a visitor to `T::Fields`. A visitor takes these calls:
//
//     f(Member<&T::Armor>)                  the field "Armor"; a private `radius_` is the field "Radius"
//     f(number, Member<&T::Armor>, …)       a field that travels; what follows are options of the wire
//     f(Member<&T::Title>)                  of a getter: a read-only property (view models)
//     f(Member<&T::Title>, &T::SetTitle)    a property
//     f("Name", &T::other, …)               a field or property whose name is not that of the member
//     f(Extends<T, Base>)                   first: all fields of the base
//     f(Member<&T::Next>, LinksList)        a reference through which records written as a list hang together
//
// Members must be T's own and `Extends` must name T: so a type that silently inherits its base's list does not compile.
// Only the wire walks these lists with templates of its own; everything else uses the table made from them (type.h),
// which refuses a member or a name that is listed twice.
namespace Engine {

namespace Detail {
template <auto Pointer>
constexpr const char* SignatureOf() {
    return __PRETTY_FUNCTION__;
}
std::string MemberNameIn(const char* signature);
}  // namespace Detail

/// A pointer to a member that knows the member's name.
template <class Pointer>
struct NamedMember {
    Pointer Target;
    const char* Signature;  // the compiler's text; cut at run time, which keeps field lists cheap to compile

    std::string Name() const { return Detail::MemberNameIn(Signature); }
};

template <auto Pointer>
inline constexpr NamedMember<decltype(Pointer)> Member{Pointer, Detail::SignatureOf<Pointer>()};

template <class T, class Base>
struct ExtendsTag {};

template <class T, class Base>
inline constexpr ExtendsTag<T, Base> Extends{};

struct LinksListTag {};
inline constexpr LinksListTag LinksList{};

}  // namespace Engine
