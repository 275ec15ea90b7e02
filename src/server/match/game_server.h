#pragma once

#include "engine/core/time.h"
#include "game/server/server_map_player.h"
#include "net/link/generic_server.h"
#include "protocol/match/client_to_server/base_message.h"
#include "protocol/match/server_to_client/base_message.h"

namespace Vornholt::Game::Server {

/// One connection of a game client, from its accept to its end.
struct ServerMapPlayerConnection {
    /// None until it has logged in.
    ServerMapClient* Client = nullptr;
    std::string Address;
    // By the match clock
    Engine::DateTime Opened;
    /// Each emote ping takes its time.
    Engine::DateTime EmotesUntil;

    /// None for a spectator.
    ServerMapPlayer* Player() const { return Client ? Client->AsPlayer() : nullptr; }
    bool IsPlayer() const { return Player() != nullptr; }
};

/// Where the clients of a match connect: over TCP, over datagrams, or from within the process.
using GameServer = Net::GenericServer<ServerMapPlayerConnection>;

/// No honest message of a client comes near the limit.
inline constexpr Net::LinkProtocol GameServerProtocol{FromClient::BaseMessage::Protocol,
                                                      ToClient::BaseMessage::Protocol, 64 * 1024};

}  // namespace Vornholt::Game::Server
