#pragma once

#include <cmath>
#include <cstdint>
#include <memory>

#include "engine/core/event.h"
#include "game/core/objects/i_map_object.h"
#include "game/core/script/match_scripts.h"

namespace Vornholt::Game::Core {

class WorldObjectPoolManager;
struct IMap;

/// The clock of a match and its objects by id, on either side. A tick is one fixed step; the first is number 100.
struct IMapService {
    virtual ~IMapService() = default;

    /// The map service ends them first when the match ends.
    MatchScripts Scripts;

    virtual IMap& Map() const = 0;
    virtual Core::WorldObjectPoolManager& WorldObjectPoolManager() const = 0;
    virtual uint32_t CurrentTick() const = 0;
    virtual float SecondsPerTick() const = 0;
    virtual Engine::CallbackSet<>& OnSimulationTick() = 0;
    virtual std::shared_ptr<IGenericNetworkInstance> FindInstance(int32_t instanceId) const = 0;

    float TicksPerSec() const { return 1 / SecondsPerTick(); }
    float TicksPerMilliSec() const { return 1 / (SecondsPerTick() * 1000); }
    /// Truncated; a negative time and not-a-number give 0, too long a time the largest tick.
    uint32_t ConvertSecondsToTicksUnsigned(float seconds) const;
    int32_t ConvertSecondsToTicks(float seconds) const;
    /// The tick that is so many seconds away; the largest one when that is too far.
    uint32_t TickIn(float seconds) const;
    int64_t GetDeltaTicks(int64_t now, int64_t past) const { return now - past; }
    float ConvertDeltaTicksToSeconds(int64_t now, int64_t past) const {
        return static_cast<float>(now - past) * SecondsPerTick();
    }

    /// The instance seen as T; none when there is none of that id and kind.
    template <class T>
    std::shared_ptr<T> FindNetworkInstance(int32_t instanceId) const {
        return std::dynamic_pointer_cast<T>(FindInstance(instanceId));
    }
};

}  // namespace Vornholt::Game::Core
