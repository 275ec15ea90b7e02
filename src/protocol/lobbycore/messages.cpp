/*
 * Binds the messages between game server and lobby core to their numbers, builds their log texts
 * and looks up players by token. Each direction has its own table of rows, from which the
 * serializer at the end is made; the BaseMessage of that direction refers to it. Log texts pass
 * player tokens through Masked, so a new one that mentions a token has to do the same.
 */
#include "protocol/lobbycore/messages.h"

#include "engine/core/text.h"
#include "net/wire/codec.h"

namespace Vornholt::LobbyCoreGameServerProtocol {

using Net::Tag;

namespace {

/// A token admits its player to the match, so logs show only whether there is one.
const char* Masked(const std::optional<std::string>& token) { return token ? "***" : ""; }

}  // namespace

namespace GameServerToLobbyCore {

std::string PlayerTimeout::ToString() const {
    return Engine::Format("PlayerTimeout = {{ PlayerToken: {0}, AccountId: {1} }}", Masked(PlayerToken), AccountId);
}

// Shows an absent account, which means a bot, as empty text. Rewards, modules and mission results
// are not part of the text.
std::string PlayerResult::ToString() const {
    return Engine::Format(
        "PlayerResult = {{ PlayerToken: {0}, AccountId: {1}, PlayerTeam: {2}, TankId: {3}, Kills: {4}, Deaths: {5},\r\n"
        "      Assists: {6}, AccumulatedCredits: {7}, MatchPlayerState: {8}, WasAfk: {9}, "
        "GainedExperiencePoints: {10}, BoostExperiencePoints: {11},\r\n"
        "      GainedBattlePoints: {12}, BoostBattlePoints: {13}, ConsumedSupplyId: {14}, GainedProfilePoints: {15} }}",
        Masked(PlayerToken), AccountId ? std::to_string(*AccountId) : "", PlayerTeam, TankId, Kills, Deaths, Assists,
        AccumulatedCredits, PlayerState, WasAfk, GainedExperiencePoints, BoostExperiencePoints, GainedBattlePoints,
        BoostBattlePoints, ConsumedSupplyId, GainedProfilePoints);
}

std::string MatchResult::ToString() const {
    std::string players;
    for (const PlayerResult& player : PlayerResults) {
        // Puts the separator before every entry but the first: two results give "A, B", and an
        // empty list gives empty text. It works because the text of a result is never empty.
        if (!players.empty()) players += ", ";
        players += player.ToString();
    }
    return Engine::Format(
        "MatchResult = {{ WinningTeam: {0}, MatchEndReason: {1}, Begin: {2}, End: {3}, PlayerResults: {4}, "
        "GameServerHostName: {5}, GameServerIpAddress: {6}, GameServerPort: {7} }}",
        WinningTeam, EndReason, BeginUtc, EndUtc, players, GameServerHostName, GameServerIpAddress, GameServerPort);
}

// Numbers count per direction: 100 is RegisterGameServer here but StatusMessage in the other
// table, and Alive is 104 here but 105 there. 107 has no row, and PlayerTimeout keeps 108.
static constexpr Net::MessageRows rows = {
    Tag<RegisterGameServer>(100), Tag<Chat>(101),          Tag<MatchResult>(102),
    Tag<LauncherReady>(103),      Tag<Alive>(104),         Tag<AliveResponse>(105),
    Tag<MatchReady>(106),         Tag<PlayerTimeout>(108),
};

}  // namespace GameServerToLobbyCore

namespace LobbyCoreToGameServer {

const BeginMatch::PlayerEntry* BeginMatch::FindPlayer(const std::optional<std::string>& token) const {
    // Two empty optionals compare equal, so without this check an absent token would match the
    // first entry that has no token either.
    if (!token || token->empty()) return nullptr;
    // The result points into Players, so it holds only as long as that vector is neither changed
    // nor destroyed.
    for (const PlayerEntry& player : Players)
        if (player.OneTimeToken == token) return &player;
    return nullptr;
}

std::string KickPlayer::ToString() const {
    return Engine::Format("KickPlayer = {{ OneTimeToken: {0} }}", Masked(OneTimeToken));
}

static constexpr Net::MessageRows rows = {
    Tag<StatusMessage>(100), Tag<ChatServer>(101), Tag<BeginMatch>(102),    Tag<ResetMatch>(103),
    Tag<KickPlayer>(104),    Tag<Alive>(105),      Tag<AliveResponse>(106),
};

}  // namespace LobbyCoreToGameServer

}  // namespace Vornholt::LobbyCoreGameServerProtocol

namespace Vornholt {

using namespace LobbyCoreGameServerProtocol;

const Net::Serializer VornholtGameServerToLobbyCoreProtocolSerializer =
    Net::SerializerOf<GameServerToLobbyCore::BaseMessage>({GameServerToLobbyCore::rows});
const Net::Serializer VornholtLobbyCoreToGameServerProtocolSerializer =
    Net::SerializerOf<LobbyCoreToGameServer::BaseMessage>({LobbyCoreToGameServer::rows});

}  // namespace Vornholt
