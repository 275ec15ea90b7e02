/*
 * Answers what a row shows from the shared user and the social context on each call. Nothing is
 * cached here, so a view that asks again gets the present state. Lists that sort with ComesFirst
 * get one common order.
 */
#include "ui/lobby/social/friend_entry.h"

#include "client/context/client_context.h"
#include "client/context/client_statics.h"
#include "client/context/flags.h"
#include "client/context/levels.h"
#include "ui/lobby/screen_helpers.h"

namespace Vornholt::UI {

static_assert(Engine::Registered<FriendEntryViewModel>);

std::string FriendEntryViewModel::FormattedName() const { return Game::Client::ClientStatics::ShrinkSuffix(Name()); }

Ref<Sprite> FriendEntryViewModel::ProfileLevelIcon() const { return GetProfileLevelIcon(User->ProfileLevel()); }

Ref<Sprite> FriendEntryViewModel::FlagIcon() const { return GetPlayerFlag(User->CountryCode()); }

std::string FriendEntryViewModel::Status() const {
    // For someone who has asked to be a friend, the request takes the place of the status text.
    // Colour and icon still follow his online status.
    return User->IsFriendInviter() ? Strings::FriendInvitationLabel(FormattedName())
                                   : Social().UserOnlineStatusToTranslatedString(*User);
}

Color FriendEntryViewModel::StatusTextColor() const { return Social().UserOnlineStatusToColor(*User); }

Ref<Sprite> FriendEntryViewModel::StatusIcon() const {
    return Engine::At(MetaGameInterfaceResources::Instance()->friendStatusIcons,
                      Social().UserOnlineStatusToIconIndex(*User));
}

int32_t FriendEntryViewModel::GetNumPendingPrivateChatMessage() const {
    return Context().NotificationManager.GetNotifications("Chat/Friends/" + Name());
}

Command FriendEntryViewModel::OpenProfileCommand() const { return OpenProfilePopupCommand(Name()); }

bool ComesFirst(const std::shared_ptr<FriendEntryViewModel>& a, const std::shared_ptr<FriendEntryViewModel>& b) {
    // Presence decides only where the two differ; otherwise the name does, in the order of the
    // player's language. An online Zoe stands before an offline Adam.
    if (a->User->IsOnline() != b->User->IsOnline()) return a->User->IsOnline();
    return Engine::CompareLocal(a->Name(), b->Name()) < 0;
}

}  // namespace Vornholt::UI
