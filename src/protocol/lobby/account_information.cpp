/*
 * Assigns wire numbers to the account messages, one table per direction, and decides whether
 * premium time is running.
 */
#include "protocol/lobby/account_information.h"

#include "engine/core/time.h"
#include "net/wire/codec.h"
#include "protocol/lobby/acquisitions.h"
#include "protocol/lobby/chat.h"
#include "protocol/lobby/garage.h"
#include "protocol/lobby/match_making.h"
#include "protocol/lobby/match_result.h"
#include "protocol/lobby/profile.h"
#include "protocol/lobby/rewards.h"
#include "protocol/lobby/rows.h"
#include "protocol/lobby/shop.h"
#include "protocol/lobby/tanks.h"

namespace Vornholt::LobbyAgentGameClientProtocol {

using Net::Tag;

// Names in the initialiser are looked up in the namespace of the table, here
// GameClientToLobbyAgent, so the tags need no prefix.
constinit const Net::MessageRows GameClientToLobbyAgent::accountInformationRows = {
    Tag<SaveSettings>(223),
    Tag<ResetConfig>(236),
    Tag<RequestAccountInformation>(295),
    Tag<RequestGlobalServerData>(297),
    Tag<AccountInformationAcknowledged>(300),
};

constinit const Net::MessageRows LobbyAgentToGameClient::accountInformationRows = {
    Tag<UserConfigs>(115),
    Tag<ResetConfigResponse>(166),
    Tag<AccountInformation>(199),
    Tag<GlobalServerData>(202),
};

// The end itself no longer counts: premium until 12:00:00 is running at 11:59:59 and over at
// 12:00:00. The default date stands for no premium.
bool AccountInformationExtensions::HasPremium(const LobbyAgentToGameClient::AccountInformation& self) {
    // A new account has no date at all, and a clock may be set to any.
    return self.PremiumExpirationDate != Net::DateTimeOffset() &&
           Engine::Clock::UtcNow() < self.PremiumExpirationDate.Utc;
}

}  // namespace Vornholt::LobbyAgentGameClientProtocol
