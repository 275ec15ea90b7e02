#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/enum.h"
#include "engine/core/fields.h"
#include "net/wire/message.h"
#include "net/wire/values.h"

// How to write a message
// ======================
// A message derives from the `BaseMessage` of its direction and names its fields once, in ascending order of their
// numbers. What it does not name travels only in a local match, which hands over the very object:
//
//     struct BuySellItem : BaseMessage {
//         int32_t InstanceId = 0;
//         std::optional<std::string> ItemId;
//         static void Fields(auto&& f) {
//             f(1, Member<&BuySellItem::InstanceId>);
//             f(2, Member<&BuySellItem::ItemId>);
//         }
//     };
//
// The type of a member decides its form on the wire, and when it is left out:
//
//     int32_t, uint32_t, int64_t, bool, float, double   left out at 0
//     an ENUM                                           left out at 0; other numbers must be members, both ways
//     FLAGS                                             left out at 0, never tested
//     std::optional<T>                                  written whenever it holds a value, 0 included
//     std::optional<std::string>                        a text that can be absent; the empty text is written
//     std::string                                       a text that is never absent: always written
//     std::optional<Bytes>, Bytes                       byte arrays, likewise
//     std::optional<R>, R                               a record (a plain struct with a field list), likewise
//     Vector2, Vector3, Quaternion, Color               always written, even when all zero
//     Engine::DateTime, DateTimeOffset                  always written
//     TimeSpan, Guid                                    left out at zero
//     std::vector<T>                                    one field per element, zeros included
//     std::vector<std::optional<T>>                     the same; absent elements are passed over
//     std::map<K, V>, std::vector<std::pair<K, V>>      one entry per pair; an enum as key or value is not tested;
//                                                       a map refuses a key that comes twice
//     std::shared_ptr<M> of a message M                 a whole root of M's protocol, tag included; const M will do
//     std::shared_ptr<R> of a record R with subtypes    the record, see below
//
// Subtypes travel as a field of their base, before its other fields; the base names them first, and a derived class
// lists what it adds. Records with subtypes have a virtual destructor and are held by `std::shared_ptr`. An abstract
// base cannot be read before its subtype is known.
//
//     struct SharpShot;
//     struct Shot : BaseMessage {
//         static void Fields(auto&& f) {
//             f(100, Net::Subtype<SharpShot>);
//             f(1, Member<&Shot::Target>);
//         …
//     struct SharpShot : Shot {
//         static void Fields(auto&& f) {
//             f(Engine::Extends<SharpShot, Shot>);
//             f(1, Member<&SharpShot::Zoom>);
//
// A direction of a protocol is a serializer with its messages by tag, and a base class that names it:
//
//     extern const Net::Serializer ShopSerializer;
//     struct BaseMessage : Net::Message {
//         static constexpr const Net::Serializer& Protocol = ShopSerializer;
//     };
//
// The tags stand in source files, the only ones that include codec.h. A large protocol has several of them, each with
// its rows (about 25 messages compile in two seconds):
//
//     constexpr Net::MessageRows rows = {Net::Tag<BuySellItem>(11), Net::Tag<Shot>(12)};
//     const Net::Serializer ShopSerializer = Net::SerializerOf<BaseMessage>({rows, otherRows});
//
//     extern const Net::MessageRows otherRows;                                  // in a header between the source files
//     constinit const Net::MessageRows otherRows = {Net::Tag<ShopStatus>(13)};  // in the other one
//
// A class under two tags is written with the lower one and read with both. A root that is empty or holds nothing known
// reads as a bare BaseMessage; if that has a protected constructor, it is an error.
//
// A new Quaternion is the identity and a new Color is white, but a component that does not travel reads as 0.
//
// tests/net/wire/round_trip.h fills, writes and reads all messages of a serializer: one call per protocol. It cannot
// see a wrong field number.
namespace Vornholt {
using Engine::Member;
}

namespace Vornholt::Net {

using Bytes = std::vector<uint8_t>;

template <class T>
struct SubtypeTag {};

/// `f(100, Subtype<Derived>)`
template <class T>
inline constexpr SubtypeTag<T> Subtype{};

}  // namespace Vornholt::Net
