#pragma once

#include "dev/devlobby/account.h"
#include "protocol/lobby/match_result.h"

// What a match brings its players.
namespace Vornholt::Dev {

struct Catalogue;

/// Whether a local match of that mode and length can have ended so: its result is whatever the player's client says.
bool IsPlausible(const FromServer::PlayerResult& result, Common::GameMode mode, double minutes,
                 const Catalogue& catalogue);

/// One player's part in a match that has ended.
struct Outcome {
    int64_t MatchId = 0;
    Common::GameMode GameMode{};
    /// How long he can have played it. No client is believed more.
    int64_t Seconds = 0;
    int64_t SeasonId = 0;
    /// Tank, supply and premium are taken from here: the result cannot claim others.
    const ToServer::BeginMatch::PlayerEntry& Entry;
    const FromServer::PlayerResult& Result;
};

/// Books it on the account. Returns what tells the client, in the order in which it needs it.
std::vector<std::shared_ptr<const Net::Message>> Book(Account& account, const Outcome& outcome,
                                                      const Catalogue& catalogue);

/// Tells the price of the last match's boost; to a confirmed request at that price it sells it.
ToClient::PurchasePostBattleBoostResponse SellBoost(Account& account,
                                                    const FromClient::PurchasePostBattleBoostRequest& request);

}  // namespace Vornholt::Dev
