/*
 * Holds the shared steps from the lobby into a match: opening the choice of mode or tank,
 * following the mode of the group, sending the request, showing a refusal and loading the map
 * scene. Two constant tables drive the rules, one for refusing statuses and one for group modes.
 * MayPlay applies the group table to the commands, and GroupCannotPlayText takes its text ids from
 * the same rows. RequestBeginnerMatch fills in a fixed request and sends it through RequestMatch,
 * which also remembers it in the context.
 */
#include "ui/lobby/matchmaking/match_making.h"

#include "client/context/analytics.h"
#include "client/context/attribution_tracking_events.h"
#include "client/context/cached_prefs.h"
#include "client/context/client_context.h"
#include "client/context/lobby_shell.h"
#include "engine/core/scenes.h"
#include "game/core/loading/cached_resource_loader.h"
#include "game/core/pool/world_object_pool_manager.h"
#include "game/core/records/unit_specification.h"
#include "protocol/lobby/account_information.h"
#include "ui/lobby/screen_helpers.h"

namespace Vornholt::UI {

using Common::GameMode;
using Role = Game::Core::UnitSpecification::Role;

namespace {

// A status without a row counts as no refusal in ShowRefusal, so a new refusing status needs a row
// here to be shown.
constexpr struct {
    MatchMakeStatus Status;
    NLS::StaticString Header, Text;
} refusals[] = {
    {MatchMakeStatus::UNKNOWN, Strings::FailureHeader, Strings::InternalErrorText},
    {MatchMakeStatus::FAILURE, Strings::FailureHeader, Strings::InternalErrorText},
    {MatchMakeStatus::DOUBLETANKSINGROUP, Strings::FailureHeader, Strings::TankAlreadyUsedInGroup},
    {MatchMakeStatus::USER_DOES_NOT_OWN_TANK, Strings::FailureHeader, Strings::FailureSelectedTankNotOwned},
    {MatchMakeStatus::USER_DOES_NOT_OWN_SUPPLY, Strings::FailureHeader, Strings::FailureUserDoesNotOwnSupply},
    {MatchMakeStatus::ACCOUNT_CAN_NOT_PLAY, Strings::NotAllowedHeader, Strings::AccountCanNotPlayContent},
    {MatchMakeStatus::ACCOUNT_CAN_NOT_PLAY_MULTIPLAYER, Strings::NotAllowedHeader,
     Strings::AccountCanNotPlayMultiplayerContent},
    {MatchMakeStatus::ACCOUNT_CAN_NOT_PLAY_RANKED, Strings::NotAllowedHeader, Strings::AccountCanNotPlayRankedContent},
};

/// The modes that a group can play together.
constexpr struct {
    GameMode Mode;
    // A pointer to the field, not its value, so MayPlay reads the requirement from the server data
    // in force.
    int32_t FromLobby::GlobalServerData::*ProfileLevelRequirement;
    const char* NameInTexts;
} groupModes[] = {
    {GameMode::Coop, &FromLobby::GlobalServerData::CoopProfileLevelRequirement, "coop"},
    {GameMode::NormalPvp, &FromLobby::GlobalServerData::RegularPvpProfileLevelRequirement, "pvp"},
    {GameMode::RankedPvp, &FromLobby::GlobalServerData::RankedPvpProfileLevelRequirement, "ranked"},
};

std::string TextOfChangeTo(GameMode mode) {
    if (mode == GameMode::NormalPvp) return Strings::GroupGameModeChangedNormalPvpText();
    if (mode == GameMode::RankedPvp) return Strings::GroupGameModeChangedRankedPvpText();
    if (mode == GameMode::Coop) return Strings::GroupGameModeChangedBotMatchText();
    return {};
}

// Solo has its own lock. A group mode needs the server data, the level and the consent of the
// group: with a requirement of 5, level 4 fails and level 5 passes. Until the server data is
// there, group modes are refused. A mode in neither case is allowed.
bool MayPlay(GameMode mode) {
    if (mode == GameMode::Solo) return !Data().IsSoloModeLocked();
    for (const auto& row : groupModes) {
        if (row.Mode != mode) continue;
        const auto& rules = Data().GlobalServerData;
        return rules && Data().GetPlayerProfileLevel() >= *rules.*row.ProfileLevelRequirement &&
               Social().CanGroupPlayGameMode(mode);
    }
    return true;
}

// Exists for its side effect: initialising it installs the hook through which the shell opens tank
// picking. LobbyShell::Current() must therefore work during static initialisation.
const bool isKnownToSocialService = [] {
    Game::Client::LobbyShell::Current().OpenTankPicking = [](GameMode mode) {
        OpenScreen(ScreenId::TankPickingScreen, mode, Role::None)->Execute();
    };
    return true;
}();

}  // namespace

Command OpenTankPickingScreenCommand(GameMode mode, Common::TankRole role) {
    // The two role enums are matched by name, not by number. A name that Role lacks becomes None,
    // which filters nothing.
    const Role filter = Engine::FromName<Role>(Engine::NameOf(role)).value_or(Role::None);
    const Command open = OpenScreen(ScreenId::TankPickingScreen, mode, filter);
    return std::make_shared<GenericCommand>([open] { open->Execute(); },
                                            [open, mode] { return MayPlay(mode) && open->CanExecute(); });
}

Command OpenGameModeSelectionOrTankPickingCommand() {
    // The group is looked at on execution, not when the command is made, as the player may join or
    // leave one in between.
    return std::make_shared<GenericCommand>([] {
        const bool followsBoss = Social().IsInGroup() && !Social().IsUserBossOfGroup();
        (followsBoss ? OpenScreen(ScreenId::TankPickingScreen, Social().GroupGameMode(), Role::None)
                     : OpenScreen(ScreenId::GameModeSelection))
            ->Execute();
    });
}

std::string GroupCannotPlayText(GameMode mode, bool isShort) {
    for (const auto& row : groupModes) {
        if (row.Mode != mode) continue;
        // NormalPvp with isShort gives
        // "ui.menu.play.tankselection.text.groupcannotplay.pvp.short".
        return Engine::Format("ui.menu.play.tankselection.text.groupcannotplay.{0}{1}", row.NameInTexts,
                              isShort ? ".short" : "");
    }
    return {};
}

void FollowGroupMode(GameMode& known) {
    const GameMode mode = Social().GroupGameMode();
    // The order matters: known is overwritten only for a player in a group that has a mode. If
    // known is Coop and the group plays NormalPvp, it becomes NormalPvp and the notice follows;
    // the next call finds them equal and stops.
    if (!Social().IsInGroup() || mode == GameMode::None || std::exchange(known, mode) == mode) return;
    // Comes after the update, so the boss takes over the mode too but gets no notice of it.
    if (Social().IsUserBossOfGroup()) return;
    Context().PopUpManager->ShowNotice(std::make_shared<RegularMessagePopUpViewModel>(
        Strings::GroupGameModeChangedTitle(), TextOfChangeTo(mode), Strings::GenericPopUpPositiveButtonOK()));
}

void RequestMatch(ToLobby::RequestMatch request) {
    request.DesiredPlayMode = Context().PlayMode;
    // The copy is stored before the request is moved away. It already carries the play mode, which
    // replaces whatever the caller had set.
    Context().MatchMakeRequest = std::make_shared<ToLobby::RequestMatch>(request);
    SendToLobby(std::move(request));
}

void RequestBeginnerMatch() {
    ToLobby::RequestMatch request(beginnerTankId, Context().DesiredTeam);
    request.TankRole = "Predator";
    request.SelectedGameMode = GameMode::Coop;
    request.IsFirstOrSecondMatch = true;
    RequestMatch(std::move(request));
    LogAttributionTrackingEvent(Game::Client::AttributionTrackingEvents::MatchRequested);
    // The counter is raised by one for the event: a stored 0 is reported as match 1.
    Game::Client::AnalyticsEventExtensions::BeginnerMatchStarted(CachedPrefs::Lobby::RealMatchCounter() + 1);
    Context().IsBeginnerMatchInProgress = true;
}

// The callback is handed on only when a row matches. On false it is dropped without being run, so
// the caller has to go on by itself.
bool ShowRefusal(MatchMakeStatus status, std::function<void()> afterwards) {
    for (const auto& refusal : refusals) {
        if (refusal.Status != status) continue;
        ShowError(refusal.Header, refusal.Text, std::move(afterwards));
        return true;
    }
    return false;
}

void EnterMatch() {
    ClientContext& context = Context();
    // Both caches are emptied before the map scene is requested. The pool may be absent and is
    // then skipped.
    context.ResourceManager().ClearCache();
    if (context.UiPool) context.UiPool->ClearCache();
    Engine::Scenes::LoadAsync("MapLoader");
}

}  // namespace Vornholt::UI
