#include <cmath>

#include "engine/core/text.h"
#include "engine/math/scalar.h"
#include "game/core/modifiers/modifier_specification.h"
#include "game/core/scene/i_map.h"
#include "game/core/skill/skill_specification.h"
#include "game/server/objectives/server_control_point.h"
#include "game/server/objects/currency_log.h"
#include "game/server/objects/server_tank.h"
#include "game/server/server_context.h"
#include "game/server/skills/consumable_skill.h"
#include "protocol/match/server_to_client/objectives.h"
#include "protocol/match/server_to_client/research.h"
#include "server/match/server_map_service.h"

namespace Vornholt::Game::Server {

using Common::CapturableObjectType;
using Common::Teams;
using Core::MapSpecification;

namespace {

/// The map's rates, with those that the game mode sets in their place.
struct Rates {
    float CreditsIntervalS, CreditsPerInterval, CreditsIntervalMultiplicator, ResearchPointsPerS,
        ResearchPointsIntervalS;

    Rates(const MapSpecification& map, const MapSpecification::GameModeSpecification* gameMode) {
        static const MapSpecification::GameModeSpecification unchanged;
        const auto& mode = gameMode ? *gameMode : unchanged;
        const auto either = [](float ofMode, float ofMap) { return std::isnan(ofMode) ? ofMap : ofMode; };
        CreditsIntervalS = either(mode.IntervalDurationS, map.IntervalDurationS);
        CreditsPerInterval = either(mode.CreditsPerInterval, map.CreditsPerInterval);
        CreditsIntervalMultiplicator = either(mode.CreditsIntervalMultiplicator, map.CreditsIntervalMultiplicator);
        ResearchPointsPerS = either(mode.ResearchPointsPerS, map.ResearchPointsPerS);
        ResearchPointsIntervalS = either(mode.ResearchPointsIntervalS, map.ResearchPointsIntervalS);
    }
};

/// None when all are bought.
const Core::ResearchSkillSpecification* NextResearch(const ServerContext& context, int32_t researchesBought) {
    const auto& list = context.ServerConfigurationFixed->ResearchAutoBuyList;
    return researchesBought < std::ssize(list) ? list[researchesBought].Get() : nullptr;
}

bool IsInShop(const ServerTank& tank) {
    const auto& shopOpen = tank.MapService().Map().MapSpecification().ShopOpenModifier;
    return shopOpen && tank.HasModifier(shopOpen->Id);
}

bool HasLevels(CapturableObjectType type) {
    return CapturableObjectType::ControlPoint <= type && type < CapturableObjectType::None;
}

}  // namespace

const ServerMapService::TeamEconomy& ServerMapService::EconomyOf(Team team) const {
    static constexpr TeamEconomy nothing;
    const auto index = static_cast<size_t>(team);
    return index < economies_.size() ? economies_[index] : nothing;
}

ServerMapService::TeamEconomy* ServerMapService::EconomyToChange(Team team) {
    const auto index = static_cast<size_t>(team);
    return gameState_ == State::InMatch && index < economies_.size() ? &economies_[index] : nullptr;
}

void ServerMapService::OpenEconomy() {
    const MapSpecification& map = map_.MapSpecification();
    for (const auto& tank : Tanks()) tank->AddCredits(map.InitialCredits, CreditsChangeContext::InitialCredits);

    economies_.assign(Core::CommonStatics::MaxNumTeams, {.SentryCount = 1});
    if (UseDominationPointPool()) {
        for (const Team team : Teams::PlayerTeams)
            economies_[static_cast<size_t>(team)].DominationPoints = SumOfDominationPools(team);
    } else {
        const float points = gameMode_->DominationPoints >= 0 ? gameMode_->DominationPoints : map.MaxDominationPoints;
        for (TeamEconomy& economy : economies_) economy.DominationPoints = points;
    }
}

void ServerMapService::UpdateEconomy() {
    if (gameState_ != State::InMatch) return;
    const Rates rates(map_.MapSpecification(), gameMode_);

    if (currentTick_ >= nextResearchPointsTick_) {
        nextResearchPointsTick_ = TickIn(rates.ResearchPointsIntervalS);
        for (const Team team : Teams::PlayerTeams) {
            AddResearchPoints(team, rates.ResearchPointsPerS * rates.ResearchPointsIntervalS,
                              ResearchPointsChangeContext::BaseRate);
        }
    }
    for (const Team team : Teams::PlayerTeams) BuyNextResearch(team);

    if (currentTick_ >= nextCreditsTick_) {
        nextCreditsTick_ = TickIn(rates.CreditsIntervalS);
        const auto intervals = static_cast<float>(Engine::ToInt(CurrentPhaseTimeSec() / rates.CreditsIntervalS));
        const float credits = rates.CreditsPerInterval + rates.CreditsIntervalMultiplicator * intervals;
        for (const auto& tank : Tanks()) {
            tank->AddCredits(credits, CreditsChangeContext::Interval);
            // A bot decides for itself when it buys, and so does a player in the open shop: what he sells would come
            // back.
            if (tank->AutobuyShopItems && !tank->IsAIControlled && !IsInShop(*tank) && !AutoBuyDisabled())
                tank->PerformAutobuyShopItems();
        }
    }
}

void ServerMapService::SendEconomy() {
    if (economies_.empty()) return;
    for (const Team team : Teams::PlayerTeams) {
        const TeamEconomy& economy = EconomyOf(team);
        const auto state = std::make_shared<ToClient::ResearchState>();
        state->ResearchPoints = economy.ResearchPoints;
        state->SentryCount = economy.SentryCount;
        state->SentryLevel = economy.SentryLevel;
        state->ControlPointLevel = GetCapturableObjectLevel(CapturableObjectType::ControlPoint, team);
        state->ObserverSpotLevel = GetCapturableObjectLevel(CapturableObjectType::ObserverSpot, team);
        state->ResearchStationLevel = GetCapturableObjectLevel(CapturableObjectType::ResearchStation, team);
        state->ResearchProgressPercentage = economy.ResearchProgress;
        state->ResearchProgressLevel =
            NextResearch(context_, economy.ResearchesBought) ? std::to_string(economy.ResearchesBought) : "MAX";
        SendTo(team, state);
    }
    const auto domination = std::make_shared<ToClient::DominationState>();
    for (const TeamEconomy& economy : economies_) domination->dominationPoints.push_back(economy.DominationPoints);
    SendToAll(domination);
}

// Research

void ServerMapService::AddResearchPoints(Team team, float points, ResearchPointsChangeContext context,
                                         const ServerTank* tank) {
    TeamEconomy* economy = EconomyToChange(team);
    if (!economy) return;
    economy->ResearchPoints += points;
    if (points <= 0) return;
    LogCurrencyChange({CurrencyLogType::ResearchPoints, currentTick_, tank, team, points, economy->ResearchPoints,
                       Engine::NameOf(context), ""});
}

float ServerMapService::GetResearchPoints(Team team) const { return EconomyOf(team).ResearchPoints; }

bool ServerMapService::IsResearchMaxLevel(Team team) const {
    return !NextResearch(context_, EconomyOf(team).ResearchesBought);
}

void ServerMapService::BuyNextResearch(Team team) {
    TeamEconomy* economy = EconomyToChange(team);
    if (!economy) return;
    const auto* research = NextResearch(context_, economy->ResearchesBought);
    // The team may have reached the last level by itself, at its research stations.
    while (research && GetCurrentNumUpgrade(research->Type, team) >= research->MaxNumUpgrades)
        research = NextResearch(context_, ++economy->ResearchesBought);
    if (!research) return;
    economy->ResearchProgress = economy->ResearchPoints / research->Price();
    if (!(research->Price() < economy->ResearchPoints)) return;
    // A dead tank casts nothing: the team would pay, and never get the research.
    auto buyers = GetTanksOfTeam(team);
    std::erase_if(buyers, std::mem_fn(&ServerTank::IsDead));
    if (buyers.empty()) return;

    AddResearchPoints(team, -research->Price(), ResearchPointsChangeContext::Purchase);
    ++economy->ResearchesBought;
    const std::shared_ptr<ServerTank>& buyer = buyers.front();
    const auto skill = std::static_pointer_cast<ConsumableSkill>(research->CreateServerSkillManager(buyer));
    skill->SetLevel(0);
    skill->OnAttach(*buyer);
    buyer->ActivateUnitSkill(*skill, std::nullopt, buyer->InstanceId(), std::nullopt);

    const auto executed = std::make_shared<ToClient::ResearchExecuted>();
    executed->Type = research->Type;
    executed->PlayerId = -1;
    executed->ControlPointName = "";
    // Players count levels from 1.
    executed->Level =
        GetCurrentNumUpgrade(research->Type, team) + (research->Type != Common::ResearchType::UpgradeSentryCount);
    SendTo(team, executed);
}

void ServerMapService::AddSentryCount(Team team, int32_t count) {
    TeamEconomy* economy = EconomyToChange(team);
    if (!economy) return;
    economy->SentryCount += count;
    OnSentryCountChanged.Raise();
}

int32_t ServerMapService::GetSentryCount(Team team) const { return EconomyOf(team).SentryCount; }

void ServerMapService::AddSentryLevel(Team team, int32_t level) {
    if (TeamEconomy* economy = EconomyToChange(team)) economy->SentryLevel += level;
}

int32_t ServerMapService::GetSentryLevel(Team team) const { return EconomyOf(team).SentryLevel; }

void ServerMapService::SetCapturableObjectLevel(CapturableObjectType type, Team team, int32_t level) {
    TeamEconomy* economy = EconomyToChange(team);
    if (economy && HasLevels(type)) economy->CapturableObjectLevels[static_cast<size_t>(type)] = level;
}

int32_t ServerMapService::GetCapturableObjectLevel(CapturableObjectType type, Team team) const {
    return HasLevels(type) ? EconomyOf(team).CapturableObjectLevels[static_cast<size_t>(type)] : 0;
}

// Domination

float ServerMapService::SumOfDominationPools(Team team) const {
    float sum = 0;
    for (const auto& point : GetControlPoints()) sum += point->GetDominationPointPool(team);
    return sum;
}

float ServerMapService::GetDominationPoints(Team team) const { return EconomyOf(team).DominationPoints; }

void ServerMapService::ManipulateDominationPoints(Team team, float value) {
    SetDominationPoints(team, GetDominationPoints(team) + value);
}

void ServerMapService::SetDominationPoints(Team team, float points) {
    TeamEconomy* economy = EconomyToChange(team);
    if (!economy) return;
    const float before = std::exchange(economy->DominationPoints, std::max(points, 0.f));

    // Players see whole points, and are warned once, when these reach the threshold.
    const float threshold = map_.MapSpecification().DominationPointsWarning;
    if (std::trunc(before) > threshold && std::trunc(economy->DominationPoints) <= threshold) {
        const auto warning = std::make_shared<ToClient::DominationPointsWarning>();
        warning->PointsLeft = Engine::ToInt(threshold);
        SendTo(team, warning);
    }
}

}  // namespace Vornholt::Game::Server
