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

/// For those who are neither guests nor known to a sign-in service.
LoginRequestResult RefusalOf(Common::AuthenticationMethod method) {
    switch (method) {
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
    account.BattlePoints = agent.Settings.StartBattlePoints;
    account.BraskPoints = agent.Settings.StartBraskPoints;
    account.AddTank(FirstTankId);
    return account;
}

/// When all places are taken, an account that has never finished a match gives way, the oldest first. A name, a friend
/// or the tutorial would not keep it: they cost a few messages. Neither would a match that its player has left, if
/// there is no other.
bool MakeRoom(LobbyAgent& agent) {
    const auto& accounts = agent.Accounts.All();
    if (accounts.size() < AccountStore::MaxAccounts) return true;
    for (const auto isKept : {&MatchMaker::IsInMatch, &MatchMaker::IsPlaying}) {
        const auto unused = std::ranges::find_if(accounts, [&](const auto& entry) {
            const auto& [id, account] = entry;
            return account.TotalMatches == 0 && !agent.Clients.Find(id) && !(agent.Matches.*isKept)(id);
        });
        if (unused == accounts.end()) continue;
        agent.Accounts.Remove(unused->first);
        return true;
    }
    return false;
}

ToClient::RequestLoginResponse LogIn(LobbyAgent& agent, Session& session, const FromClient::RequestLogin& request) {
    const auto refuse = [](LoginRequestResult result) { return With(&ToClient::RequestLoginResponse::Result, result); };
    const auto identity = IdentityOf(request.AuthenticationMethod, request.OAuthToken, agent.Settings);
    if (!identity && request.AuthenticationMethod != Common::AuthenticationMethod::Guest)
        return refuse(RefusalOf(request.AuthenticationMethod));

    // A client keeps a refused token for ever, so an unknown one gets a new account, like none.
    std::string token = request.GuestToken.value_or("");
    const Account* account = identity ? agent.Accounts.FindByIdentity(*identity) : agent.Accounts.FindByToken(token);
    if (!account && !identity && session.NewAccountToken) {
        // The client has missed the answer that told it.
        token = *session.NewAccountToken;
        account = agent.Accounts.FindByToken(token);
    }
    if (!account) {
        if (session.NewAccountToken || !agent.People.Limits.Take(Deed::MakeAccount, session.ClientAddress) ||
            !MakeRoom(agent))
            return refuse(LoginRequestResult::AccountCreationLimitExceeded);
        session.NewAccountToken = token = NewToken();
        Account& created = CreateAccount(agent, token);
        if (identity) {
            created.TokenHash.clear();
            created.Identities = {*identity};
        }
        account = &created;
    }
    if (Session* holder = agent.Clients.Find(account->Id); holder && holder != &session) {
        if (Engine::Clock::Steady() - holder->LastHeard.value_or(0) < takeOverSeconds)
            return refuse(LoginRequestResult::InternalError);
        agent.Clients.Close(*holder);
    }
    agent.Clients.LogOut(session);
    session.AccountId = account->Id;
    Account& entering = agent.Edit(session);
    entering.LastLogin = UnixNow();
    entering.Rights = agent.Settings.DevelopmentRights;
    BeginDay(entering);
    if (agent.Clients.MayLog(session))
        loginLog.Info(Format("Account {0} has logged in with client {1}.", account->Id, session.ClientVersion));

    ToClient::RequestLoginResponse response;
    response.AccountId = account->Id;
    if (!identity) response.GuestToken = token;
    response.ForceNameChange =
        agent.Settings.ForceNameChange && account->Prefix == Common::GlobalStatics::GuestUsername;
    return response;
}

}  // namespace

void AnswerConnectionRequests(LobbyAgent& agent) {
    // Strangers could fill the log, so it hears of them when they log in.
    agent.OnStranger<FromClient::ClientInfo>([](Session& session, const auto& info) {
        session.ClientVersion = Format("{0}.{1}.{2} on {3}", info.VersionMajor, info.VersionMinor, info.VersionRevision,
                                       Printable(info.OS.value_or("").substr(0, 100)));
    });
    agent.On<FromClient::LogMessage>([&agent](Session& session, const auto& line) {
        if (!agent.Clients.MayLog(session)) return;
        loginLog.Info(
            Format("The client of account {0} logs: {1}", session.AccountId, Printable(line.Message.value_or(""))));
    });
    agent.On<FromClient::GameMetrics>([](Session& session, const auto& metrics) {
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
        agent.Matches.NotePing(*session.AccountId);
        NotePrivateLinesSeen(agent, *session.AccountId);
    });
}

}  // namespace Vornholt::Dev
