/*
 * Gives the friend, search, report and ignore messages their wire tags and builds the texts of
 * some of them. The texts are hand-written: their labels can differ from the names of the types
 * and members, and they can leave members out.
 */
#include "protocol/lobby/social.h"

#include "engine/core/text.h"
#include "net/wire/codec.h"
#include "protocol/lobby/group.h"
#include "protocol/lobby/rows.h"

namespace Vornholt::LobbyAgentGameClientProtocol {

using Net::Tag;

// ReportUser, IgnoreUser and UnignoreUser have no response type of their own in the table below.
constinit const Net::MessageRows GameClientToLobbyAgent::socialRows = {
    Tag<SearchUserRequest>(224),
    Tag<InviteToFriendsListRequest>(226),
    Tag<InvitationAcceptDecline>(228),
    Tag<UninviteUserRequest>(229),
    Tag<UpdateUserComment>(230),
    Tag<ReportUser>(242),
    Tag<ReportNameViolation>(253),
    Tag<IgnoreUser>(259),
    Tag<UnignoreUser>(260),
    Tag<RequestSocialData>(264),
};

constinit const Net::MessageRows LobbyAgentToGameClient::socialRows = {
    Tag<SearchUserResponse>(121),       Tag<InviteToFriendsListResponse>(122),
    Tag<PlayerSocialData>(124),         Tag<HandleInvitationRespose>(125),
    Tag<UserDataUpdate>(126),           Tag<UninviteUserResponse>(127),
    Tag<FriendInviteNotification>(145), Tag<ReportNameViolationResponse>(156),
};

// The text begins with HandleInvitation and not with the type's name, which matters when searching
// output for it.
std::string GameClientToLobbyAgent::InvitationAcceptDecline::ToString() const {
    return Engine::Format("HandleInvitation = {{ Playername: {0}, Accept: {1}, Type: {2} }}", Playername, Accept,
                          InvitationType);
}

std::string GameClientToLobbyAgent::UninviteUserRequest::ToString() const {
    return Engine::Format("UninviteUserRequest = {{ Username: {0} }}", Username);
}

std::string GameClientToLobbyAgent::UpdateUserComment::ToString() const {
    return Engine::Format("UpdateUserComment = {{ Username: {0}, Comment {1} }}", Username, Comment);
}

// The label ResultCode is the name of the enum; the value comes from the member Result.
std::string LobbyAgentToGameClient::UninviteUserResponse::ToString() const {
    return Engine::Format("UninviteUserResponse = {{ ResultCode: {0} }}", Result);
}

std::string LobbyAgentToGameClient::SearchUserResponse::ToString() const {
    std::string names;
    // The address tells the first user from the rest, so "a.1" and "b.2" give "a.1, b.2". The loop
    // must keep taking references: a copy has another address and would put a comma before the
    // first name too. A user without a name adds an empty piece.
    for (const UserData& user : PlayerData)
        names += (&user == PlayerData.data() ? "" : ", ") + user.Username.value_or("");
    // An empty list prints <null>, which sets it apart from a list whose one user has no name.
    // Offset is not printed.
    return Engine::Format("SearchPlayerResponse={{ Result: {0}, PlayerData: [ {1} ] }}", Result,
                          PlayerData.empty() ? "<null>" : names);
}

}  // namespace Vornholt::LobbyAgentGameClientProtocol
