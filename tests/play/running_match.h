#pragma once

#include "client/context/client_context.h"
#include "engine/core/require.h"
#include "game/client/client_map_main.h"
#include "game/client/client_map_service.h"
#include "game/client/objects/client_tank.h"
#include "protocol/match/client_to_server/match_service_messages.h"

// The match as the client has it, whichever process serves it.
namespace Vornholt::Game::Client {

inline ClientMapService& Match() { return Engine::Require(ClientMapMain::FindService()); }
inline ClientTank& Tank() { return Engine::Require(Match().PlayerTank()); }

/// Needs the right to use the development menu.
inline void WinNow() {
    const auto finish = std::make_shared<ToServer::InstantMatchFinishRequest>();
    finish->MatchEndReason = Common::MatchEndReason::EndMatch;
    finish->WinningTeam = ClientContext::Current().PlayerTeam;
    Match().Send(finish);
}

}  // namespace Vornholt::Game::Client
