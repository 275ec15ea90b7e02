/*
 * Looks up an object, a team's spawn point or a player's history and stores what it finds for
 * later steps of the skill. Each query does its reading and writing within a single Run or Test
 * call. They differ in how they take a missing object: the position and team queries write default
 * values, the ground test turns to a given position, and the historic query throws. Someone who
 * adds a query has to choose one of these ways, since later steps see only the variables.
 */
#include <algorithm>
#include <cmath>

#include "engine/core/scene_object.h"
#include "engine/math/scalar.h"
#include "engine/physics/physics.h"
#include "game/core/common_statics.h"
#include "game/server/objects/server_tank.h"
#include "game/server/server_context.h"
#include "game/server/skills/server_script.h"

// Tasks that write facts about objects and the map into variables.
namespace Vornholt::Game::Server {

namespace {

using Engine::Registered;

struct SkillGetMapObjectPositionRotationTaskSpecification final : InstantTaskSpecification {
    MapObjectVariable MapObject;
    Variable<Common::SkeletonPointType> TargetingSystem;  // counts for units that have this point
    Variable<Vector3> PositionOffset;                     // in world axes
    Variable<Quaternion> RotationOffset;                  // in the object's own
    Variable<Vector3> Position, Forward, Up, Right;
    Variable<Quaternion> Rotation;

    void Run(SkillTask& task) const override {
        Vector3 position;
        Quaternion rotation;
        // Without an object the block is skipped, offsets included. The default values are still
        // written below, so results of an earlier run do not linger.
        if (const MapObjectPtr object = ReadObject(task, MapObject)) {
            const auto* unit = object->As<ServerUnit>();
            const auto type = task.GetVariableValue(TargetingSystem, Common::SkeletonPointType::None);
            // Each step can come up empty: the object is no unit, the unit lacks the point, or the
            // point has no linked world object. In all these cases part stays null, and the
            // object's own position and rotation are used.
            const Core::SkeletonPoint* point = unit ? unit->FindSkeletonPoint(type) : nullptr;
            const SceneObject* part = point ? point->LinkedWorldObject.Get() : nullptr;
            // The offset is added without being turned: (0, 0, 2) moves the result by 2 along the
            // world's Z, whichever way the object faces.
            position = (part ? part->Position() : object->Position()) + task.GetVariableValue(PositionOffset, {});
            // The order of the factors matters: swapped, the offset would turn about the world's
            // axes.
            rotation = (part ? part->Rotation() : object->Rotation()) * task.GetVariableValue(RotationOffset, {});
        }
        task.SetVariableValue(Position, position);
        task.SetVariableValue(Rotation, rotation);
        // The three directions come from the final rotation, so RotationOffset turns them too.
        task.SetVariableValue(Forward, rotation * Vector3::Forward);
        task.SetVariableValue(Up, rotation * Vector3::Up);
        task.SetVariableValue(Right, rotation * Vector3::Right);
    }

    static void Fields(auto&& f) {
        using Self = SkillGetMapObjectPositionRotationTaskSpecification;
        f(Extends<Self, InstantTaskSpecification>);
        f(Member<&Self::MapObject>);
        f(Member<&Self::TargetingSystem>);
        f(Member<&Self::PositionOffset>);
        f(Member<&Self::RotationOffset>);
        f(Member<&Self::Position>);
        f(Member<&Self::Rotation>);
        f(Member<&Self::Forward>);
        f(Member<&Self::Up>);
        f(Member<&Self::Right>);
    }
};
static_assert(Registered<SkillGetMapObjectPositionRotationTaskSpecification>);

struct SkillGetMapObjectTeamTaskSpecification final : InstantTaskSpecification {
    MapObjectVariable MapObject;
    Variable<Common::Team> Team;

    void Run(SkillTask& task) const override {
        const MapObjectPtr object = ReadObject(task, MapObject);
        // Neutral also stands for a missing object, so the variable alone cannot tell the two
        // apart.
        task.SetVariableValue(Team, object ? object->Team() : Common::Team::TeamNeutral);
    }

    static void Fields(auto&& f) {
        using Self = SkillGetMapObjectTeamTaskSpecification;
        f(Extends<Self, InstantTaskSpecification>);
        f(Member<&Self::MapObject>);
        f(Member<&Self::Team>);
    }
};
static_assert(Registered<SkillGetMapObjectTeamTaskSpecification>);

/// Obsolete: fails for every unit, and writes nothing.
struct SkillGetMovementStateTaskSpecification final : UninterruptedTaskSpecification {
    MapObjectVariable MapObject;
    Variable<std::optional<Vector3>> TargetPosition, TargetDirection;

    // Passes without an error when the variable holds no unit.
    void Run(SkillTask& task) const override {
        if (ReadObject<ServerUnit>(task, MapObject))
            throw Core::NotSupportedError("get movement state task is obsolete");
    }

    static void Fields(auto&& f) {
        using Self = SkillGetMovementStateTaskSpecification;
        f(Extends<Self, UninterruptedTaskSpecification>);
        f(Member<&Self::MapObject>);
        f(Member<&Self::TargetPosition>);
        f(Member<&Self::TargetDirection>);
    }
};
static_assert(Registered<SkillGetMovementStateTaskSpecification>);

/// The team's next spawn point.
struct SkillGetSpawnLocationTaskSpecification final : UninterruptedTaskSpecification {
    Variable<Common::Team> team;
    Variable<Vector3> Position;
    Variable<Quaternion> Rotation;

    void Run(SkillTask& task) const override {
        const SceneObject* location =
            MatchOf(task).GetSpawnLocationForTeam(task.GetVariableValue(team, Common::Team::TeamInvalid));
        // Require has to come before the plain use of the pointer in the next line; in the other
        // order it would be dereferenced unchecked.
        task.SetVariableValue(Position, Engine::Require(location).Position());
        task.SetVariableValue(Rotation, location->Rotation());
    }

    static void Fields(auto&& f) {
        using Self = SkillGetSpawnLocationTaskSpecification;
        f(Extends<Self, UninterruptedTaskSpecification>);
        f(Member<&Self::team>);
        f(Member<&Self::Position>);
        f(Member<&Self::Rotation>);
    }
};
static_assert(Registered<SkillGetSpawnLocationTaskSpecification>);

/// A player's tank as it was some seconds ago, but not before its last death.
struct SkillReadHistoricStateTaskSpecification final : UninterruptedTaskSpecification {
    MapObjectVariable serverMapObject;
    Variable<float> time;
    Variable<float> hullPoints, energyPoints, tokens;
    Variable<Vector3> position;

    // The four values are taken from one sample, so they belong to the same moment.
    void Run(SkillTask& task) const override {
        // The history is kept with the player and not with the tank, so a tank without a driver
        // fails just like a missing one.
        const auto tank = ReadObject<ServerTank>(task, serverMapObject);
        const ServerMapPlayer* player = tank ? tank->Driver() : nullptr;
        if (!player) throw Engine::NullReferenceError("serverMapObject holds no player's tank");

        // The live values serve only while the history is empty. Once there are samples, even a
        // time of 0 gives the newest sample and not the live state.
        ServerMapPlayerHistoricData state{tank->HullPoints(), tank->EnergyPoints(), tank->Tokens(), tank->Position()};
        if (!player->History.empty()) {
            const float interval = ServerContext::Current().Tuning().HistoricDataSampleIntervalSec;
            // Rounds down to whole samples: with an interval of 0.5 s, a time of 1.3 s gives 2.6
            // and thus 2 samples back.
            const int64_t samplesBack = Engine::ToInt(std::floor(task.GetVariableValue(time, 0) / interval));
            // The newest sample is the last. With 10 samples and 2 back, index 9 - 2 = 7 is read.
            // With only 2 samples, 1 - 2 = -1 is raised to 0, so a time beyond the record gives
            // the oldest sample. The signed size keeps that difference from wrapping around.
            state = Engine::At(player->History, std::max<int64_t>(std::ssize(player->History) - 1 - samplesBack, 0));
        }
        task.SetVariableValue(hullPoints, state.hullPoints);
        task.SetVariableValue(energyPoints, state.energyPoints);
        task.SetVariableValue(tokens, state.tokens);
        task.SetVariableValue(position, state.position);
    }

    static void Fields(auto&& f) {
        using Self = SkillReadHistoricStateTaskSpecification;
        f(Extends<Self, UninterruptedTaskSpecification>);
        f(Member<&Self::serverMapObject>);
        f(Member<&Self::hullPoints>);
        f(Member<&Self::energyPoints>);
        f(Member<&Self::tokens>);
        f(Member<&Self::position>);
        f(Member<&Self::time>);
    }
};
static_assert(Registered<SkillReadHistoricStateTaskSpecification>);

/// Whether there is solid ground, at height 0 or above, at the object or, without one, at the position.
struct SkillIsOnTerrainMeshTaskSpecification final : ConditionalTaskSpecification {
    MapObjectVariable MapObject;
    Variable<Vector3> Position;
    Variable<bool> Result;

    bool Test(SkillTask& task) const override {
        constexpr float height = 100;
        const MapObjectPtr object = ReadObject(task, MapObject);
        const Vector3 place = object ? object->Position() : task.GetVariableValue(Position, {});
        // The ray starts at height 100 and is 100 long, so it ends at height 0. For a place of
        // (12, 40, 7) it runs from (12, 100, 7) to (12, 0, 7): the place's own height of 40 plays
        // no part, and ground at -1 is not reached. Whatever lies on the masked layers in between
        // counts as ground.
        const bool result = Engine::Physics::RayNearest({place.X, height, place.Z}, -Vector3::Up, height,
                                                        Core::CommonStatics::EnvironmentOpaqueLayerMask)
                                .has_value();
        task.SetVariableValue(Result, result);
        return result;
    }

    static void Fields(auto&& f) {
        using Self = SkillIsOnTerrainMeshTaskSpecification;
        f(Extends<Self, ConditionalTaskSpecification>);
        f(Member<&Self::MapObject>);
        f(Member<&Self::Position>);
        f(Member<&Self::Result>);
    }
};
static_assert(Registered<SkillIsOnTerrainMeshTaskSpecification>);

}  // namespace

}  // namespace Vornholt::Game::Server
