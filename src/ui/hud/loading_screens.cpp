// The two screens between the lobby and a match. The first puts the client into match mode, the second takes it back.

#include <algorithm>

#include "client/context/client_context.h"
#include "client/context/i_lobby.h"
#include "engine/animation/animation_operation.h"
#include "engine/animation/animator.h"
#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/core/scenes.h"
#include "engine/core/time.h"
#include "engine/math/scalar.h"
#include "engine/ui/slider.h"
#include "net/common/global_statics.h"
#include "nls/static_string_resource.h"
#include "protocol/lobby/match_making.h"
#include "ui/framework/skins.h"
#include "ui/framework/view.h"
#include "ui/hud/match_loading_screen.h"

namespace Vornholt::UI {

using Engine::Routine;
using Engine::Scenes;

namespace {

/// The screen is seen before a load holds up the frames.
constexpr double pauseBeforeLoad = 0.999999;

// The caches are cleared first, because an asset they still held would count as used and outlast
// the release. The release is not awaited here, so the waking screen goes on at once.
void ReleaseLastScene() {
    GenericViewModel::ClearAssetCaches();
    Scenes::ReleaseUnusedAssets();
}

// Progress runs from 0 to 1 and the bar in whole percent, so 0.426 puts it at 43. A view without a
// bar is allowed and shows nothing.
void ShowProgress(const Engine::Operation& load, Engine::Slider* bar) {
    if (bar) bar->SetValue(float(Engine::RoundToInt(load.Progress * 100)));
}

// The name is taken by value, because the routine goes on after its caller has returned and a
// reference to the caller's temporary string would dangle. Both callers destroy their own object
// just before, so this runs detached and uses nothing of theirs.
Routine UnloadScene(std::string name) {
    co_await Scenes::ReleaseUnusedAssets();
    co_await Scenes::Unload(name);
    co_await Scenes::ReleaseUnusedAssets();
}

}  // namespace

// ---- Into the match ----

MapLoaderViewModel::MapLoaderViewModel() {
    const DataContext& data = ClientContext::Current().DataContext;
    // Without an answer, or when the player is not in it, the slots stay as MakeTeamSlots made
    // them and IsTutorial stays false.
    if (!data.MatchMakeResponse) return;
    const auto& matched = data.MatchMakeResponse->MatchedPlayers;
    const auto own = std::ranges::find(matched, data.FullUsername(), &FromLobby::MatchMakePlayer::PlayerName);
    if (own == matched.end()) return;

    ShowSlotsFor(data.MatchMakeResponse->NeededPlayers, Players);
    ShowSlotsFor(data.MatchMakeResponse->NeededPlayers, EnemyPlayers);
    // The index next names the first free slot and moves on only when one is filled. Players
    // beyond the last slot are dropped instead of being written past the end.
    const auto seat = [](const FromLobby::MatchMakePlayer& player, const PlayerSlots& slots, size_t& next) {
        if (next == slots.size()) return;
        slots[next]->Fill(player);
        slots[next++]->Show = true;
    };
    size_t friends = 0, enemies = 0;
    // The player takes slot 0 before the loop, whatever his place in the answer, because
    // SetLoadingComplete marks the front slot as his.
    seat(*own, Players, friends);
    for (const FromLobby::MatchMakePlayer& player : matched) {
        // Addresses are compared, so exactly the entry seated above is skipped. If the answer
        // lists A of the other team, then the player, then B of his own, Players becomes the
        // player and B, and EnemyPlayers becomes A.
        if (&player == &*own) continue;
        player.Team == own->Team ? seat(player, Players, friends) : seat(player, EnemyPlayers, enemies);
    }
    IsTutorial = Common::GameModeExtensions::IsTutorial(data.MatchMakeResponse->GameMode);
}

// Sets the flag and the Ready mark of the player's own slot together. Players must hold at least
// one slot.
void MapLoaderViewModel::SetLoadingComplete(bool complete) { loadingComplete_ = Players.front()->Ready = complete; }

void MapLoaderViewModel::SetPlayerLoaded(std::string_view playerName) {
    // An empty name would match the first slot whose Name is empty and mark it as ready.
    if (playerName.empty()) return;
    for (const PlayerSlots* team : {&Players, &EnemyPlayers}) {
        const auto slot = std::ranges::find(*team, playerName, &PlayerSlotViewModel::Name);
        // Not in this team, so the other one is searched. A name that neither team has changes
        // nothing.
        if (slot == team->end()) continue;
        (*slot)->Ready = true;
        return;
    }
}

void MatchLoadingScreen::OnWake() {
    ReleaseLastScene();
    viewModel_ = std::make_shared<MapLoaderViewModel>();
    // MapLoaderView may already lie in the container, and then it is used as it is. Otherwise a
    // copy is made under the container, and only the copy gets the view model.
    mapLoaderViewInstance_ = MapLoaderView;
    if (!IsAlreadyInstantiated(*MapLoaderView, MapLoaderViewContainer.Get()))
        mapLoaderViewInstance_ =
            Instantiate(*MapLoaderView->Object(), MapLoaderViewContainer.Get())->GetComponent<View>();
    mapLoaderViewInstance_->SetDataContext(viewModel_);
}

void MatchLoadingScreen::LoadMap() { StartRoutine(LoadMapAsync()); }

Routine MatchLoadingScreen::LoadMapAsync() {
    if (!viewModel_) throw std::logic_error("LoadMapAsync: viewModel not instantiated!");
    if (viewModel_->LoadingComplete()) co_return;
    co_await Engine::Seconds(pauseBeforeLoad);
    // This is tested after the pause, so a second call that was made during the pause joins the
    // load under way instead of starting another.
    if (!async_) {
        ClientContext& context = ClientContext::Current();
        // The lobby's mode and the flag change before the load starts, so whatever wakes in the
        // map's scene finds them set. The lobby may be gone, and the map is loaded all the same.
        if (context.Lobby()) context.Lobby()->SwitchToMatchMode();
        context.IsInRunningMatch = true;
        async_ = Scenes::LoadAsync(context.MapSceneName(), Engine::LoadMode::Additive);
    }
    co_await async_;
}

// Goes through two stages. While async_ is set it moves the bar, and when the load is done it
// makes the map the active scene and drops async_, which also turns IsLoading() false. The
// countdown follows only after SetMatchStartTime has marked the loading as complete; between the
// two nothing happens here.
void MatchLoadingScreen::OnFrame() {
    if (async_) {
        ShowProgress(*async_, mapLoaderViewInstance_->Object()->GetComponentInChildren<Engine::Slider>());
        if (!async_->Done) return;
        Scenes::SetActive(Scenes::Find(ClientContext::Current().MapSceneName()));
        async_ = nullptr;
    } else if (viewModel_ && viewModel_->LoadingComplete()) {
        ShowCountdown();
    }
}

void MatchLoadingScreen::ShowCountdown() {
    const double left = waitingForPlayersEnd_ ? *waitingForPlayersEnd_ - Engine::Clock::Steady() : 0;
    // Fractions are cut off, so 7.8 seconds left show as 7 and 0.4 as 0. Once the end has passed,
    // or when none is set, the text is empty.
    viewModel_->MatchStartingText = left > 0 ? StaticStringResource::LoadingScreenMatchStarting(int64_t(left)) : "";
    viewModel_->NotifyViewModelChanged();
}

void MatchLoadingScreen::SetMatchStartTime(float phaseTimeSec, float durationSec) {
    viewModel_->SetLoadingComplete(true);
    viewModel_->NotifyViewModelChanged();
    // Turns the server's phase times into a moment on the local clock, so the countdown runs on
    // without further messages. With 12 of 30 seconds gone, the end lies 18 seconds ahead.
    waitingForPlayersEnd_ = Engine::Clock::Steady() + durationSec - phaseTimeSec;
}

void MatchLoadingScreen::SetPlayerLoaded(std::string_view playerName) { viewModel_->SetPlayerLoaded(playerName); }

void MatchLoadingScreen::Close() {
    // MatchScreens calls this for each phase other than WaitingForPlayers, so it can come more
    // than once. Only the first call gets past this line and sets the trigger.
    if (std::exchange(isClosing_, true)) return;
    waitingForPlayersEnd_.reset();
    if (auto* animator = mapLoaderViewInstance_->Object()->GetComponentInChildren<Engine::Animator>())
        animator->SetTrigger("MatchWaitingFinish");
}

// Reached from the closing clip, and directly from MatchScreens when the connection is lost, where
// no clip is awaited.
void MatchLoadingScreen::UnloadMapLoader() {
    Destroy(Object());
    StartDetached(UnloadScene("MapLoader"));
}

/// Beside the view's animator, whose clips call it.
struct MatchLoadingScreenEventHandler final : Component {
    void LoadMap() {
        // Without a screen above it in the scene, the clip's call does nothing.
        if (auto* screen = Object()->GetComponentInParent<MatchLoadingScreen>()) screen->LoadMap();
    }
    void UnloadMapLoader() {
        if (auto* screen = Object()->GetComponentInParent<MatchLoadingScreen>()) screen->UnloadMapLoader();
    }

    static void Fields(auto&&) {}
};

// ---- Back to the lobby ----

/// The scene "LobbyLoader": loads the lobby behind a progress bar, and removes itself.
class LobbyLoadingScreen final : public Component {
public:
    Ref<Engine::Slider> ProgressBar;

    void OnWake() override {
        ReleaseLastScene();
        StartRoutine(LoadLobby());
    }

    // Also false during the pause before the load, when async_ is still null, so OnFrame must not
    // take it to mean that the lobby is there.
    bool IsLoading() const { return async_ != nullptr; }

    void OnFrame() override {
        if (!IsLoading()) return;
        ShowProgress(*async_, ProgressBar.Get());
        if (!async_->Done) return;
        Scenes::SetActive(Scenes::Find(Common::GlobalStatics::SceneNameLobby));
        // With async_ dropped, a further OnFrame returns at its first line and cannot close the
        // screen twice.
        async_ = nullptr;
        Close();
    }

    void Close() {
        Destroy(Object());
        StartDetached(UnloadScene("LobbyLoader"));
    }

    static void Fields(auto&& f) { f(Member<&LobbyLoadingScreen::ProgressBar>); }

private:
    Routine LoadLobby() {
        co_await Engine::Seconds(pauseBeforeLoad);
        async_ = Scenes::LoadAsync(Common::GlobalStatics::SceneNameLobby, Engine::LoadMode::Additive);
        co_await async_;
        // Before the lobby's main starts and replays what came during the match, which would else be queued again.
        // Without a lobby, which was lost meanwhile, that main leads to the launcher.
        ClientContext& context = ClientContext::Current();
        context.IsInRunningMatch = false;
        if (context.Lobby()) context.Lobby()->SwitchToLobbyMode();
    }

    std::shared_ptr<Engine::Operation> async_;
};

namespace {
static_assert(
    Engine::Registered<MapLoaderViewModel, MatchLoadingScreen, MatchLoadingScreenEventHandler, LobbyLoadingScreen>);
const Engine::AnimationOperation loadMap("LoadMap", &MatchLoadingScreenEventHandler::LoadMap);
const Engine::AnimationOperation unloadMapLoader("UnloadMapLoader", &MatchLoadingScreenEventHandler::UnloadMapLoader);
}  // namespace

}  // namespace Vornholt::UI
