/*
 * Checks Resources and Scenes against real files: finding assets, reading them again, loading over
 * frames, changing scenes and releasing what is unused. The fixture writes its files into a
 * temporary folder, points Resources at it and removes it at the end. Loads of scenes and
 * asynchronous loads only begin with the call; Step has to run a frame before their results can be
 * looked at.
 */
#include "engine/assets/resources.h"

#include <gtest/gtest.h>

#include <fstream>

#include "engine/assets/asset_error.h"
#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/test_world.h"

namespace Engine {

namespace {

struct Crate : Asset {
    int Weight = 0;
    static void Fields(auto&& f) { f(Member<&Crate::Weight>); }
};
static_assert(Registered<Crate>);

struct Carrier : Component {
    Ref<Crate> Load, Own;
    Ref<Carrier> Other;
    // Not among the Fields, so files cannot set it; it records the order of calls for LoadsScenes.
    std::vector<std::string> Calls;
    // Reads through Load, so references must be filled in before an object wakes. A Carrier
    // without Load would fail here.
    void OnWake() override { Calls.push_back("wake " + std::to_string(Load->Weight)); }
    void OnStart() override { Calls.push_back("start"); }
    static void Fields(auto&& f) {
        f(Member<&Carrier::Load>);
        f(Member<&Carrier::Own>);
        f(Member<&Carrier::Other>);
    }
};
static_assert(Registered<Carrier>);

class ResourcesTest : public TestWorld {
protected:
    ResourcesTest() {
        Write("Heavy.xml", "<Crate Weight='9'/>");
        Write("Texts/List.txt", "en,ru;\n");
        Write("Texts/VH.Strings.en.xlf.xml", "<xliff xmlns='urn'/>");
        // "#truck" is not in this file but in the part it includes, so the reference can only be
        // resolved after the include.
        Write("Scenes/Yard.xml", R"(
            <scene>
              <object name="ship"><Carrier Load="Heavy" Other="#truck"/></object>
              <include file="Scenes/YardCars"/>
            </scene>)");
        Write("Scenes/YardCars.xml", R"(
            <part>
              <object name="truck"><Carrier Load="Heavy"><Own><Crate Weight="3"/></Own></Carrier></object>
            </part>)");
        Write("Scenes/Broken.xml", "<scene><object name='ship'/><object name='x' layer='x'/></scene>");
        Resources::SetFolder(folder_);
    }
    ~ResourcesTest() override { std::filesystem::remove_all(folder_); }

    void Write(const std::string& path, std::string_view text) {
        // The stream creates no folders itself. It does replace an existing file, which
        // ReadsAgainWhatItsAuthorHasChanged relies on.
        std::filesystem::create_directories((folder_ / path).parent_path());
        std::ofstream(folder_ / path) << text;
    }

    const std::filesystem::path folder_ = testing::TempDir() + "resources_test";
};

}  // namespace

TEST_F(ResourcesTest, FindsAssetsByPathAndClass) {
    const Crate* heavy = Resources::Load<Crate>("Heavy");
    ASSERT_NE(heavy, nullptr);
    EXPECT_EQ(Resources::Load<Asset>("Heavy"), heavy);
    // A wrong class gives null, just as a path with ".." does, and no exception.
    EXPECT_EQ(Resources::Load<Carrier>("Heavy"), nullptr);
    EXPECT_EQ(Resources::Load<Crate>("Texts/../Heavy"), nullptr);
    EXPECT_EQ(Resources::Load<TextAsset>("Texts/List")->Text, "en,ru;\n");
    // Only the last ending, .xml, is dropped from the name, and the content arrives as plain text
    // although it is XML.
    EXPECT_EQ(Resources::Load<TextAsset>("Texts/VH.Strings.en.xlf")->Text, "<xliff xmlns='urn'/>");
    EXPECT_EQ(Resources::Store().Ids("Texts/").size(), 2u);
    EXPECT_EQ(Resources::Store().Check().size(), 1u) << "that of the broken scene";
}

TEST_F(ResourcesTest, ReadsAFileAgainThatCouldNotBeOpened) {
    std::filesystem::rename(folder_ / "Heavy.xml", folder_ / "Away");
    // The store already knows the file, so its absence is an error and not null. The failure is
    // not remembered: the next load succeeds once the file is back.
    EXPECT_THROW(Resources::Load<Crate>("Heavy"), std::runtime_error);
    std::filesystem::rename(folder_ / "Away", folder_ / "Heavy.xml");
    EXPECT_EQ(Resources::Load<Crate>("Heavy")->Weight, 9);
}

TEST_F(ResourcesTest, ReadsAgainWhatItsAuthorHasChanged) {
    const Crate* heavy = Resources::Load<Crate>("Heavy");
    Write("Heavy.xml", "<Crate Wait='12'/>");
    // The beginning of a name is enough to choose what is read again: "Hea" covers "Heavy".
    Resources::Store().Reread("Hea");
    EXPECT_THROW(Resources::Load<Crate>("Heavy"), AssetError);
    Write("Heavy.xml", "<Crate Weight='12'/>");
    Resources::Store().Reread("Hea");
    EXPECT_EQ(Resources::Load<Crate>("Heavy")->Weight, 12);
    EXPECT_EQ(heavy->Weight, 9) << "who has it keeps it";
}

TEST_F(ResourcesTest, CompletesLoadsInALaterFrame) {
    const auto heavy = Resources::LoadAsync<Crate>("Heavy"), nothing = Resources::LoadAsync<Crate>("Nothing");
    int completed = 0;
    const Subscription subscription = heavy->Completed.Subscribe([&] { ++completed; });
    EXPECT_FALSE(heavy->Done);
    Step();
    EXPECT_EQ(completed, 1);
    EXPECT_EQ(heavy->Get<Crate>(), Resources::Load<Crate>("Heavy"));
    Step();  // on a busy machine a frame has time for one load only
    EXPECT_TRUE(nothing->Done);
    EXPECT_EQ(nothing->Get<Crate>(), nullptr);
}

TEST_F(ResourcesTest, LoadsScenes) {
    const auto yard = Scenes::Load("Yard");
    Step();
    ASSERT_TRUE(yard->Done);
    const Carrier* ship = SceneObject::Find("ship")->GetComponent<Carrier>();
    EXPECT_EQ(ship->Calls, (std::vector<std::string>{"wake 9", "start"}));
    // Held as a Ref, because the object is used again after two more scenes have been loaded.
    const Ref<Carrier> truck = ship->Other;
    EXPECT_EQ(truck->Object()->Name(), "truck");
    EXPECT_EQ(truck->Own->Weight, 3);

    Scenes::KeepAlive(truck->Object());
    for (int i = 0; i < 2; ++i) {
        // Each load replaces the scene before it, except for the truck, and makes a new ship,
        // which is why ship is looked up again below.
        Scenes::Load("Yard");
        Step();
    }
    ASSERT_TRUE(truck);
    EXPECT_TRUE(truck->Own) << "what outlives its scene keeps its records";
    ship = SceneObject::Find("ship")->GetComponent<Carrier>();

    const auto broken = Scenes::Load("Broken");
    Step();
    EXPECT_TRUE(broken->Failure);
    // Broken has a "ship" of its own, so comparing the objects shows that the one from Yard is
    // still there.
    EXPECT_EQ(SceneObject::Find("ship"), ship->Object()) << "a scene that cannot be had costs nothing";
}

TEST_F(ResourcesTest, ReleasesTextsThatNobodyHolds) {
    Ref<TextAsset> held = Resources::Load<TextAsset>("Texts/List");
    TextAsset* loose = Resources::Load<TextAsset>("Texts/VH.Strings.en.xlf");
    // Marks the loaded text: finding the file's own words again later proves that it was released
    // and read anew. A plain pointer does not hold an asset, a Ref does.
    loose->Text = "changed";
    Scenes::ReleaseUnusedAssets();
    Step();
    EXPECT_EQ(held->Text, "en,ru;\n");
    EXPECT_EQ(Resources::Load<TextAsset>("Texts/VH.Strings.en.xlf")->Text, "<xliff xmlns='urn'/>");
}

TEST_F(ResourcesTest, ReferencesOutliveTheirStoreAsNone) {
    const Ref<Crate> heavy = Resources::Load<Crate>("Heavy");
    // Even the same folder gets a new store, so the old reference turns to none while a new load
    // finds the file.
    Resources::SetFolder(folder_);
    EXPECT_EQ(heavy, nullptr);
    EXPECT_NE(Resources::Load<Crate>("Heavy"), nullptr);
}

}  // namespace Engine
