/*
 * Follows the hull points that the server reports, and turns a change between alive and dead into
 * effects, a model change, a new activation state and an event. Death and revival are found by
 * comparing the state before and after the new value, not announced by a message of their own. The
 * second message handled here describes a movement force, which is checked and then kept for the
 * motor to read.
 */
#include "game/client/objects/client_destructible_object.h"

#include "engine/math/scalar.h"
#include "game/client/client_map_service.h"
#include "game/client/objects/effect_origin.h"
#include "game/client/objects/pooled_objects.h"
#include "game/core/motors/movement_force.h"
#include "game/core/visuals/wreck.h"
#include "nls/nls_adapter.h"
#include "protocol/match/server_to_client/effects.h"
#include "protocol/match/server_to_client/movement.h"
#include "protocol/match/server_to_client/objectives.h"

namespace Vornholt::Game::Client {

ClientDestructibleObject::ClientDestructibleObject(ClientMapService& mapService,
                                                   const Core::DestructibleObjectSpecification& specification)
    : ClientModifiableObject(mapService, specification), specification_(specification) {
    Handle(&ClientDestructibleObject::OnDestructibleObjectState);
    Handle(&ClientDestructibleObject::OnApplyMovementForce);
}

// The force refers to another map object through `TargetObject`, so it is let go along with the
// base class's references.
void ClientDestructibleObject::DropReferences() {
    movementForce_ = nullptr;
    ClientModifiableObject::DropReferences();
}

std::string ClientDestructibleObject::SpecificationName() const {
    return specification_.Name ? NLS::Localize(specification_.Name.ResourceId) : "";
}

// --- Life and death

void ClientDestructibleObject::OnDestructibleObjectState(const FromServer::DestructibleObjectState& message) {
    // NaN compares false with every number, so no later test for life or death could be relied on.
    // It is refused before a member changes.
    if (std::isnan(message.HullPoints)) throw std::invalid_argument("The hull of " + Name() + " is not a number");
    respawnTick_ = message.RespawnTick;
    SetHullPoints(message.HullPoints);
}

// Acts only when the new value crosses between alive and dead; damage that leaves it alive just
// updates the number. Without a `unitObject_` the value is stored, but nothing is shown or raised.
// Listeners are called last, when the activation state already fits the new value.
void ClientDestructibleObject::SetHullPoints(float hullPoints) {
    const bool wasDead = IsDead();
    hullPoints_ = hullPoints;
    if (wasDead == IsDead() || !unitObject_) return;
    if (wasDead) {
        UpdateActivationState();
        OnRevive.RaiseGuarded(*this);
    } else {
        InternOnDeathEvent();
        OnDeath.RaiseGuarded(*this);
    }
}

// The explosion has to come before the model change, because the wreck copies the model that is
// dying. A decoupled model is then replaced by a fresh one if the object can respawn, otherwise by
// none.
void ClientDestructibleObject::InternOnDeathEvent() {
    ClearEffects();
    ShowDeathExplosion();
    if (specification_.DecoupleModelOnDeath) {
        ChangeModel(specification_.EnableRespawn ? specification_.Model.Get() : nullptr);
    }
    UpdateActivationState();
}

void ClientDestructibleObject::ShowDeathExplosion() {
    // An object that is not visible dies without an explosion, so the effect does not reveal where
    // it was.
    if (!specification_.ExplosionObjectTemplate || !Visible()) return;
    const SceneObject& place = *GetEffectParent(specification_.ExplosionSkeletonParent);
    const SceneObject& explosion =
        ShowEffectOf(*this, *specification_.ExplosionObjectTemplate, place.Position(), place.Rotation());
    auto* wreck = explosion.GetComponentInChildren<Core::Wreck>();
    if (wreck && modelObject_) wreck->CopyFrom(*modelObject_);
}

// A dead object stays as a dummy only if it need not hide on death and is either seen by the
// server's account or exempt from hiding. With `HideIfNotVisible` set and `serverVisible_` false
// it becomes inactive.
void ClientDestructibleObject::UpdateActivationState() {
    if (IsAlive()) return ClientModifiableObject::UpdateActivationState();
    const bool staysInView = !HideOnDeath() && (serverVisible_ || !specification_.HideIfNotVisible);
    SetActivationState(staysInView ? ClientActivationState::VisibleDummy : ClientActivationState::Inactive);
}

void ClientDestructibleObject::ApplyActivationState() {
    if (!Visible()) ClearEffects();
    ClientModifiableObject::ApplyActivationState();
    // Such a shadow is no renderer, and would give a hidden unit away.
    if (SceneObject* shadow = modelObject_ ? modelObject_->FindChild("BlobShadowProjector") : nullptr)
        shadow->SetActive(false);
}

// --- What else happens to it

void ClientDestructibleObject::OnApplyMovementForce(const FromServer::ApplyMovementForce& message) {
    // The motor reads these in every tick while the force acts.
    using Type = Common::MovementForceType;
    if (!Engine::IsDeclared(message.ForceType)) throw std::invalid_argument("Unknown movement force on " + Name());
    // A direction or position force needs a target vector, a rotation force a target rotation; a
    // rotation force without a vector passes.
    const bool lacksTarget = ((message.ForceType == Type::Direction || message.ForceType == Type::Position) &&
                              !message.MovementForceTarget) ||
                             (message.ForceType == Type::Rotation && !message.MovementForceTargetRotation);
    if (lacksTarget) throw std::invalid_argument("The movement force on " + Name() + " has no target");

    // Built only after the checks, so a refused message leaves the previous force in place. A new
    // force replaces the old one whole and does not merge with it.
    movementForce_ = std::make_shared<Core::MovementForce>(Core::MovementForce{
        .StartTick = message.StartTick,
        .CompletionTick = message.CompletionTick,
        .ForceType = message.ForceType,
        .TargetObject = mapService_.Find<ClientMapObject>(message.TargetObject),
        .TargetObjectPoint = message.TargetObjectPoint,
        .MovementForceTarget = message.MovementForceTarget,
        .MovementForceTargetRotation = message.MovementForceTargetRotation,
        .MovementSpeed = message.MovementSpeed,
        .RotationSpeed = message.RotationSpeed,
        .RotateToTarget = message.RotateToTarget,
        .CollidesWithTerrain = message.CollidesWithTerrain,
        .CollidesWithUnits = message.CollidesWithUnits,
        .Interruptable = message.Interruptable,
    });
}

}  // namespace Vornholt::Game::Client
