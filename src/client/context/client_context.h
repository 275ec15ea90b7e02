#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "client/context/data_context.h"
#include "client/context/highlight_manager.h"
#include "client/context/notification_manager.h"
#include "engine/core/time.h"
#include "game/core/engine_names.h"
#include "net/common/match.h"
#include "net/common/team.h"

namespace Engine {
class Bundle;
}

namespace Vornholt::Common {
struct AbilityPointsCalculator;
}

namespace Vornholt::Game::Core {
class CachedResourceLoader;
class WorldObjectPoolManager;
struct SharedResources;
}  // namespace Vornholt::Game::Core

namespace Vornholt::UI {
struct IPopUpManager;
struct IScreenSwitcher;
}  // namespace Vornholt::UI

namespace Vornholt::Game::Client {

class DataContextServiceImpl;
class LobbyBadges;
struct ClientConfiguration;
struct ClientConfigurationMatch;
struct IChatOverlay;
struct ILobby;
struct News;

/// Lets every n-th of many things be shown, beginning with the first; 0 shows none.
struct DisplayThrottle {
    int32_t Every = 1;

    bool ShowNext() { return Every > 0 && counter_++ % static_cast<uint32_t>(Every) == 0; }

private:
    uint32_t counter_ = 0;
};

/// What the scenes of the client share and hand to each other. There is one per process; it belongs to no scene and
/// does nothing by itself. Main thread only.
class ClientContext {
public:
    /// Made at the first call, from the resources "SharedResources" and "ClientConfigurationFixed".
    static ClientContext& Current();
    /// Whether there is one; makes none.
    static bool IsAvailable();
    /// The next `Current` is a new one. Hands out the old one.
    static std::unique_ptr<ClientContext> Reset();
    ~ClientContext();

    // Where the lobby and the content are: from the first public lobby agent of the configuration.
    std::string LobbyAgentHost;
    int32_t LobbyAgentPort = 0;
    bool LobbyAgentUseSSL = true;
    std::string AssetBundleUpdateUrl, NewsUrl, NewsPageUrl, EnvironmentStateUrl;
    bool DownloadHDAssets = false;
    /// A match does not use these: its address comes with the lobby's answer.
    std::string GameServerHost = "localhost";
    int32_t GameServerPort = 7100;

    // Switches of development scenes. A player's client leaves them as they are.
    bool EnableGameClientLobby = true;
    bool EnableProtocolLog = false, EnableServerSelectionMenu = false, ForceIgnoreAssetBundles = false;
    /// Reported in place of measuring the regions.
    std::string FakeClientRegion;

    // Configuration and content

    /// Sets `ClientConfigurationFixed` and takes the addresses above from it.
    void UseConfiguration(Client::ClientConfiguration& configuration);
    Ref<Client::ClientConfiguration> ClientConfigurationFixed;
    /// Set by the client map service.
    Ref<Client::ClientConfigurationMatch> ClientConfigurationMatch;
    std::string ContentVersion;

    const Ref<const Core::SharedResources>& SharedResources() const { return sharedResources_; }
    /// Empty while the records come from the built-in resources.
    const Ref<Engine::Bundle>& SharedResourceBundle() const { return sharedResourceBundle_; }
    /// Makes a new `ResourceManager`.
    void SetSharedResources(Ref<const Core::SharedResources> resources, Ref<Engine::Bundle> bundle = {});
    /// Fails without shared resources.
    Core::CachedResourceLoader& ResourceManager() const;

    bool EnableFpsLimit = false;
    int32_t TargetFps() const;
    bool RunAsTestBot() const;

    // The lobby

    Client::DataContext DataContext;
    UI::DefaultNotificationManager NotificationManager;
    UI::DefaultHighlightManager HighlightManager;

    /// Empty before the launcher has run, and after the link was lost during a match.
    const std::shared_ptr<ILobby>& Lobby() const { return lobby_; }
    void SetLobby(std::shared_ptr<ILobby> lobby) { lobby_ = std::move(lobby); }
    /// What arrived during the running match.
    std::deque<std::shared_ptr<FromLobby::BaseMessage>> DelayedLobbyMessages;

    // Null while there is none. Whoever sets one clears it before it dies.
    UI::IScreenSwitcher* ScreenSwitcher = nullptr;
    std::shared_ptr<UI::IPopUpManager> PopUpManager;
    /// Made when it is first opened, and kept, since it holds what the player is typing.
    std::shared_ptr<IChatOverlay> ChatOverlayViewModel;
    /// Made at the first visit of the lobby.
    std::shared_ptr<Core::WorldObjectPoolManager> UiPool;
    DataContextServiceImpl& DataServices();
    /// Null while the lobby has not told its numbers.
    const Common::AbilityPointsCalculator* AbilityPointsCalculator();

    std::optional<Engine::DateTime> LoginTime;
    bool ForceNameChange = false, CanChangeName = false, CanManageFriends = false;
    std::vector<std::string> ReportedUsernames;
    int32_t CountSentLogMessages = 0;
    /// Links that ended soon after they came up, one after another.
    int32_t ShortLivedLobbyLinks = 0;
    std::shared_ptr<const News> GameNews;
    std::string AdtrackingReferrer;

    bool Tutorial1Running = false, PlayerLevel2TutorialRunning = false, TankLevel2TutorialRunning = false,
         PlayerLevel4TutorialRunning = false, TankLevel6TutorialRunning = false;
    bool IsBeginnerMatchInProgress = false;

    /// Forgets the chosen supply when none of it is left.
    void UpdateConsumableSelection() const;

    // The match

    /// From loading the map until the lobby is back.
    bool IsInRunningMatch = false;
    /// From the end of the match until the main screen shows.
    bool IsReturningFromMatch = false;
    Common::GamePlayMode PlayMode = Common::GamePlayMode::Skirmish;
    /// Follows `PlayMode`.
    std::string MapSceneName() const;
    std::shared_ptr<ToLobby::RequestMatch> MatchMakeRequest;
    Common::Team DesiredTeam = Common::Team::TeamNeutral;
    /// The lobby's answer asks for a match inside this process.
    bool RunLocal() const;

    // Kept up to date by the client map service.
    Common::Team PlayerTeam = Common::Team::TeamNeutral;
    Common::ServerMapState Phase = Common::ServerMapState::InitPhase;
    float PhaseDurationSec = 0, CurrentPhaseTimeSec = 0;
    std::shared_ptr<const ToLobby::LocalMatchResult> LocalMatchResult;
    bool HideHealthBars = false;

    DisplayThrottle ShowCombatMessages, ShowModifierEffects, ShowUnitEffects, ShowMapEffects;
    bool ShowSkillCooldowns = true;

private:
    ClientContext();

    Ref<const Core::SharedResources> sharedResources_;
    Ref<Engine::Bundle> sharedResourceBundle_;
    std::unique_ptr<Core::CachedResourceLoader> resourceManager_;
    std::shared_ptr<ILobby> lobby_;
    std::unique_ptr<LobbyBadges> badges_;
    std::unique_ptr<DataContextServiceImpl> dataServices_;
    std::unique_ptr<Common::AbilityPointsCalculator> abilityPointsCalculator_;
};

inline ClientContext& Context() { return ClientContext::Current(); }

}  // namespace Vornholt::Game::Client

namespace Vornholt::UI {
using Game::Client::ClientContext;
using Game::Client::Context;
}  // namespace Vornholt::UI
