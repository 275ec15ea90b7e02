#include "dev/devlobby/lobby_agent.h"

#include "dev/devlobby/account_store.h"
#include "dev/devlobby/free_tanks.h"
#include "dev/devlobby/match_maker.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "protocol/lobby/tanks.h"

namespace Vornholt::Dev {

namespace {

using Engine::Format;

const Engine::Logger agentLog = Engine::Logger::Get("LobbyAgent");

}  // namespace

LobbyAgent::LobbyAgent(const DevLobbySettings& settings, const Catalogue& records, AccountStore& accounts,
                       Sessions& clients, MatchMaker& matches)
    : Settings(settings),
      Records(records),
      Accounts(accounts),
      Clients(clients),
      Matches(matches),
      People(accounts, clients, matches) {
    AnswerConnectionRequests(*this);
    AnswerSessionRequests(*this);
    AnswerMatchRequests(*this);
    AnswerRewardRequests(*this);
    AnswerShopRequests(*this);
    AnswerGarageRequests(*this);
    AnswerSocialRequests(*this);
    AnswerFriendRequests(*this);
    AnswerChatRequests(*this);
    AnswerGroupRequests(*this);
    AnswerLeaderboardRequests(*this);
    AnswerAccountLinkRequests(*this);
    AnswerDeveloperRequests(*this);
    publicActions_.SetDefaultAction([this](Session& session, const Net::Message& message) {
        if (session.AccountId) accountActions_.ProcessEvent(session, message);
    });
    accountActions_.SetDefaultAction([](Session& session, const Net::Message& message) {
        agentLog.Debug(
            Format("{0} of account {1} is ignored.", Net::ShortName(Net::TypeOf(message)), session.AccountId));
    });
    subscriptions_.push_back(Clients.OnMessage.Subscribe(
        [this](Session& session, const Net::Message& message) { Dispatch(session, message); }));
    subscriptions_.push_back(Clients.OnLoggedOut.Subscribe([this](int64_t accountId) {
        agentLog.Debug(Format("Account {0} has left.", accountId));
        Matches.NoteLoggedOut(accountId);
        LeaveGroups(*this, accountId);
        People.WishesOf.erase(accountId);
        People.Announce(accountId);
    }));
    subscriptions_.push_back(Matches.OnChanged.Subscribe([this](int64_t accountId) {
        if (!People.GroupOf(accountId)) return People.Announce(accountId);
        People.TellOthers(Accounts.Get(accountId));
        Clients.Notify(accountId, Share(People.GroupStatusOf(accountId)));
    }));
}

void LobbyAgent::Dispatch(Session& session, const Net::Message& message) {
    Accounts.BeginChange();
    try {
        publicActions_.ProcessEvent(session, message);
    } catch (const std::exception& failure) {
        if (Clients.MayLog(session))
            agentLog.Error(
                Format("{0} of account {1} failed.", Net::ShortName(Net::TypeOf(message)), session.AccountId), failure);
        Accounts.UndoChange();
        const auto refusal = refusals_.find(Net::TypeOf(message));
        if (refusal != refusals_.end()) Clients.Send(session, refusal->second);
    }
}

void LobbyAgent::Step() {
    EndOldInvitations(*this);
    People.SendNews();
    EndSeasonIfDue(*this);
    std::vector<std::string> freeTanks = FreeTanks(Settings, Records);
    if (freeTanks == freeTanks_) return;
    freeTanks_ = std::move(freeTanks);
    EmptyLockedTanks(*this);
    Clients.NotifyAll(Share(With(&ToClient::FreeTankRoster::TankIds, freeTanks_)));
}

bool LobbyAgent::MayDrive(const Account& account, std::string_view tankId) const {
    return Dev::MayDrive(account, tankId, Settings, Records);
}

const Account& LobbyAgent::AccountOf(const Session& session) const { return Accounts.Get(session.AccountId.value()); }
Account& LobbyAgent::Edit(const Session& session) { return Accounts.Edit(session.AccountId.value()); }

}  // namespace Vornholt::Dev
