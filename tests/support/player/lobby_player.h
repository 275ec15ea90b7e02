#pragma once

#include "client/context/client_context.h"
#include "client/context/navigation.h"
#include "dev/devlobby/account_store.h"
#include "support/player/test_player.h"

namespace Vornholt::UI {

/// A test player on the main screen, with the ways through the lobby that many tests go.
struct LobbyPlayer : TestPlayer {
    LobbyPlayer() { EnterLobby(); }
    /// At a lobby in another process.
    explicit LobbyPlayer(int32_t lobbyPort);

    /// As the lobby has booked it.
    Dev::Account& Account() { return Lobby().Accounts().Edit(1); }
    static ScreenId Screen() { return ClientContext::Current().ScreenSwitcher->CurrentScreen()->ScreenId(); }

    /// From the main screen, through the button of a mode, to the wait screen.
    void AskForMatch(std::string_view modeButton, const std::string& tankId);
    /// Asks for a match and reports this result at once, as the match would at its end. The lobby stays on the screen.
    void SkipToResult(Dev::FromServer::PlayerResult result);
    /// From the reward screen to the main screen, closing what celebrates.
    void CollectRewards();
};

}  // namespace Vornholt::UI
