#pragma once

#include <functional>
#include <list>
#include <memory>
#include <string>
#include <vector>

#include "client/context/highlight_manager.h"
#include "client/context/i_lobby.h"
#include "client/context/navigation.h"
#include "engine/core/routine.h"
#include "engine/core/time.h"

namespace Vornholt::Game::Client {
class UserDataItem;
}

namespace Vornholt::UI {

/// The root of the lobby: the stack of screens, the pop-up with those that wait, and what the shell shows around them.
/// While it is active it is the client context's screen switcher and pop-up manager.
class ClientLobbyViewModel final : public ActivatedViewModel, public IScreenSwitcher, public IPopUpManager {
public:
    /// Begins with the main screen. After a match it begins without a screen and waits a while for the result.
    static std::shared_ptr<ClientLobbyViewModel> Create(Component& routineHost,
                                                        std::shared_ptr<Game::Client::ILobby> lobby,
                                                        bool waitingForMatchResult);
    explicit ClientLobbyViewModel(std::shared_ptr<Game::Client::ILobby> lobby) : lobby_(std::move(lobby)) {}

    std::shared_ptr<IScreenViewModel> CurrentScreen() const override;
    void Back() override;
    /// To the main screen; a new one where none is stacked.
    void Home() override;
    void SwitchToScreen(std::shared_ptr<IScreenViewModel> screen) override;
    void NotifyViewModelChanged() override;
    bool IsScreenOnStack(const std::function<bool(const IScreenViewModel&)>& predicate) const override;
    std::vector<UI::ScreenId> GetScreenStack() const override;

    void ShowPopUp(std::shared_ptr<IPopUpViewModel> popUp) override;
    void PushPopUp(std::shared_ptr<IPopUpViewModel> popUp) override;
    bool IsPopUpQueueEmpty() const override { return !currentPopUp_ && pendingPopUps_.empty(); }
    std::shared_ptr<IPopUpViewModel> GetActivePopup() const override { return currentPopUp_; }

    // What the current screen wants of the shell.
    UI::ScreenId ScreenId() const { return OfScreen(&IScreenViewModel::ScreenId); }
    std::string Title() const { return OfScreen(&IScreenViewModel::Title); }
    bool ShowTitle() const { return OfScreen(&IScreenViewModel::ShowTitle); }
    bool ShowBackButton() const { return screens_.size() > 1 && OfScreen(&IScreenViewModel::ShowBackButton); }
    bool ShowCurrencyPanel() const { return OfScreen(&IScreenViewModel::ShowCurrencyPanel); }
    bool ShowChatButton() const { return OfScreen(&IScreenViewModel::ShowChatButton); }
    bool ShowSettingsButton() const { return ScreenId() == UI::ScreenId::MainScreen; }
    bool Fullscreen() const { return OfScreen(&IScreenViewModel::Fullscreen); }
    std::shared_ptr<IHighlightViewModel> CurrentHighlight() const;
    std::shared_ptr<IHighlightViewModel> CurrentPopUpHighlight() const;

    // The account
    int32_t BattlePoints() const;
    int32_t BraskPoints() const;
    bool HasPremium() const;
    Engine::DateTime PremiumExpiration() const;
    bool IsInGroup() const;
    int32_t ChatNotifications() const;
    bool ShowBattlePointsInfoBox() const;
    bool ShowPremiumInfoBox() const;
    /// He has premium time, or can buy it.
    bool ShowPremium() const { return HasPremium() || !ShowPremiumInfoBox(); }

    Command OnScreenBack();
    Command AddBattlePointsCommand() const;
    Command AddPremiumCommand() const;
    Command OpenChatCommand() const;
    Command OpenSettingsCommand() const;

    static void Fields(auto&& f) {
        using Self = ClientLobbyViewModel;
        f(Extends<Self, ActivatedViewModel>);
        f(Member<&Self::CurrentScreen>);
        f(Member<&Self::currentPopUp_>);
        f(Member<&Self::CurrentHighlight>);
        f(Member<&Self::CurrentPopUpHighlight>);
        f(Member<&Self::ScreenId>);
        f(Member<&Self::Title>);
        f(Member<&Self::ShowTitle>);
        f(Member<&Self::ShowBackButton>);
        f(Member<&Self::ShowCurrencyPanel>);
        f(Member<&Self::ShowChatButton>);
        f(Member<&Self::ShowSettingsButton>);
        f(Member<&Self::Fullscreen>);
        f(Member<&Self::BattlePoints>);
        f(Member<&Self::BraskPoints>);
        f(Member<&Self::HasPremium>);
        f(Member<&Self::PremiumExpiration>);
        f(Member<&Self::IsInGroup>);
        f(Member<&Self::ChatNotifications>);
        f(Member<&Self::ShowBattlePointsInfoBox>);
        f(Member<&Self::ShowPremiumInfoBox>);
        f(Member<&Self::ShowPremium>);
        f(Member<&Self::OnScreenBack>);
        f(Member<&Self::AddBattlePointsCommand>);
        f(Member<&Self::AddPremiumCommand>);
        f(Member<&Self::OpenChatCommand>);
        f(Member<&Self::OpenSettingsCommand>);
    }

private:
    template <class T>
    T OfScreen(T (IScreenViewModel::*property)() const) const {
        return screens_.empty() ? T() : (*screens_.back().*property)();
    }

    void OnActivate() override;
    void OnDeactivate() override;
    void PushMainScreen();
    /// Deactivates the current screen. What it has asked goes with it, and nothing is bought over the next page.
    void LeaveScreen();
    void SetCurrentPopUp(std::shared_ptr<IPopUpViewModel> popUp);
    void OnPopUpClosed();
    static Engine::Routine ShowNextPopUp(Ref<ClientLobbyViewModel> root);

    // client_lobby_reactions.cpp
    void ListenToLobby();
    void HandleWhatWaited();
    static Engine::Routine PushMainScreenTimeout(Ref<ClientLobbyViewModel> root);
    void OnMatchFinished(const std::shared_ptr<FromLobby::MatchFinished>& result);
    /// Also when he is on his main screen by then.
    void TellOfLostMatch(const std::shared_ptr<FromLobby::MatchFinished>& result);
    void OfferGifts();

    const std::shared_ptr<Game::Client::ILobby> lobby_;
    std::vector<std::shared_ptr<IScreenViewModel>> screens_;  // the last one is shown
    Engine::Subscription titleChanged_;
    std::shared_ptr<IPopUpViewModel> currentPopUp_;
    Engine::Subscription popUpClosed_;
    struct PendingPopUp {
        std::shared_ptr<IPopUpViewModel> PopUp;
        Engine::Subscription Closed;
    };
    std::list<PendingPopUp> pendingPopUps_;
    Engine::RoutineHandle timeoutRoutine_;
    bool gaveUpOnMatchResult_ = false;
    std::weak_ptr<IPopUpViewModel> lostMatchNotice_;
};

}  // namespace Vornholt::UI
