#pragma once

#include <limits>
#include <string>

#include "engine/core/event.h"
#include "game/core/pool/poolable_world_object.h"
#include "game/core/records/catalogue_record.h"

namespace Vornholt::Game::Core {

/// On an effect that the catalogue knows as the file "GameData/MapObjectEffects/<Id>".
class UnitEffectLink : public PoolableWorldObject, public Preloadable {
public:
    std::string Id;
    float LifeTimeSec = std::numeric_limits<float>::infinity();  // unlimited
    // For a single show on an object, which only the players of some sides get; a lasting effect is attached to it.
    bool HideOnOwnTeam = false;
    bool HideOnEnemyTeam = false;
    bool LongRunning = false;
    bool DisableAtLowQualitySetting = false;

    /// Game time at which this use ends; not finite while it has no end.
    double LifeTimeEnd = std::numeric_limits<double>::infinity();
    /// The effect went back to the pool or was destroyed.
    Engine::Event<UnitEffectLink&> OnEffectDestroyed;

    /// For an effect that began some time ago.
    void FastForward(float seconds) { LifeTimeEnd -= seconds; }

    void PoolAwake() override;
    void OnPoolDestroy() override;
    void OnStart() override;
    void OnFrame() override;
    void OnDestroy() override;

    static void Fields(auto&& f) {
        f(Engine::Extends<UnitEffectLink, PoolableWorldObject>);
        f(Member<&UnitEffectLink::Id>);
        f(Member<&UnitEffectLink::LifeTimeSec>);
        f(Member<&UnitEffectLink::HideOnOwnTeam>);
        f(Member<&UnitEffectLink::HideOnEnemyTeam>);
        f(Member<&UnitEffectLink::LongRunning>);
        f(Member<&UnitEffectLink::DisableAtLowQualitySetting>);
    }

protected:
    void InternPreload(PreloadPass& pass) const override;

private:
    void End();

    bool poolAwakeTriggered_ = false;  // this use has begun
};

}  // namespace Vornholt::Game::Core
