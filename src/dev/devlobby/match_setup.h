#pragma once

#include <span>

#include "dev/devlobby/protocols.h"

namespace Vornholt::Dev {

class AccountStore;
struct Catalogue;
struct DevLobbySettings;
struct Ticket;

constexpr bool IsPvp(Common::GameMode mode) {
    return mode == Common::GameMode::NormalPvp || mode == Common::GameMode::RankedPvp;
}

/// Such a match runs in the player's client even where all others have a game server. The tutorial needs its client
/// beside it.
constexpr bool NeedsClient(Common::GameMode mode) {
    return mode == Common::GameMode::Tutorial1 || mode == Common::GameMode::Simulated;
}

/// The set-up of a match for these players, who come first in it and in this order. Against people the teams are filled
/// with bots here; in the other modes the match does that itself.
ToServer::BeginMatch SetUpMatch(std::span<const Ticket> tickets, bool isLocal, const DevLobbySettings& settings,
                                const Catalogue& catalogue, const AccountStore& accounts);

}  // namespace Vornholt::Dev
