#include "dev/devlobby/account_store.h"
#include "dev/devlobby/lobby_agent.h"
#include "dev/devlobby/match_maker.h"
#include "dev/devlobby/rewards.h"
#include "dev/devlobby/settings.h"
#include "dev/devlobby/tokens.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "net/common/global_statics.h"
#include "protocol/lobby/connection.h"
#include "protocol/lobby/login.h"

namespace Vornholt::Dev {

namespace {

using Common::LoginRequestResult;
using Engine::Format;

const Engine::Logger loginLog = Engine::Logger::Get("LobbyAgent");

/// A connection that holds an account gives way to a new one only when it has been silent for so long: two clients with
/// one token would throw each other out for ever.
constexpr double takeOverSeconds = 25;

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

Account& CreateAccount(LobbyAgent& agent, std::string_view token) {
    Account& account = agent.Accounts.Create(token);
    account.Prefix = Common::GlobalStatics::GuestUsername;
    // No two accounts share it, so full names are unique whatever names their players choose.
    account.Suffix = std::to_string(1000 + account.Id);
    account.Rights = agent.Settings.DevelopmentRights;
    account.BattlePoints = agent.Settings.StartBattlePoints;
    account.BraskPoints = agent.Settings.StartBraskPoints;
    account.AddTank(FirstTankId);
    return account;
}

ToClient::RequestLoginResponse LogIn(LobbyAgent& agent, Session& session, const FromClient::RequestLogin& request) {
    const auto refuse = [](LoginRequestResult result) { return With(&ToClient::RequestLoginResponse::Result, result); };
    if (const auto refusal = RefusalOf(request.AuthenticationMethod)) return refuse(*refusal);

    // A client keeps a refused token for ever, so an unknown one gets a new account, like none.
    std::string token = request.GuestToken.value_or("");
    const Account* account = agent.Accounts.FindByToken(token);
    if (!account) {
        if (agent.Accounts.All().size() >= AccountStore::MaxAccounts)
            return refuse(LoginRequestResult::AccountCreationLimitExceeded);
        token = NewToken();
        account = &CreateAccount(agent, token);
    }
    if (Session* holder = agent.Clients.Find(account->Id); holder && holder != &session) {
        if (Engine::Clock::Steady() - holder->LastHeard < takeOverSeconds)
            return refuse(LoginRequestResult::InternalError);
        agent.Clients.Close(*holder);
    }
    agent.Clients.LogOut(session);
    session.AccountId = account->Id;
    BeginDay(agent.Edit(session));
    loginLog.Info(Format("Account {0} has logged in.", account->Id));

    ToClient::RequestLoginResponse response;
    response.AccountId = account->Id;
    response.GuestToken = token;
    response.ForceNameChange =
        agent.Settings.ForceNameChange && account->Prefix == Common::GlobalStatics::GuestUsername;
    return response;
}

}  // namespace

void AnswerConnectionRequests(LobbyAgent& agent) {
    agent.OnStranger<FromClient::ClientInfo>([](Session&, const auto& info) {
        loginLog.Info(Format("A client {0}.{1}.{2} on {3} has come.", info.VersionMajor, info.VersionMinor,
                             info.VersionRevision, Printable(info.OS.value_or(""))));
    });
    agent.OnStranger<FromClient::LogMessage>([](Session& session, const auto& line) {
        loginLog.Info(
            Format("The client of account {0} logs: {1}", session.AccountId, Printable(line.Message.value_or(""))));
    });
    agent.OnStranger<FromClient::GameMetrics>([](Session& session, const auto& metrics) {
        loginLog.Debug(Format("Account {0}: {1}", session.AccountId, Printable(metrics.ToString())));
    });
    agent.OnStranger<FromClient::Alive>([&agent](Session& session, const auto&) {
        agent.Clients.Send(session, With(&ToClient::AliveResponse::responseTimestamp, UnixNow()));
    });
    agent.OnStranger<FromClient::PreLoginChecks>([&agent](Session& session, const auto&) {
        const auto verdict = ToClient::PreCheckResult(agent.Settings.PreCheckResult);
        agent.Clients.Send(session, With(&ToClient::PreLoginChecksResponse::PreCheckResult, verdict));
    });
    agent.OnStranger<FromClient::RequestLogin>(
        [&agent](Session& session, const auto& request) {
            agent.Clients.Send(session, LogIn(agent, session, request));
        },
        Share(With(&ToClient::RequestLoginResponse::Result, LoginRequestResult::InternalError)));

    agent.On<FromClient::Logout>([&agent](Session& session, const auto&) { agent.Clients.LogOut(session); });
    agent.On<FromClient::LobbyPing>([&agent](Session& session, const auto& ping) {
        agent.Clients.Send(session, With(&ToClient::LobbyPingResponse::ClientTimeSec, ping.ClientTimeSec));
        agent.Matches.NoteInLobby(*session.AccountId);
    });
}

}  // namespace Vornholt::Dev
