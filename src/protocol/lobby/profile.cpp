/*
 * Gives the profile messages their wire tags: one request from the client and five messages from
 * the lobby agent, in a separate table for each direction.
 */
#include "protocol/lobby/profile.h"

#include "net/wire/codec.h"
#include "protocol/lobby/rows.h"

namespace Vornholt::LobbyAgentGameClientProtocol {

using Net::Tag;

constinit const Net::MessageRows GameClientToLobbyAgent::profileRows = {
    Tag<RequestProfileData>(238),
};

constinit const Net::MessageRows LobbyAgentToGameClient::profileRows = {
    Tag<ProfileLevel>(147), Tag<ProfileRewards>(148), Tag<UserAchievements>(157),
    Tag<UserProfile>(189),  Tag<ProfileLevelUp>(191),
};

}  // namespace Vornholt::LobbyAgentGameClientProtocol
