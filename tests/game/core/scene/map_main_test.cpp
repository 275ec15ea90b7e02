/*
 * Loads the scene "Moor", which holds a MapMain, and checks which side scenes come in with it and
 * which records the map finds. The constructor points both sides at loaders of the fixture and
 * writes all files; Start loads the scene, lets the world step and reports the sides that are
 * loaded. Which sides those are depends on static settings in MatchSide and CommonContext, so a
 * test changes them before it calls Start, and the destructor sets the local run and the start
 * mode back.
 */
#include "game/core/scene/map_main.h"

#include <gmock/gmock.h>

#include "engine/core/scene_object.h"
#include "engine/physics/collider.h"
#include "game/core/files_world.h"
#include "game/core/loading/cached_resource_loader.h"
#include "game/core/loading/common_context.h"
#include "game/core/records/map_specification.h"
#include "game/core/records/objective_specifications.h"
#include "game/core/scene/match_side.h"
#include "game/core/scene/scene_map_object_spawner.h"

namespace Vornholt::Game::Core {

namespace {

using Engine::Scenes;

class MapMainTest : public FilesWorld {
protected:
    MapMainTest() {
        // Each side gets a loader of its own, so a test can tell by the address of a record which
        // side it came from.
        MatchSide::Server.ResourceManager = [this]() -> IResourceLoader& { return serverLoader_; };
        MatchSide::Client.ResourceManager = [this]() -> IResourceLoader& { return clientLoader_; };
        const std::string side = "<scene><object name='side'/></scene>";
        // "PointA" exists twice, as a file that says "Elsewhere" and inside the scene where it
        // says "Here"; the two names show which one a lookup has found.
        Write({{"Scenes/ServerMap.xml", side},
               {"Scenes/ClientMap.xml", side},
               {"GameData/Maps/Moor.xml", "<MapSpecification InitialCredits='400'/>"},
               {"GameData/MapObjects/Tower.xml", "<ControlTowerSpecification/>"},
               {"GameData/MapObjects/PointA.xml", "<ControlPointSpecification DisplayName='Elsewhere'/>"},
               {"Scenes/Moor.xml", R"(
                    <scene>
                      <object name="_Main"><MapMain MapSpecificationId="Moor"/></object>
                      <object name="Tower 1"><SceneMapObjectSpawner ObjectSpec="GameData/MapObjects/Tower"/></object>
                      <object name="Tower 2"><SceneMapObjectSpawner ObjectSpec="GameData/MapObjects/Tower"/></object>
                      <object name="Point" position="50 0 50">
                        <SceneMapObjectSpawner>
                          <ObjectSpec>
                            <ControlPointSpecification id="PointA" DisplayName="Here" SentryRangeCollider="#range"/>
                          </ObjectSpec>
                        </SceneMapObjectSpawner>
                        <object name="range"><SphereCollider Radius="45"/></object>
                      </object>
                    </scene>)"}});
    }
    ~MapMainTest() override {
        // These settings outlast the fixture, and the first Start of the next test expects neither
        // a local server nor the server mode.
        MatchSide::RunLocal = [] { return false; };
        CommonContext::RuntimeStartMode = EditorAppMode::Client;
    }

    /// The scenes that came with the map.
    std::string Start() {
        Scenes::Load("Moor");
        // The sides are looked up only after these steps, which give the map time to bring them
        // in.
        Step(3);
        std::string sides;
        // The order of this list fixes the order in the result, whichever scene was loaded first.
        for (const char* scene : {"ServerMap", "ClientMap"}) {
            if (Scenes::IsLoaded(scene)) sides += scene;
        }
        return sides;
    }

    CachedResourceLoader serverLoader_{nullptr, nullptr}, clientLoader_{nullptr, nullptr};
};

}  // namespace

TEST_F(MapMainTest, BringsInTheSidesThatTheProgramNeeds) {
    // Without a loaded map there is no current one, and asking for it throws.
    EXPECT_THROW(MapMain::Current(), std::exception);
    EXPECT_EQ(Start(), "ClientMap");

    bool prepared = false;
    MatchSide::RunLocal = [] { return true; };
    // The flag becomes true only if the server's scene is not yet loaded at the time of the call,
    // which proves that the preparation comes first.
    MatchSide::PrepareLocalServer = [&] { prepared = !Scenes::IsLoaded("ServerMap"); };
    EXPECT_EQ(Start(), "ServerMapClientMap");
    EXPECT_TRUE(prepared);
    // The callback refers to a local variable of this test, so it is replaced before that variable
    // goes.
    MatchSide::PrepareLocalServer = [] {};

    MatchSide::RunLocal = [] { return false; };
    CommonContext::RuntimeStartMode = EditorAppMode::Server;
    EXPECT_EQ(Start(), "ServerMap");
}

TEST_F(MapMainTest, KnowsTheRecordsThatStandInTheScene) {
    Start();
    MapMain& map = MapMain::Current();
    EXPECT_EQ(map.MapSpecification().InitialCredits, 400);
    const auto& point = dynamic_cast<const ControlPointSpecification&>(*map.GetMapObjectSpecification("PointA"));
    EXPECT_EQ(point.DisplayName, "Here");
    EXPECT_EQ(point.SentryRangeCollider->Radius(), 45);
    EXPECT_FALSE(point.SentryRangeCollider->IsActive()) << "it is a measure, no volume";
    // "Tower" stands in the scene only as a reference to a file, so the map hands out the very
    // record of the client's loader.
    EXPECT_EQ(map.GetMapObjectSpecification("Tower"), clientLoader_.GetMapObjectSpecification("Tower"));

    // The asynchronous lookup does not lead to the record in the scene, although the direct one
    // above does.
    const auto elsewhere = map.GetMapObjectSpecificationAsync("PointA");
    Step();
    EXPECT_NE(elsewhere.Resource(), &point);
    Start();
    // Only the address of the old map is used here, as its scene has been replaced.
    EXPECT_NE(&MapMain::Current(), &map) << "that of the new scene";
}

}  // namespace Vornholt::Game::Core
