#pragma once

#include "engine/core/enum.h"

namespace Vornholt::LobbyAgentGameClientProtocol::LobbyAgentToGameClient {

/// Outcome of a change that costs battle points. The client asks for it twice: without confirmation, which brings the
/// price, and confirmed.
ENUM(PaidChangeResult, int32_t, Success, ConfirmationRequired, InsufficientBattlePoints, ServiceNotAvailable,
     InternalError);

}  // namespace Vornholt::LobbyAgentGameClientProtocol::LobbyAgentToGameClient
