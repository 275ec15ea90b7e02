#pragma once

#include <cstdint>
#include <vector>

#include "game/core/engine_names.h"
#include "game/core/records/links.h"

namespace Vornholt::Game::Core {

/// The settings of a server that a developer may replace for his own runs. Times are seconds unless they say otherwise.
struct ServerTuning {
    float HistoricDataSampleIntervalSec = 0.5f;
    int32_t HistoricDataSampleCount = 20;

    int32_t AfkTimeout = 60;                // without an order: a bot takes over, and the player has to leave
    int32_t AfkTimeoutWarning = 30;         // without an order: the player is warned
    int32_t DisconnectedTimeout = 120;      // to come back: then the player counts as lost
    int32_t NoPlayersTimeout = 180;         // for a human to come: then the match is broken off
    int32_t WaitingForPlayersTimeout = 60;  // for all to log in: then bots drive for the missing
    int32_t PreparationPhaseTimeout = 60;   // until the fight begins
    int32_t MaxMatchLengthSec = 3600;       // of fighting: then the match is broken off

    float AssistTimeSpanSec = 60;
    float DefenseTimeSpanSec = 60;
    /// Metres within which clients know of an enemy that they do not see, so that they can predict collisions.
    float NetworkVisibilityCollisionRange = 25;

    // The multipliers count per second since the preparation phase began.
    int32_t BaseRespawnTime = 3;
    float RespawnPenaltyTimeMultiplier = 1;
    int32_t BaseBuybackCooldown = 5;
    float BuybackCooldownMultiplier = 1;
    int32_t BaseBuybackCost = 200;
    float BuybackCostMultiplier = 1;

    SupplySpecificationLink DefaultSupply;
    // For a drone that names no model, or no modules.
    TankDroneSpecificationLink DefaultDroneModel;
    std::vector<ModuleSpecificationLink> DefaultModules;

    /// -1 for one frame per fixed step.
    int32_t TargetFps = -1;
    /// Milliseconds of silence after which a client is lost; -1 for never.
    int32_t GameClientTimeout = -1;
    /// Negative for no keep-alive.
    int64_t LobbyCoreAliveRequestIntervalMs = -1;

    static void Fields(auto&& f) {
        f(Member<&ServerTuning::HistoricDataSampleIntervalSec>);
        f(Member<&ServerTuning::HistoricDataSampleCount>);
        f(Member<&ServerTuning::AfkTimeout>);
        f(Member<&ServerTuning::AfkTimeoutWarning>);
        f(Member<&ServerTuning::DisconnectedTimeout>);
        f(Member<&ServerTuning::NoPlayersTimeout>);
        f(Member<&ServerTuning::WaitingForPlayersTimeout>);
        f(Member<&ServerTuning::PreparationPhaseTimeout>);
        f(Member<&ServerTuning::MaxMatchLengthSec>);
        f(Member<&ServerTuning::AssistTimeSpanSec>);
        f(Member<&ServerTuning::DefenseTimeSpanSec>);
        f(Member<&ServerTuning::NetworkVisibilityCollisionRange>);
        f(Member<&ServerTuning::BaseRespawnTime>);
        f(Member<&ServerTuning::RespawnPenaltyTimeMultiplier>);
        f(Member<&ServerTuning::BaseBuybackCooldown>);
        f(Member<&ServerTuning::BuybackCooldownMultiplier>);
        f(Member<&ServerTuning::BaseBuybackCost>);
        f(Member<&ServerTuning::BuybackCostMultiplier>);
        f(Member<&ServerTuning::DefaultSupply>);
        f(Member<&ServerTuning::DefaultDroneModel>);
        f(Member<&ServerTuning::DefaultModules>);
        f(Member<&ServerTuning::TargetFps>);
        f(Member<&ServerTuning::GameClientTimeout>);
        f(Member<&ServerTuning::LobbyCoreAliveRequestIntervalMs>);
    }
};

}  // namespace Vornholt::Game::Core
