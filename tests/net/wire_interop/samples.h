/*
 * Declares one function template that hands out a ready-made protocol message by type. The using
 * lines gather message types of the lobby, lobby core and match protocols in one namespace, so a
 * test can name them without their long qualifiers.
 */
#pragma once

#include "protocol/lobby/account_information.h"
#include "protocol/lobby/login.h"
#include "protocol/lobbycore/messages.h"
#include "protocol/match/client_to_server/instance_messages.h"
#include "protocol/match/client_to_server/match_service_messages.h"
#include "protocol/match/server_to_client/effects.h"
#include "protocol/match/server_to_client/motors.h"
#include "protocol/match/server_to_client/tank_setup.h"

// Messages with the content that they have in a match.
namespace Vornholt::Samples {

using namespace GameServerGameClientProtocol::GameClientToGameServer;
using GameServerGameClientProtocol::GameServerToGameClient::AddUnitEffect;
using GameServerGameClientProtocol::GameServerToGameClient::TankItems;
using GameServerGameClientProtocol::GameServerToGameClient::TankMovementMotorSynchronization;
using LobbyAgentGameClientProtocol::GameClientToLobbyAgent::RequestLogin;
using LobbyAgentGameClientProtocol::LobbyAgentToGameClient::AccountInformation;
using LobbyCoreGameServerProtocol::GameServerToLobbyCore::MatchResult;
using LobbyCoreGameServerProtocol::GameServerToLobbyCore::RegisterGameServer;
using LobbyCoreGameServerProtocol::LobbyCoreToGameServer::BeginMatch;

// T cannot be deduced from arguments, so the caller has to write it out. The template has no
// general body here, so a type without a specialization of its own fails at link time instead of
// yielding an empty message.
template <class T>
T Sample();

}  // namespace Vornholt::Samples
