#pragma once

#include "engine/core/enum.h"

namespace Vornholt::Common {

ENUM(UserOnlineStatus, int32_t, Offline, Online, Playing, Invited);

/// Which kind of invitation an accept or decline answers.
ENUM(InvitationType, int32_t, None, FriendList, Group);

}  // namespace Vornholt::Common
