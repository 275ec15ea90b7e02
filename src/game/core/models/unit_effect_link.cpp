/*
 * Gives an effect a span of game time and tells listeners when that use is over. A use begins
 * once, through the pool or through OnStart, whichever comes first, and that fixes the end time.
 * Return to the pool and destruction both reset the state, so that the object can begin another
 * use.
 */
#include "game/core/models/unit_effect_link.h"

#include <cmath>

#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/physics/collider.h"
#include "engine/render/particle_system.h"
#include "game/core/common_statics.h"
#include "game/core/loading/i_resource_loader.h"
#include "game/core/records/preload_pass.h"

namespace Vornholt::Game::Core {

namespace {
static_assert(Engine::Registered<UnitEffectLink>);
}

/// From the pool, or from the first frame of an effect that no pool made.
void UnitEffectLink::PoolAwake() {
    if (std::exchange(poolAwakeTriggered_, true)) return;
    PoolableWorldObject::PoolAwake();
    LifeTimeEnd = LifeTimeSec + Engine::Time::GameTime();
}

void UnitEffectLink::OnStart() { PoolAwake(); }

void UnitEffectLink::OnFrame() {
    // Infinity plus the start time is still infinity, so an effect with the default life lasts
    // until something else ends it.
    if (std::isfinite(LifeTimeEnd) && Engine::Time::GameTime() >= LifeTimeEnd) InternDestroy(0);
}

void UnitEffectLink::End() {
    poolAwakeTriggered_ = false;
    OnEffectDestroyed.Raise(*this);
    OnEffectDestroyed.Clear();  // the next use has listeners of its own
}

void UnitEffectLink::OnPoolDestroy() {
    End();
    PoolableWorldObject::OnPoolDestroy();
}

void UnitEffectLink::OnDestroy() { End(); }

void UnitEffectLink::InternPreload(PreloadPass& pass) const {
    pass.Loader.GetUnitEffectLink(Id);
    if (pass.QualityLevel == CommonStatics::ClientFantastic || !DisableAtLowQualitySetting) pass.PoolObject(Object());
}

}  // namespace Vornholt::Game::Core
