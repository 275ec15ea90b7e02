/*
 * Supplies the main screen with its texts, badges and commands, and starts the beginner match and
 * the tutorial itself. The getters compute their values afresh from the shared client data, so
 * OnActivate subscribes to changes there and announces a refresh. The two requests sent from here
 * each set a flag, and OnAnswer uses these flags to tell its own answers from those meant for
 * other screens. Other modes go through the tank picking or mode selection screens.
 */
#include "ui/lobby/main/main_screen_view_model.h"

#include "client/context/attribution_tracking_events.h"
#include "client/context/cached_prefs.h"
#include "client/context/client_context.h"
#include "client/context/levels.h"
#include "nls/nls_adapter.h"
#include "nls/nls_string_resource.h"
#include "protocol/lobby/account_information.h"
#include "protocol/lobby/account_settings.h"
#include "protocol/lobby/connection.h"
#include "protocol/lobby/profile.h"
#include "protocol/lobby/social.h"
#include "protocol/lobby/tanks.h"
#include "ui/lobby/matchmaking/match_making.h"
#include "ui/lobby/matchmaking/tank_entry_view_model.h"
#include "ui/lobby/rewards/account_rewards.h"
#include "ui/lobby/screen_helpers.h"

namespace Vornholt::UI {

using Common::GameMode;
using Common::RewardClass;
using Game::Client::AttributionTrackingEvents;

namespace {

static_assert(ScreenEntry<MainScreenViewModel>);

/// From this profile level on a player knows where to press.
constexpr int32_t firstLevelWithoutHighlights = 4;

// The tank of the current match request comes first, then the player's best one, and the
// beginner's tank if neither gives an id.
std::string HangarTankId() {
    if (const auto& request = Context().MatchMakeRequest; request && request->TankId) return *request->TankId;
    const auto& tanks = Data().UserTanks;
    if (!tanks || tanks->Tanks.empty()) return beginnerTankId;
    // Tuples compare from left to right: level 5 with 0 points beats level 4 with 900, and
    // ownership decides only between equals in both.
    const auto merit = [](const FromLobby::UserTankData& tank) {
        return std::tuple(tank.TankLevel, tank.ExperiencePointsSinceLevelUp, tank.IsOwned);
    };
    return std::ranges::max(tanks->Tanks, {}, merit).TankId.value_or(beginnerTankId);
}

/// After a match: does the player stay with his group?
void QueryGroupStatus() {
    // A level-up that still waits to be shown takes precedence, and without a group there is
    // nothing to ask.
    if (Data().ProfileLevelUp || !Social().IsInGroup()) return;
    // Yes leads to the tank choice for the group's mode. No leaves the group first and then starts
    // the lobby tutorials.
    AskYesOrNo(
        Strings::GroupRemainAfterMatchTitle, Strings::GroupRemainAfterMatchText(),
        [] { OpenScreen(ScreenId::TankPickingScreen, Social().GroupGameMode(), Role::None)->Execute(); },
        [] {
            Social().LeaveGroup();
            StartLobbyTutorials();
        });
}

void EnterTutorial() {
    EnterMatch();
    // Replaces the control type that was stored before, and the save below makes that last beyond
    // the tutorial.
    CachedPrefs::Controls::ControlType.Set(Game::Client::ControlType::Thumb);
    CachedPrefs::Save();
    LogAttributionTrackingEvent(AttributionTrackingEvents::TutorialStarted);
    SendToLobby(ToLobby::GameMetrics("Tutorial entered", 50, 0, 0));
}

}  // namespace

void MainScreenViewModel::OnActivate() {
    // These are sources that the getters read. A getter that comes to depend on a new one needs it
    // added here, or the screen keeps showing the old value.
    RefreshOn(Social().OnGroupStatusChanged, Data().ProfileLevel, Data().AccountInformation, Data().UserTanks,
              Data().UserConfigs, Data().RewardStatus, Context().NotificationManager.NotificationsChanged);
    WhileActive(Data().MatchMakeResponse, [this](const auto& response) { OnAnswer(response); });
    // The exchange clears the flag as it reads it, so one return from a match asks at most once,
    // however often the screen is activated.
    if (std::exchange(Context().IsReturningFromMatch, false)) QueryGroupStatus();
    NotifyViewModelChanged();
}

// ---- The player ----

std::string MainScreenViewModel::PlayerName() const {
    const auto& account = Data().AccountInformation;
    // Until the account information arrives, the title stands alone, followed by the space.
    return GetProfileLevelTitleShort(Data().GetPlayerProfileLevel()) + " " +
           (account ? account->UsernamePrefix.value_or("") : "");
}

Ref<Sprite> MainScreenViewModel::PlayerAvatarIcon() const {
    return GetProfileLevelIcon(Data().GetPlayerProfileLevel());
}

int32_t MainScreenViewModel::ProfileLevel() const {
    return MakeProfileLevelDisplayValue(Data().GetPlayerProfileLevel());
}

std::string MainScreenViewModel::HangarDesignId() const { return DesignOf(HangarTankId()); }

std::string MainScreenViewModel::HangarTankName() const {
    const auto* tank = Records().GetTankSpecification(HangarTankId());
    return tank ? Engine::ToUpperLocal(NLS::Localize(tank->Name)) : "";
}

std::string MainScreenViewModel::HangarTankCaption() const {
    const auto* tank = Records().GetTankSpecification(HangarTankId());
    // The caption needs both the specification and the player's own data. It stays empty if the
    // hangar shows the beginner's tank and the player has no entry for it.
    const FromLobby::UserTankData* own = Data().FindUserTankData(HangarTankId());
    if (!tank || !own) return {};
    // Tank levels count from 0 in the data, so level 0 is shown as 1.
    return NameOfRole(tank->UnitRole) + " · " + Strings::ProfileLevelTextFormatLevel(own->TankLevel + 1);
}

// ---- Into a match ----

Command MainScreenViewModel::PlayMatchCommand() {
    // Whether the player is a beginner is decided when the command is fetched, not when it is
    // pressed. A refresh is what replaces the command later on.
    if (!IsBeginner()) return OpenGameModeSelectionOrTankPickingCommand();
    return MakeCommand([this] {
        // The command can outlast the screen's active time, and a press after that does nothing.
        if (IsActive()) RequestBeginnerMatch();
    });
}

Command MainScreenViewModel::PlaySoloCommand() const { return OpenTankPickingScreenCommand(GameMode::Solo); }
Command MainScreenViewModel::PlayPvpRegularCommand() const { return OpenTankPickingScreenCommand(GameMode::NormalPvp); }
Command MainScreenViewModel::PlayPvpRankedCommand() const { return OpenTankPickingScreenCommand(GameMode::RankedPvp); }
Command MainScreenViewModel::PlaySimulatedCommand() const { return OpenTankPickingScreenCommand(GameMode::Simulated); }

Command MainScreenViewModel::StartTutorialCommand() {
    const auto isOpen = [this] { return IsPlayTutorialEnabled(); };
    // Two commands are nested here: the outer one opens the question, and the inner one, kept
    // alive by the closures, sends the request on OK. Both carry the same condition.
    return MakeCommand(
        [request = MakeCommand([this] { RequestTutorial(); }, isOpen)] {
            const auto onOk = [request](GenericMessagePopUpViewModel&) { request->Execute(); };
            ShowPopUp(std::make_shared<GenericMessagePopUpViewModel>(
                NLS::Localize("ui.main.tutorial"), Strings::StartTutorialConfirmationContent(),
                Strings::GenericPopUpPositiveButtonOK(), onOk, Strings::GenericPopUpNegativeButtonCancel(),
                GenericMessagePopUpViewModel::ClosePopUp));
        },
        isOpen);
}

void MainScreenViewModel::RequestBeginnerMatch() {
    // The qualifier matters: without it the method would call itself without end.
    UI::RequestBeginnerMatch();
    isFirstOrSecondMatchInProgress_ = true;
}

// restartTutorial_ stays set from the first call until OnAnswer clears it, and calls in between
// return at once.
void MainScreenViewModel::RequestTutorial() {
    // A second request would replace the match that the client is about to enter.
    if (std::exchange(restartTutorial_, true)) return;
    ToLobby::RequestMatch request(beginnerTankId, Common::Team::TeamInvalid);
    request.SelectedGameMode = GameMode::Tutorial1;
    RequestMatch(std::move(request));
}

void MainScreenViewModel::OnAnswer(const std::shared_ptr<FromLobby::MatchMakeResponse>& response) {
    // With neither flag set, the answer belongs to a request from another screen, which deals with
    // it itself.
    if (!isFirstOrSecondMatchInProgress_ && !restartTutorial_) return;
    if (response->Status == MatchMakeStatus::SUCCESS) {
        // A beginner match is expected to report INPROGRESS and to go through the waiting screen,
        // so an immediate success without a tutorial request counts as a programming error.
        if (!restartTutorial_)
            throw std::logic_error("Tutorial is the only game mode that may be launched directly from Main Menu");
        EnterTutorial();
    } else if (response->Status == MatchMakeStatus::INPROGRESS && IsBeginner()) {
        // Both flags are cleared before the screen changes, so later answers to this request are
        // left to the waiting screen.
        isFirstOrSecondMatchInProgress_ = restartTutorial_ = false;
        OpenScreen(UI::ScreenId::WaitForMatch, std::shared_ptr<TankEntryViewModel>())->Execute();
    } else if (ShowRefusal(response->Status) || response->Status == MatchMakeStatus::CANCELLED) {
        // Reached after a refusal or a cancellation, which makes the tutorial available for
        // another request.
        restartTutorial_ = false;
    }
}

bool MainScreenViewModel::IsBeginner() const {
    // Members of a group do not count as beginners, even in their first match, so they get the
    // normal way into a match.
    return (CachedPrefs::Lobby::IsFirstMatch() || CachedPrefs::Lobby::IsSecondMatch()) && !Social().IsInGroup();
}

std::string MainScreenViewModel::PlayHint() const {
    // The group is checked first because IsBeginner is false for its members, who would otherwise
    // get the general hint.
    if (Social().IsInGroup()) return NLS::Localize("ui.main.play.squad");
    return NLS::Localize(IsBeginner() ? "ui.main.play.beginner" : "ui.main.play.hint");
}

bool IsFirstMatch() {
    // Stricter than the stored preference alone: the profile level must have arrived and be at
    // least 1.
    return Data().ProfileLevel && Data().ProfileLevel->Level >= 1 && CachedPrefs::Lobby::IsFirstMatch();
}

bool MainScreenViewModel::IsPlaySoloEnabled() const { return !Data().IsSoloModeLocked(); }
bool MainScreenViewModel::IsPlayTutorialEnabled() const { return !Data().IsPlayTutorialLocked(); }
bool MainScreenViewModel::IsPlayWithFriendsEnabled() const { return !Data().IsPlayWithFriendsLocked(); }
bool IsSkirmishMode() { return Context().PlayMode == Common::GamePlayMode::Skirmish; }

bool EnableSimulatedMatches() {
    const auto& rules = Data().GlobalServerData;
    // False until the server's rules have arrived, so simulated matches stay hidden until then.
    return rules && Common::DevelopmentRightsExtension::Contains(rules->DevelopmentRights,
                                                                 Common::DevelopmentRights::EnableSimulatedMatches);
}

bool ShowPlayMatchHighlight() {
    // Level 3 still gets the highlight and level 4 does not. Without a profile level there is
    // none.
    return Data().ProfileLevel && Data().ProfileLevel->Level < firstLevelWithoutHighlights;
}

bool ShowBotMatchHighlight() {
    const auto& popUps = Context().PopUpManager;
    // The highlight waits until other highlights and pop-ups are done. A missing pop-up manager
    // counts as an empty queue.
    return Context().HighlightManager.IsHighlightQueueEmpty() && (!popUps || popUps->IsPopUpQueueEmpty()) &&
           ShowPlayMatchHighlight();
}

// ---- Other screens ----

Command MainScreenViewModel::OpenMissionsCommand() const {
    return MakeCommand([] { OpenScreen(UI::ScreenId::MissionScreen)->Execute(); },
                       [this] { return AccountEntitledToMissions(); });
}

Command MainScreenViewModel::OpenRewardsCommand() {
    return MakeCommand([this] { OpenRewardsScreen(rewardsRequest_); });
}
Command MainScreenViewModel::OpenNewsCommand() const { return OpenScreen(UI::ScreenId::NewsScreen); }
Command MainScreenViewModel::OpenCommunityCommand() const { return OpenScreen(UI::ScreenId::CommunityScreen); }
Command MainScreenViewModel::OpenTankInventoryCommand() const { return OpenScreen(UI::ScreenId::TankInventoryScreen); }
Command MainScreenViewModel::OpenLeaderboardCommand() const { return OpenScreen(UI::ScreenId::LeaderboardScreen); }
Command MainScreenViewModel::OpenProfileCommand() const { return UI::OpenProfileCommand(Data().FullUsername()); }
Command MainScreenViewModel::OpenSettingsCommand() const { return OpenScreen(UI::ScreenId::SettingsScreen); }

Command MainScreenViewModel::OpenForumCommand() const {
    // Just asks the lobby for a token; nothing is opened at this point.
    return MakeCommand([] { SendToLobby(ToLobby::RequestForumToken()); });
}

Command MainScreenViewModel::OpenShopCommand() const {
    return OpenScreen(UI::ScreenId::VornholtShop, Common::ShopCategory::Tanks, Common::FilterAttribute::None);
}

Command MainScreenViewModel::OpenFriendsManagementCommand() const {
    const Command open = OpenScreen(UI::ScreenId::FriendsManagementScreen);
    // Wraps the plain command in order to ask for fresh social data before the screen opens. The
    // condition is passed on, since the wrapper would otherwise ignore that of the inner command.
    return MakeCommand(
        [open] {
            SendToLobby(ToLobby::RequestSocialData());
            open->Execute();
        },
        [open] { return open->CanExecute(); });
}

bool MainScreenViewModel::AccountEntitledToMissions() const {
    // Until the reward status arrives the answer is no, which also disables OpenMissionsCommand.
    return Data().RewardStatus && Data().RewardStatus->AccountEntitledToMissions;
}

bool MainScreenViewModel::MissionsAvailable() const { return std::ranges::any_of(AccountRewards(), IsOpenMission); }

bool MainScreenViewModel::MissionRewardAvailable() const {
    // Narrower than MissionsAvailable: the mission must be unlocked as well, so a yes here implies
    // a yes there.
    return std::ranges::any_of(AccountRewards(),
                               [](const AccountReward& reward) { return IsOpenMission(reward) && reward.Unlocked; });
}

bool MainScreenViewModel::NewRewardAvailable() const {
    return std::ranges::any_of(AccountRewards(), [](const AccountReward& reward) {
        // Missions have their own indicator above, and the rookie bonus is left out too, so
        // neither lights up this one.
        return IsClaimable(reward) && reward.Class != RewardClass::RookieBonus && reward.Class != RewardClass::Mission;
    });
}

bool MainScreenViewModel::NewsAvailable() const { return Context().GameNews != nullptr; }

bool MainScreenViewModel::CommunityAvailable() const { return !Context().NewsPageUrl.empty(); }

int32_t MainScreenViewModel::FriendInvitationNotifications() const {
    // This count and the two below are read anew on each refresh, which the subscription to
    // NotificationsChanged in OnActivate sets off.
    return Context().NotificationManager.GetNotifications("Friends/FriendInvitations/");
}

int32_t MainScreenViewModel::NewNewsNotification() const {
    return Context().NotificationManager.GetNotifications("News/Unread/");
}

int32_t MainScreenViewModel::NewSeasonNotification() const {
    return Context().NotificationManager.GetNotifications("Leaderboard/NewSeason/");
}

}  // namespace Vornholt::UI
