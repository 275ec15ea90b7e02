/*
 * Shows the player's friends, open requests and blocked players, with the chosen tab deciding both
 * the source of the rows and the filter. Rows are built anew on each call from the social context,
 * so the views need only be told that something changed. Activation subscribes to the lobby's data
 * for that purpose and waits for the first social data if there is none. The private chat uses the
 * lobby's chat service, which is shared state: the screen sets its mode on entering and clears it
 * on leaving.
 */
#include "client/context/client_context.h"
#include "client/context/client_statics.h"
#include "lobby/social/remove_friend_command.h"
#include "ui/framework/filter_controls.h"
#include "ui/lobby/screen_helpers.h"
#include "ui/lobby/social/chat_panel.h"
#include "ui/lobby/social/friend_entry.h"

namespace Vornholt::UI {

using Common::InvitationType;
using Common::UserOnlineStatus;
using Game::Client::UserDataItem;

namespace {

// Someone who has not yet answered the player's request does not count, even while he is online.
bool IsOnlineFriend(const UserDataItem& user) { return user.IsOnline() && !user.IsFriendInvitee(); }

/// Friends who are online come first, then the others by what they do; the player's open requests come last.
auto PlaceInFriendsList(const UserDataItem& user) {
    // An open request counts as Invited whatever the user is doing, so his real status cannot move
    // him up among the friends.
    const auto status = user.IsFriendInvitee() ? UserOnlineStatus::Invited : user.OnlineStatus();
    // Tuples compare from the left and false sorts before true, so (false, Online, "Zoe") stands
    // before (true, Playing, "Adam"). The others follow the numeric order of the status enum;
    // whoever reorders that enum reorders this list. The name only settles ties.
    return std::tuple(status != UserOnlineStatus::Online, status, user.Username());
}

}  // namespace

/// Friends, the requests to be one, and the players that are blocked.
class FriendsManagementViewModel final : public Screen<ScreenId::FriendsManagementScreen> {
public:
    using Rows = std::vector<std::shared_ptr<FriendEntryViewModel>>;

    std::string Title() const override { return Strings::FriendScreenTitleLabel(); }
    bool ShowChatButton() const override { return false; }

    // The layout, the rows and the text for an empty list all derive from this one value, so they
    // cannot disagree about the tab.
    FriendsFilterType ListFilter = FriendsFilterType::All;
    bool ShowFriendUpdates() const { return ListFilter == FriendsFilterType::Requests; }
    bool ShowBlacklist() const { return ListFilter == FriendsFilterType::Blacklist; }
    // True for All, Online and Busy, which share one layout and differ only in what IsListed lets
    // through.
    bool ShowFriendList() const { return !ShowFriendUpdates() && !ShowBlacklist(); }

    /// The rows of the chosen tab.
    Rows Friends() const {
        // Requests have their own source and commands. They skip the sort below and keep the order
        // in which the context gives them.
        if (ShowFriendUpdates()) return FriendInvites();
        Rows rows;
        // A blocked player need not be a friend, so that tab looks through all users instead of
        // the friends.
        for (const auto& user : ShowBlacklist() ? Social().Users() : Social().Friends()) {
            if (!IsListed(*user)) continue;
            rows.push_back(std::make_shared<FriendEntryViewModel>(user));
            // The row of a blocked player keeps its commands null and therefore has no buttons.
            if (ShowBlacklist()) continue;
            rows.back()->OpenChatCommand = OpenFriendsChatOverlayCommand(user->Username());
            rows.back()->RemoveFriendCommand = std::make_shared<Game::Client::RemoveFriendCommand>(user->Username());
        }
        std::ranges::sort(rows, {}, [](const auto& row) { return PlaceInFriendsList(*row->User); });
        return rows;
    }
    Rows FriendInvites() const {
        Rows rows;
        // Without the right to manage friends the list stays empty, whatever invitations the
        // context holds.
        if (!Context().CanManageFriends) return rows;
        for (const auto& user : Social().Invitations()) {
            // The reference is to the row itself, not to its place in the vector, so it stays
            // valid when the vector grows.
            FriendEntryViewModel& row = *rows.emplace_back(std::make_shared<FriendEntryViewModel>(user));
            row.AcceptCommand = AnswerCommand(user, &Game::Client::SocialServiceClientContext::AcceptInvitation);
            row.RejectCommand = AnswerCommand(user, &Game::Client::SocialServiceClientContext::DeclineInvitation);
        }
        return rows;
    }
    int32_t FriendInvitationNotifications() const {
        return Context().NotificationManager.GetNotifications("Friends/FriendInvitations");
    }

    // Builds the rows of the tab just to count them; that way the notice follows exactly the
    // filter that the list uses.
    bool ShowFriendListInfo() const { return Friends().empty(); }
    std::string FriendListInfo() const {
        switch (ListFilter) {
            case FriendsFilterType::All:
                return Strings::FriendListAllEmptyInfo();
            case FriendsFilterType::Online:
                return Strings::FriendListOnlineEmptyInfo();
            case FriendsFilterType::Busy:
                return Strings::FriendListBusyEmptyInfo();
            case FriendsFilterType::Requests:
                return Strings::FriendListRequestsEmptyInfo();
            case FriendsFilterType::Blacklist:
                return Strings::FriendListBlacklistEmptyInfo();
        }
        return {};
    }
    /// What others have to search for.
    std::string FullUserName() const { return Data().FullUsername(); }

    std::string AddFriendButtonLabel() const { return Strings::AddFriendLabel(); }
    Command AddFriendCommand() const {
        // The button stays active for a player without the right, and tells him the reason instead
        // of opening the search.
        if (Context().CanManageFriends) return OpenScreen(UI::ScreenId::AddFriendsScreen);
        return MakeCommand([] { ShowError(Strings::FailureHeader, Strings::ForbiddenManageFriends); });
    }

    // A private chat beside the list. No layout shows it: the rows open the chat overlay.

    std::string PrivateChatAddresse() const { return Chat().ViewModel.Addressee; }
    void SetPrivateChatAddresse(const std::string& userName) { Chat().RestorePrivateChat(userName, {}); }
    bool IsChatEnabled() const { return isChatEnabled_; }
    void SetIsChatEnabled(bool isEnabled) {
        // Switching on drops the notification of the chat, switching off clears the chat.
        // Listeners are told in either case, even if the value was the same before.
        isChatEnabled_ = isEnabled;
        if (isEnabled)
            Context().NotificationManager.RemoveNotification("Friends/PrivateChat");
        else
            Chat().ClearChat();
        NotifyViewModelChanged();
    }
    std::string ChatHeader() const { return Game::Client::ClientStatics::ShrinkSuffix(PrivateChatAddresse()); }
    ChatRows ChatHistory() const { return ChatRowsOf(Chat().ViewModel.Messages, 25); }
    std::string ChatMessage;
    Command SendChatMessageCommand() {
        return MakeCommand(
            [this] {
                // The condition of the button looks only at the text, so a missing addressee has
                // to be caught here. Returning before the exchange keeps what the player has
                // typed.
                if (PrivateChatAddresse().empty()) return;
                // The exchange hands over the text and empties the field in one go, which also
                // disables the command until something new is typed.
                Chat().SendPrivateMessage(std::exchange(ChatMessage, {}), PrivateChatAddresse());
                NotifyViewModelChanged();
            },
            [this] { return !ChatMessage.empty(); });
    }
    Command CloseChatCommand() {
        return MakeCommand([this] { SetIsChatEnabled(false); }, [this] { return IsChatEnabled(); });
    }

    static void Fields(auto&& f) {
        using Self = FriendsManagementViewModel;
        f(Extends<Self, IScreenViewModel>);
        f(Member<&Self::ListFilter>);
        f(Member<&Self::ShowFriendList>);
        f(Member<&Self::ShowFriendUpdates>);
        f(Member<&Self::ShowBlacklist>);
        f(Member<&Self::Friends>);
        f(Member<&Self::FriendInvites>);
        f(Member<&Self::FriendInvitationNotifications>);
        f(Member<&Self::ShowFriendListInfo>);
        f(Member<&Self::FriendListInfo>);
        f(Member<&Self::FullUserName>);
        f(Member<&Self::AddFriendButtonLabel>);
        f(Member<&Self::AddFriendCommand>);
        f(Member<&Self::PrivateChatAddresse>, &Self::SetPrivateChatAddresse);
        f(Member<&Self::IsChatEnabled>, &Self::SetIsChatEnabled);
        f(Member<&Self::ChatHeader>);
        f(Member<&Self::ChatHistory>);
        f(Member<&Self::ChatMessage>);
        f(Member<&Self::SendChatMessageCommand>);
        f(Member<&Self::CloseChatCommand>);
    }

private:
    using Answer = void (Game::Client::SocialServiceClientContext::*)(const UserDataItem&, InvitationType);

    bool IsListed(const UserDataItem& user) const {
        // The blacklist has to be asked first, since its candidates come from all users. All takes
        // every friend, open requests included, while Online and Busy leave those out. A friend
        // who is online but neither in a queue nor in a match is listed under Online and not under
        // Busy.
        if (ShowBlacklist()) return user.IsIgnored();
        if (ListFilter == FriendsFilterType::All) return true;
        return IsOnlineFriend(user) && (ListFilter == FriendsFilterType::Online || user.IsInQueueOrMatch());
    }
    Command AnswerCommand(const std::shared_ptr<UserDataItem>& user, Answer answer) const {
        // The command shares ownership of the user and holds nothing of the row or the screen, so
        // it stays usable after the list has been rebuilt.
        return MakeCommand([user, answer] { (Social().*answer)(*user, InvitationType::FriendList); });
    }

    static Game::Client::LobbyMainChatService& Chat() { return Data().ChatService(); }

    void OnActivate() override {
        Chat().Mode = Game::Client::ChatMode::Private;
        RefreshOn(Chat().ViewModel.ChatPanelViewModelChanged, Chat().PendingPrivateMessagesChanged);
        RefreshOn(Data().UserDataUpdate, Data().FriendInviteNotification,
                  Context().NotificationManager.NotificationsChanged);
        // The first change of the social data ends the waiting begun below; later ones just
        // refresh the view.
        WhileActive(Data().PlayerSocialData, [this] {
            firstData_.End();
            NotifyViewModelChanged();
        });
        // With the data already there, nothing has to be waited for.
        if (!Data().PlayerSocialData) firstData_.Begin();
    }

    // Goes through the setter so that the shared chat service is cleared too, even if the chat was
    // never opened here.
    void OnDeactivate() override { SetIsChatEnabled(false); }

    PendingRequest firstData_{*this};
    bool isChatEnabled_ = false;
};

static_assert(ScreenEntry<FriendsManagementViewModel>);

}  // namespace Vornholt::UI
