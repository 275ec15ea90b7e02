/*
 * Checks which purchase is proposed next, given the held items, a list of recommended ones and the
 * credits. Each row of the table fills a Bag, and the held items are passed in the order of its
 * slots, because that order decides between equal levels.
 */
#include "game/core/items/recommended_item_finder.h"

#include <gmock/gmock.h>

#include <limits>

#include "game/core/items/bag.h"

namespace Vornholt::Game::Core {

namespace {

using Common::ItemType;

// The index of a price is its level: Cannon costs 10 at level 0 and 40 at level 3, its last.
struct Item : Engine::Owned<ItemConfigurationSpecification> {
    Item(const char* id, ItemType type, const std::vector<float>& prices) {
        reset(new ItemConfigurationSpecification);
        get()->Id = id;
        get()->Type = type;
        for (const float price : prices) get()->Levels.push_back({{}, {}, price});
    }
};

const Item cannon("Cannon", ItemType::Turret, {10, 20, 30, 40}), armor("Armor", ItemType::Hull, {50, 60}),
    barrel("Barrel", ItemType::Turret, {5}), motor("Motor", ItemType::Engine, {15, 25});
constexpr float endless = std::numeric_limits<float>::max();

// A null Next means that nothing is to be recommended; Level is then not looked at.
struct Case {
    const char* Shows;
    std::vector<Bag::Slot> Held;
    float Credits;
    bool SkipOne;
    const char* Next;
    int32_t Level = 0;
};

// With 20 credits, Armor at 60 is passed over and Cannon at exactly 20 can be bought. If one is to
// be skipped, that is Cannon and not Armor; Barrel is a turret like Cannon, so Motor at 15
// remains. Comparisons with NAN are false, so it must buy nothing.
const Case cases[] = {
    {"nothing held: the first recommended one", {}, endless, false, "Barrel", 0},
    {"the highest level first", {{armor.get(), 0}, {cannon.get(), 2}}, endless, false, "Cannon", 3},
    {"then the others", {{armor.get(), 0}, {cannon.get(), 2}}, endless, true, "Armor", 1},
    {"equal levels in the order of the slots", {{armor.get(), 0}, {cannon.get(), 0}}, endless, false, "Armor", 1},
    {"a dear one does not stand in the way", {{armor.get(), 0}, {cannon.get(), 0}}, 20, false, "Cannon", 1},
    {"only what can be paid is skipped", {{armor.get(), 0}, {cannon.get(), 0}}, 20, true, "Motor", 0},
    {"the last level is the end", {{cannon.get(), 3}}, 15, false, "Motor", 0},
    {"never a second item of a type", {{cannon.get(), 3}}, endless, true, nullptr},
    {"a skipped one does not come again", {}, endless, true, "Motor", 0},
    {"no credits", {}, 4, false, nullptr},
    {"not a number pays nothing", {}, NAN, false, nullptr},
};

}  // namespace

TEST(RecommendedItemFinder, FindsWhatToBuyNext) {
    for (const Case& expected : cases) {
        SCOPED_TRACE(expected.Shows);
        Bag bag;
        bag.Slots = expected.Held;
        std::vector<const ItemConfigurationSpecification*> held;
        for (const Bag::Slot& slot : bag.Slots) held.push_back(slot.Item);
        // Barrel stands here twice so that a skipped item would be caught coming back through its
        // second entry.
        const ItemConfigurationSpecification* recommended[] = {barrel.get(), barrel.get(), motor.get()};
        const auto next =
            Common::RecommendedItemFinder::FindNext(held, recommended, bag, expected.Credits, expected.SkipOne);
        ASSERT_EQ(next.has_value(), expected.Next != nullptr);
        if (!next) continue;
        EXPECT_EQ(next->ItemSpec->Id, expected.Next);
        EXPECT_EQ(next->NextLevel, expected.Level);
    }
}

}  // namespace Vornholt::Game::Core
