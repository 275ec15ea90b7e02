#pragma once

#include "engine/core/enum.h"

namespace Vornholt::Common {

FLAGS(DevelopmentRights, int32_t, None = 0, EnableDevelopmentTanks = 1, EnableSimulatedMatches = 2,
      EnableLobbyDevelopmentMenu = 4, EnableLog = 8, EnableMapDevelopmentMenu = 16, EnableDevelopmentItems = 32);

struct DevelopmentRightsExtension {
    /// Whether the two sets share a right; so the empty set contains nothing.
    static constexpr bool Contains(DevelopmentRights rights, DevelopmentRights wanted) {
        return (rights & wanted) != DevelopmentRights::None;
    }
};

}  // namespace Vornholt::Common
