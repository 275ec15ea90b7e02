#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"
#include "engine/core/enum.h"
#include "engine/core/fields.h"
#include "engine/math/vector.h"
#include "game/core/engine_names.h"
#include "game/core/records/catalogue_record.h"
#include "net/common/skeleton_point_type.h"

namespace Engine {
class Animator;
class Renderer;
}  // namespace Engine

// What the game has to know of a model, written on the model itself.
namespace Vornholt::Game::Core {

/// Makes a model known to the catalogue, as the file "GameData/Models/<Id>".
class ModelLink final : public Component, public Preloadable {
public:
    std::string Id;

    static void Fields(auto&& f) { f("Id", &ModelLink::Id); }

protected:
    void InternPreload(PreloadPass& pass) const override;
};

struct SkeletonPoint {
    Common::SkeletonPointType Type = Common::SkeletonPointType::None;
    Ref<SceneObject> LinkedWorldObject;  // none where the model has no such point
};

/// Where effects, projectiles and forces hold on to a unit.
class UnitSkeletonSpecificationLink final : public Component {
public:
    Ref<SceneObject> Pivot, TracksLeft, TracksRight, Turret, ImpactPoint, ExplosionPoint;
    Ref<SceneObject> GunLeftSpawnPoint, GunCenterSpawnPoint, GunRightSpawnPoint;
    Ref<SceneObject> EffectLeftSpawnPoint, EffectTopSpawnPoint, EffectCenterSpawnPoint, EffectRightSpawnPoint,
        EffectBackSpawnPoint;
    Ref<SceneObject> CustomEffect1SpawnPoint, CustomEffect2SpawnPoint, CustomEffect3SpawnPoint, CustomEffect4SpawnPoint,
        CustomEffect5SpawnPoint, CustomEffect6SpawnPoint, CustomEffect7SpawnPoint, CustomEffect8SpawnPoint,
        CustomEffect9SpawnPoint, CustomEffect10SpawnPoint;
    Ref<SceneObject> DroneSpawnPoint;
    Ref<SceneObject> TracksLeftBack, TracksRightBack, TracksLeftFront, TracksRightFront, TracksSecondLeftBack,
        TracksSecondRightBack, TracksSecondLeftFront, TracksSecondRightFront;

    /// All of them, each with the type that has its name.
    std::vector<SkeletonPoint> Points() const;

    static void Fields(auto&& f) {
        f("Pivot", &UnitSkeletonSpecificationLink::Pivot);
        f("TracksLeft", &UnitSkeletonSpecificationLink::TracksLeft);
        f("TracksRight", &UnitSkeletonSpecificationLink::TracksRight);
        f("Turret", &UnitSkeletonSpecificationLink::Turret);
        f("ImpactPoint", &UnitSkeletonSpecificationLink::ImpactPoint);
        f("ExplosionPoint", &UnitSkeletonSpecificationLink::ExplosionPoint);
        f("GunLeftSpawnPoint", &UnitSkeletonSpecificationLink::GunLeftSpawnPoint);
        f("GunCenterSpawnPoint", &UnitSkeletonSpecificationLink::GunCenterSpawnPoint);
        f("GunRightSpawnPoint", &UnitSkeletonSpecificationLink::GunRightSpawnPoint);
        f("EffectLeftSpawnPoint", &UnitSkeletonSpecificationLink::EffectLeftSpawnPoint);
        f("EffectTopSpawnPoint", &UnitSkeletonSpecificationLink::EffectTopSpawnPoint);
        f("EffectCenterSpawnPoint", &UnitSkeletonSpecificationLink::EffectCenterSpawnPoint);
        f("EffectRightSpawnPoint", &UnitSkeletonSpecificationLink::EffectRightSpawnPoint);
        f("EffectBackSpawnPoint", &UnitSkeletonSpecificationLink::EffectBackSpawnPoint);
        f("CustomEffect1SpawnPoint", &UnitSkeletonSpecificationLink::CustomEffect1SpawnPoint);
        f("CustomEffect2SpawnPoint", &UnitSkeletonSpecificationLink::CustomEffect2SpawnPoint);
        f("CustomEffect3SpawnPoint", &UnitSkeletonSpecificationLink::CustomEffect3SpawnPoint);
        f("CustomEffect4SpawnPoint", &UnitSkeletonSpecificationLink::CustomEffect4SpawnPoint);
        f("CustomEffect5SpawnPoint", &UnitSkeletonSpecificationLink::CustomEffect5SpawnPoint);
        f("CustomEffect6SpawnPoint", &UnitSkeletonSpecificationLink::CustomEffect6SpawnPoint);
        f("CustomEffect7SpawnPoint", &UnitSkeletonSpecificationLink::CustomEffect7SpawnPoint);
        f("CustomEffect8SpawnPoint", &UnitSkeletonSpecificationLink::CustomEffect8SpawnPoint);
        f("CustomEffect9SpawnPoint", &UnitSkeletonSpecificationLink::CustomEffect9SpawnPoint);
        f("CustomEffect10SpawnPoint", &UnitSkeletonSpecificationLink::CustomEffect10SpawnPoint);
        f("DroneSpawnPoint", &UnitSkeletonSpecificationLink::DroneSpawnPoint);
        f("TracksLeftBack", &UnitSkeletonSpecificationLink::TracksLeftBack);
        f("TracksRightBack", &UnitSkeletonSpecificationLink::TracksRightBack);
        f("TracksLeftFront", &UnitSkeletonSpecificationLink::TracksLeftFront);
        f("TracksRightFront", &UnitSkeletonSpecificationLink::TracksRightFront);
        f("TracksSecondLeftBack", &UnitSkeletonSpecificationLink::TracksSecondLeftBack);
        f("TracksSecondRightBack", &UnitSkeletonSpecificationLink::TracksSecondRightBack);
        f("TracksSecondLeftFront", &UnitSkeletonSpecificationLink::TracksSecondLeftFront);
        f("TracksSecondRightFront", &UnitSkeletonSpecificationLink::TracksSecondRightFront);
    }
};

ENUM(AnimatorType, int32_t, DefaultAnimator, SkeletonAnimator);

/// The animators that show what the unit does.
class AnimatorSpecificationLink final : public Component {
public:
    Ref<Engine::Animator> DefaultAnimator, SkeletonAnimator;

    static void Fields(auto&& f) {
        f("DefaultAnimator", &AnimatorSpecificationLink::DefaultAnimator);
        f("SkeletonAnimator", &AnimatorSpecificationLink::SkeletonAnimator);
    }
};

/// What others must see of a unit to have spotted it.
class SpottingMarksSpecificationLink final : public Component {
public:
    std::vector<Ref<SceneObject>> SpottingMarks;

    static void Fields(auto&& f) { f("SpottingMarks", &SpottingMarksSpecificationLink::SpottingMarks); }
};

/// On a control point: where its sentries come out, with the lights and lids of these places.
class HatchManager final : public Component {
public:
    std::vector<Ref<SceneObject>> SpawnPoints;
    std::vector<Ref<Engine::Renderer>> HatchLights;
    std::vector<Ref<Engine::Animator>> Hatches;

    static void Fields(auto&& f) {
        f("SpawnPoints", &HatchManager::SpawnPoints);
        f("HatchLights", &HatchManager::HatchLights);
        f("Hatches", &HatchManager::Hatches);
    }
};

/// On an effect between two objects: the ends, in the world.
class LinkedEffectBehaviour final : public Component {
public:
    Vector3 SourcePosition, TargetPosition;

    static void Fields(auto&& f) {
        f("SourcePosition", &LinkedEffectBehaviour::SourcePosition);
        f("TargetPosition", &LinkedEffectBehaviour::TargetPosition);
    }
};

}  // namespace Vornholt::Game::Core
