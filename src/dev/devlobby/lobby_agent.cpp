#include "dev/devlobby/lobby_agent.h"

#include "dev/devlobby/account_messages.h"
#include "dev/devlobby/account_store.h"
#include "dev/devlobby/match_maker.h"
#include "dev/devlobby/results.h"
#include "dev/devlobby/rewards.h"
#include "dev/devlobby/settings.h"
#include "dev/devlobby/tokens.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "net/common/global_statics.h"
#include "net/common/util.h"
#include "protocol/lobby/connection.h"
#include "protocol/lobby/local_match.h"
#include "protocol/lobby/shop.h"

namespace Vornholt::Dev {

namespace {

using Common::LoginRequestResult;
using Engine::Format;

const Engine::Logger log = Engine::Logger::Get("LobbyAgent");

/// A connection that holds an account gives way to a new one only when it has been silent for so long: two clients with
/// one token would throw each other out for ever.
constexpr double takeOverSeconds = 25;
constexpr size_t longestSettings = 64 * 1024;

/// A message with one field set.
template <class TMessage, class TValue>
TMessage With(TValue TMessage::*field, std::type_identity_t<TValue> value) {
    TMessage message;
    message.*field = std::move(value);
    return message;
}

/// Only guests can log in here.
std::optional<LoginRequestResult> RefusalOf(Common::AuthenticationMethod method) {
    switch (method) {
        case Common::AuthenticationMethod::Guest:
            return {};
        case Common::AuthenticationMethod::HalvorikOffice:
            return LoginRequestResult::ForbiddenIpAddress;
        case Common::AuthenticationMethod::GameCenter:
            return LoginRequestResult::InvalidGameCenterLoginData;
        default:
            return LoginRequestResult::InvalidAuthToken;
    }
}

std::vector<Common::ValidationError> FaultsOfName(const std::string& name) {
    using enum Common::ValidationError;
    std::vector<Common::ValidationError> faults;
    if (name.size() < 3) faults.push_back(TooShort);
    if (name.size() > 16) faults.push_back(TooLong);
    if (!std::ranges::all_of(name, [](uint8_t character) { return character < 128 && std::isalnum(character); }))
        faults.push_back(IllegalCharactersUsername);
    if (Engine::EqualIgnoringCase(name, Common::GlobalStatics::GuestUsername)) faults.push_back(ReservedUsername);
    return faults;
}

}  // namespace

LobbyAgent::LobbyAgent(const DevLobbySettings& settings, const Catalogue& catalogue, AccountStore& accounts,
                       Sessions& sessions, MatchMaker& matches)
    : settings_(settings), catalogue_(catalogue), accounts_(accounts), sessions_(sessions), matches_(matches) {
    HandleConnection();
    HandleSessionRequests();
    HandleAccountChanges();
    HandleMatches();
    publicActions_.SetDefaultAction([this](Session& session, const Net::Message& message) {
        if (session.AccountId) accountActions_.ProcessEvent(session, message);
    });
    accountActions_.SetDefaultAction([](Session& session, const Net::Message& message) {
        log.Debug(Format("{0} of account {1} is ignored.", Net::ShortName(Net::TypeOf(message)), session.AccountId));
    });
    subscriptions_.push_back(sessions_.OnMessage.Subscribe(
        [this](Session& session, const Net::Message& message) { Dispatch(session, message); }));
    subscriptions_.push_back(sessions_.OnLoggedOut.Subscribe([this](int64_t accountId) {
        log.Info(Format("Account {0} has left.", accountId));
        matches_.NoteLoggedOut(accountId);
    }));
}

template <class TRequest>
void LobbyAgent::On(std::function<void(Session&, const TRequest&)> handler,
                    std::shared_ptr<const Net::Message> refusal) {
    accountActions_.SetAction<TRequest>(std::move(handler));
    if (refusal) refusals_[Net::TypeOf<TRequest>()] = std::move(refusal);
}

template <class TRequest>
void LobbyAgent::Tell(auto answerOf) {
    On<TRequest>([this, answerOf](Session& session, const TRequest&) {
        sessions_.Send(session, answerOf(accounts_.Get(*session.AccountId)));
    });
}

void LobbyAgent::Dispatch(Session& session, const Net::Message& message) {
    try {
        publicActions_.ProcessEvent(session, message);
    } catch (const std::exception& failure) {
        log.Error(Format("{0} of account {1} failed.", Net::ShortName(Net::TypeOf(message)), session.AccountId),
                  failure);
        const auto refusal = refusals_.find(Net::TypeOf(message));
        if (refusal != refusals_.end()) sessions_.Send(session, refusal->second);
    }
}

Account& LobbyAgent::EditAccount(const Session& session) { return accounts_.Edit(*session.AccountId); }

void LobbyAgent::HandleConnection() {
    publicActions_.SetAction<FromClient::ClientInfo>([](Session&, const auto& info) {
        log.Info(Format("A client {0}.{1}.{2} on {3} has come.", info.VersionMajor, info.VersionMinor,
                        info.VersionRevision, Printable(info.OS.value_or(""))));
    });
    publicActions_.SetAction<FromClient::LogMessage>([](Session& session, const auto& line) {
        log.Info(
            Format("The client of account {0} logs: {1}", session.AccountId, Printable(line.Message.value_or(""))));
    });
    publicActions_.SetAction<FromClient::GameMetrics>([](Session& session, const auto& metrics) {
        log.Debug(Format("Account {0}: {1}", session.AccountId, Printable(metrics.ToString())));
    });
    publicActions_.SetAction<FromClient::Alive>([this](Session& session, const auto&) {
        sessions_.Send(session, With(&ToClient::AliveResponse::responseTimestamp, UnixNow()));
    });
    publicActions_.SetAction<FromClient::PreLoginChecks>([this](Session& session, const auto&) {
        const auto verdict = ToClient::PreCheckResult(settings_.PreCheckResult);
        sessions_.Send(session, With(&ToClient::PreLoginChecksResponse::PreCheckResult, verdict));
    });
    publicActions_.SetAction<FromClient::RequestLogin>(
        [this](Session& session, const auto& request) { sessions_.Send(session, LogIn(session, request)); });
    refusals_[Net::TypeOf<FromClient::RequestLogin>()] =
        Share(With(&ToClient::RequestLoginResponse::Result, LoginRequestResult::InternalError));

    On<FromClient::Logout>([this](Session& session, const auto&) { sessions_.LogOut(session); });
    On<FromClient::LobbyPing>([this](Session& session, const auto& ping) {
        sessions_.Send(session, With(&ToClient::LobbyPingResponse::ClientTimeSec, ping.ClientTimeSec));
        matches_.NoteInLobby(*session.AccountId);
    });
}

ToClient::RequestLoginResponse LobbyAgent::LogIn(Session& session, const FromClient::RequestLogin& request) {
    const auto refuse = [](LoginRequestResult result) { return With(&ToClient::RequestLoginResponse::Result, result); };
    if (const auto refusal = RefusalOf(request.AuthenticationMethod)) return refuse(*refusal);

    // A client keeps a refused token for ever, so an unknown one gets a new account, like none.
    std::string token = request.GuestToken.value_or("");
    const Account* account = accounts_.FindByToken(token);
    if (!account) {
        if (accounts_.All().size() >= AccountStore::MaxAccounts)
            return refuse(LoginRequestResult::AccountCreationLimitExceeded);
        token = NewToken();
        account = &CreateAccount(token);
    }
    if (Session* holder = sessions_.Find(account->Id); holder && holder != &session) {
        if (Engine::Clock::Steady() - holder->LastHeard < takeOverSeconds)
            return refuse(LoginRequestResult::InternalError);
        sessions_.Close(*holder);
    }
    sessions_.LogOut(session);
    session.AccountId = account->Id;
    BeginDay(EditAccount(session));
    log.Info(Format("Account {0} has logged in.", account->Id));

    ToClient::RequestLoginResponse response;
    response.AccountId = account->Id;
    response.GuestToken = token;
    response.ForceNameChange = settings_.ForceNameChange && account->Prefix == Common::GlobalStatics::GuestUsername;
    return response;
}

Account& LobbyAgent::CreateAccount(std::string_view token) {
    Account& account = accounts_.Create(token);
    account.Prefix = Common::GlobalStatics::GuestUsername;
    // No two accounts share it, so full names are unique whatever names their players choose.
    account.Suffix = std::to_string(1000 + account.Id);
    account.Rights = settings_.DevelopmentRights;
    account.BattlePoints = settings_.StartBattlePoints;
    account.BraskPoints = settings_.StartBraskPoints;
    account.EditTank(FirstTankId).IsOwned = true;
    return account;
}

void LobbyAgent::HandleSessionRequests() {
    Tell<FromClient::RequestRegionData>([](const Account&) { return ToClient::RegionData(); });
    Tell<FromClient::RequestGlobalServerData>([this](const Account& account) {
        auto data = GlobalServerDataOf(account);
        // The tutorial would take the player out of the match that he comes back to.
        data.DisableTutorial = !settings_.Tutorial || matches_.HasRunningMatch(account.Id);
        return data;
    });
    On<FromClient::RequestAccountInformation>([this](Session& session, const auto&) {
        session.Withheld.clear();  // the answer holds all of it
        sessions_.Send(session, AccountInformationOf(accounts_.Get(*session.AccountId), catalogue_));
    });
    Tell<FromClient::RequestServiceToResolveSuspension>(
        [](const Account&) { return ToClient::ServiceToResolveSuspension(); });
    Tell<FromClient::RequestFreeTankRoster>([this](const Account&) {
        ToClient::FreeTankRoster roster;
        for (const Catalogue::Tank& tank : catalogue_.Tanks) roster.TankIds.push_back(tank.Id);
        return roster;
    });
    Tell<FromClient::RequestActiveMatchData>([this](const Account& account) {
        return With(&ToClient::ActiveMatchData::AccountIsInActiveMatch, matches_.HasRunningMatch(account.Id));
    });
    Tell<FromClient::RequestUserAcquisitionData>(
        [this](const Account& account) { return AcquisitionsOf(account, catalogue_); });
    On<FromClient::RequestRewardStatus>(
        [this](Session& session, const auto&) {
            Account& account = EditAccount(session);
            // A new day credits the missions that were left unclaimed.
            if (BeginDay(account)) sessions_.Send(session, AcquisitionsOf(account, catalogue_));
            sessions_.Send(session, RewardStatusOf(account));
        },
        std::make_shared<ToClient::RewardStatus>());
    On<FromClient::AccountInformationAcknowledged>(
        [this](Session& session, const auto&) { sessions_.SetReady(session); });

    Tell<FromClient::RequestTankData>([this](const Account& account) { return UserTanksOf(account, catalogue_); });
    Tell<FromClient::RequestForumToken>([](const Account&) {
        using Response = ToClient::RequestForumTokenResponse;
        return With(&Response::Result, Response::ResultType::InternalError);
    });
}

void LobbyAgent::HandleAccountChanges() {
    On<FromClient::SaveSettings>([this](Session& session, const auto& request) {
        const auto& text = request.UserSettings;
        if (text && text->size() <= longestSettings) EditAccount(session).Settings = *text;
    });
    On<FromClient::ChangeUsername>(
        [this](Session& session, const auto& request) {
            sessions_.Send(session, Rename(EditAccount(session), request.NewUsername.value_or("")));
        },
        std::make_shared<ToClient::ChangeUsernameResponse>());

    const auto noRewards = std::make_shared<ToClient::RewardStatus>();
    On<FromClient::ClaimReward>([this](Session& session, const auto& request) { Claim(session, request.RewardId); },
                                noRewards);
    On<FromClient::ClaimMissionReward>(
        [this](Session& session, const auto& request) { Claim(session, request.MissionRewardId); }, noRewards);

    using BoostResponse = ToClient::PurchasePostBattleBoostResponse;
    On<FromClient::PurchasePostBattleBoostRequest>(
        [this](Session& session, const auto& request) {
            Account& account = EditAccount(session);
            const BoostResponse response = SellBoost(account, request);
            if (response.Result == BoostResponse::ResultType::Success) {
                sessions_.Send(session, UserTanksOf(account, catalogue_));
                sessions_.Send(session, AcquisitionsOf(account, catalogue_));
            }
            sessions_.Send(session, response);
        },
        Share(With(&BoostResponse::Result, BoostResponse::ResultType::InternalError)));
}

ToClient::ChangeUsernameResponse LobbyAgent::Rename(Account& account, const std::string& name) {
    ToClient::ChangeUsernameResponse response;
    response.OldUsername = account.FullName();
    response.validationErrors = FaultsOfName(name);
    if (response.validationErrors.empty()) {
        account.Prefix = name;
        response.changeUsernameResult = ToClient::ChangeUsernameResult::SUCCESS;
    }
    // The client takes this name over even from a refusal.
    response.NewUsername = account.FullName();
    return response;
}

void LobbyAgent::Claim(Session& session, int64_t rewardId) {
    Account& account = EditAccount(session);
    const int64_t premiumEnd = account.PremiumEnd;
    if (Dev::Claim(account, rewardId)) sessions_.Send(session, AcquisitionsOf(account, catalogue_));
    if (account.PremiumEnd != premiumEnd) {
        const Net::DateTimeOffset end{Common::Util::UnixTimestampToDateTime(account.PremiumEnd)};
        sessions_.Send(session, With(&ToClient::UserPremiumData::PremiumExpirationDate, end));
    }
    sessions_.Send(session, RewardStatusOf(account));
}

void LobbyAgent::HandleMatches() {
    using Response = ToClient::MatchMakeResponse;
    const auto failure = Share(With(&Response::Status, Response::MMStatus::FAILURE));
    On<FromClient::RequestMatch>(
        [this](Session& session, const auto& request) { matches_.Request(*session.AccountId, request); }, failure);
    On<FromClient::ReconnectMatch>([this](Session& session, const auto&) { matches_.Reconnect(*session.AccountId); },
                                   failure);
    On<FromClient::AbortMatchMaking>([this](Session& session, const auto&) { matches_.Abort(*session.AccountId); },
                                     Share(With(&Response::Status, Response::MMStatus::CANCELLED)));
    On<FromClient::LocalMatchResult>([this](Session& session, const auto& report) {
        matches_.TakeLocalResult(*session.AccountId,
                                 report.MatchResult ? *report.MatchResult : FromServer::MatchResult());
    });
    On<FromClient::MatchFinishedAck>([this](Session& session, const auto& ack) {
        Account& account = EditAccount(session);
        const auto pending = PendingResultOf(account);
        if (pending && pending->MatchId == ack.MatchId && account.Id == ack.AccountId) account.PendingResult.clear();
    });
}

}  // namespace Vornholt::Dev
