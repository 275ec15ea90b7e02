#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/core/routine.h"
#include "net/common/match.h"

namespace Vornholt::UI {
class IPopUpViewModel;
class IScreenViewModel;
}  // namespace Vornholt::UI

// What the lobby connection and the social service need of the layers above them.
namespace Vornholt::Game::Client {

struct InterfaceSettings;

/// The main component of the scene "ClientLobby".
struct ILobbyMain {
    virtual ~ILobbyMain() = default;

    /// Null outside the lobby.
    static ILobbyMain* Find();

    /// Replaces the one that was scheduled before.
    virtual void ScheduleNewSeasonNotification(double hours) = 0;
    virtual void RemoveNewSeasonNotificationScheduler() = 0;
};

/// The chat overlay. A line that the player sees arrive gets no badge.
struct IChatOverlay {
    virtual ~IChatOverlay() = default;

    // Whether it is open at that conversation, and scrolled to its newest line.
    virtual bool ShowsNewestLineOfFriend(const std::string& username) const = 0;
    virtual bool ShowsNewestLineOfGroup() const = 0;
    virtual void SetOfflineMessageLimitReached() = 0;
};

/// The pop-up that offers a group invitation.
struct IGroupInvitationPopUp {
    virtual ~IGroupInvitationPopUp() = default;
    virtual const std::string& Inviter() const = 0;
};

/// Each entry is filled, from a static object, by the source file that has the pop-up or screen. An empty one shows
/// nothing.
struct LobbyShell {
    static LobbyShell& Current();

    /// The colours of the user interface's resources.
    std::function<const InterfaceSettings&()> Interface;
    /// A message with one button that closes it.
    std::function<std::shared_ptr<UI::IPopUpViewModel>(std::string title, std::string text, bool isError)> MessagePopUp;
    /// The modal pop-up that also works during a match.
    std::function<void(const std::string& text)> ShowModalFailure;
    /// Listens for `BuyOfferResult` from the moment it is made, and even after another pop-up has replaced it. The
    /// screen, if any, is opened after a success.
    std::function<std::shared_ptr<UI::IPopUpViewModel>(std::shared_ptr<UI::IScreenViewModel>)> WaitForPurchasePopUp;
    /// Makes a pop-up that is an `IGroupInvitationPopUp` as well.
    std::function<std::shared_ptr<UI::IPopUpViewModel>(std::string inviter)> GroupInvitationPopUp;
    std::function<void(Common::GameMode)> OpenTankPicking;
    /// The guided tutorials that are due when the player enters the lobby.
    std::function<Engine::Routine()> StartTutorials;

    /// Shows a `MessagePopUp` as a notice; nothing while there is no pop-up manager.
    void ShowMessage(std::string title, std::string text, bool isError) const;
};

}  // namespace Vornholt::Game::Client
