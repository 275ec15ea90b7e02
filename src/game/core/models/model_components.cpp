#include "game/core/models/model_components.h"

#include "engine/animation/animator.h"
#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/render/renderer.h"
#include "game/core/loading/i_resource_loader.h"
#include "game/core/records/preload_pass.h"

namespace Vornholt::Game::Core {

namespace {
const Engine::Register<ModelLink> model;
const Engine::Register<UnitSkeletonSpecificationLink> skeleton;
const Engine::Register<AnimatorSpecificationLink> animators;
const Engine::Register<SpottingMarksSpecificationLink> spottingMarks;
const Engine::Register<HatchManager> hatches;
const Engine::Register<LinkedEffectBehaviour> linkedEffect;
}  // namespace

void ModelLink::InternPreload(PreloadPass& pass) const {
    pass.Loader.GetModel(Id);
    pass.PoolObject(Object());
}

std::vector<SkeletonPoint> UnitSkeletonSpecificationLink::Points() const {
    std::vector<SkeletonPoint> points;
    for (const Engine::Field& field : GetType().Fields()) {
        points.push_back({Engine::FromName<Common::SkeletonPointType>(field.Name).value(),
                          *static_cast<const Ref<SceneObject>*>(field.In(this))});
    }
    return points;
}

}  // namespace Vornholt::Game::Core
