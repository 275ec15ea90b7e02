#pragma once

#include <functional>
#include <memory>
#include <string>
#include <type_traits>
#include <vector>

#include "client/context/generic_view_model.h"
#include "engine/core/enum.h"

namespace Engine {
class Routine;
}

// The lobby shows one screen and at most one pop-up. Each is a view model; its id chooses the layout,
// UserInterface/Screens/<id> or UserInterface/PopUps/<id>.
namespace Vornholt::UI {

ENUM(ScreenId, int32_t, None, ExampleA, ExampleB, VornholtShop, MainScreen, PurchaseTankScreen, GenericSelectionScreen,
     TankPickingScreen, PurchaseConfirmationScreen, AddFriendsScreen, TankInventoryDetailScreen, WaitForMatch,
     UpgradeCustomizationScreen = 13, ProfileScreen, GenericPurchaseScreen, SettingsScreen, MatchReward,
     TankDesignPickingScreen, NewsDetail, DroneModelPickingScreen, TankInventoryScreen, RewardsScreen,
     FriendsManagementScreen, CommunityScreen, NewsScreen, LeaderboardScreen, LeaderboardSoloScreen,
     LeaderboardPvpScreen, GameModeSelection, DroneConfigScreen, MissionScreen, MissionProgressScreen,
     UpdateClientScreen);

ENUM(PopUpId, int32_t, None, ConnectingToLobby, PleaseWait, GenericMessage, ReconnectMatch, StartTutorial,
     ChangeUsername, UpgradeComponent, RewardPopUp, ChangeDroneName, InitialUpgradeComponent,
     GenericMessageWithBackground, TutorialGiftPopUp, ChatOverlay, SupplyDrop, PlayerProfile, SkillUpgrade, Story,
     InstallModule, InstallModuleConfirmation, RemoveModuleConfirmation, RemoveComponent, TeamSelection, PlayerLevelUp,
     RewardRanks, ChangeFlag, GroupInvitationConfirmation, TankProgression, AndroidStoreRating, AccountConflictWarning,
     AccountConflictConfirmation, AccountConflictConfirmOverride, ContactSupport);

/// What is active exactly while the player sees it. It listens to the lobby from `OnActivate` on.
class ActivatedViewModel : public GenericViewModel {
public:
    bool IsActive() const { return isActive_; }
    void Activate() {
        isActive_ = true;
        OnActivate();
    }
    void Deactivate() {
        isActive_ = false;
        whileActive_.clear();
        deactivated_.Raise();
        OnDeactivate();
    }

    static void Fields(auto&& f) {
        f(Extends<ActivatedViewModel, GenericViewModel>);
        f(Member<&ActivatedViewModel::IsActive>);
    }

protected:
    virtual void OnActivate() {}
    virtual void OnDeactivate() {}

    /// Listens until the next `Deactivate`: `WhileActive(Data().ShopData, [this](const auto& data) { … })`, or without
    /// parameters. A failure of the listener is logged; the one who raises the event, as a rule the link to the lobby,
    /// does not suffer from it.
    template <class Event, class Listener>
    void WhileActive(Event& event, Listener listener) {
        whileActive_.push_back(event.Subscribe([this, listener](auto&&... arguments) {
            const auto alive = weak_from_this().lock();  // the listener may close it
            Engine::Guarded([&] {
                if constexpr (std::is_invocable_v<const Listener&>)
                    listener();
                else
                    listener(arguments...);
            });
        }));
    }
    /// Announces a change whenever one of the events comes, until the next `Deactivate`.
    template <class... Events>
    void RefreshOn(Events&... events) {
        (WhileActive(events, [this](auto&&...) { RefreshOnceAFrame(); }), ...);
    }
    /// Announces the first change at once, and those that follow in the same frame together in the next one: the lobby
    /// may tell of many players at a time.
    void RefreshOnceAFrame();

private:
    friend class PendingRequest;

    static Engine::Routine AnnounceChanges(Ref<ActivatedViewModel> self);

    bool isActive_ = false;
    bool hasChanged_ = false, isAnnouncing_ = false;
    std::vector<Engine::Subscription> whileActive_;
    Engine::Event<> deactivated_;
};

class IScreenViewModel : public ActivatedViewModel {
public:
    virtual UI::ScreenId ScreenId() const = 0;
    /// In the player's language.
    virtual std::string Title() const { return {}; }

    // What the shell shows around the screen.
    virtual bool ShowBackButton() const { return true; }
    virtual bool ShowTitle() const { return true; }
    virtual bool ShowCurrencyPanel() const { return true; }
    virtual bool ShowChatButton() const { return true; }
    /// Whether the screen takes the room of the shell's top bar too.
    virtual bool Fullscreen() const { return false; }

    /// Whether the back key leaves it. A screen with a close button of its own says so here.
    virtual bool CanBeLeft() const { return ShowBackButton(); }

    static void Fields(auto&& f) {
        f(Extends<IScreenViewModel, ActivatedViewModel>);
        f(Member<&IScreenViewModel::ScreenId>);
        f(Member<&IScreenViewModel::Title>);
        f(Member<&IScreenViewModel::ShowBackButton>);
        f(Member<&IScreenViewModel::ShowTitle>);
        f(Member<&IScreenViewModel::ShowCurrencyPanel>);
        f(Member<&IScreenViewModel::ShowChatButton>);
        f(Member<&IScreenViewModel::Fullscreen>);
    }
};

class IPopUpViewModel : public ActivatedViewModel {
public:
    virtual UI::PopUpId PopUpId() const = 0;

    /// Asks the manager that shows it to hide it.
    virtual void Close();
    Engine::Event<IPopUpViewModel&> OnClose;
    virtual Command CloseCommand();

    static void Fields(auto&& f) {
        f(Extends<IPopUpViewModel, ActivatedViewModel>);
        f(Member<&IPopUpViewModel::PopUpId>);
        f(Member<&IPopUpViewModel::CloseCommand>);
    }
};

/// What a screen or pop-up derives from. It names its id here and nowhere else, and lists `IScreenViewModel` or
/// `IPopUpViewModel` as its base:
///
///     class ProfileScreenViewModel final : public Screen<ScreenId::ProfileScreen> {
template <ScreenId id, class Base = IScreenViewModel>
class Screen : public Base {
public:
    static constexpr UI::ScreenId Id = id;
    UI::ScreenId ScreenId() const final { return id; }
    using Base::Base;
};

template <PopUpId id, class Base = IPopUpViewModel>
class PopUp : public Base {
public:
    static constexpr UI::PopUpId Id = id;
    UI::PopUpId PopUpId() const final { return id; }
    using Base::Base;
};

/// A stack of screens; the top one is shown and active.
struct IScreenSwitcher {
    virtual ~IScreenSwitcher() = default;

    Engine::Event<> OnBackButtonPressed;

    /// Null when the stack is empty.
    virtual std::shared_ptr<IScreenViewModel> CurrentScreen() const = 0;
    /// The last screen stays.
    virtual void Back() = 0;
    virtual void Home() = 0;
    virtual void SwitchToScreen(std::shared_ptr<IScreenViewModel> screen) = 0;
    virtual bool IsScreenOnStack(const std::function<bool(const IScreenViewModel&)>& predicate) const = 0;
    /// The top one first.
    virtual std::vector<ScreenId> GetScreenStack() const = 0;
};

struct IPopUpManager {
    virtual ~IPopUpManager() = default;

    /// Replaces the one that is shown.
    virtual void ShowPopUp(std::shared_ptr<IPopUpViewModel> popUp) = 0;
    /// Waits until no other one is shown; one that closes meanwhile never is. Without a queue it is shown at once.
    virtual void PushPopUp(std::shared_ptr<IPopUpViewModel> popUp) { ShowPopUp(std::move(popUp)); }
    /// For what comes unasked: it replaces nothing but the chat overlay, which keeps its text.
    void ShowNotice(std::shared_ptr<IPopUpViewModel> popUp);
    /// None is shown and none waits.
    virtual bool IsPopUpQueueEmpty() const = 0;
    virtual std::shared_ptr<IPopUpViewModel> GetActivePopup() const = 0;
};

}  // namespace Vornholt::UI
