/*
 * Gives the garage messages their numbers, one table per direction.
 */
#include "protocol/lobby/garage.h"

#include "net/wire/codec.h"
#include "protocol/lobby/rows.h"

namespace Vornholt::LobbyAgentGameClientProtocol {

using Net::Tag;

// Names in the initialiser are looked up in the namespace of the table's qualified name, so
// CraftComponent finds the client's type without a prefix. constinit demands a constant
// initialiser, which makes the table ready before any dynamic initialisation runs.
constinit const Net::MessageRows GameClientToLobbyAgent::garageRows = {
    Tag<CraftComponent>(222),        Tag<InstallComponents>(243),          Tag<InstallModule>(249),
    Tag<RemoveComponent>(269),       Tag<UpgradeComponent>(272),           Tag<RemoveModule>(274),
    Tag<SetUserRecommendation>(286), Tag<RequestUserRecommendations>(287), Tag<ResetUserRecommendation>(288),
};

constinit const Net::MessageRows LobbyAgentToGameClient::garageRows = {
    Tag<CraftingRecipes>(116),         Tag<CraftingResponse>(118),         Tag<InstallComponentResponse>(165),
    Tag<RemoveComponentResponse>(175), Tag<UpgradeComponentResponse>(176), Tag<RemoveModuleResponse>(177),
    Tag<UserRecommendations>(190),     Tag<InstallModuleResponse>(192),
};

}  // namespace Vornholt::LobbyAgentGameClientProtocol
