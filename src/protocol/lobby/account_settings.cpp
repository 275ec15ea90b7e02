/*
 * Assigns wire numbers to the messages about user name, country, forum access and restrictions,
 * one table per direction.
 */
#include "protocol/lobby/account_settings.h"

#include "net/wire/codec.h"
#include "protocol/lobby/rows.h"

namespace Vornholt::LobbyAgentGameClientProtocol {

using Net::Tag;

constinit const Net::MessageRows GameClientToLobbyAgent::accountSettingsRows = {
    Tag<ChangeUsername>(206),
    Tag<RequestForumToken>(263),
    Tag<ChangeCountryCode>(293),
    Tag<RequestServiceToResolveSuspension>(296),
};

// Messages 128 and 180 both carry one AccountRestriction as field 1, so only the number tells them
// apart.
constinit const Net::MessageRows LobbyAgentToGameClient::accountSettingsRows = {
    Tag<ChangeUsernameResponse>(107), Tag<UserRestrictionFailure>(128),     Tag<RequestForumTokenResponse>(173),
    Tag<NotifyRestriction>(180),      Tag<ServiceToResolveSuspension>(200),
};

}  // namespace Vornholt::LobbyAgentGameClientProtocol
