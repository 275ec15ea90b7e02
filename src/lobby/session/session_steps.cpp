/*
 * Carries out the launcher's exchanges with the lobby: the check before the login, the fetching of
 * session data, the return to a running match and the start of the tutorial. Each step subscribes
 * to the answer first, then sends, then waits with a time limit and looks at its condition again
 * to tell success from timeout. Results are left in the step's own fields for the caller. The
 * steps differ in how they fail: by an exception, by a pop-up that holds the routine, or by a flag
 * that stays false.
 */
#include "lobby/session/session_steps.h"

#include <list>
#include <stdexcept>

#include "client/context/base_client_main.h"
#include "client/context/cached_prefs.h"
#include "client/context/client_context.h"
#include "engine/core/log.h"
#include "game/core/app_info.h"
#include "game/core/loading/common_context.h"
#include "lobby/session/launcher_popup_view.h"
#include "lobby/session/wait_for.h"
#include "net/common/global_statics.h"
#include "nls/static_string_resource.h"
#include "protocol/lobby/account_information.h"
#include "protocol/lobby/account_settings.h"
#include "protocol/lobby/acquisitions.h"
#include "protocol/lobby/connection.h"
#include "protocol/lobby/login.h"
#include "protocol/lobby/match_making.h"
#include "protocol/lobby/match_result.h"
#include "protocol/lobby/rewards.h"
#include "protocol/lobby/tanks.h"

namespace Vornholt::Game::Client {

using Engine::Routine;

namespace {

/// Requests that are out. Each counts the first answer of its kind, in whatever order they come.
class PendingAnswers {
public:
    explicit PendingAnswers(ILobby& lobby) : lobby_(lobby) {}

    template <class Request, class Answer>
    void Ask(Answer& answer) {
        // The empty entry is made first so that the callback knows its own place. On the first
        // answer it erases its subscription, which is why a second answer of that kind is not
        // counted. A list is needed here: erasing one entry leaves the iterators held by the other
        // callbacks valid.
        const auto place = pending_.emplace(pending_.end());
        *place = answer.Subscribe([this, place](const auto&) { pending_.erase(place); });
        // Sent only once the subscription stands, so even an immediate answer is counted.
        lobby_.Send(Request());
    }

    size_t Count() const { return pending_.size(); }
    // Ends the subscriptions, so late answers no longer reach this object. `Count` is 0
    // afterwards, as if all had come.
    void GiveUp() { pending_.clear(); }

private:
    ILobby& lobby_;
    std::list<Engine::Subscription> pending_;
};

/// Any other status than `SUCCESS` may still be followed by it.
Routine AskForMatch(ILobby& lobby, std::shared_ptr<const ToLobby::BaseMessage> request, float timeoutSec,
                    bool& succeeded) {
    // Cleared first, because the wait below would end at once on a flag left from an earlier run.
    succeeded = false;
    // The flag is only ever added to, so a different status after `SUCCESS` does not take it back.
    // A refusal does not end the wait either; it lasts until success or the time limit.
    const Engine::Subscription answers = Data().MatchMakeResponse.Subscribe(
        [&](const auto& answer) { succeeded |= answer->Status == FromLobby::MatchMakeResponse::MMStatus::SUCCESS; });
    lobby.Send(std::move(request));
    const auto hasSucceeded = [&] { return succeeded; };
    co_await WaitFor(hasSucceeded, timeoutSec);
}

}  // namespace

Routine PreLoginCheck::RunAsync(float timeoutSec) {
    const Engine::Subscription verdict =
        Data().PreLoginChecksResponse.Subscribe([this](const auto& answer) { PreLoginCheckResult = answer; });
    ToLobby::PreLoginChecks request;
    request.ClientType = Common::GlobalStatics::GetClientType(Core::EngineCompilerInfo::TargetPlatform);
    request.AppVersion = Core::AppInfo::version();
    request.ContentVersion = ClientContext::Current().ContentVersion;
    Lobby->Send(std::move(request));

    const auto hasVerdict = [this] { return PreLoginCheckResult != nullptr; };
    co_await WaitFor(hasVerdict, timeoutSec);
    // The condition is asked again, not the clock, so a verdict that arrives just at the deadline
    // still counts. What the verdict says is not judged here; the caller reads it from
    // `PreLoginCheckResult`.
    if (!hasVerdict()) throw std::runtime_error("PreLoginCheckResult timeout.");
}

Routine AcquireSessionInformation::Run(float timeoutSec) {
    PopupView->ClosePopup();
    DataContext& data = Data();
    // The eight requests go out together and share one time limit; they are not awaited one by
    // one.
    PendingAnswers answers(*Lobby);
    answers.Ask<ToLobby::RequestRegionData>(data.RegionData);
    answers.Ask<ToLobby::RequestGlobalServerData>(data.GlobalServerData);
    answers.Ask<ToLobby::RequestAccountInformation>(data.AccountInformation);
    answers.Ask<ToLobby::RequestServiceToResolveSuspension>(data.ServiceToResolveSuspension);
    answers.Ask<ToLobby::RequestFreeTankRoster>(data.FreeTankRoster);
    answers.Ask<ToLobby::RequestActiveMatchData>(data.ActiveMatchData);
    answers.Ask<ToLobby::RequestUserAcquisitionData>(data.UserAcquisitionClientData);
    answers.Ask<ToLobby::RequestRewardStatus>(data.RewardStatus);

    const auto isComplete = [&] { return answers.Count() == 0; };
    co_await WaitFor(isComplete, timeoutSec);
    if (isComplete()) {
        // `ActiveMatchData` may be read only on this path, where its answer is known to have come.
        IsInActiveMatch = data.ActiveMatchData->AccountIsInActiveMatch;
        // The lobby gets the acknowledgement only when all eight answers are in, not after the
        // account information alone.
        Lobby->Send(ToLobby::AccountInformationAcknowledged());
        co_return;
    }

    Logger::Get("AcquireSessionInformation")
        .Error(Engine::Format("AcquireAccountInformation timeout. {0} missing packages.", answers.Count()));
    // Must follow the log entry, which needs the count. The endless loop below keeps this routine
    // and its locals alive, so the subscriptions would not end by themselves.
    answers.GiveUp();
    // The caller never resumes after this, and so cannot go on with incomplete data. The way out
    // is the button, which calls `ReconnectConnections`.
    PopupView->ShowFailure(StaticStringResource::FailureLoginFailed(), ClientMain::ReconnectConnections);
    while (true) co_await Engine::NextFrame();
}

Routine ReconnectToMatch::Run(float timeoutSec) {
    co_await AskForMatch(*Lobby, std::make_shared<ToLobby::ReconnectMatch>(), timeoutSec,
                         ReconnectToActiveMatchSuccess);
    // Also reached when answers did come but none of them was `SUCCESS`.
    if (!ReconnectToActiveMatchSuccess)
        Logger::Get("ReconnectToMatch").Info("MatchMakeResponse timeout while trying to reconnect to active match.");
}

Routine LaunchTutorial::Run(float timeoutSec) {
    // Counted and saved before the request goes out, so that a run which is broken off later has
    // been counted already.
    CachedPrefs::Lobby::TutorialStartedCounter.Set(CachedPrefs::Lobby::TutorialStartedCounter() + 1);
    CachedPrefs::Save();

    const auto request = std::make_shared<ToLobby::RequestMatch>("Tank024", Common::Team::TeamInvalid);
    request->SelectedGameMode = Common::GameMode::Tutorial1;
    request->DesiredPlayMode = Common::GamePlayMode::Skirmish;
    co_await AskForMatch(*Lobby, request, timeoutSec, LaunchTutorialSuccess);
}

}  // namespace Vornholt::Game::Client
