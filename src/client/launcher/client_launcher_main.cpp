#include "client/launcher/client_launcher_main.h"

#include "client/context/attribution_tracking_events.h"
#include "client/context/cached_prefs.h"
#include "client/context/client_configuration.h"
#include "client/context/client_context.h"
#include "client/context/i_lobby.h"
#include "client/context/logging_client_config.h"
#include "client/launcher/attribution_sdk_initializer.h"
#include "client/launcher/parse_document.h"
#include "engine/animation/animation_operation.h"
#include "engine/core/field_table.h"
#include "engine/core/scenes.h"
#include "engine/services/device.h"
#include "engine/services/http_request.h"
#include "engine/services/phone.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "game/core/loading/cached_resource_loader.h"
#include "game/core/loading/common_context.h"
#include "game/core/loading/shared_resources.h"
#include "lobby/auth/login_buttons.h"
#include "lobby/connection/lobby_client_driver.h"
#include "lobby/session/change_username.h"
#include "lobby/session/launcher_popup_view.h"
#include "lobby/session/session_steps.h"
#include "lobby/session/wait_for.h"
#include "net/common/global_statics.h"
#include "net/link/protocol_filter.h"
#include "nls/static_string_resource.h"
#include "protocol/lobby/account_information.h"
#include "protocol/lobby/local_match.h"
#include "protocol/lobby/login.h"
#include "ui/framework/interface_resources.h"
#include "ui/framework/message_pop_ups.h"
#include "ui/framework/view.h"

namespace Vornholt::Game::Client {

using Common::AuthenticationMethod;
using Common::GlobalStatics;
using Engine::Routine;
using Launcher = ClientLauncherMain;
namespace Texts = StaticStringResource;

namespace {

static_assert(Engine::Registered<ClientLauncherMain>);
const Engine::AnimationOperation retry("Retry", &ClientLauncherMain::Retry);
const Logger launcherLog = Logger::Get("ClientLauncherMain");

AuthenticationMethod StoredMethod() {
    try {
        return CachedPrefs::Authentication::StoredAuthenticationMethod();
    } catch (const std::invalid_argument&) {
        // Else every retry would fail in the same way.
        CachedPrefs::Authentication::SetStoredAuthenticationMethod(AuthenticationMethod::None);
        throw;
    }
}

bool SkipsTutorial() {
    const DataContext& data = Data();
    return CachedPrefs::Lobby::SkipTutorial() || data.AccountInformation->TutorialCompleted ||
           data.GlobalServerData->DisableTutorial;
}

void SwitchToReviewAgent() {
    ClientContext& context = Context();
    const LobbyAgentAddress& agent = Configuration().ReviewLobbyAgent;
    if (context.LobbyAgentHost == agent.Address && context.LobbyAgentPort == agent.Port)
        throw std::runtime_error("The review lobby agent refers to itself.");
    context.LobbyAgentHost = agent.Address;
    context.LobbyAgentPort = agent.Port;
    context.LobbyAgentUseSSL = agent.UseSSL;
}

}  // namespace

void Launcher::OnWake() {
    LoggingClientConfig::Install();
    // The result of a match that lost its link comes with the account, if at all: the lobby need not wait for it.
    Context().IsInRunningMatch = Context().IsReturningFromMatch = false;
    Engine::Scenes::ReleaseUnusedAssets();
    const Engine::SystemInfo& system = Engine::Device::Current().System;
    launcherLog.Info(
        Engine::Format("awake client launcher info - version: {0}, platform: {1}, device model: {2}, os: {3}",
                       Core::AppInfo::fullVersionString(), Core::EngineCompilerInfo::TargetPlatform, system.deviceModel,
                       system.operatingSystem));
    CachedPrefs::Sound::LoadFromDevice();
    Engine::PhoneServices::Current().KeepScreenOn(true);
    ClientMain::OnWake();
    assetBundleInitializer_ = Object()->GetComponent<AssetBundleInitializer>();
    if (Context().EnableProtocolLog) Net::ProtocolFilter::IsEnabled = true;
}

void Launcher::OnStart() {
    ClientMain::OnStart();
    StartRoutine(PerformLauncherSteps());
}

void Launcher::OnFrame() {
    if (ProgressBar)
        ProgressBar->SetValue(100 * (static_cast<float>(loadingStep_) + ShareOfStep()) /
                              static_cast<float>(Step::Ended));
}

float Launcher::ShareOfStep() const {
    if (loadingStep_ == Step::PreloadTanks) return preloadedShare_;
    return loadingStep_ <= Step::UpdateBundles ? assetBundleInitializer_->Progress() : 0;
}

void Launcher::Retry() {
    Context().ShortLivedLobbyLinks = 0;
    retryButton->SetActive(false);
    Engine::Scenes::LoadAsync(GlobalStatics::SceneNameLauncher);
}

void Launcher::ShowStatus(const std::string& status) {
    if (LoadingStatus) LoadingStatus->SetContent(status);
}

void Launcher::Stop(const std::string& status) {
    hasStopped_ = true;
    loadingStep_ = Step::Ended;
    ShowStatus(status);
    if (ProgressBar) ProgressBar->Object()->SetActive(false);  // full, it would say that all went well
    retryButton->SetActive(true);
}

Routine Launcher::PerformLauncherSteps() {
    static constexpr Routine (Launcher::*steps[])() = {&Launcher::LoadContent,  &Launcher::DownloadEnvironmentState,
                                                       &Launcher::PreloadTanks, &Launcher::WaitForLobby,
                                                       &Launcher::CheckVersion, &Launcher::LogIn,
                                                       &Launcher::OpenSession,  &Launcher::LoadNextScene};

    co_await Engine::EndOfFrame();
    retryButton->SetActive(false);
    ShowStatus({});
    try {
        AttributionSDKInitializer::InitializeAttributionSDK();
        for (const auto step : steps)
            if (!hasStopped_) co_await (this->*step)();
    } catch (const std::exception& failure) {
        launcherLog.Error("The start-up has failed", failure);
        Stop(Texts::ClientLauncherError(failure.what()));
    }
}

Routine Launcher::LoadContent() {
    using Error = AssetBundleInitializer::LoadingErrorType;
    AssetBundleInitializer& bundles = *assetBundleInitializer_;
    co_await bundles.DownloadAssetBundles(LoadingStatus);
    loadingStep_ = Step::UpdateBundles;
    co_await bundles.UpdateAssetBundles(LoadingStatus);
    co_await bundles.LoadAssetBundles(assetQualitySuffix);

    if (bundles.LoadingError == Error::DownloadError) {
        launcherLog.Warn(bundles.LoadingErrorMessage);
        Stop(Texts::ClientLauncherError(bundles.LoadingErrorMessage));
    } else if (bundles.LoadingError == Error::MissingAssets) {
        // No retry brings back what the installation lacks.
        hasStopped_ = true;
        loadingStep_ = Step::DownloadBundles;
        ShowStatus(Texts::IncompleteInstallation());
    }
}

Routine Launcher::DownloadEnvironmentState() {
    loadingStep_ = Step::Environment;
    if (Context().EnvironmentStateUrl.empty()) co_return;
    ShowStatus(Texts::ClientLauncherCheckingEnvironmentState());

    // A server that does not answer holds nobody up.
    const Engine::HttpRequest request(Context().EnvironmentStateUrl);
    const auto isDone = [&] { return request.IsDone(); };
    co_await WaitFor(isDone, timeOutSec);
    if (!request.IsDone()) {
        launcherLog.Warn("Timeout while downloading environment state");
    } else if (request.Succeeded() &&
               ParseDocument<Common::EnvironmentState>(request.Body(), launcherLog).MaintenanceMode) {
        Stop(Texts::ClientLauncherMaintenanceMode());
    }
}

Routine Launcher::PreloadTanks() {
    loadingStep_ = Step::PreloadTanks;
    ShowStatus(Texts::ClientLauncherLoadingAssets());
    const std::vector<std::string> tankIds = Context().SharedResources()->TankIds;
    for (const std::string& id : tankIds) {
        const auto isLoaded = [request = Context().ResourceManager().GetMapObjectSpecificationAsync(id)] {
            return request.Loaded();
        };
        co_await Engine::Until(isLoaded);
        preloadedShare_ += 1 / static_cast<float>(tankIds.size());
    }
}

Routine Launcher::WaitForLobby() {
    loadingStep_ = Step::Lobby;
    ShowStatus(Texts::ClientLauncherConnectingToLobby());
    const int32_t seconds = Configuration().LobbyConnectionRetryCount;
    const auto isConnected = [this] { return lobbyClientDriver && lobbyClientDriver->IsLobbyConnected(); };
    // A lobby that ends every link, or says something that does, would have the launcher start over for ever.
    constexpr int32_t mostShortLivedLinks = 5;
    if (Context().ShortLivedLobbyLinks < mostShortLivedLinks) {
        co_await WaitFor(isConnected, seconds);
        if (isConnected() || seconds < 1) co_return;
    }

    if (lobbyClientDriver) Engine::Destroy(lobbyClientDriver->Object());
    Stop(Texts::ClientLauncherConnectingToLobbyFailed());
}

Routine Launcher::CheckVersion() {
    using enum FromLobby::PreCheckResult;
    PreLoginCheck check{Context().Lobby()};
    co_await check.RunAsync(Configuration().AuthenticationTimeoutSec);

    switch (const auto verdict = check.PreLoginCheckResult->PreCheckResult) {
        case SUCCESS:
            break;
        case WRONG_VERSION:
        case WRONG_CONTENTVERSION:
            popupView->ShowMessage(Texts::NewVersionAvailableHeader(), Texts::NewVersionAvailable(),
                                   Texts::RedirectToAppDownloadLabel(),
                                   [] { UI::RedirectToAppDownloadCommand().Execute(); });
            Stop({});
            break;
        case MAINTENANCE:
            popupView->ShowMessage(Texts::MaintenanceMessageReadOnlyHeader(),
                                   Texts::MaintenanceMessageReadOnlyContent(),
                                   Context().NewsPageUrl.empty() ? "" : Texts::MaintenanceMessageNewsButtonContent(),
                                   [] { Engine::PhoneServices::Current().OpenAddress(Context().NewsPageUrl); });
            Stop({});
            break;
        case USE_REVIEWENVIRONMENT:
            SwitchToReviewAgent();
            hasStopped_ = true;
            ReconnectConnections();
            break;
        default:
            throw std::runtime_error(Engine::Format("prelogin check returned with an unknown result {0}.", verdict));
    }
}

Routine Launcher::LogIn() {
    if (StoredMethod() != AuthenticationMethod::None) co_await PerformSilentLogin();
    while (StoredMethod() == AuthenticationMethod::None) co_await InteractiveLogin();
    ShowStatus(Texts::LoadingStatusLoginSuccess());
}

Routine Launcher::PerformSilentLogin() {
    ShowStatus(Texts::PerformingAutoLogin());
    hasTriedLogin_ = true;
    bool isDone = false;
    const auto login = std::make_shared<BaseLoginCommand>(
        StoredMethod(), BaseLoginCommand::Setup{Context().Lobby(), popupView, [&] { isDone = true; }});
    while (!isDone) co_await login->ExecuteWithTimeout(Configuration().AuthenticationTimeoutSec);
}

Routine Launcher::InteractiveLogin() {
    ShowStatus(Texts::PerformingInteractiveLogin());
    LogAttributionTrackingEvent(AttributionTrackingEvents::AuthenticationInitiated);
    const auto isDone = std::make_shared<bool>();  // the buttons may outlive this routine
    const auto choice = std::make_shared<AuthenticatingPopupViewModel>();
    choice->LoginButtons = LoginIconViewModels::Create(Core::AppInfo::platform, Core::AppInfo::publishingType,
                                                       UI::MetaGameInterfaceResources::Instance()->LoginIcons,
                                                       {Context().Lobby(), popupView, [isDone] { *isDone = true; }});
    std::erase_if(choice->LoginButtons, [](const auto& button) { return !button->LoginCommand->CanExecute(); });

    const auto isUnderWay = [&] { return *isDone || !popupView->ShowsPopup(); };
    const auto hasOutcome = [&] { return *isDone || popupView->ShowsPopup(); };

    // A new player who can only become a guest has nothing to choose. After a sign-out or a failure he is asked.
    const bool isFirstTry = !std::exchange(hasTriedLogin_, true);
    if (isFirstTry && CachedPrefs::Authentication::GuestToken().empty() && choice->LoginButtons.size() == 1) {
        choice->LoginButtons.front()->LoginCommand->Execute();
        co_await WaitFor(hasOutcome, Configuration().AuthenticationTimeoutSec);
    }
    // A login without answer brings the choice back; its answer still counts when it comes.
    while (!*isDone) {
        if (!popupView->ShowsPopup())
            popupView->ShowPopup(*LauncherUserInterfaceResources::Instance().loginPopup, choice);
        co_await Engine::Until(isUnderWay);
        co_await WaitFor(hasOutcome, Configuration().AuthenticationTimeoutSec);
    }
    popupView->ClosePopup();
}

Routine Launcher::OpenSession() {
    AcquireSessionInformation session{Context().Lobby(), popupView};
    co_await session.Run(Configuration().SessionInfoTimeoutSec);
    // The result of a local match that ended while the lobby was away.
    if (const auto result = Context().LocalMatchResult) SendToLobby(*result);

    if (Context().ForceNameChange) {
        ForceEnterUserName nameEntry{Context().Lobby(), popupView};
        co_await nameEntry.Run(Configuration().AuthenticationTimeoutSec);
        LogAttributionTrackingEvent(AttributionTrackingEvents::AuthenticationFinished);
    }
    if (session.IsInActiveMatch) {
        ShowStatus(Texts::ReconnectingToActiveMatch());
        ReconnectToMatch reconnect{Context().Lobby()};
        co_await reconnect.Run(Configuration().ReconnectToMatchTimeoutSec);
        goesToMatch_ = reconnect.ReconnectToActiveMatchSuccess;
    }
    if (!goesToMatch_ && !SkipsTutorial()) co_await StartTutorial();
}

Routine Launcher::StartTutorial() {
    ShowStatus(Texts::StartingTutorial());
    LaunchTutorial tutorial{Context().Lobby()};
    co_await tutorial.Run(Configuration().LaunchTutorialTimeoutSec);
    goesToMatch_ = tutorial.LaunchTutorialSuccess;
    if (!goesToMatch_) popupView->ShowFailure(Texts::FailureLaunchingTutorial(), ReconnectConnections);
}

Routine Launcher::LoadNextScene() {
    loadingStep_ = Step::Ended;
    if (!goesToMatch_) ShowStatus(Texts::ClientLauncherLoadingLobby());
    co_await Engine::Scenes::LoadAsync(goesToMatch_ ? "MapLoader" : GlobalStatics::SceneNameLobby);
}

}  // namespace Vornholt::Game::Client
