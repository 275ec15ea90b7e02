/*
 * Shows the team slots and the waiting time while the lobby looks for a match, and enters the
 * match when the lobby reports success. Two streams drive it: the lobby's answers decide whether
 * the player is waiting for his squad, queued, refused or done, while group changes refresh the
 * members' slots and readiness. Both write the same slots and the same team flag, and both can
 * close the screen, so the code checks that it is still active before going back. A timer
 * announces the view model each second, because the elapsed time is computed on reading and not
 * stored.
 */
#include <cmath>

#include "client/context/cached_prefs.h"
#include "client/context/client_context.h"
#include "client/context/flags.h"
#include "client/context/levels.h"
#include "engine/core/routine.h"
#include "engine/core/text.h"
#include "nls/nls_adapter.h"
#include "protocol/lobby/tanks.h"
#include "ui/hud/player_slot_view_model.h"
#include "ui/lobby/matchmaking/match_making.h"
#include "ui/lobby/matchmaking/tank_info_screen.h"
#include "ui/lobby/screen_helpers.h"

namespace Vornholt::UI {

using Common::GameMode;
using Engine::Clock;

/// Shown while the lobby looks for a match. It follows the answers, and leaves the lobby when one is ready.
class WaitForMatchViewModel final : public Screen<ScreenId::WaitForMatch, TankInfoScreen> {
public:
    /// Without a tank for the first matches, which skip the choice.
    explicit WaitForMatchViewModel(std::shared_ptr<TankEntryViewModel> selectedTank)
        : selectedTank_(std::move(selectedTank)) {}

    std::string Title() const override { return Strings::WaitForMatchTitle(); }
    bool ShowBackButton() const override { return false; }
    bool ShowTitle() const override { return false; }
    bool ShowCurrencyPanel() const override { return false; }
    bool ShowChatButton() const override { return false; }
    bool Fullscreen() const override { return true; }

    /// The first one is the player.
    PlayerSlots Players = MakeTeamSlots();
    std::shared_ptr<TankEntryViewModel> SelectedTank() const override { return selectedTank_; }
    /// The id of the design in which his tank is shown.
    std::string Player1TankId() const { return DesignOf(RequestedTankId()); }

    // Without a stored request this and the two below are all true; see IsRequested.
    bool IsCoopMatchMaking() const { return IsRequested(GameMode::Coop); }
    bool IsSoloMatchMaking() const { return IsRequested(GameMode::Solo); }
    bool IsPvPMatchMaking() const { return IsRequested(GameMode::NormalPvp) || IsRequested(GameMode::RankedPvp); }

    bool IsWaitingForTeam = false;
    /// In capitals, as in the hangar's other screens.
    std::string OwnTankName() const { return Engine::ToUpperLocal(Players.front()->TankName); }
    bool IsWaitingForStart() const { return !IsWaitingForTeam; }
    // Needs a queue entry, a complete squad and no match found yet. The cancel button depends on
    // it through IsWaitingForMatchDelayed.
    bool IsWaitingForMatch() const { return isQueued_ && !IsWaitingForTeam && !matchStart_; }
    /// Whole seconds.
    int64_t WaitingForMatch() const { return std::llrint(Clock::Steady() - waitStartTime_); }
    std::string WaitingForMatchString() const { return Strings::MatchMakingScreenElapsedTime(WaitingForMatch()); }
    /// Empty while the lobby does not know it.
    std::string AverageWaitTimeString() const {
        // His time has come. While he waits for a game server, nobody knows for how long.
        if (isHeldUp_) return NLS::Localize(maxWaitTime_ == 0 ? "ui.wait.servers" : "ui.wait.players");
        // In a group the average time is shown, alone the maximum. A 0 means that the lobby has
        // given no figure.
        const int32_t seconds = Social().IsInGroup() ? averageWaitTime_ : maxWaitTime_;
        if (seconds == 0) return {};
        return Social().IsInGroup() ? Strings::MatchMakingScreenAvgWaitTime(seconds)
                                    : Strings::MatchMakingScreenMaxWaitTimeOnly(seconds);
    }

    /// He has been queued for longer than the delay of his mode.
    bool IsWaitingForMatchDelayed() const;
    bool ShowCancel() const { return IsWaitingForMatchDelayed(); }
    /// The screen stays until the lobby has confirmed it.
    Command OnCancel();
    Command OnBack();

    static void Fields(auto&& f) {
        using Self = WaitForMatchViewModel;
        f(Extends<Self, TankInfoScreen>);
        f(Member<&Self::Players>);
        f(Member<&Self::OwnTankName>);
        f(Member<&Self::Player1TankId>);
        f(Member<&Self::IsCoopMatchMaking>);
        f(Member<&Self::IsSoloMatchMaking>);
        f(Member<&Self::IsPvPMatchMaking>);
        f(Member<&Self::IsWaitingForTeam>);
        f(Member<&Self::IsWaitingForStart>);
        f(Member<&Self::IsWaitingForMatch>);
        f(Member<&Self::WaitingForMatch>);
        f(Member<&Self::WaitingForMatchString>);
        f(Member<&Self::AverageWaitTimeString>);
        f(Member<&Self::IsWaitingForMatchDelayed>);
        f(Member<&Self::ShowCancel>);
        f(Member<&Self::OnCancel>);
        f(Member<&Self::OnBack>);
    }

private:
    // Without a request the answer is true for whatever mode is asked, so the order in which
    // callers test the modes matters.
    static bool IsRequested(GameMode mode) {
        return !Context().MatchMakeRequest || Context().MatchMakeRequest->SelectedGameMode == mode;
    }
    static std::string RequestedTankId() {
        return Context().MatchMakeRequest ? Context().MatchMakeRequest->TankId.value_or("") : "";
    }

    void OnActivate() override;
    // The timer runs detached from the activation, so it has to be stopped by hand.
    void OnDeactivate() override { timer_.Stop(); }
    void OnAnswer(const std::shared_ptr<FromLobby::MatchMakeResponse>& response);
    void ShowPlayers(const FromLobby::MatchMakeResponse& response);
    void OnGroupStatusChanged();
    void StartMatch(const std::shared_ptr<FromLobby::MatchMakeResponse>& success);
    /// Only while this is the screen that is shown.
    void Leave() {
        if (IsActive()) Screens().Back();
    }

    const std::shared_ptr<TankEntryViewModel> selectedTank_;
    // Set on activation, and again when the queue is entered, so time spent waiting for the squad
    // does not count.
    double waitStartTime_ = 0;  // on the steady clock
    int32_t averageWaitTime_ = 0, maxWaitTime_ = 0;
    // Set by a RETRY answer and cleared by any other; it replaces the time by a text that says
    // what is lacking.
    bool isHeldUp_ = false;
    bool isQueued_ = false, matchStart_ = false, cancelPending_ = false;
    // The size of the group on activation, 0 without one. Another size while the squad is awaited
    // ends the search.
    size_t initialNumGroupMembers_ = 0;
    Engine::RoutineHandle timer_;
};

namespace {

static_assert(ScreenEntry<WaitForMatchViewModel, std::shared_ptr<TankEntryViewModel>>);

/// The first two of these that a player has skip the choice of mode and tank.
bool IsRealMatch(GameMode mode) {
    using enum GameMode;
    return mode == Solo || mode == Coop || mode == RankedPvp || mode == NormalPvp || mode == Simulated;
}

}  // namespace

// The flags, the clock and the group size are set before the subscriptions, since the handlers
// read them. The last answer is then replayed, and it may close the screen, hence the check before
// the group is read.
void WaitForMatchViewModel::OnActivate() {
    cancelPending_ = matchStart_ = false;
    waitStartTime_ = Clock::Steady();
    initialNumGroupMembers_ = Social().IsInGroup() ? Social().Group().size() : 0;
    timer_ = StartDetached(Every(1, weak_from_this(), [this] { NotifyViewModelChanged(); }));
    WhileActive(Data().MatchMakeResponse, [this](const auto& response) { OnAnswer(response); });
    WhileActive(Social().OnGroupStatusChanged, [this] { OnGroupStatusChanged(); });
    WhileActive(Data().UserDataUpdate, [this] { OnGroupStatusChanged(); });
    // The answer that has opened this screen came before it listened.
    if (const auto response = Data().MatchMakeResponse.Latest()) OnAnswer(response);
    if (IsActive()) OnGroupStatusChanged();
}

// Without delays from the lobby it is true as soon as the player is queued. The comparison is
// strict and the wait is rounded: with a delay of 10, a wait of 10.4 s reads 10 and is not enough,
// while 10.6 s reads 11 and is. Without a request the co-op test succeeds first, so that delay
// applies.
bool WaitForMatchViewModel::IsWaitingForMatchDelayed() const {
    const auto delay = Data().MatchMakingDelay();
    if (!IsWaitingForMatch() || !delay) return IsWaitingForMatch();
    if (IsCoopMatchMaking()) return delay->MatchmakingCoopSec < WaitingForMatch();
    if (IsSoloMatchMaking()) return delay->MatchmakingSoloSec < WaitingForMatch();
    // A mode that is none of the three has no delay of its own and counts as delayed at once.
    return !IsPvPMatchMaking() || delay->MatchmakingPvpSec < WaitingForMatch();
}

// Sends the abort but does not leave; OnAnswer does that on CANCELLED. Until then cancelPending_
// keeps the button from sending a second abort.
Command WaitForMatchViewModel::OnCancel() {
    return MakeCommand(
        [this] {
            cancelPending_ = true;
            SendToLobby(ToLobby::AbortMatchMaking());
            NotifyViewModelChanged();
        },
        [this] { return IsWaitingForMatchDelayed() && !cancelPending_; });
}

// Unlike OnCancel it leaves at once, without waiting for the lobby's answer.
Command WaitForMatchViewModel::OnBack() {
    return MakeCommand([this] {
        SendToLobby(ToLobby::AbortMatchMaking());
        Leave();
    });
}

void WaitForMatchViewModel::OnAnswer(const std::shared_ptr<FromLobby::MatchMakeResponse>& response) {
    using enum MatchMakeStatus;
    // Comes before the switch because in a group it also sets IsWaitingForTeam from the members'
    // readiness; the status of the answer then overrides that where it says more.
    ShowPlayers(*response);
    averageWaitTime_ = response->estimatedWaitTime;
    maxWaitTime_ = response->maxWaitTime;
    isHeldUp_ = response->Status == RETRY;
    // Either status ends the waiting state, so the cancel button goes away once a match is found.
    matchStart_ = response->Status == START || response->Status == SUCCESS;
    switch (response->Status) {
        case SUCCESS:
            StartMatch(response);
            break;
        case INPROGRESS:
        case RETRY:
            IsWaitingForTeam = false;
            // Only the first answer of a queue starts the clock. With INPROGRESS at 5 s and RETRY
            // at 20 s the wait is still counted from 5 s.
            if (!std::exchange(isQueued_, true)) waitStartTime_ = Clock::Steady();
            break;
        case READYFORGROUP:
            IsWaitingForTeam = true;
            isQueued_ = false;  // the wait begins anew when the squad is complete
            break;
        case CANCELLED:
        case ACCOUNT_CAN_NOT_PLAY:
        case ACCOUNT_CAN_NOT_PLAY_MULTIPLAYER:
        case ACCOUNT_CAN_NOT_PLAY_RANKED:
            // Leaves first, so the message appears after the screen has been closed. In the
            // default case below, leaving is handed to ShowRefusal as a callback instead.
            Leave();
            ShowRefusal(response->Status);
            break;
        default:
            // The callback owns the view model, so it can run later without finding it gone; Leave
            // then does nothing if another screen is shown by that time.
            ShowRefusal(response->Status, [self = Shared(this)] { self->Leave(); });
    }
    NotifyViewModelChanged();
}

// The player's own slot is filled from local data, not from the answer. Its Show is set after
// ShowSlotsFor, so it is visible whatever number of players is needed.
void WaitForMatchViewModel::ShowPlayers(const FromLobby::MatchMakeResponse& response) {
    PlayerSlotViewModel& own = *Players.front();
    const FromLobby::UserTankData* tank = Data().FindUserTankData(RequestedTankId());
    own.Name = Data().FullUsername();
    own.SetTank(RequestedTankId());
    own.Flag = GetPlayerFlag(CachedPrefs::Lobby::CountryCode());
    own.TankLevel = tank ? GetTankLevelIcon(tank->TankLevel) : Ref<Sprite>();
    ShowSlotsFor(response.NeededPlayers, Players);
    own.Show = true;
    // In a group the other slots come from the group and the matched players are not read.
    if (Social().IsInGroup()) return OnGroupStatusChanged();

    size_t next = 1;
    for (const FromLobby::MatchMakePlayer& player : response.MatchedPlayers) {
        // He is in the list himself and is recognised by name, so that he does not take a second
        // slot. With A, himself and B matched, A gets slot 1 and B slot 2, given enough slots;
        // players beyond the last slot are left out.
        if (player.PlayerName == own.Name) {
            own.Fill(player);
            own.Ready = true;
        } else if (next < Players.size()) {
            Players[next]->Fill(player);
            Players[next++]->Ready = true;
        }
    }
}

void WaitForMatchViewModel::OnGroupStatusChanged() {
    const auto group = Social().Group();
    if (Context().MatchMakeRequest) FollowGroupMode(Context().MatchMakeRequest->SelectedGameMode);
    // While the squad is awaited, a member who leaves or joins ends the search for this player.
    // Once IsWaitingForTeam is false, a change of size is no longer looked at here.
    if (IsWaitingForTeam && group.size() != initialNumGroupMembers_) {
        // Else the lobby takes him into a match alone.
        SendToLobby(ToLobby::AbortMatchMaking());
        return Leave();
    }
    // Without a group nobody is awaited. In one, a single member who is not ready is enough to
    // keep the squad waiting.
    IsWaitingForTeam =
        Social().IsInGroup() && !std::ranges::all_of(group, &Game::Client::UserDataItem::IsReadyForMatch);

    size_t next = 1;
    for (const auto& member : group) {
        if (member->IsSelf()) {
            Players.front()->Ready = member->IsReadyForMatch();
        } else if (next < Players.size()) {
            // The counter moves only for other members, so the slots stay filled without a gap
            // wherever the player stands in the group.
            PlayerSlotViewModel& slot = *Players[next++];
            slot.Name = member->Username();
            slot.Ready = member->IsReadyForMatch();
            slot.SetTank(member->ActiveTankId());
            slot.Flag = GetPlayerFlag(member->CountryCode());
        }
    }
    NotifyViewModelChanged();
}

void WaitForMatchViewModel::StartMatch(const std::shared_ptr<FromLobby::MatchMakeResponse>& success) {
    Social().ResetSentGroupInvitations();
    // Other modes leave the counter alone. It is raised and saved before the match is entered, so
    // the saved value includes the match that is about to start.
    if (IsRealMatch(success->GameMode)) {
        CachedPrefs::Lobby::RealMatchCounter.Set(CachedPrefs::Lobby::RealMatchCounter() + 1);
        CachedPrefs::Save();
    }
    EnterMatch();
}

}  // namespace Vornholt::UI
