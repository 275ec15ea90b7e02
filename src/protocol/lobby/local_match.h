#pragma once

#include "protocol/lobby/base_message.h"

// A local match runs inside of the client's own process, which has no connection to the lobby core. So the agent hands
// over the lobby core's messages, and takes back the result.
namespace Vornholt::LobbyCoreGameServerProtocol {

namespace LobbyCoreToGameServer {
struct BeginMatch;
}
namespace GameServerToLobbyCore {
struct MatchResult;
}

}  // namespace Vornholt::LobbyCoreGameServerProtocol

namespace Vornholt::LobbyAgentGameClientProtocol {

namespace GameClientToLobbyAgent {

struct LocalMatchResult : BaseMessage {
    std::shared_ptr<const LobbyCoreGameServerProtocol::GameServerToLobbyCore::MatchResult> MatchResult;

    LocalMatchResult() = default;
    /// The result is encoded on another thread, after the match and its scene are gone: it must be finished.
    explicit LocalMatchResult(
        std::shared_ptr<const LobbyCoreGameServerProtocol::GameServerToLobbyCore::MatchResult> matchResult)
        : MatchResult(std::move(matchResult)) {}

    static void Fields(auto&& f) { f(1, Member<&LocalMatchResult::MatchResult>); }
};

}  // namespace GameClientToLobbyAgent

namespace LobbyAgentToGameClient {

struct LocalBeginMatch : BaseMessage {
    std::shared_ptr<LobbyCoreGameServerProtocol::LobbyCoreToGameServer::BeginMatch> BeginMatch;

    static void Fields(auto&& f) { f(1, Member<&LocalBeginMatch::BeginMatch>); }
};

struct LocalMatchAcknowledge : EmptyMessage {};

}  // namespace LobbyAgentToGameClient

}  // namespace Vornholt::LobbyAgentGameClientProtocol
