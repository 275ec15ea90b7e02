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
        f("DisplayName", &CaptureableObjectSpecification::DisplayName);
        f("CapturePointsPerSecondPerTankLevels", &CaptureableObjectSpecification::CapturePointsPerSecondPerTankLevels);
        f("Type", &CaptureableObjectSpecification::Type);
        f("IconTexture", &CaptureableObjectSpecification::IconTexture);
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
            f("GameMode", &GameModeSpecification::GameMode);
            f("CapturePointsPerSec", &GameModeSpecification::CapturePointsPerSec);
            f("DominationLossPerSec", &GameModeSpecification::DominationLossPerSec);
            f("DominationPoolPerTeam", &GameModeSpecification::DominationPoolPerTeam);
            f("SentryBuildDurationSec", &GameModeSpecification::SentryBuildDurationSec);
            f("BotsOnlyDominationLossPerSec", &GameModeSpecification::BotsOnlyDominationLossPerSec);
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
        f("DominationLossPerControlPointPerSec", &ControlPointSpecification::DominationLossPerControlPointPerSec);
        f("DominationPoolPerTeam", &ControlPointSpecification::DominationPoolPerTeam);
        f("SentryBuildDurationSec", &ControlPointSpecification::SentryBuildDurationSec);
        f("SentryRangeCollider", &ControlPointSpecification::SentryRangeCollider);
        f("SentryActivationCollider", &ControlPointSpecification::SentryActivationCollider);
        f("LogicalName", &ControlPointSpecification::LogicalName);
        f("GameModeSpecifications", &ControlPointSpecification::GameModeSpecifications);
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
        f("Triggers", &ObserverSpotSpecification::Triggers);
        f("ObserverAreas", &ObserverSpotSpecification::ObserverAreas);
        f("TriggerModifier", &ObserverSpotSpecification::TriggerModifier);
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
        f("ResearchPointsPerS", &ResearchStationSpecification::ResearchPointsPerS);
        f("ResearchPointsIntervalS", &ResearchStationSpecification::ResearchPointsIntervalS);
    }
};

/// Where the owners of an objective do research.
struct ResearchSpotSpecification final : MapObjectSpecification {
    MapObjectSpecificationLink CapturableObject;
    std::vector<ResearchSkillSpecificationLink> Research;

    static void Fields(auto&& f) {
        f(Extends<ResearchSpotSpecification, MapObjectSpecification>);
        f("CapturableObject", &ResearchSpotSpecification::CapturableObject);
        f("Research", &ResearchSpotSpecification::Research);
    }
};

/// One thing that may lie there. It is a record of its own, so that a pass of preloading meets it once.
struct PowerUpSpecification : Asset, Preloadable {
    std::string DisplayName;
    Ref<SceneObject> Model;
    ModifierSpecificationLink Modifier;
    float Propability = 0;  // in relation to the others of the spot

    static void Fields(auto&& f) {
        f("DisplayName", &PowerUpSpecification::DisplayName);
        f("Model", &PowerUpSpecification::Model);
        f("Modifier", &PowerUpSpecification::Modifier);
        f("Propability", &PowerUpSpecification::Propability);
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
        f("PowerUps", &PowerUpSpotSpecification::PowerUps);
        f("PowerUpInitialSpawnS", &PowerUpSpotSpecification::PowerUpInitialSpawnS);
        f("PowerUpRespawnS", &PowerUpSpotSpecification::PowerUpRespawnS);
        f("PowerUpPickupThreshold", &PowerUpSpotSpecification::PowerUpPickupThreshold);
        f("RespawnMode", &PowerUpSpotSpecification::RespawnMode);
        f("respawnPlaceholderModel", &PowerUpSpotSpecification::respawnPlaceholderModel);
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
        f("IconTexture", &HideoutSpecification::IconTexture);
        f("HideOutModifier", &HideoutSpecification::HideOutModifier);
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
        f("preparationPhaseArea", &BaseSpecification::preparationPhaseArea);
        f("enableMarchingCreeps", &BaseSpecification::enableMarchingCreeps);
        f("spawnMarchingCreepsIntervalSec", &BaseSpecification::spawnMarchingCreepsIntervalSec);
        f("spawnMarchingCreepsInitialDelay", &BaseSpecification::spawnMarchingCreepsInitialDelay);
        f("spawnMarchingCreepsWaveIntervalSec", &BaseSpecification::spawnMarchingCreepsWaveIntervalSec);
        f("CreepWaveSize", &BaseSpecification::CreepWaveSize);
        f("marchingCreepSpecificationLink", &BaseSpecification::marchingCreepSpecificationLink);
        f("spawnEffectSpecificationLink", &BaseSpecification::spawnEffectSpecificationLink);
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
        f("spawnedHideout", &DestructibleBuildingSpecification::spawnedHideout);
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
        f("RespawnTimeSec", &CreepCampSpecification::RespawnTimeSec);
        f("CreepRangeCollider", &CreepCampSpecification::CreepRangeCollider);
        f("SpawnPoints", &CreepCampSpecification::SpawnPoints);
        f("Creeps", &CreepCampSpecification::Creeps);
    }
};

}  // namespace Vornholt::Game::Core
