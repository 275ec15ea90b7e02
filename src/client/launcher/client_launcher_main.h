#pragma once

#include <memory>
#include <string>

#include "client/context/base_client_main.h"
#include "client/launcher/asset_bundle_initializer.h"

namespace Engine {
class Slider;
class Text;
}  // namespace Engine

namespace Vornholt::Game::Client {

class LauncherPopupView;
class LobbyClientDriver;

/// The start-up, from the content to the lobby or a match. It runs anew whenever the scene "ClientLauncher" is loaded,
/// which is also how the client recovers from a lost link.
class ClientLauncherMain final : public BaseClientMain<ClientLauncherMain> {
public:
    Ref<LobbyClientDriver> lobbyClientDriver;
    Ref<Engine::Text> LoadingStatus;
    Ref<Engine::Slider> ProgressBar;  // 0 to 100; may be absent
    Ref<SceneObject> retryButton;
    Ref<LauncherPopupView> popupView;
    float timeOutSec = 3;  // for the environment state

    void Retry();

    void OnWake() override;
    void OnStart() override;
    void OnFrame() override;

    static void Fields(auto&& f) {
        f(Engine::Extends<ClientLauncherMain, ClientMain>);
        f(Member<&ClientLauncherMain::lobbyClientDriver>);
        f(Member<&ClientLauncherMain::LoadingStatus>);
        f(Member<&ClientLauncherMain::ProgressBar>);
        f(Member<&ClientLauncherMain::retryButton>);
        f(Member<&ClientLauncherMain::popupView>);
        f(Member<&ClientLauncherMain::timeOutSec>);
    }

private:
    /// How many sevenths of the progress bar lie behind.
    enum class Step { DownloadBundles, UpdateBundles, Environment = 3, PreloadTanks, Lobby, Ended = 7 };

    Engine::Routine PerformLauncherSteps();

    // A step that cannot go on calls `Stop`, or fails.
    Engine::Routine LoadContent();
    Engine::Routine DownloadEnvironmentState();
    Engine::Routine PreloadTanks();
    Engine::Routine WaitForLobby();
    Engine::Routine CheckVersion();
    Engine::Routine LogIn();
    Engine::Routine OpenSession();
    Engine::Routine LoadNextScene();

    Engine::Routine PerformSilentLogin();
    Engine::Routine InteractiveLogin();
    Engine::Routine StartTutorial();

    /// Ends the start-up with this status, and the retry button in place of the progress bar.
    void Stop(const std::string& status);
    void ShowStatus(const std::string& status);
    float ShareOfStep() const;

    Ref<AssetBundleInitializer> assetBundleInitializer_;
    Step loadingStep_ = Step::DownloadBundles;
    float preloadedShare_ = 0;
    bool hasStopped_ = false, hasTriedLogin_ = false;
    bool goesToMatch_ = false;
};

}  // namespace Vornholt::Game::Client
