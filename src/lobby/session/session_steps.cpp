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
    void Ask(LobbyEvent<Answer>& answered,
             std::type_identity_t<std::function<void(const std::shared_ptr<Answer>&)>> store = {}) {
        const auto place = pending_.emplace(pending_.end());
        *place = answered.Subscribe([this, place, store](const auto& answer) {
            if (store) store(answer);
            pending_.erase(place);
        });
        lobby_.Send(Request());
    }

    size_t Count() const { return pending_.size(); }
    void GiveUp() { pending_.clear(); }

private:
    ILobby& lobby_;
    std::list<Engine::Subscription> pending_;
};

void StoreAccount(const std::shared_ptr<FromLobby::AccountInformation>& account) {
    ClientContext& context = ClientContext::Current();
    CachedPrefs::LoadServerSettings(account->UserSettings.value_or(""));
    context.EnableFpsLimit = CachedPrefs::Game::EnableFpsLimit();
    context.DataContext.AccountInformation = account;
    if (account->ReturnedInWeekOne) context.LogAttributionTrackingEvent(AttributionTrackingEvents::ReturnedWeek1);
    if (const auto& finished = account->PendingFinishedMatch) {
        ToLobby::MatchFinishedAck acknowledgement;
        acknowledgement.AccountId = finished->AccountId;
        acknowledgement.MatchId = finished->MatchId;
        context.SendToLobby(std::move(acknowledgement));
    }
}

/// Any other status than `SUCCESS` may still be followed by it.
Routine AskForMatch(ILobby& lobby, std::shared_ptr<const ToLobby::BaseMessage> request, float timeoutSec,
                    bool& succeeded) {
    succeeded = false;
    const Engine::Subscription answers = lobby.MatchMakeResponse.Subscribe(
        [&](const auto& answer) { succeeded |= answer->Status == FromLobby::MatchMakeResponse::MMStatus::SUCCESS; });
    lobby.Send(std::move(request));
    const auto hasSucceeded = [&] { return succeeded; };
    co_await WaitFor(hasSucceeded, timeoutSec);
}

}  // namespace

Routine PreLoginCheck::RunAsync(float timeoutSec) {
    const Engine::Subscription verdict =
        Lobby->PreCheckResponse.Subscribe([this](const auto& answer) { PreLoginCheckResult = answer; });
    ToLobby::PreLoginChecks request;
    request.ClientType = Common::GlobalStatics::GetClientType(Core::EngineCompilerInfo::TargetPlatform);
    request.AppVersion = Core::AppInfo::version();
    request.ContentVersion = ClientContext::Current().ContentVersion;
    Lobby->Send(std::move(request));

    const auto hasVerdict = [this] { return PreLoginCheckResult != nullptr; };
    co_await WaitFor(hasVerdict, timeoutSec);
    if (!hasVerdict()) throw std::runtime_error("PreLoginCheckResult timeout.");
}

Routine AcquireSessionInformation::Run(float timeoutSec) {
    PopupView->ClosePopup();
    ClientContext& context = ClientContext::Current();
    DataContext& data = context.DataContext;

    PendingAnswers answers(*Lobby);
    answers.Ask<ToLobby::RequestRegionData>(Lobby->RegionData, [&](const auto& region) { data.RegionData = region; });
    answers.Ask<ToLobby::RequestGlobalServerData>(Lobby->GlobalServerData,
                                                  [&](const auto& rules) { data.GlobalServerData = rules; });
    answers.Ask<ToLobby::RequestAccountInformation>(Lobby->AccountInformation, StoreAccount);
    answers.Ask<ToLobby::RequestServiceToResolveSuspension>(
        Lobby->ServiceToResolveSuspension, [&](const auto& service) {
            context.ServiceToResolveSuspension = service->AccountIsSuspended ? service->ServiceId : std::nullopt;
        });
    // The lobby connection has stored the answers that need nothing here.
    answers.Ask<ToLobby::RequestFreeTankRoster>(Lobby->FreeTankRoster);
    answers.Ask<ToLobby::RequestActiveMatchData>(
        Lobby->ActiveMatchData, [&](const auto& match) { IsInActiveMatch = match->AccountIsInActiveMatch; });
    answers.Ask<ToLobby::RequestUserAcquisitionData>(Lobby->UserAcquisitionClientData);
    answers.Ask<ToLobby::RequestRewardStatus>(Lobby->RewardStatus);

    const auto isComplete = [&] { return answers.Count() == 0; };
    co_await WaitFor(isComplete, timeoutSec);
    if (isComplete()) {
        Lobby->Send(ToLobby::AccountInformationAcknowledged());
        co_return;
    }

    Logger::Get("AcquireSessionInformation")
        .Error(Engine::Format("AcquireAccountInformation timeout. {0} missing packages.", answers.Count()));
    answers.GiveUp();
    PopupView->ShowFailure(StaticStringResource::FailureLoginFailed(), ClientMain::ReconnectConnections);
    while (true) co_await Engine::NextFrame();
}

Routine ReconnectToMatch::Run(float timeoutSec) {
    co_await AskForMatch(*Lobby, std::make_shared<ToLobby::ReconnectMatch>(), timeoutSec,
                         ReconnectToActiveMatchSuccess);
    if (!ReconnectToActiveMatchSuccess)
        Logger::Get("ReconnectToMatch").Info("MatchMakeResponse timeout while trying to reconnect to active match.");
}

Routine LaunchTutorial::Run(float timeoutSec) {
    CachedPrefs::Lobby::TutorialStartedCounter.Set(CachedPrefs::Lobby::TutorialStartedCounter() + 1);
    CachedPrefs::Save();

    const auto request = std::make_shared<ToLobby::RequestMatch>("Tank024", Common::Team::TeamInvalid);
    request->SelectedGameMode = Common::GameMode::Tutorial1;
    request->DesiredPlayMode = Common::GamePlayMode::Skirmish;
    co_await AskForMatch(*Lobby, request, timeoutSec, LaunchTutorialSuccess);
}

}  // namespace Vornholt::Game::Client
