/*
 * Keeps one scene object in step with what the server says about a map object. `Create` takes a
 * root from the pool and hangs a model below it; from then on messages, dispatched through the
 * table that the constructor fills, move it, swap its model or material, play animations and
 * sounds, or change how far it is seen. Two visibility flags from the server are folded into one
 * activation state, which is then applied to colliders, renderers and obstacles, and applied again
 * to each new model. On removal the model goes back to the pool before the root, and the last
 * position stays readable.
 */
#include "game/client/objects/client_map_object.h"

#include <algorithm>

#include "client/context/audio_controller.h"
#include "client/context/client_configuration.h"
#include "engine/animation/animator.h"
#include "engine/audio/audio_source.h"
#include "engine/core/field_table.h"
#include "engine/core/require.h"
#include "engine/core/scene_object.h"
#include "engine/navigation/navigation_obstacle.h"
#include "engine/physics/collider.h"
#include "engine/render/renderer.h"
#include "game/client/client_map_service.h"
#include "game/client/objects/pooled_objects.h"
#include "game/core/common_statics.h"
#include "game/core/models/model_components.h"
#include "game/core/models/unit_material_manager.h"
#include "game/core/records/sound_effect_specification.h"
#include "protocol/match/server_to_client/appearance.h"
#include "protocol/match/server_to_client/effects.h"
#include "protocol/match/server_to_client/movement.h"

namespace Vornholt::Game::Client {

using Core::CommonStatics;
using enum ClientActivationState;

namespace {

// The link is looked up by its type on scene objects, so a missing registration should stop the
// build and not surface during a match.
static_assert(Engine::Registered<ClientMapObjectLink>);

/// Models are authored for the server. In a local match both sides share one physics world, and must not touch.
void ChangeModelLayers(SceneObject& object) {
    // Layers without a case stay as they are. `InteractiveLayer` is one of them, and
    // `ApplyActivationState` relies on finding it unchanged.
    switch (object.Layer()) {
        case CommonStatics::UnitLayer:
            object.SetLayer(CommonStatics::ClientUnitLayer);
            break;
        case CommonStatics::GhostUnitLayer:
            object.SetLayer(CommonStatics::ClientGhostUnitLayer);
            break;
        case CommonStatics::UnitHitLayer:
            object.SetLayer(CommonStatics::ClientUnitHitLayer);
            break;
    }
    for (SceneObject* child : object.Children()) ChangeModelLayers(*child);
}

}  // namespace

// Works from any depth of a model, since the link sits on the root. The link may also be there
// with nothing behind it, because removal clears it, and then the result is null too.
ClientMapObject* ClientHelper::GetClientMapObject(const SceneObject& object) {
    const auto* link = object.Root()->GetComponent<ClientMapObjectLink>();
    return link ? link->LinkedClientMapObject() : nullptr;
}

// --- Its life

ClientMapObject::ClientMapObject(ClientMapService& mapService, const Core::MapObjectSpecification& specification)
    : mapService_(mapService), specification_(specification) {
    // Each row is keyed by its message type, and subclasses add theirs in their own constructors.
    // A virtual handler such as `OnContactBroken` still reaches the override, because a call
    // through a member pointer is dispatched virtually.
    Handle(&ClientMapObject::OnPlayUnitAnimation);
    Handle(&ClientMapObject::OnPlaySoundEffect);
    Handle(&ClientMapObject::OnContactBroken);
    Handle(&ClientMapObject::OnChangeUnitModel);
    Handle(&ClientMapObject::OnChangeUnitMaterial);
    Handle(&ClientMapObject::OnMapObjectState);
    Handle(&ClientMapObject::OnPositionRotationChanged);
}

/// The scene objects are still there when the creation failed halfway, or the match ends before its scene does.
ClientMapObject::~ClientMapObject() {
    if (!unitObject_) return;
    // The link is cut first, so that a lookup through the scene object cannot lead to a map object
    // that is gone.
    unitObject_->GetComponent<ClientMapObjectLink>()->LinkedMapObject = nullptr;
    Engine::Destroy(unitObject_.Get());
}

void ClientMapObject::Create(const Core::MapObjectSetup& setup) {
    SetTeam(setup.Team);
    name_ = setup.Name;
    SceneObject* root = mapService_.WorldObjectPoolManager().GetFreeObject(*Configuration().MapObjectObjectTemplate,
                                                                           setup.Position, setup.Rotation);
    // Must be set before `ChangeModel` below, which raises `OnVisibilityChanged`: a listener may
    // want to get from the scene object back to this one.
    Engine::Require(root->GetComponent<ClientMapObjectLink>()).LinkedMapObject = this;
    root->SetName("Client(" + name_ + ")");
    root->SetLayer(CommonStatics::ClientUnitLayer);
    // `InternChangeModel` hangs the model below this root, so it has to be stored first.
    unitObject_ = root;
    ChangeModel(specification_.Model.Get());
}

void ClientMapObject::OnNetworkInstanceInitialized(int32_t instanceId, int32_t owner) {
    connected = true;
    SetInstanceId(instanceId);
    owner_ = owner;
    // Decided once, here. Obstacles depend on it, but they take notice only at the next
    // `ApplyActivationState`.
    mine_ = owner == mapService_.ClientId();
}

void ClientMapObject::OnNetworkInstanceRemoved() {
    // Listeners come first, while the model, the position and the connection are still there.
    // References are dropped last, since subclasses still walk through theirs in
    // `InternOnDestroyEvent`.
    OnBeforeMapObjectRemoved.RaiseGuarded();
    connected = false;
    InternOnDestroyEvent();
    DropReferences();
}

void ClientMapObject::InternOnDestroyEvent() {
    // The model hangs below the root and would otherwise go to the pool together with it.
    ReleaseModel();
    // Written directly, not through `SetActivationState`, which would switch parts of the scene
    // object and raise an event during the removal.
    activationState_ = Inactive;
    if (!unitObject_) return;
    // Read before the release, because `Position()` asks the scene object as long as there is one.
    lastPosition_ = Position();
    // The pool hands the root to other objects later, and a stale link would lead from there to
    // this one.
    unitObject_->GetComponent<ClientMapObjectLink>()->LinkedMapObject = nullptr;
    Release(unitObject_);
}

void ClientMapObject::OnAnnouncedAgain() {
    // Both flags fall back together, so by the rule of this class the object becomes a dummy or
    // inactive until the server reports it again.
    serverVisible_ = serverNetworkVisible_ = false;
    UpdateActivationState();
}

// --- Its place

Vector3 ClientMapObject::Position() const { return unitObject_ ? unitObject_->Position() : lastPosition_; }

// No last rotation is kept, unlike the position: after the removal this is a default quaternion,
// and `Forward()` follows from it.
Quaternion ClientMapObject::Rotation() const { return unitObject_ ? unitObject_->Rotation() : Quaternion(); }

void ClientMapObject::SetPosition(const Vector3& position) {
    // Checked before the scene object is touched, so a bad value leaves the old position in place.
    // Callable only between `Create` and the removal, as there is no test for a missing root.
    if (!position.IsFinite()) throw std::invalid_argument("The position of " + name_ + " is not finite");
    unitObject_->SetPosition(position);
}

void ClientMapObject::SetRotation(const Quaternion& rotation) {
    if (!rotation.IsFinite()) throw std::invalid_argument("The rotation of " + name_ + " is not finite");
    unitObject_->SetRotation(rotation);
}

void ClientMapObject::OnPositionRotationChanged(const FromServer::ChangeMapObjectPositionRotation& message) {
    // A field that is absent leaves its part unchanged. If the position is rejected, the exception
    // also skips the rotation.
    if (message.Position) SetPosition(*message.Position);
    if (message.Rotation) SetRotation(*message.Rotation);
}

// --- Whether it is seen

bool ClientMapObject::AnyUnhidden() const {
    // Asks the virtual getter for each team, so a subclass that answers differently per team needs
    // no override here.
    return std::ranges::any_of(Common::Teams::AllTeams, [this](Common::Team team) { return IsUnhidden(team); });
}

bool ClientMapObject::AnyUncovered() const {
    return std::ranges::any_of(Common::Teams::AllTeams, [this](Common::Team team) { return IsUncovered(team); });
}

void ClientMapObject::OnContactBroken(const FromServer::ContactBroken& message) {
    serverNetworkVisible_ = message.NetworkVisible;
    UpdateActivationState();
}

void ClientMapObject::OnMapObjectState(const FromServer::MapObjectState& message) {
    serverVisible_ = message.Visible;
    UpdateActivationState();
}

void ClientMapObject::UpdateActivationState() {
    // Being seen outranks everything else. Otherwise an object that need not hide stays as a
    // dummy, whatever the network flag says; one that must hide keeps its colliders while the
    // server still reports it, and loses them too when it does not.
    if (serverVisible_) {
        SetActivationState(ClientActivationState::Visible);
    } else if (!specification_.HideIfNotVisible) {
        SetActivationState(VisibleDummy);
    } else {
        SetActivationState(serverNetworkVisible_ ? ColliderOnly : Inactive);
    }
}

void ClientMapObject::SetActivationState(ClientActivationState state) {
    // Repeated messages with the same outcome end here, without touching the scene or raising the
    // event.
    if (state == activationState_) return;
    // Stored before it is applied, because `Visible()` and `IsDrawn()` read it. The event comes
    // last, so listeners find the scene already switched.
    activationState_ = state;
    ApplyActivationState();
    OnVisibilityChanged.Raise(*this);
}

void ClientMapObject::ApplyActivationState() {
    for (auto* collider : unitObject_->GetComponentsInChildren<Engine::Collider>(Engine::Include::Inactive)) {
        const bool takesTaps = collider->Object()->Layer() == CommonStatics::InteractiveLayer;
        // A dummy, for example, still blocks with its body collider, but its collider for taps is
        // off.
        collider->SetEnabled(takesTaps ? Visible() : activationState_ != Inactive);
    }
    // Inactive renderers too: a part that a modifier switches on later must not give a hidden unit away.
    for (auto* renderer : unitObject_->GetComponentsInChildren<Engine::Renderer>(Engine::Include::Inactive)) {
        renderer->SetEnabled(IsDrawn());
    }
    // The player's own unit must not obstruct its own route. A unit that is not drawn is no
    // obstacle either, else a route bending around it would give it away.
    const bool isInTheWay = IsDrawn() && !mine_ && unitObject_->Layer() != CommonStatics::ClientGhostUnitLayer;
    for (auto* obstacle : unitObject_->GetComponentsInChildren<Engine::NavigationObstacle>()) {
        obstacle->SetEnabled(isInTheWay);
    }
}

// --- Its model

void ClientMapObject::ChangeModel(SceneObject* modelTemplate) {
    InternChangeModel(modelTemplate);
    ApplyActivationState();  // a model comes from the pool with its renderers on
    // Raised although the state is the same, so that listeners also learn of renderers that came
    // with the new model.
    OnVisibilityChanged.Raise(*this);
}

void ClientMapObject::ReleaseModel() {
    // These point into the model. Kept any longer, they would animate or recolour a model that
    // already serves another object.
    materialManager_ = nullptr;
    animator_ = skeletonAnimator_ = nullptr;
    audioSource_ = nullptr;
    Release(modelObject_);
}

void ClientMapObject::InternChangeModel(SceneObject* modelTemplate) {
    // Happens for a null template too, which leaves the object without a model; the handlers below
    // therefore test their pointers.
    ReleaseModel();
    if (!modelTemplate) return;
    SceneObject& model = TakeFromPoolBelow(mapService_, *modelTemplate, *unitObject_);
    modelObject_ = &model;
    ChangeModelLayers(model);

    // A model with two animators names them through this link. Without it there is just the one on
    // the model's root, and requests for the skeleton animator do nothing.
    if (const auto* animators = model.GetComponent<Core::AnimatorSpecificationLink>()) {
        animator_ = animators->DefaultAnimator;
        skeletonAnimator_ = animators->SkeletonAnimator;
    } else {
        animator_ = model.GetComponent<Engine::Animator>();
    }
    materialManager_ = model.GetComponent<Core::UnitMaterialManager>();
    audioSource_ = model.GetComponentInChildren<Engine::AudioSource>();
}

void ClientMapObject::OnChangeUnitModel(const FromServer::ChangeUnitModel& message) {
    // The id is resolved before `ChangeModel` runs, so a lookup that fails leaves the present
    // model in place.
    ChangeModel(Engine::Require(mapService_.GetUnitModel(message.ModelId.value_or(""))).Object());
}

void ClientMapObject::OnChangeUnitMaterial(const FromServer::ChangeUnitMaterial& message) {
    if (!materialManager_) return;
    materialManager_->ChangeMaterials({.ShaderName = message.ShaderName.value_or(""),
                                       .MainColor = message.Color,
                                       .MainTexture = {},
                                       .CustomProperty = message.CustomColorName.value_or(""),
                                       .CustomColor = message.CustomColor,
                                       .Hue = message.CustomColorH,
                                       .Saturation = message.CustomColorS,
                                       .Value = message.CustomColorV});
}

void ClientMapObject::PlayUnitAnimation(Core::AnimatorType animatorType, const std::string& trigger, float speed,
                                        const std::string& speedParameter) {
    // The type arrives as a bare number from the server, so it may match no declared value.
    if (!Engine::IsDeclared(animatorType)) return;
    const auto& animator = animatorType == Core::AnimatorType::SkeletonAnimator ? skeletonAnimator_ : animator_;
    if (!animator) return;
    // Set before the trigger, so that the animation starts at the right speed. Without a parameter
    // name the speed is ignored.
    if (!speedParameter.empty()) animator->SetFloat(speedParameter, speed);
    animator->SetTrigger(trigger);
}

void ClientMapObject::OnPlayUnitAnimation(const FromServer::PlayUnitAnimation& message) {
    PlayUnitAnimation(static_cast<Core::AnimatorType>(message.AnimatorType), message.Trigger.value_or(""),
                      message.Speed, message.SpeedParameter.value_or(""));
}

void ClientMapObject::OnPlaySoundEffect(const FromServer::PlaySoundEffect& message) {
    const auto* sound = mapService_.Map().GetSoundEffectSpecification(message.SoundEffectId.value_or(""));
    AudioController* audio = AudioController::Current();
    // An unknown sound, a model without an audio source or a missing controller just means
    // silence, not an error.
    if (sound && audioSource_ && audio) audio->PlaySoundEffect(sound->SoundFile, audioSource_.Get(), message.Delay);
}

}  // namespace Vornholt::Game::Client
