/*
 * Takes the test player through the lobby by its buttons, and sends messages directly where a test
 * needs no played match. The steps build on each other: each waits for the screen or the answer
 * that the next one needs.
 */
#include "support/player/lobby_player.h"

#include "client/context/client_configuration.h"
#include "client/context/i_lobby.h"
#include "protocol/lobby/local_match.h"
#include "protocol/lobby/match_making.h"

namespace Vornholt::UI {

LobbyPlayer::LobbyPlayer(int32_t lobbyPort) {
    // The lobby is stopped first, and the port is set before EnterLobby, which is to connect to
    // the other process.
    StopLobby();
    KeepsRealTime = true;
    Configuration().PublicLobbyAgents.at(0).Port = lobbyPort;
    EnterLobby();
}

void LobbyPlayer::AskForMatch(std::string_view modeButton, const std::string& tankId) {
    Tap(modeButton);
    Tap("Tanks/" + tankId);
    WaitFor("TankInfo");
    Tap("StartButton");
}

void LobbyPlayer::SkipToResult(Dev::FromServer::PlayerResult result) {
    ClientContext& context = ClientContext::Current();
    // The handler writes into the local `result`, so the subscription must not outlive this call.
    // It is made before the request is sent, so that the answer cannot be missed.
    const auto answers = context.DataContext.MatchMakeResponse.Subscribe(
        [&](const auto& response) { result.PlayerToken = response->OneTimeToken; });
    ToLobby::RequestMatch request("Tank024", Common::Team::Team01);
    request.SelectedGameMode = Common::GameMode::Solo;
    SendToLobby(request);
    WaitUntil([&] { return result.PlayerToken.has_value(); }, 10, "the match");

    Dev::FromServer::MatchResult match;
    match.PlayerResults = {result};
    SendToLobby(ToLobby::LocalMatchResult(Dev::Share(match)));
    WaitFor("MatchReward");
}

void LobbyPlayer::CollectRewards() {
    WaitFor("MatchReward", 20);
    Wait(0.1f);
    // With the level-up overlay already open, the skip button is left alone and the overlay is
    // closed instead.
    if (Sees("SkipButton") && !Sees("LevelUpOverlay")) Tap("SkipButton");
    if (Sees("LevelUpOverlay")) Tap("LevelUpOverlay");
    Tap("CollectButton");
    WaitUntil([this] { return Sees("ContinueButton") || Sees("MainScreen"); });
    if (Sees("ContinueButton")) Tap("ContinueButton");
    WaitFor("MainScreen");
}

}  // namespace Vornholt::UI
