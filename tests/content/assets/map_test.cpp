/*
 * Loads a match map as a local server without players and checks that its objects, ground and
 * records are fit for a match. The fixture prepares the server context, loads the scene and
 * collects logged failures anew for each test. The tests then read the spawners and spawn
 * locations from the scene, ask navigation for paths between them, and take tanks, skills and
 * other records from the loader.
 */
#include <gmock/gmock.h>

#include "engine/assets/resources.h"
#include "engine/core/engine_log.h"
#include "engine/core/scene_object.h"
#include "engine/navigation/navigation.h"
#include "engine/navigation/navigation_obstacle.h"
#include "engine/physics/collider.h"
#include "engine/test_world.h"
#include "game/core/items/item_configuration_specification.h"
#include "game/core/loading/cached_resource_loader.h"
#include "game/core/loading/common_context.h"
#include "game/core/loading/shared_resources.h"
#include "game/core/pool/world_object_pool_manager.h"
#include "game/core/records/map_specification.h"
#include "game/core/records/npc_specifications.h"
#include "game/core/records/objective_specifications.h"
#include "game/core/records/preload_pass.h"
#include "game/core/records/tank_specification.h"
#include "game/core/scene/map_main.h"
#include "game/core/scene/scene_map_object_spawner.h"
#include "game/core/skill/skill_specification.h"
#include "game/server/server_context.h"
#include "net/common/tank_meta_data.h"
#include "protocol/lobbycore/messages.h"

namespace Vornholt::Game::Core {

using Engine::EngineLog;
using Engine::EngineLogType;

// Members are initialised before the constructor's body, so the log is already listened to when
// the scene loads. The vector has to stay declared before the subscription whose callback writes
// to it.
class MapTest : public Engine::TestWorld {
protected:
    // The start mode and the match message are set before the scene is loaded, so that code
    // running during the load finds them.
    MapTest() {
        CommonContext::RuntimeStartMode = EditorAppMode::Server;
        Server::ServerContext& context = Server::ServerContext::Current();
        context.LocalServer = true;
        const auto withoutPlayers = std::make_shared<Server::FromLobbyCore::BeginMatch>();
        withoutPlayers->GameMode = Common::GameMode::NormalPvp;
        context.BeginMatch = withoutPlayers;
        Engine::Scenes::Load("SkirmishMap4vs4");
        Step(2);
    }
    // The start mode is static and outlives the fixture, so it goes back to Client for the tests
    // that follow.
    ~MapTest() override { CommonContext::RuntimeStartMode = EditorAppMode::Client; }

    std::vector<std::string> failures_;
    const std::shared_ptr<void> log_ =
        EngineLog::Subscribe([this](const std::string& text, const std::string&, EngineLogType type) {
            // Warnings and plain messages pass; every other type counts as a failure.
            if (type != EngineLogType::Warning && type != EngineLogType::Log) failures_.push_back(text);
        });

    CachedResourceLoader loader_{Engine::Resources::Load<SharedResources>("SharedResources"), nullptr};
};

// Preloads the map, its spawners, the tanks and the default items, once as server and once as
// client. Preload returns nothing that is looked at here: trouble shows in what was logged.
TEST_F(MapTest, StartsAndKnowsAllThatTheMatchWillNeed) {
    EXPECT_TRUE(Engine::Scenes::IsLoaded("ServerMap"));
    for (const bool server : {true, false}) {
        // Each side gets a new pool, so that the second pass cannot lean on what the first one put
        // there.
        WorldObjectPoolManager pool(SceneObject::Create("Pool"));
        PreloadPass pass{MapMain::Current(), pool, server, CommonStatics::ClientFantastic};
        MapMain::Current().MapSpecification().Preload(pass);
        for (const auto* spawner : SceneObject::FindComponents<SceneMapObjectSpawner>()) {
            spawner->ObjectSpec->Preload(pass);
        }
        for (const TankSpecification* tank : loader_.Tanks()) tank->Preload(pass);
        for (const auto* item : loader_.DefaultItemConfigurations()) item->Preload(pass);
    }
    // Covers the messages since the fixture was set up, those of the scene's loading included.
    EXPECT_THAT(failures_, testing::IsEmpty());
}

// Gathers bases and base targets by team from the spawners, then asks for a way from each spawn
// location to the target of the enemy.
TEST_F(MapTest, HasAHomeForEachTeamAndAWayBetweenThem) {
    const MapMain& map = MapMain::Current();
    EXPECT_EQ(map.MapSpecification().Id, "SkirmishMap4vs4");

    std::map<Common::Team, Vector3> targets;
    std::map<Common::Team, int> bases;
    for (const auto* spawner : SceneObject::FindComponents<SceneMapObjectSpawner>()) {
        // Stops the test here because the lines below dereference the record.
        ASSERT_TRUE(spawner->ObjectSpec) << spawner->Object()->Name();
        EXPECT_TRUE(spawner->ObjectSpec->Model) << spawner->ObjectSpec->Id;
        if (dynamic_cast<const BaseTargetSpecification*>(spawner->ObjectSpec.Get())) {
            targets[spawner->Team] = spawner->Object()->Position();
        }
        if (const auto* base = dynamic_cast<const BaseSpecification*>(spawner->ObjectSpec.Get())) {
            ++bases[spawner->Team];
            // The record carries the preparation area with a position of its own, which has to
            // agree with where the map places the base.
            EXPECT_LT(Distance(base->preparationPhaseArea->Object()->Position(), spawner->Object()->Position()), 1);
        }
    }
    // The size counts teams, not bases: two bases of one team would make a single entry.
    EXPECT_THAT(bases, testing::SizeIs(2));
    // Must hold before going on, since the lookup by enemy team below would quietly insert a
    // default position for a missing one.
    ASSERT_THAT(targets, testing::SizeIs(2));

    std::map<Common::Team, int> spawnLocations;
    for (const SceneObject* object : SceneObject::FindWithTag("SpawnLocation")) {
        const Common::Team team = object->GetComponent<SpawnLocation>()->team;
        ++spawnLocations[team];
        const Vector3 target = targets[Common::TeamExtensions::GetEnemyTeam(team)];
        std::vector<Vector3> way;
        EXPECT_TRUE(Engine::Navigation::Path(object->Position(), target, -1, way));
        // A path alone is not enough, as its end may lie short of the target; up to 8 units are
        // allowed.
        EXPECT_LT(Distance(way.back(), target), 8);
    }
    EXPECT_THAT(spawnLocations,
                testing::ElementsAre(testing::Pair(Common::Team::Team01, 4), testing::Pair(Common::Team::Team02, 4)));
}

// Tries all goals from the first spawn location, so ground that cannot be reached from there shows
// up as a separate piece.
TEST_F(MapTest, AllDrivableGroundIsOnePiece) {
    const Vector3 start = SceneObject::FindWithTag("SpawnLocation").front()->Position();
    const auto isReached = [&](const Vector3& goal, float within) {
        std::vector<Vector3> way;
        // The last point is read only after a path was found, when there is one to read.
        return Engine::Navigation::Path(start, goal, -1, way) && Distance(way.back(), goal) < within;
    };
    for (const auto* spawner : SceneObject::FindComponents<SceneMapObjectSpawner>()) {
        EXPECT_TRUE(isReached(spawner->Object()->Position(), 8)) << spawner->Object()->Name();
    }
    // Steps of 12 from 0 to 492 make 42 values on each axis, or 1764 places. A separate patch that
    // lies between the grid points is not noticed.
    for (float x = 0; x < 500; x += 12) {
        for (float z = 0; z < 500; z += 12) {
            const Vector3 place{x, 0.05f, z};
            // Places where Sample finds no ground pass. Where it finds some, a path has to end
            // within 2 units of the place.
            EXPECT_TRUE(!Engine::Navigation::Sample(place, 1, -1) || isReached(place, 2)) << x << " " << z;
        }
    }
}

// Looks for an obstacle component in the model of each unmoveable destructible object; no path is
// computed here.
TEST_F(MapTest, PathsGoRoundEverySolidObjective) {
    int solid = 0;
    for (const auto* spawner : SceneObject::FindComponents<SceneMapObjectSpawner>()) {
        const auto* record = dynamic_cast<const DestructibleObjectSpecification*>(spawner->ObjectSpec.Get());
        if (!record || !record->Unmoveable) continue;
        ++solid;
        // Inactive children count too, so an obstacle that is switched off in the authored model
        // is still found.
        EXPECT_TRUE(record->Model->GetComponentInChildren<Engine::NavigationObstacle>(Engine::Include::Inactive))
            << record->Id;
    }
    // Keeps the test from passing on a map where the loop found few or no solid objects.
    EXPECT_GT(solid, 8);
}

// Compares each tank record with the metadata entry of the same id, then checks the values that a
// fight depends on.
TEST_F(MapTest, EveryTankCanFight) {
    for (const TankSpecification* tank : loader_.Tanks()) {
        ASSERT_TRUE(tank);
        const auto tanks = Common::TankMetaData::AllTanks();
        const auto data = std::ranges::find(tanks, tank->Id, &Common::TankMetaData::TankId);
        // Has to stop the test, because the iterator is dereferenced right after.
        ASSERT_NE(data, tanks.end()) << tank->Id;
        EXPECT_EQ(tank->Name.ResourceString, data->TankName);
        EXPECT_EQ(Engine::NameOf(tank->UnitRole), data->TankRole) << tank->Id;
        EXPECT_EQ(tank->DeveloperTank, data->IsDeveloperTank) << tank->Id;
        EXPECT_EQ(tank->BotTank, data->BotTank) << tank->Id;
        EXPECT_TRUE(tank->Model) << tank->Id;
        EXPECT_EQ(tank->HullPoints, tank->MaxHullPoints) << tank->Id;
        // One product covers four values: a single zero among speed, range, damage and attack
        // speed makes it zero.
        EXPECT_GT(tank->DriveSpeed * tank->AttackRange * tank->Damage * tank->AttackSpeed, 0) << tank->Id;
        for (const SkillSpecification* skill : loader_.GetSkillSpecifications(tank->SkillIds)) {
            EXPECT_FALSE(skill->GetDescription(0).ResourceString.empty()) << skill->Id;
        }
    }
    // With no tanks the loop above would pass without checking a thing.
    EXPECT_FALSE(loader_.Tanks().empty());
}

// The ids are compared as sequences, so a record that is missing, added or out of order fails.
// Modifiers and drones only have to load without an exception.
TEST_F(MapTest, ListedRecordsAreFoundByTheirIds) {
    const auto idsOf = [](const auto& records) {
        std::vector<std::string> ids;
        for (const auto* record : records) ids.push_back(record->Id);
        return ids;
    };
    const SharedResources& lists = loader_.SharedResources();
    EXPECT_EQ(idsOf(loader_.MapObjects()), lists.MapObjectIds);
    EXPECT_EQ(idsOf(loader_.Skills()), lists.SkillIds);
    EXPECT_EQ(idsOf(loader_.Supplies()), lists.SupplyIds);
    EXPECT_FALSE(lists.SkillIds.empty());
    EXPECT_NO_THROW(loader_.Modifiers());
    EXPECT_NO_THROW(loader_.TankDrones());
}

}  // namespace Vornholt::Game::Core
