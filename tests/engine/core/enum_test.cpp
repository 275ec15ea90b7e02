/*
 * Declares enums through the ENUM, FLAGS and CLASS_ENUM macros and checks the member lists, name
 * lookups and flag operators that come with them.
 */
#include "engine/core/enum.h"

#include <gtest/gtest.h>

namespace {

// Last has no number of its own and follows Overdrive, so it is 51. The numbers 2 to 49 form a gap
// that belongs to no member.
ENUM(Gear, int32_t, Reverse = -1, Neutral, First, Overdrive = 50, Last);
FLAGS(Lights, uint8_t, None = 0, Left = 1, Right = 2);

struct Lock {
    // The comma at the end is deliberate: the macro has to accept it without making an empty
    // member.
    CLASS_ENUM(State, int32_t, Open = 3, Closed, );
};

template <class E>
std::string Describe() {
    std::string text;
    for (const Engine::EnumMember& member : Engine::MembersOf<E>)
        text += std::string(member.Name) + "=" + std::to_string(member.Value) + " ";
    return text;
}

TEST(Enum, ListsNamesAndNumbersWithGapsAndNegatives) {
    EXPECT_EQ(Describe<Gear>(), "Reverse=-1 Neutral=0 First=1 Overdrive=50 Last=51 ");
    EXPECT_EQ(Describe<Lock::State>(), "Open=3 Closed=4 ");
    EXPECT_EQ(static_cast<int>(Gear::Last), 51);
}

TEST(Enum, KnowsWhichNumbersAreMembers) {
    for (int number : {-1, 0, 1, 50, 51}) EXPECT_TRUE(Engine::IsDeclared(Gear(number))) << number;
    // These lie just outside each run of members, where a check of only the smallest and largest
    // number would accept 2 and 49.
    for (int number : {-2, 2, 49, 52}) EXPECT_FALSE(Engine::IsDeclared(Gear(number))) << number;
    for (int number : {2, 5}) EXPECT_FALSE(Engine::IsDeclared(Lock::State(number))) << number;
}

TEST(Enum, FindsAMemberByItsExactName) {
    EXPECT_EQ(Engine::FromName<Gear>("Overdrive"), Gear::Overdrive);
    EXPECT_EQ(Engine::FromName<Gear>("overdrive"), std::nullopt);
    EXPECT_EQ(Engine::FromName<Gear>(""), std::nullopt);
    // A number without a member has an empty name and is no error.
    EXPECT_EQ(Engine::NameOf(Gear(7)), "");
}

TEST(Enum, FlagsCombine) {
    EXPECT_EQ((Lights::Left | Lights::Right) & Lights::Right, Lights::Right);
    EXPECT_TRUE(Engine::FlagEnum<Lights> && !Engine::FlagEnum<Gear>);
}

}  // namespace
