/*
 * Runs a cycle of spawn, pickup and respawn for one power-up at a time. The start of the match
 * sets the first spawn tick, OnTick draws a power-up by weight once that tick is reached, and
 * contacts with the model's trigger offer it to tanks. A pickup empties the spot and asks the
 * respawn mode for the next tick, which may be none. Each change of the content is sent to all
 * clients, and those that begin to see the spot get the current state.
 */
#include "game/server/objectives/server_power_up_spot.h"

#include "engine/core/random.h"
#include "engine/core/scene_object.h"
#include "game/core/modifiers/modifier_specification.h"
#include "game/core/scene/callback_handlers.h"
#include "game/server/i_server_map_service.h"
#include "game/server/objects/server_tank.h"
#include "protocol/match/server_to_client/objectives.h"

namespace Vornholt::Game::Server {

using Core::PowerUpRespawnMode;

namespace {
const ServerObjectEntry<ServerPowerUpSpot, Core::PowerUpSpotSpecification> powerUpSpotEntry;
}

ServerPowerUpSpot::ServerPowerUpSpot(const Core::PowerUpSpotSpecification& specification, const ObjectOrigin& origin)
    : ServerMapObject(specification, origin), specification_(specification), respawnMode_(specification.RespawnMode) {
    AddKind<ServerPowerUpSpot>();
}

void ServerPowerUpSpot::ChangeModel(SceneObject* modelTemplate, const std::string& clientModelId) {
    // Drops the subscription to the old model's trigger before that model is replaced. Without a
    // trigger on the new model, nothing can be picked up here.
    visits_.Reset();
    ServerMapObject::ChangeModel(modelTemplate, clientModelId);
    auto* trigger = ModelObject() ? ModelObject()->GetComponent<Core::CollisionCallbackHandler>() : nullptr;
    if (!trigger) return;
    // Not only on entry: a tank may wait for the power-up, or be hit while it stands there.
    visits_ = trigger->OnTriggerStayEvent.Subscribe([this](auto&, Engine::Collider& collider) {
        if (auto* tank = Server::As<ServerTank>(GetServerMapObject(collider))) OfferTo(*tank);
    });
}

void ServerPowerUpSpot::OnNetworkInstanceInitialized(IServerMapService& mapService, int32_t instanceId,
                                                     ServerMapPlayer* owner) {
    ServerMapObject::OnNetworkInstanceInitialized(mapService, instanceId, owner);
    // Until this event arrives nextPowerUpSpawn_ is empty, so OnTick spawns nothing before the
    // match.
    gameStates_ = mapService.GameStateChanged.Subscribe([this](auto, Common::ServerMapState state) {
        if (state == Common::ServerMapState::InMatch)
            nextPowerUpSpawn_ = MapService().TickIn(specification_.PowerUpInitialSpawnS);
    });
}

void ServerPowerUpSpot::InternOnDestroyEvent() {
    visits_.Reset();
    gameStates_.Reset();
    ServerMapObject::InternOnDestroyEvent();
}

const Core::PowerUpSpecification* ServerPowerUpSpot::CurrentPowerUp() const {
    return currentPowerUp_ ? specification_.PowerUps[*currentPowerUp_].Get() : nullptr;
}

void ServerPowerUpSpot::OnTick() {
    ServerMapObject::OnTick();
    if (nextPowerUpSpawn_ && CurrentTick() >= *nextPowerUpSpawn_) SpawnPowerUp();
}

void ServerPowerUpSpot::SpawnPowerUp() {
    // Cleared first, so that a due tick is used up even when the list is empty. The next one is
    // set by a pickup, not here.
    nextPowerUpSpawn_.reset();
    const auto& powerUps = specification_.PowerUps;
    if (powerUps.empty()) return;
    float total = 0;
    for (const auto& powerUp : powerUps) total += powerUp->Propability;
    // The last one also takes what rounding leaves over.
    float rest = total * Engine::Random::Game().Range(0.f, 1.f);
    // Each weight is taken off the rest until nothing is left. With weights 1 and 3 and a random
    // value of 0.5, the rest is 2; taking off 1 leaves 1, so index 1 is drawn. A random value of
    // 0.2 gives 0.8, which the first weight uses up, so index 0 stays.
    size_t drawn = 0;
    while (drawn + 1 < powerUps.size() && (rest -= powerUps[drawn]->Propability) > 0) ++drawn;
    currentPowerUp_ = drawn;
    MapService().SendToAll(StateMessage());
}

void ServerPowerUpSpot::OfferTo(ServerTank& tank) {
    const Core::PowerUpSpecification* powerUp = CurrentPowerUp();
    const float threshold = specification_.PowerUpPickupThreshold;
    // Either shortage is enough, and the comparison is strict. With a threshold of 0.9 and a
    // maximum of 1000 hull points, 899 qualifies and 900 does not.
    const bool needsIt = tank.HullPoints() < tank.MaxHullPoints() * threshold ||
                         tank.EnergyPoints() < tank.MaxEnergyPoints() * threshold;
    if (!powerUp || !needsIt || !tank.Owner() || tank.IsDead()) return;

    if (powerUp->Modifier) tank.AddModifier(*powerUp->Modifier, *this);
    auto message = std::make_shared<ToClient::PowerUpPickedUp>();
    message->Player = tank.Owner()->ClientId;
    message->DisplayName = powerUp->DisplayName;
    MapService().SendTo(tank.Team(), message);

    // Must be empty before the state is composed, since StateMessage reads it. It also makes
    // further contacts in the same tick find nothing, so one power-up serves one tank.
    currentPowerUp_.reset();
    MapService().SendToAll(StateMessage());
    nextPowerUpSpawn_ = NextSpawnTick();
}

std::optional<uint32_t> ServerPowerUpSpot::NextSpawnTick() const {
    const IServerMapService& match = MapService();
    if (respawnMode_ == PowerUpRespawnMode::EveryRespawnSAfterPickUp)
        return match.TickIn(specification_.PowerUpRespawnS);
    // In the remaining modes, None among them, the spot stays empty after the pickup.
    if (respawnMode_ != PowerUpRespawnMode::EveryRespawnS) return {};

    // The next point of a grid that begins with the first spawn.
    const uint64_t first =
        uint64_t{match.InMatchStartTick()} + match.ConvertSecondsToTicksUnsigned(specification_.PowerUpInitialSpawnS);
    // At least one tick, because the period is a divisor below.
    const uint64_t period = std::max(1u, match.ConvertSecondsToTicksUnsigned(specification_.PowerUpRespawnS));
    const uint64_t elapsed = std::max<uint64_t>(CurrentTick(), first) - first;
    // Rounds up to a whole period. With the first spawn at tick 300 and a period of 200, a pickup
    // at 450 has 150 elapsed ticks and gives 500. A pickup at exactly 500 also gives 500, which is
    // already due at the next check. The 64-bit sum is capped to fit the 32-bit result.
    return std::min<uint64_t>(first + (elapsed + period - 1) / period * period, UINT32_MAX);
}

void ServerPowerUpSpot::Deactivate() {
    // The mode is read at a pickup, so the other spots keep what they hold now and merely get no
    // successor for it.
    for (const auto& spot : MapService().All<ServerPowerUpSpot>()) {
        if (spot->SpecificationId() == SpecificationId()) spot->respawnMode_ = PowerUpRespawnMode::None;
    }
    currentPowerUp_.reset();
    nextPowerUpSpawn_.reset();
    MapService().SendToAll(StateMessage());
}

MessageToClient ServerPowerUpSpot::StateMessage() const {
    auto message = NewMessage<ToClient::PowerUpSpotState>();
    // PowerUpNr is left at its default while the spot is empty.
    if (currentPowerUp_) message->PowerUpNr = static_cast<int32_t>(*currentPowerUp_);
    message->Deactivated = respawnMode_ == PowerUpRespawnMode::None;
    return message;
}

void ServerPowerUpSpot::OnVisibilityChanged(Clients clients, bool visible) {
    ServerMapObject::OnVisibilityChanged(clients, visible);
    if (visible) MapService().SendTo(clients, StateMessage());
}

}  // namespace Vornholt::Game::Server
