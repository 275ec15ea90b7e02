#pragma once

#include <memory>

#include "client/context/base_client_main.h"
#include "client/context/lobby_shell.h"

namespace Vornholt::UI {
class ClientLobbyViewModel;
class ViewPresenterControl;
}  // namespace Vornholt::UI

namespace Vornholt::Game::Client {

/// Opens the lobby, after the start-up and after each match. Without a link to the lobby agent it goes back to the
/// launcher.
class ClientLobbyMain final : public BaseClientMain<ClientLobbyMain>, public ILobbyMain {
public:
    Ref<UI::ViewPresenterControl> LobbyView;

    void ScheduleNewSeasonNotification(double hours) override;
    void RemoveNewSeasonNotificationScheduler() override { seasonScheduler_.Stop(); }

    void OnWake() override;
    void OnStart() override;
    void OnPause(bool paused) override;
    void OnLowMemory() override;
    void OnDestroy() override;

    static void Fields(auto&& f) {
        f(Engine::Extends<ClientLobbyMain, ClientMain>);
        f(Member<&ClientLobbyMain::LobbyView>);
    }

private:
    std::shared_ptr<UI::ClientLobbyViewModel> lobbyViewModel_;
    Engine::RoutineHandle seasonScheduler_;
};

}  // namespace Vornholt::Game::Client
