/*
 * Fills messages by walking their field tables, then checks that encoding, decoding and encoding
 * again gives the same frame. ExpectRoundTrips drives it: for each listed type it tests an empty
 * object and one filled by a Filler, hands their roots to ExpectSurvivesDamage, and at the end
 * compares the types and tags it met with the rows of the serializer. Filler recurses between
 * Fill, for a value, and Visitor, for the fields of an object.
 */
#pragma once

#include <gtest/gtest.h>

#include <set>

#include "net/wire/codec.h"
#include "net/wire/fuzz.h"

namespace Vornholt::Net {

/// Gives every field a value of its own that is not the default, and looks at the numbers on the way.
class Filler {
public:
    template <class T>
    void Fill(T& value) {
        // The order of the branches matters: bool is arithmetic too and would otherwise take a
        // number. Signed types get a minus on odd counts, so 3 becomes -3 and 4 stays 4.
        if constexpr (std::same_as<T, bool>)
            value = true;
        else if constexpr (std::is_arithmetic_v<T>)
            value = static_cast<T>(std::is_signed_v<T> && next_ % 2 ? -next_ : next_), ++next_;
        else if constexpr (std::is_enum_v<T>)
            value = static_cast<T>(Engine::MembersOf<T>.back().Value);
        else if constexpr (std::same_as<T, std::string>)
            value = "text " + std::to_string(next_++);
        else if constexpr (Components<T>) {
            std::array<float, sizeof(T) / sizeof(float)> floats;
            for (float& component : floats) component = static_cast<float>(next_++);
            value = std::bit_cast<T>(floats);
        } else if constexpr (std::same_as<T, Guid>)
            value.Bytes[next_++ % 16] = 7;
        else if constexpr (std::same_as<T, DateTimeOffset>)
            value.Utc.Ticks = next_++;
        else if constexpr (requires { value.Ticks; })
            value.Ticks = next_++;
        else
            FillFields(value);
    }
    template <class T>
    void Fill(std::optional<T>& value) {
        Fill(value.emplace());
    }
    template <class T>
    void Fill(std::vector<T>& list) {
        // Two elements, so that a list cut to its first entry is noticed.
        for (int i = 0; i < 2; ++i) Fill(list.emplace_back());
    }
    template <class K, class V>
    void Fill(std::map<K, V>& map) {
        K key{};
        Fill(key);
        Fill(map[key]);
    }
    template <class T>
    void Fill(std::shared_ptr<T>& object) {
        using Object = std::remove_const_t<T>;
        if constexpr (std::default_initializable<Object>) {
            auto made = std::make_shared<Object>();
            if constexpr (HasFields<Object>) FillFields(*made);
            object = std::move(made);
        } else {
            Object::Fields(SubtypeFiller<T>{*this, object});
        }
    }

    template <class T>
    void FillFields(T& object) {
        FieldsOf<T>::Visit(*std::make_unique<Visitor<T>>(*this, object));
    }

private:
    /// In place of an abstract class: the last one of its subtypes.
    template <class T>
    struct SubtypeFiller {
        Filler& Owner;
        std::shared_ptr<T>& Object;

        void operator()(auto&&...) const {}
        // The number must arrive as an int: a uint32_t would fit the catch-all above better, and
        // Object would stay unset. Each subtype replaces the one before, so the last remains.
        template <class Derived>
        void operator()(int, SubtypeTag<Derived>) const {
            std::shared_ptr<Derived> derived;
            Owner.Fill(derived);
            Object = std::move(derived);
        }
    };

    template <class T>
    struct Visitor {
        Filler& Owner;
        T& Object;
        // Starting at 0 also rejects a field number 0, since a number must exceed the one before.
        uint32_t Last = 0;
        std::set<std::string> Names;

        Visitor(Filler& owner, T& object) : Owner(owner), Object(object) {}

        template <class Pointer>
        void operator()(uint32_t number, Engine::NamedMember<Pointer> member, auto...) {
            const std::string name = member.Name() + " of " + FullName(&typeid(T));
            EXPECT_GT(number, Last) << name << " stands out of order";
            EXPECT_TRUE(Names.insert(name).second) << name << " is listed twice";
            Last = number;
            Owner.Fill(Object.*member.Target);
        }
        template <class Base>
        void operator()(Engine::ExtendsTag<T, Base>) {
            // The base gets a Visitor of its own, so its numbers are checked from 0 again and may
            // overlap those of the derived class.
            Owner.FillFields(static_cast<Base&>(Object));
        }
        template <class Derived>
        void operator()(uint32_t, SubtypeTag<Derived>) {}
    };

    // Starts at 1 because 0 would be a default value, and runs on through nested objects so that
    // their numbers differ too.
    int next_ = 1;
};

/// Each message must come back as the same class with all its fields, empty and full; damaged ones must do no harm.
/// Name every message of the serializer, subtypes too:
///
///     ExpectRoundTrips<Ping, TimeSyncRequest, …>(VornholtGameClientToGameServerProtocolSerializer);
///
/// It cannot see a wrong field number.
template <class... Messages>
void ExpectRoundTrips(const Serializer& serializer) {
    std::set<uint32_t> tags;
    const auto expectRoundTrip = [&](const auto& message) {
        const std::string name = FullName(TypeOf(message));
        try {
            const auto encoded = serializer.Encode(message);
            uint32_t header;
            TakeHeader(header, encoded->Root().data(), encoded->Root().data() + encoded->Root().size());
            // The low three bits of a header are the wire type and the rest is the field number,
            // so 18 gives tag 2.
            tags.insert(header >> 3);
            const auto decoded = serializer.Decode(encoded->Root());
            EXPECT_EQ(FullName(TypeOf(*decoded)), name);
            EXPECT_EQ(serializer.Encode(*decoded)->Frame, encoded->Frame) << name;
            ExpectSurvivesDamage(serializer, encoded->Root());
        } catch (const WireError& error) {
            ADD_FAILURE() << name << ": " << error.what();
        }
    };
    const auto test = [&]<class M>(const M& empty) {
        expectRoundTrip(empty);
        M full;  // another object: some messages keep their first encoding
        Filler().FillFields(full);
        expectRoundTrip(full);
    };
    (test(Messages{}), ...);

    const std::set<MessageType> tested{TypeOf<Messages>()...};
    // A tag is enough to cover a row, for messages written under the tag of another type's row.
    // This must follow the tests, which fill tags.
    for (const MessageRow* row : serializer.Rows())
        EXPECT_TRUE(tested.contains(row->Type) || tags.contains(row->Tag))
            << FullName(row->Type) << " is missing in the list of this test";
}

}  // namespace Vornholt::Net
