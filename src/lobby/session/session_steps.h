#pragma once

#include <memory>

#include "client/context/i_lobby.h"
#include "engine/core/ref.h"
#include "engine/core/routine.h"
#include "game/core/engine_names.h"

// What the launcher asks of the lobby, before and after the login. Each step sends its requests and waits for the
// answers, for so many seconds at most. It must live until its routine has ended.
namespace Vornholt::Game::Client {

class LauncherPopupView;

/// Whether a client of this version may log in.
struct PreLoginCheck {
    std::shared_ptr<ILobby> Lobby;
    std::shared_ptr<FromLobby::PreLoginChecksResponse> PreLoginCheckResult = nullptr;

    /// Fails without a verdict.
    Engine::Routine RunAsync(float timeoutSec);
};

/// Fetches all that the lobby scene needs of the account and the rules.
struct AcquireSessionInformation {
    std::shared_ptr<ILobby> Lobby;
    Ref<LauncherPopupView> PopupView;
    bool IsInActiveMatch = false;

    /// When an answer is missing it never ends: it shows a pop-up whose button starts the client anew.
    Engine::Routine Run(float timeoutSec);
};

struct ReconnectToMatch {
    std::shared_ptr<ILobby> Lobby;
    bool ReconnectToActiveMatchSuccess = false;

    Engine::Routine Run(float timeoutSec);
};

struct LaunchTutorial {
    std::shared_ptr<ILobby> Lobby;
    bool LaunchTutorialSuccess = false;

    /// Every run counts, also one that fails or is abandoned: after three the tutorial no longer starts by itself.
    Engine::Routine Run(float timeoutSec);
};

}  // namespace Vornholt::Game::Client
