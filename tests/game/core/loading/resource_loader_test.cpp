/*
 * Checks how the loader turns ids into records: directly, by requests that complete in a later
 * frame, and from a bundle. The fixture writes a few records and a list of tank ids before it
 * makes the loader. Both ways of asking must lead to the same record, and much here is about what
 * happens to it when they mix or when the cache is cleared.
 */
#include <gmock/gmock.h>

#include "game/core/files_world.h"
#include "game/core/items/item_configuration_specification.h"
#include "game/core/items/permanent_modifier_specification.h"
#include "game/core/loading/cached_resource_loader.h"
#include "game/core/loading/shared_resources.h"
#include "game/core/records/tank_specification.h"
#include "game/core/skill/skill_specification.h"

namespace Vornholt::Game::Core {

namespace {

using testing::ElementsAre;

class ResourceLoaderTest : public FilesWorld {
protected:
    ResourceLoaderTest() {
        // Wall is listed as a tank but is a building, and Bad has an attribute that tanks don't
        // know. Both are there to go wrong.
        Write({{"SharedResources.xml", "<SharedResources TankIds='Mole Wall'/>"},
               {"GameData/MapObjects/Mole.xml", "<TankSpecification HullPoints='1200'/>"},
               {"GameData/MapObjects/Wall.xml", "<DestructibleBuildingSpecification/>"},
               {"GameData/MapObjects/Bad.xml", "<TankSpecification Hull='1200'/>"},
               {"GameData/Components/Spring.xml", "<ComponentSpecification/>"},
               {"GameData/Supplies/Oil.xml", "<SupplySpecification/>"}});
        loader_ = std::make_unique<CachedResourceLoader>(Engine::Resources::Load<SharedResources>("SharedResources"),
                                                         nullptr);
    }

    std::unique_ptr<CachedResourceLoader> loader_;
};

}  // namespace

TEST_F(ResourceLoaderTest, FindsRecordsByKindAndId) {
    const auto* mole = loader_->GetMapObjectSpecification("Mole");
    ASSERT_TRUE(mole);
    EXPECT_EQ(mole->Id, "Mole");
    EXPECT_EQ(loader_->GetMapObjectSpecification("Mole"), mole);
    // An empty id means no record and gives null, while an unknown one throws.
    EXPECT_EQ(loader_->GetMapObjectSpecification(""), nullptr);
    // Wall is no tank and leaves a null in its place, so positions still match the list of ids.
    EXPECT_THAT(loader_->Tanks(), ElementsAre(mole, nullptr));

    // Components are modifiers too, and supplies are skills; whichever way one is asked for, it is
    // the same object.
    EXPECT_EQ(loader_->GetModifierSpecification("Spring"), loader_->GetComponentSpecification("Spring"));
    EXPECT_EQ(loader_->GetSkillSpecification("Oil"), loader_->GetSupplySpecification("Oil"));
    EXPECT_THAT(loader_->GetSkillSpecifications({"Oil", ""}),
                ElementsAre(loader_->GetSkillSpecification("Oil"), nullptr));
}

TEST_F(ResourceLoaderTest, SaysWhatIsMissing) {
    // Worm has no file and Bad can't be read. The other two would reach Mole's file if the id were
    // simply put into a path, and must fail as well.
    for (const char* id : {"Worm", "Bad", "../MapObjects/Mole", "Mole.xml"}) {
        // Asked twice, so that a failure is not kept in the cache and then returned as a null.
        for (int i = 0; i < 2; ++i) {
            try {
                loader_->GetMapObjectSpecification(id);
                ADD_FAILURE() << id;
            } catch (const std::exception& error) {
                EXPECT_EQ(error.what(), "couldn't load MapObjectSpecification " + std::string(id));
                // This throws only if the error carries another one inside, so the cause has to be
                // kept along with the message.
                EXPECT_THROW(std::rethrow_if_nested(error), std::exception);
            }
        }
    }
}

TEST_F(ResourceLoaderTest, LoadsMapObjectsInALaterFrame) {
    std::vector<std::string> calls;
    const auto first = loader_->GetMapObjectSpecificationAsync("Mole");
    const auto second = loader_->GetMapObjectSpecificationAsync("Mole");
    const auto missing = loader_->GetMapObjectSpecificationAsync("Worm");
    EXPECT_EQ(first, second);
    first.ContinueWith([&] { calls.push_back("first"); });
    second.ContinueWith([&] { calls.push_back("second"); });
    EXPECT_FALSE(first.Loaded());
    // Clearing all but the tanks must leave a tank's pending request alone, so the next call still
    // gets the same one.
    loader_->ClearCache(CachedResourceLoader::ClearFlags::DontClearTanks);
    EXPECT_EQ(loader_->GetMapObjectSpecificationAsync("Mole"), first);

    Step();
    EXPECT_THAT(calls, ElementsAre("first", "second"));
    EXPECT_EQ(first.Resource(), loader_->GetMapObjectSpecification("Mole"));
    EXPECT_TRUE(missing.Loaded());
    // A request for a missing record completes with null, whereas the direct call throws.
    EXPECT_EQ(missing.Resource(), nullptr);

    // Skills are there at once, without a frame between, and an empty id gives an empty request.
    EXPECT_TRUE(loader_->GetSkillSpecificationAsync("Oil").Loaded());
    EXPECT_FALSE(loader_->GetSkillSpecificationAsync(""));
}

TEST_F(ResourceLoaderTest, WhoNeedsItNowCompletesWhatIsOnItsWay) {
    const auto request = loader_->GetMapObjectSpecificationAsync("Mole");
    int completed = 0;
    // The callback clears the cache, yet the request must keep its record. The two frames
    // afterwards show that it is not completed a second time.
    request.ContinueWith([&] { ++completed, loader_->ClearCache(); });
    const auto* mole = loader_->GetMapObjectSpecification("Mole");
    EXPECT_EQ(request.Resource(), mole);
    Step(2);
    EXPECT_EQ(completed, 1);
    EXPECT_EQ(request.Resource(), mole);
}

TEST_F(ResourceLoaderTest, TakesRecordsFromABundleAlone) {
    const std::string data = "bundle/Assets/Common/Resources/GameData/";
    Write({{data + "MapObjects/Mole.asset", "<TankSpecification HullPoints='7'/>"},
           {data + "Components/Cog.asset", "<ComponentSpecification Id='Cog'/>"}});
    Engine::Bundle* bundle = MakeBundle("common");
    CachedResourceLoader loader(nullptr, bundle);
    // The fixture's folder still has a Mole with 1200 hull points, so 7 proves that the bundle was
    // read.
    EXPECT_EQ(dynamic_cast<const TankSpecification&>(*loader.GetMapObjectSpecification("Mole")).HullPoints, 7);
    EXPECT_EQ(loader.GetModifierSpecification("Cog")->Id, "Cog");
    // Wall exists in the folder, but an open bundle is the only source. Once it is unloaded, the
    // same loader finds Wall in the folder.
    EXPECT_THROW(loader.GetMapObjectSpecification("Wall"), std::exception);
    bundle->Unload(false);
    EXPECT_TRUE(loader.GetMapObjectSpecification("Wall")) << "an unloaded bundle counts as none";
}

}  // namespace Vornholt::Game::Core
