#include "client/context/data_context.h"
#include "engine/core/field_table.h"
#include "game/core/visuals/markers.h"
#include "protocol/lobby/match_making.h"
#include "protocol/match/server_to_client/match_flow.h"
#include "ui/hud/game_time_display.h"
#include "ui/hud/hud_context.h"
#include "ui/hud/hud_manager.h"
#include "ui/hud/match_loading_screen.h"
#include "ui/hud/match_summary.h"

namespace Vornholt::UI {

using Common::ServerMapState;
using Common::Team;

namespace {

/// Leads the screens before and after the battle as the match goes on: the loading screen, which lies in a scene of its
/// own, and the summary.
class MatchScreens final : public Component {
public:
    void OnStart() override {
        Game::Client::ClientMapService& match = MatchClient();
        match.OnMessage<FromServer::PlayerLoadingState>().Add(this, &MatchScreens::ShowLoadedPlayers);
        match.OnMessage<FromServer::StartPhase>().Add(this, &MatchScreens::ShowPhase);
        match.OnConnectionLost.Add(this, &MatchScreens::RemoveLoadingScreen);
        match.OnMatchOver.Add(this, &MatchScreens::ShowEnd);
    }

private:
    /// None once it is gone.
    static MatchLoadingScreen* LoadingScreen() { return SceneObject::FindComponent<MatchLoadingScreen>(); }

    void ShowLoadedPlayers(const FromServer::PlayerLoadingState& message) {
        loadedPlayers_ = message.LoadedPlayers.size();
        if (MatchLoadingScreen* screen = LoadingScreen()) {
            for (const std::string& player : message.LoadedPlayers) screen->SetPlayerLoaded(player);
        }
    }

    void ShowPhase(const FromServer::StartPhase& message) {
        MatchLoadingScreen* screen = LoadingScreen();
        if (!screen) return;
        if (message.Phase == ServerMapState::WaitingForPlayers) {
            screen->SetMatchStartTime(message.PhaseTimeSec, message.PhaseDurationSec);
        } else {
            screen->Close();
        }
    }

    /// It would cover the message that tells of the loss.
    void RemoveLoadingScreen() {
        if (MatchLoadingScreen* screen = LoadingScreen()) screen->UnloadMapLoader();
    }

    void ShowEnd(Team winner) {
        HudManager::Current().CloseAllPopUps();
        const bool isTutorial = MatchClient().GameMode() == Common::GameMode::Tutorial1;
        const bool isDecided = Common::Teams::IsPlayerTeam(winner);
        if (isTutorial && !isDecided) return;  // he has skipped it, and is on his way to the lobby
        if (isTutorial) winner = Team::Team01;

        const auto& matchMaking = Data().MatchMakeResponse;
        MatchSummary& summary = MatchSummary::Current();
        if (isDecided) {
            summary.SetWinningTeam(winner);
            summary.SetMatchDuration(GameTimeDisplay::GetGameTime());
        } else if (matchMaking && loadedPlayers_ < matchMaking->MatchedPlayers.size()) {
            summary.SetMissingPlayers();
        } else {
            summary.SetMatchAborted();
        }
        HudManager::Current().PlayEndMatch(FocusFor(winner));
    }

    /// Where the camera goes at the end, or none.
    static SceneObject* FocusFor(Team winner) {
        for (const auto* point : SceneObject::FindComponents<Game::Core::CameraPoint>()) {
            if (point->WinningTeam == winner) return point->Object();
        }
        return nullptr;
    }

    size_t loadedPlayers_ = 0;
};

static_assert(Engine::Registered<MatchScreens>);

}  // namespace

}  // namespace Vornholt::UI
