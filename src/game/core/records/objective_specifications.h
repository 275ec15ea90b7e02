#pragma once

#include <string>
#include <vector>

#include "engine/core/enum.h"
#include "game/core/records/unit_specification.h"
#include "net/common/combat.h"
#include "net/common/match.h"

namespace Engine {
class BoxCollider;
class SphereCollider;
class Sprite;
}  // namespace Engine

namespace Vornholt::Game::Core {

// The fixed parts of a map. Records that name places in the scene stand in the scene's file, beside those places.

class CollisionCallbackHandler;
class SceneMapObjectSpawner;

/// Belongs to the team whose tanks stood there long enough.
struct CaptureableObjectSpecification : MapObjectSpecification, IIconSpecification {
    std::string DisplayName;
    std::vector<float> CapturePointsPerSecondPerTankLevels;
    Common::CapturableObjectType Type = Common::CapturableObjectType::ControlPoint;
    Ref<Engine::Sprite> IconTexture;

    /// By the side's level of this kind of object, which the match knows; levels beyond the list use its last entry.
    float CapturePointsPerSecondPerTank(int level) const;

    Engine::Sprite* Icon() const override { return IconTexture.Get(); }

    static void Fields(auto&& f) {
        f(Extends<CaptureableObjectSpecification, MapObjectSpecification>);
        f(Member<&CaptureableObjectSpecification::DisplayName>);
        f(Member<&CaptureableObjectSpecification::CapturePointsPerSecondPerTankLevels>);
        f(Member<&CaptureableObjectSpecification::Type>);
        f(Member<&CaptureableObjectSpecification::IconTexture>);
    }
};

ENUM(ControlPointLogicalName, int32_t, ControlPointA, ControlPointB, ControlPointC);

/// Drains the other team's domination points.
struct ControlPointSpecification final : CaptureableObjectSpecification {
    /// A value that is set replaces the control point's own.
    struct GameModeSpecification {
        Common::GameMode GameMode = Common::GameMode::Tutorial1;
        float CapturePointsPerSec = Unset;
        float DominationLossPerSec = Unset;
        float DominationPoolPerTeam = Unset;
        float SentryBuildDurationSec = Unset;
        float BotsOnlyDominationLossPerSec = Unset;

        static void Fields(auto&& f) {
            f(Member<&GameModeSpecification::GameMode>);
            f(Member<&GameModeSpecification::CapturePointsPerSec>);
            f(Member<&GameModeSpecification::DominationLossPerSec>);
            f(Member<&GameModeSpecification::DominationPoolPerTeam>);
            f(Member<&GameModeSpecification::SentryBuildDurationSec>);
            f(Member<&GameModeSpecification::BotsOnlyDominationLossPerSec>);
        }
    };

    float DominationLossPerControlPointPerSec = 0.25f;
    float DominationPoolPerTeam = 100;
    float SentryBuildDurationSec = 30;
    // Their radii: how far its sentries see, and when they wake.
    Ref<Engine::SphereCollider> SentryRangeCollider, SentryActivationCollider;
    ControlPointLogicalName LogicalName = ControlPointLogicalName::ControlPointA;
    std::vector<GameModeSpecification> GameModeSpecifications;

    /// None when the mode changes nothing.
    const GameModeSpecification* GetGameModeSpecification(Common::GameMode mode) const;

    static void Fields(auto&& f) {
        f(Extends<ControlPointSpecification, CaptureableObjectSpecification>);
        f(Member<&ControlPointSpecification::DominationLossPerControlPointPerSec>);
        f(Member<&ControlPointSpecification::DominationPoolPerTeam>);
        f(Member<&ControlPointSpecification::SentryBuildDurationSec>);
        f(Member<&ControlPointSpecification::SentryRangeCollider>);
        f(Member<&ControlPointSpecification::SentryActivationCollider>);
        f(Member<&ControlPointSpecification::LogicalName>);
        f(Member<&ControlPointSpecification::GameModeSpecifications>);
    }
};

/// Shows its owners the areas around.
struct ObserverSpotSpecification final : CaptureableObjectSpecification {
    std::vector<Ref<CollisionCallbackHandler>> Triggers;  // where it is entered
    std::vector<Ref<Engine::BoxCollider>> ObserverAreas;
    // For a unit of another team that enters a trigger.
    ModifierSpecificationLink TriggerModifier;

    static void Fields(auto&& f) {
        f(Extends<ObserverSpotSpecification, CaptureableObjectSpecification>);
        f(Member<&ObserverSpotSpecification::Triggers>);
        f(Member<&ObserverSpotSpecification::ObserverAreas>);
        f(Member<&ObserverSpotSpecification::TriggerModifier>);
    }

protected:
    void InternPreload(PreloadPass& pass) const override;
};

/// Earns research points for its owners.
struct ResearchStationSpecification final : CaptureableObjectSpecification {
    float ResearchPointsPerS = 0;
    float ResearchPointsIntervalS = 1;

    static void Fields(auto&& f) {
        f(Extends<ResearchStationSpecification, CaptureableObjectSpecification>);
        f(Member<&ResearchStationSpecification::ResearchPointsPerS>);
        f(Member<&ResearchStationSpecification::ResearchPointsIntervalS>);
    }
};

/// Where the owners of an objective do research.
struct ResearchSpotSpecification final : MapObjectSpecification {
    MapObjectSpecificationLink CapturableObject;
    std::vector<ResearchSkillSpecificationLink> Research;

    static void Fields(auto&& f) {
        f(Extends<ResearchSpotSpecification, MapObjectSpecification>);
        f(Member<&ResearchSpotSpecification::CapturableObject>);
        f(Member<&ResearchSpotSpecification::Research>);
    }
};

/// One thing that may lie there. It is a record of its own, so that a pass of preloading meets it once.
struct PowerUpSpecification : Asset, Preloadable {
    std::string DisplayName;
    Ref<SceneObject> Model;
    ModifierSpecificationLink Modifier;
    float Propability = 0;  // in relation to the others of the spot

    static void Fields(auto&& f) {
        f(Member<&PowerUpSpecification::DisplayName>);
        f(Member<&PowerUpSpecification::Model>);
        f(Member<&PowerUpSpecification::Modifier>);
        f(Member<&PowerUpSpecification::Propability>);
    }

protected:
    void InternPreload(PreloadPass& pass) const override;
};

/// Never again, at fixed times, or some time after a pick-up.
ENUM(PowerUpRespawnMode, int32_t, None, EveryRespawnS, EveryRespawnSAfterPickUp);

/// Offers one power-up after the other.
struct PowerUpSpotSpecification final : MapObjectSpecification {
    std::vector<Ref<const PowerUpSpecification>> PowerUps;
    float PowerUpInitialSpawnS = 10;
    float PowerUpRespawnS = 10;
    // Picked up only by a tank whose hull or energy is below this share of its maximum.
    float PowerUpPickupThreshold = 0.95f;
    // What a match starts with; it may end the offers of its own spot.
    PowerUpRespawnMode RespawnMode = PowerUpRespawnMode::None;
    Ref<SceneObject> respawnPlaceholderModel;

    static void Fields(auto&& f) {
        f(Extends<PowerUpSpotSpecification, MapObjectSpecification>);
        f(Member<&PowerUpSpotSpecification::PowerUps>);
        f(Member<&PowerUpSpotSpecification::PowerUpInitialSpawnS>);
        f(Member<&PowerUpSpotSpecification::PowerUpRespawnS>);
        f(Member<&PowerUpSpotSpecification::PowerUpPickupThreshold>);
        f(Member<&PowerUpSpotSpecification::RespawnMode>);
        f(Member<&PowerUpSpotSpecification::respawnPlaceholderModel>);
    }

protected:
    void InternPreload(PreloadPass& pass) const override;
};

/// Hides the units inside.
struct HideoutSpecification final : MapObjectSpecification {
    Ref<Engine::Sprite> IconTexture;
    ModifierSpecificationLink HideOutModifier;

    static void Fields(auto&& f) {
        f(Extends<HideoutSpecification, MapObjectSpecification>);
        f(Member<&HideoutSpecification::IconTexture>);
        f(Member<&HideoutSpecification::HideOutModifier>);
    }
};

/// A team's home.
struct BaseSpecification final : MapObjectSpecification {
    // Which the team may not leave before the match begins.
    Ref<Engine::SphereCollider> preparationPhaseArea;
    bool enableMarchingCreeps = false;
    float spawnMarchingCreepsIntervalSec = 1;  // between two creeps of a wave
    float spawnMarchingCreepsInitialDelay = 15;
    float spawnMarchingCreepsWaveIntervalSec = 10;
    int32_t CreepWaveSize = 4;
    MarchingCreepSpecificationLink marchingCreepSpecificationLink;
    MapEffectSpecificationLink spawnEffectSpecificationLink;

    static void Fields(auto&& f) {
        f(Extends<BaseSpecification, MapObjectSpecification>);
        f(Member<&BaseSpecification::preparationPhaseArea>);
        f(Member<&BaseSpecification::enableMarchingCreeps>);
        f(Member<&BaseSpecification::spawnMarchingCreepsIntervalSec>);
        f(Member<&BaseSpecification::spawnMarchingCreepsInitialDelay>);
        f(Member<&BaseSpecification::spawnMarchingCreepsWaveIntervalSec>);
        f(Member<&BaseSpecification::CreepWaveSize>);
        f(Member<&BaseSpecification::marchingCreepSpecificationLink>);
        f(Member<&BaseSpecification::spawnEffectSpecificationLink>);
    }
};

/// Keeps the other team out.
struct BaseBarrierSpecification final : MapObjectSpecification {
    static void Fields(auto&& f) { f(Extends<BaseBarrierSpecification, MapObjectSpecification>); }
};

struct DestructibleBuildingSpecification final : DestructibleObjectSpecification {
    // An inactive one in the scene: what it holds appears in the ruins.
    Ref<SceneMapObjectSpawner> spawnedHideout;

    static void Fields(auto&& f) {
        f(Extends<DestructibleBuildingSpecification, DestructibleObjectSpecification>);
        f(Member<&DestructibleBuildingSpecification::spawnedHideout>);
    }
};

/// A place where neutral creeps live.
struct CreepCampSpecification final : MapObjectSpecification {
    float RespawnTimeSec = 0;
    Ref<Engine::SphereCollider> CreepRangeCollider;
    std::vector<Ref<SceneObject>> SpawnPoints;
    std::vector<CreepSpecificationLink> Creeps;

    static void Fields(auto&& f) {
        f(Extends<CreepCampSpecification, MapObjectSpecification>);
        f(Member<&CreepCampSpecification::RespawnTimeSec>);
        f(Member<&CreepCampSpecification::CreepRangeCollider>);
        f(Member<&CreepCampSpecification::SpawnPoints>);
        f(Member<&CreepCampSpecification::Creeps>);
    }
};

}  // namespace Vornholt::Game::Core
