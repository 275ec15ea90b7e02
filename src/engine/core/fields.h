#pragma once

// The field list: every message, record, component, setting and view model names its fields once.
//
//     struct Buyback : Message {                          struct Heal : InstantTaskSpecification {
//         int32_t InstanceId = 0;                             float Amount = 10;
//         static void Fields(auto&& f) {                      static void Fields(auto&& f) {
//             f(1, "InstanceId", &Buyback::InstanceId);           f(Extends<Heal, InstantTaskSpecification>);
//         }                                                       f("Amount", &Heal::Amount);
//     };                                                      }
//                                                         };
//
// Whoever needs the fields of T passes a visitor to `T::Fields`. A visitor takes these calls:
//
//     f("Name", &T::Member)                 a field
//     f(number, "Name", &T::Member, …)      a field that travels; what follows are options of the wire
//     f("Name", &T::Getter)                 a read-only property (view models)
//     f("Name", &T::Getter, &T::Setter)     a property
//     f(Extends<T, Base>)                   first: all fields of the base
//     f("Next", &T::Next, LinksList)        a reference through which records written as a list hang together
//
// Members must be T's own and `Extends` must name T: so a type that silently inherits its base's list does not compile.
// Only the wire walks these lists with templates of its own; everything else uses the table made from them (type.h).
namespace Engine {

template <class T, class Base>
struct ExtendsTag {};

template <class T, class Base>
inline constexpr ExtendsTag<T, Base> Extends{};

struct LinksListTag {};
inline constexpr LinksListTag LinksList{};

}  // namespace Engine
