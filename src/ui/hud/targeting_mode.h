#pragma once

#include "engine/core/enum.h"

namespace Vornholt::UI {

/// Among which units the player controller selects the next target.
ENUM(TargetingMode, int32_t, None, EnemyUnits, FriendlyUnits);

}  // namespace Vornholt::UI
