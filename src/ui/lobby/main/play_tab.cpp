/*
 * Runs the panel from which a match is chosen. The control's OnStart activates the view model,
 * which then follows the lobby's data, offers commands for the modes and starts a short guided
 * tour once a certain reward can be claimed. The tutorial command sends its own request and
 * follows the answers until it can enter the match. Command and view model listen to the same
 * match making answers, so each keeps a flag or subscription that limits it to its own request.
 * The control itself only turns cards and keeps a ping routine running while it is enabled.
 */
#include "ui/lobby/main/play_tab.h"

#include <algorithm>

#include "client/context/analytics.h"
#include "client/context/attribution_tracking_events.h"
#include "client/context/cached_prefs.h"
#include "client/context/client_context.h"
#include "client/context/client_statics.h"
#include "client/context/levels.h"
#include "engine/core/time.h"
#include "engine/math/scalar.h"
#include "protocol/lobby/account_information.h"
#include "protocol/lobby/connection.h"
#include "protocol/lobby/profile.h"
#include "ui/lobby/matchmaking/match_making.h"
#include "ui/lobby/matchmaking/tank_entry_view_model.h"
#include "ui/lobby/rewards/account_rewards.h"
#include "ui/lobby/screen_helpers.h"

namespace Vornholt::UI {

using Common::GameMode;
using Common::GameServerMode;

static_assert(Engine::Registered<PlayTabViewModel, PlayTabControl>);

// ---- The first tutorial ----

void PlayTutorialCommand::Execute() {
    // Tests and sets the flag in one step, so a second tap sends nothing. Nothing clears it again:
    // one command object makes one request.
    if (std::exchange(isWaitingForMatchMakeResponse_, true)) return;
    // The subscription is in place before the request is sent, so the answer cannot slip past. The
    // handler holds a shared pointer to the command, which must therefore be owned by one itself.
    answered_ =
        Data().MatchMakeResponse.Subscribe([self = std::static_pointer_cast<PlayTutorialCommand>(shared_from_this()),
                                            lobby = std::weak_ptr(Context().Lobby())](const auto& response) {
            // The connection is remembered weakly, so that waiting does not keep an old one alive.
            // If it has been replaced in the meantime, the answer cannot belong to this request.
            if (lobby.lock() != Context().Lobby()) return self->answered_.Reset();  // it is about another request
            self->OnMatchMakeResponse(response);
        });
    ToLobby::RequestMatch request("", Common::Team::TeamInvalid);
    request.SelectedGameMode = GameMode::Tutorial1;
    request.DesiredPlayMode = Context().PlayMode;
    SendToLobby(std::move(request));
    NotifyContext();
}

// The three progress states only announce a change and keep listening. SUCCESS enters the match.
// Whatever leaves the switch ends in the exception below, with the subscription kept for RETRY and
// READYFORGROUP and dropped for the rest.
void PlayTutorialCommand::OnMatchMakeResponse(const std::shared_ptr<FromLobby::MatchMakeResponse>& response) {
    using enum FromLobby::MatchMakeResponse::MMStatus;
    switch (response->Status) {
        case INPROGRESS:
        case FOUND:
        case START:
            return NotifyContext();
        case SUCCESS:
            // Dropped before the match is entered, so a further answer cannot enter it twice.
            answered_.Reset();
            EnterMatch();
            LogAttributionTrackingEvent(Game::Client::AttributionTrackingEvents::TutorialStarted);
            SendToLobby(ToLobby::GameMetrics("Tutorial entered", 50, 0, 0));
            return NotifyContext();
        case RETRY:
        case READYFORGROUP:
            break;  // the answer is still to come
        default:
            answered_.Reset();  // else it would enter the next match that the player asks for
    }
    throw std::logic_error(
        Engine::Format("Unexpected OnMatchMakeResponse {0} received while starting tutorial.", response->Status));
}

void PlayTutorialCommand::NotifyContext() const {
    if (context_) context_->NotifyViewModelChanged();
}

// ---- The view model ----

namespace {

/// The reward whose claim the tutorial teaches.
constexpr std::string_view dailyLoginLevel2Reward = "c23e42e1-2d0c-43fd-8809-2b413283b8fb";

// Pushes all three steps at once, in the order in which the player has to tap: rewards tab, daily
// login tab, claim button.
void StartDailyLoginLevel2Tutorial() {
    // The two member pointers choose the side: the first step, for example, sets ShowTopArrow and
    // ShowTopMessageBox and leaves the other sides as they were.
    const auto push = [](const char* object, bool TutorialHighlightViewModel::*arrow,
                         bool TutorialHighlightViewModel::*messageBox, NLS::StaticString message,
                         std::function<void()> afterwards = {}) {
        const auto step = std::make_shared<TutorialHighlightViewModel>();
        step->ClickableWorldObjectName = object;
        (*step).*arrow = (*step).*messageBox = true;
        step->TutorialMessageResourceId = message.ResourceId();
        step->OnDisable = std::move(afterwards);
        Context().HighlightManager.PushHighlight(step);
    };
    using Step = TutorialHighlightViewModel;
    push("RewardsTabWorldObject", &Step::ShowTopArrow, &Step::ShowTopMessageBox,
         Strings::DailyLoginLevel2TutorialStep1);
    push("DailyLoginLevelTabWorldObject", &Step::ShowBottomArrow, &Step::ShowBottomMessageBox,
         Strings::DailyLoginLevel2TutorialStep2);
    push("DailyLoginLevel2RewardClaimButton", &Step::ShowRightArrow, &Step::ShowRightMessageBox,
         Strings::DailyLoginLevel2TutorialStep3, [] {
             // Only the last step carries this callback, so a tour that is broken off earlier is
             // not marked as completed and can become due again.
             CachedPrefs::Lobby::CompletedDailyLoginLevel2Tutorial.Set(true);
             CachedPrefs::Save();
         });
}

// Called at activation and at several data changes, so it has to check everything anew: the main
// screen is showing, the reward can be claimed, no highlight is queued and the tour was not
// completed before.
void StartDailyLoginTutorialIfDue() {
    const auto current = Screens().CurrentScreen();
    const bool isDue =
        current && current->ScreenId() == ScreenId::MainScreen &&
        std::ranges::any_of(AccountRewards(),
                            [](const AccountReward& reward) {
                                // A comparison of text, so the constant must be spelled exactly as
                                // ToString writes a GUID.
                                return reward.RewardGuid.ToString() == dailyLoginLevel2Reward && IsClaimable(reward);
                            }) &&
        Context().HighlightManager.IsHighlightQueueEmpty() && !CachedPrefs::Lobby::CompletedDailyLoginLevel2Tutorial();
    if (!isDue) return;
    ShowPopUp(std::make_shared<RegularMessagePopUpViewModel>(
        Strings::DailyLoginLevel2TutorialIntroHeader(), Strings::DailyLoginLevel2TutorialIntroContent(),
        Strings::GenericPopUpPositiveButtonOK(), [](GenericMessagePopUpViewModel& popUp) {
            // The pop-up goes first, because the highlights point at objects of the screen beneath
            // it.
            popUp.Close();
            StartDailyLoginLevel2Tutorial();
        }));
}

// The member pointer selects which mode's requirement is read. Levels are stored from 0 and shown
// from 1, so a stored 4 appears as 5. The text is empty until the lobby has sent its rules.
std::string RequirementText(int32_t FromLobby::GlobalServerData::*requirement) {
    const auto& rules = Data().GlobalServerData;
    return rules ? Strings::GameModeRequirementFormat((*rules).*requirement + 1) : "";
}

// True for the counter values 0, 1 and 2.
bool IsOneOfFirstThreeMatches() { return CachedPrefs::Lobby::RealMatchCounter() < 3; }

}  // namespace

void PlayTabViewModel::SetActive(bool active) {
    // Acts only on a change, so a repeated SetActive(true) does not activate the view model a
    // second time.
    if (active != IsActive()) active ? Activate() : Deactivate();
}

void PlayTabViewModel::OnActivate() {
    RefreshOn(Data().AccountInformation, Data().ProfileLevel, Data().UserTanks, Data().UserConfigs);
    WhileActive(Data().MatchMakeResponse, [this](const auto& response) { OnMatchMakeResponse(*response); });
    // Takes any arguments, since the three sources below pass different types and the check reads
    // the data itself.
    const auto startTutorial = [](auto&&...) { StartDailyLoginTutorialIfDue(); };
    WhileActive(Data().ProfileLevel, startTutorial);
    WhileActive(Data().UserTanks, startTutorial);
    WhileActive(Data().UserConfigs, startTutorial);
    // Checked directly too, so the tour need not wait for the next change of data.
    StartDailyLoginTutorialIfDue();
    NotifyViewModelChanged();
}

std::string PlayTabViewModel::PlayerName() const {
    return GetProfileLevelTitleShort(Data().GetPlayerProfileLevel()) + " " +
           Game::Client::ClientStatics::RemoveSuffix(Data().FullUsername());
}

Ref<Sprite> PlayTabViewModel::PlayerAvatarIcon() const { return GetProfileLevelIcon(Data().GetPlayerProfileLevel()); }

int32_t PlayTabViewModel::PlayerLevel() const {
    const auto& record = Data().ProfileLevel;
    return record ? MakeProfileLevelDisplayValue(record->Level) : 0;
}

float PlayTabViewModel::PlayerLevelProgressPercentage() const {
    const auto& record = Data().ProfileLevel;
    // A share and not a percentage, despite the name: 30 of 120 points give 0.25.
    return record ? ShareOf(record->NewProfilePointsSinceLastProfileLevelUp, record->ProfilePointsForNextProfileLevelUp)
                  : 0;
}

Command PlayTabViewModel::ShowTrainingPage(bool show) {
    return MakeCommand([this, show] {
        IsTrainingPageActive = show;
        NotifyViewModelChanged();
    });
}

// These commands lead to the choice of a tank first. Their CanExecute also answers whether the
// mode is unlocked.
Command PlayTabViewModel::PlaySoloCommand() const { return OpenTankPickingScreenCommand(GameMode::Solo); }
Command PlayTabViewModel::PlayPvpRegularCommand() const { return OpenTankPickingScreenCommand(GameMode::NormalPvp); }
Command PlayTabViewModel::PlaySimulatedCommand() const { return OpenTankPickingScreenCommand(GameMode::Simulated); }

Command PlayTabViewModel::PlayCoopCommand() {
    // Decided when the command is made, not when it is executed.
    if (!IsOneOfFirstThreeMatches()) return OpenTankPickingScreenCommand(GameMode::Coop);
    return MakeCommand([this] {
        RequestBeginnerMatch();
        // Lets OnMatchMakeResponse take the next answer. It is set after the request, so a request
        // that throws leaves no flag behind.
        isFirstOrSecondMatchInProgress_ = true;
    });
}

std::string PlayTabViewModel::SoloRequirementText() const {
    return RequirementText(&FromLobby::GlobalServerData::SoloProfileLevelRequirement);
}
std::string PlayTabViewModel::PvpRegularRequirementText() const {
    return RequirementText(&FromLobby::GlobalServerData::RegularPvpProfileLevelRequirement);
}
std::string PlayTabViewModel::CoopRequirementText() const {
    return RequirementText(&FromLobby::GlobalServerData::CoopProfileLevelRequirement);
}
std::string PlayTabViewModel::PlayWithFriendsRequirementText() const {
    return RequirementText(&FromLobby::GlobalServerData::PlayWithFriendsProfileLevelRequirement);
}
std::string PlayTabViewModel::PvpRankedRequirementText() const { return Strings::GameModeComingSoon(); }

Command PlayTabViewModel::OpenProfileCommand() const { return UI::OpenProfileCommand(Data().FullUsername()); }

void PlayTabViewModel::OnMatchMakeResponse(const FromLobby::MatchMakeResponse& response) {
    // Takes one answer for each beginner's request and ignores those to requests made elsewhere.
    if (!std::exchange(isFirstOrSecondMatchInProgress_, false)) return;
    if (response.Status == MatchMakeStatus::INPROGRESS && IsOneOfFirstThreeMatches()) {
        // No tank was chosen, so the entry is null. It is spelled with its type because a bare
        // nullptr would pass a different argument type. OpenScreen only makes the command, hence
        // Execute.
        OpenScreen(ScreenId::WaitForMatch, std::shared_ptr<TankEntryViewModel>())->Execute();
    } else {
        ShowRefusal(response.Status);
    }
}

// ---- The cards ----

void PlayTabControl::OnWake() {
    View::OnWake();
    // Without a solo card there is no entry for the mode, and lookups for it find nothing.
    if (SoloFront) cards_[GameServerMode::Solo] = {SoloFront, SoloBack};
    cards_[GameServerMode::Pvp] = {PvpFront, PvpBack};
    cards_[GameServerMode::Coop] = {CoopFront, CoopBack};
}

void PlayTabControl::OnStart() {
    View::OnStart();
    if (auto* tab = DataContext().As<PlayTabViewModel>()) tab->SetActive(true);
}

void PlayTabControl::OnEnable() {
    View::OnEnable();
    // The handle is kept so that OnDisable can stop the pings.
    pings_ = StartRoutine(PingLobby());
}

void PlayTabControl::OnDisable() {
    pings_.Stop();
    View::OnDisable();
}

Command PlayTabControl::FlipCommand(GameServerMode mode) {
    return std::make_shared<GenericCommand>([self = Ref(this), mode] { self->OnFlipCommand(mode); });
}

Command PlayTabControl::PlayTutorialCommand() const {
    auto* context = DataContext().As<GenericViewModel>();
    // Each call makes a new command with its own waiting flag. The UI qualifier is needed because
    // this method hides the class of the same name.
    return std::make_shared<UI::PlayTutorialCommand>(context ? context->shared_from_this() : nullptr);
}

void PlayTabControl::OnFlipCommand(GameServerMode mode) {
    for (auto& [key, card] : cards_)
        if (card.ShowsBack) Flip(card);
    if (const auto card = cards_.find(mode); card != cards_.end()) Flip(card->second);
}

void PlayTabControl::Flip(Card& card) {
    // ShowsBack changes at once, before the animation, so it names the side the card is turning
    // to. The old value tells which side has to leave.
    const bool showsBack = std::exchange(card.ShowsBack, !card.ShowsBack);
    StartRoutine(showsBack ? Turn(card.Back, card.Front) : Turn(card.Front, card.Back));
}

Engine::Routine PlayTabControl::Turn(Ref<Engine::Rectangle> outgoing, Ref<Engine::Rectangle> incoming) const {
    const auto turnTo = [](Engine::Rectangle& side, float degrees) {
        side.Object()->SetRotation(Quaternion::Euler(0, degrees, 0));
    };
    // Each side gets half of the time. With 0.2 seconds the outgoing side is at 45 degrees after
    // 0.05, and the incoming one at -45 after 0.15.
    const float duration = FlipAnimationDurationSeconds, half = duration / 2;
    float elapsed = 0;
    for (; elapsed < half; elapsed += Engine::Time::FrameTime()) {
        turnTo(*outgoing, 90 * elapsed / half);
        co_await Engine::EndOfFrame();
    }
    turnTo(*outgoing, 90);
    // The sides are swapped at 90 degrees, where the card is seen edge-on and the change does not
    // show.
    outgoing->Object()->SetActive(false);
    incoming->Object()->SetActive(true);
    // elapsed runs on from the first loop, so a late frame does not lengthen the turn: at 0.12 of
    // 0.2 seconds the incoming side starts at -72 degrees.
    for (; elapsed < duration; elapsed += Engine::Time::FrameTime()) {
        turnTo(*incoming, 90 * (elapsed - half) / half - 90);
        co_await Engine::EndOfFrame();
    }
    // Frames rarely end exactly on the duration, so the final angle is set outright. A duration of
    // 0 skips both loops, and with them the division by half.
    turnTo(*incoming, 0);
}

}  // namespace Vornholt::UI
