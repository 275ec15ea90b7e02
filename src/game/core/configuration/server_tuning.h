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

    int32_t AfkTimeout = 60;
    int32_t AfkTimeoutWarning = 30;
    int32_t DisconnectedTimeout = 120;
    int32_t NoPlayersTimeout = 180;
    int32_t WaitingForPlayersTimeout = 60;
    int32_t PreparationPhaseTimeout = 60;
    int32_t MaxMatchLengthSec = 3600;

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
