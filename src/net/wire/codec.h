#pragma once

#include <array>
#include <bit>
#include <concepts>
#include <span>

#include "engine/math/color.h"
#include "engine/math/quaternion.h"
#include "net/wire/buffer.h"
#include "net/wire/fields.h"
#include "net/wire/serializer.h"

// Makes a writer and a reader from a field list. Only the source files that list the messages of a protocol include it.
// How to write a message: fields.h.
namespace Vornholt::Net {

template <class T>
concept HasFields = requires(void (*visitor)()) {
    T::Fields(visitor);
};

/// Where the field list of a record stands: in the record, but for pairs.
template <class T>
struct FieldsOf {
    static void Visit(auto&& f) { T::Fields(f); }
};

/// Vectors, rotations and colours: a record with a float for each component.
template <class T>
concept Components = std::same_as<T, Engine::Vector2> || std::same_as<T, Engine::Vector3> ||
    std::same_as<T, Engine::Quaternion> || std::same_as<T, Engine::Color>;

template <class T, bool Checked = true>
struct Form;
template <class T, bool Checked = true>
struct FieldForm;

/// An option of the fields of pairs: written at 0 too, an enum untested.
struct PlainTag {};

/// The pairs of maps and lists of pairs. Their numbers and enums are always written, the enums untested.
template <class K, class V>
struct FieldsOf<std::pair<K, V>> {
    static void Visit(auto& f) {
        f(1, Member<&std::pair<K, V>::first>, PlainTag{});
        f(2, Member<&std::pair<K, V>::second>, PlainTag{});
    }
};

uint8_t* WriteValue(const TimeSpan& span, uint8_t* to);
uint8_t* WriteValue(const Engine::DateTime& date, uint8_t* to);
uint8_t* WriteValue(const DateTimeOffset& date, uint8_t* to);
uint8_t* WriteValue(const Guid& guid, uint8_t* to);
void ReadValue(TimeSpan& span, const uint8_t* from, const uint8_t* end, int depth);
void ReadValue(Engine::DateTime& date, const uint8_t* from, const uint8_t* end, int depth);
void ReadValue(DateTimeOffset& date, const uint8_t* from, const uint8_t* end, int depth);
void ReadValue(Guid& guid, const uint8_t* from, const uint8_t* end, int depth);

/// The float with number n goes to place n - 1.
void ReadFloats(std::span<float> values, const uint8_t* from, const uint8_t* end, int depth);

template <class T>
uint8_t* WriteFields(const T& object, uint8_t* to, WireWriter& writer);
template <class T>
void ReadFields(T& object, const uint8_t* from, const uint8_t* end, int depth);
template <class T, class Base>
void ReadObject(std::shared_ptr<Base>& held, const uint8_t* from, const uint8_t* end, int depth);

// Form<T> is how one value travels, without its field header:
//     Wire                            the wire type
//     LeftOut(value)                  whether a field at this value is left out
//     Write(value, to, writer)        appends the value; at least 16 bytes are free at `to`
//     Read(value, from, end, depth)   reads over what `value` holds and returns the new position

template <class T, bool Checked>
struct NumberForm {
    static constexpr WireType Wire = std::floating_point<T> ? sizeof(T) == 4 ? Fixed32 : Fixed64 : Varint;

    static bool LeftOut(T value) { return value == T{}; }

    static uint8_t* Write(T value, uint8_t* to, WireWriter&) {
        if constexpr (std::floating_point<T>) {
            std::memcpy(to, &value, sizeof value);
            return to + sizeof value;
        } else {
            if constexpr (std::is_enum_v<T>) Test(value);
            // A negative number is extended to 64 bits and takes ten bytes.
            return PutVarint(static_cast<uint64_t>(static_cast<int64_t>(value)), to);
        }
    }

    static const uint8_t* Read(T& value, const uint8_t* from, const uint8_t* end, int) {
        if constexpr (std::floating_point<T>) {
            if (static_cast<size_t>(end - from) < sizeof value) [[unlikely]]
                FailWire("a field is cut off");
            std::memcpy(&value, from, sizeof value);
            return from + sizeof value;
        } else {
            uint64_t number;
            from = TakeVarint(number, from, end);
            value = static_cast<T>(number);
            if constexpr (std::same_as<T, bool>) {
                if (number > 1) [[unlikely]]
                    FailWire("a flag is neither 0 nor 1");
            }
            if constexpr (std::is_enum_v<T>) {
                if (static_cast<int32_t>(value) != static_cast<int32_t>(number)) [[unlikely]]
                    FailEnum(typeid(T), static_cast<int32_t>(number));
                Test(value);
            }
            return from;
        }
    }

private:
    static void Test(T value) {
        if constexpr (Checked && !Engine::FlagEnum<T>) {
            if (!Engine::IsDeclared(value)) [[unlikely]]
                FailEnum(typeid(T), static_cast<int64_t>(value));
        }
    }
};

/// What travels as a sub-message; `Content` writes and reads what is inside.
template <class T, class Content>
struct SubMessageForm {
    static constexpr WireType Wire = LengthDelimited;
    static bool LeftOut(const T&) { return false; }
    static uint8_t* Write(const T& value, uint8_t* to, WireWriter& writer) {
        return PutSized(to, writer, [&](uint8_t* at) { return Content::WriteContent(value, at, writer); });
    }
    static const uint8_t* Read(T& value, const uint8_t* from, const uint8_t* end, int depth) {
        const uint8_t* to = TakeSize(from, end);
        Content::ReadContent(value, from, to, OpenMessage(depth));
        return to;
    }
};

/// Records, and without a specialisation of their own all other types too.
template <class T, bool Checked>
struct Form : SubMessageForm<T, Form<T, Checked>> {
    static_assert(!std::is_polymorphic_v<T>, "hold messages and records with subtypes by std::shared_ptr");

    static uint8_t* WriteContent(const T& value, uint8_t* to, WireWriter& writer) {
        return WriteFields(value, to, writer);
    }
    static void ReadContent(T& value, const uint8_t* from, const uint8_t* end, int depth) {
        ReadFields(value, from, end, depth);
    }
};

template <class T, bool Checked>
requires std::is_arithmetic_v<T> || std::is_enum_v<T>
struct Form<T, Checked> : NumberForm<T, Checked> {
};

template <bool Checked>
struct Form<std::string, Checked> {
    static constexpr WireType Wire = LengthDelimited;
    static bool LeftOut(const std::string&) { return false; }
    static uint8_t* Write(const std::string& text, uint8_t* to, WireWriter& writer) {
        return PutText(text, to, writer);
    }
    static const uint8_t* Read(std::string& text, const uint8_t* from, const uint8_t* end, int) {
        return TakeText(text, from, end);
    }
};

template <bool Checked>
struct Form<Bytes, Checked> {
    static constexpr WireType Wire = LengthDelimited;
    static bool LeftOut(const Bytes&) { return false; }
    static uint8_t* Write(const Bytes& bytes, uint8_t* to, WireWriter& writer) {
        return PutBytes(bytes.data(), bytes.size(), to, writer);
    }
    static const uint8_t* Read(Bytes& bytes, const uint8_t* from, const uint8_t* end, int) {
        const uint8_t* to = TakeSize(from, end);
        bytes.insert(bytes.end(), from, to);
        return to;
    }
};

template <Components T, bool Checked>
struct Form<T, Checked> : SubMessageForm<T, Form<T, Checked>> {
    using Floats = std::array<float, sizeof(T) / sizeof(float)>;

    static uint8_t* WriteContent(const T& value, uint8_t* to, WireWriter&) {
        uint8_t header = 1 << 3 | Fixed32;
        for (const float component : std::bit_cast<Floats>(value)) {
            if (component != 0) {
                *to = header;
                std::memcpy(to + 1, &component, 4);
                to += 5;
            }
            header += 1 << 3;
        }
        return to;
    }
    static void ReadContent(T& value, const uint8_t* from, const uint8_t* end, int depth) {
        // A component that does not travel is 0, also where the default of the type is not.
        if constexpr (std::same_as<T, Engine::Quaternion> || std::same_as<T, Engine::Color>) value = {0, 0, 0, 0};
        auto components = std::bit_cast<Floats>(value);
        ReadFloats(components, from, end, depth);
        value = std::bit_cast<T>(components);
    }
};

/// Times and GUIDs: their content is compiled once, in values.cpp.
template <class T, bool Checked>
requires std::same_as<T, TimeSpan> || std::same_as<T, Engine::DateTime> || std::same_as<T, DateTimeOffset> ||
    std::same_as<T, Guid>
struct Form<T, Checked> : SubMessageForm<T, Form<T, Checked>> {
    static constexpr bool IsDate = std::same_as<T, Engine::DateTime> || std::same_as<T, DateTimeOffset>;

    static bool LeftOut(const T& value) { return !IsDate && value == T{}; }
    static uint8_t* WriteContent(const T& value, uint8_t* to, WireWriter&) { return WriteValue(value, to); }
    static void ReadContent(T& value, const uint8_t* from, const uint8_t* end, int depth) {
        ReadValue(value, from, end, depth);
    }
};

/// A message inside of another one is a whole root; a record with subtypes is just itself.
template <class T, bool Checked>
struct Form<std::shared_ptr<T>, Checked> : SubMessageForm<std::shared_ptr<T>, Form<std::shared_ptr<T>, Checked>> {
    using Object = std::remove_const_t<T>;

    static bool LeftOut(const std::shared_ptr<T>& object) { return !object; }
    static uint8_t* WriteContent(const std::shared_ptr<T>& object, uint8_t* to, WireWriter& writer) {
        if (!object) FailWire("an element of a list is missing");
        if constexpr (std::derived_from<T, Message>)
            return Object::Protocol.Write(*object, to, writer);
        else
            return WriteFields<Object>(*object, to, writer);
    }
    static void ReadContent(std::shared_ptr<T>& object, const uint8_t* from, const uint8_t* end, int depth) {
        // What is held here was made for this object alone, by its constructor or by a field read before.
        if constexpr (std::derived_from<T, Message>) {
            std::shared_ptr<Message> root = std::const_pointer_cast<Object>(object);
            Object::Protocol.Read(root, from, end, depth);
            object = std::dynamic_pointer_cast<Object>(root);
            if (!object) FailWire("a nested root holds a message of another class");
        } else {
            auto held = std::const_pointer_cast<Object>(object);
            ReadObject<Object>(held, from, end, depth);
            object = std::move(held);
        }
    }
};

// FieldForm<T> is how a member travels: as no field, one or many.
//     Write(number, member, to, writer)         leaves out what is at its default
//     WriteAlways(number, member, to, writer)   writes defaults too: elements, pairs, values of optionals
//     Read(member, from, end, depth)            one field, added to what the member holds

template <class T, bool Checked>
struct FieldForm {
    using Value = Form<T, Checked>;

    [[gnu::always_inline]] static uint8_t* Write(uint32_t number, const T& member, uint8_t* to, WireWriter& writer) {
        return Value::LeftOut(member) ? to : WriteAlways(number, member, to, writer);
    }
    [[gnu::always_inline]] static uint8_t* WriteAlways(uint32_t number, const T& member, uint8_t* to,
                                                       WireWriter& writer) {
        to = PutVarint(number << 3 | Value::Wire, writer.Room(to, 24));
        return Value::Write(member, to, writer);
    }
    [[gnu::always_inline]] static const uint8_t* Read(T& member, const uint8_t* from, const uint8_t* end, int depth) {
        return Value::Read(member, from, end, depth);
    }
};

template <class T, bool Checked>
struct FieldForm<std::optional<T>, Checked> {
    using Value = Form<T, Checked>;

    [[gnu::always_inline]] static uint8_t* Write(uint32_t number, const std::optional<T>& member, uint8_t* to,
                                                 WireWriter& writer) {
        return member ? FieldForm<T, Checked>::WriteAlways(number, *member, to, writer) : to;
    }
    static constexpr auto WriteAlways = Write;
    static const uint8_t* Read(std::optional<T>& member, const uint8_t* from, const uint8_t* end, int depth) {
        return Value::Read(member ? *member : member.emplace(), from, end, depth);
    }
};

template <class T>
inline constexpr size_t ElementSize = sizeof(T);
template <class T>
inline constexpr size_t ElementSize<std::shared_ptr<T>> = sizeof(std::shared_ptr<T>) + sizeof(T);

template <class T, bool Checked>
requires(!std::same_as<T, uint8_t>) struct FieldForm<std::vector<T>, Checked> {
    using Value = typename FieldForm<T, Checked>::Value;

    [[gnu::noinline]] static uint8_t* Write(uint32_t number, const std::vector<T>& list, uint8_t* to,
                                            WireWriter& writer) {
        for (const T& element : list) to = FieldForm<T, Checked>::WriteAlways(number, element, to, writer);
        return to;
    }
    static constexpr auto WriteAlways = Write;
    static const uint8_t* Read(std::vector<T>& list, const uint8_t* from, const uint8_t* end, int depth) {
        return FieldForm<T, Checked>::Read(list.emplace_back(), from, end, depth);
    }
    /// Called before each element: a full list makes room for all that follow.
    static void MakeRoom(std::vector<T>& list, uint32_t header, const uint8_t* from, const uint8_t* end, int depth) {
        if (list.size() < list.capacity()) return;
        const size_t capacity = std::max(list.size() + CountRun(header, from, end, depth), 2 * list.size());
        DecodeBudget::Spend((capacity - list.size()) * ElementSize<T>);
        list.reserve(capacity);
    }
    /// Numbers back to back in one field: never written, but read.
    static const uint8_t* ReadPacked(std::vector<T>& list, const uint8_t* from, const uint8_t* end, int depth) {
        const uint8_t* to = TakeSize(from, end);
        while (from != to) from = Read(list, from, to, depth);
        return to;
    }
};

template <class K, class V, bool Checked>
struct FieldForm<std::map<K, V>, Checked> {
    struct Value {
        static constexpr WireType Wire = LengthDelimited;
    };

    static uint8_t* Write(uint32_t number, const std::map<K, V>& map, uint8_t* to, WireWriter& writer) {
        for (const auto& entry : map)
            to = FieldForm<std::pair<const K, V>, false>::WriteAlways(number, entry, to, writer);
        return to;
    }
    static const uint8_t* Read(std::map<K, V>& map, const uint8_t* from, const uint8_t* end, int depth) {
        std::pair<std::optional<K>, V> entry;
        from = Form<decltype(entry), false>::Read(entry, from, end, depth);
        if (!entry.first) {
            if (std::same_as<K, std::string>) FailWire("an entry of a map has no key");
            entry.first.emplace();
        }
        if (!map.emplace(std::move(*entry.first), std::move(entry.second)).second) FailWire("a map has a key twice");
        return from;
    }
};

template <class... Options>
inline constexpr bool IsPlain = (std::same_as<Options, PlainTag> || ...);

/// Members are T's own, or those of a base without a list, such as the `InstanceId` of many messages.
template <class T, class Owner>
inline constexpr bool MayList = std::same_as<T, Owner> || !HasFields<Owner>;

template <class T>
struct FieldWriter {
    const T& Object;
    uint8_t* To;
    WireWriter& Writer;
    bool IsSubtype = false;

    template <class M, class Owner, class... Options>
    [[gnu::always_inline]] void operator()(uint32_t number, Engine::NamedMember<M Owner::*> named, Options...) {
        static_assert(MayList<T, Owner>);
        const auto member = named.Target;
        using Field = FieldForm<std::remove_const_t<M>, !IsPlain<Options...>>;
        if constexpr (IsPlain<Options...>)
            To = Field::WriteAlways(number, Object.*member, To, Writer);
        else
            To = Field::Write(number, Object.*member, To, Writer);
    }
    template <class Derived>
    void operator()(uint32_t number, SubtypeTag<Derived>) {
        if (&typeid(Object) != &typeid(Derived)) return;
        IsSubtype = true;
        To = PutVarint(number << 3 | LengthDelimited, Writer.Room(To, 24));
        To = PutSized(To, Writer,
                      [&](uint8_t* at) { return WriteFields(static_cast<const Derived&>(Object), at, Writer); });
    }
    /// The base travels outside.
    template <class Base>
    void operator()(Engine::ExtendsTag<T, Base>) {}
};

/// Flattened, because the position stays in a register only when the whole list is inlined.
template <class T>
[[gnu::flatten]] uint8_t* WriteFields(const T& object, uint8_t* to, WireWriter& writer) {
    FieldWriter<T> visitor{object, to, writer};
    FieldsOf<T>::Visit(visitor);
    // The classes of messages are those in the table of their serializer.
    if constexpr (std::is_polymorphic_v<T> && !std::derived_from<T, Message>) {
        if (!visitor.IsSubtype && typeid(object) != typeid(T)) FailSubtype(typeid(object));
    }
    return visitor.To;
}

/// Member by member, since a class with a virtual destructor would be copied as a whole.
template <class T>
struct FieldMover {
    T& From;
    T& To;

    void operator()(auto&&...) const {}
    template <class Pointer>
    void operator()(int, Engine::NamedMember<Pointer> member) const {
        To.*member.Target = std::move(From.*member.Target);
    }
};

/// Walks the list in step with the input: fields arrive in the order of the list, so one pass reads a whole message.
template <class T, class Base = T>
struct FieldReader {
    T* Object;
    const uint8_t* From;
    const uint8_t* End;
    int Depth;
    std::shared_ptr<Base>* Held = nullptr;
    uint32_t Header = 0;

    void Next() { From = TakeHeader(Header, From, End); }

    void ReadAll() {
        Next();
        while (Header) {
            const uint8_t* before = From;
            FieldsOf<T>::Visit(*this);
            if (From != before) continue;
            // A whole pass found no field of this number.
            if (!Object) FailWire("an abstract class cannot be created");
            From = SkipField(Header, From, End, Depth);
            Next();
        }
    }

    template <class M, class Owner, class... Options>
    [[gnu::always_inline]] void operator()(uint32_t number, Engine::NamedMember<M Owner::*> named, Options...) {
        static_assert(MayList<T, Owner>);
        const auto member = named.Target;
        using Field = FieldForm<M, !IsPlain<Options...>>;
        // The difference of two headers of the same number is that of their wire types.
        while ((Header ^ number << 3) < 8) {
            if constexpr (!std::default_initializable<T>) {
                if (!Object) FailWire("an abstract class cannot be created");
            }
            if constexpr (requires { &Field::MakeRoom; }) Field::MakeRoom(Object->*member, Header, From, End, Depth);
            if ((Header & 7) == Field::Value::Wire) [[likely]]
                From = Field::Read(Object->*member, From, End, Depth);
            else
                ReadOtherWireType<Field>(Object->*member);
            Next();
        }
    }
    template <class Field>
    [[gnu::always_inline]] void ReadOtherWireType([[maybe_unused]] auto& member) {
        if constexpr (requires { &Field::ReadPacked; } && Field::Value::Wire != LengthDelimited) {
            if ((Header & 7) == LengthDelimited) {
                From = Field::ReadPacked(member, From, End, Depth);
                return;
            }
        }
        FailWire("a field has another wire type than its number says");
    }
    template <class Derived>
    void operator()(uint32_t number, SubtypeTag<Derived>) {
        if (Header != (number << 3 | LengthDelimited)) return;
        if (!Object || typeid(*Object) != typeid(Derived)) {
            auto derived = std::make_shared<Derived>();
            // What has been read so far stays.
            if (Object) FieldsOf<T>::Visit(FieldMover<T>{*Object, *derived});
            Object = derived.get();
            *Held = std::move(derived);
        }
        const uint8_t* to = TakeSize(From, End);
        ReadFields(static_cast<Derived&>(*Object), From, to, OpenMessage(Depth));
        From = to;
        Next();
    }
    template <class Parent>
    void operator()(Engine::ExtendsTag<T, Parent>) {}
};

template <class T>
void ReadFields(T& object, const uint8_t* from, const uint8_t* end, int depth) {
    FieldReader<T>{&object, from, end, depth}.ReadAll();
}

/// Makes the subtype that the input begins with, so that no object of the base is made in vain.
template <class Base>
struct SubtypeMaker {
    std::shared_ptr<Base>& Held;
    const uint8_t* From;
    const uint8_t* End;

    void operator()(auto&&...) const {}
    template <class Derived>
    void operator()(int number, SubtypeTag<Derived>) const {
        if (Held) return;
        uint32_t header;
        TakeHeader(header, From, End);
        if (header == (number << 3 | LengthDelimited)) Held = std::make_shared<Derived>();
    }
};

/// Reads into the object held, or into a new one; a subtype may take its place.
template <class T, class Base>
void ReadObject(std::shared_ptr<Base>& held, const uint8_t* from, const uint8_t* end, int depth) {
    if (!held) FieldsOf<T>::Visit(SubtypeMaker<Base>{held, from, end});
    if constexpr (std::default_initializable<T>) {
        if (!held) held = std::make_shared<T>();
    }
    FieldReader<T, Base>{static_cast<T*>(held.get()), from, end, depth, &held}.ReadAll();
    if (!held) FailWire("an abstract class cannot be created");
}

struct SubtypeCollector {
    std::vector<MessageType>& Types;

    void operator()(auto&&...) const {}
    template <class Derived>
    void operator()(int, SubtypeTag<Derived>) const {
        Types.push_back(TypeOf<Derived>());
    }
};

/// A row of a serializer's table.
template <class T>
constexpr MessageRow Tag(uint32_t tag) {
    return {
        .Tag = tag,
        .Type = TypeOf<T>(),
        .Write = [](const Message& message, uint8_t* to,
                    WireWriter& writer) { return WriteFields(static_cast<const T&>(message), to, writer); },
        .Read = ReadObject<T, Message>,
        .AddSubtypes = [](std::vector<MessageType>& types) { T::Fields(SubtypeCollector{types}); },
    };
}

template <class Base>
Serializer SerializerOf(const std::vector<MessageRows>& rows) {
    std::shared_ptr<Message> (*bare)() = nullptr;
    if constexpr (std::default_initializable<Base>) bare = [] { return std::shared_ptr<Message>(new Base); };
    return Serializer(TypeOf<Base>(), bare, rows);
}

}  // namespace Vornholt::Net
