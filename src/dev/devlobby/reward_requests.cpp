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

/// A guided tutorial lets the player buy something for the first time, and gives him what it costs. When it comes again
/// on another day, because he has not bought it yet, he gets what he lacks.
void GiveForTutorial(Account& account, FromClient::TutorialGiftType type, const Catalogue& catalogue) {
    using enum FromClient::TutorialGiftType;
    int32_t& lastDay = account.TutorialGifts.at(size_t(type));
    const auto hasModule = [](const SavedDrone& drone) { return drone.ModuleIds != SavedDrone().ModuleIds; };
    const bool isNewToHim = type == SkillUpgradeGift
                                ? account.TankOf(FirstTankId).SkillLevels == AccountTank().SkillLevels
                            : type == ModuleGift ? std::ranges::none_of(account.Drones, hasModule)
                                                 : account.FittedComponents.empty();
    const auto today = int32_t(account.Day);
    if (!isNewToHim || lastDay == today) return;
    const bool isFirst = std::exchange(lastDay, today) == 0;
    if (type == ItemUpgradeGift) {
        const std::string& id = catalogue.FindComponent(catalogue.FindItem(FirstItemId)->ComponentId)->BasicId;
        if (isFirst || account.Components.CountOf(id) == 0) account.Components.Add(id, 1);
        return;
    }
    const int32_t price = type == SkillUpgradeGift ? Prices::SkillLevels.front() : Prices::Modules.front();
    AddTo(account.BattlePoints, isFirst ? price : std::max(0, price - account.BattlePoints));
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
