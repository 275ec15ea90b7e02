/*
 * Gives the group messages their numbers, requests in one table and the agent's answers and
 * notices in the other.
 */
#include "protocol/lobby/group.h"

#include "net/wire/codec.h"
#include "protocol/lobby/rows.h"

namespace Vornholt::LobbyAgentGameClientProtocol {

using Net::Tag;

// CreateGroup holds 233 although the client does not send it; handing that number to another
// message would give it two meanings within this table.
constinit const Net::MessageRows GameClientToLobbyAgent::groupRows = {
    Tag<InviteToGroupRequest>(227), Tag<CreateGroup>(233),
    Tag<LeaveGroup>(234),           Tag<KickFromGroup>(235),
    Tag<PromoteUser>(244),          Tag<ChangeDesiredGameMode>(254),
    Tag<TeamSelectionStatus>(267),  Tag<ChangeGroupTankSelection>(271),
};

constinit const Net::MessageRows LobbyAgentToGameClient::groupRows = {
    Tag<InviteToGroupResponse>(123),   Tag<GroupStatus>(132),
    Tag<KickFromGroupResponse>(133),   Tag<PlayerLeftNotification>(136),
    Tag<GroupInviteNotification>(146), Tag<PromotionNotification>(149),
    Tag<PromoteUserResponse>(150),     Tag<KickFromGroupNotification>(178),
    Tag<LeaveGroupNotification>(195),
};

}  // namespace Vornholt::LobbyAgentGameClientProtocol
