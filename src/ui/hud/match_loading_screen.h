#pragma once

#include <optional>

#include "engine/core/component.h"
#include "ui/hud/player_slot_view_model.h"

namespace Engine {
class Operation;
}

namespace Vornholt::UI {

class View;

/// The two teams of the match that the lobby's last answer has named.
class MapLoaderViewModel final : public GenericViewModel {
public:
    MapLoaderViewModel();

    /// The player himself is the first of his team.
    PlayerSlots Players = MakeTeamSlots(), EnemyPlayers = MakeTeamSlots();
    bool IsTutorial = false;
    std::string MatchStartingText;

    /// The map is there, and the game server waits for the others.
    bool LoadingComplete() const { return loadingComplete_; }
    void SetLoadingComplete(bool complete);
    bool IsLoading() const { return !loadingComplete_; }
    void SetPlayerLoaded(std::string_view playerName);

    static void Fields(auto&& f) {
        using Self = MapLoaderViewModel;
        f(Extends<Self, GenericViewModel>);
        f(Member<&Self::Players>);
        f(Member<&Self::EnemyPlayers>);
        f(Member<&Self::IsTutorial>);
        f(Member<&Self::MatchStartingText>);
        f(Member<&Self::LoadingComplete>);
        f(Member<&Self::IsLoading>);
    }

private:
    bool loadingComplete_ = false;
};

/// The scene "MapLoader": it covers the screen while the map loads behind it, and until the match begins. The clips of
/// its view begin the load and end the screen.
class MatchLoadingScreen final : public Component {
public:
    Ref<View> MapLoaderView;
    Ref<SceneObject> MapLoaderViewContainer;

    void LoadMap();
    bool IsLoading() const { return async_ != nullptr; }

    // What the match client hears from the game server.
    void SetMatchStartTime(float phaseTimeSec, float durationSec);
    void SetPlayerLoaded(std::string_view playerName);
    /// Starts the closing clip, once.
    void Close();

    void UnloadMapLoader();

    void OnWake() override;
    void OnFrame() override;

    static void Fields(auto&& f) {
        f(Member<&MatchLoadingScreen::MapLoaderView>);
        f(Member<&MatchLoadingScreen::MapLoaderViewContainer>);
    }

private:
    Engine::Routine LoadMapAsync();
    void ShowCountdown();

    Ref<View> mapLoaderViewInstance_;
    std::shared_ptr<MapLoaderViewModel> viewModel_;
    std::optional<double> waitingForPlayersEnd_;  // on the steady clock
    std::shared_ptr<Engine::Operation> async_;
    bool isClosing_ = false;
};

}  // namespace Vornholt::UI
