#include "ui/lobby/social/chat_overlay.h"

#include <algorithm>

#include "client/context/client_configuration.h"
#include "client/context/client_context.h"
#include "client/context/flags.h"
#include "client/context/levels.h"
#include "client/context/social/unread_lines.h"
#include "engine/core/log.h"
#include "nls/nls_adapter.h"
#include "protocol/lobby/social.h"
#include "ui/lobby/screen_helpers.h"

namespace Vornholt::UI {

using Common::UserOnlineStatus;
using Game::Client::UserDataItem;
using LobbyAgentGameClientProtocol::ChatMessageType;

namespace {

static_assert(Engine::Registered<ChatOverlayViewModel, ChatFriendItemViewModel, ChatMessageItemViewModel>);

constexpr ptrdiff_t mostLines = 100;  // of one conversation

std::string TextOfStatus(const UserDataItem& user) {
    switch (user.OnlineStatus()) {
        case UserOnlineStatus::Offline:
            return Strings::FriendsStatusOffline();
        case UserOnlineStatus::Online:
            return user.IsInQueueOrMatch() ? Strings::FriendsStatusPlaying() : Strings::FriendsStatusOnline();
        case UserOnlineStatus::Invited:
            return Strings::FriendsStatusInvited();
        default:
            Engine::Logger::Get("ChatOverlayViewModel")
                .Error(Engine::Format("Unknown online status {0} detected:", user.OnlineStatus()));
            return {};
    }
}

/// Null for a stranger.
std::shared_ptr<const UserDataItem> SenderOf(const ChatMessageItemViewModel& line) {
    if (line.IsIncoming()) return Social().GetUserByName(line.Name());
    return std::make_shared<Game::Client::SelfUserDataItem>(Social());
}

int32_t ChatBadges(const std::string& path) { return Context().NotificationManager.GetNotifications(path); }

const std::string groupBadges = "Chat/Group";

}  // namespace

// ---- Rows ----

bool ChatMessageItemViewModel::IsIncoming() const { return Line->Sender != Data().FullUsername(); }

Ref<Sprite> ChatMessageItemViewModel::ProfileLevelIcon() const {
    const auto sender = SenderOf(*this);
    return GetProfileLevelIcon(sender ? sender->ProfileLevel() : 0);
}

Ref<Sprite> ChatMessageItemViewModel::FlagIcon() const {
    const auto sender = SenderOf(*this);
    return GetPlayerFlag(sender ? sender->CountryCode() : "");
}

Color ChatMessageItemViewModel::NameColor() const {
    const auto& colors = Configuration();
    return IsIncoming() ? colors.PlayerColor : colors.MyTeamColor;
}

std::string ChatMessageItemViewModel::Message() const {
    std::string words = Line->Message.value_or("");
    for (char& byte : words)
        if (uint8_t(byte) < ' ') byte = ' ';
    return words;
}

std::string ChatMessageItemViewModel::MessageDateString() const {
    // Lines between friends are kept for months.
    const auto dayOf = [](Engine::DateTime time) { return Engine::FormatLocal("{0:d}", time); };
    const Engine::DateTime time = Line->MessageTime.Utc.ToLocal();
    const bool isOfToday = dayOf(time) == dayOf(Engine::Clock::UtcNow().ToLocal());
    return Engine::FormatLocal(isOfToday ? "{0:t}" : "{0:d} {0:t}", time);
}

// ---- The conversation ----

ChatOverlayViewModel::ChatOverlayViewModel()
    : renamed_(Data().UserDataUpdate.Subscribe([this](const auto& update) {
          if (update->User && !update->OldUsername.value_or("").empty())
              FollowRename(*update->OldUsername, update->User->Username.value_or(""));
      })) {}

void ChatOverlayViewModel::FollowRename(const std::string& name, const std::string& newName) {
    if (friendName_ == name) friendName_ = newName;
    RenameDraft(name, newName);
}

void ChatOverlayViewModel::OnActivate() {
    WhileActive(Data().ChatMessage, [this](const auto& line) {
        if (LinesOfConversation({line}).empty()) return;
        isOfflineMessageLimitReached_ = false;
        ListLines();
        NotifyViewModelChanged();
    });
    // These come when the social service knows all of the change.
    WhileActive(Data().PlayerSocialData, [this] { FollowUsers(); });
    WhileActive(Data().UserDataUpdate, [this] { FollowUsers(); });
    WhileActive(Social().OnGroupStatusChanged, [this] { FollowGroup(); });
    RefreshOn(Context().NotificationManager.NotificationsChanged);
}

void ChatOverlayViewModel::SwitchToFriendsChat(const std::string& activeUsername) {
    const bool goesOn = activeUsername.empty() && drafts_.contains(friendName_);
    Enter(ChatAreaType::Friends, goesOn ? friendName_ : activeUsername);
}

void ChatOverlayViewModel::Enter(ChatAreaType area, const std::string& friendName) {
    activeChatArea_ = area;
    friendName_ = friendName;
    ListFriends();
    if (!HasAddressee() && ShowFriendsSection()) {
        const auto writer =
            std::ranges::find_if(Friends, [](const auto& user) { return user->GetNumPendingPrivateChatMessage() > 0; });
        friendName_ = writer != Friends.end() ? (*writer)->Name() : "";
        ListFriends();
    }
    if (HasAddressee()) RenameDraft("", GetChatMessageAddressee());
    chatScrollPosition_ = {};
    ChatMessages.clear();
    isOfflineMessageLimitReached_ = ShowGlobalChatLanguageSelection = false;
    ListLines();
    NotifyViewModelChanged();
}

void ChatOverlayViewModel::FollowUsers() {
    if (const auto user = Social().GetUserByName(friendName_); user && user->IsOnline())
        isOfflineMessageLimitReached_ = false;
    ListFriends();
    ListLines();
    RefreshOnceAFrame();
}

void ChatOverlayViewModel::FollowGroup() {
    if (activeChatArea_ == ChatAreaType::Group && !IsInGroup()) return SetActiveChatArea(ChatAreaType::Friends);
    NotifyViewModelChanged();
}

void ChatOverlayViewModel::ListFriends() {
    Friends.clear();
    for (const auto& user : Social().Friends()) {
        if (!user->IsFriend()) continue;
        ChatFriendItemViewModel& row = *Friends.emplace_back(std::make_shared<ChatFriendItemViewModel>(user));
        row.OnlineStatusText = TextOfStatus(*user);
        row.IsSelected = row.Name() == friendName_;
        row.SwitchToFriendCommand = MakeCommand([this, name = row.Name()] { SwitchToFriendsChat(name); },
                                                [this, name = row.Name()] { return friendName_ != name; });
    }
    std::ranges::stable_sort(Friends, ComesFirst);
}

bool ChatOverlayViewModel::IsInGroup() const { return Social().IsInGroup(); }
int32_t ChatOverlayViewModel::FriendsNotifications() const { return ChatBadges("Chat/Friends"); }
int32_t ChatOverlayViewModel::GroupNotifications() const { return ChatBadges(groupBadges); }

// ---- Its lines ----

ChatMessageType ChatOverlayViewModel::ChatMessageType() const {
    using enum LobbyAgentGameClientProtocol::ChatMessageType;
    return ShowGlobalSection() ? Global : ShowFriendsSection() ? Private : Group;
}

std::string ChatOverlayViewModel::GetChatMessageAddressee() const {
    if (ShowGlobalSection()) return "Global_" + NLS::NLSAdapter::LocalizationManager().PrimaryGlobalChatLanguageCode();
    if (!ShowFriendsSection()) return IsInGroup() ? Social().ActiveGroupId().ToString() : "";
    return std::ranges::any_of(Friends, &ChatFriendItemViewModel::IsSelected) ? friendName_ : "";
}

std::vector<ChatLine> ChatOverlayViewModel::LinesOfConversation(
    const std::vector<std::shared_ptr<FromLobby::ChatMessage>>& heard) const {
    std::vector<ChatLine> lines;
    const std::string addressee = GetChatMessageAddressee();
    if (addressee.empty()) return lines;
    std::ranges::copy_if(heard, std::back_inserter(lines), [&, type = ChatMessageType()](const auto& line) {
        return line->MessageType == type && line->Sender &&
               (line->Addressee == addressee || (type == ChatMessageType::Private && line->Sender == addressee));
    });
    return lines;
}

void ChatOverlayViewModel::ListLines() {
    std::vector<ChatLine> lines = LinesOfConversation(Data().ChatMessages);
    // Of two lines of the same moment the player's own is the first.
    std::ranges::stable_sort(lines, {}, [me = Data().FullUsername()](const auto& line) {
        return std::pair(line->MessageTime.Utc, line->Sender != me);
    });

    auto first = lines.end() - std::min(std::ssize(lines), mostLines);
    if (!SeesNewestLine() && !ChatMessages.empty() && !lines.empty()) {
        // He is reading older lines. They stay, and the newer ones come below until there are too many.
        first = std::ranges::find(lines, ChatMessages.front()->Line);
        if (first == lines.end()) return;
        lines.resize(std::min(lines.size(), size_t(first - lines.begin() + 2 * mostLines)));
    }
    // Rows that are there already are kept, with what shows them.
    auto old = std::exchange(ChatMessages, {});
    for (auto line = first; line != lines.end(); ++line) {
        const auto known = std::ranges::find(old, *line, &ChatMessageItemViewModel::Line);
        ChatMessages.push_back(known != old.end() ? *known : std::make_shared<ChatMessageItemViewModel>(*line));
    }
    if (!SeesNewestLine()) return;
    if (ShowFriendsSection() && !friendName_.empty()) Game::Client::MarkAsRead(friendName_);
    if (activeChatArea_ == ChatAreaType::Group) Context().NotificationManager.RemoveNotification(groupBadges);
}

void ChatOverlayViewModel::SetChatScrollPosition(Vector2 position) {
    const bool sawNewestLine = SeesNewestLine();
    chatScrollPosition_ = position;
    if (sawNewestLine || !SeesNewestLine()) return;
    ListLines();
    NotifyViewModelChanged();
}

bool ChatOverlayViewModel::ShowsNewestLineOfFriend(const std::string& username) const {
    return IsSeenAt(ChatAreaType::Friends) && friendName_ == username;
}

bool ChatOverlayViewModel::ShowsNewestLineOfGroup() const { return IsSeenAt(ChatAreaType::Group); }

// ---- Writing ----

std::string ChatOverlayViewModel::CurrentMessage() const {
    const auto draft = drafts_.find(GetChatMessageAddressee());
    return draft != drafts_.end() ? draft->second : "";
}

void ChatOverlayViewModel::SetCurrentMessage(const std::string& message) {
    const bool wasEmpty = CurrentMessage().empty();
    const std::string addressee = GetChatMessageAddressee();
    if (message.empty())
        drafts_.erase(addressee);
    else
        drafts_[addressee] = message;
    if (wasEmpty != message.empty()) NotifyViewModelChanged();  // the button can be pressed, or not any more
}

void ChatOverlayViewModel::RenameDraft(const std::string& addressee, const std::string& newAddressee) {
    auto draft = drafts_.extract(addressee);
    if (!draft) return;
    draft.key() = newAddressee;
    drafts_.insert(std::move(draft));
}

Command ChatOverlayViewModel::SendMessageCommand() {
    const auto send = [this] {
        ToLobby::ChatMessage message;
        message.MessageType = ChatMessageType();
        message.Addressee = GetChatMessageAddressee();
        message.Message = CurrentMessage();
        SendToLobby(std::move(message));
        SetCurrentMessage("");
    };
    return MakeCommand(
        send, [this] { return !CurrentMessage().empty() && !isOfflineMessageLimitReached_ && HasAddressee(); });
}

void ChatOverlayViewModel::TellOfOfflineMessageLimit(bool isReached) {
    isOfflineMessageLimitReached_ = isReached;
    NotifyViewModelChanged();
}

// ---- Opening ----

Command OpenFriendsChatOverlayCommand(const std::string& friendName) {
    const auto open = [friendName] {
        auto& known = Context().ChatOverlayViewModel;
        if (!known) known = std::make_shared<ChatOverlayViewModel>();
        const auto overlay = std::dynamic_pointer_cast<ChatOverlayViewModel>(known);
        if (Social().IsInGroup())
            overlay->SetActiveChatArea(ChatAreaType::Group);
        else
            overlay->SwitchToFriendsChat(friendName);
        if (!overlay->IsActive()) ShowPopUp(overlay);
    };
    return std::make_shared<GenericCommand>(open, [friendName] {
        const auto user = Social().GetUserByName(friendName);
        return friendName.empty() || (user && user->IsFriend());
    });
}

}  // namespace Vornholt::UI
