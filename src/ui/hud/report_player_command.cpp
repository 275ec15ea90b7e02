/*
 * Decides whether a command about another player may run, and sends the matching message to the
 * lobby. Both commands look the name up among the friends, but only in CanExecute: Execute does
 * not ask again, so its caller has to. A report also goes into ReportedUsernames, and that is how
 * a later command for the same name comes to be refused.
 */
#include "ui/hud/report_player_command.h"

#include <algorithm>

#include "client/context/client_context.h"
#include "client/context/client_statics.h"
#include "client/context/i_lobby.h"
#include "client/context/named_colors.h"
#include "client/context/social/social_service.h"
#include "net/common/global_statics.h"
#include "nls/static_string_resource.h"
#include "protocol/lobby/social.h"
#include "ui/hud/confirmation.h"

namespace Vornholt::UI {

namespace {

bool Contains(const std::vector<std::string>& names, const std::string& name) {
    return std::ranges::find(names, name) != names.end();
}

bool IsFriend(const std::string& name) {
    return Contains(ClientContext::Current().DataContext.SocialService().FriendNames(), name);
}

}  // namespace

bool ReportPlayerCommand::CanExecute() {
    const ClientContext& context = ClientContext::Current();
    // Guests are told by how their name begins; the other tests need the whole name to be equal.
    return playerName_ != context.DataContext.FullUsername() && !Contains(context.ReportedUsernames, playerName_) &&
           !playerName_.starts_with(Common::GlobalStatics::IgnoredGuestUsernameMatch) && !IsFriend(playerName_);
}

void ReportPlayerCommand::Execute() {
    const std::string nameColor = Game::Client::ToHexString(Game::Client::NamedColors::White);
    AskForConfirmation(StaticStringResource::NameReportConfirmationDialogHeader(),
                       StaticStringResource::NameReportConfirmationDialog(nameColor, playerName_),
                       [name = playerName_] {
                           // This runs on confirmation, so context and lobby are fetched anew, and
                           // the name is a copy that does not need the command to live on. Without
                           // a lobby the name is not recorded either, and can still be reported
                           // later.
                           ClientContext& context = ClientContext::Current();
                           if (!context.Lobby()) return;
                           ToLobby::ReportNameViolation report;
                           report.ReportedName = name;
                           SendToLobby(report);
                           context.ReportedUsernames.push_back(name);
                       });
}

bool PostMatchInviteFriendCommmand::CanExecute() { return !IsFriend(playerName_); }

void PostMatchInviteFriendCommmand::Execute() {
    if (!ClientContext::Current().Lobby()) return;
    ToLobby::InviteToFriendsListRequest invitation;
    invitation.FullUserName = playerName_;
    SendToLobby(invitation);
    // Reached only after the invitation was sent. The default is an empty function, and calling
    // that would throw.
    if (afterwards_) afterwards_();
}

}  // namespace Vornholt::UI
