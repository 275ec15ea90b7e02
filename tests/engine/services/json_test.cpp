/*
 * Checks how structs turn into JSON and back by means of the member list in their static Fields
 * function. The list gives the keys and the order, both for writing and for reading. Reading
 * changes an existing object, so whatever the text lacks keeps its value.
 */
#include "engine/services/json.h"

#include <gtest/gtest.h>

#include "engine/core/enum.h"

namespace Engine {
namespace {

ENUM(Scheme, int32_t, Touch, Thumb, Classic);

struct Design {
    std::string SkinId, TankId;

    static void Fields(auto&& f) {
        f(Member<&Design::SkinId>);
        f(Member<&Design::TankId>);
    }
};

struct Settings {
    bool Mute = false;
    Scheme ControlType = Scheme::Thumb;
    float Volume = 0.8f;
    double Seconds = 1.005;
    uint16_t Port = 7100;
    std::optional<std::string> Country;
    std::vector<Design> Designs;

    static void Fields(auto&& f) {
        f(Member<&Settings::Mute>);
        f(Member<&Settings::ControlType>);
        f(Member<&Settings::Volume>);
        f(Member<&Settings::Seconds>);
        f(Member<&Settings::Port>);
        f(Member<&Settings::Country>);
        f(Member<&Settings::Designs>);
    }
};

TEST(Json, WritesMembersInTheOrderOfTheList) {
    Settings settings;
    // The second id needs escapes for the quote and the line break; the byte FF is not valid UTF-8
    // and comes out as the replacement character EF BF BD.
    settings.Designs = {{"red", "Tank001"}, {"\"\n\xff", ""}};
    // An enum is written as its number, so Thumb, the second name, gives 1. An optional without a
    // value gives an empty text.
    EXPECT_EQ(ToJson(settings),
              R"({"Mute":false,"ControlType":1,"Volume":0.8,"Seconds":1.005,"Port":7100,"Country":"",)"
              R"("Designs":[{"SkinId":"red","TankId":"Tank001"},{"SkinId":"\"\n)"
              "\xEF\xBF\xBD"
              R"(","TankId":""}]})");
}

TEST(Json, ReadsWhatIsThereAndKeepsTheRest) {
    Settings settings;
    // The unknown key is skipped with all that is nested in it, and null leaves the port at 7100.
    FromJson(R"({"Unknown":[{}],"Volume":1,"ControlType":2,"Port":null,"Country":"DE","Designs":[{"TankId":"T"}]})",
             settings);
    EXPECT_EQ(settings.Volume, 1);
    EXPECT_EQ(settings.Seconds, 1.005);
    EXPECT_EQ(settings.ControlType, Scheme::Classic);
    EXPECT_EQ(settings.Port, 7100);
    EXPECT_EQ(settings.Country, "DE");
    ASSERT_EQ(settings.Designs.size(), 1u);
    EXPECT_EQ(settings.Designs[0].TankId, "T");
}

TEST(Json, RefusesWhatDoesNotFit) {
    // 70000 is above 65535, the largest uint16_t, and 1.5 is not whole.
    for (const char* text : {"", "[]", "{", "{\"Mute\":1}", "{\"Port\":70000}", "{\"Port\":1.5}", "{\"Designs\":[3]}",
                             "{\"Volume\":\"loud\"}"}) {
        Settings settings;
        EXPECT_ANY_THROW(FromJson(text, settings)) << text;
    }
    Settings settings;
    // Port comes first in the text but Mute in the list, and a failure does not undo what was set
    // before it.
    EXPECT_ANY_THROW(FromJson(R"({"Port":"x","Mute":true})", settings));
    EXPECT_TRUE(settings.Mute) << "what the list has first is set first";
}

TEST(JsonFromStrangers, MayNotBeNestedWithoutEnd) {
    // With an empty table each key is unknown, so this tests the skipping of values: 100,000
    // levels must end in an exception, not in a stack overflow.
    const FieldTable none;
    const std::string deep = "{\"a\":" + std::string(100'000, '[') + std::string(100'000, ']') + ",\"b\":1}";
    EXPECT_THROW(FromJson(deep, nullptr, none), std::runtime_error);
}

}  // namespace
}  // namespace Engine
