#include "dev/devlobby/account_messages.h"
#include "dev/devlobby/lobby_agent.h"
#include "dev/devlobby/results.h"
#include "dev/devlobby/rewards.h"

namespace Vornholt::Dev {

namespace {

void Claim(LobbyAgent& agent, Session& session, int64_t rewardId) {
    Account& account = agent.Edit(session);
    const int64_t premiumEnd = account.PremiumEnd;
    const Progress profile = account.Profile;
    if (Dev::Claim(account, rewardId)) agent.Clients.Send(session, AcquisitionsOf(account, agent.Records));
    if (account.PremiumEnd != premiumEnd) agent.Clients.Send(session, PremiumOf(account));
    if (account.Profile != profile) agent.Clients.Send(session, ProfileLevelOf(profile, account.Profile));
    agent.Clients.Send(session, RewardStatusOf(account));
}

}  // namespace

void AnswerRewardRequests(LobbyAgent& agent) {
    const auto noRewards = std::make_shared<ToClient::RewardStatus>();
    agent.On<FromClient::ClaimReward>(
        [&agent](Session& session, const auto& request) { Claim(agent, session, request.RewardId); }, noRewards);
    agent.On<FromClient::ClaimMissionReward>(
        [&agent](Session& session, const auto& request) { Claim(agent, session, request.MissionRewardId); }, noRewards);

    using BoostResponse = ToClient::PurchasePostBattleBoostResponse;
    agent.On<FromClient::PurchasePostBattleBoostRequest>(
        [&agent](Session& session, const auto& request) {
            Account& account = agent.Edit(session);
            const BoostResponse response = SellBoost(account, request);
            if (response.Result == BoostResponse::ResultType::Success) {
                agent.Clients.Send(session, UserTanksOf(account, agent.Records));
                agent.Clients.Send(session, AcquisitionsOf(account, agent.Records));
            }
            agent.Clients.Send(session, response);
        },
        Share(With(&BoostResponse::Result, BoostResponse::ResultType::InternalError)));
}

}  // namespace Vornholt::Dev
