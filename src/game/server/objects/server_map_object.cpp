/*
 * Carries a match object from construction through registration to removal, and looks after the
 * scene object and model that stand for it on the server. `Init` takes the scene object from the
 * pool and installs the model. `OnNetworkInstanceInitialized` then sets `connected`, attaches the
 * skills, subscribes to the match's ticks and tells the teams. `Destroy` marks the end and informs
 * clients, while the release itself runs in `InternOnDestroyEvent`, reached through
 * `OnNetworkInstanceRemoved` or directly if the object was never registered. Two flags steer this:
 * `destroyed_` makes the end happen once, and `connected` guards ticks and several of the
 * messages.
 */
#include "game/server/objects/server_map_object.h"

#include <cmath>

#include "engine/animation/animator.h"
#include "engine/audio/audio_source.h"
#include "engine/core/field_table.h"
#include "engine/core/require.h"
#include "engine/core/scene_object.h"
#include "engine/physics/collider.h"
#include "engine/render/light.h"
#include "engine/render/renderer.h"
#include "game/core/common_statics.h"
#include "game/core/models/model_components.h"
#include "game/core/models/unit_material_manager.h"
#include "game/core/pool/poolable_world_object.h"
#include "game/core/pool/world_object_pool_manager.h"
#include "game/core/scene/callback_handlers.h"
#include "game/core/skill/skill_specification.h"
#include "game/server/i_server_map_service.h"
#include "game/server/objects/server_tank.h"
#include "game/server/server_context.h"
#include "game/server/skills/i_server_skill_manager.h"
#include "protocol/match/client_to_server/base_message.h"
#include "protocol/match/server_to_client/appearance.h"

namespace Vornholt::Game::Server {

using Common::Teams;
using Engine::Include;

namespace {

/// A mark for scenes. The match's registry does the managing.
struct MapObjectManager final : Component {};

static_assert(Engine::Registered<ServerMapObjectLink, MapObjectManager>);

// Inactive children are included, so that a part of the model switched on later does not bring an
// enabled component with it.
template <class T>
void DisableAll(SceneObject& object) {
    for (T* component : object.GetComponentsInChildren<T>(Include::Inactive)) component->SetEnabled(false);
}

}  // namespace

// The link sits on the root, while colliders may lie deep in the model below it. Once the object
// has released its scene object the link is empty, and a collider still in the world then yields
// null.
ServerMapObject* GetServerMapObject(const Engine::Collider& collider) {
    const auto* link = collider.Object()->Root()->GetComponent<ServerMapObjectLink>();
    return link && link->LinkedMapObject ? link->LinkedMapObject->AsServerObject() : nullptr;
}

// --- Life

ServerMapObject::ServerMapObject(const Core::MapObjectSpecification& specification, const ObjectOrigin& origin)
    : MapObjectBase(origin.Setup.Team),
      mapService_(origin.MapService),
      specification_(specification),
      name_(origin.Setup.Name),
      creator_(origin.Creator),
      lastPosition_(origin.Setup.Position),
      lastRotation_(origin.Setup.Rotation) {}

ServerMapObject::~ServerMapObject() {
    // Only an object that was never registered, as after a failure in `Init`, still has its scene object.
    if (!unitObject_) return;
    // Colliders find their object through this pointer, so it must be cleared before the object's
    // memory goes.
    if (auto* link = unitObject_->GetComponent<ServerMapObjectLink>()) link->LinkedMapObject = nullptr;
    Engine::Destroy(unitObject_.Get());
}

void ServerMapObject::Init() {
    SceneObject& objectTemplate = *ServerContext::Current().MapObjectObjectTemplate();
    // The constructor has put the setup's place into the last position and rotation, so the scene
    // object starts there.
    unitObject_ = mapService_.WorldObjectPoolManager().GetFreeObject(objectTemplate, lastPosition_, lastRotation_);
    unitObject_->SetName("Server(" + name_ + ")");
    unitObject_->SetLayer(Core::CommonStatics::UnitLayer);
    Engine::Require(unitObject_->GetComponent<ServerMapObjectLink>()).LinkedMapObject = this;

    // Messages without a handler of their own end in the virtual `OnUnhandledMessage`. Capturing
    // `this` is enough, since the switch is a member and lives no longer than the object.
    PlayerMessageActions.SetDefaultAction([this](ServerMapPlayer& player, const FromClient::BaseMessage& message) {
        OnUnhandledMessage(player, message);
    });
    for (const auto& skill : specification_.EventTriggeredSkills) {
        if (!skill) continue;
        eventTriggeredSkills_.push_back(skill->CreateServerSkillManager(Shared()));
        eventTriggeredSkills_.back()->SetLevel(0);
    }
    // Must follow the creation of the scene object, because `ChangeModel` installs nothing without
    // one. No message goes out, as the object is not connected yet.
    ChangeModel(OwnModel());
}

void ServerMapObject::OnNetworkInstanceInitialized(IServerMapService&, int32_t instanceId, ServerMapPlayer* owner) {
    connected = true;
    SetInstanceId(instanceId);
    owner_ = owner;
    // The life time counts from registration, not from construction.
    lifeEndTime_ = mapService_.TickIn(LifeTimeSec());

    // A copy, and a test afterwards: a skill may end the object at once.
    for (const auto& skill : std::vector(eventTriggeredSkills_)) skill->OnAttach(*this);
    // If a skill has ended the object, `OnNetworkInstanceRemoved` has already unsubscribed it.
    // Going on would subscribe a removed object again and announce it to the teams.
    if (!connected) return;
    mapService_.OnNetworkSync.Add(this, &ServerMapObject::Sync);
    mapService_.OnSimulationTick().Add(this, &ServerMapObject::Tick);

    for (const auto team : Teams::PlayerTeams) {
        if (SendCreateInstantly(team)) SendCreation(team);
    }
    // Each player team gets its starting state, even when that is "not visible", and only after
    // the creations above have gone out.
    for (const auto team : Teams::PlayerTeams) {
        const auto clients = mapService_.GetClientsOfTeam(team);
        OnNetworkVisibilityChanged(clients, IsNetworkVisible(team));
        OnVisibilityChanged(clients, IsVisible(team));
    }
}

// The service still calls an object that was removed earlier in the same pass.
void ServerMapObject::Tick() {
    if (connected) OnTick();
}

void ServerMapObject::Sync() {
    if (connected) OnNetworkSync();
}

void ServerMapObject::OnTick() {
    // An infinite life time never ends by itself. The comparison is `>=`, so an end tick of 500
    // ends the object in tick 500 or in the first later one it sees.
    if (!std::isinf(LifeTimeSec()) && CurrentTick() >= lifeEndTime_) Destroy();
}

void ServerMapObject::Destroy() {
    // A second call, also one made by a handler while the first is still running, returns here.
    if (std::exchange(destroyed_, true)) return;
    // Holds the object until this function returns, even if every other owner lets go of it
    // meanwhile.
    const auto keepAlive = shared_from_this();
    if (!connected) {
        InternOnDestroyEvent();
        return;
    }
    for (const auto team : Teams::PlayerTeams) {
        if (SendDestroyInstantly()) SendDestruction(team);
    }
    SendPendingDestruction();
}

void ServerMapObject::OnNetworkInstanceRemoved() {
    destroyed_ = true;  // also for what is left at the end of the match
    // The member is emptied before the first `OnDetach`, so a skill that reaches back into the
    // object cannot disturb this loop. With `destroyed_` already set, a `Destroy` from there does
    // nothing.
    for (const auto& skill : std::exchange(eventTriggeredSkills_, {})) skill->OnDetach(*this);
    InternOnDestroyEvent();
    connected = false;
    mapService_.OnNetworkSync.Remove(this, &ServerMapObject::Sync);
    mapService_.OnSimulationTick().Remove(this, &ServerMapObject::Tick);
}

void ServerMapObject::InternOnDestroyEvent() {
    // Read while the scene object still exists; afterwards `Position` and `Rotation` answer from
    // these two fields.
    lastPosition_ = Position();
    lastRotation_ = Rotation();
    activeHideout_ = nullptr;
    // The model is a pooled object of its own beneath the scene object, so it is let go before its
    // parent.
    ReleaseModel();
    if (const auto object = std::exchange(unitObject_, nullptr)) {
        if (auto* link = object->GetComponent<ServerMapObjectLink>()) link->LinkedMapObject = nullptr;
        Core::WorldObjectDisconnector::Disconnect(object.Get());
    }
    // Raised last, so handlers find no scene object or model but can still ask for the last place.
    OnDestroy.Raise(*this);
}

// A player can own other objects too, so ownership alone is not enough: the object must also be
// his current tank.
ServerMapPlayer* ServerMapObject::Driver() const { return owner_ && owner_->Tank.get() == this ? owner_ : nullptr; }

uint32_t ServerMapObject::CurrentTick() const { return mapService_.CurrentTick(); }

// --- Place

Vector3 ServerMapObject::Position() const { return unitObject_ ? unitObject_->Position() : lastPosition_; }

Quaternion ServerMapObject::Rotation() const { return unitObject_ ? unitObject_->Rotation() : lastRotation_; }

void ServerMapObject::SetPosition(const Vector3& position) {
    if (unitObject_) unitObject_->SetPosition(position);
}

void ServerMapObject::SetRotation(const Quaternion& rotation) {
    if (unitObject_) unitObject_->SetRotation(rotation);
}

// --- Model

SceneObject* ServerMapObject::OwnModel() const {
    return (specification_.UseServerModel ? specification_.ServerModel : specification_.Model).Get();
}

Engine::Animator* ServerMapObject::DefaultAnimator() const { return animator_.Get(); }

void ServerMapObject::ChangeModel(SceneObject* modelTemplate, const std::string& clientModelId) {
    ReleaseModel();
    if (!modelTemplate || !unitObject_) return;
    InstallModel(*modelTemplate);
    if (connected && !clientModelId.empty()) {
        SendTo(ServerPlayerPredicate::IsNetworkVisible,
               std::make_shared<ToClient::ChangeUnitModel>(InstanceId(), clientModelId));
    }
}

// Everything cleared here points into the model or listens to it. The subscriptions must go before
// the model does, or its next use could raise events on this object. `Init` also comes through
// here, with no model yet.
void ServerMapObject::ReleaseModel() {
    animator_ = skeletonAnimator_ = nullptr;
    materialManager_ = nullptr;
    hasSpottingMarks_ = false;
    spottingMarks_.clear();
    animationEvents_.clear();
    Core::WorldObjectDisconnector::Disconnect(std::exchange(modelObject_, nullptr).Get());
}

void ServerMapObject::InstallModel(SceneObject& modelTemplate) {
    SceneObject& model = *mapService_.WorldObjectPoolManager().GetFreeObject(modelTemplate, unitObject_.Get());
    // The template's local placement is applied anew, relative to the scene object, whatever the
    // pooled copy had before.
    model.SetLocalPosition(modelTemplate.LocalPosition());
    model.SetLocalRotation(modelTemplate.LocalRotation());
    model.SetLocalScale(modelTemplate.LocalScale());
    modelObject_ = &model;
    HidePresentation(model);

    if (const auto* link = model.GetComponentInChildren<Core::AnimatorSpecificationLink>()) {
        animator_ = link->DefaultAnimator;
        skeletonAnimator_ = link->SkeletonAnimator;
    } else {
        // Without a link only the model's root is searched. The skeleton animator then stays null
        // from `ReleaseModel`, and `PlayAnimation` answers false for it.
        animator_ = model.GetComponent<Engine::Animator>();
    }
    for (auto* handler : model.GetComponentsInChildren<Core::AnimationCallbackHandler>()) {
        animationEvents_.push_back(
            handler->OnAnimationEvent.Subscribe([this](Core::AnimationCallbackHandler&, const std::string& name) {
                // A handler may end the object and drop its last owner during the event.
                const auto keepAlive = shared_from_this();
                OnAnimationEvent.Raise(*this, name);
            }));
    }
    materialManager_ = model.GetComponent<Core::UnitMaterialManager>();
    if (const auto* link = model.GetComponentInChildren<Core::SpottingMarksSpecificationLink>()) {
        // The flag tells a model that has a link with an empty list from a model without any link.
        hasSpottingMarks_ = true;
        spottingMarks_ = link->SpottingMarks;
    }
}

void ServerMapObject::HidePresentation(SceneObject& object) {
    DisableAll<Engine::Renderer>(object);
    DisableAll<Engine::Light>(object);
    DisableAll<Engine::AudioSource>(object);
    // Clip components stay enabled; only their posing of the model is turned off.
    for (auto* clips : object.GetComponentsInChildren<Engine::ClipComponent>(Include::Inactive)) {
        clips->PosesModel = false;
    }
}

bool ServerMapObject::PlayAnimation(Core::AnimatorType animatorType, const std::string& trigger, float speed,
                                    const std::string& speedParameter) {
    if (connected) {
        // Goes to all clients, whatever their team sees, and before the animator test, so they get
        // it even when the server has nothing to play.
        mapService_.SendToAll(std::make_shared<ToClient::PlayUnitAnimation>(
            InstanceId(), static_cast<int32_t>(animatorType), trigger, speed, speedParameter));
    }
    const auto& animator = animatorType == Core::AnimatorType::SkeletonAnimator ? skeletonAnimator_ : animator_;
    if (!animator) return false;
    // The speed is set before the trigger, so the animation that starts already finds it. With no
    // parameter name, `speed` matters only to the clients.
    if (!speedParameter.empty()) animator->SetFloat(speedParameter, speed);
    animator->SetTrigger(trigger);
    return true;
}

void ServerMapObject::ChangeMaterial(const ToClient::ChangeUnitMaterial& change) {
    if (materialManager_) {
        materialManager_->ChangeMaterials({.ShaderName = change.ShaderName.value_or(""),
                                           .MainColor = change.Color,
                                           .CustomProperty = change.CustomColorName.value_or(""),
                                           .CustomColor = change.CustomColor,
                                           .Hue = change.CustomColorH,
                                           .Saturation = change.CustomColorS,
                                           .Value = change.CustomColorV});
    }
    // The caller's message is const and may carry another id, so a copy is addressed and sent. It
    // keeps absent names absent, while the server's own materials get empty strings for them.
    auto message = std::make_shared<ToClient::ChangeUnitMaterial>(change);
    message->InstanceId = InstanceId();
    SendTo(ServerPlayerPredicate::IsNetworkVisible, message);
}

}  // namespace Vornholt::Game::Server
