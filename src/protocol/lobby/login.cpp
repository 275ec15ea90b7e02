/*
 * Ties the login messages of both directions to their numeric tags, one table for each sender, and
 * gives the older login its readable text.
 */
#include "protocol/lobby/login.h"

#include "engine/core/text.h"
#include "net/wire/codec.h"
#include "protocol/lobby/rows.h"

namespace Vornholt::LobbyAgentGameClientProtocol {

using Net::Tag;

// Login stands here for its whole family: the provider classes have no row of their own and are
// told apart by the subtype numbers in Login::Fields.
constinit const Net::MessageRows GameClientToLobbyAgent::loginRows = {
    Tag<Login>(100),          Tag<Logout>(101),         Tag<CreateAccount>(203),
    Tag<UpgradeAccount>(204), Tag<PreLoginChecks>(292), Tag<RequestLogin>(294),
};

constinit const Net::MessageRows LobbyAgentToGameClient::loginRows = {
    Tag<LoginResponse>(104),          Tag<AccountCreationResponse>(105), Tag<UpgradeAccountResponse>(106),
    Tag<PreLoginChecksResponse>(194), Tag<RequestLoginResponse>(198),
};

// Provider() is virtual, so each subclass is named correctly without its own ToString.
std::string GameClientToLobbyAgent::Login::ToString() const { return Engine::Format("Login via {0}", Provider()); }

}  // namespace Vornholt::LobbyAgentGameClientProtocol
