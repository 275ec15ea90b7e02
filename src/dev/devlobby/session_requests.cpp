#include "dev/devlobby/account_messages.h"
#include "dev/devlobby/free_tanks.h"
#include "dev/devlobby/lobby_agent.h"
#include "dev/devlobby/match_maker.h"
#include "dev/devlobby/rewards.h"
#include "dev/devlobby/settings.h"
#include "protocol/lobby/account_settings.h"
#include "protocol/lobby/login.h"
#include "protocol/lobby/shop.h"

namespace Vornholt::Dev {

namespace {

constexpr size_t longestSettings = 8 * 1024;

}  // namespace

void AnswerSessionRequests(LobbyAgent& agent) {
    agent.Tell<FromClient::RequestRegionData>([](const Account&) { return ToClient::RegionData(); });
    agent.Tell<FromClient::RequestGlobalServerData>([&agent](const Account& account) {
        auto data = GlobalServerDataOf(account, agent.Records);
        // The tutorial would take the player out of the match that he comes back to.
        data.DisableTutorial = !agent.Settings.Tutorial || agent.Matches.IsPlaying(account.Id);
        return data;
    });
    agent.On<FromClient::RequestAccountInformation>([&agent](Session& session, const auto&) {
        session.Withheld.clear();  // the answer holds all of it
        agent.Clients.Send(session, AccountInformationOf(agent.AccountOf(session), agent.Records));
    });
    agent.Tell<FromClient::RequestServiceToResolveSuspension>(
        [](const Account&) { return ToClient::ServiceToResolveSuspension(); });
    agent.Tell<FromClient::RequestFreeTankRoster>([&agent](const Account&) {
        return With(&ToClient::FreeTankRoster::TankIds, FreeTanks(agent.Settings, agent.Records));
    });
    agent.Tell<FromClient::RequestActiveMatchData>([&agent](const Account& account) {
        return With(&ToClient::ActiveMatchData::AccountIsInActiveMatch, agent.Matches.HasRunningMatch(account.Id));
    });
    agent.Tell<FromClient::RequestUserAcquisitionData>(
        [&agent](const Account& account) { return AcquisitionsOf(account, agent.Records); });
    agent.On<FromClient::RequestRewardStatus>(
        [&agent](Session& session, const auto&) {
            Account& account = agent.Edit(session);
            // A new day credits the missions that were left unclaimed.
            if (BeginDay(account)) agent.Clients.Send(session, AcquisitionsOf(account, agent.Records));
            agent.Clients.Send(session, RewardStatusOf(account));
        },
        std::make_shared<ToClient::RewardStatus>());
    agent.On<FromClient::AccountInformationAcknowledged>([&agent](Session& session, const auto&) {
        agent.Clients.Send(session, agent.People.SocialDataOf(agent.AccountOf(session)));
        if (session.IsReady) return;
        agent.Clients.SetReady(session);
        SendPrivateLines(agent, session);
        agent.People.Announce(*session.AccountId);
    });

    agent.Tell<FromClient::RequestTankData>(
        [&agent](const Account& account) { return UserTanksOf(account, agent.Records); });
    agent.Tell<FromClient::RequestForumToken>([](const Account&) {
        using Response = ToClient::RequestForumTokenResponse;
        return With(&Response::Result, Response::ResultType::InternalError);
    });
    agent.On<FromClient::SaveSettings>([&agent](Session& session, const auto& request) {
        const auto& text = request.UserSettings;
        if (text && text->size() <= longestSettings) agent.Edit(session).Settings = *text;
    });
}

}  // namespace Vornholt::Dev
