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

    static void Fields(auto&& f) { f(Member<&ModelLink::Id>); }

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
        f(Member<&UnitSkeletonSpecificationLink::Pivot>);
        f(Member<&UnitSkeletonSpecificationLink::TracksLeft>);
        f(Member<&UnitSkeletonSpecificationLink::TracksRight>);
        f(Member<&UnitSkeletonSpecificationLink::Turret>);
        f(Member<&UnitSkeletonSpecificationLink::ImpactPoint>);
        f(Member<&UnitSkeletonSpecificationLink::ExplosionPoint>);
        f(Member<&UnitSkeletonSpecificationLink::GunLeftSpawnPoint>);
        f(Member<&UnitSkeletonSpecificationLink::GunCenterSpawnPoint>);
        f(Member<&UnitSkeletonSpecificationLink::GunRightSpawnPoint>);
        f(Member<&UnitSkeletonSpecificationLink::EffectLeftSpawnPoint>);
        f(Member<&UnitSkeletonSpecificationLink::EffectTopSpawnPoint>);
        f(Member<&UnitSkeletonSpecificationLink::EffectCenterSpawnPoint>);
        f(Member<&UnitSkeletonSpecificationLink::EffectRightSpawnPoint>);
        f(Member<&UnitSkeletonSpecificationLink::EffectBackSpawnPoint>);
        f(Member<&UnitSkeletonSpecificationLink::CustomEffect1SpawnPoint>);
        f(Member<&UnitSkeletonSpecificationLink::CustomEffect2SpawnPoint>);
        f(Member<&UnitSkeletonSpecificationLink::CustomEffect3SpawnPoint>);
        f(Member<&UnitSkeletonSpecificationLink::CustomEffect4SpawnPoint>);
        f(Member<&UnitSkeletonSpecificationLink::CustomEffect5SpawnPoint>);
        f(Member<&UnitSkeletonSpecificationLink::CustomEffect6SpawnPoint>);
        f(Member<&UnitSkeletonSpecificationLink::CustomEffect7SpawnPoint>);
        f(Member<&UnitSkeletonSpecificationLink::CustomEffect8SpawnPoint>);
        f(Member<&UnitSkeletonSpecificationLink::CustomEffect9SpawnPoint>);
        f(Member<&UnitSkeletonSpecificationLink::CustomEffect10SpawnPoint>);
        f(Member<&UnitSkeletonSpecificationLink::DroneSpawnPoint>);
        f(Member<&UnitSkeletonSpecificationLink::TracksLeftBack>);
        f(Member<&UnitSkeletonSpecificationLink::TracksRightBack>);
        f(Member<&UnitSkeletonSpecificationLink::TracksLeftFront>);
        f(Member<&UnitSkeletonSpecificationLink::TracksRightFront>);
        f(Member<&UnitSkeletonSpecificationLink::TracksSecondLeftBack>);
        f(Member<&UnitSkeletonSpecificationLink::TracksSecondRightBack>);
        f(Member<&UnitSkeletonSpecificationLink::TracksSecondLeftFront>);
        f(Member<&UnitSkeletonSpecificationLink::TracksSecondRightFront>);
    }
};

ENUM(AnimatorType, int32_t, DefaultAnimator, SkeletonAnimator);

/// The animators that show what the unit does.
class AnimatorSpecificationLink final : public Component {
public:
    Ref<Engine::Animator> DefaultAnimator, SkeletonAnimator;

    static void Fields(auto&& f) {
        f(Member<&AnimatorSpecificationLink::DefaultAnimator>);
        f(Member<&AnimatorSpecificationLink::SkeletonAnimator>);
    }
};

/// What others must see of a unit to have spotted it.
class SpottingMarksSpecificationLink final : public Component {
public:
    std::vector<Ref<SceneObject>> SpottingMarks;

    static void Fields(auto&& f) { f(Member<&SpottingMarksSpecificationLink::SpottingMarks>); }
};

/// On a control point: where its sentries come out, with the lights and lids of these places.
class HatchManager final : public Component {
public:
    std::vector<Ref<SceneObject>> SpawnPoints;
    std::vector<Ref<Engine::Renderer>> HatchLights;
    std::vector<Ref<Engine::Animator>> Hatches;

    static void Fields(auto&& f) {
        f(Member<&HatchManager::SpawnPoints>);
        f(Member<&HatchManager::HatchLights>);
        f(Member<&HatchManager::Hatches>);
    }
};

/// On an effect between two objects: the ends, in the world.
class LinkedEffectBehaviour final : public Component {
public:
    Vector3 SourcePosition, TargetPosition;

    static void Fields(auto&& f) {
        f(Member<&LinkedEffectBehaviour::SourcePosition>);
        f(Member<&LinkedEffectBehaviour::TargetPosition>);
    }
};

}  // namespace Vornholt::Game::Core
