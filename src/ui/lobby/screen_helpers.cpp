#include "ui/lobby/screen_helpers.h"

#include "client/context/cached_prefs.h"
#include "client/context/client_context.h"
#include "client/context/i_lobby.h"
#include "client/context/lobby_shell.h"
#include "engine/core/require.h"

namespace Vornholt::UI {

namespace {

GenericMessagePopUpViewModel::Callback CloseAnd(std::function<void()> action) {
    return [action = std::move(action)](GenericMessagePopUpViewModel& popUp) {
        popUp.Close();
        if (action) action();
    };
}

}  // namespace

Game::Client::DataContextServiceImpl& Records() { return Context().DataServices(); }
ILobby& Lobby() { return Engine::Require(Context().Lobby()); }
IScreenSwitcher& Screens() { return Engine::Require(Context().ScreenSwitcher); }

void ShowError(NLS::StaticString header, NLS::StaticString text, std::function<void()> afterwards) {
    ShowPopUp(std::make_shared<ErrorMessagePopUpViewModel>(header(), text(), Strings::GenericPopUpPositiveButtonOK(),
                                                           CloseAnd(std::move(afterwards))));
}

void AskYesOrNo(NLS::StaticString title, const std::string& question, std::function<void()> onYes,
                std::function<void()> onNo) {
    ShowPopUp(std::make_shared<GenericMessagePopUpViewModel>(
        title(), question, Strings::GenericPopUpPositiveButtonYes(), CloseAnd(std::move(onYes)),
        Strings::GenericPopUpNegativeButtonNo(), CloseAnd(std::move(onNo))));
}

std::optional<std::string> ChosenDesignOf(std::string_view tankId) {
    for (const Game::Client::TankDesign& design : CachedPrefs::Lobby::SelectedTankDesignIds())
        if (design.TankId == tankId) return design.SkinId;
    return {};
}

std::string DesignOf(std::string_view tankId) {
    if (tankId.empty()) return {};
    const auto chosen = ChosenDesignOf(tankId);
    return chosen ? *chosen : Records().GetDefaultSkinForTank(tankId);
}

float ShareOf(int64_t part, int64_t whole) { return whole == 0 ? 0 : float(part) / float(whole); }

Engine::Routine Every(float seconds, std::weak_ptr<GenericViewModel> screen, std::function<void()> act) {
    while (!screen.expired()) {
        co_await Engine::Seconds(seconds);
        if (const auto alive = screen.lock()) act();
    }
}

Engine::Routine PingLobby() {
    while (true) {
        if (const auto& lobby = Context().Lobby()) lobby->SendPing();
        co_await Engine::Seconds(1);
    }
}

void StartLobbyTutorials() {
    const auto& start = Game::Client::LobbyShell::Current().StartTutorials;
    auto* lobby = dynamic_cast<Engine::Component*>(Game::Client::ILobbyMain::Find());
    if (start && lobby) lobby->StartRoutine(start());
}

}  // namespace Vornholt::UI
