// A tank's death and its return. Both the wait and the price of skipping it grow with the length of the match.
#include "engine/core/scene_object.h"
#include "engine/math/scalar.h"
#include "game/server/i_server_map_service.h"
#include "game/server/objects/kill_handler.h"
#include "game/server/objects/server_tank.h"
#include "game/server/server_context.h"

namespace Vornholt::Game::Server {

namespace {

// Handles the time between a tank's death and its return, with a buyback price, a wait and a
// buyback cooldown that all grow linearly: 100 at the start and 0.5 per second make 400 after 600
// seconds. Death fixes the price, HandleRespawn picks the place and schedules the return, and
// OnBuyback takes the price and brings the tank back at once.
float Grown(int32_t atStart, float perSecond, float seconds) {
    return seconds * perSecond + static_cast<float>(atStart);
}

}  // namespace

float ServerTank::MatchTimeSec() const {
    // Counts from the start of the preparation phase.
    return MapService().ConvertDeltaTicksToSeconds(CurrentTick(), MapService().PreparationPhaseStartTick());
}

void ServerTank::InternOnDeathEvent() {
    const ServerContext& context = ServerContext::Current();
    // The price is stored at death, so it does not rise while the player waits.
    buybackCost_ = Engine::ToUnsigned(
        Grown(context.Tuning().BaseBuybackCost, context.Tuning().BuybackCostMultiplier, MatchTimeSec()));
    ++Statistics.Deaths;
    lowHullSince_.reset();
    HandleTankKill(*this);
    ServerUnit::InternOnDeathEvent();
}

void ServerTank::HandleRespawn() {
    if (!EnableRespawn()) return;
    // Without a spawn location the tank keeps its position and rotation.
    if (const SceneObject* spawn = MapService().GetSpawnLocationForTeam(Team())) {
        SetPosition(spawn->Position());
        SetRotation(spawn->Rotation());
    }
    const ServerContext& context = ServerContext::Current();
    // The configured maximum caps the wait: 70 seconds with a maximum of 60 become 60.
    const float seconds =
        std::min(Grown(context.Tuning().BaseRespawnTime, context.Tuning().RespawnPenaltyTimeMultiplier, MatchTimeSec()),
                 static_cast<float>(context.ServerConfigurationFixed->MaxRespawnTime));
    SetRespawn(MapService().TickIn(seconds), seconds);
    if (playerIsConnected_) SendTo(ServerPlayerPredicate::IsNetworkVisible, CreateDestructibleObjectState(false));
}

void ServerTank::OnBuyback() {
    const auto cost = static_cast<float>(buybackCost_);
    // Credits that exactly match the price are enough.
    if (IsAlive() || CurrentTick() < buybackCooldownTick_ || credits_ < cost) return;
    credits_ -= cost;
    SetRespawn(0, 0);
    const ServerContext& context = ServerContext::Current();
    buybackCooldownTick_ = MapService().TickIn(
        Grown(context.Tuning().BaseBuybackCooldown, context.Tuning().BuybackCooldownMultiplier, MatchTimeSec()));
    InternOnRespawnEvent();
}

float ServerTank::GetRemainingDeathPenaltySec() const {
    // Once the respawn tick has passed the difference is negative, hence the lower bound of 0.
    return std::max(0.f, MapService().ConvertDeltaTicksToSeconds(RespawnTick(), CurrentTick()));
}

}  // namespace Vornholt::Game::Server
