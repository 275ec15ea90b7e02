/*
 * Turns a flight target into a message for the clients and keeps both. `SetTarget` informs those
 * who see the object now, `OnVisibilityChanged` repeats the kept message to those who see it
 * later, and `OnNetworkSync` adds positions while an object is followed.
 */
#include "game/server/skills/flight_target.h"

#include "game/server/i_server_map_service.h"
#include "game/server/objects/server_destructible_object.h"
#include "protocol/match/server_to_client/effects.h"
#include "protocol/match/server_to_client/movement.h"

namespace Vornholt::Game::Server {

Core::MovementTarget FlightTarget::ForMovement() const { return {Object.get(), ObjectPoint, Position, Direction}; }

void Guidance::SetTarget(FlightTarget target) {
    const auto message = guided_.NewMessage<ToClient::ProjectileSetTarget>();
    message->TargetDirection = target.Direction;
    message->DirectionDistance = target.DirectionDistance;
    message->TargetPoint = target.Position;
    if (target.Object) {
        message->TargetUnit = target.Object->InstanceId();
        message->TargetSkeletonPoint = target.ObjectPoint;
    }
    // The message must be complete by now, because the move empties `target`.
    target_ = std::move(target);
    message_ = message;
    guided_.SendTo(ServerPlayerPredicate::IsVisible, message_);
}

void Guidance::OnVisibilityChanged(ServerMapObject::Clients clients, bool visible) const {
    // Before the first `SetTarget` there is no message, and new viewers get nothing from here.
    if (visible && message_) guided_.MapService().SendTo(clients, message_);
}

void Guidance::OnNetworkSync() const {
    // A flight to a fixed point or along a direction needs no updates: the message already holds
    // all that its course depends on.
    if (!target_ || !target_->Object) return;
    guided_.SendTo(ServerPlayerPredicate::IsVisible, std::make_shared<ToClient::MapObjectPosition>(
                                                         guided_.InstanceId(), guided_.Position(), guided_.Rotation(),
                                                         guided_.MapService().CurrentTick()));
}

}  // namespace Vornholt::Game::Server
