#include <algorithm>

#include "dev/devlobby/account_messages.h"
#include "dev/devlobby/lobby_agent.h"
#include "dev/devlobby/prices.h"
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

/// A guided tour lets the player buy something for the first time. He gets what he lacks for it, as long as he has
/// never bought such a thing.
void GiveForTutorial(Account& account, FromClient::TutorialGiftType type, const Catalogue& catalogue) {
    using enum FromClient::TutorialGiftType;
    int32_t& given = account.TutorialGifts.at(size_t(type));
    const auto topUp = [&](int32_t price) {
        const int32_t gift = std::clamp(price - account.BattlePoints, 0, price - std::min(given, price));
        AddTo(account.BattlePoints, gift);
        given += gift;
    };
    if (type == SkillUpgradeGift) {
        if (std::ranges::all_of(account.TankOf(FirstTankId).SkillLevels, [](int32_t level) { return level == 0; }))
            topUp(Prices::SkillLevels.front());
    } else if (type == ModuleGift) {
        const auto hasModule = [](const SavedDrone& drone) { return drone.ModuleIds != SavedDrone().ModuleIds; };
        if (std::ranges::none_of(account.Drones, hasModule)) topUp(Prices::Modules.front());
    } else if (account.FittedComponents.empty() && std::exchange(given, 1) == 0) {
        for (const Catalogue::Component& component : catalogue.Components)
            if (component.Tier == 1 && account.Components.CountOf(component.Id) == 0)
                account.Components.Add(component.Id, 1);
    }
}

}  // namespace

void AnswerRewardRequests(LobbyAgent& agent) {
    const auto noRewards = std::make_shared<ToClient::RewardStatus>();
    agent.On<FromClient::ClaimReward>(
        [&agent](Session& session, const auto& request) { Claim(agent, session, request.RewardId); }, noRewards);
    agent.On<FromClient::ClaimMissionReward>(
        [&agent](Session& session, const auto& request) { Claim(agent, session, request.MissionRewardId); }, noRewards);

    // A tour that is refused its gift ends at once, so this is no refusal even when there is nothing to give.
    using enum ToClient::TutorialGiftResult;
    agent.On<FromClient::RequestTutorialGift>(
        [&agent](Session& session, const auto& request) {
            Account& account = agent.Edit(session);
            GiveForTutorial(account, request.GiftType, agent.Records);
            agent.Clients.Send(session, AcquisitionsOf(account, agent.Records));
            agent.Clients.Send(session, With(&ToClient::TutorialGiftResponse::TutorialGiftResult, SUCCESS));
        },
        Share(With(&ToClient::TutorialGiftResponse::TutorialGiftResult, FAILURE)));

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
