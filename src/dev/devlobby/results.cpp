#include "dev/devlobby/results.h"

#include <algorithm>
#include <cmath>

#include "dev/devlobby/account_messages.h"
#include "dev/devlobby/catalogue.h"
#include "dev/devlobby/match_setup.h"
#include "dev/devlobby/rewards.h"
#include "engine/core/require.h"
#include "net/common/global_statics.h"

namespace Vornholt::Dev {

namespace {

using ToClient::MatchFinishedResult;

/// Honest matches bring up to 551 points of a kind.
constexpr double mostPoints = 1'500, mostPointsPerMinute = 150;
constexpr size_t mostRewardEntries = 100;
constexpr size_t historyLength = 10;
constexpr int32_t boostPrice = 25;

/// What a local match can drop, as assets/ServerConfigurationFixed.xml has it.
struct Drops {
    int64_t Pieces = 0;
    int32_t HighestTier = 0;
};
constexpr Drops DropsOf(Common::GameMode mode) {
    return mode == Common::GameMode::Simulated ? Drops{2, 3} : Drops{1, 1};
}

MatchFinishedResult VerdictOf(const FromServer::PlayerResult& result) {
    if (result.PlayerState == Common::MatchPlayerState::Won) return MatchFinishedResult::Victory;
    if (result.PlayerState == Common::MatchPlayerState::Lost) return MatchFinishedResult::Defeat;
    // Who has surrendered or idled knows what has become of it.
    return result.WasConnectedAtMatchEnd || result.WasAfk ? MatchFinishedResult::Abort : MatchFinishedResult::Invalid;
}

/// The part of the message that repeats the match's own figures. The tutorial brings nothing, whatever its client says.
ToClient::MatchFinished Report(const Outcome& outcome) {
    const FromServer::PlayerResult& result = outcome.Result;
    ToClient::MatchFinished report;
    report.MatchId = outcome.MatchId;
    report.AccountId = outcome.Entry.AccountId.value();
    report.GameMode = outcome.GameMode;
    report.Result = VerdictOf(result);
    report.WasAfk = result.WasAfk;
    report.StoreRatingRequest.emplace();
    if (outcome.GameMode == Common::GameMode::Tutorial1) return report;
    report.WasPremium = result.WasPremium && outcome.Entry.HasPremium;
    report.GainedExperiencePoints = result.GainedExperiencePoints;
    report.BoostExperiencePoints = result.BoostExperiencePoints;
    report.GainedBattlePoints = result.GainedBattlePoints;
    report.BoostBattlePoints = result.BoostBattlePoints;
    report.GainedProfilePoints = result.GainedProfilePoints;
    report.GainedComponentIds = result.GainedComponentIds;
    report.PostBoostExperiencePoints = result.GainedExperiencePoints / 2;
    report.PostBoostBattlePoints = result.GainedBattlePoints / 2;
    for (const FromServer::MatchRewardEntry& entry : result.RewardList) {
        if (!Engine::IsDeclared(entry.RewardTitleId)) continue;
        report.MatchRewardEntries.push_back(
            {entry.RewardTitleId, entry.XPPoints, entry.BPPoints, entry.ProfilePoints, entry.GenericCounter});
    }
    return report;
}

void CreditGains(Account& account, const ToClient::MatchFinished& report, const std::string& tankId) {
    const int64_t premium = report.WasPremium ? 1 : 0;
    account.EditTank(tankId).AddExperience(report.GainedExperiencePoints + premium * report.BoostExperiencePoints);
    AddTo(account.BattlePoints, report.GainedBattlePoints + premium * report.BoostBattlePoints);
    AddProfilePoints(account, report.GainedProfilePoints);
    for (const auto& [id, count] : report.GainedComponentIds) account.Components.Add(id, count);
}

/// At the tank's highest level only the Battle Points would be of use, and the shop sells those cheaper.
void OfferBoost(Account& account, ToClient::MatchFinished& report, const std::string& tankId) {
    report.PostMatchBoostEnabled = report.PostBoostExperiencePoints + report.PostBoostBattlePoints > 0 &&
                                   account.TankOf(tankId).Experience.Level < Common::GlobalStatics::MaxTankLevel;
    account.Boost.reset();
    if (report.PostMatchBoostEnabled)
        account.Boost = {tankId, report.PostBoostExperiencePoints, report.PostBoostBattlePoints};
}

void CountForSeason(Account& account, const Outcome& outcome, bool won) {
    SeasonRecord& season = account.Season;
    if (season.SeasonId != outcome.SeasonId) season = {.SeasonId = outcome.SeasonId};
    if (IsPvp(outcome.GameMode)) {
        ++season.PvpMatches;
        season.PvpWins += won;
        season.PvpTankId = *outcome.Entry.TankId;
    } else if (outcome.GameMode == Common::GameMode::Solo && won) {
        if (season.SoloWins == 0 || outcome.Seconds < season.BestSoloSeconds) {
            season.BestSoloSeconds = outcome.Seconds;
            season.SoloTankId = *outcome.Entry.TankId;
        }
        ++season.SoloWins;
        season.AllSoloSeconds += outcome.Seconds;
    }
}

/// Only for a match that was won or lost.
void Remember(Account& account, const Outcome& outcome, const Catalogue::Tank& tank) {
    const FromServer::PlayerResult& result = outcome.Result;
    if (outcome.GameMode == Common::GameMode::Tutorial1) {
        account.TutorialCompleted = true;
        return;
    }
    const bool won = result.PlayerState == Common::MatchPlayerState::Won;
    AddTo(account.TotalMatches, 1);
    AddTo(account.TotalWins, won);
    const int64_t end = UnixNow();
    account.History.insert(account.History.begin(), {tank.Id, outcome.GameMode, won, end - outcome.Seconds, end,
                                                     result.Kills, result.Deaths, result.Assists});
    if (account.History.size() > historyLength) account.History.pop_back();
    CountMatch(account, result, outcome.GameMode, tank.Role);
    CountForSeason(account, outcome, won);
}

ToClient::UpdateTankData Describe(const AccountTank& tank) {
    const auto [level, points] = tank.Experience;
    ToClient::UpdateTankData data{tank.Id, level, points, ExperienceForTankLevel(level), {}};
    for (int32_t from = 0; from < Common::GlobalStatics::MaxTankLevel; ++from)
        data.TankLevelThresholds.push_back(ExperienceForTankLevel(from));
    return data;
}

ToClient::ProfileLevelUp LevelUp(const Progress& before, const Progress& now) {
    ToClient::ProfileLevelUp message;
    message.OldProfileLevel = before.Level;
    message.OldProfileProfilePointsSinceLastProfileLevelUp = before.Points;
    message.OldProfilePointsForProfileLevelUp = PointsForProfileLevel(before.Level);
    message.NewProfileLevel = now.Level;
    message.NewProfileProfilePointsSinceLastProfileLevelUp = now.Points;
    message.NewProfilePointsForProfileLevelUp = PointsForProfileLevel(now.Level);
    message.MaxProfileLevel = MaxProfileLevel;
    return message;
}

}  // namespace

bool IsPlausible(const FromServer::PlayerResult& result, Common::GameMode mode, double minutes,
                 const Catalogue& catalogue) {
    const Drops drops = DropsOf(mode);
    int64_t pieces = 0;
    for (const auto& [id, count] : result.GainedComponentIds) {
        const Catalogue::Component* component = catalogue.FindComponent(id);
        if (count < 0 || !component || component->Tier > drops.HighestTier) return false;
        pieces += count;
    }
    const FromServer::MissionResults& done = result.MissionResults;
    for (const float number : {result.AccumulatedCredits, done.TowersDestroyed, done.CreepsKilled, done.SentinelsKilled,
                               done.MaraudersKilled, done.ReapersKilled, done.DamageDealt, done.HpRepaired}) {
        if (!std::isfinite(number)) return false;
    }
    const double most = std::min(mostPoints, mostPointsPerMinute * minutes);
    for (const int64_t points : {result.GainedExperiencePoints, result.BoostExperiencePoints, result.GainedBattlePoints,
                                 result.BoostBattlePoints, result.GainedProfilePoints}) {
        if (points < 0 || double(points) > most) return false;
    }
    return pieces <= drops.Pieces && result.RewardList.size() <= mostRewardEntries;
}

std::vector<std::shared_ptr<const Net::Message>> Book(Account& account, const Outcome& outcome,
                                                      const Catalogue& catalogue) {
    const Catalogue::Tank& tank = Engine::Require(catalogue.FindTank(outcome.Entry.TankId.value()));
    const Progress profileBefore = account.Profile;
    BeginDay(account);

    ToClient::MatchFinished report = Report(outcome);
    report.MissionStatusBeforeMatch = OpenMissionsOf(account);
    CreditGains(account, report, tank.Id);
    OfferBoost(account, report, tank.Id);
    if (const auto& supply = outcome.Entry.SupplyId; supply && outcome.Result.ConsumedSupplyId == supply)
        account.Supplies.Add(*supply, -1);
    if (report.Result == MatchFinishedResult::Victory || report.Result == MatchFinishedResult::Defeat)
        Remember(account, outcome, tank);
    report.MissionStatusAfterMatch = OpenMissionsOf(account);
    report.UpdatedTank = Describe(account.TankOf(tank.Id));
    report.ProfileData = Share(ProfileLevelOf(profileBefore, account.Profile));
    SetPendingResult(account, report);

    std::vector<std::shared_ptr<const Net::Message>> messages{Share(UserTanksOf(account, catalogue)),
                                                              Share(AcquisitionsOf(account, catalogue)),
                                                              Share(RewardStatusOf(account))};
    if (account.Profile.Level > profileBefore.Level) messages.push_back(Share(LevelUp(profileBefore, account.Profile)));
    messages.push_back(Share(std::move(report)));
    return messages;
}

ToClient::PurchasePostBattleBoostResponse SellBoost(Account& account,
                                                    const FromClient::PurchasePostBattleBoostRequest& request) {
    using enum ToClient::PurchasePostBattleBoostResponse::ResultType;
    ToClient::PurchasePostBattleBoostResponse response;
    if (!account.Boost) {
        response.Result = ServiceNotAvailable;
        return response;
    }
    response.ExperiencePointsAmount = account.Boost->Experience;
    response.BattlePointsAmount = account.Boost->BattlePoints;
    response.PriceBraskPoints = boostPrice;
    if (!request.PurchaseConfirmed || request.ExpectedPriceBraskPoints != boostPrice) {
        response.Result = ConfirmationPending;
    } else if (account.BraskPoints < boostPrice) {
        response.Result = InsufficientBalance;
    } else {
        response.Result = Success;
        account.BraskPoints -= boostPrice;
        AddTo(account.BattlePoints, account.Boost->BattlePoints);
        account.EditTank(account.Boost->TankId).AddExperience(account.Boost->Experience);
        account.Boost.reset();
    }
    return response;
}

}  // namespace Vornholt::Dev
