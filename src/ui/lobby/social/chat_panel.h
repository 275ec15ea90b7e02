#pragma once

#include "client/context/social/chat_service.h"
#include "ui/framework/view.h"
#include "ui/lobby/social/chat_overlay.h"

namespace Vornholt::UI {

using ChatRows = std::vector<std::shared_ptr<ChatMessageItemViewModel>>;
/// The newest lines of a conversation.
ChatRows ChatRowsOf(const std::vector<Game::Client::ChatPanelItemViewModel>& lines, size_t most);

/// A conversation as a part of a screen, which chooses it with the `Restore…` functions of the chat service. The layout
/// is UserInterface/Lobby/ChatPanel.
class ChatPanelMain final : public GenericViewModel {
public:
    ChatPanelMain();

    /// Without one there is nothing to see or to write.
    bool HasAddressee() const { return !Model().Addressee.empty(); }
    Ref<Engine::Sprite> AvatarImage() const { return HasAddressee() ? Model().AvatarImage : nullptr; }
    /// The other player, or the word for the group.
    std::string Username() const;
    std::string UserComment() const { return HasAddressee() ? Model().AddresseeComent : ""; }
    ChatRows Messages() const;
    std::string CurrentMessage() const { return Model().CurrentMessage; }
    void SetCurrentMessage(const std::string& message);
    Command SendChatMessageCommand() const;

    static void Fields(auto&& f) {
        using Self = ChatPanelMain;
        f(Extends<Self, GenericViewModel>);
        f(Member<&Self::HasAddressee>);
        f(Member<&Self::AvatarImage>);
        f(Member<&Self::Username>);
        f(Member<&Self::UserComment>);
        f(Member<&Self::Messages>);
        f(Member<&Self::CurrentMessage>, &Self::SetCurrentMessage);
        f(Member<&Self::SendChatMessageCommand>);
    }

private:
    static Game::Client::ChatPanelViewModel& Model();

    Engine::Subscription changed_;
};

}  // namespace Vornholt::UI
