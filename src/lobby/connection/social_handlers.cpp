// What the lobby says of other players: friends, the group, the chat.
#include <algorithm>

#include "client/context/client_context.h"
#include "client/context/lobby_shell.h"
#include "client/context/social/chat_service.h"
#include "client/context/social/social_service.h"
#include "client/context/social/unread_lines.h"
#include "lobby/connection/lobby_connection.h"
#include "nls/nls_adapter.h"
#include "nls/static_string_resource.h"
#include "protocol/lobby/chat.h"
#include "protocol/lobby/group.h"
#include "protocol/lobby/social.h"

namespace Vornholt::Game::Client {

using LobbyAgentGameClientProtocol::ChatMessageType;

namespace {

SocialServiceClientContext& Social() { return Data().SocialService(); }

// The limit counts global lines alone; private and group lines in the same list neither count
// towards it nor are removed by it.
constexpr int mostGlobalLines = 500;

/// False for a line that was there: the lobby replays the history after every login.
bool StoreChatLine(const std::shared_ptr<FromLobby::ChatMessage>& line) {
    auto& lines = Data().ChatMessages;
    const auto isTheSame = [&](const auto& known) { return known->MessageId == line->MessageId; };
    // A line without an id is taken as new. Without that test, two lines that both lack an id
    // would compare equal and the second would be lost.
    const bool isNew = line->MessageId.value_or("").empty() || std::ranges::none_of(lines, isTheSame);
    if (isNew) lines.push_back(line);
    const auto isGlobal = [](const auto& known) { return known->MessageType == ChatMessageType::Global; };
    // One removal is enough, because a call adds one line at most: the 501st global line pushes
    // out the global line that has been in the list longest. The search cannot come back empty, as
    // the count was above zero.
    if (std::ranges::count_if(lines, isGlobal) > mostGlobalLines) lines.erase(std::ranges::find_if(lines, isGlobal));

    // The chat service gets a repeated line as well; `isNew` governs only the list above and what
    // the caller does next.
    Data().ChatService().AddChatMessage(*line);
    const std::string badge = "Friends/PrivateChat/";
    UI::DefaultNotificationManager& badges = ClientContext::Current().NotificationManager;
    // The pending count is read after the service has taken the line, so this very line can raise
    // the badge. A badge that is already there is not added twice.
    if (Data().ChatService().GetNumPendingPrivateChatMessages() > 0 && !badges.HasNotification(badge))
        badges.AddNotification(badge);
    return isNew;
}

// Skips the player's own lines, and replayed lines unless they were already known as unread. What
// remains is marked unless the chat overlay shows it at this moment.
void MarkIfUnseen(const FromLobby::ChatMessage& line) {
    ClientContext& context = ClientContext::Current();
    const std::string sender = line.Sender.value_or("");
    if (sender == Data().FullUsername() || (line.IsHistoric && !IsKnownAsUnread(line))) return;

    // The overlay may be null. Then nothing can be on screen, and a private or group line counts
    // as unseen.
    const auto& overlay = context.ChatOverlayViewModel;
    if (line.MessageType == ChatMessageType::Private && !(overlay && overlay->ShowsNewestLineOfFriend(sender)))
        MarkAsUnread(line);
    // The sender is part of the key, so each group member who writes has a separate badge: a line
    // of "Ann.12" adds "Chat/Group/Ann.12".
    if (line.MessageType == ChatMessageType::Group && !(overlay && overlay->ShowsNewestLineOfGroup()))
        context.NotificationManager.AddNotification("Chat/Group/" + sender);
}

void TellRefusedFriendRequest(FromLobby::InviteToFriendsListResponseResult result) {
    using enum FromLobby::InviteToFriendsListResponseResult;
    namespace Texts = StaticStringResource;
    if (result == Success) return;
    // Two refusals have a text of their own; any other result but `Success` falls through to the
    // general failure text.
    const std::string reason = result == Blacklisted              ? Texts::FailureInvitationBlacklisted()
                               : result == InvitationLimitReached ? NLS::Localize("ui.friends.limit")
                                                                  : Texts::FailureInvitationFailed();
    LobbyShell::Current().ShowMessage(Texts::FailureHeader(), reason, true);
}

}  // namespace

void LobbyConnection::AddSocialHandlers() {
    // Friends. Players are invited and reported from the statistics of a match, too.
    Store(&LobbyData::PlayerSocialData);
    Store(&LobbyData::SearchUserResponse);
    Store(&LobbyData::FriendInviteNotification);
    Store(&LobbyData::UserDataUpdate);
    On<FromLobby::InviteToFriendsListResponse>(
        [](const auto& response) {
            TellRefusedFriendRequest(response->Result);
            if (!response->PlayerData) return;
            // The player in the answer is passed on as if the lobby had sent a `UserDataUpdate`,
            // so subscribers of that need no second path for invitations. This does not depend on
            // the result, only on whether player data came along.
            const auto update = std::make_shared<FromLobby::UserDataUpdate>();
            update->User = response->PlayerData;
            Data().UserDataUpdate.Set(update);
        },
        Modes::LobbyAndMatch);
    Store(&LobbyData::ReportNameViolationResponse, Modes::LobbyAndMatch);

    // The group
    On<FromLobby::GroupStatus>([](const auto& status) { Social().HandleGroupStatusChanged(status); });
    On<FromLobby::GroupInviteNotification>([](const auto& invite) { Social().HandleGroupInviteNotification(*invite); });
    On<FromLobby::InviteToGroupResponse>([](const auto& response) { Social().HandleInviteToGroupResponse(*response); });
    On<FromLobby::HandleInvitationRespose>(
        [](const auto& response) { Social().HandleGroupInvitationResponse(*response); });
    On<FromLobby::KickFromGroupNotification>([](const auto& kick) { Social().HandleKickFromGroupNotification(*kick); });
    On<FromLobby::LeaveGroupNotification>([](const auto& leave) { Social().HandleLeaveGroupNotification(*leave); });

    // The chat
    On<FromLobby::ChatMessage>([](const auto& line) {
        // The line is stored before `ChatMessage` is set, so whoever is told of it finds it in the
        // list already.
        const bool isNew = StoreChatLine(line);
        Data().ChatMessage.Set(line);
        // Comes after the subscribers were told, as it asks the overlay what it shows now. A
        // replayed line that was already in the list does not raise its mark again.
        if (isNew) MarkIfUnseen(*line);
    });
    On<FromLobby::OfflineMessageLimitReached>([](const auto&) {
        if (const auto& overlay = ClientContext::Current().ChatOverlayViewModel)
            overlay->SetOfflineMessageLimitReached();
    });
}

}  // namespace Vornholt::Game::Client
