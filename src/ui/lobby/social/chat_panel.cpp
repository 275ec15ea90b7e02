#include "ui/lobby/social/chat_panel.h"

#include "ui/lobby/screen_helpers.h"

namespace Vornholt::UI {

using Game::Client::ChatMode;
using Game::Client::ChatPanelItemViewModel;
using Game::Client::ChatPanelViewModel;

ChatRows ChatRowsOf(const std::vector<ChatPanelItemViewModel>& lines, size_t most) {
    ChatRows rows;
    for (size_t i = lines.size() - std::min(lines.size(), most); i < lines.size(); ++i) {
        const auto line = std::make_shared<FromLobby::ChatMessage>();
        line->MessageTime.Utc = lines[i].MessageTimeUTC;
        line->Sender = lines[i].Sender;
        line->Message = lines[i].Message;
        rows.push_back(std::make_shared<ChatMessageItemViewModel>(line));
    }
    return rows;
}

/// The view of the panel's layout.
struct ChatPanel final : ViewBehaviour<ChatPanelMain> {
    static void Fields(auto&& f) { f(Extends<ChatPanel, ViewBehaviour>); }
};

static_assert(Engine::Registered<ChatPanel, ChatPanelMain>);

ChatPanelMain::ChatPanelMain()
    : changed_(Model().ChatPanelViewModelChanged.Subscribe([this](ChatPanelViewModel&) { NotifyViewModelChanged(); })) {
}

ChatPanelViewModel& ChatPanelMain::Model() { return Data().ChatService().ViewModel; }

std::string ChatPanelMain::Username() const {
    if (!HasAddressee()) return {};
    return Data().ChatService().Mode == ChatMode::Group ? Strings::GroupChatName() : Model().Addressee;
}

ChatRows ChatPanelMain::Messages() const {
    return HasAddressee() ? ChatRowsOf(Model().Messages, Model().Messages.size()) : ChatRows();
}

void ChatPanelMain::SetCurrentMessage(const std::string& message) {
    Model().CurrentMessage = message;
    Model().NotifyViewModelChanged();
}

Command ChatPanelMain::SendChatMessageCommand() const {
    const auto send = [] {
        Game::Client::LobbyMainChatService& service = Data().ChatService();
        const auto sendTo = service.Mode == ChatMode::Private ? &Game::Client::LobbyMainChatService::SendPrivateMessage
                            : service.Mode == ChatMode::Group ? &Game::Client::LobbyMainChatService::SendGroupMessage
                                                              : &Game::Client::LobbyMainChatService::SendGlobalMessage;
        (service.*sendTo)(Model().CurrentMessage, Model().Addressee);
        Model().CurrentMessage.clear();
        Model().NotifyViewModelChanged();
    };
    return MakeCommand(send, [this] { return HasAddressee() && !CurrentMessage().empty(); });
}

}  // namespace Vornholt::UI
