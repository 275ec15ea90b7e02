/*
 * Preloads models and lists the skeleton points of a unit; the assertions stop the build when a
 * component here isn't registered.
 */
#include "game/core/models/model_components.h"

#include "engine/animation/animator.h"
#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/render/renderer.h"
#include "game/core/loading/i_resource_loader.h"
#include "game/core/records/preload_pass.h"

namespace Vornholt::Game::Core {

namespace {
static_assert(Engine::Registered<ModelLink>);
static_assert(Engine::Registered<UnitSkeletonSpecificationLink>);
static_assert(Engine::Registered<AnimatorSpecificationLink>);
static_assert(Engine::Registered<SpottingMarksSpecificationLink>);
static_assert(Engine::Registered<HatchManager>);
static_assert(Engine::Registered<LinkedEffectBehaviour>);
}  // namespace

void ModelLink::InternPreload(PreloadPass& pass) const {
    pass.Loader.GetModel(Id);
    pass.PoolObject(Object());
}

std::vector<SkeletonPoint> UnitSkeletonSpecificationLink::Points() const {
    std::vector<SkeletonPoint> points;
    // Goes through the field table, so a new point needs an entry in Fields() and a
    // SkeletonPointType of the same name. Each field must be a Ref<SceneObject>, as the cast
    // checks nothing. Unset points are listed too.
    for (const Engine::Field& field : GetType().Fields()) {
        points.push_back({Engine::FromName<Common::SkeletonPointType>(field.Name).value(),
                          *static_cast<const Ref<SceneObject>*>(field.In(this))});
    }
    return points;
}

}  // namespace Vornholt::Game::Core
