/*
 * Checks the field tables that let the engine read, write and copy objects by their listed
 * members. Each record lists its members in a static Fields function, and ValueTypeOf gives the
 * operations for one value type. The tests send text through these operations and back, copy a
 * tree of objects whose references cross, and reach properties of a view model by name. Static
 * assertions check at compile time which lists a type may use.
 */
#include "engine/core/field_table.h"

#include <gtest/gtest.h>

#include "engine/core/asset.h"
#include "engine/core/scene_object.h"
#include "engine/math/curve.h"
#include "engine/math/quaternion.h"
#include "engine/test_world.h"

namespace Engine {

namespace {

ENUM(Side, int32_t, None = -1, Left, Right);
FLAGS(Rights, uint8_t, None = 0, Read = 1, Write = 2, Run = 4);
FLAGS(Lamps, uint8_t, Front = 1, Rear = 2);

/// A node of a graph whose records lead to each other in circles.
struct Task : Asset {
    Ref<Task> Next;
    static void Fields(auto&& f) { f(Member<&Task::Next>, LinksList); }
};

struct Wait : Task {
    float Seconds = 1;
    Ref<Task> Interrupted;
    static void Fields(auto&& f) {
        // A derived list has to name its base, or the inherited Next would be missing from the
        // table of Wait.
        f(Extends<Wait, Task>);
        f(Member<&Wait::Seconds>);
        f(Member<&Wait::Interrupted>);
    }
};
static_assert(Registered<Wait>);

struct Level {
    int Price = 0;
    std::vector<std::string> Names;
    static void Fields(auto&& f) {
        f(Member<&Level::Price>);
        f(Member<&Level::Names>);
    }
};

struct Aimed {
    virtual ~Aimed() = default;
    int Range = 5;
    static void Fields(auto&& f) { f(Member<&Aimed::Range>); }
};

// Aimed is the second base, so its Range does not lie at the start of a Gun and access through the
// table has to adjust the address.
struct Gun : Component, Aimed {
    Owned<Task> Script;
    std::vector<Level> Levels;
    Ref<Gun> Partner;
    Ref<SceneObject> Muzzle;
    Ref<Task> Shared;
    Ref<Task> InScript;
    static void Fields(auto&& f) {
        f(Extends<Gun, Aimed>);
        // InScript comes before Script on purpose: the copy meets the reference before the record
        // that it leads to.
        f(Member<&Gun::InScript>);
        f(Member<&Gun::Script>);
        f(Member<&Gun::Levels>);
        f(Member<&Gun::Partner>);
        f(Member<&Gun::Muzzle>);
        f(Member<&Gun::Shared>);
    }
};
static_assert(Registered<Gun>);

/// Has no list of its own.
struct Silent : Wait {};

template <class T, class Member>
constexpr bool accepts = std::is_invocable_v<FieldLister<T>, const char*, Member>;
static_assert(accepts<Wait, decltype(&Wait::Seconds)>);
// The address of Wait::Seconds has the class Wait in its type, so a lister for Silent can tell
// that the list was inherited.
static_assert(!accepts<Silent, decltype(&Wait::Seconds)>, "the members are those of the base");
static_assert(!std::is_invocable_v<FieldLister<Silent>, ExtendsTag<Wait, Task>>, "and so is what it extends");

template <class T>
std::string Written(std::string_view text) {
    T value{};
    std::string written;
    if (!ValueTypeOf<T>().Parse(text, &value)) return "refused";
    ValueTypeOf<T>().Print(&value, written);
    return written;
}

class FieldTableTest : public TestWorld {};

}  // namespace

TEST_F(FieldTableTest, ReadsAndWritesText) {
    EXPECT_EQ(Written<int8_t>("-128"), "-128");
    EXPECT_EQ(Written<uint64_t>("18446744073709551615"), "18446744073709551615");
    // Printing gives the short text and not the digits of the nearest binary fraction.
    EXPECT_EQ(Written<float>("0.1"), "0.1");
    EXPECT_EQ(Written<float>("infinity"), "inf");
    EXPECT_EQ(Written<Side>("None"), "None");
    // Flags are printed in the order of their declaration, whatever order was read.
    EXPECT_EQ(Written<Rights>("Run Read"), "Read Run");
    EXPECT_EQ(Written<Lamps>("Rear Front"), "Front Rear");
    EXPECT_EQ(Written<Vector3>(" 1  2.5 3 "), "1 2.5 3");
    EXPECT_EQ(Written<Quaternion>("0 180 0").substr(0, 3), "0 1");
    EXPECT_EQ(Written<Color>("#ff0000"), "1 0 0 1");
    // Keys given as time and value get their slopes filled in: (1 - 0) / (2 - 0) = 0.5 between the
    // two, and 0 at the outer sides.
    EXPECT_EQ(Written<Curve>("0 0; 2 1"), "0 0 0 0.5; 2 1 0.5 0");
    EXPECT_EQ(Written<Gradient>("0 #ff0000; 1 #0000ff00"), "0 1 0 0; 1 0 0 1; 1 0");
    EXPECT_EQ(Written<std::vector<int>>("1 2  3"), "1 2 3");
    EXPECT_EQ(Written<std::vector<Vector2>>("1 2; 3 4"), "1 2; 3 4");
    // An empty text is a value here and is not refused.
    EXPECT_EQ(Written<std::optional<std::string>>(""), "");
}

TEST_F(FieldTableTest, WritesNumbersThatNoMemberHas) {
    // Lamps has no member for 0, so the number itself is written. 5 is Front (1) with 4 left over,
    // and the rest follows as a number so that no bit is lost.
    const std::pair<int, const char*> cases[] = {{0, "0"}, {2, "Rear"}, {5, "Front 4"}};
    for (const auto& [number, expected] : cases) {
        const Lamps lamps{uint8_t(number)};
        std::string text;
        ValueTypeOf<Lamps>().Print(&lamps, text);
        EXPECT_EQ(text, expected);
    }
}

TEST_F(FieldTableTest, RefusesWhatIsNoSuchValue) {
    // One more than the largest int8_t: a number out of range is refused and not wrapped around.
    EXPECT_EQ(Written<int8_t>("128"), "refused");
    EXPECT_EQ(Written<uint32_t>("-1"), "refused");
    EXPECT_EQ(Written<int>("1.5"), "refused");
    EXPECT_EQ(Written<float>("1,5"), "refused");
    EXPECT_EQ(Written<bool>("yes"), "refused");
    EXPECT_EQ(Written<Side>("left"), "refused");
    // Side is no flag enum, so it takes a single name.
    EXPECT_EQ(Written<Side>("Left Right"), "refused");
    EXPECT_EQ(Written<Vector3>("1 2"), "refused");
    EXPECT_EQ(Written<Vector3>("1 2 3 4"), "refused");
    // Four digits are neither the six of a colour nor the eight with alpha.
    EXPECT_EQ(Written<Color>("#ff00"), "refused");
    // The times of the keys must not run backwards.
    EXPECT_EQ(Written<Curve>("1 0; 0 1"), "refused");
    // One bad element refuses the whole list.
    EXPECT_EQ(Written<std::vector<int>>("1 x"), "refused");
}

TEST_F(FieldTableTest, CopiesOwnRecordsAndTurnsInnerReferences) {
    const auto shared = std::make_unique<Wait>();
    SceneObject* tank = SceneObject::Create("tank");
    SceneObject* muzzle = SceneObject::Create("muzzle", tank);
    Gun *left = tank->AddComponent<Gun>(), *right = muzzle->AddComponent<Gun>();
    left->Range = 7;
    left->Levels = {{150, {"a"}}, {250, {}}};
    // The two guns refer to each other across parent and child, so neither can be copied
    // completely before the other exists.
    left->Partner = right;
    right->Partner = left;
    left->Muzzle = muzzle;
    left->Shared = shared.get();
    auto script = std::make_unique<Wait>();
    script->Seconds = 3;
    script->AssetName = "Gun#script";
    // The record leads to itself: the copy has to end in spite of the circle and lead to the new
    // record.
    script->Next = script.get();
    // Taken before the move, which leaves the record at the same address.
    left->InScript = script.get();
    left->Script = std::move(script);

    const Gun& copy = *Instantiate(*tank)->GetComponent<Gun>();

    EXPECT_EQ(copy.Range, 7);
    EXPECT_EQ(copy.Levels.at(0).Names.at(0), "a");
    // What lies inside the copied tree turns to the copies: muzzle, partner and the partner's way
    // back.
    EXPECT_EQ(copy.Muzzle->Parent(), copy.Object());
    EXPECT_EQ(copy.Partner->Object(), copy.Muzzle.Get());
    EXPECT_EQ(copy.Partner->Partner, &copy);
    // An asset that the gun does not own stays the same one.
    EXPECT_EQ(copy.Shared, shared.get());
    ASSERT_NE(copy.Script, nullptr);
    EXPECT_NE(copy.Script, left->Script);
    // The member is declared as a Task, but the copy has to keep the real class Wait with its
    // fields.
    EXPECT_EQ(dynamic_cast<Wait&>(*copy.Script).Seconds, 3);
    EXPECT_EQ(copy.Script->AssetName, "Gun#script");
    EXPECT_EQ(copy.Script->Next, copy.Script.get());
    EXPECT_EQ(copy.InScript, copy.Script.get());
}

namespace {

struct Entry {
    virtual ~Entry() = default;
    std::optional<std::string> Title() const { return title_; }
    void SetTitle(const std::optional<std::string>& title) { title_ = title; }
    // A getter and a setter serve as one field, so writing goes through SetTitle and never touches
    // title_ directly.
    static void Fields(auto&& f) { f(Member<&Entry::Title>, &Entry::SetTitle); }

private:
    std::optional<std::string> title_ = "old";
};

struct TankEntry : Entry {
    std::vector<std::shared_ptr<Entry>> Skills() const { return {std::make_shared<TankEntry>()}; }
    static void Fields(auto&& f) {
        f(Extends<TankEntry, Entry>);
        f(Member<&TankEntry::Skills>);
    }
};
static_assert(Registered<TankEntry>);

}  // namespace

TEST_F(FieldTableTest, ReachesThePropertiesOfAViewModelByName) {
    TankEntry tank;
    // Entry is polymorphic, so typeid sees through the reference to TankEntry, whose table also
    // holds the inherited Title.
    const FieldTable& fields = Type::Find(typeid(static_cast<Entry&>(tank)))->Fields();

    const std::optional<std::string> title = "new";
    const Field& field = *fields.Find("Title");
    // In turns the address of the whole object into that of the part which declares the field.
    field.Accessor->Write(field.In(&tank), &title);
    EXPECT_EQ(tank.Title(), "new");

    // Skills returns a new list by value, so the value exists only during the callback and must
    // not be kept.
    fields.Find("Skills")->Read(&tank, [&](const void* value) {
        const auto& list = static_cast<const ListType&>(*fields.Find("Skills")->Value);
        const auto& pointer = static_cast<const PointerType&>(list.Element);
        ASSERT_EQ(list.Size(value), 1u);
        // The class comes from the object itself, not from the declared Entry.
        EXPECT_EQ(pointer.Get(list.At(value, 0)).ClassName, "TankEntry");
    });
    EXPECT_TRUE(fields.Find("Skills")->Accessor->IsReadOnly);
}

namespace {

struct Twice {
    int Armor = 0, Shield = 0;
    static void Fields(auto&& f) {
        f(Member<&Twice::Armor>);
        // Another name for the same member. The table compares the members too, so this throws
        // when the table is built.
        f("Shield", &Twice::Armor);
    }
};

struct Unregistered : Referable {};

}  // namespace

TEST(FieldTable, RefusesAMemberThatIsListedTwice) { EXPECT_THROW(FieldTable::Of<Twice>(), std::logic_error); }

TEST(FieldTable, SharesWhatAPointerHoldsWithoutKnowingItsClass) {
    auto held = std::make_shared<Unregistered>();
    const auto& shared = static_cast<const PointerType&>(ValueTypeOf<std::shared_ptr<Unregistered>>());
    EXPECT_EQ(shared.Get(&held).Record, held.get());
    // Joins the ownership from Share with the address from AsReferable. The temporary is gone
    // after this statement, which leaves two owners: held and read.
    const std::shared_ptr<Referable> read(std::const_pointer_cast<void>(shared.Share(&held)),
                                          shared.AsReferable(&held));
    EXPECT_EQ(held.use_count(), 2);

    Unregistered* plain = nullptr;
    // A plain pointer takes the object from a shared one once its class fits.
    EXPECT_TRUE(static_cast<const PointerType&>(ValueTypeOf<Unregistered*>()).Set(&plain, read));
    EXPECT_EQ(plain, held.get());
}

}  // namespace Engine
