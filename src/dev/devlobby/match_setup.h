#pragma once

#include <span>

#include "dev/devlobby/protocols.h"
#include "protocol/lobby/match_making.h"

namespace Vornholt::Dev {

class AccountStore;
struct Catalogue;
struct DevLobbySettings;

/// A request for a match that has passed the checks.
struct Ticket {
    int64_t AccountId = 0;
    FromClient::RequestMatch Request;
    /// On the steady clock.
    double Since = 0;
    /// Players with the same group, `GroupSize` of them, go into the match together and into one team.
    Net::Guid GroupId;
    size_t GroupSize = 1;
    Common::Team Team = Common::Team::Team01;

    Common::GameMode GameMode() const { return Request.SelectedGameMode; }
    bool IsWith(const Ticket& other) const { return GroupSize > 1 && GroupId == other.GroupId; }
};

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
