#pragma once

#include "protocol/lobbycore/messages.h"
#include "protocol/match/client_to_server/instance_messages.h"
#include "protocol/match/client_to_server/match_service_messages.h"

// Messages with the content that they have in a match.
namespace Vornholt::Samples {

using namespace GameServerGameClientProtocol::GameClientToGameServer;
using LobbyCoreGameServerProtocol::GameServerToLobbyCore::MatchResult;
using LobbyCoreGameServerProtocol::GameServerToLobbyCore::RegisterGameServer;
using LobbyCoreGameServerProtocol::LobbyCoreToGameServer::BeginMatch;

template <class T>
T Sample();

}  // namespace Vornholt::Samples
