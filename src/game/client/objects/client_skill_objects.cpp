/*
 * Shows the objects that skills create: standing effects, projectiles, explosions and beams.
 * Projectiles and explosions get a target from the server and move towards it on each render
 * update; server positions are applied only while the target reports itself hidden. Beams instead
 * look up both of their ends on each update and show nothing unless both can be found. The moving
 * kinds and the beams subscribe to the render update when they are registered and unsubscribe in
 * DropReferences.
 */
#include "game/client/objects/client_skill_objects.h"

#include <algorithm>

#include "client/context/client_context.h"
#include "engine/render/quality.h"
#include "engine/render/renderer.h"
#include "game/client/client_map_service.h"
#include "game/core/common_statics.h"
#include "protocol/match/server_to_client/effects.h"
#include "protocol/match/server_to_client/movement.h"

namespace Vornholt::Game::Client {

using Core::MovementHelper;

// --- Effects that stand still

void ClientEffect::OnNetworkInstanceInitialized(int32_t instanceId, int32_t owner) {
    ClientModifiableObject::OnNetworkInstanceInitialized(instanceId, owner);
    // Has to follow the base call, since InternChangeModel refuses any model until the effect is
    // connected.
    ChangeModel(specification_.Model.Get());
}

void ClientEffect::InternChangeModel(SceneObject* modelTemplate) {
    // Whose effect it is, and so whether it is shown, is known only once it is registered.
    if (!connected || (specification_.OnlyVisibleForCreator && !Mine())) return;
    if (specification_.DisableAtLowQualitySetting &&
        Engine::Quality::Level() == int(Core::CommonStatics::ClientFastest))
        return;
    // Asked last, so that effects already ruled out by creator or quality never reach ShowNext.
    if (ClientContext::Current().ShowMapEffects.ShowNext()) ClientModifiableObject::InternChangeModel(modelTemplate);
}

// --- What flies

FlightTarget::FlightTarget(const ClientMapService& mapService, const FromServer::ProjectileSetTarget& message)
    : unit_(mapService.Find<ClientDestructibleObject>(message.TargetUnit)),
      target_{unit_.get(), message.TargetSkeletonPoint, message.TargetPoint, message.TargetDirection} {}

std::optional<Core::MovementTarget> FlightTarget::Get() const {
    // Only a target unit can be lost, by death, disjointing or going out of sight. Without a unit
    // the fixed point from the message stays valid throughout.
    if (unit_ && (unit_->IsDead() || unit_->ProjectileDisjointing() || !unit_->Visible())) return {};
    return target_;
}

ClientProjectile::ClientProjectile(ClientMapService& mapService, const Core::ProjectileSpecification& specification)
    : ClientDestructibleObject(mapService, specification), specification_(specification) {
    Handle(&ClientProjectile::OnSetTarget);
    Handle(&ClientProjectile::OnServerPosition);
}

void ClientProjectile::OnNetworkInstanceInitialized(int32_t instanceId, int32_t owner) {
    ClientDestructibleObject::OnNetworkInstanceInitialized(instanceId, owner);
    mapService_.OnRenderUpdate.Add(this, &ClientProjectile::OnRenderUpdate);
}

void ClientProjectile::DropReferences() {
    mapService_.OnRenderUpdate.Remove(this, &ClientProjectile::OnRenderUpdate);
    // The target refers to a unit, which the projectile must not hold on to after it is dropped.
    target_.reset();
    ClientDestructibleObject::DropReferences();
}

void ClientProjectile::OnSetTarget(const FromServer::ProjectileSetTarget& message) {
    target_.emplace(mapService_, message);
    // Created together with the target, so OnRenderUpdate may use flight_ whenever there is a
    // target. A new target begins a new flight at the present position.
    flight_.emplace(specification_, Position(), message.DirectionDistance);
}

void ClientProjectile::OnServerPosition(const FromServer::MapObjectPosition& message) {
    // While the target can be followed, the client computes the flight itself, and a server
    // position would pull the projectile off that path.
    if (!target_ || !target_->IsHidden()) return;
    SetPosition(message.Position);
    SetRotation(message.Rotation);
}

void ClientProjectile::OnRenderUpdate(float seconds) {
    const auto target = target_ ? target_->Get() : std::nullopt;
    if (!target) return;
    // Modifiers add to the specified speeds: a velocity of 20 with an increase of 5 flies at 25.
    // The whole step is computed before rotation or position changes.
    const auto step = flight_->Advance(*this, *target, specification_.Velocity + modified_.InreasedDriveSpeed,
                                       specification_.TurnSpeed + modified_.InreasedTurnSpeed, seconds);
    SetRotation(step.Rotation);
    SetPosition(Position() + step.Displacement);
}

ClientExplosion::ClientExplosion(ClientMapService& mapService, const Core::ExplosionSpecification& specification)
    : ClientMapObject(mapService, specification), specification_(specification) {
    Handle(&ClientExplosion::OnSetTarget);
    Handle(&ClientExplosion::OnServerPosition);
}

void ClientExplosion::OnNetworkInstanceInitialized(int32_t instanceId, int32_t owner) {
    ClientMapObject::OnNetworkInstanceInitialized(instanceId, owner);
    // The authored scale is kept as the base for growth: with 2 here, a scale_ of 0.5 gives 1.
    if (modelObject_) initialScale_ = modelObject_->LocalScale();
    mapService_.OnRenderUpdate.Add(this, &ClientExplosion::OnRenderUpdate);
}

void ClientExplosion::DropReferences() {
    mapService_.OnRenderUpdate.Remove(this, &ClientExplosion::OnRenderUpdate);
    target_.reset();
}

void ClientExplosion::OnServerPosition(const FromServer::MapObjectPosition& message) {
    if (!target_ || !target_->IsHidden()) return;
    SetPosition(message.Position);
    SetRotation(message.Rotation);
}

void ClientExplosion::OnRenderUpdate(float seconds) {
    // Growth goes on without a target and stops at the maximum. At a speed of 2, half a second
    // takes scale_ from 1 to 2; with a maximum of 3 it never passes 3.
    scale_ = std::min(specification_.MaxExplosionRadiusScale, scale_ + specification_.ExplosionSpeed * seconds);
    if (modelObject_) modelObject_->SetLocalScale(initialScale_ * scale_);

    const auto target = target_ ? target_->Get() : std::nullopt;
    if (!target) return;
    const auto [direction, distance] =
        MovementHelper::GetNormalizedDirectionAndDistance(Position(), *target, specification_.FreezeY);
    if (direction == Vector3::Zero) return;
    // The absolute value keeps the lower bound of the clamp below the upper one even for a
    // negative TurnSpeed. A speed of 90 over 0.1 s allows 9 either way, so a needed turn of 30
    // becomes 9.
    const float widestTurn = std::abs(specification_.TurnSpeed * seconds);
    const float turn =
        std::clamp(MovementHelper::AngleAroundAxis(Forward(), direction, Vector3::Up), -widestTurn, widestTurn);
    SetRotation(Rotation() * Quaternion::AngleAxis(turn, Vector3::Up));
    // Moves straight at the target, however far the turn has come. The smaller value prevents
    // overshooting: at distance 1, a step of 2 is cut to 1.
    SetPosition(Position() + direction * std::min(distance, specification_.Velocity * seconds));
}

// --- Beams

ClientLinkedEffect::ClientLinkedEffect(ClientMapService& mapService,
                                       const Core::MapLinkedEffectSpecification& specification)
    : ClientMapObject(mapService, specification), specification_(specification) {
    Handle(&ClientLinkedEffect::OnSetupLink);
}

void ClientLinkedEffect::OnNetworkInstanceInitialized(int32_t instanceId, int32_t owner) {
    ClientMapObject::OnNetworkInstanceInitialized(instanceId, owner);
    mapService_.OnRenderUpdate.Add(this, &ClientLinkedEffect::OnRenderUpdate);
}

void ClientLinkedEffect::DropReferences() {
    mapService_.OnRenderUpdate.Remove(this, &ClientLinkedEffect::OnRenderUpdate);
}

void ClientLinkedEffect::InternChangeModel(SceneObject* modelTemplate) {
    ClientMapObject::InternChangeModel(modelTemplate);
    // Both are looked up again for each model, and a model may have either, both or neither;
    // OnRenderUpdate checks them separately.
    lineRenderer_ = modelObject_ ? modelObject_->GetComponentInChildren<Engine::LineRenderer>() : nullptr;
    linkedEffectBehaviour_ =
        modelObject_ ? modelObject_->GetComponentInChildren<Core::LinkedEffectBehaviour>() : nullptr;
}

void ClientLinkedEffect::OnSetupLink(const FromServer::LinkedEffectSetupLink& message) {
    source_ = {message.SourceObjectId, message.SourcePoint, message.SourcePositionOffset, message.SourcePosition};
    target_ = {message.TargetObjectId, message.TargetPoint, message.TargetPositionOffset, message.TargetPosition};
    // Places the beam at once instead of at the next update. The elapsed time is not used there,
    // so 0 does no harm.
    OnRenderUpdate(0);
}

std::optional<ClientLinkedEffect::Place> ClientLinkedEffect::Locate(const End& end) const {
    // An end without an object is a fixed position, and its Place has no anchor. If the position
    // is missing too, the end cannot be located.
    if (!end.ObjectId) return end.Position ? std::optional(Place{*end.Position}) : std::nullopt;
    const auto object = mapService_.Find<ClientMapObject>(end.ObjectId);
    if (!object || !object->Visible()) return {};
    const Core::IModifiableObject* modifiable = object->AsModifiable();
    // Modifiable objects offer a parent for the requested skeleton point; others are anchored at
    // their unit object.
    const SceneObject* anchor = modifiable ? modifiable->GetEffectParent(end.Point) : object->UnitObject();
    // The offset is added as it stands and does not turn with the anchor.
    return Place{anchor->Position() + end.Offset, anchor};
}

void ClientLinkedEffect::OnRenderUpdate(float) {
    const std::optional<Place> from = Locate(source_), to = Locate(target_);
    const bool isShown = from && to;
    if (linkedEffectBehaviour_) {
        // The behaviour depends only on both ends being found; the angle limit below applies to
        // the line alone.
        linkedEffectBehaviour_->SetEnabled(isShown);
        if (isShown) {
            linkedEffectBehaviour_->SourcePosition = from->Position;
            linkedEffectBehaviour_->TargetPosition = to->Position;
        }
    }
    if (!lineRenderer_) return;
    if (!isShown) return lineRenderer_->SetEnabled(false);
    lineRenderer_->Points = {from->Position, to->Position};
    const float limit = specification_.LimitYAngle;
    // A fixed source has no forward direction, and a limit of 180 or more means no limit, so both
    // skip the angle test. Otherwise the angle must be smaller than the limit: with 60, a result
    // of 45 shows the line and 60 hides it.
    lineRenderer_->SetEnabled(!from->Object || limit >= 180 ||
                              MovementHelper::GetYRotation(from->Object->Forward(), to->Position - from->Position) <
                                  limit);
}

}  // namespace Vornholt::Game::Client
