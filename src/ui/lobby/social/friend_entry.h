#pragma once

#include "client/context/generic_view_model.h"
#include "client/context/social/user_data_item.h"
#include "ui/framework/entry_list.h"

namespace Engine {
class Sprite;
}

namespace Vornholt::UI {

/// One row of every list of other players: friends, requests, found ones, and those who could join the group. Its list
/// gives it the commands that it offers there; the others have no button. The row is made anew with the list when the
/// lobby tells of a change.
class FriendEntryViewModel : public GenericViewModel, public IListElement {
public:
    explicit FriendEntryViewModel(std::shared_ptr<const Game::Client::UserDataItem> user) : User(std::move(user)) {}

    const std::shared_ptr<const Game::Client::UserDataItem> User;
    std::string Name() const { return User->Username(); }
    std::string ElementId() const override { return Name(); }
    /// For a text with tags.
    std::string FormattedName() const;
    std::string Comment() const { return User->Comment(); }
    Ref<Engine::Sprite> ProfileLevelIcon() const;
    Ref<Engine::Sprite> FlagIcon() const;

    std::string Status() const;
    Color StatusTextColor() const;
    Ref<Engine::Sprite> StatusIcon() const;
    /// Unread lines of a friend.
    int32_t GetNumPendingPrivateChatMessage() const;

    Command AcceptCommand, RejectCommand, OpenChatCommand, RemoveFriendCommand;
    // Whom the player cannot invite just now has a grey button.
    Command InviteFriendCommand, InviteToGroupCommand;
    bool ShowInviteFriend() const { return InviteFriendCommand != nullptr; }
    bool ShowInviteToGroup() const { return InviteToGroupCommand != nullptr; }
    Command OpenProfileCommand() const;

    static void Fields(auto&& f) {
        using Self = FriendEntryViewModel;
        f(Extends<Self, GenericViewModel>);
        f(Member<&Self::Name>);
        f(Member<&Self::FormattedName>);
        f(Member<&Self::Comment>);
        f(Member<&Self::ProfileLevelIcon>);
        f(Member<&Self::FlagIcon>);
        f(Member<&Self::Status>);
        f(Member<&Self::StatusTextColor>);
        f(Member<&Self::StatusIcon>);
        f(Member<&Self::GetNumPendingPrivateChatMessage>);
        f(Member<&Self::AcceptCommand>);
        f(Member<&Self::RejectCommand>);
        f(Member<&Self::OpenChatCommand>);
        f(Member<&Self::RemoveFriendCommand>);
        f(Member<&Self::InviteFriendCommand>);
        f(Member<&Self::InviteToGroupCommand>);
        f(Member<&Self::ShowInviteFriend>);
        f(Member<&Self::ShowInviteToGroup>);
        f(Member<&Self::OpenProfileCommand>);
    }
};

/// Whoever is online comes first, by name, and then the others.
bool ComesFirst(const std::shared_ptr<FriendEntryViewModel>& a, const std::shared_ptr<FriendEntryViewModel>& b);

}  // namespace Vornholt::UI
