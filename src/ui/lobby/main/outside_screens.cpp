// The screens whose one button leads out of the game: to the forum, and to the store that has a newer client.

#include "protocol/lobby/account_settings.h"
#include "ui/lobby/main/update_client_notice.h"
#include "ui/lobby/screen_helpers.h"

namespace Vornholt::UI {

struct CommunityTabViewModel final : Screen<ScreenId::CommunityScreen> {
    bool ShowTitle() const override { return false; }
    bool ShowChatButton() const override { return false; }

    /// The lobby connection opens the address that the answer brings.
    Command OpenForumCommand() const {
        return MakeCommand([] { SendToLobby(ToLobby::RequestForumToken()); });
    }

    static void Fields(auto&& f) {
        f(Extends<CommunityTabViewModel, IScreenViewModel>);
        f(Member<&CommunityTabViewModel::OpenForumCommand>);
    }
};

/// It decides nothing: its opener says all that it shows.
class UpdateClientScreenViewModel final : public Screen<ScreenId::UpdateClientScreen> {
public:
    explicit UpdateClientScreenViewModel(UpdateClientNotice notice) : notice_(std::move(notice)) {}

    std::string Title() const override { return notice_.Title; }
    bool ShowBackButton() const override { return notice_.ShowBackButton; }
    bool ShowTitle() const override { return notice_.ShowTitle; }
    bool ShowCurrencyPanel() const override { return notice_.ShowCurrencyPanel; }
    bool ShowChatButton() const override { return notice_.ShowChatButton; }
    bool Fullscreen() const override { return notice_.Fullscreen; }

    std::string ContentMessageText() const { return notice_.ContentMessageText; }
    std::string RedirectToAppDownloadLabel() const { return notice_.RedirectToAppDownloadLabel; }
    Command RedirectToAppDownloadCommand() const { return notice_.RedirectToAppDownloadCommand; }

    static void Fields(auto&& f) {
        f(Extends<UpdateClientScreenViewModel, IScreenViewModel>);
        f(Member<&UpdateClientScreenViewModel::ContentMessageText>);
        f(Member<&UpdateClientScreenViewModel::RedirectToAppDownloadLabel>);
        f(Member<&UpdateClientScreenViewModel::RedirectToAppDownloadCommand>);
    }

private:
    const UpdateClientNotice notice_;
};

namespace {
static_assert(ScreenEntry<CommunityTabViewModel>);
static_assert(ScreenEntry<UpdateClientScreenViewModel, UpdateClientNotice>);
}  // namespace

}  // namespace Vornholt::UI
