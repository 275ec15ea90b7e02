#pragma once

#include <map>

#include "client/context/lobby_messages.h"
#include "client/context/lobby_shell.h"
#include "client/context/navigation.h"
#include "engine/math/vector.h"
#include "protocol/lobby/chat.h"
#include "ui/lobby/social/friend_entry.h"

namespace Vornholt::UI {

ENUM(ChatAreaType, int32_t, Global = 1, Friends, Group);

/// A friend beside the private chat.
struct ChatFriendItemViewModel final : FriendEntryViewModel {
    using FriendEntryViewModel::FriendEntryViewModel;

    std::string OnlineStatusText;
    bool IsSelected = false;
    Command SwitchToFriendCommand;

    static void Fields(auto&& f) {
        using Self = ChatFriendItemViewModel;
        f(Extends<Self, FriendEntryViewModel>);
        f(Member<&Self::OnlineStatusText>);
        f(Member<&Self::IsSelected>);
        f(Member<&Self::SwitchToFriendCommand>);
    }
};

using ChatLine = std::shared_ptr<const FromLobby::ChatMessage>;

/// A line of the chat. Whoever wrote it may have another name by now.
struct ChatMessageItemViewModel final : GenericViewModel {
    explicit ChatMessageItemViewModel(ChatLine line) : Line(std::move(line)) {}

    const ChatLine Line;
    bool IsIncoming() const;
    Ref<Engine::Sprite> ProfileLevelIcon() const;
    Ref<Engine::Sprite> FlagIcon() const;
    std::string Name() const { return Line->Sender.value_or(""); }
    Color NameColor() const;
    std::string Message() const;
    std::string MessageDateString() const;

    static void Fields(auto&& f) {
        using Self = ChatMessageItemViewModel;
        f(Extends<Self, GenericViewModel>);
        f(Member<&Self::IsIncoming>);
        f(Member<&Self::ProfileLevelIcon>);
        f(Member<&Self::FlagIcon>);
        f(Member<&Self::Name>);
        f(Member<&Self::NameColor>);
        f(Member<&Self::Message>);
        f(Member<&Self::MessageDateString>);
    }
};

struct GlobalChatLanguageButtonViewModel final : GenericViewModel {
    std::string ButtonText;
    Ref<Engine::Sprite> LanguageIcon;
    bool IsActiveLanguage = false;
    Command SwitchGlobalChatLanguageSelectionCommand;

    static void Fields(auto&& f) {
        using Self = GlobalChatLanguageButtonViewModel;
        f(Extends<Self, GenericViewModel>);
        f(Member<&Self::ButtonText>);
        f(Member<&Self::LanguageIcon>);
        f(Member<&Self::IsActiveLanguage>);
        f(Member<&Self::SwitchGlobalChatLanguageSelectionCommand>);
    }
};

/// The chat with a friend, with the group, and with all who have chosen the same language. There is one, which the
/// client context keeps: it holds what the player is typing.
class ChatOverlayViewModel final : public PopUp<PopUpId::ChatOverlay>, public Game::Client::IChatOverlay {
public:
    ChatOverlayViewModel();

    // The conversation. Whoever enters one sees its newest line.

    ChatAreaType ActiveChatArea() const { return activeChatArea_; }
    void SetActiveChatArea(ChatAreaType area) { Enter(area, friendName_); }
    /// Without a name to the last friend while something is typed for him. Without such a friend to one who has
    /// written, if there is any.
    void SwitchToFriendsChat(const std::string& activeUsername);
    bool ShowGlobalSection() const { return activeChatArea_ == ChatAreaType::Global; }
    bool ShowFriendsSection() const { return activeChatArea_ == ChatAreaType::Friends; }
    bool IsInGroup() const;

    std::vector<std::shared_ptr<ChatFriendItemViewModel>> Friends;
    bool ShowNoFriendsMessage() const { return ShowFriendsSection() && Friends.empty(); }
    bool ShowChooseFriendMessage() const { return !HasAddressee() && !ShowNoFriendsMessage(); }
    int32_t FriendsNotifications() const;
    int32_t GroupNotifications() const;

    // Its lines, the oldest first

    std::vector<std::shared_ptr<ChatMessageItemViewModel>> ChatMessages;
    /// y is 0 while the newest line is seen.
    Vector2 ChatScrollPosition() const { return chatScrollPosition_; }
    void SetChatScrollPosition(Vector2 position);
    bool ShowsNewestLineOfFriend(const std::string& username) const override;
    bool ShowsNewestLineOfGroup() const override;

    // What the player writes. Each conversation keeps its own words until they are sent.

    std::string CurrentMessage() const;
    void SetCurrentMessage(const std::string& message);
    Command SendMessageCommand();
    /// The friend is offline and has no room for more lines. Nothing can be sent before the player has closed this.
    bool IsOfflineMessageLimitReached() const { return isOfflineMessageLimitReached_; }
    void SetOfflineMessageLimitReached() override { TellOfOfflineMessageLimit(true); }
    Command CloseOfflineMessageLimitReached() {
        return MakeCommand([this] { TellOfOfflineMessageLimit(false); });
    }

    // The language of the global chat (chat_languages.cpp)

    bool ShowGlobalChatLanguageSelection = false;
    std::vector<std::shared_ptr<GlobalChatLanguageButtonViewModel>> AvailableLanguages();
    Command ShowChatLanguageSelection();
    /// Its name, for the button that opens the list.
    std::string GlobalChatLanguageCode() const;
    Ref<Engine::Sprite> GlobalChatLanguageIcon() const;

    static void Fields(auto&& f) {
        using Self = ChatOverlayViewModel;
        f(Extends<Self, IPopUpViewModel>);
        f(Member<&Self::ActiveChatArea>, &Self::SetActiveChatArea);
        f(Member<&Self::ShowGlobalSection>);
        f(Member<&Self::ShowFriendsSection>);
        f(Member<&Self::IsInGroup>);
        f(Member<&Self::Friends>);
        f(Member<&Self::ShowNoFriendsMessage>);
        f(Member<&Self::ShowChooseFriendMessage>);
        f(Member<&Self::FriendsNotifications>);
        f(Member<&Self::GroupNotifications>);
        f(Member<&Self::ChatMessages>);
        f(Member<&Self::ChatScrollPosition>, &Self::SetChatScrollPosition);
        f(Member<&Self::CurrentMessage>, &Self::SetCurrentMessage);
        f(Member<&Self::SendMessageCommand>);
        f(Member<&Self::IsOfflineMessageLimitReached>);
        f(Member<&Self::CloseOfflineMessageLimitReached>);
        f(Member<&Self::ShowGlobalChatLanguageSelection>);
        f(Member<&Self::AvailableLanguages>);
        f(Member<&Self::ShowChatLanguageSelection>);
        f(Member<&Self::GlobalChatLanguageCode>);
        f(Member<&Self::GlobalChatLanguageIcon>);
    }

private:
    void OnActivate() override;
    void Enter(ChatAreaType area, const std::string& friendName);
    void FollowRename(const std::string& name, const std::string& newName);
    void FollowUsers();
    void FollowGroup();
    void ListFriends();
    void ListLines();
    bool SeesNewestLine() const { return chatScrollPosition_.Y <= 0; }
    bool IsSeenAt(ChatAreaType area) const { return IsActive() && activeChatArea_ == area && SeesNewestLine(); }
    void RenameDraft(const std::string& addressee, const std::string& newAddressee);
    void TellOfOfflineMessageLimit(bool isReached);
    void SetGlobalChatLanguage(const std::string& code);

    LobbyAgentGameClientProtocol::ChatMessageType ChatMessageType() const;
    /// Empty without a friend or group to write to.
    std::string GetChatMessageAddressee() const;
    bool HasAddressee() const { return !GetChatMessageAddressee().empty(); }
    std::vector<ChatLine> LinesOfConversation(const std::vector<std::shared_ptr<FromLobby::ChatMessage>>& heard) const;

    ChatAreaType activeChatArea_ = ChatAreaType::Friends;
    std::string friendName_;
    Vector2 chatScrollPosition_;
    std::map<std::string, std::string> drafts_;  // by addressee; those for nobody go to the next one
    bool isOfflineMessageLimitReached_ = false;
    Engine::Subscription renamed_;  // also while it is closed
};

/// Opens the overlay: at the group's chat while the player is in a group, else at the friend's. Without a name it finds
/// a friend who has written.
Command OpenFriendsChatOverlayCommand(const std::string& friendName = {});

}  // namespace Vornholt::UI
