/*
 * Supplies compile-time constants and one check on map objects. The layer numbers are aliases of
 * those in `Engine::Layers`, and the masks are built from them through `Mask`, so a change in the
 * engine's table reaches both. `using enum` lets other code write `CommonStatics::None` for a
 * quality level.
 */
#pragma once

#include "engine/core/enum.h"
#include "engine/core/layers.h"
#include "game/core/objects/i_map_object.h"

namespace Vornholt::Game::Core {

/// Numbers and names that client and server code share.
struct CommonStatics {
    /// Levels of `Engine::Quality` that mean something to the game.
    CLASS_ENUM(QualitySettingsLevel, int32_t, None = -1, Server = 6, ClientFastest = 7, ClientFantastic = 8);
    using enum QualitySettingsLevel;

    // Such arrays take indices 0 to 3, so a `Team` value must lie in that range before it is used
    // as one.
    static constexpr int MaxNumTeams = 4;  // arrays are indexed by `Team`
    // Not zero, so testing an id for truth would take this one for valid; compare with the
    // constant.
    static constexpr int32_t InvalidInstanceId = -1;

    // These are layer numbers, not masks; where bits are wanted a number has to go through `Mask`,
    // as below.
    static constexpr int UnitLayer = Engine::Layers::Unit;
    static constexpr int GhostUnitLayer = Engine::Layers::GhostUnit;
    static constexpr int UnitHitLayer = Engine::Layers::UnitHit;
    static constexpr int ClientUnitLayer = Engine::Layers::ClientUnit;
    static constexpr int ClientGhostUnitLayer = Engine::Layers::ClientGhostUnit;
    static constexpr int ClientUnitHitLayer = Engine::Layers::ClientUnitHit;
    static constexpr int SkillTrigger = Engine::Layers::SkillTrigger;
    static constexpr int InteractiveLayer = Engine::Layers::Interactive;

    static constexpr uint32_t EnvironmentOpaqueLayerMask = Engine::Layers::Mask(Engine::Layers::EnvironmentOpaque);
    static constexpr uint32_t EnvironmentTransparentLayerMask =
        Engine::Layers::Mask(Engine::Layers::EnvironmentTransparent);
    // Matches a layer of either kind; a further kind of environment would have to be added here
    // too.
    static constexpr uint32_t EnvironmentLayerMask = EnvironmentOpaqueLayerMask | EnvironmentTransparentLayerMask;
    static constexpr uint32_t PreparationPhaseAreaLayerMask =
        Engine::Layers::Mask(Engine::Layers::PreparationPhaseArea);
    static constexpr uint32_t CaptureAreaLayerMask = Engine::Layers::Mask(Engine::Layers::CaptureArea);
    static constexpr uint32_t HideoutLayerMask = Engine::Layers::Mask(Engine::Layers::Hideout);
    // Holds `UnitLayer` alone; the ghost layers are in none of the masks here.
    static constexpr uint32_t UnitMovementLayerMask = Engine::Layers::Mask(UnitLayer);
    static constexpr uint32_t UnitHitLayerMask = Engine::Layers::Mask(UnitHitLayer);
    static constexpr uint32_t ClientUnitLayerMask = Engine::Layers::Mask(ClientUnitLayer);
    static constexpr uint32_t ClientUnitHitLayerMask = Engine::Layers::Mask(ClientUnitHitLayer);

    // The tags are plain character pointers: `==` between two of them compares addresses, so
    // compare them as strings.
    static constexpr const char* TeamColorTag = "TeamColor";
    static constexpr const char* SpawnLocationTag = "SpawnLocation";
    static constexpr const char* SpawnLocationCreepTag = "SpawnLocationCreep";
    static constexpr const char* PreparationPhaseOnlyTag = "PreparationPhaseOnly";

    static constexpr float MoveInRangeOvershoot = 3;            // metres
    static constexpr float TravelOnlyForwardPathDistance = 50;  // metres
    // A bound on the speed itself; against a squared length it would have to be 0.01.
    static constexpr float IsMovingVelocityMagnitudeMeterPerSec = 0.1f;
    static constexpr float DefaultEqualPositionThresholdMeter = 1;
    static constexpr float DefaultEqualWayPointThresholdMeter = 1;
    // Functions that take radians need it converted: 20 degrees are about 0.349.
    static constexpr float ContinueFollowUpTargetPositionThresholdArc = 20;  // degrees

    /// Whether the object exists, and its scene object too.
    static bool IsValidMapObject(const IMapObject* mapObject) { return mapObject && mapObject->UnitObject(); }
};

}  // namespace Vornholt::Game::Core
