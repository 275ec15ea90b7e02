// The test player's world: the lobby, the application, time, and the log.
#include "support/player/test_player.h"

#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <thread>

#include "client/context/analytics.h"
#include "client/context/auto_quality_settings.h"
#include "client/context/cached_prefs.h"
#include "client/context/client_configuration.h"
#include "client/context/client_context.h"
#include "client/context/i_lobby.h"
#include "client/context/navigation.h"
#include "dev/devlobby/account_store.h"
#include "engine/assets/resources.h"
#include "engine/core/culture.h"
#include "engine/core/engine_log.h"
#include "engine/core/log_outputs.h"
#include "engine/core/loop.h"
#include "engine/core/require.h"
#include "engine/core/scene_object.h"
#include "engine/device/window.h"
#include "engine/input/input.h"
#include "engine/render/screen.h"
#include "engine/services/device.h"
#include "engine/services/phone.h"
#include "engine/services/preferences.h"
#include "engine/services/secret_store.h"
#include "game/client/client_map_main.h"
#include "game/client/client_map_service.h"
#include "game/core/loading/common_context.h"
#include "game/server/server_context.h"
#include "lobby/auth/login_commands.h"
#include "lobby/auth/sign_in_services.h"
#include "lobby/connection/lobby_client_driver.h"
#include "lobby/connection/lobby_connection.h"
#include "lobby/session/launcher_popup_view.h"
#include "lobby/session/session_steps.h"
#include "net/link/generic_client.h"
#include "net/link/intern_connection.h"
#include "nls/nls_adapter.h"
#include "nls/static_string_resource.h"
#include "protocol/lobby/connection.h"
#include "protocol/lobby/match_making.h"

namespace Vornholt::Game::Client {

using Engine::Clock;
using Engine::Scenes;
using Net::ClientConnectionState;

namespace {

double RealSeconds() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

std::string TestName() {
    const auto* test = testing::UnitTest::GetInstance()->current_test_info();
    std::string name = test ? std::string(test->test_suite_name()) + "." + test->name() : "player";
    std::ranges::replace(name, '/', '_');
    return name;
}

std::string NewFolder() {
    const std::string folder = testing::TempDir() + "player-" + std::to_string(getpid());
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder);
    return folder;
}

bool Contains(std::string_view text, std::string_view words) { return text.find(words) != text.npos; }

int32_t Total(const LobbyConnection::MessageCounts& counts) {
    int32_t total = 0;
    for (const auto& [type, count] : counts) total += count;
    return total;
}

/// All that a process forgets when it ends.
void ForgetProcess() {
    Engine::Loop::Reset();
    Engine::Input::ReleaseAll();
    ClientContext::Reset();
    Server::ServerContext::Reset();
    CachedPrefs::Reset();
    Engine::Preferences::Close();
    Engine::SecretStore::Install(nullptr);
    AutoQualitySettings::QualityLevelWasAdjusted = false;
    Core::CommonContext::Current().ForgetAssetBundles();
    NLS::NLSAdapter::LocalizationManager().SetPrimaryLanguageCode("en");
    NLS::NLSAdapter::LocalizationManager().SetPrimaryGlobalChatLanguageCode("en");
    Engine::Culture::SetCurrent("en-US");
}

Engine::Routine LogInAsGuest(const LobbyClientDriver& driver, LauncherPopupView* popups) {
    const auto isConnected = [&] { return driver.IsLobbyConnected(); };
    co_await Engine::Until(isConnected);
    const auto lobby = ClientContext::Current().Lobby();
    const auto login = std::make_shared<GuestLoginCommand>(BaseLoginCommand::Setup{lobby, popups, {}});
    co_await login->ExecuteWithTimeout(5);
    AcquireSessionInformation session{lobby, popups};
    co_await session.Run(5);
}

/// They would take hold of his hands, whatever a test is about.
void CompleteGuidedTutorials() {
    using Prefs = CachedPrefs::Lobby;
    for (const auto* completed : {&Prefs::CompletedPlayerLevel2Tutorial, &Prefs::CompletedTankLevel2Tutorial,
                                  &Prefs::CompletedPlayerLevel4Tutorial, &Prefs::CompletedTankLevel6Tutorial})
        completed->Set(true);
    CachedPrefs::Save();
}

}  // namespace

TestPlayer::TestPlayer() : folder_(NewFolder()) {
    Engine::SetLogLevel(Engine::IsVerbose() ? Engine::LogLevel::Info : Engine::LogLevel::Warn);
    listening_ = Engine::EngineLog::Subscribe(
        [this](const std::string& text, const std::string& trace, Engine::EngineLogType type) {
            if (type == Engine::EngineLogType::Log || type == Engine::EngineLogType::Warning) return;
            const std::lock_guard lock(errorsMutex_);
            errors_.push_back(text + " " + trace);
        });
    firstLogin_ = CachedPrefs::ServerSettingsLoaded.Subscribe([this] {
        firstLogin_.Reset();
        CompleteGuidedTutorials();
    });

    Net::InternConnection::ThroughCodec = true;
    Engine::Device& device = Engine::Device::Current();
    device.Language = Engine::SystemLanguage::English;
    device.Platform = Engine::RuntimePlatform::Linux;
    device.PersistentDataFolder = folder_;
    device.ShippedFilesFolder = Engine::Resources::Folder();
    ForgetProcess();
    // The missions of a day, free tanks and a season's end depend on the date, and so would his tests.
    Clock::SetUtc(Engine::DateTime::FromDate(2024, 3, 9, 12));
    Engine::PhoneServices::Install(nullptr);
    SignInServices::Install(nullptr);
    AnalyticsServices::Install(nullptr);

    lobbySettings_.AgentPort = lobbySettings_.CorePort = 0;
    lobbySettings_.DataFile = folder_ + "/lobby.db";
    lobbySettings_.FreeTanks = "all";
    lobbySettings_.ShortMatches = true;
    lobbySettings_.MatchDelaySec = lobbySettings_.PvpWaitSec = 0;
    StartLobby();
    configuration_ = std::make_unique<ClientConfiguration>(
        Engine::Require(Engine::Resources::Load<ClientConfiguration>("ClientConfigurationFixed")));
    configuration_->PublicLobbyAgents.at(0).Port = lobby_->AgentPort();
    configuration_->LobbyConnectionRetryCount = 5;  // seconds, within his patience
}

TestPlayer::~TestPlayer() {
    ReportErrors();
    if (isRunning_ && (testing::Test::HasFailure() || std::uncaught_exceptions() > 0)) {
        const char* pictures = std::getenv("PICTURES");
        const std::string path = (pictures ? pictures + std::string("/") : testing::TempDir()) + TestName() + ".png";
        if (Engine::Guarded([&] { WritePicture(path); })) std::cerr << "What the player saw last: " << path << '\n';
    }
    ForgetProcess();
    lobby_ = nullptr;
    if (hasWindow_) Engine::Window::Close();
    ReportErrors();
    std::filesystem::remove_all(folder_);
}

void TestPlayer::StopLobby() {
    lobbySettings_ = lobby_->Settings();
    lobbySettings_.AgentPort = lobby_->AgentPort();
    lobbySettings_.CorePort = lobby_->CorePort();
    lobby_ = nullptr;
    LetLobbyAnswer();
}

void TestPlayer::StartLobby(const std::function<void(Dev::DevLobbySettings&)>& change) {
    if (lobby_) StopLobby();
    if (change) change(lobbySettings_);
    lobby_ = std::make_unique<Dev::DevLobby>(lobbySettings_);
}

void TestPlayer::Boot() {
    if (std::exchange(isRunning_, true)) Fail("The client runs already");
    Engine::Preferences::Open(folder_ + "/preferences");
    Engine::SecretStore::Install(std::make_unique<Engine::SecretStore>(folder_ + "/secrets"));
    ClientContext::Current().UseConfiguration(*configuration_);
}

void TestPlayer::Start() {
    Boot();
    Scenes::Load("ClientLauncher");
    Frame();
}

void TestPlayer::Quit() {
    CachedPrefs::Save();
    LetLobbyAnswer();
    Kill();
}

void TestPlayer::Kill() {
    // The lobby lives on, so its clocks must not go back.
    const double steady = Clock::Steady();
    const Engine::DateTime utc = Clock::UtcNow();
    ForgetProcess();
    Clock::SetSteady(steady);
    Clock::SetUtc(utc);
    isRunning_ = false;

    // It refuses a second login until it has noticed that the first link is gone.
    for (const double end = RealSeconds() + 5; lobby_ && lobby_->ConnectedClients() > 0 && RealSeconds() < end;) {
        lobby_->Step();
        std::this_thread::yield();
    }
}

void TestPlayer::ChooseGuest() {
    WaitFor("LoginChoice");
    TapText(StaticStringResource::ExistingGuest());
}

void TestPlayer::EnterLobby() {
    if (!isRunning_) Start();
    const auto isInLobby = [] { return ClientContext::Current().ScreenSwitcher != nullptr; };
    WaitUntil([&] { return isInLobby() || Sees("LoginChoice"); }, 10, "the login");
    if (!isInLobby()) ChooseGuest();
    WaitUntil(isInLobby, 10, "the lobby");

    Wait(0.25f);
    const auto popUps = ClientContext::Current().PopUpManager;
    for (int closed = 0; popUps && popUps->GetActivePopup() && closed < 10; ++closed) {
        popUps->GetActivePopup()->Close();
        Wait(0.25f);
    }
}

void TestPlayer::LogInDirectly() {
    Boot();
    Core::CommonContext::Current().SetAssetBundlesLoaded(true);
    CachedPrefs::Sound::LoadFromDevice();
    auto* driver = SceneObject::Create("_LobbyClientContainer")->AddComponent<LobbyClientDriver>();
    auto* popups = SceneObject::Create("Popups")->AddComponent<LauncherPopupView>();
    const Engine::RoutineHandle login = driver->StartRoutine(LogInAsGuest(*driver, popups));
    WaitUntil([&] { return !login.IsRunning(); }, 10, "the login");
}

void TestPlayer::RequestMatch(const std::string& tankId, Common::GameMode mode) {
    if (!isRunning_) LogInDirectly();
    Dev::AccountStore& accounts = lobby_->Accounts();
    accounts.Edit(Engine::Require(accounts.FindByToken(CachedPrefs::Authentication::GuestToken())).Id)
        .EditTank(tankId)
        .IsOwned = true;

    ClientContext& context = ClientContext::Current();
    context.MatchMakeRequest = std::make_shared<ToLobby::RequestMatch>(tankId, context.DesiredTeam);
    context.MatchMakeRequest->SelectedGameMode = mode;
    context.MatchMakeRequest->DesiredPlayMode = Common::GamePlayMode::Skirmish;
    context.DataContext.MatchMakeResponse.Take();
    SendToLobby(*context.MatchMakeRequest);

    const auto& answer = context.DataContext.MatchMakeResponse;
    WaitUntil([&] { return answer && answer->Status == FromLobby::MatchMakeResponse::MMStatus::SUCCESS; }, 60,
              "a match");
    if (!Scenes::IsLoaded("MapLoader")) Scenes::Load("MapLoader");
}

void TestPlayer::EnterMatch(const std::string& tankId, Common::GameMode mode) {
    RequestMatch(tankId, mode);
    WaitForOwnTank();
}

void TestPlayer::WaitForOwnTank() {
    const auto seesHisTank = [] {
        const ClientMapService* match = ClientMapMain::FindService();
        return match && match->PlayerTank() && !Scenes::IsLoaded("MapLoader");
    };
    WaitUntil(seesHisTank, 60, "his tank");
}

void TestPlayer::Frame() {
    const double length = Engine::Time::StepLength();
    if (KeepsRealTime) {
        nextFrameAt_ = std::max(nextFrameAt_ + length, RealSeconds() - 4 * length);
        std::this_thread::sleep_for(std::chrono::duration<double>(nextFrameAt_ - RealSeconds()));
    }
    if (BeforeFrame) BeforeFrame();
    if (lobby_) lobby_->Step();
    Engine::Loop::Frame(length);

    // Frames take next to no real time, the sockets do: without this every time-out would depend on the machine.
    constexpr int mostFramesWithoutAnswers = 8;
    const auto* lobby =
        ClientContext::IsAvailable() ? dynamic_cast<LobbyConnection*>(ClientContext::Current().Lobby().get()) : nullptr;
    const bool hasAsked = lobby && Total(lobby->SentMessages()) != answeredRequests_;
    if (hasAsked || ++framesSinceAnswers_ >= mostFramesWithoutAnswers) {
        if (lobby) answeredRequests_ = Total(lobby->SentMessages());
        framesSinceAnswers_ = 0;
        LetLobbyAnswer();
    }
    ReportErrors();
}

/// The lobby answers in order, so when it has answered a new `Alive`, all that it had to say before has arrived.
void TestPlayer::LetLobbyAnswer() {
    const Ref driver = SceneObject::FindComponent<LobbyClientDriver>();
    if (!driver) return;
    const auto exchangeUntil = [&](const auto& isDone) {
        for (const double end = RealSeconds() + 10; driver && !isDone() && RealSeconds() < end;) {
            if (lobby_) lobby_->Step();
            driver->LobbyClient().ProcessEvents();
            std::this_thread::sleep_for(std::chrono::microseconds(20));
        }
    };
    const auto answers = [&] {
        const auto& received = driver->Connection().ReceivedMessages();
        const auto found = received.find(Net::TypeOf<FromLobby::AliveResponse>());
        return found != received.end() ? found->second : 0;
    };

    exchangeUntil([&] { return driver->LobbyClient().ConnectionState() != ClientConnectionState::Connecting; });
    if (!driver || !driver->IsLobbyConnected()) return;
    const int32_t before = answers();
    driver->LobbyClient().Send(std::make_shared<ToLobby::Alive>());
    exchangeUntil([&] { return answers() > before || !driver->IsLobbyConnected(); });
}

bool TestPlayer::Await(const std::function<bool()>& condition, float seconds) {
    for (float left = seconds; !condition(); left -= Engine::Time::StepLength()) {
        if (left <= 0) return false;
        Frame();
    }
    return true;
}

void TestPlayer::Wait(float seconds) {
    Await([] { return false; }, seconds);
}

void TestPlayer::WaitUntil(const std::function<bool()>& condition, float seconds, std::string_view what) {
    if (!Await(condition, seconds)) Fail(Engine::Format("The player waited {0} s in vain for {1}", seconds, what));
}

void TestPlayer::WaitForScene(std::string_view name, float seconds) {
    WaitUntil([&] { return Scenes::IsLoaded(name); }, seconds, Engine::Format("the scene {0}", name));
}

void TestPlayer::Fail(const std::string& why) const {
    throw std::runtime_error(why + ". On the screen: " + Engine::Join(" | ", Texts()));
}

void TestPlayer::ExpectError(std::string words) { expectedErrors_.push_back(std::move(words)); }

int TestPlayer::ErrorsWith(std::string_view words) const {
    const std::lock_guard lock(errorsMutex_);
    return static_cast<int>(
        std::ranges::count_if(errors_, [&](const std::string& error) { return Contains(error, words); }));
}

void TestPlayer::ReportErrors() {
    constexpr int mostReported = 10;  // one that comes in every frame would bury the first
    const std::lock_guard lock(errorsMutex_);
    for (; checkedErrors_ < errors_.size(); ++checkedErrors_) {
        const std::string& error = errors_[checkedErrors_];
        const bool isExpected =
            std::ranges::any_of(expectedErrors_, [&](const auto& words) { return Contains(error, words); });
        if (!isExpected && reportedErrors_++ < mostReported) ADD_FAILURE() << "Logged: " << error;
    }
}

void TestPlayer::Picture(const std::string& name) {
    if (const char* pictures = std::getenv("PICTURES")) WritePicture(pictures + ("/" + name + ".png"));
}

void TestPlayer::WritePicture(const std::string& path) {
    if (!std::exchange(hasWindow_, true)) {
        setenv("SDL_VIDEODRIVER", "offscreen", 1);
        Engine::Window::Open({"Test", Engine::Screen::Width, Engine::Screen::Height, false, false});
    }
    Engine::WritePicture(Engine::Window::Capture(), path);
}

}  // namespace Vornholt::Game::Client
