/*
 * Keeps the lobby's navigation: a stack of screens whose last one is shown, one current pop-up,
 * and a list of pop-ups that wait for their turn. While active it is registered in the client
 * context, where commands and other screens reach it. A change of screen deactivates the old top
 * before the stack changes, and activates the new top afterwards. A pop-up becomes current through
 * SetCurrentPopUp alone, and its close starts the next one that waits, one frame later. What the
 * top bar shows is read anew from the client's data at each call, so a notification is enough to
 * refresh it.
 */
#include "ui/lobby/shell/client_lobby_view_model.h"

#include <ranges>

#include "client/context/audio_controller.h"
#include "client/context/client_context.h"
#include "client/context/social/social_service.h"
#include "engine/core/field_table.h"
#include "engine/core/require.h"
#include "protocol/lobby/account_information.h"
#include "protocol/lobby/shop.h"
#include "ui/framework/message_pop_ups.h"
#include "ui/framework/screen_table.h"
#include "ui/lobby/shop/purchase.h"
#include "ui/lobby/social/chat_overlay.h"

namespace Vornholt::UI {

using Common::ShopCategory;

namespace {

static_assert(Engine::Registered<ClientLobbyViewModel>);

/// An empty one before the lobby has told of the account.
const FromLobby::AccountInformation& Account() {
    // Static, because a reference to it is returned and has to outlive the call.
    static const FromLobby::AccountInformation unknown;
    const auto& account = Data().AccountInformation;
    return account ? *account : unknown;
}

}  // namespace

// ---- Life ----

std::shared_ptr<ClientLobbyViewModel> ClientLobbyViewModel::Create(Component& routineHost,
                                                                   std::shared_ptr<ILobby> lobby,
                                                                   bool waitingForMatchResult) {
    // After a match the stack stays empty at first, and the properties of the current screen give
    // default values. The handle of the routine is kept, so that Home() can end the wait early.
    auto root = std::make_shared<ClientLobbyViewModel>(std::move(lobby));
    if (waitingForMatchResult) {
        root->timeoutRoutine_ = routineHost.StartRoutine(PushMainScreenTimeout(root.get()));
    } else {
        root->PushMainScreen();
    }
    return root;
}

void ClientLobbyViewModel::OnActivate() {
    ClientContext& context = ClientContext::Current();
    context.ScreenSwitcher = this;
    context.PopUpManager = Shared(this);
    ListenToLobby();
    if (const auto highlight = CurrentHighlight()) highlight->SetActive(true);
    NotifyViewModelChanged();  // commands that open screens can execute from now on
    if (const auto screen = CurrentScreen()) screen->NotifyViewModelChanged();
    HandleWhatWaited();
}

void ClientLobbyViewModel::OnDeactivate() {
    // The local copy keeps the pop-up alive should the member change meanwhile. The waiting ones
    // are moved out of the list before they are deactivated: if one closes by that, its handler
    // from PushPopUp erases from the emptied list and not from the one being walked.
    if (const auto popUp = currentPopUp_) popUp->Deactivate();
    // An invitation that waits for its turn is declined, too.
    for (const PendingPopUp& pending : std::exchange(pendingPopUps_, {})) pending.PopUp->Deactivate();
    if (const auto screen = CurrentScreen()) screen->Deactivate();
    // CurrentHighlight() reads the context as well, so this check has to come before it.
    if (!ClientContext::IsAvailable()) return;
    if (const auto highlight = CurrentHighlight()) highlight->SetActive(false);
    ClientContext& context = ClientContext::Current();
    if (context.ScreenSwitcher != this) return;  // the next lobby is there already
    context.ScreenSwitcher = nullptr;
    context.PopUpManager = nullptr;
}

// ---- Screens ----

std::shared_ptr<IScreenViewModel> ClientLobbyViewModel::CurrentScreen() const {
    return screens_.empty() ? nullptr : screens_.back();
}

void ClientLobbyViewModel::SwitchToScreen(std::shared_ptr<IScreenViewModel> screen) {
    Engine::Require(screen);
    LeaveScreen();
    screens_.push_back(screen);
    NotifyViewModelChanged();
    // A listener to the notification may have switched again. Then the newer screen is on top and
    // has been activated by its own call, and activating this one too would leave two active
    // screens.
    if (screen != CurrentScreen()) return;
    // Create() pushes the first main screen before the root is active, so no gifts are offered
    // from here then.
    screen->Activate();
    // Those that came with the result of a match came before there was a screen.
    if (screen->ScreenId() == UI::ScreenId::MainScreen && IsActive()) OfferGifts();
}

void ClientLobbyViewModel::PushMainScreen() { SwitchToScreen(ScreenTable::Make(UI::ScreenId::MainScreen)); }

void ClientLobbyViewModel::LeaveScreen() {
    const auto question = std::dynamic_pointer_cast<GenericMessagePopUpViewModel>(currentPopUp_);
    // Only a message with a cancel button counts as a question. A plain notice stays open over the
    // next screen.
    if (question && question->HasCancel()) question->Close();
    if (const auto screen = CurrentScreen()) screen->Deactivate();
}

// At least two screens have to be stacked at the moment of the pop, because the one below is
// activated without a null check. With two screens, a listener that goes back itself leaves one;
// popping that as well would empty the stack.
void ClientLobbyViewModel::Back() {
    if (screens_.size() < 2) return;
    OnBackButtonPressed.Raise();
    if (screens_.size() < 2) return;  // a listener has gone back itself
    LeaveScreen();
    screens_.pop_back();
    CurrentScreen()->Activate();
    NotifyViewModelChanged();
}

void ClientLobbyViewModel::Home() {
    // Only the top screen is active, so those below it can be dropped without being deactivated. A
    // main screen that is already on top is deactivated and activated again.
    LeaveScreen();
    while (!screens_.empty() && ScreenId() != UI::ScreenId::MainScreen) screens_.pop_back();
    if (screens_.empty()) {
        // Otherwise the wait for a match result would go on beside the new main screen.
        timeoutRoutine_.Stop();
        return PushMainScreen();
    }
    CurrentScreen()->Activate();
    NotifyViewModelChanged();
}

bool ClientLobbyViewModel::IsScreenOnStack(const std::function<bool(const IScreenViewModel&)>& predicate) const {
    return std::ranges::any_of(screens_, [&](const auto& screen) { return predicate(*screen); });
}

// The shown screen comes first: a stack built as A, B, C is returned as C, B, A.
std::vector<ScreenId> ClientLobbyViewModel::GetScreenStack() const {
    std::vector<UI::ScreenId> ids;
    for (auto screen = screens_.rbegin(); screen != screens_.rend(); ++screen) ids.push_back((*screen)->ScreenId());
    return ids;
}

/// A screen can change its title while it is shown.
void ClientLobbyViewModel::NotifyViewModelChanged() {
    const auto screen = CurrentScreen();
    // Remembers the title as of this notification. Other changes of the screen leave it equal and
    // do not refresh the whole shell. A new title calls this method again, which replaces the
    // subscription by one that remembers the new title.
    const auto followTitle = [this, title = Title()] {
        if (Title() != title) NotifyViewModelChanged();
    };
    titleChanged_ = screen ? screen->PropertyChanged.Subscribe(followTitle) : Engine::Subscription();
    ActivatedViewModel::NotifyViewModelChanged();
}

// ---- Pop-ups and highlights ----

void ClientLobbyViewModel::ShowPopUp(std::shared_ptr<IPopUpViewModel> popUp) {
    // Does not wait: it takes the place of the current pop-up, which is not put back into the
    // list. Those that wait keep their order.
    if (auto* audio = Game::Client::AudioController::Current()) audio->PlayShowPopupNotificationSound();
    SetCurrentPopUp(std::move(popUp));
}

void ClientLobbyViewModel::PushPopUp(std::shared_ptr<IPopUpViewModel> popUp) {
    if (IsPopUpQueueEmpty()) return SetCurrentPopUp(std::move(popUp));
    // A pop-up can close before its turn, and must not be shown after that. The subscription
    // belongs to the entry, so it ends when the entry leaves the list and popUpClosed_ takes over.
    auto closed = popUp->OnClose.Subscribe([this](IPopUpViewModel& popUp) {
        pendingPopUps_.remove_if([&](const PendingPopUp& pending) { return pending.PopUp.get() == &popUp; });
    });
    pendingPopUps_.push_back({std::move(popUp), std::move(closed)});
}

void ClientLobbyViewModel::SetCurrentPopUp(std::shared_ptr<IPopUpViewModel> popUp) {
    if (popUp == currentPopUp_) return;
    // Before the old one is deactivated: if it closes by that, this must not count as the close of
    // the current pop-up, which would clear the member and start the next one that waits.
    popUpClosed_.Reset();
    if (const auto replaced = currentPopUp_) replaced->Deactivate();
    currentPopUp_ = popUp;
    if (popUp) {
        // Subscribed before the activation, so that a pop-up that closes at once is noticed, too.
        popUpClosed_ = popUp->OnClose.Subscribe([this](IPopUpViewModel&) { OnPopUpClosed(); });
        popUp->Activate();
    }
    NotifyViewModelChanged();
}

void ClientLobbyViewModel::OnPopUpClosed() {
    SetCurrentPopUp(nullptr);
    if (!pendingPopUps_.empty()) Engine::StartDetached(ShowNextPopUp(this));
}

/// Not in the same frame: what closes a pop-up often shows another one, which would replace this one before the player
/// has seen it.
Engine::Routine ClientLobbyViewModel::ShowNextPopUp(Ref<ClientLobbyViewModel> root) {
    co_await Engine::NextFrame();
    // During the frame the root may have gone, another pop-up may have been shown, or the list may
    // have been emptied. If several closes in one frame have started several routines, the first
    // fills the place and the others find it taken.
    if (!root || root->currentPopUp_ || root->pendingPopUps_.empty()) co_return;
    // Copied before the entry goes, since the entry may hold the last reference to it.
    const auto next = root->pendingPopUps_.front().PopUp;
    root->pendingPopUps_.pop_front();
    root->SetCurrentPopUp(next);
}

std::shared_ptr<IHighlightViewModel> ClientLobbyViewModel::CurrentHighlight() const {
    return ClientContext::Current().HighlightManager.CurrentHighlight();
}

std::shared_ptr<IHighlightViewModel> ClientLobbyViewModel::CurrentPopUpHighlight() const {
    return ClientContext::Current().HighlightManager.CurrentPopUpHighlight();
}

// ---- The top bar ----

int32_t ClientLobbyViewModel::BattlePoints() const {
    return ClientContext::Current().DataServices().GetBattlePointsBalance();
}

int32_t ClientLobbyViewModel::BraskPoints() const {
    return ClientContext::Current().DataServices().GetBraskPointsBalance();
}

bool ClientLobbyViewModel::HasPremium() const {
    return LobbyAgentGameClientProtocol::AccountInformationExtensions::HasPremium(Account());
}

// A default date before the account is known.
Engine::DateTime ClientLobbyViewModel::PremiumExpiration() const { return Account().PremiumExpirationDate.Utc; }

bool ClientLobbyViewModel::IsInGroup() const { return Data().SocialService().IsInGroup(); }

int32_t ClientLobbyViewModel::ChatNotifications() const {
    const DefaultNotificationManager& badges = ClientContext::Current().NotificationManager;
    return badges.GetNotifications("Chat/Friends") + badges.GetNotifications("Chat/Group");
}

// The same condition keeps AddBattlePointsCommand() from executing: with no package on sale there
// is no list to open.
bool ClientLobbyViewModel::ShowBattlePointsInfoBox() const { return ItemsOnSale(ShopCategory::BattlePoints).empty(); }

bool ClientLobbyViewModel::ShowPremiumInfoBox() const { return ItemsOnSale(ShopCategory::Premium).empty(); }

Command ClientLobbyViewModel::OnScreenBack() {
    // The same limit as in Back(), so the button can execute only when there is a screen to return
    // to.
    return MakeCommand([this] { Back(); }, [this] { return screens_.size() > 1; });
}

Command ClientLobbyViewModel::AddBattlePointsCommand() const { return OpenBattlePointsPurchaseScreenCommand(); }

Command ClientLobbyViewModel::AddPremiumCommand() const { return OpenPremiumPurchaseScreenCommand(); }

Command ClientLobbyViewModel::OpenChatCommand() const { return OpenFriendsChatOverlayCommand(); }

Command ClientLobbyViewModel::OpenSettingsCommand() const { return OpenScreen(UI::ScreenId::SettingsScreen); }

}  // namespace Vornholt::UI
