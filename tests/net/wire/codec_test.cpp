/*
 * Pins down the exact bytes of the wire format, first for single values and then for whole
 * messages. The Codec tests wrap a value in One, write it with Written, and read it back with
 * Read; ExpectForm does both and compares hex texts. The Serializer tests use small message
 * classes registered under tags in rows and strictRows, where Encode gives a frame with its length
 * and Decode expects the bytes without it. Most expected texts can be read as protobuf: a key is
 * the field number times 8 plus the wire type, so 08, 09, 0A and 0D are field 1 as varint, eight
 * bytes, length-delimited and four bytes.
 */
#include <gmock/gmock.h>

#include <cmath>

#include "net/wire/hex.h"
#include "net/wire/round_trip.h"

namespace Vornholt::Net {
namespace {

// The two enums differ on purpose: Side has a member 0, and Medal starts at 1.
ENUM(Side, int32_t, Nobody = -1, Neutral, Left, Right);
ENUM(Medal, int32_t, Gold = 1, Silver);
FLAGS(Rights, int32_t, None = 0, Read = 1, Write = 2);

/// A record with a single field, number 1.
template <class M>
struct One {
    M Value{};
    static void Fields(auto&& f) { f(1, Member<&One::Value>); }
};

template <class M>
std::string Written(const M& value) {
    WireWriter writer;
    const uint8_t* end = WriteFields(One<M>{value}, writer.Begin(), writer);
    // Begin() and end have to point into the same buffer, so Begin() is asked again after the
    // write.
    return ToHex({writer.Begin(), end});
}

// Reads into a record that already holds a value, which shows whether a field replaces, merges or
// appends.
template <class M>
M Read(const std::string& hex, M held = {}) {
    const std::vector<uint8_t> bytes = FromHex(hex);
    One<M> record{std::move(held)};
    ReadFields(record, bytes.data(), bytes.data() + bytes.size(), 0);
    return std::move(record.Value);
}

// Compares the bytes of the value that was read, not the value itself. So it also works for NAN,
// which is not equal to itself, and for types without a comparison.
template <class M>
void ExpectForm(const M& value, const std::string& hex) {
    EXPECT_EQ(Written(value), hex);
    EXPECT_EQ(Written(Read<M>(hex)), hex) << "after reading";
}

TEST(Codec, LeavesOutWhatIsAtItsDefaultButNotWhatAnOptionalHolds) {
    ExpectForm(0, "");
    ExpectForm(false, "");
    ExpectForm(Side::Neutral, "");
    ExpectForm(-0.f, "");
    // The bytes of a number come lowest first, so 00 00 C0 7F is the float 7FC00000.
    ExpectForm(NAN, "0D 00 00 C0 7F");
    ExpectForm(1.0, "09 00 00 00 00 00 00 F0 3F");
    ExpectForm(std::optional<int32_t>(), "");
    ExpectForm(std::optional<int32_t>(0), "08 00");
    ExpectForm(std::optional<Side>(Side::Neutral), "08 00");
}

TEST(Codec, KeepsAbsentAndEmptyTextsApart) {
    using Text = std::optional<std::string>;
    ExpectForm(Text(), "");
    ExpectForm(Text(""), "0A 00");
    EXPECT_EQ(Read<Text>("0A 00"), "");
    // A plain string cannot be absent, so it is written even when it has no characters.
    ExpectForm(std::string(), "0A 00");
    ExpectForm(std::optional<Bytes>(), "");
    ExpectForm(std::optional<Bytes>(Bytes{}), "0A 00");
    // C0 80 stands for the character 0 in two bytes where one is enough, which UTF-8 forbids.
    EXPECT_THROW(Read<Text>("0A 02 C0 80"), WireError) << "an overlong zero";
}

TEST(Codec, WritesNegativeNumbersInTenBytes) {
    // A negative number is widened to 64 bits first. At 7 bits a byte that gives nine full bytes
    // and one last bit, the 01. UINT32_MAX is not widened this way and fits in five bytes.
    const std::string minusOne = "08 FF FF FF FF FF FF FF FF FF 01";
    ExpectForm(-1, minusOne);
    ExpectForm(int64_t{-1}, minusOne);
    ExpectForm(Side::Nobody, minusOne);
    ExpectForm(UINT32_MAX, "08 FF FF FF FF 0F");
}

TEST(Codec, TestsEnumsBothWaysButNotFlags) {
    EXPECT_THROW(Written(static_cast<Side>(3)), WireError);
    EXPECT_THROW(Read<Side>("08 03"), WireError);
    // 20 is 16 + 4, and neither bit has a name in Rights; flags are passed on as they come.
    ExpectForm(static_cast<Rights>(20), "08 14");
    // Without a member 0 the value 0 is never written, and so it is an error when it comes.
    ExpectForm(Medal{}, "");
    EXPECT_THROW(Read<Medal>("08 00"), WireError);
}

TEST(Codec, AlwaysWritesVectorsAndColours) {
    ExpectForm(Engine::Vector3(), "0A 00");
    // 0D is X and 1D is Z, each with four bytes. Y is 0 and is left out, so the length is 10.
    ExpectForm(Engine::Vector3(1, 0, -2), "0A 0A 0D 00 00 80 3F 1D 00 00 00 C0");
    ExpectForm(std::optional<Engine::Vector3>(), "");
    ExpectForm(std::optional<Engine::Vector3>(Engine::Vector3()), "0A 00");
    // The identity has W = 1, which travels as field 4, the key 25.
    ExpectForm(Engine::Quaternion(), "0A 05 25 00 00 80 3F");
    // White and the identity are the defaults here, but a component that does not travel is 0.
    ExpectForm(Engine::Color(0, 0, 0, 0), "0A 00");
    ExpectForm(std::optional<Engine::Color>({0, 1, 0, 0}), "0A 05 15 00 00 80 3F");

    // Only Y is in the bytes, 00 00 C0 40 or 6.0, so X keeps the 5 that it held before.
    const auto merged = Read<Engine::Vector3>("0A 05 15 00 00 C0 40", {5, 9, 7});
    EXPECT_EQ(merged.X, 5);
    EXPECT_EQ(merged.Y, 6);
}

// The value is written in zigzag form, n as 2n and -n as 2n - 1, and field 2 gives the unit. 90
// minutes are no whole hours, so 90 becomes 180, B4 01, in unit 2. One and a half seconds are 1500
// ms, so 3000, B8 17, in unit 4. Unit 0F marks the smallest and the largest time with -1 and 1.
TEST(Codec, WritesTimesInTheLargestUnitThatFits) {
    constexpr int64_t second = Engine::DateTime::TicksPerSecond;
    ExpectForm(TimeSpan{}, "");
    ExpectForm(TimeSpan{90 * 60 * second}, "0A 05 08 B4 01 10 02");
    ExpectForm(TimeSpan{second * 3 / 2}, "0A 05 08 B8 17 10 04");
    ExpectForm(TimeSpan{INT64_MAX}, "0A 04 08 02 10 0F");
    ExpectForm(TimeSpan{INT64_MIN}, "0A 04 08 01 10 0F");
    ExpectForm(Engine::DateTime::UnixEpoch, "0A 00");
    ExpectForm(Engine::DateTime::Min, "0A 04 08 01 10 0F");
    ExpectForm(Engine::DateTime::Max, "0A 04 08 02 10 0F");
    ExpectForm(Engine::DateTime{Engine::DateTime::UnixEpoch.Ticks - 1}, "0A 04 08 01 10 05");
    ExpectForm(DateTimeOffset{}, "0A 00");
    ExpectForm(DateTimeOffset{{1}}, "0A 02 08 01");

    // The first has a unit that does not exist, the second a 2 where only -1 and 1 mark an end,
    // and the third a number of days that overflows the ticks.
    for (const char* wrong : {"0A 04 08 02 10 06", "0A 04 08 04 10 0F", "0A 0B 08 FE FF FF FF FF FF FF FF FF 01"}) {
        EXPECT_THROW(Read<TimeSpan>(wrong), WireError) << wrong;
        EXPECT_THROW(Read<Engine::DateTime>(wrong), WireError) << wrong;
    }
    EXPECT_THROW(Read<Engine::DateTime>("0A 05 08 80 89 7A 10 00"), WireError) << "a million days";
    EXPECT_THROW(Read<DateTimeOffset>("0A 0B 08 FF FF FF FF FF FF FF FF FF 01"), WireError);
}

TEST(Codec, WritesGuidsInTheirMixedOrder) {
    Guid guid;
    for (uint8_t i = 0; i < 16; ++i) guid.Bytes[i] = i;
    // The text shows the first three groups with their bytes reversed, but the wire carries the 16
    // bytes in the order of the array, split into two fields of eight.
    EXPECT_EQ(guid.ToString(), "03020100-0504-0706-0809-0a0b0c0d0e0f");
    ExpectForm(guid, "0A 12 09 00 01 02 03 04 05 06 07 11 08 09 0A 0B 0C 0D 0E 0F");
    ExpectForm(Guid{}, "");
    // Both halves are written even when one of them is 0.
    ExpectForm(Guid{{1}}, "0A 12 09 01 00 00 00 00 00 00 00 11 00 00 00 00 00 00 00 00");
}

TEST(Codec, WritesAFieldForEachElement) {
    using Numbers = std::vector<int32_t>;
    ExpectForm(Numbers(), "");
    // Elements are written at 0 as well, or the list would come back shorter. 300 is AC 02: 44 + 2
    // * 128.
    ExpectForm(Numbers{0, 300}, "08 00 08 AC 02");
    // Elements are added to the 7 already held, and both ways of writing a list may follow each
    // other in one field.
    EXPECT_EQ(Read<Numbers>("0A 03 00 AC 02 08 05", {7}), (Numbers{7, 0, 300, 5})) << "packed, then single";
    EXPECT_THROW(Read<Numbers>("0A 02 00 AC"), WireError);

    ExpectForm(std::vector<std::optional<One<int32_t>>>{}, "");
    // An absent optional is skipped and the list gets shorter, while the record with 0 remains as
    // 0A 00. A null pointer in a list is an error instead.
    EXPECT_EQ(Written(std::vector<std::optional<One<int32_t>>>{{{1}}, {}, {{0}}}), "0A 02 08 01 0A 00");
    EXPECT_THROW(Written(std::vector<std::shared_ptr<One<int32_t>>>{nullptr}), WireError);
}

TEST(Codec, WritesAnEntryForEachPair) {
    using Counts = std::map<std::string, int32_t>;
    // Key and value are both written, the value even when it is 0.
    ExpectForm(Counts{{"a", 0}}, "0A 05 0A 01 61 10 00");
    EXPECT_THROW(Read<Counts>("0A 02 10 01"), WireError) << "without a key";
    EXPECT_THROW(Read<Counts>("0A 03 0A 01 61 0A 03 0A 01 61"), WireError) << "a key twice";

    // Keys are plain numbers, members of their enum or not.
    ExpectForm(std::map<Side, std::vector<One<int32_t>>>{{Side::Neutral, {}}, {Side(9), {{1}, {0}}}},
               "0A 02 08 00 0A 08 08 09 12 02 08 01 12 00");

    using Text = std::optional<std::string>;
    // A list of pairs allows the same key twice, and an absent value leaves field 2 out.
    ExpectForm(std::vector<std::pair<Text, Text>>{{"a", {}}, {"a", ""}}, "0A 03 0A 01 61 0A 05 0A 01 61 12 00");
}

TEST(Codec, LengthensTheSizeOfLongRecords) {
    // The inner record is the text plus a key and a length. With 125 characters it takes 127
    // bytes, the most that a length of one byte can tell; with 126 it takes 128 and needs two.
    // 20000 needs three.
    for (size_t size : {125, 126, 200, 20000}) {
        const One<One<std::string>> value{{std::string(size, 'x')}};
        EXPECT_EQ(Read<One<One<std::string>>>(Written(value)).Value.Value, value.Value.Value) << size;
    }
}

TEST(Codec, SkipsWhatItDoesNotKnow) {
    // Fields 2 to 5 cover the varint, the eight bytes, the length-delimited bytes and the four
    // bytes. 33 opens a group that contains another one, 3B to 3C, and 34 closes it.
    const std::string unknown = "10 80 01 19 01 02 03 04 05 06 07 08 22 02 FF FF 2D 01 02 03 04 33 3B 08 01 3C 34 ";
    EXPECT_EQ(Read<int32_t>(unknown + "08 05 " + unknown), 5);
}

TEST(Codec, RefusesWhatIsCutOffOrMalformed) {
    // In order: a missing value, an unfinished varint, three bytes of four, a text cut short,
    // field number 0, wire type 7, a group end without a start, a group closed under another
    // number and one never closed. The last two are a varint of eleven bytes and a length far
    // beyond the input.
    for (const char* wrong : {"08", "08 80", "0D 00 00 00", "0A 05 61", "00 00", "0F", "0C", "13 1C", "13 08 01",
                              "08 FF FF FF FF FF FF FF FF FF FF 01", "12 FF FF FF FF FF FF FF FF FF 01"}) {
        EXPECT_THROW(Read<int32_t>(wrong), WireError) << wrong;
        EXPECT_THROW(Read<std::string>(wrong), WireError) << wrong;
    }
    EXPECT_THROW(Read<bool>("08 02"), WireError);
    EXPECT_THROW(Read<int32_t>(ToHex(std::vector<uint8_t>(MaxDepth + 1, 0x13))), WireError) << "groups in groups";
}

// Messages with their roots.

extern const Serializer protocol;
extern const Serializer strictProtocol;

struct Root : Message {
    // The reference needs only the declaration above. The serializer itself is defined further
    // down, once the classes that its rows name are complete.
    static constexpr const Serializer& Protocol = protocol;
};

struct SharpShot;
struct Shot : Root, ICacheableMessage {
    int32_t Target = 0;
    static void Fields(auto&& f) {
        // Fields are written in the order given here, so the subtype stands before the fields of
        // its base.
        f(100, Subtype<SharpShot>);
        f(1, Member<&Shot::Target>);
    }
    // By returning itself the message lets Encode keep the finished bytes with it.
    const ICacheableMessage* Cacheable() const override { return this; }
};
struct SharpShot : Shot {
    int32_t Zoom = 0;
    static void Fields(auto&& f) {
        f(Engine::Extends<SharpShot, Shot>);
        f(1, Member<&SharpShot::Zoom>);
    }
};

/// Holds messages of its own protocol.
struct Envelope : Root {
    std::shared_ptr<const Root> Any;
    std::vector<std::shared_ptr<Shot>> Shots;
    static void Fields(auto&& f) {
        f(1, Member<&Envelope::Any>);
        f(2, Member<&Envelope::Shots>);
    }
};

struct StrictRoot : Message {
protected:
    // A bare StrictRoot cannot be created, so input without a known message is an error here,
    // where Root would give a bare message.
    StrictRoot() = default;
};
/// Abstract: nothing can be read before the subtype is known.
struct GuestLogin;
struct Login : StrictRoot {
    int32_t Version = 0;
    virtual int Provider() const = 0;
    static void Fields(auto&& f) {
        f(200, Subtype<GuestLogin>);
        f(1, Member<&Login::Version>);
    }
};
struct GuestLogin : Login {
    std::optional<std::string> GuestId;
    int Provider() const override { return 4; }
    static void Fields(auto&& f) {
        f(Engine::Extends<GuestLogin, Login>);
        f(10, Member<&GuestLogin::GuestId>);
    }
};

// Envelope is listed twice: both tags are read, and only the lower one is written.
constexpr MessageRows rows = {Tag<Shot>(1), Tag<Envelope>(20), Tag<Envelope>(30)};
const Serializer protocol = SerializerOf<Root>({rows});
constexpr MessageRows strictRows = {Tag<Login>(100)};
const Serializer strictProtocol = SerializerOf<StrictRoot>({strictRows});

std::shared_ptr<Message> Decode(const std::string& hex) { return protocol.Decode(FromHex(hex)); }
// The frame begins with the length, so what is encoded here is Decode's input with a length in
// front.
std::string Encode(const Message& message) { return ToHex(protocol.Encode(message)->Frame); }

TEST(Serializer, RoundTrips) {
    ExpectRoundTrips<Shot, SharpShot, Envelope>(protocol);
    ExpectRoundTrips<GuestLogin>(strictProtocol);
}

TEST(Serializer, WritesTheSubtypeBeforeItsBase) {
    SharpShot shot;
    shot.Target = 5;
    shot.Zoom = 2;
    // 09 is the length of the frame, 0A 07 the tag 1 of Shot, and A2 06 the field 100 of its
    // subtype. In there 08 02 is Zoom, and the 08 05 after it is Target.
    EXPECT_EQ(Encode(shot), "09 0A 07 A2 06 02 08 02 08 05");
    // Read after fields of its base it keeps them.
    EXPECT_EQ(Encode(*Decode("0A 07 08 05 A2 06 02 08 02")), "09 0A 07 A2 06 02 08 02 08 05");
}

TEST(Serializer, CannotReadAnAbstractBase) {
    const auto decode = [](const char* hex) { return strictProtocol.Decode(FromHex(hex)); };
    const auto login = decode("A2 06 07 C2 0C 02 52 00 08 05");
    EXPECT_EQ(dynamic_cast<GuestLogin&>(*login).GuestId, "");
    EXPECT_EQ(dynamic_cast<GuestLogin&>(*login).Version, 5);
    // These hold no subtype, a known or unknown field where the subtype should be, no message at
    // all, and a field that is no message.
    for (const char* wrong : {"A2 06 00", "A2 06 02 08 05", "A2 06 02 10 05", "", "08 00"})
        EXPECT_THROW(decode(wrong), WireError) << wrong;
}

TEST(Serializer, ReadsWhatItDoesNotKnowAsABareRoot) {
    for (const char* unknown : {"", "12 00", "12 00 18 05"}) {
        const auto message = Decode(unknown);
        // Unknown fields are dropped, so the message has nothing to write but its length of 0.
        EXPECT_EQ(TypeOf(*message), TypeOf<Root>()) << unknown;
        EXPECT_EQ(Encode(*message), "00");
    }
    EXPECT_EQ(Encode(*Decode("12 00 0A 02 08 05 12 00")), "04 0A 02 08 05") << "a known message takes its place";
}

TEST(Serializer, MergesTheSameTagAndLetsAnotherOneWin) {
    // The second piece has the same tag, so Target 5 stays and the subtype is added. In the next
    // case tag 20 comes between, and the last Shot begins anew.
    EXPECT_EQ(Encode(*Decode("0A 02 08 05 0A 05 A2 06 02 08 02")), "09 0A 07 A2 06 02 08 02 08 05");
    EXPECT_EQ(Encode(*Decode("0A 02 08 05 A2 01 00 0A 02 08 06")), "04 0A 02 08 06");
    EXPECT_EQ(Encode(*Decode("F2 01 00")), "03 A2 01 00") << "a class under two tags is written with the lower one";
}

TEST(Serializer, WritesMessagesInsideOfMessagesAsRoots) {
    Envelope envelope;
    const auto shot = std::make_shared<Shot>();
    shot->Target = 5;
    envelope.Any = shot;
    envelope.Shots = {shot};
    // 0F counts 15 bytes, A2 01 is tag 20, and 0C counts the 12 bytes of the envelope. Fields 1
    // and 2 each hold a whole root of four bytes, 0A 02 08 05, with the tag of Shot inside.
    const std::string frame = "0F A2 01 0C 0A 04 0A 02 08 05 12 04 0A 02 08 05";
    EXPECT_EQ(Encode(envelope), frame);
    // Cutting off three characters removes the length and the space after it.
    EXPECT_EQ(Encode(*Decode(frame.substr(3))), frame);

    EXPECT_EQ(Encode(*Decode("A2 01 02 0A 00")), "05 A2 01 02 0A 00") << "any message, so the bare root too";
    EXPECT_THROW(Decode("A2 01 02 12 00"), WireError) << "the bare root is no shot";
    EXPECT_THROW(Decode("A2 01 05 12 03 A2 01 00"), WireError) << "an envelope is no shot";
}

TEST(Serializer, StopsAtTooManyLevels) {
    // Builds from the inside out. The innermost envelope holds no further message.
    const auto nested = [](int levels) {
        auto inner = std::make_shared<Envelope>();
        for (int i = 1; i < levels; ++i) {
            auto outer = std::make_shared<Envelope>();
            outer->Any = std::move(inner);
            inner = std::move(outer);
        }
        return protocol.Encode(*inner);
    };
    // Each level opens two sub-messages: the message and the field that holds the next root.
    EXPECT_NO_THROW(protocol.Decode(nested(50)->Root()));
    EXPECT_THROW(protocol.Decode(nested(51)->Root()), WireError);
}

TEST(Serializer, RefusesClassesThatItDoesNotList) {
    // It inherits the fields of Shot, but the exact class counts, so it is not quietly written as
    // a Shot.
    struct Stranger : Shot {};
    EXPECT_THROW(protocol.Encode(Stranger()), WireError);
}

TEST(Serializer, RefusesTwoMessagesUnderOneTag) {
    const MessageRows others = {Tag<Envelope>(2), Tag<SharpShot>(1)};
    // The clash has to show when the serializer is built, not when the first message arrives.
    try {
        SerializerOf<Root>({rows, others});
        ADD_FAILURE() << "A receiver could not tell Shot from SharpShot.";
    } catch (const std::invalid_argument& error) {
        EXPECT_THAT(error.what(), testing::HasSubstr("SharpShot"));
        EXPECT_THAT(error.what(), testing::EndsWith("have the same tag, 1"));
    }
}

/// A record, no message, with a subtype.
struct Wound;
struct Event {
    int32_t Time = 0;
    // The virtual destructor makes the record polymorphic, so a Wound can be recognized behind a
    // pointer to Event.
    virtual ~Event() = default;
    static void Fields(auto&& f) {
        f(100, Subtype<Wound>);
        f(1, Member<&Event::Time>);
    }
};
struct Wound : Event {
    int32_t Amount = 0;
    static void Fields(auto&& f) {
        f(Engine::Extends<Wound, Event>);
        f(10, Member<&Wound::Amount>);
    }
};

TEST(Codec, WritesSubtypesOfRecords) {
    const auto wound = std::make_shared<Wound>();
    wound->Time = 5;
    wound->Amount = 7;
    ExpectForm(std::vector<std::shared_ptr<Event>>{wound, std::make_shared<Event>()},
               "0A 07 A2 06 02 50 07 08 05 0A 00");

    struct Stranger : Event {};
    EXPECT_THROW(Written(std::shared_ptr<Event>(std::make_shared<Stranger>())), WireError);
}

TEST(Serializer, EncodesAMessageForManyReceiversOnce) {
    Shot shot;
    shot.Target = 5;
    const auto first = protocol.Encode(shot);
    // The same object comes back, not only equal bytes.
    EXPECT_EQ(protocol.Encode(shot), first);

    // Bytes copied along with the fields would still say 5, so a copy must not take them over.
    Shot changed = shot;
    changed.Target = 6;
    EXPECT_EQ(Encode(changed), "04 0A 02 08 06") << "a copy starts without bytes";
}

TEST(Codec, WritesACutCharacterAsTheReplacement) {
    // D0 begins a character of two bytes whose second one is missing.
    EXPECT_EQ(Read<std::string>(Written(std::string("a\xD0"))), "a\uFFFD");
}

TEST(Codec, ReadsOnlyLengthDelimitedFieldsAsPackedLists) {
    // 0D announces four plain bytes, and these must not be taken for a list of numbers.
    EXPECT_THROW(Read<std::vector<int32_t>>("0D 03 01 02 03"), WireError);
}

TEST(Codec, ASmallFrameCannotFillTheMemory) {
    std::string emptyElements;
    // Each element costs two bytes on the wire but becomes a record with a whole map in memory, so
    // 200,000 bytes would grow to many times their size. The budget set below has to stop the
    // reading.
    for (int i = 0; i < 100'000; ++i) emptyElements += i ? " 0A 00" : "0A 00";
    const DecodeBudget budget(200'000);
    using Element = One<std::map<int32_t, int32_t>>;
    EXPECT_THROW(Read<std::vector<Element>>(emptyElements), WireError);
}

}  // namespace
}  // namespace Vornholt::Net
